/*
 * Shows one needed material against the stock and, while there is too little, a button to get it.
 * The listeners from Awake read `needed_` at the tap, so they follow the latest SetData.
 */
#include "game/items/MaterialSlot.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/shell/GameManager.h"
#include "game/ui/Const.h"

namespace game {

VIEW(MaterialSlot, View)

void MaterialSlot::Awake() {
  get->onClick.Add([this] { Get(); });
  about->onClick.Add([this] { CommonBaseBubble::Open<CommonItemBubble>(*icon->object, needed_.id); });
}

void MaterialSlot::SetData(ItemConf needed) {
  needed_ = needed;
  const int held = GameManager::PlayerData().GetItemNum(needed.id);
  // Decides between tick and button, of which just one is shown: 3 of 5 gives the button, 5 of 5
  // the tick.
  const bool enough = held >= needed.num;
  icon->sprite = ItemArt::GetItemSprite(needed.id);
  count->Set(Phrase::Colored(enough ? Const::TextGreenColor : "red", std::to_string(held)) +
             fmt::format("/{}", needed.num));
  CommonItemBubble::TellWhoHolds(*about, needed.id);
  about->interactable = needed.id != kPopulationKey;  // there is nothing to tell
  tick->object->SetActive(enough);
  get->object->SetActive(!enough);
  get->text = LanguageHelper::Text(needed.id == kPopulationKey ? "view" : "stash_get");
}

void MaterialSlot::Get() const {
  // The ways are tried in turn: what JumpToUnsold deals with ends here, island things lead to
  // their source, and the rest is offered for sale.
  if (MissingResources::JumpToUnsold(needed_)) return;
  if (ItemInfo::GetItemTypeById(needed_.id) == ItemUseingType::IsLand)
    return ItemJumps::JumpToTar(needed_.id);
  // Counted anew at the tap. With 3 held of 5 the popup is asked for 2.
  const int missing = GameManager::PlayerData().DifferNumByIdAndNum(needed_.id, needed_.num);
  OrderMaterialPopup::ShowDialog(
      {.itemList = {{needed_.id, missing}}, .title = ItemInfo::GetItemNameById(needed_.id)});
}

}  // namespace game
