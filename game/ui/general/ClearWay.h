// How things fly over the screen, above all what the player has won. Each leaves at once, is thrown out of
// its place and drawn on into its counter, and never stands still on the way.
//
//   co_await ClearWay::Fly(icon, counter, 0.5f).End(stop);
//   ClearWay::Land(*star, *counter, [this] { Count(); });
#pragma once
#include <functional>

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"

namespace game {

struct ClearWay {
  // Whatever flies lies in it, over every window.
  static Object& Sky();
  // To that counter, wherever it moves meanwhile, or to a place on the screen. There it has that size.
  static Tween Fly(Object* thing, const Object& counter, float size);
  static Tween Fly(Object* thing, Vec2 place, float size);
  // The farther, the longer.
  static float Seconds(Vec2 from, Vec2 to);
  // Into a counter, and as large as that by then. There it is hidden and counted. It sets out
  // when the clouds have gone.
  static void Land(Object& thing, Object& counter, std::function<void()> count);
  // A copy of the picture flies to that thing, and is gone there.
  static Tween Send(const Image& picture, const Object& to, float size);
  // The same the other way: from there to where the picture is shown, wherever that moves meanwhile.
  static Tween Bring(const Image& picture, Vec2 from);
  // A counter's, to what has landed there.
  static void Answer(Object& counter, float strength = 0.4f);
};

}  // namespace game
