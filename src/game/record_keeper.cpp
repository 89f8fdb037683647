#include "game/record_keeper.h"

#include "core/game_state.h"
#include "platform/storage/preferences.h"
#include "presentation/effects/oops_msg.h"

namespace kv {
namespace {

constexpr float kNoticeTime = 6.f;

}  // namespace

KV_COMPONENT(RecordKeeper);

// The menu comes back behind the curtain, where nobody sees the wait for the disk.
void RecordKeeper::OnFrame() {
    using enum Disk::Health;
    const bool wasInMenu = std::exchange(inMenu, GameState::current == GameStateType::PREPARE);
    if (!inMenu) return;
    if (!wasInMenu) Preferences::Secure();

    const Disk::Health health = Disk::Current().GetHealth();
    const Disk::Health before = std::exchange(told, health);
    if (health == NOT_SAVING && (before != NOT_SAVING || !wasInMenu))
        OopsMsg::inst->ShowUp("Your progress\ncannot be saved", kNoticeTime);
    if (health == RESTORED && before == SOUND) OopsMsg::inst->ShowUp("Your damaged save\nwas repaired", kNoticeTime);
}

}  // namespace kv
