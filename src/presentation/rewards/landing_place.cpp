#include "presentation/rewards/landing_place.h"

#include <array>

#include "platform/base/per_run.h"

namespace kv {
namespace {

constexpr std::size_t kKinds = static_cast<std::size_t>(LandingKind::LOOTBOXES) + 1;

PerRun<std::array<LandingPlace*, kKinds>> places;

}  // namespace

LandingPlace* LandingPlace::Of(LandingKind kind) { return places->at(static_cast<std::size_t>(kind)); }

void LandingPlace::RegisterFor(LandingKind kind) { places->at(static_cast<std::size_t>(kind)) = this; }

LandingPlace::~LandingPlace() {
    for (LandingPlace*& place : *places) {
        if (place == this) place = nullptr;
    }
}

}  // namespace kv
