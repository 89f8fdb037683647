#include <gtest/gtest.h>

#include "platform/base/time.h"
#include "platform/engine.h"
#include "platform/interface/screen.h"
#include "presentation/time_scale_handler.h"

namespace kv {
namespace {

using enum TimeScaleHandler::ModulationCaller;

TEST(TimeScale, IsTheProductAndRampsOnRealTime) {
    Engine engine;
    TimeScaleHandler::Init();
    TimeScaleHandler::SetTimeScale(VATS_MODE, 0.3f);
    TimeScaleHandler::SetTimeScale(GAME_PAUSE, 0.f);
    engine.Step(0.05f);
    EXPECT_EQ(Time::TimeScale(), 0.f);
    EXPECT_EQ(Time::FixedStep(), 0.f);

    TimeScaleHandler::ModulateTimeScale(GAME_PAUSE, 1.f, 0.25f);
    engine.Step(0.05f);
    EXPECT_FLOAT_EQ(Time::TimeScale(), 0.4f * 0.3f);
    engine.StepSeconds(0.2f);
    EXPECT_EQ(Time::TimeScale(), 0.3f);
}

TEST(TimeScale, SettingEndsARamp) {
    Engine engine;
    TimeScaleHandler::Init();
    TimeScaleHandler::ModulateTimeScale(TUTORIAL, 0.f, 0.55f);
    engine.StepSeconds(0.2f);
    TimeScaleHandler::SetTimeScale(TUTORIAL, 1.f);
    engine.StepSeconds(1.f);
    EXPECT_EQ(Time::TimeScale(), 1.f);
}

TEST(TimeScale, AsksForSixtyFramesAgainAndKeepsTheSlowStep) {
    Engine engine;
    TimeScaleHandler::Init();
    TimeScaleHandler::SetTimeScale(MAIN, 0.5f);
    for (const float realSeconds : {1.f, 20.f, 20.f}) {
        Screen::targetFrameRate = 30;
        const float start = Time::RealTime();
        ASSERT_TRUE(engine.StepUntil([] { return Screen::targetFrameRate == 60; }));
        EXPECT_NEAR(Time::RealTime() - start, realSeconds, 0.05);
        EXPECT_FLOAT_EQ(Time::FixedStep(), 1.f / 120.f);
    }
}

}  // namespace
}  // namespace kv
