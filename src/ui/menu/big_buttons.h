#pragma once

#include "ui/sliding_panel.h"

namespace kv {

class MyButton;

// A single large button above the menu bar.
class BigMenuButton : public SlidingPanel {
public:
    void Show();
    void FitForBanner();  // follows the menu bar, which a banner pushes up
    void ShowSample(int /*face*/) override { Show(); }

    // scene
    MyButton* button = nullptr;

    void Describe(Fields& fields);
    void OnCreate() override;

protected:
    BigMenuButton() : SlidingPanel(0.4f, 0.25f, -100.f) {}

private:
    virtual void OnBtnClick() = 0;  // only while it is on
};

// Starts the next fight.
class ButtonPlay final : public BigMenuButton {
public:
    static inline Ref<ButtonPlay> inst;

    void OnCreate() override;

private:
    void OnBtnClick() override;
};

// Mends the robot after a lost fight, and then opens the main menu.
class ButtonRepair final : public BigMenuButton {
public:
    static inline Ref<ButtonRepair> inst;
    static inline Signal<> challengeGivenUp;  // a running challenge ends before the menu opens

    void OnBtnForceClick();  // the way back from a challenge, without button or repair

    void OnCreate() override;

private:
    void OnBtnClick() override;
};

}  // namespace kv
