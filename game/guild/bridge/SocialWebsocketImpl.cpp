#include "game/guild/bridge/SocialWebsocketImpl.h"

#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/FrameKinds.h"
#include "game/shell/ModuleManager.h"
#include "game/social/SocialSdkSettings.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"

namespace game {

ConnConfig SocialWebsocketImpl::GetConnConfig() const {
  return {.url = SocialSdkSettings::GetWsUrl(),
          .appId = SocialSdkSettings::GetAppId(),
          .basicInfo = SocialSdk::GetHeader(*this),
          .param = {{"token", SocialSdkSettings::GetSelfUserToken()},
                    {"appId", SocialSdkSettings::GetAppId()},
                    {"nacosGroup", SocialSdkSettings::GetWsUrlSuffix()}}};
}

std::string SocialWebsocketImpl::GetConnHeader() const { return SocialSdkSettings::GetHttpHeader(); }

void SocialWebsocketImpl::Connect() {
  Adopt(ConnClient::Conn(GetConnConfig(),
                         {.onMessage = [this](const std::string& bytes) { OnMessageCallback(bytes); },
                          .onConned = [this] { OnConned(); },
                          .onClosed =
                              [this](int) {
                                SocialController::Instance().chatHandler.FailUnanswered();
                                Forget(ConnectAgain(reconnecting_.Token()));
                              },
                          // The game's own connection tells the player.
                          .onError = [](const std::string& error) { LogWarning("ws error: {}", error); }}));
}

// Without the game's own connection there is nobody to connect to. When the game connects anew, it makes a
// new social connection as well.
Task<> SocialWebsocketImpl::ConnectAgain(std::stop_token stop) {
  constexpr double kPause = 3;
  do co_await Delay(kPause, stop);
  while (!Run::Get<WebsocketClient>().IfWebSocketConnected());
  if (!IsConnected()) Connect();
}

void SocialWebsocketImpl::SetConnection(std::unique_ptr<ConnClient> client) {
  Adopt(std::move(client));
  OnConned();
}

void SocialWebsocketImpl::Adopt(std::unique_ptr<ConnClient> client) {
  receiving_.Stop();
  connClient_ = std::move(client);
  Forget(Pump(receiving_.Token()));
}

void SocialWebsocketImpl::Close() {
  reconnecting_.Stop();
  if (connClient_) connClient_->Close();
}

Task<bool> SocialWebsocketImpl::Reconnect(int times, bool mute) {
  if (!connClient_) co_return false;
  co_return co_await connClient_->Reconnect(times, mute);
}

void SocialWebsocketImpl::OnConned() {
  hasAskedAgain_ = false;
  AskAgain();
  if (onConnectedAction) onConnectedAction();
}

// Once the game's connection knows whether what has waited is still to be done.
void SocialWebsocketImpl::AskAgain() {
  if (hasAskedAgain_ || !IsConnected() || !Run::Get<WebsocketClient>().IsGreeted()) return;
  hasAskedAgain_ = true;
  for (const Underway::Request* request : Run::Get<Underway>().OnConnected(Underway::Socket::Social))
    Send(request->Frame());
}

bool SocialWebsocketImpl::SendMessage(const std::string& bytes) {
  sdk::Req frame;
  if (!frame.ParseFromString(bytes) || !frame.has_sendmsgreq()) return Send(bytes);
  const sdk::SendMsgReq& message = frame.sendmsgreq();
  if (Run::Get<Settings>().debugEnable) LogInfo("do send message: {}", message.event());
  // Chat messages aren't sent again by themselves: the player decides whether one is still worth sending.
  if (message.event() == "chat.send") return Send(bytes);

  Underway& underway = Run::Get<Underway>();
  Underway::Request request{.event = message.event(),
                            .operation = underway.NewOperation(SocialSdkSettings::GetSelfUserId()),
                            .data = message.data(),
                            .socket = Underway::Socket::Social};
  AskAgain();
  request.hasLeft = hasAskedAgain_ && IsConnected();
  const bool isKept = request.hasLeft ? Send(request.Frame()) : IsConnected() || Underway::IsDoneOnce();
  if (isKept) underway.Add(std::move(request));
  return isKept;
}

bool SocialWebsocketImpl::Send(const std::string& bytes) {
  if (connClient_) connClient_->Send(bytes);
  return IsConnected();
}

bool SocialWebsocketImpl::Send(std::string_view event, const google::protobuf::MessageLite* message) {
  return Send(WSUtils::Wrap(event, message));
}

Task<> SocialWebsocketImpl::Pump(std::stop_token stop) {
  const Situation& situation = Run::Get<Situation>();
  for (;;) {
    // Until the modules are ready there are no texts for what is stored of a message, no server's time, and
    // nobody listens. The frame that prepares the modules has enough to do.
    const bool wasReady = situation.isInitModule;
    co_await NextFrame(stop);
    AskAgain();
    // Underway judges the states of a new connection by what was asked again on it.
    if (!wasReady || !situation.isInitModule || !hasAskedAgain_) continue;
    connClient_->DispatchMessageQueue();
    for (const auto& [event, data] : Run::Get<Underway>().TakeQuestions(Underway::Socket::Social))
      SendMessage(WSUtils::Wrap(event, data));
  }
}

void SocialWebsocketImpl::OnMessageCallback(const std::string& bytes) {
  sdk::Resp frame;
  if (!frame.ParseFromString(bytes) || !IsEventName(frame.pushdata().event()))
    return LogError("{} bytes from the social server are no message", bytes.size());
  if (!frame.has_pushdata()) return;
  const sdk::GeneralMsgData& push = frame.pushdata();
  if (!Run::Get<Underway>().OnMessage(frame, Underway::Socket::Social)) return;
  // What the player has done on this side is undone by the server's states.
  if (frame.heard() != 0 && WSUtils::IsRefusal(push.errcode()) && !Underway::IsQuestion(push.event()))
    SendMessage(WSUtils::Wrap(kTellAgain, ""));
  connClient_->PushAwait(push.event(), bytes);
  SocialController::Instance().socialSdkMsgDispatcher.PublishReceiveMsg(push);
  if (const auto* registered = FindValue(events_, push.event()))
    Guard([&] { (*registered)(push); },
          [](const Failure& failure) { LogError("a social push: {}", failure); });
}

}  // namespace game
