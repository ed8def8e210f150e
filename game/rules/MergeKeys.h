// The keys under which the server keeps the merge game.
#pragma once
#include <string>

namespace game {

// Their first three digits. In those of a cell its row and column follow, two digits each.
enum class MergeDataTypes {
  BoardChess = 100,
  BoardCover = 101,
  EnergyNum = 201,
  LastUpdateTime = 202,
  OrderIndex = 301,
  OrderId = 302,
  GiftQue = 401,
  CollectSet = 501,
  IsPassGuide = 601,
  IsNeedInit = 701,
  Score = 801,
  BoardId = 901,
  LastBoxTime = 902
};

inline std::string KeyOf(MergeDataTypes type) { return std::to_string(int(type)); }

}  // namespace game
