// Decides whether a press was meant for what it meets. It counts for what lies under the finger if that has
// lain there, meaning the same, long enough to be seen. Else it was meant for what was there before, and does
// nothing.
//
// - The pictures of the last seconds tell since when it has lain there. What a button means is a key that its
//   maker gives, see Box::about; that is remembered while something hides it.
// - What the player moves or uncovers by hand they expect there: rows that they scroll, signs that float over
//   the scene, and what they knew behind a window that they close.
// - People tap once more in the same place if they aren't sure that the first tap was taken. What has come
//   there since needs 0.8 s from when the finger is lifted, and a new price 1.5 s. WaitFor lists what doesn't
//   wait so long, such as what they close or collect one after another (Button::isHarmless, crosses and ways
//   back), and prices that wait wherever they lie.
//
// So a window keeps its prices away from where hands tap and sweep: then none has to wait.
#pragma once
#include <algorithm>
#include <deque>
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
struct PointerEvent;

class Seen {
 public:
  // Takes in the picture that was on the screen when this frame's input came.
  void BeginFrame();
  // Somebody has been told of a press, and may have changed what the next one meets.
  void Change() { isChanged_ = true; }
  // The scene looks different in that part of the window, or in all of it, and not by the player's hand. A
  // change that takes a while tells of each step.
  void ChangeScene(std::optional<Rect> place = {});

  // Whether a press at that time and place would be meant for what it meets: `touched`, or null.
  bool Counts(const Object* touched, Vec2 at, double time);
  // The same, of one that has come.
  bool Press(const Object* touched, Vec2 at, double time);
  // The press of that time is let go there: what it does comes now, and the hand is at that place.
  void Lift(double pressTime, Vec2 at) {
    if (!last_.isDown || pressTime != last_.time) return;
    last_.at = at, last_.lifted = kNotYet, last_.isDown = false;
  }
  // Whether what was pressed has gone, or become another one, so that the release isn't for it any more.
  bool IsOtherSince(const PointerEvent& press) const;
  // Where the last press is or was that counted.
  Vec2 LastPress() const { return last_.at; }
  // The same, if what happens now comes of it. No key is at a place.
  std::optional<Vec2> PressJustNow() const;
  // A button that has refused a press, or costs something and needs a longer look than a new one, is pale
  // until it takes presses: the part of that time which is over. 1: it doesn't wait.
  float Waited(const Button& button);
  bool IsWaiting(const Button& button) { return Waited(button) < 1; }

  // The last press has opened something that a key or a touch beside it closes.
  void Open(const Object& thing) { opened_ = {&thing, last_.at}; }
  // Whether a touch there, or a key, was meant for it, and doesn't just repeat the press that has opened it.
  bool IsSeen(const Object& thing, double time, std::optional<Vec2> touched = {}) const;
  // Whether that has been on the screen long enough to be read.
  bool IsRead(const Object& thing) const;
  // The player closes that by a key, and expects what lies behind it.
  void Close(const Object& thing);
  // The same for the whole screen: what had gone while nobody played comes back by any sign of life.
  void Wake() { CloseAt(Height({std::numeric_limits<int>::max(), 0})); }

 private:
  static constexpr double kNotYet = std::numeric_limits<double>::infinity();
  // Of its canvas. The scene, with the signs that float over it, has none, and lies below all others.
  using Height = std::optional<std::pair<int, int>>;
  // Something that takes presses, a window, or the content of a list.
  struct Spot {
    int32_t id = 0, list = 0;  // its object, and the content that it belongs to
    Vec2 scrolled{0};          // of a content
    Rect place;
    Height height;
    bool costs = false;

    bool operator==(const Spot& other) const;
    // Whether a finger there still meets it in a later picture. It may waver, or be pressed in, by that part
    // of its size.
    bool Stays(const Spot& later, Vec2 at, float slack = 0.25f) const;
  };
  struct Picture {
    std::vector<Spot> spots;      // the topmost last
    double since;                 // when it was shown
    Height closed;                // where the player had just pressed something that may have closed it
    bool isMerelyClosed = false;  // by its cross, or as they collected something

    const Spot* Find(int32_t id) const;
  };
  // What something was about when it was last in sight, with what is around it.
  struct Meaning {
    Ref<const Object> object;
    Topic about;
    double since = -kNotYet;  // it has gone on with that, and was about something else before
    // All that has changed since then is that it takes what it costs: that was missing before.
    bool isPayable = false;
    // Something that costs was bought, or the answer to that has come: the next one is bought anew.
    bool isBusy = false;
    double asked = -kNotYet;

    double Changed() const { return std::max(since, asked); }
  };
  struct Opened {
    Ref<const Object> object;
    Vec2 by{0};  // the place of the press
    double since = kNotYet;
  };
  // One that counted.
  struct Pressed {
    Vec2 at{-10'000};  // at no place
    double time = -10;
    double lifted = -10;  // when that showed, however slow the picture was
    Height height;
    bool isHarmless = false, isDown = false;
    bool isIdle = false;  // it has met nothing but the window's own back
    int32_t target = 0;   // the object that heard of it
  };
  struct Wait {
    double since, look;  // it takes so long from then on
    double End() const { return since + look; }
  };
  struct Way;  // what is passed on the way down to an object

  void CloseAt(Height height);
  void Look(double now);
  void Visit(const Object& object, const Way& above, Picture& picture);
  // The number of the picture in which it came to lie under the finger, or 0 if it was there all the time.
  size_t ComesIn(const Spot* met, Vec2 at) const;
  Wait WaitFor(const Object* touched, Vec2 at) const;

  std::deque<Picture> pictures_;
  std::unordered_map<int32_t, Meaning> meanings_;
  Opened opened_;
  Pressed last_;
  int32_t refused_ = 0;  // what the press after that has met, if it didn't count
  bool isChanged_ = false;
};

}  // namespace engine
