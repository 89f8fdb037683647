#pragma once

#include <optional>
#include <vector>

#include "core/open_panels.h"
#include "platform/interface/touch_gate.h"
#include "presentation/tween.h"

namespace kv {

class Image;
class Opacity;
class Rect;

// What every page and popup is: off, opening, on or closing. It takes taps only while it is on, one
// in a frame, and gives back on every way out what it took while open. A screen adds its subject
// and its own ShowUp and HideDown; docs/screens.md walks through one.
//
// A class that overrides OnLoaded, OnCreate or OnHidden calls the one of Panel too, OnCreate last.
class Panel : public TouchGate {
public:
    // What a close does while the panel is still opening.
    enum class EarlyClose { DROPPED, DEFERRED, REVERSED };
    // What the `body` does between hidden and shown.
    enum class Motion { POP, SLIDE, FADE, NONE };

    FlowChecker::FlowState State() const { return flowChecker.currState; }
    bool IsOff() const { return State() == FlowChecker::OFF; }
    bool IsOpening() const { return State() == FlowChecker::FLOW_TO_ON; }
    bool IsOn() const { return State() == FlowChecker::ON; }
    bool IsClosing() const { return State() == FlowChecker::FLOW_TO_OFF; }
    bool IsMenuActive() const { return !IsOff(); }

    // The player wants it gone: by the backdrop or the close button. True if it goes, now or once it is open.
    virtual bool Dismiss() { return Close(); }
    void Deact();  // off at once, from any state

    // For the gallery and the test of all panels: open as the game would, from the main menu of a
    // well-filled record, with the longest names and largest numbers. Each face is a picture of its own.
    virtual void ShowSample(int face) = 0;
    virtual int SampleFaces() const { return 1; }

    // Each comes after the hook of the same moment.
    Signal<> showing, shown, hiding, hidden;

    // scene
    std::optional<PanelRole> role;  // must be given; a `ui_popup` is a POPUP
    Object* content = nullptr;      // what is switched on and off; the panel's own object unless given
    Rect* body = nullptr;           // what moves, laid out as it is shown
    Image* backdrop = nullptr;      // a `ui_backdrop`: it fades, and blocks buttons and aim behind it
    Button* closeButton = nullptr;
    Motion motion = Motion::POP;
    Vector2 hiddenAt;                         // the anchored position from which a SLIDE comes
    float showTime = 0.3f, hideTime = 0.17f;  // 0: inside the call
    Easing showEasing, hideEasing;            // of the tween: its value goes to 1 and back to 0
    Easing bodyCurve;                         // of the body alone, over that value
    EarlyClose earlyClose = EarlyClose::DEFERRED;
    bool backdropCloses = true;
    bool tapsWhileOpening = false;  // otherwise only backdrop and close button, unless an early close is dropped
    bool realTime = false;          // moves on through pause and slow motion
    std::optional<int> swipeLock;   // held until it begins to close, for those that know it by this id

    void Describe(Fields& fields);
    void OnLoaded(Reader& reader) override;
    void OnCreate() override;  // hides it
    void OnHidden() override;  // switched off from outside, it is off

protected:
    // With a delay it is opening at once, but appears only then.
    bool Open(float delay = 0.f);    // only from off
    void Reopen(float delay = 0.f);  // from any state, from the beginning
    bool Close();                    // true if it goes, now or once it is open
    bool CloseIsPending() const { return toggledOffNotInTime; }
    void CancelPendingClose() { toggledOffNotInTime = false; }

    // What it took is given back once, whichever way it goes.
    void HoldUntilClosing(Action giveBack) { heldUntilClosing.push_back(std::move(giveBack)); }
    void HoldUntilClosed(Action giveBack) { heldUntilClosed.push_back(std::move(giveBack)); }
    // While it waits for an advertisement or a purchase it takes no tap. The next opening is never busy.
    void SetBusy(bool waiting) { busy = waiting; }

    virtual void OnOpening() {}      // it has just been switched on; may still withdraw by Deact
    virtual void OnOpened() {}       // not when a deferred close follows at once
    virtual void OnClosing() {}      // not on Deact
    virtual void OnClosed() {}       // on every way out: stop here what runs
    virtual void Pose(float value);  // of backdrop and body, from 0 (hidden) to 1
    virtual void OnBackdropTap();    // dismisses
    virtual void OnCloseButton();    // dismisses, with a click

    // A screen whose opening or closing outlasts the tween overrides these, and finishes when it is done.
    virtual void OnShowTweenEnd() { FinishOpening(); }
    virtual void OnHideTweenEnd() { Deact(); }
    void FinishOpening();

    TweenValue tween_showHide;  // for events along the way
    Vector2 shownAt;            // where a SLIDE ends

private:
    bool Admits(const Button& button) const override;

    void BindBackdrop(Reader& reader);
    void Enter(FlowChecker::FlowState state);
    void Appear();
    void BeginClosing();
    void RunTween(Tween::Direction direction, float reach, float time, Easing easing);
    void OnTweenEnd();

    FlowChecker flowChecker;
    std::optional<PanelName> knownAs;
    TweenValue startDelay;
    std::vector<Action> heldUntilClosing, heldUntilClosed;
    Button* backdropButton = nullptr;
    Opacity* bodyOpacity = nullptr;
    Vector3 bodyScale;
    float backdropAlpha = 1.f;
    float shownShare = 0.f;
    bool toggledOffNotInTime = false;
    bool busy = false;
};

// A panel without a subject of its own: a part of a screen that comes and goes by itself.
class PlainPanel final : public Panel {
public:
    using Panel::Close;
    using Panel::Open;
    using Panel::Reopen;

    void ShowSample(int /*face*/) override { Open(); }
};

}  // namespace kv
