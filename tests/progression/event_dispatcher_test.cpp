#include "progression/event_dispatcher.h"

#include <gmock/gmock.h>

#include "platform/engine.h"

namespace kv::Velmora {
namespace {

TEST(EventDispatcher, CallsEachRegistrationUntilItIsRemoved) {
    Engine engine;
    std::vector<int> heard;
    const auto listener =
        EventDispatcher::MakeCallback([&](const std::any& day) { heard.push_back(std::any_cast<int>(day)); });
    EventDispatcher& hub = EventDispatcher::Instance();
    hub.RegisterListener(EventID::ActiveChallengeDay, listener);
    hub.RegisterListener(EventID::ActiveChallengeDay, listener);
    for (const int day : {1, 2, 3}) {
        hub.PostEvent(EventID::ActiveChallengeDay, day);
        hub.RemoveListener(EventID::ActiveChallengeDay, listener);
    }
    EXPECT_THAT(heard, testing::ElementsAre(1, 1, 2));
}

TEST(EventDispatcher, DelaysCountWholeFramesAndEndWithIt) {
    Engine engine;
    std::string called;
    EventDispatcher& hub = EventDispatcher::Instance();
    hub.StartDelay(0.9f, [&] { called += "now "; }, /*isFrame=*/true);
    hub.StartDelay(2.5f, [&] { called += "frames "; }, /*isFrame=*/true);
    hub.StartDelay(1.f, [&] { called += "seconds "; }, /*isFrame=*/false);
    engine.Step();
    EXPECT_EQ(called, "now ");
    engine.Step();
    hub.object->Destroy();
    engine.StepSeconds(2.f);
    EXPECT_EQ(called, "now frames ");
    EXPECT_FALSE(EventDispatcher::HasInstance());
}

}  // namespace
}  // namespace kv::Velmora
