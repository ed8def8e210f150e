// The shop as the server has last told it: the catalogue of packs, offers that end, the chests of workers'
// cards and the goods of the day. It sends the purchases; the windows show it and follow `onChange`.
#pragma once
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/npc.pb.h"
#include "game/protocol/game/shop.pb.h"
#include "game/rules/ShopRules.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class GiftPackageId {
  Pay,
  StashType = 6,
  ExpandType,
  BuildType,
  DollarGiftGemType,
  DollarGiftConstructionType
};

// On the event bus, like each ws::NPCChestResp and ws::ExchangeResourcesResp.
struct RefreshTimingPackage {};  // an offer has ended

// What a tap on a price in money gets.
void SayThereIsNoStore();

inline bool IsSoldOut(const ws::GiftPackageInfo& pack) { return pack.buynum() >= pack.limit(); }
inline bool CostsMoney(const ws::GiftPackageInfo& pack) {
  return GiftPayType(pack.type()) == GiftPayType::Sku;
}

// What its functions point to is good until the server's next word.
class RechargeStoreModule : public BaseModule {
 public:
  RechargeStoreModule() : BaseModule(ModuleType::Farm) {}

  // Packs, chests or goods of the day have changed.
  Signal<> onChange;

  // --- The catalogue ---
  std::vector<ws::GiftPackageInfo> GiftPackageInfos;
  const ws::GiftPackageInfo* GetGiftPackageInfoByGoodsId(int goodsId) const;
  const ws::GiftPackageInfo* GetGiftPackageInfoByKey(std::string_view key) const;
  bool IfShowNewPackage() const;
  void SendBuyGiftBagReq(const ws::GiftPackageInfo& pack);
  // As configured, since there is no store to ask; a dash for what isn't.
  static Phrase GetSkuPrice(std::string_view sku);
  void OnPushGiftPackInfo(const ws::PushGiftPackage& message);
  void OnPushSingleGiftPackInfo(const ws::GiftPackageInfo& message);

  // --- Offers that end ---
  // The player lacks that for something, a ws::ReportActionType: there may be an offer.
  void IsSendAndSendGiftBag(const std::vector<ItemConf>& missing, int purpose);
  void GetTriggerGiftPackageResp(const ws::PushGiftPackage& message);
  // Those that are still on sale, in the order of their arrival.
  std::vector<const ws::GiftPanelInfo*> GetGiftPackageInfos() const;
  // One of them; null when it isn't there.
  const ws::GiftPanelInfo* GetGiftPanelInfoById(GiftPackageId id) const;
  // One more of that pack has been bought.
  void ReduceFrequency(int panelId, int goodsId);
  void RemoveTriggerGiftPackageInfo(int panelId);
  void ShowTimingGiftPackDialog();
  // Tells the home screen which ends first.
  void GetIsOpenButton();

  // --- Chests ---
  std::vector<ws::NPCChestLimit> NpcChestLimits;
  const ws::NPCChestLimit* GetNPCChestLimitByChestId(ChestId chest) const;
  // 1 while the free chest waits.
  int GetShopRedPointCount() const;
  void SendNpcChestReqToSever(ChestId chest, int num);
  void OnPushNpcChestInfo(const ws::PushNpcChestInfo& message);
  void PushNPCChestResp(const ws::Resp& resp);

  // --- Goods of the day ---
  std::vector<ws::GemShopItem> GemShopItems;
  int64_t RefreshTime = 0;
  void SendGemShopReqToSever(int itemId, int slotId);
  void OnPushGemShopInfo(const ws::PushGemShopInfo& message);
  void RefreshGemShopInfo(const ws::GemShopResp& message);

  // --- Goods for gems ---
  // The game has taken the price already.
  static void SendExchange(const std::vector<ItemConf>& goods);
  void PushExchangeResourcesResp(const ws::Resp& resp);

  // --- The daily gift ---
  static constexpr std::string_view kGreetedKey = "DragonGiftDialog";  // when it last opened by itself
  void OpenDragonGiftCountdown();
  // Once a day. True either way: it is the last of the greetings.
  bool ShowDialog();

 private:
  const ws::GiftPanelInfo* FirstToEnd() const;

  std::vector<ws::GiftPanelInfo> panels_;
};

}  // namespace game
