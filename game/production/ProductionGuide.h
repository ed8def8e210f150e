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
  static void OnProductSpedUp();
  static void OnProductWaits();
  static void OnProductCollected();
  static void OnFactoryClosed();

  // --- A pen, as it is afterwards ---
  static void OnPenShown(const UserProduct& pen);
  static void OnAnimalFed(const UserProduct& pen);
  static void OnAnimalDone();
  static void OnAnimalCollected(const UserProduct& pen);
};

}  // namespace game
