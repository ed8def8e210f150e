// A raccoon at a plot: a foreign one on the player's island, or any on an island that is visited. A few
// taps chase those of others away.
#pragma once
#include <functional>

#include "engine/animation/Animator.h"
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/physics/Collider.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/StealingRules.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/shell/RecentMoment.h"

namespace game {

enum class CropStealingNpcAnimation { Idle, Walk, Steal, Defeat = 4, Frightened };

class CropStealingNpc : public SelectableBase {
 public:
  static constexpr std::string_view CropStealingNpcPath = "raccoon";

  // Goes with the plot. Null for a theft that is none, or that has failed.
  static CropStealingNpc* CreateCropStealingNpcObject(Object& plot, const ws::NpcStealData& theft,
                                                      bool isVisit);
  // A raccoon's figure, as large as on the island.
  static Object* MakeFigure(Object& parent);

  const ws::NpcStealData& GetNpcStealData() const { return theft_; }
  // The camera jumps out over the raccoon and glides in.
  void VisitFocusCropStealingNpc() const;
  // A cloud of dust, and the raccoon runs away from the beds, in tears.
  void RunOff();
  // The same, and it drops something for who has chased it.
  void PlayKickOutEffect();
  // The player chases it. The server says whether it gives up.
  void Chase();
  // The raccoon turns to the player, shows its loot, and leaves.
  void PlayCompleteEffect(std::vector<ws::CommonItemInfo> rewards);
  void PlayAnimation(CropStealingNpcAnimation animation) const;
  // Called when it is gone, in whatever way.
  void SetDestroyEvent(std::function<void()> onGone) { destroyEvent_ = std::move(onGone); }
  void DestroyNpcObjectAndData() { object->Destroy(); }

  TapRank Rank() const override { return TapRank::Figure; }
  void OnDestroy() override;

 protected:
  void OnShortClickEvent() override;

 private:
  void InitCropStealingSelfNpcData();
  void InitCropStealingOtherNpcData();
  // Keeps the theft as the server tells it, and the raccoon on its plot.
  void FollowTheft(void (CropStealingNpc::*show)());
  void Jump();  // with fright
  void RefreshCropStealingSelfNpcShow();
  void ShowCropStealingOtherStateBubble(CropStealingState state);
  void RefreshCropStealingOtherNpcShow();
  void ShowCropStealingSelfStateBubble();
  void ClearBubble();
  Vec3 WayOut() const;
  Task<> Leave(std::stop_token stop);
  Task<> KickOut(std::stop_token stop);
  Task<> Complete(std::vector<ws::CommonItemInfo> rewards, std::stop_token stop);

  ws::NpcStealData theft_;
  Ref<Object> plot_, figure_;
  Ref<BoxCollider> body_;
  Ref<BubblePrefabBase> bubble_;
  std::function<void()> destroyEvent_;
  Subscriptions subscriptions_;
  StopScope scene_;  // the kick-out or the completion that plays
};

// For a moment after each tap of a chase, one that misses the raccoon is still meant for it.
struct LastChase : RecentMoment {
  LastChase() : RecentMoment(2) {}
  Ref<CropStealingNpc> thief;
};

}  // namespace game
