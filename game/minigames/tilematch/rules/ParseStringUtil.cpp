/*
 * Reads a cell's text by splitting it twice with the same function: first into the pieces of the
 * stack, then each piece into its kind and its elements. The brackets stay in the parts and are
 * shed later, as first characters, as separators or as codes that match nothing. A kind that is no
 * whole number throws, while an unreadable friend number becomes 0.
 */
#include "game/minigames/tilematch/rules/ParseStringUtil.h"

#include <fmt/format.h>

#include <optional>
#include <stdexcept>

#include "engine/core/Numbers.h"

namespace game::AnimalMatch {

namespace {

std::optional<int> WholeNumber(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  if (text.starts_with('+')) text.remove_prefix(1);
  return engine::ParseNumber<int>(text);
}

int Expect(std::string_view text, std::string_view cell) {
  if (const std::optional<int> number = WholeNumber(text)) return *number;
  throw std::runtime_error(fmt::format("\"{}\" in the cell {} is no whole number", text, cell));
}

// The results are views into the text, which must outlive them. Separators in a run count as one,
// so no piece is empty.
std::vector<std::string_view> Pieces(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> pieces;
  while (true) {
    const size_t start = text.find_first_not_of(separators);
    if (start == text.npos) return pieces;
    text.remove_prefix(start);
    const size_t end = std::min(text.find_first_of(separators), text.size());
    pieces.push_back(text.substr(0, end));
    text.remove_prefix(end);
  }
}

}  // namespace

std::vector<std::string> ParseStringUtil::ParseStringByGroup(std::string_view content, char front, char rear,
                                                             char delimiter) {
  std::vector<std::string> parts(1);
  int depth = 0;
  for (char c : content) {
    // A delimiter inside a group is kept, so [7,(0,4-3)] stays one part. Empty content gives one
    // empty part.
    if (c == front || c == rear)
      depth += c == front ? 1 : -1;
    else if (c == '\n' || (c == delimiter && depth == 0)) {
      parts.emplace_back();
      continue;
    }
    parts.back() += c;
  }
  return parts;
}

ChessMsg ParseStringUtil::ParseStringToChessMsg(std::string_view content, int row, int col) {
  ChessMsg cell{.slot = {row, col}};
  if (content.empty()) throw std::runtime_error("a cell without pieces");
  for (const std::string& entry : ParseStringByGroup(content.substr(1), '[', ']', ',')) {
    // An empty entry has no bracket to drop; it yields a single part and is refused below.
    const auto parts =
        ParseStringByGroup(std::string_view(entry).substr(entry.empty() ? 0 : 1), '(', ')', ',');
    if (parts.size() < 2) throw std::runtime_error(fmt::format("a piece without elements in {}", content));
    ChessData piece{Expect(parts[0], content)};
    cell.speicalData = {};  // the top piece's counts
    // For "(0,4-3)]}" the codes are 0, 4-3 and ]}, the last of which matches nothing.
    for (std::string_view code : Pieces(parts[1], "(),")) {
      // The digit is cast, so the order of the values in Element is part of the format.
      if (code.size() == 1 && code[0] >= '0' && code[0] <= '3')
        piece.element.push_back(Element(code[0] - '0'));
      if (code.find("4-") == code.npos) continue;
      piece.element.push_back(Element::Friend);
      cell.speicalData.friendId = WholeNumber(code.substr(2)).value_or(0);
    }
    cell.stackChess.push_back(std::move(piece));
  }
  return cell;
}

std::vector<int> ParseStringUtil::ParseChildrenNodeString(std::string_view childrenNode) {
  std::vector<int> numbers;
  for (std::string_view piece : Pieces(childrenNode, "()."))
    if (piece != "-1") numbers.push_back(Expect(piece, childrenNode));
  return numbers;
}

}  // namespace game::AnimalMatch
