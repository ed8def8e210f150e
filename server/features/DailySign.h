// The daily sign-in. A missed day costs nothing: the calendar goes on where the player left it.
#pragma once
#include "engine/core/Fields.h"

namespace server {

struct SignInCalendar {
  int taken = 0;    // rewards so far
  int lastDay = 0;  // of kDays, on which the last was taken
  FIELDS(taken, lastDay)
};

}  // namespace server
