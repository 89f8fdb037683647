#include "game/autoplay/restless_finger.h"

#include "game/autoplay/reachable_buttons.h"
#include "platform/engine.h"
#include "platform/interface/button.h"
#include "platform/interface/pointer.h"
#include "platform/interface/screen.h"
#include "platform/services/simulation.h"

namespace kv {

RestlessFinger::RestlessFinger(std::uint64_t seed) : chance(seed) { fidgeting = StartForRun(Fidget()); }

RestlessFinger::~RestlessFinger() {
    fidgeting.Stop();
    Simulation::ForgetOutcomes();
    Pointer::Release();
}

Sequence RestlessFinger::Fidget() {
    constexpr float kLongestRest = 0.5f;
    for (;;) {
        DrawServicesDay();
        co_await Gesture();
        const bool hurries = chance.Range(0, 2) == 0;
        co_await RealSeconds(hurries ? 0.f : chance.Range(0.f, kLongestRest));
    }
}

// The finger rests while a service's sheet is up, so none may wait for it.
void RestlessFinger::DrawServicesDay() {
    const auto ad = static_cast<AdOutcome>(chance.Range(0, static_cast<int>(AdOutcome::NO_ANSWER) + 1));
    const auto purchase =
        static_cast<PurchaseOutcome>(chance.Range(0, static_cast<int>(PurchaseOutcome::REPORTED_TWICE) + 1));
    Simulation::ForgetOutcomes();
    if (ad != AdOutcome::BY_HAND) Simulation::NextAd(ad);
    if (purchase != PurchaseOutcome::BY_HAND) Simulation::NextPurchase(purchase);
}

Sequence RestlessFinger::Gesture() {
    constexpr int kMostFramesHeld = 70;
    constexpr float kLargestSlip = 9.f;  // pixels in a frame

    Vector2 pixel{chance.Range(0.f, Screen::Size().x), chance.Range(0.f, Screen::Size().y)};
    if (const std::vector<Button*> buttons = ReachableButtons(); !buttons.empty() && chance.Range(0, 4) != 0) {
        pixel = buttons[static_cast<std::size_t>(chance.Range(0, static_cast<int>(buttons.size())))]
                    ->GetRect()
                    ->ScreenPoint();
    }
    // Left to chance alone it would lose itself in the menus.
    if (chance.Range(0, 4) == 0) {
        if (const Button* wayOn = WayOnToNextFight()) pixel = wayOn->GetRect()->ScreenPoint();
    }
    Pointer::Press(pixel);
    for (int frames = chance.Range(0, 2) == 0 ? 0 : chance.Range(1, kMostFramesHeld); frames > 0; --frames) {
        co_await NextFrame();
        pixel += {chance.Range(-kLargestSlip, kLargestSlip), chance.Range(-kLargestSlip, kLargestSlip)};
        Pointer::Move(pixel);
    }
    if (chance.Range(0, 40) == 0) {
        Engine::Current().SetPaused(true);
        Engine::Current().SetPaused(false);
    }
    Pointer::Release();
}

}  // namespace kv
