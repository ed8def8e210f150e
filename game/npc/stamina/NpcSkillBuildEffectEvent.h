// A skilled worker calls the building that shows their skill. Published on the event bus; it is only for the
// eye.
#pragma once
#include "game/scene/world/Construction.h"

namespace game {

class NpcActionController;

enum class NpcSkillBuildType {
  DroneIrrigationCenter,
  WeatherTree,
  WindStation,
  BicycleEnergyStation,
  FeedingCenter01,
  FeedingCenter02,
};
enum class NpcSkillWorkState { Work, Stop };

struct NpcSkillBuildEffectEvent {
  NpcActionController* npcController;
  NpcSkillBuildType buildType;
  Construction* build;  // where they work; null when that is gone
  NpcSkillWorkState workState = NpcSkillWorkState::Work;
};

}  // namespace game
