/*
 * Starts a scene load as a task that nobody waits for, and calls back once its progress reaches 1.
 */
#include "game/minigames/tilematch/app/SceneManagerTool.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/scene/World.h"

namespace game::AnimalMatch {
namespace {

Task<> Load(std::string name, std::function<void()> onLoaded, bool additive) {
  const std::shared_ptr<SceneLoad> load = Run::Get<World>().Load(name, additive);
  co_await WaitUntil([load] { return load->progress >= 1; }, {});
  LogInfo("The scene {} is there", name);
  if (onLoaded) onLoaded();
}

}  // namespace

void SceneManagerTool::LoadScene(std::string name, std::function<void()> onLoaded, Mode mode) {
  // ReturnToPreviousScene hands over this very string. As name is a copy, it can be overwritten
  // here without losing the goal, and two returns in a row lead there and back.
  previousSceneName = Run::Get<World>().ActiveScene().name;
  Forget(Load(std::move(name), std::move(onLoaded), mode == Mode::Additive));
}

void SceneManagerTool::UnloadScene(std::string name, std::function<void()> onUnloaded) {
  Scene* scene = Run::Get<World>().FindScene(name);
  if (!scene) return;
  Run::Get<World>().Unload(*scene);
  if (onUnloaded) onUnloaded();
}

}  // namespace game::AnimalMatch
