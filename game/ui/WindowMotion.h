// How every window comes and goes, while the mask behind it darkens and lights up. Bubbles go in the same
// way. What comes is solid and complete from its first picture on, and grows out of what was tapped. Until it
// can be drawn, all that is seen stays as it was. Then what leaves shrinks back into what was tapped, unless
// a window comes in its place: then there is one frame all the time, with one title and one cross. The old
// contents fade, the frame goes to its new place, and the new contents fade in. Where one of the two has no
// frame, as the screen of a prize, the second begins when the first has gone.
#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace game {

struct WindowMotion {
  static constexpr float kGrows = 0.26f;  // seconds
  // Such a window has no edges, and neither grows nor shrinks.
  static bool FillsScreen(const engine::Object& window);
  static void Open(engine::Object& window);
  // Call it before the window changes anything for its end: its last picture, as the player knows it, shrinks
  // or fades before their eyes, while the window itself can go at once.
  static void Leave(engine::Object& window);
  // A bubble, or another small thing, leaves faster, as something else often opens by it, and is gone.
  static void GiveWay(engine::Object& bubble);
  // Another window takes its place for a while; then it is back.
  static void Hide(engine::Object& window);
  static void Return(engine::Object& window);
  // That one is in front now, in the place of what is leaving. A hidden one takes no place.
  static void TakePlace(engine::Object& window);
  // Lets leave what has closed, once all that comes is ready, and come what has opened, once the way is free.
  static void GoOn();
  // Something has opened that can't be seen yet. Whatever makes room for it, or darkens behind it, waits,
  // too: all that is one movement.
  static bool IsAnyToCome();
  // Waits until nothing has. For a window's own movements, from ShowStart on: they begin as it is seen.
  static engine::Task<> AllCame(std::stop_token stop);
  // Something is still seen on its way out.
  static bool IsAnyLeaving();
  // The same, of what is no window, and so doesn't cover what comes below it. Buttons in the same place wait
  // for that.
  static bool AreControlsLeaving();
  // Waits until nothing is.
  static engine::Task<> AllLeft(std::stop_token stop);
  // All that comes is there, and all that goes has gone: nobody can see it.
  static void Settle();
  // No window comes or goes, and no clouds do. Whoever explains or points at something begins then.
  static bool IsAllStill();
  // Call it before the window shows another place: it comes as another window would.
  static void Replace(engine::Object& window);
  // Call it before a page in a window shows something else. It is seen, and takes touches, only after so many
  // seconds: what was taken off the old one leaves first.
  static void Turn(engine::Object& page, float after);
  // It hasn't turned yet: what belongs to the new page waits.
  static bool ShowsOldPage(const engine::Object& page);
  // The player wants to see the new page now.
  static void EndTurn(engine::Object& page);
  // As Leave, for a frame at the screen's lower edge, which goes back below it.
  static void Sink(engine::Object& frame);
};

}  // namespace game
