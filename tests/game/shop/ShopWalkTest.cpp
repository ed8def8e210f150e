// A day of spending, by real touches: coins for a house, the goods of the day, chests of cards, an offer and
// a rating. The server refuses something, the line breaks, and the game is started again.
#include "engine/core/SettingsStore.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/Worth.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/UIModule.h"
#include "server/Deeds.h"
#include "server/features/Shop.h"
#include "tests/game/scene/Evening.h"

namespace game {
namespace {

constexpr int kGems = 400;

// Makes a player who has come far enough for everything that the shop brings up by itself, and hasn't seen
// any of that.
void Prepare(server::Player& player) {
  constexpr int kLevel = 10;
  while (server::CountItem(player, kLevelKey) < kLevel) server::GiveItems(player, {{kExpKey, 500}});
  server::GiveItems(player, {{kDiamondKey, kGems - server::CountItem(player, kDiamondKey)}});
  player.Edit<server::TimedOffers>().quietUntil = 0;
  engine::Run::Get<engine::SettingsStore>().SetInt(
      fmt::format("{}{}", RechargeStoreModule::kGreetedKey, player.id), 0);
}

class ShopWalkTest : public EveningTest {
 protected:
  static RechargeStoreModule& Shop() { return GameManager::RechargeStoreModule(); }
  static int Gems() { return Evening::Count(kDiamondKey); }
  // Waits for the shop's greeting. Other greetings may come first.
  static bool IsGreeted(Evening& day) {
    for (int window = 0; window < 4; ++window) {
      if (day.person.WaitFor("DragonGiftDialog", 3)) return true;
      GameManager::UIModule().CloseAllDialogs();
    }
    return false;
  }

  // --- The chapters of a day ---

  static void BuyCoinsForAHouse(Evening& day) {
    day.test.server.realm.Do([&] {
      server::PayItems(day.ServerPlayer(), {{kCoinKey, server::CountItem(day.ServerPlayer(), kCoinKey)}});
    });
    const int gems = Gems();
    day.Tap("craftBtn");
    day.Tap("BuildStoreDialog/groups/1");
    day.Tap("BuildStoreDialog/tabs/4");
    day.Tap("BuildStoreDialog/rows/0/back", 2);
    day.Tap("BuildEdit/confirmButton");
    day.Tap("OfferTipDialog/rows/1/price");
    day.Tap("OnSureBuyAssetDialog/price", 3);
    const int bought = 10 * GivenAMinute(GameManager::PlayerData().Level());
    EXPECT_EQ(Evening::Count(kCoinKey), bought);
    day.Tap("BuildEdit/confirmButton", 2);
    EXPECT_LT(Evening::Count(kCoinKey), bought) << "the house is being built";
    EXPECT_EQ(gems - Gems(), 10);
  }

  // Buys once while the server refuses, then until the goods are sold out.
  static void BuyGoodsOfTheDay(Evening& day) {
    const int gems = Gems();
    day.Tap("newShopBtn");
    day.Tap("RechargeStoreDialog/tabs/2");
    const ws::GemShopItem goods = Shop().GemShopItems.at(0);
    day.Tap("goods/0/price");
    day.TapWhileRefused("shop.daily.gem", "OnSureGemStoreDialog/price");
    EXPECT_EQ(Gems(), gems);
    if (!day.person.Sees("RechargeStoreDialog")) {
      day.Tap("newShopBtn");
      day.Tap("RechargeStoreDialog/tabs/2");
    }
    for (int i = 0; i < goods.limit(); ++i) {
      day.Tap("goods/0/price");
      day.Tap("OnSureGemStoreDialog/price");
    }
    EXPECT_EQ(gems - Gems(), goods.limit() * goods.price());
  }

  // Opens the free chest, and buys five others while the connection breaks.
  static void OpenChests(Evening& day) {
    day.Tap("RechargeStoreDialog/tabs/1");
    day.Tap("freeChest/price");
    day.Tap("ChestCardDialog/exitBtn");
    const int gems = Gems(), cards = Evening::Count(kNpcCardKey);
    day.Tap("paidChest/price");
    day.TapWhileTheLineBreaks("OnSureChestDialog/multiple");
    GameManager::UIModule().CloseAllDialogs();
    const int opened = Shop().GetNPCChestLimitByChestId(ChestId::PaidChest)->buynum();
    EXPECT_TRUE(opened == 0 || opened == kManyChests) << opened;
    EXPECT_EQ(gems - Gems(), opened * 10);
    EXPECT_EQ(Evening::Count(kNpcCardKey) > cards, opened > 0);
  }

  // The offer comes when a store is full and can't be enlarged.
  static void TakeTimedOffer(Evening& day) {
    const int gems = Gems();
    const StashModule& stores = GameManager::StashModule();
    const int room = stores.GetCurLevelMaxCapacity(StashType::Crop) -
                     GameManager::PlayerData().GetNewProductNum(StashType::Crop);
    day.test.server.realm.Do([&] {
      server::Player& player = day.ServerPlayer();
      for (const ItemConf& tool : stores.GetUpgradeCost(StashType::Crop))
        server::PayItems(player, {{tool.id, server::CountItem(player, tool.id)}});
      server::GiveItems(player, {{kWheat, room}});
    });
    day.SowAndHarvest();
    day.test.Play(4);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    day.Tap("giftBtn");
    day.Tap("TimingGiftPack/price");
    day.Tap("SlotExpansionDialog/ok", 3);
    EXPECT_EQ(gems - Gems(), 20);
    GameManager::UIModule().CloseAllDialogs();  // there is another offer
    day.test.Play(2);
  }

  static void RateTheGame(Evening& day) {
    day.test.server.realm.Do([&] {
      day.ServerPlayer().Edit<server::Rating>().wasAsked = false;
      server::Did(day.ServerPlayer(), {server::Verb::Earned, kLevelKey});
    });
    day.Tap("EvaluateDialog/stars/2");
    day.Tap("EvaluateDialog/review");
    EXPECT_TRUE(day.person.Type("FeedbackDialog/input", "More ducks"));
    day.Tap("FeedbackDialog/send");
    EXPECT_EQ(day.ServerPlayer().Get<server::Rating>().text, "More ducks");
  }

  const double start = 1'700'000'000;  // in the evening
};

TEST_F(ShopWalkTest, ADayOfSpendingAndTheNext) {
  {
    Evening day(folder, start, Prepare);
    ASSERT_TRUE(IsGreeted(day));
    day.Tap("DragonGiftDialog/steps/0/draw", 2);
    day.Tap("CloverChestAnimDialog/exitBtn", 2);

    BuyCoinsForAHouse(day);
    BuyGoodsOfTheDay(day);
    OpenChests(day);
    EXPECT_EQ(day.Differences(), "");
    TakeTimedOffer(day);
    RateTheGame(day);
    EXPECT_EQ(day.Differences(), "");
  }
  {
    Evening later(folder, start + server::kHour);
    EXPECT_FALSE(IsGreeted(later)) << "once a day";
    EXPECT_TRUE(Shop().GemShopItems.at(0).buynum() == Shop().GemShopItems.at(0).limit());
    EXPECT_EQ(Shop().GetShopRedPointCount(), 0);
    EXPECT_EQ(later.Differences(), "");
  }
  Evening tomorrow(folder, start + server::kDay);
  EXPECT_TRUE(IsGreeted(tomorrow));
  EXPECT_EQ(Shop().GemShopItems.at(0).buynum(), 0);
  EXPECT_EQ(Shop().GetShopRedPointCount(), 1);
  EXPECT_EQ(tomorrow.Differences(), "");
}

}  // namespace
}  // namespace game
