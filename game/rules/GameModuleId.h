// The mini-games, by the ids that both sides know them by.
#pragma once

namespace game {

enum class GameModuleId { DefaultGame, FishingGameId, Match, HuaRongDao, Merge, Mushroom };

}  // namespace game
