#include "platform/base/signal.h"

namespace kv {

template class Signal<>;

}  // namespace kv
