// Lights that hang above the trees of locked plots, so that the woods glow at night.
#pragma once
#include <map>

#include "engine/core/Signal.h"
#include "engine/scene/Object.h"

namespace game {

// A plot has one at most.
struct CreateLight {
  int mapId = 0;
  Vec3 lightPos{0};  // its height doesn't count
};
struct ClearAllLight {
  int mapId = 0;  // 0 stands for every plot
};

class MapLockLightGroup : public Component {
 public:
  static constexpr float kLightHigh = 7.5f;

  void Awake() override;

  static void SendCreateLight(Vec3 position, int mapId);
  static void SendClearMapLight(int mapId);

 private:
  void CreateSceneLightForTree(const CreateLight& event);
  void ClearSceneMapLight(const ClearAllLight& event);

  std::map<int, Ref<Object>> lightGroupDic_;
  Subscriptions subscriptions_;
};

}  // namespace game
