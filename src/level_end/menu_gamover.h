#pragma once

#include "ui/sliding_panel.h"

namespace kv {

// The panel that closes a battle, with one button: on to the next level, or another try.
class MenuGamover final : public SlidingPanel {
public:
    static inline Ref<MenuGamover> inst;

    MenuGamover() : SlidingPanel(0.45f, 0.23f, -600.f) {}

    // Under the retry button stands the retry caption, or else the one that leads back.
    void Show(bool next, bool retryOrBack_txt);

    void ShowSample(int face) override;
    int SampleFaces() const override { return 3; }

    // scene
    Object* go_next = nullptr;
    Object* go_retry = nullptr;
    Object* go_failTxt_retry = nullptr;
    Object* go_failTxt_back = nullptr;
    Curve curve_btnsShake_fx;  // degrees

    void Describe(auto& fields) {
        SlidingPanel::Describe(fields);
        KV_FIELDS(go_next, go_retry, go_failTxt_retry, go_failTxt_back, curve_btnsShake_fx);
    }
    void OnLoaded(Reader& reader) override;
    void OnCreate() override;

private:
    void OnOpened() override;
    void OnClosed() override { tween_animation->Break(); }
    void OnButtonPressed(bool next);

    float scaleStd = 1.f;
    TweenValue tween_animation_next;
    TweenValue tween_animation_retry;
    TweenValue* tween_animation = &tween_animation_next;  // how the waiting button draws the eye
};

}  // namespace kv
