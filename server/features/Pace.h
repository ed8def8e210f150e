// A player's times, room and slots, by the rule that the game uses too.
#pragma once
#include "game/rules/Pace.h"
#include "server/Calendar.h"

namespace server {

// The game begins things before its request is under way, and so has them done some seconds earlier.
constexpr int kUnderWay = 3;
inline bool IsOver(int64_t finish) { return finish <= Now() + kUnderWay; }

// With all that the features add (Hooks::Pace), as it is now.
game::Pace PaceOf(Player& player);
// To be called before a feature changes what it adds: what was made until now was made at the old pace.
void BeforePaceChanges(Player& player);

}  // namespace server
