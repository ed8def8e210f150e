#include "game/shell/Reconnection.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/SignUpDialog.h"
#include "game/account/login/SplashPanel.h"
#include "game/account/login/TopMarkDialog.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/app/ReConnectDialog.h"
#include "game/app/ReLoadingDialog.h"
#include "game/config/ConfigManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/net/WebsocketClient.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

constexpr int kReconnectTime = 300;  // the longest stay in the background that a connection survives
constexpr int kJudgeTime = 4;        // seconds after a resume in which a connection may be found dead
constexpr int kBetweenTries = 4;     // seconds
constexpr int kBetweenQuestions = 300;

// Whether the connection is new, and the game hasn't got the player's state since.
struct Return : PerSignIn {
  bool awaitsState = false;
};

// Without a sign-in the server refuses, which is a sign of life too.
Task<bool> IsServerThere(std::stop_token stop) {
  const auto knock = Network::Get().Connect({.url = ConfigManager::CurrentConfig().ipWsUrl});
  while (knock->GetState() == WebSocket::State::Connecting) co_await NextFrame(stop);
  while (const auto event = knock->Next())
    if (event->kind == WebSocketEvent::Closed) co_return event->code != CloseCode::Lost;
  co_return true;
}

Task<> TellOfDroppedDeeds() {
  co_await Run::Get<SplashPanel>().Gone({});
  Toast("played_elsewhere");
}

}  // namespace

Reconnection::Reconnection() {
  subscriptions_ += Subscribe<ReconnectReload>([this](const ReconnectReload&) { ReloadScene(); });
  subscriptions_ += Subscribe<PlayedElsewhere>([](const PlayedElsewhere&) { Forget(TellOfDroppedDeeds()); });
}

int Reconnection::Now() { return GameManager::GetLocalTimestamp(); }
bool Reconnection::JustResumed() const { return away_ && away_->until && Now() - *away_->until < kJudgeTime; }
bool Reconnection::IfOverReconnectTime() const { return IsAway() && Now() - away_->from > kReconnectTime; }

void Reconnection::OnPause(bool paused) {
  LogInfo("PauseModule: {} {}", paused, Now());
  if (paused) {
    Run::Get<GameManager>().PauseModule();
    away_ = {Now()};
    return;
  }
  const bool isPlaying = Run::Get<Situation>().isMainSceneLoaded, tooLong = IfOverReconnectTime();
  if (away_) away_->until = Now();
  if (isPlaying && !tooLong) return;
  away_.reset();  // the connection that is made now is no old one: the player hears if it fails
  if (!isPlaying) return;
  GameManager::GuideModule().BreakSkip();
  Run::Get<GameManager>().ReShowSplash();
}

// What the player notices of a lost connection, which also comes back by itself (ReturnByItself):
//   the server doesn't know the account   the ways to sign in
//   just after a stay in the background   nothing, but only once: it is expected to be dead
//   closed without a status               the question whether to connect again, if it lasts 5 seconds
//   any other way, or silent pings        that question at once
void Reconnection::ConnCloseHandler(int code) {
  LogInfo("GameManager ConnCloseHandler {}", code);
  if (code == CloseCode::Tls) return;
  Run::Get<Situation>().isOnGetUserAssets = false;  // messages wait from now on
  GameManager::GuideModule().BreakSkip();
  if (!LoginHelper::GetLoginUserInfo()) return;  // signed out: the player is being asked for an account
  if (code == CloseCode::Refused) return LeaveAccount();
  // Two devices would take the account from each other for ever.
  if (!GameManager::UIModule().GetDialogByName("TopMarkDialog")) {
    returning_.Stop();
    Forget(ReturnByItself(returning_.Token()));
  }
  if (code == WebsocketClient::kHeartBeatFail) return;  // ReconnectReload follows
  if (code == CloseCode::NoStatus)
    Forget(DelayCheckReconnect());
  else if (IfShowReconnectDialog())
    Ask();
}

// The account was deleted on another device, or this is another world. Trying again would be refused for
// ever.
void Reconnection::LeaveAccount() {
  Run::Get<AccountSDK>().PassOverAccount();
  AccountFlow::Logout(true);
  Run::Get<SplashPanel>().Show(false, true);
  Toast("account_unknown");
}

// While the player is asked too, and after they have closed the question: connecting takes it back. Waits
// while another scene is being loaded.
Task<> Reconnection::ReturnByItself(std::stop_token stop) {
  const auto isMissing = [this] {
    return Run::Get<Situation>().isMainSceneLoaded && !Run::Get<SplashPanel>().IsShow() && !IsAway() &&
           !Run::Get<WebsocketClient>().IfWebSocketConnected();
  };
  while (LoginHelper::GetLoginUserInfo() && !Run::Get<Situation>().isOnGetUserAssets) {
    co_await Delay(kBetweenTries, stop);
    if (isMissing() && co_await IsServerThere(stop) && isMissing()) ReConnectServer(false);
  }
}

Task<> Reconnection::DelayCheckReconnect() {
  co_await Delay(5, {});
  if (!Run::Get<WebsocketClient>().IfWebSocketConnected()) Ask();
}

bool Reconnection::IfShowReconnectDialog() {
  LogInfo("IfShowReconnectDialog: resumeFlag: {} currentTime: {} {} {} {}", away_.has_value(), Now(),
          away_ ? Now() - away_->until.value_or(0) : 0, away_ ? Now() - away_->from : 0,
          Run::Get<Situation>().isGetGameConfigResp);
  if (!JustResumed()) return true;
  away_.reset();
  ReConnectServer(false);
  return false;
}

void Reconnection::ReloadScene() {
  LogInfo("GameManager ReloadScene");
  if (!JustResumed() && !Run::Get<SplashPanel>().IsShow()) Ask();
  GameManager::GuideModule().BreakSkip();
}

void Reconnection::ReConnectServer(bool ifReLogin) {
  GameManager& game = Run::Get<GameManager>();
  const auto user = LoginHelper::GetLoginUserInfo();
  if (ifReLogin || !user) return game.ReShowSplash();
  Run::Get<Situation>().reconnectType = ReconnectType::HeartBeat;
  Run::Get<Return>().awaitsState = true;
  game.Connect(std::to_string(user->userId), user->token, true);
}

void Reconnection::ReloadData() {
  LogInfo("GameManager HeatBeatReconnect");
  Run::Get<Situation>().isOnGetUserAssets = false;
  Run::Get<Situation>().reconnectType = ReconnectType::HeartBeat;
  // A refusal may come from a clock that has got out of step.
  Run::Get<ServerTimeManager>().RequestServerTime();
  GameManager::BuildDataModule().GetUserAssetRespData();
}

// After a mere refusal everything goes on as it was.
void Reconnection::OnMerged() {
  questionPutOff_.reset();
  EndWaiting();
  if (std::exchange(Run::Get<Return>().awaitsState, false)) Run::Get<GameManager>().RestartModule();
  GameManager::UIModule().RefreshAllUIDialogAndFrame();
}

void Reconnection::OnPushUserOtherDeviceLogin() {
  Run::Get<Reconnection>().returning_.Stop();
  TopMarkDialog::ShowDialog();
}
void Reconnection::PutOffQuestion() { questionPutOff_ = Now(); }
void Reconnection::Ask(bool startOver) {
  const std::optional<int> putOff = Run::Get<Reconnection>().questionPutOff_;
  if (!startOver && putOff && Now() < *putOff + kBetweenQuestions) return;
  if (startOver || LoginHelper::GetLoginUserInfo()) ReConnectDialog::ShowDialog(startOver);
}
void Reconnection::Withdraw() { ReConnectDialog::Withdraw(); }
void Reconnection::ShowWaiting(bool givesUp) { ReLoadingDialog::ShowDialog(false, givesUp); }
void Reconnection::EndWaiting() { ReLoadingDialog::CloseThisDialog(); }

}  // namespace game
