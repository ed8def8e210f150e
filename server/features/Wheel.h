// The wheels of fortune. Each has twelve prizes, and chests that open with the spins of its week.
#pragma once
#include "game/config/records/ItemConf.h"
#include "server/Calendar.h"

namespace server {

struct Wheel {
  static constexpr auto kSheet = "wheels";
  int type = 0, ticket = 0;
  std::vector<game::ItemConf> one, several;  // what it costs without a ticket
  int strokes = 5;                           // of "several"
  int free = 0;                              // spins each day
  int spins = 0;                             // each week
  FIELDS(type, ticket, one, several, strokes, free, spins)
};

struct WheelTurns {
  struct Turns {
    int week = 0, spun = 0, chests = 0;
    DailyCount free;
    FIELDS(week, spun, chests, free)
  };
  std::map<int, Turns> byWheel;
  FIELDS(byWheel)

  // In this week.
  Turns Of(int wheel) const;
};

}  // namespace server
