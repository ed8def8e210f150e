/*
 * Plays a person's part in a test: it looks up objects by path, finds a point where a finger can
 * touch them, pushes input events and runs frames so that the game can react. Tap goes through
 * Hold, which asks Reach for the point, waits until it counts as seen and ends in HoldAt. Time
 * passes through step_, kFrame seconds at a time, so waits are counted in frames. HoldAt keeps the
 * place and time of its touch for TapAgain.
 */
#include "tests/Person.h"

#include <charconv>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Group.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// Whether the person has had time to see what lies there.
bool IsSeen(Vec2 at) { return Run::Get<Pointers>().Counts(at); }

// The button that it is folded away behind, or null. A tap there opens a menu that has it.
const Button* MenuOf(const Object& object) {
  // The climb starts at the object itself and stops at the first Group whose alpha is exactly 0; a
  // half faded one doesn't count.
  const Object* part = &object;
  while (part && !(part->GetExact<Group>() && part->GetExact<Group>()->alpha == 0)) part = part->Parent();
  return part ? part->GetInParent<Button>() : nullptr;
}

constexpr double kFrame = 0.05;
constexpr int kStill = 6;        // frames after which a thing stands still
constexpr float kStillness = 1;  // pixels a frame that a button may waver

}  // namespace

std::string PathOf(const Object& object) {
  return object.Parent() ? PathOf(*object.Parent()) + "/" + object.name : object.name;
}

Object* Person::Find(std::string_view path) const { return FindShown(path); }

// The first part found decides: field, button, slider, then a Text among the children. A button
// with an empty text falls through, so that its label is read.
std::string Person::Read(std::string_view path) const {
  Object* object = Find(path);
  if (!object) {
    ADD_FAILURE() << "there is no " << path;
    return "";
  }
  if (const InputField* field = object->Get<InputField>()) return field->text;
  if (const Button* button = object->Get<Button>(); button && !button->text.empty()) return button->text;
  if (const Slider* bar = object->Get<Slider>()) return bar->text;
  const Text* text = object->GetInChildren<Text>();
  if (!text) ADD_FAILURE() << path << " shows no text";
  return text ? text->text : "";
}

Person::Result Person::Reach(std::string_view path, Vec2& at) const {
  const Object* object = Find(path);
  if (!object) return testing::AssertionFailure() << "there is no " << path;
  // Layout that is still queued could leave the box at its old place, and the touch would miss.
  Run::Get<LayoutQueue>().Run();
  const Box* box = Box::Of(object);
  if (!box) return testing::AssertionFailure() << path << " is not part of the interface";
  at = box->OnScreen().Center();
  const Object* touched = Run::Get<Canvases>().Touched(at);
  if (!touched) return testing::AssertionFailure() << path << " takes no touches, or lies beside the screen";
  // A button may take the touch for the label on it.
  const bool isOwner =
      object->IsChildOf(touched) && (touched->Get<PressTarget>() || touched->Get<DragTarget>());
  // A touch that lands on a part of the object is as good as one on the object itself. One on a
  // parent is fine only if that parent takes presses or drags.
  if (!touched->IsChildOf(object) && !isOwner)
    return testing::AssertionFailure() << path << " is covered by " << PathOf(*touched);
  return testing::AssertionSuccess();
}

void Person::Wait(double seconds) {
  // Sums of 0.05 may end a hair below the goal; the margin keeps that from costing another frame.
  // 0.5 s take 10 frames, 0.12 s take 3, and 0 s none.
  for (double waited = 0; waited < seconds - 1e-6; waited += kFrame) step_(kFrame);
}

Person::Result Person::WaitUntil(const std::function<bool()>& done, double atMost) {
  for (double waited = 0; waited < atMost; waited += kFrame) {
    if (done()) return testing::AssertionSuccess();
    step_(kFrame);
  }
  return testing::AssertionFailure() << "nothing of that in " << atMost << " s";
}

Person::Result Person::WaitFor(std::string_view path, double atMost) {
  if (WaitUntil([&] { return Sees(path); }, atMost)) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "no " << path << " in " << atMost << " s";
}

void Person::Send(InputEvent::Kind kind, Vec2 at) {
  Run::Get<Input>().Push(InputEvent::Finger(kind, 0, at));
  step_(kFrame);
}

void Person::HoldAt(Vec2 at, double seconds) {
  Send(InputEvent::Kind::FingerDown, at);
  Wait(seconds);
  Send(InputEvent::Kind::FingerUp, at);
  tapped_ = at;
  tappedAt_ = Run::Get<Clock>().UnscaledTime();
}

void Person::TapAgain() {
  // More than a second after the tap this does nothing. As tappedAt_ starts at -1, a clock at 0 or
  // above allows nothing before the first tap either.
  if (Run::Get<Clock>().UnscaledTime() < tappedAt_ + 1) TapAt(tapped_);
}

void Person::DragAlong(const std::vector<Vec2>& way, double seconds) {
  Send(InputEvent::Kind::FingerDown, way.front());
  // Each leg has at least 2 moves, however short. The cast cuts off: 0.3 / 0.05 comes out just
  // below 6, which makes 5 moves.
  const int steps = std::max(2, int(seconds / kFrame));
  for (size_t to = 1; to < way.size(); ++to) {
    for (int step = 1; step <= steps; ++step)
      Send(InputEvent::Kind::FingerMove, glm::mix(way[to - 1], way[to], float(step) / float(steps)));
  }
  Send(InputEvent::Kind::FingerUp, way.back());
}

void Person::DragMouse(MouseButton button, Vec2 from, Vec2 to, double seconds) {
  const auto send = [this](InputEvent event) {
    Run::Get<Input>().Push(std::move(event));
    step_(kFrame);
  };
  send(InputEvent::Mouse(from, true, button));
  const int steps = std::max(2, int(seconds / kFrame));
  for (int step = 1; step <= steps; ++step)
    send(InputEvent::Move(glm::mix(from, to, float(step) / float(steps))));
  send(InputEvent::Mouse(to, false, button));
}

void Person::TurnWheel(Vec2 at, float notches) {
  Run::Get<Input>().Push(InputEvent::Turn(at, {0, notches}));
  step_(kFrame);
}

void Person::MoveTwoFingers(const std::function<std::array<Vec2, 2>(float)>& path, double seconds) {
  const auto send = [&](InputEvent::Kind kind, float part) {
    // Both events go in before the frame runs, so the fingers move together. `path` is asked once
    // for each finger and has to answer the same for the same part.
    for (const int finger : {0, 1})
      Run::Get<Input>().Push(InputEvent::Finger(kind, finger, path(part)[size_t(finger)]));
    step_(kFrame);
  };
  send(InputEvent::Kind::FingerDown, 0);
  const int steps = std::max(2, int(seconds / kFrame));
  for (int step = 1; step <= steps; ++step) send(InputEvent::Kind::FingerMove, float(step) / float(steps));
  send(InputEvent::Kind::FingerUp, 1);
}

Person::Result Person::Tap(std::string_view path) { return Hold(path, 0); }

Person::Result Person::TapWhenReady(std::string_view path, double atMost) {
  Vec2 at{0}, before{0};
  Result reached = testing::AssertionFailure();
  int still = 0;
  for (double waited = 0; waited < atMost; waited += kFrame) {
    reached = Reach(path, at);
    // Six good frames in a row are needed, 6 * 0.05 = 0.3 s; a failed Reach or a shift of a pixel
    // or more starts the count again.
    still = reached && glm::distance(at, before) < kStillness ? still + 1 : 0;
    if (still == kStill) return Tap(path);
    before = at;
    step_(kFrame);
  }
  return reached ? testing::AssertionFailure() << path << " doesn't stand still" : reached;
}

Person::Result Person::Hold(std::string_view path, double seconds) {
  Vec2 at{0};
  const auto touch = [&](const Object* seen, double held) {
    Result reached = testing::AssertionFailure();
    // It may be on its way there, or have yet to fade in.
    const Ref<const Object> shown = seen;
    // The result isn't needed, as `reached` holds the last answer. An object that can't be reached
    // is waited for only while it is faded; otherwise the touch fails at once. A reachable one is
    // touched after 10 s even if it doesn't count as seen.
    static_cast<void>(WaitUntil([&] {
      reached = Reach(path, at);
      return reached ? IsSeen(at) : !shown || !IsFaded(*shown);
    }));
    if (reached) HoldAt(at, held);
    return reached;
  };
  const Object* found = Find(path);
  const Button* menu = found ? MenuOf(*found) : nullptr;
  // The menu gets 10 frames to open. If its button can't be touched, the touch below still tells
  // what is wrong with the object itself.
  if (menu && touch(menu->object, 0)) Wait(0.5);
  return touch(Find(path), seconds);
}

// Unlike Hold, this opens no menu and waits for no fade. The target needs only a Box and may be
// covered.
Person::Result Person::Drag(std::string_view path, std::string_view to, double seconds) {
  Vec2 from{0};
  if (Result reached = Reach(path, from); !reached) return reached;
  static_cast<void>(WaitUntil([from] { return IsSeen(from); }));
  const Object* target = Find(to);
  const Box* box = target ? Box::Of(target) : nullptr;
  if (!box) return testing::AssertionFailure() << "there is no " << to;
  DragAt(from, box->OnScreen().Center(), seconds);
  return testing::AssertionSuccess();
}

Person::Result Person::Type(std::string_view path, std::string text) {
  if (Result tapped = Tap(path); !tapped) return tapped;
  Run::Get<Input>().Push(InputEvent::Type(std::move(text)));
  step_(kFrame);
  return testing::AssertionSuccess();
}

// No object is named here, so the middle of the window stands for what has to be seen. After 10 s
// the key is pressed anyway.
void Person::PressBack() {
  static_cast<void>(WaitUntil([] { return IsSeen(Run::Get<Canvases>().Window() / 2.f); }));
  for (const bool down : {true, false}) {
    Run::Get<Input>().Push(InputEvent::Press(Key::Back, down));
    step_(kFrame);
  }
}
