// Loads and unloads scenes, says when that is done, and remembers the way back.
#pragma once
#include <functional>
#include <string>

namespace game::AnimalMatch {

class SceneManagerTool {
 public:
  enum class Mode { Single, Additive };  // in place of all scenes, or beside them

  void LoadScene(std::string name, std::function<void()> onLoaded = nullptr, Mode mode = Mode::Single);
  // When there is no such scene nothing happens, and nothing is called.
  void UnloadScene(std::string name, std::function<void()> onUnloaded = nullptr);
  void ReturnToPreviousScene() { LoadScene(previousSceneName); }

  // The one that was active when the last load began.
  std::string previousSceneName;
};

}  // namespace game::AnimalMatch
