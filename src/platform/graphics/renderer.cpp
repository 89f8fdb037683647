#include "platform/graphics/renderer.h"

namespace kv {

void Renderer::Describe(Fields& fields) { KV_FIELDS(sortingOrder); }

}  // namespace kv
