// Text that appears as if somebody were typing it.
#pragma once
#include "engine/ui/Text.h"

namespace game {

struct AIDetectiveUtil {
  // One character more every `intervalTime` milliseconds, then `action`. A stop leaves the label as it is,
  // and is no failure, nor is the label's own end.
  static Task<> TaskShowSliceDesLabel(Ref<Text> desLabel, std::stop_token stop, Phrase label,
                                      int intervalTime, std::function<void()> action);
};

}  // namespace game
