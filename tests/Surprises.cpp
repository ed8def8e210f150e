/*
 * Puts a player into situations that otherwise take waiting or play: thefts, mail, sales, nearly
 * finished orders, spilled goods. BringSurprises runs the scenes in turn, each in its own
 * realm.Do, and a Refusal ends only the scene that meets it. Scenes edit the stored state directly
 * or call the server's functions, and the two with raccoons share RipenFields and EndThefts.
 */
#include "tests/Surprises.h"

#include "game/rules/ItemIds.h"
#include "server/Deeds.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Leagues.h"
#include "server/features/Mail.h"
#include "server/features/Market.h"
#include "server/features/Orders.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/features/Tasks.h"
#include "server/features/Warehouse.h"
#include "server/features/Workers.h"

namespace server {
namespace {

using namespace game;

constexpr int kFriend = 90002;

// Those that are empty grow wheat.
std::vector<int64_t> RipenFields(Player& owner) {
  // Callers take front() and back(), so the owner needs at least one field, and two if the
  // raccoons of OwnRaccoonsSteal are to go to different ones.
  std::vector<int64_t> fields;
  for (auto& [id, product] : EditProducts(owner, Now())) {
    if (GetBuilding(owner, id).unit != kPlowland) continue;
    ProductSlot& crop = product.output.front();
    if (crop.itemId == 0) crop.itemId = kWheat;
    crop.state = SlotStatus::Complete;
    crop.finishTime = Now();
    fields.push_back(id);
  }
  return fields;
}

void EndThefts(Player& thief, Player& victim) {
  thief.Edit<Raccoons>().out.clear();
  victim.Edit<Intruders>().thefts.clear();
}

// kRobbed is the thief here and the victim in OwnRaccoonsSteal, so the second scene doesn't clear
// away the theft of the first.
void ARaccoonComes(Player& player) {
  Player& thief = player.realm.GetPlayer(kRobbed);
  EndThefts(thief, player);
  Steal(thief, 1, player, RipenFields(player).front(), Now());
}

// One is at work, and the other has been driven away.
void OwnRaccoonsSteal(Player& player) {
  Player& victim = player.realm.GetPlayer(kRobbed);
  const std::vector<int64_t> fields = RipenFields(victim);
  EndThefts(player, victim);
  Steal(player, 1, victim, fields.back(), Now());
  const Theft failed = Steal(player, 2, victim, fields.front(), Now());
  if (failed.prop != 0) return;  // a net has stopped it
  // The raccoon stays in `out`, marked as failed, while the victim's record of the theft goes.
  player.Edit<Raccoons>().out.at(failed.raccoon).state = CropStealingState::Failure;
  victim.Edit<Intruders>().thefts.erase(failed.product);
}

void AFriendWrites(Player& player) {
  SendMail(player, "mail_welcome", {{kCoinKey, 7}});
  DeliverGift(player, kFriend);
  SendThanks(player, kFriend);
}

// What is on sale is sold, and something new is offered.
void TheStallSells(Player& player) {
  std::vector<Listing>& places = player.Edit<Stall>().places;
  for (Listing& place : places)
    if (place.state == ListingState::OnSale) Sell(player.realm, place, kFriend);
  const auto free = std::ranges::find(places, ListingState::Empty, &Listing::state);
  // With no place empty, nothing new is offered. The listing is written straight into its place,
  // and no wheat is taken from the player for it.
  if (free == places.end()) return;
  *free = {.id = free->id, .state = ListingState::OnSale, .item = kWheat, .count = 2, .price = 20};
}

// One crate of each ship is still to be loaded.
void ShipsAreAlmostFull(Player& player) {
  for (auto& [id, order] : player.Edit<Orders>().all) {
    if (order.type != OrderType::Train || order.finish != 0) continue;
    // With three idle crates open, the test below sees 3, 2 and 1: the first two are filled and
    // the last stays. Crates that aren't idle don't lower the count.
    auto open = std::ranges::count_if(order.goods, [](const auto& crate) { return !IsFilled(crate.state); });
    for (OrderGoods& crate : order.goods)
      if (crate.state == OrderCommonState::Idle && open-- > 1) crate.state = OrderCommonState::Product;
  }
}

void AFriendHelps(Player& player) {
  for (auto& [id, order] : player.Edit<Orders>().all) {
    if (order.type != OrderType::Plane || IsHomeOrder(order.diff) || order.finish != 0) continue;
    order.state = OrderCommonState::ReapHelp;
    order.helper = kFriend;
    return;
  }
}

void TasksAreDone(Player& player) {
  // A task's goal is itself a deed, so reporting it once covers the whole amount.
  for (const DailyTask& task : player.Get<TaskDay>().tasks)
    if (!task.isOffered && !task.IsDone()) Did(player, task.goal);
  Did(player, {Verb::Spent, kIsLandPowerKey, 40});  // a task of the expedition
}

// More wheat than fits came in, and there is room again by now.
void AHarvestLiesOutside(Player& player) {
  constexpr int kHeap = 10'000, kOutside = 9;
  const int stored = CountItem(player, kWheat);
  StoreGoods(player, {{kWheat, kHeap}});
  // If 50 were stored and 10 more fitted, 9990 lie outside: 9981 are taken, which leaves 9, and
  // the next line pays the 10, which leaves 50. The heap has to exceed the free room for this to
  // work.
  TakeTemporaryGoods(player, {{kWheat, TemporaryGoods(player).at(kWheat) - kOutside}});
  PayItems(player, {{kWheat, CountItem(player, kWheat) - stored}});
}

void AWorkerIsTired(Player& player) {
  const auto& hired = player.Get<Workers>().hired;
  if (!hired.empty()) Retrain(player, hired.begin()->first, [](Worker& worker) { worker.energy = 0; });
}

void ALeagueIsOver(Player& player) {
  constexpr int kOrderLeague = 1;
  AddResult(player, {.league = kOrderLeague, .roomRank = 2, .rewards = {{kCoinKey, 50}}});
}

// Each time a part of what one may buy in a day.
void TheMarketTempts(Player& player) {
  for (int i = 0; i < 4; ++i) CountPurchase(player);
}

}  // namespace

void BringSurprises(Player& player) {
  for (const auto bring :
       {ARaccoonComes, OwnRaccoonsSteal, AFriendWrites, TheStallSells, ShipsAreAlmostFull, AFriendHelps,
        TasksAreDone, AHarvestLiesOutside, AWorkerIsTired, ALeagueIsOver, TheMarketTempts}) {
    // Exceptions other than a Refusal go on to the caller, and the scenes after that one don't
    // run.
    try {
      player.realm.Do([&] { bring(player); });
    } catch (const Refusal&) {
      // The raccoon is still out, say.
    }
  }
}

}  // namespace server
