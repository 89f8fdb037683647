#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "combat/damage_type.h"

namespace kv {

class Animator;

// A blow that is on its way to the player.
struct ComingBlow {
    float in;  // seconds of game time
    DamageType type;

    static std::optional<ComingBlow> Sooner(std::optional<ComingBlow> one, std::optional<ComingBlow> other) {
        return !one || (other && other->in < one->in) ? other : one;
    }
};

// Knows of the blows that no timer of a strike tells: those that a running clip is about to deal, and
// those in the air.
class BlowForecast {
public:
    // This clip event hurts the player, `flight` seconds later. Without a type it is that of the strike.
    void Watch(std::string_view operation, float flight = 0.f, std::optional<DamageType> type = {});
    // A watched event that names a limb by its number hurts only while this says that the limb is there.
    void SetLimbs(std::function<bool(int number)> isThere) { hasLimb = std::move(isThere); }
    // Something has left that lands in so many seconds. Of several, the first to land counts.
    void Expect(float seconds, DamageType type);
    void Forget() { inTheAir.reset(); }

    std::optional<ComingBlow> Next(const Animator* animator, DamageType typeOfStrike) const;

private:
    struct HurtingEvent {
        std::string_view operation;
        float flight;
        std::optional<DamageType> type;
    };
    struct Landing {
        float at;  // game time
        DamageType type;
    };

    std::optional<ComingBlow> NextInTheAir() const;
    std::optional<ComingBlow> NextOfClip(const Animator& animator, DamageType typeOfStrike) const;

    std::vector<HurtingEvent> events;
    std::function<bool(int number)> hasLimb;
    std::optional<Landing> inTheAir;
};

}  // namespace kv
