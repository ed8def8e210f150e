// How things fly over the screen: on the way that hides least of what can be read or
// taken, above all no title.
//
//   co_await ClearWay::Fly(icon, place).End(stop);
#pragma once
#include "engine/animation/Tween.h"

namespace game {

struct ClearWay {
  static constexpr float kLongest = 0.7f;  // seconds of a flight

  // In an arc, to a place in its parent. The farther, the faster.
  static Tween Fly(Object* thing, Vec3 to);
  // In the parent, too: the first of the ways that hide least, also of `spared`, places on the screen. Where
  // the thing lingers counts most. It flies as large as it is now.
  static Path Best(const Object& thing, const std::vector<Path>& ways, Ease ease,
                   const std::vector<Rect>& spared = {});
};

}  // namespace game
