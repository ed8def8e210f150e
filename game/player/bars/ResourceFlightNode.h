// An icon that flies to the bar where its resource is counted, with a trail of sparks. Where several pieces
// came, they follow it one by one. How many it brings is told in the GainRow.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/render/Pictures.h"
#include "engine/ui/Image.h"
#include "engine/ui/View.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class ResourceBarBase;

// What an icon brings, and where to.
struct Gain {
  int itemId = 0, number = 0;
  std::string sprite;
  int followers = 0;         // icons behind the first
  Ref<Object> target;        // where the icon lands
  Ref<ResourceBarBase> bar;  // or null, where the screen counts by itself
};

class ResourceFlightNode : public View {
 public:
  Part<Image> icon;
  Part<Sparkles> stars;
  FIELDS(icon, stars)

  static constexpr int kFollowers = 5;  // of all that come together

  // Below the canvas of all flights, hidden.
  static ResourceFlightNode* Create();

  // What it brings, from a point of the window. It is hidden until it flies.
  void Prepare(const Gain& gain, Vec2 from);
  const Gain& Brings() const { return gain_; }
  Tween Fly();
  float Seconds() const;  // of the flight
  // It has arrived, and others may still follow.
  void Land();

 private:
  Gain gain_;
};

// The pieces behind the first, which is the object itself: they follow it, each in an arc of its own.
class FlightStream : public Visual {
 public:
  static constexpr float kApart = 0.06f;  // seconds from one to the next

  // The first sets off.
  void Begin(std::string_view sprite, int followers, float seconds);
  void Paint(Painter& painter) override;

 private:
  struct Moment {
    double time = 0;
    Vec2 place{0};
    float scale = 1;
  };
  Moment FirstAt(double time) const;

  PictureId picture_{};
  int followers_ = 0;
  float seconds_ = 1;        // of the flight
  std::vector<Moment> way_;  // of the first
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
