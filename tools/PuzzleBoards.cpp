// Draws the boards of the sliding puzzle from a recipe, always the same ones:
//   build/debug/puzzle_boards server/content/puzzle
// A board is filled backwards: whoever is put there last can walk out first. Then some are moved to where
// they are in each other's way, and a search sees whether it can still be won. Of several tries the hardest
// is kept on hard levels, and a middling one on others, if it can be won at 30 and at 60 frames a second.
#include <fmt/format.h>

#include <cmath>
#include <fstream>
#include <iostream>
#include <random>
#include <set>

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
    {"2_3", 2, 3, CellState::Normal},         {"2_4", 2, 4, CellState::Normal},
    {"2_5", 2, 5, CellState::Normal},         {"Cart_2_2", 2, 2, CellState::Shelter},
    {"Cart_2_3", 2, 3, CellState::Shelter},   {"Lift_2_2", 2, 2, CellState::LiftBarricade},
    {"Character_1", 1, 6, CellState::RoadNpc}};
constexpr int kSheep = 0, kCart = 3, kLift = 5, kWalker = 6;
int InfoId(int shape, int rotate) { return shape * 4 + rotate + 1; }

struct Plan {
  int id, width, depth, animals, carts = 0, lifts = 0, walkers = 0;
  bool hasKey = false, countsSteps = false, countsTime = false;
  ChessPiecesChessboardType difficulty = ChessPiecesChessboardType::Easy;
};

Plan MakePlan(int id) {
  using enum ChessPiecesChessboardType;
  const int rhythm = std::array{0, -2, 1, -1, 2}[size_t(id % 5)];
  Plan plan{.id = id};
  plan.animals = id <= 3 ? id + 2 : std::clamp(5 + id / 4 + rhythm, 4, 20);
  const int area =
      id <= 3 ? 70 : int(plan.animals * 8.6 + plan.carts * 5 + plan.lifts * 4 + plan.walkers * 6) + 16;
  plan.depth = std::clamp(int(std::sqrt(area * 0.75)), 7, 14);
  plan.width = std::clamp(area / plan.depth, 8, 18);
  if (id >= 6) plan.carts = id % 3 == 0 ? 2 : id % 3 == 1 ? 1 : 0;
  if (id >= 12) plan.lifts = id % 4 == 0 ? 1 + id / 40 : 0;
  if (id >= 18) plan.walkers = id % 5 == 3 ? 1 : 0;
  plan.hasKey = id >= 22 && id % 7 == 1;
  plan.countsSteps = id >= 5;
  plan.countsTime = id >= 5 && id % 4 == 3;
  plan.difficulty = id % 10 == 0 ? Challenge : id % 5 == 4 ? Hard : id > 12 ? Normal : Easy;
  if (plan.difficulty == Challenge) plan.countsSteps = plan.countsTime = true;
  return plan;
}

struct Draft {
  std::vector<ChessPiecesData> pieces;  // with ids from 1 on
  std::vector<std::vector<bool>> taken;
};

bool Free(const Draft& draft, Cell low, Cell high) {
  for (int x = low.x; x < high.x; ++x)
    for (int z = low.y; z < high.y; ++z)
      if (draft.taken[size_t(x)][size_t(z)]) return false;
  return true;
}

// Puts the piece on free cells. With `canLeave`, nothing may stand ahead of it.
bool Put(Draft& draft, const Plan& plan, Dice& dice, int shape, bool canLeave) {
  const Shape& what = kShapes[shape];
  for (int tries = 0; tries < 300; ++tries) {
    const int rotate = shape == kLift ? 0 : shape == kWalker ? Draw(dice, 0, 1) : Draw(dice, 0, 3);
    const Cell size = rotate % 2 == 0 ? Cell(what.width, what.length) : Cell(what.length, what.width);
    const Cell low(Draw(dice, 0, plan.width - size.x), Draw(dice, 0, plan.depth - size.y)), high = low + size;
    if (!Free(draft, low, high)) continue;
    if (canLeave) {
      const bool free = rotate == 0   ? Free(draft, {low.x, high.y}, {high.x, plan.depth})
                        : rotate == 1 ? Free(draft, {high.x, low.y}, {plan.width, high.y})
                        : rotate == 2 ? Free(draft, {low.x, 0}, {high.x, low.y})
                                      : Free(draft, {0, low.y}, {low.x, high.y});
      if (!free) continue;
    }
    for (int x = low.x; x < high.x; ++x)
      for (int z = low.y; z < high.y; ++z) draft.taken[size_t(x)][size_t(z)] = true;
    const Cell centre = low + size / 2;
    draft.pieces.push_back({int(draft.pieces.size()) + 1,
                            plan.id,
                            InfoId(shape, rotate),
                            rotate % 2,
                            {centre.x, 0, centre.y},
                            int(what.type)});
    return true;
  }
  return false;
}

Table<ChessPiecesInfoData> Shapes(JsonValue& rows) {
  rows = JsonValue::List{};
  for (int shape = 0; shape < int(std::size(kShapes)); ++shape)
    for (int rotate = 0; rotate < 4; ++rotate) {
      JsonValue& row = rows.Add(JsonValue::Object{});
      row.Set("id", InfoId(shape, rotate));
      row.Set("chessPiecesSize",
              JsonValue::Object{{"x", kShapes[shape].width}, {"y", 1}, {"z", kShapes[shape].length}});
      row.Set("rotate", rotate);
      row.Set("prefabName", kShapes[shape].name);
    }
  return Table<ChessPiecesInfoData>(ToJson(rows));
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
  std::vector<ChessPiecesData> pieces;
  std::vector<PuzzleSolver::Move> moves;
  int detours = 0;   // moves that get nobody out
  int openings = 0;  // animals that can leave at once
  int Hardness() const { return 4 * detours - openings; }
};

PuzzleTables TablesOf(const Made& made) {
  JsonValue shapes;
  PuzzleTables tables;
  tables.ChessPiecesInfoConfig = Shapes(shapes);
  tables.ChessboardConfig = Chessboard(ToJson(JsonValue(JsonValue::List{Row(made.board)})));
  JsonValue pieces{JsonValue::List{}};
  for (const ChessPiecesData& piece : made.pieces) pieces.Add(Row(piece));
  tables.ChessPiecesConfig = ChessPieces(ToJson(pieces));
  return tables;
}

std::optional<Made> Try(const Plan& plan, Dice& dice) {
  Draft draft;
  draft.taken.assign(size_t(plan.width), std::vector<bool>(size_t(plan.depth)));
  for (int i = 0; i < plan.lifts; ++i)
    if (!Put(draft, plan, dice, kLift, false)) return std::nullopt;
  for (int i = 0; i < plan.walkers; ++i)
    if (!Put(draft, plan, dice, kWalker, false)) return std::nullopt;
  for (int i = 0; i < plan.carts; ++i)
    if (!Put(draft, plan, dice, kCart + Draw(dice, 0, 1), false)) return std::nullopt;
  // Lessons can be won straight ahead. Later some may stand anywhere.
  const int anywhere = plan.id <= 3                                         ? 99
                       : plan.id < 13                                       ? 3
                       : plan.difficulty >= ChessPiecesChessboardType::Hard ? 1
                                                                            : 2;
  for (int i = 0; i < plan.animals; ++i) {
    const int shape = plan.id == 1 ? kSheep : Draw(dice, 0, 9) < 5 ? kSheep : kSheep + Draw(dice, 1, 2);
    if (!Put(draft, plan, dice, shape, i % anywhere != anywhere - 1)) return std::nullopt;
  }
  std::ranges::reverse(draft.pieces);  // the last piece that was put there leaves first

  Made made{.board = {plan.id,
                      {plan.width, 1, plan.depth},
                      int(plan.difficulty),
                      PuzzleTables::kNoStepLimit,
                      0,
                      PuzzleTables::kNoTimeLimit,
                      0},
            .pieces = std::move(draft.pieces)};
  for (size_t i = 0; i < made.pieces.size(); ++i) made.pieces[i].id = plan.id * 100 + int(i) + 1;
  if (plan.hasKey) made.board.chessPiecesId = made.pieces[size_t(plan.animals) * 2 / 3].id;

  const PuzzleTables tables = TablesOf(made);
  const auto moves = PuzzleSolver::Solve(PuzzleBoard(tables, plan.id), 4000);
  if (!moves) return std::nullopt;
  made.moves = *moves;
  PuzzleBoard board(tables, plan.id);
  using enum PuzzleBoard::Outcome::Kind;
  for (const auto& [piece, way] : *moves) made.detours += board.MoveChessPieces(piece, way).kind == Slides;
  const PuzzleBoard start(tables, plan.id);
  for (int piece = 0; piece < int(start.Pieces().size()); ++piece)
    for (const bool ahead : {false, true}) {
      const bool upright = IsUpright(start.Pieces()[size_t(piece)].chessPiecesMove);
      made.openings +=
          PuzzleBoard(start).MoveChessPieces(piece, ChessPiecesMove((upright ? 0 : 2) + ahead)).kind ==
          Leaves;
    }
  const int count = int(made.moves.size());
  if (plan.countsSteps)
    made.board.stepNumberMix =
        count + (count * (plan.difficulty >= ChessPiecesChessboardType::Hard ? 20 : 30) + 99) / 100;
  if (plan.countsTime) made.board.curLevelTime = (count * 3 + 10) / 5 * 5;
  made.board.points = 1 + int(plan.difficulty);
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

}  // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  JsonValue boards{JsonValue::List{}}, pieces{JsonValue::List{}}, shapes;
  Shapes(shapes);
  for (int id = 1; id <= 60; ++id) {
    Plan plan = MakePlan(id);
    const bool isHard = plan.difficulty >= ChessPiecesChessboardType::Hard;
    Dice dice{uint64_t(id)};
    std::vector<Made> tries;
    constexpr int kTries = 20000;
    for (int i = 1; i < 4 * kTries && tries.size() < (isHard ? 2000 : 100); ++i) {
      if (i % kTries == 0) ++plan.width;  // too crowded
      if (auto made = Try(plan, dice)) tries.push_back(std::move(*made));
    }
    std::ranges::stable_sort(tries, {}, &Made::Hardness);
    const size_t most = id == 1 ? 1 : isHard || id <= 3 ? tries.size() : tries.size() * 3 / 4;
    tries.resize(std::min(tries.size(), most));
    while (!tries.empty() && !CanBePlayed(tries.back())) tries.pop_back();
    if (tries.empty()) {
      std::cerr << "no board for level " << id << "\n";
      return 1;
    }
    const Made& made = tries.back();
    boards.Add(Row(made.board));
    for (const ChessPiecesData& piece : made.pieces) pieces.Add(Row(piece));
    std::cout << fmt::format("{}: {}x{}, {} pieces, {} moves, {} of them detours, {} ways to begin\n", id,
                             plan.width, plan.depth, made.pieces.size(), made.moves.size(), made.detours,
                             made.openings);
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
  write("cfg_chesspiecesinfo.json", shapes);
}
