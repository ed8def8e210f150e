// Bubbles over crops and the raccoons that steal them: who is at work, what has come of it, and what the
// player can do about it.
#pragma once
#include "engine/ui/Slider.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/StealingRules.h"
#include "game/scene/bubbles/ShortcutBubbles.h"

namespace game {

class Plant;
enum class BubblePlace;

enum class BubbleCropStealProgressState { Visit, Cancel, Complete, VisitNoTime, DefenseSuccessful };

// Over somebody else's ripe crop: sends a raccoon there.
class BubbleCropStealDispatch : public BubblePrefabBase {
 public:
  static void SetDispatchNpcData(Plant& crop);

  Part<Button> dispatchBtn;
  FIELDS_OF(BubblePrefabBase, dispatchBtn)
  BubbleCropStealDispatch() : BubblePrefabBase({.kind = "CropStealDispatch", .layer = BubbleLayer::Opened}) {}

 protected:
  void Begin() override;

 private:
  void OnClickEventDispatch();
};

// A badge that unfolds into the panel below.
class CropStealingBadge : public BubblePrefabBase {
 public:
  Part<Button> badgeBtn;
  Part<Image> stateIcon;
  FIELDS_OF(BubblePrefabBase, badgeBtn, stateIcon)

 protected:
  explicit CropStealingBadge(BubbleManner manner) : BubblePrefabBase(manner) {}
  void End() override;
  // What a tap opens.
  void Offer(BubbleCropStealProgressState progress, ws::NpcStealData theft, BubblePlace place);

 private:
  void ShowCropStealingProgressBubble();

  BubbleCropStealProgressState progress_{};
  ws::NpcStealData theft_;
  BubblePlace place_{};
  Ref<BubblePrefabBase> panel_;
};

// Over a foreign raccoon, which a tap chases, or where it has been on the player's island.
class BubbleCropStealingOtherState : public CropStealingBadge {
 public:
  Part<Image> thief;  // beside what it has taken: the crop alone means that it is ripe
  Part<Text> taps;    // how many more it takes
  FIELDS_OF(CropStealingBadge, thief, taps)

  BubbleCropStealingOtherState()
      : CropStealingBadge({.kind = "CropStealOtherState", .layer = BubbleLayer::Collect, .rises = true}) {}
  void SetCropState(CropStealingState state, const ws::NpcStealData& theft);
};

// Over the player's own on a visited island.
class BubbleCropStealingSelfState : public CropStealingBadge {
 public:
  enum class State { Stealing, Complete };
  BubbleCropStealingSelfState()
      : CropStealingBadge({.kind = "CropStealSelfState", .layer = BubbleLayer::Collect, .rises = true}) {}
  void SetCropState(State state, const ws::NpcStealData& theft);
};

// What goes on there, how long it takes, and one thing to do.
class BubbleCropStealProgress : public BubblePrefabBase {
 public:
  Part<StateRoot> look;  // Visit, Cancel, Complete, VisitNoTime, DefenseSuccessful
  Part<Text> desLabelText, timeLabelText;
  Part<Slider> timeSlider;
  Part<Image> cropIcon;
  Part<Button> actionBtn;
  FIELDS_OF(BubblePrefabBase, look, desLabelText, timeLabelText, timeSlider, cropIcon, actionBtn)
  BubbleCropStealProgress() : BubblePrefabBase({.kind = "CropStealProgress", .layer = BubbleLayer::Opened}) {}

  // `onGone` is called when it goes, in whatever way.
  void SetBubbleShow(BubbleCropStealProgressState state, const ws::NpcStealData& theft,
                     std::function<void()> onGone);

 protected:
  void End() override;

 private:
  void CountDown(const ws::NpcStealData& theft);

  std::function<void()> onGone_;
};

// What a theft has come to, over any building.
// No player meets it: only the developers' panel opens it.
class BubbleCropStealingBuildState : public BubblePrefabBase {
 public:
  enum class State { Success, Failure };

  Part<Button> badgeBtn;
  Part<Image> stateIcon;
  FIELDS_OF(BubblePrefabBase, badgeBtn, stateIcon)
  BubbleCropStealingBuildState()
      : BubblePrefabBase({.kind = "CropStealingBuildState", .layer = BubbleLayer::Collect}) {}

  void SetCropState(State state, const ws::NpcStealData& theft);
  Object* GetIcon() const { return stateIcon->object; }
};

// What a raccoon says when it has got something. As it goes, that flies to the counters.
class BubbleCropStealingStateTip : public BubblePrefabBase {
 public:
  Part<Object> expressionContent;
  Part<Text> labelText;
  FIELDS_OF(BubblePrefabBase, expressionContent, labelText)
  BubbleCropStealingStateTip()
      : BubblePrefabBase({.kind = "CropStealingStateTip", .layer = BubbleLayer::Opened}) {}

  void SetLabel(Phrase label, std::vector<ws::CommonItemInfo> rewards, bool showExpression,
                std::function<void()> onGone = nullptr);

 protected:
  void End() override;

 private:
  std::vector<ws::CommonItemInfo> rewards_;
  std::function<void()> onGone_;
};

// On the watchtower: the time until the next of the player's thefts is done.
class CropStealingBillboard : public BubblePrefabBase {
 public:
  Part<Text> cropStealingBillboard;
  Part<Text> atHome;  // in its place while no raccoon is out
  FIELDS_OF(BubblePrefabBase, cropStealingBillboard, atHome)
  CropStealingBillboard() : BubblePrefabBase({.kind = "CropStealingBillboard"}) {}
};

}  // namespace game
