/*
 * Floats a card beside the chosen cell, on which the player picks a number of pieces and sells
 * them, moves them to their own warehouse or goes to the market. Show() sets the item and the
 * store, and a new count goes through Choose(), which limits it and redraws the price and the
 * buttons. Held() knows which store to count in. Sell() and MoveToWarehouse() change the goods
 * first and raise their signals afterwards, since a listener may hide the card or close the
 * window.
 */
#include "game/player/warehouse/StashHelp.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/orders/TradingDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(StashHelp, View)

void StashHelp::Awake() {
  // Nothing is checked here: Choose() cuts the result to what is held, however large the step.
  addButton->onStep.Subscribe([this](int steps) { Choose(chosen_ + steps); }).Keep();
  decButton->onStep.Subscribe([this](int steps) { Choose(chosen_ - steps); }).Keep();
  sellButton->onClick.Subscribe([this] { Sell(); }).Keep();
  backButton->onClick.Subscribe([this] { MoveToWarehouse(); }).Keep();
  sellTmpButton->onClick.Subscribe([this] { GoToMarket(); }).Keep();
}

void StashHelp::Show(int itemId, StashType type, int num) {
  // These two come first, because InTemporaryStore() and Held() read them further down.
  itemId_ = itemId;
  type_ = type;
  Appear();
  object->SetLocalScale(0);
  Tween::Scale(object, 1, 0.3f, {.ease = Ease::OutBack});

  const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(itemId, ShowItemInfoType::Usage);
  icon->sprite = ItemArt::GetItemSprite(itemId);
  const bool isDecorative = ItemInfo::GetItemTypeById(itemId) == ItemUseingType::DecorativeMaterial;
  itemName->Set(isDecorative
                    ? Phrase::Colored("#B781C7", LanguageHelper::Text("DecorativeMaterial")) + texts.title
                    : texts.title);
  source->Set(texts.description);

  // In the temporary store only rotted goods can be sold from the card. The others get the button
  // to their own warehouse, and the one to the market once that is unlocked.
  const bool canMove = InTemporaryStore() && itemId != kRotItemKey;
  sellButton->object->SetActive(!canMove);
  backButton->object->SetActive(canMove);
  room->SetActive(canMove);
  sellTmpButton->object->SetActive(canMove && IsOpen(UnlockModuleType::GlobalTradingPost));
  // Half is rounded up, so 3 of 5 are chosen and 1 of 1. A num above what is held is cut down by
  // the Choose() in RefreshView().
  chosen_ = num > 0 ? num : (Held() + 1) / 2;
  RefreshView();
}

void StashHelp::CloseBubble() {
  // While a guide runs, the request to close is ignored and the card stays for the guide's next
  // step.
  if (!GameManager::GuideModule().IsInGuide()) onDone.Raise();
}

void StashHelp::RefreshView() {
  // Choosing the same number again fits it to the new count and redraws the price.
  Choose(chosen_);
  // Show() made room active only for goods that can move, so it tells here whether there is a
  // warehouse to describe.
  if (!room->ActiveSelf()) return;
  const StashType home = GetItemStashType(itemId_);
  backButton->text =
      LanguageHelper::Format("MoveTo", LanguageHelper::Text(GetStashLanguageKeyByStashType(home)));
  stashIcon->sprite = GetStashIcon(home);
  capacity->Set(fmt::format("{}/{}", GameManager::PlayerData().GetNewProductNum(home),
                            GameManager::StashModule().GetCurLevelMaxCapacity(home)));
}

void StashHelp::StandBy(const Object* cell) {
  constexpr float kTail = 26, kMargin = 24;
  activeButton = cell;
  if (!cell) return;
  const Object& window = *object->Parent();
  const Rect area = Box::Of(&window)->Local(), goods = Box::Of(cell)->Local();
  const Vec2 target = window.ToLocal(cell->ToWorld({goods.Center(), 0}));
  const Vec2 half = Box::Of(object)->Size() / 2.f;
  // From the middle of the cell to the middle of the card. With a cell 100 high and a card 200
  // high it is 50 + 26 + 100 = 176. For a cell at 40 in a window whose top is at 300, the card
  // would reach 316, so it goes below, to -136.
  const float distance = goods.height / 2 + kTail + half.y;
  const bool isOver = target.y + distance + half.y <= area.Top();
  // How far the card may move from the middle. In a window 800 wide, a card 300 wide gets 400 -
  // 150 - 24 = 226. A cell 300 to the right leaves the card at 226, and the tail still points at
  // the cell, 74 further on. The window must be wide enough for the card and both margins, or the
  // limits of the clamp would cross.
  const float aside = area.width / 2 - half.x - kMargin;
  const Vec2 place(area.Center().x + std::clamp(target.x - area.Center().x, -aside, aside),
                   target.y + (isOver ? distance : -distance));
  object->SetLocalPosition({place, 0});
  object->Get<Image>()->pointsAt = target - place;
}

void StashHelp::Update() {
  if (InTemporaryStore() && itemId_ != kRotItemKey) ShowTimeLeft();
}
void StashHelp::ShowTimeLeft() {
  const int64_t deadline = GameManager::StashModule().GetRotDeadline(itemId_);
  // Without a deadline, the description that Show() has set stays.
  if (deadline == 0) return;
  source->Set(LanguageHelper::Format("decays_after", ItemInfo::GetNameByUnitId(itemId_),
                                     DateUtil::GetDatelineString(Low32(deadline))));
}

int StashHelp::Held() const {
  return InTemporaryStore() ? GameManager::StashModule().GetTemporarilyItemNum(itemId_)
                            : GameManager::PlayerData().GetItemNum(itemId_);
}

void StashHelp::Choose(int num) {
  const int held = Held();
  // The lower limit is 1, or 0 when nothing is held, so the limits can't cross. With 5 held, 9
  // becomes 5 and 0 becomes 1. With none held the result is 0, and the buttons to sell and to move
  // are switched off.
  chosen_ = std::clamp(num, std::min(1, held), held);
  addButton->SetInteractable(chosen_ < held, LanguageHelper::Text("count_all"));
  decButton->SetInteractable(chosen_ > 1, LanguageHelper::Text("count_least"));
  backButton->interactable = chosen_ > 0;
  count->Set(fmt::format("X{}", chosen_));
  int sum = 0;
  for (const ItemConf& item : StashModule::PriceOf({itemId_, chosen_})) sum += item.num;
  price->Set(std::to_string(sum));
  sellButton->interactable = chosen_ > 0;
  claim->Show({{itemId_, InTemporaryStore() ? 0 : chosen_}});  // orders don't take it from there
}

void StashHelp::Sell() {
  // What is held is counted again at the moment of the sale, so a choice that is out of date sells
  // nothing. The price is added before the goods are taken, and both rely on this check.
  if (chosen_ < 1 || chosen_ > Held()) return;
  const ItemConf goods{itemId_, chosen_};
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = StashModule::PriceOf(goods), .startPos = Box::Of(icon->object)->OnScreen().Center()});
  StashModule& stash = GameManager::StashModule();
  InTemporaryStore() ? stash.SellTemporarilyItem(goods) : stash.SellStoreItems(goods.id, goods.num);
  onDone.Raise();
}

void StashHelp::MoveToWarehouse() {
  StashModule& stash = GameManager::StashModule();
  // The chosen pieces move together or not at all. If they don't fit, the player is led to the
  // upgrade of the warehouse that they belong to.
  if (!stash.IsCanMoveStash({{itemId_, chosen_}}))
    return StashUpgradeDialog::ShowForGoods(GetItemStashType(itemId_));
  Toast("SuccessfulMove");
  stash.BackStash({itemId_, chosen_});
  onDone.Raise();
  // Comes last, as StashDialog may close on it. itemId_ is still valid, because hiding the card
  // doesn't clear it.
  onMoved.Raise(itemId_);
}

void StashHelp::GoToMarket() {
  GameManager::UIModule().CloseDialog("StashDialog");
  GameManager::TaskModule().JumpToUnit(kTradingPost, false, [] {
    TradingDialog::ShowDialog();
    TradingDialog::ShowAddDialog(StashType::TemporarilyStash);
  });
}

}  // namespace game
