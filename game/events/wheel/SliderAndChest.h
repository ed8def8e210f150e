// The chests that open with the spins of the week, on a track round the wheel. They are claimed in order.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/wheel/ArcSlider.h"
#include "game/protocol/GameFwd.h"
#include "game/tasks/TaskChestBubble.h"

namespace game {

// What a chest holds, or how much of that the player may choose.
class ResourceWheelChestBubble : public TaskChestBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Part<Text> titleText;
  FIELDS_OF(TaskChestBubble, titleText)

  void SetBubbleData(const ws::TurnProgressRwd& chest);
};

class WheelChestInfo : public View {
 public:
  Part<Group> canvasGroup;
  Part<StateRoot> look;  // Locked, Ready, Claimed
  Part<Button> chestButton;
  Part<Image> chestImage;
  Part<Text> chestPointsText;
  FIELDS(canvasGroup, look, chestButton, chestImage, chestPointsText)

  void Awake() override;
  void SetChestInfo(const ws::TurnProgressRwd& chest, int turnTableType);
  // From the middle of the track. Chests fade out where it leaves the screen's middle.
  void Place(Vec2 at);

 private:
  void ChestButtonOnClick();

  ws::TurnProgressRwd chest_;
  int turnTableType_ = 0;
};

class SliderAndChest : public View {
 public:
  Part<Text> scheduleText;
  Part<ArcSlider> arcSlider;
  Part<Object> chestParent;
  Part<Object> scheduleIcon;  // rides on the end of what is full
  Part<Button> upButton, downButton;
  FIELDS(scheduleText, arcSlider, chestParent, scheduleIcon, upButton, downButton)

  void Awake() override;
  void InitData(int turnTableType);
  void UpdateData();

 private:
  void UpdateSliderData();
  void TurnTo(float angle);
  void PlaceChests();
  // Each shows while there is more to see on its side.
  void UpdateButtonCanvasGroup();

  int turnTableType_ = 0;
  std::vector<Ref<WheelChestInfo>> chestInfos_;
  Tween filling_, turning_;
};

}  // namespace game
