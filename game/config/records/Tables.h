// The tables that the server keeps encrypted, and those of the sliding puzzle.
#pragma once
#include "game/config/records/Table.h"

namespace game {

// What each level of mastery adds.
struct CareerMasterData {
  int id = 0;
  int level = 0;
  int stage = 0;        // the lowest stage of an item that it is for
  int increment = 0;    // so much more
  int probability = 0;  // percent
  FIELDS(id, level, stage, increment, probability)
};
// What it takes to get there.
struct CareerMasterConditionsData {
  int id = 0;
  int level = 0;
  int stage = 0;
  int count = 0;
  FIELDS(id, level, stage, count)
};
using CareerMaster = Table<CareerMasterData>;
using CareerMasterConditions = Table<CareerMasterConditionsData>;

struct Tables {
  CareerMaster careerMaster;
  CareerMasterConditions careerMasterConditions;
};

struct ChessboardData {
  static constexpr int kNoStepLimit = 9999;

  int id = 0;  // the level
  engine::Vec3 chessboardSize{0};
  int difficulty = 0;     // as ChessPiecesChessboardType
  int stepNumberMix = 0;  // the most steps
  int chessPiecesId = 0;  // the piece that must leave the board
  int curLevelTime = 0;
  int points = 0;
  FIELDS(id, chessboardSize, difficulty, stepNumberMix, chessPiecesId, curLevelTime, points)

  bool HasStepLimit() const { return stepNumberMix != kNoStepLimit; }
  // There is one more star for whoever wins in the fewest moves.
  int MostPoints() const { return points + HasStepLimit(); }
};
struct ChessPiecesData {
  int id = 0;
  int checkpointId = 0;  // the level
  int chessPiecesInfoId = 0;
  int move = 0;
  engine::Vec3 pos{0};
  int type = 0;
  FIELDS(id, checkpointId, chessPiecesInfoId, move, pos, type)
};
struct ChessPiecesInfoData {
  int id = 0;
  engine::Vec3 chessPiecesSize{0};
  int rotate = 0;
  std::string prefabName;
  FIELDS(id, chessPiecesSize, rotate, prefabName)
};
using Chessboard = Table<ChessboardData>;
using ChessPieces = Table<ChessPiecesData>;
using ChessPiecesInfo = Table<ChessPiecesInfoData>;

}  // namespace game
