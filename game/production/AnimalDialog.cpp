/*
 * Shows the animals of a building as a row of cells and turns a slide over them into feeding or
 * harvesting. Draw gives each WaitSlot a copy of its slot, and the cell passes taps and slides
 * back to the window. What is being dragged decides which of the two a slide means. Buildings that
 * count as factories get ProductDialog instead.
 */
#include "game/production/AnimalDialog.h"

#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/player/ItemArt.h"
#include "game/player/Prices.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductDialog.h"
#include "game/production/ProductModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(WaitSlot)
VIEW(AnimalDialog, UI::Dialog, "Product/Prefabs/AnimalDialog")

// --- An animal ---

void WaitSlot::Awake() {
  finishButton->onClick.Add([this] { dialog_->Finish(slot_); });
  expandButton->onClick.Add([this] { dialog_->Extend(); });
}

void WaitSlot::Show(const ProductSlot* slot, AnimalDialog& dialog) {
  dialog_ = &dialog;
  isForSale_ = !slot;
  // A copy, so the cell doesn't depend on the list it came from, but sees a new state only at the
  // next Show. A cell for sale gets an empty slot.
  slot_ = slot ? *slot : ProductSlot();
  const bool isDone = slot_.state == SlotStatus::Complete, isBusy = slot_.state == SlotStatus::InProduct;
  back->skin = isDone ? "cell/selected" : isForSale_ ? "cell/locked" : "cell";
  animal->object->SetActive(!isForSale_);
  icon->object->SetActive(isDone || isBusy);
  if (slot_.itemId != 0) icon->sprite = ItemArt::GetItemSprite(slot_.itemId);
  timeleft->object->SetActive(isBusy);
  finishButton->object->SetActive(isBusy);
  expandButton->object->SetActive(isForSale_);
}

void WaitSlot::Update() {
  if (slot_.state != SlotStatus::InProduct) return;
  // Kept from going below 0 when the time has run out but the slot still says InProduct.
  const int seconds = std::max(0, static_cast<int>(GameManager::BuildTimeManager().RemainingSeconds(slot_)));
  timeleft->Set(DateUtil::GetDatelineString(DateUtil::NewDate() + seconds + 1));
  // The price depends on the seconds left, so it is worked out again at each update.
  finishCost->SetBtnCostLabel(Prices::GetTimeDiamondCost(seconds));
}

void WaitSlot::OnSlide() {
  if (isForSale_) return;
  // Sliding with nothing dragged harvests what is done; with something dragged it feeds an empty
  // slot. Animals still producing ignore both, so one stroke can cross the whole row.
  if (slot_.state == SlotStatus::Complete && dialog_->dragged == 0)
    dialog_->Harvest(slot_);
  else if (slot_.state == SlotStatus::Empty && dialog_->dragged != 0)
    dialog_->Feed(slot_);
}

// --- The window ---

void AnimalDialog::ShowDialog(Uid uid) {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  // An unknown building opens no window.
  if (!unit) return;
  if (BuildTimeManager::IsFactory(unit->unitId))
    GameManager::UIModule().ShowDialog<ProductDialog>(uid);
  else
    GameManager::UIModule().ShowDialog<AnimalDialog>(uid);
}

void AnimalDialog::Draw() {
  const UserProduct* product = Product();
  if (!product) return;
  const int count = static_cast<int>(product->output.size());
  const bool canGrow = count < ProductModule::GetSlotMaxCount(Building());
  // One more cell than slots while the building can still grow: 4 slots of at most 6 give 5 cells.
  // The last one lies past the end of the output, gets a null slot and so becomes the one for
  // sale.
  slots->Show(count + canGrow, [this, output = product->output](int index, Object& cell) {
    cell.Get<WaitSlot>()->Show(size_t(index) < output.size() ? &output[size_t(index)] : nullptr, *this);
  });
}

void AnimalDialog::Feed(const ProductSlot& slot) {
  const int productId = dragged;
  if (!PayFor(productId)) return;
  if (!GameManager::BuildTimeManager().Make(Building(), productId, slot.slotId)) return;
  // Queued last, so the server isn't told of a feeding that PayFor or Make has turned down.
  GameManager::productModule().QueueMake(Building(), productId, slot.slotId, slot.productId);
}

void AnimalDialog::Harvest(const ProductSlot& slot) {
  // When the goods can't be taken in, nothing is queued or collected, and the slot stays as it is.
  if (!TakeIn(slot)) return;
  GameManager::productModule().QueueCollect(Building(), slot.slotId, slot.productId, slot.multiple);
  GameManager::BuildTimeManager().Collect(Building(), slot.productId);
}

void AnimalDialog::Extend() { GameManager::productModule().ExtendWaitSlot(Building()); }

}  // namespace game
