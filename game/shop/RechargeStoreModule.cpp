/*
 * Holds what the server has on sale: packs, panels of offers that end, chest limits and the goods
 * of the day. Pushes replace or correct these lists, and onChange tells the open windows to read
 * them again. A purchase is sent and counted here at once, without waiting, and the counts in
 * later messages overwrite that guess. Changes to the panels also go through GetIsOpenButton,
 * which sets the home screen's button from what is still on sale. Lookups return pointers into the
 * lists, so none may be kept across a push.
 */
#include "game/shop/RechargeStoreModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/PaymentConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/chests/ChestCardDialog.h"
#include "game/shop/daily/DragonGiftDialog.h"
#include "game/shop/packs/TimingGiftPackListDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// The first whose `field` is `value`, or null.
template <class List, class Value, class Field>
auto* Find(List& list, const Value& value, Field field) {
  // The result points into the list that was passed, so that list has to outlive it.
  const auto found = std::ranges::find(list, value, field);
  return found == list.end() ? nullptr : &*found;
}

bool HasPacksLeft(const ws::GiftPanelInfo& panel) {
  // all_of is true for an empty list, so a panel without goods counts as having nothing left.
  return !std::ranges::all_of(panel.goodsinfos(), IsSoldOut);
}

}  // namespace

void SayThereIsNoStore() { Toast("shop_no_store"); }

// --- The catalogue ---

const ws::GiftPackageInfo* RechargeStoreModule::GetGiftPackageInfoByGoodsId(int goodsId) const {
  return Find(GiftPackageInfos, goodsId, &ws::GiftPackageInfo::goodsid);
}

const ws::GiftPackageInfo* RechargeStoreModule::GetGiftPackageInfoByKey(std::string_view key) const {
  return Find(GiftPackageInfos, key, &ws::GiftPackageInfo::key);
}

// True means that the lookup by this key is not null, which the shop's window relies on when it
// dereferences it.
bool RechargeStoreModule::IfShowNewPackage() const {
  const ws::GiftPackageInfo* pack = GetGiftPackageInfoByKey(kNewcomerPack);
  return pack && !IsSoldOut(*pack);
}

void RechargeStoreModule::SendBuyGiftBagReq(const ws::GiftPackageInfo& pack) {
  // The cost is taken first, and a player who cannot pay sends nothing.
  if (!GameManager::PlayerData().SubItem(pack.cost().itemid(), pack.cost().itemcnt())) return;
  WebsocketClient::SendEvent("friend.gift.buy", ws::PurchaseReq({.goodsid = pack.goodsid()}));
  // A pack that is not in the catalogue is still requested, but there is no count to raise.
  if (auto* own = Find(GiftPackageInfos, pack.goodsid(), &ws::GiftPackageInfo::goodsid))
    own->set_buynum(own->buynum() + 1);
  onChange.Raise();
}

Phrase RechargeStoreModule::GetSkuPrice(std::string_view sku) {
  const SkuConfData* row = Find(Prices::GetSkuList(), sku, &SkuConfData::sku);
  // A price of 4.9 is written as 4.90, and a sku without a row as a dash.
  return row ? LanguageHelper::Format("shop_money", fmt::format("{:.2f}", row->price)) : Phrase("-");
}

// Replaces the whole catalogue and all panels. Panels of type 0 are not kept as offers that end.
void RechargeStoreModule::OnPushGiftPackInfo(const ws::PushGiftPackage& message) {
  GiftPackageInfos.assign(message.giftpackagelist().begin(), message.giftpackagelist().end());
  panels_.clear();
  for (const ws::GiftPanelInfo& panel : message.giftlist())
    if (panel.giftpackagetype() > 0) panels_.push_back(panel);
  onChange.Raise();
  GetIsOpenButton();
}

void RechargeStoreModule::OnPushSingleGiftPackInfo(const ws::GiftPackageInfo& message) {
  for (ws::GiftPackageInfo& pack : GiftPackageInfos) {
    if (pack.key() != message.key()) continue;
    // Just the count and the end are taken over; the rest of the pack stays as the last full push
    // had it.
    pack.set_buynum(message.buynum());
    pack.set_expiretime(message.expiretime());
  }
  onChange.Raise();
}

// --- Offers that end ---

void RechargeStoreModule::IsSendAndSendGiftBag(const std::vector<ItemConf>& missing, int purpose) {
  ws::UserReportResourceReq request({.actiontype = ws::ReportActionType(purpose)});
  WriteItems(missing, *request.mutable_needresource());
  WebsocketClient::SendEvent("user.report.resource", request);
}

void RechargeStoreModule::GetTriggerGiftPackageResp(const ws::PushGiftPackage& message) {
  // Besides saving work, this guards the max_element below, whose result could not be dereferenced
  // for an empty list.
  if (message.giftlist().empty()) return;
  for (const ws::GiftPanelInfo& panel : message.giftlist()) {
    if (panel.giftpackagetype() == 0) continue;
    // Unlike the full push this one merges: a known id is overwritten in place, so a panel sent
    // twice is not listed twice.
    if (ws::GiftPanelInfo* known = Find(panels_, panel.giftpackageid(), &ws::GiftPanelInfo::giftpackageid))
      *known = panel;
    else
      panels_.push_back(panel);
  }
  GetIsOpenButton();
  // The highest type is the one shown, and among equals the first: of types 1, 3 and 3 it is the
  // second panel.
  const auto best = std::ranges::max_element(message.giftlist(), {}, &ws::GiftPanelInfo::giftpackagetype);
  // It comes once the player has done what they lacked something for, or has given it up.
  GameManager::UIModule().ShowModuleDialogOrCache(
      {"TimingGiftPackListDialog", [this, id = GiftPackageId(best->giftpackageid())] {
         // The dialog may come much later, so it keeps the id and looks the panel up again. One
         // that has ended or sold out by then is not shown.
         if (const ws::GiftPanelInfo* panel = GetGiftPanelInfoById(id))
           TimingGiftPackListDialog::ShowDialog(*panel);
       }});
}

// The pointers lead into panels_ and hold until that list next changes.
std::vector<const ws::GiftPanelInfo*> RechargeStoreModule::GetGiftPackageInfos() const {
  std::vector<const ws::GiftPanelInfo*> onSale;
  // At the very second of its end a panel is already off sale.
  for (const ws::GiftPanelInfo& panel : panels_)
    if (DateUtil::NewDate() < panel.expiretime() && HasPacksLeft(panel)) onSale.push_back(&panel);
  return onSale;
}

const ws::GiftPanelInfo* RechargeStoreModule::GetGiftPanelInfoById(GiftPackageId id) const {
  const auto onSale = GetGiftPackageInfos();
  const auto* panel = Find(onSale, int(id), &ws::GiftPanelInfo::giftpackageid);
  // Find returns the address of an element of the local onSale, so the pointer stored there is
  // handed out, which leads into panels_ and outlives this call.
  return panel ? *panel : nullptr;
}

const ws::GiftPanelInfo* RechargeStoreModule::FirstToEnd() const {
  const auto onSale = GetGiftPackageInfos();
  // The minimum of an empty range is undefined, hence the test.
  return onSale.empty() ? nullptr : std::ranges::min(onSale, {}, &ws::GiftPanelInfo::expiretime);
}

void RechargeStoreModule::ReduceFrequency(int panelId, int goodsId) {
  // Searched among all panels and not just those on sale, so a purchase is still counted if the
  // offer ended meanwhile.
  ws::GiftPanelInfo* panel = Find(panels_, panelId, &ws::GiftPanelInfo::giftpackageid);
  if (!panel)
    LogError("未找到当前类型礼包 {}", panelId);
  else if (auto* pack = Find(*panel->mutable_goodsinfos(), goodsId, &ws::GiftPackageInfo::goodsid))
    pack->set_buynum(pack->buynum() + 1);
  // The purchase may have sold out the panel's last pack, in which case the button passes to the
  // next panel or goes.
  GetIsOpenButton();
}

// The home button's countdown calls this when it runs out. The panel is gone before the event goes
// out, so listeners read the list without it.
void RechargeStoreModule::RemoveTriggerGiftPackageInfo(int panelId) {
  std::erase_if(panels_, [&](const ws::GiftPanelInfo& panel) { return panel.giftpackageid() == panelId; });
  GetIsOpenButton();
  Publish(RefreshTimingPackage{});
}

void RechargeStoreModule::ShowTimingGiftPackDialog() {
  const auto onSale = GetGiftPackageInfos();
  // These two are preferred in this order. Without them the panel that ends soonest opens, and
  // with nothing on sale no dialog does.
  for (const auto id : {GiftPackageId::DollarGiftGemType, GiftPackageId::DollarGiftConstructionType}) {
    if (const auto* preferred = Find(onSale, int(id), &ws::GiftPanelInfo::giftpackageid))
      return TimingGiftPackListDialog::ShowDialog(**preferred);
  }
  if (const ws::GiftPanelInfo* first = FirstToEnd()) TimingGiftPackListDialog::ShowDialog(*first);
}

void RechargeStoreModule::GetIsOpenButton() {
  PlayerUI* screen = Run::Get<TheUI>().Screen();
  // Without a screen there is no button to set.
  if (!screen) return;
  if (const ws::GiftPanelInfo* first = FirstToEnd())
    screen->OperationGiftBtn(true, first->expiretime(), first->giftpackageid());
  else
    screen->OperationGiftBtn(false, 0, 0);
}

// --- Chests ---

const ws::NPCChestLimit* RechargeStoreModule::GetNPCChestLimitByChestId(ChestId chest) const {
  return Find(NpcChestLimits, int(chest), &ws::NPCChestLimit::chestid);
}

int RechargeStoreModule::GetShopRedPointCount() const {
  const ws::NPCChestLimit* free = GetNPCChestLimitByChestId(ChestId::FreeChest);
  // A free chest that the server has not listed gives no red point.
  return free && free->buynum() < 1 ? 1 : 0;
}

void RechargeStoreModule::SendNpcChestReqToSever(ChestId chest, int num) {
  WebsocketClient::SendEvent("npc.chest.open", ws::NPCChestReq({.chestid = int(chest), .num = num}));
  // Counting at once takes the badge away with the tap: a free chest goes from 0 to 1, and
  // GetShopRedPointCount from 1 to 0.
  if (auto* limit = Find(NpcChestLimits, int(chest), &ws::NPCChestLimit::chestid))
    limit->set_buynum(limit->buynum() + num);
  onChange.Raise();
}

void RechargeStoreModule::OnPushNpcChestInfo(const ws::PushNpcChestInfo& message) {
  NpcChestLimits.assign(message.chestlimitlist().begin(), message.chestlimitlist().end());
  onChange.Raise();
}

void RechargeStoreModule::PushNPCChestResp(const ws::Resp& resp) {
  ws::NPCChestResp opened;
  if (!opened.ParseFromString(resp.pushdata().data())) return;
  Bound(opened);
  // Goes over the known chests, so a limit for an unknown one is ignored. Where a limit is taken
  // over, it replaces the count that was raised on sending.
  for (ws::NPCChestLimit& chest : NpcChestLimits)
    if (const auto* told = Find(opened.chestlimitlist(), chest.chestid(), &ws::NPCChestLimit::chestid))
      if (Underway::IsCurrent()) chest = *told;
  onChange.Raise();
  Publish(opened);
  ChestOpeningDialog::Present(ToItemConfs(opened.rewards()));
}

// --- Goods of the day ---

void RechargeStoreModule::SendGemShopReqToSever(int itemId, int slotId) {
  WebsocketClient::SendEvent("shop.daily.gem", ws::GemShopReq({.itemid = itemId, .slotid = slotId}));
  // The count belongs to the slot and not to the item. RefreshGemShopInfo later sets it to the
  // server's number.
  if (auto* slot = Find(GemShopItems, slotId, &ws::GemShopItem::slotid)) slot->set_buynum(slot->buynum() + 1);
  onChange.Raise();
}

void RechargeStoreModule::OnPushGemShopInfo(const ws::PushGemShopInfo& message) {
  GemShopItems.assign(message.itemlist().begin(), message.itemlist().end());
  // Set before onChange, because the shop's page reads it for its countdown when it refreshes.
  RefreshTime = message.refreshtime();
  onChange.Raise();
}

void RechargeStoreModule::RefreshGemShopInfo(const ws::GemShopResp& message) {
  ws::GemShopItem* slot = Find(GemShopItems, message.item().slotid(), &ws::GemShopItem::slotid);
  // A message without an item reads as slot 0 with 0 bought, so has_item keeps that from resetting
  // a real slot 0.
  if (!message.has_item() || !slot) return;
  slot->set_buynum(message.item().buynum());
  onChange.Raise();
}

// --- Goods for gems ---

void RechargeStoreModule::SendExchange(const std::vector<ItemConf>& goods) {
  ws::ExchangeResourcesReq request;
  WriteItems(goods, *request.mutable_itemlist());
  WebsocketClient::SendEvent("resource.props.exchange", request);
}

void RechargeStoreModule::PushExchangeResourcesResp(const ws::Resp& resp) {
  ws::ExchangeResourcesResp exchange;
  if (!exchange.ParseFromString(resp.pushdata().data())) return;
  Bound(exchange);
  // An exchange that fails for the match game has its items rolled back there. The answer is
  // published afterwards in either case, so listeners hear of failures too.
  if (resp.pushdata().errcode() != 0 && exchange.gameplayid() == int(GameModuleId::Match))
    GameManager::CollectModule().RollBackMatchItemNumData(ToItemConfs(exchange.itemlist()));
  Publish(exchange);
}

// --- The daily gift ---

void RechargeStoreModule::OpenDragonGiftCountdown() {
  if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->DragonGiftUI();
}

bool RechargeStoreModule::ShowDialog() {
  LocalDataModule& local = GameManager::LocalDataModule();
  // The gift is offered once a day, and the day begins with the server's.
  const DateTime greeted = DateUtil::GetDateTime(int64_t{local.GetUserIntLocalData(kGreetedKey)});
  // Days are compared and not hours: greeted at 23:50 and back at 00:10 is a new day.
  const bool hasGreeted = DateUtil::IsDateEqual(greeted, DateUtil::GetNewDateTime());
  const bool isFree = GameManager::ProgDataModule().GetCanRewardIndex(ProgKey::dragon) > 0;
  if (hasGreeted || !isFree || !DragonGiftDialog::IsRunning()) return true;
  // Noted only when the gift is really offered, so a call that found nothing to collect does not
  // use up the day.
  local.SetUserIntLocalData(kGreetedKey, DateUtil::NewDate());
  DragonGiftDialog::ShowDialog();
  return true;
}

}  // namespace game
