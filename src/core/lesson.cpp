#include "core/lesson.h"

#include "core/record/prefs_tutorial.h"

namespace kv {

bool Lesson::CanShowInt() {
    const FUWStage stage = PrefsTutorial::FUWtutor_stage_get();
    return stage == FUWStage::Lvl_win_afterMsg || stage == FUWStage::Complete;
}

void Lesson::GiveChance(LessonCue cue, float delay) {
    if (*teacher != nullptr) (*teacher)->GiveChance(cue, delay);
}

std::optional<ItemID> Lesson::TryGetTutorialLoot() {
    return *teacher != nullptr ? (*teacher)->TryGetTutorialLoot() : std::nullopt;
}

}  // namespace kv
