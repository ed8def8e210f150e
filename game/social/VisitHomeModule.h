// Visits to other players' islands.
#pragma once
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/common.pb.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class VisitHomeModule : public BaseModule {
 public:
  VisitHomeModule() : BaseModule(ModuleType::Farm) {}

  void OnGetFriendBaseInfoResp(const ws::VisitUserSelfInfoResp& message) {}
  void OnGetPersonAsset(const ws::GetFriendAssetResp& message) {}
  bool IsVisitingFriend() const { return false; }
  ws::UserInfo visitPersonInfo;
  // The building of that kind on the visited island, or null.
  Object* GetSpecialBuild(int unitId) const { return nullptr; }
  // The visited player's clock.
  int64_t TimeZoneTime() const { return 0; }
  // The visited player is one of those who run the game.
  bool IsSystemVisit() const { return false; }

  // --- While their island is built ---
  // Whether a visitor can use it: the market and its adverts, both kinds of orders, the city hall and plots.
  bool IsVisitingBuild(int unitId) const {
    return std::ranges::count(std::array{12405, 12505, 6305, 6405, 2205, 2105}, unitId) > 0;
  }
  void AddSpecialBuild(int unitId, Object& building) {}
  void AddFriendMapPosList(Vec3 position) {}
  void FriendScenesLoadFinishEvent() {}
  bool isLoadComplete = false;  // their market stands
};

}  // namespace game
