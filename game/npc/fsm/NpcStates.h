// The states that people can be in, by who has them.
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
