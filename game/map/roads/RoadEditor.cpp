/*
 * Turns finger strokes into a plan of tile changes, shows it tinted on the layer of the chosen
 * kind, and hands it to RoadManager on confirming. Enabling a mode subscribes to clicks; a click
 * that starts a stroke adds the movement handler and holds the camera still, and a release ends
 * both. Laying writes steps to plan_ and refits the neighbours right away, while removing only
 * collects cells in marked_, which Confirm turns into steps. The layer's stored tiles stay
 * untouched until then, so Cancel can redraw from them.
 */
#include "game/map/roads/RoadEditor.h"

#include <queue>

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/Placement.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// A new tile is lit up to stand out from the grass, and still shows what it will be.
constexpr Color kNew{1.45f, 1.4f, 1.2f, 1}, kGone{0.73f, 0.248f, 0.064f, 1}, kAsItIs{1, 1, 1, 1};

RoadManager& Roads() { return GameManager::RoadManager(); }
PlayerControlsMouse& Pointer() { return Run::Get<PlayerControlsMouse>(); }
IVec3 CellAt(Vec3 point) { return GridUtil::GetCellIndexFromWorldPosition(point); }

Vec3 Eye() {
  const Object* camera = Run::Get<TheCamera>().GetCamera();
  return camera ? camera->Position() : Vec3(0);
}

}  // namespace

void RoadEditor::EnablePlaceRoad(MapType kind, int type) {
  // Has to come before kind_ changes, because Cancel restores the layer that kind_ names.
  Cancel();
  kind_ = kind;
  type_ = type;
  clicks_ += Pointer().onClickFloor.Subscribe([this](Vec3 point) { PlaceRoadOnClick(point); });
  AwaitRelease();
}

void RoadEditor::EnableDestroyRoad(MapType kind) {
  Cancel();
  kind_ = kind;
  clicks_ += Pointer().onClickFloor.Subscribe([this](Vec3 point) { CheckIsRoadFrist(point); });
  AwaitRelease();
}

// A stroke may end over a button as well.
void RoadEditor::AwaitRelease() {
  clicks_ += Pointer().onRelease.Subscribe([this](Vec3) {
    TellRefusal();
    EndStroke();
  });
  clicks_ += Pointer().onUIRelease.Subscribe([this](Vec2) { EndStroke(); });
}

void RoadEditor::EndStroke() {
  hold_.End();
  refusal_.reset();
}

void RoadEditor::Refuse(const char* why) { refusal_ = {why, Eye()}; }

void RoadEditor::TellRefusal() const {
  constexpr float kStill = 0.1f;
  if (refusal_ && glm::distance(refusal_->eye, Eye()) < kStill)
    EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text(refusal_->why));
}

void RoadEditor::Confirm() {
  // Once every marked cell is planned as empty, UpdateRoad skips it and Fitting doesn't count it
  // as a neighbour.
  for (const IVec3 cell : marked_) Plan(cell, {}, kAsItIs);
  for (const IVec3 cell : marked_) UpdateRoad(cell);
  RoadManager::Tiles removed, added;
  for (const Step& step : plan_) {
    const Tile* before = Roads().Layer(kind_).Get(step.cell);
    // Refitting can end in the piece that lay there before: such a step only loses its tint and
    // isn't sent.
    if (before && step.tile == *before) {
      Roads().Layer(kind_).Show(step.cell, *before);
      continue;
    }
    // A replaced tile goes into both lists: a piece turned from direction 1 to 3 is removed with 1
    // and added with 3.
    if (before) removed.emplace_back(step.cell, *before);
    if (step.tile) added.emplace_back(step.cell, *step.tile);
  }
  Roads().Change(kind_, removed, added);
  End();
}

void RoadEditor::Cancel() {
  TileLayer& layer = Roads().Layer(kind_);
  const auto restore = [&](IVec3 cell) {
    const Tile* tile = layer.Get(cell);
    layer.Show(cell, tile ? std::optional(*tile) : std::nullopt);
  };
  for (const Step& step : plan_) restore(step.cell);
  for (const IVec3 cell : marked_) restore(cell);
  End();
}

void RoadEditor::End() {
  plan_.clear();
  marked_.clear();
  clicks_.End();
  EndStroke();
}

// --- Which piece lies where ---

const Tile* RoadEditor::At(IVec3 cell) const {
  const auto step = std::ranges::find(plan_, cell, &Step::cell);
  // A step without a tile is a planned gap and hides what the layer still holds there.
  if (step != plan_.end()) return step->tile ? &*step->tile : nullptr;
  return Roads().Layer(kind_).Get(cell);
}

// Each joining neighbour sets the bit of its side: tiles at bits 0 and 2 give sides = 1 + 4 = 5.
// The fountain sets a bit too but isn't counted in `roads`, so a tile with nothing but the
// fountain beside it stays the family's first piece.
Tile RoadEditor::Fitting(IVec3 cell, int family) const {
  int sides = 0, roads = 0;
  for (int bit = 0; bit < 4; ++bit) {
    const IVec3 next = cell + Tile::Side(bit);
    const Tile* tile = At(next);
    const bool joins = tile && Tile::HasPieces(tile->type);
    roads += joins;
    if (joins || places::kFountain.Contains(next)) sides |= 1 << bit;
  }
  return roads == 0 ? Tile{family, 0} : Tile::Joining(family, sides);
}

void RoadEditor::Plan(IVec3 cell, std::optional<Tile> tile, Color tint) {
  // Dropping the older step keeps one for a cell, which At relies on, as it takes the first that
  // it finds.
  std::erase_if(plan_, [&](const Step& step) { return step.cell == cell; });
  plan_.push_back({cell, tile});
  Roads().Layer(kind_).Show(cell, tile, tint);
}

void RoadEditor::UpdateRoad(IVec3 cell) {
  for (int bit = 0; bit < 4; ++bit) {
    const IVec3 next = cell + Tile::Side(bit);
    const Tile* tile = At(next);
    if (!tile || !Tile::HasPieces(tile->type)) continue;
    // What lay there before only changes its shape.
    const bool isNew = !Roads().Layer(kind_).Get(next);
    // `tile` may point into plan_, so its type is read for the arguments before Plan erases the
    // old step.
    Plan(next, Fitting(next, Tile::GetInitFloorType(tile->type)), isNew ? kNew : kAsItIs);
  }
}

void RoadEditor::Lay(IVec3 cell) {
  Plan(cell, Fitting(cell, type_), kNew);
  if (Tile::HasPieces(type_)) UpdateRoad(cell);
}

// --- Laying ---

bool RoadEditor::IsCanLay(IVec3 cell) const {
  return Run::Get<Placement>().CheckRoadPlace(cell, kind_ == MapType::Floor, type_, type_);
}

bool RoadEditor::CheckCell(IVec3 cell) {
  if (IsCanLay(cell)) return true;
  const char* why = kind_ == MapType::Floor ? "Unbuildable_road"
                    : Tile::IsWater(type_)  ? "Unbuildable_road_floor_terrain_build"
                                            : "Unbuildable_roadterrain";
  // Reasons that concern the land itself replace the general one chosen above.
  if (!Run::Get<Placement>().IsLand(cell))
    why = "building_never_here";
  else if (Placement::IsForeignLand(cell))
    why = "building_not_your_land";
  Refuse(why);
  return false;
}

void RoadEditor::PlaceRoadOnClick(Vec3 point) {
  const IVec3 cell = CellAt(point);
  // On a cell with a tile the stroke starts even if laying is refused, so that a road can be
  // continued. On a bare cell it ends here, before the camera is held.
  if (CheckCell(cell))
    Lay(cell);
  else if (!At(cell))
    return;
  anchor_ = cell;
  hold_ += Pointer().onMoving.Subscribe([this](Vec3 at) { PlaceRoadOnHold(at); });
  hold_ += Run::Get<TheCamera>().SetCameraStatic();
}

void RoadEditor::PlaceRoadOnHold(Vec3 point) {
  const IVec3 cell = CellAt(point);
  if (cell == anchor_) return;
  const bool isPaved = At(cell);  // the finger goes along a road or across it
  if (!isPaved && !CheckCell(cell)) return TellRefusal();
  const IVec3 way = cell - anchor_;
  // Only the eight cells around the anchor continue a stroke. From (3,0,3) a jump to (5,0,3) is
  // ignored and the anchor stays, so the finger has to come back near it.
  if (std::max(std::abs(way.x), std::abs(way.z)) > 1) return;
  if (!isPaved) {
    const std::vector<IVec3> path = GetPathBetween(anchor_, cell);
    // The path runs from the end to the start, so it is walked backwards to lay in the direction
    // of the stroke. A diagonal step to (4,0,4) also lays a corner cell, since paths go only along
    // the sides.
    for (auto at = path.rbegin(); at != path.rend(); ++at) {
      if (*at != anchor_ && IsCanLay(*at)) Lay(*at);
    }
    refusal_.reset();
  }
  anchor_ = cell;
}

// An A* search, whose estimate is the cost so far plus the distance along both axes: from (0,0,0)
// to (1,0,1), the first step to (1,0,0) gives 1 + 0 + 1 = 2. Both cells need a y of 0, because the
// queue keeps only x and z and `ways` is looked up with 0.
std::vector<IVec3> RoadEditor::GetPathBetween(IVec3 start, IVec3 end) const {
  constexpr IVec3 kAround[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}};
  struct Way {
    IVec3 from;
    int cost;
  };
  // By what the whole way would take, and then by age.
  using Entry = std::tuple<int, int, int, int>;
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
  std::unordered_map<IVec3, Way> ways{{start, {start, 0}}};
  int age = 0;
  open.emplace(0, age, start.x, start.z);
  while (!open.empty()) {
    const auto [estimate, number, x, z] = open.top();
    open.pop();
    const IVec3 cell(x, 0, z);
    if (cell == end) break;
    for (const IVec3 side : kAround) {
      const IVec3 next = cell + side;
      const int cost = ways.at(cell).cost + 1;
      const auto known = ways.find(next);
      // The end must be layable as well; the start isn't tested, as it may be paved already.
      if (!IsCanLay(next) || (known != ways.end() && known->second.cost <= cost)) continue;
      ways[next] = {cell, cost};
      open.emplace(cost + std::abs(end.x - next.x) + std::abs(end.z - next.z), ++age, next.x, next.z);
    }
  }
  std::vector<IVec3> path;
  if (!ways.contains(end)) return path;
  for (IVec3 at = end; at != start; at = ways.at(at).from) path.push_back(at);
  path.push_back(start);
  return path;
}

// --- Removing ---

void RoadEditor::CheckIsRoadFrist(Vec3 point) {
  if (!Roads().Layer(kind_).Get(CellAt(point)))
    return Refuse(kind_ == MapType::Floor ? "Valid_only_on" : "Valid_only_on_Terrain");
  hold_ += Pointer().onMoving.Subscribe([this](Vec3 at) { DestroyRoad(at); });
  hold_ += Run::Get<TheCamera>().SetCameraStatic();
  // Marks the first cell at once, so a tap without any movement removes a tile too.
  DestroyRoad(point);
}

void RoadEditor::DestroyRoad(Vec3 point) {
  const IVec3 cell = CellAt(point);
  const Tile* tile = Roads().Layer(kind_).Get(cell);
  // The finger reports the same cell many times, but it may be marked only once.
  if (!tile || std::ranges::find(marked_, cell) != marked_.end()) return;
  marked_.push_back(cell);
  Roads().Layer(kind_).Show(cell, *tile, kGone);
}

}  // namespace game
