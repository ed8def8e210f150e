/*
 * Shows one advert of another player and leads to their stall. RefreshData fills the cell and
 * keeps a copy of the advert, which ButtonClick needs later for the slot and the player.
 */
#include "game/orders/AdvertItem.h"

#include "game/orders/TradeModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/TaskTitles.h"

namespace game {

VIEW(AdvertItem, View)

void AdvertItem::Awake() {
  button->onClick.Add([this] { ButtonClick(); });
}

void AdvertItem::RefreshData(const AdvertisingData& advert) {
  constexpr int kLongestName = 10;
  advert_ = advert;
  iconImage->sprite = ItemArt::GetItemSprite(advert.itemId);
  coinImage->sprite = ItemArt::GetItemSprite(advert.expenseItemId);
  faceImage->sprite = FaceOf(advert.userInfo);
  merchantNameText->Set(TaskTitles::TruncateStringByLength(NicknameOf(advert.userInfo), kLongestName));
  countText->Set(fmt::format("X{}", advert.sellSum));
  priceText->Set(std::to_string(advert.sellPrice));
  panel->SetActive(advert.isVisited);
}

void AdvertItem::ButtonClick() {
  // The module is told of the slot before the visit starts, as the visit takes this window away.
  GameManager::TradeModule().UpdateAdvertiseData(advert_.slotIndex);
  // Closes the window that this belongs to.
  GameManager::VisitHomeModule().CallOnPerson(ws::UserInfo(advert_.userInfo), VisitMode::Trading);
}

}  // namespace game
