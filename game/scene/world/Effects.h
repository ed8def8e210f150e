// Dust, sparkles and seeds: what happens on the island in small pieces.
#pragma once
#include "engine/stage/Particles.h"

namespace game {

struct Effects {
  // --- Once, where the object stands ---
  static void BuildingFinish(Object& building, float cells);
  // All round something that has just been put down there.
  static void Dust(Object& building, float cells);
  // Seeds fall, and after so many seconds soil flies up.
  static constexpr float kSeedsFall = 0.3f;
  static void Planting(Object& plot);
  static void Harvest(Object& plot);
  // Something that can be picked up.
  static void Glisten(Object& find);
  // Bright paper, there and round it.
  static void Confetti(Object& parent, Vec3 place, int count, Vec3 area);

  // --- Each time they are played ---
  // Of the wheel of fortune.
  static Particles* Sparks(Object& wheel);
  // Of a float; how many drops is its burst.
  static Particles* Splash(Object& water);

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
