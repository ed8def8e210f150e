// The time by which the merge garden recovers, and dates as the server keeps them.
#pragma once
#include <optional>
#include <string>

#include "game/shell/time/DateUtil.h"

namespace game {

struct MergeTime {
  // The server's: a device's clock may be wrong. What is stored may still come from such a clock, and is
  // taken for the present when it lies ahead of it.
  static DateTime Now();
  static double SecondsSince(DateTime time);
  // "2024-02-09T18:05:00.250Z", and back; nothing when it is no such text.
  static std::string ToIso(DateTime time);
  static std::optional<DateTime> FromIso(const std::string& text);
  // "02/09/2024 18:05:00", and back.
  static std::string ToGeneral(DateTime time);
  static std::optional<DateTime> FromGeneral(const std::string& text);
};

}  // namespace game
