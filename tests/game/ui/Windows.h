// The windows that players open from the home screen and from buildings: each function opens one, whatever
// the player has.
#pragma once
#include <functional>
#include <vector>

namespace game {

std::vector<std::function<void()>> HomeWindows();

}  // namespace game
