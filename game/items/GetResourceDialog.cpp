/*
 * Shows one item with its stock and price, all taken from the context. The listeners from Awake
 * read that context only when tapped, after ShowStart has filled the window.
 */
#include "game/items/GetResourceDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/protocol/Bounds.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(GetResourceDialog, UI::Dialog)

void GetResourceDialog::Awake() {
  jump->onClick.Add([this] { ItemJumps::JumpToTar(dialogContext.itemId); });
  buyButton->onClick.Add([this] {
    // The button's object is handed over as the start of the animation, so this comes before the
    // window closes.
    OrderMaterialPopup::SendExchange({{dialogContext.itemId, dialogContext.currentNum}},
                                     ExchangeType::AnimCallback, buyButton->object);
    Close();
  });
}

void GetResourceDialog::ShowStart() {
  const ItemConfData* item = ItemInfo::GetItemConfById(dialogContext.itemId);
  nameText->Set(LanguageHelper::Text(ItemInfo::GetItemNameById(dialogContext.itemId)));
  // Used at once and again at each change of the player's data. With 3 held of 5 it shows "3/5",
  // the 3 in red.
  const auto showHeld = [this] {
    numText->Set(LanguageHelper::Text("get_lack_material") +
                 HeldOfNeeded(GameManager::PlayerData().GetItemNum(dialogContext.itemId),
                              dialogContext.needNumber, "red"));
  };
  showHeld();
  Listen<PlayerDataChangeEvent>(showHeld);
  materialIcon->sprite = ItemArt::GetItemSprite(dialogContext.itemId);
  // Multiplied in 64 bits and clamped before it becomes an int: 50000 pieces at 50000 would be 2.5
  // billion, more than an int holds. An unknown item costs 0.
  const int64_t price = item ? int64_t{item->diamondCost} * dialogContext.currentNum : 0;
  cost->SetBtnCostLabel(int(std::clamp<int64_t>(price, 0, kMostCount)));
}

}  // namespace game
