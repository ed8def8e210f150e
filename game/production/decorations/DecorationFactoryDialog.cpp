/*
 * Draws the decoration workshop: the event's products with their limits, the time left of the
 * event, and the decoration in production. The state stays in DecorationFactoryModule and
 * BuildTimeManager, and the window reads it again when it is told of a change. The module's signal
 * redraws everything, a change of player data only the list, and a production message only the
 * part about the slot. Update runs the countdown and its price, and collects a decoration as soon
 * as it is complete.
 */
#include "game/production/decorations/DecorationFactoryDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DecProductItem, View)
VIEW(DecorationFactoryDialog, UI::Dialog)

void DecProductItem::SetData(const ActivityProductDetailItem& item) {
  const bool canMake = DecorationWorkshop().IsCanProduct(item);
  // With a limit of 5 and 2 already made, 3 are left and the text shows "3/5". At 5 made canMake
  // is false, and a fixed text takes its place.
  const int left = item.limit - DecorationWorkshop().GetProductCount(item.itemId);
  look->SetCurrentState(canMake ? "Open" : "Reached");
  icon->sprite = ItemArt::GetItemSprite(item.itemId);
  nameText->Set(ItemInfo::GetNameByUnitId(item.itemId));
  countText->Set(std::to_string(GameManager::PlayerData().GetBuildTakeInNum(item.itemId)));
  limitText->Set(canMake ? LanguageHelper::Format("DecProductLimit", fmt::format("{}/{}", left, item.limit))
                         : LanguageHelper::Text("production_reached"));
  // The item is captured by value, because the reference passed in may be gone by the time of the
  // tap. The limit is asked again then, as the count may have changed since the cell was drawn.
  cell->onClick.Set([item] {
    if (DecorationWorkshop().IsCanProduct(item))
      DecorationSelectFactoryDialog::ShowDialog(item);
    else
      Toast("production_reached");
  });
}

void DecorationFactoryDialog::ShowDialog() {
  constexpr UnlockModuleType kFeature = UnlockModuleType::DecorationFactory;
  const UnlockControlModule& features = GameManager::UnlockControlModule();
  // The cases are tried in this order: a locked feature only names the level it needs, a running
  // event opens the window, and without an event a finished decoration is collected. One that is
  // still being made after the event falls through to the last case.
  if (!features.IfModuleUnlocked(kFeature)) {
    EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("building_unlocklevel", features.UnlockLevel(kFeature)));
  } else if (DecorationWorkshop().GetActivityProductDetailList()) {
    UI::Show<DecorationFactoryDialog>();
  } else if (DecorationWorkshop().IsIn(SlotStatus::Complete)) {
    DecorationWorkshop().Harvest();
  } else {
    Toast("coming_soon");
  }
}

void DecorationFactoryDialog::ShowStart() {
  finishNow->onClick.Add([] { DecorationWorkshop().FinishNow(); });
  subscriptions_ += DecorationWorkshop().initProductionInfo.Subscribe([this] { Refresh(); });
  Listen<PlayerDataChangeEvent>([this] { products->Refresh(); });
  Listen<PushProductionList>([this] { ShowProduction(); });
  // Subscribing only covers later changes, so the first drawing has to be asked for.
  Refresh();
}

void DecorationFactoryDialog::Refresh() {
  // Used in two ways: as what happens when the countdown runs out, and directly when there is no
  // event at all.
  const auto expire = [this] {
    // A countdown from an earlier drawing mustn't write over the text that follows.
    stageTimeText->Stop();
    stageTimeText->Set(LanguageHelper::Text("ActivityExpiredReward"));
  };
  const ActivityProductDetailList* event = DecorationWorkshop().GetActivityProductDetailList();
  event ? stageTimeText->Until(event->endTime, expire) : expire();
  // Without an event an empty list is shown, so that no cells of the last event remain.
  products.Show(event ? event->detail.productConfig : std::vector<ActivityProductDetailItem>(),
                &ActivityProductDetailItem::itemId,
                [](DecProductItem& cell, const ActivityProductDetailItem& item) { cell.SetData(item); });
  ShowProduction();
}

void DecorationFactoryDialog::ShowProduction() {
  const bool isBusy = DecorationWorkshop().IsIn(SlotStatus::InProduct);
  look->SetCurrentState(isBusy ? "Producing" : "Idle");
  if (!isBusy) return;
  // The pointer can't be null here, because IsIn is true only when the slot exists.
  const ProductSlot& slot = *DecorationWorkshop().GetDecorationFactoryProductInfo();
  productIcon->sprite = ItemArt::GetItemSprite(slot.itemId);
  productNameText->Set(ItemInfo::GetNameByUnitId(slot.itemId));
}

void DecorationFactoryDialog::Update() {
  // Read afresh in each frame, as the state may change while the window is open. It is null
  // without a workshop, and then, as with an empty slot, nothing is updated.
  const ProductSlot* slot = DecorationWorkshop().GetDecorationFactoryProductInfo();
  if (slot && slot->state == SlotStatus::InProduct) {
    // Text and price come from the same number, so they can't disagree within a frame.
    const int64_t left = GameManager::BuildTimeManager().SecondsUntilDone(*slot);
    productTimeText->Set(DateUtil::Duration(int(left)));
    acPrice->SetCostOf(double(left));
  } else if (slot && slot->state == SlotStatus::Complete) {
    DecorationWorkshop().Harvest();
  }
}

}  // namespace game
