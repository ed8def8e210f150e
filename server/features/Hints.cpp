// The game makes its hints by itself. The server says which kinds there may be and which orders they work
// for, and helps a beginner who has nothing left to do.
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/TaskType.h"
#include "server/Calendar.h"
#include "server/features/Features.h"
#include "server/features/Orders.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

// The area comes before the building, so that the two don't name the same thing.
// clang-format off
constexpr auto kHintKinds = [] {
  using enum game::TaskType;
  return std::array{
    AreaUnlock, NewOrderComplete, NewProduct, NewProductComplete, NewBuild, NewBuildComplete,
    StoreLvUpTip, CargoStoreLvUpTip, ProductTradingAdd, CropTradingAdd, ProductNpcOrderTask,
    CropNpcOrderTask, ProductFullStashTask, CropFullStashTask, TemporaryStashSell, NewSendGift,
    ReturnGift, GetFriendGift, JoinGuild, ReceiveTrading, FreightStationSendNote, PortSendNote,
    ForTrainReward, RecallNpc, AchievementTask, NpcUnlock, NpcConversationTask, MushroomRewardTask,
    FishCatch, NewPlace, HelpFriend};
}();
// clang-format on
constexpr int kGiftLevel = 3;
constexpr int kFreshRain = 50407;

struct Hints {
  std::vector<int64_t> orders;  // of which the game has been told
  DailyCount gifts, rains;
  FIELDS(orders, gifts, rains)
};

// The orders that can be filled now: those that are neither yet to come nor at sea, and that no friend has
// filled.
std::vector<int64_t> OpenOrders(Player& player) {
  std::vector<int64_t> ids;
  for (const auto& [id, order] : player.Get<Orders>().all)
    if (order.finish == 0 && !game::IsHelped(order.state)) ids.push_back(id);
  return ids;
}

void TellHints(Player& player) {
  ws::PushNewTaskInfo message;
  for (const game::TaskType kind : kHintKinds) message.add_needtasktype(int(kind));
  for (const int64_t id : OpenOrders(player)) message.add_targetorderid(id);
  player.Push("game.new.task.info", message);
}

void FollowOrders(Player& player) {
  const std::vector<int64_t> open = OpenOrders(player);
  if (player.Get<Hints>().orders == open) return;
  player.Edit<Hints>().orders = open;
  TellHints(player);
}

// A second device may ask again in good faith, so it isn't refused.
void SendBobsGift(Player& player, const ws::BobSendGiftReq&) {
  if (CountItem(player, game::kLevelKey) != kGiftLevel || player.Get<Hints>().gifts.Today() > 0) return;
  player.Edit<Hints>().gifts.Add();
  GiveRewards(player, ItemCounts{{game::kWheat, 6}, {game::kCoinKey, 60}});
}

// It has rained on the island: the first rain of a day makes crops grow faster.
void Rain(Player& player, const ws::TaskIdleReq&) {
  if (player.Get<Hints>().rains.Today() > 0) return;
  player.Edit<Hints>().rains.Add();
  GiveReward(player, kFreshRain, 1);
}

FEATURE(Hints) {
  game.Answer("npc.bob.gift", SendBobsGift);
  game.Answer("task.idle", Rain);
  game.EverySecond(FollowOrders);
  on.State(TellHints);
}

}  // namespace
}  // namespace server
