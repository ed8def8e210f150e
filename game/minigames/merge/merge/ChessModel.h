// The pieces of the merge garden, and the cells that they lie on.
#pragma once
#include <string>
#include <vector>

#include "game/minigames/merge/merge/ConfDataManager.h"
#include "game/minigames/merge/merge/MergeTime.h"

namespace game {

// A cell; the top left one is (0,0).
struct ChessPos {
  int row = -1, col = -1;  // no cell
  FIELDS(Named("Row", row), Named("Col", col))

  bool operator==(const ChessPos&) const = default;
  std::string ToString() const;
  static int StepDistance(ChessPos a, ChessPos b);
  static float Distance(ChessPos a, ChessPos b);

  ChessPos GetLeft() const { return {row, col - 1}; }
  ChessPos GetRight() const { return {row, col + 1}; }
  ChessPos GetUp() const { return {row - 1, col}; }
  ChessPos GetDown() const { return {row + 1, col}; }
  // Left, right, up and down, whether they are on the board or not.
  std::vector<ChessPos> GetRoundPos() const;
  // Itself and all that touch it, row by row, as far as they are on such a board.
  std::vector<ChessPos> GetValidRoundPos(int rows, int columns) const;
};

// A piece as the server keeps it.
struct ChessSavedData {
  int id = 0;
  ChessPos chessPos;
  int remaindValuePoint = 0;
  bool isInCoolDown = false;
  std::string lastConsumTime;  // ISO 8601
  FIELDS(Named("Id", id), Named("ChessPos", chessPos), Named("RemaindValuePoint", remaindValuePoint),
         Named("IsInCoolDown", isInCoolDown), Named("LastConsumTime", lastConsumTime))
};

// A piece. Producers hold a charge, which products use up and time brings back. An empty one rests until it
// is full again.
class ChessModel {
 public:
  // Both throw std::runtime_error for a piece without a row.
  ChessModel(int id, ChessPos pos);
  explicit ChessModel(const ChessSavedData& data);

  int id = 0;
  const ChessConf* chessConf = nullptr;
  ChessPos chessPos;

  int Level() const { return chessConf->chessLevel; }
  bool CheckIsProduceChess() const { return chessConf->produceType != ProduceType::None; }
  bool CheckIsCanProduce();
  // What a piece of that level takes from its producer, and brings in an order.
  static int GetProductValue(int level) { return 1 << (level - 1); }
  // Something that the charge suffices for: the weightiest, or one by chance, but rather one of the fitting.
  // After so many others it is one of the wanted, if there is any, be it among its products or not.
  int GetProductId(bool weightiest, const std::vector<int>& wanted = {}, int mostInVain = 0,
                   const std::vector<int>& fitting = {});
  void OnProduce(int productId);

  int RemaindValuePoint();
  bool IsInCoolDown();
  // Seconds until a resting one is full, counted from the last point that came back; else 0.
  int GetRecoverTime();
  // The same from now on.
  int RemainedCoolDownTime();

  ChessSavedData GetSavedData();

 private:
  void UpdateRemaindValue();
  void ConsumeValue(int points);
  bool SufficesFor(int product);
  // In which a point comes back.
  double SecondsPerPoint() const { return double(chessConf->produceCD) / chessConf->produceValue; }

  int remaindValuePoint_ = 0;
  bool isInCoolDown_ = false;
  int inVain_ = 0;           // products since the last that was wanted
  DateTime lastConsumTime_;  // from when on the next point is counted
};

}  // namespace game
