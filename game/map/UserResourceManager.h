// The objects of the island's constructions by the cells they stand on, and how many there are of each kind:
// for the limits of what can be built, the decoration score, and rewards.
#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include <glm/gtx/hash.hpp>

#include "engine/scene/Object.h"
#include "game/config/records/BuildingConfig.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/BaseModule.h"

namespace game {

class Construction;
class Craftable;

class UserResourceManager : public BaseModule {
 public:
  UserResourceManager() : BaseModule(ModuleType::Farm) {}

  // --- Objects ---
  // Counts the unit in any case; of two on one cell, the first is found there.
  void AddToConstructionAssets(IVec3 cell, Object& object, int unitId);
  void RemoveConstructionAsset(IVec3 cell);
  // Null when there is none.
  Object* GetConstructionAsset(IVec3 cell) const;
  std::vector<Object*> GetConstructionAssets(int unitId) const;
  // All that stands on cells which that one takes, or would take where it is held.
  std::vector<Object*> InTheWayOf(const Craftable& held) const;
  // Buildings that were placed here and have no id from the server yet.
  std::vector<Construction*> Unconfirmed() const;
  // Units have moved, all at once. The counts stay.
  struct Move {
    IVec3 from, to;
  };
  void UpdateBatchData(const std::vector<Move>& moves);
  void Clear();

  // --- Counts ---
  int GetBuildNum(int unitId) const;
  int GetBuildCompleteBuildNum(int unitId, BuildState state) const;
  // Copies that stand in closed areas, which don't count towards any limit.
  int GetUnlockAreaBuildNum(int unitId) const;
  // Copies that count towards the limits.
  int GetOwnBuildNum(int unitId) const { return GetBuildNum(unitId) - GetUnlockAreaBuildNum(unitId); }
  bool IsBuildExceedsNumLimit(int unitId) const;
  // The number of the next copy, or of the last when there can't be another one.
  int GetNextBuildNumOrMax(int unitId) const;
  // Whether there are the workers that the next copy asks for. With `showDialog` the player learns who is
  // missing.
  bool BuildNpcRestrict(int unitId, bool showDialog) const;
  // The first of those conditions that isn't met.
  std::optional<NpcBuildingCondition> MissingNpcs(int unitId) const;
  // What one decoration is worth, and all on the island together.
  static int ScoreOf(int unitId);
  int GetDecorScore() const;
  // Counts anew from the player's state; the objects stay.
  void ReconnectInitBuildLimitDic(const ws::GetUserAssetResp& state);

  // The player has finished that building: they get the reward for it.
  void ResourceChangeOnBuild(Uid uid, int unitId, Object& building);

 private:
  void Count(int unitId, int change);

  std::unordered_map<IVec3, Ref<Object>> assets_;
  std::unordered_map<int, int> counts_;
};

}  // namespace game
