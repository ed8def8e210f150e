// A person at the game: finds things by the names that the views give them, and touches what is on the
// screen.
//
//   Person person([&](double seconds) { engine.Step(seconds); });
//   EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
//   EXPECT_EQ(person.Read("stashHelp/count"), "X4");
//
// Paths are those of engine/ui/FindShown.h.
#pragma once
#include <gtest/gtest.h>

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/Input.h"
#include "engine/scene/Object.h"

// The names from the canvas down to the object.
std::string PathOf(const engine::Object& object);

class Person {
 public:
  using Result = testing::AssertionResult;

  // `step` moves everything on by one frame.
  explicit Person(std::function<void(double seconds)> step) : step_(std::move(step)) {}

  void Wait(double seconds);
  // Plays on until the object is on the screen.
  Result WaitFor(std::string_view path, double atMost = 10);
  Result WaitUntil(const std::function<bool()>& done, double atMost = 10);

  // These touches fail, and say why, when the object isn't there or something else lies over it. Who touches
  // a thing by its name has seen it: they wait until a press there counts.
  Result Tap(std::string_view path);
  // Taps as soon as the object is there, stands still and nothing lies over it.
  Result TapWhenReady(std::string_view path, double atMost = 40);
  Result Hold(std::string_view path, double seconds);
  Result Drag(std::string_view path, std::string_view to, double seconds = 0.3);
  Result Type(std::string_view path, std::string text);

  // Window pixels from the lower left corner.
  void TapAt(engine::Vec2 at) { HoldAt(at, 0); }
  // Once more where a tap has just been, whatever is there by now.
  void TapAgain();
  void HoldAt(engine::Vec2 at, double seconds);
  void DragAt(engine::Vec2 from, engine::Vec2 to, double seconds = 0.3) { DragAlong({from, to}, seconds); }
  // Takes `seconds` from each point to the next.
  void DragAlong(const std::vector<engine::Vec2>& way, double seconds = 0.3);
  void DragMouse(engine::MouseButton button, engine::Vec2 from, engine::Vec2 to, double seconds = 0.3);
  void TurnWheel(engine::Vec2 at, float notches);
  // Two fingers, each where `path` says as its argument goes from 0 to 1.
  void MoveTwoFingers(const std::function<std::array<engine::Vec2, 2>(float)>& path, double seconds = 0.5);
  void PressBack();

  bool Sees(std::string_view path) const { return Find(path); }
  // The text that the object shows, or "" and a failure.
  std::string Read(std::string_view path) const;
  // Null when the object isn't on the screen.
  engine::Object* Find(std::string_view path) const;

 private:
  // Where a finger has to touch the object, or why it can't.
  Result Reach(std::string_view path, engine::Vec2& at) const;
  void Send(engine::InputEvent::Kind kind, engine::Vec2 at);

  std::function<void(double)> step_;
  engine::Vec2 tapped_{0};
  double tappedAt_ = -1;
};
