// The base of the small signs that float over things of the scene: their state, the time they take, what can
// be collected. BubbleModule makes them, and their BubbleCanvas keeps them in place.
//
// A bubble is only active while it can be seen. So what has to go on all its life belongs into Begin and End,
// and what only pleases the eye into OnEnable and OnDisable.
#pragma once
#include <functional>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/View.h"

namespace game {

class BubbleCanvas;

// Which gives way to which: where there is no room for two, the one of the later layer is shown. It also lies
// over those of earlier ones.
enum class BubbleLayer {
  Talk,  // what people say by the way
  Call,  // somebody or something would like a visit, and can wait: few of them are shown at a time
  Usual,
  Collect,
  Finish,
  News,     // of what somebody else has done: where its place is covered, it stands beside that
  Opened,   // by the player, or by a lesson: it is always shown, if need be at the screen's edge
  Pointer,  // an arrow, which may lie over what it points at
  Count
};

// Where on its target a bubble belongs. One on the body goes while that is smaller on the screen.
enum class BubbleSpot { Top, Foot, Body };

// How the bubbles of one class behave.
struct BubbleManner {
  std::string_view kind;  // its name in the statistics
  BubbleLayer layer = BubbleLayer::Usual;
  BubbleSpot spot = BubbleSpot::Top;
  bool rises = false;       // above others: people and raccoons stand together
  bool isOfLesson = false;  // it waits while the player is at something else, such as fishing
};

class BubblePrefabBase : public View {
 public:
  Vec2 offset{0, 26};  // from the point that it floats over, in units of the canvas
  FIELDS(offset)

  // What it floats over. Null once that is gone, and then the bubble goes too.
  Object* Target() const { return target_; }
  void Close();
  // False while it waits for room, too.
  bool IsSeen() const;
  // A hidden one stays, and takes no touches.
  void Toggle(bool active);
  void Toggle() { Toggle(isHidden_); }

  void OnDestroy() final { Leave(); }

 protected:
  explicit BubblePrefabBase(BubbleManner manner) : manner_(manner) {}

  // Before it is first shown, when its maker has handed it all that it needs. The target is there.
  virtual void Begin() {}
  // After Begin, at the moment it is closed. The target may be gone.
  virtual void End() {}
  // A touch has begun: on the bubble or its target, or elsewhere. That closes what the player has opened.
  virtual void OnClickTarget(bool onIt);
  // A touch on the bubble or its target has ended where it began: it didn't move the view.
  virtual void OnTap() {}
  // What it may not cover, besides buttons, in pixels of the window.
  virtual std::vector<Rect> Spared() const { return {}; }

  // Reads anew where its target is, and goes there.
  void Follow();
  // All that it covers, in pixels of the window.
  Rect Place() const;
  // The same where it belongs, before it has risen, and once it has glided there.
  Rect Home() const;

  // For one that unfolds: while it is open it belongs to that layer.
  void SetOpened(bool opened);
  // It belongs there from now on.
  void SetSpot(BubbleSpot spot) { manner_.spot = spot; }
  void SetLayer(BubbleLayer layer) { manner_.layer = layer; }
  // The button does what the sign is for: `act_`, or else what a tap on the target does.
  void OpenClickObjectClick(Button& button);
  void OnClickBubbleFirebaseEvent() const;

  std::function<void()> act_;
  Subscriptions subscriptions_;         // they end when it is closed
  std::vector<Ref<Object>> childRects;  // parts beyond its own box that need room, too

 private:
  friend class BubbleAnchor;
  friend class BubbleCanvas;
  enum class Phase { New, Begun, Closed };

  BubbleLayer Layer() const { return isOpened_ ? BubbleLayer::Opened : manner_.layer; }
  // It shrinks with the island, and stands clear above its house.
  bool IsSign() const {
    return manner_.spot == BubbleSpot::Top && Layer() > BubbleLayer::Talk && Layer() < BubbleLayer::News;
  }
  void Leave();
  // The same, if its target has moved since.
  void Catch();
  void OnPress(const Pointers::Step& press, bool isShown);
  void OnRelease(Vec2 at);
  bool IsTouched(const Pointers::Step& press) const;
  // A touch there is one on it: long numbers and open words reach out of its own box.
  bool IsAt(Vec2 point) const;

  BubbleManner manner_;
  Phase phase_ = Phase::New;
  bool isOpened_ = false, isHidden_ = false;
  std::optional<Vec2> pressedAt_;  // by a finger that is still down
  bool isFree_ = true;             // no button lies on its place, or so close by that it can step aside
  Ref<Object> target_;
  Ref<BubbleCanvas> canvas_;
  Mat4 followed_{0};  // the place of its target
  Vec3 point_{0};     // in the world, that it floats over
  Vec2 shift_{0};     // from its place, in units of the canvas: it rises above others, or glides there
  struct Stand {
    Vec2 point{0}, size{0};  // that the place was found for
    Vec2 aside{0};
  } stand_;
};

// On everything that bubbles float over: knows them, and tells them when it moves, hides or goes.
class BubbleAnchor : public Component {
 public:
  BubbleAnchor() = default;
  BubbleAnchor(const BubbleAnchor& other) : Component(other) {}  // a copy has no bubbles yet

  // The oldest first.
  std::vector<BubblePrefabBase*> Bubbles() const;
  void Add(BubblePrefabBase& bubble);

  void OnMoved() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  std::vector<Ref<BubblePrefabBase>> bubbles_;
};

}  // namespace game
