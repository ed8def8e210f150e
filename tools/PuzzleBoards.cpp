// Draws boards for the sliding puzzle from a recipe:
//   build/release/puzzle_boards server/content/puzzle 21-120
// draws those levels anew; without any, it does so with each that is too much like one before it, or where
// somebody has to wait for a barrier. It writes after each, and can be stopped at any time.
// A yard is filled at random. Then one piece after the other is put elsewhere, until it takes as many moves
// as its level should, and everybody in it is needed. Whatever nobody would miss is taken away.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <atomic>
#include <bit>
#include <fstream>
#include <future>
#include <iostream>
#include <map>
#include <random>
#include <set>
#include <unordered_map>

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
  int id, moves, mostMoves;
  Cell size{14, 10};
  int animals = 6, carts = 0, wagons = 0, lifts = 0, walkers = 0, ponds = 0, hedges = 0;
  int rocks = 10;                         // at the rim: without them there is always somebody who can leave
  bool hasKey = true, isUpright = false;  // the key's way
  bool isOpen = false;                    // at both ends of it
  bool hasClock = false;
  int longest = kCow;      // of those without a key
  bool needsStop = false;  // see PuzzleIdea
};

// What is new has come alone. Then it comes back once in ten levels, and meets the others. It gets harder up
// to the challenge of each ten, but for the first, fifth and seventh, where one may breathe. A walker is met
// on a short board, as nobody should lose a long plan to him.
Plan MakePlan(int id) {
  constexpr double kWave[] = {0.8, 0, 0.75, 0.85, 0.95, 0.6, 0.85, 0.9, 0.65, 1}, kNew = 0.75;
  constexpr int kHighest = 50, kLeast = 6, kWithWalker = 7, kWithLift = 10, kInLarge = 11;
  const auto knows = [id](std::string_view rule) { return id >= FirstLevelWith(rule); };
  const auto has = [&](std::string_view rule) { return knows(rule) && id % 10 == FirstLevelWith(rule) % 10; };
  const auto isAt = [id](std::initializer_list<int> places) {
    return std::ranges::find(places, id % 10) != places.end();
  };
  const bool isNew = std::ranges::find(kPuzzleNews, id, &PuzzleNews::level) != std::end(kPuzzleNews);
  Plan plan{.id = id};
  plan.hasClock = has("time");
  plan.hasKey = !has("herd");
  plan.isUpright = isAt({1, 2, 5, 7, 8});
  plan.isOpen = isAt({9}) || (id < 40 && isAt({3, 5}));
  plan.lifts =
      has("lifts") ? 2 : has("pair") || (knows("lift") && isAt({3, 4, 6})) || id == FirstLevelWith("lift");
  plan.walkers = has("walkers") ? 2 : has("walker") || has("pair");
  plan.wagons = has("wagon") ? 2 : 0;
  plan.carts = isNew ? id == FirstLevelWith("cart") : isAt({0, 3, 9}) || id % 30 == 1;
  plan.moves =
      plan.walkers > 0
          ? kWithWalker - isNew
          : std::max(kLeast, int((6 + std::min(id, kHighest) / 5.) * (isNew ? kNew : kWave[id % 10])));
  if (plan.lifts > 0) plan.moves = std::min(plan.moves, kWithLift);  // it is enough to think of
  if (!plan.hasKey) {
    plan.moves = plan.animals + (isNew ? 2 : 3);  // each makes one to leave
    plan.carts = isNew ? 0 : 2;
  }
  const std::string_view yard = PuzzleYardOf(id);
  plan.ponds = yard == "pond";
  plan.hedges = yard == "hedge" ? 2 : 0;
  plan.rocks -= plan.ponds + plan.hedges;
  plan.needsStop = plan.ponds > 0 && plan.hasKey && plan.walkers == 0;
  if (yard == "flock") {
    plan.longest = kSheep;
    plan.animals = 8;
  }
  if (has("large")) {
    plan.moves = std::min(plan.moves, kInLarge);
    plan.size = {18, 11};
    plan.animals = 9;
  }
  plan.mostMoves = plan.moves + 1;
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
  double off = 0;  // see Off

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
  Lanes(const Plan& plan, const Pieces& pieces) : plan_(plan), pieces_(pieces) {
    for (const ChessPiecesData& piece : pieces) {
      const Cell low = LowOf(piece), size = SizeOf(piece);
      const int shape = ShapeOf(piece), along = 1 - RotateOf(piece) % 2;
      if (IsWall(shape)) Block(walls_, low, size);
      if (shape == kLift) Block(lifts_, low, size);
      if (HasLane(shape)) lanes_.push_back({low, size, along});
    }
  }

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
  static constexpr size_t kMost = 20'000;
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
    std::unordered_map<Position, uint32_t> numbers{{first, 0}};
    numbers.reserve(4096);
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
      if (now % kPhases == 0)
        for (size_t i = 0; i < 32; ++i) grid[0][i] |= lifts_[0][i], grid[1][i] |= lifts_[1][i];
      for (size_t i = 0; i < lanes_.size(); ++i) {
        if (At(now, i) == kOut) continue;
        Cell low = lanes_[i].low;
        low[lanes_[i].along] = At(now, i);
        Block(grid, low, lanes_[i].size);
      }
      const Position phase = lifts_ == Grid{} ? 0 : (now + 1) % kPhases;
      for (size_t i = 0; i < lanes_.size(); ++i) {
        const int from = At(now, i);
        if (from == kOut) continue;
        const Lane& lane = lanes_[i];
        const auto& lines = grid[lane.along == 1 ? 0 : 1];
        const size_t side = size_t(lane.low[1 - lane.along]);
        const uint32_t taken = lines[side] | lines[side + 1];
        const int length = lane.size[lane.along];
        const uint32_t above = taken >> (from + length), below = taken & ((1u << from) - 1);
        for (const int to :
             {above ? from + std::countr_zero(above) : kOut, below ? 32 - std::countl_zero(below) : kOut}) {
          if (to == from) continue;
          const int shift = int(2 + kBits * i);
          const Position next =
              ((now & ~(Position(kOut) << shift)) | Position(to) << shift) / kPhases * kPhases + phase;
          const auto [known, isNew] = numbers.try_emplace(next, uint32_t(places_.size()));
          if (isNew) places_.push_back(next);
          ways.emplace_back(known->second, at);
        }
      }
    }
    moves_.assign(places_.size(), kNever);
    std::vector<uint32_t> begins(places_.size() + 1), froms(ways.size());
    for (const auto& [to, from] : ways) ++begins[to + 1];
    for (size_t i = 1; i < begins.size(); ++i) begins[i] += begins[i - 1];
    std::vector<uint32_t> next(begins.begin(), begins.end() - 1);
    for (const auto& [to, from] : ways) froms[next[to]++] = from;
    for (const uint32_t at : won) moves_[at] = 0;
    for (size_t i = 0; i < won.size(); ++i)
      for (uint32_t way = begins[won[i]]; way < begins[won[i] + 1]; ++way)
        if (moves_[froms[way]] == kNever) {
          moves_[froms[way]] = moves_[won[i]] + 1;
          won.push_back(froms[way]);
        }
  }

  const Plan& plan_;
  const Pieces& pieces_;
  std::vector<Lane> lanes_;
  Grid walls_{}, lifts_{};
  std::vector<Position> places_;
  std::vector<int> moves_;  // to win from each
};

// How far a board is from what its level wants.
double Off(const Plan& plan, const Made& made, const PuzzleBoard& board, const Memories& others) {
  constexpr double kFar = 10, kSmallestGap = 0.56, kWidestGap = 0.85;
  std::set<int> movers;
  int keyMoves = 0;
  for (const auto move : made.moves) {
    movers.insert(move.piece);
    keyMoves += board.IsKey(move.piece);
  }
  // In a yard that is so wide, a key that goes up has hardly any room to step aside.
  const int missing = std::max(0, plan.hasKey * (plan.isUpright ? 1 : 2) - keyMoves) +
                      std::max(0, std::min(plan.moves / 2 + 1, plan.animals) - int(movers.size()));
  if (missing > 0) return kFar + missing;
  if (const int idle = PuzzleSolver::IdleMoves(board)) return kFar / 2 + idle;
  int wrong = PuzzleSolver::IdleThings(board);
  const auto count = [&](int shape) { return int(std::ranges::count(made.pieces, shape, ShapeOf)); };
  wrong += std::abs(plan.lifts - count(kLift)) + std::abs(plan.walkers - count(kWalker)) +
           std::max(0, plan.carts - count(kCart) - count(kCart + 1)) + std::abs(plan.wagons - count(kWagon)) +
           std::abs(plan.ponds - count(kPond)) + std::abs(plan.hedges - count(kHedge));
  wrong += plan.needsStop && !PuzzleSolver::Needs(board, PuzzleIdea::Stop);
  wrong += !plan.hasKey && count(0) + count(1) + count(2) < plan.animals;
  for (const ChessPiecesData& walker : made.pieces) {
    if (ShapeOf(walker) != kWalker) continue;
    Pieces others = made.pieces;
    std::erase_if(others, [](const ChessPiecesData& piece) { return ShapeOf(piece) == kWalker; });
    const Cell size = SizeOf(walker), end = size.x > size.y ? Cell(1, 0) : Cell(0, 1);
    wrong += !IsFree(others, LowOf(walker) + end, LowOf(walker) + size - end);
  }
  if (wrong == 0 && plan.walkers > 0) {
    const double gap = PuzzleSolver::GapOf(PuzzleYard(TablesOf(made), plan.id, PuzzleTuning()), made.moves);
    wrong += gap < kSmallestGap || gap > kWidestGap;
  }
  if (wrong > 0) return 2 + wrong;
  // Neither a walk in the park nor down to luck.
  constexpr double kDull = 0.6, kPuzzling = 1.2;
  const double choices = double(made.moves.size()) - (plan.hasKey ? 0 : plan.animals),
               decisions = PuzzleSolver::DecisionsOf(board);
  if (const double off = std::max(kDull * choices - decisions, decisions - kPuzzling * made.moves.size());
      off > 0)
    return 1 + std::min(1., off / 10);
  const PuzzleMemory memory(board, made.moves);
  double alike = 0;
  for (const auto& [id, other] : others) alike = std::max(alike, memory.Likeness(other));
  return alike > PuzzleMemory::kMostAlike ? alike : 0;
}

// With its limits, if it can be won. Everybody sets off from where it takes as long as the level wants.
std::optional<Made> MakeBoard(const Plan& plan, const Memories& others, const Pieces& yard) {
  constexpr double kFar = 100;
  constexpr int kSecondsForEach = 2;
  const auto [pieces, most] = Lanes(plan, yard).FarthestWithin(plan.mostMoves);
  if (most == 0) return std::nullopt;
  Made made{.board = {plan.id,
                      {plan.size.x, 1, plan.size.y},
                      0,
                      PuzzleTables::StepLimitFor(most),
                      plan.hasKey ? pieces[0].id : 0,
                      plan.hasClock ? most * kSecondsForEach : PuzzleTables::kNoTimeLimit,
                      0},
            .pieces = pieces,
            .off = kFar - most};
  const PuzzleBoard board = BoardOf(made);
  if (plan.isOpen && !PuzzleSolver::IsOpenAtBothEnds(board)) return std::nullopt;
  if (most < plan.moves) return made;
  const auto moves = PuzzleSolver::Solve(board);
  if (!moves || int(moves->size()) != most) return std::nullopt;  // there was too much to look at
  made.moves = *moves;
  made.off = Off(plan, made, board, others);
  return made;
}

// The first is the one with the key.
Pieces Fill(const Plan& plan, Dice& dice) {
  while (true) {
    Pieces pieces;
    const auto add = [&](int count, int first, int last) {
      for (int i = 0; i < count; ++i)
        if (const auto piece = Place(plan, pieces, Draw(dice, first, last), dice, pieces.empty()))
          pieces.push_back(*piece);
    };
    add(1, kSheep, kCow);
    add(plan.ponds, kPond, kPond);
    add(plan.hedges, kHedge, kHedge);
    add(plan.animals - 1, kSheep, plan.longest);
    add(plan.wagons, kWagon, kWagon);
    add(plan.carts, kCart, kCart + 1);
    add(plan.lifts, kLift, kLift);
    add(plan.walkers, kWalker, kWalker);
    const int wanted = int(pieces.size()) + plan.rocks;
    add(plan.rocks, kRock, kRock);
    if (int(pieces.size()) < wanted) continue;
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

// Without those whom nobody would miss, and without room that nobody needs.
Made Tidy(const Plan& plan, const Memories& others, Made made) {
  for (size_t i = made.pieces.size(); i-- > 1;) {
    Pieces fewer = made.pieces;
    fewer.erase(fewer.begin() + std::ptrdiff_t(i));
    if (auto without = MakeBoard(plan, others, fewer); without && without->off == 0)
      made = std::move(*without);
  }
  constexpr Cell kLeast(8, 7);
  Cell low = plan.size, high(0);
  for (const ChessPiecesData& piece : made.pieces) {
    low = glm::min(low, LowOf(piece));
    high = glm::max(high, LowOf(piece) + SizeOf(piece));
  }
  const Cell size = glm::max(high - low, glm::max(kLeast, Cell(high.y - low.y, 0))),
             shift = (size - (high - low)) / 2 - low;
  made.board.chessboardSize = {size.x, 1, size.y};
  for (ChessPiecesData& piece : made.pieces) piece.pos += engine::Vec3(shift.x, 0, shift.y);
  return made;
}

// Gives up once somebody else has found one.
std::optional<Made> Try(const Plan& plan, const Memories& others, int dices,
                        const std::atomic<bool>& isFound) {
  constexpr int kBoards = 12, kChanges = 3000;
  Dice dice{uint64_t(dices)};
  std::optional<Made> best;
  // Now and then one that is a little worse, too: else no change helps any more.
  std::exponential_distribution<double> worse(4);
  const auto take = [&](const Pieces& pieces) {
    auto made = MakeBoard(plan, others, pieces);
    if (made && (!best || made->off <= best->off + worse(dice))) best = std::move(made);
  };
  for (int i = 0; i < kBoards; ++i) take(Fill(plan, dice));
  for (int i = 0; best && best->off > 0 && i < kChanges && !isFound; ++i)
    if (const auto pieces = Shift(plan, best->pieces, dice)) take(*pieces);
  if (!best || best->off > 0) return std::nullopt;
  best = Tidy(plan, others, std::move(*best));
  return CanBePlayed(*best) ? best : std::nullopt;
}

// The first that is found. What takes too long wants less.
Made Choose(Plan plan, const Memories& others) {
  constexpr int kAtOnce = 3, kPatience = 12;
  std::optional<Made> first;
  for (int dices = plan.id * 10'000; !first; dices += kPatience) {
    std::atomic<int> next = dices;
    std::atomic<bool> isFound = false;
    std::vector<std::future<std::optional<Made>>> searches;
    for (int i = 0; i < kAtOnce; ++i)
      searches.push_back(std::async(std::launch::async, [&] {
        std::optional<Made> made;
        while (!made && !isFound && next < dices + kPatience) made = Try(plan, others, next++, isFound);
        if (made) isFound = true;
        return made;
      }));
    for (auto& search : searches)
      if (auto made = search.get()) first = std::move(made);
    --plan.moves;
  }
  return *first;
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
    const PuzzleMemory memory = memoryOf(made);
    if (argc == 2 && row.id > PuzzleTables::kLessons &&
        (isLikeOthers(memory) || PuzzleSolver::IdleMoves(BoardOf(made)) > 0))
      wanted.insert(row.id);
    if (row.id > PuzzleTables::kLessons && !wanted.contains(row.id)) memories.emplace(row.id, memory);
  }
  std::cout << fmt::format("To draw: {}\n", fmt::join(wanted, " ")) << std::flush;
  for (Made& made : all) {
    const int id = made.board.id;
    const bool isNew = wanted.contains(id);
    if (isNew) {
      made = Choose(MakePlan(id), memories);
      memories.emplace(id, memoryOf(made));
    }
    if (!MakePlan(id).hasClock) made.board.curLevelTime = PuzzleTables::kNoTimeLimit;
    if (made.board.HasStepLimit())
      made.board.stepNumberMix = PuzzleTables::StepLimitFor(int(PuzzleSolver::Solve(BoardOf(made))->size()));
    const PuzzleBoard board = BoardOf(made);
    made.board.difficulty = int(PuzzleSolver::GradeOf(board));
    made.board.points = 1 + made.board.difficulty;
    if (!isNew) continue;
    std::cout << fmt::format("{}: {}x{}, {} pieces, {} moves, {:.1f} decisions, grade {}\n", id,
                             made.Size().x, made.Size().y, made.pieces.size(), made.moves.size(),
                             PuzzleSolver::DecisionsOf(board), made.board.difficulty)
              << std::flush;
    Write(folder, all);
  }
  Write(folder, all);
}
