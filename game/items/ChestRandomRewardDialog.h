// What may be in a chest, and how likely each thing is.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConfig.h"
#include "game/ui/Dialog.h"

namespace game {

class ChestRandomRewardItem : public View {
 public:
  Part<Image> bgImage;
  Part<Text> nameText, rarityText;
  FIELDS(bgImage, nameText, rarityText)

  void InitUi(const ShowProbabilityItem& row, int index);
  // A card's stars; -1 for any other item.
  static int GetRarity(int itemId);
  static Color GetStageColor(int stars);
};

class ChestRandomRewardDialog : public UI::DialogWith<ChestItem> {
 public:
  static void ShowDialog(const ChestItem& chest) { UI::Show<ChestRandomRewardDialog>(chest); }

  Part<Image> chestIcon;
  List<ChestRandomRewardItem> rows;
  FIELDS(chestIcon, rows)

  void ShowStart() override;
};

}  // namespace game
