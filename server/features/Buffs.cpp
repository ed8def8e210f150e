#include "server/features/Buffs.h"

#include "engine/core/Run.h"
#include "game/protocol/game/production.pb.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"

namespace server {
namespace {

using game::BuffType;

constexpr int kSlotBuff = int(BuffType::ProductSlotCount);
constexpr const char* kBlessingEnds = "blessing";

struct Buffs {
  std::vector<int> blessings;
  // Values by buff. One that has ended stays as 0, since the game only merges them.
  std::map<int, int> pass;
  std::vector<int> slotBuildings;
  FIELDS(blessings, pass, slotBuildings)
};

// Those that there were when the player left, if any has changed since. Their game reckons with them until it
// hears of the change, and so does the server with what was done before that.
struct BuffsAtLeaving {
  Buffs buffs;
  Moment until = 1;  // 0 while the player is away
  FIELDS(buffs, until)
};

const Buffs& BuffsOf(Player& player) {
  const BuffsAtLeaving& earlier = player.Get<BuffsAtLeaving>();
  return Now() < earlier.until ? earlier.buffs : player.Get<Buffs>();
}

const game::BuffList* RowOfBuff(int buff) {
  return game::FindRow(Data().items.buffConfig.buffList, &game::BuffList::buffId, buff);
}

// --- What the game is told ---

void TellBlessings(Player& player) {
  ws::PushBuffInfoAll all;
  for (const int id : player.Get<Buffs>().blessings) {
    const game::BuffList* row = RowOfBuff(id);
    if (!row) continue;
    ws::Buff& buff = *all.add_buffall();
    buff.set_id(id);
    buff.set_val(row->value);
    buff.set_bufftype(row->buffType);
    buff.set_expiretime(DeadlineOf(player, kBlessingEnds, id));
    for (const int target : row->targetIds) buff.add_bufftargets(target);
  }
  player.Push("game.buff.all", all);
}

void TellPassBuffs(Player& player) {
  ws::PushBuffInfo info;
  for (const auto& [id, value] : player.Get<Buffs>().pass) {
    ws::Buff& buff = *info.add_bufflist();
    buff.set_id(id);
    buff.set_val(value);
    buff.set_bufftype(id);
    if (id == kSlotBuff)
      for (const int unit : player.Get<Buffs>().slotBuildings) buff.add_bufftargets(unit);
  }
  if (info.bufflist_size() > 0) player.Push("game.buff.info", info);
}

// --- Beginning and end ---

Buffs& EditBuffs(Player& player) {
  BeforePaceChanges(player);
  if (!player.IsOnline() && player.Get<BuffsAtLeaving>().until != 0)
    player.Edit<BuffsAtLeaving>() = {player.Get<Buffs>(), 0};
  return player.Edit<Buffs>();
}

void Bless(Player& player, const game::BuffList& row, int times) {
  std::vector<int>& blessings = EditBuffs(player).blessings;
  if (std::ranges::count(blessings, row.buffId) == 0) blessings.push_back(row.buffId);
  if (row.duration > 0) {
    const Moment from = std::max(Now(), DeadlineOf(player, kBlessingEnds, row.buffId));
    SetDeadline(player, kBlessingEnds, row.buffId, from + int64_t{row.duration} * times);
  }
  TellBlessings(player);
}

void RaisePassBuff(Player& player, int buff, int value) {
  CatchUp(player);  // else the end of a season that they have missed would take it away
  int& own = EditBuffs(player).pass[buff];
  own = std::max(own, value);
  TellPassBuffs(player);
  Did(player, {Verb::Earned, buff});
}

std::vector<ItemConf> GiveBuff(Player& player, ItemConf reward) {
  if (const game::BuffList* row = RowOfBuff(reward.id))
    Bless(player, *row, reward.num);
  else
    RaisePassBuff(player, reward.id, reward.num);
  return {};
}

// Slots for some buildings. The other items of this type are things to keep, as nets against raccoons.
std::vector<ItemConf> GiveSlots(Player& player, ItemConf reward) {
  const game::BuffList* row = RowOfBuff(reward.id);
  if (!row || row->buffType != kSlotBuff) return {reward};
  CatchUp(player);
  std::vector<int>& buildings = player.Edit<Buffs>().slotBuildings;
  for (const int unit : row->targetIds)
    if (std::ranges::count(buildings, unit) == 0) buildings.push_back(unit);
  RaisePassBuff(player, kSlotBuff, row->value);
  GivePlacesOfSlots(player, reward.id);
  return {};
}

void EndPassBuffs(Player& player, int) {
  if (player.Get<Buffs>().pass.empty()) return;
  Buffs& buffs = EditBuffs(player);
  for (auto& [id, value] : buffs.pass) value = 0;
  buffs.slotBuildings.clear();
  TellPassBuffs(player);
}

void Return(Player& player) {
  if (player.Get<BuffsAtLeaving>().until == 0) player.Edit<BuffsAtLeaving>().until = Now();
}

void BoostByBuffs(Player& player, game::Boosts& boosts) {
  for (const int id : BuffsOf(player).blessings) {
    const game::BuffList* row = RowOfBuff(id);
    if (row && row->buffType == int(BuffType::CropSpeedUp))
      boosts.blessings.push_back({row->value, row->targetIds});
  }
  boosts.crops += PassBuff(player, int(BuffType::CropSpeedUp));
  boosts.room += PassBuff(player, int(BuffType::StashCapacityUp));
  for (const int unit : BuildingsWithPassSlots(player)) boosts.slots[unit] += PassBuff(player, kSlotBuff);
}

}  // namespace

int PassBuff(Player& player, int buff) {
  const std::map<int, int>& pass = BuffsOf(player).pass;
  return pass.contains(buff) ? pass.at(buff) : 0;
}

const std::vector<int>& BuildingsWithPassSlots(Player& player) { return BuffsOf(player).slotBuildings; }

void EndBlessing(Player& player, int buff) {
  if (std::ranges::count(player.Get<Buffs>().blessings, buff) == 0) return;
  std::erase(EditBuffs(player).blessings, buff);
  CancelDeadline(player, kBlessingEnds, buff);
  TellBlessings(player);
}

bool EndsWithSeason(int reward) {
  const game::BuffList* row = RowOfBuff(reward);
  return row ? row->buffType == kSlotBuff : game::TypeOfItem(reward) == game::ItemType::Buff;
}

// Most players have places left to buy, so that room for one more alone would give them nothing.
void GivePlacesOfSlots(Player& player, int reward) {
  const game::BuffList* row = RowOfBuff(reward);
  if (!row || row->buffType != kSlotBuff) return;
  for (const int unit : row->targetIds) AddPlaces(player, unit, row->value);
}

FEATURE(Buffs) {
  game.OnEnter(Return);
  on.Reward(game::ItemType::Buff, GiveBuff);
  on.Reward(game::ItemType::BpBuffType, GiveSlots);
  on.Deadline(kBlessingEnds, [](Player& player, int64_t buff) { EndBlessing(player, int(buff)); });
  on.NewPeriod("pass buffs", kSeasons, EndPassBuffs);
  on.Pace(BoostByBuffs);
  on.State(TellBlessings);
  on.State(TellPassBuffs);
}

}  // namespace server
