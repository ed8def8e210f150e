/*
 * Checks that players made for a level can go on to play: through the client at three levels, on
 * the server alone at the last levels, and through data folders that one game leaves to the next.
 * The folder test runs in two passes over its list of homes. MakeAPlayer signs each player up with
 * the clock two days back and gives them a past; ComeBack opens the same folders at the present
 * time, finds the player by the saved login and starts the client. The list of friends grows from
 * one return to the next.
 */
#include "tests/Veteran.h"

#include <ctime>
#include <filesystem>
#include <sstream>

#include "game/account/sdk/LoginHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/ui/UIModule.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Achievements.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/Production.h"
#include "server/features/Unlocks.h"
#include "server/social/Friendships.h"
#include "tests/TempFolder.h"
#include "tests/TestServer.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct VeteransFarm : Farm {
  template <class... Args>
  explicit VeteransFarm(Args... args) : Farm(args...) {
    // ASSERT_TRUE can't be used in a constructor, so a failure here is only recorded and the test
    // goes on with whatever has loaded.
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  using Farm::Differences, Farm::Level;
};

TEST(VeteranTest, CanMakeAllThatTheLevelHasOpenedAndHasRoomForIt) {
  // This Run ends with the lambda, before the farms begin their games. The last row stands for the
  // highest level, which needs the rows in ascending order.
  const int highest = [] {
    engine::Run run;
    return run.Get<server::Content>().levels.growConfig.levelConfig.back().level;
  }();
  for (const int level : {1, 7, highest}) {
    SCOPED_TRACE(level);
    VeteransFarm farm(VeteransFarm::Level{level});
    EXPECT_EQ(GameManager::PlayerData().Level(), level);
    EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
    EXPECT_EQ(farm.Differences(), "");

    std::set<int> made;
    for (const auto& [uid, unit] : engine::Run::Get<BuildDataManager>().builtConstructions) {
      for (const int item : BuildingInfo::GetProductIdList(unit.unitId)) made.insert(item);
      if (unit.unitId != kHarbor && !BuildDataManager::IsGarnishId(unit.unitId))
        EXPECT_TRUE(places::IsFirmGround(unit.pos)) << unit.unitId;
    }
    for (const LevelConfData& passed : engine::Run::Get<server::Content>().levels.growConfig.levelConfig) {
      for (const int item : passed.unlockItems) {
        // FillWarehouse stocks only the growing warehouses, so items kept elsewhere aren't
        // expected.
        if (passed.level > level || std::ranges::count(kGrowingStashes, GetItemStashType(item)) == 0)
          continue;
        EXPECT_TRUE(made.contains(item)) << item;
        // FillWarehouse divides half the capacity by the number of known goods, rounding down:
        // room for 25 among 30 kinds would add none of any, and this would fail.
        EXPECT_GT(GameManager::PlayerData().GetItemNum(item), 0) << item;
      }
    }
    for (const StashType store : kGrowingStashes)
      EXPECT_TRUE(GameManager::StashModule().IsStashCanPlace(10, store));
  }
}

// The land is full by then.
TEST(VeteranTest, HasRoomForAllAtTheLastLevels) {
  constexpr int kLastLevels = 3;
  TestServer world;
  const auto& levels = engine::Run::Get<server::Content>().levels.growConfig.levelConfig;
  // There are no expectations here: MakeVeteran and GiveAPast throw when they find no room, and
  // that fails the test. The span needs at least three rows.
  for (const LevelConfData& row : std::span(levels).last(kLastLevels)) {
    SCOPED_TRACE(row.level);
    int id = 0;
    world.server.realm.Do([&] { id = world.server.accounts.MakeGuest().player; });
    server::Player& player = world.server.realm.GetPlayer(id);
    world.server.realm.Do([&] { server::MakeVeteran(player, row.level); });
    world.server.realm.Do([&] { server::GiveAPast(player, row.level); });
  }
}

// What takes longest, begun before a night away: they come back to full shelves. Several buildings of a kind,
// such as fields, share what it makes.
void LeaveAllAtWork(server::Player& player) {
  constexpr int kHoursAgo = 10;
  // Work is dated ten hours back: what begins then and takes eight hours has been ready for two.
  // The last visit was two days ago, so that moment still lies after it.
  const ProductPace pace{
      .now = server::Now() - kHoursAgo * 3600,
      .timeOf = [](int item) { return server::Data().items.GetOrDefault(item)->buildTime; },
      .finishes = [](const ProductSlot& slot) { return slot.finishTime; }};
  // Items that no row names stay out of this set and so are never begun.
  std::set<int> known;
  for (const LevelConfData& row : server::Data().levels.growConfig.levelConfig)
    if (row.level <= server::CountItem(player, kLevelKey))
      known.insert(row.unlockItems.begin(), row.unlockItems.end());
  std::map<int, size_t> begun;  // buildings, by their kind
  for (auto& [id, product] : server::EditProducts(player, pace.now)) {
    const auto building = player.Get<server::Island>().buildings.find(id);
    // TakeBackWhatIsNew and MoveTogether erase buildings without touching their products, so a
    // product may have no building here.
    if (building == player.Get<server::Island>().buildings.end()) continue;
    const int unit = building->second.unit;
    std::vector<int> items = server::Data().buildings.GetOrDefault(unit)->productIdList;
    std::erase_if(items, [&](int item) { return !known.contains(item); });
    std::ranges::stable_sort(items, std::greater(), pace.timeOf);
    if (items.empty()) continue;
    const auto ofKind = size_t(server::CountUnits(player.Get<server::Island>(), unit));
    // Spreads the buildings of a kind evenly over the items, longest first: six fields with three
    // crops get 0, 0, 1, 1, 2, 2, two buildings with five items get 0 and 2, and a single building
    // gets the longest.
    const int item = items[begun[unit]++ * items.size() / ofKind];
    // The loop runs over a copy, since Make changes the product whose places it goes through.
    for (const ProductSlot& place : std::vector(product.Places())) product.Make(place.slotId, item, pace);
  }
}

// Only what they have yet to build is news to them.
void LookThroughTheStore(server::Server& server, server::Player& player) {
  ws::GetUserAssetResp state;
  server::AddUnlocks(player, state);
  ws::ReadNewUnlockUnitReq seen;
  for (const ws::UnitLock& unit : state.unitlocklist()) {
    const BuildingConfData* kind = server::Data().buildings.GetOrDefault(unit.unitid());
    const bool isDecoration = kind && kind->buildingType == BuildingType::Garnish;
    // Decorations count as seen even when none stands; other kinds only once one is built.
    if (unit.newlocked() &&
        (isDecoration || server::CountUnits(player.Get<server::Island>(), unit.unitid()) > 0))
      seen.add_unitidlist(unit.unitid());
  }
  server.game.Perform(player, "resource.unlock.review", seen);
}

void ThrowLettersAway(server::Server& server, server::Player& player) {
  ws::MailQuickOpt old({.opttype = int(MailQuickOptType::DeleteAll)});
  for (const ws::MailInfo& mail : server::MailOf(player)) old.add_mailid(mail.mailid());
  server.game.Perform(player, "mail.quick.operation", old);
}

// Where somebody plays: their data folder, and that of their server.
struct Home {
  // The folder keeps the login, so each player needs their own; friends have the world in common.
  std::string folder, world;
  std::string name = {};  // empty: as a guest is called
};

// What they have done until two days ago. Since then the neighbours have been busy.
void MakeAPlayer(const Home& home, int level, double now) {
  std::filesystem::create_directories(home.folder);
  TestGame first(home.folder, home.world);
  constexpr int kDaysAway = 2;
  // Has to come before SignUp, which dates the account and the hours without rain: TestServer has
  // set a fixed time of its own.
  first.clock.SetUtc(now - kDaysAway * 86400);
  first.SignUp(level);
  server::Player& player = first.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
  first.server.realm.Do([&] {
    if (!home.name.empty()) player.Edit<server::Profile>().name = home.name;
    server::GiveAPast(player, level);
    // Follows GiveAPast, which takes back the newest buildings: before it they would still stand
    // and be marked as seen.
    LookThroughTheStore(first.server, player);
  });
  constexpr int kBuilder = 3;  // the achievement
  const auto homes = std::ranges::count(player.Get<server::Island>().buildings, kFarmhouse,
                                        [](const auto& entry) { return entry.second.unit; });
  const auto given = std::ranges::count(server::Data().startUnits, kFarmhouse, &server::StartUnit::unit);
  // GiveAPast reports only what goes beyond the start units: with five farmhouses, two of them
  // given, the count must be three. Without any count, at() throws.
  EXPECT_EQ(player.Get<server::Achievements>().counts.at(kBuilder), homes - given);

  // They look in for a moment: the neighbours call on whom they have met.
  first.game.Start();
  EXPECT_TRUE(first.PlayToHome());
  first.Play(2);
}

// They are back, and a friend of all who were made before them.
void ComeBack(const Home& home, int level, double now, std::vector<int>& friends) {
  TestGame game(home.folder, home.world);
  game.clock.SetUtc(now);
  // The constructor has already switched to the folder, so the saved login can be read before the
  // game starts.
  const int id = LoginHelper::GetLoginUserInfo()->userId;
  // Done before Start, so that the client signs in to the finished state.
  game.server.realm.Do([&] {
    server::Player& player = game.server.realm.GetPlayer(id);
    ThrowLettersAway(game.server, player);  // one of them says "Welcome"
    LeaveAllAtWork(player);
    for (const int other : friends) server::Befriend(game.server.realm, id, other);
    // Needs LeaveAllAtWork first, as goods that lie ready count too: an order for five, with two
    // in store and three ready, lacks nothing.
    if (std::getenv("VETERAN_LEVEL"))
      fmt::print("orders that lack nothing, one thing, more: {}\n",
                 fmt::join(server::BoardAtFirstSight(player), ", "));
  });
  game.game.Start();
  EXPECT_TRUE(game.PlayToHome());
  game.Play(2);
  EXPECT_EQ(GameManager::PlayerData().Level(), level);
  for (const int other : friends) EXPECT_TRUE(FriendDB::IsFriend(std::to_string(other)));
  // Added last, so that nobody is made their own friend: the first to return befriends none of the
  // others, the second befriends the first.
  friends.push_back(id);
}

// The script tools/player runs this test to write players into the folder that it names: one with a server of
// their own, or friends on the same server, by their names.
TEST(VeteranTest, IsKeptInADataFolder) {
  // A variable that is set but empty doesn't fall back to the default: an empty VETERAN_FRIENDS
  // gives no names, and so the single player below, while an empty VETERAN_LEVEL makes stoi throw.
  const auto asked = [](const char* name, std::string otherwise) {
    const char* value = std::getenv(name);
    return value ? value : otherwise;
  };
  const TempFolder temporary;
  const std::string folder = asked("VETERAN_FOLDER", temporary);
  const int level = std::stoi(asked("VETERAN_LEVEL", "5"));
  std::istringstream names(asked("VETERAN_FRIENDS", "Anna Ben"));
  std::vector<Home> homes;
  for (std::string name; names >> name;)
    homes.push_back({FolderOn("http://127.0.0.1:8470", folder + "/" + name), folder + "/server", name});
  if (homes.empty()) homes.push_back({folder, folder});

  const auto now = double(std::time(nullptr));
  std::vector<int> friends;
  // All are made before anyone returns: friends share a server, and making the second after the
  // first one's return would take its time back by two days.
  for (const Home& home : homes) MakeAPlayer(home, level, now);
  for (const Home& home : homes) ComeBack(home, level, now, friends);
}

}  // namespace
}  // namespace game
