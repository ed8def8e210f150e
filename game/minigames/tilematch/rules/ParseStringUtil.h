// How the levels' tables of animal tiles write a row of the board:
//
//   {[12,()]},{[5,(1)],[7,(0,4-3)]}
//
// Two cells. The first has one piece of kind 12; the second a boxed 5 and on top of it a 7 that has a star
// and is a friend of group 3.
#pragma once
#include <string>
#include <string_view>

#include "game/minigames/tilematch/rules/ChessMsg.h"

namespace game::AnimalMatch {

struct ParseStringUtil {
  // The parts between the delimiters that stand in no group. A line feed always divides.
  static std::vector<std::string> ParseStringByGroup(std::string_view content, char front, char rear,
                                                     char delimiter);
  // Throws std::runtime_error for a text that is no cell. An unknown element is ignored.
  static ChessMsg ParseStringToChessMsg(std::string_view content, int row, int col);
  // The whole numbers of a text such as "(3.5)(-1.7)", without -1.
  static std::vector<int> ParseChildrenNodeString(std::string_view childrenNode);
};

}  // namespace game::AnimalMatch
