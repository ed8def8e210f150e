/*
 * Checks what the build store offers: which rows there are and in what order, what they say about
 * price, level and people, and which badges lead to something new. Most tests change the player on
 * the server or in the client's data, open the store, and read its rows as a person would. Three
 * fixtures differ in how far the game has come: while the island still fills, at level 32, and at
 * the start with a builder's helpers. Rules of the offers are also asked directly, without the
 * dialog.
 */
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/config/ConfigModule.h"
#include "game/map/UserResourceManager.h"
#include "game/map/roads/RoadManager.h"
#include "game/map/store/BeautyWays.h"
#include "game/map/store/BuildOffer.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/Beauty.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/Reconnection.h"
#include "game/shell/time/DateUtil.h"
#include "server/features/Orders.h"
#include "server/features/Rewards.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

constexpr int kCottage = 305, kChickenCoop = 1305, kBush = 50105, kFlowers = 50205;

void SellOnly(int unitId, int64_t from, int64_t to) {
  // No decoration of the content is sold for a time only.
  auto& unit = const_cast<BuildingConfData&>(*BuildingInfo::GetBuildConfById(unitId));
  // Both limits are counted from now: -200 and -100 make a sale that is over, -100 and 100 one
  // that is going on.
  unit.startTime = DateUtil::NewDate() + from;
  unit.endTime = DateUtil::NewDate() + to;
}

class BuildStoreTest : public Builder {
 protected:
  // Asks whether the row's button can be pressed. The row must exist in the open store, as the
  // result of the search is used directly.
  bool IsOffered(int unitId) { return person.Find(Row(unitId, "back"))->Get<Button>()->interactable; }
};

// Starts without playing to the home scene, so that the test can act while buildings are still
// being put up.
struct EarlyBuildStoreTest : testing::Test, protected Farm {};

TEST_F(EarlyBuildStoreTest, CountsWhatDoesNotStandYetWhileTheIslandFills) {
  ASSERT_TRUE(person.WaitFor("craftBtn"));
  ASSERT_TRUE(test.PlayUntil([] { return !engine::Run::Get<BuildDataManager>().constructions.empty(); }));
  // Makes sure that the moment is right: the buildings are known from the data, but the bakery has
  // no object yet. The store must still count it, or it would offer a second one.
  ASSERT_TRUE(GameManager::UserResourceManager().GetConstructionAssets(kBakery).empty());
  BuildStoreDialog::ShowDialog(BuildingType::Factory);
  test.Play(1);
  EXPECT_EQ(person.Read("rows/bakery/number"), "1/1");
}

struct GrownBuildStoreTest : testing::Test, protected Farm {
  // Level 32 is high enough for a wide choice of decorations, while no further homes are open.
  GrownBuildStoreTest() : Farm(Level{32}) { test.PlayToHome(); }
};

TEST_F(GrownBuildStoreTest, WhatBringsTheFairysNextGiftLeadsTheDecorations) {
  test.Play(1);
  const std::vector<BeautyWay> ways = BeautyWay::All();
  ASSERT_GE(ways.size(), 2u) << "there is something to choose";
  // `lacking` is what the score still needs to reach the next step.
  const int beauty = GameManager::UserResourceManager().GetDecorScore(),
            lacking = NextBeauty(beauty) - beauty;
  for (const BeautyWay& way : ways) {
    const int each = UserResourceManager::ScoreOf(way.unitId);
    // Together the two lines say that `count` is the smallest number that is enough. If 25 were
    // lacking and one piece gave 10, it would be 3: 30 reaches the goal and 20 does not.
    EXPECT_GE(each * way.count, lacking) << way.text;
    EXPECT_LT(each * (way.count - 1), lacking) << way.text;
  }
  BuildStoreDialog::ShowDialog(BuildingType::Garnish);
  test.Play(1);
  const auto& rows = GameManager::UIModule().FindDialog<BuildStoreDialog>()->rows;
  // The store can open further down, so it is brought to the top, where the ways have to stand.
  rows->ScrollTo(0);
  test.Play(0.5);
  Album::Add("store-beauty");
  for (int i = 0; i < std::ssize(ways); ++i) {
    // The rows must have the order of `BeautyWay::All`, and the first row after them must carry no
    // hint.
    EXPECT_EQ(rows[i]->Unit(), ways[size_t(i)].unitId);
    EXPECT_TRUE(rows[i]->way->object->Active());
  }
  EXPECT_FALSE(rows[int(ways.size())]->way->object->Active());

  // Once the player has as many as were needed, the same way stays first but speaks of placing
  // them instead of buying.
  GameManager::PlayerData().AddBuildTakeInNum(ways[0].unitId, ways[0].count);
  EXPECT_EQ(BeautyWay::All()[0].text, "beauty_way_own") << "nothing is left to buy";
}

TEST_F(GrownBuildStoreTest, WhatIsNoLongerSoldIsNoWayToTheFairysGift) {
  const auto ways = BeautyWay::All();
  // More than one must be needed: the player gets a single piece below, and some would still have
  // to be bought.
  const auto way = std::ranges::find_if(ways, [](const BeautyWay& one) { return one.count > 1; });
  ASSERT_NE(way, ways.end());
  GameManager::PlayerData().AddBuildTakeInNum(way->unitId, 1);
  SellOnly(way->unitId, -2, -1);
  ASSERT_EQ(BuildOffer(way->unitId).state, BuildOffer::State::Open) << "the player's own can be placed";
  // Owning one keeps the offer open, but the missing ones can't be bought any more, so the
  // decoration mustn't be named as a way.
  EXPECT_EQ(std::ranges::count(BeautyWay::All(), way->unitId, &BeautyWay::unitId), 0);
}

// Whoever has come that far has all the houses and workshops that there can be by then.
TEST_F(GrownBuildStoreTest, ABadgeLeadsToSomethingThatCanBeBuilt) {
  // A badge is worth following only if both hold for the same unit. Something new that is locked,
  // or open but long seen, isn't enough.
  const auto isNewAndOpen = [](int unitId) {
    return NewBuildings().GetUnitIsNewLock(unitId) && BuildOffer(unitId).state == BuildOffer::State::Open;
  };
  test.Play(1);
  int badges = 0;
  using enum BuildingType;
  for (const BuildingType type : {Till, Factory, Special, Community, Tenement, Garnish}) {
    if (!NewBuildings().GetUnitGroupIsNewLock(type)) continue;
    ++badges;
    EXPECT_TRUE(std::ranges::any_of(BuildOffer::Units(type, GarnishType::All), isNewAndOpen)) << int(type);
  }
  // Groups without a badge are skipped above, so this makes sure that at least one was checked.
  EXPECT_GT(badges, 0) << "there are decorations that the player hasn't seen";
  EXPECT_TRUE(person.Sees("craftBtn/redPoint"));
}

TEST_F(GrownBuildStoreTest, PeopleAreNoGoalBeforeThereAreHomesForThem) {
  constexpr int kNextHome = 33;
  // The condition of the test: with a home to build, the bubble would have something else to
  // advise.
  ASSERT_FALSE(BuildOffer::HasOpen(BuildingType::Tenement) || BuildOffer::HasOpen(BuildingType::Community));
  test.Play(1);
  ASSERT_TRUE(person.Tap("ResourceBars/people"));
  test.Play(0.5);
  // The number is 33, one above the level that the fixture starts with.
  EXPECT_EQ(person.Read("PeopleInfoBubble/next"), LanguageHelper::Format("bubble_popu_homes", kNextHome));
}

TEST_F(BuildStoreTest, SaysWhatABuildingWouldDoForOrders) {
  const auto asks = [&](int count) {
    test.server.realm.Do([&] {
      // Every order is changed to ask for wheat alone, and the client is told of each, so no other
      // goods can decide about the hint.
      for (const auto& [id, order] : ServerPlayer().Get<server::Orders>().all) {
        server::Order& asked = server::EditOrder(ServerPlayer(), id);
        asked.goods = {{kWheat, count}};
        server::TellOrder(ServerPlayer(), asked);
      }
      server::GiveItems(ServerPlayer(), {{kWheat, 20}});
    });
    OpenStore(BuildingType::Till);
  };
  // The 20 wheat given with each call cover an order for one, so no hint is due. For 900 they are
  // far too few, and the field says that orders lack its crop.
  asks(1);
  EXPECT_FALSE(person.Sees(Row(kPlowland, "forOrders")));
  asks(900);
  EXPECT_EQ(person.Read(Row(kPlowland, "forOrders")), LanguageHelper::Text("order_lacks_it").Str());
}

// Wild grass and flowers grow right beside it.
TEST_F(BuildStoreTest, EveryDecorationIsLargeEnoughToBeSeen) {
  constexpr float kLeastArea = 0.17f;  // as seen from the side, in cells
  const BuildingConfig& buildings = *GameManager::ConfigModule().newConfigTable.buildingConfigData;
  for (const auto& [unitId, info] : buildings.buildingDetailV2.decorationExtInfo) {
    const std::string model = ItemArt::GetPathByUnitId(unitId);
    // Each variant is measured, as one of them could be too small while the others are not.
    for (int variant = 0; variant < VariantCount(model); ++variant) {
      // The size is turned from world units into cells, the measure of `kLeastArea`.
      const Vec3 size = ModelLibrary::Shape(model, variant).Whole().GetBounds().Size() / UnitsPerCell;
      // The wider side times the height counts: 0.4 by 0.5 cells gives 0.2 and is enough, 0.3 by
      // 0.5 gives 0.15 and isn't.
      EXPECT_GE(std::max(size.x, size.z) * size.y, kLeastArea)
          << fmt::format("{}/{}: {:.2f} wide, {:.2f} high", model, variant, std::max(size.x, size.z), size.y);
    }
  }
}

TEST_F(BuildStoreTest, TabsLeadToEveryKind) {
  ASSERT_TRUE(person.Tap("craftBtn"));
  test.Play(1);
  EXPECT_TRUE(person.Sees(Row(kPlowland, "back"))) << "it opens where something can be built";
  // The steps build on each other: a type of decoration can be tapped only after the group of
  // decorations was opened. Each names a unit whose row must then be in sight.
  const struct {
    const char* tab;
    int shows;
  } kWay[] = {{"tabs/1", kBakery},    {"tabs/2", kCropStash},        {"groups/1", kFarmhouse},
              {"tabs/3", kGrocery},   {"groups/2", RoadEdit::kRoad}, {"garnishTypes/4", kTree},
              {"groups/0", kPlowland}};
  for (const auto& step : kWay) {
    ASSERT_TRUE(person.Tap(step.tab));
    test.Play(0.5);
    EXPECT_TRUE(person.Sees(Row(step.shows, "back"))) << step.tab;
    album.Add(fmt::format("store{}", step.shows));
  }
  ASSERT_TRUE(person.Tap("ResourceBars/diamond"));
  test.Play(1);
  EXPECT_TRUE(person.Tap("RechargeStoreDialog/CloseButton"));
  test.Play(1);
  // The last step led away from the decorations, so their types are hidden, and there is no fifth
  // tab to tap.
  EXPECT_FALSE(person.Tap("tabs/4"));
  EXPECT_FALSE(person.Sees("garnishTypes"));

  OpenStore(BuildingType::Garnish);
  ASSERT_TRUE(person.Tap("garnishTypes/1"));
  // This type lists the decorations that the player owns and hasn't placed, and there are none
  // yet.
  EXPECT_TRUE(person.Sees("BuildStoreDialog/nothing"));

  OpenStore(BuildingType::Special);
  ASSERT_TRUE(person.Tap(Row(kCropStash, "infoButton")));
  test.Play(1);
  album.Add("info");
  EXPECT_EQ(person.Read("StealInfoDialog/descriptionText"), Says("SpecialBuildInfoDesc20505"));
}

TEST_F(BuildStoreTest, RowsTellThePriceOrWhatIsMissing) {
  OpenStore(BuildingType::Tenement);
  EXPECT_EQ(person.Read(Row(kFarmhouse, "number")), "1/3");
  EXPECT_EQ(person.Read(Row(kFarmhouse, "description")), "+5");
  EXPECT_EQ(person.Read(Row(kFarmhouse, "costNumber")), "60");
  EXPECT_EQ(person.Read(Row(kFarmhouse, "time")), DateUtil::Duration(30).Str());
  EXPECT_EQ(person.Read(Row(kCottage, "unlock")), LanguageHelper::Format("building_unlocklevel", 5));
  // A locked row gives the level in place of the price, so that both are never shown together.
  EXPECT_FALSE(IsOffered(kCottage) || person.Sees(Row(kCottage, "costContent")));

  OpenStore(BuildingType::Factory);
  EXPECT_EQ(person.Read(Row(kBakery, "number")), "1/1");
  // One bakery of one stands, so nothing more can be built. That isn't a matter of the level,
  // hence no text about unlocking either.
  EXPECT_FALSE(IsOffered(kBakery) || person.Sees(Row(kBakery, "unlock")) ||
               person.Sees(Row(kBakery, "time")));

  // What is short is red, and a tap says what to do about it.
  Give({{kExpKey, 140}});
  test.server.realm.Do([&] {
    // Pays exactly what the player has, which leaves no coins whatever the start gave.
    server::PayItems(ServerPlayer(), {{kCoinKey, server::CountItem(ServerPlayer(), kCoinKey)}});
  });
  test.Play(0.5);
  OpenStore(BuildingType::Till);
  album.Add("short");
  EXPECT_EQ(person.Read(Row(kChickenCoop, "costNumber")), BuildCosts::Short("80").Str());
  EXPECT_EQ(person.Read(Row(kChickenCoop, "description")),
            LanguageHelper::Format("need1", BuildCosts::Short("10")).Str());
  // The store stays open here, so the row has to follow the coins by itself. The price loses its
  // mark of being short.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kCoinKey, 450}}); });
  test.Play(0.5);
  EXPECT_EQ(person.Read(Row(kChickenCoop, "costNumber")), "80") << "coins that have come are seen at once";
  // Coins are enough by now, but ten people are still missing. The tap must lead to the dialog
  // about people and leave no building in the player's hand.
  ASSERT_TRUE(person.Tap(Row(kChickenCoop, "back")));
  EXPECT_TRUE(person.WaitFor("PeopleConditionDialog"));
  EXPECT_FALSE(Held());

  Give({{kPopulationKey, 10}});
  OpenStore(BuildingType::Till);
  EXPECT_TRUE(IsOffered(kChickenCoop));
  EXPECT_FALSE(person.Sees(Row(kChickenCoop, "description"))) << "there are enough people";
}

TEST_F(BuildStoreTest, WhatIsDrawnCanBeDrawnAsSoonAsItWasChosen) {
  // Moves on by two cells after each round, so that the second kind isn't drawn over the first.
  IVec3 cell = kMeadow;
  for (const int unitId : {RoadEdit::kRoad, RoadEdit::kFloor}) {
    OpenStore(BuildingType::Garnish);
    ASSERT_TRUE(person.Tap(Row(unitId, "back")));
    test.Play(1);
    TapCell(cell);
    EXPECT_TRUE(person.Tap("RoadEdit/buildYes"));
    const Tile* laid = GameManager::RoadManager().floors.Get(cell);
    // No kind was chosen in the editor, so the first one of the unit must already be in hand.
    EXPECT_TRUE(laid && laid->type == RoadEdit::Kinds(unitId).front()) << unitId;
    ASSERT_TRUE(person.Tap("RoadEdit/closeButton"));
    test.Play(1);
    EXPECT_FALSE(GameManager::UIModule().HasFrameOpen())
        << "who came from the store wants nothing else there";
    cell.z += 2;
  }
}

TEST_F(BuildStoreTest, DecorationsOfTheSeasonComeFirstAndPastOnesLast) {
  SellOnly(kTree, -200, -100);
  SellOnly(kFlowers, -100, 100);
  const std::vector<int> units = BuildOffer::Units(BuildingType::Garnish, GarnishType::All);
  // The three that are drawn lead, then come the flowers, whose sale is going on, and then the
  // bush, which is sold at any time.
  EXPECT_EQ(std::vector(units.begin(), units.begin() + 5),
            (std::vector{RoadEdit::kRoad, RoadEdit::kFloor, RoadEdit::kTerrain, kFlowers, kBush}));
  const auto isPast = [](int unit) { return BuildOffer(unit).state == BuildOffer::State::OffSeason; };
  ASSERT_TRUE(isPast(kTree));
  // From the tree to the end of the list there may be nothing that can still be bought, so past
  // offers form the tail.
  EXPECT_TRUE(std::all_of(std::ranges::find(units, kTree), units.end(), isPast));
  GameManager::PlayerData().AddBuildTakeInNum(kTree, 1);
  EXPECT_EQ(BuildOffer(kTree).state, BuildOffer::State::Open) << "one's own can be placed at any time";

  constexpr int kClockTower = 53205;
  EXPECT_EQ(BuildOffer(kClockTower).state, BuildOffer::State::Locked);
  // A piece in the player's possession comes before the check of the level, just as it came before
  // the end of the sale above.
  GameManager::PlayerData().AddBuildTakeInNum(kClockTower, 1);
  EXPECT_EQ(BuildOffer(kClockTower).state, BuildOffer::State::Open) << "and at any level";
}

TEST_F(BuildStoreTest, WhatALevelBringsIsInViewAndNewUntilItWasSeen) {
  const BuildRedPoint& news = GameManager::UnlockControlModule().buildRedPoint;
  constexpr int kHedge = 53305;
  EXPECT_FALSE(news.IsUnlocked(kHedge));
  // Marks what is there already as seen, so that the badges below come from the new level.
  for (const int unitId : BuildOffer::Units(BuildingType::Garnish, GarnishType::All))
    GameManager::UnlockControlModule().buildRedPoint.SetBuildNotNewLock(unitId);
  Give({{kExpKey, 140}});  // level 4
  // These are marked as seen too, which leaves the hedge as the news that the store has to scroll
  // to.
  for (const int unitId : {RoadEdit::kTerrain, 50305, 50405})
    GameManager::UnlockControlModule().buildRedPoint.SetBuildNotNewLock(unitId);
  EXPECT_TRUE(news.IsUnlocked(kHedge));

  OpenStore(BuildingType::Garnish);
  album.Add("news");
  EXPECT_FALSE(person.Sees("rows/0")) << "it has scrolled on";
  // The badge is still there on the first look, although looking is what makes the hedge count as
  // seen once the store is closed.
  EXPECT_TRUE(person.Sees(Row(kHedge, "redPoint")));
  EXPECT_TRUE(person.Sees("groups/1/groupBadge"));
  ASSERT_TRUE(person.Tap("BuildStoreDialog/CloseButton"));
  test.Play(1);

  // The server remembers what the player has seen.
  engine::Run::Get<Reconnection>().ReloadData();
  test.Play(1);
  // After the reload the state comes from the server. The hedge was in view and is no longer new,
  // while the grocery, whose tab wasn't opened, still is.
  EXPECT_FALSE(news.GetUnitIsNewLock(kHedge));
  EXPECT_TRUE(news.GetUnitIsNewLock(kGrocery));

  OpenStore(BuildingType::Garnish);
  // The badge goes when the group has been opened and left again, so two taps are needed.
  ASSERT_TRUE(person.Tap("groups/1"));
  ASSERT_TRUE(person.Tap("groups/2"));
  EXPECT_FALSE(person.Sees("groups/1/groupBadge")) << "the player has been there";
}

TEST_F(BuildStoreTest, AWonDecorationIsSeenAmongThoseThatWaitToBePlaced) {
  constexpr int kFountain = 52705;
  OpenStore(BuildingType::Garnish);
  // Makes sure that the badge found later comes from the reward and wasn't there before.
  EXPECT_FALSE(person.Sees("ownedBadge"));
  test.server.realm.Do([&] { server::GiveReward(ServerPlayer(), kFountain, 1); });
  test.Play(0.5);
  // The store is opened anew after the reward has reached the client.
  OpenStore(BuildingType::Garnish);
  album.Add("won");
  EXPECT_TRUE(person.Sees("ownedBadge"));
  ASSERT_TRUE(person.Tap("garnishTypes/1"));
  test.Play(0.5);
  EXPECT_TRUE(person.Sees(Row(kFountain, "redPoint")));
  // Opening the list of owned pieces takes away the badge that led there, while the fountain's own
  // row still shows its mark.
  EXPECT_FALSE(person.Sees("ownedBadge"));
}

}  // namespace
}  // namespace game
