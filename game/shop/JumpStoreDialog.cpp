#include "game/shop/JumpStoreDialog.h"

#include "game/config/LanguageHelper.h"
#include "game/player/ItemIds.h"
#include "game/player/ItemInfo.h"
#include "game/ui/EventTipMessage.h"

namespace game {

void JumpStoreDialog::ShowDialog(ShopItemType type, int missing, bool fromMiniGame, bool fromShop) {
  const int currency = type == ShopItemType::Gem    ? kDiamondKey
                       : type == ShopItemType::Gold ? kCoinKey
                                                    : kCrystalKey;
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("is_insufficient", LanguageHelper::Text(ItemInfo::GetItemNameById(currency))));
}

}  // namespace game
