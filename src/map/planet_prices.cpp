#include "map/planet_prices.h"

#include "core/remote/my_firebase_remote_config.h"
#include "core/saturating.h"

namespace kv::PlanetPrices {

int Of(int id_total, bool afterGroups) {
    using Remote = MyFirebaseRemoteConfig;
    constexpr int kLastNamed = 4;
    if (id_total <= 0) return 0;
    // In a damaged record the next planet may have any number.
    const auto basic = static_cast<std::size_t>(id_total - 1);
    if (afterGroups && basic < BasicUnlockPrices.size()) return BasicUnlockPrices[basic];
    switch (id_total) {
        case 1: return Remote::price_medals_moon;
        case 2: return Remote::price_medals_alien1;
        case 3: return Remote::price_medals_alien2;
        default:
            return SaturateToInt(*Remote::price_medals_alien3 +
                                 std::int64_t{id_total - kLastNamed} * *Remote::price_medals_step);
    }
}

}  // namespace kv::PlanetPrices
