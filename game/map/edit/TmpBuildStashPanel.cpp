/*
 * Shows what BatchEdit holds in its stash, and carries buildings between the list and the island.
 * Each change of the stash comes back through onStashChange and redraws the open tab, so code that
 * changes the stash needn't refresh the panel. A drag lives in carried_: Take or Update sets it,
 * and Update ends it when the finger lets go or leaves the panel.
 */
#include "game/map/edit/TmpBuildStashPanel.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/edit/BatchEdit.h"
#include "game/map/edit/BuildEdit.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Placing.h"

namespace game {

VIEW(BuildTypeItem, View)
VIEW(BuildItem, TakenFromList)
VIEW(TmpBuildStashPanel, View)

namespace {

constexpr auto& kTypes = BatchEdit::kTmpBuildingTypes;
constexpr std::string_view kTypeIcons[] = {"farmhouse", "school", "bakery", "cow", "garnish", "barn"};
// Icons and types are matched by index. This catches a differing count but not a differing order,
// so change both lists together.
static_assert(std::size(kTypeIcons) == kTypes.size());

}  // namespace

// --- An entry ---

void BuildItem::InitData(int buildId, int num) {
  buildId_ = buildId;
  icon->sprite = ItemArt::GetItemSprite(buildId);
  count->Set(std::to_string(num));
}

void BuildItem::OnPointerClick(const PointerEvent& event) {
  // Drags are left to Take and the panel's Update, so that one gesture doesn't also count as a
  // click.
  if (!event.dragging) object->GetInParent<BuildEdit>()->CreateBuildId(buildId_, {}, false);
}

// The panel does the rest.
void BuildItem::Take(const PointerEvent&) {
  object->GetInParent<TmpBuildStashPanel>()->SetBuildInfo(buildId_);
}

// --- The panel ---

Phrase TmpBuildStashPanel::NameOf(BuildingType type) {
  // The text keys count from 1, so the type with value 0 is named by building_2title1.
  return LanguageHelper::Text(fmt::format("building_2title{}", int(type) + 1));
}

void TmpBuildStashPanel::Awake() {
  for (size_t i = 0; i < kTypes.size(); ++i) {
    buildType[i]->typeIcon->sprite = kTypeIcons[i];
    buildType[i]->redPointUI->Follow(
        [type = kTypes[i]] { return Waiting{.toCollect = int(Run::Get<BatchEdit>().Stash(type).size())}; });
    buildType[i]->tab->onChanged.Add([this, type = kTypes[i]](bool on) {
      // curBuildingType_ is set before the toggle, so if switching the tab on in RefBuildTypeData
      // raises onChanged, this test keeps it from refreshing all over again.
      if (on && type != curBuildingType_) RefBuildDataByType(type);
    });
  }
  subscriptions_ += Run::Get<BatchEdit>().onStashChange.Subscribe([this] { RefBuildTypeData(); });
}

void TmpBuildStashPanel::ShowStart() {
  const auto first = std::ranges::find_if(
      kTypes, [](BuildingType type) { return !Run::Get<BatchEdit>().Stash(type).empty(); });
  // With an empty stash the tab that was last open stays.
  RefBuildDataByType(first == kTypes.end() ? curBuildingType_ : *first);
}

void TmpBuildStashPanel::RefBuildDataByType(BuildingType type) {
  curBuildingType_ = type;
  RefBuildTypeData();
}

void TmpBuildStashPanel::RefBuildTypeData() {
  for (size_t i = 0; i < kTypes.size(); ++i) {
    if (kTypes[i] == curBuildingType_) buildType[i]->tab->Set(true);
  }
  typeName->Set(NameOf(curBuildingType_));
  RefBuildData();
}

// The building whose first copy came last leads.
void TmpBuildStashPanel::RefBuildData() {
  std::vector<int> ids;
  std::map<int, int> copies;
  for (const TmpBuildPanelData& entry : Run::Get<BatchEdit>().Stash(curBuildingType_)) {
    // A new key starts at 0, so only the first copy adds the id, at the front. Entries 7, 9, 7
    // give the ids 9, 7 with two copies of 7 and one of 9.
    if (copies[entry.buildId]++ == 0) ids.insert(ids.begin(), entry.buildId);
  }
  nothing->object->SetActive(ids.empty());
  buildList.Show(std::move(ids), [copies](BuildItem& cell, int id) { cell.InitData(id, copies.at(id)); });
}

// --- Carrying ---

void TmpBuildStashPanel::SetBuildInfo(int buildId) {
  carried_ = buildId;
  buildIcon->object->SetActive(buildId != 0);
  if (buildId == 0) return;
  buildIcon->sprite = ItemArt::GetItemSprite(buildId);
  // Moved at once, so that the icon doesn't appear where the last drag ended.
  Box::Of(buildIcon->object)->MoveTo(Run::Get<PlayerControlsMouse>().Position());
}

void TmpBuildStashPanel::Update() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // This comes first, so letting go over the panel merely ends the carrying and creates nothing on
  // the island.
  if (!pointer.IsHeld()) return SetBuildInfo(0);
  BuildEdit& frame = *object->GetInParent<BuildEdit>();
  const bool isInside = Box::Of(object)->Contains(pointer.Position());
  const Placing* held = frame.selectObject ? frame.selectObject->object->Get<Placing>() : nullptr;

  if (carried_ != 0 && isInside) {
    Box::Of(buildIcon->object)->MoveTo(pointer.Position());
  } else if (carried_ != 0) {
    frame.CreateBuildId(carried_, {}, true);
    // Back to 0 after the building is created, or the next frame would create another.
    SetBuildInfo(0);
  } else if (isInside && held && held->IsDragged()) {
    // The unit is read before the building is put away, while the selection is known to be there.
    SetBuildInfo(frame.selectObject->UnitId());
    frame.TmpStorageBuild();
  }
}

}  // namespace game
