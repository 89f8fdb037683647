#pragma once

#include <array>
#include <string>

#include "core/daily_progress.h"
#include "core/record/prefs_progression.h"
#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class Button;
class Image;
class ProgressBar;
class Rect;
class Text;

// One counted task of the day, and its card. It keeps its count in the player's record.
class DailyMission final : public Component {
public:
    using State = DailyMissionState;
    using CanBeUsed = bool (*)();

    static inline PerRun<bool> invertPivot;  // the side from which the first card flies in

    void Init(CanBeUsed itsCanBeUsed, Action onGoBtnClicked);

    void Rearm(int amountNeededSpecified = -1);  // not above 0: a target is drawn
    void Defuse();
    void AddProgress(int amount, bool write);
    void SiblingID_set(int siblingIdToSet, bool write);
    float ValueSort() const;  // the higher, the further up

    // The card.
    void ShowUp(float delay, bool invPivot);
    void Deact();
    void OnUpdate_rewardHop(float percent);
    void OnUpdate_raysFX(float percent);

    State currState = State::OFF;
    int amountHas = 0, amountNeeded = 0;
    int timesUsed = 0;
    int siblingID = 0;              // its place in the pack
    CanBeUsed canBeUsed = nullptr;  // whether it may be dealt

    // scene
    int id = 0;  // stored in records: never renumbered
    DailyTask task = DailyTask::COMPLETE_MISSIONS;
    std::string missionName;     // for the battle report
    std::string descriptionRaw;  // "{0}" stands for the target
    int amountNeededMin = 1, amountNeededMax = 1;
    Rect* rt_innerWrapper = nullptr;
    Rect* rt_rewardCores = nullptr;
    Text *txt_rewardCoresAmount = nullptr, *txt_description = nullptr;
    ProgressBar* progressBar = nullptr;
    Object* img_progressBarFill_ok = nullptr;
    std::array<Image*, 2> rays{};
    Button *go_go = nullptr, *go_claim = nullptr;
    Object* go_finish = nullptr;  // the check mark
    Curve curve_hill;

    void Describe(auto& fields) {
        KV_FIELDS(id, task, missionName, descriptionRaw);
        KV_RANGE(amountNeededMin, 1, 1000);
        KV_RANGE(amountNeededMax, 1, 1000);
        KV_FIELDS(rt_innerWrapper, rt_rewardCores, txt_rewardCoresAmount, txt_description, progressBar);
        KV_FIELDS(img_progressBarFill_ok, rays, go_go, go_claim, go_finish, curve_hill);
    }

private:
    void SetState(State state, bool write);
    void PrepareVisual();
    void OnClaimClicked();

    float startAngleZ = 0.f;
    TweenValue tween_showUp, tween_finishCheckMark;
};

}  // namespace kv
