#include "platform/interface/graphic.h"

namespace kv {

void Graphic::Describe(Fields& fields) { KV_FIELDS(color, blocksTouches, onTop); }

void Graphic::OnLoaded(Reader& reader) { rect = Rect::RequiredOn(*object, reader); }

}  // namespace kv
