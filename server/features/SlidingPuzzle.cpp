// The sliding puzzle: the level that a player has reached, and the points for it.
#include "engine/core/Files.h"
#include "game/config/records/Tables.h"
#include "game/rules/GameModuleId.h"
#include "server/Deeds.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kPuzzle = int(game::GameModuleId::HuaRongDao);
constexpr const char *kPuzzleLevel = "CurrentLevel", *kPoints = "IntegralCount";

// A client that has lost its connection tells its last wins again. Each level pays once.
struct PuzzlePay {
  int level = 0;  // the last that was paid
  FIELDS(level)
};

int MostPoints() {
  static const int most = [] {
    const std::string name = "cfg_chessboard.json";
    const game::Chessboard boards(
        engine::Files::Read(engine::Files::Project("server/content/puzzle/" + name)).value_or("[]"), name);
    int points = 0;
    for (const game::ChessboardData& board : boards.DataList()) points = std::max(points, board.points);
    return points;
  }();
  return most;
}

bool AcceptPuzzle(Player& player, const PlayChange& change) {
  const int before = PlayNumber(player, kPuzzle, change.key);
  const int more = std::atoi(change.after.c_str()) - before;
  if (change.after != std::to_string(before + more))
    throw Refusal{NetWorkErrorCode::ParamError, "the game counts in whole numbers"};
  if (change.key == kPuzzleLevel && more <= 1) return more >= 0;  // less was told before
  if (change.key == kPoints && more >= 0 && more <= MostPoints()) {
    const int level = PlayNumber(player, kPuzzle, kPuzzleLevel);
    if (player.Get<PuzzlePay>().level >= level || !CountWin(player, kPuzzle)) return false;
    player.Edit<PuzzlePay>().level = level;
    Did(player, {Verb::Won, kPuzzle});
    return true;
  }
  throw Refusal{NetWorkErrorCode::ParamError, "that can't come from a board"};
}

}  // namespace

FEATURE(SlidingPuzzle) {
  AddPlayGame(game, {.id = kPuzzle,
                     .first = {{kPuzzleLevel, "1"}, {kPoints, "0"}},
                     .points = kPoints,
                     .accept = AcceptPuzzle});
}

}  // namespace server
