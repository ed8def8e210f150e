/*
 * Reads the three tables of the puzzle from one folder and answers questions on them: which rows
 * belong to a board, whether a board is a challenge, and which board a level plays. The lookups
 * change nothing in the tables.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleTables.h"

#include "engine/core/Files.h"
#include "engine/core/Random.h"

namespace game {
namespace {

template <class T>
T Read(const std::string& folder, const std::string& name) {
  const auto text = Files::Read(folder + "/" + name);
  if (!text) throw std::runtime_error(fmt::format("{} can't be read", name));
  return T(*text, name);
}

}  // namespace

PuzzleTables PuzzleTables::Load(const std::string& folder) {
  return {Read<Chessboard>(folder, "cfg_chessboard.json"), Read<ChessPieces>(folder, "cfg_chesspieces.json"),
          Read<ChessPiecesInfo>(folder, "cfg_chesspiecesinfo.json")};
}

std::vector<ChessPiecesData> PuzzleTables::GetChessPiecesByCheckpointId(int board) const {
  std::vector<ChessPiecesData> rows;
  std::ranges::copy_if(ChessPiecesConfig.DataList(), std::back_inserter(rows),
                       [&](const ChessPiecesData& row) { return row.checkpointId == board; });
  return rows;
}

int PuzzleTables::BoardOf(int level) const {
  constexpr int kPollingLevel = 53;  // the first of those that come again
  if (ChessboardConfig.GetOrDefault(level)) return level;
  Random dice;
  dice.seed(uint64_t(level));  // so that a lost one comes again
  // The size of the table stands for the number of its last board, so this counts on boards
  // numbered from 1 without gaps.
  return dice.Range(kPollingLevel, int(ChessboardConfig.DataList().size()));
}

bool PuzzleTables::IsChallenge(int board) const {
  // A board that isn't in the table is no challenge, so GetCurLevelByLevel gives its number back
  // unchanged.
  const ChessboardData* row = ChessboardConfig.GetOrDefault(board);
  return row && row->difficulty == int(ChessPiecesChessboardType::Challenge);
}

}  // namespace game
