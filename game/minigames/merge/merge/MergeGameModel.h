// The board of the merge garden and all that lies on it. The rules are in MainGameController.
#pragma once
#include <map>

#include "game/minigames/merge/merge/ChessModel.h"
#include "game/minigames/merge/merge/OrderModel.h"

namespace game {

enum class CoverType { None, PlasticBag, Box };

struct ChessBaseData {
  int chessId;
  ChessPos chessPos;
};

class MergeGameModel {
 public:
  explicit MergeGameModel(const ChessBoardConf& conf);

  const ChessBoardConf* conf;
  int rowNum, colNum;

  bool IsOnBoard(ChessPos pos) const {
    return pos.row >= 0 && pos.row < rowNum && pos.col >= 0 && pos.col < colNum;
  }
  ChessPos PosOf(size_t cell) const { return {int(cell) / colNum, int(cell) % colNum}; }
  size_t CellCount() const { return pieces_.size(); }
  // The place must be on the board.
  std::optional<ChessModel>& Piece(ChessPos pos) { return pieces_[size_t(pos.row * colNum + pos.col)]; }
  CoverType& Cover(ChessPos pos) { return covers_[size_t(pos.row * colNum + pos.col)]; }
  // Null for an empty cell and beside the board.
  ChessModel* PieceAt(ChessPos pos) { return IsOnBoard(pos) && Piece(pos) ? &*Piece(pos) : nullptr; }

  ChessPos curSelectChess;
  std::vector<int> line;                          // the orders of all customers in sight, by id
  std::map<int, int> faces;                       // theirs, by order
  OrderModel orderModel;                          // of the first of them
  int orderIndex = 0;                             // how many have been served, or left out
  std::vector<ChessBaseData> orderChessDataList;  // what the last order took
  int energyNum = 0;
  DateTime lastUpdateTime;      // from when on the next point of energy is counted
  DateTime lastBoxTime;         // when a box was last opened
  std::vector<int> giftQue;     // the next one first
  std::vector<int> collectSet;  // every kind that the player has had, in that order
  bool isPassGuide = false;

 private:
  std::vector<std::optional<ChessModel>> pieces_;  // row by row
  std::vector<CoverType> covers_;
};

}  // namespace game
