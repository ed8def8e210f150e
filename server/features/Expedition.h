// What a player has done on the expedition's island, in the run of the event that is on.
#pragma once
#include <map>

#include "server/Realm.h"

namespace server {

struct Expedition {
  struct Progress {
    int count = 0;
    bool isClaimed = false;
    FIELDS(count, isClaimed)
  };
  std::map<int, Moment> done;     // places, with the time at which they grow again; 0: never
  std::map<int, Progress> tasks;  // by their ids
  FIELDS(done, tasks)
};

}  // namespace server
