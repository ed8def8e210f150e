// The one way in which the game celebrates, in three sizes: a prize flies in, and where it lands sparks and
// bright paper fly up. By itself it stands over whatever is on the screen, with a line that says what for:
//
//   Celebration::Announce({.text = text, .picture = "book", .size = Celebration::Size::Small});
#pragma once
#include <string>

#include "engine/animation/Tween.h"
#include "engine/core/Phrase.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class Celebration : public Sparkles {
 public:
  enum class Size { Small, Medium, Large };
  struct News {
    Phrase text;
    std::string picture;
    Size size = Size::Small;
  };
  static void Announce(News news);

  // In a window: the prize flies to where it stands now, which is the middle of this box.
  void Begin(Object& prize, Size size);
  void Paint(Painter& painter) override;

 protected:
  Rect Area() const override;  // sparks stay near the prize

 private:
  void Land();

  Size size_ = Size::Small;
  float age_ = 1e9f;  // seconds since the prize has landed
  Vec3 place_{0};     // where it lands
  Tween flight_, fall_;
};

}  // namespace game
