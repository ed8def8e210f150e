// An icon that flies to the bar where its resource is counted, with a trail of sparks.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class ResourceFlightNode : public View {
 public:
  Part<Image> icon;
  Part<Text> amount;
  Part<Sparkles> stars;
  FIELDS(icon, amount, stars)

  // Below the canvas of all flights, hidden.
  static ResourceFlightNode* Create();

  // Points are pixels of the window. What stood at `source` may have made room for something else by now.
  void Prepare(const std::string& sprite, int number, Vec2 from, const Rect& source);
  // What is rare appears large, and settles slowly.
  void Show(bool isRare = false);
  // The farther, the faster.
  Tween FlyTo(Vec2 to);

 private:
  Rect source_;
};

// Sparks where its object has been a moment ago.
class FlightTrail : public Visual {
 public:
  void OnEnable() override { way_.clear(); }
  void Paint(Painter& painter) override;

 private:
  std::vector<Vec2> way_;  // the sparks' places in the parent, the newest last
};

}  // namespace game
