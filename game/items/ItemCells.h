// Small cells that show one item.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

// So many of it, as a reward.
class CommonRewardItem : public View {
 public:
  Part<Image> itemIcon;
  Part<Text> itemAmount;
  FIELDS(itemIcon, itemAmount)

  void SetRewardItemInfo(int unitId, int count);
};

// So many of it, as a cost on a button: red while the player has fewer.
class NpcUpButItem : public View {
 public:
  Part<Image> itemIcon;
  Part<Text> itemAmount;
  FIELDS(itemIcon, itemAmount)

  void SetRewardItemInfo(int unitId, int count);
};

// With its name; a building also with how many the player has put up.
class CommonItem : public View {
 public:
  Part<Image> icon;
  Part<Text> nameText, countText;
  FIELDS(icon, nameText, countText)

  void SetItemData(int itemId);
};

}  // namespace game
