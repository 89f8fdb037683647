#include "publisher_sdk/sdk_view.h"

#include "platform/engine.h"

namespace kv {

Object* SDKView::FromTemplate(std::string_view name) {
    return Engine::Current().Load("QuellorySDK/Views/" + std::string(name));
}

void SDKView::OnClosed() { object->Destroy(); }

}  // namespace kv
