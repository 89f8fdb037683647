#pragma once

#include "presentation/kit/panel.h"

namespace kv {

class LBoxManager;
class Text;

// The screen on which boxes are opened. It has the box dropped, the loot drawn when it lands and revealed when
// the lid is up; then it offers the next box, all that are left, or the way back.
class LBoxReceiveMenu final : public Panel {
public:
    using HideCheck = std::function<bool()>;  // reopens where the player came from; false keeps the menu

    static inline Ref<LBoxReceiveMenu> inst;
    static constexpr float kDarkenTime = 0.25f;

    // For the lessons; `showing` tells them that a box was chosen.
    static inline Signal<> lootShown;        // and the buttons with it
    static inline Signal<> lootItemClicked;  // one was put on or off

    void Init();
    void ShowUp(LBoxManager* boxManager, bool openAll, HideCheck wayBack);
    void Hide();              // without the hide check, for whoever opens another page; only if CanClick
    bool Dismiss() override;  // with it
    bool CanClick() const;    // every tap on the menu, its cells and its rows asks this
    bool IsActive() const { return !IsOff(); }

    void OnBtn_OpenAll_or_Next_Clicked(bool openAll);
    void ToggleBtns(bool toggleOn);
    void ToggleDarkenScreen(bool toggleOn, float time);

    // From the box scene.
    void OnLootBoxArrived();
    void OnLootBoxOpened();

    // From the grid and the list.
    void PlayShowLootSound();
    void OnLootShowUpComplete();
    void OnNewLootItemClicked(bool toggleDarkenScreen);
    void OnLootRestored();  // the player wants the shrunken loot back

    // scene
    Rect* rt_btnBck = nullptr;
    Rect* rt_btnsWrapper = nullptr;
    Object* go_layer_next = nullptr;
    Object* go_layer_ok = nullptr;
    Text* txt_quantity = nullptr;
    Object* go_openAll = nullptr;
    Image* img_darken = nullptr;
    float time_show = 0.25f, time_hide = 0.18f;

    void Describe(auto& fields) {
        Panel::Describe(fields);
        KV_FIELDS(rt_btnBck, rt_btnsWrapper, go_layer_next, go_layer_ok, txt_quantity, go_openAll, img_darken);
        KV_FIELDS(time_show, time_hide);
    }
    void ShowSample(int face) override;
    int SampleFaces() const override;

private:
    void Pose(float shown) override;
    void OnClosing() override;
    void OnClosed() override;

    void ScaleBtns(float shown);
    void OnBtnsMoved();
    static void SendLootAway();

    Color color_darken;
    float btnsStdY = 0.f;
    FlowChecker flowChecker_btns;
    TweenValue tween_showHide_btns, tween_darken;
    bool animation_receiveLoot_active = false;
    LBoxManager* currBoxManager = nullptr;
    HideCheck hideCheck;
    bool open_all_or_one = false;
    int soundCounter = 0;
};

}  // namespace kv
