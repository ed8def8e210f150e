/*
 * Feeds small pieces of configuration to the lookups for levels, prices, buildings, items,
 * pictures and hints, and checks their answers. UseConfig sets the JSON of a named configuration,
 * and many of the lookups are static functions that combine it with the level or experience set on
 * the player. A test therefore gives its configuration and its level before it asks. Ids that no
 * configuration lists are asked for on purpose, to pin down the answer that is given instead.
 */
#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/update/Configurator.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/catalogue/SoftGuideInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "tests/game/UseConfig.h"

namespace game {
namespace {

class PlayerInfoTest : public testing::Test {
 protected:
  engine::Run run;
  LogCapture log;
  NewPlayerData& player = GameManager::PlayerData();
};

// The rows hold experience summed over all levels, while the text counts from the start of the
// current one: at level 2, 180 - 100 = 80 of 250 - 100 = 150. Level 3 has no row after it, so its
// text ends in the 250 of its own row.
TEST_F(PlayerInfoTest, ExperienceIsShownWithinTheLevel) {
  UseConfig("user_base_config", R"({"growConfig": {"levelConfig": [
      {"level": 1, "exp": 0, "unlockItems": [106], "unlockBuilds": [105]},
      {"level": 2, "exp": 100, "unlockItems": [206, 306]},
      {"level": 3, "exp": 250, "unlockItems": [206], "unlockBuilds": [1505]}]}})");
  const struct {
    int level, exp;
    const char* text;
  } cases[] = {{1, 40, "40/100"}, {2, 180, "80/150"}, {3, 300, "50/250"}};
  for (const auto& [level, exp, text] : cases) {
    player.SetItem(kLevelKey, level);
    player.SetItem(kExpKey, exp);
    EXPECT_EQ(LevelInfo::GetExpProgressStr(), text);
  }
  // 206 stands in rows 2 and 3. IsUnLock is content with the first at level 2, while
  // GetUnlockLevelNum answers with the last, 3.
  player.SetItem(kLevelKey, 2);
  EXPECT_TRUE(LevelInfo::IsUnLock(206));
  EXPECT_FALSE(LevelInfo::IsUnLock(406));
  EXPECT_EQ(LevelInfo::GetUnlockLevelNum(1505), 3);
  EXPECT_EQ(LevelInfo::GetUnlockLevelNum(206), 3) << "the later row";
  // An id in no row gets level 99, which keeps it locked, and a level without a row gets an empty
  // list.
  EXPECT_EQ(LevelInfo::GetUnlockLevelNum(9905), 99);
  EXPECT_THAT(LevelInfo::GetUnLockAllBuild(), testing::ElementsAre(105));
  EXPECT_TRUE(LevelInfo::GetLevelUnlockItemList(4).empty());
}

TEST_F(PlayerInfoTest, TimeCostsGemsByTheMinute) {
  UseConfig("payment_config", R"({"exchangeConfig": {
      "exchangeInfo": [{"exchangeItemId": 1001, "exchangeItemNum": 10, "costList": [{"id": 201, "num": 25}]},
                       {"exchangeItemId": 101, "exchangeItemNum": 500, "costList": [{"id": 201, "num": 8}]}],
      "timeeExchange": [{"time": 0, "price": 1}, {"time": 60, "price": 0.5}, {"time": 180, "price": 0.2}]}})");
  UseConfig("activity_config", R"({"produceBuff": {"levelRange": {"min": 1, "max": 5}}})");
  player.SetItem(kLevelKey, 1);
  const struct {
    double minutes;
    // Each stretch of time has its own price by the minute: 90 minutes cost 60 * 1 + 30 * 0.5 =
    // 75, and 240 cost 60 * 1 + 120 * 0.5 + 60 * 0.2 = 132. At this level even no time, or less
    // than none, costs 1 gem.
    int gems;
  } cases[] = {{0.5, 1}, {90, 75}, {240, 132}, {0, 1}, {-5, 1}};
  for (const auto& [minutes, gems] : cases)
    EXPECT_EQ(Prices::GetTimeDiamondCost(minutes * 60), gems) << minutes;

  // Level 6 lies outside the range 1 to 5 of produceBuff. There 30 seconds are free and 31 cost a
  // gem, while level 1 paid 1 gem for the same half minute.
  player.SetItem(kLevelKey, 6);
  EXPECT_EQ(Prices::GetTimeDiamondCost(30), 0);
  EXPECT_EQ(Prices::GetTimeDiamondCost(31), 1);

  // The price of one piece is cut to whole gems before it is multiplied: 25 / 10 gives 2, so 7
  // pieces cost 14 and not 17.
  EXPECT_EQ(Prices::GetCommonPrice(kMaterialCoinKey, 7), (ItemConf{kDiamondKey, 14}));
  // 500 coins match a pack of the configuration and cost its 8 gems, and 10 pieces at 2 gems add
  // 20. For 1000 coins there is no pack, so the price is 0 and the log tells of it.
  EXPECT_EQ(Prices::GetItemDiamondCost({{kCoinKey, 500}, {kMaterialCoinKey, 10}}),
            (ItemConf{kDiamondKey, 28}));
  EXPECT_EQ(Prices::GetItemDiamondCost({{kCoinKey, 1000}}), (ItemConf{kDiamondKey, 0}));
  EXPECT_TRUE(log.Has("coin count error"));
}

TEST_F(PlayerInfoTest, EachCopyOfABuildingHasItsOwnTerms) {
  UseConfig("building_config", R"({"buildingDetailV2": {"detailList": [
      {"id": 1505, "name": "bakery", "buildingType": 2, "productIdList": [206, 906], "buildConfig": [
          {"cnt": 1, "buildTime": 60, "costBeforeList": [{"id": 101, "num": 100}],
           "unlockCondition": [{"condType": 1, "id": 103, "num": 2}, {"condType": 1, "id": 102, "num": 5}]},
          {"cnt": 2, "buildTime": 90, "costBeforeList": [{"id": 101, "num": 300}],
           "unlockCondition": [{"condType": 1, "id": 103, "num": 9}, {"condType": 2, "id": 204, "num": 3}]}]},
      {"id": 50105, "buildingType": 4, "startTime": 100, "endTime": 200}]}})");
  // The second argument picks the row by its cnt. There is no seventh copy, so the terms of the
  // first apply, whereas an unknown building has no cost at all.
  EXPECT_EQ(BuildingInfo::GetBuildCostById(1505, 2)[0].num, 300);
  EXPECT_EQ(BuildingInfo::GetBuildCostById(1505, 7)[0].num, 100);
  EXPECT_EQ(BuildingInfo::GetBuildTimeById(1505, 2), 90);
  EXPECT_TRUE(BuildingInfo::GetBuildCostById(99905, 1).empty());
  // Conditions of condType 1 are told apart by their id: 103 carries the level and 102 the
  // population. Without a copy in the call, the level is that of the first one, 2.
  EXPECT_EQ(BuildingInfo::GetBuildLevelById(1505), 2);
  EXPECT_EQ(BuildingInfo::GetBuildConditionPopulationById(1505, 1), 5);
  // With condType 2 the id holds both parts of the answer: 204 is read as level 2 and type 4. The
  // num of 3 is neither.
  const auto npcs = BuildingInfo::GetNpcBuildingCondition(1505, 2);
  ASSERT_EQ(npcs.size(), 1u);
  EXPECT_EQ(npcs[0].npcType, 4);
  EXPECT_EQ(npcs[0].npcLevel, 2);

  // Level 8 meets the 2 that the first copy needs but not the 9 of the second, so one may be
  // built.
  player.SetItem(kLevelKey, 8);
  EXPECT_EQ(BuildingInfo::GetBuildNumberForLevel(1505), 1);
  EXPECT_EQ(BuildingInfo::GetBuildIdByItemId(906), 1505);
  EXPECT_EQ(BuildingInfo::GetBuildTypeToUnitId(BuildingType::Factory), 1505);
  // The times are long past, so the decoration is out of season.
  EXPECT_FALSE(BuildingInfo::CheckGarnishActivityTime(50105));
  EXPECT_TRUE(BuildingInfo::IsTillAndFactoryExceedsNumLimit(1505, false));
}

TEST_F(PlayerInfoTest, ItemsTellWhereTheyComeFromAndWhatTheyAreFor) {
  UseConfig("building_config", R"({"buildingDetailV2": {"detailList": [
      {"id": 2105, "name": "farmland", "productIdList": [106]},
      {"id": 1505, "name": "bakery", "productIdList": [206, 906]}]}})");
  UseConfig("base_props_config", R"({"productConfig": {"detailList": [
      {"id": 106, "type": 1, "collectRewards": [{"id": 106, "num": 2}], "sellList": [{"id": 101, "num": 3}]},
      {"id": 206, "type": 3, "collectRewards": [{"id": 206, "num": 1}], "costList": [{"id": 106, "num": 3}]},
      {"id": 906, "type": 3, "collectRewards": [{"id": 206, "num": 1}], "costList": [{"id": 106, "num": 1}]},
      {"id": 2706, "type": 4}]}})");
  auto& sources = run.Get<ItemSources>();
  sources.InitItemData();
  // Bakery makes 206 in two ways, as the products 206 and 906, whose rewards are both 206, and
  // both cost 106. It must still be listed once as the source of the one and once as the user of
  // the other.
  EXPECT_THAT(sources.GetItemSourceIds(206), testing::ElementsAre(1505));
  EXPECT_THAT(sources.GetItemUserIds(106), testing::ElementsAre(1505));
  EXPECT_TRUE(sources.GetItemSourceIds(2706).empty());

  player.Init();
  UseConfig("building_config", R"({"buildingDetailV2": {"detailList": [
      {"id": 2105, "name": "farmland", "productIdList": [106]},
      {"id": 1505, "name": "bakery", "productIdList": [206, 906]},
      {"id": 1605, "name": "feed_mill", "productIdList": [206]}]}})");
  // InitItemData isn't called again: after player.Init, word that all configurations are in is
  // enough to have the sources read anew.
  run.Get<Configurator>().onAllSyncDone.Raise();
  EXPECT_THAT(sources.GetItemSourceIds(206), testing::ElementsAre(1505, 1605)) << "a configuration came late";

  // The unit to show is the first source of an item: 1505 for 206, though 1605 makes it too. An
  // item of type 4 that no building makes leads to the harbor, and an unknown one to its own id.
  for (const auto& [item, unit] : {std::pair(206, 1505), {106, 2105}, {2706, kHarbor}, {99906, 99906}})
    EXPECT_EQ(ItemJumps::GetItemInfoUID(item), unit);

  EXPECT_EQ(ItemInfo::GetSellPrice(106), 3);
  // An item without a sellList sells for 0, so callers needn't ask first whether it has a price.
  EXPECT_EQ(ItemInfo::GetSellPrice(206), 0);
  EXPECT_EQ(ItemInfo::GetItemNameById(99906), "Props_99906");
  EXPECT_EQ(ItemInfo::GetNameByUnitId(kPopulationKey), "");
  // Numbers below 1000 stay whole. Above, one decimal is kept and rounded, 1260 to 1.3K, and a
  // zero after the point is dropped, 1000 to 1K.
  for (const auto& [number, text] : {std::pair(999, "999"), {1000, "1K"}, {1260, "1.3K"}, {123456, "123.5K"}})
    EXPECT_EQ(ItemInfo::GetItemCount(number), text);
}

TEST_F(PlayerInfoTest, AtTheTopStarsTellThatTheyTurnIntoCoins) {
  UseConfig("user_base_config", R"({"growConfig": {"levelConfig": [{"level": 1}, {"level": 2}]}})");
  // The last row of the table is the top, here level 2. Only the description of the stars changes
  // there.
  for (const auto& [level, key] : {std::pair(1, "ItemInfoDesc_104"), {2, "experience_at_top"}}) {
    player.SetItem(kLevelKey, level);
    EXPECT_EQ(ItemInfo::GetItemInfoByUnitId(kExpKey).description, LanguageHelper::Text(key));
  }
}

TEST_F(PlayerInfoTest, WhatHasNoPictureShowsAQuestionMarkAndIsNotListed) {
  UseConfig("base_props_config", R"({"productConfig": {"detailList": [{"id": 106, "type": 1}]},
      "chestConfig": {"chestList": [{"chestId": 20011, "icon": "golden_chest"}]}})");
  UseConfig("building_config", R"({"buildingDetailV2": {"detailList": [{"id": 1505, "name": "bakery"}]}})");
  UseConfig("user_base_config", R"({"growConfig": {"levelConfig": [
      {"level": 1, "unlockItems": [106, 99906, 106], "unlockBuilds": [1505]}]}})");
  EXPECT_EQ(ItemArt::GetItemSprite(20011), "golden_chest");
  for (const int id : {99906, 99905, kLevelKey})
    EXPECT_EQ(ItemArt::GetItemSprite(id), ItemArt::kUnknown) << id;
  // The icon of a chest is found through GetItemSprite alone; the picture of its reward is another
  // lookup and isn't filled by it.
  EXPECT_EQ(ItemArt::GetChestRewardSprite(20011), ItemArt::kUnknown);
  // A name that isn't a known avatar falls back to avatar 0. With avatar 0 the second argument
  // takes part in the choice, so two ids get different pictures.
  EXPECT_EQ(ItemArt::GetAvatarSprite("../x"), ItemArt::GetAvatarSprite("0"));
  EXPECT_NE(ItemArt::GetAvatarSprite("1010110"), ItemArt::GetAvatarSprite("0"));
  EXPECT_NE(ItemArt::GetAvatarSprite("0", "100002"), ItemArt::GetAvatarSprite("0", "100003"))
      << "newcomers aren't twins";
  std::vector<int> listed;
  // 106 is unlocked twice but listed once, 99906 is left out for want of a picture, and the
  // building follows the items.
  LevelModule::AddGridItems(listed, 1);
  EXPECT_THAT(listed, testing::ElementsAre(106, 1505));
}

TEST_F(PlayerInfoTest, AHintThatWasFollowedComesSeldom) {
  UseConfig("user_base_config", R"({"growConfig": {"levelConfig": [{"level": 1}]}, "softGuideConfig": [
      {"level": 2, "key": "sow", "confType": 2, "itemId": 106, "appearRate": 30, "appearTime": 20},
      {"level": 2, "key": "build", "confType": 1, "itemId": 1505, "appearRate": 50, "appearTime": 99}]})");
  SoftGuideInfo guide;
  // Level, id and kind must all match a row: confType 1 is Build and 2 is Plant, so the same
  // building asked for as Plant has a rate of 0.
  EXPECT_EQ(guide.GetSoftGuideAppearRate(2, 1505, SoftGuideType::Build), 50);
  EXPECT_EQ(guide.GetSoftGuideAppearRate(2, 1505, SoftGuideType::Plant), 0);
  // The rows of level 2 say 20 and 99, and one time holds for the level: 20. Level 3 has no rows
  // and gets 0.
  EXPECT_EQ(guide.GetSoftGuideAppearTime(2), 20);
  EXPECT_EQ(guide.GetSoftGuideAppearTime(3), 0);
  EXPECT_EQ(guide.GetSoftGuideKey(2, 106, SoftGuideType::Plant), "sow");
  // Following the hint lowers its rate from 50 to 1, not to 0, so it may still appear.
  guide.GuideJumpTask(1505, SoftGuideType::Build);
  EXPECT_EQ(guide.GetSoftGuideAppearRate(2, 1505, SoftGuideType::Build), 1);
}

}  // namespace
}  // namespace game
