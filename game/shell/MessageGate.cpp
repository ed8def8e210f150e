#include "game/shell/MessageGate.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/net/WebsocketClient.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/Situation.h"
#include "game/shell/StateAge.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

constexpr std::string_view kPriority[] = {"game.enter.v2", "user.asset.get", "user.game.config",
                                          "game.upgrade.cvc"};
constexpr std::string_view kAfterScene[] = {"game.friend.gift",    "game.gameplay.data",
                                            "game.user.task.info", "game.friend.help.gift",
                                            "game.bait.info",      "game.gift.info"};

constexpr std::string_view kState = StateAge::kState;
constexpr double kAskAgainSeconds = 2;

// clang-format off
// Requests that change nothing on this side before their answer, or nothing that their handler doesn't undo. One that
// is missing here only costs a needless fetch of the state.
constexpr std::string_view kQuestions[] = {
    kState, "user.server.time", "user.report.progress", "user.report.resource", "user.info.get", "rpc.user.info.get",
    "rpc.npc.tips", "achv.medal.info", "achv.medal.info.new", "activity.get.info",
    "activity.island.info", "activity.league.info", "activity.league.rank", "friend.asset.get",
    "friend.help.gift.info", "friend.visit.user", "gameplay.data.find", "guild.league.history", "guild.league.info",
    "help.query.content", "social.follow.info", "social.list", "social.message.info", "task.record.get",
    "friend.gift.claim", "friend.recommend.list", "trade.buy"};

// Those about the player, who may change the answer before it comes. All are asked by an empty request.
constexpr std::string_view kOwnQuestions[] = {"achv.medal.info", "achv.medal.info.new", "activity.get.info",
                                              "friend.gift.claim", "friend.help.gift.info", "task.record.get"};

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

// The player's state on this side is ahead of the server's.
bool IsRefusal(const ws::Resp& message) {
  return message.pushdata().errcode() != 0 && !Has(kQuestions, message.pushdata().event());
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
  if (data.errcode() != 0 && data.event() == kState)
    Forget(AskForStateAgain(life_.Token()));
  else if (Has(kPriority, data.event()))
    Dispatch(message);
  else if (Has(kAfterScene, data.event()))
    Forget(HandleNormalMsg(std::move(message), life_.Token()));
  else
    msgQueue_.push_back(std::move(message));
}

void MessageGate::OnSent(std::string_view event) {
  if (event == kState || Has(kOwnQuestions, event))
    Run::Get<StateAge>().OnAsked(event);
  else if (!Has(kQuestions, event))
    Run::Get<StateAge>().OnWork();
}

// The reply is empty, and would wipe the island.
Task<> MessageGate::AskForStateAgain(std::stop_token stop) {
  Run::Get<StateAge>().OnState();
  co_await Delay(kAskAgainSeconds, stop);
  if (!Run::Get<StateAge>().IsAwaited()) WebsocketClient::SendEvent(kState, ws::Resp());
}

Task<> MessageGate::HandleNormalMsg(ws::Resp message, std::stop_token stop) {
  const Situation& situation = Run::Get<Situation>();
  if (!situation.isMainSceneLoaded)
    co_await WaitUntil([&situation] { return situation.isMainSceneLoaded; }, stop);
  Dispatch(message);
}

void MessageGate::DequeueMsg() {
  const Situation& situation = Run::Get<Situation>();
  bool afterRefusal = false;  // the new state that it asks for makes up for those behind it, too
  while (!msgQueue_.empty() && situation.isInitModule &&
         (situation.isOnGetUserAssets || (afterRefusal && IsRefusal(msgQueue_.front())))) {
    const ws::Resp message = std::move(msgQueue_.front());
    msgQueue_.pop_front();
    Dispatch(message, afterRefusal);
    afterRefusal = IsRefusal(message);
  }
}

void MessageGate::Dispatch(const ws::Resp& message, bool isStateAsked) {
  const ws::GeneralMsgData& data = message.pushdata();
  if (data.event().empty()) return;
  // What the server sends by itself has no operation.
  if (Has(kOwnQuestions, data.event()) && !message.operation().empty() &&
      !Run::Get<StateAge>().OnAnswer(data.event())) {
    if (!Run::Get<StateAge>().IsAwaited(data.event())) WebsocketClient::SendEvent(data.event(), ws::Resp());
    return;
  }
  if (IsRefusal(message)) {
    if (Has(kRollback, data.event())) Toast("frequent_operation");
    if (!isStateAsked) Run::Get<Reconnection>().ReloadData();
  }
  Run::Get<ServerEventManager>().DispatchEvent(message);
}

}  // namespace game
