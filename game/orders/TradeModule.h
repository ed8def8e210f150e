// The player market: own stalls, adverts and the world's listing.
#pragma once
#include <algorithm>
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class TradingItemState { EmptyState, SellingState, SoldState, UnLockState };

// One of the player's own stalls.
struct TradingData {
  TradingItemState state = TradingItemState::EmptyState;
};

// Pending
class TradeModule : public BaseModule {
 public:
  TradeModule() : BaseModule(ModuleType::Farm) {}

  void GetPushAdInfoChange(const ws::PushAdInfoChange& message) {}
  void GetPushUserTradeChange(const ws::PushUserTradeChange& message) {}
  void PushUserTradeUnlockSlot() {}
  void GetUserTradeShelveResp(const ws::UserTradeShelveResp& message) {}
  void PushUserTradeUnShelve() {}
  void GetUserTradeOpenAdResp(const ws::UserTradeOpenAdResp& message) {}
  void AcceptingAdvertiseProductInfo(const ws::WorldTradeResp& message) {}
  void AcceptingPlayerProductInfo(const ws::PushUserTradeInfo& message) {}
  void OnTradeBuyPermitCnt(const ws::TradeBuyPermitCntResp& message) {}
  void SetEventAdDurationTime(const ws::GameConfig& config) {}
  std::vector<TradingData> GetTradingPanelData() const { return {}; }
  // Something was sold, and its money waits.
  bool GetTradeIsBubble() const {
    return std::ranges::count(GetTradingPanelData(), TradingItemState::SoldState, &TradingData::state) > 0;
  }
  // "3/10": bought and allowed today.
  std::string BuyCountText() const { return ""; }
  // The stalls of the island that is visited.
  void InitTradeOtherSlotData(const Repeated<ws::UserTradeData>& stalls) {}
};

}  // namespace game
