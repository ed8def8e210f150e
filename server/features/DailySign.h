// The daily sign-in. A missed day costs nothing: the calendar goes on where the player left it.
#pragma once
#include "server/Realm.h"

namespace server {

struct SignInCalendar {
  int taken = 0;  // rewards so far
  Moment lastTaken = 0;
  FIELDS(taken, lastTaken)
};

}  // namespace server
