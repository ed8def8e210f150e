/*
 * Draws one factory's queue and finished goods from the record that Product() looks up, and turns
 * drags, strokes and clicks into work on it. A choice dragged out of the product area is paid for,
 * queued in BuildTimeManager and then reported through ProductModule; a finished box that is
 * stroked gives its reward first and loses its record last. Draw lays out the whole window, while
 * Update goes over just the countdown and the price of finishing.
 */
#include "game/production/ProductDialog.h"

#include "engine/ui/Box.h"
#include "game/player/ItemArt.h"
#include "game/player/Prices.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

WIDGET(QueueBox)
WIDGET(HarvestBox)
VIEW(ProductDialog, UI::Dialog, "Product/Prefabs/ProductDialog")

void HarvestBox::Show(const ProductSlot& slot, ProductDialog& dialog) {
  slot_ = slot;
  dialog_ = &dialog;
  const bool isDone = slot.state == SlotStatus::Complete;
  icon->object->SetActive(isDone);
  icon->sprite = isDone ? ItemArt::GetItemSprite(slot.itemId) : "";
  back->skin = isDone ? "cell/selected" : "cell";
}

void HarvestBox::OnSlide() {
  // A choice dragged across the finished goods must not collect them on its way, so this needs an
  // empty hand.
  if (slot_.state == SlotStatus::Complete && dialog_->dragged == 0) dialog_->Harvest(slot_);
}

void ProductDialog::Awake() {
  ProductionDialog::Awake();
  // The slot is looked up at the click, as the front of the queue changes while the window is
  // open.
  finishButton->onClick.Add([this] {
    if (const ProductSlot* slot = InProduction()) FinishNow(*slot, true);
  });
  expandButton->onClick.Add([this] { GameManager::productModule().ExtendWaitSlot(Building()); });
}

const ProductSlot* ProductDialog::InProduction() const {
  const UserProduct* product = Product();
  // A free place has item 0. The pointer leads into the queue itself, so it must not be kept past
  // a change of the queue.
  const bool has = product && !product->queue.empty() && product->queue.front().itemId != 0;
  return has ? &product->queue.front() : nullptr;
}

void ProductDialog::Draw() {
  const UserProduct* product = Product();
  if (!product) return;
  const bool isBusy = InProduction();
  productImage->object->SetActive(isBusy);
  finishButton->object->SetActive(isBusy);
  timeleft->object->SetActive(isBusy);
  if (isBusy) productImage->sprite = ItemArt::GetItemSprite(product->queue.front().itemId);

  // The first of the queue is the one that is being made.
  std::vector<ProductSlot> waiting(product->queue.begin() + isBusy, product->queue.end());
  // isBusy has served as 0 or 1 above: of 4 places with the first in production, 3 boxes are
  // shown; with nothing in production, all 4.
  waitSlots.Show(std::move(waiting), [](QueueBox& box, const ProductSlot& slot) {
    box.icon->object->SetActive(slot.itemId != 0);
    if (slot.itemId != 0) box.icon->sprite = ItemArt::GetItemSprite(slot.itemId);
  });
  harvest.Show(product->output, [this](HarvestBox& box, const ProductSlot& slot) { box.Show(slot, *this); });

  const bool canGrow = product->slotCount < ProductModule::GetSlotMaxCount(Building());
  expandButton->object->SetActive(canGrow);
  if (canGrow) {
    const ItemConf price = ProductModule::GetSlotOffer(Building()).price;
    expandCost->SetBtnCostLabel(price.num);
    expandCost->costIconImage->sprite = ItemArt::GetItemSprite(price.id);
  }
  ShowTime();
}

void ProductDialog::ShowTime() {
  const ProductSlot* slot = InProduction();
  if (!slot) return;
  const int seconds = std::max(0, static_cast<int>(GameManager::BuildTimeManager().RemainingSeconds(*slot)));
  // The deadline lies one second beyond the time left, so at 0 it is still ahead. The price is for
  // the seconds without it.
  timeleft->Set(DateUtil::GetDatelineString(DateUtil::NewDate() + seconds + 1));
  finishCost->SetBtnCostLabel(Prices::GetTimeDiamondCost(seconds));
}

void ProductDialog::Update() {
  ProductionDialog::Update();
  ShowTime();
}

// True ends the drag, whether or not anything was made; false lets it go on while the pointer is
// inside the area.
bool ProductDialog::DragProduct(int productId, Vec2 pointer) {
  if (Box::Of(productArea)->Contains(pointer)) return false;
  const UserProduct* product = Product();
  const bool hasRoom =
      product && std::ranges::any_of(product->queue, [](const auto& s) { return s.itemId == 0; });
  // Room is checked first, because PayFor takes the costs away and a full queue must not cost
  // anything.
  if (!hasRoom || !PayFor(productId)) return true;
  const int64_t made = GameManager::BuildTimeManager().Queue(Building(), productId);
  GameManager::productModule().QueueMake(Building(), productId, 0, made);
  return true;
}

void ProductDialog::Harvest(const ProductSlot& slot) {
  // With a full warehouse the product stays where it is, and the server hears nothing.
  if (!TakeIn(slot)) return;
  ProductModule& requests = GameManager::productModule();
  requests.QueueCollect(Building(), 0, slot.productId, slot.multiple);
  requests.BatchSendProductList(ProductType::ProductQueue);
  GameManager::BuildTimeManager().Collect(Building(), slot.productId);
}

}  // namespace game
