/*
 * Brings visitors with one order each, driven by a single deadline per player. Expect sets it when
 * there is room, Arrive makes the order when it runs out and expects the next visitor, and SeeOff
 * takes a visitor away, served or refused, and so makes room again. The waiting orders are stored,
 * and TellVisitors sends them all at once.
 */
#include "server/features/Visitors.h"

#include "engine/core/Random.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Items.h"
#include "server/features/OrderMaker.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

constexpr const char* kArrival = "visitor";
constexpr int kMostWaiting = 2;
constexpr int kIds = 8999;                                 // the game has no numbers for more
constexpr int kNextIn = kMinute, kSecondIn = 4 * kMinute;  // after one has left; while one waits

// What a visitor wants and pays. The rows take turns.
struct VisitorRow {
  static constexpr auto kSheet = "visitors";
  int worth = 0;  // of the goods that they want, in minutes of the player's work
  ItemConf pays;
  FIELDS(worth, pays)
};

ws::TaskCommonInfo TaskOf(int id, const Visitors::Order& order) {
  ws::TaskCommonInfo task({.taskid = id});
  ws::TaskConditionInfo& need = *task.add_taskcondinfo();
  need.set_condneedid(order.need.id);
  need.set_condneednum(order.need.num);
  ws::ItemInfo& reward = *task.add_taskrewardlist();
  reward.set_itemid(order.reward.id);
  reward.set_itemnum(order.reward.num);
  return task;
}

void Expect(Player& player, int seconds) {
  // A deadline that already runs is left alone, so calling this often neither hastens nor delays a
  // visitor.
  if (HasPassed(player, Gate::OrderHelp) && player.Get<Visitors>().waiting.size() < kMostWaiting &&
      DeadlineOf(player, kArrival, 0) == 0)
    SetDeadline(player, kArrival, 0, Now() + seconds);
}

void Arrive(Player& player, int64_t) {
  constexpr int kMostPieces = 12;
  // With no goods to order nobody comes, but the deadline is set again below for another try.
  if (const auto goods = OrderableGoods(player); !goods.empty()) {
    Visitors& visitors = player.Edit<Visitors>();
    // Ids go from 1 to 8999 and then begin at 1 again, since 8999 % 8999 + 1 is 1. Ids still
    // waiting are passed over; with so few waiting, a free one is soon found.
    do visitors.lastId = visitors.lastId % kIds + 1;
    while (visitors.waiting.contains(visitors.lastId));
    // Id 1 takes the first row; with three rows, id 4 takes it again.
    const VisitorRow& row = Rows<VisitorRow>()[size_t(visitors.lastId - 1) % Rows<VisitorRow>().size()];
    const game::ItemConfData& item =
        *goods[size_t(engine::Run::Get<engine::Random>().Range(0, int(goods.size())))];
    const int level = CountItem(player, game::kLevelKey);
    // The price is at least 1, as it divides. A worth of 600 at a price of 90 makes 6 pieces; at
    // 1000 it makes 0, raised to 1, and at 10 it makes 60, cut to 12. Paid in coins at 120
    // percent, those 6 pieces bring 90 * 6 * 120 / 100 = 648.
    const int price = item.sellList.empty() ? 1 : std::max(item.sellList.front().num, 1),
              worth = row.worth * game::EarnedAMinute(level),
              pieces = std::clamp(worth / price, 1, kMostPieces);
    // A visitor who pays in coins pays so many percent of what the warehouse would.
    const ItemConf reward = row.pays.id == game::kCoinKey
                                ? ItemConf{row.pays.id, std::max(1, price * pieces * row.pays.num / 100)}
                                : game::WorthAt(level, row.pays);
    const Visitors::Order& order = visitors.waiting[visitors.lastId] = {{item.id, pieces}, reward};
    player.Push("game.npc.info.new", TaskOf(visitors.lastId, order));
  }
  // Expect sets nothing while a deadline is there, so this one has to go first.
  CancelDeadline(player, kArrival, 0);
  Expect(player, kSecondIn);
}

Visitors::Order SeeOff(Player& player, int id) {
  const auto visitor = player.Edit<Visitors>().waiting.extract(id);
  if (!visitor) throw Refusal{game::NetWorkErrorCode::StateError, fmt::format("visitor {} isn't there", id)};
  Expect(player, kNextIn);
  return visitor.mapped();
}

void DeliverToVisitor(Player& player, const ws::FinishNpcTaskReq& request) {
  // The order comes from what was stored, not from the request, which names just the id. An
  // unknown id is refused before anything is paid.
  const Visitors::Order order = SeeOff(player, request.taskid());
  PayItems(player, Sum({order.need}));
  GiveReward(player, order.reward.id, order.reward.num);
  Did(player, {Verb::Delivered, order.need.id, order.need.num});
  Did(player, {Verb::FinishedOrder});
  Did(player, {Verb::FinishedTask, request.taskid()});
}

void Refuse(Player& player, const ws::RefreshNpcTaskReq& request) { SeeOff(player, request.taskid()); }

}  // namespace

void TellVisitors(Player& player) {
  ws::PushNpcTaskInfo all;
  for (const auto& [id, order] : player.Get<Visitors>().waiting)
    (*all.mutable_npctaskinfos())[id] = TaskOf(id, order);
  player.Push("game.npc.info", all);
  Expect(player, kNextIn / 4);
}

FEATURE(Visitors) {
  // The result isn't used: this asks for the rows at the start and not first when somebody
  // arrives.
  Rows<VisitorRow>();
  game.Answer("npc.task.finish", DeliverToVisitor);
  game.Answer("npc.task.refresh", Refuse);
  on.Deadline(kArrival, Arrive);
  on.Deeds([](Player& player, DeedList deeds) {
    // A new level may have passed the gate that Expect checks.
    if (CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) > 0) Expect(player, kNextIn);
  });
}

}  // namespace server
