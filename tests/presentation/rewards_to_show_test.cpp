#include "presentation/rewards/rewards_to_show.h"
#include "core/open_panels.h"

#include <gmock/gmock.h>

#include "arena_stage.h"
#include "platform/storage/disk.h"
#include "presentation/rewards/earned_blueprints_effect.h"
#include "presentation/rewards/flying_lootboxes.h"

namespace kv {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class Menu : public ArenaStage {
public:
    explicit Menu(Disk* disk = nullptr) : ArenaStage({.disk = disk}) { RewardsToShow::Init(); }

    // Seconds from a check until the first card and the first box show; -1 for never.
    std::array<float, 2> Check(float startDelay) {
        const TimePoint start = Time::GameTime();
        std::array seconds{-1.f, -1.f};
        RewardsToShow::CheckRewardsToShow(startDelay);
        for (; Time::GameTime() < start + 4.f; Step()) {
            if (seconds[0] < 0.f && !Shown<EarnedBlueprint>().empty()) seconds[0] = Time::GameTime() - start;
            if (seconds[1] < 0.f && !Shown<FlyingLootbox3D>().empty()) seconds[1] = Time::GameTime() - start;
        }
        return seconds;
    }

    std::vector<std::string_view> Cards() const {
        std::vector<std::string_view> kinds;
        for (const EarnedBlueprint* card : Shown<EarnedBlueprint>()) kinds.push_back(card->object->Name());
        return kinds;
    }
};

auto After(float seconds) { return testing::FloatNear(seconds, 0.03f); }
const auto kNothingFlies = ElementsAre(-1.f, -1.f);

TEST(RewardsToShow, BoxesWaitForCardsAndEachShowsOnce) {
    struct Case {
        bool cards, boxes;
        float startDelay, cardsAfter, boxesAfter;
    };
    Menu menu;
    for (const Case& one : {Case{true, false, 0.8f, 0.8f, -1.f},
                            {false, true, 0.8f, -1.f, 0.8f},
                            {true, true, 0.8f, 0.8f, 1.6f},
                            {true, true, 0.f, 0.f, 0.8f}}) {
        if (one.cards) RewardsToShow::SetUpCardsToShow(1, 0, 0, 0);
        if (one.boxes) RewardsToShow::SetLootBoxesToShow(0, 1, 0);
        EXPECT_THAT(menu.Check(one.startDelay), ElementsAre(After(one.cardsAfter), After(one.boxesAfter)));
        EXPECT_THAT(menu.Check(0.f), kNothingFlies);
    }
}

TEST(RewardsToShow, TheLastCountsOutliveARestartUntilTheyAreShown) {
    MemoryDisk disk;
    {
        Menu menu(&disk);
        RewardsToShow::SetUpCardsToShow(4, 4, 4, 4);
        RewardsToShow::SetUpCardsToShow(1, 0, 2, 0);
        RewardsToShow::SetLootBoxesToShow(0, 0, 2);
    }
    {
        Menu menu(&disk);
        RewardsToShow::CheckRewardsToShow(0.f);
        menu.StepSeconds(1.f);
        EXPECT_THAT(menu.Cards(), UnorderedElementsAre("Melee", "Shield", "Shield"));
        const auto boxes = menu.Shown<FlyingLootbox3D>();
        ASSERT_EQ(boxes.size(), 2u);
        EXPECT_TRUE(boxes[0]->boxTypes[static_cast<std::size_t>(LootBoxType::ULTRA)]->IsActive());
    }
    EXPECT_THAT(Menu(&disk).Check(0.f), kNothingFlies);
}

TEST(RewardsToShow, APlayerWhoGoesOnToTheLeagueAtOnceStillSeesThem) {
    Menu menu;
    RewardsToShow::SetUpCardsToShow(1, 0, 0, 0);
    RewardsToShow::SetLootBoxesToShow(0, 1, 0);
    RewardsToShow::CheckRewardsToShow(0.8f);
    menu.StepSeconds(0.4f);
    EXPECT_THAT(menu.Check(0.f), ElementsAre(After(0.4f), After(1.2f)));
}

TEST(RewardsToShow, WhatIsDueBehindAnOfferNeverFlies) {
    Menu menu;
    RewardsToShow::SetUpCardsToShow(1, 1, 1, 1);
    RewardsToShow::SetLootBoxesToShow(1, 0, 0);
    OpenPanels::Set(PanelName::PremiumPackFullScreen, FlowChecker::FLOW_TO_ON);
    EXPECT_THAT(menu.Check(0.8f), kNothingFlies);
    OpenPanels::Set(PanelName::PremiumPackFullScreen, FlowChecker::OFF);
    EXPECT_THAT(menu.Check(0.f), kNothingFlies);
}

}  // namespace
}  // namespace kv
