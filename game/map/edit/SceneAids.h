// Small things for whoever puts a scene together.
#pragma once
#include "engine/core/Signal.h"
#include "engine/stage/Accent.h"

namespace game {

// Shows a stand-in for a building while the island is edited.
class FixedPosBuild : public Component {
 public:
  Ref<Object> build, tempBuild;

  void Awake() override;

 private:
  void ShowBuild(bool isEditing);
  Subscriptions subscriptions_;
};

// Lays its children out on a square of ten units, under what stands beside it.
class BuildPlane : public Component {
 public:
  // Its siblings go to the middle and onto the ground; then the children take their places, row by row.
  void ChangePosition();
};

// A line round the land that every island begins with.
class DrawMapBoundLine : public Accent {
 public:
  void Show(RenderWorld& world) const override;
};

}  // namespace game
