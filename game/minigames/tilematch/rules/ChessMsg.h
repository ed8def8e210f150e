// The cells of a board of animal tiles, as a level's author describes them.
#pragma once
#include <cstdint>
#include <vector>

namespace game::AnimalMatch {

enum class Element : uint8_t { Star, Box, Tumbleweed, SandPrison, Friend };

// Kinds of animals count from 0. What is no animal has a negative id.
struct ChessId {
  static constexpr int kRotateBoard = -4, kWall = -3, kKey = -2, kBlank = -1;
};

struct ChessData {
  int id = 0;
  std::vector<Element> element;
};
struct SlotData {
  int row = 0, col = 0;  // row 0 is the front
};
struct SpeicalData {
  int friendId = 0;  // friends of the same number follow each other
};
struct ChessMsg {
  std::vector<ChessData> stackChess;  // the bottom first
  SlotData slot;
  SpeicalData speicalData;
};

}  // namespace game::AnimalMatch
