// Tells whether what the server says of the player holds all that they have done. It answers in the order of
// the requests, so what follows a question is missing in its answer.
#pragma once
#include <algorithm>
#include <deque>
#include <map>
#include <string>
#include <string_view>

#include "game/shell/PerSignIn.h"

namespace game {

class StateAge : public PerSignIn {
 public:
  static constexpr std::string_view kState = "user.asset.get";

  // The server sends a state by itself as soon as the connection is there, before the game knows of that.
  // Other answers are lost with the connection before.
  void OnConnect() {
    awaited_.clear();
    OnAsked(kState);
  }
  void OnAsked(std::string_view question) { awaited_[std::string(question)].push_back(true); }
  // The player has changed something, and the server was told.
  void OnWork() {
    for (auto& [question, answers] : awaited_) std::ranges::fill(answers, false);
    isCurrent_ = false;
  }
  // An answer has come: does it hold all?
  bool OnAnswer(std::string_view question) {
    std::deque<bool>& answers = awaited_[std::string(question)];
    if (answers.empty()) return true;
    const bool isCurrent = answers.front();
    answers.pop_front();
    return isCurrent;
  }
  void OnState() { isCurrent_ = OnAnswer(kState); }

  bool IsCurrent() const { return isCurrent_; }  // the state that came last
  bool IsAwaited(std::string_view question = kState) const {
    const auto answers = awaited_.find(std::string(question));
    return answers != awaited_.end() && !answers->second.empty();
  }

 private:
  // For each answer that is under way, whether it will be current; by the questions' events.
  std::map<std::string, std::deque<bool>> awaited_;
  bool isCurrent_ = true;
};

}  // namespace game
