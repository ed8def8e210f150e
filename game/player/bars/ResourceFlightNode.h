// An icon that flies to the bar where its resource is counted, with a trail of sparks. Where several pieces
// came, they follow it one by one.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/render/Pictures.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class ResourceBarBase;

// What an icon brings, and where to.
struct Gain {
  int itemId = 0, number = 0;
  int followers = 0;         // icons behind the first, at most
  Ref<Object> target;        // where the icon lands
  Ref<ResourceBarBase> bar;  // or null, where the screen counts by itself
};

class ResourceFlightNode : public View {
 public:
  Part<Image> icon;
  Part<Text> amount;
  Part<Sparkles> stars;
  FIELDS(icon, amount, stars)

  // Seconds that most wait, in sight; only what it comes out of may leap first, as a crop does.
  static constexpr double kWait = 1;
  static constexpr double kFlies = 0.5;  // seconds, as a rule
  static constexpr float kComesOut = 0.08f;
  static constexpr int kFollowers = 5;  // of all that come together

  // Below the canvas of all flights, hidden.
  static ResourceFlightNode* Create();

  // Points are pixels of the window. Unless a picture stays at `source`, something else may have come there.
  // What it comes out of opens for so many seconds, and after `wait` it leaves.
  void Prepare(const std::string& sprite, const Gain& gain, Vec2 from, const Rect& source, bool isPicture,
               float opens, double wait);
  // How many land at that counter.
  int Brings(const Object& counter) const { return gain_.target == &counter ? gain_.number : 0; }
  // Takes more of the same along that comes from nearby, if that is out before the flight.
  bool Join(const Gain& more, Vec2 from);
  // After so many seconds. What is rare appears at once, large, and settles slowly.
  void Show(float delay = 0, bool isRare = false);
  // Ends the wait. Returns what flies now.
  Gain SetOff();
  // The farther, the faster.
  Tween FlyTo(Vec2 to);
  // It has arrived. So many others follow, each a moment after the one before.
  int Land();

 private:
  void CountTo(int number);
  // Out from under the finger and towards its counter, or out of the thing that it comes from, to where it
  // hides nothing that can be read: neither what comes in its place nor another gain. It flies on from there
  // without ever standing still.
  void Leap();

  Gain gain_;
  bool waits_ = false;
  float opens_ = 0;
  double leaves_ = 0;  // the moment
  int followers_ = 0;
  Tween leap_, swell_;
  Rect source_;
  bool isPicture_ = false;
  Rect rest_;  // where it waits, on the screen
};

// The pieces behind the first, which is the object itself. Each hops out of the place where it was gained,
// and then follows the first, in an arc of its own.
class FlightStream : public Visual {
 public:
  static constexpr float kApart = 0.06f;  // seconds from one to the next

  void Begin(std::string_view sprite);
  void Add(Vec2 from, float after);  // in the parent, as all places
  // What has come from few places parts there: so many follow, and all that were added. Returns how many.
  int SetOff(Vec2 to, int followers);
  void Paint(Painter& painter) override;

 private:
  struct Piece {
    Vec2 from{0};
    double comes = 0;  // out of its place
  };
  struct Moment {
    double time = 0;
    Vec2 place{0};
    float scale = 1;
  };
  Moment FirstAt(double time) const;

  PictureId picture_{};
  std::vector<Piece> pieces_;
  std::vector<Moment> way_;  // of the first, since it set off
  Vec2 to_{0};
  double leaves_ = INFINITY;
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
