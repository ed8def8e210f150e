// Market stalls: the player's own, that of the island which they visit, and the world's adverts.
// Whatever the player does holds at once; the server's next word on it replaces it. Each Send… takes what it
// costs from the player; when that is too little, it sends nothing and leads to a remedy.
#pragma once
#include <vector>

#include "game/config/records/TradeConfig.h"
#include "game/orders/TradeSlots.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ListingPrice.h"
#include "game/rules/StashType.h"
#include "game/shell/BaseModule.h"

namespace game {

// --- Published on the event bus ---

struct AdvertDataRef {};        // the server has answered about the adverts
struct RefreshTradingPanel {};  // one of the stalls has changed

class TradeModule : public BaseModule {
 public:
  static constexpr int kTradeMaxCount = 100;  // places of a stall
  static constexpr std::string_view kAdvertiseKey = "AdvertiseSendReq";

  TradeModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void Destroy() override;

  // --- The own stall ---

  // Sold goods first, then what is on sale, the empty places, and the one that can be bought.
  std::vector<TradingData> GetTradingPanelData() const;
  // Adds the place that can be bought next, unless it is there or the stall is as large as any.
  void AddTradeSlot();
  // What a stall's place with that number costs; null when there is none to buy.
  static const TradingSlot* GetTradingSlotBuCount(int count);
  const TradingSlot* NextSlot() const;  // which AddTradeSlot has listed
  // What was sold waits for the player.
  bool GetTradeIsBubble() const { return Has(TradingItemState::SoldState); }
  bool HasEmptySlot() const { return Has(TradingItemState::EmptyState); }

  StashType offersFrom = StashType::Product;  // where the player has looked for goods last
  void SendAddGoodInfoReq(const TradingData& listing);
  void SendGoodsOffInfoReq(int slotIndex);
  void SendUnlockGoodInfoReq(int slotIndex);
  void SendGetPriceGoodInfoReq(int slotIndex);

  // --- Its adverts ---

  static bool CheckIsAdvertiseState(int64_t finishTime);
  // Seconds until the player may advertise again; 0 or less when they may.
  int CheckIsAdvertiseTime() const;
  int64_t GetWaitingTime() const { return waitingTime_; }
  void SendAdOpenInfoReq(int slotIndex);
  void SendSpeedAd(int gemCount);

  // --- The visited stall ---

  void InitTradeOtherSlotData(const Repeated<ws::UserTradeData>& stall);
  std::vector<TradingOtherData> GetTradingOtherData() const;
  void SendBuyPlayerGoodsInfoReq(int slotIndex);
  void OnBought(int errCode);

  int GetBuyNum() const { return buyNum_; }
  // Bought today beside those that everybody has, and the gems for one more.
  int GetBuyCount() const { return permits_.permitbuycnt(); }
  int GetBuyCountPrice() const;
  bool IsBuyLimitReached() const { return GetBuyNum() - GetBuyCount() >= tradeBuyLimit_; }
  std::string BuyCountText() const;  // "3/10": bought and allowed today
  void SendAddBuyCount();

  // --- The world's adverts ---

  const std::vector<AdvertisingData>& GetTradeAdvertiseDatas() const { return advertiseDatas_; }
  // With `refresh` the player asks for others, and pays Cost().
  void SendRefreshAdvertiseData(bool refresh);
  const ws::CommonItemInfo& Cost() const { return cost_; }
  // Asks anew after so many seconds.
  void SetSendTime(int seconds);
  int GetSendTime() const { return sendTime_; }
  int GetEventSendTime() const { return sendEventTime_; }
  // The player has been at the stall that the advert leads to.
  void UpdateAdvertiseData(int slotIndex);

  // --- The rules ---

  ListingPrice GetPriceRange(int itemId) const;
  int GetTradeSlotDefaultPrice() const { return tradeSlotDefaultPrice_; }  // percent of the goods' value
  int GetTradeSellMaxNum() const { return tradeSellMaxNum_; }
  int GetTradeBuyLimit() const { return tradeBuyLimit_; }
  int GetEventAdDurationTime() const { return adDurationTime_; }
  int GetEventGemCount() const { return gemCount_; }  // to take a listing back
  void SetEventAdDurationTime(const ws::GameConfig& config);

  // --- The server's word ---

  void AcceptingPlayerProductInfo(const ws::PushUserTradeInfo& message);
  void GetPushUserTradeChange(const ws::PushUserTradeChange& message);
  void GetPushAdInfoChange(const ws::PushAdInfoChange& message, int errCode);
  void AcceptingAdvertiseProductInfo(const ws::WorldTradeResp& reply, int errCode);
  void GetUserTradeShelveResp(const ws::UserTradeShelveResp& reply, int errCode);
  void GetUserTradeOpenAdResp(const ws::UserTradeOpenAdResp& reply, int errCode);
  void PushUserTradeUnShelve(const ws::Resp& resp);
  void PushUserTradeUnlockSlot(const ws::Resp& resp);
  void OnTradeBuyPermitCnt(const ws::TradeBuyPermitCntResp& reply, int errCode);

 private:
  bool Has(TradingItemState state) const;
  // Null when there is no such place.
  TradingData* Find(int slotIndex);
  TradingOtherData* FindOther(int slotIndex);
  void SetAdTime(const ws::TradeData& listing);
  void TellOfStall();

  std::vector<TradingData> slots_;  // in the order in which the server lists them
  std::vector<TradingOtherData> otherSlots_;
  int64_t waitingTime_ = 0;  // from when on the player may advertise

  int buyNum_ = 0;  // today, with those that the server hasn't answered to
  ws::TradeBuyPermitCntResp permits_;

  std::vector<AdvertisingData> advertiseDatas_;
  ws::CommonItemInfo cost_;
  int sendTime_ = 0;  // seconds until the adverts are asked for

  int sendEventTime_ = 0, adDurationTime_ = 0, adWaitingTime_ = 60, gemCount_ = 0;
  int tradeSlotDefaultPrice_ = 0, tradeBuyLimit_ = 0, tradeSellMaxNum_ = 0;
  int lowestPercent_ = 0, highestPercent_ = 0;
};

}  // namespace game
