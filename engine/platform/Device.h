// The machine that the program runs on.
#pragma once
#include <string>

namespace engine {

struct Device {
  std::string graphicsVendor;  // as its driver says; empty without a window
  int processors = 1;          // that the program may use at once
  int megabytes = 0;           // of memory
  int graphicsMegabytes = 0;   // the card's own: 0 where the processor draws, or the driver doesn't tell

  static Device Detect();
  // How long it has slept since it was started, in seconds. The system's steady clock stands still meanwhile.
  static double SecondsAsleep();
};

}  // namespace engine
