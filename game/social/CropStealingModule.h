// Workers that steal crops, here and on other islands.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class CropStealingModule : public BaseModule {
 public:
  CropStealingModule() : BaseModule(ModuleType::Farm) {}

  // The first of the player's own thieves who has got something, or null.
  const ws::NpcStealData* GetSuccessNpcStealDataWithSelf() const { return nullptr; }

  void InitPushStealDataList(const ws::PushNpcStealData& message) {}
  void AcceptPushOtherNpcStealRecallResp(const ws::PushOtherNpcStealRecallResp& message) {}
  void AcceptPushSelfNpcStealDriveResp(const ws::PushSelfNpcStealDriveResp& message) {}
  void AcceptNpcStealRsp(const ws::Resp& resp) {}
  void AcceptNpcDealStealDriveRsp(const ws::NpcDealStealDriveRsp& message) {}
  void AcceptPushSelfNpcStealRecallResp(const ws::NpcStealRewardResp& message) {}
  void AcceptPushSelfNpcStealRecallRsp(const ws::NpcStealRecallRsp& message) {}
  void InitSceneCropStealingNpc() {}
  void PushPlantHarvestRefreshSelfSceneOtherNpcStealState(int64_t plot) {}
  // The server has changed what grows there, or when it is ripe.
  void DealWithOtherCropStealingRefresh(int64_t plot) {}
  void DealWithHoldHarvestForOtherNpcData(int64_t plot) {}
  // False when somebody is stealing from that plot already.
  bool CheckPlantOnClickEvent(int64_t plot) const { return true; }
  void InitVisitSceneCropStealingNpc(const ws::GetFriendAssetResp& island, const PlotsByUid& planted) {}
  void SetVisitStealingNpcData(const Repeated<ws::NpcStealData>& thieves) {}
};

// Pending: the building where thieves wait.
struct CropStealingBuild {
  // False while it has nothing to show.
  static bool DealWithCropStealingHaltOnClickEvent() { return false; }
};

}  // namespace game
