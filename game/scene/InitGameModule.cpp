/*
 * Runs the units that fill the home island one after another, in an order worked out from their
 * dependencies, and answers whether a cell lies in the camera's area. Start stops the earlier run,
 * sorts the units and launches InitGame, which looks at its stop token after each unit so that an
 * outdated run ends quietly. A unit that fails or takes too long is reported, and the loop goes on
 * unless a stop was requested.
 */
#include "game/scene/InitGameModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/TaskSource.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/rules/GridUtil.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/social/CropStealingModule.h"

namespace game {

void InitGameModule::Destroy() {
  Run::Get<Situation>().isInitBuild = isLoadCompleted = false;
  ClearIsland();
}

void InitGameModule::ClearIsland() {
  // The gift boxes go with the constructions.
  for (Object* parent : {spawnTransform.Get(), npcParent.Get(), mapSence.Get(), areaSence.Get(),
                         GameManager::RoadManager().roadFriendParent.Get(),
                         GameManager::AreaModule().areaFriendParent.Get()}) {
    if (parent) parent->Destroy();
  }
}

void InitGameModule::Start(std::vector<GameInitUnit> units) {
  session_.Stop();  // an earlier run that is still under way
  Forget(InitGame(TopoSort(std::move(units)), session_.Token()));
}

Task<> InitGameModule::InitGame(std::vector<GameInitUnit> units, std::stop_token stop) {
  const Clock& clock = Run::Get<Clock>();
  isLoadCompleted = false;
  built = 0;
  // Stable, so that the sorted order survives among the High units and among the rest. Medium and
  // Low aren't told apart here.
  std::ranges::stable_partition(units, [](auto& unit) { return unit.priority == LoadPriority::High; });
  for (const GameInitUnit& unit : units) {
    const double start = clock.Watch();
    std::optional<std::string> error;
    bool inTime = true;
    try {
      // Without a limit the unit is awaited however long it takes. With one, say 1500 ms, it races
      // a Delay of 1.5 s, and inTime tells which ended first.
      if (unit.outTime == 0)
        co_await unit.load(stop);
      else
        inTime = co_await WhenAny(unit.load(stop), Delay(unit.outTime * 0.001, stop));
    } catch (const std::exception& failure) {
      error = failure.what();
    }
    // A new sign-in has begun: nobody waits for the rest, nor for the outcome of this one.
    if (stop.stop_requested()) co_return;

    if (error) {
      LogError("Unit {} loaded Error in {}", unit.name, *error);
      LoadError(unit, *error);
    } else if (!inTime) {
      LogError("Unit {} loaded Timeout in {} ms.", unit.name, unit.outTime);
      LoadError(unit, std::to_string(unit.outTime));
    } else {
      LogInfo("Unit {} loaded successfully in {:.0f} ms.", unit.name, (clock.Watch() - start) * 1000);
    }
    // LoadError may have led to a new sign-in. This run then ends without setting isLoadCompleted.
    if (stop.stop_requested()) co_return;
  }
  isLoadCompleted = true;
}

void InitGameModule::LoadError(const GameInitUnit& unit, const std::string& error) {
  FirebaseAnalyticsUtil::GameInitErrorEvent(unit.name, error);
  if (unit.priority == LoadPriority::High) Run::Get<GameManager>().ReShowSplash();
}

std::vector<GameInitUnit> InitGameModule::TopoSort(std::vector<GameInitUnit> units) {
  enum class State { New, Visiting, Done, LeftOut };
  // Keys and pointers refer into `units`, which must stay unchanged until the sorting is done. The
  // result gets copies.
  std::map<std::string_view, std::pair<const GameInitUnit*, State>> known;
  for (const GameInitUnit& unit : units) {
    if (!known.try_emplace(unit.name, &unit, State::New).second)
      throw std::invalid_argument("two units are called " + unit.name);
  }

  std::vector<GameInitUnit> sorted;
  // False when the unit is left out.
  const std::function<bool(std::string_view)> visit = [&](std::string_view name) {
    auto& [unit, state] = known.at(name);
    // A circle is logged and then counts as fulfilled. If A needs B and B needs A, visiting A
    // reaches B, which meets A again and goes on, so the order is B, A.
    if (state == State::Visiting) LogError("[拓扑排序] 检测到模块循环依赖：{}", name);
    if (state != State::New) return state != State::LeftOut;
    state = State::Visiting;
    for (const std::string& dependency : unit->dependencies) {
      if (known.contains(dependency) && visit(dependency)) continue;
      LogError("模块 {} 的依赖项 {} 未找到", name, dependency);
      // This spreads: whatever depends on a unit that is left out is left out as well.
      state = State::LeftOut;
      return false;
    }
    state = State::Done;
    // Appended only after its dependencies have been, which is what puts them in front.
    sorted.push_back(*unit);
    return true;
  };
  for (const GameInitUnit& unit : units) visit(unit.name);
  return sorted;
}

void InitGameModule::SetCameraArea(const Bounds& area) {
  if (area.min == Vec3(0)) return;  // the scene hasn't laid it out
  cameraMin_ = GridUtil::GetCellIndexFromWorldPosition(area.min);
  cameraMax_ = GridUtil::GetCellIndexFromWorldPosition(area.max);
}

bool InitGameModule::IfInCameraArea(IVec3 cell, int offset) const {
  // Both edges count, and height is ignored. With x from 5 to 20 and an offset of 2, cells 3 to 22
  // are inside.
  return cell.x >= cameraMin_.x - offset && cell.x <= cameraMax_.x + offset &&
         cell.z >= cameraMin_.z - offset && cell.z <= cameraMax_.z + offset;
}

bool InitGameModule::IfUnlockMapOverCamera(int plotId, int offset) const {
  return IfInCameraArea(GameManager::MapLockModule().GetUnlockedPos(plotId), offset);
}

void InitGameModule::BackToMainScene() {
  Run::Get<GamePlayScenes>().RunLastOnBackToMainScene();
  GameManager::CropStealingModule().InitSceneCropStealingNpc();
  GameManager::CollectModule().AfterLoadingInit();
}

}  // namespace game
