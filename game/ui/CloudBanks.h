// Clouds that drift in from both sides until they cover a scene. While they wait they drift on. They have the
// light of what they cover, and take on that of the next scene before they part.
#pragma once
#include "engine/ui/Visual.h"

namespace game {

class CloudBanks : public Visual {
 public:
  float cover = 0;  // 1: nothing shows through
  bool part = false;

  // Who sees the scene between them again touches that.
  Hit Test(Vec2) const override { return part && cover < 0.6f ? Hit::Through : Hit::Caught; }
  void OnEnable() override;
  void Update() override;
  void LateUpdate() override;
  void Paint(Painter& painter) override;

 private:
  void PaintClouds(Painter& painter, const Rect& area) const;

  float drift_ = 0;  // in columns
  Color light_;
};

}  // namespace game
