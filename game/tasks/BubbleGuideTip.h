// What the marker of a hint says.
#pragma once
#include <functional>

#include "engine/scene/Object.h"

namespace game {

struct SoftGuideData;

// Pending
struct BubbleGuideTip {
  static void SetBubbleInfo(Object& marker, const SoftGuideData& hint, std::function<void()> onClick) {}
  static void DestroyGuideBubble(Object& marker) {}
};

}  // namespace game
