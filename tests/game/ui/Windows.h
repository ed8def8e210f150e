// The windows that players open from the home screen and from buildings: each function opens one, whatever
// the player has.
#pragma once
#include <functional>
#include <vector>

namespace game {

std::vector<std::function<void()>> HomeWindows();
// Windows and panels further in, many of them about something that the player has: a clan, a gift, a medal.
// Where there is no such thing, nothing opens.
std::vector<std::function<void()>> InnerWindows();

}  // namespace game
