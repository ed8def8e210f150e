/*
 * Harvested and collected goods add to a count for each item; when that count reaches the next
 * level's threshold, the player may ask for the level. The level then feeds into the chance of a
 * bonus yield. All of it works on the player's Mastery record, which is told in full with the
 * state.
 */
#include "server/features/Mastery.h"

#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/Bounds.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MasteryRow.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Vitality.h"

namespace server {
namespace {

// Returns a copy, with level 1 and no count for an item without an entry, so that asking never
// creates one.
Mastery::Skill SkillAt(Player& player, int item) {
  const auto& skills = player.Get<Mastery>().byItem;
  return skills.contains(item) ? skills.at(item) : Mastery::Skill();
}

void DescribeSkill(int item, const Mastery::Skill& skill, ws::CareerMasterInfo& info) {
  info.set_itemid(item);
  info.set_itemcnt(skill.count);
  info.set_level(skill.level);
}

void TellSkills(Player& player) {
  ws::PushCareerMasterInfo all;
  for (const auto& [item, skill] : player.Get<Mastery>().byItem)
    DescribeSkill(item, skill, *all.add_careermasterinfos());
  player.Push("100", all);
}

// The game counts along, so nothing is pushed.
void CountHarvests(Player& player, DeedList deeds) {
  for (const Deed& deed : deeds) {
    if (deed.verb != Verb::Harvested && deed.verb != Verb::Collected) continue;
    int& count = player.Edit<Mastery>().byItem[deed.what].count;
    count = std::min(count + deed.count, game::kMostCount);
  }
}

void RaiseSkill(Player& player, const ws::UpgradeCareerMasterInfoReq& request,
                ws::UpgradeCareerMasterInfoResp& reply) {
  const game::ItemConfData* item = Data().items.GetOrDefault(request.itemid());
  Mastery::Skill skill = SkillAt(player, request.itemid());
  const auto* next =
      item ? game::MasteryRow(Data().careerConditions, skill.level + 1, item->buildTime) : nullptr;
  // Also refuses unknown items and levels without a row. The count isn't spent by a raise, so
  // thresholds are totals.
  if (!next || skill.count < next->count)
    throw Refusal{game::NetWorkErrorCode::StateError, "the next level isn't reached"};
  ++skill.level;
  player.Edit<Mastery>().byItem[item->id] = skill;
  DescribeSkill(item->id, skill, *reply.add_careermasterinfos());
}

}  // namespace

int DrawBonusYield(Player& player, const game::ItemConfData& item, bool isCrop) {
  const ItemConf* price = game::FindRow(item.sellList, &ItemConf::id, game::kCoinKey);
  // The row depends on the coin price here, but on the build time when a level is raised.
  const auto* gain =
      game::MasteryRow(Data().careerLevels, SkillAt(player, item.id).level, price ? price->num : 0);
  const int chance = (gain ? gain->probability : 0) + (isCrop ? GoldenCropChance(player) : 0);
  if (chance <= 0) return 0;
  int& luck = player.Edit<Mastery>().byItem[item.id].luck;
  // At a chance of 30, luck goes 30, 60, 90, 120: the fourth call pays and leaves 20 for the next
  // bonus.
  if ((luck += chance) < 100) return 0;
  luck -= 100;
  // Without a row the chance came from the golden crop alone, which brings one more.
  return gain ? std::max(gain->increment, 1) : 1;
}

FEATURE(Mastery) {
  game.Answer("101", RaiseSkill);
  on.Deeds(CountHarvests);
  on.State(TellSkills);
}

}  // namespace server
