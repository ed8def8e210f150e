/*
 * Shows what one warehouse holds, how full it is and the button that enlarges or empties it.
 * Choose switches to a warehouse and resets the view; after that, RefreshView runs again on each
 * change of the player's data and compares the goods with `shown_` to decide whether the cells
 * must be laid out anew. `stashType_`, `selected_` and `shown_` carry the state between these
 * calls, and a `selected_` of 0 means that no goods are selected. Taps on a cell go through
 * ShowHelp, which is the one place that changes the selection.
 */
#include "game/player/StashDialog.h"

#include "engine/core/EventBus.h"
#include "game/config/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/player/ItemInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/StashModule.h"
#include "game/player/StashUpgradeDialog.h"
#include "game/player/SthshDialogRefreshUiEvent.h"
#include "game/player/TemporarilyTakeDialog.h"
#include "game/player/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"
#include "game/ui/EventTipMessage.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashDialog, UI::Dialog, "Stash/StashInteraction")

namespace {

constexpr int kCapacityBuff = 107;
constexpr int kTemporaryCapacity = 999;  // only to show: the temporary store takes everything

std::string_view TitleOf(StashType type) {
  // The island's title has a key of its own, other than the one that the shared function returns.
  if (type == StashType::IsLand) return "isLand_stash";
  return GetStashLanguageKeyByStashType(type);
}

// The first time that something has rotted.
void ExplainRotting() {
  constexpr int kTmpStashFull = 24;
  GuideModule& guide = GameManager::GuideModule();
  const bool due = GameManager::StashModule().GetTemporarilyItemNum(kRotItemKey) > 0;
  // While another guide runs this one is only put off: it stays undone, and the next visit to the
  // temporary store asks again.
  if (due && guide.IsGuideUnDo(kTmpStashFull) && !guide.IsInGuide()) guide.PlayGuide(kTmpStashFull, true);
}

}  // namespace

void StashDialog::ShowDialog(StashType type) {
  GameManager::UIModule().ShowDialog<StashDialog>(StashDialogContext{type});
}

void StashDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
  upgrade->onClick.Subscribe([this] { Upgrade(); }).Keep();
  buff->onClick.Subscribe([] { EventTipMessage::ShowTipMessage(ItemInfo::GetBuffItemInfo(kCapacityBuff)); })
      .Keep();
  info->onClick
      .Subscribe([] { EventTipMessage::ShowTipMessage(LanguageHelper::Text("TemStash_description")); })
      .Keep();
  for (size_t i = 0; i < tab.size(); ++i) {
    // Tabs and growing warehouses are matched by position, so kGrowingStashes needs an entry for
    // each tab, in the same order.
    const StashType type = kGrowingStashes[i];
    tab[i]->text = LanguageHelper::Text(GetStashLanguageKeyByStashType(type));
    tab[i]
        ->onChanged
        .Subscribe([this, type](bool on) {
          // Choose stores the type before it turns the tab on, so a change that comes from there
          // stops at this comparison instead of calling Choose again.
          if (on && type != stashType_) Choose(type);
        })
        .Keep();
  }
  stashHelp->onDone.Subscribe([this] { ShowHelp(0), RefreshView(); }).Keep();
}

void StashDialog::ShowStart() {
  UI::Dialog::ShowStart();
  subscriptions_ += Subscribe<SthshDialogRefreshUiEvent>([this](const auto&) { RefreshView(); });
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this](const auto&) { RefreshView(); });
  const auto* context = Context<StashDialogContext>();
  // Without a context the dialog opens on the crops.
  Choose(context ? context->stashType : StashType::Crop);
}

void StashDialog::Update() {
  // The position in `shown_` is also the index of the cell. With no selection, or with one that
  // has left the list, the help points at nothing.
  const auto chosen = std::ranges::find(shown_, selected_);
  stashHelp->PointAt(chosen == shown_.end() ? nullptr : grid->Cell(int(chosen - shown_.begin())));
}

void StashDialog::Choose(StashType type) {
  // Stored first, because the tab's handler, ShowHelp and RefreshView below all read it.
  stashType_ = type;
  const bool temporary = type == StashType::TemporarilyStash;
  const auto own = std::ranges::find(kGrowingStashes, type);
  tabs->SetActive(own != kGrowingStashes.end());
  if (own != kGrowingStashes.end()) tab[size_t(own - kGrowingStashes.begin())]->Set(true);
  title->Set(LanguageHelper::Text(TitleOf(type)));
  upgrade->object->SetActive(temporary || own != kGrowingStashes.end());
  info->object->SetActive(temporary);
  buff->object->SetActive(
      !temporary && type != StashType::IsLand &&
      GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::GoldenPassModule));
  // Emptied so that ShowHelp leaves the former warehouse's cells alone, and RefreshView can't take
  // its short way and keep them, even if both warehouses hold the same goods.
  shown_.clear();
  ShowHelp(0);
  RefreshView();
  if (temporary) ExplainRotting();
}

std::vector<int> StashDialog::Goods() const {
  const bool temporary = stashType_ == StashType::TemporarilyStash;
  std::vector<int> ids;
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
  // When the last of the selected goods is gone, its help goes with it.
  if (selected_ && std::ranges::find(goods, selected_) == goods.end()) ShowHelp(0);
  // The same kinds as before keep their cells: one of them may be held.
  if (goods == shown_ && !goods.empty()) return grid->Refresh();
  shown_ = goods;
  grid.Show(goods, [this](StashItem& cell, int id) {
    cell.SetData(id, stashType_);
    cell.SetSelected(id == selected_);
    cell.onStep = [this](int tapped) { ShowHelp(tapped); };
  });
}

void StashDialog::ShowFill() {
  const StashModule& stash = GameManager::StashModule();
  const bool temporary = stashType_ == StashType::TemporarilyStash;
  const int fill =
      temporary ? stash.GetTemporarilyAllItemNum() : GameManager::PlayerData().GetNewProductNum(stashType_);
  const int most = temporary ? kTemporaryCapacity : stash.GetCurLevelMaxCapacity(stashType_);
  // At least 1 below the line avoids a division by zero, and the bar stops at full: 1050 of 1000
  // fills it just once, while the text still says 1050 / 1000.
  capacity->value = std::min(1.f, float(fill) / float(std::max(1, most)));
  capacity->text =
      temporary ? LanguageHelper::Format("Already_have", fill) : Phrase(fmt::format("{} / {}", fill, most));
  // Green: the season pass makes it larger.
  const bool larger = !temporary && GameManager::GoldenPassModule().GetBuffValue(kCapacityBuff) > 0;
  capacity->skin = larger ? "progress/green" : "progress/teal";
  // In the temporary store the button moves goods out, so it stays usable. Elsewhere IsStashFull
  // turns it off, and the text below then shows the label for the highest level.
  upgrade->interactable = temporary || !stash.IsStashFull(stashType_);
  upgrade->text = LanguageHelper::Text(temporary               ? "MoveOut"
                                       : upgrade->interactable ? "barn_bf_upgrade_button"
                                                               : "bp_level_max_label");
}

void StashDialog::ShowHelp(int itemId) {
  selected_ = itemId;
  if (itemId == 0)
    stashHelp->Hidden();
  else
    stashHelp->Show(itemId, stashType_);
  // Choose calls this with `shown_` empty; there is nothing to redraw then, as RefreshView
  // follows.
  if (!shown_.empty()) grid->Refresh();
}

void StashDialog::Upgrade() {
  if (stashType_ == StashType::TemporarilyStash) return TemporarilyTakeDialog::ShowDialog();
  StashUpgradeDialog::ShowDialog(stashType_);
}

}  // namespace game
