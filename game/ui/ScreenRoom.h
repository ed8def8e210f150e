// What windows, modes and scenes leave of the home screen in sight. The one who needs most room has their
// way.
//
//   subscriptions_ += Run::Get<ScreenRoom>().Take(PlayerUIState::Money);
#pragma once
#include <array>
#include <string_view>

#include "engine/core/Holds.h"

namespace game {

// What of the home screen is in sight.
enum class PlayerUIState {
  Whole,
  Counters,  // level, people and money, but no buttons
  Money,
  Nothing
};

class ScreenRoom {
 public:
  // For as long as the hold lasts, no more than that is in sight.
  Hold Take(PlayerUIState state) { return room_[size_t(state)].Take(); }
  // For that dialog, or for a frame that is used on the main screen.
  Hold TakeFor(std::string_view dialog = {}) {
    // These reach up to where the level and the people are.
    const bool isTall = dialog == "UpgradeLevelDialog" || dialog == "PlaneDialog";
    return Take(isTall ? PlayerUIState::Money : PlayerUIState::Counters);
  }
  PlayerUIState State() const {
    using enum PlayerUIState;
    for (const PlayerUIState state : {Nothing, Money, Counters}) {
      if (room_[size_t(state)]) return state;
    }
    return Whole;
  }

 private:
  std::array<Holds, 4> room_;  // by PlayerUIState
};

}  // namespace game
