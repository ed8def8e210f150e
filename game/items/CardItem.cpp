/*
 * Fills a reward card and plays its dealing and turning. The face appears when the animation calls
 * back, while the sparkles run on a timer that starts with the turn, so a change to the clip's
 * timing has to be matched in kSparkles.
 */
#include "game/items/CardItem.h"

#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/camera/TheCamera.h"

namespace game {

VIEW(CardItem, View)

void CardItem::RefreshData(ItemConf reward) {
  cardItemIcon->sprite = ItemArt::GetItemSprite(reward.id);
  cardItemName->Set(ItemInfo::GetNameByUnitId(reward.id));
  cardItemCount->Set(std::to_string(reward.num));
}

void CardItem::Deal(float delay) {
  Invoke(delay, [this] { turnOverCardAnim->Play("Deal"); });
}

void CardItem::TurnOverCard() {
  constexpr int kLands = 600;  // milliseconds
  // Set before the trigger, so that the handler is in place when the clip calls.
  turnOverCardAnim->onCall.Set(
      [this](const std::string&) { back->SetActive(false), content->SetActive(true); });
  turnOverCardAnim->SetTrigger("TurnOverCard");
  Run::Get<TheCamera>().ShakeCamera(kLands);
  Invoke(kSparkles, [this] { cardItemVFX->Burst(); });
}

}  // namespace game
