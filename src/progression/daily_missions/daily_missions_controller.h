#pragma once

#include <string>
#include <vector>

#include "core/daily_progress.h"
#include "core/my_list.h"
#include "core/unlocks.h"
#include "platform/base/calendar.h"
#include "presentation/kit/panel.h"

namespace kv {

class AudioClip;
class DailyMission;
class DM_MsReward;
class DM_WeeklyMsRewards;
class MyButton;
class OfferCooldownTimer;
class ParticleSystem;
class ScrollRect;
class Text;

// The day's pack of missions, which is new at every midnight, and the window that shows it.
class DailyMissionsController final : public Panel {
public:
    static constexpr int ACTIVATED_AFTER_LVL = Unlocks::kDailyMissionsAfterLevel;

    static inline Ref<DailyMissionsController> inst;
    static inline Signal<bool> rewardClaimed;  // true: of a mission; false: of the week's track
    static inline Signal<> closedByButton;

    void Init();
    static bool Activated();

    // The pack.
    bool MissionsInitCheckUp();  // once in a run; true if it armed a new pack
    void PrepareNewMissions();
    void RefreshUncompleteMissions();  // every card, whatever its state
    DailyMission& MissionFor(DailyTask task) const;
    bool CheckClaim() const;
    bool HasUnfinishedMissions() const;
    Button* GetMissionToClaim() const;  // both may be none
    DM_MsReward* GetMilestoneToClaim() const;
    std::string GetCompleteMissionNames();  // since the last call

    // The window.
    bool ShowUp(bool sfx);
    void HideDown(bool snd);
    bool Dismiss() override;
    bool IsOnOrOpening() const { return IsOn() || IsOpening(); }
    void ShowUpTabContent();

    // For cards and track.
    void OnMissionRewardGranted(const Object& place, const std::string& missionName);
    void OnMilestoneRewardGranted(const Object& place);

    bool ShowOnGameStart = true;  // it may still open by itself

    // scene
    DM_WeeklyMsRewards* weeklyMsRewards = nullptr;
    ScrollRect* missionsList = nullptr;  // it holds the cards
    Text* txt_newMissionsTimer = nullptr;
    Image* light = nullptr;
    Object* rt_rvBtnsWrapper = nullptr;
    MyButton* go_refreshMissions = nullptr;
    Object* rt_adsImgWrapper = nullptr;
    OfferCooldownTimer* refreshCooldown = nullptr;
    ParticleSystem *pe_milestoneReward = nullptr, *pe_missionClaim = nullptr;
    ParticleSystem *pe_missionsRV_fullscreen = nullptr, *pe_missionsRV_button = nullptr;
    const AudioClip *snd_claim2 = nullptr, *snd_refresh = nullptr;

    void Describe(auto& fields) {
        Panel::Describe(fields);
        KV_FIELDS(weeklyMsRewards, missionsList, txt_newMissionsTimer, light, rt_rvBtnsWrapper, go_refreshMissions);
        KV_FIELDS(rt_adsImgWrapper, refreshCooldown, pe_milestoneReward, pe_missionClaim, pe_missionsRV_fullscreen);
        KV_FIELDS(pe_missionsRV_button, snd_claim2, snd_refresh);
    }
    void OnLoaded(Reader& reader) override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void ShowSample(int face) override;

private:
    void ListenToProgress();
    void InitMotions();

    void ReserDailyMission();
    void ArmCards(bool firstPack);
    void SortMissionsByTimesUsed_ascend();
    void RenewSiblingIDs(bool write);
    void RebuildPackIfEmpty();
    void CheckTimer();
    void OnPackRenewed();
    void OnRefreshPressed();

    bool CheckRvBtnsEnabled();  // true if no card is left unfinished
    void UpdateNewMissionsTimerTxt();
    void ShowUpMissions(bool withStartDelay);
    void SortMission();

    void Pose(float value) override;
    void OnBackdropTap() override;
    void OnCloseButton() override;
    void OnClosing() override;
    void OnClosed() override;

    MyList<DailyMission*> allMissions{14};
    std::vector<DailyMission*> missionsCurr;  // in the order of their arming
    std::vector<std::string> completeMissionNames;
    int dmTimesPreparedEver = 0, dmRefreshTimesUsedToday = 0;
    bool missionsInitCheckUpOk = false;
    bool closesWithSound = true;
    float timeCapacitor = 0.f;
    float lightAlpha = 1.f;
    int adIconPulses = 0;  // above 0 it pulses; else it rests
    TweenValue tween_light, tween_rays, tween_rewardHop, tween_rvBtns, tween_adIcon;
};

}  // namespace kv
