// The weather that is the same for all islands.
#pragma once
#include "game/protocol/GameFwd.h"

namespace server {

// Snow in the first week of this year and of the next.
void PlanWeather(game_social_sdk::GetGameConfigResp& config);

}  // namespace server
