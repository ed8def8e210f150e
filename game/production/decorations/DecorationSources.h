// Where a decoration can be had just now.
#pragma once
#include <functional>
#include <optional>

#include "engine/core/Phrase.h"

namespace game {

struct DecorationSource {
  static constexpr int64_t kNever = INT32_MAX;

  Phrase name;
  int64_t endTime = kNever;    // Unix seconds
  std::function<void()> jump;  // leads the player there

  // The factory when it makes it, else the source that ends first. None when nothing offers it, or only
  // features that are closed to the player.
  static std::optional<DecorationSource> Of(int unitId);
  // For a while only. What the store always has would keep the handbook's badge from telling of news.
  static bool IsJump(int unitId) {
    const std::optional<DecorationSource> source = Of(unitId);
    return source && source->endTime != kNever;
  }
};

}  // namespace game
