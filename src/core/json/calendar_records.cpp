#include "core/json/calendar_records.h"

namespace kv {
namespace {

std::vector<MonthlyRewardDay> RewardsOn(std::initializer_list<int> days) {
    std::vector<MonthlyRewardDay> rewards;
    for (const int day : days) rewards.push_back({.Id = static_cast<int>(rewards.size()) + 1, .DayClaim = day});
    return rewards;
}

MonthlyRewardDay* FindReward(std::vector<MonthlyRewardDay>& rewards, int id) {
    for (MonthlyRewardDay& reward : rewards) {
        if (reward.Id == id) return &reward;
    }
    return nullptr;
}

}  // namespace

DataChallenge::DataChallenge()
    : Month(Calendar::Now().Month()),
      MonthlyRewards(RewardsOn({7, 14, 21, DateTime::DaysInMonth(Calendar::Now().Year(), Month)})) {}

MonthlyRewardDay* DataChallenge::GetRewardDay(int id) { return FindReward(MonthlyRewards, id); }

DataLoginGift::DataLoginGift() : MonthlyRewards(RewardsOn({8, 15, 22, 28})) {}

MonthlyRewardDay* DataLoginGift::GetRewardDay(int id) { return FindReward(MonthlyRewards, id); }

}  // namespace kv
