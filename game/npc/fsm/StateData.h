// What somebody on the island is asked to do, and how fast villagers, workers and visitors walk.
#pragma once
#include "game/scene/world/Construction.h"

namespace game {

enum class NpcActionStateType {
  Idle,
  Move,
  Action,
  Productive,
  Harvest,
  Interactive,
  Visit,
  Upgrade,
  Chat,
  DefaultNpc,
  NpcTaskToPos,
  NpcTaskBackPos,
  Transport,
  Interrupt,
  Guide,
  Recovery,
  Static,
};

struct NpcMoveData {
  Vec3 destination{0};
  bool isTeleportation = false;
  float moveSpeed = 0.8f;  // units a second
  float stopDistance = 1;
};

struct StateData {
  int npcId = 0;  // the avatar's
  NpcActionStateType type = NpcActionStateType::Idle;
  std::optional<NpcMoveData> move;       // without it they stay where they are
  Ref<Construction> targetConstruction;  // where they work, and what they look at when they are there
  int targetUnitId = 0;
};

}  // namespace game
