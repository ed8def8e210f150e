/*
 * Checks that Bound pulls out-of-range values back into range inside the message itself and
 * returns the name of a field it changed, or an empty string if nothing had to change. The limit
 * follows from what a number means, so the tests set counts, steps, times and durations side by
 * side.
 */
#include "game/protocol/Bounds.h"

#include "game/protocol/game/session.pb.h"
#include "game/protocol/social/chat.pb.h"

namespace game {
namespace {

namespace ws = ::game_social_sdk;

TEST(BoundsTest, EachKindOfNumberHasItsOwn) {
  ws::GetUserAssetResp state;
  ws::Unit& unit = *state.add_unitlist();
  unit.set_id(1LL << 50);
  unit.set_buildstarttime(2'000'000'000);
  (*state.mutable_terrainunits())[127'003'127] = 201;
  state.mutable_levelinfo()->set_userexp(kMostCount);
  ASSERT_EQ(Bound(state), "") << "what an honest server sends";

  state.mutable_levelinfo()->set_userlevel(INT32_MAX);
  unit.set_buildstarttime(INT64_MIN);
  unit.set_buildfinishtime(INT64_MAX);
  // The same 2,000,000,000 passes above as a start time but is cut to kMostCount here.
  unit.set_bufftime(2'000'000'000);  // a duration
  (*state.mutable_unitstore())[105] = INT32_MIN;
  EXPECT_EQ(Bound(state), "userLevel");
  EXPECT_EQ(state.levelinfo().userlevel(), kMostSteps);
  EXPECT_EQ(unit.buildstarttime(), -kMostCount);
  EXPECT_EQ(unit.buildfinishtime(), kLatestTime);
  EXPECT_EQ(unit.bufftime(), kMostCount);
  EXPECT_EQ(state.unitstore().at(105), -kMostCount);

  social_sdk_ws::MsgData chat;
  chat.set_sendtime(2'000'000'000'000);
  EXPECT_EQ(Bound(chat), "") << "milliseconds";
}

TEST(BoundsTest, AListCanBeAddedUp) {
  ws::GetUserAssetResp state;
  // The loop adds one entry more than kLongestList, so the list has to be shortened by one.
  for (int i = 0; i <= kLongestList; ++i) state.add_resourcelist()->set_itemnumber(kMostCount);
  EXPECT_EQ(Bound(state), "resourceList");
  int64_t sum = 0;
  for (const ws::CommonItem& item : state.resourcelist()) sum += item.itemnumber();
  EXPECT_EQ(state.resourcelist_size(), kLongestList);
  EXPECT_LT(sum, INT32_MAX / 2);
}

TEST(BoundsTest, TextsAreCutBetweenLettersAndFractionsAreNumbers) {
  ws::GameConfig config;
  config.add_plantbtnsmoothconfig(std::nanf(""));
  (*config.mutable_clientexcfg())["name"] = std::string(kLongestText - 1, 'x') + "岛";
  EXPECT_NE(Bound(config), "");
  EXPECT_EQ(config.plantbtnsmoothconfig(0), 0);
  // The last letter takes three bytes in UTF-8. A cut at kLongestText would keep its first byte
  // alone, so the whole letter has to go.
  EXPECT_EQ(config.clientexcfg().at("name").size(), size_t{kLongestText - 1});
}

}  // namespace
}  // namespace game
