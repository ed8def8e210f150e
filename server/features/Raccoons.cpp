#include "server/features/Raccoons.h"

#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "server/Deeds.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Defences.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/features/Visits.h"
#include "server/neighbours/Habits.h"
#include "server/social/Friendships.h"

namespace server {
namespace {

using game::NetWorkErrorCode;
using game::ProductSlot;
using game::SlotStatus;
using game::SocialNotifyType;
using enum game::CropStealingState;

constexpr int kCrowd = 5;         // raccoons at work on one island
constexpr int kConsolation = 2;   // coins for each level of the player, when one was driven away
constexpr int kWatchfulness = 5;  // one theft in so many is noticed by a neighbour
constexpr const char* kTheftEnds = "theft";
constexpr const char* kNoticed = "raccoon noticed";

struct RaccoonRow {
  static constexpr auto kSheet = "raccoons";
  int number = 0, level = 0;
  FIELDS(number, level)
};
struct RaccoonFind {
  static constexpr auto kSheet = "raccoon_finds";
  int weight = 0;
  std::vector<ItemConf> items;
  FIELDS(weight, items)
};

// When the next one comes to where two friends are.
struct Hunts {
  std::map<int, Moment> next;  // by the host
};

struct TheftsBegun {
  DailyCount today;
  FIELDS(today)
};

// 0 for what no raccoon takes: also for what isn't a product, or has left the sheets since it was sown.
int SecondsFor(int crop) {
  const game::ItemConfData* item = Data().items.GetOrDefault(crop);
  return item ? item->stealTime : 0;
}

// The crop of a field. Null when the building is no field, or has nothing that a raccoon would take.
const ProductSlot* FieldCrop(Player& owner, const game::UserProduct& product) {
  const Building* building = engine::FindValue(owner.Get<Island>().buildings, product.uid);
  const ProductSlot* crop = building && building->unit == game::kPlowland ? product.Number(0) : nullptr;
  return crop && SecondsFor(crop->itemId) > 0 ? crop : nullptr;
}

// --- What the game is told ---

// A player who has deleted their account is told by id alone.
void ToMessage(Realm& realm, int player, ws::UserInfo& message) {
  message.set_userid(std::to_string(player));
  if (const auto person = FindPerson(realm, player)) person->ToMessage(message);
}

void ToMessage(Realm& realm, const Theft& theft, ws::NpcStealData& message) {
  message.set_npcid(theft.raccoon);
  ToMessage(realm, theft.thief, *message.mutable_fromuser());
  if (theft.victim) ToMessage(realm, theft.victim, *message.mutable_touser());
  message.set_itemid(theft.crop);
  message.set_targetid(theft.plot);
  message.set_endtime(theft.end);
  message.set_state(int(theft.state));
  message.set_productid(theft.product);
  message.set_propid(theft.prop);
  message.set_courage(game::kRaccoonCourage - int(theft.chasers.size()));
}

void TellRaccoons(Player& player) {
  ws::PushNpcStealData all;
  const std::map<int, Theft>& out = player.Get<Raccoons>().out;
  for (int number = 1; number <= CountRaccoons(player); ++number) {
    ws::NpcStealDataWithSelf& own = *all.add_selfnpcstealdatalist();
    own.set_stealremaincount(TheftsLeft(player));
    const auto theft = out.find(number);
    ToMessage(player.realm, theft != out.end() ? theft->second : Theft{number, player.id},
              *own.mutable_selfnpcstealdata());
  }
  for (const auto& [product, theft] : player.Get<Intruders>().thefts)
    ToMessage(player.realm, theft, *all.add_othernpcstealdatalist());
  all.set_stealremaincount(TheftsLeft(player));
  player.Push("game.npc.steal.data", all);
}

void TellThief(Player& thief, const Theft& theft) {
  ws::PushSelfNpcStealDriveResp push;
  ToMessage(thief.realm, theft, *push.mutable_selfnpcstealdata());
  thief.Push("game.npc.steal.drive", push);
}

void TellIsland(Player& victim, const Theft& theft) {
  ws::PushOtherNpcStealRecallResp push;
  ToMessage(victim.realm, theft, *push.mutable_othernpcstealdata());
  PushToIsland(victim, "game.npc.steal.recall", push);
}

// --- The two ends of a theft ---

// Null when the player has deleted their account, which thief and victim may do during a theft.
Player* PlayerOrNull(Realm& realm, int id) { return realm.HasPlayer(id) ? &realm.GetPlayer(id) : nullptr; }

// The victim's record of the theft. Null when the theft has ended for the victim.
Theft* IntruderOf(Player& victim, const Theft& theft) {
  const auto& thefts = victim.Get<Intruders>().thefts;
  const auto found = thefts.find(theft.product);
  const bool isSame = found != thefts.end() && found->second.thief == theft.thief &&
                      found->second.raccoon == theft.raccoon && found->second.end == theft.end;
  return isSame ? &victim.Edit<Intruders>().thefts.at(theft.product) : nullptr;
}

ProductSlot* CropOf(Player& victim, const Theft& theft) {
  std::map<int64_t, game::UserProduct>& products = EditProducts(victim, Now());
  const auto plot = products.find(theft.plot);
  ProductSlot* slot = plot != products.end() ? plot->second.InOutput(theft.product) : nullptr;
  return slot && slot->state != SlotStatus::Empty ? slot : nullptr;
}

void DelayCrop(Player& victim, const Theft& theft) {
  ProductSlot* crop = CropOf(victim, theft);
  const int64_t ripe = theft.end + SecondsFor(theft.crop);
  if (!crop || ripe <= Now()) return;
  crop->state = SlotStatus::InProduct;
  crop->finishTime = ripe;
  ws::PushUserProductInfoList push;
  *push.add_list() = ws::PushForProductFinish({.itemid = crop->itemId,
                                               .slotid = crop->slotId,
                                               .uniqueunitid = theft.plot,
                                               .finishtime = ripe,
                                               .productid = crop->productId});
  victim.Push("game.user.product.info", push);
}

// A neighbour's raccoon is free at once; a player's only when they have collected what it brought.
void Release(Player& thief, int raccoon) {
  CancelDeadline(thief, kTheftEnds, raccoon);
  if (FindNeighbour(thief.id)) thief.Edit<Raccoons>().out.erase(raccoon);
}

void Succeed(Player& thief, int64_t raccoon) {
  const auto& out = thief.Get<Raccoons>().out;
  if (!out.contains(int(raccoon)) || out.at(int(raccoon)).state != Stealing) return;
  Theft& theft = thief.Edit<Raccoons>().out.at(int(raccoon));
  theft.state = Success;
  Did(thief, {Verb::Stole, theft.crop});
  if (Player* victim = PlayerOrNull(thief.realm, theft.victim)) {
    if (Theft* intruder = IntruderOf(*victim, theft)) {
      intruder->state = Success;
      intruder->isHome = FindNeighbour(thief.id) != nullptr;
      TellIsland(*victim, *intruder);
    }
    DelayCrop(*victim, theft);
    Notify(*victim, thief.id, SocialNotifyType::StealCrop, {{theft.crop, 1}}, theft.end);
  }
  Release(thief, int(raccoon));
}

// Ends a failed theft for the thief. The victim's record of it is gone already.
void Fail(Realm& realm, const Theft& theft) {
  Player* thief = PlayerOrNull(realm, theft.thief);
  if (!thief || !thief->Get<Raccoons>().out.contains(theft.raccoon)) return;
  Theft& own = thief->Edit<Raccoons>().out.at(theft.raccoon);
  if (own.product != theft.product || own.state != Stealing) return;
  own.state = Failure;
  TellThief(*thief, own);
  Release(*thief, theft.raccoon);
}

// It gives up, and pays all who have chased it.
void DriveOff(Player& victim, Theft theft) {
  victim.Edit<Intruders>().thefts.erase(theft.product);
  Fail(victim.realm, theft);
  theft.state = Failure;
  TellIsland(victim, theft);
  // Whoever is there has had a part in it, whose finger it was.
  std::set<int> chasers = PeopleThere(victim);
  chasers.insert(theft.chasers.begin(), theft.chasers.end());
  chasers.erase(theft.thief);
  std::set concerned = chasers;
  concerned.insert(victim.id);
  for (const int id : chasers) {
    Player* each = PlayerOrNull(victim.realm, id);
    if (!each) continue;
    Did(*each, {Verb::DroveAway, theft.thief});
    GiveReward(*each, theft.crop, 1);
    if (Player* thief = PlayerOrNull(victim.realm, theft.thief))
      Notify(*thief, id, SocialNotifyType::DriveAwayThief, {{theft.crop, 1}});
    for (const int other : concerned)
      if (Player* helped = other == id ? nullptr : PlayerOrNull(victim.realm, other))
        Notify(*helped, id, SocialNotifyType::ChaseTogether, {{theft.crop, 1}});
  }
}

// Somebody on the victim's island chases it. False if it has given up.
bool Chase(Player& victim, int64_t product, int chaser) {
  Theft& intruder = victim.Edit<Intruders>().thefts.at(product);
  intruder.chasers.push_back(chaser);
  const bool stays = std::ssize(intruder.chasers) < game::kRaccoonCourage;
  stays ? TellIsland(victim, intruder) : DriveOff(victim, intruder);
  return stays;
}

// --- Requests of the thief ---

// A neighbour lets somebody's very first raccoon have its piece, whether they are at home or not.
bool IsLetOff(Player& thief, const Player& victim) {
  return FindNeighbour(victim.id) && thief.Get<TheftsBegun>().today.time == 0;
}

// Neighbours notice some of the raccoons although they are away.
bool IsNoticed(const Theft& theft, const Player& victim) {
  if (!FindNeighbour(victim.id) || AreNeighboursQuiet(victim.realm)) return false;
  return Dice(kNoticed, victim.id, theft.end).Range(0, kWatchfulness) == 0;
}

void SendRaccoon(Player& thief, const ws::NpcStealReq& request, ws::NpcStealRsp& reply) {
  if (request.touserid() == thief.id)
    throw Refusal{NetWorkErrorCode::ParamError, "those are the player's own crops"};
  if (TheftsLeft(thief) < 1) throw Refusal{NetWorkErrorCode::StateError, "no more thefts today"};
  Player& victim = thief.realm.GetPlayer(request.touserid());
  const bool isLetOff = IsLetOff(thief, victim);
  if (!isLetOff && FindPerson(thief.realm, victim.id)->isOnline &&
      !AreFriends(thief.realm, thief.id, victim.id))
    throw Refusal{NetWorkErrorCode::ErrUserIsOnline, "the owner is playing, and no friend"};

  const Theft theft = Steal(thief, request.npcid(), victim, request.targetid(), Now());
  if (theft.crop != request.itemid() || theft.product != request.productid())
    throw Refusal{NetWorkErrorCode::ParamError, "something else grows there"};
  thief.Edit<TheftsBegun>().today.Add();
  ToMessage(thief.realm, theft, *reply.mutable_selfnpcstealdata()->mutable_selfnpcstealdata());
  reply.mutable_selfnpcstealdata()->set_stealremaincount(TheftsLeft(thief));
  reply.set_stealremaincount(TheftsLeft(thief));
  if (theft.state == DefenseSuccessful) {
    reply.set_failtype(int(game::BeDefencedType::TriggerPropItem));
    reply.set_propsid(theft.prop);
  } else if (!isLetOff && IsNoticed(theft, victim)) {
    SetDeadline(victim, kNoticed, theft.product, Now() + SecondsFor(theft.crop) / 2);
  }
}

const Theft& Out(Player& thief, int raccoon) {
  const auto& out = thief.Get<Raccoons>().out;
  if (!out.contains(raccoon))
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("raccoon {} isn't out", raccoon)};
  return out.at(raccoon);
}

// Hands the player what their raccoon has brought, and frees the raccoon.
template <class Reply>
void Settle(Player& thief, int raccoon, Reply& reply) {
  if (Out(thief, raccoon).state == Stealing && IsOver(Out(thief, raccoon).end)) Succeed(thief, raccoon);
  const Theft theft = Out(thief, raccoon);
  if (theft.state == Stealing)
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("raccoon {} is still at it", raccoon)};

  ItemCounts gains{{game::kCoinKey, kConsolation * CountItem(thief, game::kLevelKey)}};
  if (theft.state == Success) {
    std::vector<int> weights;
    for (const RaccoonFind& find : Rows<RaccoonFind>()) weights.push_back(find.weight);
    gains = Sum(Rows<RaccoonFind>()[size_t(engine::Run::Get<engine::Random>().Weighted(weights))].items);
    AddCount(gains, theft.crop, 1);
  }
  thief.Edit<Raccoons>().out.erase(raccoon);
  if (Player* victim = PlayerOrNull(thief.realm, theft.victim))
    if (Theft* intruder = IntruderOf(*victim, theft)) intruder->isHome = true;
  game::WriteItems(GiveRewards(thief, gains), *reply.mutable_rewards());
  reply.set_npcid(raccoon);
}

void CollectLoot(Player& thief, const ws::NpcStealRewardReq& request, ws::NpcStealRewardResp& reply) {
  Settle(thief, request.npcid(), reply);
}

void Comfort(Player& thief, const ws::NpcDealStealDriveReq& request, ws::NpcDealStealDriveRsp& reply) {
  Settle(thief, request.npcid(), reply);
}

void Recall(Player& thief, const ws::NpcStealRecallReq& request, ws::NpcStealRecallRsp& reply) {
  Theft theft = Out(thief, request.npcid());
  if (theft.state != Stealing || theft.end <= Now()) return Settle(thief, request.npcid(), reply);
  thief.Edit<Raccoons>().out.erase(theft.raccoon);
  CancelDeadline(thief, kTheftEnds, theft.raccoon);
  Player* victim = PlayerOrNull(thief.realm, theft.victim);
  if (victim && IntruderOf(*victim, theft)) {
    victim->Edit<Intruders>().thefts.erase(theft.product);
    theft.state = Idle;
    TellIsland(*victim, theft);
  }
  reply.set_npcid(theft.raccoon);
}

// --- The victim, and who is with them ---

void Drive(Player& chaser, const ws::NpcStealDriveReq& request) {
  if (request.userid() == chaser.id) throw Refusal{NetWorkErrorCode::ParamError, "that is their own raccoon"};
  Player* host = HostOf(chaser);
  const Theft* gone = nullptr;
  for (Player* victim : {&chaser, host ? host : &chaser})
    for (const auto& [product, theft] : victim->Get<Intruders>().thefts) {
      if (theft.thief != request.userid() || theft.raccoon != request.npcid()) continue;
      if (theft.state == Stealing || (theft.state == Success && Now() < theft.end)) {
        // A neighbour who is at home joins in.
        if (Chase(*victim, product, chaser.id) && FindNeighbour(victim->id))
          Chase(*victim, product, victim->id);
        return;
      }
      gone = &theft;
    }
  // In a tunnel, nobody hears that it got away. And of two who chase it, one is always the first.
  if (gone) TellIsland(chaser.realm.GetPlayer(gone->victim), *gone);
}

// A neighbour notices the raccoon at their field, and chases it until it gives up.
void Notice(Player& victim, int64_t product) {
  const Theft* theft = engine::FindValue(victim.Get<Intruders>().thefts, product);
  bool isAtWork = theft && theft->state == Stealing;
  while (isAtWork) isAtWork = Chase(victim, product, victim.id);
}

void Listen(Player& player, DeedList deeds) {
  std::vector<Theft> ended;
  if (CountDeeds(deeds, {Verb::Harvested}) > 0)
    for (const auto& [product, theft] : player.Get<Intruders>().thefts)
      if (!CropOf(player, theft)) ended.push_back(theft);
  for (Theft& theft : ended) {
    // A harvest ends the chase: whoever was at it isn't left without what it brings.
    if (theft.state == Stealing && !theft.chasers.empty()) {
      DriveOff(player, theft);
      continue;
    }
    player.Edit<Intruders>().thefts.erase(theft.product);
    if (theft.state == Stealing) Fail(player.realm, theft);
    // Also the owner: a raccoon that came during the harvest has been shown to them since.
    theft.state = Idle;
    TellIsland(player, theft);
  }
}

// --- Neighbours ---

// One of a neighbour's sets to work there, or gets into a trap. While another is still at work, this one came
// earlier. False if nothing is ripe.
bool Prowl(const Encounter& at) {
  std::vector<int64_t> ripe;
  for (const auto& [plot, product] : EditProducts(at.player, Now())) {
    const ProductSlot* crop = FieldCrop(at.player, product);
    if (crop && crop->state == SlotStatus::Complete &&
        !at.player.Get<Intruders>().thefts.contains(crop->productId))
      ripe.push_back(plot);
  }
  if (ripe.empty()) return false;
  Player& thief = at.player.realm.GetPlayer(at.neighbour.id);
  int raccoon = 1;
  while (thief.Get<Raccoons>().out.contains(raccoon)) ++raccoon;
  Steal(thief, raccoon, at.player, ripe[size_t(at.dice.Range(0, int(ripe.size())))],
        AreRaccoonsAbout(at.player) ? at.time : Now());
  return true;
}

// They come while the player is away. The last one is still at work when the player returns.
void ProwlByNight(const Encounter& at) {
  if (at.player.IsOnline()) throw Refusal{NetWorkErrorCode::ErrUserIsOnline};
  Prowl(at);
}

// Once a friend is with them.
bool AttractsRaccoons(Player& host) {
  return host.IsOnline() && !HostOf(host) && !AreNeighboursQuiet(host.realm) &&
         HasPassed(host, Gate::NpcCultivate);
}

// Where a friend is with the player, they come every few minutes: there is somebody to chase them with.
void ComeToBeChased(Player& host, Player& guest) {
  constexpr int kFirst = kMinute, kPause = 3 * kMinute, kNothingRipe = 20;
  if (!AttractsRaccoons(host) || FindNeighbour(guest.id) || !AreFriends(host.realm, host.id, guest.id))
    return;
  const auto [turn, isNew] = host.realm.Shared<Hunts>().next.try_emplace(host.id, Now() + kFirst);
  if (AreRaccoonsAbout(host)) turn->second = Now() + kPause;
  if (Now() < turn->second) return;
  turn->second = Now() + kNothingRipe;
  engine::Random dice = Dice("hunt", host.id, Now());
  try {
    if (Prowl({host, AnyNeighbour(dice), dice, Now()})) turn->second = Now() + kPause;
  } catch (const Refusal&) {
    // That neighbour's raccoons are all out.
  }
}

void ShowToVisitors(Player& host, Player& guest, ws::GetFriendAssetResp& island) {
  ComeToBeChased(host, guest);
  for (const auto& [product, theft] : host.Get<Intruders>().thefts)
    if (!theft.isHome) ToMessage(host.realm, theft, *island.add_npcstealdatalist());
}

}  // namespace

bool WasRipeJustNow(Player& owner, int64_t product) {
  constexpr int kLongestStroke = 10;  // seconds over all fields, until the harvest is sent
  const auto& thefts = owner.Get<Intruders>().thefts;
  const auto theft = thefts.find(product);
  return theft != thefts.end() && theft->second.state == Success &&
         Now() <= theft->second.end + kLongestStroke;
}

bool AreRaccoonsAbout(Player& host) {
  return std::ranges::any_of(host.Get<Intruders>().thefts,
                             [](const auto& entry) { return entry.second.state == Stealing; });
}

int CountRaccoons(Player& player) {
  const int level = CountItem(player, game::kLevelKey);
  return int(
      std::ranges::count_if(Rows<RaccoonRow>(), [&](const RaccoonRow& row) { return row.level <= level; }));
}

int TheftsLeft(Player& player) {
  return std::max(0, Data().activities.npcStealData.dailyCount - player.Get<TheftsBegun>().today.Today());
}

Theft Steal(Player& thief, int raccoon, Player& victim, int64_t plot, Moment time) {
  if (raccoon < 1 || raccoon > CountRaccoons(thief) || thief.Get<Raccoons>().out.contains(raccoon))
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("raccoon {} isn't free", raccoon)};
  std::map<int64_t, game::UserProduct>& products = EditProducts(victim, Now());
  const auto product = products.find(plot);
  const ProductSlot* crop = product != products.end() ? FieldCrop(victim, product->second) : nullptr;
  if (!crop) throw Refusal{NetWorkErrorCode::ParamError, "no crop grows there"};

  const std::map<int64_t, Theft>& others = victim.Get<Intruders>().thefts;
  const auto other = others.find(crop->productId);
  if (other != others.end() && other->second.state != DefenseSuccessful)
    throw Refusal{NetWorkErrorCode::ErrRepeatSteal, "a raccoon has been there"};
  if (crop->state != SlotStatus::Complete && !IsOver(crop->finishTime))
    throw Refusal{NetWorkErrorCode::StateError, "it isn't ripe"};
  const auto isAtWork = [](const auto& entry) { return entry.second.state == Stealing; };
  if (std::ranges::count_if(others, isAtWork) >= kCrowd)
    throw Refusal{NetWorkErrorCode::ErrStealCookNumOutOfLimit, "the island is crowded"};

  Theft theft{.raccoon = raccoon,
              .thief = thief.id,
              .victim = victim.id,
              .crop = crop->itemId,
              .plot = plot,
              .product = crop->productId,
              .end = time + SecondsFor(crop->itemId)};
  theft.prop = TriggerProp(victim, plot);
  if (theft.prop) {
    theft.state = DefenseSuccessful;
    theft.end = time;
    theft.isHome = true;
    const ItemCounts loot{{theft.crop, 1}};
    Notify(victim, thief.id, SocialNotifyType::TriggerSelfTrap, loot, time, theft.prop);
    Notify(thief, victim.id, SocialNotifyType::TriggerOthersTrap, loot, time, theft.prop);
  } else {
    thief.Edit<Raccoons>().out[raccoon] = theft;
    SetDeadline(thief, kTheftEnds, raccoon, theft.end);
  }
  victim.Edit<Intruders>().thefts[theft.product] = theft;
  TellRaccoons(victim);
  return theft;
}

FEATURE(Raccoons) {
  Rows<RaccoonRow>();
  Rows<RaccoonFind>();
  game.Answer("npc.steal.apply", SendRaccoon);
  game.Answer("npc.steal.recall", Recall);
  game.Answer("npc.get.steal.reward", CollectLoot);
  game.Answer("npc.steal.drive", Drive);
  game.Answer("npc.steal.drive.deal", Comfort);
  on.StateOf("raccoons", kDays, TellRaccoons);
  on.Deeds(Listen);
  on.Deadline(kTheftEnds, Succeed);
  on.Deadline(kNoticed, Notice);
  OnVisit(game, ShowToVisitors);
  // Their workers make up for what it costs them.
  AddHabit(game,
           {.name = "raccoon", .every = kHour, .gate = Gate::NpcCultivate, .missed = 3, .act = ProwlByNight});
}

}  // namespace server
