// What both sides know of the sliding puzzle.
#include "engine/core/Lookup.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/shell/GameManager.h"
#include "server/features/PlayData.h"
#include "tests/FeatureFixture.h"

namespace {

// Reports the puzzle's level, points and stars once from the client's data and once from the
// server's play values under module 3. Both texts use the same words and order, so they differ
// just when the two sides hold different values.
const FeatureFixture kPuzzle({
    .ofClient =
        [](Facts& facts) {
          const game::HuaRongDaoData& data = game::GameManager::CollectModule().huaRongDaoData;
          facts.Add("puzzle level {}, points {}, stars {}", data.CurrentLevel, data.IntegralCount,
                    data.Stars);
        },
    .ofServer =
        [](server::Player& player, Facts& facts) {
          facts.Add("puzzle level {}, points {}, stars {}", server::PlayNumber(player, 3, "CurrentLevel"),
                    server::PlayNumber(player, 3, "IntegralCount"),
                    engine::ValueOr(server::PlayValuesOf(player, 3), "Stars"));
        },
});

}  // namespace
