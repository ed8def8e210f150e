// Looks along its object's z axis at the 3D scene and shows it in the window.
#pragma once
#include <optional>

#include "engine/render/Ambience.h"
#include "engine/render/Eye.h"
#include "engine/scene/Object.h"

namespace engine {

class Camera : public Component {
 public:
  explicit Camera(int order = 0) : order_(order) {}

  bool orthographic = false;
  float fieldOfView = 60;  // from bottom to top, in degrees
  float halfHeight = 5;    // orthographic: half of what it sees from bottom to top, in units
  float nearest = 0.3f, farthest = 300;
  Rect viewport{0, 0, 1, 1};  // the part of the window that it fills
  uint32_t layers = ~0u;      // a mask of those it sees
  // The sky when not set. Cameras of a lower order show through a transparent one.
  std::optional<Color> background;
  std::optional<Ambience> light;  // the stage's when not set
  // Objects with colliders hear of pointers where no UI is, as UI objects do. Only the main camera's counts.
  bool takesPointers = false;

  Eye GetEye() const;
  // The ray through a point of the window, in pixels from the lower left corner.
  Ray RayThrough(Vec2 windowPoint) const;
  // Where a place in the world is seen: window pixels, and the distance along the view, negative behind it.
  Vec3 ToWindow(Vec3 world) const;
  // The place seen at a window point, that far along the view.
  Vec3 ToWorld(Vec3 windowPointAndDistance) const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  Rect Pixels() const;  // the viewport
  int order_;
};

}  // namespace engine
