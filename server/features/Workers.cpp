/*
 * Hires, trains and dresses the player's workers, and pays out what they find while the player is
 * away. The state is in Workers::hired, where an entry means that somebody is hired; EditWorker
 * refuses anyone else. Requests check everything about levels first, then pay through
 * PayForTraining, then change the worker through Promote or Retrain. DescribeWorker makes the
 * message about a worker for replies, for the player's own island and for visitors. TellFinds
 * works from the time that NoteSeen keeps up to date every second.
 */
#include "server/features/Workers.h"

#include "engine/core/Json.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"
#include "server/features/Visitors.h"
#include "server/features/Visits.h"

namespace server {
namespace {

using game::NetWorkErrorCode;
using game::SkillType;

// --- Levels, skills and targets ---

// What the player says is missing is paid for in crystals.
void PayForTraining(Player& player, const std::vector<ItemConf>& costs,
                    const game::Repeated<ws::CommonItemInfo>& missing) {
  ItemCounts price = Sum(costs);
  std::vector<ItemConf> bought;
  for (const ws::CommonItemInfo& item : missing) {
    // The price shrinks with each entry, so an item listed twice can't be bought beyond what it
    // costs. contains() comes before the lookup, which would otherwise add the item.
    if (item.itemcnt() < 1 || !price.contains(item.itemid()) || item.itemcnt() > price[item.itemid()])
      throw Refusal{NetWorkErrorCode::ParamError, "that isn't part of the price"};
    price[item.itemid()] -= item.itemcnt();
    bought.push_back({item.itemid(), item.itemcnt()});
  }
  // If 10 cards are due and 4 are missing, the player pays 6 cards and the crystals that 4 are
  // worth at their level.
  const std::optional<int> crystals = game::CrystalPrice(Data().payment.exchangeConfig.exchangeInfo,
                                                         CountItem(player, game::kLevelKey), bought);
  if (!crystals) throw Refusal{NetWorkErrorCode::ParamError, "that isn't for sale"};
  // Added, not set, because the price itself may include crystals.
  price[game::kCrystalKey] += *crystals;
  // Drops items bought in full, and the crystals when nothing was missing.
  std::erase_if(price, [](const auto& entry) { return entry.second == 0; });
  PayItems(player, price);
}

void LevelUp(Player& player, const ws::NpcLevelUpReq& request, ws::NpcLevelUpResp& reply) {
  const int npcId = request.npcid();
  const auto& hired = player.Get<Workers>().hired;
  // For somebody who isn't hired yet the next level is 1, so hiring is the first level up.
  const int level = hired.contains(npcId) ? hired.at(npcId).level + 1 : 1;
  const game::LevelConfig* first = RulesOfWorkers().GetNpcLevelConfig(npcId, 1);
  const game::UpgradeCost* cost = RulesOfWorkers().GetUpgradeCost(npcId, level);
  // A request may leave the level at 0. If it names one, it has to be the next, so repeating a
  // request that has already been met is refused instead of paid for again.
  if (request.level() != 0 && request.level() != level)
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("{} isn't about to reach that level", npcId)};
  if (!first || !cost)
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} has no level {}", npcId, level)};
  // The player's level is held against the worker's first level only, whichever level they are
  // about to reach.
  if (CountItem(player, game::kLevelKey) < first->unlockLevel)
    throw Refusal{NetWorkErrorCode::ErrUnlock, "the player's level is too low"};
  for (const int unit : cost->reqBuildings)
    if (!HasFinished(player.Get<Island>(), unit))
      throw Refusal{NetWorkErrorCode::ErrUnlock, fmt::format("that takes building {}", unit)};
  PayForTraining(player, cost->costs, request.exchangeitem());
  Promote(player, npcId);
  Did(player, {level == 1 ? Verb::Hired : Verb::Trained, npcId});
  *reply.mutable_npcinfo() = DescribeWorker(npcId, EditWorker(player, npcId));
}

void Teach(Player& player, const ws::NpcSkillLevelUpReq& request, ws::NpcInfo& reply) {
  const int npcId = request.npcid();
  const SkillType skill = SkillType(request.skillid());
  // Refers to the player's own record, not a copy, as the reply reads it again after Retrain.
  const Worker& worker = EditWorker(player, npcId);
  const int level = worker.SkillLevel(skill) + 1;
  const game::LevelStageSkill* stage = RulesOfWorkers().GetSkillStage(npcId, skill, level);
  const game::SkillUpgrade* cost = RulesOfWorkers().GetSkillUpgrade(skill, level);
  if (!stage || !cost) throw Refusal{NetWorkErrorCode::ParamError, "there is no more to learn"};
  // Skills are bound to the worker's level, not to the player's.
  if (worker.level < stage->unlockLevel)
    throw Refusal{NetWorkErrorCode::ErrUnlock, "the worker's level is too low"};
  PayForTraining(player, cost->costs, request.gemexchangeitem());
  Retrain(player, npcId, [&](Worker& pupil) { pupil.skills[int(skill)] = level; });
  Did(player, {Verb::Trained, npcId});
  reply = DescribeWorker(npcId, worker);
}

void ChangeTarget(Player& player, const ws::ChangeNpcTargetReq& request, ws::NpcInfo& reply) {
  const int npcId = request.npcid();
  const Worker& worker = EditWorker(player, npcId);
  if (std::ranges::count(RulesOfWorkers().GetNpcBuffIdsByIdAndLevel(npcId, worker.level),
                         request.targetid()) == 0)
    throw Refusal{NetWorkErrorCode::ErrUnlock, "they haven't learnt that yet"};
  // Choosing the same target again changes nothing, but is still answered.
  if (worker.target != request.targetid())
    Retrain(player, npcId, [&](Worker& own) { own.target = request.targetid(); });
  reply = DescribeWorker(npcId, worker);
}

// --- Clothes ---

// What the game shows somebody in before they are hired.
std::vector<int> FirstClothes(int npcId) {
  std::map<int, std::vector<int>> clothes;
  const std::string error =
      engine::FromJson(GameSettings().clientexcfg().at("npcLockSkinList"), clothes, "npcLockSkinList");
  if (!error.empty()) throw std::runtime_error(error);
  // Somebody without an entry in the setting gets an empty list.
  return clothes[npcId];
}

// Refuses what isn't this worker's, and two of one type.
std::vector<const game::NpcFashionsData*> Outfit(int npcId, const google::protobuf::RepeatedField<int>& ids) {
  std::vector<const game::NpcFashionsData*> outfit;
  std::set<game::NpcFashionType> types;
  for (const int id : ids) {
    const game::NpcFashionsData* fashion = RulesOfWorkers().GetFashion(id);
    // insert() reports false when the type is already there, so this refuses two hats as well as
    // the same id twice. An empty list passes and gives an empty outfit.
    if (!fashion || fashion->npcId != npcId || !types.insert(fashion->typeId).second)
      throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} can't wear {}", npcId, id)};
    outfit.push_back(fashion);
  }
  return outfit;
}

void BuyClothes(Player& player, const ws::NpcBuySkinReq& request, ws::NpcBuySkinResp& reply) {
  Worker& worker = EditWorker(player, request.npcid());
  for (const game::NpcFashionsData* fashion : Outfit(request.npcid(), request.skinlist())) {
    // The list may hold clothes the worker has already; they cost nothing more and aren't added
    // twice.
    if (std::ranges::count(worker.owned, fashion->id) > 0) continue;
    if (fashion->price.empty() || !game::IsOnSale(*fashion, Now()))
      throw Refusal{NetWorkErrorCode::BuyError, fmt::format("{} isn't on sale", fashion->id)};
    // Where several prices are listed, the first one is charged.
    PayItems(player, Sum({fashion->price.front()}));
    worker.owned.push_back(fashion->id);
  }
  reply.set_npcid(request.npcid());
  *reply.mutable_skinlist() = request.skinlist();
}

void Dress(Player& player, const ws::NpcSkinSaveReq& request, ws::NpcSkinSaveResp& reply) {
  Worker& worker = EditWorker(player, request.npcid());
  for (const game::NpcFashionsData* fashion : Outfit(request.npcid(), request.skinlist()))
    if (std::ranges::count(worker.owned, fashion->id) == 0)
      throw Refusal{NetWorkErrorCode::StateError, fmt::format("{} isn't bought", fashion->id)};
  // Replaces all they wore, so whatever isn't in the list comes off, and an empty list takes off
  // everything. The loop above has checked each piece before anything changes.
  worker.worn.assign(request.skinlist().begin(), request.skinlist().end());
  reply.set_npcid(request.npcid());
  *reply.mutable_skinlist() = request.skinlist();
}

// --- The first one ---

// Who may hire somebody has the cards for the first one. Newcomers get them with that level; whoever had
// passed it before it brought any gets them here.
void GiveFirstCards(Player& player, int) {
  // Once somebody is hired, this never gives anything again.
  if (!HasPassed(player, Gate::NpcCultivate) || !player.Get<Workers>().hired.empty()) return;
  const int firstNpc = Data().npcs.npcInfo.npcDetail.front().id;
  const ItemConf* price =
      game::FindRow(RulesOfWorkers().GetUpgradeCost(firstNpc, 1)->costs, &ItemConf::id, game::kNpcCardKey);
  // Tops up to the price: if the first one costs 10 cards and the player has 4, they get 6. On a
  // later day nothing is added as long as they still have them.
  const int missing = price ? price->num - CountItem(player, game::kNpcCardKey) : 0;
  if (missing > 0) GiveItems(player, {{game::kNpcCardKey, missing}});
}

// --- What they find while the player is away ---

struct LastSeen {
  Moment time = 0;
  FIELDS(time)
};

void NoteSeen(Player& player) {
  // Called every second, but writes at most once a minute. Until somebody is hired the time stays
  // 0, so the days before that bring no finds.
  if (Now() - player.Get<LastSeen>().time >= kMinute && !player.Get<Workers>().hired.empty())
    player.Edit<LastSeen>().time = Now();
}

// The better somebody is trained, the more they find: half a minute of the player's work in a night at first,
// two minutes at their last level.
int CoinsFound(int playerLevel, int workerLevel, int hours) {
  // Eight hours at worker level 1 are 8 * 3 / 48, half a minute of earnings; at level 10 they are
  // 8 * 12 / 48, two minutes. Dividing last rounds down only once.
  return game::EarnedAMinute(playerLevel) * hours * (2 + workerLevel) / 48;
}

void TellFinds(Player& player) {
  constexpr int kMostHours = 8, kHoursPerCard = 2;
  // Has to be read before NoteSeen, which moves it to the present.
  const int64_t seen = player.Get<LastSeen>().time;
  // Only full hours count, and no more than eight: 2 hours 59 minutes are 2, a week is 8. The rest
  // isn't saved for later. A clock that went backwards gives 0.
  const int hours = seen == 0 ? 0 : int(std::clamp<int64_t>((Now() - seen) / kHour, 0, kMostHours));
  NoteSeen(player);
  ItemCounts finds;
  for (const auto& [npcId, worker] : player.Get<Workers>().hired) {
    finds[game::kCoinKey] += CoinsFound(CountItem(player, game::kLevelKey), worker.level, hours);
    finds[game::kNpcCurrency1Key] += hours;
    // Rounded down for each worker: after 5 hours three workers bring 2 cards each, 6 in all.
    finds[game::kNpcCardKey] += hours / kHoursPerCard;
  }
  std::erase_if(finds, [](const auto& entry) { return entry.second == 0; });
  ws::PushNpcProductInfo push;
  game::WriteItems(finds.empty() ? finds : GiveRewards(player, finds), *push.mutable_offlinerewards());
  // A second sign-in mustn't hide what the player hasn't been told of yet.
  if (push.offlinerewards_size() > 0) player.Push("game.noc.product.info", push);
}

// --- Who there is ---

// The people who live on every island, and where workers first stand.
struct IslandResident {
  static constexpr auto kSheet = "residents";
  int id = 0, avatar = 0;
  std::string cell;
  FIELDS(id, avatar, cell)
};

void TellPeople(Player& player) {
  ws::NpcConfig people;
  for (const IslandResident& resident : Rows<IslandResident>()) {
    *people.add_npclist() = ws::Npc(
        {.id = std::to_string(resident.id), .avatarid = resident.avatar, .borngridpos = resident.cell});
  }
  ws::PushNpcInfo workers;
  const auto& hired = player.Get<Workers>().hired;
  // Everybody in the data is listed; those who aren't hired are described by an empty Worker at
  // level 0.
  for (const game::NpcDetail& npc : Data().npcs.npcInfo.npcDetail)
    *workers.add_npclist() = DescribeWorker(npc.id, hired.contains(npc.id) ? hired.at(npc.id) : Worker());

  // The orders come first: the game puts everybody on the island when it has the other two.
  TellVisitors(player);
  player.Push("game.npc.res.info", workers);
  player.Push("game.npc.config", people);
}

}  // namespace

// Made anew for each call. Callers go on using the pointers it returns when it is gone, so these
// have to lead into the data and not into the object.
game::WorkerRules RulesOfWorkers() { return game::WorkerRules(Data().npcs); }

Worker& EditWorker(Player& player, int npcId) {
  auto& hired = player.Edit<Workers>().hired;
  // Checked before the lookup below, which would otherwise hire them at no cost.
  if (!hired.contains(npcId))
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("{} isn't hired", npcId)};
  return hired[npcId];
}

ws::NpcInfo DescribeWorker(int npcId, const Worker& worker) {
  ws::NpcInfo info({.id = npcId, .level = worker.level, .targetid = worker.target});
  info.mutable_skininfo()->Add(worker.worn.begin(), worker.worn.end());
  info.mutable_unlockskininfo()->Add(worker.owned.begin(), worker.owned.end());
  for (const SkillType skill : {SkillType::ReduceTime, SkillType::PowerUp}) {
    *info.add_skillinfo() = ws::SkillInfo({.skillid = int(skill), .skilllevel = worker.SkillLevel(skill)});
  }
  // Somebody who isn't hired has no energy to show.
  if (worker.level == 0) return info;
  ws::NpcEnergyInfo& energy = *info.mutable_energyinfo();
  energy.set_energy(worker.energy);
  // One time serves two purposes: it is sent as the start of the work while they work, and as the
  // other start time while they don't. Only one of the two is set.
  worker.isWorking ? energy.set_coststarttime(worker.since) : energy.set_starttime(worker.since);
  return info;
}

void Promote(Player& player, int npcId) {
  // Leaves somebody who is hired as they are. A new worker starts at level 0, which the step below
  // makes 1. Neither price nor conditions are checked here, so callers do that first.
  player.Edit<Workers>().hired.try_emplace(npcId);
  Retrain(player, npcId, [npcId](Worker& worker) {
    // The rest is only for the first level; later ones keep target, energy and clothes.
    if (++worker.level > 1) return;
    const std::vector<int> targets = RulesOfWorkers().GetNpcBuffIdsByIdAndLevel(npcId, 1);
    worker.target = targets.empty() ? 0 : targets.front();
    // MaxEnergy is given the worker, so level and target have to be set by now.
    worker.energy = MaxEnergy(npcId, worker);
    worker.worn = worker.owned = FirstClothes(npcId);  // they come as they are
  });
}

FEATURE(Workers) {
  OnVisit(game, [](Player& host, Player&, ws::GetFriendAssetResp& island) {
    // Visitors see only those who are hired, unlike the player, who is told of everybody in
    // TellPeople.
    for (const auto& [id, worker] : host.Get<Workers>().hired)
      *island.add_npclist() = DescribeWorker(id, worker);
  });
  Rows<IslandResident>();
  game.Answer("npc.level.up.v2", LevelUp);
  game.Answer("npc.skill.level.up", Teach);
  game.Answer("npc.change.target", ChangeTarget);
  game.Answer("npc.skin.buy", BuyClothes);
  game.Answer("npc.skin.save", Dress);
  game.EverySecond(NoteSeen);
  on.NewPeriod("first worker", kDays, GiveFirstCards);
  on.State(TellPeople);
  on.State(TellFinds);
}

}  // namespace server
