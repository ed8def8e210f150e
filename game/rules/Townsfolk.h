// Who asks for a favour in the hall: each kind of task is one person's.
#pragma once

namespace game {

constexpr int kTownsfolk = 11;
constexpr int TownspersonOf(int taskType) { return int(unsigned(taskType) % kTownsfolk) + 1; }  // from 1

}  // namespace game
