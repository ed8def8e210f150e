// How things fly over the screen: on the way that hides least of what can be read or
// taken, above all no title.
//
//   co_await ClearWay::Fly(icon, place, 0.5f).End(stop);
//   ClearWay::Land(*star, *counter, [this] { Count(); });
#pragma once
#include <functional>

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"

namespace game {

struct ClearWay {
  static constexpr float kLongest = 0.7f;  // seconds of a flight

  // In an arc, to a place in its parent, where it has that size. The farther, the faster.
  static Tween Fly(Object* thing, Vec3 to, float size);
  // In one movement into a counter, and as large as that by then. There it is hidden and counted.
  static void Land(Object& thing, Object& counter, std::function<void()> count);
  // A copy of the picture flies to that place on the screen, and is gone there.
  static Tween Send(const Image& picture, Object& window, Vec2 to, float size);
  // A counter's, to what has landed there.
  static void Answer(Object& counter, float strength = 0.4f);
  // In the parent, too: the first of the ways that hide least, above all of `spared`, places on the screen.
  // Where the thing lingers counts most. It flies as large as it is now.
  static Path Best(const Object& thing, const std::vector<Path>& ways, Ease ease,
                   const std::vector<Rect>& spared = {});
};

}  // namespace game
