/*
 * Draws the handbook in two windows: a grid of themes, and the decorations of the theme that is
 * tapped. The grid takes the themes from the handbook module, drops what can't be shown and hands
 * each remaining theme to a cell, which passes it on to the second window. That window clears the
 * badges of its decorations as it opens, so it notes which were new before it fills its cells.
 */
#include "game/production/decorations/DecorativeIllustrationsDialog.h"

#include <set>

#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementsDataManager.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/production/decorations/DecorationSources.h"
#include "game/production/decorations/DecorativeIllustrationsBubble.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/general/ScrollIntoView.h"

namespace game {

VIEW(DecorativeIllustrationItem, View)
VIEW(DecorativeIllustrationsDialog, UI::Dialog)
VIEW(DecorativeIllustrationsInfoItem, View)
VIEW(DecorativeIllustrationsInfoDialog, UI::Dialog)

namespace {

DecorationHandbookInfoModule& Handbook() { return GameManager::DecorationHandbookInfoModule(); }

Phrase NameOf(const GridItemModel& theme) {
  return LanguageHelper::Text(fmt::format("Preview_{}", theme.type));
}

// One decoration with a source that ends is enough. What is on offer without an end doesn't count.
bool IsOffered(const GridItemModel& theme) {
  return std::ranges::any_of(theme.unitIds, DecorationSource::IsJump);
}

// True when the theme is complete.
bool ShowProgress(Slider& slider, const GridItemModel& theme, Phrase before = {}) {
  // With 3 of 12 collected the slider stands at 0.25 and reads 3/12. The lower bound of 1 avoids a
  // division by zero for an empty theme, which would count as complete.
  const int collected = Handbook().GetDecorativeProgress(theme.unitIds), all = int(theme.unitIds.size());
  slider.Set(float(collected) / float(std::max(all, 1)));
  slider.text = before + fmt::format("{}/{}", collected, all);
  return collected == all;
}

// What completing the theme brings: an achievement counts the pieces of such themes.
Phrase PrizeOf(const GridItemModel& theme) {
  constexpr int kCollector = 11;  // see achievements.csv
  int gems = 0;
  // The whole theme is added to the progress, since its pieces count when it is completed. With a
  // progress of 20 and a theme of 12, open stages at 25 and 30 are reached and one at 40 is not,
  // so the first rewards of those two are summed.
  for (const AchievementStage& stage : GameManager::AchievementsDataManager().StagesOf(kCollector))
    if (stage.State() == "Open" &&
        stage.task.medaltaskprogress() + std::ssize(theme.unitIds) >= stage.conf.configNum)
      gems += stage.conf.taskReward.front().num;
  return gems ? LanguageHelper::Format("handbook_page_prize", gems) : Phrase();
}

}  // namespace

// --- The themes ---

void DecorativeIllustrationItem::SetData(const GridItemModel& theme) {
  // The icons are filled from the back. With five decorations, icons 0, 1 and 2 show numbers 2, 1
  // and 0 of the list; with two, icons 0 and 1 show numbers 1 and 0 and the third is hidden.
  for (size_t i = 0; i < icon.size(); ++i) {
    icon[i]->object->SetActive(i < theme.unitIds.size());
    // The finest lies on top.
    if (i < theme.unitIds.size())
      icon[i]->sprite =
          ItemArt::GetItemSprite(theme.unitIds[std::min(icon.size(), theme.unitIds.size()) - 1 - i]);
  }
  decorativeName->Set(NameOf(theme));
  const bool isFull = ShowProgress(*slider, theme);
  look->SetCurrentState(isFull ? "Full" : "Open");
  openTip->SetActive(IsOffered(theme));
  // The badge gets a function with its own copy of the units, so it can count again later without
  // the model it came from.
  redPointUI->Follow(
      [units = theme.unitIds] { return Waiting{.toCollect = Handbook().IsHaveRedDot(units)}; });
  cell->onClick.Set([theme] { DecorativeIllustrationsInfoDialog::ShowDialog(theme); });
}

void DecorativeIllustrationsDialog::ShowStart() {
  std::vector<GridItemModel> models;
  // The dictionary is returned by value, so erasing here changes this copy alone. The erased units
  // are also missing from the progress of the cells and of the theme's window.
  for (auto& [type, units] : Handbook().GetDecorativeIllustrationDic()) {
    std::erase_if(units, std::not_fn(ItemArt::IfExistSpriteAndPrefab));
    if (!units.empty()) models.push_back({type, units});
  }
  // Themes with something on offer move to the front. Being stable, this keeps both groups in
  // order of type: of 1, 2, 3 and 4 with 3 on offer, the row becomes 3, 1, 2, 4.
  std::ranges::stable_partition(models, IsOffered);
  themes.Show(std::move(models), &GridItemModel::type,
              [](DecorativeIllustrationItem& cell, const GridItemModel& theme) { cell.SetData(theme); });
  prize->Set(LanguageHelper::Text("handbook_pages_prize"));
}

// --- One theme ---

void DecorativeIllustrationsInfoItem::SetData(int unitId, bool isNew) {
  const bool isCollected = Handbook().IsCollected(unitId);
  look->SetCurrentState(isCollected ? "Collected" : "Missing");
  icon->sprite = ItemArt::GetItemSprite(unitId);
  nameText->Set(ItemInfo::GetNameByUnitId(unitId));
  canCollectTag->SetActive(DecorationSource::IsJump(unitId));
  // The answer is fixed when the cell is filled, because the module's own mark has already been
  // removed by then.
  redPointUI->Follow([isNew] { return Waiting{.toCollect = isNew, .isDot = true}; });
  cell->onClick.Set([this, unitId] { OnClickItem(unitId); });
}

// The bubble opens after the scrolling, when the icon it points at is in view. The cell may be
// gone by that time, hence the guarded reference.
void DecorativeIllustrationsInfoItem::OnClickItem(int unitId) {
  const auto explain = [self = Ref(this), unitId] {
    if (!self) return;
    CommonBaseBubble::Open<DecorativeIllustrationsBubble>(*self->icon->object, unitId);
  };
  ScrollIntoView(*object, 0.1f, explain);
}

void DecorativeIllustrationsInfoDialog::ShowStart() {
  titleText->Set(NameOf(dialogContext));
  Handbook().ReadeRedDot();
  // A copy, because the finest is taken out and the rest is reordered below, while the context
  // keeps the theme as it was given.
  std::vector<int> units = dialogContext.unitIds;
  if (units.empty()) return;
  const bool isFull = ShowProgress(*slider, dialogContext, LanguageHelper::Text("Collect_num"));
  prize->Set(isFull ? Phrase() : PrizeOf(dialogContext));

  // New decorations have a badge, which is shown this once.
  std::set<int> news;
  for (const int unitId : units) {
    // RemoveRedDot answers true just when there was a mark to remove, so asking again would lose
    // the news. The set keeps the answers for the cells.
    if (Handbook().RemoveRedDot(unitId)) news.insert(unitId);
  }
  // The first unit is the finest, as the handbook lists them in that order. It must be read before
  // it is erased from the list.
  finest->SetData(units.front(), news.contains(units.front()));
  ShowCountdown(units.front());
  units.erase(units.begin());
  std::ranges::stable_partition(units, DecorationSource::IsJump);
  others.Show(std::move(units), [news](DecorativeIllustrationsInfoItem& cell, int unitId) {
    cell.SetData(unitId, news.contains(unitId));
  });
}

void DecorativeIllustrationsInfoDialog::ShowCountdown(int unitId) {
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  // A unit without an end time has 0 here, which is never later than now, so it gets no countdown.
  const bool ends = unit && unit->endTime > DateUtil::NewDate();
  countdown->object->SetActive(ends);
  if (ends) countdown->Until(unit->endTime, [this] { countdown->object->SetActive(false); });
}

}  // namespace game
