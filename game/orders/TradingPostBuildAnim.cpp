/*
 * Plays clip after clip on a small model set on the building: the end of each calls
 * CheckBuildAnimStatePlay, which picks the next. Work events raise workCount_, and unless a work
 * clip is playing they start the next clip at once. Waiting flights go before idle clips.
 */
#include "game/orders/TradingPostBuildAnim.h"

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "game/art/ModelView.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr std::string_view kIdleAnim = "TradingpostIdle", kWorkAnim = "TradingpostWork",
                           kNullAnim = "TradingpostNull";
constexpr int kUnlockLevel = 2;

}  // namespace

void TradingPostBuildAnim::SendTradingPostBuildWorkAnimEvent(bool isWork) {
  Publish(TradingPostBuildAnimEvent{isWork});
}

void TradingPostBuildAnim::Start() {
  Object* perch = Object::Create("Perch", object);
  perch->SetLocalPosition(object->Get<ModelView>()->Point("Plane"));
  perch->SetLocalRotation(glm::angleAxis(glm::radians(115.f), Vec3(0, 1, 0)));
  perch->SetLocalScale(0.4f);
  ModelView::Make("plane", perch);
  animator = perch->Add<Animator>();
  animator->clips = "TradingPost";

  subscriptions_ +=
      Subscribe<TradingPostBuildAnimEvent>([this](const auto& event) { AcceptBuildAnimEvent(event); });
  CheckBuildAnimStatePlay();
}

void TradingPostBuildAnim::AcceptBuildAnimEvent(const TradingPostBuildAnimEvent& event) {
  const int level = GameManager::PlayerData().Level();
  if (event.isWorkState && level >= kUnlockLevel) ++workCount_;
  // During a flight the count only grows, and the end of the clip takes the next flight from it.
  // At exactly level 2 an event without work also moves on to the next clip.
  if (!isWorking_ && (workCount_ > 0 || level == kUnlockLevel)) CheckBuildAnimStatePlay();
}

void TradingPostBuildAnim::CheckBuildAnimStatePlay() {
  isWorking_ = workCount_ > 0;
  if (isWorking_) {
    --workCount_;
    // Goes before the idle clips that are left, so these resume after the last waiting flight.
    idleQueue_.push_front(kWorkAnim);
  } else if (idleQueue_.empty()) {
    Random& dice = Run::Get<Random>();
    // A new round is drawn only when the last is used up: first the idle clips, then the null
    // ones.
    idleQueue_.assign(size_t(dice.Range(1, 5)), kIdleAnim);
    idleQueue_.insert(idleQueue_.end(), size_t(dice.Range(1, 4)), kNullAnim);
  }
  const std::string_view clip = idleQueue_.front();
  idleQueue_.pop_front();
  animator->Play(clip, {.onEnd = [this] { CheckBuildAnimStatePlay(); }});
}

}  // namespace game
