/*
 * Sends the player's operations on island units to the server and applies what comes back to the
 * map's records and the objects in the scene. A request returns nothing; its answer arrives later
 * through a method of its own. A new unit is sent with uid 0, and its object waits on the map
 * until TakeIn finds it by position and gives it the server's id. Things to pick up are recorded
 * at once, but spawned from here only while no batch edit is open. BuildDataManager holds the
 * records that both directions work on.
 */
#include "game/map/edit/BuildDataModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/ChoiceDialog.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BatchEdit.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/Selectable.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {
namespace {

// Takes linked by value, since the event that brought it may be gone when loading ends. Nothing is
// shown when the account is the one already in use.
Task<> OfferAccount(LoginUser linked, std::stop_token stop) {
  co_await WaitUntil([] { return !Run::Get<Situation>().isLoading; }, stop);
  if (!LoginHelper::IsSelf(std::to_string(linked->userId))) ChoiceDialog::ShowDialog(linked);
}

// What the server speaks of, as it stands here. Null when the player has put something else there since they
// asked.
Construction* FindAsked(const BuiltConstructionData& unit) {
  // The search goes by position because a new unit has no uid on this side yet.
  const Object* object = GameManager::UserResourceManager().GetConstructionAsset(unit.pos);
  if (!object) LogWarning("Construction asset with pos {} not found.", GridUtil::GetPosStr(unit.pos));
  auto* there = object ? object->Get<Construction>() : nullptr;
  if (!there) return nullptr;
  // An object with a uid must carry the same one. An object with uid 0 must be of the same kind,
  // and the answer's uid must not be recorded yet. If uid 57 is recorded already, the answer means
  // that building, and the object with uid 0 goes on waiting for its own.
  const bool isIt = there->uid != 0 ? there->uid == unit.uid
                                    : there->unitId == unit.unitId &&
                                          !Run::Get<BuildDataManager>().builtConstructions.contains(unit.uid);
  return isIt ? there : nullptr;
}

void TakeIn(const ws::Unit& message) {
  const BuiltConstructionData unit = BuildDataManager::SetBuiltConstructionData(message);
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unit.unitId);
  Construction* construction = FindAsked(unit);
  // Types that come after Special in the enum are left alone.
  if (!construction || type > BuildingType::Special) return;

  // The player may have bought the rest of its time since they asked.
  const BuiltConstructionData* known = Run::Get<BuildDataManager>().GetBuiltConstructionData(unit.uid);
  // A greater buildState counts as the later one, so an older answer is dropped whole, its times
  // included. A unit without a record passes.
  if (known && known->buildState > unit.buildState) return;

  // Has to be read before SetConstructionUid, after which the uid no longer tells a new unit from
  // a known one.
  const bool isNew = construction->uid == 0;
  construction->SetConstructionUid(message);
  Run::Get<BuildDataManager>().constructions[unit.uid] = construction;
  // Roads need only the id: no components, times, bubble or button event.
  if (BuildDataManager::IsTypeIsRoad(type, unit.unitId)) return;
  // Done once for a unit. Later answers for the same uid only bring state and times up to date.
  if (isNew) {
    construction->InitComponents(unit);
    GameManager::MapLockModule().buildCells.Set(
        Placement::GetCells(unit.unitId, unit.pos, construction->Dir()), false);
  }

  // A decoration that is there at once keeps the time that it was given here.
  if (type != BuildingType::Garnish || unit.finishTime != 0)
    construction->object->Get<Buildable>()->SetBuildFinishTime(unit.finishTime, unit.startTime);
  construction->object->Get<Selectable>()->SetIsBuildingState(unit.buildState);
  if (unit.buildState == BuildState::InBuilding)
    GameManager::BubbleModule().SetBuildStateBubble(unit.uid, unit.buildState, 0, true);
  // Frees the confirm button of BuildEdit, which is locked after a plot has been placed.
  Publish(RefreshBuildEidtConfimBtn{unit.unitId});
}

}  // namespace

void BuildDataModule::Init() {
  subscriptions_ += Subscribe<EventBindLink>([this](const EventBindLink& link) { OnReceiveBindLink(link); });
}

// --- An account that was found ---

void BuildDataModule::OnReceiveBindLink(const EventBindLink& link) {
  constexpr const char* kOffered = "bind_account";
  auto& settings = Run::Get<SettingsStore>();
  if (!link.linkUserInfo || settings.GetInt(kOffered, 0) != 0) return;
  // Set before the wait, so that a second event during loading can't bring a second dialog. An
  // event without an account leaves the one chance unused.
  settings.SetInt(kOffered, 1);
  Forget(OfferAccount(link.linkUserInfo, life_.Token()));
}

// --- Requests ---

void BuildDataModule::SendMultiOperateUnitResp(const std::vector<ws::OperateUnitList>& operations) {
  ws::MultiOperateUnitReq request;
  for (const ws::OperateUnitList& operation : operations) {
    *request.add_operatelist() = operation;
    // Workers look for new tasks when more than the decoration has changed.
    if (!BuildDataManager::IsGarnishId(operation.unitid())) GameManager::NPCModule().isFreshNpcTask = true;
  }
  // BuildEdit asks Underway about this same event name, so the two strings have to stay equal.
  WebsocketClient::SendEvent("resource.unit.multi.operate", request);
}

void BuildDataModule::BuildUnit(int unitId, IVec3 cell, int dir) {
  UpdateUnit(0, unitId, cell, dir, UnitOperation::Build);
}

// Takes uid 0 or an id from the server: the cast would turn -1 into 18446744073709551615. The
// operation goes out as its enum number, Build as 1 up to Mount as 5, so the order of
// UnitOperation is part of the protocol.
void BuildDataModule::UpdateUnit(Uid uid, int unitId, IVec3 cell, int dir, UnitOperation operation) {
  const ws::OperateUnitList record({.id = uint64_t(uid),
                                    .dir = dir,
                                    .gridpos = GridUtil::GetPosStr(cell),
                                    .optype = int(operation),
                                    .unitid = unitId});
  SendMultiOperateUnitResp({record});
}

void BuildDataModule::GetUserAssetRespData() {
  LogInfo("Get GetUserAssetRespData");
  WebsocketClient::SendEvent("user.asset.get", ws::GetUserAssetReq());
}

void BuildDataModule::CollectUnit(const std::vector<Uid>& uids) {
  ws::CollectUnitReq request;
  request.mutable_idlist()->Assign(uids.begin(), uids.end());
  WebsocketClient::SendEvent("resource.unit.collect", request);
}

// Reads the prop from the first operation alone, so all of them must mount the same one. With 5
// operations and 3 props in hand, 2 are bought. The operations themselves aren't sent here.
void BuildDataModule::PropItemExchangeResource(const std::vector<ws::OperateUnitList>& operations) {
  if (operations.empty()) return;
  const int prop = operations.front().mountid();
  const int missing = static_cast<int>(operations.size()) - GameManager::PlayerData().GetItemNum(prop);
  if (missing > 0) RechargeStoreModule::SendExchange({{prop, missing}});
}

// --- Answers ---

void BuildDataModule::PushMultiOperateUnitResp(const ws::MultiOperateUnitResp& message) {
  // All units are applied before the message is published, so listeners find the new ids in place.
  for (const ws::Unit& unit : message.unitlist()) TakeIn(unit);
  Publish(message);
}

void BuildDataModule::ProductInfoUpdate(const ws::PushProductUpdateInfo& message) {
  auto& map = Run::Get<BuildDataManager>();
  for (const ws::UserProductInfo& product : message.products())
    GameManager::BuildTimeManager().SetBuffTimes(product);
  for (const ws::Unit& unit : message.units()) {
    if (BuiltConstructionData* record = map.GetBuiltConstructionData(unit.id()))
      record->buffTime = unit.bufftime();
  }
}

void BuildDataModule::GetBuildingUpdate(const ws::BuildingUpdate& message) {
  LogInfo("采集物刷新");
  // Keyed by uid, so a unit that is listed twice counts once, with its last entry.
  std::map<Uid, BuiltConstructionData> units;
  for (const ws::Unit& unit : message.unitlist()) {
    if (unit.unitid() == 0)
      LogError("采集物 UnitId == 0");
    else
      units[unit.id()] = BuildDataManager::SetBuiltConstructionData(unit);
  }
  std::vector<Uid> uids;
  for (const auto& [uid, unit] : units) {
    // A building that is there already stays as it is.
    if (Run::Get<BuildDataManager>().builtConstructions.try_emplace(uid, unit).second) uids.push_back(uid);
  }
  // While the island is rearranged they wait for the end of that.
  if (!Run::Get<BatchEdit>().IsOpen()) Forget(TheGame::SpawnBuildObjects(std::move(uids)));
}

void BuildDataModule::DealWithSoilPlant(Uid uid, const ws::ProductInfo& slot) {
  auto& map = Run::Get<BuildDataManager>();
  if (slot.itemid() == 0) return;
  const ItemUseingType use = ItemInfo::GetItemTypeById(slot.itemid());
  const bool isCrop = use == ItemUseingType::AgriculturalPdt || use == ItemUseingType::DecorativeMaterial;
  // The expedition's workshops don't stand on the farm.
  if (!map.GetBuiltConstructionData(uid)) {
    // Production can also come from places that aren't on the farm; for an unknown uid only a crop
    // is reported.
    if (isCrop) LogError("there is no plot {} for {}", uid, slot.itemid());
    return;
  }
  if (!map.IsPlowland(uid)) return;
  if (!isCrop) return LogError("{} is no crop, but grows on plot {}", slot.itemid(), uid);
  // The plant shares the plot's uid and position, and so is found through its plot.
  map.AddPlant({.uid = uid, .unitId = slot.itemid(), .pos = map.GetBuiltConstructionData(uid)->pos});
}

}  // namespace game
