/*
 * Two countdown buttons that open their offers' dialogs. They differ in how they end: one has the
 * shop module drop the offer and choose the next, the other hides itself.
 */
#include "game/shop/GiftButton.h"

#include "game/events/ProgDataModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/daily/DragonGiftDialog.h"

namespace game {

VIEW(GiftButton, View)
VIEW(DragonGiftButton, View)

void GiftButton::Awake() {
  button->onClick.Add([] { GameManager::RechargeStoreModule().ShowTimingGiftPackDialog(); });
}

void GiftButton::GiftCountdown(int64_t expireTime, int giftPackageId) {
  // The id is copied into the callback, so the end of the countdown removes the panel it was
  // started for. That removal also makes the module work out the button anew.
  giftText->Until(expireTime, [giftPackageId] {
    GameManager::RechargeStoreModule().RemoveTriggerGiftPackageInfo(giftPackageId);
  });
}

bool DragonGiftButton::IsShown() {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::DragonGift) &&
         DragonGiftDialog::IsRunning();
}

void DragonGiftButton::Awake() {
  button->onClick.Add(DragonGiftDialog::ShowDialog);
  redPoint->Follow([] {
    const int gift = GameManager::ProgDataModule().GetCanRewardIndex(ProgKey::dragon);
    return Waiting{.toCollect = gift, .isDot = true};
  });
}

void DragonGiftButton::GiftCountdown() {
  const ProgDataModule& tracks = GameManager::ProgDataModule();
  // No other offer can take this one's place, so the button just goes.
  giftText->Until(tracks.GetProgDataItem(ProgKey::dragon).endTime, [this] { object->SetActive(false); });
}

}  // namespace game
