// What both sides know of the tile-match game.
#include "game/minigames/hub/CollectModule.h"
#include "game/shell/GameManager.h"
#include "server/features/PlayData.h"
#include "tests/FeatureFixture.h"

namespace {

void Add(Facts& facts, const std::string& key, const std::string& value) {
  // An empty value gives no fact, so a key that one side holds with nothing in it equals a key
  // that the other side lacks.
  if (!value.empty()) facts.Add("tile-match {} {}", key, value);
}

const FeatureFixture kTileMatch({
    .ofClient =
        [](Facts& facts) {
          for (const auto& [key, value] : game::GameManager::CollectModule().matchData)
            Add(facts, key, value);
        },
    .ofServer =
        [](server::Player& player, Facts& facts) {
          // Both sides pass through the same Add, so equal data gives equal facts.
          for (const auto& [key, value] : server::PlayValuesOf(player, 2)) Add(facts, key, value);
        },
});

}  // namespace
