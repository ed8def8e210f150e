// What the tutorial and the features that it shows tell each other. Published on the event bus.
#pragma once

namespace game {

// A step begins.
struct EventGuideStart {
  int id, subId;
};

// The tutorial is over.
struct EventGuideEnd {};

// The player has skipped a tutorial, and its work is done.
struct EventSkipGuideEnd {
  int id;
};

// The player has done what a step may wait for.
struct NextGuide {
  int unitId = 0;
};

}  // namespace game
