#include "platform/interface/graphic.h"

namespace kv {

void Graphic::OnLoaded(Reader& reader) { rect = Rect::RequiredOn(*object, reader); }

}  // namespace kv
