// Small things that views do with their objects. Setting an object active, its colours and its components
// needs no help: see engine/scene/Object.h.
#pragma once
#include <string_view>
#include <vector>

#include "engine/ui/Group.h"
#include "engine/ui/Image.h"

namespace game {

struct VantorKit {
  // Shows a group or hides it without stopping what is in it. A hidden one lets touches pass.
  static void SetCanvasGroupActive(engine::Group& canvasGroup, bool active, bool blocksRaycasts = true) {
    canvasGroup.alpha = active ? 1 : 0;
    canvasGroup.takesTouches = active && blocksRaycasts;
  }
  static bool IsCanvasGroupActive(const engine::Group& canvasGroup) { return canvasGroup.alpha > 0.99f; }

  // Makes the image as large as its picture; smaller, in the same shape, when that exceeds the limits.
  static void SetNativeSize(engine::Image& image, engine::Vec2 maxWidthHeight = engine::Vec2(1e6f));

  // Moves the pivot and leaves the box where it is.
  static void SetPivot(engine::Box& box, engine::Vec2 pivot);

  // Numbers in the device's settings. An empty list takes the key away.
  static void SetPrefsIntList(std::string_view key, const std::vector<int>& numbers);
  static std::vector<int> GetPrefsIntList(std::string_view key);
};

}  // namespace game
