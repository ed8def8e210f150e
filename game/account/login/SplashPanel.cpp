/*
 * Runs the start screen: a view made on first use, with a progress bar, sign-in buttons and a
 * watch that asks about reconnecting when nothing moves for 20 seconds. Stage and download reports
 * set the bar's target, and the view's Update glides towards it. HideOnceLoaded then hands the bar
 * over to the building of the island, and LateUpdate lets clouds pass before the view is switched
 * off.
 */
#include "game/account/login/SplashPanel.h"

#include "engine/animation/SmoothDamp.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/SettingsStore.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/ChoiceDialog.h"
#include "game/account/login/GameTitle.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/art/land/IslandPicture.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/update/AssetVersionManager.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

namespace {

constexpr float kFirstStep = 0.04f;
constexpr float kPatience = 20;  // seconds

constexpr auto SizeText = AssetVersionManager::SizeText;

}  // namespace

class SplashView : public View {
 public:
  Part<Object> island, loadingPanel, reLodingPanel;
  Part<Slider> progressSlider;
  Part<GameTitle> title;
  Part<Text> downloadText;
  Part<Button> bindFbButton, bindGoogleButton, guestLoginButton;
  FIELDS(island, loadingPanel, reLodingPanel, progressSlider, title, downloadText, bindFbButton,
         bindGoogleButton, guestLoginButton)

  float target = kFirstStep;  // where the bar is going

  // Set by HideOnceLoaded and cleared by Show. The view is still active while this is set, but
  // IsShow already says no.
  bool isLeaving = false;

  void Awake() override {
    island->Add<IslandPicture>();
    title->text = LanguageHelper::LocalText("game_title");  // the texts from an earlier day may lack it
  }
  void Start() override {
    guestLoginButton->text = LanguageHelper::LocalText("login_guest");
    bindFbButton->onClick.Add([this] { BindAccount(AuthType::Facebook); });
    bindGoogleButton->onClick.Add([this] { BindAccount(AuthType::Google); });
    guestLoginButton->onClick.Add([] {
      Run::Get<GameManager>().ReShowSplash();
      Run::Get<SplashPanel>().WatchStart();  // a sign-out has cleared the consent that it waits for
    });
  }
  // While leaving, the target runs from 1 to the slider's max along with built: with a max of 2
  // and built at 0.5 it is 1.5. Before that, a bar that has reached 1 isn't moved here any more.
  void Update() override {
    // The first part of the bar is the way to the player's state, the rest is the building of the island.
    if (isLeaving)
      target = glm::mix(1.f, progressSlider->max, GameManager::InitGameModule().built);
    else if (progressSlider->value >= 1)
      return;
    const float next =
        SmoothDamp(progressSlider->value, target, velocity_, 0.2f, Run::Get<Clock>().FrameTime());
    progressSlider->Set(next);
  }
  // Clouds close over the picture, and part over the finished island.
  void LateUpdate() override {
    const bool isReady = isLeaving && GameManager::InitGameModule().isLoadCompleted;
    // isPassing_ holds the answer of the last frame, so the clouds are sent once, in the frame in
    // which isReady turns true, and not again in each frame after it.
    if (std::exchange(isPassing_, isReady) || !isReady) return;
    Forget(Run::Get<CloudMaskUI>().Pass([this] {
      // Show may have brought the splash back while the clouds were closing. It clears isLeaving,
      // and the view then stays.
      if (isLeaving) object->SetActive(false);
    }));
  }
  void ShowPanel(bool reLogin) {
    loadingPanel->SetActive(!reLogin);
    reLodingPanel->SetActive(reLogin);
    downloadText->text = LanguageHelper::LocalText("splash_loading");
    bindFbButton->object->SetActive(Run::Get<AccountSDK>().Offers(AuthType::Facebook));
    bindGoogleButton->object->SetActive(Run::Get<AccountSDK>().Offers(AuthType::Google));
  }

 private:
  // The identity joins the guest account, which has to be there first.
  void BindAccount(int type) {
    Reconnection::ShowWaiting(true);
    if (LoginHelper::GetLoginUserInfo()) return Forget(BindPlatform(type, false));
    // Subscribed before LaunchLogin, so that an event raised during the launch is heard. The first
    // event ends the subscription, or each later sync of the user data would bind again.
    subscriptions_ += Subscribe<EventSyncUserData>([this, type](const EventSyncUserData&) {
      subscriptions_.End();
      AccountFlow::SaveUser();
      Forget(BindPlatform(type, true));
    });
    AccountFlow::LaunchLogin();
  }
  // A player who was signed in all the time goes back to their game.
  static Task<> BindPlatform(int type, bool signIn) {
    const BindResult result = co_await AccountFlow::BindPlatform(type, LoginHelper::GetLoginUserInfo());
    LogInfo("BindAccount result {}", result.isBind);
    // Takes back the ShowWaiting of BindAccount, whether or not the identity was bound.
    Reconnection::EndWaiting();
    if (!signIn) co_return Run::Get<TheUI>().Init();
    // The player came for the island of that identity. If they close the question without an answer, they get
    // the guest's island.
    if (auto* question = GameManager::UIModule().FindDialog<ChoiceDialog>())
      question->OnClickConfirm();
    else
      Run::Get<GameManager>().ReShowSplash();
  }

  bool isPassing_ = false;
  float velocity_ = 0;
  Subscriptions subscriptions_;  // to the guest account
};
VIEW(SplashView, View)

SplashView& SplashPanel::View() {
  // Makes the view at the first call. Hide, IsShow and the progress calls test view_ instead, so
  // that they don't open a splash nobody asked for.
  if (view_) return *view_;
  Canvas* canvas = Canvas::Create("Splash", UILayerConst::HomeScreen);
  Run::Get<World>().Keep(*canvas->object);
  view_ = Run::Get<Views>().Open<SplashView>(canvas->object);
  return *view_;
}

void SplashPanel::Show(bool isGameplay, bool reLogin) {
  if (!isGameplay) {
    GameManager::UIModule().CloseAllDialogs();
    Run::Get<DialogUtil>().CloseAll();
  }
  if (reLogin) Run::Get<TheUI>().DestroySelf();  // its buttons and bars would lie on top
  SplashView& view = View();
  // Value and target both go back, or the bar would begin where the last start left it. At 1 or
  // more, Update wouldn't move it at all.
  view.progressSlider->Set(0);
  view.target = kFirstStep;
  view.ShowPanel(reLogin);
  view.isLeaving = false;
  // HideOnceLoaded has moved the canvas to the Splash layer, and the view is used again.
  view.object->GetInParent<Canvas>()->order = UILayerConst::HomeScreen;
  view.object->SetActive(true);
  // A watch from an earlier start ends here. When signing in again, or without the consent, none
  // begins until somebody calls WatchStart.
  StopWatching();
  if (!reLogin && Run::Get<SettingsStore>().GetInt("isAgreeAgreement") != 0) WatchStart();
}

// Does nothing unless a watch is on, so progress can prolong a watch but not begin one. Progress
// at second 15 moves the question from second 20 to second 35.
void SplashPanel::NoteProgress() {
  if (!isWatched_) return;
  Reconnection::Withdraw();
  WatchStart();
}

// The pending call is cancelled first, so that one countdown runs at a time. isWatched_ stays true
// after the question was asked, which lets late progress withdraw it and start the countdown
// again.
void SplashPanel::WatchStart() {
  isWatched_ = true;
  View().CancelInvokes();
  View().Invoke(kPatience, [] {
    LogInfo("task splash ShowReconnectDialog 进行中");
    Reconnection::Ask(true);
  });
}

void SplashPanel::StopWatching() {
  isWatched_ = false;
  if (view_) view_->CancelInvokes();
}

void SplashPanel::Hide() {
  if (!view_) return;
  StopWatching();
  view_->object->SetActive(false);
}

// Only marks the view as leaving; it stays active until LateUpdate has sent the clouds. A second
// call returns at once, because IsShow is false by then.
void SplashPanel::HideOnceLoaded() {
  if (!IsShow()) return;
  StopWatching();
  view_->isLeaving = true;
  view_->object->GetInParent<Canvas>()->order = UILayerConst::Splash;
}

// Unlike IsShow, this stays true while the splash is leaving and while clouds cover the screen.
bool SplashPanel::CoversScreen() const {
  return (view_ && view_->object->ActiveSelf()) || Run::Get<CloudMaskUI>().IsCovering();
}

// Looks once per frame. The load is asked for as well, because Hide can uncover the screen before
// the island is complete.
Task<> SplashPanel::Gone(std::stop_token stop) const {
  while (CoversScreen() || !GameManager::InitGameModule().isLoadCompleted) co_await NextFrame(stop);
}

bool SplashPanel::IsShow() const { return view_ && view_->object->ActiveSelf() && !view_->isLeaving; }

// Only a stage above the last one counts as progress; a repeated one doesn't prolong the watch.
// The stage is noted even during the download or without a view. GetUserAssets, which is 80, gives
// a target of 0.8, while Finish puts the bar itself on 1 without gliding.
void SplashPanel::SetProgressBar(ProgressType type) {
  if (type > progress_) NoteProgress();
  progress_ = type;
  if (!isDownloadDone_ || !view_) return;
  if (type == ProgressType::Finish) view_->progressSlider->Set(1);
  view_->target = static_cast<float>(type) / 100;
  view_->downloadText->text = LanguageHelper::LocalText("splash_loading");
}

void SplashPanel::SetProgressBar(float value) {
  if (view_) view_->progressSlider->Set(value);
}

void SplashPanel::SetIsDownload(bool done) {
  isDownloadDone_ = done;
  // Replays the stage that was noted during the download. As it equals progress_, the watch isn't
  // prolonged by it.
  if (done) SetProgressBar(progress_);
}

void SplashPanel::SetDownloadInfo(int64_t current, int64_t all, int64_t speed) {
  if (!view_) return;
  // A report with a speed of 0 isn't progress, so a stalled download still leads to the question.
  if (speed > 0) NoteProgress();
  view_->downloadText->text =
      LanguageHelper::LocalFormat("splash_download", SizeText(current), SizeText(all), SizeText(speed));
  // With 30 of 120 bytes the target is 0.25. A total of 0 leaves the target alone and avoids the
  // division.
  if (all > 0) view_->target = static_cast<float>(current) / static_cast<float>(all);
}

}  // namespace game
