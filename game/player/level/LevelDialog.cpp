/*
 * Fills the level dialog from the player's level, the config and the masteries. ShowStart sets the
 * title and the bar, then ShowUnlocks lists what the next level brings and decides whether
 * ShowAhead has room for later levels. At the highest level ShowWhatStillGrows runs last and puts
 * the masteries closest to their next step in place of the unlocks. UnlockItem is the cell of both
 * unlock lists.
 */
#include "game/player/level/LevelDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/CareerMasterModule.h"
#include "game/items/CommonItemBubble.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(UnlockItem, View)
VIEW(LevelDialog, UI::Dialog)

void UnlockItem::SetData(int unitId, int before, int level) {
  ShowUnit(unitId);
  // Only the gain is shown: 2 allowed before and 5 at the new level give "+3". With none before,
  // the unit is new and the number is hidden.
  const int had = BuildingInfo::GetBuildNumberForLevel(unitId, before);
  more->object->SetActive(had > 0);
  more->Set(fmt::format("+{}", BuildingInfo::GetBuildNumberForLevel(unitId, level) - had));
}
void UnlockItem::SetAhead(int unitId, int level) {
  ShowUnit(unitId);
  more->object->SetActive(true);
  more->Set(LanguageHelper::Format("level_lv", level));
}
void UnlockItem::ShowUnit(int unitId) {
  unitId_ = unitId;
  icon->sprite = ItemArt::GetItemSprite(unitId);
  itemName->Set(ItemInfo::GetNameByUnitId(unitId));
}
void UnlockItem::TurnOver(float delay) {
  back->SetActive(true);
  // After the pause the cell narrows to 2% of its width, and the back is hidden at that point,
  // where the change can hardly be seen. Then it springs open to full size with its front showing.
  Tween::Chain(
      object, {Tween::Pause(delay), Tween::Scale(object, Vec3(0.02f, 1.1f, 1), 0.15f, {.ease = Ease::InSine}),
               Tween::Call([this] { back->SetActive(false); }),
               Tween::Scale(object, 1, 0.3f, {.ease = Ease::OutBack})});
}

void UnlockItem::Awake() {
  // unitId_ is read at the tap, so a cell that is given another unit needs no new handler.
  cell->onClick.Add([this] { CommonBaseBubble::Open<CommonItemBubble>(*cell->object, unitId_); });
}

void LevelDialog::ShowStart() {
  const int now = GameManager::PlayerData().Level();
  title->Set(LanguageHelper::Format("level_leveldetail_title", now));
  level->Set(std::to_string(now));
  exp->value = LevelInfo::BarValue(now, GameManager::PlayerData().Exp());
  exp->text = LevelInfo::BarText(now, GameManager::PlayerData().Exp());
  ShowUnlocks(now + 1);
  // This has to come after ShowUnlocks, whose text it replaces and whose list it hides.
  if (LevelInfo::IsHighest()) ShowWhatStillGrows();
}

void LevelDialog::ShowUnlocks(int next) {
  nextLevel->Set(LanguageHelper::Format("level_leveldetail_content", next));
  std::vector<int> ids;
  LevelModule::AddGridItems(ids, next);
  // Where a level brings much, the next ones are near.
  const bool hasRoom = std::ssize(ids) <= unlocks->columns;
  // With 4 columns, up to 4 unlocks fill one row and leave room for later levels. A fifth starts a
  // second row, so 0 levels are asked for and ShowAhead hides its part.
  ShowAhead(next, hasRoom ? ahead->columns : 0);
  // With room but nothing to show ahead, the dialog gives up the height of one row. ShowAhead must
  // have run, since it sets whether the part is active. The new size is taken from the current
  // one, so a second run on the same dialog could shrink it again.
  if (hasRoom && !ahead->object->Active())
    Box::Of(object)->SetSizeDelta(Box::Of(object)->SizeDelta() - Vec2(0, ahead->cell.y));
  unlocks.Show(std::move(ids), [next](UnlockItem& cell, int id) { cell.SetData(id, next - 1, next); });
}

void LevelDialog::ShowAhead(int next, int levels) {
  std::vector<std::pair<int, int>> best;  // with their levels
  // From next 10 with 3 levels and a maximum of 12, this looks at 11 and 12 only. A level for
  // which GreatestOf gives 0 is left out, so the row may be shorter than asked for.
  for (int level = next + 1; level <= std::min(next + levels, LevelInfo::GetMaxLevel()); ++level)
    if (const int unitId = LevelModule::GreatestOf(level)) best.emplace_back(level, unitId);
  for (Object* part : {aheadTitle.Get(), ahead->object}) part->SetActive(!best.empty());
  ahead.Show(std::move(best), &std::pair<int, int>::second,
             [](UnlockItem& cell, const auto& one) { cell.SetAhead(one.second, one.first); });
}

void LevelDialog::ShowWhatStillGrows() {
  unlocks->object->SetActive(false);  // there are none, and it would lie over the others
  nextLevel->Set(LanguageHelper::Format("level_highest", GameManager::UserResourceManager().GetDecorScore()));
  const CareerMasterModule& careers = GameManager::CareerMasterModule();
  std::vector<std::pair<float, int>>
      growing;  // how much is missing to the next level of mastery, and of what
  for (const auto type :
       {CareerMasterType::Planting, CareerMasterType::FactoryProducts, CareerMasterType::AnimalProducts})
    for (const int item : CareerMasterModule::GetItemsOf(type)) {
      // A count of 30 out of 40 is stored as 0.25 missing. The lower bound of 1 keeps a need of 0
      // from dividing by zero, and finished masteries are left out.
      const CareerMasterModule::Standing standing = careers.CheckCareerMasterInfo(item);
      if (!standing.isMax)
        growing.emplace_back(1 - float(standing.count) / float(std::max(standing.need, 1)), item);
    }
  // Pairs sort by the missing share first and by item id where shares are equal, so the closest
  // masteries lead.
  std::ranges::sort(growing);
  // Cutting after the sort keeps the closest ones. The minimum matters because resize would
  // otherwise pad a short list with entries for item 0.
  growing.resize(std::min(growing.size(), size_t(masteries->columns)));
  masteries.Show(std::move(growing), &std::pair<float, int>::second,
                 [](CareerMasterItem& cell, const auto& mastery) { cell.RefreshItemView(mastery.second); });
}

}  // namespace game
