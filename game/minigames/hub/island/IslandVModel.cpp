/*
 * Keeps the books of the island: what stands at which place, how many things cover each cell, and
 * which areas are open or under a cloud. A visit begins with SetNext; IfInitCurrentIsland then
 * empties the books if the event is a new one. Constructions and covered cells have to change
 * together, or IfCanPlace would judge by cells that are long free or taken. A repaired thing moves
 * from constructions_ to rollback_, from where RollbackConstruction can put it back.
 */
#include "game/minigames/hub/island/IslandVModel.h"

#include "engine/animation/Tween.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ActivityConfig.h"
#include "game/minigames/hub/island/IslandConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/rules/CantClickGridInfo.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// The height is dropped, so cells above one another count as the same.
std::pair<int, int> KeyOf(IVec3 cell) { return {cell.x, cell.z}; }

}  // namespace

std::vector<int> ComMultiplySourceProvider::GetAllowedMultipliers(int power) const {
  const auto& rows =
      GameManager::ConfigModule().newConfigTable.activityConfigData->isLandEnergyConfig.energyRecommend;
  for (const EnergyRecommend& row : rows) {
    // The end is exclusive: with rows 0 to 50 and 50 to -1, a power of 50 gets the second. A
    // negative end fits any power, whatever the start, and so hides the rows after it.
    const bool fits = row.end < 0 || (row.start <= power && power < row.end);
    if (fits && !row.recommendMultiply.empty()) return row.recommendMultiply;
  }
  // There is still a choice when no row fits.
  return {1};
}

bool IslandVModel::IfInitCurrentIsland() {
  if (model.activityId == model.curActivityId) return false;
  // This empties the books without calling Destroy on the things.
  constructions_.clear();
  rollback_.clear();
  areas_.clear();
  covered_.clear();
  // Area 0 is open from the start.
  unlockedAreaId = {0};
  conversationOverIds.clear();
  // From now on the call returns false until SetNext names another event.
  model.curActivityId = model.activityId;
  return true;
}

void IslandVModel::SetNext(int activityId, int islandId) {
  // Within one event the goods are kept, as the scene built from them is kept too.
  if (activityId != model.curActivityId) model.goods.clear();
  model.activityId = activityId;
  model.currentIslandId = islandId;
  // Makes IslandTasks::TaskModuleStart wait for the server's news of this visit.
  getPushIsLandInfo = false;
}

bool IslandVModel::IsCollected(int id) const {
  return std::ranges::count(model.goods, id, &IslandGoodInfo::id) > 0;
}

// --- What stands there ---

IslandConstruction* IslandVModel::GetConstruction(int id) const {
  const auto found = constructions_.find(id);
  return found == constructions_.end() ? nullptr : found->second.construction.Get();
}

// The list is a copy, so callers may filter it. Entries whose object has gone are left out.
std::vector<IslandConstruction*> IslandVModel::GetConstructions() const {
  std::vector<IslandConstruction*> all;
  for (const auto& [id, thing] : constructions_)
    if (thing.construction) all.push_back(thing.construction.Get());
  return all;
}

void IslandVModel::Cover(Thing& thing, int id) {
  // The cells are kept with the thing, so that Uncover takes back exactly what was counted here.
  thing.cells = IslandConfig::GetGirdPosListById(id);
  for (const IVec3 cell : thing.cells) ++covered_[KeyOf(cell)];
}

void IslandVModel::Uncover(const Thing& thing) {
  // Two things on one cell count 2: after the first leaves it is still covered, after the second
  // the entry goes. It has to be erased, because IfCanPlace asks whether the key exists.
  for (const IVec3 cell : thing.cells)
    if (--covered_[KeyOf(cell)] <= 0) covered_.erase(KeyOf(cell));
}

void IslandVModel::AddConstruction(int id, IslandConstruction& construction) {
  // Whatever stood at this place goes first, or its cells would stay counted.
  RemoveConstruction(id);
  Cover(constructions_[id] = {&construction}, id);
  const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(id);
  // A thing in a closed area stays hidden until RemoveArea shows it. One without a layout entry is
  // shown at once.
  construction.object->SetActive(!place || IsUnlocked(place->areaId));
}

void IslandVModel::RemoveConstruction(int id) {
  // The entry is taken out before Destroy runs, so the books no longer name a thing that is going.
  auto removed = constructions_.extract(id);
  if (!removed) return;
  Uncover(removed.mapped());
  if (removed.mapped().construction) removed.mapped().construction->Destroy();
}

void IslandVModel::UnlockConstruction(int id) {
  // Has to come first: it finds the thing through constructions_, which the next step takes it out
  // of.
  ChangeConstructionState(id);
  auto repaired = constructions_.extract(id);
  if (!repaired) return;
  Uncover(repaired.mapped());
  // The object stays in the scene; only its place and cells are given up.
  rollback_.insert_or_assign(id, repaired.mapped());
}

void IslandVModel::ChangeConstructionState(int id) {
  if (IslandConstruction* construction = GetConstruction(id)) construction->ChangeState();
}

void IslandVModel::RollbackConstruction(int id) {
  // Taking the entry out means that one repair can be rolled back once.
  auto refused = rollback_.extract(id);
  if (!refused || !refused.mapped().construction) return;
  refused.mapped().construction->RollbackState();
  Cover(constructions_[id] = refused.mapped(), id);
}

bool IslandVModel::IfCanPlace(int id) const {
  // A place with no surrounding cells counts as hemmed in.
  return std::ranges::any_of(IslandConfig::GetSurroundingTiles(IslandConfig::GetGirdPosListById(id)),
                             [&](IVec3 cell) { return !covered_.contains(KeyOf(cell)); });
}

// --- Areas ---

const std::vector<int>& IslandVModel::GetUnlockAreaId() {
  for (const IslandGoodInfo& good : model.goods) {
    // Areas that are known already are skipped, so repeated calls add no duplicates.
    if (const int area = GetUnlockAreaId(good.id); area != 0 && !IsUnlocked(area))
      unlockedAreaId.push_back(area);
  }
  return unlockedAreaId;
}

int IslandVModel::GetUnlockAreaId(int id) {
  const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(id);
  return place ? place->unlockArea : 0;
}

bool IslandVModel::IsUnlocked(int areaId) const { return std::ranges::count(unlockedAreaId, areaId) > 0; }

std::vector<Object*> IslandVModel::ThingsIn(int areaId) const {
  std::vector<Object*> things;
  for (const IslandConstruction* thing : GetConstructions()) {
    const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(thing->id);
    if (place && place->areaId == areaId) things.push_back(thing->object);
  }
  return things;
}

void IslandVModel::AddArea(int areaId, Object& cloud) {
  // The last one hasn't lifted yet, when the server refuses what has opened the area.
  if (const Ref<Object> last = std::exchange(areas_[areaId], &cloud)) last->Destroy();
  // Hidden here too, for things that were added before the cloud.
  for (Object* thing : ThingsIn(areaId)) thing->SetActive(false);
}

void IslandVModel::RemoveArea(int areaId) {
  constexpr float kSeconds = 2, kGrow = 0.6f;
  for (Object* thing : ThingsIn(areaId)) {
    thing->SetActive(true);
    // Starts from nothing, so that the things pop up while the cloud shrinks.
    thing->SetLocalScale(0);
    Tween::Scale(thing, 1, kGrow, {.ease = Ease::OutBack});
  }
  // Out of areas_ at once, so DistanceToClouds ignores a cloud that is still shrinking.
  const auto cloud = areas_.extract(areaId);
  if (!cloud || !cloud.mapped()) return;
  // Holds its own reference and tests it, as the object may be gone before the two seconds are
  // over.
  const auto destroy = [cloud = cloud.mapped()] {
    if (cloud) cloud->Destroy();
  };
  // Slowly at first: the view is still on its way there.
  lifting_ =
      Tween::Scale(cloud.mapped().Get(), 0, kSeconds, {.ease = Ease::InQuad, .onComplete = destroy});
}

float IslandVModel::DistanceToClouds(Vec3 place) const {
  // Without clouds the result stays infinite. Otherwise height is ignored: 3 along x and 4 along z
  // make 5, however high the puff floats.
  float nearest = INFINITY;
  for (const auto& [area, cloud] : areas_) {
    if (!cloud) continue;
    for (const Object* puff : cloud->Children()) {
      const Vec3 way = puff->Position() - place;
      nearest = std::min(nearest, glm::length(Vec2(way.x, way.z)));
    }
  }
  return nearest;
}

void IslandVModel::LoadUnPlaceableMap() {
  // Cleared first, so a missing or unreadable file leaves an empty list.
  unplacedMapOrigin.clear();
  CantClickGridInfo cells;
  const std::optional<std::string> text = Files::BuiltIn(CantClickGridInfo::kOfIsland);
  if (text && FromJson(*text, cells, CantClickGridInfo::kOfIsland).empty())
    for (const UnplacedCell& cell : cells.list) unplacedMapOrigin.emplace_back(cell.x, 0, cell.z);
}

// --- Multiples ---

int IslandVModel::GetMultiply(int islandId) const { return ValueOr(multiplies_, islandId, 1); }

std::vector<int> IslandVModel::GetSelectMultiplyList(int power) const {
  // The lists are joined in the order of the sources; a multiple that two of them allow appears
  // twice.
  std::vector<int> all;
  for (const auto& source : sources_) {
    const std::vector<int> allowed = source->GetAllowedMultipliers(power);
    all.insert(all.end(), allowed.begin(), allowed.end());
  }
  return all;
}

void IslandVModel::AddMultiplySourceProvider(std::shared_ptr<IMultiplySourceProvider> source) {
  // Compares pointers: the same source is added once, but two equal ones both count.
  if (std::ranges::count(sources_, source) == 0) sources_.push_back(std::move(source));
}

}  // namespace game
