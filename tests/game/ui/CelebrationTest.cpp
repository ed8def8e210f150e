// What the player has paid for is celebrated where it stands.
#include "engine/core/EventBus.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/ui/Words.h"
#include "game/ui/general/Celebration.h"
#include "tests/game/map/Builder.h"
#include "tests/game/npc/Villagers.h"

namespace game {
namespace {

struct CelebrationTest : WithPeople, Builder {};

// Walks one purchase through: the kiln is held, confirmed, and then celebrated at its place.
// Screen y grows upwards, so message.y is the lower edge of the message and has to lie above the
// middle of the kiln.
TEST_F(CelebrationTest, RisesFromAKilnAndItsNeighboursCheer) {
  constexpr int kKiln = 54405;
  Give({{kExpKey, 200'000}, {kCoinKey, 100'000}});
  NpcActionController* villager = GameManager::NPCModule().GetNpcByAvatarId(1);
  ASSERT_TRUE(villager);
  engine::Run::Get<BuildManager>().StartBuilding(kKiln, BuildUseType::Normal);
  test.Play(1.5);
  ASSERT_TRUE(Held());
  // Taken while the building is still held, because the checks after the tap on confirm need the
  // kiln itself.
  const Object* kiln = Held()->object;
  // Five units to the side makes the villager a neighbour; its Upgrade state at the end depends on
  // standing this close.
  villager->GetAgent().Warp(kiln->Position() + Vec3(5, 0, 0));
  ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
  // Looks at 0.5, 1 and 1.5 seconds after the purchase, so the paper has to stay within 60 of the
  // kiln through the whole celebration and not just at its start.
  for (const char* moment : {"celebration-begins", "celebration", "celebration-ends"}) {
    test.Play(0.5);
    album.Add(moment);
    const Vec2 paper = Box::Of(person.Find("TipManager/celebration"))->OnScreen().Center();
    EXPECT_LT(glm::distance(paper, OnScreen(*kiln)), 60);
    const Rect message = Box::Of(person.Find("TipManager/layoutRect"))->OnScreen();
    EXPECT_GT(message.y, PlaceOfThing(kiln)->Center().y) << "it stays in sight";
  }
  EXPECT_EQ(villager->State(), NpcActionStateType::Upgrade);
  // Without this the check after the dialog would also pass for a message that had already run out
  // by itself.
  ASSERT_TRUE(person.Sees("TipManager/layoutRect"));
  UpgradeLevelDialog::ShowDialog();
  test.Play(0.2);
  EXPECT_FALSE(person.Sees("TipManager/layoutRect")) << "a window that covers the kiln ends it";
}

struct OldFarmTest : testing::Test, Farm {
  OldFarmTest() : Farm(Level{20}) {}
};

TEST_F(OldFarmTest, AFurtherHouseIsCelebratedByWhatItCostAndNotByTheFirst) {
  ASSERT_TRUE(test.PlayToHome());
  std::vector<Celebration::Size> sizes;
  const engine::Subscription heard = engine::Subscribe<Celebration::News>(
      [&](const Celebration::News& news) { sizes.push_back(news.size); });
  // The first farmhouse has to be a Small matter. Otherwise the Medium expected below could come
  // from its price as well, and the test would not tell the two prices apart.
  ASSERT_EQ(Celebration::SizeFor(BuildingInfo::GetBuildCostById(kFarmhouse, 1)), Celebration::Size::Small);
  const auto houses = GameManager::UserResourceManager().GetConstructionAssets(kFarmhouse);
  ASSERT_GE(houses.size(), 6u);
  // With six houses or more, the last one stands for a dearer purchase than the first. The whole
  // vector is compared, so a second piece of news for the same house would fail too.
  houses.back()->Get<Buildable>()->Celebrate({});
  EXPECT_EQ(sizes, std::vector{Celebration::Size::Medium});
}

TEST_F(OldFarmTest, NoFinishedBuildingIsASmallMatter) {
  ASSERT_TRUE(test.PlayToHome());
  // Collects the unit ids that were celebrated as Small. Comparing the set with an empty one makes
  // a failure print which buildings they are.
  std::set<int> cheap;
  const engine::Subscription heard = engine::Subscribe<Celebration::News>([&](const Celebration::News& news) {
    if (news.size == Celebration::Size::Small) cheap.insert(news.thing->Get<Construction>()->unitId);
  });
  int buildings = 0;
  for (const auto& [uid, built] : engine::Run::Get<BuildDataManager>().constructions) {
    if (BuildDataManager::IsGarnishId(built->unitId)) continue;
    built->object->Get<Buildable>()->Celebrate({});
    ++buildings;
  }
  // Guards against an empty pass: with no buildings in the loop, the set of cheap ones would be
  // empty as well.
  EXPECT_GT(buildings, 20);
  EXPECT_EQ(cheap, std::set<int>());
}

TEST_F(CelebrationTest, OfALevelNeedsNoArrowForOneThingMoreThanFits) {
  constexpr size_t kOneTooMany = 7;
  int level = 1;
  // Looks for the first level, from 2 upwards, that unlocks exactly seven things. The list starts
  // empty and is cleared before each level, so sizes don't add up. The level tables must contain
  // such a level, as nothing else ends the loop.
  for (std::vector<int> ids; ids.size() != kOneTooMany;) {
    ids.clear();
    LevelModule::AddGridItems(ids, ++level);
  }
  // Level 1 is entry 0 of the list, so the experience for level 5, say, is in entry 4.
  Give({{kExpKey, LevelInfo::GetLevelDataList()[size_t(level - 1)].exp}});
  ASSERT_EQ(GameManager::PlayerData().Level(), level);
  UpgradeLevelDialog::ShowDialog();
  test.Play(2);
  album.Add("level-with-many-things");
  ASSERT_TRUE(person.Sees("UpgradeLevelDialog/unlocks"));
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog/rightButton"));
}

// Prices on both sides of the borders between sizes. Ten coins and five gems are 15 pieces, fewer
// than the 20 coins that stay Small, yet they make Medium, so the size can't come from adding up
// plain amounts.
TEST_F(CelebrationTest, IsAsLargeAsThePrice) {
  using enum Celebration::Size;
  EXPECT_EQ(Celebration::SizeFor({}), Small);
  EXPECT_EQ(Celebration::SizeFor({{kCoinKey, 20}}), Small);
  EXPECT_EQ(Celebration::SizeFor({{kCoinKey, 150}}), Medium);
  EXPECT_EQ(Celebration::SizeFor({{kCoinKey, 10}, {kDiamondKey, 5}}), Medium) << "gems are worth more";
  EXPECT_EQ(Celebration::SizeFor({{kCoinKey, 30'000}}), Large);
}

}  // namespace
}  // namespace game
