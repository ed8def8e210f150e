// Grows the levels of the tile-match game from a recipe, always the same ones:
//   build/release/match_levels server/content/tilematch [FROM TO]
// With two levels it grows only those from the one to the other. Each is laid out, played through once, and
// given its kinds in the order of that game, so that it can be won. Of many tries the one is kept at which
// somebody who thinks wins as often as the level wants, somebody who looks ahead needs as much of the row,
// and somebody who doesn't think mostly loses.
#include <fmt/format.h>

#include <fstream>
#include <iostream>
#include <numeric>
#include <set>
#include <utility>

#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"

using namespace game::AnimalMatch;

namespace {

using Dice = std::mt19937_64;
int Draw(Dice& dice, int low, int high) { return std::uniform_int_distribution<int>(low, high)(dice); }

struct Plan {
  int level;
  std::vector<int> widths;  // of the rows, without walls
  int wallBefore = 0;       // the wall stands before this row; 0: there is no wall
  int animals;
  int kinds = 0;  // 0: as many as make it right
  int boxes = 0, tumbleweeds = 0, prisons = 0, rotating = 0;
  int stars = 1, gaps = 0;
  bool hasTower = false, hasFriends = false, hasBoxedStack = false;
  std::vector<ChessMsg> fixed;  // cells that the level's lesson is about
};

// The first levels are small. What the others are like follows from their number.
struct FirstLevel {
  int animals, kinds, rows, widest;
};
constexpr FirstLevel kFirstLevels[] = {{9, 3, 2, 5}, {18, 4, 4, 5}, {18, 0, 5, 4}, {18, 0, 4, 4}};

// Each of these things comes with a lesson in that level, and in some of the levels after it.
constexpr int kStacks = 4, kBoxes = 8, kWalls = 24, kTumbleweeds = 40, kTurntables = 60, kPrisons = 80;

// These need no lesson of their own: a stack of five, two friends in hats, holes in the board, and a box on a
// stack.
constexpr int kTowers = 5, kFriends = 7, kGaps = 11, kBoxedStacks = 14;

struct Lesson {
  int level;
  SlotData slot;
  std::vector<ChessData> pieces;
};
const std::vector<Lesson>& Lessons() {
  static const std::vector<Lesson> kAll = {
      {kStacks, {1, 1}, {{0}, {0}, {0}}},
      {kBoxes, {1, 2}, {{0, {Element::Box}}}},
      {kWalls, {3, 2}, {{ChessId::kKey}}},
      {kTumbleweeds, {1, 2}, {{0, {Element::Tumbleweed}}}},
      {kTurntables, {2, 2}, {{ChessId::kRotateBoard}}},
      {kPrisons, {2, 2}, {{0, {Element::SandPrison}}}},
  };
  return kAll;
}

// More and more, but not evenly: a hard level is full, and after it comes a lighter one. None takes much more
// than a minute.
int AnimalsIn(int level) {
  constexpr int kLeast = 21, kMore = 40, kMoreInHard = 3;
  constexpr int kPercent[] = {100, 76, 88, 82, 94};
  const bool isHard = RandomLevelsNew::IsHard(level);
  const int percent = kPercent[isHard ? 0 : level % 5],
            animals = int((kLeast + kMore * std::pow(level / 100.0, 0.8)) * percent / 100);
  return std::max((animals + 1) / 3 * 3, kLeast) + (isHard ? kMoreInHard : 0);
}

// On a narrow board few are free at once. The later lessons need their places.
int WidestRowIn(int level) {
  if (level >= kWalls && std::ranges::count(Lessons(), level, &Lesson::level) > 0) return 6;
  return level % 3 == 0 ? 4 : 5;
}

void AddObstacles(Plan& plan) {
  const int level = plan.level;
  if (level > kBoxes && level % 3 != 1) plan.boxes = 1 + level / 25;
  if (level > kTumbleweeds && level % 3 == 1) plan.tumbleweeds = 1 + level / 60;
  if (level > kTurntables && level % 4 == 0) plan.rotating = 1;
  if (level > kPrisons && level % 3 == 2) plan.prisons = 2;
  plan.hasTower = level == kTowers || (level > kTowers && level % 3 == 0);
  plan.hasFriends = level >= kFriends && level % 4 == 3;
  if (level >= kGaps && level % 6 == 5) plan.gaps = 3;
  plan.hasBoxedStack = level >= kBoxedStacks && level % 4 == 2;
}

Plan MakePlan(int level) {
  Plan plan{.level = level};
  int rows = 0, widest = 0;
  if (level <= std::ssize(kFirstLevels)) {
    const FirstLevel& first = kFirstLevels[level - 1];
    plan.animals = first.animals;
    plan.kinds = first.kinds;
    rows = first.rows;
    widest = first.widest;
  } else {
    plan.animals = AnimalsIn(level);
    rows = std::min(8, 4 + plan.animals / 24);
    widest = WidestRowIn(level);
  }
  for (int row = 0; row < rows; ++row) plan.widths.push_back(widest - row % 2);
  if (level >= kWalls && level % 5 == 4) plan.wallBefore = level == kWalls ? 4 : std::max(3, rows / 2);

  for (const Lesson& lesson : Lessons())
    if (lesson.level == level) plan.fixed = {{lesson.pieces, lesson.slot}};
  if (plan.fixed.empty()) AddObstacles(plan);
  if (level >= BattleManager::kStarsLeaveFrom) plan.stars = 2;  // who is slow gets one of them
  return plan;
}

class Layout {
 public:
  Layout(const Plan& plan, Dice& dice) : plan_(plan), dice_(dice) {
    for (int row = 0; row < int(plan.widths.size()); ++row)
      for (int col = 0; col < plan.widths[row]; ++col) cells_.push_back({{{0}}, {row, col}});
    for (const ChessMsg& cell : plan.fixed) {
      At(cell.slot.row, cell.slot.col) = cell;
      taken_.insert(Index(cell.slot));
    }
  }

  // Puts all pieces of the plan onto the board. False when there is no room for them.
  bool Fill() {
    if (plan_.wallBefore && plan_.fixed.empty() && !Put(1, plan_.wallBefore - 1, {ChessId::kKey}))
      return false;
    for (int i = 0; i < plan_.rotating; ++i)
      if (!PutRotating()) return false;
    for (int i = 0; i < plan_.boxes; ++i)
      if (!Put(1, 99, {0, {Element::Box}})) return false;
    for (int i = 0; i < plan_.tumbleweeds; ++i)
      if (!Put(1, 99, {0, {Element::Tumbleweed}})) return false;
    for (int i = 0; i < plan_.prisons; ++i)
      if (!Put(1, 99, {0, {Element::SandPrison}})) return false;
    for (int i = 0; i < plan_.gaps; ++i)
      if (!Put(1, int(plan_.widths.size()) - 2, {ChessId::kBlank})) return false;
    if (plan_.hasFriends && !PutFriends()) return false;
    const bool first = plan_.level == 3;  // its lesson is about the star
    if (first) {
      At(0, 0).stackChess[0].element = {Element::Star};
      taken_.insert(0);
    }
    for (int i = first; i < plan_.stars; ++i)
      if (!Put(1, 99, {0, {Element::Star}})) return false;
    return Pile();
  }

  std::vector<ChessMsg>& Cells() { return cells_; }

  // The rows as the board reads them: a wall is a row of one cell.
  std::vector<std::string> Rows() const {
    std::vector<std::string> rows(plan_.widths.size());
    for (const ChessMsg& cell : cells_) {
      std::string& row = rows[cell.slot.row];
      row += row.empty() ? "{" : ",{";
      for (size_t i = 0; i < cell.stackChess.size(); ++i) {
        const ChessData& piece = cell.stackChess[i];
        std::string elements;
        for (Element e : piece.element)
          elements += e == Element::Friend ? "4-1" : fmt::format("{}{}", elements.empty() ? "" : ",", int(e));
        row += fmt::format("{}[{},({})]", i ? "," : "", piece.id, elements);
      }
      row += "}";
    }
    if (plan_.wallBefore) rows.insert(rows.begin() + plan_.wallBefore, "{[-3,()]}");
    return rows;
  }

 private:
  int Index(SlotData slot) const {
    int index = slot.col;
    for (int row = 0; row < slot.row; ++row) index += plan_.widths[row];
    return index;
  }
  ChessMsg& At(int row, int col) { return cells_[Index({row, col})]; }

  bool Put(int fromRow, int toRow, ChessData piece) {
    std::vector<int> free;
    for (int i = 0; i < int(cells_.size()); ++i)
      if (cells_[i].slot.row >= fromRow && cells_[i].slot.row <= toRow && !taken_.contains(i))
        free.push_back(i);
    if (free.empty()) return false;
    const int index = free[Draw(dice_, 0, int(free.size()) - 1)];
    cells_[index].stackChess = {std::move(piece)};
    taken_.insert(index);
    return true;
  }

  // Two side by side.
  bool PutFriends() {
    if (!Put(1, 99, {0, {Element::Friend}})) return false;
    const auto one = std::ranges::find_if(cells_, [](const ChessMsg& cell) {
      return cell.stackChess[0].element == std::vector{Element::Friend};
    });
    const int next = int(one - cells_.begin()) + 1;
    if (next == int(cells_.size()) || cells_[next].slot.row != one->slot.row || !taken_.insert(next).second)
      return false;
    cells_[next].stackChess = one->stackChess;
    return true;
  }

  // Puts a rotating cell where all six neighbours exist, are free for animals, and lie on the same side of
  // the wall.
  bool PutRotating() {
    std::vector<SlotData> free;
    for (const ChessMsg& cell : cells_) {
      if (cell.slot.row == 0 || taken_.contains(Index(cell.slot))) continue;
      bool fits = true;
      for (ChessPosition at :
           BoardController::GetOddNumberAdjacentCoordinates(cell.slot.row, cell.slot.col)) {
        const bool there =
            at.row >= 0 && at.row < int(plan_.widths.size()) && at.col >= 0 && at.col < plan_.widths[at.row];
        fits &= there && !taken_.contains(Index({at.row, at.col})) &&
                (at.row < plan_.wallBefore) == (cell.slot.row < plan_.wallBefore);
      }
      if (fits) free.push_back(cell.slot);
    }
    if (free.empty()) return false;
    const SlotData slot = free[Draw(dice_, 0, int(free.size()) - 1)];
    At(slot.row, slot.col).stackChess = {{ChessId::kRotateBoard}};
    taken_.insert(Index(slot));
    return true;
  }

  int Animals() const {
    int count = 0;
    for (const ChessMsg& cell : cells_)
      for (const ChessData& piece : cell.stackChess) count += piece.id >= 0;
    return count;
  }

  bool Pile() {
    std::vector<int> plain;
    for (int i = 0; i < int(cells_.size()); ++i)
      if (!taken_.contains(i)) plain.push_back(i);
    if (plan_.hasTower) cells_[plain[Draw(dice_, 0, int(plain.size()) - 1)]].stackChess.resize(5);
    const int wanted = std::max(plan_.animals, (Animals() + 2) / 3 * 3);
    if (plan_.level <= 3) return Animals() % 3 == 0;
    for (int missing = wanted - Animals(); missing > 0;) {
      auto& stack = cells_[plain[Draw(dice_, 0, int(plain.size()) - 1)]].stackChess;
      if (stack.size() < 5) {
        stack.push_back({0});
        --missing;
      }
    }
    if (!plan_.hasBoxedStack) return true;
    const auto behind = std::ranges::find_if(
        plain, [&](int i) { return cells_[i].slot.row > 0 && cells_[i].stackChess.size() > 1; });
    if (behind == plain.end()) return false;
    cells_[*behind].stackChess.back().element = {Element::Box};
    return true;
  }

  const Plan& plan_;
  Dice& dice_;
  std::vector<ChessMsg> cells_;
  std::set<int> taken_;
};

BattleManager Begin(int level, const std::vector<std::string>& rows) {
  BattleManager match;
  match.Init(level, BoardController::ParseNewBoard(rows));
  SpecialLevelSystem::CloseMask(match);
  return match;
}

// Those that are still on the board.
std::set<int> Pieces(const BattleManager& match) {
  std::set<int> pieces;
  for (const PlaceHolder& stack : match.boardController.holders)
    for (const ChessControl& piece : stack.handleChessList)
      if (piece.chessData.id >= 0) pieces.insert(piece.number);
  return pieces;
}

// Takes pieces at random until the board is won, and returns their order. Empty when no piece could be taken
// any more.
std::vector<int> Stroll(BattleManager match, Dice& dice) {
  std::vector<int> taken;
  while (true) {
    const std::vector<int> moves = MatchSolver::Moves(match);
    if (moves.empty()) return {};
    const int holder = moves[Draw(dice, 0, int(moves.size()) - 1)];
    const std::set<int> before = Pieces(match);
    const bool isWon = MatchSolver::Play(match, holder);
    std::ranges::set_difference(before, Pieces(match), std::back_inserter(taken));  // friends come along
    if (isWon) return taken;
  }
}

// A kind for each piece in that order, so that never more than `crowd` lie in the row.
std::vector<int> Deal(int pieces, int kinds, int crowd, Dice& dice) {
  std::vector<int> dealt, inRow(kinds);
  for (int left = pieces; left > 0; --left) {
    int lying = 0, needed = 0;
    std::vector<int> open, closed;
    for (int kind = 0; kind < kinds; ++kind) {
      lying += inRow[kind];
      if (inRow[kind]) {
        needed += 3 - inRow[kind];
        open.push_back(kind);
      } else {
        closed.push_back(kind);
      }
    }
    const bool mayOpen = !closed.empty() && lying < crowd && needed + 3 <= left;
    const bool opens = open.empty() || (mayOpen && Draw(dice, 0, 2) > 0);
    const std::vector<int>& from = opens ? closed : open;
    const int kind = from[Draw(dice, 0, int(from.size()) - 1)];
    inRow[kind] = (inRow[kind] + 1) % 3;
    dealt.push_back(kind);
  }
  return dealt;
}

// Different animals in each level.
std::vector<int> ChooseAnimals(const Plan& plan, Dice& dice) {
  std::vector<int> animals(12);
  std::iota(animals.begin(), animals.end(), 0);
  if (plan.level > 3) std::ranges::shuffle(animals, dice);
  return animals;
}

// A board for the plan, which can be won with all its stars.
std::vector<std::string> Lay(const Plan& plan, const std::vector<int>& animals, Dice& dice) {
  Layout layout(plan, dice);
  if (!layout.Fill()) return {};
  const std::vector<int> order = Stroll(Begin(plan.level, layout.Rows()), dice);
  if (order.empty()) return {};
  const bool isHard = RandomLevelsNew::IsHard(plan.level);  // then more kinds lie in the row at once
  const int kinds = plan.kinds ? plan.kinds : Draw(dice, isHard ? 8 : 6, 10),
            crowd = Draw(dice, isHard ? 6 : 5, 6);
  const std::vector<int> dealt = Deal(int(order.size()), kinds, crowd, dice);
  std::vector<ChessData*> pieces;  // by their numbers
  int wall = 0;
  for (ChessMsg& cell : layout.Cells()) {
    // A wall has two pieces of its own.
    if (plan.wallBefore && cell.slot.row == plan.wallBefore && !std::exchange(wall, 1))
      pieces.resize(pieces.size() + 2);
    for (ChessData& piece : cell.stackChess) pieces.push_back(&piece);
  }
  for (size_t i = 0; i < order.size(); ++i) pieces[order[i]]->id = animals[dealt[i]];
  return layout.Rows();
}

struct Grown {
  std::vector<std::string> rows;
  int wins = 0;  // of a hundred
};

Grown Grow(const Plan& plan) {
  // Three of a kind wait in front, for the very first taps.
  if (plan.level == 1)
    return {{"{[0,()]},{[0,()]},{[0,()]},{[1,()]},{[2,()]}", "{[1,()]},{[2,(0)]},{[2,()]},{[1,()]}"}, 100};
  const auto [least, most] = MatchSolver::WantedWins(plan.level);
  const int wanted = (least + most) / 2;
  const int mostCareless = plan.level >= BattleManager::kStarsLeaveFrom ? 2 : 10;  // of ten games
  Dice dice(uint64_t(plan.level) * 7919);
  const std::vector<int> animals = ChooseAnimals(plan, dice);
  Grown best{.wins = 999};
  const auto off = [wanted](int wins) { return std::abs(wins - wanted); };
  for (int tries = 0; tries < 20'000 && off(best.wins) > 1; ++tries) {
    const std::vector<std::string> rows = Lay(plan, animals, dice);
    if (rows.empty()) continue;
    const BattleManager match = Begin(plan.level, rows);
    constexpr int kFirstLook = 20, kFarOff = 25;
    if (off(MatchSolver::ThoughtfulWins(match, kFirstLook) * 100 / kFirstLook) > kFarOff) continue;
    if (!MatchSolver::WantedPlaces(plan.level).Has(MatchSolver::PlacesNeeded(match))) continue;
    const int wins = MatchSolver::ThoughtfulWins(match, 100);
    if (off(wins) < off(best.wins) && MatchSolver::CarelessWins(match) <= mostCareless &&
        MatchSolver::Solve(match, plan.stars, 5'000))
      best = {rows, wins};
  }
  return best;
}

}  // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const int from = argc > 3 ? std::stoi(argv[2]) : 1, to = argc > 3 ? std::stoi(argv[3]) : 100;
  for (int level = from; level <= to; ++level) {
    const Plan plan = MakePlan(level);
    const auto [rows, wins] = Grow(plan);
    fmt::print("{}: {} animals, {} of a hundred games won{}\n", level, plan.animals, wins,
               rows.empty() ? ", NOT FOUND" : "");
    std::fflush(stdout);
    if (rows.empty()) return 1;
    std::ofstream file(fmt::format("{}/LevelInfoNewConfig{}.csv", folder, level));
    file << "# Made by tools/MatchLevels.cpp\nID,Name,ChessIndex\n";
    for (size_t i = 0; i < rows.size(); ++i) file << fmt::format("{},{},\"{}\"\n", i + 1, i + 1, rows[i]);
  }
}
