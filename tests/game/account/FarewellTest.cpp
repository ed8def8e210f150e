// Whoever leaves the game reads what they can come back for.
#include <gmock/gmock.h>

#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

constexpr int kOfPumpkins = 4;  // the level

class FarewellTest : public testing::TestWithParam<int>, protected Farm {
 protected:
  FarewellTest() : Farm(Level{GetParam()}) {}
};

TEST_P(FarewellTest, NamesOneToThreeThings) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  const auto bakeries = GameManager::UserResourceManager().GetConstructionAssets(kBakery);
  const bool bakes = !bakeries.empty();  // a new player has none yet
  // Bread in the oven gives the farewell something with a time, which must then come first.
  if (bakes) GameManager::BuildTimeManager().Queue(bakeries[0]->Get<Selectable>()->UniqueID(), kBread);
  // Back opens the farewell, and pressing it again below closes it.
  person.PressBack();
  test.Play(1);
  album.Add(fmt::format("farewell-{}", GetParam()));
  const std::string words = person.Read("QuitGameDialog/content");
  EXPECT_EQ(words.starts_with("Bread: ready at "), bakes) << words;
  EXPECT_THAT(words, testing::HasSubstr("Tomorrow's gift: "));
  // One thing to a line: no empty line between them, and at most two line breaks, which makes
  // three things.
  EXPECT_THAT(words, testing::Not(testing::HasSubstr("\n\n")));
  EXPECT_LE(std::ranges::count(words, '\n'), 2) << words;

  person.PressBack();
  test.Play(1);
  Tap("taskButton/button");
  album.Add(fmt::format("later-{}", GetParam()));
  // What the task panel announces for later must be the beginning of the farewell, so both have to
  // choose the same thing first.
  EXPECT_TRUE(words.starts_with(person.Read("growthTaskPanel/later"))) << "the clipboard says so before";
}

TEST_P(FarewellTest, TellsWhatToSowUnlessSomethingElseTakesAllNight) {
  ASSERT_TRUE(test.PlayToHome());
  const int pumpkin = Run::Get<server::Content>().sheets.names.Get("pumpkin");
  test.server.realm.Do([&] {
    // Takes away as many pumpkins as the player has, so that none in stock can make sowing
    // needless.
    server::PayItems(ServerPlayer(), {{pumpkin, server::CountItem(ServerPlayer(), pumpkin)}});
  });
  std::string words;
  // Opens the farewell, reads it and closes it again, so that it can be called repeatedly. The
  // advice counts only at the beginning of a line: at the very start or after a line break.
  const auto isTold = [&] {
    test.Play(1);
    person.PressBack();
    test.Play(1);
    album.Add(fmt::format("farewell-sow-{}", GetParam()));
    words = person.Read("QuitGameDialog/content");
    person.PressBack();
    test.Play(1);
    return words.starts_with("Sow pumpkins before you go") || words.find("\nSow pumpkins") != words.npos;
  };
  // A new player, level 0, is not told to sow; the other levels are.
  EXPECT_EQ(isTold(), GetParam() > 0);
  if (GetParam() == kOfPumpkins) EXPECT_THAT(words, testing::HasSubstr(", for an order of "));
  // Any building will do, so the first is put back under construction for 6 * 3600 seconds. Six
  // hours are long enough to take the place of the advice.
  auto& home = Run::Get<BuildDataManager>().builtConstructions.begin()->second;
  home.buildState = BuildState::InBuilding;
  home.finishTime = DateUtil::NewDate() + 6 * 3600;
  EXPECT_FALSE(isTold());
  const std::string name = ItemInfo::GetNameByUnitId(home.unitId).Str();
  EXPECT_TRUE(words.starts_with(name + ": ready at ")) << "what they have built comes first: " << words;
  // Ten minutes are too short for that, so from here on only the full fields can keep the advice
  // away.
  home.finishTime = DateUtil::NewDate() + 600;
  const int64_t later = DateUtil::NewDate() + 600;
  // Sows wheat wherever a field is empty, then gives every plant the same end in ten minutes, so
  // no field is free now.
  for (Soil* plot : Soil::GetSoils()) {
    if (!plot->plant) {
      GameManager::BuildTimeManager().Make(plot->GetUid(), kWheat, 0);
      Plant::SimpleSpawn(kWheat, plot->GetUid(), later, *plot);
    }
    plot->plant->RefreshFinishTimeAndState(later, false, false);
  }
  EXPECT_FALSE(isTold()) << "every field is full";
}

// 0: a new player
INSTANTIATE_TEST_SUITE_P(Levels, FarewellTest, testing::Values(0, kOfPumpkins, 6, 30));

}  // namespace
}  // namespace game
