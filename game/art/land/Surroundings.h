// How things that stand on the ground fit into what is round them.
#pragma once
#include "engine/scene/Object.h"

namespace game {

// Covers what grows wild where it stands.
class Footing : public engine::Component {
 public:
  explicit Footing(const engine::Bounds& bounds) : bounds_(bounds) {}
  void OnEnable() override { OnMoved(); }
  void OnDisable() override;
  void OnMoved() override;

 private:
  engine::Bounds bounds_;  // of the model
  std::optional<engine::Rect> covered_;
};

// A fence reaches out to its neighbours. Its body holds the post and the arms to +x, +z, -x and -z.
class FenceArms : public engine::Component {
 public:
  explicit FenceArms(engine::Object* body) : body_(body) {}
  void OnEnable() override { OnMoved(); }
  void OnDisable() override { Move({}); }
  void OnMoved() override;

 private:
  void Move(std::optional<engine::IVec2> cell);
  void ShowArms() const;
  engine::Ref<engine::Object> body_;
  std::optional<engine::IVec2> cell_;
};

}  // namespace game
