// What the player has seen. A press counts for what lies under the finger if that has lain there, meaning the
// same, long enough to be seen. Else it was meant for what was there before, and does nothing.
//
// So in every frame the buttons and windows within reach are compared with those of the last picture. What
// has come, gone or moved, is about something else or was busy until now, is news in its place. How long news
// have to be seen depends on the button, see Button::costs. What the player scrolls hasn't moved.
#pragma once
#include <limits>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"
#include "engine/ui/Topic.h"

namespace engine {

class Button;
class Canvas;
class Object;

class Seen {
 public:
  // Takes in the picture that was on the screen when this frame's input came.
  void BeginFrame();
  // Somebody has been told of a press, and may have changed what the next one meets.
  void Change() { isChanged_ = true; }
  // The scene looks different in that part of the window, and not by the player's hand. To be called in each
  // frame of a change that takes several.
  void ChangeScene(const Rect& place);
  void ChangeScene();

  // Whether a press at that time and place is meant for what it meets: `touched`, or null.
  bool Counts(const Object* touched, Vec2 at, double time);
  // Whether that window or button has come or changed a moment ago.
  bool IsNews(const Object& part) const;
  // A button that costs something and goes on with another thing, or has refused a press, looks disabled
  // until it takes presses again.
  bool IsWaiting(const Button& button) const;

 private:
  static constexpr double kNotYet = std::numeric_limits<double>::infinity();
  enum class Kind { Came, Changed, WasBusy, Went, Scene };
  using Height = std::pair<int, int>;  // of its canvas
  // A button or a window, as it was last seen.
  struct Thing {
    Rect place;
    Vec2 fixed{0};  // where it would be if the player had scrolled nothing
    Height height;
    Topic around, about;
    bool isBusy = false;
    uint32_t round = 0;
  };
  struct News {
    Kind kind;
    int32_t id;
    Rect place;
    Height height;
    bool isShown = false;  // see IsWaiting
    double since = kNotYet;
  };
  // What is passed on the way down to an object.
  struct Way {
    const Canvas& canvas;
    Rect clip;
    Vec2 scrolled{0};
    bool isScrolling = false;
    Topic around;
  };

  static double SecondsFor(const News& news, const Button* button);
  void Look();
  void Visit(const Object& object, Way way);
  void Compare(const Object& object, const Way& way, const Button* button);

  std::unordered_map<int32_t, Thing> things_;  // by their objects
  std::vector<News> news_;
  uint32_t round_ = 0;
  bool isChanged_ = false;
};

}  // namespace engine
