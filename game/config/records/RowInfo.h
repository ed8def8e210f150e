// What tools want to know of the rows of tables.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/config/records/Tables.h"

namespace game {

// Values of the designers' sheets that the game doesn't look at.
enum class AccessFlag { WRITE = 1, READ, READ_WRITE, TRUNCATE, NEW = 8 };
enum class EQuality { WHITE = 1, BLUE, PURPLE, RED };

constexpr int GetTypeId(const CareerMasterData&) { return 849586100; }
constexpr int GetTypeId(const CareerMasterConditionsData&) { return -862440948; }
constexpr int GetTypeId(const ChessPiecesData&) { return -637084155; }
constexpr int GetTypeId(const ChessPiecesInfoData&) { return 1070008915; }
constexpr int GetTypeId(const ChessboardData&) { return 1518892954; }
constexpr int GetTypeId(const ItemConf&) { return -2069044415; }

std::string RowToString(const engine::Record& type, const void* row);
// "{ Id:101,Num:5,}"
template <class Row>
  requires requires(const Row& row) { GetTypeId(row); }
std::string ToString(const Row& row) {
  return RowToString(engine::RecordOf<Row>(), &row);
}

}  // namespace game
