// Draws the boards of the sliding puzzle from a recipe, always the same ones:
//   build/release/puzzle_boards server/content/puzzle [FROM TO]
// With two levels it draws only those from the one to the other, and keeps the rest. The lessons stay as they
// are: somebody has drawn them by hand.
// A yard is filled at random. Then one piece after the other is put elsewhere, until the board takes as many
// moves and false ways as its level should, and is about another idea than its neighbours: see PuzzleSolver.
// Whoever nobody would miss is taken away. A board must be won at 30 and at 60 frames a second.
#include <fmt/format.h>

#include <cmath>
#include <fstream>
#include <iostream>
#include <random>

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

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
    {"Character_1", 1, 3, CellState::RoadNpc}, {"Rock_2_2", 2, 2, CellState::Shelter}};
constexpr int kSheep = 0, kCart = 3, kLift = 5, kWalker = 6, kRock = 7;
int InfoId(int shape, int rotate) { return shape * 4 + rotate + 1; }
int ShapeOf(int infoId) { return (infoId - 1) / 4; }
Cell SizeOf(int infoId) {
  const Shape& shape = kShapes[ShapeOf(infoId)];
  return (infoId - 1) % 2 == 0 ? Cell(shape.width, shape.length) : Cell(shape.length, shape.width);
}
Cell LowOf(const ChessPiecesData& piece) {
  return Cell(piece.pos.x, piece.pos.z) - SizeOf(piece.chessPiecesInfoId) / 2;
}

struct Plan {
  int id, width, depth, animals, carts = 0, lifts = 0, walkers = 0;
  bool hasKey = false;  // else everybody has to leave
  bool hasClock = false;
  ChessPiecesChessboardType difficulty = ChessPiecesChessboardType::Normal;
};

constexpr int kLevels = 60, kLessons = PuzzleTables::kLessons;
constexpr int kSpare = 1;  // moves more than a board needs
// Something new for every few levels: the key comes after the lessons, the clock with the first challenge.
// Later they come in pairs.
constexpr int kFirstCart = 7, kFirstLift = 16, kFirstWalker = 22, kFirstKeyAndClock = 25;

// From that level on there is more than one way to begin to the key, and not each leads on.
constexpr int kFirstChoice = 8;
constexpr int kRocks = 10;  // at the rim: without them there is always somebody who can leave

// How much a board is to want, as moves and false ways together. It comes in waves, which rise slowly.
int Wanted(const Plan& plan) {
  constexpr int kLeast[] = {7, 8, 11, 14}, kRise[] = {0, 2, 2, 4};
  if (plan.id < kFirstChoice) return plan.id + 1 - plan.id / 5;
  return kLeast[int(plan.difficulty)] + kRise[int(plan.difficulty)] * plan.id / kLevels;
}

// Odd levels are about other ideas than even ones: so no two neighbours are about the same. A cart or a
// barrier has a part in it, and in the second half stepping aside once is no idea any more.
bool IsAboutItsIdea(const Plan& plan, PuzzleIdea idea) {
  return idea < (plan.id > kLevels / 2 ? PuzzleIdea::Aside : PuzzleIdea::Order) &&
         int(idea) % 2 == plan.id % 2 && (plan.carts + plan.lifts == 0 || idea <= PuzzleIdea::Cart);
}

Plan MakePlan(int id) {
  using enum ChessPiecesChessboardType;
  Plan plan{.id = id};
  constexpr ChessPiecesChessboardType kWave[] = {Challenge, Easy,   Normal, Normal, Hard,
                                                 Easy,      Normal, Normal, Hard,   Easy};
  plan.difficulty = id < kFirstChoice ? Easy : id < 10 ? Normal : kWave[id % 10];
  plan.hasKey = id < 10 || (id % 10 != 7 && id % 10 != 1);
  plan.hasClock = !plan.hasKey || plan.difficulty == Challenge || (id >= kFirstKeyAndClock && id % 20 == 5);
  if (plan.hasKey) {
    plan.animals = id == 3 ? 5 : id <= 30 ? 6 : 7;
    plan.carts = id == kFirstCart || (id > kFirstCart && id % 4 == 1) ? 2 : 0;
    plan.lifts = id >= kFirstLift && id % 4 == 0 && plan.difficulty != Challenge ? 1 : 0;
    plan.walkers = id >= kFirstWalker && id % 10 == 2 ? 1 : 0;
  } else {
    plan.animals = Wanted(plan) - 1;
    plan.carts = 1;
  }
  const int area =
      int(plan.animals * 8.6 + plan.carts * 5 + (plan.lifts + kRocks) * 4 + plan.walkers * 6) + 42;
  plan.depth = std::clamp(int(std::sqrt(area * 0.75)), 7, 11);
  plan.width = std::clamp(area / plan.depth, 8, 18);
  return plan;
}

using Pieces = std::vector<ChessPiecesData>;

// Whether no piece has a cell there.
bool IsFree(const Pieces& pieces, Cell low, Cell high) {
  return std::ranges::none_of(pieces, [&](const ChessPiecesData& piece) {
    const Cell from = LowOf(piece), to = from + SizeOf(piece.chessPiecesInfoId);
    return from.x < high.x && low.x < to.x && from.y < high.y && low.y < to.y;
  });
}

// A free place for one more.
std::optional<ChessPiecesData> Place(const Plan& plan, const Pieces& pieces, int shape, Dice& dice) {
  for (int tries = 0; tries < 300; ++tries) {
    const int rotate = shape == kLift || shape == kRock ? 0 : Draw(dice, 0, shape == kWalker ? 1 : 3);
    const int axis = shape == kRock ? 1 : rotate % 2;  // a rock's is across its way
    const Cell size = SizeOf(InfoId(shape, rotate));
    const Cell low(Draw(dice, 0, plan.width - size.x), Draw(dice, 0, plan.depth - size.y)), high = low + size;
    const bool isAtTheRim = low.x == 0 || low.y == 0 || high.x == plan.width || high.y == plan.depth;
    if (shape == kRock && !isAtTheRim) continue;
    if (!IsFree(pieces, low, high)) continue;
    const Cell centre = low + size / 2;
    return ChessPiecesData{
        0, plan.id, InfoId(shape, rotate), axis, {centre.x, 0, centre.y}, int(kShapes[shape].type)};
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

struct Made {
  ChessboardData board;
  Pieces pieces;
  std::vector<PuzzleSolver::Move> moves;
  double off = 0;  // see Off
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

// How far a board is from what its level wants.
double Off(const Plan& plan, const Made& made, const PuzzleBoard& board) {
  using enum ChessPiecesChessboardType;
  constexpr double kFar = 20;
  const int moves = int(made.moves.size());
  const bool hasChoice = plan.hasKey && plan.id >= kFirstChoice;
  const int least = !plan.hasKey              ? plan.animals + 1
                    : !hasChoice              ? 4
                    : plan.difficulty >= Hard ? 7
                                              : 6,
            most = !hasChoice                     ? Wanted(plan)
                   : plan.difficulty == Challenge ? 10
                                                  : 8;
  if (moves < least || moves > most) return kFar + std::max(least - moves, moves - most);
  const auto effort = PuzzleSolver::EffortOf(board);
  if (!effort) return kFar;
  // Where all have to leave, only one can do so at a time: it counts to see who is next.
  const int tooFree = plan.hasKey ? 0 : PuzzleSolver::MostFree(board, made.moves) - 1;
  const double off = std::abs(Wanted(plan) - effort->moves - effort->falseWays) +
                     (hasChoice && effort->firstFalseWays == 0) + tooFree;
  if (off > 0) return off;
  const bool isRight =
      (!plan.hasKey || IsAboutItsIdea(plan, PuzzleSolver::IdeaOf(board))) &&
      !PuzzleSolver::HasIdleThing(board) &&
      (plan.walkers == 0 ||
       PuzzleSolver::MeetsWalker(PuzzleYard(TablesOf(made), plan.id, PuzzleTuning()), made.moves));
  return isRight ? 0 : 0.1;
}

// With its limits, if it can be won. Key 0 is nobody's.
std::optional<Made> Judge(const Plan& plan, const Pieces& pieces, int key) {
  Made made{.board = {plan.id,
                      {plan.width, 1, plan.depth},
                      int(plan.difficulty),
                      PuzzleTables::kNoStepLimit,
                      key,
                      PuzzleTables::kNoTimeLimit,
                      1 + int(plan.difficulty)},
            .pieces = pieces};
  PuzzleBoard board = BoardOf(made);
  const auto moves = PuzzleSolver::Solve(board, {.positions = 500});  // there are enough that are soon seen
  if (!moves) return std::nullopt;
  made.moves = *moves;
  const int count = int(moves->size());
  made.board.stepNumberMix = count + kSpare;
  const double secondsForEach = plan.difficulty == ChessPiecesChessboardType::Challenge ? 1.5 : 2;
  if (plan.hasClock) made.board.curLevelTime = int(std::ceil(count * secondsForEach));
  board.SetPosition(board.Position(), made.board.stepNumberMix);
  made.off = Off(plan, made, board);
  return made;
}

Pieces Fill(const Plan& plan, Dice& dice) {
  while (true) {
    Pieces pieces;
    const auto add = [&](int count, int first, int last) {
      for (int i = 0; i < count; ++i)
        if (const auto piece = Place(plan, pieces, Draw(dice, first, last), dice)) pieces.push_back(*piece);
    };
    add(plan.lifts, kLift, kLift);
    add(plan.walkers, kWalker, kWalker);
    add(kRocks, kRock, kRock);
    add(plan.carts, kCart, kCart + 1);
    add(plan.animals, kSheep, kCart - 1);
    if (int(pieces.size()) < plan.lifts + plan.walkers + kRocks + plan.carts + plan.animals) continue;
    for (size_t i = 0; i < pieces.size(); ++i) pieces[i].id = plan.id * 100 + int(i) + 1;
    return pieces;
  }
}

// The same board with one piece elsewhere.
std::optional<Made> Change(const Plan& plan, const Made& made, Dice& dice) {
  Pieces pieces = made.pieces;
  const auto piece = pieces.begin() + Draw(dice, 0, int(pieces.size()) - 1);
  const ChessPiecesData before = *piece;
  piece->pos.x = -99;  // out of the way
  const int shape = ShapeOf(before.chessPiecesInfoId);
  auto moved = Place(plan, pieces, shape < kCart ? Draw(dice, kSheep, kCart - 1) : shape, dice);
  if (!moved) return std::nullopt;
  moved->id = before.id;
  *piece = *moved;
  return Judge(plan, pieces, made.board.chessPiecesId);
}

bool CanBePlayed(const Made& made) {
  const PuzzleTables tables = TablesOf(made);
  const PuzzleTuning tuning;
  return std::ranges::all_of(std::array{30, 60}, [&](int framesPerSecond) {
    PuzzleYard yard(tables, made.board.id, tuning);
    return PuzzleSolver::Play(yard, made.moves, framesPerSecond, 0.5);
  });
}

// Without those whom nobody would miss.
Made Tidy(const Plan& plan, Made made) {
  for (size_t i = made.pieces.size(); i-- > 0;) {
    Pieces fewer = made.pieces;
    fewer.erase(fewer.begin() + std::ptrdiff_t(i));
    if (made.pieces[i].id == made.board.chessPiecesId) continue;
    if (auto without = Judge(plan, fewer, made.board.chessPiecesId); without && without->off == 0)
      made = std::move(*without);
  }
  // Nor is there room that nobody needs.
  constexpr Cell kLeast(8, 7);
  Cell low(plan.width, plan.depth), high(0);
  for (const ChessPiecesData& piece : made.pieces) {
    low = glm::min(low, LowOf(piece));
    high = glm::max(high, LowOf(piece) + SizeOf(piece.chessPiecesInfoId));
  }
  const Cell size = glm::max(high - low, kLeast), shift = (size - (high - low)) / 2 - low;
  made.board.chessboardSize = {size.x, 1, size.y};
  for (ChessPiecesData& piece : made.pieces) piece.pos += engine::Vec3(shift.x, 0, shift.y);
  return made;
}

Made Choose(const Plan& plan) {
  constexpr int kBoards = 12, kChanges = 3000;
  constexpr int kUnlucky = 32;  // whose own dice find nothing in ten minutes
  Dice dice{uint64_t(plan.id == kUnlucky ? 200 + plan.id : plan.id)};
  while (true) {
    std::optional<Made> best;
    // Now and then one that is a little worse, too: else no change helps any more.
    std::exponential_distribution<double> worse(4);
    const auto take = [&](std::optional<Made> made) {
      if (made && (!best || made->off <= best->off + worse(dice))) best = std::move(made);
    };
    for (int i = 0; i < kBoards; ++i) {
      const Pieces pieces = Fill(plan, dice);
      take(Judge(plan, pieces, plan.hasKey ? pieces.back().id : 0));
    }
    if (!best) continue;  // none of them could be won
    for (int i = 0; best->off > 0 && i < kChanges; ++i) take(Change(plan, *best, dice));
    if (best->off > 0) continue;
    best = Tidy(plan, std::move(*best));
    if (CanBePlayed(*best)) return *best;
  }
}

}  // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const int from = argc > 3 ? std::stoi(argv[2]) : kLessons + 1, to = argc > 3 ? std::stoi(argv[3]) : kLevels;
  const PuzzleTables kept = PuzzleTables::Load(folder);
  JsonValue boards{JsonValue::List{}}, pieces{JsonValue::List{}};
  for (int id = 1; id <= kLevels; ++id) {
    if (id < from || id > to) {
      boards.Add(Row(kept.ChessboardConfig.Get(id)));
      for (const ChessPiecesData& piece : kept.GetChessPiecesByCheckpointId(id)) pieces.Add(Row(piece));
      continue;
    }
    const Made made = Choose(MakePlan(id));
    boards.Add(Row(made.board));
    for (const ChessPiecesData& piece : made.pieces) pieces.Add(Row(piece));
    const PuzzleBoard board(TablesOf(made), id);
    const auto effort = PuzzleSolver::EffortOf(board);
    std::cout << fmt::format("{}: {}x{}, {} pieces, {} moves{}, {} false ways, {} at first, idea {}\n", id,
                             made.board.chessboardSize.x, made.board.chessboardSize.z, made.pieces.size(),
                             effort->moves, board.HasKey() ? " to the key" : "", effort->falseWays,
                             effort->firstFalseWays, int(PuzzleSolver::IdeaOf(board)))
              << std::flush;
  }
  const auto write = [&](const char* name, const JsonValue& rows) {
    std::ofstream file(folder + "/" + name);
    file << "[\n";
    for (size_t i = 0; i < rows.Items().size(); ++i)
      file << ToJson(rows[i]) << (i + 1 < rows.Items().size() ? ",\n" : "\n");
    file << "]\n";
  };
  write("cfg_chessboard.json", boards);
  write("cfg_chesspieces.json", pieces);
  write("cfg_chesspiecesinfo.json", ShapeRows());
}
