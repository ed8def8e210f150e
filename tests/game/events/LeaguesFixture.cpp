// The leagues and the wheels of fortune.
#include "game/events/LeagueMatchModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/shell/GameManager.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Leagues.h"
#include "server/features/Wheel.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Writes what the client believes in the same words as LeaguesOfServer, so that the two lists can
// be compared. Leagues with a score of 0 are left out on both sides.
void LeaguesOfClient(Facts& facts) {
  for (int id = int(LeagueMatchType::Order); id <= int(LeagueMatchType::Harbor); ++id)
    if (const int score = GameManager::LeagueMatchModule().GetLeagueMatchScoreByType(LeagueMatchType(id)))
      facts.Add("league {} score {}", id, score);
  const ResourceWheelModule& wheels = GameManager::ResourceWheelModule();
  for (const ws::PushTurntableInfo& wheel : wheels.TurntableInfos.turnlist())
    facts.Add("wheel {} spun {} chests {}", wheel.id(), wheel.totalcount(), wheel.rewardlevel());
}

// A standing can outlive its season, so those of earlier weeks are skipped here.
void LeaguesOfServer(server::Player& player, Facts& facts) {
  for (const auto& [league, standing] : player.Get<server::Leagues>().byLeague)
    if (standing.score > 0 && standing.season >= server::kWeeks.Current())
      facts.Add("league {} score {}", league, standing.score);
  // The server's wheel type is what the client calls the wheel's id. Wheels are listed even if
  // they have never been spun.
  for (const server::Wheel& wheel : server::Rows<server::Wheel>()) {
    const auto turns = player.Get<server::WheelTurns>().Of(wheel.type);
    facts.Add("wheel {} spun {} chests {}", wheel.type, turns.spun, turns.chests);
  }
}

const FeatureFixture kLeagues({.ofClient = LeaguesOfClient, .ofServer = LeaguesOfServer});

}  // namespace
}  // namespace game
