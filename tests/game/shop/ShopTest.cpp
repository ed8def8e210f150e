// The shop, by a player's taps.
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "game/art/icons/IconNames.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/events/ProgDataModule.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/Worth.h"
#include "game/shell/LocalDataModule.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/ShopPrompts.h"
#include "game/shop/chests/ChestCardDialog.h"
#include "game/shop/daily/DragonGiftDialog.h"
#include "game/shop/packs/ConfirmBuyDialog.h"
#include "game/ui/UIModule.h"
#include "server/Deeds.h"
#include "server/features/Rewards.h"
#include "server/features/Shop.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

class ShopTest : public Trader {
 protected:
  static RechargeStoreModule& Shop() { return GameManager::RechargeStoreModule(); }
  void OpenShop(int tab) {
    Tap("newShopBtn");
    Tap(fmt::format("RechargeStoreDialog/tabs/{}", tab));
  }
  void Lack(ws::ReportActionType purpose) {
    // The fixture keeps offers quiet until the latest time. Zero lifts that, so that the shortage
    // reported next can bring an offer.
    test.server.realm.Do([&] { ServerPlayer().Edit<server::TimedOffers>().quietUntil = 0; });
    Shop().IsSendAndSendGiftBag({{kWheat, 1}}, purpose);
    test.Play(1);
  }
  // Performs the request on the server directly, past the client and the web. A request that isn't
  // refused is carried out, so a false answer leaves its effects on the player. Exceptions other
  // than a refusal pass through and fail the test.
  bool Refuses(const std::string& event, const google::protobuf::MessageLite& request) {
    try {
      test.server.realm.Do([&] { test.server.game.Perform(ServerPlayer(), event, request); });
    } catch (const server::Refusal&) {
      return true;
    }
    return false;
  }
};

// On a server that has a store to pay in.
class MoneyTest : public ShopTest {
 protected:
  void SetUp() override {
    ShopTest::SetUp();
    // The price list is handed out as const, so the cast is what lets these tests add goods for
    // money. The base's set-up has to run first. Tests of plain ShopTest go without these goods
    // and count on no offer costing money.
    auto& goods = const_cast<std::vector<SkuConfData>&>(Prices::GetSkuList());
    for (const auto& [num, price] : {std::pair(60, 0.99f), {320, 4.99f}, {680, 9.99f}})
      goods.push_back({{{kCrystalKey, num}}, price, 1000 + num, fmt::format("crystals_{}", num), 2});
  }
};

// The coins that are given for so many minutes.
int Work(int minutes) { return minutes * GivenAMinute(GameManager::PlayerData().Level()); }

// Keeps the order of the offers, which the tests compare as well.
std::vector<int> Amounts(ShopItemType type, int missing) {
  std::vector<int> all;
  for (const CurrencyOffer& offer : CurrencyOffer::Fitting(type, missing)) all.push_back(offer.goods.num);
  return all;
}

TEST_F(ShopTest, AShortageIsOfferedWhatCoversIt) {
  // At most three amounts are offered, so the 160 minutes are left out here. A shortage of 200
  // minutes' coins is more than any offer covers and gets the largest, 160.
  EXPECT_EQ(Amounts(ShopItemType::Gold, 1), std::vector({Work(10), Work(24), Work(60)}));
  EXPECT_EQ(Amounts(ShopItemType::Gold, Work(24)), std::vector({Work(60), Work(160)}));
  EXPECT_EQ(Amounts(ShopItemType::Gold, Work(200)), std::vector({Work(160)}));
  EXPECT_EQ(Amounts(ShopItemType::Gem, 40), std::vector({80, 200})) << "for crystals";
}

TEST_F(MoneyTest, AShortageIsOfferedWhatCoversIt) {
  EXPECT_EQ(Amounts(ShopItemType::Crystal, 320), std::vector({320, 680}));
  // The first offer gives 60 for 0.99, counted as 1. Five times that is 300, so 320 brings 20
  // more. With the unrounded prices it would be about 302 and a bonus near 18.
  EXPECT_EQ(CurrencyOffer::Fitting(ShopItemType::Crystal, 320).front().Bonus(), 20) << "4.99 counts as 5";
}

TEST_F(ShopTest, CoinsArePaidForOnlyWhenThatIsConfirmed) {
  const int coins = Count(kCoinKey);
  JumpStoreDialog::ShowDialog(ShopItemType::Gold, 300);
  Picture("shop-short");
  Tap("OfferTipDialog/rows/2/price");
  Picture("shop-confirm");
  // Going back from the question must cost nothing, so the gems are still 200. The second round
  // confirms and pays 22 of them, which leaves 178.
  person.PressBack();
  EXPECT_EQ(Count(kDiamondKey), 200);
  Tap("OfferTipDialog/rows/2/price");
  Tap("OnSureBuyAssetDialog/price");
  test.Play(1);
  EXPECT_EQ(std::pair(Count(kCoinKey), Count(kDiamondKey)), std::pair(coins + Work(24), 178));
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
}

TEST_F(ShopTest, WhoReachesANewLevelMeanwhileGetsTheCoinsThatTheyWereShown) {
  // Worked out from the level that the client knows, before the server raises it.
  const int shown = Work(10);
  ws::ExchangeResourcesReq request;
  ws::CommonItem& goods = *request.add_itemlist();
  goods.set_itemid(kCoinKey);
  goods.set_itemnumber(shown);
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kLevelKey, 1}}); });
  // Counted after the new level, so coins that the level itself may bring aren't mistaken for
  // those of the exchange.
  const int coins = server::CountItem(ServerPlayer(), kCoinKey);
  EXPECT_FALSE(Refuses("resource.props.exchange", request));
  EXPECT_EQ(server::CountItem(ServerPlayer(), kCoinKey), coins + shown);
  // One coin more than was shown is refused, so the server's leniency covers the amount shown
  // before and not whatever a client asks for.
  goods.set_itemnumber(shown + 1);
  EXPECT_TRUE(Refuses("resource.props.exchange", request));
}

TEST_F(ShopTest, AShortageShowsTheFirstPackThatOtherMoneyBuys) {
  // Someone short of gems is shown a pack that gems don't buy, and likewise for coins. That is why
  // the two shortages name different packs.
  for (const auto& [type, pack] :
       {std::pair(ShopItemType::Gem, "pack_basic"), {ShopItemType::Gold, "pack_welcome"}}) {
    JumpStoreDialog::ShowDialog(type, 300);
    EXPECT_EQ(person.Read("OfferTipDialog/offer/packName"), LanguageHelper::Text(pack));
    Picture("shop-short-pack");
  }
  const int coins = Count(kCoinKey);
  // The dialog of the loop's last turn is still open, the one for coins, so this buys the welcome
  // pack. Its place is then taken by the next pack that fits, the pass.
  Tap("OfferTipDialog/offer/price");
  Tap("ConfirmBuyDialog/price");
  test.Play(1);
  EXPECT_EQ(Count(kCoinKey), coins + Work(10));
  EXPECT_EQ(person.Read("OfferTipDialog/offer/packName"), LanguageHelper::Text("pack_pass"));
}

TEST_F(ShopTest, ADailyItemSellsOutAndIsBackTomorrow) {
  OpenShop(2);
  // A copy, not a reference: the slot in the shop changes with each purchase, while the limit,
  // price and item are needed until the end.
  const ws::GemShopItem first = Shop().GemShopItems.at(0);
  for (int i = 0; i < first.limit(); ++i) {
    Tap("goods/0/price");
    Tap("OnSureGemStoreDialog/price");
  }
  Picture("shop-daily");
  EXPECT_EQ(Count(kDiamondKey), 200 - first.limit() * first.price());
  // Asks the server itself, since a sold-out button on the client alone would prove nothing about
  // a request sent without it.
  EXPECT_TRUE(Refuses("shop.daily.gem", ws::GemShopReq({.itemid = first.item().itemid()})));
  Skip(server::kDay);
  EXPECT_EQ(Shop().GemShopItems.at(0).buynum(), 0);
}

TEST_F(ShopTest, NobodyPaysForWhatHasLeftTheShelfAtMidnight) {
  OpenShop(2);
  Tap("goods/1/price");
  const auto offered = [] { return Shop().GemShopItems.at(1).item().itemid(); };
  // Tomorrow's shelf may happen to hold the same item, and then the question rightly stays open.
  // So days are skipped until the item differs, and only then must the question be gone.
  for (const int asked = offered(); offered() == asked;) {
    EXPECT_TRUE(person.Sees("OnSureGemStoreDialog"));
    Skip(server::kDay);
  }
  EXPECT_FALSE(person.Sees("OnSureGemStoreDialog"));
}

TEST_F(ShopTest, APackOfManyThingsHasRoomForAllAndTellsWhatTheyAre) {
  const auto& packs = Shop().GiftPackageInfos;
  // Points into the shop's own list, so nothing may replace that list before the last name has
  // been compared. The test opens the question but doesn't buy.
  const auto largest =
      std::ranges::max_element(packs, {}, [](const auto& pack) { return pack.itemlist_size(); });
  OpenShop(0);
  Picture("shop-packs");
  Have(kCoinKey, 20000);
  AskAndBuy(*largest, *person.Find("RechargeStoreDialog"));
  Picture("shop-pack-many");
  for (int i = 0; i < largest->itemlist_size(); ++i) {
    ASSERT_TRUE(person.Tap(fmt::format("ConfirmBuyDialog/contents/{}/about", i)));
    test.Play(0.5);
    EXPECT_EQ(person.Read("PassRewardBubble/nameText"),
              ItemInfo::GetNameByUnitId(largest->itemlist(i).itemid()).Str());
    person.TapAt({640, 250});
    test.Play(0.5);
  }
}

TEST_F(ShopTest, AFreeChestAndFivePaidOnesBringCards) {
  const int cards = Count(kNpcCardKey);
  OpenShop(1);
  Picture("shop-chests");
  Tap("freeChest/price");
  Tap("ChestCardDialog/exitBtn");
  EXPECT_FALSE(person.Sees("chestBadge"));
  Tap("paidChest/price");
  Picture("shop-chest-question");
  Tap("OnSureChestDialog/multiple");
  ASSERT_TRUE(person.WaitFor("ChestCardDialog/exitBtn"));
  Picture("shop-cards");
  // The free chest costs nothing and the five paid ones 50 gems together, so 150 of the 200 are
  // left.
  EXPECT_EQ(Count(kDiamondKey), 150);
  EXPECT_GE(Count(kNpcCardKey), cards + 12);

  // Two is neither the single nor the fivefold purchase that the question offers. Minus one must
  // not turn a price into a gift.
  for (const auto& [chest, num] : {std::pair(1, 1), {2, 2}, {2, -1}, {3, 1}}) {
    EXPECT_TRUE(Refuses("npc.chest.open", ws::NPCChestReq({.chestid = chest, .num = num})))
        << num << " of " << chest;
  }
}

TEST_F(ShopTest, AChestWhoseCardsAreLateIsBoughtOnce) {
  test.critic.Expect("Chest Animation time out");
  OpenShop(1);
  // The answer takes longer than the opening window waits. After five seconds the window has given
  // up and the shop can be tapped again while the cards are still on their way. A second tap must
  // not open the question, or the chest could be paid for twice.
  test.web.faults.delay = 6;
  Tap("paidChest/price");
  Tap("OnSureChestDialog/single");
  test.Play(5);
  EXPECT_FALSE(person.Sees("ChestOpeningDialog"));
  person.Tap("paidChest/price");
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("OnSureChestDialog"));
  EXPECT_TRUE(person.WaitFor("ChestCardDialog", 15));
}

TEST_F(ShopTest, CardsThatComeLateAreStillShown) {
  test.critic.Expect("Chest Animation time out");
  // Opened without any request, so no cards can come and the window runs into its time limit. The
  // chest is asked for only afterwards, which shows that its cards don't need the opening window.
  UI::Show<ChestOpeningDialog>({});
  test.Play(5);
  EXPECT_FALSE(person.Sees("ChestOpeningDialog"));
  Shop().SendNpcChestReqToSever(ChestId::FreeChest, 1);
  EXPECT_TRUE(person.WaitFor("ChestCardDialog"));
}

TEST_F(ShopTest, CardsOfTwoChestsThatComeWhileThePlayerIsBusyAreShownOneAfterTheOther) {
  for (int chest = 0; chest < 2; ++chest) Shop().SendNpcChestReqToSever(ChestId::PaidChest, 1);
  // With the mail open the cards have to wait. Both answers have four seconds to arrive, and
  // neither may lay its window over the player's.
  Tap("mailBtn");
  test.Play(4);
  EXPECT_FALSE(person.Sees("ChestCardDialog"));
  person.PressBack();
  test.Play(5);
  // Each turn closes one window and waits for the next. If the second cards replaced the first or
  // were dropped, the second turn would fail.
  for (int chest = 0; chest < 2; ++chest) {
    ASSERT_TRUE(person.WaitFor("ChestCardDialog/exitBtn")) << chest;
    Tap("ChestCardDialog/exitBtn");
  }
}

TEST_F(ShopTest, NoSecondRowCountsTheMoneyBehindItButGoodsAreCounted) {
  const auto isSeen = [](const ResourceBarKind& kind) {
    const Object& bar = *Run::Get<ResourceAnimController>().GetResourceBar(kind)->object;
    // A hidden bar may still be active and merely faded out, so being active alone doesn't count
    // as seen.
    return bar.Active() && !engine::IsFaded(bar);
  };
  EXPECT_TRUE(isSeen(ResourceNumberBarType::CoinBar));
  OpenShop(3);
  EXPECT_FALSE(isSeen(ResourceNumberBarType::CoinBar));
  // Both arrive in one call, so the same gift must leave the coins' bar hidden and bring up the
  // silo's. The shop shows the player's money itself.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kCoinKey, 30}, {kWheat, 1}}, .addData = AddData::Done, .startPos = {300, 300}});
  test.Play(0.3);
  EXPECT_FALSE(isSeen(ResourceNumberBarType::CoinBar));
  EXPECT_TRUE(isSeen(ResourceSidebarType::SiloBar));
  test.Play(3);
  Tap("RechargeStoreDialog/CloseButton");
  EXPECT_TRUE(isSeen(ResourceNumberBarType::CoinBar));
}

TEST_F(ShopTest, RefusedPurchasesLeaveEverythingAsItWas) {
  Lack(ws::ReportActionTypeUnlockMap);
  // Taken after the offer has come, so that the offer itself is no difference. Whatever the client
  // changes ahead of the answers must be put back when they turn out to be refusals.
  const std::string before = OfClient();
  for (const char* event : {"friend.gift.buy", "shop.daily.gem", "npc.chest.open"})
    test.server.game.refused[event] = NetWorkErrorCode::BuyError;
  Tap("TimingGiftPack/price");
  Tap("SlotExpansionDialog/ok");
  test.Play(2);
  OpenShop(2);
  Tap("goods/0/price");
  Tap("OnSureGemStoreDialog/price");
  test.Play(2);
  Tap("RechargeStoreDialog/tabs/1");
  Tap("paidChest/price");
  Tap("OnSureChestDialog/single");
  test.Play(3);
  EXPECT_EQ(OfClient(), before);
}

TEST_F(ShopTest, APurchaseOverACutLineIsPaidAtMostOnce) {
  OpenShop(2);
  Tap("goods/0/price");
  test.Play(0.5);
  test.web.Cut();
  person.Tap("OnSureGemStoreDialog/price");
  // Whether the game asks the player to reconnect depends on how it notices the cut, so both
  // courses are accepted. The purchase may have been lost or carried out.
  if (person.WaitFor("ReConnectDialog", 3)) Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  const ws::GemShopItem& slot = Shop().GemShopItems.at(0);
  EXPECT_LE(slot.buynum(), 1);
  // Ties the gems to the count: none bought leaves 200, one bought leaves 200 less one price. A
  // price paid without goods, or goods without a price, fails.
  EXPECT_EQ(Count(kDiamondKey), 200 - slot.buynum() * slot.price());
}

TEST_F(ShopTest, AShortageBringsAnOfferThatIsBoughtAndEnds) {
  Lack(ws::ReportActionTypeStoreLevelUp);
  Picture("shop-offer");
  Tap("TimingGiftPack/price");
  Tap("SlotExpansionDialog/ok");
  EXPECT_EQ(Count(kDiamondKey), 180);
  Lack(ws::ReportActionTypeStoreLevelUp);
  EXPECT_FALSE(person.Sees("TimingGiftPackListDialog")) << "it isn't offered anew";
  Picture("shop-home");
  Lack(ws::ReportActionTypeBuild);
  person.PressBack();
  Lack(ws::ReportActionTypeBuild);
  Picture("shop-offer-pair");
  person.PressBack();
  const auto isOfferedToBuilders = [this] {
    // Asks for 50 more than the player has, so that material is missing however much they own. The
    // popup is closed again, which lets the check be repeated.
    MissingResources::MissingResourcesJump(kMaterialCoinKey, Count(kMaterialCoinKey) + 50);
    test.Play(1);
    const bool isOffered = person.Sees("OrderMaterialPopup/giftItem");
    person.PressBack();
    return isOffered;
  };
  // An offer lasts four hours, and this stops a minute short of its end.
  Skip(4 * server::kHour - 60);
  EXPECT_TRUE(isOfferedToBuilders());
  // Moves the clock without playing on. The few seconds that the taps have taken since the offer
  // came put this past its end, so the popup has to go by the time and not wait for a message.
  test.clock.Step(60);
  EXPECT_FALSE(isOfferedToBuilders()) << "it is over, whoever else has noticed";
  EXPECT_FALSE(person.Sees("giftBtn"));
  ws::PurchaseReq request;
  for (const int goods : {7006, 1001, 0}) {
    request.set_goodsid(goods);
    EXPECT_TRUE(Refuses("friend.gift.buy", request)) << goods;
  }
}

TEST_F(ShopTest, WhatIsMissingIsBoughtAtOnceButGemsComeFromTheShop) {
  int bought = 0;
  const int wheat = Count(kWheat);
  MissingResources::CommonVerifyResources({{kWheat, 2}}, [&] { ++bought; });
  test.Play(1);
  Tap("OrderMaterialPopup/buy");
  test.Play(1);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(Count(kWheat), wheat + 2);
  EXPECT_FALSE(person.Sees("OrderMaterialPopup"));

  // Gems among the missing things send the player to the offers instead of the quick purchase. The
  // callback must not run, so the count stays at 1.
  MissingResources::CommonVerifyResources({{kWheat, 2}, {kDiamondKey, 30}}, [&] { ++bought; });
  test.Play(1);
  EXPECT_TRUE(person.Sees("OfferTipDialog"));
  EXPECT_EQ(bought, 1);
}

TEST_F(ShopTest, ThePassIsBoughtWithGemsOnce) {
  OpenShop(3);
  Picture("shop-currencies");
  Tap("RechargeStoreDialog/tabs/0");
  Picture("shop-packs");
  // The pass stands first among the packs and opens a window of its own before the usual question.
  Tap("packs/0/price");
  Picture("shop-pass");
  Tap("costButton");
  Tap("ConfirmBuyDialog/price");
  // The pass costs 150 of the 200 gems.
  EXPECT_EQ(Count(kDiamondKey), 50);
  Picture("shop-pass-bought");
  Tap("CloverChestAnimDialog/exitBtn");
  EXPECT_FALSE(person.Sees("ShopGoldenPassDialog"));
  EXPECT_TRUE(person.Sees("GoldenPassDialog/rewardPanel/levels/0")) << "what the ticket has opened";
  Picture("shop-pass-opened");
  Tap("GoldenPassDialog/CloseButton");
  // The sold pass has left the list, so the next pack has moved up to the first place.
  EXPECT_EQ(person.Read("packs/0/packName"), "Welcome pack");
}

TEST(ShopLevelTest, TheTicketIsSoldOnceItsPassIsOpen) {
  struct Shopper : Farm {
    explicit Shopper(int level) : Farm(Level{level}) {}
    bool SeesTicket() {
      for (const char* path : {"newShopBtn", "RechargeStoreDialog/tabs/0", "packs/0/price"}) Tap(path);
      return person.Sees("ShopGoldenPassDialog");
    }
  };
  // Each Shopper is a temporary with a farm of its own, gone at the end of its statement. So the
  // two games don't exist at the same time.
  EXPECT_FALSE(Shopper(11).SeesTicket());
  EXPECT_TRUE(Shopper(12).SeesTicket());
}

TEST_F(ShopTest, NothingIsOfferedThatCantBeHad) {
  const RechargeStoreModule& shop = Shop();
  for (const ws::GiftPackageInfo& pack : shop.GiftPackageInfos) EXPECT_FALSE(CostsMoney(pack)) << pack.key();
  for (const CurrencyOffer& offer : CurrencyOffer::All()) EXPECT_FALSE(offer.CostsMoney()) << offer.sku;

  Have(kCoinKey, 3000);
  const int hammer = shop.GetGiftPackageInfoByKey("common_0")->itemlist(0).itemid(), hammers = Count(hammer);
  OpenShop(0);
  Tap("packs/2/price");
  Picture("shop-pack-question");
  Tap("ConfirmBuyDialog/price");
  test.Play(1);
  // Twenty minutes' coins are paid for three hammers. The pack keeps its place after the sale and
  // shows that it was bought in place of its price, until a week later it can be had again.
  EXPECT_EQ(std::pair(Count(kCoinKey), Count(hammer)), std::pair(3000 - Work(20), hammers + 3));
  EXPECT_EQ(person.Read("packs/2/price"), LanguageHelper::Text("pack_purchased"));
  Picture("shop-pack-bought");
  Skip(7 * server::kDay);
  EXPECT_EQ(person.Read("packs/2/price"), std::to_string(Work(20)));
}

TEST_F(ShopTest, APriceThatWasSeenStaysForTheDay) {
  const RechargeStoreModule& shop = Shop();
  const auto price = [&] { return shop.GetGiftPackageInfoByKey("common_0")->cost().itemcnt(); };
  const int seen = price();
  // Exactly the price that was seen: were the server to ask for the higher one of the new level,
  // the coins wouldn't suffice.
  Have(kCoinKey, seen);
  test.server.realm.Do([&] { server::GiveReward(ServerPlayer(), kLevelKey, 1); });
  Shop().SendBuyGiftBagReq(*shop.GetGiftPackageInfoByKey("common_0"));  // before the game hears of the level
  test.Play(1);
  EXPECT_EQ(Count(kCoinKey), 0);
  EXPECT_EQ(price(), seen);
  Skip(server::kDay);
  // From the next day on the price follows the new level.
  EXPECT_GT(price(), seen);
}

TEST_F(ShopTest, ABoughtPackEmptiesItselfBeforeItLeaves) {
  // Looks the picture up anew at each call, because another pack takes this place during the test.
  const auto picture = [this] { return person.Find("packs/1/packImage")->Get<engine::Image>()->sprite; };
  OpenShop(0);
  ASSERT_EQ(person.Read("packs/1/packName"), "Welcome pack");
  const std::string coins = person.Read("RechargeStoreDialog/goldText");
  ASSERT_TRUE(person.Tap("packs/1/price"));
  person.Wait(1);
  ASSERT_TRUE(person.Tap("ConfirmBuyDialog/price"));
  // Short waits on purpose: the pack has to be caught opened but not yet gone, and the coins still
  // in flight.
  person.Wait(0.6);
  EXPECT_EQ(person.Read("packs/1/packName"), "Welcome pack");
  EXPECT_EQ(picture(), OpenedIcon("pack_welcome"));
  EXPECT_EQ(person.Read("RechargeStoreDialog/goldText"), coins) << "they are yet to land";
  (void)person.Tap("packs/1/price");
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("ConfirmBuyDialog")) << "it is sold";
  person.Wait(5);
  // By now the sold pack has left and the next one has moved into its place.
  EXPECT_EQ(person.Read("packs/1/packName"), LanguageHelper::Text("pack_basic"));
  EXPECT_EQ(picture(), "pack_basic");
  EXPECT_EQ(person.Read("RechargeStoreDialog/goldText"), std::to_string(Count(kCoinKey)));
}

TEST_F(ShopTest, APackIsWorthWhatItSays) {
  // The first exchange sells ten minutes' coins, and its price in gems sets what a coin is worth:
  // n coins count as n times that price, divided by Work(10).
  const ExchangeConfData coins = Prices::GetExchangeConfDatas().front();
  const auto inGems = [&](const ws::CommonItemInfo& item) {
    if (item.itemid() == kDiamondKey) return double(item.itemcnt());
    if (item.itemid() == kCoinKey) return double(item.itemcnt()) * coins.CostItem()->num / Work(10);
    // A price of zero means that there is no common price for the item, and its cost in gems is
    // taken instead.
    if (const int price = Prices::GetCommonPrice(item.itemid(), item.itemcnt()).num) return double(price);
    return double(Prices::GetItemDiamondCost({{item.itemid(), item.itemcnt()}}).num);
  };
  // The catalogue is declared in the loop's head so that it outlives the loop. A list taken from a
  // temporary would be gone before the first pack.
  for (const ws::PushGiftPackage catalogue = server::Catalogue(ServerPlayer());
       const ws::GiftPackageInfo& pack : catalogue.giftpackagelist()) {
    // Zero means that the pack makes no claim, so there is nothing to check.
    if (pack.preferentialmultiple() == 0) continue;
    double worth = 0;
    for (const ws::CommonItemInfo& item : pack.itemlist()) worth += inGems(item);
    // The claim is in percent, cut down to full tens. Things worth 57 gems for a price of 20 make
    // 2.85, then 28.5, cut to 28, and so 280.
    EXPECT_EQ(int(worth / inGems(pack.cost()) * 10) * 10, pack.preferentialmultiple()) << pack.key();
  }
}

// Cards, crystals and tokens aren't for sale: each leads to where players get more of them.
TEST_F(ShopTest, WhoLacksWhatNobodySellsIsLedToIt) {
  const std::pair<int, const char*> places[] = {{kNpcCardKey, "RechargeStoreDialog/freeChest"},
                                                {kCrystalKey, "DragonGiftDialog"},
                                                {kNpcCurrency1Key, "ResourceWheelUI"}};
  for (const auto& [item, place] : places) {
    MissingResources::GoToSource(item);
    EXPECT_TRUE(person.WaitFor(place)) << place;
  }
}

TEST_F(ShopTest, APackIsSoldOutBeforeTheServerSaysSo) {
  const ws::GiftPackageInfo* pass = Shop().GetGiftPackageInfoByKey(kPassPack);
  ASSERT_TRUE(pass && !IsSoldOut(*pass));
  Shop().SendBuyGiftBagReq(*pass);
  // Nothing is played after the request, so no answer can have come: the client marks the pack
  // itself. The pointer leads into the shop's list and shows the change at once.
  EXPECT_TRUE(IsSoldOut(*pass));
}

TEST_F(ShopTest, APackThatIsSoldOutIsNotBoughtAgainBeforeTheAnswer) {
  const std::string price = "packs/2/price";  // the farmer's pack, sold once in some days
  Have(kCoinKey, 5000);
  OpenShop(0);
  test.web.faults.delay = 6;
  Tap(price);
  Tap("ConfirmBuyDialog/price");
  test.Play(1);
  // Read before the delayed answer, yet equal to the coins at the end. So the price is taken when
  // the request is sent, and the answer must not take it a second time.
  const int coins = Count(kCoinKey);
  person.Tap(price);
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("ConfirmBuyDialog"));
  test.web.faults = {};
  test.Play(15);
  EXPECT_EQ(Count(kCoinKey), coins);
}

TEST_F(ShopTest, WhoHasSpentThePriceSinceTheQuestionGetsNothing) {
  Have(kCoinKey, 5000);
  OpenShop(0);
  Tap("packs/2/price");
  // The question was asked while the coins were there, so the price has to be checked again when
  // it is confirmed. A client that handed out the pack anyway would differ from the server.
  Have(kCoinKey, 0);
  Tap("ConfirmBuyDialog/price");
  EXPECT_EQ(Differences(), "");
}

TEST_F(ShopTest, TheDailyGiftGreetsOnceAndAllThatIsFreeIsTakenTogether) {
  // The fixture marks the player as greeted, which would keep the gift closed.
  GameManager::LocalDataModule().DeleteUserLocalData(RechargeStoreModule::kGreetedKey);
  const int gems = Count(kDiamondKey);
  Shop().ShowDialog();
  Picture("daily-gift");
  const auto* second = person.Find("steps/1")->Get<DragonGiftItem>();
  EXPECT_EQ(second->look->CurrentStateName(), "Included") << "a lock on what the first tap brings";
  Picture("shop-gift-waiting");
  EXPECT_FALSE(person.Sees("steps/1/draw")) << "a button that takes nothing";
  // The second step can't be taken ahead of the first. The first one's button then brings both,
  // which is why no step is left afterwards.
  Tap("steps/1/card");
  EXPECT_EQ(Count(kDiamondKey), gems) << "not before the first";
  Tap("steps/0/draw");
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  Picture("shop-gift");
  Tap("CloverChestAnimDialog/exitBtn");
  EXPECT_TRUE(person.WaitUntil([&] { return !person.Sees("CloverChestAnimDialog"); }));
  EXPECT_GT(Count(kDiamondKey), gems);
  EXPECT_EQ(GameManager::ProgDataModule().GetCanRewardIndex(ProgKey::dragon), 0) << "no step is left";
  EXPECT_FALSE(person.Sees("DragonGiftDialog")) << "a window that nobody needs any more";
  // Takes the mark away again, so that the window stays closed because nothing is left to take and
  // not because the player was greeted.
  GameManager::LocalDataModule().DeleteUserLocalData(RechargeStoreModule::kGreetedKey);
  Shop().ShowDialog();
  EXPECT_FALSE(person.Sees("DragonGiftDialog"));
}

TEST_F(ShopTest, ThreeStarsAskWhatCouldBeBetter) {
  test.server.realm.Do([&] {
    // The fixture has marked the rating as asked. That has to be undone before the deed, which is
    // what brings up the question.
    ServerPlayer().Edit<server::Rating>().wasAsked = false;
    server::Did(ServerPlayer(), {server::Verb::Earned, kLevelKey});
  });
  ASSERT_TRUE(person.WaitFor("EvaluateDialog"));
  test.Play(1);
  EXPECT_TRUE(person.Drag("EvaluateDialog/stars/0", "EvaluateDialog/stars/4"));
  EXPECT_EQ(person.Read("EvaluateDialog/description"), LanguageHelper::Text("guided_evaluation_thanks_we"));
  // Stars count from 0, so this is the third, and the server notes 3. It also replaces the five
  // stars of the drag.
  Tap("EvaluateDialog/stars/2");
  Picture("shop-rating");
  Tap("EvaluateDialog/review");
  // Sending without any text must leave the window open, or there would be no input to type into
  // next.
  Tap("FeedbackDialog/send");
  ASSERT_TRUE(person.Type("FeedbackDialog/input", "More ducks"));
  Picture("shop-feedback");
  Tap("FeedbackDialog/send");
  EXPECT_TRUE(person.WaitFor("ThankYouDialog"));
  const server::Rating& rating = ServerPlayer().Get<server::Rating>();
  EXPECT_EQ(std::pair(rating.stars, rating.text), std::pair(3, std::string("More ducks")));
}

TEST_F(MoneyTest, MoneyIsNeverTaken) {
  const std::string before = OfClient();
  // The cheapest of the goods that the set-up has added, at 0.99.
  const CurrencyOffer crystals = CurrencyOffer::All().front();
  UI::Show<BuyCrystalDialog>(crystals);
  Picture("shop-crystals");
  EXPECT_EQ(person.Read("BuyCrystalDialog/price"), "$0.99");
  Tap("BuyCrystalDialog/price");
  EXPECT_EQ(person.Read("layoutRect/textDescrip"), LanguageHelper::Text("shop_no_store"));
  Tap("BuyCrystalDialog/CloseButton");
  EXPECT_EQ(OfClient(), before);
}

TEST_F(ShopTest, TheFreeChestOpensAfterAQuestion) {
  UI::Show<BuyFreeChestDialog>();
  Picture("shop-free-chest");
  Tap("BuyFreeChestDialog/confirm");
  Tap("ChestCardDialog/exitBtn");
  // The free chest was the last thing in the shop that called for attention.
  EXPECT_EQ(Shop().GetShopRedPointCount(), 0);
}

TEST_F(ShopTest, WhatAPurchaseHasBroughtIsOnlyShown) {
  const std::string before = OfClient();
  // Shown twice, but a single tap has to clear it. The window tells what has been given already,
  // so it must not add the coins and gems again.
  for (int i = 0; i < 2; ++i) PayRewardDialog::ShowDialog({{kCoinKey, 50}, {kDiamondKey, 3}}, "Fine");
  Picture("shop-reward");
  EXPECT_EQ(person.Read("PayRewardDialog/confirm"), "Fine");
  Tap("PayRewardDialog/confirm");
  test.Play(3);
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen()) << "it opened twice";
  EXPECT_EQ(OfClient(), before);
}

TEST_F(ShopTest, PromptsLeadToTheRightPage) {
  // Needs an open shop, since it reads the page from the dialog itself. So the test first asserts
  // that there is one.
  const auto page = [] { return RechargeStoreDialog::Get()->dialogContext.page; };
  UI::Show<ShopPanelDialog>();
  Tap("ShopPanelDialog/CloseButton");
  LackCoinDialog::ShowDialog(300);
  Picture("shop-lack-coins");
  EXPECT_NE(person.Read("LackCoinDialog/description").find("300"), std::string::npos);
  Tap("LackCoinDialog/confirm");
  ASSERT_TRUE(RechargeStoreDialog::Get());
  EXPECT_EQ(page(), ShopPage::Resource);

  JumpStoreDialog::ShowDialog(ShopItemType::NpcDevelop, 1);
  Picture("shop-lack-cards");
  Tap("JumpStoreDialog/confirm");
  EXPECT_EQ(page(), ShopPage::Expert);
  JumpStoreDialog::ShowDialog(ShopItemType::Gold, 1, false, true);
  Tap("JumpStoreDialog/confirm");
  EXPECT_EQ(page(), ShopPage::Resource);
  JumpStoreDialog::ShowDialog(ShopItemType::Crystal, 7);
  Picture("shop-lack-crystals");
  EXPECT_NE(person.Read("JumpStoreDialog/description").find("7"), std::string::npos);
  Tap("JumpStoreDialog/confirm");
  EXPECT_TRUE(person.Sees("DragonGiftDialog"));
  GameManager::UIModule().CloseAllDialogs();

  // With the pass open, the prompt for gems must bring the offers and leave the shop closed.
  UI::Show<GoldenPassDialog>({.OpenShop = true});
  JumpStoreDialog::ShowDialog(ShopItemType::Gem, 1, false, true);
  Tap("JumpStoreDialog/confirm");
  EXPECT_TRUE(person.Sees("OfferTipDialog"));
  EXPECT_FALSE(RechargeStoreDialog::Get()) << "the pass leads there only when the player closes it";
}

TEST_F(ShopTest, AnIdleWindowLaysNothingOutAgain) {
  for (int tab = 0; tab < 4; ++tab) {
    // The shop is opened once, and after that only the tabs are switched, since the button on the
    // home screen lies behind the window.
    tab == 0 ? OpenShop(tab) : Tap(fmt::format("RechargeStoreDialog/tabs/{}", tab));
    // Gives the page time to settle, because a layout still at work would rightly move the boxes
    // back.
    test.Play(1);
    // Moves every box that a layout places. A layout that ran again would put them back.
    std::vector<std::pair<Box*, Vec2>> moved;
    for (const Layout* layout : RechargeStoreDialog::Get()->object->GetAllInChildren<Layout>()) {
      for (const Ref<Object>& child : layout->object->Children()) {
        Box* box = Box::Of(child.Get());
        box->SetPosition(box->Position() + Vec2(3, 0));
        // Reads the position back after the move, so that the comparison holds even if the box
        // rounds what it is given.
        moved.emplace_back(box, box->Position());
      }
    }
    EXPECT_FALSE(moved.empty());
    test.Play(0.5);
    // The boxes are kept as plain pointers, which holds as long as an idle page doesn't rebuild
    // its children within this half second.
    for (const auto& [box, position] : moved) EXPECT_EQ(box->Position(), position) << box->object->name;
  }
}

}  // namespace
}  // namespace game
