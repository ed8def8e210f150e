// The workers' clothes: what there is, what the player owns, who wears what, and what is being tried on.
#pragma once
#include "game/config/records/NpcConfig.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class NpcInfoShowCtrl;

// The id of one fashion for each type that is worn.
using Outfit = std::map<NpcFashionType, int>;
std::vector<int> IdsOf(const Outfit& outfit);

// That worker wears something else now. Published on the event bus.
struct NpcFashionDataRefreshEvent {
  int avatarId;
};

class NpcSkinModule : public BaseModule {
 public:
  NpcSkinModule() : BaseModule(ModuleType::Farm) {}
  void Destroy() override;

  // --- What there is ---
  static const NpcFashionsData* GetNpcFashionsData(int fashionId);  // or null
  // As the wardrobe lists them: what is owned, what is on sale for a while, the rest, what isn't on sale.
  std::vector<const NpcFashionsData*> GetNpcFashionsDataList(int npcId, NpcFashionType type) const;
  // What somebody wears until they are hired.
  static std::vector<int> GetLockNpcFashionList(int npcId);
  static std::string GetNpcFashionSprite(int fashionId);

  // --- The player's ---
  Outfit GetNpcFashionData(int npcId) const;
  bool CheckNpcFashionUnlock(int fashionId) const { return owned_.contains(fashionId); }
  bool CheckNpcFashionIsBuy(int fashionId) const;
  // Nothing changes before the answers. What is bought is worn, with what the player owns of the outfit that
  // is being tried on.
  static void SendNpcFashionDataReq(int npcId, const std::vector<int>& fashionIds);
  void SendBuyNpcFashionDataReq(int npcId, const std::vector<int>& fashionIds) const;

  // --- The figure that windows show ---
  NpcInfoShowCtrl& ShowCtrl();
  void ShowNpcModel(bool isOn);
  void InitNpcModelShow(int npcId);
  const Outfit& CurNpcFashionDic() const { return triedOn_; }
  // Only for who is shown.
  void UpdateShowNpcModelFashion(int npcId, int fashionId);
  void RemoveShowNpcModelFashion(int npcId, int fashionId);
  void PlayUpAnim();

  // --- The server's word ---
  void PushPushNpcResInfo(const ws::Resp& resp);
  void PushAcceptNpcLevelUpResp(const ws::Resp& resp);
  void AcceptNpcSkinSaveResp(const ws::Resp& resp);
  void AcceptNpcBuySkinResp(const ws::Resp& resp);
  // An empty list tells nothing.
  void AcceptToUpdateNpcFashionData(const ws::NpcInfo& info);

 private:
  void Wear(int npcId, Outfit outfit);
  template <class Ids>
  void Own(const Ids& fashionIds);

  std::map<int, Outfit> worn_;  // by worker
  std::set<int> owned_;
  Ref<Object> stage_;
  int shownNpcId_ = 0;
  Outfit triedOn_;
};

}  // namespace game
