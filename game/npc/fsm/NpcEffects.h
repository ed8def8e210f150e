// The drops, grains and sparkles round people and their machines.
#pragma once
#include "engine/stage/Particles.h"

namespace game {

struct NpcEffects {
  // --- Once ---
  static void LevelUp(Object& figure);
  static void Flash(Vec3 ground);
  static void Heart(Vec3 place);

  // --- They stay on the object, and wait for Play ---
  static Particles* Watering(Object& figure);
  static Particles* Fertilizer(Object& figure);
  static Particles* Grains(Object& figure);
  static Particles* Dreams(Object& figure);
  static Particles* Rain(Object& above);
  static Particles* Trail(Object& flyer);
  static Particles* Wind(Object& seat);

  static void Switch(Particles* particles, bool isOn);
};

}  // namespace game
