/*
 * Runs the wheels: it describes them to the game, takes payment for spins, draws prizes and hands
 * out chests for the spins of a week. A player's counts are in WheelTurns, one entry for each
 * wheel. WheelTurns::Of returns a copy that already starts afresh in a new week, so whoever
 * changes it has to write it back to byWheel. Chests reached but not opened are sent by
 * EndWheelWeek in a letter, from which OpenWheelChest can still take them.
 */
#include "server/features/Wheel.h"

#include <set>

#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "game/config/records/ConfigRows.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/events.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Mail.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// The place among a wheel's rows is the prize's number on the wheel, counted from 1 in the
// messages.
struct WheelPrize {
  static constexpr auto kSheet = "wheel_prizes";
  int wheel = 0, odds = 0;  // per mille
  std::vector<ItemConf> reward;
  FIELDS(wheel, odds, reward)
};
// A wheel's chests have to stand in the order of their spins: they open one after the other, and
// EndWheelWeek stops at the first that wasn't reached.
struct WheelChest {
  static constexpr auto kSheet = "wheel_chests";
  int wheel = 0, spins = 0;
  int picks = 0;  // 0: the player gets all
  std::vector<ItemConf> rewards;
  FIELDS(wheel, spins, picks, rewards)
};

// Keeps the order of the table, which is what numbers prizes and chests. The pointers lead into
// the table itself.
template <class Row>
std::vector<const Row*> Of(int wheel) {
  std::vector<const Row*> rows;
  for (const Row& row : Rows<Row>())
    if (row.wheel == wheel) rows.push_back(&row);
  return rows;
}

const Wheel& WheelOf(int type) {
  if (const Wheel* wheel = game::FindRow(Rows<Wheel>(), &Wheel::type, type)) return *wheel;
  throw Refusal{NetWorkErrorCode::ParamError, "there is no such wheel"};
}

int FreeSpins(const Wheel& wheel, const WheelTurns::Turns& turns) {
  return std::max(0, wheel.free - turns.free.Today());
}

void DescribeWheel(Player& player, const Wheel& wheel, ws::TurnConfig& config) {
  const int week = kWeeks.Current();
  config.set_id(wheel.type);
  config.set_turntype(wheel.type);
  config.set_starttime(kWeeks.Start(week));
  config.set_endtime(kWeeks.End(week));
  config.set_periodseconds(kWeeks.length);
  config.set_turnticketid(wheel.ticket);
  config.set_multiplestrokes(wheel.strokes);
  // Only the first item of each price is shown, and at() throws for a wheel that has none.
  for (const auto& [price, message] : {std::pair(wheel.one.at(0), config.mutable_oneneed()),
                                       std::pair(wheel.several.at(0), config.mutable_fiveneed())}) {
    message->set_itemid(price.id);
    message->set_itemcnt(price.num);
  }
  for (const WheelPrize* prize : Of<WheelPrize>(wheel.type)) {
    ws::TurnRwd& slot = *config.mutable_turnreward()->add_rewardconfig();
    slot.set_probability(prize->odds);
    // The slot is already in the list when its size is read, so the first one gets 1.
    slot.set_rewardlevel(config.turnreward().rewardconfig_size());
    game::WriteItems(WorthFor(player, prize->reward), *slot.mutable_rewardlist());
  }
  for (const WheelChest* chest : Of<WheelChest>(wheel.type)) {
    ws::TurnProgressRwd& row = *config.mutable_progressreward()->add_rewardconfig();
    row.set_rewardlevel(config.progressreward().rewardconfig_size());
    row.set_unlocknext(chest->spins);
    row.set_rewardtype(chest->picks > 0);
    row.set_rewardnumber(chest->picks > 0 ? chest->picks : int(chest->rewards.size()));
    game::WriteItems(WorthFor(player, chest->rewards), *row.mutable_rewardlist());
  }
}

void TellWheels(Player& player) {
  if (!player.IsOnline()) return;
  ws::PushTurntableInfos all;
  for (const Wheel& wheel : Rows<Wheel>()) {
    // In a new week this is a fresh count, even if the saved one is still the old.
    const WheelTurns::Turns turns = player.Get<WheelTurns>().Of(wheel.type);
    ws::PushTurntableInfo& info = *all.add_turnlist();
    info.set_id(wheel.type);
    info.set_remaincount(wheel.spins - turns.spun);
    info.set_totalcount(turns.spun);
    info.set_rewardlevel(turns.chests);
    info.set_freecount(FreeSpins(wheel, turns));
    DescribeWheel(player, wheel, *info.mutable_turnconfig());
  }
  player.Push("game.turntable.info.v2", all);
}

// Free spins first, then tickets, then the price; one of them pays for all.
void PayForSpins(Player& player, const Wheel& wheel, WheelTurns::Turns& turns, int count) {
  // Nothing is mixed: with 3 free spins left, a draw of 5 uses none of them and takes 5 tickets or
  // the full price. Free spins are counted in the caller's turns, which SpinWheel saves
  // afterwards.
  if (FreeSpins(wheel, turns) >= count) return turns.free.Add(count);
  if (CountItem(player, wheel.ticket) >= count) return PayItems(player, {{wheel.ticket, count}});
  PayItems(player, Sum(count == 1 ? wheel.one : wheel.several));
}

// Writes what has been won into the reply, and returns it.
ItemCounts Spin(Player& player, const Wheel& wheel, int count, ws::TurnDrawResp& reply) {
  const std::vector<const WheelPrize*> prizes = Of<WheelPrize>(wheel.type);
  std::vector<int> odds;
  // In the order of the prizes, so the place that is drawn is also the prize's.
  for (const WheelPrize* prize : prizes) odds.push_back(prize->odds);
  ItemCounts won;
  for (int spin = 0; spin < count; ++spin) {
    const int slot = engine::Run::Get<engine::Random>().Weighted(odds);
    ws::CommonItemInfoWithRewardLevel& reward = *reply.add_rewards();
    reward.set_rewardlevel(slot + 1);
    const std::vector<ItemConf> prize = WorthFor(player, prizes[size_t(slot)]->reward);
    game::WriteItems(prize, *reward.mutable_iteminfo());
    // The winnings are counted from the opened list, while the reply shows the prize as it stands
    // on the wheel first.
    for (const ItemConf& item : OpenChests(player, prize)) {
      AddCount(won, item.id, item.num);
      // What was in a chest comes behind it.
      if (std::ranges::count(prize, item) == 0)
        game::WriteItems(std::vector{item}, *reward.mutable_iteminfo());
    }
  }
  return won;
}

void SpinWheel(Player& player, const ws::TurnDrawReq& request, ws::TurnDrawResp& reply) {
  const Wheel& wheel = WheelOf(request.turntype());
  const int count = request.spincount();
  if (count != 1 && count != wheel.strokes)
    throw Refusal{NetWorkErrorCode::ParamError, "the wheel isn't spun that often at once"};
  WheelTurns::Turns turns = player.Get<WheelTurns>().Of(wheel.type);
  // A draw has to fit as a whole: at 47 of 50 spins, five at once are refused but a single one
  // isn't.
  if (turns.spun + count > wheel.spins) throw Refusal{NetWorkErrorCode::StateError, "no spins are left"};
  PayForSpins(player, wheel, turns, count);
  turns.spun += count;
  // Of gave a copy, so neither the spins nor the free ones used would count without this.
  player.Edit<WheelTurns>().byWheel[wheel.type] = turns;
  GiveRewards(player, Spin(player, wheel, count, reply));
  Did(player, {Verb::Spun, wheel.type, count});
  TellWheels(player);
}

// LeftOf puts this text on a chest that is sent, and OpenWheelChest looks for it again, so both
// have to build it alike: "wheel 2 30" is the chest of wheel 2 that opens at 30 spins.
std::string ClaimOf(const WheelChest& chest) { return fmt::format("wheel {} {}", chest.wheel, chest.spins); }

// What is sent of a chest that nobody has opened in time. Where there is a choice, the first ones count.
LeftReward LeftOf(const WheelChest& chest) {
  const std::vector<ItemConf>& all = chest.rewards;
  // The number of picks mustn't be larger than the number of rewards, or this runs past their end.
  return {ClaimOf(chest), Sum({all.begin(), chest.picks > 0 ? all.begin() + chest.picks : all.end()})};
}

void OpenWheelChest(Player& player, const ws::GetTurnBoxProgressReq& request, ws::GetTurnBoxProgressResp&) {
  const Wheel& wheel = WheelOf(request.turntype());
  const std::vector<const WheelChest*> chests = Of<WheelChest>(wheel.type);
  const int number = request.boxprogress();
  if (number < 1 || number > std::ssize(chests))
    throw Refusal{NetWorkErrorCode::ParamError, "there is no such chest"};

  const WheelChest& chest = *chests[size_t(number - 1)];
  std::vector<ItemConf> rewards = chest.rewards;
  if (chest.picks > 0) {
    const std::set<int> places(request.boxrewardindex().begin(), request.boxrewardindex().end());
    // The set drops repeated places, so naming one twice leaves too few and is refused. The size
    // is compared first: picks is above 0 here, so an empty set never gets as far as begin().
    if (std::ssize(places) != chest.picks || *places.begin() < 0 || *places.rbegin() >= std::ssize(rewards))
      throw Refusal{NetWorkErrorCode::ParamError, "that can't be picked"};
    rewards.clear();
    for (const int place : places) rewards.push_back(chest.rewards[size_t(place)]);
  }
  WheelTurns::Turns turns = player.Get<WheelTurns>().Of(wheel.type);
  // The next chest in order opens from this week's spins. Any other number, or one not reached
  // yet, is looked for in a letter, and this week's counts stay as they are.
  if (number == turns.chests + 1 && turns.spun >= chest.spins) {
    ++turns.chests;
    player.Edit<WheelTurns>().byWheel[wheel.type] = turns;
  } else {
    TakeOutOfLetter(player, ClaimOf(chest));
  }
  GiveRewards(player, rewards);
  TellWheels(player);
}

// Sends the chests of a week that is over.
void EndWheelWeek(Player& player, int) {
  std::vector<LeftReward> left;
  for (const Wheel& wheel : Rows<Wheel>()) {
    const auto* ended = engine::FindValue(player.Get<WheelTurns>().byWheel, wheel.type);
    // This runs each day, but only a wheel whose saved week is over has anything to send. It has
    // to come before the first spin of the new week, which would overwrite the old counts.
    if (!ended || ended->week == kWeeks.Current()) continue;
    const std::vector<const WheelChest*> chests = Of<WheelChest>(wheel.type);
    // Begins behind the chests already opened. With chests at 10, 20 and 40 spins, 25 spun and one
    // opened, only the second is sent.
    for (auto i = size_t(ended->chests); i < chests.size() && ended->spun >= chests[i]->spins; ++i)
      left.push_back(LeftOf(*chests[i]));
    WheelTurns& turns = player.Edit<WheelTurns>();
    // Saves the new week, so the same chests aren't sent again tomorrow.
    turns.byWheel[wheel.type] = turns.Of(wheel.type);
  }
  SendWhatIsLeft(player, "chests_left", std::move(left));
  TellWheels(player);
}

// A card of one worker is as good as any other.
std::vector<ItemConf> GiveWorkerCards(Player&, ItemConf card) { return {{game::kNpcCardKey, card.num}}; }

}  // namespace

WheelTurns::Turns WheelTurns::Of(int wheel) const {
  const auto found = byWheel.find(wheel);
  Turns turns = found != byWheel.end() ? found->second : Turns();
  // Spins and chests go back to 0. The free spins are carried over, since they are counted by the
  // day and not by the week.
  if (turns.week != kWeeks.Current()) turns = {.week = kWeeks.Current(), .free = turns.free};
  return turns;
}

FEATURE(Wheel) {
  // Refuses to start with a table that doesn't fill a wheel.
  for (const Wheel& wheel : Rows<Wheel>())
    if (Of<WheelPrize>(wheel.type).size() != 12) throw std::runtime_error("a wheel has twelve prizes");
  game.Answer("activity.turn.draw", SpinWheel);
  game.Answer("activity.turn.box", OpenWheelChest);
  on.Reward(game::ItemType::Npc, GiveWorkerCards);
  on.State(TellWheels);
  on.NewPeriod("wheels", kDays, EndWheelWeek);
}

}  // namespace server
