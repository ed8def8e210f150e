// How the mini-games with a scene of their own are entered and left; see GamePlayScenes.h.
#pragma once
#include "game/shell/GamePlayScenes.h"

namespace game {

IGamePlayStatus HuaRongDaoGamePlayStatus();
IGamePlayStatus MatchGamePlayStatus();
IGamePlayStatus IslandGamePlayStatus();

}  // namespace game
