// The base of components that add lamps, lines, marks or dots to the scene, anew in each picture.
#pragma once
#include "engine/render/RenderWorld.h"
#include "engine/scene/Object.h"

namespace engine {

class Accent : public Component {
 public:
  virtual void Show(RenderWorld& world) const = 0;

  // Whoever overrides these calls them.
  void OnEnable() override;
  void OnDisable() override;
};

// Lights what is near it, while the ambience's lamps are lit.
class Lantern : public Accent {
 public:
  Lantern() = default;
  explicit Lantern(float reach, float strength = 1) : lamp{{}, reach, strength} {}
  Lamp lamp;  // its position follows the object
  void Show(RenderWorld& world) const override;
};

// A line through points, seen from its broad side.
class Ribbon : public Accent {
 public:
  Line line;
  bool isLocal = false;  // the points are in the object's space
  void Show(RenderWorld& world) const override;
};

// A mark under the object, which turns with it: whether a building fits where it is.
class Footprint : public Accent {
 public:
  Mark mark;
  void Show(RenderWorld& world) const override;
};

}  // namespace engine
