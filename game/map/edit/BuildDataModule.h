// Tells the server what the player does with the units of their island, and applies what it answers. The
// client has changed its own state by then; see Placement.h and BuildDataManager.h.
#pragma once
#include <vector>

#include "engine/core/StopScope.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/BaseModule.h"

namespace game {

struct EventBindLink;

enum class UnitOperation { Build = 1, Move, Sell, Store, Mount };

class BuildDataModule : public BaseModule {
 public:
  BuildDataModule() : BaseModule(ModuleType::Common) {}
  void Init() override;

  // --- Requests ---
  void SendMultiOperateUnitResp(const std::vector<ws::OperateUnitList>& operations);
  void BuildUnit(int unitId, IVec3 cell, int dir);
  void UpdateUnit(Uid uid, int unitId, IVec3 cell, int dir, UnitOperation operation);
  // The player's whole state; see BuildDataManager::OnGetUserAssets.
  void GetUserAssetRespData();
  void CollectUnit(const std::vector<Uid>& uids);
  // Buys as many props as the operations mount more than the player has.
  void PropItemExchangeResource(const std::vector<ws::OperateUnitList>& operations);

  // --- Answers ---
  // New units get their ids, all of them their state and times.
  void PushMultiOperateUnitResp(const ws::MultiOperateUnitResp& message);
  void ProductInfoUpdate(const ws::PushProductUpdateInfo& message);
  // Things to pick up have appeared on the island.
  void GetBuildingUpdate(const ws::BuildingUpdate& message);
  // What grows on a plot, from its production.
  void DealWithSoilPlant(Uid uid, const ws::ProductInfo& slot);

 private:
  // Once on a device, the player is asked whether to go on with an account that their identity belongs to.
  void OnReceiveBindLink(const EventBindLink& link);

  StopScope life_;
};

}  // namespace game
