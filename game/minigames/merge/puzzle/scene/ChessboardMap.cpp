/*
 * Builds the surroundings of a rectangular yard and aims the camera at them. Places are reckoned
 * in cells, and Edge and Middle turn them into world units. DrawChessboardLine removes the last
 * board's models, seeds the dice from the board's number and picks a land, then paints the lane,
 * lays the floor, puts up the fence and plants the woods. Floor tiles and models end up as handles
 * in roads_, which Clear takes out of the render world. FocusCamera notes the window's aspect it
 * worked for, and LateUpdate calls it again once that has changed.
 */
#include "game/minigames/merge/puzzle/scene/ChessboardMap.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/stage/Accent.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/art/ModelLibrary.h"
#include "game/minigames/hub/GladePlants.h"
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"

namespace game {
namespace {

constexpr float kPitch = 80, kFocusTime = 1;  // so steep that nobody hides a free square
constexpr float kCell = PuzzleBoard::kCell;
constexpr int kLane = PuzzleRoad::TurningAmplitude, kRing = PuzzleRoad::RoadCenterWidth;
constexpr Cell kCorner = PuzzleBoard::ChessboardStartingPoint;
constexpr int kLargestBoard = 22, kWoods = 26;  // cells, and how far the land goes on round it
constexpr float kHalf = 1.6f;                   // of the lane's width, in cells

// Of a cell's lower left corner; also between cells.
Vec2 Edge(Vec2 cell) {
  // WorldOf counts as the middle of a cell, so half a cell comes off to reach its corner. The
  // result holds world x and z: its y is depth, not height.
  const Vec3 middle = PuzzleBoard::WorldOf({0, 0});
  return Vec2(middle.x, middle.z) - kCell / 2 + cell * kCell;
}
Vec2 Middle(Vec2 cell) { return Edge(cell + 0.5f); }
// Beside the gate at the top left, for a yard of that size.
constexpr float kBeside = kHalf + 0.3f, kSignSize = 2;
// The lane's centre line on the left runs at kCorner.x - kLane + 0.5. The sign stands 1.9 + 1.1 =
// 3 cells to the right of it, which is 1.1 cells past the gate, and 0.3 cells in front of the top
// fence.
Vec2 PlaceOfSign(Cell size) {
  return Edge(
      {kCorner.x - kLane + 0.5f + kBeside + 1.1f, kCorner.y + size.y - 1 + kLane + 0.5f + kBeside - 0.3f});
}
// Measured for the largest board and not for the current one, as Awake makes the ground once and
// each yard is then painted on it. It spans 26 + 22 + 26 = 74 cells each way.
Rect Area() {
  const Vec2 low = Edge(Vec2(kCorner - kWoods)), high = Edge(Vec2(kCorner + kLargestBoard + kWoods));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace

// The look of one kind of surroundings. kLands fills it by position, so the order of the fields
// matters. A name that stands in a list twice takes up two of the entries to pick from.
struct ChessboardMap::Land {
  Color grass, sunnyGrass;
  std::vector<std::string_view> tall, low;  // what grows there; the low ones hide nobody
  float snow = 0;
};

// In the order of kPuzzleLands.
const ChessboardMap::Land ChessboardMap::kLands[] = {
    {palette::Grass,
     palette::SunnyGrass,
     {std::begin(GladePlants::kTall), std::end(GladePlants::kTall)},
     {std::begin(GladePlants::kLow), std::end(GladePlants::kLow)}},
    {Lerp(palette::Grass, palette::Straw, 0.65f),
     Lerp(palette::SunnyGrass, palette::Gold, 0.45f),
     {"golden_tree", "golden_tree", "birch", "pine"},
     {"berry_bush", "stump", "pumpkin", "grass", "pumpkin", "rock"}},
    {palette::Grass, palette::SunnyGrass, {"pine", "pine", "birch"}, {"bush", "rock", "pebbles", "stump"}, 1},
    {palette::Sand, palette::SunnySand, {"palm"}, {"rock", "pebbles", "driftwood", "grass", "pebbles"}},
    {Lerp(palette::SunnyGrass, palette::Blossom, 0.3f),
     palette::SunnyGrass,
     {"blossom_tree", "blossom_tree", "birch"},
     {"pink_flowers", "lilac_flowers", "flower_bush", "pink_flowers", "grass"}},
    {Lerp(palette::Grass, palette::Pine, 0.25f),
     palette::Grass,
     {"apple_tree", "orange_tree", "apple_tree"},
     {"berry_bush", "grass", "flowers", "grass", "flower_bush"}}};

// DrawChessboardLine needs both the ground and the outline, so it can't be called before this has
// run.
void ChessboardMap::Awake() {
  ground_.emplace(Area());
  outline_ = Object::Create("DrawLine", object);
  outline_->Add<Ribbon>();
  outline_->SetActive(false);
}

void ChessboardMap::DrawChessboardLine(int board, Cell size) {
  Clear();
  size_ = size;
  // Seeded afresh for each board, so nothing carries over from boards seen before. The steps below
  // share these dice: one more roll in the fence changes all that is planted after it.
  dice_ = Dice(fmt::format("yard {}", board));
  static_assert(std::size(kLands) == std::size(kPuzzleLands));
  land_ = &kLands[PuzzleLandOf(board)];
  camera_->light->snow = land_->snow;
  PaintGround();
  LayFloor();
  PutUpFence();
  AutoCreateRoad();
  ShowOutline(false);
  FocusCamera(aspect_ == 0);  // it glides from one yard to the next, but to the first one from nowhere
}

// The corners are worked out anew from size_ on each call, even when the line is being hidden, so
// it never keeps the shape of an earlier yard.
void ChessboardMap::ShowOutline(bool shown) {
  constexpr float kOpacity = 0.8f, kHeight = 0.15f;
  const Vec2 low = Edge(Vec2(kCorner)), high = Edge(Vec2(kCorner + size_));
  outline_->Get<Ribbon>()->line = {.points = {{low.x, kHeight, low.y},
                                              {low.x, kHeight, high.y},
                                              {high.x, kHeight, high.y},
                                              {high.x, kHeight, low.y}},
                                   .width = 0.3f,
                                   .color = palette::White.WithAlpha(kOpacity),
                                   .closed = true};
  outline_->SetActive(shown);
}

// A lane round the yard, which leaves at the top left.
void ChessboardMap::PaintGround() {
  constexpr float kRound = 5;  // of the lane's corners, in units
  const auto box = [](Vec2 low, Vec2 high, float corner) {
    const Vec2 from = Edge(low), size = Edge(high) - from;
    return Terrain::Box({from.x, from.y, size.x, size.y}, corner);
  };
  // The lane's centre line, which runs through the middles of the cells that lie kLane outside the
  // yard's outermost ones.
  const Vec2 low = Vec2(kCorner - kLane) + 0.5f, high = Vec2(kCorner + size_ - 1 + kLane) + 0.5f;
  GameGround& ground = *ground_;
  ground->SetGrass(land_->grass, land_->sunnyGrass);
  // The ground outlives the board, so the old lane has to go first. The new one is a filled box
  // with its inside erased, which leaves a ring 2 * 1.6 = 3.2 cells wide. The way out is painted
  // last and starts at the centre line, so that it overlaps the ring's rounded corner.
  ground->Clear(Terrain::Path, Area());
  ground->Paint(Terrain::Path, box(low - kHalf, high + kHalf, kRound));
  ground->Erase(Terrain::Path, box(low + kHalf, high - kHalf, 1));
  ground->Paint(Terrain::Path, box({low.x - kHalf, high.y}, {low.x + kHalf, high.y + kWoods}, 1));
  ground.Show();
}

void ChessboardMap::LayFloor() {
  const auto mesh = Run::Get<ModelLibrary>().Get("ChessboardBase").parts.front().mesh;
  RenderWorld& world = Run::Get<Stage>().world;
  const Color light = Lerp(palette::SunnyGrass, palette::Grass, 0.3f),
              dark = Lerp(palette::Grass, palette::Leaf, 0.5f);
  for (int x = 0; x < size_.x; ++x)
    for (int z = 0; z < size_.y; ++z) {
      Look look;
      // A chequered floor: cell 0, 0 is dark, and 1, 0 and 0, 1 are light.
      look.tint = (x + z) % 2 ? light : dark;
      look.castsShadow = false;
      roads_.push_back(
          world.Add(mesh, glm::translate(Mat4(1), PuzzleBoard::WorldOf(kCorner + Cell(x, z))), look));
    }
}

void ChessboardMap::PutUpFence() {
  const Vec2 low = Vec2(kCorner - kLane) + 0.5f - kBeside,
             high = Vec2(kCorner + size_ - 1 + kLane) + 0.5f + kBeside;
  // The gate is 2 * 1.9 = 3.8 cells wide, the lane and 0.3 cells on either side. The four fences
  // start at its right end and go clockwise to the top left corner, which leaves just this piece
  // open.
  const float gate = low.x + 2 * kBeside;
  AddFence({gate, high.y}, high);
  AddFence(high, {high.x, low.y});
  AddFence({high.x, low.y}, low);
  AddFence(low, {low.x, high.y});
  AddModel("exit_arrow", PlaceOfSign(size_), 0, Vec3(kSignSize));
}

void ChessboardMap::AddFence(Vec2 from, Vec2 to) {
  constexpr float kSize = 2;  // beside such large animals
  const float length = glm::distance(from, to);
  // The parts are stretched or squeezed to share the length evenly: 9 gives round(4.5) = 5 parts
  // of 1.8 each. Below a length of 1 only the posts remain.
  const int parts = int(std::round(length / kSize));
  // Fences run along x or along z only. The exact comparison works because the callers pass the
  // very same x for both ends.
  const float turn = from.x == to.x ? glm::half_pi<float>() : 0;
  for (int i = 0; i < parts; ++i)
    AddModel("fence", Edge(glm::mix(from, to, (float(i) + 0.5f) / float(parts))), turn,
             {length / float(parts), kSize, kSize});
  AddModel("fence_post", Edge(from), 0, Vec3(kSize));
  AddModel("fence_post", Edge(to), 0, Vec3(kSize));
}

// --- The woods ---

void ChessboardMap::AutoCreateRoad() {
  const Cell low = kCorner - kRing, high = kCorner + size_ - 1 + kRing;
  // Four rings of plants, each five cells further out than the last. The rows of a ring go
  // clockwise from the lower left, as CreateEdgeBuild relies on that direction to tell outside
  // from inside.
  for (const int far : {1, 6, 11, 16}) {
    const Vec2 out(low - far), in(high + far);
    const bool isNear = far == 1;  // low there, and hides nobody
    // Ten cells longer than the yard's side needs, so that the row goes on beside the way out.
    CreateEdgeBuild({out.x, out.y}, {0, 1}, int(in.y - out.y) + 10, isNear);
    // The way out stays free.
    CreateEdgeBuild({float(low.x + kRing + 2), in.y}, {1, 0}, int(in.x) - low.x - kRing - 2, isNear);
    CreateEdgeBuild({in.x, in.y}, {0, -1}, int(in.y - out.y), isNear);
    CreateEdgeBuild({in.x, out.y}, {-1, 0}, int(in.x - out.x), isNear);
  }
  CreateSpecialRoad("rock", Vec2(high) - 0.6f, 2.4f);
  // The two single plants beside the lane keep to the middle third of the height, clear of the
  // corners.
  const int third = (high.y - low.y) / 3;
  const auto between = [&] { return float(low.y + third + dice_.Below(third)); };
  for (const float x : {float(low.x) + 1, float(high.x) - 1})
    CreateSpecialRoad(dice_.Pick(land_->low), {x, between()}, 2);
}

void ChessboardMap::CreateEdgeBuild(Vec2 from, Vec2 step, int cells, bool isNear) {
  // The step turned a quarter to the left. Upwards on the left side, {0, 1} gives {-1, 0}, which
  // points away from the yard; the other sides work alike because the rows go clockwise.
  const Vec2 outwards(-step.y, step.x);
  float along = 0;
  for (const int length : GetRandomList(cells)) {
    // A far row gets one plant in the middle of each length, so lengths of 2, 5 and 1 put them at
    // 1, 4.5 and 7.5. A near row gets a low plant for each single cell instead.
    const float middle = along + float(length) / 2;
    if (!isNear)
      CreateSpecialRoad(dice_.Pick(length == 1 ? land_->low : land_->tall), from + step * middle,
                        length == 5 ? 2.6f : 1.9f);
    for (int i = 0; isNear && i < length; ++i)
      CreateSpecialRoad(dice_.Pick(land_->low),
                        from + step * (along + float(i)) + outwards * dice_.Between(-2.2f, 3), 1.9f);
    along += float(length);
  }
}

void ChessboardMap::CreateSpecialRoad(std::string_view model, Vec2 cell, float size) {
  // The braces make sure that the roll for x comes before the one for z, which the arguments of a
  // function call would leave open.
  const Vec2 place = Middle(cell) + Vec2{dice_.Around(0.8f), dice_.Around(0.8f)};
  const float turn = dice_.Around(glm::pi<float>());
  AddModel(model, place, turn, Vec3(size + dice_.Around(0.25f)));
}

void ChessboardMap::AddModel(std::string_view model, Vec2 place, float turn, Vec3 size) {
  // Read from the last step to the first: the model is scaled, then turned about its own upright
  // axis, then moved to its place. Done otherwise, a turned fence would be stretched along the
  // wrong side.
  Mat4 transform = glm::translate(Mat4(1), Vec3(place.x, 0, place.y));
  transform = glm::scale(glm::rotate(transform, turn, {0, 1, 0}), size);
  const auto parts =
      Run::Get<ModelLibrary>().Get(model, dice_.Below(3)).AddTo(Run::Get<Stage>().world, transform);
  roads_.insert(roads_.end(), parts.begin(), parts.end());
}

// Lengths of 1, 2 and 5 that fill the row, seldom two of a kind side by side.
std::vector<int> ChessboardMap::GetRandomList(int cells) {
  constexpr int kLengths[] = {1, 2, 5};
  std::vector<int> list;
  while (cells > 0) {
    const int length = dice_.Pick(kLengths);
    // With one cell left, a second 1 in a row is let through, since nothing else fits and the loop
    // would not end. Four cells may thus become 2, 1, 1.
    if (length > cells || (cells > 1 && !list.empty() && list.back() == length)) continue;
    list.push_back(length);
    cells -= length;
  }
  return list;
}

void ChessboardMap::Clear() {
  // There may be no stage any more when this is called from OnDestroy; then the handles are just
  // forgotten.
  Stage* stage = Run::Find<Stage>();
  if (stage)
    for (const auto part : roads_) stage->world.Remove(part);
  roads_.clear();
}

void ChessboardMap::OnDestroy() { Clear(); }

// --- The view ---

void ChessboardMap::FocusCamera(bool atOnce) {
  const Vec2 window = Run::Get<Canvases>().Window();
  aspect_ = window.x / window.y;
  // Of the road, only as much as shows who trots there: the yard is what matters.
  const Vec2 low = Edge(Vec2(kCorner) - Vec2(5, 3.4f)), high = Edge(Vec2(kCorner + size_) + Vec2(5, 4.8f));
  const Vec2 middle = (low + high) / 2.f, sign = PlaceOfSign(size_);
  // The board leans back.
  const Bounds board = Run::Get<ModelLibrary>().Get("exit_arrow").bounds;
  // The sign is scaled by kSignSize, so the model's bounds have to be, too.
  const Vec3 top = Vec3(sign.x, 0, sign.y) + Vec3(0, board.max.y, board.max.z) * kSignSize;
  constexpr float kButtons = 0.08f;  // of the picture: they stand to the left of the road
  Eye eye = camera_->GetEye();
  eye.rotation = FromEuler({kPitch, 0, 0});
  // Besides answering, this moves the eye to the distance it tests, and the code after the search
  // builds on that position.
  const auto fits = [&](float distance) {
    eye.position = Vec3(middle.x, 0, middle.y) - eye.Forward() * distance;
    for (const Vec3 part : {Vec3(low.x, 0, low.y), Vec3(high.x, 0, high.y), Vec3(low.x, 0, high.y),
                            Vec3(high.x, 0, low.y), top}) {
      const Vec3 seen = eye.ToPicture(part, aspect_);
      if (seen.x < kButtons || seen.x > 1 || seen.y < 0 || seen.y > 1) return false;
    }
    return true;
  };
  // As near as the road allows: the animals of large yards are small enough.
  float near = 20, far = 400;
  while (far - near > 0.5f) (fits((near + far) / 2) ? far : near) = (near + far) / 2;
  // The search halves 380 units ten times, down to about 0.4, and far stays the nearest distance
  // known to fit. The last one tried may have been too near, so the eye is put back to far here.
  fits(far);
  // The sign stays to the left of the badges: over a narrow yard the view looks a little past it.
  constexpr float kBadges = 0.39f;  // of the picture
  const Vec3 end = top + Vec3(board.max.x * kSignSize, 0, 0);
  const float hidden = std::max(0.f, eye.ToPicture(end, aspect_).x - kBadges);
  // Turns a part of the picture's width into world units: times the aspect it is a part of the
  // height, and PartOfHeight tells how much of that one unit takes up. With 0.05 hidden, an aspect
  // of 2 and 0.02 per unit, the eye moves 5 units to the right.
  eye.position.x += hidden * aspect_ / eye.PartOfHeight(end, 1);
  Object* object = camera_->object;
  object->SetLocalRotation(eye.rotation);
  // A glide that is still under way would go on pulling the camera to the old view.
  Tween::KillAll(object);
  if (atOnce)
    object->SetLocalPosition(eye.position);
  else
    Tween::Move(object, eye.position, kFocusTime, {.ease = Ease::OutCubic});
}

void ChessboardMap::LateUpdate() {
  const Vec2 window = Run::Get<Canvases>().Window();
  // The aspect stays 0 until the first board is drawn, and before that there is no yard to look
  // at. A changed window is followed at once, without a glide.
  if (aspect_ != 0 && std::abs(window.x / window.y - aspect_) > 0.001f) FocusCamera(true);
}

}  // namespace game
