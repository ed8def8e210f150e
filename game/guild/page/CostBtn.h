// Goods in a row, and a button with its price.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

class RewardDisplayItem : public View {
 public:
  Part<Button> frame;
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(frame, icon, countText)

  void Setup(const ItemConf& item);
};

// Makes the picture of a cell smaller, for narrow rows.
struct DynamicScaleWidget {
  float scale = 0.65f;
  void BuildUp(RewardDisplayItem* cell) const {
    if (cell) cell->icon->object->SetLocalScale(scale);
  }
};

class RewardDisplayPanel : public View {
 public:
  List<RewardDisplayItem> costContent;
  FIELDS(costContent)

  Signal<const ItemConf&> OnClickAction;
  void Setup(const std::vector<ItemConf>& items);
  // The items in view.
  std::vector<RewardDisplayItem*> GetDisplayItems() const;
};

class CostBtn : public View {
 public:
  Part<Button> button;
  Part<RewardDisplayPanel> rewardDisplayPanel;
  Part<Object> freeText;
  FIELDS(button, rewardDisplayPanel, freeText)

  // Only when the player can pay. It takes nothing by itself.
  Signal<> OnClickEvent;
  // Without a cost it says that it is free. `resNoEnough` is called for a tap that can't be paid.
  void Setup(std::vector<ItemConf> cost, std::function<void()> resNoEnough);
};

}  // namespace game
