// What happens on the island in small pieces: dust, sparkles, seeds.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct Effects {
  // --- Once, where the object stands ---
  static void BuildingFinish(Object& building, float cells);
  static void Planting(Object& plot);
  static void Harvest(Object& plot);
  // Something that can be picked up.
  static void Glisten(Object& find);

  // --- Until they are destroyed ---
  static Object* Ripe(Object& plot);
  // Over a workshop that has nothing to do.
  static Object* IdleMark(Object& building);
  // Mist over the ground of a closed area of that size, and the smoke of a building that waits in it.
  static Object* AreaSmoke(Object& area, Vec3 size);
  static Object* BuildingSmoke(Object& parent);
  // A cloud of dust in which somebody is being chased.
  static Object* Scuffle(Object& place);
  // Of somebody who weeps.
  static Object* Tears(Object& figure);
  // Of a pool in which something swims.
  static Object* Splashes(Object& pool);
};

}  // namespace game
