// The mini-games, by the ids that the server knows them by.
#pragma once

namespace game {

enum class GameModuleId { DefaultGame, FishingGameId, Match, HuaRongDao, Merge, Mushroom };

}  // namespace game
