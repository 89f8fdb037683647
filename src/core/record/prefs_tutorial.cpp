#include "core/record/prefs_tutorial.h"

#include "core/saturating.h"

namespace kv {

void PrefsTutorial::AddTutorialLootBoxStage() {
    TUTORIAL_LOOTBOX_STAGE.SetMirrored(tutorialLootBoxStage, SaturatingAdd(tutorialLootBoxStage, 1));
}

}  // namespace kv
