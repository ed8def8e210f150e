#include "game/shop/JumpStoreDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

void JumpStoreDialog::ShowDialog(ShopItemType type, int missing, bool fromMiniGame, bool fromShop) {
  const int currency = type == ShopItemType::Gem    ? kDiamondKey
                       : type == ShopItemType::Gold ? kCoinKey
                                                    : kCrystalKey;
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("is_insufficient", LanguageHelper::Text(ItemInfo::GetItemNameById(currency))));
}

}  // namespace game
