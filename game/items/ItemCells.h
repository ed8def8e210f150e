// Small cells that show one item.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

// "3/5", the first number in that colour when it is too low.
Phrase HeldOfNeeded(int held, int needed, std::string_view colorOfLack = "#D0370E");

// "eggs ×2, wheat ×3"
Phrase ListOf(const std::vector<ItemConf>& items);

// So many of it, as a reward.
class CommonRewardItem : public View {
 public:
  Part<Image> itemIcon;
  Part<Text> itemAmount;
  FIELDS(itemIcon, itemAmount)

  void SetRewardItemInfo(ItemConf reward);
  // Where there is room for one only. Nothing changes when there is none.
  void ShowFirst(const std::vector<ItemConf>& rewards);
};

// So many of it, as a cost on a button: red while the player has fewer.
class NpcUpButItem : public View {
 public:
  Part<Image> itemIcon;
  Part<Text> itemAmount;
  FIELDS(itemIcon, itemAmount)

  void SetRewardItemInfo(ItemConf cost);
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
