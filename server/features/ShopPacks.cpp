// The shop's packs: those of the catalogue, those that are offered for a while to who lacks something, and
// the daily gift. What is priced in money is only shown.
#include "game/rules/ItemIds.h"
#include "game/rules/ShopRules.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Rewards.h"
#include "server/features/Shop.h"
#include "server/features/Tracks.h"

namespace server {
namespace {

using game::GiftPayType;
using game::NetWorkErrorCode;

// Packs without a panel are in the catalogue, and those with one appear only while their panel
// runs. ReportShortage starts a panel when the game reports that something is lacking, and then
// holds back new ones for a while. What has been bought is counted in the running panel or, for
// the catalogue, by period. Contents and costs pass through ValueToday both when shown and when
// sold, so that the player pays what they saw.
constexpr int kBetweenOffers = 10 * kMinute;

struct ShopPack {
  static constexpr auto kSheet = "shop_packs";
  std::string key;
  int goodsId = 0, type = 0, limit = 1, value = 0;
  ItemConf cost;
  std::vector<ItemConf> itemList;
  int days = 0;
  int panel = 0, look = 0, action = 0, level = 0, lasts = 0, rests = 0;
  FIELDS(key, goodsId, type, limit, value, cost, itemList, days, panel, look, action, level, lasts, rests)

  int Period() const { return days > 0 ? Cycle{int64_t{days} * kDay}.Current() : 0; }
  // 0 for a pack without days, whose count never starts again.
  int64_t EndOfPeriod() const { return days > 0 ? Cycle{int64_t{days} * kDay}.End(Period()) : 0; }
};

// A count is stored with its period and is not cleared when that ends: it just stops matching.
struct CataloguePurchases {
  struct Count {
    int period = 0, count = 0;
    FIELDS(period, count)
  };
  std::map<int, Count> byGoods;
  int level = 0;  // the player's when the day began: a price that has been seen stays for the day
  FIELDS(byGoods, level)
};

// Null unless it is running.
const TimedOffers::Panel* PanelOf(Player& player, const ShopPack& pack) {
  const auto& panels = player.Get<TimedOffers>().panels;
  const auto found = panels.find(pack.panel);
  // At the very end time the offer is over already. Callers that need a running panel must check
  // for null.
  return found != panels.end() && Now() < found->second.endTime ? &found->second : nullptr;
}

// A new run of a panel starts with nothing bought. For a catalogue pack of 7 days, 2 bought in
// period 5 count as 2 until it ends, and as 0 in period 6.
int Bought(Player& player, const ShopPack& pack) {
  if (const TimedOffers::Panel* panel = PanelOf(player, pack))
    return panel->bought.contains(pack.goodsId) ? panel->bought.at(pack.goodsId) : 0;
  const auto& all = player.Get<CataloguePurchases>().byGoods;
  const auto found = all.find(pack.goodsId);
  return found != all.end() && found->second.period == pack.Period() ? found->second.count : 0;
}

std::vector<ItemConf> ValueToday(Player& player, const std::vector<ItemConf>& items) {
  const int whenItOpened = UnlockLevel(player, Gate::FriendAndChat);
  // Never reckons below the level of this gate. That also covers a stored level of 0, before the
  // first day has begun: with a gate at 8, max(0, 8) gives 8.
  return WorthFor(player, items, std::max(player.Get<CataloguePurchases>().level, whenItOpened));
}

ws::GiftPackageInfo InfoOf(Player& player, const ShopPack& pack) {
  const TimedOffers::Panel* panel = PanelOf(player, pack);
  ws::GiftPackageInfo info({.key = pack.key,
                            .type = pack.type,
                            .goodsid = pack.goodsId,
                            .limit = pack.limit,
                            .buynum = Bought(player, pack),
                            .expiretime = panel ? panel->endTime : pack.EndOfPeriod(),
                            .preferentialmultiple = pack.value,
                            .giftpackagetype = pack.look});
  // WorthFor takes a list, so the cost goes in as a list of one and comes out as its first.
  DescribeItem(ValueToday(player, {pack.cost}).front(), *info.mutable_cost());
  // Packs that have a row among the payments show the contents given there, and the others those
  // of their own row.
  const auto* sold = game::FindRow(Data().payment.skuConfDatas, &game::SkuConfData::goodsId, pack.goodsId);
  for (const ItemConf& item : ValueToday(player, sold ? sold->itemList : pack.itemList))
    DescribeItem(item, *info.add_itemlist());
  return info;
}

// The rows of one panel follow each other.
void AddToPanels(Player& player, const ShopPack& pack, ws::PushGiftPackage& message) {
  auto& panels = *message.mutable_giftlist();
  // Compares with the last panel alone. If another panel's rows stood between, the same panel
  // would be listed twice.
  if (panels.empty() || panels.rbegin()->giftpackageid() != pack.panel) {
    ws::GiftPanelInfo& panel = *panels.Add();
    panel.set_giftpackageid(pack.panel);
    panel.set_giftpackagetype(pack.look);
    // Requires that the panel runs, which both callers make sure of.
    panel.set_expiretime(PanelOf(player, pack)->endTime);
  }
  *panels.rbegin()->add_goodsinfos() = InfoOf(player, pack);
}

void TellCatalogue(Player& player) { player.Push("game.gift.info", Catalogue(player)); }

// Three conditions: no other offer was made lately, the level is reached, and this panel has
// rested. One that ended at 1000 and rests 600 may come again at 1600.
bool MayOffer(Player& player, const ShopPack& pack) {
  const TimedOffers& offers = player.Get<TimedOffers>();
  const auto last = offers.panels.find(pack.panel);
  return Now() >= offers.quietUntil && CountItem(player, game::kLevelKey) >= pack.level &&
         (last == offers.panels.end() || Now() >= last->second.endTime + pack.rests);
}

void ReportShortage(Player& player, const ws::UserReportResourceReq& request, ws::PushGiftPackage& reply) {
  if (request.needresource().empty()) return;
  // The order of the table decides if several panels would fit. One that still runs is passed
  // over, since its rest counts from its end.
  const auto first = std::ranges::find_if(Rows<ShopPack>(), [&](const ShopPack& pack) {
    return pack.panel != 0 && pack.action == request.actiontype() && MayOffer(player, pack);
  });
  if (first == Rows<ShopPack>().end()) return;

  TimedOffers& offers = player.Edit<TimedOffers>();
  // Replaces the old run together with its purchases. It has to come before the loop, as
  // AddToPanels reads the end time from here.
  offers.panels[first->panel] = {.endTime = Now() + first->lasts};
  // Holds for all panels, not just for this one.
  offers.quietUntil = Now() + kBetweenOffers;
  for (const ShopPack& pack : Rows<ShopPack>())
    if (pack.panel == first->panel) AddToPanels(player, pack, reply);
}

void BuyPack(Player& player, const ws::PurchaseReq& request) {
  const ShopPack* pack = game::FindRow(Rows<ShopPack>(), &ShopPack::goodsId, request.goodsid());
  // Packs for money can't be had by this request, or their contents would go out for the cost in
  // items.
  if (!pack || GiftPayType(pack->type) == GiftPayType::Sku)
    throw Refusal{NetWorkErrorCode::ParamError, "that isn't sold here"};
  // The game may still show a panel that has ended, so this is checked again at the purchase.
  if (pack->panel != 0 && !PanelOf(player, *pack))
    throw Refusal{NetWorkErrorCode::StateError, "that isn't on offer"};
  const int bought = Bought(player, *pack);
  if (bought >= pack->limit) throw Refusal{NetWorkErrorCode::BuyError, "that is sold out"};

  PayItems(player, Sum(ValueToday(player, {pack->cost})));
  GiveRewards(player, ValueToday(player, pack->itemList));
  if (pack->panel != 0) {
    ++player.Edit<TimedOffers>().panels[pack->panel].bought[pack->goodsId];
  } else {
    // Overwrites the entry instead of adding to it: if it was from an earlier period, bought is 0
    // and the count starts at 1 in the present one.
    player.Edit<CataloguePurchases>().byGoods[pack->goodsId] = {pack->Period(), bought + 1};
    player.Push("game.gift.change", InfoOf(player, *pack));
  }
}

}  // namespace

// Keeps the order of the table, which AddToPanels relies on to gather a panel's packs.
ws::PushGiftPackage Catalogue(Player& player) {
  ws::PushGiftPackage message;
  for (const ShopPack& pack : Rows<ShopPack>()) {
    if (pack.panel == 0)
      *message.add_giftpackagelist() = InfoOf(player, pack);
    else if (PanelOf(player, pack))
      AddToPanels(player, pack, message);
  }
  ListChests(message);
  return message;
}

FEATURE(ShopPacks) {
  Rows<ShopPack>();
  game.Answer("user.report.resource", ReportShortage);
  game.Answer("friend.gift.buy", BuyPack);
  on.NewPeriod("shop prices", kDays, [](Player& player, int) {
    // Fixes the level for ValueToday until the next day, so that a new level doesn't move prices
    // in between.
    player.Edit<CataloguePurchases>().level = CountItem(player, game::kLevelKey);
  });
  on.StateOf("shop packs", kDays, TellCatalogue);

  const game::DragonGiftDetail& gifts = Data().activities.dragonGift.detailList.at(0);
  // The daily gift is a chain of stages and counts no deeds. It comes with its own gate.
  AddTrack(game, {.key = "dragon",
                  .cycle = kDays,
                  .stages = gifts.rewardConfig,
                  .id = gifts.id,
                  .isChain = true,
                  .gate = Gate::DragonGift});
}

}  // namespace server
