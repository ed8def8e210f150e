/*
 * Keeps a record of each loaded scene: its root objects, whether it is still loading and whether
 * it was entered. Scenes are hidden and shown by switching their roots, so a hidden one keeps its
 * state. The ways in leave the old scene first, then show the new one, hand its hooks the context
 * and await them. LoadSingleScene instead drops all records and begins with one.
 */
#include "game/shell/SceneLoader.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/base/inst/InstInstance.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

void SceneLoader::LoadedSceneInfo::SetActive(bool active) {
  for (const Ref<Object>& root : rootObjects) {
    // A root may have been destroyed since the scene was registered, and its reference is empty
    // then.
    if (root) root->SetActive(active);
  }
}

// The first root that has an IScene speaks for the whole scene.
IScene* SceneLoader::LoadedSceneInfo::Hooks() const {
  for (const Ref<Object>& root : rootObjects) {
    if (IScene* scene = root ? root->Get<IScene>() : nullptr) return scene;
  }
  return nullptr;
}

SceneLoader::LoadedSceneInfo* SceneLoader::Find(const std::string& name) { return FindValue(scenes_, name); }

void SceneLoader::Register(const std::string& name) {
  // A fresh record also clears `loading` and `entered`, so whoever registers a scene has to set
  // them afterwards.
  LoadedSceneInfo& info = scenes_[name] = {};
  if (const Scene* scene = Run::Get<World>().FindScene(name)) {
    for (Object* root : scene->Roots()) info.rootObjects.emplace_back(root);
  }
}

void SceneLoader::AddActiveScene(const std::string& name) {
  Register(name);
  scenes_[name].entered = true;
}

Task<> SceneLoader::PreloadScene(std::string name, bool active) {
  // Another caller may be loading the same scene: wait for that one instead of loading it twice.
  if (const LoadedSceneInfo* known = Find(name)) {
    while (known->loading) co_await NextFrame({});
    // A record alone isn't enough. When the world no longer has the scene, it is loaded again.
    if (Run::Get<World>().FindScene(name)) co_return;
  }
  scenes_[name] = {.loading = true};
  const auto load = Run::Get<World>().Load(name, true);
  while (load->progress < 1) co_await NextFrame({});
  // This replaces the record and so ends `loading`, which lets the waiting callers go on.
  Register(name);
  scenes_[name].SetActive(active);
}

void SceneLoader::ShowScene(const std::string& name) {
  World& world = Run::Get<World>();
  currentScene_ = name;
  if (Scene* scene = world.FindScene(name)) world.SetActiveScene(*scene);
  Run::Get<DialogUtil>().SetActiveScene(name);
  if (LoadedSceneInfo* info = Find(name)) {
    info->SetActive(true);
    info->entered = true;
  }
}

void SceneLoader::HideScene(const std::string& name) {
  if (LoadedSceneInfo* info = Find(name)) info->SetActive(false);
}

void SceneLoader::Leave(const std::string& name, bool remove) {
  World& world = Run::Get<World>();
  Scene* scene = world.FindScene(name);
  LoadedSceneInfo* info = Find(name);
  // Only an entered scene can be left, so a second call does nothing and OnExit runs once for each
  // entry. One that was merely preloaded stays loaded, even in UnloadAll.
  if (!scene || !info || !info->entered) return;
  info->SetActive(false);
  if (IScene* hooks = info->Hooks()) hooks->OnExit();
  info->entered = false;
  if (!remove) return;
  scenes_.erase(name);
  world.Unload(*scene);
}

Task<> SceneLoader::LoadScenesWithUnLoad(std::string hidden, std::string entered, std::any context) {
  LogInfo("LoadScenes: {}", entered);
  InstInstance::Close();
  Leave(hidden, false);
  co_await PreloadScene(entered, true);
  ShowScene(entered);
  if (IScene* hooks = scenes_[entered].Hooks()) {
    hooks->context = std::move(context);
    co_await hooks->Startup();
    co_await hooks->OnEntered();
  }
  LogInfo("LoadScenes: {}", entered);
}

Task<> SceneLoader::LoadScenesAddition(std::vector<std::string> names) {
  // All are loaded before the first starts up, so a Startup can find the others.
  for (const std::string& name : names) co_await PreloadScene(name, false);
  for (const std::string& name : names) {
    // Marked although OnEntered isn't called, so that UnloadAll takes these scenes along.
    scenes_[name].entered = true;
    if (IScene* hooks = GetScene(name)) co_await hooks->Startup();
  }
}

void SceneLoader::UnloadAll() {
  // The names are copied because Leave erases from the map that would be walked through.
  std::vector<std::string> names;
  for (const auto& [name, info] : scenes_) names.push_back(name);
  for (const std::string& name : names) Leave(name, true);
}

Task<> SceneLoader::LoadSingleScene(std::string name) {
  const auto load = Run::Get<World>().Load(name);
  while (load->progress < 1) co_await NextFrame({});
  // The records go only when the new scene has finished loading. No OnExit is called for the old
  // ones.
  UnloadAllData();
  AddActiveScene(name);
  currentScene_ = name;
}

bool SceneLoader::HasScene(const std::string& name) { return Run::Get<World>().IsDefined(name); }

IScene* SceneLoader::GetScene(const std::string& name) {
  const LoadedSceneInfo* info = Find(name);
  return info ? info->Hooks() : nullptr;
}

Task<> SceneLoader::SwitchScenes(std::string entered, bool removeOld, std::any context) {
  InstInstance::Close();
  // Switching to the scene that is already shown exits and enters it again, but mustn't unload it.
  // The entered scene has to be loaded before, as nothing here loads it, and its Startup isn't
  // run.
  Leave(currentScene_, removeOld && currentScene_ != entered);
  ShowScene(entered);
  if (IScene* hooks = GetScene(entered)) {
    hooks->context = std::move(context);
    co_await hooks->OnEntered();
  }
}

}  // namespace game
