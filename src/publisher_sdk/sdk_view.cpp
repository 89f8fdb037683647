#include "publisher_sdk/sdk_view.h"

#include "platform/engine.h"

namespace kv {

Object* SDKView::FromTemplate(std::string_view name) {
    return Engine::Current().Load("QuellorySDK/Views/" + std::string(name));
}

void SDKView::ShowUp() {
    if (Open()) HoldUntilClosed([this] { object->Destroy(); });
}

}  // namespace kv
