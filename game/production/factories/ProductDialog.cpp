/*
 * Runs a workshop's window. Draw reads the building's slots anew and compares the product being
 * made with `shown_`, which tells it when to animate a start or an end. A recipe dragged out of
 * its area goes through MakeNext, which checks for room and has it paid for, to Make, which gives
 * the order to the module and sends the materials flying into the box. Closing the window or
 * resetting it stops that flight.
 */
#include "game/production/factories/ProductDialog.h"

#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/ProductionGuide.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ProductDialog, UI::Dialog)

namespace {

Vec2 MiddleOf(const Object* object) { return Box::Of(object)->OnScreen().Center(); }

}  // namespace

void ProductDialog::ShowStart() {
  ProductionDialog::ShowStart();
  Listen<ToggleFactoryProductEvent>(
      [this](const ToggleFactoryProductEvent& event) { ShowBuilding(event.uid); });
}

void ProductDialog::CloseStart() {
  ProductionDialog::CloseStart();
  movements_.Stop();
}

// --- Drawing ---

std::span<const ProductSlot> ProductDialog::Queue() const {
  const std::span<const ProductSlot> queue = Product().queue;
  // The lesson shows a single box. As drawing, counting and the check for room go through here,
  // they agree on it.
  return ProductionGuide::TeachesFactory() && !queue.empty() ? queue.first(1) : queue;
}

void ProductDialog::Reset() {
  movements_.Stop();
  GameManager::BuildTimeManager().ProductMatureSort(Building());
  const ProductSlot* made = Product().Head();
  // Draw will find the same product here, so work that was already under way doesn't slide in as
  // if it had just begun.
  shown_ = made ? made->productId : 0;
  inProduction->StopMoving();
  inProduction->building->sprite = ItemArt::GetItemSprite(UnitId());

  // Up to four recipes are in sight, and fill the list.
  const auto recipes = std::ssize(ProductModule::UpToNextLocked(dialogContext.productList));
  // Rows and the gaps between them have to fill the height without its margins. With a height of
  // 430, margin 10 and spacing 10, room is 420, and four rows get 420 / 4 - 10 = 95: 4 * 95 + 3 *
  // 10 = 410. A single recipe gets the height of two, and from the fifth on they lie beyond the
  // edge.
  const float room = products->GetBox().Size().y - 2 * products->margin + products->spacing.y;
  products->cell.y = room / float(std::clamp<ptrdiff_t>(recipes, 2, 4)) - products->spacing.y;
}

void ProductDialog::Draw() {
  const ProductSlot* made = Product().Head();
  const int64_t before = std::exchange(shown_, made ? made->productId : 0);
  // From product 7 to 8, one has ended and another moves in. From 7 to 0, one has ended. From 0 to
  // 8, one just moves in.
  const bool hasEnded = before != 0 && before != shown_;
  if (made && before != shown_) inProduction->MoveIn(MiddleOf(waitSlots[0] ? waitSlots[0]->object : object));
  inProduction->Show(made, Product().IsBlocked());

  const int boxes = static_cast<int>(Queue().size());
  const auto free = std::ranges::count(Queue(), 0, &ProductSlot::itemId);
  queueText->Set(LanguageHelper::Format("production_queue", boxes - free, boxes));
  const bool isForSale = CanGrow() && !ProductionGuide::TeachesFactory();
  // With a box for sale, there is one index more than the queue has, and DrawBox knows it by that.
  waitSlots->Show(boxes + isForSale, [this](int index, Object& cell) {
    DrawBox(size_t(index), *cell.Get<ProductQueueWaitSlot>());
  });
  // The empty box drops in at the end of the queue, ahead of the one for sale.
  if (hasEnded && waitSlots[boxes - 1]) waitSlots[boxes - 1]->PlayFallAnimator();

  harvest->Show(static_cast<int>(Product().output.size()), [this](int index, Object& cell) {
    cell.Get<ProductCompleteWaitSlot>()->Show(Product().output[size_t(index)]);
  });
  tapTip->SetActive(!made);
  collectTip->SetActive(Product().Has(SlotStatus::Complete));
  if (hasEnded) ProductionGuide::OnFactoryStep();
}

void ProductDialog::DrawBox(size_t index, ProductQueueWaitSlot& box) const {
  const std::span<const ProductSlot> queue = Queue();
  if (index >= queue.size()) return box.ShowForSale(Building());
  const ProductSlot& slot = queue[index];
  if (slot.itemId != 0) return box.Show(slot.itemId, index == 0);
  // The first free box shows what is being dragged. With the items 5, 6, 0, 0 that is the third,
  // and the fourth stays empty.
  const bool isNext = index == 0 || queue[index - 1].itemId != 0;
  box.Show(isNext ? Dragged() : 0, true);
}

// A product that isn't in the queue gives the index past its end: that is the box for sale, or
// none, and then the middle of the list serves.
Vec2 ProductDialog::PlaceOf(int64_t productId) const {
  const std::span<const ProductSlot> queue = Queue();
  const auto index = std::ranges::find(queue, productId, &ProductSlot::productId) - queue.begin();
  const ProductQueueWaitSlot* box = waitSlots[static_cast<int>(index)];
  return MiddleOf(box ? box->object : waitSlots->object);
}

// --- Making ---

void ProductDialog::OnDrag(Vec2 pointer) {
  // Leaving the area is enough to order. The finger needn't be lifted.
  if (Box::Of(productArea)->Contains(pointer)) return;
  // Has to be read while the drag still lasts.
  const int itemId = Dragged();
  EndDrag();
  MakeNext(itemId);
}

void ProductDialog::MakeNext(int itemId) {
  if (std::ranges::count(Queue(), 0, &ProductSlot::itemId) == 0) return Toast("production_queue_full");
  // Make runs when PayFor calls it, so it looks for a free place again by itself.
  PayFor(itemId, [this, itemId] { Make(itemId); });
}

void ProductDialog::Make(int itemId) {
  const std::vector<ProductSlot>& queue = Product().queue;
  const auto free = std::ranges::find(queue, 0, &ProductSlot::itemId);
  if (free == queue.end()) return;
  // Copied before the order is given, as that may change the queue that `free` points into. The
  // flight then finds the box by this id, wherever it is by then.
  const int64_t productId = free->productId;
  GameManager::productModule().MakeInFactory(Building(), itemId);
  ProductionGuide::OnProductPlaced();
  Forget(PutInMaterials(productId, itemId, movements_.Token()));
}

// Drops the materials into the box one after another, up to three of a kind. A cost of 5 and 1
// makes 3 + 1 = 4 pictures, which take 4 * 0.39 = 1.56 seconds.
Task<> ProductDialog::PutInMaterials(int64_t productId, int itemId, std::stop_token stop) {
  constexpr int kMostOfAKind = 3;
  constexpr float kSeconds = 0.39f;
  const std::vector<ItemConf> costs = ItemInfo::GetItemCostList(itemId);
  for (const ItemConf& cost : costs) {
    for (int i = 0; i < std::min(cost.num, kMostOfAKind); ++i) {
      Object* material = Object::Instantiate(*draggedIcon->object, object);
      material->name = "material";
      material->SetActive(true);
      material->Get<Image>()->sprite = ItemArt::GetItemSprite(cost.id);
      Box* box = Box::Of(material);
      // Asked anew for each picture, since the boxes may have been redrawn in between. MoveTo
      // takes the point in the window, and Position then gives it in the picture's own
      // coordinates, from which the start is set off.
      box->MoveTo(PlaceOf(productId));
      const Vec2 inside = box->Position();
      box->SetPosition(inside + Vec2(-50, 120));
      Tween::To<&Box::Position, &Box::SetPosition>(box, inside, kSeconds, {.ease = Ease::InQuad});
      Tween::Scale(material, 0.3f, kSeconds,
                   {.ease = Ease::InQuad, .onComplete = [material] { material->Destroy(); }});
      co_await Delay(kSeconds, stop);
    }
  }
}

// --- Taking ---

void ProductDialog::CountFinished(const ProductSlot& slot) {
  GameManager::productModule().AddAcceleratedReward(slot.itemId, inProduction->object);
}

void ProductDialog::Harvest(const ProductCompleteWaitSlot& met) {
  const auto isDone = [](const ProductCompleteWaitSlot& place) {
    return place.Slot().state == SlotStatus::Complete;
  };
  // A place that was emptied stays there. Whoever taps on it again wants the next product.
  const ProductCompleteWaitSlot* place = &met;
  // A met place that is done is taken itself. Otherwise the search goes from the first place on,
  // and ends without a harvest when the list has no more.
  for (int i = 0; place && !isDone(*place); ++i) place = harvest[i];
  if (place && !GameManager::productModule().isProducting)
    GameManager::productModule().TakeIn(Building(), place->Slot(), place->object);
}

}  // namespace game
