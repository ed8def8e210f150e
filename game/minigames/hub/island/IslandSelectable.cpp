#include "game/minigames/hub/island/IslandSelectable.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/island/IsLandUi.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/minigames/hub/island/RoleController.h"
#include "game/minigames/hub/island/SelectableIsland.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {
namespace {

struct Chosen {
  Ref<IslandConstruction> thing;
  bool isNew = false;  // by a tap that hasn't quite ended
};

constexpr float kClearing = 0.35f;  // seconds until something that is cleared away has gone

// The figure is about to clear away what is in the way to that thing: a new errand ends its work at once.
bool WaitsForFigure(const IslandConstruction& thing) {
  RoleController* figure = IslandController::IsLandRole();
  if (!figure || GameManager::GuideModule().IsInGuide()) return false;
  const auto isAfter = [figure](const IslandConstruction* first) { return figure->IsAfter(*first); };
  if (std::ranges::none_of(GameManager::IslandModule().InTheWayOf(thing.id), isAfter)) return false;
  figure->Stop();
  return true;
}

}  // namespace

void IslandSelectable::DisableAllOutline() {
  if (const Ref<IslandConstruction> last = std::exchange(Run::Get<Chosen>().thing, nullptr))
    last->SetOutline(false);
}

void IslandSelectable::OnRelease() {
  if (!std::exchange(Run::Get<Chosen>().isNew, false)) DisableAllOutline();
}

void IslandSelectable::OnShortClickEvent() {
  const IsLandUi* screen = IsLandUi::Get();
  if (screen && screen->IsLoad()) return LogInfo("Loading.......");
  SelectableBase::OnShortClickEvent();
  auto& thing = *object->Get<IslandConstruction>();
  CollectModule::Bounce(*object, Vec3(1), 1.1f);
  LogInfo("点击了物品: {} {}", thing.id, thing.goodId);
  if (WaitsForFigure(thing))
    return Invoke(kClearing, [this] {
      OnShortClickEvent();
      Run::Get<Chosen>().isNew = false;  // the finger has long been lifted
    });
  if (!GameManager::IslandModule().IfUnlocked(thing.id, true)) return;
  DisableAllOutline();
  if (thing.Goods().type != IslandGoodsType::TargetGoods) {
    thing.SetOutline(true);
    Run::Get<Chosen>() = {&thing, true};
  }
  SelectableIsland::OnShortClick(thing);
}

}  // namespace game
