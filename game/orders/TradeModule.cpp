/*
 * Keeps the trade stalls: the player's own places, those of a visited player and the adverts of
 * the world. Actions on a stall's places change the local copy as the request goes out and
 * announce it, so the views needn't wait; the server's answers then confirm, correct or undo that.
 * Where an action has a price in gems, Pay comes first, and a failure ends it before anything is
 * sent. The own stall is announced through TellOfStall, the visited one with RefreshTradingPanel.
 * SetEventAdDurationTime has to bring the prices, times and limits before the rest can reckon with
 * them.
 */
#include "game/orders/TradeModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Known.h"
#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/ListingId.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialSdkSettings.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using enum TradingItemState;

// Takes what the own, the visited and the advertised listings share. The state is left to the
// callers, as own and visited places have different sets of them.
void Fill(TradeSlotBase& slot, const ws::TradeData& data) {
  slot.slotIndex = data.id();
  slot.itemId = data.itemid();
  slot.sellSum = data.itemcnt();
  slot.sellPrice = data.price();
  slot.expenseItemId = data.expenseitemid();
}

// What the server hasn't answered to yet.
std::vector<ws::UserTradeBuy> Purchases() { return Underway::All<ws::UserTradeBuy>("trade.buy"); }

// Only a success is told here; a refusal passes in silence.
void Tell(std::string_view text, int errCode) {
  if (errCode == 0) Toast(text);
}

}  // namespace

void TradeModule::Init() {
  GameManager::BubbleModule().AddSign({kTradingPost, [this] { return GetTradeIsBubble(); },
                                       [this](Object& stall, bool) {
                                         GameManager::BubbleModule().KeepOnly<WorldTradeBubble>(
                                             stall, GetTradeIsBubble());
                                       }});
}

// The countdown's listener holds this module, so it mustn't outlive it.
void TradeModule::Destroy() { CountDownCenter::StopCountdown(kAdvertiseKey); }

// --- The own stall ---

std::vector<TradingData> TradeModule::GetTradingPanelData() const {
  std::vector<TradingData> slots = slots_;
  // The highest state comes first. The locked place counts as -1, which puts it behind the states
  // numbered from 0 up, and equal states keep the order of slots_.
  std::ranges::stable_sort(slots, std::greater(), [](const TradingData& slot) {
    return slot.state == UnLockState ? -1 : int(slot.state);
  });
  return slots;
}

void TradeModule::AddTradeSlot() {
  // There is one locked place at a time, the next to be bought.
  if (Has(UnLockState) || std::ssize(slots_) >= kTradeMaxCount) return;
  // As the server numbers them, which holds for players of any id as soon as it has told of one place.
  const int64_t next = slots_.empty()
                           ? int64_t{UserNumber(SocialSdkSettings::GetSelfUserId())} * kPlacesOfAnOwner
                           : int64_t{std::ranges::max(slots_, {}, &TradingData::slotIndex).slotIndex} + 1;
  // Reckoned in 64 bits, since a large user number times kPlacesOfAnOwner can go beyond an int. No
  // place is offered then. With a highest index of 41 the new one gets 42.
  if (!std::in_range<int>(next)) return;
  TradingData& slot = slots_.emplace_back();
  slot.slotIndex = int(next);
  slot.state = UnLockState;
}

// slots_ counts the locked place too: with six open places and a locked one, the price is that of
// entry 7.
const TradingSlot* TradeModule::NextSlot() const { return GetTradingSlotBuCount(int(slots_.size())); }

const TradingSlot* TradeModule::GetTradingSlotBuCount(int count) {
  const TradingSlot* slot =
      GameManager::ConfigModule().newConfigTable.tradeConfig->tradingSlotDic.Find(count);
  // An entry without a cost counts as none, so callers may take costList.front() unchecked.
  return slot && !slot->costList.empty() ? slot : nullptr;
}

bool TradeModule::Has(TradingItemState state) const {
  return std::ranges::count(slots_, state, &TradingData::state) > 0;
}
// Null if there is no such place. The pointer holds only until slots_ grows or is refilled.
TradingData* TradeModule::Find(int slotIndex) {
  const auto found = std::ranges::find(slots_, slotIndex, &TradingData::slotIndex);
  return found == slots_.end() ? nullptr : &*found;
}

// Has to come after the change, since panels read the stall anew when they hear of it.
void TradeModule::TellOfStall() {
  Publish(PushUpdateTask{{TaskType::ProductTradingAdd, TaskType::CropTradingAdd, TaskType::ReceiveTrading}});
  Publish(RefreshTradingPanel());
  const auto stalls = Run::Get<BuildDataManager>().GetUnits(kTradingPost);
  if (!stalls.empty() && stalls.front()->buildState == BuildState::BuildComplete)
    GameManager::BubbleModule().SetBuildStateBubble(stalls.front()->uid, BuildState::BuildComplete,
                                                    BubbleTip::kReady, false);
}

void TradeModule::SendAddGoodInfoReq(const TradingData& listing) {
  ws::UserTradeShelveReq request({.openad = listing.advertiseState});
  *request.mutable_data() = ws::TradeData({.id = listing.slotIndex,
                                           .itemid = listing.itemId,
                                           .itemcnt = listing.sellSum,
                                           .expenseitemid = listing.expenseItemId,
                                           .price = listing.sellPrice,
                                           .fromtmpstore = listing.fromTmpStore});
  // The goods leave the store they were picked from at once, so they can't be listed twice before
  // the answer comes.
  if (listing.fromTmpStore)
    GameManager::StashModule().RemoveTemporarilyItem({listing.itemId, listing.sellSum});
  else
    GameManager::PlayerData().SubItem(listing.itemId, listing.sellSum);
  WebsocketClient::SendEvent("trade.shelve", request);

  if (TradingData* slot = Find(listing.slotIndex)) *slot = listing;
  if (listing.advertiseState) waitingTime_ = DateUtil::NewDate() + adWaitingTime_;
  TellOfStall();
}

void TradeModule::SendGoodsOffInfoReq(int slotIndex) {
  if (!MissingResources::Pay({{kDiamondKey, gemCount_}})) return;
  WebsocketClient::SendEvent("trade.unshelve", ws::UserTradeUnshelveReq({.slotid = slotIndex}));
  if (TradingData* slot = Find(slotIndex)) slot->state = EmptyState;
  TellOfStall();
}

void TradeModule::SendUnlockGoodInfoReq(int slotIndex) {
  const TradingSlot* next = NextSlot();
  // The price is read before AddTradeSlot, which makes slots_ longer and NextSlot point to the
  // following entry.
  if (!next || !MissingResources::Pay({next->costList.front()})) return;
  WebsocketClient::SendEvent("trade.slot.unlock", ws::UserTradeUnlockSlotReq());
  // Must come before AddTradeSlot, which adds nothing while a place is still locked.
  if (TradingData* slot = Find(slotIndex)) slot->state = EmptyState;
  AddTradeSlot();
  TellOfStall();
}

void TradeModule::SendGetPriceGoodInfoReq(int slotIndex) {
  WebsocketClient::SendEvent("trade.sell.reward", ws::GetTradeRwdReq({.id = slotIndex}));
  if (TradingData* slot = Find(slotIndex)) slot->state = EmptyState;
  TellOfStall();
}

// --- Its adverts ---

bool TradeModule::CheckIsAdvertiseState(int64_t finishTime) { return finishTime > DateUtil::NewDate(); }

// In the clock's own units; zero or less once the wait is over.
int TradeModule::CheckIsAdvertiseTime() const { return Low32(waitingTime_ - DateUtil::NewDate()); }

void TradeModule::SendAdOpenInfoReq(int slotIndex) {
  WebsocketClient::SendEvent("trade.open.ad", ws::UserTradeOpenAdReq({.slotid = slotIndex}));
  const int64_t now = DateUtil::NewDate();
  if (TradingData* slot = Find(slotIndex)) {
    slot->advertiseState = true;
    // A reckoning of our own, until SetAdTime puts the server's time in its place.
    slot->adFinishTime = now + adDurationTime_;
  }
  waitingTime_ = now + adWaitingTime_;
  TellOfStall();
}

void TradeModule::SendSpeedAd(int gemCount) {
  if (!MissingResources::Pay({{kDiamondKey, gemCount}})) return;
  WebsocketClient::SendEvent("trade.ad.exchange", ws::GemExchangeAdTimeReq({.gemcount = gemCount}));
  // Ends the wait at once, so CheckIsAdvertiseTime gives no more than 0.
  waitingTime_ = DateUtil::NewDate();
}

// --- The visited stall ---

TradingOtherData* TradeModule::FindOther(int slotIndex) {
  const auto slot = std::ranges::find(otherSlots_, slotIndex, &TradingOtherData::slotIndex);
  return slot == otherSlots_.end() ? nullptr : &*slot;
}

void TradeModule::InitTradeOtherSlotData(const Repeated<ws::UserTradeData>& stall) {
  otherSlots_.clear();
  for (const ws::UserTradeData& data : stall)
    if (const ws::TradeData& goods = data.usertradedata(); goods.status() != 0) {
      TradingOtherData& slot = otherSlots_.emplace_back();
      Fill(slot, goods);
      slot.state = Known(goods.status(), OtherTradingItemState::EmptyState);
    }
  // The server's list may not know of purchases it hasn't answered to yet. Marked again here, they
  // can't be offered a second time.
  for (const ws::UserTradeBuy& purchase : Purchases())
    if (TradingOtherData* slot = FindOther(purchase.slotid())) slot->state = OtherTradingItemState::Purchased;
  Publish(RefreshTradingPanel());
}

std::vector<TradingOtherData> TradeModule::GetTradingOtherData() const {
  std::vector<TradingOtherData> slots;
  // Goods without a picture are left out; the places themselves stay in otherSlots_.
  std::ranges::copy_if(otherSlots_, std::back_inserter(slots), [](const TradingOtherData& slot) {
    return !ItemArt::GetItemSprite(slot.itemId).empty();
  });
  std::ranges::sort(slots, {}, &TradingOtherData::slotIndex);
  return slots;
}

void TradeModule::SendBuyPlayerGoodsInfoReq(int slotIndex) {
  TradingOtherData* slot = FindOther(slotIndex);
  if (!slot) return;
  GameManager::PlayerData().SubItem(slot->expenseItemId, slot->sellPrice);
  ++buyNum_;
  WebsocketClient::SendEvent("trade.buy", ws::UserTradeBuy({.slotid = slotIndex}));
  Publish(PlayerDataChangeEvent());
  FirebaseAnalyticsUtil::LogTradeEvent(slot->sellSum, slot->itemId, slot->sellPrice);
  // Before the event, so that the panel already finds it sold.
  slot->state = OtherTradingItemState::Purchased;
  Publish(RefreshTradingPanel());
}

// Settles what SendBuyPlayerGoodsInfoReq did ahead of the answer: a refusal takes the count back,
// and the place opens again unless the error is BuyError.
void TradeModule::OnBought(int errCode) {
  if (errCode != 0)
    --buyNum_;
  else  // it has brought the two closer
    GameManager::FriendsDataManager().QueryUserInfosForType(
        {GameManager::VisitHomeModule().visitPersonInfo.userid()}, QueryUserInfoType::friendInfo);
  // Where somebody was faster it stays sold.
  TradingOtherData* slot = FindOther(Underway::Answered<ws::UserTradeBuy>().slotid());
  if (slot && errCode != 0 && errCode != NetWorkErrorCode::BuyError)
    slot->state = OtherTradingItemState::Purchasable;
  Publish(RefreshTradingPanel());
}

int TradeModule::GetBuyCountPrice() const { return Low32(permits_.cost().itemcnt()); }

std::string TradeModule::BuyCountText() const {
  // With 3 bought, a limit of 10 and a GetBuyCount of 2 it reads 3/12.
  return fmt::format("{}/{}", GetBuyNum(), tradeBuyLimit_ + GetBuyCount());
}

void TradeModule::SendAddBuyCount() {
  if (!MissingResources::Pay({{kDiamondKey, GetBuyCountPrice()}})) return;
  const ws::TradeBuyPermitCntReq request({.cnt = 1});
  // Counted ahead of the answer, whose record replaces the whole of permits_ on success.
  permits_.set_permitbuycnt(permits_.permitbuycnt() + 1);
  WebsocketClient::SendEvent("trade.buy.permit.cnt", request);
}

// --- The world's adverts ---

void TradeModule::SendRefreshAdvertiseData(bool refresh) {
  // Only a refresh asked for with true costs something; the countdown asks with false and pays
  // nothing.
  if (refresh && !MissingResources::Pay({{cost_.itemid(), Low32(cost_.itemcnt())}})) return;
  WebsocketClient::SendEvent("trade.world", ws::WorldTradeReq({.refresh = refresh}));
  sendTime_ = sendEventTime_;
}

void TradeModule::SetSendTime(int seconds) {
  sendTime_ = seconds;
  const void* owner = this;
  CountDownCenter::StartCountdownWithListener(seconds, kAdvertiseKey, owner, [this](int left) {
    // Keeps one second less than is left, so 30 left is remembered as 29, and asks for new adverts
    // at 0.
    left > 0 ? void(sendTime_ = left - 1) : SendRefreshAdvertiseData(false);
  });
}

void TradeModule::UpdateAdvertiseData(int slotIndex) {
  const auto advert = std::ranges::find(advertiseDatas_, slotIndex, &AdvertisingData::slotIndex);
  // Kept only until the next successful reply, which builds the adverts anew.
  if (advert != advertiseDatas_.end()) advert->isVisited = true;
}

// --- The rules ---

ListingPrice TradeModule::GetPriceRange(int itemId) const {
  const std::vector<ItemConf>& value = ItemInfo::GetItemSellList(itemId);
  // An item without a sell list gets a price of 0.
  return {value.empty() ? 0 : value.front().num, lowestPercent_, highestPercent_};
}

void TradeModule::SetEventAdDurationTime(const ws::GameConfig& config) {
  constexpr int kShortestPeriod = 10;  // seconds, or each answer would be the next question
  adDurationTime_ = config.adduration();
  adWaitingTime_ = config.adcountdowntime();
  gemCount_ = Low32(config.tradeunshelvecost().itemcnt());
  // A configured 4 becomes 10, while 60 stays 60.
  sendTime_ = sendEventTime_ = std::max(kShortestPeriod, config.wordtraderefreshtime());
  tradeSlotDefaultPrice_ = config.tradeslotdefaultprice();
  tradeBuyLimit_ = config.tradebuylimit();
  tradeSellMaxNum_ = config.tradesellmaxnum();
  const auto& range = config.tradeslotpricerange();
  // Without a range both ends are the default, which leaves no room to vary the price.
  lowestPercent_ = range.empty() ? tradeSlotDefaultPrice_ : *std::ranges::min_element(range);
  highestPercent_ = range.empty() ? tradeSlotDefaultPrice_ : *std::ranges::max_element(range);
}

// --- The server's word ---

void TradeModule::AcceptingPlayerProductInfo(const ws::PushUserTradeInfo& message) {
  // The server may have counted some of the purchases that are under way, so its sum can be too large. Ours
  // can be too: from yesterday.
  const int underway = int(Purchases().size());
  // With purchases under way neither count is sure, so the lower one holds: 4 from the server, 2
  // under way and 5 of ours give 5. When a new day has brought the server's count to 0, with 1
  // under way and 9 of ours, it gives 1.
  buyNum_ = underway == 0 ? message.buynum() : std::min(message.buynum() + underway, buyNum_);
  permits_ = message.permitbuyinfo();
  slots_.clear();
  for (const ws::UserTradeData& data : message.data()) {
    TradingData& slot = slots_.emplace_back();
    Fill(slot, data.usertradedata());
    slot.state = Known(data.usertradedata().status(), EmptyState);
    slot.playerId = UserNumber(data.userinfo().userid());
    slot.patronName = NicknameOf(data.userinfo());
    slot.adFinishTime = data.usertradedata().adfinishtime();
    // Worked out here: true while the finish time is still ahead.
    slot.advertiseState = CheckIsAdvertiseState(slot.adFinishTime);
  }
  TellOfStall();
}

// A place that isn't known changes nothing, but the stall is announced all the same. The name
// changes only when the message brings a user.
void TradeModule::GetPushUserTradeChange(const ws::PushUserTradeChange& message) {
  const ws::UserTradeData& data = message.data();
  TradingData* slot = data.has_usertradedata() ? Find(data.usertradedata().id()) : nullptr;
  if (slot) slot->state = Known(data.usertradedata().status(), EmptyState);
  if (slot && data.has_userinfo()) {
    slot->patronName = NicknameOf(data.userinfo());
    slot->playerId = UserNumber(data.userinfo().userid());
  }
  TellOfStall();
}

void TradeModule::GetPushAdInfoChange(const ws::PushAdInfoChange& message, int errCode) {
  if (errCode == 0) waitingTime_ = message.freerefreshtime();
}

void TradeModule::AcceptingAdvertiseProductInfo(const ws::WorldTradeResp& reply, int errCode) {
  // A refusal has none, and the old ones still hold.
  if (errCode == 0) {
    advertiseDatas_.clear();
    cost_ = reply.cost();
    for (const ws::WorldTradeData& data : reply.data()) {
      const ws::UserTradeData& shown = data.usertradedata();
      if (!shown.has_userinfo()) continue;  // it would lead nowhere
      AdvertisingData& advert = advertiseDatas_.emplace_back();
      Fill(advert, shown.usertradedata());
      advert.userInfo = shown.userinfo();
      advert.playerId = UserNumber(shown.userinfo().userid());
    }
  }
  // After a refusal too, though the adverts are the same.
  Publish(AdvertDataRef());
}

void TradeModule::SetAdTime(const ws::TradeData& listing) {
  if (TradingData* slot = Find(listing.id())) slot->adFinishTime = listing.adfinishtime();
  TellOfStall();
}

void TradeModule::GetUserTradeShelveResp(const ws::UserTradeShelveResp& reply, int errCode) {
  if (reply.has_data()) SetAdTime(reply.data());
  Tell("shelf_success", errCode);
}
void TradeModule::GetUserTradeOpenAdResp(const ws::UserTradeOpenAdResp& reply, int errCode) {
  if (reply.has_data()) SetAdTime(reply.data());
  Tell("advertising_mark_success", errCode);
}
// Nothing but the message is left to do, since the place was emptied at sending.
void TradeModule::PushUserTradeUnShelve(const ws::Resp& resp) {
  Tell("removed_successfully", resp.pushdata().errcode());
}
void TradeModule::PushUserTradeUnlockSlot(const ws::Resp& resp) {
  Tell("unlocking_succeeded", resp.pushdata().errcode());
}

// A refusal brings an empty record.
void TradeModule::OnTradeBuyPermitCnt(const ws::TradeBuyPermitCntResp& reply, int errCode) {
  // The empty one would wipe out the permits already bought.
  if (errCode == 0) permits_ = reply;
}

}  // namespace game
