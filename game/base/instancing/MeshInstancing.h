// Keeps a whole object in the picture through one component instead of a renderer for each of its parts. Made
// for what stands on the map and has no parts that move by themselves: buildings, pieces of road.
#pragma once
#include <vector>

#include "engine/stage/Drawable.h"

namespace game {

// One part: what it looks like, and its copy in the picture.
struct MeshPackage {
  engine::Ref<engine::Drawable> renderer;
  std::optional<engine::InstanceId> copy;
};

class MeshInstancing : public engine::Component {
 public:
  static constexpr int maxTry = 2;  // a part may get its mesh a little later than the object appears

  MeshInstancing() = default;
  MeshInstancing(const MeshInstancing& other) : Component(other) {}  // a copy takes its own parts over

  // After parts have come, gone or changed.
  void RefreshInstancing();

  // Takes the parts over. Their own renderers stay off from then on: whoever removes this component and still
  // wants to see the object switches them on again.
  void OnEnable() override { Init(1); }
  void OnDisable() override;
  void OnMoved() override;

 private:
  friend class MeshInstancingMgr;
  void Init(int attempt);
  // False, and nothing taken over, when a part has no mesh.
  bool CreatePackages();
  void Show();
  void Hide();

  std::vector<MeshPackage> packages_;
};

}  // namespace game
