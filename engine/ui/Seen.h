// Decides whether a press was meant for what it meets. A button may come, or go on with another thing, when
// the finger is already on its way. So a press counts only if the player can have seen what lies there. Until
// then, a quarter of a second, it does nothing. What costs something (Button::costs) has to be read, which
// takes a little longer.
//
// - What is new shows by comparing each frame with the one before. A button that goes on with another thing
//   has another key, see Box::about.
// - Rows that the player scrolls are nothing new, nor is what they knew behind a window that they close,
//   unless it has changed meanwhile.
// - People tap once more in the same place before they notice what is there: for 1.5 s, or 0.75 if it's free.
//   What costs something waits for so long wherever it has come to light behind what was pressed: the hand is
//   still at work there.
#pragma once
#include <limits>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Object.h"
#include "engine/ui/Topic.h"

namespace engine {

class Button;
class Canvas;

class Seen {
 public:
  // Takes in the picture that was on the screen when this frame's input came.
  void BeginFrame();
  // Somebody has been told of a press, and may have changed what the next one meets.
  void Change() { isChanged_ = true; }
  // The scene looks different in that part of the window, or in all of it, and not by the player's hand. A
  // change that takes a while tells of each step.
  void ChangeScene(std::optional<Rect> place = {}) { gone_.push_back({.place = place}); }

  // Whether a press at that time and place would be meant for what it meets: `touched`, or null.
  bool Counts(const Object* touched, Vec2 at, double time);
  // The same, of one that has come.
  bool Press(const Object* touched, Vec2 at, double time);
  // Where the last press came down that counted.
  Vec2 LastPress() const { return pressed_; }
  // The press of that time is let go: what it does comes now.
  void Lift(double pressTime, double time) {
    if (pressTime == pressedAt_) liftedAt_ = time;
  }
  // The last press has opened something that a key or a touch beside it closes.
  void Open(const Object& thing);
  // Whether a touch there, or a key, was meant for it. The second of two quick taps comes too early: it is
  // meant for what the first has met. A tap elsewhere isn't that one, however quick.
  bool IsSeen(const Object& thing, double time, std::optional<Vec2> touched = {}) const;
  // The player closes that by a key, and expects what lies behind it.
  void Close(const Object& thing);
  // Whether it is out of reach, or has become another one since that time, so that the release isn't for it
  // any more.
  bool IsOtherSince(const Object& target, double time) const;
  // A button that has refused a press, or costs something and goes on with another thing, looks disabled
  // until it takes presses again.
  bool IsWaiting(const Button& button);

 private:
  static constexpr double kNotYet = std::numeric_limits<double>::infinity();
  // Of its canvas. The scene, with the signs that float over it, has none, and lies below all others.
  using Height = std::optional<std::pair<int, int>>;
  // A window, something that takes presses, or the content of a list, as it was last seen.
  struct Thing {
    Ref<const Object> object;
    Rect place;
    Rect where;        // the same, if the player had scrolled nothing, and without small movements
    Vec2 scrolled{0};  // the content of a list
    Height height;
    Topic around, about;
    double since = -10;   // it has been there, and about the same
    double busyAt = -10;  // when it was last busy
    // The press that has opened it.
    Vec2 openedBy{0};
    double openedAt = -10;
    const ComponentType* type = nullptr;  // of what takes its presses
    uint32_t round = 0;
    int32_t list = 0;    // the content that it belongs to
    bool comes = false;  // it wasn't there in the round before
    bool isButton = false, isByHand = false, isBusy = false, costs = false, waits = false;
  };
  // What lay there before. What slides leaves its places step by step.
  struct Gone {
    std::optional<Rect> place;
    Height height;
    int32_t id = 0;         // it may have gone no further than beside, or below others; 0: the scene itself
    bool isClosed = false;  // by the player
    double since = kNotYet;
  };
  // What is passed on the way down to an object.
  struct Way {
    const Canvas& canvas;
    Rect clip;
    Vec2 scrolled{0};
    bool isByHand = false;     // the player has just moved what is there
    bool isUncovered = false;  // or has closed what lay over it
    int32_t list = 0;
    Topic around;
  };

  double CountsFrom(const Object* touched, Vec2 at) const;
  // Whether what has changed then was the last press's doing.
  bool IsByPress(double since, double within) const;
  // The last press has brought it then, and it lies below what was pressed.
  bool IsUncovered(const Thing& thing, double since) const;
  // Since when it has lain there. What slides into that place can be seen to come, and counts from its start
  // if it is quick; but what costs something has to arrive first.
  double SinceAt(const Thing& thing, Vec2 at) const;
  // The player has just closed something.
  bool IsClosing() const;
  void Look();
  void Visit(const Object& object, Way way);
  Thing& Meet(const Object& object);
  void Compare(const Object& object, const Way& way, const Component* target);

  std::unordered_map<int32_t, Thing> things_;  // by their objects
  std::vector<Gone> gone_;
  uint32_t round_ = 0;
  double now_ = 0;  // when the player sees what is new in this round
  bool isChanged_ = false;
  // The last press that counted. Those that follow soon and don't are a part of it.
  Vec2 pressed_{0};
  double pressedAt_ = -10, liftedAt_ = -10;
  Height met_;
  bool hasClosed_ = false;  // it met what closes a window
};

}  // namespace engine
