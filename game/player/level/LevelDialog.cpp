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
  unitId_ = unitId;
  const int had = BuildingInfo::GetBuildNumberForLevel(unitId, before);
  more->object->SetActive(had > 0);
  more->Set(fmt::format("+{}", BuildingInfo::GetBuildNumberForLevel(unitId, level) - had));
  icon->sprite = ItemArt::GetItemSprite(unitId);
  itemName->Set(ItemInfo::GetNameByUnitId(unitId));
}
void UnlockItem::TurnOver(float delay) {
  back->SetActive(true);
  Tween::Chain(
      object, {Tween::Pause(delay), Tween::Scale(object, Vec3(0.02f, 1.1f, 1), 0.15f, {.ease = Ease::InSine}),
               Tween::Call([this] { back->SetActive(false); }),
               Tween::Scale(object, 1, 0.3f, {.ease = Ease::OutBack})});
}

void UnlockItem::Awake() {
  cell->onClick.Add([this] { CommonBaseBubble::Open<CommonItemBubble>(*cell->object, unitId_); });
}

void LevelDialog::ShowStart() {
  const int now = GameManager::PlayerData().Level();
  title->Set(LanguageHelper::Format("level_leveldetail_title", now));
  level->Set(std::to_string(now));
  exp->value = LevelInfo::BarValue(now, GameManager::PlayerData().Exp());
  exp->text = LevelInfo::BarText(now, GameManager::PlayerData().Exp());
  ShowUnlocks(now + 1);
  if (LevelInfo::IsHighest()) ShowWhatStillGrows();
}

void LevelDialog::ShowUnlocks(int next) {
  nextLevel->Set(LanguageHelper::Format("level_leveldetail_content", next));
  std::vector<int> ids;
  LevelModule::AddGridItems(ids, next);
  if (std::ssize(ids) <= unlocks->columns) {  // the second row isn't needed
    const Vec2 row(0, unlocks->cell.y + unlocks->spacing.y);
    for (Box* box : {Box::Of(object), &unlocks->GetBox()}) box->SetSizeDelta(box->SizeDelta() - row);
  }
  unlocks.Show(std::move(ids), [next](UnlockItem& cell, int id) { cell.SetData(id, next - 1, next); });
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
      const CareerMasterModule::Standing standing = careers.CheckCareerMasterInfo(item);
      if (!standing.isMax)
        growing.emplace_back(1 - float(standing.count) / float(std::max(standing.need, 1)), item);
    }
  std::ranges::sort(growing);
  growing.resize(std::min(growing.size(), size_t(masteries->columns)));
  masteries.Show(std::move(growing), &std::pair<float, int>::second,
                 [](CareerMasterItem& cell, const auto& mastery) { cell.RefreshItemView(mastery.second); });
}

}  // namespace game
