// Walks an animal to its trough while its building produces, and back when that ends.
#pragma once
#include <functional>
#include <optional>

#include "engine/scene/Object.h"

namespace game {

class AnimalControl : public Component {
 public:
  Ref<Object> waterTank;  // beside it in the tree; without one it eats where it stands

  // Takes the place of a walk that is under way. The first state finds it there already.
  void SetProductionState(bool producing, std::function<void()> onArrival);

  void Update() override;

 private:
  void Face(Vec3 place);
  void Arrive();

  std::optional<Vec3> initialPosition_;
  Vec3 goal_{0};
  bool isProducing_ = false;
  std::function<void()> onArrival_;
};

}  // namespace game
