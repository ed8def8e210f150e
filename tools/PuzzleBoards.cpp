// Draws boards for the sliding puzzle from a recipe:
//   build/release/puzzle_boards server/content/puzzle 21-120
// draws those levels anew; without any, it does so with each that is too much like one before it, or where
// somebody has to wait for a barrier. It writes after each, and can be stopped at any time.
// A yard is filled at random. Then one piece after the other is put elsewhere, until it takes as many moves
// as its level should, and fewer without any of its carts, barriers and walkers. Of several such yards it
// takes the one that is as hard as it should be.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <atomic>
#include <bit>
#include <fstream>
#include <future>
#include <iostream>
#include <map>
#include <mutex>
#include <random>
#include <set>

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/minigames/merge/puzzle/rules/PuzzleLikeness.h"
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"

using namespace game;
using engine::JsonValue;

namespace {

using Dice = std::mt19937_64;
int Draw(Dice& dice, int low, int high) { return std::uniform_int_distribution<int>(low, high)(dice); }

struct Shape {
  const char* name;
  int width, length;
  CellState type;
};
constexpr Shape kShapes[] = {
    {"2_3", 2, 3, CellState::Normal},          {"2_4", 2, 4, CellState::Normal},
    {"2_5", 2, 5, CellState::Normal},          {"Cart_2_2", 2, 2, CellState::Shelter},
    {"Cart_2_3", 2, 3, CellState::Shelter},    {"Lift_2_2", 2, 2, CellState::LiftBarricade},
    {"Character_1", 1, 6, CellState::RoadNpc}, {"Rock_2_2", 2, 2, CellState::Shelter},
    {"Cart_2_5", 2, 5, CellState::Shelter},    {"Pond_4_4", 4, 4, CellState::Shelter},
    {"Hedge_2_4", 2, 4, CellState::Shelter}};
constexpr int kSheep = 0, kCow = 2, kCart = 3, kLift = 5, kWalker = 6, kRock = 7, kWagon = 8, kPond = 9,
              kHedge = 10;
constexpr bool IsWall(int shape) { return shape == kRock || shape == kPond || shape == kHedge; }
int InfoId(int shape, int rotate) { return shape * 4 + rotate + 1; }
int ShapeOf(const ChessPiecesData& piece) { return (piece.chessPiecesInfoId - 1) / 4; }
int RotateOf(const ChessPiecesData& piece) { return (piece.chessPiecesInfoId - 1) % 4; }
Cell SizeOf(const ChessPiecesData& piece) {
  const Shape& shape = kShapes[ShapeOf(piece)];
  return RotateOf(piece) % 2 == 0 ? Cell(shape.width, shape.length) : Cell(shape.length, shape.width);
}
Cell LowOf(const ChessPiecesData& piece) { return Cell(piece.pos.x, piece.pos.z) - SizeOf(piece) / 2; }

using Pieces = std::vector<ChessPiecesData>;
using Memories = std::map<int, PuzzleMemory>;  // of the other boards, by level

// --- The recipe ---

struct Plan {
  int id, moves;
  double effort;
  Cell size{14, 10};
  int animals = 9, carts = 0, wagons = 0, lifts = 0, walkers = 0, ponds = 0, hedges = 0;
  int rocks = 10;                         // at the rim: without them there is always somebody who can leave
  bool hasKey = true, isUpright = false;  // the key's way
  bool isOpen = false;                    // at both ends of it
  bool hasClock = false;
  bool isSmall = false;          // there is little to look at, but what looks right at first isn't
  bool hasThingAtStart = false;  // what is new can be tried out at once
  double least = 0;              // effort
  int longest = kCow;            // of those without a key
};

// What is new has come alone. Then it comes back once in ten levels, and meets the others. It gets harder up
// to the challenge of each ten, but for every fifth level, where one may breathe.
Plan MakePlan(int id) {
  constexpr double kWave[] = {1, 0.6, 0.75, 0.8, 0.85, 0.9, 0.85, 0.6, 0.85, 0.9};
  constexpr struct {
    int first, least, most;
    double effort;  // for each move
  } kStages[] = {{26, 10, 18, 2}, {13, 10, 14, 1.85}, {1, 7, 10, 1.7}};
  const auto knows = [id](std::string_view rule) { return id >= FirstLevelWith(rule); };
  const auto has = [&](std::string_view rule) { return knows(rule) && id % 10 == FirstLevelWith(rule) % 10; };
  const auto isAt = [id](std::initializer_list<int> places) {
    return std::ranges::find(places, id % 10) != places.end();
  };
  const bool isNew = std::ranges::find(kPuzzleNews, id, &PuzzleNews::level) != std::end(kPuzzleNews);
  const auto stage = *std::ranges::find_if(kStages, [&](const auto& one) { return id >= one.first; });
  Plan plan{.id = id, .moves = std::max(stage.least, int(std::lround(stage.most * kWave[id % 10])))};
  const bool isLesson = id == FirstLevelWith("key");
  plan.moves = std::min(plan.moves, isLesson ? 2 : std::max(5, id));
  plan.hasClock = has("time");
  constexpr double kChallenge = 1.15;
  plan.effort = stage.effort * plan.moves * (plan.hasClock ? kChallenge : 1);
  plan.hasKey = !has("herd");
  plan.isUpright = isAt({1, 2, 5, 7, 8});
  plan.isSmall = !knows("cart");
  if (plan.isSmall) {
    plan.size = {isLesson ? 8 : std::max(2 * id + 2, 12), plan.isUpright ? 10 : 8};
    plan.animals = id + 3;
    plan.rocks = id + 2;
  }
  if (plan.isUpright && stage.first > 1) {  // a short way has hardly any room for a plan
    plan.size.y += 2;
    plan.rocks += 2;
  }
  plan.isOpen = isAt({5}) || (id < 30 && isAt({2, 8}));
  plan.lifts = has("lifts") ? 2
                            : has("pair") || (knows("lift") && !isNew && isAt({3, 4, 6})) ||
                                  id == FirstLevelWith("lift");
  plan.walkers = has("walkers") ? 2 : has("walker") || has("pair");
  plan.wagons = has("wagon") ? 2 : 0;
  plan.carts = !plan.hasKey ? 2 : isNew ? id == FirstLevelWith("cart") : isAt({0, 3, 9}) || id % 30 == 1;
  constexpr int kAroundThings = 11;  // there is more to think of
  if (plan.lifts > 0) {
    plan.moves = std::min(plan.moves, kAroundThings);
    --plan.animals;
  }
  plan.hasThingAtStart = isNew && plan.lifts + plan.walkers + plan.wagons + plan.carts > 0;
  if (!plan.hasKey) plan.rocks += 4;
  const std::string_view yard = PuzzleYardOf(id);
  plan.ponds = yard == "pond";
  plan.hedges = yard == "hedge" ? 2 : 0;
  plan.rocks -= plan.ponds + plan.hedges;
  if (yard == "flock") {
    plan.longest = kSheep;
    plan.animals += 2;
  }
  if (plan.hasClock && stage.first > 1) {  // so much room that a plan can get long
    plan.size.y += 2;
    ++plan.animals;
    plan.longest = std::min(plan.longest, kSheep + 1);
  }
  if (!plan.hasKey) {
    plan.animals = yard == "flock" ? 6 : 7;
    plan.moves = plan.animals + 3;  // each makes one to leave
  }
  if (has("large")) {
    plan.size = {18, 11};
    plan.animals += 2;
  }
  constexpr int kMostLanes = 12;  // that a search can keep apart
  plan.animals = std::min(plan.animals, kMostLanes - plan.carts - plan.wagons);
  return plan;
}

// --- Pieces ---

// Whether no piece has a cell there.
bool IsFree(const Pieces& pieces, Cell low, Cell high) {
  return std::ranges::none_of(pieces, [&](const ChessPiecesData& piece) {
    const Cell from = LowOf(piece), to = from + SizeOf(piece);
    return from.x < high.x && low.x < to.x && from.y < high.y && low.y < to.y;
  });
}

Pieces Without(Pieces pieces, size_t piece) {
  pieces.erase(pieces.begin() + std::ptrdiff_t(piece));
  return pieces;
}

// A free place for one more.
std::optional<ChessPiecesData> Place(const Plan& plan, const Pieces& pieces, int shape, Dice& dice,
                                     bool isKey = false) {
  for (int tries = 0; tries < 300; ++tries) {
    const bool isSquare = shape == kLift || shape == kRock || shape == kPond;
    int rotate = isSquare ? 0 : Draw(dice, 0, shape == kWalker ? 1 : 3);
    if (isKey) rotate = rotate / 2 * 2 + !plan.isUpright;
    const int axis = IsWall(shape) ? 1 - rotate % 2 : rotate % 2;  // a wall's is across its way
    ChessPiecesData piece{0, plan.id, InfoId(shape, rotate), axis, {}, int(kShapes[shape].type)};
    const Cell size = SizeOf(piece);
    const Cell low(Draw(dice, 0, plan.size.x - size.x), Draw(dice, 0, plan.size.y - size.y)),
        high = low + size, centre = low + size / 2;
    const bool isAtTheRim = low.x == 0 || low.y == 0 || high.x == plan.size.x || high.y == plan.size.y;
    if ((IsWall(shape) && isAtTheRim != (shape == kRock)) || !IsFree(pieces, low, high)) continue;
    piece.pos = {centre.x, 0, centre.y};
    return piece;
  }
  return std::nullopt;
}

JsonValue ShapeRows() {
  JsonValue rows{JsonValue::List{}};
  for (int shape = 0; shape < int(std::size(kShapes)); ++shape)
    for (int rotate = 0; rotate < 4; ++rotate) {
      JsonValue& row = rows.Add(JsonValue::Object{});
      row.Set("id", InfoId(shape, rotate));
      row.Set("chessPiecesSize",
              JsonValue::Object{{"x", kShapes[shape].width}, {"y", 1}, {"z", kShapes[shape].length}});
      row.Set("rotate", rotate);
      row.Set("prefabName", kShapes[shape].name);
    }
  return rows;
}

JsonValue Vector(engine::Vec3 v) {
  return JsonValue::Object{{"x", int(v.x)}, {"y", int(v.y)}, {"z", int(v.z)}};
}
JsonValue Row(const ChessboardData& b) {
  return JsonValue::Object{{"id", b.id},
                           {"chessboardSize", Vector(b.chessboardSize)},
                           {"difficulty", b.difficulty},
                           {"stepNumberMix", b.stepNumberMix},
                           {"chessPiecesId", b.chessPiecesId},
                           {"curLevelTime", b.curLevelTime},
                           {"points", b.points}};
}
JsonValue Row(const ChessPiecesData& p) {
  return JsonValue::Object{
      {"id", p.id},     {"checkpointId", p.checkpointId}, {"chessPiecesInfoId", p.chessPiecesInfoId},
      {"move", p.move}, {"pos", Vector(p.pos)},           {"type", p.type}};
}

// --- Boards ---

struct Made {
  ChessboardData board;
  Pieces pieces;
  std::vector<PuzzleSolver::Move> moves;
  double effort = 0;

  Cell Size() const { return Cell(board.chessboardSize.x, board.chessboardSize.z); }
};

PuzzleTables TablesOf(const Made& made) {
  PuzzleTables tables;
  tables.ChessPiecesInfoConfig = ChessPiecesInfo(ToJson(ShapeRows()));
  tables.ChessboardConfig = Chessboard(ToJson(JsonValue(JsonValue::List{Row(made.board)})));
  JsonValue pieces{JsonValue::List{}};
  for (const ChessPiecesData& piece : made.pieces) pieces.Add(Row(piece));
  tables.ChessPiecesConfig = ChessPieces(ToJson(pieces));
  return tables;
}

PuzzleBoard BoardOf(const Made& made) {
  static const ChessPiecesInfo kShapeTable(ToJson(ShapeRows()));
  return PuzzleBoard(made.board, made.pieces, kShapeTable);
}

// All that can happen in a yard. It goes by the same rules as PuzzleBoard, and is so small that a search can
// look at a million positions a second: of each piece it only knows how far along its way it is.
class Lanes {
 public:
  enum Way {
    Usual,
    Waits,  // until a barrier is up or down, whenever that helps
    Round   // the walkers, instead of waiting for a gap
  };
  Lanes(const Plan& plan, const Pieces& pieces, Way way = Usual)
      : plan_(plan), pieces_(pieces), canWait_(way == Waits) {
    for (const ChessPiecesData& piece : pieces) {
      const Cell low = LowOf(piece), size = SizeOf(piece);
      const int shape = ShapeOf(piece), along = 1 - RotateOf(piece) % 2;
      if (IsWall(shape)) Block(walls_, low, size);
      if (shape == kLift) Block(lifts_, low, size);
      if (shape == kWalker && way == Round)
        Block(walks_, low + Cell(1 - along, along), size - 2 * Cell(1 - along, along));
      if (HasLane(shape)) lanes_.push_back({low, size, along});
    }
  }

  // Whether nothing that stays closes either end of the key's way.
  bool IsOpen() const { return LineOf(walls_, lanes_[0]) == 0; }

  // How many moves it takes to win from there; 0 if nobody can, or if there is too much to look at.
  int Fewest() {
    Explore();
    return moves_[0] == kNever ? 0 : moves_[0];
  }

  // With so few moves, after Fewest.
  double WaysToWin() const { return waysToWin_[0]; }

  // With everybody where it takes `most` moves to win, or as many as it can take. Those are told, too: 0 if
  // nobody can win.
  std::pair<Pieces, int> FarthestWithin(int most) {
    Explore();
    size_t best = 0;
    int farthest = 0;
    for (size_t i = 0; i < places_.size(); ++i) {
      if (places_[i] % kPhases != 0 || moves_[i] > most || moves_[i] <= farthest) continue;
      bool isComplete = true;
      for (size_t lane = 0; lane < lanes_.size(); ++lane) isComplete &= At(places_[i], lane) != kOut;
      if (!isComplete) continue;
      best = i;
      farthest = moves_[i];
    }
    Pieces pieces = pieces_;
    size_t lane = 0;
    for (ChessPiecesData& piece : pieces) {
      if (!HasLane(ShapeOf(piece))) continue;
      Cell low = LowOf(piece);
      low[lanes_[lane].along] = At(places_[best], lane);
      const Cell centre = low + SizeOf(piece) / 2;
      piece.pos = {centre.x, 0, centre.y};
      ++lane;
    }
    return {pieces, farthest};
  }

 private:
  using Position = uint64_t;  // four moves from one rise of the barriers to the next, then five bits a lane
  using Grid = std::array<std::array<uint32_t, 32>, 2>;  // what is taken: by column, and by row
  static constexpr int kPhases = 4, kBits = 5, kOut = 31, kNever = 999;
  static constexpr size_t kMost = 3000;
  struct Lane {
    Cell low, size;
    int along;  // 0 for sideways
  };

  static bool HasLane(int shape) { return !IsWall(shape) && shape != kLift && shape != kWalker; }
  static int At(Position position, size_t lane) { return int(position >> (2 + kBits * lane)) & kOut; }
  static void Block(Grid& grid, Cell low, Cell size) {
    for (int x = low.x; x < low.x + size.x; ++x) grid[0][size_t(x)] |= ((1u << size.y) - 1) << low.y;
    for (int z = low.y; z < low.y + size.y; ++z) grid[1][size_t(z)] |= ((1u << size.x) - 1) << low.x;
  }

  // What is taken on the way of that lane.
  static uint32_t LineOf(const Grid& grid, const Lane& lane) {
    const auto& lines = grid[lane.along == 1 ? 0 : 1];
    const size_t side = size_t(lane.low[1 - lane.along]);
    return lines[side] | lines[side + 1];
  }

  static constexpr uint32_t Below(int place) { return (1u << place) - 1; }

  bool IsWon(Position position) const {
    if (plan_.hasKey) return At(position, 0) == kOut;
    for (size_t lane = 0; lane < size_t(plan_.animals); ++lane)
      if (At(position, lane) != kOut) return false;
    return true;
  }

  void Explore() {
    Position first = 0;
    for (size_t lane = 0; lane < lanes_.size(); ++lane)
      first |= Position(lanes_[lane].low[lanes_[lane].along]) << (2 + kBits * lane);
    constexpr size_t kSlots = 1 << 14;
    static_assert(kSlots > 2 * kMost);
    std::vector<uint32_t> numbers(kSlots, kNever * kMost);  // of the places, by a hash
    const auto numberOf = [&](Position place) -> uint32_t& {
      size_t slot = (place * 0x9E3779B97F4A7C15) >> 50;
      while (numbers[slot] < places_.size() && places_[numbers[slot]] != place) slot = (slot + 1) % kSlots;
      return numbers[slot];
    };
    numberOf(first) = 0;
    places_ = {first};
    std::vector<std::pair<uint32_t, uint32_t>> ways;  // to, from
    std::vector<uint32_t> won;
    for (uint32_t at = 0; at < places_.size() && places_.size() < kMost; ++at) {
      const Position now = places_[at];
      if (IsWon(now)) {
        won.push_back(at);
        continue;
      }
      Grid grid = walls_;
      for (size_t i = 0; i < lanes_.size(); ++i) {
        if (At(now, i) == kOut) continue;
        Cell low = lanes_[i].low;
        low[lanes_[i].along] = At(now, i);
        Block(grid, low, lanes_[i].size);
      }
      const Position phase = lifts_ == Grid{} || canWait_ ? 0 : (now + 1) % kPhases;
      const auto reach = [&](size_t lane, int to) {
        const int shift = int(2 + kBits * lane);
        const Position next =
            ((now & ~(Position(kOut) << shift)) | Position(to) << shift) / kPhases * kPhases + phase;
        uint32_t& number = numberOf(next);
        if (number >= places_.size()) {
          number = uint32_t(places_.size());
          places_.push_back(next);
        }
        ways.emplace_back(number, at);
      };
      for (const bool isRaised : {false, true}) {
        if (!canWait_ && isRaised != (now % kPhases == 0)) continue;
        for (size_t i = 0; i < lanes_.size(); ++i) {
          const int from = At(now, i);
          if (from == kOut) continue;
          const Lane& lane = lanes_[i];
          const uint32_t taken = LineOf(grid, lane) | (isRaised ? LineOf(lifts_, lane) : 0),
                         walked = LineOf(walks_, lane);
          const int end = from + lane.size[lane.along];
          const uint32_t above = taken >> end, below = taken & Below(from);
          const int up = above ? from + std::countr_zero(above) : kOut,
                    down = below ? 32 - std::countl_zero(below) : kOut;
          if (up != from && !(walked & Below(above ? up + end - from : kOut) & ~Below(from))) reach(i, up);
          if (down != from && !(walked & Below(end) & ~Below(below ? down : 0))) reach(i, down);
        }
      }
    }
    if (places_.size() >= kMost) won.clear();
    moves_.assign(places_.size(), kNever);
    std::vector<uint32_t> begins(places_.size() + 1), froms(ways.size());
    for (const auto& [to, from] : ways) ++begins[to + 1];
    for (size_t i = 1; i < begins.size(); ++i) begins[i] += begins[i - 1];
    std::vector<uint32_t> next(begins.begin(), begins.end() - 1);
    for (const auto& [to, from] : ways) froms[next[to]++] = from;
    waysToWin_.assign(places_.size(), 0);
    for (const uint32_t at : won) moves_[at] = 0, waysToWin_[at] = 1;
    for (size_t i = 0; i < won.size(); ++i)
      for (uint32_t way = begins[won[i]]; way < begins[won[i] + 1]; ++way) {
        const uint32_t from = froms[way];
        if (moves_[from] == kNever) {
          moves_[from] = moves_[won[i]] + 1;
          won.push_back(from);
        }
        if (moves_[from] > moves_[won[i]]) waysToWin_[from] += waysToWin_[won[i]];
      }
  }

  const Plan& plan_;
  const Pieces& pieces_;
  const bool canWait_;
  std::vector<Lane> lanes_;
  Grid walls_{}, lifts_{}, walks_{};  // where nobody is safe from a walker
  std::vector<Position> places_;
  std::vector<int> moves_;  // to win from each
  std::vector<double> waysToWin_;
};

struct Sketch {
  Pieces pieces;
  int moves = 0;
  double off = 0;  // how far it is from what its level wants
};

// Whether a cart, barrier or walker makes no difference. A barrier has to stand in most ways to win.
bool IsForNothing(const Plan& plan, const Pieces& pieces, size_t thing) {
  Lanes with(plan, pieces), without(plan, Without(pieces, thing));
  return with.Fewest() == without.Fewest() &&
         (ShapeOf(pieces[thing]) != kLift || 3 * with.WaysToWin() > without.WaysToWin());
}

// Without rocks that nobody would miss, and without room that nobody needs.
Made Tidy(const Plan& plan, Sketch sketch) {
  constexpr int kSecondsForEach = 2;
  constexpr Cell kLeast(8, 7);
  for (size_t i = sketch.pieces.size(); i-- > 1;) {
    if (ShapeOf(sketch.pieces[i]) != kRock) continue;
    Pieces fewer = Without(sketch.pieces, i);
    if (Lanes(plan, fewer, Lanes::Waits).Fewest() == sketch.moves) sketch.pieces = std::move(fewer);
  }
  Cell low = plan.size, high(0);
  for (const ChessPiecesData& piece : sketch.pieces) {
    low = glm::min(low, LowOf(piece));
    high = glm::max(high, LowOf(piece) + SizeOf(piece));
  }
  const Cell size = glm::max(high - low, glm::max(kLeast, Cell(high.y - low.y, 0))),
             shift = (size - (high - low)) / 2 - low;
  for (ChessPiecesData& piece : sketch.pieces) piece.pos += engine::Vec3(shift.x, 0, shift.y);
  return {{plan.id,
           {size.x, 1, size.y},
           0,
           PuzzleTables::StepLimitFor(sketch.moves),
           plan.hasKey ? sketch.pieces[0].id : 0,
           plan.hasClock ? sketch.moves * kSecondsForEach : PuzzleTables::kNoTimeLimit,
           0},
          sketch.pieces};
}

// How far it is from a board that takes a thought.
double ThoughtMissing(const Made& made) {
  constexpr double kNoPlan = 1, kLucky = 5;
  const PuzzleBoard board = BoardOf(made);
  return (PuzzleSolver::Needs(board, PuzzleIdea::Aside) ? 0 : kNoPlan) +
         kLucky * std::max(0., PuzzleSolver::LuckWithin(board, board.Data().stepNumberMix) -
                                   PuzzleSolver::kMostLuck);
}

// Everybody sets off from where it takes as long as the level wants.
Sketch Judge(const Plan& plan, const Pieces& yard) {
  constexpr double kForNothing = 2, kClosed = 3, kHopeless = 100;
  constexpr int kNear = 3;  // only then it is worth a closer look
  Lanes lanes(plan, yard);
  const auto [pieces, moves] = lanes.FarthestWithin(plan.moves + 1);
  if (moves == 0) return {pieces, 0, kHopeless};
  Sketch sketch{pieces, moves, double(std::max(0, plan.moves - moves))};
  if (plan.isOpen && !lanes.IsOpen()) sketch.off += kClosed;
  for (size_t i = 0; i < pieces.size(); ++i) {
    const int shape = ShapeOf(pieces[i]);
    if (shape <= kCow || IsWall(shape)) continue;
    if (moves + kNear < plan.moves || IsForNothing(plan, pieces, i)) sketch.off += kForNothing;
  }
  if (plan.lifts > 0 && Lanes(plan, pieces, Lanes::Waits).Fewest() < moves) sketch.off += kForNothing;
  const bool isLesson = plan.id == FirstLevelWith("key");
  if (sketch.off == 0 && plan.hasKey && !isLesson) sketch.off = ThoughtMissing(Tidy(plan, sketch));
  return sketch;
}

// The first is the one with the key.
Pieces Fill(const Plan& plan, Dice& dice) {
  const std::tuple<int, int, int> kinds[] = {{1, kSheep, kCow},
                                             {plan.ponds, kPond, kPond},
                                             {plan.hedges, kHedge, kHedge},
                                             {plan.animals - 1, kSheep, plan.longest},
                                             {plan.wagons, kWagon, kWagon},
                                             {plan.carts, kCart, kCart + 1},
                                             {plan.lifts, kLift, kLift},
                                             {plan.rocks, kRock, kRock}};
  while (true) {
    Pieces pieces;
    bool isFull = false;
    for (const auto& [count, first, last] : kinds)
      for (int i = 0; i < count && !isFull; ++i) {
        const auto piece = Place(plan, pieces, Draw(dice, first, last), dice, pieces.empty());
        isFull = !piece;
        if (piece) pieces.push_back(*piece);
      }
    if (isFull) continue;
    for (size_t i = 0; i < pieces.size(); ++i) pieces[i].id = plan.id * 100 + int(i) + 1;
    return pieces;
  }
}

// The same with one piece elsewhere.
std::optional<Pieces> Shift(const Plan& plan, Pieces pieces, Dice& dice) {
  const auto piece = pieces.begin() + Draw(dice, 0, int(pieces.size()) - 1);
  const ChessPiecesData before = *piece;
  piece->pos.x = -99;  // out of the way
  const int shape = ShapeOf(before);
  const bool isFirst = piece == pieces.begin();
  const int other = shape <= kCow ? Draw(dice, kSheep, isFirst ? kCow : plan.longest) : shape;
  const auto moved = Place(plan, pieces, other, dice, isFirst);
  if (!moved) return std::nullopt;
  *piece = *moved;
  piece->id = before.id;
  return pieces;
}

// What goes up goes right then, and the other way round.
Made Turn(Made made) {
  for (ChessPiecesData& piece : made.pieces) {
    const Cell low = LowOf(piece);
    const int shape = ShapeOf(piece);
    if (shape != kRock && shape != kLift) {
      piece.chessPiecesInfoId = InfoId(shape, RotateOf(piece) ^ 1);
      piece.move = 1 - piece.move;
    }
    const Cell centre = Cell(low.y, low.x) + SizeOf(piece) / 2;
    piece.pos = {centre.x, 0, centre.y};
  }
  std::swap(made.board.chessboardSize.x, made.board.chessboardSize.z);
  return made;
}

bool CanBePlayed(const Made& made) {
  const PuzzleTables tables = TablesOf(made);
  const PuzzleTuning tuning;
  return std::ranges::all_of(std::array{30, 60}, [&](int framesPerSecond) {
    PuzzleYard yard(tables, made.board.id, tuning);
    return PuzzleSolver::Play(yard, made.moves, framesPerSecond, 0.5);
  });
}

// Nobody wins in the fewest moves without getting by each. False if there is no place for that.
bool AddWalkers(Plan plan, Made& made, Dice& dice) {
  constexpr int kTries = 100;
  plan.size = made.Size();
  const Pieces others = made.pieces;
  const int moves = Lanes(plan, others).Fewest();
  for (int walkers = 0, tries = 0; walkers < plan.walkers; ++tries) {
    auto walker = Place(plan, made.pieces, kWalker, dice);
    if (!walker || tries == kTries) return false;
    Pieces pieces = others;
    pieces.push_back(*walker);
    if (Lanes(plan, pieces, Lanes::Round).Fewest() == moves) continue;
    walker->id = made.pieces.back().id + 1;
    made.pieces.push_back(*walker);
    ++walkers;
  }
  return true;
}

// Nothing if it is a walk in the park or down to luck, or like another one.
std::optional<Made> Finish(const Plan& plan, const Memories& others, const Sketch& sketch, Dice& dice) {
  constexpr double kDull = 0.5, kLeast = 2, kPuzzling = 1.5;
  Made made = Tidy(plan, sketch);
  if (!AddWalkers(plan, made, dice)) return std::nullopt;
  const PuzzleBoard board = BoardOf(made);
  const auto moves = PuzzleSolver::Solve(board);
  if (!moves || int(moves->size()) != sketch.moves) return std::nullopt;
  made.moves = *moves;
  const PuzzleMemory memory(board, made.moves);
  if (std::ranges::any_of(others, [&](const auto& other) {
        return memory.Likeness(other.second) > PuzzleMemory::kMostAlike;
      }))
    return std::nullopt;
  if (PuzzleSolver::IdleThings(board) + PuzzleSolver::IdleMoves(board) > 0) return std::nullopt;
  if (plan.hasThingAtStart && !PuzzleSolver::HasThingForTheStart(board)) return std::nullopt;
  const double count = double(made.moves.size()), decisions = PuzzleSolver::DecisionsOf(board);
  if (decisions < (plan.hasKey ? kDull * count : kLeast) || decisions > kPuzzling * count ||
      !CanBePlayed(made))
    return std::nullopt;
  made.effort = PuzzleSolver::EffortOf(board);
  return made.effort > plan.least ? std::optional(made) : std::nullopt;
}

std::optional<Made> Try(const Plan& plan, const Memories& others, int dices) {
  constexpr int kChanges = 5000, kLooks = 20;
  Dice dice{uint64_t(dices)};
  Sketch sketch = Judge(plan, Fill(plan, dice));
  // At first one that is a little worse, too: else no change helps any more.
  std::exponential_distribution<double> worse(1);
  for (int i = 0, looks = 0; i < kChanges && looks < kLooks; ++i) {
    const auto pieces = Shift(plan, sketch.pieces, dice);
    if (!pieces) continue;
    Sketch next = Judge(plan, *pieces);
    if (next.off > sketch.off + worse(dice) * (1 - double(i) / kChanges)) continue;
    sketch = std::move(next);
    if (sketch.off > 0) continue;
    ++looks;
    if (auto made = Finish(plan, others, sketch, dice)) return made;
  }
  return std::nullopt;
}

// Of some the one that is as hard as it should be. What takes too long wants less.
Made Choose(Plan plan, const Memories& others) {
  constexpr int kAtOnce = 2, kWanted = 3, kPatience = 9;
  constexpr double kNear = 0.25;
  std::vector<Made> found;
  bool isNear = false;
  std::mutex lock;
  for (int dices = plan.id * 10'000; found.empty(); dices += kPatience, --plan.moves) {
    std::atomic<int> next = dices;
    std::vector<std::future<void>> searches;
    for (int i = 0; i < kAtOnce; ++i)
      searches.push_back(std::async(std::launch::async, [&] {
        while (next < dices + kPatience) {
          auto made = Try(plan, others, next++);
          const std::lock_guard guard(lock);
          isNear |= made && std::abs(made->effort - plan.effort) < kNear * plan.effort;
          if (made) found.push_back(std::move(*made));
          if (isNear || found.size() >= kWanted) return;
        }
      }));
    for (auto& search : searches) search.get();
  }
  return *std::ranges::min_element(found, {},
                                   [&](const Made& made) { return std::abs(made.effort - plan.effort); });
}

void Write(const std::string& folder, const std::vector<Made>& all) {
  const auto write = [&](const char* name, const JsonValue& table) {
    std::ofstream file(folder + "/" + name);
    file << "[\n";
    for (size_t i = 0; i < table.Items().size(); ++i)
      file << ToJson(table[i]) << (i + 1 < table.Items().size() ? ",\n" : "\n");
    file << "]\n";
  };
  JsonValue boards{JsonValue::List{}}, pieces{JsonValue::List{}};
  for (const Made& made : all) {
    boards.Add(Row(made.board));
    for (const ChessPiecesData& piece : made.pieces) pieces.Add(Row(piece));
  }
  write("cfg_chessboard.json", boards);
  write("cfg_chesspieces.json", pieces);
  write("cfg_chesspiecesinfo.json", ShapeRows());
}

}  // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  std::set<int> wanted;
  for (int i = 2; i < argc; ++i) {
    const std::string levels = argv[i];
    const int last = std::stoi(levels.substr(levels.find('-') + 1));
    for (int id = std::stoi(levels); id <= last; ++id) wanted.insert(id);
  }
  const PuzzleTables kept = PuzzleTables::Load(folder);
  std::vector<Made> all;
  Memories memories;  // of those that stay
  const auto isLikeOthers = [&](const PuzzleMemory& memory) {
    return std::ranges::any_of(memories, [&](const auto& other) {
      return memory.Likeness(other.second) > PuzzleMemory::kMostAlike;
    });
  };
  const auto memoryOf = [](const Made& made) {
    const PuzzleBoard board = BoardOf(made);
    return PuzzleMemory(board, *PuzzleSolver::Solve(board));
  };
  for (const ChessboardData& row : kept.ChessboardConfig.DataList()) {
    const Made made{row, kept.GetChessPiecesByCheckpointId(row.id)};
    all.push_back(made.Size().y > made.Size().x ? Turn(made) : made);  // as wide as the screens
    if (row.id <= PuzzleTables::kLessons || wanted.contains(row.id)) continue;
    const PuzzleMemory memory = memoryOf(made);
    if (argc == 2 && (isLikeOthers(memory) || PuzzleSolver::IdleMoves(BoardOf(made)) > 0))
      wanted.insert(row.id);
    else
      memories.emplace(row.id, memory);
  }
  std::cout << fmt::format("To draw: {}\n", fmt::join(wanted, " ")) << std::flush;
  for (Made& made : all) {
    const int id = made.board.id;
    const bool isNew = wanted.contains(id);
    if (isNew) {
      Plan plan = MakePlan(id);
      if (plan.hasClock)  // the hardest of its ten
        for (int other = std::max(PuzzleTables::kLessons + 1, id - 9); other < id; ++other)
          plan.least = std::max(plan.least, PuzzleSolver::EffortOf(BoardOf(all[size_t(other) - 1])));
      plan.effort = std::max(plan.effort, plan.least);
      made = Choose(plan, memories);
      memories.emplace(id, memoryOf(made));
    }
    if (!MakePlan(id).hasClock) made.board.curLevelTime = PuzzleTables::kNoTimeLimit;
    if (made.board.HasStepLimit())
      made.board.stepNumberMix = PuzzleTables::StepLimitFor(int(PuzzleSolver::Solve(BoardOf(made))->size()));
    const PuzzleBoard board = BoardOf(made);
    made.board.difficulty = int(PuzzleSolver::GradeOf(board));
    made.board.points = 1 + made.board.difficulty;
    if (!isNew) continue;
    std::cout << fmt::format("{}: {}x{}, {} pieces, {} moves, {:.1f} effort, grade {}\n", id, made.Size().x,
                             made.Size().y, made.pieces.size(), made.moves.size(), made.effort,
                             made.board.difficulty)
              << std::flush;
    Write(folder, all);
  }
  Write(folder, all);
}
