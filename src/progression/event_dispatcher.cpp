#include "progression/event_dispatcher.h"

#include <algorithm>

#include "platform/base/math.h"
#include "platform/scene/scene.h"
#include "platform/scene/scene_builder.h"

namespace kv::Velmora {
namespace {

Sequence CallLater(float timeDelay, Action callback, bool isFrame) {
    if (isFrame) {
        for (int frames = TruncateToInt(timeDelay); frames > 0; --frames) co_await EndOfFrame();
    } else {
        co_await Seconds(timeDelay);
    }
    Invoke(callback);
}

}  // namespace

KV_COMPONENT(EventDispatcher);

EventDispatcher::Callback EventDispatcher::MakeCallback(std::function<void(const std::any&)> function) {
    return std::make_shared<Callback::element_type>(std::move(function));
}

EventDispatcher& EventDispatcher::Instance() {
    if (!HasInstance()) {
        Json description = Json::Map();
        description.Set("EventDispatcher", Json::Map());
        SceneBuilder::Build("Singleton - EventDispatcher", description, Scene::Current().Root());
    }
    return *s_instance;
}

void EventDispatcher::OnCreate() {
    if (HasInstance()) return object->Destroy();
    s_instance = this;
}

void EventDispatcher::OnDestroy() {
    if (s_instance != this) return;
    ClearAllListener();
    s_instance = nullptr;
}

void EventDispatcher::RegisterListener(EventID eventID, Callback callback) {
    listeners[eventID].push_back(std::move(callback));
}

void EventDispatcher::RemoveListener(EventID eventID, const Callback& callback) {
    const auto entry = listeners.find(eventID);
    if (entry == listeners.end()) return;
    std::vector<Callback>& callbacks = entry->second;
    const auto latest = std::find(callbacks.rbegin(), callbacks.rend(), callback);
    if (latest != callbacks.rend()) callbacks.erase(std::next(latest).base());
}

void EventDispatcher::PostEvent(EventID eventID, const std::any& param) {
    const auto entry = listeners.find(eventID);
    if (entry == listeners.end()) return;
    const std::vector<Callback> callbacks = entry->second;  // a listener may change the list
    if (callbacks.empty()) listeners.erase(entry);
    for (const Callback& callback : callbacks) (*callback)(param);
}

void EventDispatcher::StartDelay(float timeDelay, Action callback, bool isFrame) {
    StartSequence(CallLater(timeDelay, std::move(callback), isFrame));
}

}  // namespace kv::Velmora
