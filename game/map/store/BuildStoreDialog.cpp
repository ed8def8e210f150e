/*
 * Runs the store page: a choice of kind, from a tab, a group, a guide or the caller, ends in
 * InitStoreSubData, which sets the toggles, fetches the units, sizes the grid, scrolls to the most
 * useful unit and fills the rows. Filling a row also notes new units as seen. These notes are held
 * back until the player goes back or closes the store, and only then are they taken off the news.
 * Toggles set by code would start the same path again, so a flag mutes them meanwhile.
 */
#include "game/map/store/BuildStoreDialog.h"

#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigRows.h"
#include "game/map/BeautyTexts.h"
#include "game/map/UserResourceManager.h"
#include "game/map/store/BuildOffer.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/production/decorations/DecorativeIllustrationsDialog.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UILayerConst.h"

namespace game {

VIEW(BuildStoreDialog, UI::Dialog)

namespace {

// All but the last have a tab.
struct Category {
  // The table's order matters: the tabs are matched to it by index, and on a tie the earlier kind
  // is chosen.
  BuildingType type;
  size_t group;
};
constexpr Category kCategories[] = {{BuildingType::Till, 0},     {BuildingType::Factory, 0},
                                    {BuildingType::Special, 0},  {BuildingType::Community, 1},
                                    {BuildingType::Tenement, 1}, {BuildingType::Garnish, 2}};

// What a group opens on: what is new, which its badge has promised, else what can be built.
BuildingType FirstKind(size_t group) {
  // The lowest rank wins. Kinds of other groups get 3, behind even a kind of this group with
  // nothing to build, so the result stays in the group.
  const auto rank = [group](const Category& kind) {
    if (kind.group != group) return 3;
    if (NewBuildings().GetUnitGroupIsNewLock(kind.type)) return 0;
    return BuildOffer::HasOpen(kind.type) ? 1 : 2;
  };
  return std::ranges::min_element(kCategories, {}, rank)->type;
}

// Guides that lead a new player to a kind of buildings.
struct Guide {
  int id;
  BuildingType type;
};
constexpr Guide kGuides[] = {
    {207, BuildingType::Factory}, {215, BuildingType::Tenement}, {219, BuildingType::Till}};

const Guide* RunningGuide() {
  const auto guide =
      std::ranges::find(kGuides, int(GameManager::NewGuideModule().GetCurrentGuideType()), &Guide::id);
  return guide == std::end(kGuides) ? nullptr : guide;
}

// What a task leads to, else what is new, else what can be had, else what the next level brings.
int FirstInView(const std::vector<int>& units) {
  const TaskModule& tasks = GameManager::TaskModule();
  // While a guide runs, new units get no precedence, so they can't draw the list away from what
  // the guide is about.
  const bool isGuided = GameManager::GuideModule().IsInGuide() || RunningGuide();
  const auto rank = [&](int unitId) {
    if (tasks.IsTask(0) && tasks.arrowInfo == unitId) return 0;
    if (!isGuided && NewBuildings().GetUnitIsNewLock(unitId)) return 1;
    const BuildOffer offer(unitId);
    // Level 0 alone isn't enough: a kind at its final limit is full without waiting for a level,
    // and has nothing to offer.
    if (offer.level == 0 && offer.state != BuildOffer::State::Full) return 2;
    return offer.level == GameManager::PlayerData().Level() + 1 ? 3 : 4;
  };
  return static_cast<int>(std::ranges::min_element(units, {}, rank) - units.begin());
}

}  // namespace

void BuildStoreDialog::ShowWhatIsOpen() {
  const auto open = std::ranges::find_if(kCategories, BuildOffer::HasOpen, &Category::type);
  ShowDialog(open == std::end(kCategories) ? std::nullopt : std::optional(open->type));
}

void BuildStoreDialog::ShowOwnDecorations() {
  // The context carries only a kind, so the store opens on all decorations first and is then
  // narrowed to the owned ones.
  if (auto* store = UI::Show<BuildStoreDialog>(BuildingType::Garnish))
    store->InitStoreSubData(BuildingType::Garnish, GarnishType::Owned);
}

void BuildStoreDialog::Awake() {
  returnBtn->onClick.Add([this] { OnClickReturnBtn(); });
  handBookUI->onClick.Add(DecorativeIllustrationsDialog::ShowDialog);
  for (size_t i = 0; i < group.size(); ++i) {
    group[i]->onChanged.Add([this, i](bool on) {
      // A toggle also reports when it goes off, as the old one does when another is chosen. Only
      // the one that goes on may fill the page.
      if (on && !isFilling_) InitStoreSubData(FirstKind(i), GarnishType::All);
    });
  }
  for (size_t i = 0; i < tab.size(); ++i) {
    tab[i]->text = LanguageHelper::Text(fmt::format("building_2title{}", int(kCategories[i].type) + 1));
    LeadTo(*tab[i], kCategories[i].type);
  }
  for (size_t i = 0; i < garnishType.size(); ++i) {
    garnishIcon[i]->sprite = ItemArt::GetGarnishTypeSprite(GarnishType(i));
    LeadTo(*garnishType[i], BuildingType::Garnish, GarnishType(i));
  }
  handBookRedPointUI->Follow([] {
    return Waiting{.toCollect = GameManager::DecorationHandbookInfoModule().IsHaveRedDot(), .isDot = true};
  });
  Listen<PlayerDataChangeEvent>([this] { Refresh(); });  // what can be paid for
  // The tutorial points at a row, which has to stay where it is.
  Listen<EventGuideStart>([this] { rows->vertical = false; });
  Listen<EventGuideEnd>([this] { rows->vertical = true; });
}

void BuildStoreDialog::LeadTo(Toggle& toggle, BuildingType type, GarnishType shown) {
  toggle.onChanged.Add([this, type, shown](bool on) {
    if (on && !isFilling_) InitStoreSubData(type, shown);
  });
}

void BuildStoreDialog::ShowStart() {
  // Has to come before the page is filled, which puts out the badges of the kind it opens on. The
  // other way round they would be lit again.
  ShowBadges();
  const Guide* guide = RunningGuide();
  // What the caller asked for goes before a running guide, and a guide before the default.
  InitStoreSubData(dialogContext ? *dialogContext
                   : guide       ? guide->type
                                 : BuildOffer::DefaultCategory(),
                   GarnishType::All);
  handBookUI->object->SetActive(IsOpen(UnlockModuleType::DecorativeIllustrations));
  BindCounters();
}

void BuildStoreDialog::BindCounters() {
  subscriptions_ += PlayerUI::ShowCrystal();
  using enum ResourceNumberBarType;
  for (const auto& [kind, type] : {std::pair(CoinBar, ShopItemType::Gold),
                                   {DiamondBar, ShopItemType::Gem},
                                   {CrystalBar, ShopItemType::Crystal}}) {
    ResourceBarBase* counter = Run::Get<ResourceAnimController>().GetResourceBar(kind);
    if (!counter) continue;
    // An invisible button laid over the whole counter, with a canvas of its own to take touches at
    // the level of the bars.
    Box* area = Box::Create("shop", counter->object);
    area->Stretch();
    area->object->Add<Canvas>()->touchOrder = UILayerConst::Bars;
    auto* button = area->object->Add<Button>();
    button->skin.clear();
    button->onClick.Add([type] { RechargeStoreDialog::ShowDialog(false, type); });
    // The buttons belong to the counters and not to this dialog, so they wouldn't go with it.
    // CloseStart needs these references to remove them.
    overCounters_.emplace_back(area->object);
  }
}

// Only the rows are brought up to date. The order, the tabs and the scroll position stay, so the
// list doesn't jump when the player's data changes.
void BuildStoreDialog::Refresh() { rows->Refresh(); }

void BuildStoreDialog::CloseStart() {
  ClearReadRedData();
  for (const Ref<Object>& button : overCounters_) {
    if (button) button->Destroy();
  }
}

void BuildStoreDialog::OnClickReturnBtn() {
  ClearReadRedData();
  InitStoreSubData(BuildOffer::DefaultCategory(), GarnishType::All);
}

void BuildStoreDialog::ClearReadRedData() {
  // The list is emptied before the loop, so each unit is reported once even if this runs again on
  // closing.
  for (const int unitId : std::exchange(seen_, {})) NewBuildings().SetBuildNotNewLock(unitId);
}

void BuildStoreDialog::InitStoreSubData(BuildingType type, GarnishType shown) {
  // Goes first because it sets the title to the name of the decoration type, which LeadWithBeauty
  // may replace with the next gift.
  ShowTabs(type, shown);
  std::vector<int> units = BuildOffer::Units(type, shown);
  ways_.clear();
  if (type == BuildingType::Garnish && shown == GarnishType::All) LeadWithBeauty(units);
  // Less than a line is shown larger: the page would be empty else.
  constexpr size_t kColumns = 4, kFewest = 3;
  // 2 units give 3 columns and a scale of 4/3; 10 units give 4 columns and a scale of 1.
  rows->columns = int(std::clamp(units.size(), kFewest, kColumns));
  Box& page = *Box::Of(rows->object);
  // The size is multiplied by the scale it had, which gives the room on screen. Otherwise the page
  // would shrink or grow with each change of category. A room of 1200 at a scale of 4/3 becomes a
  // size of 900, which covers 1200 again.
  const Vec2 room = page.Size() * rows->object->LocalScale().x;
  const float size = float(kColumns) / float(rows->columns);
  rows->object->SetLocalScale(size);
  page.SetSize(room / size);
  // The list gets its length and its place before the rows are made: a row that is shown counts as seen.
  const float line = float(FirstInView(units) / rows->columns) * (rows->cell.y + rows->spacing.y);
  rows->Show(static_cast<int>(units.size()), nullptr);
  rows->SetOffset({0, line});
  rows.Show(units, [this](BuildStoreRow& row, int unitId) { ShowRow(row, unitId); });
  nothing->object->SetActive(units.empty());
}

void BuildStoreDialog::LeadWithBeauty(std::vector<int>& units) {
  ways_ = BeautyWay::All();
  auto place = units.begin();
  for (const BeautyWay& way : ways_) {
    const auto unit = std::ranges::find(units, way.unitId);
    // Moves the unit to the next leading place and shifts those between by one, so the rest keep
    // their order: with d as the first way, a b c d becomes d a b c. This needs each way to be in
    // the list and to come once. BeautyWay::All picks from this same listing and drops repeats.
    std::rotate(place++, unit, unit + 1);
  }
  if (!ways_.empty())
    garnishName->Set(BeautyTexts::NextGift(GameManager::UserResourceManager().GetDecorScore()));
}

void BuildStoreDialog::ShowTabs(BuildingType type, GarnishType shown) {
  const auto category = std::ranges::find(kCategories, type, &Category::type);
  if (category == std::end(kCategories)) return;
  isFilling_ = true;
  group[category->group]->Set(true);
  // The group's badge goes even if another of its kinds is still new; that one keeps the badge on
  // its own tab.
  groupBadge[category->group]->SetActive(false);
  for (size_t i = 0; i < tab.size(); ++i) {
    tab[i]->object->SetActive(kCategories[i].group == category->group);
    // Decorations match none of the tabs, so for them this loop only hides tabs.
    if (kCategories[i].type != type) continue;
    tab[i]->Set(true);
    tabBadge[i]->SetActive(false);
  }
  garnishTypes->SetActive(type == BuildingType::Garnish);
  // There is a way back only from decorations, and only if it would lead somewhere else.
  returnBtn->object->SetActive(type == BuildingType::Garnish && BuildOffer::DefaultCategory() != type);
  garnishType[size_t(shown)]->Set(true);
  if (shown == GarnishType::Owned) ownedBadge->SetActive(false);
  garnishName->Set(LanguageHelper::Text(fmt::format("building_garnish{}", int(shown))));
  isFilling_ = false;
}

void BuildStoreDialog::ShowRow(BuildStoreRow& row, int unitId) {
  // Once the store is open, the player who turns to something else has left the guide.
  if (State() != UI::UIState::Showing && row.Unit() != unitId) {
    for (const Guide& guide : kGuides) GameManager::NewGuideModule().InterruptGuide(guide.id);
  }
  row.UpdateView(unitId);
  const BeautyWay* way = FindRow(ways_, &BeautyWay::unitId, unitId);
  // Rows are used again for other units, so the line has to be hidden as well as shown.
  row.way->object->SetActive(way);
  if (way) row.way->Set(LanguageHelper::Format(way->text, way->count));
  // Units shown during a guide aren't noted, and so are still new after it.
  if (NewBuildings().GetUnitIsNewLock(unitId) && !GameManager::GuideModule().IsInGuide() &&
      std::ranges::find(seen_, unitId) == seen_.end())
    seen_.push_back(unitId);
}

void BuildStoreDialog::ShowBadges() {
  // Several kinds share a group's badge. It is put out once here and then only lit, or a kind
  // without news would put out what an earlier one lit.
  for (const Part<Object>& badge : groupBadge) badge->SetActive(false);
  for (size_t i = 0; i < std::size(kCategories); ++i) {
    const bool hasNew = NewBuildings().GetUnitGroupIsNewLock(kCategories[i].type);
    if (hasNew) groupBadge[kCategories[i].group]->SetActive(true);
    // The last category has no tab, and its index would be past the end of the badges.
    if (i < tab.size()) tabBadge[i]->SetActive(hasNew);
  }
  // Stored decorations have a badge of their own, as the group's badge doesn't tell which choice
  // of decorations holds the new one.
  ownedBadge->SetActive(std::ranges::any_of(BuildOffer::Units(BuildingType::Garnish, GarnishType::Owned),
                                            [](int id) { return NewBuildings().GetUnitIsNewLock(id); }));
}

}  // namespace game
