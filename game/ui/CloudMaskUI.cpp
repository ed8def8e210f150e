#include "game/ui/CloudMaskUI.h"

#include "engine/core/EventBus.h"
#include "engine/core/Failure.h"
#include "engine/core/HiddenWork.h"
#include "engine/core/Scheduler.h"
#include "engine/scene/World.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudBanks.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIMask.h"
#include "game/ui/WindowMotion.h"

namespace game {

class CloudCurtain : public View {
 public:
  Part<CloudBanks> clouds;
  Part<Text> loadingText;
  FIELDS(clouds, loadingText)

  void MoveTo(float cover) {
    wanted_ = cover;
    if (clouds->cover == 0 && heading_ == 0) heading_ = wanted_;
    object->SetActive(true);
    Run::Get<OpenThings>().Add(*object, {});
  }
  bool IsMoving() const { return clouds->cover != heading_ || heading_ != wanted_; }

  void OnDisable() override { Run::Get<HiddenWork>().isHidden = false; }
  void Update() override {
    constexpr float kSeconds = 0.4f, kLongestStep = 0.25f, kLong = 1.5f;
    SetOut();
    clouds->part = heading_ == 0;
    // What they hide and reveal takes its time to build, which must not make them skip their way.
    const float step = std::min(Run::Get<Clock>().FrameTime() / kSeconds, kLongestStep);
    clouds->cover = std::clamp(clouds->cover + (heading_ > 0 ? step : -step), 0.f, 1.f);
    // Words that flash up tell nobody anything.
    closedFor_ = clouds->cover == 1 ? closedFor_ + Run::Get<Clock>().FrameTime() : 0;
    loadingText->object->SetActive(closedFor_ > kLong && !loadingText->text.empty());
    HiddenWork& work = Run::Get<HiddenWork>();
    work.isHidden = clouds->cover == 1;
    work.isWhole = whole_ > 0;
    if (!IsMoving() && wanted_ == 0) object->SetActive(false);
  }

 private:
  // They part over a picture that is whole. Its first frames, which take long, are drawn behind them, and so
  // is the end of all that still comes or goes there. A player who waits too long gets what there is.
  void SetOut() {
    constexpr int kUnseen = 2;      // frames: a window that opens is painted from the second on
    constexpr float kLongest = 10;  // seconds
    const bool isAskedToPart = clouds->cover == 1 && wanted_ == 0;
    askedFor_ = isAskedToPart ? askedFor_ + Run::Get<Clock>().FrameTime() : 0;
    const bool lacks = std::exchange(Run::Get<HiddenWork>().lacks, false);
    const auto isWhole = [&] { return askedFor_ > kLongest || (!lacks && Run::Get<Stage>().IsReady()); };
    whole_ = isAskedToPart && isWhole() ? whole_ + 1 : 0;
    if (clouds->cover != heading_ || (isAskedToPart && whole_ <= kUnseen)) return;
    heading_ = wanted_;
    if (!isAskedToPart) return;
    WindowMotion::Settle();
    Run::Get<OpenThings>().Update();  // a window that has just come darkens what is below it
    if (auto* mask = Run::Get<World>().FindByType<UIMask>()) mask->Settle();
  }

  int whole_ = 0;  // so many have lacked nothing since they were asked to part
  float heading_ = 0, wanted_ = 0;
  float closedFor_ = 0, askedFor_ = 0;  // seconds
};
VIEW(CloudCurtain, View)

void CloudMaskUI::CloudIn(bool showText) {
  if (!curtain_) {
    // A lost connection is still told.
    Canvas* canvas = Canvas::Create("Clouds", UILayerConst::HighLayer - 1);
    Run::Get<World>().Keep(*canvas->object);
    curtain_ = Run::Get<Views>().Open<CloudCurtain>(canvas->object);
  }
  Publish(CloudsCome());
  curtain_->loadingText->Set(showText ? LanguageHelper::LocalText("splash_loading") : Phrase());
  curtain_->MoveTo(1);
}

void CloudMaskUI::CloudOut() {
  if (curtain_ && curtain_->object->ActiveSelf()) curtain_->MoveTo(0);
}

Task<> CloudMaskUI::Settled(std::stop_token stop) const {
  const std::stop_token signIn = Run::Get<GameManager>().SignInToken();
  while (IsAnimationPlaying()) co_await NextFrame(stop);
  if (signIn.stop_requested()) throw Cancelled();
}

Task<> CloudMaskUI::Parted(std::stop_token stop) const {
  while (IsCovering()) co_await NextFrame(stop);
}

Task<> CloudMaskUI::Pass(std::function<void()> change) {
  CloudIn(true);
  co_await Settled({});
  change();
  CloudOut();
}

bool CloudMaskUI::IsAnimationPlaying() const { return curtain_ && curtain_->IsMoving(); }

bool CloudMaskUI::IsCovering() const { return curtain_ && curtain_->object->ActiveSelf(); }

}  // namespace game
