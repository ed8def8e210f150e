// Draws new boards for the sliding puzzle from a recipe:
//   build/release/puzzle_boards server/content/puzzle [LEVELS]
// It keeps those that fit the recipe, and the lessons, which somebody has drawn by hand. So the boards in the
// game come from several runs. Each new one is written at once: it can be stopped at any time.
// A yard is filled at random. Then one piece after the other is put elsewhere, until the board asks for as
// many decisions as its level should, and for another trick than those before it: see PuzzleSolver. Whatever
// nobody would miss is taken away. A board must be won at 30 and at 60 frames a second.
#include <fmt/format.h>

#include <atomic>
#include <cmath>
#include <fstream>
#include <future>
#include <iostream>
#include <map>
#include <random>

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"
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

constexpr int kLessons = PuzzleTables::kLessons;
constexpr int kSpare = 1;                 // moves more than a board needs
constexpr int kAnimals = 6, kRocks = 10;  // at the rim: without them there is always somebody who can leave

using Pieces = std::vector<ChessPiecesData>;

struct Plan {
  int id, width, depth, carts = 0, lifts = 0, walkers = 0;
  bool hasClock = false, isOpen = false;  // at both ends of the key's way
  double decisions = 0;
  int moves = 0, mostMoves = 11, keyMoves = 0;  // the last at least; longer ones nobody sees through
  std::vector<PuzzleTrick> before;              // of the last boards
  std::vector<Pieces> models;  // good boards with the same things, the key last: changes make new ones
};

// They come in waves, which rise slowly, until nobody would enjoy more.
double DecisionsAt(int id) {
  constexpr int kFirstWave = 10, kHighest = 45;
  constexpr double kWave[] = {11.5, 3.5, 5, 5.5, 8, 3, 5.5, 6, 8.5, 3.5}, kRise = 0.035;
  return id < kFirstWave ? 0.5 * id : kWave[id % 10] + kRise * std::min(id, kHighest);
}

// What is new has come alone. Then it comes back every few levels, so that each meets the others.
Plan MakePlan(int id, std::vector<PuzzleTrick> before) {
  constexpr int kFirstCart = FirstLevelWith("cart"), kFirstLift = FirstLevelWith("lift"),
                kFirstWalker = FirstLevelWith("walker");
  if (id < kFirstCart) before.clear();  // these have hardly any
  Plan plan{.id = id, .decisions = DecisionsAt(id), .before = std::move(before)};
  plan.hasClock = id >= FirstLevelWith("time") && (id % 10 == 0 || id % 10 == 7);
  plan.moves = id < kFirstCart ? id - 1 : 6;
  const bool isHard = PuzzleSolver::GradeOf(plan.decisions, plan.moves) >= ChessPiecesChessboardType::Hard;
  plan.keyMoves = id < kFirstCart ? 1 : id % 3 > 0 || isHard ? 2 : 1;
  plan.carts = id >= kFirstCart && id % 3 == 1;
  plan.lifts = id >= kFirstLift && id % 2 == 0;
  plan.isOpen = id >= kFirstLift && id % 10 == 8;  // rarely found, but then others can be made from it
  // Nobody should lose a long plan to a walker.
  plan.walkers = id >= kFirstWalker && id % 10 == kFirstWalker % 10;
  if (plan.walkers) {
    plan.moves = 4;
    plan.mostMoves = 5;
    plan.keyMoves = 2;
    plan.decisions = 4;
  }
  const int area = int(kAnimals * 8.6 + plan.carts * 5 + (plan.lifts + kRocks) * 4 + plan.walkers * 6) + 42;
  plan.depth = std::clamp(int(std::sqrt(area * 0.75)), 7, 11);
  plan.width = std::clamp(area / plan.depth, 8, 18);
  return plan;
}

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

// Which share of its animals and carts stand to each other as on the other board, be that turned round or
// not.
double Likeness(const Pieces& board, const Pieces& other) {
  std::map<std::array<int, 3>, int> shifts;
  int pieces = 0, most = 0;
  for (const ChessPiecesData& one : board) {
    if (ShapeOf(one.chessPiecesInfoId) == kRock) continue;
    ++pieces;
    const Cell size = SizeOf(one.chessPiecesInfoId), low = LowOf(one);
    for (const ChessPiecesData& two : other) {
      if (ShapeOf(two.chessPiecesInfoId) != ShapeOf(one.chessPiecesInfoId)) continue;
      if (SizeOf(two.chessPiecesInfoId) != size) continue;
      const Cell same = low - LowOf(two), turned = low + LowOf(two);
      most = std::max(
          {most, ++shifts[{0, same.x, same.y}], ++shifts[{1, turned.x + size.x, turned.y + size.y}]});
    }
  }
  return double(most) / pieces;
}

// How far a board is from what its level wants.
double Off(const Plan& plan, const Made& made, const PuzzleBoard& board) {
  constexpr double kFar = 10, kSmallestGap = 0.5, kWidestGap = 0.85;
  const auto keyMoves = std::ranges::count_if(made.moves, [&](auto move) { return board.IsKey(move.piece); });
  const auto missing =
      std::max(0, plan.keyMoves - int(keyMoves)) + std::max(0, plan.moves - int(made.moves.size()));
  if (missing > 0) return kFar + double(missing);
  const double decisions = PuzzleSolver::DecisionsOf(board), off = std::abs(plan.decisions - decisions);
  const double near = plan.id % 10 == 0 ? 0.8 : 0.4;  // there are few challenges
  if (off > near) return std::min(kFar, off + plan.carts + plan.lifts + plan.walkers + 1);
  int idle = PuzzleSolver::IdleThings(board);
  if (plan.walkers > 0) {
    const double gap = PuzzleSolver::GapOf(PuzzleYard(TablesOf(made), plan.id, PuzzleTuning()), made.moves);
    idle += gap < kSmallestGap || gap > kWidestGap;
  }
  const auto grade = PuzzleSolver::GradeOf(decisions, int(made.moves.size()));
  idle += (grade == ChessPiecesChessboardType::Challenge) != (plan.id % 10 == 0);
  idle += plan.isOpen && !PuzzleSolver::IsOpenAtBothEnds(board);
  if (idle > 0) return idle;
  constexpr double kMostAlike = 0.67;
  double alike = 0;
  for (const Pieces& model : plan.models) alike = std::max(alike, Likeness(made.pieces, model));
  if (alike > kMostAlike) return alike;
  const PuzzleTrick trick = PuzzleSolver::TrickOf(board);
  return std::ranges::any_of(plan.before,
                             [&](const PuzzleTrick& one) { return PuzzleSolver::AreAlike(one, trick); })
             ? 0.1
             : 0;
}

// With its limits, if it can be won.
std::optional<Made> Judge(const Plan& plan, const Pieces& pieces, int key) {
  constexpr int kPositions = 1000;
  constexpr double kSecondsForEach = 1.5;
  Made made{.board = {plan.id,
                      {plan.width, 1, plan.depth},
                      0,
                      PuzzleTables::kNoStepLimit,
                      key,
                      PuzzleTables::kNoTimeLimit,
                      0},
            .pieces = pieces};
  PuzzleBoard board = BoardOf(made);
  const auto moves = PuzzleSolver::Solve(board, {.positions = kPositions, .moves = plan.mostMoves});
  if (!moves) return std::nullopt;
  made.moves = *moves;
  const int count = int(moves->size());
  made.board.stepNumberMix = count + kSpare;
  if (plan.hasClock) made.board.curLevelTime = int(std::ceil(count * kSecondsForEach));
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
    add(kAnimals, kSheep, kCart - 1);
    if (int(pieces.size()) < plan.lifts + plan.walkers + kRocks + plan.carts + kAnimals) continue;
    return pieces;
  }
}

void Number(const Plan& plan, Pieces& pieces) {
  for (size_t i = 0; i < pieces.size(); ++i) {
    pieces[i].id = plan.id * 100 + int(i) + 1;
    pieces[i].checkpointId = plan.id;
  }
}

// Seen from behind, so that nobody knows it again.
Pieces Turn(const Plan& plan, Pieces pieces) {
  for (ChessPiecesData& piece : pieces) {
    const Cell size = SizeOf(piece.chessPiecesInfoId),
               low = Cell(plan.width, plan.depth) - LowOf(piece) - size, centre = low + size / 2;
    piece.pos = {centre.x, 0, centre.y};
    if (ShapeOf(piece.chessPiecesInfoId) < kLift)
      piece.chessPiecesInfoId = InfoId(ShapeOf(piece.chessPiecesInfoId), (piece.chessPiecesInfoId + 1) % 4);
  }
  return pieces;
}

// Whether the key leaves at the top or bottom there. It goes another way than on the level before.
bool GoesUpright(int id) { return id >= FirstLevelWith("cart") && (id + id / 10) % 2 == 1; }

// The same board with what goes up going right, and the other way round.
Made Lay(Made made) {
  for (ChessPiecesData& piece : made.pieces) {
    const Cell low = LowOf(piece);
    const int shape = ShapeOf(piece.chessPiecesInfoId), rotate = (piece.chessPiecesInfoId - 1) % 4;
    if (shape != kRock && shape != kLift) {
      piece.chessPiecesInfoId = InfoId(shape, rotate ^ 1);
      piece.move = 1 - piece.move;
    }
    const Cell centre = Cell(low.y, low.x) + SizeOf(piece.chessPiecesInfoId) / 2;
    piece.pos = {centre.x, 0, centre.y};
  }
  std::swap(made.board.chessboardSize.x, made.board.chessboardSize.z);
  return made;
}

// Whether one piece could be put elsewhere.
bool Shift(const Plan& plan, Pieces& pieces, Dice& dice) {
  const auto piece = pieces.begin() + Draw(dice, 0, int(pieces.size()) - 1);
  const ChessPiecesData before = *piece;
  piece->pos.x = -99;  // out of the way
  const int shape = ShapeOf(before.chessPiecesInfoId);
  auto moved = Place(plan, pieces, shape < kCart ? Draw(dice, kSheep, kCart - 1) : shape, dice);
  *piece = moved ? *moved : before;
  piece->id = before.id;
  return moved.has_value();
}

// The same board with one piece elsewhere.
std::optional<Made> Change(const Plan& plan, const Made& made, Dice& dice) {
  Pieces pieces = made.pieces;
  if (!Shift(plan, pieces, dice)) return std::nullopt;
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

// Gives up once somebody else has found one.
std::optional<Made> Try(const Plan& plan, int dices, const std::atomic<bool>& isFound) {
  constexpr int kBoards = 12, kChanges = 3000;
  Dice dice{uint64_t(dices)};
  std::optional<Made> best;
  // Now and then one that is a little worse, too: else no change helps any more.
  std::exponential_distribution<double> worse(4);
  const auto take = [&](std::optional<Made> made) {
    if (!made || (best && made->off > best->off + worse(dice))) return;
    best = std::move(made);
  };
  const auto begin = [&](Pieces pieces) {
    Number(plan, pieces);
    take(Judge(plan, pieces, pieces.back().id));
  };
  if (plan.models.empty()) {
    for (int i = 0; i < kBoards; ++i) begin(Fill(plan, dice));
  } else {
    begin(Turn(plan, plan.models[size_t(Draw(dice, 0, int(plan.models.size()) - 1))]));
  }
  for (int i = 0; best && best->off > 0 && i < kChanges && !isFound; ++i) take(Change(plan, *best, dice));
  if (!best || best->off > 0) return std::nullopt;
  best = Tidy(plan, std::move(*best));
  return CanBePlayed(*best) ? best : std::nullopt;
}

// The first that is found.
Made Choose(const Plan& plan) {
  constexpr int kAtOnce = 4;
  std::atomic<int> dices = plan.id * 1000;
  std::atomic<bool> isFound = false;
  std::vector<std::future<std::optional<Made>>> searches;
  for (int i = 0; i < kAtOnce; ++i)
    searches.push_back(std::async(std::launch::async, [&] {
      std::optional<Made> made;
      while (!made && !isFound) made = Try(plan, dices++, isFound);
      if (made) isFound = true;
      return made;
    }));
  std::optional<Made> first;
  for (auto& search : searches)
    if (auto made = search.get()) first = std::move(made);
  return *first;
}

}  // namespace

// Those among the boards before it that have as many carts, barriers and walkers, in yards that are no
// larger.
std::vector<Pieces> ModelsFor(const Plan& plan, const std::vector<Made>& all) {
  constexpr double kNear = 1.5;  // decisions
  std::vector<Pieces> models;
  for (const Made& made : all) {
    if (made.board.id >= plan.id) break;
    const auto count = [&](int first, int last) {
      return std::ranges::count_if(made.pieces, [&](const ChessPiecesData& piece) {
        const int shape = ShapeOf(piece.chessPiecesInfoId);
        return shape >= first && shape <= last;
      });
    };
    if (count(kCart, kCart + 1) != plan.carts || count(kLift, kLift) != plan.lifts ||
        count(kWalker, kWalker) != plan.walkers || made.board.chessPiecesId == 0 ||
        made.board.chessboardSize.x > float(plan.width) || made.board.chessboardSize.z > float(plan.depth))
      continue;
    if (std::abs(PuzzleSolver::DecisionsOf(BoardOf(made)) - plan.decisions) > kNear) continue;
    Pieces& pieces = models.emplace_back(made.pieces);
    std::ranges::partition(pieces, [&](const auto& piece) { return piece.id != made.board.chessPiecesId; });
  }
  return models;
}

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const PuzzleTables kept = PuzzleTables::Load(folder);
  const auto& rows = kept.ChessboardConfig.DataList();
  const int levels = argc > 2 ? std::stoi(argv[2]) : int(rows.size());
  std::vector<Made> all;
  // The search knows only keys that go sideways.
  for (const ChessboardData& row : rows) {
    const Made made{row, kept.GetChessPiecesByCheckpointId(row.id)};
    all.push_back(GoesUpright(row.id) ? Lay(made) : made);
  }
  const auto write = [&](const char* name, const JsonValue& table) {
    std::ofstream file(folder + "/" + name);
    file << "[\n";
    for (size_t i = 0; i < table.Items().size(); ++i)
      file << ToJson(table[i]) << (i + 1 < table.Items().size() ? ",\n" : "\n");
    file << "]\n";
  };
  std::vector<PuzzleTrick> tricks;
  for (int id = 1; id <= levels; ++id) {
    constexpr size_t kRemembered = 8;
    if (tricks.size() > kRemembered) tricks.erase(tricks.begin());
    Plan plan = MakePlan(id, tricks);
    plan.models = ModelsFor(plan, all);
    bool isNew = id > int(all.size());
    if (!isNew && id > kLessons) {
      Made& made = all[size_t(id - 1)];
      made.moves = *PuzzleSolver::Solve(BoardOf(made));
      isNew = Off(plan, made, BoardOf(made)) > 0;
    }
    if (isNew) {
      all.resize(std::max(all.size(), size_t(id)));
      all[size_t(id - 1)] = Choose(plan);
    }
    Made& made = all[size_t(id - 1)];
    const PuzzleBoard board = BoardOf(made);
    const double decisions = PuzzleSolver::DecisionsOf(board);
    const int moves = int(PuzzleSolver::Solve(board)->size());
    made.board.difficulty = int(PuzzleSolver::GradeOf(decisions, moves));
    made.board.points = 1 + made.board.difficulty;
    tricks.push_back(PuzzleSolver::TrickOf(board));
    std::cout << fmt::format("{}{}: {}x{}, {} pieces, {} moves, {:.1f} decisions, grade {}, {}\n", id,
                             isNew ? " (new)" : "", made.board.chessboardSize.x, made.board.chessboardSize.z,
                             made.pieces.size(), moves, decisions, made.board.difficulty, tricks.back())
              << std::flush;
    JsonValue boards{JsonValue::List{}}, pieces{JsonValue::List{}};
    for (const Made& made : all) {
      const Made one = GoesUpright(made.board.id) ? Lay(made) : made;
      boards.Add(Row(one.board));
      for (const ChessPiecesData& piece : one.pieces) pieces.Add(Row(piece));
    }
    write("cfg_chessboard.json", boards);
    write("cfg_chesspieces.json", pieces);
  }
  write("cfg_chesspiecesinfo.json", ShapeRows());
}
