/*
 * Lists what a chest may hold, with one row for each entry of the chest's show rule. The dialog
 * fills the cells by index, and each row looks up its item's stars in the config to colour the
 * name.
 */
#include "game/items/ChestRandomRewardDialog.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(ChestRandomRewardItem, View)
VIEW(ChestRandomRewardDialog, UI::Dialog)

void ChestRandomRewardItem::InitUi(const ShowProbabilityItem& row, int index) {
  nameText->Set(LanguageHelper::Text(row.key));
  nameText->color = GetStageColor(GetRarity(row.item));
  // The probability is in hundredths of a percent: 1250 shows as 12.5%. Negative values count as
  // 0.
  rarityText->Set(fmt::format("{}%", std::max(row.probability, 0) / 100.0));
  // Odd indexes get the background, so the rows alternate, beginning with a bare one.
  bgImage->object->SetActive(index % 2 == 1);
}

int ChestRandomRewardItem::GetRarity(int itemId) {
  const CardConfig* card =
      FindRow(GameManager::ConfigModule().newConfigTable.itemConfigData->cardInfo, &CardConfig::id, itemId);
  return card ? card->star : -1;
}

Color ChestRandomRewardItem::GetStageColor(int stars) {
  constexpr Color kByStars[] = {palette::GoEdge, palette::ChooseEdge, palette::DeepWater, palette::Plum,
                                palette::ChosenEdge};
  // One star takes the first colour and five the last; -1, 0 and anything above five get the ink
  // colour.
  return stars >= 1 && stars <= std::ssize(kByStars) ? kByStars[stars - 1] : palette::Ink;
}

void ChestRandomRewardDialog::ShowStart() {
  chestIcon->sprite = ItemArt::GetChestSprite(dialogContext.chestId);
  rows->Show(int(dialogContext.showRule.showProbability.size()), [this](int index, Object& cell) {
    cell.Get<ChestRandomRewardItem>()->InitUi(dialogContext.showRule.showProbability[size_t(index)], index);
  });
}

}  // namespace game
