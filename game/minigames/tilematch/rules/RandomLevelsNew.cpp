/*
 * Turns a template, which lists for each cell the codes that may stand there, into the cells of a
 * board. GetTemplate names a template, ParseTemplateData reads its rows, and Generate hands them
 * to a Generator. That rolls one code for each cell and leaves the animals without a kind, then
 * makes their number a multiple of three, deals out the kinds, and marks friends and stars last.
 * Each of these steps relies on what the one before it left in cells_.
 */
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/core/Random.h"
#include "game/minigames/tilematch/rules/ParseStringUtil.h"

namespace game::AnimalMatch {

namespace {

constexpr int kAnimal = -10, kStack = -9;  // codes of a template, beside those of ChessId
constexpr int kStars = 3;

// Good for one Run, which moves the cells out at its end. An animal keeps the id kAnimal until
// ShareOut, so it can be counted before it has a kind.
class Generator {
 public:
  Generator(int level, engine::Random& random)
      : random_(random), level_(level), species_(RandomLevelsNew::IsHard(level) ? 5 : 4) {}

  std::vector<ChessMsg> Run(const RandomLevelsNew::Template& rows) {
    for (int row = 0; row < int(rows.size()); ++row)
      for (int col = 0; col < int(rows[row].size()); ++col) {
        const std::vector<int>& codes = rows[row][col];
        if (codes.empty()) throw std::runtime_error("a cell of the template has no code");
        Place(codes[random_.Range(0, int(codes.size()))], {row, col});
      }
    MakeThrees();
    ShareOut();
    if (level_ == 120) AddFriends();
    AssignStars();
    return std::move(cells_);
  }

 private:
  void Place(int code, SlotData slot) {
    ChessMsg cell{.slot = slot};
    // The key is laid before the wall is stored, while cells_.size() is still the wall's own
    // index.
    if (code == ChessId::kWall) HideKey();
    if (code == kStack) {
      if (firstLayers_ < 0) firstLayers_ = int(cells_.size());
      // Two to four animals, as Range leaves out its upper end, on which the index in Run relies
      // too. MakeThrees may take one away, so a stack must start with at least two.
      cell.stackChess.resize(random_.Range(2, 5), {kAnimal});
    } else if (code == kAnimal) {
      cell.stackChess = {{kAnimal}};
    } else if (code >= 1 && code <= 3) {
      cell.stackChess = {{kAnimal, {Element(code)}}};
    } else {
      cell.stackChess = {{code >= ChessId::kRotateBoard && code < 0 ? code : 0}};
    }
    cells_.push_back(std::move(cell));
  }

  // Behind a wall is only played once its key was found. The first stack is kept: it evens out the animals.
  void HideKey() {
    const int wall = int(cells_.size());
    // For a wall at index 30 the key lands at 8 to 18. The clamps keep the index from going below
    // 0 near the start. Whatever stood there is replaced, which does no harm to the threes because
    // nothing has been counted yet.
    int place = random_.Range(std::max(0, wall - 22), std::max(0, wall - 11));
    if (place == firstLayers_) place = place > 0 ? place - 1 : place + 1;
    if (place < wall) cells_[place].stackChess = {{ChessId::kKey}};
  }

  int CountAnimals() const {
    int count = 0;
    for (const ChessMsg& cell : cells_)
      count += int(std::ranges::count(cell.stackChess, kAnimal, &ChessData::id));
    return count;
  }

  void MakeThrees() {
    // 31 animals lose one and become 30; 32 gain one and become 33. Only the first stack changes,
    // and it still holds nothing but animals, since HideKey passes it by.
    const int over = CountAnimals() % 3;
    if (over == 0) return;
    if (firstLayers_ < 0) throw std::runtime_error("the template has no stack");
    std::vector<ChessData>& stack = cells_[firstLayers_].stackChess;
    if (over == 2)
      stack.push_back({kAnimal});
    else
      stack.erase(stack.begin());
  }

  // Thirty animals of four kinds make ten triples: kinds 0 and 1 get three each, kinds 2 and 3 two
  // each. Without MakeThrees before it, some triple would be dealt incomplete.
  void ShareOut() {
    std::vector<int> kinds;
    for (int left = CountAnimals(), kind = 0; left > 0; left -= 3, kind = (kind + 1) % species_)
      kinds.insert(kinds.end(), 3, kind);
    std::ranges::shuffle(kinds, random_);
    for (ChessMsg& cell : cells_)
      for (ChessData& piece : cell.stackChess) {
        if (piece.id == kAnimal) {
          piece.id = kinds.back();
          kinds.pop_back();
        }
      }
  }

  // The lesson about friends comes on a board that has none of its own.
  void AddFriends() {
    for (ChessMsg& cell : cells_) {
      const bool taught = cell.slot.col == 2 && (cell.slot.row == 2 || cell.slot.row == 3);
      // After ShareOut a negative id can only be a special piece, so this must not run earlier,
      // when animals are negative too.
      if (!taught || cell.stackChess.size() != 1 || cell.stackChess[0].id < 0) continue;
      cell.stackChess[0].element = {Element::Friend};
      cell.speicalData.friendId = 1;
    }
  }

  // A star is added beside any element the animal already has. Friends are left out, so AddFriends
  // has to come first. The pointers hold because no list of cells or pieces changes its size here.
  void AssignStars() {
    std::vector<ChessData*> single;
    for (ChessMsg& cell : cells_)
      if (cell.stackChess.size() == 1 && cell.stackChess[0].id >= 0 && cell.speicalData.friendId == 0)
        single.push_back(&cell.stackChess[0]);
    std::ranges::shuffle(single, random_);
    for (int i = 0; i < std::min(kStars, int(single.size())); ++i)
      single[i]->element.push_back(Element::Star);
  }

  engine::Random& random_;
  const int level_, species_;
  std::vector<ChessMsg> cells_;
  int firstLayers_ = -1;
};

}  // namespace

RandomLevelsNew::Template RandomLevelsNew::ParseTemplateData(const std::vector<std::string>& rows) {
  Template parsed;
  for (const std::string& row : rows) {
    std::vector<std::vector<int>>& cells = parsed.emplace_back();
    for (const std::string& cell : ParseStringUtil::ParseStringByGroup(row, '\0', '\0', ',')) {
      std::vector<int>& codes = cells.emplace_back();
      for (const std::string& code : ParseStringUtil::ParseStringByGroup(cell, '\0', '\0', '.')) {
        std::string number = code;
        // The cell was cut at its dots, so in "(-10.1.2)" the brackets still cling to the outer
        // codes.
        std::erase_if(number, [](char c) { return c == '(' || c == ')' || c == ' '; });
        if (number.empty()) continue;
        size_t end = 0;
        codes.push_back(std::stoi(number, &end));
        // stoi stops at the first character that doesn't belong to the number, so "12x" would pass
        // as 12 without this check.
        if (end != number.size()) throw std::runtime_error(fmt::format("\"{}\" is no code of a cell", code));
      }
    }
  }
  return parsed;
}

bool RandomLevelsNew::IsHard(int level) {
  constexpr int kSurprises[] = {46, 66, 84, 93};
  // 45 is hard as a multiple of five, 46 because it is listed. A hard level also gets a fifth kind
  // of animal from the Generator.
  return level % 5 == 0 || std::ranges::count(kSurprises, level) > 0;
}

std::string RandomLevelsNew::GetTemplate(int level, engine::Random& random) {
  const int targetNumber = random.Range(0, IsHard(level) ? kHardNumber : kEasyNumber);
  return fmt::format("{}{}", IsHard(level) ? "Hard" : "Easy", random.Range(0, targetNumber));
}

std::vector<ChessMsg> RandomLevelsNew::Generate(int level, const Template& chessRandomList,
                                                engine::Random& random) {
  return Generator(level, random).Run(chessRandomList);
}

}  // namespace game::AnimalMatch
