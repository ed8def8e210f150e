/*
 * Fills the bubble from the chest's configuration and keeps only the id, by which the odds button
 * looks the chest up again.
 */
#include "game/items/IsLandCardBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/ChestRandomRewardDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"

namespace game {

VIEW(IsLandCardBubble, View)

void IsLandCardBubble::SetBubbleData(int chestId) {
  chestId_ = chestId;
  const ChestItem* chest = ItemInfo::GetChestConfById(chestId);
  // An unknown chest shows a count of 0 and the words for a chest, since a pack must have been
  // found.
  const int count = chest ? chest->showRule.rewardCount : 0;
  icon->sprite = ItemArt::GetChestRewardSprite(chestId);
  const bool isPack = chest && chest->rewardIcon == "cards";
  cardCountTipText->Set(
      LanguageHelper::Format(isPack ? "Get_Cards_in_this_pack" : "Get_Item_in_this_chest", count));
  cardCountText->Set(fmt::format("x{}", count));
  oddsButton->onClick.Set([this] { ShowChestDialog(); });
}

void IsLandCardBubble::ShowChestDialog() {
  // Without a configuration no odds open, but the bubble closes all the same.
  if (const ChestItem* chest = ItemInfo::GetChestConfById(chestId_))
    ChestRandomRewardDialog::ShowDialog(*chest);
  CloseBubble();
}

}  // namespace game
