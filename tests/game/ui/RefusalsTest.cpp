// Who is told to do something else first is brought to where that is done.
#include "game/events/GuildLeagueModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/MapConstruction.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/catalogue/Avatars.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct RefusalsTest : testing::Test, Farm {
  RefusalsTest() : Farm(Level{12}) {}

  // Wild land with other wild land all around.
  static const Object& FarLand() {
    const MapLockModule& land = GameManager::MapLockModule();
    const auto far = std::ranges::find_if(land.unlockPrefabs, [&](const auto& site) {
      return !land.CheckMapIsCanUnLock(MapLockModule::GetUnlockedPos(site.first));
    });
    return *far->second->object;
  }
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
  const std::vector<AvatarUtils::Avatar> faces = AvatarUtils::GetUserAvatarDic();
  const auto open = std::ranges::count_if(faces, ItemArt::CheckAvatarIsUnlock, &AvatarUtils::Avatar::id);
  const std::tuple<std::string_view, std::function<void()>, std::string_view> refusals[] = {
      {"a clan for its league",
       [&] {
         GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog();
         test.Play(1);
         album.Add("the clans league without a clan");
         Tap("guildLeagueMatchDialog/goBtn");
       },
       "CommunityHomeDialog"},
      {"a worker for their face",
       [&] {
         SetAvatarDialog::ShowDialog("");
         Tap(fmt::format("faces/{}/cell", open));
       },
       "NpcDevelopmentDialog"},
      {"a workshop for a task",
       [] {
         GameManager::TaskModule().PerformTask(
             ws::TaskConditionInfo({.condtype = int(TaskType::ProduceCount), .unitid = MissingWorkshop()}));
       },
       "BuildStoreDialog"},
  };
  for (const auto& [name, ask, window] : refusals) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
    ask();
    EXPECT_TRUE(person.WaitFor(window)) << name;
    album.Add(name);
  }

  GameManager::UIModule().CloseAllUIDialogAndFrame();
  LookAt(FarLand().Position());
  test.Frame();
  person.TapAt(OnScreen(FarLand()));
  test.Play(2);
  const auto inView = [this](const auto& site) {
    return Rect{0, 0, 1280, 720}.Contains(OnScreen(*site.second->object));
  };
  EXPECT_TRUE(std::ranges::any_of(GameManager::MapLockModule().canUnlockPrefabs, inView));
  album.Add("land for more land");
}

}  // namespace
}  // namespace game
