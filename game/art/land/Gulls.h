// Gulls that circle over the coast.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class Gulls : public engine::Component {
 public:
  // Round the middle of the area, over its edge.
  explicit Gulls(const engine::Rect& area) : area_(area) {}
  void Awake() override;
  void Update() override;

 private:
  engine::Rect area_;
  std::vector<engine::Ref<engine::Object>> birds_;
};

}  // namespace game
