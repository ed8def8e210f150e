// Raccoons that steal crops: the player's own, and those of others on the island that is in sight. The server
// decides what they may do; see server/features/Raccoons.h.
#pragma once
#include <initializer_list>
#include <map>
#include <vector>

#include "engine/core/Signal.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/StealingRules.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/BaseModule.h"

namespace game {

class CropStealingNpc;
class Plant;

// A raccoon on the player's own island or a visited one has changed. These are published on the event bus.
struct RefreshSelfSceneOtherNpcStealRecallResp {
  const ws::NpcStealData& NpcStealData;
};
// The crop on that plot has just become ripe.
struct PushPlantHarvestRefreshSelfSceneOtherNpcStealState {
  Uid SoilUid;
};
// An own raccoon that was driven away is home again, with these.
struct RefreshBuildAcceptNpcDealStealDriveRsp {
  int NpcId;
  std::vector<ItemConf> RewardList;
};

class CropStealingModule : public BaseModule {
 public:
  static constexpr float CameraDepth = 30, CameraOffsetY = 3.5f;

  CropStealingModule();
  void ModuleUpdate() override { CheckCropStealingFinishTime(); }

  // --- The player's own ---
  // What a theft has come to by now, whatever the server has said last.
  static CropStealingState GetNpcStealDataWithNpcForNpc(const ws::NpcStealData& theft);
  // Idle, Failure, or Stealing for all else.
  static CropStealingState GetNpcStealDataWithSelfStateForBuild(const ws::NpcStealData& theft);
  const std::vector<ws::NpcStealDataWithSelf>& SelfNpcStealDataWithList() const { return own_; }
  int StealRemainCount() const { return stealRemainCount_; }  // thefts that may still begin today
  // Null when there is none. Don't keep it: the next message may replace it.
  const ws::NpcStealData* GetNpcStealDataWithSelfById(int npcId) const;
  std::vector<const ws::NpcStealData*> GetAllStateNpcStealDataWithSelf(
      std::initializer_list<CropStealingState> states) const;
  const ws::NpcStealData* GetIdleNpcStealDataWithSelf() const;
  const ws::NpcStealData* GetSuccessNpcStealDataWithSelf() const;
  Signal<int> RefreshBuildBubbleShowEvent;      // one of them has changed; its number
  Signal<int> RefreshCropStealingCutDownEvent;  // its theft has just succeeded

  // --- Requests ---
  static void RequestDispatchNpcSteal(int npcId, int itemId, Uid plot, int toUserId, int64_t productId);
  static void RequestNpcStealRecall(int npcId);
  static void RequestNpcStealReward(int npcId);
  // Chases a foreign one, which may take several times: the server's word says what it does.
  static void RequestNpcStealDrive(int userId, int npcId);
  static void RequestDealNpcStealDrive(int npcId);
  // One of the player's own is being sent out or called back, and isn't counted as such yet.
  static bool IsAsking();

  // --- The server's word ---
  void InitPushStealDataList(const ws::PushNpcStealData& message);
  void AcceptPushOtherNpcStealRecallResp(const ws::PushOtherNpcStealRecallResp& message);
  void AcceptPushSelfNpcStealDriveResp(const ws::PushSelfNpcStealDriveResp& message);
  void AcceptNpcStealRsp(const ws::Resp& resp);
  void AcceptNpcDealStealDriveRsp(const ws::NpcDealStealDriveRsp& message, int errCode);
  void AcceptPushSelfNpcStealRecallResp(const ws::NpcStealRewardResp& message, int errCode);
  void AcceptPushSelfNpcStealRecallRsp(const ws::NpcStealRecallRsp& message, int errCode);

  // --- The player's island ---
  const std::vector<ws::NpcStealData>& OtherNpcStealDataList() const { return home_.thefts; }
  void InitSceneCropStealingNpc();
  // Null when none stands there.
  CropStealingNpc* GetOtherCropStealingNpcObject(int64_t productId) const { return home_.Find(productId); }
  static void PushPlantHarvestRefreshSelfSceneOtherNpcStealState(Uid plot);
  // The server has changed what grows there, or when it is ripe.
  static void DealWithOtherCropStealingRefresh(Uid plot);
  // The player has harvested it.
  void DealWithHoldHarvestForOtherNpcData(Uid plot);

  // --- A visited island ---
  void SetVisitStealingNpcData(const Repeated<ws::NpcStealData>& thieves);
  void InitVisitSceneCropStealingNpc(const ws::GetFriendAssetResp& island, const PlotsByUid& plots);
  // The host has harvested or sown since, or driven raccoons away.
  void FollowVisitedFields(const ws::GetFriendAssetResp& island, const PlotsByUid& plots);
  // Null when nothing is known of that plot.
  const ws::UserProductInfo* GetVisitProductInfo(Uid plot) const;
  CropStealingNpc* GetVisitOtherCropStealingNpcObject(int64_t productId) const {
    return visit_.Find(productId);
  }
  // False when somebody is stealing from that plot already.
  bool CheckPlantOnClickEvent(Uid plot) const;
  // Whether one of the player's can be sent there. Tells them why not.
  bool CheckDispatchEvent(const Plant& crop) const;
  // Sends a free one, or one that is back.
  void Dispatch(int itemId, Uid plot) const;

  // --- Ways there ---
  // Somebody else's that is at work on the island in sight, to be chased. Null without any.
  const CropStealingNpc* ThiefInSight() const;
  // The plot on which it stands, of either island. Null when that is gone.
  Object* PlotOf(const ws::NpcStealData& theft) const;
  static void FocusCropStealingBubbleMove(const Object& thief, std::function<void()> onComplete = nullptr);
  // To the thief's island; for an own one to that of its victim, with the camera on it.
  void OnClickVisitOrVisitNoTimeBtn(const ws::NpcStealData& theft);
  // To the island of a raccoon's owner, unless they would let none of the player's come.
  static void TakeRevenge(const ws::UserInfo& owner);
  Uid FocusFarmLandUid = 0;  // the plot at which the next visit looks first; 0: none

 private:
  // The raccoons of one island. Each island counts its products for itself.
  struct Scene {
    std::vector<ws::NpcStealData> thefts;
    std::map<int64_t, Ref<CropStealingNpc>> thieves;  // by products

    CropStealingNpc* Find(int64_t productId) const;
    void Remove(int64_t productId, void (CropStealingNpc::*leave)());
  };

  void CheckCropStealingFinishTime();
  bool UpdateSelfCropStealingNpcData(const ws::NpcStealData& theft);
  void AcceptPushSelfNpcStealRsp(int npcId, const Repeated<ws::CommonItemInfo>& rewards, int errCode);
  void RestartSelfCropStealingData(int npcId);
  void PlayReward(const std::vector<ItemConf>& rewards, const ws::NpcStealData& theft) const;
  void RefreshVisitSelfCropStealingNpc(const ws::NpcStealData& theft);
  // Whether the island with the theft is being visited.
  static bool IsInSight(const ws::NpcStealData& theft);
  // Null when the theft is on neither island.
  Scene* SceneOf(const ws::NpcStealData& theft);
  void TakeFromVisit(const ws::NpcStealData& theft, void (CropStealingNpc::*leave)());

  std::vector<ws::NpcStealDataWithSelf> own_;
  int stealRemainCount_ = 0;
  Scene home_, visit_;
  PlotsByUid visitedPlots_;
  std::vector<ws::UserProductInfo> visitedProducts_;
  std::map<int, int64_t> secondsLeft_;  // of each own theft, when last looked at
};

CropStealingModule& CropThieves();

}  // namespace game
