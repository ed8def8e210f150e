#include "game/art/land/Surroundings.h"

#include "engine/core/Run.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/Meadow.h"

namespace game {
namespace {

constexpr float Lifted = 0.5f;  // units: higher than this it is being carried

std::optional<IVec2> CellOf(const Object& object) {
  const Vec3 place = object.Position() / UnitsPerCell;
  if (place.y > Lifted / UnitsPerCell) return {};
  return IVec2(glm::floor(Vec2(place.x, place.z)));
}

constexpr IVec2 Sides[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};

// Every fence of the island. One that is being carried may share its cell with another.
struct Fences {
  std::multimap<std::pair<int, int>, const FenceArms*> at;
};

}  // namespace

void Footing::OnMoved() {
  if (!ActiveAndEnabled()) return;
  // What falls over covers its place until it is gone.
  constexpr float kUpright = 0.9999f;
  if (covered_ && (object->Rotation() * Vec3(0, 1, 0)).y < kUpright) return;
  std::optional<Rect> area;
  const Vec3 place = object->Position();
  if (place.y <= Lifted) {
    Vec2 low(1e9f), high(-1e9f);
    for (const Vec2 corner : {Vec2(bounds_.min.x, bounds_.min.z), Vec2(bounds_.max.x, bounds_.max.z)}) {
      const Vec3 at = object->ToWorld({corner.x, 0, corner.y}) / UnitsPerCell;
      low = glm::min(low, Vec2(at.x, at.z));
      high = glm::max(high, Vec2(at.x, at.z));
    }
    area = Rect{low.x, low.y, high.x - low.x, high.y - low.y};
  }
  // First the new place: what is covered before and after stays as it is.
  if (area) Run::Get<Meadow>().Cover(*area, true);
  OnDisable();
  covered_ = area;
}

void Footing::OnDisable() {
  Meadow* meadow = Run::Find<Meadow>();
  if (covered_ && meadow) meadow->Cover(*covered_, false);
  covered_.reset();
}

void FenceArms::OnMoved() {
  if (!ActiveAndEnabled()) return;  // nothing would take it out of the list again
  Move(CellOf(*object));
  ShowArms();
}

void FenceArms::Move(std::optional<IVec2> cell) {
  if (cell == cell_ || (!cell && !Run::Find<Fences>())) return;
  auto& fences = Run::Get<Fences>().at;
  auto tellNeighbours = [&] {
    for (IVec2 side : Sides) {
      const auto [first, last] = fences.equal_range({cell_->x + side.x, cell_->y + side.y});
      for (auto next = first; next != last; ++next) next->second->ShowArms();
    }
  };
  if (cell_) {
    auto own = fences.find({cell_->x, cell_->y});
    while (own->second != this) ++own;
    fences.erase(own);
    tellNeighbours();
  }
  cell_ = cell;
  if (!cell_) return;
  fences.emplace(std::pair(cell_->x, cell_->y), this);
  tellNeighbours();
}

void FenceArms::ShowArms() const {
  const auto& fences = Run::Get<Fences>().at;
  bool joins[4] = {};
  int count = 0;
  for (int side = 0; cell_ && side < 4; side++)
    count += joins[side] = fences.contains({cell_->x + Sides[side].x, cell_->y + Sides[side].y});
  // Alone it stands as it was turned; with neighbours the world's directions count.
  if (count == 0) joins[0] = joins[2] = true;
  body_->SetLocalRotation(count ? glm::inverse(object->Rotation()) : Quat(1, 0, 0, 0));
  const bool straight = joins[0] == joins[2] && joins[1] == joins[3] && joins[0] != joins[1];
  int child = -1;
  for (Object* part : body_->Children()) {
    part->SetActive(child < 0 ? !straight : joins[child]);
    child++;
  }
}

}  // namespace game
