// Somebody who does what the game points at, and writes down what that was: for walks through the tutorials
// and for whoever plays on their own.
#pragma once
#include <string>

#include "engine/scene/World.h"
#include "game/tasks/TaskArrows.h"
#include "game/tasks/tutorial/GuideHand.h"
#include "tests/game/scene/Farm.h"

namespace game {

class Newcomer : protected Farm {
 protected:
  using Farm::Farm;

  // Plays from the terms to the island.
  void Arrive();
  // Does one thing that the game shows. False when it shows nothing.
  bool Follow();
  // The part of Follow that is about the island itself: does what an arrow or the fairy shows there.
  virtual bool FollowOnIsland();
  // The newest arrow beside something that the player is led to, or null.
  static const TaskArrow* Arrow();
  // What was done so far, a line for each thing.
  const std::string& Diary() const { return diary_; }
  void Note(const std::string& what);
  // How often the last thing was done in a row.
  int Repeats() const { return repeats_; }

  // Presses the window's one large button, or closes the window by its cross.
  virtual bool Answer(const Object& dialog);
  // Whether this player would press the button.
  virtual bool IsTempting(const Button&) const { return true; }

  template <class T>
  static std::vector<T*> AllOnScreen() {
    std::vector<T*> found;
    for (const auto& scene : Run::Get<World>().Scenes())
      for (Object* root : scene->Roots())
        for (T* one : root->GetAllInChildren<T>())
          if (one->Enabled()) found.push_back(one);  // it isn't leaving
    return found;
  }
  bool IsOnScreen(const Object& thing) const;
  // Whether nothing stands in front of this place on the thing.
  bool IsInSight(const Object& thing, Vec3 place) const;
  bool TapAt(const Object& thing);
  // Looks there, and taps a part of the thing that nothing stands before. False when all of it is hidden.
  bool TapWhereSeen(const Object& thing);
  bool Tap(Vec2 at, const std::string& what);
  bool TapAtArrow();

 private:
  // Drags as the hand shows: its whole flight, from one jump back to the start to the next. Taps where it
  // rests.
  bool DragAs(Ref<GuideHand> hand, const std::string& what);

  bool hasName_ = false;
  std::string diary_, last_;
  int repeats_ = 0;
};

}  // namespace game
