// The buildings that a task can lead to, and how the player is led there.
#pragma once
#include <functional>

#include "engine/scene/Object.h"
#include "game/rules/BuildRecords.h"

namespace game {

struct TaskTargets {
  // --- Finding. Null when there is none ---
  static Object* Of(Uid uid);
  // Where goods are ready, else where some can be begun, else the oldest; of plots the best seen.
  static Object* FirstOf(int unitId);
  static Object* UnfinishedOf(int unitId);

  // --- Showing. Each returns false, and does nothing, for null ---
  // With `guide` a hand points at it. `arrived` is called once it is in view.
  static bool Show(Object* target, bool guide = false, std::function<void()> arrived = nullptr);
  static bool ShowAndTap(Object* building);
  static bool Tap(Object* building);
};

}  // namespace game
