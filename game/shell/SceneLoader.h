// Keeps scenes loaded side by side and shows one of them at a time. What is hidden stays as it is.
#pragma once
#include <any>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace game {

// A component of a scene's root object that derives from it is told what happens to the scene.
class IScene {
 public:
  virtual ~IScene() = default;
  // The scene comes up; right after that it is entered.
  virtual Task<> Startup() { return {}; }
  virtual Task<> OnEntered() { return {}; }
  virtual void OnExit() {}

  // What whoever brings the scene up has for it; set before the hooks run.
  std::any context;
};

class SceneLoader {
 public:
  // Loads it beside the others, unless it is there.
  Task<> PreloadScene(std::string name, bool active);
  // Takes over a scene that is loaded and shown already.
  void AddActiveScene(const std::string& name);

  // The scene's objects come back, and new ones go there.
  void ShowScene(const std::string& name);
  // Only puts its objects out of sight.
  void HideScene(const std::string& name);

  // Loads the scene, if need be, and enters it. The other one exits and stays loaded.
  Task<> LoadScenesWithUnLoad(std::string hidden, std::string entered, std::any context = {});
  // Leaves the scene that was shown last for another one. With removeOld it is unloaded.
  Task<> SwitchScenes(std::string entered, bool removeOld, std::any context = {});

  // Loads them out of sight, and starts each up.
  Task<> LoadScenesAddition(std::vector<std::string> names);
  // These leave and unload: the scene that was shown last, and all that were entered.
  void UnloadPreviousScenes() { Leave(currentScene_, true); }
  void UnloadAll();
  // Forgets all scenes, and leaves them as they are.
  void UnloadAllData() { scenes_.clear(), currentScene_.clear(); }
  // In place of all that are loaded.
  Task<> LoadSingleScene(std::string name);

  // Whether there is such a scene to load.
  static bool HasScene(const std::string& name);
  // Null for one that isn't loaded, or has no hooks.
  IScene* GetScene(const std::string& name);
  // The one that was shown last.
  const std::string& CurrentScene() const { return currentScene_; }

 private:
  struct LoadedSceneInfo {
    bool loading = false;
    bool entered = false;                  // and not left since
    std::vector<Ref<Object>> rootObjects;  // as they were when it was loaded

    void SetActive(bool active);
    IScene* Hooks() const;
  };
  LoadedSceneInfo* Find(const std::string& name);
  void Register(const std::string& name);
  void Leave(const std::string& name, bool remove);

  std::map<std::string, LoadedSceneInfo> scenes_;
  std::string currentScene_;
};

}  // namespace game
