// The board of the merge game and all that lies on it. The rules are in MainGameController.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/minigames/merge/merge/ConfDataManager.h"
#include "game/shell/time/DateUtil.h"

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
  // Something that the charge suffices for: by chance, or the weightiest.
  int GetProductId(bool weightiest);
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
  // In which a point comes back.
  double SecondsPerPoint() const { return double(chessConf->produceCD) / chessConf->produceValue; }

  int remaindValuePoint_ = 0;
  bool isInCoolDown_ = false;
  DateTime lastConsumTime_;  // from when on the next point is counted
};

enum class CoverType { None, PlasticBag, Box };

struct OrderItemModel {
  int chessId, need;
};
// What a customer wants, and gives for it.
struct OrderModel {
  // What an order may give besides pieces.
  static constexpr int kEnergy = 201, kScore = 801;
  struct Reward {
    int id, num;
  };

  int id = 0;
  std::vector<OrderItemModel> items;
  std::vector<Reward> rewards;  // the last is its own worth in points

  // Throws std::runtime_error for an order without a row.
  void Init(int orderId);
  int CalOrderScoreReward() const;
  // For the analytics: "5,2#9,1#".
  std::string GetOrderContent() const;
};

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
  OrderModel orderModel;
  int orderIndex = 0;                             // in the board's list, counting on past its end
  std::vector<ChessBaseData> orderChessDataList;  // what the last order took
  int energyNum = 0;
  DateTime lastUpdateTime;      // from when on the next point of energy is counted
  std::vector<int> giftQue;     // the next one first
  std::vector<int> collectSet;  // every kind that the player has had, in that order
  bool isPassGuide = false;

 private:
  std::vector<std::optional<ChessModel>> pieces_;  // row by row
  std::vector<CoverType> covers_;
};

// The device's clock, by which the board recovers.
struct MergeTime {
  static DateTime Now();
  static double SecondsSince(DateTime time);
  // "2024-02-09T18:05:00.250Z", and back; nothing when it is no such text.
  static std::string ToIso(DateTime time);
  static std::optional<DateTime> FromIso(const std::string& text);
  // "02/09/2024 18:05:00", and back.
  static std::string ToGeneral(DateTime time);
  static std::optional<DateTime> FromGeneral(const std::string& text);
};

}  // namespace game
