#include "game/scene/world/VisitedIsland.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/FrameShare.h"
#include "game/npc/NpcModule.h"
#include "game/npc/stamina/NpcSkillBuildBase.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/social/CropStealingModule.h"
#include "game/social/PropItemModule.h"
#include "game/social/VisitHomeModule.h"

namespace game {
namespace {

using Island = std::shared_ptr<const ws::GetFriendAssetResp>;

constexpr int kMarket = int(SpecialBuildingUnitId::GlobalTradingPost);

Construction* Place(const ws::Unit& unit, Object* root) {
  Construction* building = Construction::SimpleSpawn(root, unit.unitid(), unit.gridpos(), unit.dir());
  if (building) NpcSkillBuildBase::Equip(*building);
  return building;
}

// Whether the player will see it as the clouds part: on the screen, or just beside it.
bool IsInView(const ws::Unit& unit) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera) return false;
  constexpr float kBeside = 0.15f;
  const Vec2 size(Run::Get<Window>().Size());
  const Vec3 place = GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(unit.gridpos()));
  const Vec3 seen = camera->GetEye().ToPicture(place, size.x / size.y);
  return seen.z > 0 && Rect{-kBeside, -kBeside, 1 + 2 * kBeside, 1 + 2 * kBeside}.Contains(Vec2(seen));
}

using Units = std::vector<ws::Unit>;

// Returns the share as the last building leaves it, for others that come in the same frame.
Task<FrameShare> PlaceBuildings(Units units, Ref<Object> root, FrameShare share, std::stop_token stop) {
  for (const ws::Unit& unit : units) {
    if (!root) break;
    Place(unit, root);
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
  co_return share;
}

// Returns the plots, with or without a crop.
Task<PlotsByUid> PlaceFields(Island island, Ref<Object> root, std::stop_token stop) {
  FrameShare share(50);
  PlotsByUid plots, planted;
  for (const ws::Unit& unit : island->unitlist()) {
    Construction* plot = root && unit.unitid() == kPlowland ? Place(unit, root) : nullptr;
    if (!plot) continue;
    plots[unit.id()] = plot->object;
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
  for (const ws::UserProductInfo& product : island->productlist()) {
    const auto plot = plots.find(product.uniqueunitid());
    if (plot == plots.end() || !plot->second || product.productinfo().empty()) continue;
    const ws::ProductInfo& crop = product.productinfo(0);
    if (crop.itemid() == 0 || !planted.insert(*plot).second) continue;
    Plant::SimpleSpawn(crop.itemid(), plot->first, crop.finishtime(), *plot->second->Get<Soil>());
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
  co_return plots;
}

// The tutorial about visits waits for this: the guest has had a look, and there is a stall to speak of.
Task<> EndArrival(Island island, std::stop_token stop) {
  co_await Delay(0.5, stop);
  GameManager::VisitHomeModule().isLoadComplete =
      std::ranges::count(island->unitlist(), kMarket, &ws::Unit::unitid) > 0;
}

}  // namespace

Task<> VisitedIsland::StartInitFriendAssetOnScene(Island island, Ref<Object> root, std::stop_token stop) {
  GameManager::NPCModule().DestroyNpcOnScene();
  co_await NextFrame(stop);  // its roads are laid in this one
  const PlotsByUid plots = co_await PlaceFields(island, root, stop);
  co_await GameManager::PropItemModule().LoadCropStealProp(*island, plots, stop);
  GameManager::CropStealingModule().InitVisitSceneCropStealingNpc(*island, plots);
  co_await NextFrame(stop);

  Units seen, others;
  for (const ws::Unit& unit : island->unitlist())
    if (unit.unitid() != kPlowland)
      (unit.unitid() == kMarket || IsInView(unit) ? seen : others).push_back(unit);
  const FrameShare share =
      co_await PlaceBuildings(std::move(seen), root, FrameShare(InitGameModule::kPerFrameSpawnCount), stop);
  Run::Get<TheUI>().GetCloudUI().CloudOut();
  while (Run::Get<TheUI>().GetCloudUI().IsAnimationPlaying()) co_await NextFrame(stop);
  Forget(EndArrival(island, stop));
  co_await PlaceBuildings(std::move(others), root, share, stop);
  if (!root) co_return;
  co_await NextFrame(stop);
  GameManager::VisitHomeModule().FriendScenesLoadFinishEvent();
}

}  // namespace game
