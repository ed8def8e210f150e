// What happens when the player has cleared something away or repaired it, and when the server disagrees.
#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ActivityConfig.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgDataModule.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/events.pb.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

void LogAbsent(int id) { LogError("OnGoodsDestroy:construction not found id:{}", id); }

// Neither over who has felled the tree, as the player sees it, nor to the side where a cloud would swallow
// it.
Vec3 WayToFall(const Object& tree, const Object& feller) {
  constexpr float kRoom = 8;  // from the crown to the middle of a cloud: that hides a little behind it, too
  constexpr float kApart = 0.8f;  // the crown and who has felled it, as a part of the tree's height
  const Camera& eye = *Run::Get<Stage>().MainCamera();
  // Distances to the figure are measured in the window, because what counts is what covers what on
  // the screen.
  const auto seen = [&](Vec3 place) { return Vec2(eye.ToWindow(place)); };
  const Vec3 root = tree.Position(), up(0, tree.Get<ModelView>()->Size().max.y, 0);
  const Vec2 figure = seen(feller.Position() + Vec3(0, 0.8f, 0));
  // At least 1, so that a tree seen from straight above doesn't lead to a division by zero.
  const float height = std::max(glm::distance(seen(root), seen(root + up)), 1.f);
  Vec3 best = feller.Forward();
  float most = 0;
  // Straight ahead comes first and the turns grow wider. As an equal score doesn't replace the
  // best one, the smaller turn wins a tie.
  for (const float turn : {0.f, 45.f, -45.f, 90.f, -90.f, 120.f, -120.f}) {
    const Vec3 way = FromEuler({0, turn, 0}) * feller.Forward(), crown = root + up.y * way;
    const float room = std::min(GameManager::IslandModule().islandVModel.DistanceToClouds(crown), kRoom);
    // Looks at the crown where it ends up and also halfway down: at 45 degrees it has gone about
    // 0.7 of the height both up and sideways. The nearer of the two to the figure counts.
    float apart = kApart;
    for (const Vec3 place : {crown, root + (up + up.y * way) * 0.7f})
      apart = std::min(apart, glm::distance(seen(place), figure) / height);
    // Both have to be good, hence the product: 8 units of room at 0.5 apart score 4 and beat 4
    // units at 0.8, which score 3.2. If no way scores above zero, the tree falls straight ahead.
    if (room * apart <= most) continue;
    most = room * apart;
    best = way;
  }
  return best;
}

}  // namespace

bool IslandModule::IsOnIsland() {
  return Run::Get<GamePlayScenes>().GetCurrentModuleType() == ModuleType::Island;
}

// --- What the player does ---

void IslandModule::OnGoodsDestroy(int id, int times) {
  IslandConstruction* thing = islandVModel.GetConstruction(id);
  if (!thing) return LogAbsent(id);
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoods(thing->goodId);
  if (!goods || islandVModel.IsCollected(id)) return;
  // Power goes only after the checks above, and a refusal here leaves everything as it was. A need
  // of 5 taken 3 times asks for 15.
  if (!ExpendPower(goods->needEnergy * times)) return;
  // Noted before the animation starts: a second call while the thing still falls is turned away
  // above, and the callback below can tell whether the server has refused meanwhile.
  islandVModel.model.goods.push_back({id});
  std::vector<ItemConf> rewards = Collect(id, {}, times);
  const auto logs = std::ranges::find_if(
      rewards, [](const ItemConf& reward) { return ItemInfo::GetItemNameById(reward.id) == "island_log"; });
  // The logs of a tree leave the list, since SpillLogs shows them flying from the ground. Left in,
  // they would be shown a second time with the rest.
  if (thing->IsTree() && logs != rewards.end()) {
    thing->logs = *logs;
    rewards.erase(logs);
  }
  // The size is kept because the animation leaves the thing shrunken, and a refused one has to get
  // its old size back.
  ItemDestroyAnim(
      *thing->object, [this, id, rewards, size = thing->object->LocalScale(), session = session_.Token()] {
        if (session.stop_requested()) return;
        if (Object* back = islandVModel.IsCollected(id) ? nullptr : GetConstruction(id)) {  // refused by now
          back->SetLocalScale(size);
          return back->SetLocalRotation(Quat(1, 0, 0, 0));
        }
        // The rewards start from the thing, so they have to be shown before it is removed.
        ShowRewardById(id, rewards);
        islandVModel.RemoveConstruction(id);
        UnlockProgress(id);
      });
}

void IslandModule::OnGoodsStateChanged(int id, const std::vector<ItemConf>& bought) {
  if (!islandVModel.GetConstruction(id)) return LogAbsent(id);
  // Noted before Collect, as with clearing away, so that a refusal finds an entry to erase. What
  // was bought is passed on for the request.
  islandVModel.model.goods.push_back({id});
  ShowRewardById(id, Collect(id, bought, IslandMultiply()));
  islandVModel.UnlockConstruction(id);
  UnlockProgress(id);
}

// A tree falls first.
void IslandModule::ItemDestroyAnim(Object& thing, std::function<void()> done) {
  constexpr float kFallen = 80, kFall = 0.6f;
  const Vec3 size = thing.LocalScale();
  auto* construction = thing.Get<IslandConstruction>();
  construction->SetOutline(false);  // nobody chooses it any more
  std::vector<Tween> parts;
  if (const RoleController* role = IslandController::IsLandRole(); role && construction->IsTree()) {
    const Vec3 way = WayToFall(thing, *role->object);
    // Turning about the axis across the way tips the top towards it; 80 degrees leaves the trunk a
    // little short of lying flat.
    const Quat fallen = glm::angleAxis(glm::radians(kFallen), glm::cross(Vec3(0, 1, 0), way));
    parts.push_back(
        Tween::Rotate(&thing, fallen, kFall, {.ease = Ease::InCubic, .onComplete = [construction, way] {
                                                construction->Scatter();
                                                construction->SpillLogs(way);
                                              }}));
  }
  // It swells to 1.1 of its size and shrinks to 0.7, after the fall if there is one. The last step
  // of the chain runs `done`.
  parts.push_back(Tween::Scale(&thing, size * 1.1f, 0.15f, {.ease = Ease::OutBack}));
  parts.push_back(Tween::Scale(&thing, size * 0.7f, 0.15f, {.ease = Ease::InBack}));
  Tween::Chain(&thing, std::move(parts), {.onComplete = std::move(done)});
}

void IslandModule::UnlockProgress(int id) {
  // A number below 1 means that the place opens no area. The event goes out in either case, and an
  // area already open isn't listed twice.
  if (const int area = IslandVModel::GetUnlockAreaId(id); area >= 1 && !islandVModel.IsUnlocked(area))
    islandVModel.unlockedAreaId.push_back(area);
  Publish(PushIsLandOperationEvent{id});
}

std::vector<ItemConf> IslandModule::Collect(int id, const std::vector<ItemConf>& bought, int times) {
  const auto send = [id, bought, times, island = GetCurrentIslandId()] {
    ws::IslandMakeCollectReq request({.islandid = island, .id = id, .multiply = times});
    WriteItems(bought, *request.mutable_gemexchangeitem());
    WebsocketClient::SendEvent("activity.island.collect", request);
  };
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoodsById(id);
  // Even a thing that yields nothing has to be reported, or the server wouldn't learn that it is
  // gone.
  if (!goods || goods->rewards.empty()) {
    send();
    return {};
  }

  std::vector<ItemConf> rewards = goods->rewards;
  for (const ItemConf& reward : rewards)
    if (TypeOfItem(reward.id) == ItemType::TreasureChest) openedChest_ = reward.id;
  // Only what costs energy is multiplied; anything else yields its rewards once, whatever `times`
  // is.
  if (const int energy = goods->needEnergy; energy > 0) {
    const int ratio =
        GameManager::ConfigModule().newConfigTable.activityConfigData->isLandEnergyConfig.energyPatio;
    // Whole numbers only: an energy of 7 at a ratio of 5 gives 1. A ratio of zero or less gives
    // nothing instead of dividing by it.
    rewards.push_back({kIsLandProgRewardKey, ratio > 0 ? energy / ratio : 0});
    for (ItemConf& reward : rewards) reward.num *= times;
    GameManager::ProgDataModule().AddProg(ProgKey::energyConsume, ratio > 0 ? energy * times / ratio : 0);
    // Appended after the multiplication, because the score has already been worked out from the
    // multiplied energy.
    std::ranges::copy(GameManager::LeagueMatchModule().AddIslandLeagueMatchScore(energy * times),
                      std::back_inserter(rewards));
  }
  // Booked at once and without a show, ahead of the server's answer. ShowRewardById plays the gain
  // later.
  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .isAnim = false});
  send();
  return rewards;
}

void IslandModule::ShowRewardById(int id, const std::vector<ItemConf>& rewards) {
  if (!rewards.empty())
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = rewards, .addData = AddData::Done, .startObject = GetConstruction(id)});
}

// --- What the server tells ---

void IslandModule::SendGetIslandInfo() {
  const ws::GetIslandInfoReq request({.islandid = GetCurrentIslandId()});
  LogInfo("IsLandInfo Req islandId : {}", GetCurrentIslandId());
  WebsocketClient::SendEvent("activity.island.info", request);
}

// The player's state came anew, after a refusal or a lost connection, and has nothing of the island.
void IslandModule::AskAgain() {
  if (IsOnIsland() && IsEventOn()) SendGetIslandInfo();
}

void IslandModule::OnGetIslandInfo(const ws::GetIslandInfoResp& message) {
  LogInfo("IsLandInfo resp");
  islandVModel.getPushIsLandInfo = true;
  // The old list is set aside for comparison. If it held 3 and 7 and the server names only 3, then
  // 7 is put back below.
  const std::vector<IslandGoodInfo> before = std::exchange(islandVModel.model.goods, {});
  for (const ws::IslandGoodInfo& good : message.islandgoodinfos())
    islandVModel.model.goods.push_back({good.id(), good.finishtime()});
  for (const ws::UserProductInfo& product : message.userproductinfos())
    GameManager::BuildTimeManager().PushUserProductInfo(product);
  InitRecoverPower(message.energy());
  // This has to wait until the new list is complete, or things that the server does confirm would
  // be put back, too.
  for (const IslandGoodInfo& good : before)
    if (!islandVModel.IsCollected(good.id)) PutBack(good.id);
}

void IslandModule::OnGetPushIsLandCollectError(int id, int powerCount) {
  // A count of zero or less leaves the power as it is.
  if (powerCount > 0) SetPower(powerCount);
  std::erase_if(islandVModel.model.goods, [id](const IslandGoodInfo& good) { return good.id == id; });
  PutBack(id);
}

// The thing stands there again, as if it had never been cleared away or repaired.
void IslandModule::PutBack(int id) {
  if (!IslandConfig::TryGetIslandLayoutConf(id)) return;
  islandVModel.RollbackConstruction(id);
  // Whatever is still standing has only been rolled back; a thing already removed has to be
  // spawned anew.
  if (!islandVModel.GetConstruction(id)) Spawn({id});
  const int area = IslandVModel::GetUnlockAreaId(id);
  // The cloud returns only if the area was really open and has just been closed, so a covered area
  // doesn't get a second one.
  if (area >= 1 && std::erase(islandVModel.unlockedAreaId, area) > 0)
    if (const auto* row = IslandConfig::TryGetIslandAreaData(area))
      IslandController::SpawnIslandCloudById(*row);
  TakeBack();
}

void IslandModule::OnPushIsLandGenItem(const ws::PushIsLandGenItem& message) {
  const std::vector<int> ids(message.idlist().begin(), message.idlist().end());
  // The entries go first, so that the things no longer count as collected when they appear again.
  std::erase_if(islandVModel.model.goods,
                [&](const IslandGoodInfo& good) { return std::ranges::count(ids, good.id) > 0; });
  Spawn(ids);
}

void IslandModule::Spawn(const std::vector<int>& ids) {
  // Away from the island there is no scene to put them in, so their ids wait in refreshIdList.
  if (IsOnIsland())
    IslandController::SpawnIsland(IslandConfig::TryGetAllIslandLayoutConfByIds(ids));
  else
    refreshIdList.insert(refreshIdList.end(), ids.begin(), ids.end());
}

}  // namespace game
