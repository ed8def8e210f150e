// The nets and dogs that guard crops, on the player's island and on the one that is visited.
#pragma once
#include <map>
#include <vector>

#include "engine/core/Task.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/BaseModule.h"

namespace game {

class PropItem;
class Soil;

class PropItemModule : public BaseModule {
 public:
  using Props = std::map<Uid, std::vector<Ref<PropItem>>>;  // by plots
  using Mounts = std::map<Uid, ws::UnitMount>;

  PropItemModule() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void ModuleUpdate() override;

  // --- The server's word ---
  void InitCropStealDefenseData(const ws::GetUserAssetResp& state);
  void OnGameStealDefenseChange(const ws::MultiOperateUnitResp& message);
  // All of the player's, when their plots are there.
  Task<> LoadAllCropStealProp(std::stop_token stop);
  // The nets and dogs of a visited island, which nobody sees before one is triggered.
  Task<> LoadCropStealProp(const ws::GetFriendAssetResp& island, PlotsByUid plots, std::stop_token stop);

  // --- Props ---
  // All that stand on the player's plots.
  const Props& PropItemDictionary() const { return own_; }
  // Puts it on the player's plot. The server doesn't hear of it before SendPlaceEvent.
  void AddPropItem(Soil& plot, const ws::PropsInfo& info);
  void SendPlaceEvent();
  void RemovePropItem(Uid plot, PropItem& prop);
  // On the visited island, where that product grows.
  void TriggerPropItem(int64_t productId, int propId);
  // In stock, without those that are placed already.
  int Left(int buffId) const;
  // Whether the player has one left, or all that it costs.
  bool IsPropItemBuildVerifyResources(int buffId) const;
  // The oldest of the player's plots that nothing guards; null when there is none.
  static Soil* IsPropItemBuildVerifySoil();
  // How long each of the player's still lasts.
  void ShowPropBubble(bool show) const;

 private:
  void RefreshDefenseInfo(const Mounts& mounts);
  Task<> LoadOwn(Mounts mounts, std::stop_token stop);
  static std::vector<Ref<PropItem>> Load(Uid uid, const ws::UnitMount& mount, Object& plot);

  Mounts toLoad_;  // the server has told of them, and the home scene isn't there yet
  Props own_, visited_;
  std::vector<ws::OperateUnitList> unsent_;  // for those of `own_` that the server hasn't heard of
  int64_t checkedAt_ = 0;
};

}  // namespace game
