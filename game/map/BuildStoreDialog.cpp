/*
 * Lists one category of buildings with price, lock and badge, and starts building the one that is
 * tapped. Opening the store and switching a tab or decoration filter all lead to InitStoreSubData,
 * which gets the ids from Units, fills the rows and scrolls to the most useful one. Rows that show
 * a badge report back through AddReadRedData, and the ids gathered in seen_ lose their new mark
 * when the dialog closes. A tap on a row closes the dialogs and goes on to RoadEdit for roads or
 * to BuildManager for the rest.
 */
#include "game/map/BuildStoreDialog.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/config/LanguageHelper.h"
#include "game/home/TheUI.h"
#include "game/map/BuildDataManager.h"
#include "game/map/BuildManager.h"
#include "game/map/RoadEdit.h"
#include "game/map/UserResourceManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemInfo.h"
#include "game/player/LevelInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(BuildStoreRow)
VIEW(BuildStoreDialog, UI::Dialog, "Store/Prefabs/BuildStoreDialog")

namespace {

// Units drops these whatever their configuration says.
constexpr int kNeverListed[] = {2705, 2805, 2905, 3005, 3105};

BuildRedPoint& News() { return GameManager::UnlockControlModule().buildRedPoint; }

template <class List>
bool Has(const List& list, int id) {
  return std::ranges::find(list, id) != std::end(list);
}

std::string TitleOf(BuildingType type) {
  // The text keys count from 1, the enum's values from 0: value 0 has the key building_2title1.
  return LanguageHelper::Text(fmt::format("building_2title{}", int(type) + 1));
}

// Only sold for a time, and whether that is now.
bool IsTimed(const BuildingConfData& unit) { return unit.startTime != 0 && unit.endTime != 0; }
bool IsOnSale(const BuildingConfData& unit) {
  const int64_t now = DateUtil::NewDate();
  // Both ends count as on sale. A unit with both times 0 is not on sale by this test, which the
  // sorting in Units relies on.
  return unit.startTime <= now && now <= unit.endTime;
}

int Copies(int unitId) {
  const UserResourceManager& units = GameManager::UserResourceManager();
  // With 5 standing, 2 of them counted by GetUnlockAreaBuildNum, and 4 allowed, the row reads 3/4.
  return units.GetBuildNum(unitId) - units.GetUnlockAreaBuildNum(unitId);
}

// The player's level that the next copy takes; 0 when that is reached.
int LockLevel(int unitId) {
  const int level = GameManager::PlayerData().Level();
  if (BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Garnish) {
    // A decoration has one level for all its copies, so the number of the next copy plays no part.
    // If it needs 12, a player at 10 gets 12 and a player at 12 gets 0.
    const int needed = BuildingInfo::GetBuildLevelById(unitId);
    return needed > level ? needed : 0;
  }
  const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  int needed = 0;
  for (const UnlockCondition& condition : BuildingInfo::GetBuildConditionById(unitId, number)) {
    // Only conditions on the player's level lock a row here; other kinds are passed over. At level
    // 10 a condition of 10 is met and one of 12 gives 12.
    if (condition.condType == 1 && TypeOfItem(condition.id) == ItemType::Level && condition.num > level)
      needed = condition.num;
  }
  return needed;
}

// "<color=…>20</color>" for what the player can't pay.
std::string Amount(const ItemConf& cost) {
  const std::string text = ItemInfo::GetItemCount(cost.num);
  return GameManager::PlayerData().GetItemNum(cost.id) < cost.num ? "<color=#D13803>" + text + "</color>"
                                                                  : text;
}

}  // namespace

// --- A row ---

void BuildStoreRow::Awake() {
  back->onClick.Add([this] { Build(); });
}

void BuildStoreRow::UpdateView(int unitId, BuildStoreDialog& store) {
  unitId_ = unitId;
  const UserResourceManager& units = GameManager::UserResourceManager();
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  const int next = units.GetNextBuildNumOrMax(unitId), allowed = BuildingInfo::GetBuildNumberForLevel(unitId);
  const int lockLevel = LockLevel(unitId);
  // The limit on copies never locks a decoration.
  const bool isFull = type != BuildingType::Garnish && units.IsBuildExceedsNumLimit(unitId);
  // A decoration that the player has in store can be placed out of season too, so only those with
  // none stored are held back.
  const bool isOffSeason = type == BuildingType::Garnish && !BuildingInfo::CheckGarnishActivityTime(unitId) &&
                           GameManager::PlayerData().GetBuildTakeInNum(unitId) == 0;
  const bool isLocked = lockLevel > 0 || isFull || isOffSeason;

  object->name = BuildingInfo::GetBuildNameById(unitId);
  icon->sprite = ItemArt::GetItemSprite(unitId);
  icon->color = Color{1, 1, 1, isLocked ? 0.45f : 1};
  name->Set(ItemInfo::GetNameByUnitId(unitId));
  number->Set(allowed == 0 ? "" : fmt::format("{}/{}", Copies(unitId), allowed));
  back->interactable = !isLocked;
  unlock->Set(lockLevel > 0 ? LanguageHelper::Format("building_unlocklevel", lockLevel)
              : isOffSeason ? LanguageHelper::Text("festival_special")
                            : "");
  npcRestrict->SetActive(!units.BuildNpcRestrict(unitId, false));
  // A building that is locked only because its limit is reached still shows its price; a missing
  // level or the wrong season hides it.
  const bool showsCosts = lockLevel == 0 && !isOffSeason;
  for (const auto& part : {costIcon, otherIcon}) part->object->SetActive(showsCosts);
  for (const auto& part : {cost, otherCost}) part->object->SetActive(showsCosts);
  // Runs after both price parts were switched on, since ShowCosts may hide the second one again.
  if (showsCosts) ShowCosts(next);
  ShowPeople(next);

  // A locked row shows no badge and isn't reported as seen, so the building is still new once it
  // can be had.
  const bool isNew = News().GetUnitIsNewLock(unitId) && !isLocked;
  badge->SetActive(isNew);
  if (isNew) store.AddReadRedData(unitId);
}

void BuildStoreRow::ShowCosts(int number) {
  // A stored copy costs nothing to place, so the number in store takes the place of the price.
  if (const int stored = GameManager::PlayerData().GetBuildTakeInNum(unitId_); stored > 0) {
    costIcon->sprite = "Icon_Recycle";
    cost->Set(std::to_string(stored));
    otherIcon->object->SetActive(false);
    otherCost->object->SetActive(false);
    return;
  }
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostById(unitId_, number);
  // Without any cost the row shows a price of 0 coins rather than an empty place.
  const ItemConf first = costs.empty() ? ItemConf{kCoinKey, 0} : costs.front();
  costIcon->sprite = ItemArt::GetItemSprite(first.id);
  cost->Set(Amount(first));
  otherIcon->object->SetActive(costs.size() > 1);
  otherCost->object->SetActive(costs.size() > 1);
  // Keeps costs[1] within the list. The row has room for two costs, and further ones aren't shown.
  if (costs.size() < 2) return;
  otherIcon->sprite = ItemArt::GetItemSprite(costs[1].id);
  otherCost->Set(Amount(costs[1]));
}

void BuildStoreRow::ShowPeople(int number) {
  const int gives = BuildingInfo::GetBuildPopulation(unitId_, number);
  const int takes = BuildingInfo::GetBuildConditionPopulationById(unitId_, number);
  // A building that gives people shows that number with the icon; one that only needs them shows
  // the text alone. If it does both, what it gives wins.
  peopleIcon->object->SetActive(gives > 0);
  people->Set(gives > 0   ? LanguageHelper::Format("number", gives)
              : takes > 0 ? LanguageHelper::Format("need1", takes)
                          : "");
}

void BuildStoreRow::Build() const {
  News().SetBuildNotNewLock(unitId_);
  if (!BuildDataManager::CheckByUnitId(unitId_)) return;
  const int unitId = unitId_;  // the row goes with the store
  const bool isStored = GameManager::PlayerData().GetBuildTakeInNum(unitId) > 0;
  // Whatever is needed from the row has to be read above this line; below it only the local copies
  // are used.
  GameManager::UIModule().CloseAllDialogs();
  if (RoadEdit::IsFor(unitId)) return RoadEdit::ShowFrame(unitId);
  Run::Get<BuildManager>().StartBuilding(unitId, isStored ? BuildUseType::TakeIn : BuildUseType::Normal);
}

// --- The store ---

void BuildStoreDialog::ShowDialog() { GameManager::UIModule().ShowDialog<BuildStoreDialog>(); }
void BuildStoreDialog::ShowDialog(BuildingType type) {
  GameManager::UIModule().ShowDialog<BuildStoreDialog>(type);
}

void BuildStoreDialog::Awake() {
  closeBtn->onClick.Add([this] { Close(); });
  for (size_t i = 0; i < tab.size(); ++i) {
    tab[i]->text = TitleOf(kTabs[i]);
    // Filling the dialog sets the toggles from code, and isFilling_ keeps that from starting
    // another fill. A switch of tabs turns one off and one on, and only the one going on counts.
    tab[i]->onChanged.Add([this, i](bool on) {
      if (on && !isFilling_) InitStoreSubData(kTabs[i], GarnishType::All);
    });
  }
  for (size_t i = 0; i < garnishType.size(); ++i) {
    garnishIcon[i]->sprite = ItemArt::GetGarnishTypeSprite(GarnishType(i));
    garnishType[i]->onChanged.Add([this, i](bool on) {
      if (on && !isFilling_) InitStoreSubData(BuildingType::Garnish, GarnishType(i));
    });
  }
  subscriptions_ += Subscribe<BuildNewLockEvent>([this](const BuildNewLockEvent&) { ShowBadges(); });
}

void BuildStoreDialog::ShowStart() {
  UI::Dialog::ShowStart();
  // Null when the store was opened without a category.
  const auto* wanted = Context<BuildingType>();
  InitStoreSubData(wanted ? *wanted : DefaultCategory(), GarnishType::All);
  ShowBadges();
}

void BuildStoreDialog::CloseStart() {
  UI::Dialog::CloseStart();
  // The marks go only at closing, so that badges don't vanish while the player is still looking
  // around. The exchange leaves seen_ empty for the next time.
  for (const int unitId : std::exchange(seen_, {})) News().SetBuildNotNewLock(unitId);
}

void BuildStoreDialog::ShowBadges() {
  for (size_t i = 0; i < tab.size(); ++i) tabBadge[i]->SetActive(News().GetUnitGroupIsNewLock(kTabs[i]));
}

BuildingType BuildStoreDialog::DefaultCategory() {
  const std::vector<int> units = BuildingInfo::GetCanBuildAllBuildList(LevelInfo::GetUnLockAllBuild());
  // The order here is the order of preference: with both a Factory and a Tenement available,
  // Factory wins. Decorations are never the default.
  for (const BuildingType type : {BuildingType::Till, BuildingType::Factory, BuildingType::Community,
                                  BuildingType::Tenement, BuildingType::Special}) {
    if (std::ranges::find(units, type, &BuildDataManager::GetBuildTypeByUnitId) != units.end()) return type;
  }
  return BuildingType::Factory;
}

std::vector<int> BuildStoreDialog::Units(BuildingType type, GarnishType garnishType) {
  std::vector<const BuildingConfData*> units = BuildingInfo::GetBuildsOfType(type);
  std::erase_if(units, [&](const BuildingConfData* unit) {
    if (Has(kNeverListed, unit->id) || unit->isShow == BuildOpenType::Close) return true;
    // Roads are exempt from the check for a sprite and prefab.
    if (!RoadEdit::IsFor(unit->id) && !ItemArt::IfExistSpriteAndPrefab(unit->id)) return true;
    if (type != BuildingType::Garnish || garnishType == GarnishType::All) return false;
    // Owned filters by what is in store, the other filters by the unit's own type.
    return garnishType == GarnishType::Owned ? GameManager::PlayerData().GetBuildTakeInNum(unit->id) == 0
                                             : unit->garnishType != garnishType;
  });
  // False sorts before true, so roads come first, then timed units on sale now, then those without
  // times (not on sale, not timed), and last the timed ones out of season. Being stable, the sort
  // keeps the configured order within each group.
  std::ranges::stable_sort(units, {}, [](const BuildingConfData* unit) {
    return std::tuple(!BuildDataManager::IsTypeIsRoad(unit->id), !IsOnSale(*unit), IsTimed(*unit));
  });
  std::vector<int> ids;
  for (const BuildingConfData* unit : units) ids.push_back(unit->id);
  return ids;
}

void BuildStoreDialog::InitStoreSubData(BuildingType type, GarnishType shown) {
  isFilling_ = true;
  for (size_t i = 0; i < tab.size(); ++i) tab[i]->Set(kTabs[i] == type);
  for (size_t i = 0; i < garnishType.size(); ++i) garnishType[i]->Set(GarnishType(i) == shown);
  isFilling_ = false;
  const bool isGarnish = type == BuildingType::Garnish;
  garnishTypes->SetActive(isGarnish);
  title->Set(TitleOf(type));

  const std::vector<int> units = Units(type, shown);
  nothing->object->SetActive(units.empty());
  // UpdateView also adds to seen_, so showing a category is what marks its new buildings as seen.
  rows.Show(units, [this](BuildStoreRow& row, int unitId) { row.UpdateView(unitId, *this); });
  // What is new, else what can be had, else what comes next.
  auto first = std::ranges::find_if(units, [](int id) { return News().GetUnitIsNewLock(id); });
  if (first == units.end())
    first = std::ranges::find_if(units, [](int id) {
      return LockLevel(id) == 0 && !GameManager::UserResourceManager().IsBuildExceedsNumLimit(id);
    });
  if (first == units.end())
    first = std::ranges::find(units, GameManager::PlayerData().Level() + 1, LockLevel);
  // The last search looks for a building that unlocks at exactly the next level: 11 for a player
  // at 10. If that fails too, the list isn't scrolled.
  if (first != units.end()) rows->ScrollTo(static_cast<int>(first - units.begin()));
}

void BuildStoreDialog::AddReadRedData(int unitId) {
  // During the guide nothing is noted, so closing the store then leaves the marks in place. Rows
  // are refilled on each change of tab, hence the check for duplicates.
  if (!GameManager::GuideModule().IsInGuide() && !Has(seen_, unitId)) seen_.push_back(unitId);
}

}  // namespace game
