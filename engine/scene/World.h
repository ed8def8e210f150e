// All scenes and their objects, and the frame that moves them.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Object.h"

namespace engine {

// A set of root objects that comes and goes together.
class Scene {
 public:
  const std::string name;
  const ObjectList& Roots() const { return roots_; }

 private:
  friend class Object;
  friend class World;
  explicit Scene(std::string name) : name(std::move(name)) {}
  ObjectList roots_;
};

// A scene that is on its way.
struct SceneLoad {
  std::string name;
  bool additive = false;
  bool activate = true;  // while false the scene is held back, with a progress of 0.9
  float progress = 0;    // 1 when it is there
};

class World {
 public:
  World();
  ~World();

  // One frame: first frames, updates, timed calls. The clock was stepped before.
  void Update();
  // After everything else of the frame has run: late updates, moves, and the end of what was destroyed.
  void LateUpdate();
  // Tells every component that asked for it.
  void Pause(bool paused);

  // --- Scenes ---
  // How a scene of that name is built: the builder makes its root objects.
  void DefineScene(std::string name, std::function<void()> build);
  bool IsDefined(std::string_view name) const;
  // Starts loading; the scene is built at the start of a later frame. Without `additive` all scenes but the
  // persistent one are destroyed first. An unknown name gives an empty scene and an error in the log.
  std::shared_ptr<SceneLoad> Load(std::string_view name, bool additive = false);
  void Unload(Scene& scene);
  // Null when no such scene is loaded.
  Scene* FindScene(std::string_view name) const;
  const std::vector<std::unique_ptr<Scene>>& Scenes() const { return scenes_; }
  // New roots go there.
  Scene& ActiveScene() const { return *active_; }
  void SetActiveScene(Scene& scene) { active_ = &scene; }
  // Moves the object, with all below it, to the scene that outlives every other.
  void Keep(Object& object);

  // --- Search over all scenes: active objects only, in the order of the trees ---
  Object* Find(std::string_view path) const;
  template <class T>
  T* FindByType(bool inactiveToo = false) const {
    for (const auto& scene : scenes_) {
      for (Object* root : scene->Roots()) {
        if (T* found = root->GetInChildren<T>(inactiveToo)) return found;
      }
    }
    return nullptr;
  }

  int ObjectCount() const { return objectCount_; }

 private:
  friend class Component;
  friend class Object;
  struct TimedCall {
    Ref<Component> owner;
    double due;
    float interval;
    std::function<void()> call;
  };

  void Enable(Component& component);
  void Disable(Component& component);
  void Schedule(Component& component);
  void RunLoads();
  void RunStarts();
  void RunUpdates(std::vector<Component*>& list, int32_t Component::*slot, const char* callback,
                  void (Component::*update)());
  void RunTimedCalls();
  void DeleteDestroyed();
  void Activate(SceneLoad& load);
  void Clear(Scene& scene);
  void ClearAll();

  std::vector<std::unique_ptr<Scene>> scenes_;  // the persistent one first
  Scene* active_;
  std::map<std::string, std::function<void()>, std::less<>> builders_;
  std::vector<std::shared_ptr<SceneLoad>> loads_;

  // Components by the callback they wait for; null where one has left.
  std::vector<Component*> starts_, updates_, lateUpdates_;
  std::vector<Component*>* starting_ = nullptr;
  std::vector<Ref<Object>> moved_;
  std::vector<TimedCall> timed_;
  double nextTimed_ = 0;  // nothing in it is due before
  std::vector<Ref<Object>> doomed_;  // end with the frame
  std::vector<Object*> dead_;        // ended; their memory goes with the frame
  std::vector<Component*> deadComponents_;
  int objectCount_ = 0;
};

}  // namespace engine
