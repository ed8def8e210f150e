// What happens on the island in small pieces: dust, sparkles, seeds.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct Effects {
  // --- Once, where the object stands ---
  static void BuildingFinish(Object& building, float cells);
  static void Planting(Object& plot);
  static void Harvest(Object& plot);

  // --- Until they are destroyed ---
  static Object* Ripe(Object& plot);
  // Over a workshop that has nothing to do.
  static Object* IdleMark(Object& building);
};

}  // namespace game
