// Tells whether a state that the server has sent holds all that the player has done. The server answers in
// the order of the requests, so what follows the question is missing in the answer.
#pragma once
#include <algorithm>
#include <deque>

#include "game/shell/PerSignIn.h"

namespace game {

class StateAge : public PerSignIn {
 public:
  // The server sends a state by itself as soon as the connection is there, before the game knows of that.
  void OnConnect() { awaited_ = {true}; }
  void OnAsked() { awaited_.push_back(true); }
  // The player has changed something, and the server was told.
  void OnWork() {
    std::ranges::fill(awaited_, false);
    isCurrent_ = false;
  }
  void OnState() {
    isCurrent_ = awaited_.empty() || awaited_.front();
    if (!awaited_.empty()) awaited_.pop_front();
  }

  bool IsCurrent() const { return isCurrent_; }  // the state that came last
  bool IsAwaited() const { return !awaited_.empty(); }

 private:
  std::deque<bool> awaited_;  // for each state that is under way, whether it will be current
  bool isCurrent_ = true;
};

}  // namespace game
