// Draws the boards of the sliding puzzle from a recipe, always the same ones:
//   build/release/puzzle_boards server/content/puzzle [FROM TO]
// With two levels it draws only those from the one to the other, and keeps the rest.
// Where everybody has to leave, a board is filled backwards: whoever is put there last can walk out first.
// Where only one animal has to, who has the key, rocks close most of the rim. Then one piece after the other
// is moved to where it makes the board harder, until it can't be won by letting out one after the other, and
// a key not without what its level is about: see PuzzleIdea. Whoever nobody would miss is taken away. The
// first barrier and the first walker are in the way. A board must be won at 30 and at 60 frames a second.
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
    {"Character_1", 1, 6, CellState::RoadNpc}, {"Rock_2_2", 2, 2, CellState::Shelter}};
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
  int id, width, depth, animals, carts = 0, rocks = 0, lifts = 0, walkers = 0;
  int keyMoves = 0;  // until the key is out; 0: everybody has to leave
  PuzzleIdea idea = PuzzleIdea::Order;
  int spare = 0;  // moves more than it needs; -1: they don't count
  bool countsTime = false;
  ChessPiecesChessboardType difficulty = ChessPiecesChessboardType::Easy;
};

// In the first ones nobody has to step aside. From the second on the order matters, and moves are counted.
constexpr int kLevels = 60, kLessons = PuzzleTables::kLessons;
constexpr int kMostCareless = 20;  // games of a hundred
constexpr int kFirstCarts = 6, kFirstLift = 12, kFirstWalker = 13;

// What the levels with a key are about. No two neighbours are about the same.
PuzzleIdea IdeaFor(int id) {
  using enum PuzzleIdea;
  constexpr std::array kFirst{Order, Order, Order, Aside, Chain, Aside, Cart, Order, Return, Stop,
                              Order, Chain, Lift,  Aside, Stop,  Cart,  Lift, Order, Chain,  Return};
  constexpr std::array kThen{Order, Cart, Lift, Return, Stop, Chain, Lift, Order, Cart, Return};
  return size_t(id) < kFirst.size() ? kFirst[size_t(id)] : kThen[size_t(id % 10)];
}

Plan MakePlan(int id) {
  using enum ChessPiecesChessboardType;
  Plan plan{.id = id};
  plan.difficulty = id % 10 == 0 ? Challenge : id > 5 && id % 5 == 4 ? Hard : id > kLessons ? Normal : Easy;
  const bool isForAll = id <= kLessons || id % 10 == 0 || id % 10 == 7;
  if (isForAll) {
    plan.animals = id == 1 ? 3 : id <= kLessons ? 2 * id + 3 : std::min(7 + id / 9, 13);
    if (id >= kFirstCarts) plan.carts = 1 + id % 2;
  } else {
    plan.idea = IdeaFor(id);
    plan.animals = id == 3 ? 5 : id <= 30 ? 6 : 7;
    plan.carts = plan.idea == PuzzleIdea::Cart ? 2 : 0;
    plan.lifts = plan.idea == PuzzleIdea::Lift ? 1 : 0;
    plan.walkers = id >= kFirstWalker && id % 10 == 3 ? 1 : 0;
    plan.keyMoves = id < kFirstCarts ? id - 1 : 4 + (plan.difficulty == Hard || id > 30);
  }
  // Without them there is always somebody who can leave.
  if (id > kLessons) plan.rocks = isForAll ? 4 : 10;
  const int area =
      id == 1
          ? 70
          : int(plan.animals * 8.6 + plan.carts * 5 + (plan.lifts + plan.rocks) * 4 + plan.walkers * 6) + 18;
  plan.depth = std::clamp(int(std::sqrt(area * 0.75)), 7, 11);
  plan.width = std::clamp(area / plan.depth, 8, 18);
  plan.spare = id == 1 ? -1 : 1;
  plan.countsTime = plan.difficulty == Challenge || id % 10 == 7;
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

// A free place for one more. With `canLeave`, nothing may stand ahead of it.
std::optional<ChessPiecesData> Place(const Plan& plan, const Pieces& pieces, int shape, bool canLeave,
                                     Dice& dice) {
  for (int tries = 0; tries < 300; ++tries) {
    const int rotate = shape == kLift || shape == kRock ? 0 : Draw(dice, 0, shape == kWalker ? 1 : 3);
    const int axis = shape == kRock ? 1 : rotate % 2;  // a rock's is across its way
    const Cell size = SizeOf(InfoId(shape, rotate));
    const Cell low(Draw(dice, 0, plan.width - size.x), Draw(dice, 0, plan.depth - size.y)), high = low + size;
    const Cell lanes[][2] = {
        {low, {high.x, plan.depth}}, {low, {plan.width, high.y}}, {{low.x, 0}, high}, {{0, low.y}, high}};
    const auto& [from, to] = lanes[rotate];
    // Round a yard with a key they leave few gaps.
    const bool isAtTheRim = low.x == 0 || low.y == 0 || high.x == plan.width || high.y == plan.depth;
    if (shape == kRock && plan.keyMoves && !isAtTheRim) continue;
    if (!IsFree(pieces, canLeave ? from : low, canLeave ? to : high)) continue;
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
  int value = 0;  // how near it is to what the level wants
  bool isHardEnough = false;
};

PuzzleTables TablesOf(const Made& made) {
  static const std::string kShapeRows = ToJson(ShapeRows());
  PuzzleTables tables;
  tables.ChessPiecesInfoConfig = ChessPiecesInfo(kShapeRows);
  tables.ChessboardConfig = Chessboard(ToJson(JsonValue(JsonValue::List{Row(made.board)})));
  JsonValue pieces{JsonValue::List{}};
  for (const ChessPiecesData& piece : made.pieces) pieces.Add(Row(piece));
  tables.ChessPiecesConfig = ChessPieces(ToJson(pieces));
  return tables;
}

// How many can't walk straight ahead at once.
int CountBlocked(const PuzzleBoard& board) {
  int blocked = 0;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
    blocked += board.LookAhead(piece, board.Pieces()[size_t(piece)].chessPiecesMove).kind !=
               PuzzleBoard::Outcome::Leaves;
  return blocked;
}

// In how many waves the yard grows empty when all leave who can, and then those behind them. As many as there
// are pieces when some are stuck.
int CountWaves(PuzzleBoard board) {
  const int pieces = int(board.Pieces().size());
  for (int waves = 0; waves < pieces; ++waves) {
    std::vector<PuzzleSolver::Move> out;
    for (int piece = 0; piece < pieces; ++piece)
      for (const auto way :
           {ChessPiecesMove::Up, ChessPiecesMove::Down, ChessPiecesMove::Left, ChessPiecesMove::Right})
        if (board.LookAhead(piece, way).kind == PuzzleBoard::Outcome::Leaves) out.push_back({piece, way});
    if (board.IsSolved()) return waves;
    if (out.empty()) break;
    for (const auto& [piece, way] : out) board.MoveChessPieces(piece, way);
  }
  return pieces;
}

// Whether who doesn't look out meets the walker.
bool IsWalkerInTheWay(const Made& made) {
  const PuzzleTuning tuning;
  const PuzzleTables tables = TablesOf(made);
  PuzzleYard yard(tables, made.board.id, tuning);
  for (const auto& [piece, way] : made.moves) {
    yard.Move(piece, way);
    yard.Step(1);
  }
  return yard.Defeat() == DefeatType::Npc;
}

// It is about its idea, and about no more surprising one, and luck doesn't help.
bool IsAboutItsIdea(const Plan& plan, const Made& made) {
  const PuzzleBoard board(TablesOf(made), plan.id);
  return PuzzleSolver::Needs(board, PuzzleIdea::Aside) && PuzzleSolver::IdeaOf(board) == plan.idea &&
         (plan.id <= 5 || PuzzleSolver::CarelessWins(board) <= kMostCareless) &&
         (plan.id != kFirstWalker || IsWalkerInTheWay(made));
}

void JudgeKey(const Plan& plan, Made& made) {
  const int count = int(made.moves.size()), enough = plan.spare + 1;
  const PuzzleBoard board(TablesOf(made), plan.id);
  // How many moves it would cost not to think of that.
  const auto price = [&](PuzzleIdea idea) {
    const auto without = PuzzleSolver::SolveWithout(board, idea, count + enough);
    return without ? int(without->size()) - count : enough;
  };
  made.value = std::min(count, plan.keyMoves) + 2 * price(PuzzleIdea::Aside) + 4 * price(plan.idea);
  made.isHardEnough = count >= plan.keyMoves && count <= plan.keyMoves + 1 && IsAboutItsIdea(plan, made);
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
  const PuzzleBoard board(TablesOf(made), plan.id);
  // Letting out one after the other, and the shortest way with steps aside. Where that is longer than a short
  // search finds, it is of no use.
  std::optional<std::vector<PuzzleSolver::Move>> out, moves;
  if (key) {
    moves = PuzzleSolver::Solve(board, {.positions = 8'000, .moves = plan.keyMoves + 1});
  } else {
    out = PuzzleSolver::Solve(board, {.positions = 400, .allows = PuzzleSolver::GetsOut});
    moves = out ? out : PuzzleSolver::Solve(board, {.positions = 800});
  }
  if (!moves) return std::nullopt;
  made.moves = *moves;
  const int count = int(moves->size());
  if (plan.spare >= 0) made.board.stepNumberMix = count + plan.spare;
  if (plan.countsTime) {
    const bool isRace = plan.difficulty == ChessPiecesChessboardType::Challenge;
    made.board.curLevelTime = (isRace ? count * 3 / 2 + 9 : count * 3 + 4) / 5 * 5;
  }
  if (key) {
    JudgeKey(plan, made);
  } else {
    const bool isLesson = plan.id <= kLessons;
    made.value = isLesson ? CountBlocked(board) * (plan.id == 1 ? -1 : 1) : CountWaves(board);
    made.isHardEnough = isLesson || !out;
  }
  return made;
}

Pieces Fill(const Plan& plan, Dice& dice) {
  while (true) {
    Pieces pieces;
    const auto add = [&](int count, auto shape, bool canLeave) {
      for (int i = 0; i < count; ++i)
        if (const auto piece = Place(plan, pieces, shape(), canLeave, dice)) pieces.push_back(*piece);
    };
    add(
        plan.lifts, [] { return kLift; }, false);
    add(
        plan.walkers, [] { return kWalker; }, false);
    add(
        plan.rocks, [] { return kRock; }, false);
    add(
        plan.carts, [&] { return kCart + Draw(dice, 0, 1); }, false);
    add(
        plan.animals, [&] { return plan.id == 1 ? kSheep : std::max(kSheep, Draw(dice, -2, 2)); },
        !plan.keyMoves);
    if (int(pieces.size()) < plan.lifts + plan.walkers + plan.rocks + plan.carts + plan.animals) continue;
    std::ranges::reverse(pieces);  // the last piece that was put there leaves first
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
  auto moved = Place(plan, pieces, shape < kCart ? Draw(dice, kSheep, kCart - 1) : shape, false, dice);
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
    if (auto without = Judge(plan, fewer, made.board.chessPiecesId);
        without && without->isHardEnough && without->moves.size() >= made.moves.size())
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
  constexpr int kBoards = 12, kChanges = 4000;
  Dice dice{uint64_t(plan.id)};
  while (true) {
    std::optional<Made> best;
    const auto take = [&](std::optional<Made> made) {
      if (made && (!best || made->value >= best->value)) best = std::move(made);
    };
    for (int i = 0; i < kBoards; ++i) {
      const Pieces pieces = Fill(plan, dice);
      for (int animal = 0; animal < (plan.keyMoves ? plan.animals : 1); ++animal)
        take(Judge(plan, pieces, plan.keyMoves ? pieces[size_t(animal)].id : 0));
    }
    if (!best) continue;  // none of them could be won
    for (int i = 0; !best->isHardEnough && i < kChanges; ++i) take(Change(plan, *best, dice));
    if (best->isHardEnough && plan.keyMoves) best = Tidy(plan, std::move(*best));
    if (best->isHardEnough && CanBePlayed(*best)) return *best;
  }
}

}  // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const int from = argc > 3 ? std::stoi(argv[2]) : 1, to = argc > 3 ? std::stoi(argv[3]) : kLevels;
  PuzzleTables kept;
  if (argc > 3) kept = PuzzleTables::Load(folder);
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
    std::cout << fmt::format("{}: {}x{}, {} pieces, {} moves{}, idea {}, {} of 100 won carelessly\n", id,
                             made.board.chessboardSize.x, made.board.chessboardSize.z, made.pieces.size(),
                             made.moves.size(), made.board.chessPiecesId ? " to the key" : "",
                             int(MakePlan(id).idea),
                             PuzzleSolver::CarelessWins(PuzzleBoard(TablesOf(made), id)))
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
