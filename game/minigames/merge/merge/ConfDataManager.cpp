#include "game/minigames/merge/merge/ConfDataManager.h"

#include <set>
#include <stdexcept>

#include "engine/core/Lookup.h"
#include "game/base/csv/CsvHelper.h"

namespace game {
namespace {

template <class Row>
std::vector<Row> Load(const std::string& path) {
  std::vector<Row> rows;
  if (const std::string error = CsvHelper::ReadFile(path, rows); !error.empty())
    throw std::runtime_error(error);
  std::set<int> ids;
  for (const Row& row : rows)
    if (!ids.insert(row.id).second)
      throw std::runtime_error(fmt::format("{}: {} is there twice", path, row.id));
  return rows;
}

template <class Row>
const Row& Known(const Row* row, std::string_view what, int id) {
  if (!row) throw std::runtime_error(fmt::format("merge: there is no {} {}", what, id));
  return *row;
}

}  // namespace

void ConfDataManager::LoadAllConfig(const std::string& folder) {
  auto pieces = Load<ChessConf>(folder + "/Chess.csv");
  auto boards = Load<ChessBoardConf>(folder + "/ChessBoard.csv");
  auto orders = Load<OrderConf>(folder + "/Order.csv");
  for (size_t i = 1; i < boards.size(); ++i) {
    if (!boards[i].orderList.empty()) continue;
    boards[i].orderList = boards[i - 1].orderList;
    boards[i].wishList = boards[i - 1].wishList;
  }
  pieces_ = std::move(pieces);
  boards_ = std::move(boards);
  orders_ = std::move(orders);
  maxLevels_.clear();
  for (const ChessConf& piece : pieces_) {
    int& highest = maxLevels_[piece.chessType];
    highest = std::max(highest, piece.chessLevel);
  }
}

const ChessConf& ConfDataManager::GetChess(int id) const { return Known(FindChess(id), "piece", id); }
const OrderConf& ConfDataManager::GetOrder(int id) const { return Known(FindOrder(id), "order", id); }

const ChessConf& ConfDataManager::GetNext(const ChessConf& piece) const {
  const auto next = std::ranges::find_if(pieces_, [&](const ChessConf& other) {
    return other.chessType == piece.chessType && other.chessLevel == piece.chessLevel + 1;
  });
  return next == pieces_.end() ? piece : *next;
}

const ChessBoardConf& ConfDataManager::GetNext(const ChessBoardConf& board) const {
  const auto next = std::ranges::find_if(boards_, [&](const ChessBoardConf& other) {
    return other.id > board.id && other.chessBoardSize == board.chessBoardSize;
  });
  return next == boards_.end() ? board : *next;
}

int ConfDataManager::GetFirstOf(int family) const {
  const auto isFirst = [family](const ChessConf& piece) {
    return piece.chessType == family && piece.chessLevel == 1;
  };
  const auto first = std::ranges::find_if(pieces_, isFirst);
  return first == pieces_.end() ? 0 : first->id;
}

int ConfDataManager::GetMaxLevelByChessType(int family) const { return ValueOr(maxLevels_, family); }

}  // namespace game
