#pragma once

#include "presentation/kit/panel.h"

namespace kv {

// What the screens after a won battle share (template `win_screen`): a caption slides in,
// and a next button rises and leads on. The screen stays until Deact takes it away behind the curtain.
class WinScreen : public Panel {
public:
    static constexpr float kCaptionDelay = 1.4f;
    static constexpr float kRewardsDelay = 1.6f;
    static constexpr float kButtonsDelay = 2.f;

    // scene
    PlainPanel* caption = nullptr;
    PlainPanel* nextSlide = nullptr;
    Button* btn_next = nullptr;  // laid out beside the screen's other button

    void Describe(Fields& fields);
    void OnLoaded(Reader& reader) override;

protected:
    virtual void OnNextBtnPressed() = 0;  // after the click

    void OpenScreen();
    void SkipWaitsForSample();
    void RaiseNextButton(float delay, bool alone);  // alone, it stands larger and in the middle
    // Hands over to the game, which lets what was added fly in. Only the first call of a showing counts.
    void Leave(int goldaAddedOverDefault, int coresAdded);

    bool rvWatched = false;  // on this showing: the player is spared the interstitial

private:
    float nextBtn_posX_together = 0.f;
    bool left = false;
};

}  // namespace kv
