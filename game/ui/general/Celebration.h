// The one way in which the game celebrates, in three sizes: sparks and bright paper fly up. They rise from
// what the player has built, opened or repaired, and who is near it is glad too:
//
//   Celebration::Announce({.text = text, .picture = "shovel", .size = SizeOf(Deed::Land), .thing = object});
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class Celebration : public Sparkles {
 public:
  enum class Size { Small, Medium, Large };
  // Each kind has its size. What the player buys or builds is celebrated by its price: see SizeFor. A
  // finished building is never a small matter.
  enum class Deed { Game, Mastery, Skill, Friendship, Page, Repair, Land, Level };
  static constexpr Size SizeOf(Deed deed) { return deed < Deed::Page ? Size::Medium : Size::Large; }
  struct News {
    Phrase text;  // may be empty
    std::string picture;
    Size size = Size::Small;
    // Without both, in the middle of the screen.
    Ref<Object> thing;          // on the island
    std::optional<Vec2> place;  // on the screen, over whatever is open
    float after = 0;            // seconds until the player sees why
    // Who stands there cheers.
    bool Reaches(const Object& neighbour) const;
  };
  static void Announce(News news);
  static Size SizeFor(const std::vector<ItemConf>& price);

  // In a window: the prize flies from that place on the screen to where it stands now, which is the middle of
  // this box.
  void Begin(Object& prize, Size size, Vec2 from);
  // Over the screen: rises from there, also while the camera moves. What still falls goes on. False while a
  // larger one falls, here or in a window: each moment has one climax.
  bool Begin(const News& news);
  void LateUpdate() override;
  void Paint(Painter& painter) override;

 protected:
  Rect Area() const override;  // sparks stay near the prize
  void Land();
  // Light behind the prize, for as long as that stands there.
  virtual void PaintRays(Painter& painter) const;

  Size size_ = Size::Small;

 private:
  struct Fall {
    Size size;
    double since;
    Vec2 place;  // in the box, whose middle may be elsewhere by now
  };
  void PaintFall(Painter& painter, const Fall& fall, float elapsed) const;

  std::vector<Fall> falls_;
  double landed_ = INFINITY;    // the moment, of a prize
  Vec3 place_{0};               // where it lands
  std::optional<Vec3> source_;  // on the island
  Tween flight_;
};

// Of the tick on what has been taken. When that was celebrated just now, the tick is stamped on.
class Stamp : public Component {
 public:
  void OnEnable() override;
};

// Stands behind the prize of a window: rays that turn, and celebrates it as soon as the window is open.
class PrizeRays : public Celebration {
 public:
  void OnEnable() override;
  void SetSize(Size size) { size_ = size; }

 protected:
  void PaintRays(Painter& painter) const override;
};

}  // namespace game
