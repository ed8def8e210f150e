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
  int level = 0;    // the last that was paid
  int boards = 60;  // how many there were when the player was last here; older data don't tell
  FIELDS(level, boards)
};

const std::vector<game::ChessboardData>& Boards() {
  static const std::string name = "cfg_chessboard.json";
  static const game::Chessboard boards(
      engine::Files::Read(engine::Files::Project("server/content/puzzle/" + name)).value_or("[]"), name);
  return boards.DataList();
}

// Those of a board, and one for whoever wastes hardly a move.
int MostPoints() { return std::ranges::max(Boards(), {}, &game::ChessboardData::points).points + 1; }

int WinPuzzle(Player& player, int points) {
  const int level = PlayNumber(player, kPuzzle, kPuzzleLevel);
  if (player.Get<PuzzlePay>().level >= level) return 0;
  player.Edit<PuzzlePay>().level = level;
  return std::min(points, MostPoints());
}

// After the last board the level goes on rising, with boards that come again. When there are new ones, the
// player goes on with the first of them.
void OfferNewBoards(Player& player, int) {
  const int boards = int(Boards().size());
  if (player.Get<PuzzlePay>().boards == boards) return;
  PuzzlePay& pay = player.Edit<PuzzlePay>();
  const int known = std::exchange(pay.boards, boards);
  if (pay.level <= known) return;
  pay.level = known;
  SetPlayValue(player, kPuzzle, kPuzzleLevel, std::to_string(known + 1));
}

}  // namespace

FEATURE(SlidingPuzzle) {
  on.NewPeriod("puzzle boards", kDays, OfferNewBoards);
  AddPlayGame(game, {.id = kPuzzle,
                     .first = {{kPuzzleLevel, "1"}, {kPoints, "0"}},
                     .points = kPoints,
                     .level = kPuzzleLevel,
                     .win = WinPuzzle});
}

}  // namespace server
