// The promos that follow a battle. Each waits its turn in the menu's queue, and keeps the menu until it has closed.
// None comes over a window that the player has opened meanwhile.

#include "core/fight.h"
#include "core/lesson.h"
#include "core/menu_turn.h"
#include "core/open_panels.h"
#include "core/planet_map.h"
#include "core/player_prefs_controller.h"
#include "shop/iap_controller.h"
#include "shop/offers/planet_pack_promo.h"
#include "shop/offers/premium_promo.h"
#include "shop/promo_schedule.h"
#include "shop/vip/vip_pack.h"

namespace kv {
namespace {

constexpr int kWinPromosAfterLevel = 5, kFailPromosAfterLevel = 6;

}  // namespace

bool IAP_Controller::CanShowWinPromo() { return *PlayerPrefsController::level > kWinPromosAfterLevel; }
bool IAP_Controller::CanShowFailPromo() { return *PlayerPrefsController::level > kFailPromosAfterLevel; }

void IAP_Controller::TryToShowPromoWithTicket(bool win_or_fail) {
    const bool mapCelebrates = !PlanetMap::inst->CanShowPromo();
    if (Lesson::InMenuTutorialActive() || Fight::now->enemyIsBoss || mapCelebrates) return;
    if (std::exchange(onFailPromoShown, false)) return;  // one battle's rest
    BlockingController::menu->CheckPerformThis(&TicketOf(win_or_fail));
}

bool IAP_Controller::TryToShowPromo_onWin() {
    return CanShowWinPromo() && MenuTurn::IsFree({.ticket = &TicketOf(/*win=*/true)}) &&
           PromoSchedule::AfterWin([this](PromoType type) { return ShowPromo(type); });
}

bool IAP_Controller::TryToShowPromo_onFail() {
    return CanShowFailPromo() && !OpenPanels::HasPopup() &&
           PromoSchedule::AfterFail([this](PromoType type) { return ShowPromo(type); });
}

bool IAP_Controller::ShowPromo(PromoType type) {
    if (type == PromoType::VIP) return vipPack->TryToShowPromo();
    return type == PromoType::PREM ? premiumPack->TryToShowUp(0.f) : fullscrPlanetPack->TryToShowUp(0.f);
}

void IAP_Controller::RemovePromoTask(bool win_or_fail) {
    BlockingController::menu->RemoveTicket(&TicketOf(win_or_fail));
}

void IAP_Controller::OnPromoHidden(bool win_or_fail) {
    BlockingController::menu->CheckPerformNext(&TicketOf(win_or_fail));
}

void IAP_Controller::OnAnyPromoHidden() {
    OnPromoHidden(/*win_or_fail=*/true);
    OnPromoHidden(/*win_or_fail=*/false);
}

}  // namespace kv
