/*
 * HandleMsgIncr sorts what arrives into state_ or msgQueue_, or passes it straight to HandOn.
 * DequeueMsg empties both stores as far as Situation allows, then sends the questions that
 * Underway gives back. Whatever is handed on goes through HandOn, which asks Underway before it
 * dispatches. older_ ties the stores together: it counts the messages at the queue's front that
 * came before state_.
 */
#include "game/shell/MessageGate.h"

#include "engine/core/EventBus.h"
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

void MessageGate::HandleMsgIncr(ws::Resp message) {
  const ws::GeneralMsgData& data = message.pushdata();
  const MessageKind& kind = Run::Get<ServerEventManager>().KindOf(data.event());
  if (data.errcode() != 0) {
    FirebaseAnalyticsUtil::LogServerErrorEvent(
        fmt::format("{}@{}@{}@{}", data.event(), message.operation(), data.errcode(), data.errmsg()));
    LogError("Event:{} OperationID:{} ErrorCode:{}  ErrMsg:{}", data.event(), message.operation(),
             data.errcode(), data.errmsg());
    // Such a refusal ends here: it is neither queued nor handed on, and its handler hears nothing
    // of it.
    if (kind.isNeeded) return Forget(AskAgain(std::move(message), life_.Token()));
  }
  if (data.event() == Underway::kState) {
    // The state that is replaced will never reach HandOn, so its question is taken off Underway
    // here.
    if (state_) Run::Get<Underway>().Take(Underway::kState, state_->operation());
    state_ = std::move(message);
    // With 3 messages waiting, older_ becomes 3; what arrives later is queued behind them and
    // isn't counted.
    older_ = msgQueue_.size();
  } else if (kind.isUrgent) {
    HandOn(message);
  } else {
    msgQueue_.push_back(std::move(message));
  }
}

// The question stays under way meanwhile.
Task<> MessageGate::AskAgain(ws::Resp refusal, std::stop_token stop) {
  constexpr double kPause = 2;  // seconds
  co_await Delay(kPause, stop);
  // After the pause the question may be gone or marked as dropped, and then nothing is sent.
  const auto asked = Run::Get<Underway>().Take(refusal.pushdata().event(), refusal.operation());
  if (asked && !asked->isDropped) WebsocketClient::SendEvent(asked->event, asked->data);
}

void MessageGate::DequeueMsg() {
  const Situation& situation = Run::Get<Situation>();
  // A state is merged into an island only once that stands.
  const bool isRunning = situation.reconnectType == ReconnectType::HeartBeat;
  if (state_ && situation.isInitModule && (!isRunning || situation.isInitBuild)) {
    if (isRunning) {
      // HandOnNext lowers older_ for each message of that part. The loop also ends when the rest
      // must wait for the home scene.
      while (older_ > 0 && HandOnNext()) {
      }
      Publish(StateIsComing());
    }
    // state_ is emptied before the handler runs, so a state that arrives during the call isn't
    // wiped out afterwards.
    HandOn(*std::exchange(state_, std::nullopt));
  }
  while (situation.isInitModule && situation.isOnGetUserAssets && HandOnNext()) {
  }
  for (const auto& [event, data] : Run::Get<Underway>().TakeQuestions(Underway::Socket::Game))
    WebsocketClient::SendEvent(event, data);
}

bool MessageGate::HandOnNext() {
  // A message that needs the scene is passed over and keeps its place, so it doesn't block those
  // behind it.
  const auto next = std::ranges::find_if(msgQueue_, [](const ws::Resp& message) {
    return Run::Get<Situation>().isMainSceneLoaded ||
           !Run::Get<ServerEventManager>().KindOf(message.pushdata().event()).isAfterScene;
  });
  if (next == msgQueue_.end()) return false;
  // With older_ at 2, the message at index 1 is older and the one at index 2 isn't.
  const bool isOlder = next - msgQueue_.begin() < std::ptrdiff_t(older_);
  if (isOlder) --older_;
  // Taken out before it is handed on: a handler that queues something would make the iterator
  // invalid.
  const ws::Resp message = std::move(*next);
  msgQueue_.erase(next);
  HandOn(message, isOlder);
  return true;
}

void MessageGate::HandOn(const ws::Resp& message, bool isOlder) {
  const ws::GeneralMsgData& data = message.pushdata();
  if (data.event().empty()) return;
  const MessageKind& kind = Run::Get<ServerEventManager>().KindOf(data.event());
  const bool isHeard = Run::Get<Underway>().OnMessage(message, Underway::Socket::Game);
  if (data.errcode() != 0 && !kind.isQuestion) {
    // What the player has done on this side is undone by the server's state.
    if (kind.tellsRefusal) Toast("frequent_operation");
    if (!isOlder) Run::Get<Reconnection>().ReloadData();
  }
  if (isHeard) Run::Get<ServerEventManager>().DispatchEvent(message);
}

}  // namespace game
