#pragma once

#include <deque>
#include <string>

#include "platform/base/per_run.h"

namespace kv {

// How the next full-screen advertisement goes.
enum class AdOutcome {
    WATCHED,             // to its end, then closed; a rewarded one pays before the close
    BY_HAND,             // stays until its close button is tapped
    CLOSED_EARLY,        // after a second, and pays nothing
    REWARD_AFTER_CLOSE,  // watched, but the reward is reported a moment after the close
    REWARD_TOO_LATE,     // ... or a quarter of a minute after it
    REWARD_TWICE,
    REWARD_AT_ONCE,  // closes and pays before anybody could have watched it
    DISPLAY_ERROR,
    NO_ANSWER,  // nothing shows, and the service never says a word about it
};

enum class AdSupply { FILLED, NO_FILL, LOAD_ERROR, ONLY_INTERSTITIALS };

// How the next purchase goes.
enum class PurchaseOutcome {
    PAID,
    BY_HAND,  // the sheet stays until Buy or Cancel is tapped
    CANCELLED,
    FAILED,
    DEFERRED,  // until PayDeferredPurchases
    REPORTED_TWICE,
};

enum class FetchOutcome { SUCCEEDS, SLOW, FAILS, CANCELLED, THROTTLED, PENDING, UNAVAILABLE };

// The good and bad days of the simulated services. A test or a script sets them in one line:
//
//     Simulation::NextAd(AdOutcome::CLOSED_EARLY);
//     Simulation::reachable = false;
struct Simulation {
    // Somebody sits at the window. Otherwise advertisements are WATCHED and purchases PAID, unless told otherwise.
    static inline PerRun<bool> attended;

    static void NextAd(AdOutcome outcome) { nextAds->push_back(outcome); }
    static void SetAdSupply(AdSupply supply);  // what it no longer supplies expires at once

    static void NextPurchase(PurchaseOutcome outcome) { nextPurchases->push_back(outcome); }
    static void PayDeferredPurchases();
    static void CancelSubscriptions();              // each ends with its period; until then they renew
    static inline PerRun<bool> storeAnswers{true};  // when it is initialised
    static inline PerRun<double> dateIsAhead;       // seconds; the store keeps the right time if the calendar does not

    static void ForgetOutcomes() {
        nextAds->clear();
        nextPurchases->clear();
    }

    static inline PerRun<FetchOutcome> fetch;  // of remote values; set it before the first frame
    static inline PerRun<bool> reachable{true};
    static inline PerRun<std::string> deviceCountry{"US"};
    static inline PerRun<std::string> campaign;  // that brought the player; empty: none did

    // For the services.
    static AdOutcome TakeAdOutcome() { return Take(*nextAds, attended ? AdOutcome::BY_HAND : AdOutcome::WATCHED); }
    static PurchaseOutcome TakePurchaseOutcome() {
        return Take(*nextPurchases, attended ? PurchaseOutcome::BY_HAND : PurchaseOutcome::PAID);
    }

private:
    template <class Outcome>
    static Outcome Take(std::deque<Outcome>& queue, Outcome usual) {
        if (queue.empty()) return usual;
        const Outcome next = queue.front();
        queue.pop_front();
        return next;
    }

    static inline PerRun<std::deque<AdOutcome>> nextAds;
    static inline PerRun<std::deque<PurchaseOutcome>> nextPurchases;
};

}  // namespace kv
