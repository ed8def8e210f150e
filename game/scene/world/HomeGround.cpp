#include "game/scene/world/HomeGround.h"

#include "engine/physics/Collider.h"
#include "game/art/ModelView.h"
#include "game/art/land/HomeLand.h"
#include "game/map/plots/MapLockModule.h"
#include "game/rules/GridUtil.h"
#include "game/scene/Selectable.h"
#include "game/shell/GameManager.h"
#include "game/social/friends/FriendsSite.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// A building that belongs to the island, and not to the player. All that it does is say its name.
class Landmark : public SelectableBase {
 public:
  explicit Landmark(std::string_view name) : name_(name) {}

 protected:
  void OnShortClickEvent() override {
    if (!IsCanShortClick()) return;
    SelectableBase::OnShortClickEvent();
    Toast(name_);
  }

 private:
  const std::string_view name_;
};

// Waits until the island has been furnished.
class NamesOfLandmarks : public Component {
 public:
  void Start() override;
};

void NamesOfLandmarks::Start() {
  for (const std::string_view name : {"fountain", "windmill"}) {
    Object* landmark = object->Find(name);
    if (!landmark) continue;
    const Bounds size = landmark->Get<ModelView>()->Size();
    landmark->Add<BoxCollider>(size.Size(), size.Center());
    landmark->Add<Landmark>(name);
  }
}

}  // namespace

Object* HomeGround::Create(Object* parent) {
  std::vector<Rect> land;
  auto add = [&](const CellRect& cells) {
    const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(cells.min) - 1.f,
               high = GridUtil::GetCellPositionFromGridCellIndex(cells.max) + 1.f;
    land.push_back({low.x, low.z, high.x - low.x, high.z - low.z});
  };
  add(MapLockModule::kStart);
  // The plots that can be unlocked are dry too.
  for (const UnlockedPlotData& plot : GameManager::MapLockModule().GetUnlockedPlotData())
    add(MapLockModule::PlotCells(plot.id));
  Object* ground = Object::Create("SceneBasePrefab", parent);
  ground->Add<HomeLand>(std::move(land));
  ground->Add<NamesOfLandmarks>();
  FriendsSite::Create(*ground);
  return ground;
}

}  // namespace game
