/*
 * Fills the parts of these widgets from the player's records and passes touches on to the
 * ProductionDialog above them. A choice is filled once for each Show, and hands press, tap, take
 * and carry to that window, which decides what comes of them. The timer keeps a copy of its slot
 * and works out bar, text and price anew at each Update. Buttons are wired in Awake but read slot_
 * or uid_ when clicked, so the last Show settles what they act on.
 */
#include "game/production/factories/ProductWidgets.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Seen.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/CheckStashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/ProductionGuide.h"
#include "game/production/factories/ProductionDialog.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"

namespace game {

VIEW(ProductChoice, TakenFromList)
VIEW(ProductTimer, View)
VIEW(ExpandSlotPrefab, View)

// --- A choice ---

void ProductChoice::Show(int productId, int unitId, const NeededItems& needs) {
  productId_ = productId;
  const bool isLocked = !LevelInfo::IsUnLock(productId);
  // May be another item than the product: picture and count go by this one, while lock, level and
  // recipe go by productId.
  const int shown = ProductAnimator::GetShownItem(unitId, productId);
  look->SetCurrentState(isLocked ? "Locked" : ProductAnimator::IsAnimal(unitId) ? "Feed" : "Product");
  icon->sprite = ItemArt::GetItemSprite(shown);
  levelText->Set(LanguageHelper::Format("level_lv", LevelInfo::GetUnlockLevelNum(productId)));
  // Goods that lie finished in buildings of this kind count as owned: 3 in the stash and 2 ready
  // give 5.
  productNum->Set(
      needs.CountOf(shown, GameManager::CheckStashModule().GetItemNum(shown) + Window().Ready(shown)));
  recipe->SetActive(!ProductAnimator::IsAnimal(unitId));
  if (recipe->ActiveSelf()) ShowRecipe(unitId);
  // An arrow at the middle of a wide cell would cover the name.
  if (Window().CanBegin(productId)) ProductionGuide::PointAt(*icon->object, productId);
  GameManager::TaskModule().AddNewTaskArrow(*icon->object, productId);
}

void ProductChoice::ShowRecipe(int unitId) {
  constexpr float kAir = 28;
  // The width stays, the height follows the cell: one of 200 gives an icon of 172.
  icon->GetBox().SetSize({icon->GetBox().Size().x, Box::Of(object)->Size().y - kAir});
  const int makes = ProductModule::GetProductNumber(productId_);
  nameText->Set(ItemInfo::GetNameByUnitId(productId_) + (makes > 1 ? fmt::format(" x{}", makes) : ""));
  timeText->Set(ProductUIBubble::TimeOf(productId_));
  const std::vector<ProductUIBubble::Need> all = ProductUIBubble::NeedsOf(productId_, unitId);
  // With two needs, places 0 and 1 are filled, 2 and 3 hidden. Each place is switched either way,
  // since an earlier Show may have left it otherwise.
  for (size_t i = 0; i < need.size(); ++i) {
    need[i]->object->SetActive(i < all.size());
    if (i >= all.size()) continue;
    need[i]->icon->sprite = all[i].sprite;
    need[i]->countText->Set(all[i].count);
  }
  claim->Show(ItemInfo::GetItemCostList(productId_), {.workshop = unitId});
}

ProductionDialog& ProductChoice::Window() const { return *object->GetInParent<ProductionDialog>(); }

void ProductChoice::OnPointerDown(const PointerEvent& event) { Window().Press(*this, event.time); }
void ProductChoice::OnPointerClick(const PointerEvent& event) {
  // The end of a drag isn't a tap, which would make the product once more.
  if (event.dragging) return;
  // Who taps a workshop twice by habit meets the window with the second tap, and has chosen nothing yet.
  const bool isMeant = Run::Get<Seen>().IsSeen(*Window().object, event.pressTime, event.pressPosition);
  isMeant ? Window().Tap(*this) : Window().info->Close();
}
// BeginDrag refuses a locked product. Carry may still follow: Drag does nothing while no product
// is dragged.
void ProductChoice::Take(const PointerEvent&) { Window().BeginDrag(*this); }
void ProductChoice::Carry(const PointerEvent& event) { Window().Drag(event.position); }

// --- The time that is left ---

void ProductTimer::Awake() {
  finishButton->onClick.Add([this] { object->GetInParent<ProductionDialog>()->FinishNow(slot_); });
}

void ProductTimer::Show(const ProductSlot* slot) {
  // A null pointer hides the timer, and the old slot_ stays as it was.
  object->SetActive(slot);
  if (!slot) return;
  finishButton->SetAbout(slot->productId);
  finishCost->buys = ItemArt::GetItemSprite(slot->itemId);
  slot_ = *slot;
  // At once, so that nothing of the slot before is seen. It needs slot_ to be set already.
  Update();
}

void ProductTimer::Update() {
  const BuildTimeManager& production = GameManager::BuildTimeManager();
  // At least 1, as the next line divides by it.
  const int takes = std::max(GameManager::BuffModule().GetItemProductTime(slot_.itemId), 1);
  // With 30 of 120 seconds left the bar stands at 1 - 30/120 = 0.75. Time overdue counts as 0
  // left, which is a full bar.
  progress->Set(1 - std::max(production.RemainingSeconds(slot_), 0.f) / float(takes));
  const int64_t seconds = production.SecondsUntilDone(slot_);
  // The text is made from a moment, not from a span: now, plus what is left, plus addedSeconds.
  // Bar and price leave addedSeconds out.
  timeleft->Set(DateUtil::GetDatelineString(Low32(DateUtil::NewDate() + seconds) + addedSeconds));
  const ProductionDialog& window = *object->GetInParent<ProductionDialog>();
  finishButton->object->SetActive(window.MayHurry(slot_));
  finishText->Set(LanguageHelper::Text(Prices::IsAcFree(seconds) ? "production_finish_free"  // says why
                                                                 : "production_finish_now"));
  finishCost->SetBtnCostLabel(window.PriceOf(float(seconds)));
  ShowHelper();
}

void ProductTimer::ShowHelper() {
  const Boosts::Worker worker = GameManager::BuffModule().WorkerFor(slot_.itemId);
  const NpcInfoAllData* npc = GameManager::NpcDevelopmentModule().GetNpcInfoData(worker.npcId);
  const NpcStaminaData* stamina = GameManager::NpcStaminaModule().GetNpcStaminaData(worker.npcId);
  const bool rests = stamina && stamina->CurrentState() == NpcStaminaDateState::Resumed;
  // Who rests is shown too, but not a worker without a rate, nor one who is awake and hasn't
  // begun. Missing stamina data counts as not resting.
  helper->object->SetActive(npc && worker.rate > 0 && (rests || worker.since > 0));
  if (!npc) return;
  helper->sprite = NpcDevelopmentInfo::GetNpcIcon(npc->iconPath);
  helper->grey = rests;  // else their help would end unnoticed
  helped->Set(rests ? LanguageHelper::Text("npc_stamina_recovery_des")
                    : Phrase(fmt::format("+{}%", worker.rate)));
}

// --- One more place ---

void ExpandSlotPrefab::Awake() {
  expandButton->onClick.Add([this] { GameManager::productModule().ExtendWaitSlot(uid_); });
  expandButton->busyWhile = [this] { return ProductModule::IsBuyingSlot(uid_); };
}

void ExpandSlotPrefab::Show(Uid uid) {
  uid_ = uid;
  object->SetActive(uid != 0);
  // Before the offer is looked up: there is none for 0.
  if (uid == 0) return;
  const ProductModule::SlotOffer offer = ProductModule::GetSlotOffer(uid);
  // The level of the offer itself is enough: for level 8, a player at 7 sees it locked, at 8 for
  // sale.
  look->SetCurrentState(GameManager::PlayerData().Level() < offer.level ? "Locked" : "ForSale");
  levelText->Set(LanguageHelper::Format("level_lv", offer.level));
  expandCost->Tell(offer.price);
}

}  // namespace game
