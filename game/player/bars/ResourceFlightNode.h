// An icon that flies to the bar where its resource is counted, with a trail of sparks.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class ResourceBarBase;

// What an icon brings, and where to.
struct Gain {
  int itemId = 0, number = 0;
  bool isCounted = false;    // the player's counts have it already
  Ref<Object> target;        // where the icon lands
  Ref<ResourceBarBase> bar;  // or null, where the screen counts by itself
};

class ResourceFlightNode : public View {
 public:
  Part<Image> icon;
  Part<Text> amount;
  Part<Sparkles> stars;
  FIELDS(icon, amount, stars)

  // Below the canvas of all flights, hidden.
  static ResourceFlightNode* Create();

  // Points are pixels of the window. Unless a picture stays at `source`, something else may have come there.
  void Prepare(const std::string& sprite, const Gain& gain, Vec2 from, const Rect& source, bool isPicture);
  // Takes more of the same along that comes from nearby, if it still waits for its flight.
  bool Join(const Gain& more, Vec2 from);
  // What is rare appears large, and settles slowly.
  void Show(bool isRare = false);
  // Ends the wait. Returns what flies now.
  Gain SetOff();
  // The farther, the faster.
  Tween FlyTo(Vec2 to);

 private:
  void SetAmount();
  // Out from under the finger and towards its counter, or out of the thing that it comes from, to where it
  // hides nothing that can be read: neither what comes in its place nor another gain. On the way there it
  // slows down, but it never stands still before it flies.
  void Leap();

  Gain gain_;
  bool waits_ = false;
  Tween leap_, swell_;
  Rect source_;
  bool isPicture_ = false;
  Rect rest_;  // where it waits, on the screen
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
