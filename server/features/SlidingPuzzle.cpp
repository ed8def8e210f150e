// The sliding puzzle: the level that a player has reached, and the points for it.
#include "engine/core/Files.h"
#include "game/config/records/Tables.h"
#include "game/rules/GameModuleId.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"

namespace server {
namespace {

constexpr int kPuzzle = int(game::GameModuleId::HuaRongDao);
constexpr const char *kPuzzleLevel = "CurrentLevel", *kPoints = "IntegralCount";

// A client that has lost its connection tells its last wins again. Each level pays once.
struct PuzzlePay {
  int level = 0;  // the last that was paid
  FIELDS(level)
};

// Those of a board, and one for a move to spare.
int MostPoints() {
  static const int most = [] {
    const std::string name = "cfg_chessboard.json";
    const game::Chessboard boards(
        engine::Files::Read(engine::Files::Project("server/content/puzzle/" + name)).value_or("[]"), name);
    int points = 0;
    for (const game::ChessboardData& board : boards.DataList()) points = std::max(points, board.points);
    return points;
  }();
  return most + 1;
}

int WinPuzzle(Player& player, int points) {
  const int level = PlayNumber(player, kPuzzle, kPuzzleLevel);
  if (player.Get<PuzzlePay>().level >= level) return 0;
  player.Edit<PuzzlePay>().level = level;
  return std::min(points, MostPoints());
}

}  // namespace

FEATURE(SlidingPuzzle) {
  AddPlayGame(game, {.id = kPuzzle,
                     .first = {{kPuzzleLevel, "1"}, {kPoints, "0"}},
                     .points = kPoints,
                     .level = kPuzzleLevel,
                     .win = WinPuzzle});
}

}  // namespace server
