/*
 * Shows how far each good has been mastered and lets the player raise it. A tab picks the kind
 * that fills the grid, a cell opens the detail window of its item, and that window opens the table
 * of levels. No window keeps a standing of its own: cells, grid and detail window ask the module
 * again when they draw. The cells and the detail window draw again on
 * RefreshCareerMasterBuildStateEvent, while the table is built once when shown.
 */
#include "game/events/mastery/CareerMasterDialog.h"

#include "engine/core/Phrase.h"
#include "game/base/kits/StringKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(CareerMasterItem, View)
VIEW(CareerMasterDialog, UI::Dialog)
VIEW(GainContent, View)
VIEW(CareerMasterDetailDialog, UI::Dialog)
VIEW(CareerMasterGainDialog, UI::Dialog)

namespace {

CareerMasterModule& Careers() { return GameManager::CareerMasterModule(); }

// A need of 0 or less gives a full bar and avoids the division. The bar stops at 1 but the text
// gets the raw numbers: 7 of 5 fills the bar, and 7 and 5 go to the text.
void ShowProgress(Slider& bar, const CareerMasterModule::Standing& standing) {
  bar.value = standing.need > 0 ? std::min(float(standing.count) / float(standing.need), 1.f) : 1;
  bar.text = StringKit::OutOf(standing.count, standing.need);
}

}  // namespace

// --- All goods ---

void CareerMasterItem::Awake() {
  // The item is read at the tap, not when the handler is added, so one handler stays right when
  // the cell is given another item.
  button->onClick.Add([this] { UI::Show<CareerMasterDetailDialog>({itemId_}); });
  Listen<RefreshCareerMasterBuildStateEvent>([this] { RefreshItemView(itemId_); });
}

void CareerMasterItem::RefreshItemView(int itemId) {
  // Stored first, since the tap and the refresh event from Awake both work on the item last shown
  // here.
  itemId_ = itemId;
  const CareerMasterModule::Standing standing = Careers().CheckCareerMasterInfo(itemId);
  look->SetCurrentState(standing.IsUpgrade() ? "Ready" : "Usual");
  itemImage->sprite = ItemArt::GetItemSprite(itemId);
  itemName->Set(ItemInfo::GetNameByUnitId(itemId));
  levelText->Set(LanguageHelper::Format("level_lv", standing.level));
  ShowProgress(*progress, standing);
}

void CareerMasterDialog::ShowStart() {
  using enum CareerMasterType;
  // The first tab is switched on before AddTab subscribes, so no handler hears it and the page is
  // drawn by the explicit call at the end.
  const CareerMasterType first = dialogContext.Type;
  (first == FactoryProducts ? factoryTab : first == AnimalProducts ? animalTab : plantingTab)->Set(true);
  AddTab(*plantingTab, *plantingPoint, Planting);
  AddTab(*factoryTab, *factoryPoint, FactoryProducts);
  AddTab(*animalTab, *animalPoint, AnimalProducts);
  RefreshTypePanelShow(first);
}

void CareerMasterDialog::AddTab(Toggle& tab, RedPointUI& point, CareerMasterType type) {
  // The tab that is left reports false and is ignored; otherwise its page could be drawn over the
  // new one.
  subscriptions_ += tab.onChanged.Subscribe([this, type](bool isOn) {
    if (isOn) RefreshTypePanelShow(type);
  });
  // Counts anew whenever the point asks, so it needs no refresh from this window.
  point.Follow([type] { return Waiting{.toCollect = Careers().CountUpgrades(type)}; });
}

void CareerMasterDialog::RefreshTypePanelShow(CareerMasterType type) {
  const std::vector<int> items = CareerMasterModule::GetItemsOf(type);
  grid.Show(items, [](CareerMasterItem& cell, int id) { cell.RefreshItemView(id); });
  // Looks for the first item that can be raised, so that the grid opens there. If just the third
  // of five is ready, the grid goes to place 2; if none is, to 0. An empty kind isn't scrolled, as
  // it has no place 0.
  const auto ready =
      std::ranges::find_if(items, [](int id) { return Careers().CheckCareerMasterInfo(id).IsUpgrade(); });
  if (!items.empty()) grid->ScrollTo(ready == items.end() ? 0 : int(ready - items.begin()));
}

// --- One of them ---

void GainContent::SetGainShow(const CareerMasterData* gain, const CareerMasterData* before) {
  // The pointer to a member lets one lambda format both the increment and the probability of
  // either level.
  const auto line = [&](std::string_view key, int CareerMasterData::*field, std::string_view unit) {
    const Phrase value = gain ? fmt::format("{}{}", gain->*field, unit) : "--";
    // Needs both levels: without `before`, or with equal values, the text stays plain. An
    // increment of 5 beside a former 3 is coloured.
    const bool isBetter = gain && before && gain->*field != before->*field;
    return LanguageHelper::Text(key) + " : " + (isBetter ? Phrase::Colored("#1E9D01", value) : value);
  };
  levelText->Set(LanguageHelper::Format("level_lv", gain ? std::to_string(gain->level) : "--"));
  gainText->Set(line("career_master_detail_increment", &CareerMasterData::increment, ""));
  probabilityText->Set(line("career_master_detail_probability", &CareerMasterData::probability, "%"));
}

void CareerMasterDetailDialog::ShowStart() {
  titleText->Set(ItemInfo::GetNameByUnitId(dialogContext.ItemId));
  itemImage->sprite = ItemArt::GetItemSprite(dialogContext.ItemId);
  upgradeButton->onClick.Add([this] { OnClickEvent(); });
  // Both windows take the same context type, so the item is handed on as it is.
  infoButton->onClick.Add([this] { UI::Show<CareerMasterGainDialog>(dialogContext); });
  Listen<RefreshCareerMasterBuildStateEvent>([this] { RefreshPanel(); });
  RefreshPanel();
}

void CareerMasterDetailDialog::RefreshPanel() {
  const CareerMasterModule::Standing standing = Careers().CheckCareerMasterInfo(dialogContext.ItemId);
  levelText->Set(LanguageHelper::Format("level_lv", standing.level));
  ShowProgress(*upgradeProgress, standing);
  // Grey is a look here: OnClickEvent checks the standing for itself and answers a press with a
  // toast.
  upgradeButton->grey = !standing.IsUpgrade();
  const CareerMasterData* now = Careers().GetCurLevelCareerMasterData(dialogContext.ItemId, standing.level);
  const CareerMasterData* next =
      Careers().GetCurLevelCareerMasterData(dialogContext.ItemId, standing.level + 1);
  currentGain->SetGainShow(now);
  // At the top level there is no next record, so the current one is compared with itself: the same
  // values twice, and nothing green.
  nextGain->SetGainShow(next ? next : now, now);
}

void CareerMasterDetailDialog::OnClickEvent() {
  // Asked anew at the press rather than taken from the last drawing. isMax tells the player that
  // there is nothing left to raise, instead of that goods are lacking.
  const CareerMasterModule::Standing standing = Careers().CheckCareerMasterInfo(dialogContext.ItemId);
  if (!standing.IsUpgrade())
    return Toast(standing.isMax ? "Max_level" : "career_master_upgrade_inadequate_toast");
  Careers().Upgrade(dialogContext.ItemId);
  // Text and picture are taken from this window, so the level announced is the one that levelText
  // shows at this moment.
  Celebration::Announce({.text = titleText->text + " " + levelText->text,
                         .picture = itemImage->sprite,
                         .size = Celebration::SizeOf(Celebration::Deed::Mastery)});
}

void CareerMasterGainDialog::ShowStart() {
  titleText->Set(ItemInfo::GetNameByUnitId(dialogContext.ItemId));
  std::vector<CareerMasterData> levels;
  // Asks for level 1, then 2 and so on, the next number being the count so far plus one. The first
  // level without a record ends the list, so the levels must run from 1 without a gap.
  while (const auto* next =
             Careers().GetCurLevelCareerMasterData(dialogContext.ItemId, int(levels.size()) + 1))
    levels.push_back(*next);
  // No former level is passed, so no row has green values.
  gains.Show(std::move(levels),
             [](GainContent& row, const CareerMasterData& gain) { row.SetGainShow(&gain); });
}

}  // namespace game
