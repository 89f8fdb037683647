#include "level_end/ad_offer.h"

#include "presentation/effects/oops_msg.h"
#include "publisher_sdk/ads_controller.h"

namespace kv {

bool CheckAdIsReady(float toastY) {
    if (AdsController::inst->IsRVready()) return true;
    OopsMsg::inst->ShowUp(OopsMsg::ADS_OOPS, -1.f, toastY);
    return false;
}

}  // namespace kv
