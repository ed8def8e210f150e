/*
 * Reads the three tables and answers questions about them: by id, by family and level, and by what
 * follows or makes what. LoadAllConfig has to run first, since the lookups read the rows, indexes
 * and highest levels that it fills. Where nothing is found, some lookups give back the row they
 * were asked about, others null or 0, and those that go through Known throw.
 */
#include "game/minigames/merge/merge/ConfDataManager.h"

#include <cmath>
#include <numeric>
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

// All three are read into locals before a member changes, so a failure in the last still leaves
// the old tables whole. Pointers and references to rows of an earlier load are dead afterwards.
void ConfDataManager::LoadAllConfig(const std::string& folder) {
  auto pieces = Load<ChessConf>(folder + "/Chess.csv");
  auto boards = Load<ChessBoardConf>(folder + "/ChessBoard.csv");
  auto orders = Load<OrderConf>(folder + "/Order.csv");
  // Going downwards lets a list pass through several boards in a row that have none.
  for (size_t i = 1; i < boards.size(); ++i)
    if (boards[i].orderList.empty()) boards[i].orderList = boards[i - 1].orderList;
  pieces_ = std::move(pieces);
  boards_ = std::move(boards);
  orders_ = std::move(orders);
  piecesById_.Build(pieces_, &ChessConf::id);
  boardsById_.Build(boards_, &ChessBoardConf::id);
  ordersById_.Build(orders_, &OrderConf::id);
  maxLevels_.clear();
  for (const ChessConf& piece : pieces_) {
    int& highest = maxLevels_[piece.chessType];
    highest = std::max(highest, piece.chessLevel);
  }
}

const ChessConf& ConfDataManager::GetChess(int id) const { return Known(FindChess(id), "piece", id); }
const OrderConf& ConfDataManager::GetOrder(int id) const { return Known(FindOrder(id), "order", id); }

const ChessConf* ConfDataManager::FindLevel(int family, int level) const {
  const auto found = std::ranges::find_if(pieces_, [&](const ChessConf& piece) {
    return piece.chessType == family && piece.chessLevel == level;
  });
  return found == pieces_.end() ? nullptr : &*found;
}

const ChessConf& ConfDataManager::GetNext(const ChessConf& piece) const {
  const ChessConf* next = FindLevel(piece.chessType, piece.chessLevel + 1);
  return next ? *next : piece;
}

// Boards of one size form a series in the order of the file. With A, B and C, A leads to B, B to C
// and C back to B, as at(1) leaves out the first. The board has to be one of the table, and a size
// with a single board throws std::out_of_range.
const ChessBoardConf& ConfDataManager::GetNext(const ChessBoardConf& board) const {
  std::vector<const ChessBoardConf*> plots;
  for (const ChessBoardConf& other : boards_)
    if (other.chessBoardSize == board.chessBoardSize) plots.push_back(&other);
  const auto next = std::ranges::find(plots, board.id, &ChessBoardConf::id) + 1;
  return next == plots.end() ? *plots.at(1) : **next;
}

// A product of level n counts 2^(n-1), times its share of the weights. Level 1 with weight 3 and
// level 2 with weight 1 in one family give 1*3/4 + 2*1/4 = 1.25. Without products the map is
// empty.
std::map<int, float> ConfDataManager::GetYield(const ChessConf& source) const {
  const int all = std::accumulate(source.productWeight.begin(), source.productWeight.end(), 0);
  std::map<int, float> yield;
  for (size_t i = 0; i < source.productId.size(); ++i) {
    const ChessConf& product = GetChess(source.productId[i]);
    yield[product.chessType] +=
        std::exp2(float(product.chessLevel - 1)) * float(source.productWeight[i]) / float(all);
  }
  return yield;
}

const ChessConf& ConfDataManager::GetSourceOf(const ChessConf& piece) const {
  const auto isOfFamily = [&](int product) { return GetChess(product).chessType == piece.chessType; };
  const auto source = std::ranges::find_if(
      pieces_, [&](const ChessConf& other) { return std::ranges::any_of(other.productId, isOfFamily); });
  return source == pieces_.end() ? piece : *source;
}

int ConfDataManager::GetFirstOf(int family) const {
  const ChessConf* first = FindLevel(family, 1);
  return first ? first->id : 0;
}

int ConfDataManager::GetMaxLevelByChessType(int family) const { return ValueOr(maxLevels_, family); }

}  // namespace game
