#pragma once

#include <array>

#include "core/flow_checker.h"
#include "platform/base/names.h"
#include "platform/base/per_run.h"

namespace kv {

// The panels that somebody on a lower floor asks about, each under the name of its class.
enum class PanelName {
    NewMainMenu,
    MenuOptionsAndPause,
    InventoryMenu,
    EquipItemScreen,
    LBoxReceiveMenu,
    CustomizationMenu,
    IAP_Controller,
    VipPack,
    PremiumPackFullScreen,
    Fullscr_Offer_PlanetPack,
    AdsComboOffer_Promo,
    AdClaimLB_Promo,
    NoAdsPromo,
    PlanetsMenu,
    PlanetMissionScreen,
    PVPscreenMenu,
    MatchmakingScreen,
    DailyMissionsController,
    PatrolScreen,
    UserXpMenu
};

// Who is open. A Panel whose class is named above writes its state here by itself.
class OpenPanels {
public:
    static FlowChecker::FlowState StateOf(PanelName panel) { return (*states)[static_cast<std::size_t>(panel)]; }
    static bool IsOpen(PanelName panel) { return StateOf(panel) != FlowChecker::OFF; }  // also on its way in or out

    static void Set(PanelName panel, FlowChecker::FlowState state) {
        (*states)[static_cast<std::size_t>(panel)] = state;
    }

private:
    static inline PerRun<std::array<FlowChecker::FlowState, detail::kEnumValueCount>> states;
};

}  // namespace kv
