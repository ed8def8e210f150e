/*
 * Vitality is an item the player holds, and this code raises, lowers and reports it. Deeds add to
 * it through CountForLifeTree, passing hours take from it through BeginHour, and both end in
 * ChangeVitality, which settles the amount, then the stage with its buffs, and then tells the
 * game. LifeTree keeps what the item can't: crops towards the next point, the stage whose buffs
 * were given, and past amounts.
 */
#include "server/features/Vitality.h"

#include "game/config/records/ConfigRows.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/rules/ItemIds.h"
#include "game/rules/LifeStages.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Buffs.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::kVitalityKey;

constexpr Cycle kHours{kHour};
constexpr int kPointsPerOrder = 1, kLossPerHour = 1;
constexpr int kRestingVitality = 10;  // time alone takes it no lower
constexpr int kGoldenChance = 10;
constexpr size_t kDaysKept = 9;

struct LifeTree {
  struct Record {
    Moment time = 0;
    int vitality = 0;
    FIELDS(time, vitality)
  };
  int crops = 0;  // towards the next point
  int stage = 0;  // whose blessings the player has
  std::vector<Record> history;
  FIELDS(crops, stage, history)
};

const game::LifeSystemConfig& LifeTreeConfig() { return Data().lifeTree; }

void TellVitality(Player& player) {
  ws::LifeInfo info;
  const auto add = [&](LifeTree::Record record) {
    *info.add_liferecords() = ws::LifeRecord({.lifeval = record.vitality, .recordtime = record.time});
  };
  std::ranges::for_each(player.Get<LifeTree>().history, add);
  // The present amount goes last and isn't kept in the history.
  add({Now(), CountItem(player, kVitalityKey)});
  player.Push("game.life.info", info);
}

void FollowStage(Player& player) {
  const game::LifeStageItem* now = StageAt(LifeTreeConfig(), CountItem(player, kVitalityKey));
  // Without a stage for this amount the old buffs stay. The saved stage keeps the same buffs from
  // being given again at each change.
  if (!now || now->stage == player.Get<LifeTree>().stage) return;
  const int last = std::exchange(player.Edit<LifeTree>().stage, now->stage);
  if (const auto* before = game::FindRow(LifeTreeConfig().lifeStage, &game::LifeStageItem::stage, last))
    for (const int buff : BuffsOf(*before)) EndBlessing(player, buff);
  for (const int buff : BuffsOf(*now)) GiveReward(player, buff, 1);
}

void ChangeVitality(Player& player, int by) {
  const int before = CountItem(player, kVitalityKey);
  // The limits give way to an amount that is already outside them: 12 less 5 stops at 10, but 6
  // less 5 stays 6 instead of rising to 10.
  const int after =
      std::clamp(before + by, std::min(before, kRestingVitality), std::max(before, LifeTreeConfig().lifeMax));
  if (after > before) GiveItems(player, {{kVitalityKey, after - before}});
  if (after < before) PayItems(player, {{kVitalityKey, before - after}});
  FollowStage(player);
  TellVitality(player);
}

void CountForLifeTree(Player& player, DeedList deeds) {
  const int crops = CountDeeds(deeds, {Verb::Harvested}), orders = CountDeeds(deeds, {Verb::FinishedOrder});
  if (crops + orders == 0 || !HasPassed(player, Gate::LifeTree)) return;
  int& saved = player.Edit<LifeTree>().crops;
  // Crops that don't make a full point are kept. If a point took 10, then 7 saved and 5 new would
  // bring 1 and leave 2.
  const int points = (saved + crops) / game::kCropsPerHeart + orders * kPointsPerOrder;
  saved = (saved + crops) % game::kCropsPerHeart;
  if (points > 0) ChangeVitality(player, points);
}

void BeginHour(Player& player, int last) {
  if (!HasPassed(player, Gate::LifeTree)) return;
  std::vector<LifeTree::Record>& history = player.Edit<LifeTree>().history;
  // Recorded before the loss, so this is what the player had when the last hour ended. The first
  // time nothing is lost, but ChangeVitality still looks up the stage.
  history.push_back({last == 0 ? Now() : kHours.End(last), CountItem(player, kVitalityKey)});
  if (history.size() > kDaysKept) history.erase(history.begin());
  ChangeVitality(player, last == 0 ? 0 : -kLossPerHour * (kHours.Current() - last));
}

}  // namespace

int GoldenCropChance(Player& player) {
  return player.Get<LifeTree>().stage == LifeTreeConfig().lifeStage.back().stage ? kGoldenChance : 0;
}

FEATURE(Vitality) {
  on.NewPeriod("life tree", kHours, BeginHour);
  on.Deeds(CountForLifeTree);
  on.State(TellVitality);
}

}  // namespace server
