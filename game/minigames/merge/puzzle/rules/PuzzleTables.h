// The boards of animal parking, as its designers drew them.
#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "game/config/records/Tables.h"

namespace game {

enum class ChessPiecesChessboardType { Easy, Normal, Hard, Challenge };

struct PuzzleTables {
  static constexpr int kNoTimeLimit = -1;
  // Twice as many moves as a board needs, at least four more: there is room to try things out.
  static constexpr int StepLimitFor(int fewest) { return fewest + std::max(4, fewest); }
  static constexpr int FewestWithin(int limit) { return limit - std::max(4, limit / 2); }
  // On the first boards everybody can walk straight out, one after the other.
  static constexpr int kLessons = 2;

  Chessboard ChessboardConfig;
  ChessPieces ChessPiecesConfig;
  ChessPiecesInfo ChessPiecesInfoConfig;

  // Throws std::runtime_error when one of the three can't be read.
  static PuzzleTables Load(const std::string& folder);

  // In the order of the file.
  std::vector<ChessPiecesData> GetChessPiecesByCheckpointId(int board) const;
  bool IsChallenge(int board) const;  // which players may skip
  // After the last board the levels count on, each with one of the later boards.
  int BoardOf(int level) const;
  // The number that players see: a challenge has that of the board before it.
  int GetCurLevelByLevel(int board) const { return IsChallenge(board) ? board - 1 : board; }
};

}  // namespace game
