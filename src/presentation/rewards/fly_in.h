#pragma once

#include <span>
#include <vector>

#include "platform/scene/component.h"
#include "presentation/rewards/flying_icon.h"
#include "presentation/rewards/landing_place.h"

namespace kv {

// What the effects that send rewards to a landing place have in common. They only show: the caller
// has already stored the reward. The caller's action always runs, once, however the flight goes.
class FlyIn : public Component {
public:
    static constexpr float kBurstReach = 190.f;

    Vector3 Destination() const;
    virtual void OnLanded(FlyingIcon& icon) = 0;

    // scene
    Object* transformDestination = nullptr;  // where icons go while no landing place is registered

    void Describe(auto& fields) { KV_FIELDS(transformDestination); }

protected:
    explicit FlyIn(RewardKind rewardKind) : kind(rewardKind) {}

    // The template itself and copies of it, all hidden.
    template <class Icon>
    std::vector<Icon*> MakePool(Icon* original, int count) {
        std::vector<Icon*> pool{original};
        while (std::ssize(pool) < count) pool.push_back(Copy(original, object));
        for (Icon* icon : pool) Adopt(*icon);
        return pool;
    }
    void Adopt(FlyingIcon& icon);

    // Ends the play that may still run, and runs its action.
    void Restart(int amountBefore = 0);
    // Readies the first `count` icons: holds that grow, shares that add up, the action on the last.
    void Deal(int count, int amount, Action onComplete);
    void AddAmountForItem(int addAmound);
    static void RunActionOf(FlyingIcon& icon);
    LandingPlace* Place() const { return LandingPlace::Of(kind); }

    std::vector<FlyingIcon*> icons;

private:
    const RewardKind kind;
    int amountShown = 0;
};

}  // namespace kv
