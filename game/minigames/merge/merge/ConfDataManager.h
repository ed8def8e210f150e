// The merge garden's tables. The server keeps them up to date, so they are read before each visit.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Run.h"
#include "game/config/records/ConfigRows.h"

namespace game {

enum class ProduceType { None, Cycle, Once };  // None: a plain piece. The rules treat both others alike.

// A kind of piece. Two of one family and level merge into the next level.
struct ChessConf {
  int id = 0, chessType = 0;
  std::string chessTypeName;
  int chessLevel = 0;
  std::string chessName, desc;  // keys of texts
  ProduceType produceType = ProduceType::None;
  std::vector<int> productId, productWeight;
  int produceValue = 0;  // what a full producer holds
  float produceCD = 0;   // seconds in which an empty one is full again
  std::string icon;
  FIELDS(id, chessType, chessTypeName, chessLevel, chessName, desc, produceType, productId, productWeight,
         produceValue, produceCD, icon)
};

// A whole board, or what comes on the same one once its last box is open.
struct ChessBoardConf {
  int id = 0;
  std::vector<int> chessBoardSize;            // columns, rows
  std::vector<int> chessConfig, coverConfig;  // cell by cell; 0 where there is none
  std::vector<int> orderList, giftBox;        // without orders, those of the board above go on
  int maxEnergy = 0;
  float energyRecoverTime = 0;  // seconds for a point
  int startId = 0;              // from this place of the list on, orders come again at random
  FIELDS(id, chessBoardSize, chessConfig, coverConfig, orderList, giftBox, maxEnergy, energyRecoverTime,
         startId)
};

struct OrderConf {
  int id = 0;
  std::vector<int> chessId, chessNum, reward, rewardNum;
  FIELDS(id, chessId, chessNum, reward, rewardNum)
};

class ConfDataManager {
 public:
  // Reads all three from the folder. Throws std::runtime_error, and keeps what it had, when one can't be read
  // or has an id twice.
  void LoadAllConfig(const std::string& folder);

  // In the order of the file.
  const std::vector<ChessConf>& Pieces() const { return pieces_; }
  // Null for an id without a row.
  const ChessConf* FindChess(int id) const { return piecesById_.Find(id); }
  const ChessBoardConf* FindBoard(int id) const { return boardsById_.Find(id); }
  const OrderConf* FindOrder(int id) const { return ordersById_.Find(id); }
  // The following one of that size. After the last, those that came later begin anew.
  const ChessBoardConf& GetNext(const ChessBoardConf& board) const;
  // These throw std::runtime_error for one.
  const ChessConf& GetChess(int id) const;
  const OrderConf& GetOrder(int id) const;
  // Null where the family has no such level.
  const ChessConf* FindLevel(int family, int level) const;
  // What two of that piece become. At a family's highest level, or before a gap, it stays as it is.
  const ChessConf& GetNext(const ChessConf& piece) const;
  // What a tap on a source brings on average, by family and counted in pieces of level 1.
  std::map<int, float> GetYield(const ChessConf& source) const;
  // The first that makes something of that piece's family.
  const ChessConf& GetSourceOf(const ChessConf& piece) const;
  // The piece that all others of the family are merged from. Both are 0 for a family without pieces.
  int GetFirstOf(int family) const;
  int GetMaxLevelByChessType(int family) const;

 private:
  std::vector<ChessConf> pieces_;
  std::vector<ChessBoardConf> boards_;
  std::vector<OrderConf> orders_;
  RowIndex<ChessConf> piecesById_;
  RowIndex<ChessBoardConf> boardsById_;
  RowIndex<OrderConf> ordersById_;
  std::map<int, int> maxLevels_;  // by family
};

}  // namespace game
