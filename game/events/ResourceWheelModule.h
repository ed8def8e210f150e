// The wheels of fortune: what they hold, what the player has spun, and what the last draw has brought. They
// are spun in wheel/ResourceWheelUI.h.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Modules.h"

namespace game {

// The server has sent the wheels, or a chest was claimed. Published on the event bus.
struct PushUpdateResourceWheelUI {};

class ResourceWheelModule : public BaseModule {
 public:
  ResourceWheelModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  void PushTurntableInfo(const ws::PushTurntableInfos& message);
  void PushTurnDrawResp(const ws::Resp& resp);

  // --- The wheels, by their types. Null, 0 or nothing for one that there isn't ---
  ws::PushTurntableInfos TurntableInfos;
  const ws::PushTurntableInfo* GetPushTurntableInfosById(int turnType) const;
  const ws::TurnConfig* GetTurnTableInfoConfData(int turnType) const;
  std::vector<ws::TurnRwd> GetTurnTableReward(int turnType) const;
  std::vector<ws::TurnProgressRwd> GetProgressBarReward(int turnType) const;
  int GetMultipleStrokes(int turnType) const;

  // --- The player's spins. What is changed here lasts until the server's next word ---
  int GetFreeCount(int turnType) const;
  bool HasFreeSpin() const;  // on any wheel that can be spun now
  void ReduceFreeCount(int turnType, int count);
  int GetRemainCount(int turnType) const;
  void ReduceRemainCount(int turnType, int count);
  int GetTotalCount(int turnType) const;
  void AddTotalCountCount(int turnType, int count);
  int GetRewardLevel(int turnType) const;  // how many chests are claimed
  void AddRewardLevel(int turnType);

  // --- A draw ---
  // The rewards of the last draw, spin by spin. Empty before the server's answer, and after a refusal.
  using Spins = std::vector<ws::CommonItemInfoWithRewardLevel>;
  Spins RewardItems;
  // Somebody plays the draw and shows the rewards at its end. Else they are shown once the player is idle.
  bool isPlayed = false;
  void SendTurnDrawReq(int turnType, int count);
  void ShowPrizeDrawRewardDialog() const;
  void ShowPrizesWhenIdle();
  void SendGetTurnBoxProgressReq(int turnType, int rewardLevel, const std::vector<int>& boxRewardIndexs);

  // --- Pictures on the wheel: of a worker's card its back ---
  static std::string GetTurntableIconById(int itemId);
  // Decorations are shown larger.
  static float GetSizeById(int itemId, float size);

 private:
  ws::PushTurntableInfo* Edit(int turnType);
  static Task<> ShowLatePrizes(Spins spins, std::stop_token stop);

  StopScope life_;
};

inline ResourceWheelModule& Wheels() { return Modules::ResourceWheelModule(); }

}  // namespace game
