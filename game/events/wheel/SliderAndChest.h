// The chests that open with the spins of the week, on a track of their own. They are claimed in order.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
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
  Part<StateRoot> look;  // Locked, Ready, Claimed
  Part<Button> chestButton;
  Part<Image> chestImage;
  Part<Text> chestPointsText;
  FIELDS(look, chestButton, chestImage, chestPointsText)

  void Awake() override;
  void SetChestInfo(const ws::TurnProgressRwd& chest, int turnTableType);

 private:
  void ChestButtonOnClick();

  ws::TurnProgressRwd chest_;
  int turnTableType_ = 0;
};

class SliderAndChest : public View {
 public:
  Part<Text> scheduleText;
  Part<Slider> slider;
  List<WheelChestInfo> chestInfos;
  FIELDS(scheduleText, slider, chestInfos)

  void InitData(int turnTableType);
  void UpdateData();

 private:
  int turnTableType_ = 0;
};

}  // namespace game
