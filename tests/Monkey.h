// Touches whatever is on the screen, at random. It knows no feature, and so meets each new one by itself:
// what takes presses or drags, and what can be selected on the island.
#pragma once
#include <deque>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "tests/Person.h"
#include "tests/TestGame.h"

class Monkey {
 public:
  // The same seed leads to the same game again. With `trouble` the connection breaks, is slow, and the server
  // refuses requests now and then.
  Monkey(TestGame& test, Person& person, unsigned seed, bool trouble)
      : test_(test), person_(person), dice_(seed), trouble_(trouble) {}

  // They buy, harvest, sow, help each other and come home while it waits, and orders come by the clock: a
  // request may come too late.
  static void TolerateNeighbours(Critic& critic);

  // Does one thing, then waits a moment or not at all.
  void Step();
  // Plays on without a line, which comes back on the way home.
  void LoseLine();
  // Mends the connection and leaves whatever is open, until the island answers a finger. False when there is
  // no way back.
  bool GoHome();
  // On the island, with nothing open.
  bool IsHome() const;
  // The last things that the monkey has done.
  std::string Diary() const;

 private:
  // Where a finger reaches something.
  struct Target {
    engine::Vec2 at;
    std::string name;
    engine::Ref<engine::Object> thing = {};
  };

  // --- What it does ---
  void TapWidget();
  void HoldWidget();
  void DragWidget();
  void TapThing();
  void HoldThing();
  void DragThing();
  void Wander();
  void MoveCamera();
  void PressBack();
  void Type();
  void LetTimePass();
  void HearAnswers();
  void Leave();
  void MakeTrouble();

  void MendLine();
  bool HasNothingOpen() const;
  bool GoesBack();
  bool IslandAnswers();
  void Drag(const std::vector<Target>& way);

  // --- What it sees. Each is any point of the screen when there is nothing better ---
  template <class Interface>
  Target AnyWidget();
  Target AnyThing();
  Target AnyPoint();
  // Something of the island, or a bubble over it: where one calls, there is something to do.
  Target AnyPlace();
  // Chooses among names, so the bakery is as likely as the forty trees together, and prefers what it has
  // seldom chosen.
  Target AnyOf(const std::vector<Target>& targets);

  int Below(size_t count) { return int(dice_() % count); }
  bool OneIn(int count) { return Below(size_t(count)) == 0; }
  void Write(std::string deed);

  TestGame& test_;
  Person& person_;
  std::mt19937 dice_;
  const bool trouble_;
  bool isInTunnel_ = false;
  std::map<std::string, int> chosen_;  // how often, by name
  std::deque<std::string> diary_;
};
