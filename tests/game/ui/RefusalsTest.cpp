// Who asks for something, and has to do something else first, is brought to where that is done. Who taps what
// lies in view, maybe by chance, only reads it.
#include "game/events/GuildLeagueModule.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Runs requests that the game cannot grant yet and checks which window answers them. The first
// test works on a level 12 farm through a table of cases, each pairing a request with the window
// that must open in its place. The second repeats the request to share a team at level 5, where no
// window may open. Both play to the home screen first.
struct RefusalsTest : testing::Test, Farm {
  RefusalsTest() : Farm(Level{12}) {}

  // Picks the first factory kind of which the farm has no unit. At least one such kind must remain
  // at level 12, as the result of the search is dereferenced at once.
  static int MissingWorkshop() {
    const std::vector<BuildingConfData>& kinds = BuildingInfo::GetAllBuildConf();
    return std::ranges::find_if(kinds,
                                [](const BuildingConfData& kind) {
                                  return kind.buildingType == BuildingType::Factory &&
                                         Run::Get<BuildDataManager>().GetUnits(kind.id).empty();
                                })
        ->id;
  }
};

TEST_F(RefusalsTest, LeadToWhatComesFirst) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  const std::tuple<std::string_view, std::function<void()>, std::string_view> refusals[] = {
      {"a clan for its league",
       [&] {
         GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog();
         test.Play(1);
         album.Add("the clans league without a clan");
         Tap("leagueMatchBase/goBtn");
       },
       "CommunityHomeDialog"},
      {"a clan to share a team with",
       [&] {
         TeamHandler::CreateTeam();
         test.Play(2);
         TeamHandler::Share();
       },
       "CommunityHomeDialog"},
      {"a workshop for a task",
       [] {
         GameManager::TaskModule().PerformTask(
             ws::TaskConditionInfo({.condtype = int(TaskType::ProduceCount), .unitid = MissingWorkshop()}));
       },
       "BuildStoreDialog"},
  };
  for (const auto& [name, ask, window] : refusals) {
    // Two cases in a row expect the same window, so one left open would let the next case pass
    // without doing anything.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
    ask();
    EXPECT_TRUE(person.WaitFor(window)) << name;
    album.Add(name);
  }
}

struct BeginnersRefusalsTest : testing::Test, Farm {
  BeginnersRefusalsTest() : Farm(Level{5}) {}
};

TEST_F(BeginnersRefusalsTest, DontLeadToClansBeforeTheyAreOpen) {
  ASSERT_TRUE(test.PlayToHome());
  TeamHandler::CreateTeam();
  test.Play(2);
  // Without a team the missing window would say nothing about the level, so the team is checked
  // before sharing.
  ASSERT_TRUE(TeamHandler::GetLocalTeam());
  TeamHandler::Share();
  test.Play(2);
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
}

}  // namespace
}  // namespace game
