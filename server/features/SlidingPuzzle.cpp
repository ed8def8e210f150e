// The sliding puzzle: the level that a player has reached, and the stars that each level has brought.
#include "engine/core/Files.h"
#include "engine/core/Lookup.h"
#include "game/config/records/Tables.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/PuzzleStars.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"

namespace server {
namespace {

using game::PuzzleStars;

constexpr int kPuzzle = int(game::GameModuleId::HuaRongDao);
constexpr const char *kPuzzleLevel = "CurrentLevel", *kPoints = "IntegralCount", *kLevelStars = "Stars";
// The earlier level that a win belongs to. The game names it in the same request, and takes it away again.
constexpr const char* kReplayed = "Replayed";

struct PuzzlePay {
  int boards = 60;  // how many there were when the player was last here; older data don't tell
  FIELDS(boards)
};

const game::Chessboard& Boards() {
  static const std::string name = "cfg_chessboard.json";
  static const game::Chessboard boards(
      engine::Files::Read(engine::Files::Project("server/content/puzzle/" + name)).value_or("[]"), name);
  return boards;
}

std::string StarsOf(Player& player) { return engine::ValueOr(PlayValuesOf(player, kPuzzle), kLevelStars); }

int MissingStars(const std::string& all, int level) {
  const game::ChessboardData* board = Boards().GetOrDefault(level);
  // After the last level any of the boards may come.
  if (!board) board = &*std::ranges::max_element(Boards().DataList(), {}, &game::ChessboardData::points);
  return std::max(0, board->MostPoints() - PuzzleStars::Of(all, level));
}

// Each star of a level pays once, however often a client tells of it.
int WinPuzzle(Player& player, int points) {
  const int reached = PlayNumber(player, kPuzzle, kPuzzleLevel),
            replayed = PlayNumber(player, kPuzzle, kReplayed),
            level = replayed > 0 ? std::min(replayed, reached) : reached;
  const std::string all = StarsOf(player);
  const int fresh = std::min(points, MissingStars(all, level));
  SetPlayValue(player, kPuzzle, kLevelStars, PuzzleStars::With(all, level, fresh));
  return fresh;
}

bool AcceptReplay(Player&, const PlayChange& change) {
  if (change.key != kReplayed)
    throw Refusal{game::NetWorkErrorCode::ParamError, "this game keeps no such thing"};
  return true;
}

// Older data don't tell the stars of each level: whoever has come past one has had them all.
void CountOldStars(Player& player, int last) {
  if (last > 0) return;
  std::string all = StarsOf(player);
  for (int level = PlayNumber(player, kPuzzle, kPuzzleLevel) - 1; level > 0; --level)
    all = PuzzleStars::With(all, level, MissingStars(all, level));
  SetPlayValue(player, kPuzzle, kLevelStars, all);
}

// After the last board the level goes on rising, with boards that come again. When there are new ones, the
// player goes on with the first of them.
void OfferNewBoards(Player& player, int) {
  const int boards = int(Boards().DataList().size());
  if (player.Get<PuzzlePay>().boards == boards) return;
  const int known = std::exchange(player.Edit<PuzzlePay>().boards, boards);
  if (PlayNumber(player, kPuzzle, kPuzzleLevel) <= known) return;
  SetPlayValue(player, kPuzzle, kPuzzleLevel, std::to_string(known + 1));
  SetPlayValue(player, kPuzzle, kLevelStars, StarsOf(player).substr(0, size_t(known)));
}

}  // namespace

FEATURE(SlidingPuzzle) {
  on.NewPeriod("puzzle stars", kSeasons, CountOldStars);
  on.NewPeriod("puzzle boards", kDays, OfferNewBoards);
  AddPlayGame(game, {.id = kPuzzle,
                     .first = {{kPuzzleLevel, "1"}, {kPoints, "0"}},
                     .points = kPoints,
                     .level = kPuzzleLevel,
                     .win = WinPuzzle,
                     .accept = AcceptReplay});
}

}  // namespace server
