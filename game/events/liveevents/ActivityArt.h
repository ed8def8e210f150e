// What each live event has of its own to look at, besides its placard.
//
// A new event is a row of server/content/events.csv, a state of ActivityPlacard.view, and a line in
// ActivityArt.cpp.
#pragma once
#include <string_view>

#include "engine/core/Math.h"

namespace game {

enum class ActivityType;
enum class ActivityFontColorType { Title, Progress, Delivered, SliderBg, ItemCount };

struct ActivityArt {
  std::string_view title;       // the event's text key
  Color sliderRewardBg;         // behind its bar and its rewards
  std::string_view sliderIcon;  // what scores in it

  // A plain one for an event without art.
  static const ActivityArt& Of(std::string_view title);
  // Types without colours of their own have those of trading.
  static Color GetFontColor(ActivityType type, ActivityFontColorType kind);
};

}  // namespace game
