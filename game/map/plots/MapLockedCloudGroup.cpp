#include "game/map/plots/MapLockedCloudGroup.h"

#include "engine/core/EventBus.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "game/art/ModelView.h"
#include "game/art/kit/Dice.h"
#include "game/map/plots/MapLockModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr std::string_view kConfig = "MapCloudConfig.json";
// Clear of the treetops, or they would cut it into splinters.
constexpr float kAbovePlot = 4.9f;
// From a cloud's middle to the edge of what it counts as below it: not as far as the next plot.
constexpr float kReach = 1.4f * 1.2f;

// Up there it hides what lies so far behind: plots nearer to the player's land have none.
constexpr float kClear = 12;  // units from the land to the plot's middle

struct Clouds {
  std::map<std::string, MapLockCloud*> byName;
  bool haveChanged = true;  // since they last drew back
};
std::map<std::string, MapLockCloud*>& Registry() { return Run::Get<Clouds>().byName; }

Vec3 MiddleOf(const CellRect& cells) {
  return (GridUtil::GetCellPositionFromGridCellIndex(cells.min) +
          GridUtil::GetCellPositionFromGridCellIndex(cells.max)) /
         2.f;
}

// From the edge of that ground, whichever way is longer.
float DistanceTo(const CellRect& ground, Vec3 place) {
  const Vec3 half = Vec3(ground.max - ground.min + 1) * (GridUtil::kCellSize / 2);
  const Vec3 apart = glm::abs(place - MiddleOf(ground)) - half;
  return std::max(apart.x, apart.z);
}

}  // namespace

void MapLockCloud::Awake() { Registry()[std::string(object->name)] = this; }

void MapLockCloud::OnDestroy() {
  if (Clouds* clouds = Run::Find<Clouds>())
    std::erase_if(clouds->byName, [this](const auto& entry) { return entry.second == this; });
}

void MapLockCloud::OnShortClickEvent() {
  const auto& sites = GameManager::MapLockModule().unlockPrefabs;
  if (const auto site = sites.find(plotId); site != sites.end() && site->second) site->second->OnShortClick();
}

TestMapLockedCloudData MapLockCloud::GetConfigData() const {
  TestMapLockedCloudData data{std::string(object->name)};
  LogInfo("---云{} {}", data.id, 2 * kReach);
  for (const auto& [plotId, site] : GameManager::MapLockModule().unlockPrefabs) {
    if (!site) continue;
    const Vec3 apart = glm::abs(site->object->Position() - object->Position());
    if (std::max(apart.x, apart.z) > kReach + MapConstruction::kSide / 2) continue;
    LogInfo("---{}", plotId);
    data.mapIdList.push_back(std::to_string(plotId));
  }
  return data;
}

void MapLockedCloudGroup::Awake() {
  if (const std::string error =
          FromJson(Files::BuiltIn(kConfig).value_or(""), mapLockedCloudConfigDic_, kConfig);
      !error.empty())
    LogError("{}", error);
  subscriptions_ += Subscribe<DisableCloud>([this](const DisableCloud& event) { OperatorCloud(event); });

  // A cloud that several plots share hangs over the first of them.
  for (const UnlockedPlotData& plot : GameManager::MapLockModule().GetUnlockedPlotData()) {
    for (const std::string& name : mapLockedCloudConfigDic_[std::to_string(plot.id)]) {
      if (object->Find(name)) continue;
      Object* cloud = ModelView::Make("land_cloud", object, plot.id);
      cloud->name = name;
      Dice dice(name);
      cloud->SetLocalRotation(FromEuler({0, dice.Between(0, 360), 0}));
      cloud->SetPosition(MiddleOf(MapLockModule::PlotCells(plot.id)) +
                         Vec3(dice.Around(0.3f), kAbovePlot, dice.Around(0.3f)));
      cloud->Get<ModelView>()->SetLook({.castsShadow = false});
      cloud->Add<MapLockCloud>()->plotId = plot.id;
      const Bounds size = cloud->Get<ModelView>()->Size();
      cloud->Add<BoxCollider>(size.Size(), size.Center())->isTrigger = true;
    }
  }
}

// Where no cloud is left, land is the player's or soon will be.
void MapLockedCloudGroup::Update() {
  if (!std::exchange(Run::Get<Clouds>().haveChanged, false)) return;
  std::vector<CellRect> land{MapLockModule::kStart};
  for (const MapLockCloud* cloud : GetMapLockedCloud())
    if (!cloud->object->Active()) land.push_back(MapLockModule::PlotCells(cloud->plotId));
  for (MapLockCloud* cloud : GetMapLockedCloud()) {
    const Vec3 middle = MiddleOf(MapLockModule::PlotCells(cloud->plotId));
    const bool isFar = std::ranges::all_of(
        land, [&](const CellRect& ground) { return DistanceTo(ground, middle) > kClear; });
    cloud->object->SetLocalScale(isFar);
  }
}

void MapLockedCloudGroup::OperatorCloud(const DisableCloud& event) {
  const auto entry = mapLockedCloudConfigDic_.find(event.mapId);
  if (entry == mapLockedCloudConfigDic_.end()) return;
  for (const std::string& name : entry->second) {
    if (const auto* cloud = FindValue(Registry(), name)) (*cloud)->object->SetActive(false);
  }
  Run::Get<Clouds>().haveChanged = true;
}

void MapLockedCloudGroup::OperatorAllCloud(bool isOn) {
  for (MapLockCloud* cloud : GetMapLockedCloud()) cloud->object->SetActive(isOn);
  Run::Get<Clouds>().haveChanged = true;
}

std::vector<MapLockCloud*> MapLockedCloudGroup::GetMapLockedCloud() {
  std::vector<MapLockCloud*> clouds;
  for (const auto& [name, cloud] : Registry()) clouds.push_back(cloud);
  return clouds;
}

void MapLockedCloudGroup::SendOperatorCloudEvent(std::string mapId) {
  Publish(DisableCloud{std::move(mapId)});
}

}  // namespace game
