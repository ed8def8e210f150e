/*
 * Shows one store at a time and keeps the window in step with the player's goods. Choose()
 * switches the store and resets the window, RefreshView() recounts it when the player's data
 * change, and ShowHelp() sets selected_, which the marked cell and the card both follow. shown_
 * holds the item ids in the order of the grid, so that an id can be turned into a cell index.
 * Sales and moves happen in the card, which reports back through onDone and onMoved.
 */
#include "game/player/warehouse/StashDialog.h"

#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/events/GoldenPassModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/player/warehouse/SthshDialogRefreshUiEvent.h"
#include "game/player/warehouse/TemporarilyTakeDialog.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/Const.h"
#include "game/ui/bubbles/CommonDownDescBubble.h"

namespace game {

VIEW(StashDialog, UI::Dialog)

namespace {

std::string_view TitleOf(StashType type) {
  if (type == StashType::IsLand) return "isLand_stash";
  return GetStashLanguageKeyByStashType(type);
}

// The first time that something has rotted.
void ExplainRotting() {
  GuideModule& guide = GameManager::GuideModule();
  const bool due = GameManager::StashModule().GetTemporarilyItemNum(kRotItemKey) > 0;
  // A running guide is left alone. ShowHelp() asks again after it has moved that guide on, so the
  // explanation can still follow it.
  if (due && guide.IsGuideUnDo(GuideTypeTmpStashFull) && !guide.IsInGuide())
    guide.PlayGuide(GuideTypeTmpStashFull, true);
}

}  // namespace

void StashDialog::Awake() {
  upgrade->onClick.Add([this] { Upgrade(); });
  info->onClick.Add([this] {
    CommonBaseBubble::Open<CommonSmallBubble>(
        *info->object, {.desc = LanguageHelper::Text("TemStash_description")}, CommonBaseBubble::Side::Left);
  });
  // tab[i] stands for kGrowingStashes[i], here and in Choose(), so that list needs at least as
  // many entries as there are tabs.
  for (size_t i = 0; i < tab.size(); ++i) {
    const StashType type = kGrowingStashes[i];
    tab[i]->text = LanguageHelper::Text(GetStashLanguageKeyByStashType(type));
    tabIcon[i]->sprite = GetStashIcon(type);
    tab[i]->onChanged.Add([this, type](bool on) {
      // Choose() sets the toggle itself, but only after stashType_ has the new type. The
      // comparison keeps a report of that change from starting Choose() again.
      if (on && type != stashType_) Choose(type);
    });
  }
  // The choice is dropped before the recount, so RefreshView() finds nothing chosen that it would
  // have to keep.
  stashHelp->onDone.Add([this] { ShowHelp(0), RefreshView(); });
  stashHelp->onMoved.Add([this](int itemId) {
    if (itemId == dialogContext.lacking.id) Close();
  });
}

void StashDialog::ShowStart() {
  Listen<SthshDialogRefreshUiEvent>([this] { RefreshView(); });
  Listen<PlayerDataChangeEvent>([this] { RefreshView(); });
  // The store comes first: the RefreshView() within Choose() fills shown_, and the search for the
  // lacking item below needs it.
  Choose(dialogContext.stashType);
  if (const int lacking = dialogContext.lacking.id) {
    grid->ScrollTo(int(std::ranges::find(shown_, lacking) - shown_.begin()));
    ShowHelp(lacking);
  }
  if (GameManager::TaskModule().IsTask(0)) GameManager::TaskModule().AddArrow(*upgrade->object);
}

void StashDialog::Update() {
  // The cell is looked up anew on each update, since scrolling moves it or takes it out of view.
  if (selected_ != 0) stashHelp->StandBy(ChosenCell());
}

const Object* StashDialog::ChosenCell() const {
  // The place in shown_ is the index of the cell: with 7, 12 and 30 shown and 12 chosen, it is
  // cell 1. An id that isn't shown has no cell.
  const auto chosen = std::ranges::find(shown_, selected_);
  return chosen == shown_.end() ? nullptr : grid->Cell(int(chosen - shown_.begin()));
}

void StashDialog::Choose(StashType type) {
  stashType_ = type;
  const bool temporary = type == StashType::TemporarilyStash;
  // Tells both whether the type has a tab and which one: the second type in the list gives tab[1],
  // and a type outside the list hides the tabs.
  const auto own = std::ranges::find(kGrowingStashes, type);
  tabs->SetActive(own != kGrowingStashes.end());
  if (own != kGrowingStashes.end()) tab[size_t(own - kGrowingStashes.begin())]->Set(true);
  title->Set(LanguageHelper::Text(TitleOf(type)));
  upgrade->object->SetActive(temporary || own != kGrowingStashes.end());
  stashIcon->sprite = GetStashIcon(type);
  info->object->SetActive(temporary);
  fishDays->SetActive(type == StashType::Fish);
  buff->SetActive(!temporary && type != StashType::IsLand && IsOpen(UnlockModuleType::GoldenPassModule));
  // The old ids don't belong to the new type. With shown_ empty, ShowHelp(0) leaves the grid
  // alone, and RefreshView() then fills both.
  shown_.clear();
  ShowHelp(0);
  RefreshView();
  grid->ScrollTo(0);
  if (temporary) ExplainRotting();
  // Asks about a single piece, so the guide comes when not even one more would fit.
  if (!GameManager::StashModule().IsStashCanPlace(1, type))
    GameManager::NewGuideModule().TriggerUiGuide(GuideTypeStashFull);
}

std::vector<int> StashDialog::Goods() const {
  const bool temporary = stashType_ == StashType::TemporarilyStash;
  std::vector<int> ids;
  // Lists the configured kinds in their configured order, including those that the player has none
  // of. StashItem decides how such a cell looks.
  if (stashType_ == StashType::Fish) {
    for (const FishInfo& kind :
         GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig.fishInfo)
      ids.push_back(kind.fishId);
    return ids;
  }
  for (const ItemConf& item : temporary ? GameManager::StashModule().GetTemporarilyProductList()
                                        : GameManager::PlayerData().GetProductList(stashType_))
    ids.push_back(item.id);
  // What has rotted comes first.
  std::ranges::stable_partition(ids, [](int id) { return id == kRotItemKey; });
  return ids;
}

void StashDialog::RefreshView() {
  ShowFill();
  const std::vector<int> goods = Goods();
  emptyTip->object->SetActive(goods.empty());
  // When the last piece of the chosen kind has gone, the choice goes too. In the fish store a
  // configured kind stays listed, so there the choice survives a count of zero.
  if (std::ranges::find(goods, selected_) == goods.end())
    ShowHelp(0);
  else
    stashHelp->RefreshView();
  shown_ = goods;
  // The needs are worked out once, when the lambda is made, and shared by the cells it fills.
  grid.Show(goods, [this, needs = NeededItems::OfAll()](StashItem& cell, int id) {
    cell.SetData(id, stashType_, needs);
    cell.SetSelected(id == selected_);
    // A step only chooses the goods here, and choosing them again while the cell is held would add
    // nothing.
    cell.cell->repeats = false;
    cell.onStep = [this](int tapped) { ShowHelp(tapped); };
    if (GameManager::TaskModule().IsTask(id)) GameManager::TaskModule().AddArrow(*cell.object);
  });
}

void StashDialog::ShowFill() {
  const StashModule& stash = GameManager::StashModule();
  const bool temporary = stashType_ == StashType::TemporarilyStash;
  const int fill =
      temporary ? stash.GetTemporarilyAllItemNum() : GameManager::PlayerData().GetNewProductNum(stashType_);
  const int most = stash.GetCurLevelMaxCapacity(stashType_);
  // The divisor is at least 1, because a level without a configuration row has a capacity of 0. 45
  // of 60 gives 0.75, and 70 of 60 stays at 1.
  capacity->value = std::min(1.f, float(fill) / float(std::max(1, most)));

  // Green: the season pass makes it larger.
  const bool larger =
      !temporary && GameManager::GoldenPassModule().GetBuffValue(StashModule::kCapacityBuff) > 0;
  const Phrase room = std::to_string(most);
  capacity->text = temporary ? LanguageHelper::Format("Already_have", fill)
                             : LanguageHelper::Text("barn_capacity") + fmt::format("  {}/", fill) +
                                   (larger ? Phrase::Colored(Const::TextGreenColor, room) : room);
  // What has rotted can't be taken out.
  upgrade->SetInteractable(
      temporary ? stash.GetTemporarilyAllItemNumNoPor() > 0 : !stash.IsStashFull(stashType_),
      LanguageHelper::Text(temporary ? "temporary_take_none" : "barn_bf_content"));
  // Reads the state that SetInteractable() has just left, so it has to come after it. A growing
  // store with no further level gets the label for the highest one.
  upgrade->text = LanguageHelper::Text(temporary               ? "MoveOut"
                                       : upgrade->interactable ? "barn_bf_upgrade_button"
                                                               : "bp_level_max_label");
}

void StashDialog::ShowHelp(int itemId) {
  // Set before the grid is refreshed, because a cell compares its id with selected_ to know
  // whether it is marked.
  selected_ = itemId;
  if (!shown_.empty()) grid->Refresh();
  if (itemId == 0) return stashHelp->Hidden();
  // Only the item that the window was opened for starts with the number that is lacking. Another
  // gets 0, which the card turns into half of what is held.
  stashHelp->Show(itemId, stashType_, itemId == dialogContext.lacking.id ? dialogContext.lacking.num : 0);
  stashHelp->StandBy(ChosenCell());
  // Choosing goods counts as a step in a running guide. That step may have been its last, and then
  // ExplainRotting() is free to start its own.
  if (!GameManager::GuideModule().IsInGuide()) return;
  GameManager::GuideModule().PlayNextGuide();
  if (stashType_ == StashType::TemporarilyStash) ExplainRotting();
}

void StashDialog::Upgrade() {
  if (stashType_ == StashType::TemporarilyStash) return TemporarilyTakeDialog::ShowDialog();
  StashUpgradeDialog::ShowDialog(stashType_);
}

}  // namespace game
