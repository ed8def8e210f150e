// Watches every test that plays the game, and fails it for what a player would notice:
//
//   an error in the log, of client or server: also a text key without a text, a picture or a model that
//   doesn't exist, a part that a template forgot
//   the question mark that stands in for the picture of an item
//   a text that is cut off by its box
//   a grid with more in it than it has room for
//
// A test that brings one of these about on purpose says so, at any time before its end:
//   test.critic.Expect("ErrorCode:312");
#pragma once
#include <string>
#include <vector>

#include "engine/core/Log.h"

namespace engine {
class Object;
class Painter;
}  // namespace engine

class Critic {
 public:
  // Make it before the game starts.
  Critic();
  // Fails the test for each complaint, and for each expected complaint that never came.
  ~Critic();

  // Complaints that contain these words don't fail the test. After Expect there has to be one.
  void Expect(std::string words);
  void Tolerate(std::string words) { tolerated_.push_back(std::move(words)); }

  // To be called after each frame. The critic looks at the screen in some of them.
  void Watch();
  // The complaints so far, each once. They don't fail the test any more.
  std::vector<std::string> TakeComplaints();

 private:
  void Note(std::string flaw);
  void Look();
  void LookAt(engine::Object& object, engine::Painter& painter);
  void Measure(const engine::Object& object);

  std::vector<std::string> noticed_, expected_;
  size_t taken_ = 0;  // of noticed_
  std::vector<std::string> tolerated_{"refused for a test"};
  int frames_ = 0;
  const engine::Object* looksAt_ = nullptr;
  engine::LogListener listener_;
};
