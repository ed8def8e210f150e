/*
 * Shows the animals of a building as a row of stalls, where the player feeds them and takes their
 * products by a tap or by one stroke. Draw gives each slot to a WaitSlot, which dresses the stall
 * by the slot's state and starts a new motion when that state has changed. Taps and strokes both
 * end in Serve, which takes a finished product and then feeds the stall through PayFor and Feed.
 * The ShowDialog functions choose the window that fits the building, which may be another one than
 * this.
 */
#include "game/production/factories/AnimalDialog.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/npc/NpcSkinModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/ProductModule.h"
#include "game/production/ProductionGuide.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/factories/PoolDialogs.h"
#include "game/production/factories/ProductDialog.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(WaitSlot, View)
VIEW(AnimalDialog, UI::Dialog)

// --- An animal ---

void WaitSlot::Show(const ProductSlot& slot, int unitId) {
  // Both values compare with the slot shown so far, so they must be read before it is overwritten.
  const bool hasChanged = !slot_ || slot_->state != slot.state;
  const std::optional<SlotStatus> before = slot_ ? std::optional(slot_->state) : std::nullopt;
  slot_ = slot;
  constexpr float kStall = 290;  // its width, unless many stand in a row
  const bool isDone = slot.state == SlotStatus::Complete, isEating = slot.state == SlotStatus::InProduct;
  expand->Show(0);
  look->SetCurrentState(isDone ? "Done" : isEating ? "Eating" : "Hungry");
  // A stall 145 wide draws its ground at half size. Wider than 290 it stays at full size.
  ground->object->SetLocalScale(std::min(1.f, Box::Of(object)->Size().x / kStall));
  ground->sprite = unitId == kFishFarm || unitId == kOtterPool ? "stall_pool" : "stall";
  hungryText->Set(LanguageHelper::Text(unitId == kFishFarm ? "fish_farm_free" : "production_hungry"));
  const bool isFish = ItemInfo::GetItemTypeById(slot.itemId) == ItemUseingType::FisheryPdt;
  animal->sprite = isFish ? ItemArt::GetItemSprite(slot.itemId)
                          : fmt::format("{}/{}", ProductAnimator::GetPen(unitId).animal, slot.slotId);
  // Fish all look left. Other animals take turns: even slots look left, odd ones right.
  looksLeft_ = isFish || slot.slotId % 2 == 0;
  Box& feedPlace = feedImage->GetBox();
  const Vec2 aside = feedPlace.Position();
  // The sign is set from the absolute value, so that drawing again doesn't flip the feed to the
  // other side: an x of 40 becomes -40 for an animal that looks left, and stays -40 the next time.
  feedPlace.SetPosition({looksLeft_ ? -std::abs(aside.x) : std::abs(aside.x), aside.y});
  timer->Show(isEating ? &slot : nullptr);
  // Without an item there is nothing to look up, and both images keep what they had.
  if (slot.itemId != 0) {
    const int feed = ProductAnimator::GetShownItem(unitId, slot.itemId);
    feedImage->sprite = unitId == kBeeFarm ? "bloom" : ItemArt::GetItemSprite(feed);
    productImage->sprite = ProductModule::GetProductImage(unitId, slot.itemId);
  }
  // Redrawing a slot in the same state leaves its motion running. Otherwise each redraw of the
  // window would start it afresh.
  if (hasChanged) PlayState(before);
}

void WaitSlot::ShowForSale(Uid uid) {
  // Without a slot the stall ignores strokes, and the next animal shown in it counts as changed.
  slot_.reset();
  look->SetCurrentState("ForSale");
  expand->Show(uid);
}

void WaitSlot::ShowLocked() {
  slot_.reset();
  look->SetCurrentState("Locked");
  expand->Show(0);
}

// An animal that is fed hops for joy and pecks at its feed, and hops when its product is done and when that
// is taken. Who is hungry hangs the head. Each has a pace of its own.
void WaitSlot::PlayState(std::optional<SlotStatus> before) {
  // A motion that is cut short leaves the animal somewhere on its way, so position, rotation and
  // scale are put back before the next begins.
  motion_.Kill();
  Box* box = Box::Of(animal->object);
  box->SetPosition(Vec2(0));
  animal->object->SetLocalRotation(Quat(1, 0, 0, 0));
  animal->object->SetLocalScale(1);
  // Slots 0, 1 and 2 take 0.4, 0.44 and 0.48 seconds, then the series repeats, so neighbours don't
  // bob in step.
  const float seconds = 0.4f + 0.04f * float(slot_->slotId % 3);
  if (slot_->state == SlotStatus::InProduct) {
    // The joy is for an animal that was seen hungry in this stall. One that was already eating
    // when the window opened has no state before, and goes straight to pecking.
    if (before != SlotStatus::Empty) return Peck();
    Tween::PunchScale(feedImage->object, Vec3(0.5f), 0.4f, 2);
    Love();
    motion_ = Tween::Chain(
        animal->object,
        {Tween::PunchScale(animal->object, Vec3(0.12f, -0.2f, 0), 0.15f, 1),
         Tween::Jump(animal->object, animal->object->LocalPosition(), 46, 2, 0.6f, {.ease = Ease::Linear}),
         Tween::Call([this] { Peck(); })});
  } else if (slot_->state == SlotStatus::Complete) {
    motion_ = Tween::To<&Box::Position, &Box::SetPosition>(box, Vec2(0, 16), seconds,
                                                           {.loops = Tween::kForever, .alternate = true});
    productImage->object->SetLocalScale(0.5f);
    Tween::Scale(productImage->object, 1, 0.5f, {.ease = Ease::OutBounce});
    ProductionGuide::PointAt(*object, slot_->itemId);
  } else if (before == SlotStatus::Complete) {
    // Its product has just been taken: one hop, and then it is hungry like the others.
    motion_ = Tween::Chain(animal->object,
                           {Tween::Jump(animal->object, animal->object->LocalPosition(), 46, 1, 0.3f),
                            Tween::Call([this] { HangHead(); })});
  } else {
    HangHead();
  }
}

// Mirrors the turn for the side the animal looks to, so that the same number lowers the head
// either way: 9 turns by 9 degrees when it looks left and by -9 when it looks right.
Quat WaitSlot::Bowed(float degrees) const {
  return glm::angleAxis(glm::radians(looksLeft_ ? degrees : -degrees), Vec3(0, 0, 1));
}

void WaitSlot::HangHead() {
  animal->object->SetLocalRotation(Bowed(9));
  // One breath takes 0.9, 1.07, 1.24 or 1.41 seconds, by the slot's number.
  const float breath = 0.9f + 0.17f * float(slot_->slotId % 4);
  motion_ = Tween::Scale(animal->object, Vec3(1.02f, 0.96f, 1), breath,
                         {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void WaitSlot::Love() {
  constexpr float kSize = 96, kRises = 90;
  Box& heart = *Box::Create("heart", ground->object, Vec2(kSize));
  heart.object->Add<Image>()->sprite = "heart";
  heart.object->SetLocalScale(0);
  Tween::Move(heart.object, heart.object->LocalPosition() + Vec3(0, kRises, 0), 1.2f);
  // Growing, waiting and shrinking take 0.3 + 0.6 + 0.25 = 1.15 seconds, about as long as the
  // rise. The heart is an object of its own, so it has to be destroyed at the end.
  Tween::Chain(heart.object,
               {Tween::Scale(heart.object, 1, 0.3f, {.ease = Ease::OutBack}), Tween::Pause(0.6f),
                Tween::Scale(heart.object, 0, 0.25f)},
               {.onComplete = [gone = heart.object] { gone->Destroy(); }});
}

void WaitSlot::Peck() {
  const auto lean = [this](float degrees, float seconds) {
    return Tween::Rotate(animal->object, Bowed(degrees), seconds, {.ease = Ease::InOutSine});
  };
  const float rest = 0.3f + 0.25f * float(slot_->slotId % 3);
  // The feed jumps at each bite.
  const auto bite = [this] {
    return Tween::Scale(feedImage->object, Vec3(1.15f, 0.85f, 1), 0.05f, {.ease = Ease::OutQuad});
  };
  const auto chew = [this] { return Tween::Scale(feedImage->object, 1, 0.05f); };
  // Three bites and the leaning between them take 1.11 seconds. With the rest of 0.3, 0.55 or 0.8
  // seconds a round lasts 1.41, 1.66 or 1.91, after which it starts over until PlayState kills it.
  motion_ = Tween::Chain(animal->object,
                         {lean(26, 0.16f), bite(), chew(), lean(12, 0.1f), lean(26, 0.1f), bite(), chew(),
                          lean(12, 0.1f), lean(26, 0.1f), bite(), chew(), lean(0, 0.25f), Tween::Pause(rest)},
                         {.loops = Tween::kForever});
}

void WaitSlot::OnSlide() {
  if (slot_) object->GetInParent<AnimalDialog>()->OnProduct(*slot_, *object);
}

// --- The window ---

void AnimalDialog::ShowDialog(Uid uid) {
  // A building that isn't complete opens no window at all.
  if (!ProductModule::BuildIsComplete(uid)) return;
  ProductDialogContext home = AtHome(uid);
  if (home.unitId == kDecorationFactory)
    DecorationFactoryDialog::ShowDialog();
  else if (home.unitId == kOtterPool)
    UI::Show<AnimalOtterDialog>(std::move(home));
  else
    ShowDialog(uid, home.unitId, std::move(home.buildingName), std::move(home.productList));
}

// The fish farm is asked for first, as it has a window of its own. What is neither that nor a pen
// of animals gets the common production window.
void AnimalDialog::ShowDialog(Uid uid, int unitId, std::string buildingName, std::vector<int> productList) {
  ProductDialogContext context{uid, unitId, std::move(buildingName), std::move(productList)};
  if (unitId == kFishFarm)
    UI::Show<FishProductlDialog>(std::move(context));
  else if (ProductAnimator::IsAnimal(unitId))
    UI::Show<AnimalDialog>(std::move(context));
  else
    UI::Show<ProductDialog>(std::move(context));
}

// Measures the layout before Draw changes it. Draw starts from these sizes each time; taking them
// from the current ones would let the row shrink and never widen again.
void AnimalDialog::Awake() {
  ProductionDialog::Awake();
  room_ = Box::Of(slots->object)->Size();
  around_ = Box::Of(object)->Size().x - room_.x;
  cell_ = slots->cell;
}

void AnimalDialog::ShowStart() {
  ProductionDialog::ShowStart();
  GameManager::NpcSkinModule().ShowNpcModel(true);
}

void AnimalDialog::CloseStart() {
  ProductionDialog::CloseStart();
  GameManager::NpcSkinModule().ShowNpcModel(false);
}

// Forgets what each stall was fed, so AutoProduct has nothing to repeat until the next feeding.
void AnimalDialog::Reset() {
  fedCount_ = 0;
  lastFed_.clear();
  GameManager::GuideModule().AgainPlayUIFocusAnim();
}

int AnimalDialog::CountPlaces() const {
  // The place for sale adds one to the count when the building can grow. It is left out during the
  // guide.
  return static_cast<int>(Product().output.size()) + (CanGrow() && !Run::Get<Situation>().IsInGuide());
}

void AnimalDialog::Draw() {
  howTo->object->SetActive(Count(SlotStatus::Empty) + Count(SlotStatus::Complete) > 0);
  constexpr float kNarrowest = 1000;  // for the feed and the words beside it
  const int count = CountPlaces();
  // All stand in one row, so that one stroke reaches them: the more there are, the closer.
  const float gaps = slots->spacing.x * float(count - 1) + 2 * slots->margin;
  // With a room of 1000, five places, a spacing of 10 and a margin of 20, the gaps take 40 + 40 =
  // 80 and each cell gets at most 920 / 5 = 184. The bound of 1 guards the division when there are
  // no places.
  slots->cell.x = std::min(cell_.x, (room_.x - gaps) / float(std::max(count, 1)));
  const float row = slots->cell.x * float(count) + gaps;
  Box::Of(slots->object)->SetSize({row, room_.y});
  Box& panel = *Box::Of(object);
  panel.SetSize({std::max(row, kNarrowest) + around_, panel.Size().y});
  // A number that has a slot shows its animal. The one just past the last slot is the place for
  // sale.
  slots->Show(count, [this](int slotId, Object& cell) {
    if (const ProductSlot* slot = Product().Number(slotId))
      cell.Get<WaitSlot>()->Show(*slot, UnitId());
    else if (slotId == std::ssize(Product().output))
      cell.Get<WaitSlot>()->ShowForSale(Building());
    else
      cell.Get<WaitSlot>()->ShowLocked();
  });
}

// A tap does what a stroke over all of them does.
void AnimalDialog::MakeNext(int productId) {
  // A copy, because serving an animal changes the slots while the loop runs.
  const std::vector<ProductSlot> animals = Product().output;
  if (Count(SlotStatus::InProduct) == std::ssize(animals)) return Toast("production_feed_unneeded");
  BeginStroke(productId);
  for (const ProductSlot& animal : animals) Serve(animal, productId, *slots[animal.slotId]->object);
  EndDrag();
}

void AnimalDialog::OnProduct(const ProductSlot& slot, Object& from) {
  // A stroke that is under way but carries no feed serves nobody. A touch outside of one still
  // takes finished products, as it passes 0 for the feed.
  const bool isOnFeed = GameManager::productModule().isProducting && Dragged() == 0;  // and carries none
  if (!isOnFeed) Serve(slot, Dragged(), from);
}

// The slot comes by value, so that marking it empty here doesn't touch the caller's, and redrawing
// the stall can't change it midway. An animal that is eating is left alone.
void AnimalDialog::Serve(ProductSlot slot, int feed, Object& from) {
  if (slot.state == SlotStatus::Complete) {
    hasMade_ = true;
    // When the product can't be taken, the stall is still full, so feeding must not follow.
    if (!GameManager::productModule().TakeIn(Building(), slot, &from)) return;
    // Lets the same touch go on to feed the animal whose product it has just taken.
    slot.state = SlotStatus::Empty;
  }
  if (slot.state == SlotStatus::Empty && feed != 0)
    PayFor(feed, [this, feed, slotId = slot.slotId] { Feed(feed, slotId); });
}

// Gives a stall the feed it had last. Nothing happens if it isn't empty or hasn't been fed since
// the last Reset.
void AnimalDialog::AutoProduct(int slotId) {
  const ProductSlot* slot = Product().Number(slotId);
  const auto last = lastFed_.find(slotId);
  if (slot && slot->state == SlotStatus::Empty && last != lastFed_.end())
    PayFor(last->second, [this, productId = last->second, slotId] { Feed(productId, slotId); });
}

int AnimalDialog::Count(SlotStatus state) const {
  return static_cast<int>(std::ranges::count(Product().output, state, &ProductSlot::state));
}

void AnimalDialog::Feed(int productId, int slotId) {
  constexpr int kHeadStart = 1;  // the second that has begun counts as a whole one
  // A feeding that is refused must not be counted or remembered, so this comes before the rest.
  if (!GameManager::productModule().MakeInPen(Building(), productId, slotId, kHeadStart)) return;
  ++fedCount_;
  lastFed_[slotId] = productId;
  ProductionGuide::OnAnimalFed(Product());
}

void AnimalDialog::OnFinished(const ProductSlot& slot) { Publish(GuideEventUpdateArrow{slot.slotId}); }

}  // namespace game
