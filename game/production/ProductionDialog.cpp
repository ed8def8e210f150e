/*
 * Holds what the production windows share: the row of choices, the dragging of them, the info
 * panel, and the paying, collecting and finishing that derived windows call. A press on a choice
 * opens its info, and a drag sets `dragged` and asks the window's DragProduct at each move whether
 * it is over. ShowBuilding sets uid_, from which unit and record are looked up anew each time, and
 * ends in the derived Draw. Requests kept by ProductModule are sent from Update and once more on
 * closing.
 */
#include "game/production/ProductionDialog.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/config/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/home/TheCamera.h"
#include "game/map/BuildDataManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemInfo.h"
#include "game/player/LevelInfo.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/StashFullDialog.h"
#include "game/player/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/SlideDetector.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/GuideModule.h"

namespace game {

WIDGET(ProductChoice)

// --- A choice ---

void ProductChoice::Show(int productId, ProductionDialog& dialog) {
  productId_ = productId;
  dialog_ = &dialog;
  // Worked out when the choice is shown, so a new level takes effect with the next ShowBuilding.
  isLocked_ = LevelInfo::GetUnlockLevelNum(productId) > GameManager::PlayerData().Level();
  object->name = ItemInfo::GetItemNameById(productId);
  icon->sprite = ItemArt::GetItemSprite(productId);
  icon->grey = isLocked_;
  back->skin = isLocked_ ? "cell/locked" : "cell";
  productNum->Set(
      isLocked_ ? LanguageHelper::Format("building_unlocklevel", LevelInfo::GetUnlockLevelNum(productId))
                : "");
}

void ProductChoice::OnPointerDown(const PointerEvent&) { dialog_->ShowInfo(productId_, true); }
void ProductChoice::OnPointerUp(const PointerEvent&) { dialog_->ShowInfo(productId_, false); }

void ProductChoice::OnBeginDrag(const PointerEvent&) {
  // `dragged` stays unset for a locked choice, which makes OnDrag and OnEndDrag return at once.
  if (isLocked_) return;
  // Remembered before the first move, as OnEndDrag puts the icon back here.
  home_ = Box::Of(icon->object)->Position();
  dialog_->ShowInfo(productId_, false);
  dialog_->dragged = productId_;
}

void ProductChoice::OnDrag(const PointerEvent& event) {
  if (dialog_->dragged != productId_) return;
  Box::Of(icon->object)->MoveTo(event.position);
  // Once the window has taken the product or turned it down, the drag ends under the finger.
  // Further moves find `dragged` at 0, so one drag makes one product at most.
  if (dialog_->DragProduct(productId_, event.position)) OnEndDrag(event);
}

void ProductChoice::OnEndDrag(const PointerEvent&) {
  // The release that follows a drag already ended by OnDrag stops here.
  if (dialog_->dragged != productId_) return;
  dialog_->dragged = 0;
  Box::Of(icon->object)->SetPosition(home_);
}

// --- The window ---

void ProductionDialog::Awake() {
  closeButton->onClick.Add([this] { Close(); });
  leftButton->onClick.Add([this] { ShowBuilding(ProductModule::GetNextUniqueId(uid_, -1)); });
  rightButton->onClick.Add([this] { ShowBuilding(ProductModule::GetNextUniqueId(uid_, 1)); });
  subscriptions_ += Subscribe<PushProductionList>([this](const PushProductionList& changed) {
    // The event is raised for other buildings too, and those don't concern this window.
    if (changed.uid == uid_) Draw();
  });
  object->GetOrAdd<SlideDetector>();
}

void ProductionDialog::ShowStart() {
  UI::Dialog::ShowStart();
  Run::Get<TheCamera>().SetCameraStatic(true);
  GameManager::productModule().ProductSubmitClear();
  info->SetActive(false);
  if (const auto* uid = Context<Uid>()) ShowBuilding(*uid);
}

void ProductionDialog::Refresh() {
  UI::Dialog::Refresh();
  // Goes through ShowBuilding rather than Draw alone, so that the choices and their locks are
  // worked out again.
  ShowBuilding(uid_);
}

void ProductionDialog::CloseStart() {
  UI::Dialog::CloseStart();
  // Sends what the last gesture has left, without relying on another Update.
  GameManager::productModule().BatchSendProductList(ProductType::Product);
  // The camera is released unless the guide's IsSkipTime still holds it.
  Run::Get<TheCamera>().SetCameraStatic(GameManager::GuideModule().IsSkipTime());
}

void ProductionDialog::Update() {
  if (GameManager::productModule().IsProductSubmit())
    GameManager::productModule().BatchSendProductList(
        BuildTimeManager::IsFactory(UnitId()) ? ProductType::ProductQueue : ProductType::Product);
}

int ProductionDialog::UnitId() const {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid_);
  return unit ? unit->unitId : 0;
}

// Can be null, and is looked up at each call instead of being stored, so it follows uid_ and the
// present records.
const UserProduct* ProductionDialog::Product() const {
  return GameManager::BuildTimeManager().GetProduct(uid_);
}

void ProductionDialog::ShowBuilding(Uid uid) {
  // Set first, since UnitId, Product and Draw all go by it.
  uid_ = uid;
  title->Set(LanguageHelper::Text(BuildingInfo::GetBuildNameById(UnitId())));
  std::vector<int> list = BuildingInfo::GetProductIdList(UnitId());
  std::ranges::stable_sort(list, {}, LevelInfo::GetUnlockLevelNum);
  // All that the player can make, and the next to come.
  const int level = GameManager::PlayerData().Level();
  const auto locked =
      std::ranges::find_if(list, [&](int id) { return LevelInfo::GetUnlockLevelNum(id) > level; });
  // At level 4, products of levels 1, 3, 6 and 9 leave 1, 3 and 6. The sort above is what makes
  // everything after the first locked one locked as well.
  if (locked != list.end()) list.erase(locked + 1, list.end());
  products.Show(list, [this](ProductChoice& choice, int id) { choice.Show(id, *this); });
  Draw();
}

void ProductionDialog::ShowInfo(int productId, bool show) {
  info->SetActive(show);
  if (!show) return;
  infoName->Set(ItemInfo::GetNameByUnitId(productId));
  std::string costs;
  // One line for each cost, what is owned before what is needed: 2 out of 5 reads 2/5.
  for (const ItemConf& cost : ItemInfo::GetItemCostList(productId))
    costs += fmt::format("{} {}/{}\n", ItemInfo::GetNameByUnitId(cost.id),
                         GameManager::PlayerData().GetItemNum(cost.id), cost.num);
  infoCosts->Set(costs);
  infoTime->Set(DateUtil::GetDatelineString(DateUtil::NewDate() +
                                            GameManager::BuffModule().GetItemProductTime(productId)));
  infoOwned->Set(LanguageHelper::Format("owned", GameManager::PlayerData().GetItemNum(productId)));
}

// --- What both kinds do ---

bool ProductionDialog::PayFor(int productId) {
  const std::vector<ItemConf>& costs = ItemInfo::GetItemCostList(productId);
  // The costs are taken only after all of them have proved to be there. False means that nothing
  // may be made.
  return MissingResources::IsResourceEnough(costs) && GameManager::PlayerData().SubItems(costs);
}

bool ProductionDialog::TakeIn(const ProductSlot& slot) {
  const StashType stash = GetItemStashType(slot.itemId);
  // A product that yields 2 with multiple 1 needs room for 4.
  const int count = ProductModule::GetProductNumber(slot.itemId) * (slot.multiple + 1);
  // If the dialog returns false, the product is taken in despite the lack of room, and
  // AddProductReward sends the surplus to the temporary store.
  if (!GameManager::StashModule().IsStashCanPlace(count, stash) && StashFullDialog::ShowDialog(stash))
    return false;
  GameManager::productModule().AddProductReward(slot.itemId, slot.multiple, nullptr);
  return true;
}

bool ProductionDialog::FinishNow(const ProductSlot& slot, bool isQueued) {
  BuildTimeManager& production = GameManager::BuildTimeManager();
  // Copied because `slot` may lie in the very queue that Finish changes, and its item is still
  // needed afterwards.
  const ProductSlot finished = slot;
  // A queued product is named by its id with slot 0, one in a pen by its slot with id 0. If the
  // gems aren't taken, nothing is finished.
  if (!production.ConsumeGemForTime(TimePurchaseType::Product, uid_, production.RemainingSeconds(slot),
                                    isQueued ? slot.productId : 0, isQueued ? 0 : slot.slotId))
    return false;
  production.Finish(uid_, finished.productId);
  // A factory hands such a product over at once.
  if (isQueued) GameManager::productModule().AddProductReward(finished.itemId, 0, nullptr);
  return true;
}

}  // namespace game
