/*
 * Turns production records to and from messages and carries them forward in time. Make, or Queue
 * in a factory, begins a product; Advance then moves whatever is due along, and Finish ends one
 * early. A factory has a queue whose front is the product being made; when that is done, its place
 * is emptied and goes to the back, so the waiting ones close up. A building without a queue works
 * in its output slots directly. Stored finish times leave out the workers' help, so whether
 * something is due is asked of the pace.
 */
#include "game/rules/ProductRecords.h"

#include "engine/core/Known.h"
#include "game/protocol/game/production.pb.h"

namespace game {
namespace {

ProductSlot FromSlot(const ws::ProductInfo& slot) {
  return {.slotId = slot.slotid(),
          .itemId = slot.itemid(),
          .state = engine::Known(slot.state(), SlotStatus::Empty),
          .finishTime = slot.finishtime(),
          .productId = slot.productid(),
          .multiple = slot.multiple(),
          .buffTime = slot.bufftime()};
}

void ToSlot(const ProductSlot& slot, ws::ProductInfo& message) {
  message.set_slotid(slot.slotId);
  message.set_itemid(slot.itemId);
  message.set_state(int(slot.state));
  message.set_finishtime(slot.finishTime);
  message.set_productid(slot.productId);
  message.set_multiple(slot.multiple);
  message.set_bufftime(slot.buffTime);
}

// The first slot whose `field` equals the value, or null. The pointer leads into the vector
// itself, so it must not be kept across AddPlace, which may move the slots.
template <auto field, class Slots, class Value>
auto* Find(Slots& slots, const Value& value) {
  const auto found = std::ranges::find(slots, value, field);
  return found == slots.end() ? nullptr : &*found;
}

}  // namespace

void ProductSlot::Clear() {
  itemId = buffTime = 0;
  state = SlotStatus::Empty;
  finishTime = 0;
}

UserProduct UserProduct::FromMessage(const ws::UserProductInfo& message) {
  UserProduct product{.uid = message.uniqueunitid(), .slotCount = message.productslotcnt()};
  for (const ws::ProductInfo& slot : message.productinfo()) product.output.push_back(FromSlot(slot));
  for (const ws::ProductInfo& slot : message.productqueue()) product.queue.push_back(FromSlot(slot));
  return product;
}

void UserProduct::ToMessage(ws::UserProductInfo& message) const {
  message.set_uniqueunitid(uid);
  message.set_productslotcnt(slotCount);
  for (const ProductSlot& slot : output) ToSlot(slot, *message.add_productinfo());
  for (const ProductSlot& slot : queue) ToSlot(slot, *message.add_productqueue());
}

ProductSlot* UserProduct::InOutput(int64_t productId) {
  return Find<&ProductSlot::productId>(output, productId);
}
ProductSlot* UserProduct::InQueue(int64_t productId) {
  return Find<&ProductSlot::productId>(queue, productId);
}
ProductSlot* UserProduct::Number(int slotId) { return Find<&ProductSlot::slotId>(output, slotId); }
const ProductSlot* UserProduct::Number(int slotId) const {
  return Find<&ProductSlot::slotId>(output, slotId);
}

ProductSlot* UserProduct::FreeOutput() {
  const auto free = std::ranges::find_if(
      output, [](const ProductSlot& slot) { return slot.state != SlotStatus::Complete; });
  return free == output.end() ? nullptr : &*free;
}

const ProductSlot* UserProduct::Head() const {
  return !queue.empty() && queue.front().itemId != 0 ? &queue.front() : nullptr;
}

// An output without any slots counts as blocked too.
bool UserProduct::IsBlocked() const {
  return std::ranges::all_of(output,
                             [](const ProductSlot& slot) { return slot.state == SlotStatus::Complete; });
}

bool UserProduct::Has(SlotStatus state) const {
  return Find<&ProductSlot::state>(output, state) || Find<&ProductSlot::state>(queue, state);
}

// Sets the head's time anew from `start`, with no help credited yet: begun at 1000 and taking 60
// seconds, it is stored as 1060. Does nothing when no product is at the front.
void UserProduct::StartHead(int64_t start, const ProductPace& pace) {
  if (!Head()) return;
  queue.front().finishTime = start + pace.timeOf(queue.front().itemId);
  queue.front().buffTime = 0;
}

// The queue must not be empty. The cleared front goes to the back with its name and number, so A,
// B, free becomes B, free, free, and B begins at `start`.
void UserProduct::NextInQueue(int64_t start, const ProductPace& pace) {
  queue.front().Clear();
  std::ranges::rotate(queue, queue.begin() + 1);
  StartHead(start, pace);
}

bool UserProduct::Advance(const ProductPace& pace) {
  bool hasChanged = false;
  // Several may be due when nobody has looked for a while.
  while (Head()) {
    ProductSlot& head = queue.front();
    ProductSlot* free = FreeOutput();
    if (!free) {
      // Nothing is begun while there is no place to put it.
      StartHead(pace.now, pace);
      break;
    }
    // The next product begins when this one was finished, not now, so a long absence is worked off
    // back to back. Without help, at now = 1000: a head done at 900 and a next one of 60 seconds,
    // done at 960, both go to the output; a third of 60 seconds stays until 1020.
    const int64_t finished = pace.finishes(head);
    if (finished > pace.now) break;
    free->itemId = head.itemId;
    // Finish needs this moment, to tell which products came after this one.
    free->finishTime = finished;
    free->multiple = head.multiple;
    free->state = SlotStatus::Complete;
    // The product takes its name along; the place in the queue gets that of the slot.
    std::swap(free->productId, head.productId);
    NextInQueue(finished, pace);
    hasChanged = true;
  }
  // This is for slots that make things themselves. A factory's finished products are skipped here
  // because they are Complete already.
  for (ProductSlot& slot : output) {
    if (slot.state == SlotStatus::Complete || slot.itemId == 0 || pace.finishes(slot) > pace.now) continue;
    slot.state = SlotStatus::Complete;
    slot.finishTime = 0;
    hasChanged = true;
  }
  return hasChanged;
}

const ProductSlot* UserProduct::Make(int slotId, int itemId, const ProductPace& pace) {
  ProductSlot* slot = Number(slotId);
  // Checked before anything is written, so a refusal leaves the slot as it was.
  if (!slot || slot->state != SlotStatus::Empty) return nullptr;
  slot->itemId = itemId;
  slot->state = SlotStatus::InProduct;
  slot->finishTime = pace.now + pace.timeOf(itemId);
  slot->buffTime = 0;
  return slot;
}

const ProductSlot* UserProduct::Queue(int itemId, const ProductPace& pace, int64_t productId) {
  ProductSlot* free = Find<&ProductSlot::itemId>(queue, 0);
  if (!free) return nullptr;
  // The name may belong to an empty place in the queue or in the output. The two places swap
  // names, so that none is lost or doubled; a name that is unknown or in use is refused before
  // anything changes.
  if (productId != 0) {
    ProductSlot* named = InQueue(productId);
    if (!named) named = InOutput(productId);
    if (!named || named->itemId != 0) return nullptr;
    std::swap(free->productId, named->productId);
  }
  free->itemId = itemId;
  free->state = SlotStatus::InProduct;
  // Only a product at the very front begins at once. One further back gets its time when
  // NextInQueue brings it forward.
  if (free == &queue.front()) StartHead(pace.now, pace);
  return free;
}

void UserProduct::Finish(int64_t productId, const ProductPace& pace) {
  ProductSlot* slot = InOutput(productId);
  if (slot && queue.empty()) {
    slot->state = SlotStatus::Complete;
    slot->finishTime = 0;
  } else if (slot) {
    // Read before Clear, which sets it to 0. With now = 1000 and this product finished at 1060, a
    // later one due at 1120 moves to 1060. Waiting products without a finish time aren't touched.
    const int64_t finished = slot->finishTime;
    slot->Clear();
    for (auto* places : {&output, &queue})
      for (ProductSlot& later : *places)
        if (later.finishTime > finished) later.finishTime -= finished - pace.now;
  } else if (!queue.empty() && queue.front().productId == productId) {
    // The product is dropped with its cleared place, and the next one begins now. The name of a
    // product that still waits behind the head changes nothing.
    NextInQueue(pace.now, pace);
  }
}

void UserProduct::AddPlace(int64_t productId) {
  const auto add = [](std::vector<ProductSlot>& places, int64_t name) {
    places.push_back({.slotId = static_cast<int>(places.size()), .productId = name});
  };
  // With `productId` 42, a factory gets output place 41 and queue place 42; a building without a
  // queue gets output place 42.
  add(output, queue.empty() ? productId : productId - 1);
  if (!queue.empty()) add(queue, productId);
  ++slotCount;
}

}  // namespace game
