#include "game/shell/MessageGate.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/Situation.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// The time is true only at once: after a wait the game's clock would be late by as much.
constexpr std::string_view kPriority[] = {"game.enter.v2", "user.asset.get", "user.game.config",
                                          "game.upgrade.cvc", "user.server.time"};
constexpr std::string_view kAfterScene[] = {"game.friend.gift",    "game.gameplay.data",
                                            "game.user.task.info", "game.friend.help.gift",
                                            "game.bait.info",      "game.gift.info"};

// Questions that the game can't do without, and asks until they are answered. What comes with a refusal is
// empty: it would wipe the island, or close the small games.
constexpr std::string_view kNeeded[] = {Underway::kState, "activity.island.info", "gameplay.data.find"};
constexpr double kAskAgainSeconds = 2;

// clang-format off
// Of these the player is told that they were refused.
constexpr std::string_view kRollback[] = {
    "resource.props.exchange", "game.build.finish", "game.order.info", "game.user.unit.list", "order.slot.place",
    "order.slot.collect", "produce.multi.collect", "game.user.product.info", "produce.multi.make", "order.unlock",
    "order.plane.refresh", "order.plane.submit", "resource.time.exchange", "game.harbor.refresh.time",
    "building.map.unlock", "trade.slot.unlock", "trade.shelve", "trade.unshelve", "trade.open.ad", "trade.world",
    "game.ad.info.change", "trade.sell.reward", "trade.ad.exchange", "resource.unit.multi.operate",
    "npc.dialog.reward", "activity.island.collect", "order.slot.multi.place", "friend.gift.buy", "npc.chest.open",
    "shop.daily.gem"};
// clang-format on

bool Has(std::span<const std::string_view> events, std::string_view event) {
  return std::ranges::find(events, event) != events.end();
}

// Whether the message waits for the home scene. What it speaks of may change before that, so later news has
// to wait behind it.
bool IsForScene(std::string_view event) {
  return Has(kAfterScene, event) ||
         (!Run::Get<Situation>().isMainSceneLoaded &&
          std::ranges::any_of(kAfterScene, [&](std::string_view list) { return event.starts_with(list); }));
}

}  // namespace

void MessageGate::HandleMsgIncr(ws::Resp message) {
  const ws::GeneralMsgData& data = message.pushdata();
  if (data.errcode() != 0) {
    FirebaseAnalyticsUtil::LogServerErrorEvent(
        fmt::format("{}@{}@{}@{}", data.event(), message.operation(), data.errcode(), data.errmsg()));
    LogError("Event:{} OperationID:{} ErrorCode:{}  ErrMsg:{}", data.event(), message.operation(),
             data.errcode(), data.errmsg());
  }
  if (data.errcode() != 0 && Has(kNeeded, data.event()))
    return Forget(AskAgain(std::move(message), life_.Token()));
  if (data.event() == Underway::kState) older_ = msgQueue_.size();
  if (Has(kPriority, data.event()))
    Dispatch(message);
  else if (IsForScene(data.event()))
    Forget(HandleNormalMsg(std::move(message), life_.Token()));
  else
    msgQueue_.push_back(std::move(message));
}

// The question stays under way meanwhile.
Task<> MessageGate::AskAgain(ws::Resp refusal, std::stop_token stop) {
  co_await Delay(kAskAgainSeconds, stop);
  const auto asked = Run::Get<Underway>().Take(refusal.pushdata().event(), refusal.operation());
  if (asked && !asked->isDropped) WebsocketClient::SendEvent(asked->event, asked->data);
}

Task<> MessageGate::HandleNormalMsg(ws::Resp message, std::stop_token stop) {
  const Situation& situation = Run::Get<Situation>();
  if (!situation.isMainSceneLoaded)
    co_await WaitUntil([&situation] { return situation.isMainSceneLoaded; }, stop);
  Dispatch(message);
}

void MessageGate::DequeueMsg() {
  const Situation& situation = Run::Get<Situation>();
  while (!msgQueue_.empty() && situation.isInitModule && situation.isOnGetUserAssets) HandOn();
}

void MessageGate::HandOnOlder() {
  while (older_ > 0) HandOn();
}

void MessageGate::HandOn() {
  const ws::Resp message = std::move(msgQueue_.front());
  msgQueue_.pop_front();
  const bool isOlder = older_ > 0;
  if (isOlder) --older_;
  Dispatch(message, isOlder);
}

void MessageGate::Dispatch(const ws::Resp& message, bool isOlder) {
  const ws::GeneralMsgData& data = message.pushdata();
  if (data.event().empty()) return;
  const Underway::Verdict verdict = Run::Get<Underway>().OnMessage(message);
  if (data.errcode() != 0 && !Underway::IsQuestion(data.event())) {
    // What the player has done on this side is undone by the server's state.
    if (Has(kRollback, data.event())) Toast("frequent_operation");
    if (!isOlder) Run::Get<Reconnection>().ReloadData();
  }
  if (verdict == Underway::Verdict::Fine)
    Run::Get<ServerEventManager>().DispatchEvent(message);
  else if (verdict == Underway::Verdict::Outdated && !Underway::Has(data.event()))
    WebsocketClient::SendEvent(data.event(), "");
}

}  // namespace game
