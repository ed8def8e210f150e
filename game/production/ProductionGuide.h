// What tutorials and tasks learn from the windows of production, and what they ask of them.
#pragma once
#include "engine/scene/Object.h"
#include "game/rules/ProductRecords.h"

namespace game {

struct EventGuideEnd;

struct ProductionGuide {
  // The player is being shown their first factory, with one place in its queue.
  static bool TeachesFactory();
  // The step is about something else than buying time.
  static bool HoldsFinishButton();
  static bool ClosesWindow(const EventGuideEnd& end);
  // With the tasks' arrow, when the player is being led to that item.
  static void PointAt(Object& target, int itemId);

  // --- A factory ---
  static void OnFactoryStep();  // something has begun or is done
  static void OnProductPlaced();
  static void OnProductWaits();
  static void OnProductCollected();

  // --- The first pen and the first factory: buildings are told apart by their unit ---
  // Called all the time while the window is open. The fairy says one thing at a time: to take what is ready,
  // and before the player has ever done so, what gems are good for.
  static void Teach(int unitId, const UserProduct& made);
  // The fairy promises that, and keeps her word until the player has taken it.
  static bool IsFirstHurryFree(int unitId);
  static void OnHurried(int unitId);
  static void OnAnimalFed(const UserProduct& pen);  // as it is afterwards, like the next
  static void OnCollected(int unitId, const UserProduct& left);
  static void OnWindowClosed();
};

}  // namespace game
