// The shop: gift packs, chests, gems and exchanges.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class RechargeStoreModule : public BaseModule {
 public:
  RechargeStoreModule() : BaseModule(ModuleType::Farm) {}

  // The player lacks that for something, a ws::ReportActionType: there may be an offer.
  void IsSendAndSendGiftBag(const std::vector<ItemConf>& missing, int purpose) {}
  // As the phone's store writes it; without one, a dash.
  static std::string GetSkuPrice(std::string_view sku) { return "-"; }

  void OnPushGiftPackInfo(const ws::PushGiftPackage& message) {}
  void OnPushSingleGiftPackInfo(const ws::GiftPackageInfo& message) {}
  void GetTriggerGiftPackageResp(const ws::PushGiftPackage& message) {}
  void OnPushNpcChestInfo(const ws::PushNpcChestInfo& message) {}
  void OnPushGemShopInfo(const ws::PushGemShopInfo& message) {}
  void PushNPCChestResp(const ws::Resp& resp) {}
  void PushExchangeResourcesResp(const ws::Resp& resp) {}
  void RefreshGemShopInfo(const ws::GemShopResp& message) {}
  // The offers that are on sale for a while.
  std::vector<const ws::GiftPackageInfo*> GetGiftPackageInfos() const { return {}; }
  // Null while those packs aren't offered.
  const ws::GiftPanelInfo* GetGiftPanelInfo(int giftPackageId) const { return nullptr; }
  void OpenDragonGiftCountdown() {}
  // Tells the home screen whether there is one.
  void GetIsOpenButton() {}
  // The daily gift, once a day. True either way: it is the last of the greetings.
  bool ShowDialog() { return true; }
};

}  // namespace game
