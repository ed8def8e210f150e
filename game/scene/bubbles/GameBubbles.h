// The bubbles of fishing and of the island activity.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

struct IslandGoodsData;

// Over the angler.
class BubbleGoFish : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  FIELDS_OF(BubblePrefabBase, onClickBtn)
  // It is the way to fishing, so it goes before the signs of the fields behind the pier, which are close by
  // from afar.
  BubbleGoFish() : BubblePrefabBase({.kind = "GoFish", .layer = BubbleLayer::Finish}) {}

 protected:
  void Begin() override { OpenClickObjectClick(*onClickBtn); }
};

// The name of a finished building, until the next release of a finger on the island.
class BubbleIsLandInfo : public BubblePrefabBase {
 public:
  Part<Text> nameText;
  FIELDS_OF(BubblePrefabBase, nameText)
  BubbleIsLandInfo() : BubblePrefabBase({.kind = "IsLandInfo", .layer = BubbleLayer::Opened}) {}

  void InitData(const IslandGoodsData& goods);
};

class PriceLine : public View {
 public:
  Part<Image> icon;
  Part<Text> text;
  FIELDS(icon, text)
};

// Over all that the player looks at: what clearing it away takes and brings, or what its repair takes.
class BubblePowerPrice : public BubblePrefabBase {
 public:
  std::array<Part<PriceLine>, 3> lines;
  FIELDS_OF(BubblePrefabBase, lines)
  BubblePowerPrice() : BubblePrefabBase({.kind = "IsLandPrice", .spot = BubbleSpot::Body}) {}

  void InitData(const IslandGoodsData& goods);

 protected:
  std::vector<Rect> Spared() const override;  // whoever stands before its thing: it would seem to be theirs
};

// The power that it takes to clear something away, or a gift when it takes none.
class BubbleIsLandStatePrefab : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  Part<Object> powerIcon, giftIcon;
  Part<Text> countText;
  FIELDS_OF(BubblePrefabBase, onClickBtn, powerIcon, giftIcon, countText)
  // The camera stays, too: a second tap at the same place is for the same thing.
  BubbleIsLandStatePrefab() : BubblePrefabBase({.kind = "IsLandUnlock", .layer = BubbleLayer::Opened}) {}

  // A tap on the bubble calls `clear`.
  void InitData(const IslandGoodsData& goods, std::function<void()> clear);
  void Update() override;

 protected:
  void OnClickTarget(bool onIt) override;
  std::vector<Rect> Spared() const override;  // the finger, whose next tap is for the thing

 private:
  Vec2 tapped_{0};  // in pixels of the window
  int goodId_ = 0;
};

}  // namespace game
