/*
 * Runs a window for the one building in dialogContext; to leaf to another is to replace that
 * context and draw anew. A finger comes in by Press and goes on to Tap, or to BeginDrag, Drag and
 * EndDrag, while isProducting in ProductModule says that it is still at work. What is made goes
 * through PayFor, which takes the costs before it calls back. Requests gather in ProductModule
 * until Send passes them on, which has to happen before the building changes. Derived windows draw
 * the places and do the making through the virtual methods.
 */
#include "game/production/factories/ProductionDialog.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/player/MissingResources.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/CheckStashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/ProductionGuide.h"
#include "game/production/factories/SlideDetector.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/tasks/BegunWork.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

ProductDialogContext ProductionDialog::AtHome(Uid uid) {
  const int unitId = Run::Get<BuildDataManager>().UniqueIdToUnitId(uid);
  return {uid, unitId, BuildingInfo::GetBuildNameById(unitId), BuildingInfo::GetProductIdList(unitId)};
}

void ProductionDialog::Awake() {
  const auto goOn = [this](int by) {
    WindowMotion::Replace(*object);
    ShowBuilding(ProductModule::GetNextUniqueId(Building(), by));
  };
  leftButton->onClick.Add([goOn] { goOn(-1); });
  rightButton->onClick.Add([goOn] { goOn(1); });
  // The bubble stands beside its product and would be left behind.
  products->onScrolled.Add([this] { info->Close(); });
  // On the window's own object, because a slide reaches just the targets below it.
  object->GetOrAdd<SlideDetector>();
}

void ProductionDialog::ShowStart() {
  subscriptions_ += Run::Get<TheCamera>().SetCameraStatic();
  // Before anything is drawn: PayFor checks and takes costs from this copy, so the window has to
  // start from fresh counts.
  GameManager::CheckStashModule().OpenCheckStash();
  // Remembered from the opening, so that Refresh closes the window when a finished building is
  // gone, but not one that wasn't finished at home to begin with.
  isAtHome_ = ProductModule::BuildIsComplete(Building());
  ShowBuilding();

  Listen<PushProductionList>([this](const PushProductionList& changed) {
    if (changed.uid == Building()) Draw();
    ShowChoices();  // they count what lies finished in all buildings of the kind
  });
  // Goods may arrive while the window is open.
  Listen<PlayerDataChangeEvent>([this] {
    GameManager::CheckStashModule().OpenCheckStash();
    ShowChoices();
    Draw();
  });
  // The counts of a new state are there only after the windows have been refreshed.
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe([this](const auto&) {
    GameManager::CheckStashModule().OpenCheckStash();
    ShowChoices();
  });
  Listen<EventGuideEnd>([this](const EventGuideEnd& end) {
    if (ProductionGuide::ClosesWindow(end)) Close();
  });
}

void ProductionDialog::Refresh() {
  // The server may not know the building as the game did.
  if (isAtHome_ && !ProductModule::BuildIsComplete(Building())) return Close();
  ShowBuilding();
}

void ProductionDialog::CloseStart() {
  Send();
  GameManager::productModule().isProducting = false;
  // Dropped without asking: it holds a bare pointer to this window.
  unpaid_ = nullptr;
  ProductionGuide::OnWindowClosed();
}

// Late: what is let go right over an animal has reached it.
void ProductionDialog::LateUpdate() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (pointer.WasReleased()) GameManager::productModule().isProducting = false;
  // Whatever clears isProducting ends the drag here, in the same frame. Without a drag EndDrag
  // does nothing, so it may run each time.
  if (!GameManager::productModule().isProducting) EndDrag();
  // The server hears of a whole stroke over the animals at once.
  if (BuildTimeManager::IsFactory(UnitId()) || !pointer.IsHeld()) Send();
  if (isAtHome_) ProductionGuide::Teach(UnitId(), Product());
}

// Does nothing when no request waits, so it can be called at any moment. The kind of request
// follows the building shown now.
void ProductionDialog::Send() const {
  ProductModule& requests = GameManager::productModule();
  if (requests.IsProductSubmit())
    requests.BatchSendProductList(BuildTimeManager::IsFactory(UnitId()) ? ProductType::ProductQueue
                                                                        : ProductType::Product);
}

// --- The building ---

const UserProduct& ProductionDialog::Product() const {
  // Stands in for a missing record, so that callers need no null check: it has no empty place, so
  // CanBegin is false, and no output, so CanGrow is false too.
  static const UserProduct none;
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(Building());
  return product ? *product : none;
}

bool ProductionDialog::MayHurry(const ProductSlot& slot) const {
  if (!ProductionGuide::IsFirstHurryFree(UnitId())) return true;
  const auto& places = Product().Places();
  const auto first = std::ranges::find(places, SlotStatus::InProduct, &ProductSlot::state);
  // While the first hurry is free, of two places in production just the first in order may be
  // hurried. When none is in production, there is nothing to hold back.
  return first == places.end() || first->slotId == slot.slotId;
}

int ProductionDialog::PriceOf(float seconds) const {
  return TimePurchases::PriceOf(TimePurchaseType::Product, Building(), seconds);
}

int ProductionDialog::Ready(int itemId) const {
  int count = 0;
  for (const auto& [uid, item, place] : GameManager::BuildTimeManager().FinishedGoods())
    if (item == itemId && Run::Get<BuildDataManager>().GetBuiltConstructionData(uid)->unitId == UnitId())
      count += ProductModule::GoodsIn(place).num;
  return count;
}

bool ProductionDialog::CanBegin(int itemId) const {
  return std::ranges::count(Product().Places(), SlotStatus::Empty, &ProductSlot::state) > 0 &&
         std::ranges::count(Product().queue, itemId, &ProductSlot::itemId) == 0;
}

bool ProductionDialog::CanGrow() const {
  return !Product().output.empty() && Product().slotCount < ProductModule::GetSlotMaxCount(Building());
}

void ProductionDialog::ShowBuilding(Uid uid) {
  if (!ProductModule::BuildIsComplete(uid)) return;
  // These three steps still need the old building: Send picks the kind of request by it, a
  // question that EndDrag asks is bound to its uid, and the scroll offset is kept under its
  // unitId.
  Send();
  EndDrag();
  scrolledTo_[UnitId()] = products->Offset();
  dialogContext = AtHome(uid);
  ShowBuilding();
}

void ProductionDialog::ShowBuilding() {
  const std::vector<Uid> neighbours = ProductModule::GetFactoryList(UnitId());
  // Arrows need a second building, and this one in the list, or there would be no place to go on
  // from.
  const bool canLeaf = neighbours.size() > 1 && std::ranges::count(neighbours, Building()) > 0;
  title->Set(canLeaf ? NameAmong(neighbours) : LanguageHelper::Text(dialogContext.buildingName));
  leftButton->object->SetActive(canLeaf);
  rightButton->object->SetActive(canLeaf);
  Reset();
  Draw();  // first: a hint's arrow points at what waits there already, not at how to make another
  ShowChoices();
  // After the choices are filled. The scroll to a wanted product comes later still, so that it
  // wins over the remembered place.
  products->SetOffset(ValueOr(scrolledTo_, UnitId()));
  // A task's arrow needs its product in view.
  const auto wanted = std::ranges::find(choices_, GameManager::TaskModule().WantedItem());
  if (wanted != choices_.end()) products->ScrollTo(int(wanted - choices_.begin()));
}

Phrase ProductionDialog::NameAmong(std::vector<Uid> neighbours) const {
  const Phrase name = LanguageHelper::Text(dialogContext.buildingName);
  // The list may hold other kinds, which must not be counted: with this kind first and third and
  // another between, the third is "2 of 2". The list is a copy, so the caller's stays whole.
  std::erase_if(neighbours,
                [this](Uid uid) { return Run::Get<BuildDataManager>().UniqueIdToUnitId(uid) != UnitId(); });
  if (neighbours.size() < 2) return name;
  const auto number = std::ranges::find(neighbours, Building()) - neighbours.begin() + 1;
  return LanguageHelper::Format("production_one_of", name, int(number), int(neighbours.size()));
}

void ProductionDialog::ShowChoices() {
  // Kept in the order of the list: ShowBuilding uses the index in choices_ as the one to scroll
  // to.
  choices_ = ProductModule::UpToNextLocked(dialogContext.productList);
  products.Show(choices_, [this, needs = NeededItems::ToMake()](ProductChoice& choice, int productId) {
    choice.Show(productId, UnitId(), needs);
  });
}

// --- A finger on a choice ---

void ProductionDialog::Press(const ProductChoice& choice, double time) {
  GameManager::GuideModule().HideGuideAnimation();
  // Keeps the coming drag alive: LateUpdate ends it as soon as this is false.
  GameManager::productModule().isProducting = true;
  info->Press(*choice.object, choice.ProductId(), UnitId(), time);
}

void ProductionDialog::Tap(const ProductChoice& choice) {
  // A bubble that has opened has a scale above 0. Such a tap was for reading, so it makes nothing
  // and leaves the bubble open, as it does for a locked product.
  const bool isRead = info->object->LocalScale().x > 0;  // the finger has rested until it came up
  if (isRead || !LevelInfo::IsUnLock(choice.ProductId())) return;
  info->Close();
  MakeNext(choice.ProductId());
}

void ProductionDialog::BeginStroke(int productId) {
  dragged_ = productId;
  hasMade_ = false;
}

void ProductionDialog::BeginDrag(const ProductChoice& choice) {
  // dragged_ stays 0 then, so the moves that follow have no effect.
  if (!LevelInfo::IsUnLock(choice.ProductId())) return;
  BeginStroke(choice.ProductId());
  draggedIcon->sprite = choice.icon->sprite;
  draggedIcon->object->SetActive(true);
  // After BeginStroke, so that Draw can go by Dragged().
  Draw();
}

void ProductionDialog::Drag(Vec2 pointer) {
  if (dragged_ == 0) return;
  Box::Of(draggedIcon->object)->MoveTo(pointer);
  OnDrag(pointer);
}

void ProductionDialog::EndDrag() {
  // Cleared before the question below: PayFor would otherwise still see a drag, and put the
  // question off again instead of asking it.
  if (std::exchange(dragged_, 0) == 0) return;
  draggedIcon->object->SetActive(false);
  Draw();
  // Forgotten in either case, so that it can't turn up after a later stroke.
  if (const auto ask = std::exchange(unpaid_, nullptr); ask && !hasMade_) ask();
}

// --- Making and collecting ---

void ProductionDialog::PayFor(int productId, std::function<void()> make) {
  const std::vector<ItemConf>& costs = ItemInfo::GetItemCostList(productId);
  GameManager::productModule().TakeInLacking(MissingResources::Of(costs));
  // May run long after this call, when the popup is answered. So it holds its own copy of the
  // costs, and gives up if the window is gone or shows another building by then.
  const auto pay = [self = Ref(this), uid = Building(), productId, costs, make](bool hasAll) {
    if (!hasAll || !self || self->Building() != uid) return;
    // The stash's copy decides: if it can't cover the costs, the player's counts stay untouched
    // and nothing is made.
    if (!GameManager::CheckStashModule().SubItems(costs)) return LogError("资源不足..........");
    MissingResources::PayWhatIsThere(costs);
    GameManager::SoundModule().PlayClickBuildSound();
    make();
    BegunWork::Forget(productId);
    // Tells EndDrag that the stroke had a success, so it won't ask for what was missing later on.
    self->hasMade_ = true;
    self->ShowChoices();
  };
  OrderMaterialPopupContext missing{.onSure = pay, .exchangeType = ExchangeType::NoAnim};
  for (const ItemConf& cost : costs) {
    // A cost of 5 with 3 in the stash lacks 2, and 2 is what the popup lists. With 5 or more there
    // it is passed over.
    const int lacks = cost.num - GameManager::CheckStashModule().GetItemNum(cost.id);
    if (lacks <= 0) continue;
    if (dragged_ != 0) {
      // Just the first lack of a stroke is kept. It runs PayFor from the start, so the counts are
      // read afresh when the finger is up.
      if (!unpaid_) unpaid_ = [this, productId, make] { PayFor(productId, make); };
      return;
    }
    if (MissingResources::JumpToUnsold(cost)) return;
    missing.itemList.push_back({cost.id, lacks});
  }
  if (missing.itemList.empty()) return pay(true);
  // Undone in pay once the product is made. If the player declines, it stays remembered.
  BegunWork::Remember(productId);
  OrderMaterialPopup::ShowDialog(std::move(missing));
}

// The slot comes by value: the timer that passes its own may be given another while this runs.
void ProductionDialog::FinishNow(ProductSlot slot) {
  if (ProductionGuide::HoldsFinishButton()) return;
  Send();  // the server has to know what is meant
  BuildTimeManager& production = GameManager::BuildTimeManager();
  // A factory's product is named by productId, a pen's by its slotId; the other one is sent as 0.
  const bool isQueued = BuildTimeManager::IsFactory(UnitId());
  if (!production.ConsumeGemForTime(TimePurchaseType::Product, Building(), production.SecondsUntilDone(slot),
                                    isQueued ? slot.productId : 0, isQueued ? 0 : slot.slotId,
                                    [&] { CountFinished(slot); }))
    return;
  // Reached when the purchase went through. The record changes first, so that OnFinished finds the
  // product done.
  production.Finish(Building(), slot.productId);
  ProductionGuide::OnHurried(UnitId());
  OnFinished(slot);
}

}  // namespace game
