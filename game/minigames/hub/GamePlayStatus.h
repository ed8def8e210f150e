// How the mini-games with a scene of their own are entered and left; see GamePlayScenes.h.
//
// A new game has a folder in game/minigames. Its values are a part of CollectModule; its file in
// server/features calls AddPlayGame (PlayData.h), and its tables stand in a folder of server/content. Its
// rules are plain code, so that a solver can prove its levels: see tilematch/rules/MatchSolver.h, and
// tools/MatchLevels.cpp, which grows them. What happens in it, it tells by messages of its own, as
// tilematch/events/MatchEvents.h.
#pragma once
#include "game/scene/GamePlayScenes.h"

namespace game {

IGamePlayStatus HuaRongDaoGamePlayStatus();
IGamePlayStatus MatchGamePlayStatus();
IGamePlayStatus IslandGamePlayStatus();

}  // namespace game
