#include "game/events/ActivityModule.h"

namespace game {

float ActivityModule::GetSliderValueByScoreAndRewardConf(int score, const std::vector<int>& thresholds) {
  float reached = 0;
  int last = 0;
  for (const int threshold : thresholds) {
    if (score >= threshold)
      reached += 1;
    else if (score > last)
      reached += float(score - last) / float(threshold - last);
    last = threshold;
  }
  return thresholds.empty() ? 0 : reached / float(thresholds.size());
}

}  // namespace game
