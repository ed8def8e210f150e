// What the tutorial and the features that it shows tell each other. Published on the event bus.
#pragma once

namespace game {

// A step begins.
struct EventGuideStart {
  int id, subId;
};

// The tutorial is over.
struct EventGuideEnd {
  int id = 0, subId = 0;  // which one, and its last step
};

// The player has bought the time of the animal in that slot.
struct GuideEventUpdateArrow {
  int slotId = 0;
};

// The player has skipped a tutorial, and its work is done.
struct EventSkipGuideEnd {
  int id;
};

// The player has done what a step may wait for.
struct NextGuide {
  int unitId = 0;
};

}  // namespace game
