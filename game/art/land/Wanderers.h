// Animals that nobody owns: gulls that circle over the coast, and fish that swim round under the water.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class Wanderers : public engine::Component {
 public:
  struct Kind {
    engine::Object* (*make)(engine::Object* parent, int number);
    int count;
    double roundTrip;     // seconds
    float circle;         // the radius of the small circles on the way, in units
    float height, climb;  // how high they are, and how much that changes
  };
  static const Kind kGulls, kFish;

  // Round the middle of the area, along its edge.
  Wanderers(const Kind& kind, const engine::Rect& area) : kind_(kind), area_(area) {}
  void Awake() override;
  void Update() override;

  // A fish as it shows through the water, its head to +z.
  static engine::Object* MakeFishShadow(engine::Object* parent, float darkness = 0.7f);

 private:
  const Kind& kind_;
  engine::Rect area_;
  std::vector<engine::Ref<engine::Object>> animals_;
};

}  // namespace game
