// The states that people can be in, by who has them. Each is an NpcActionController with a machine of its
// own, and walks as a NavAgent over the ground that WalkableGround keeps. In tests people are on the island
// only where somebody asks: see tests/game/npc/Villagers.h.
#pragma once
#include "game/npc/fsm/NpcActionBase.h"
#include "game/rules/WorkerRules.h"

namespace game {

using NpcMachine = FsmMachine<NpcActionController, NpcActionStateType>;

// Everybody's: standing, strolling and being moved; being touched and talked to.
void RegisterRoamingStates(NpcMachine& machine, bool isDefaultNpc);
void RegisterHeldStates(NpcMachine& machine);

// A worker's: resting, working as their job is, and showing off.
void RegisterRestingStates(NpcMachine& machine, NpcType job);
void RegisterWorkStates(NpcMachine& machine, NpcType job);
void RegisterShowStates(NpcMachine& machine, NpcType job);

// A visitor's: coming and going.
void RegisterTaskStates(NpcMachine& machine);

}  // namespace game
