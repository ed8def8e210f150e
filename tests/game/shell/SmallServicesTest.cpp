// What the shell offers and no feature takes yet.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/render/Mesh.h"
#include "game/account/flow/AccountEvents.h"
#include "game/base/components/PlaneClipMultipleMat.h"
#include "game/base/components/SceneHelpers.h"
#include "game/config/ConfigManager.h"
#include "game/config/records/RowInfo.h"
#include "game/config/update/ConfigLoader.h"
#include "game/config/update/HttpConfigUpdateMode.h"
#include "game/devtools/StashProbes.h"
#include "game/events/BuffModule.h"
#include "game/net/NetworkUtil.h"
#include "game/net/rest/HttpRequestBase.h"
#include "game/rules/ItemIds.h"
#include "game/shell/ViewEvents.h"
#include "game/shell/time/TaskKinds.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct SmallServicesTest : testing::Test, protected Farm {
  // A fatal failure in SetUp keeps the test body from running, so the tests can rely on having
  // arrived at home.
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }
  // The task stays with the caller and is taken by reference, so it is still alive while the game
  // plays on and can be looked at afterwards.
  template <class T>
  bool Finishes(Task<T>& task) {
    return test.PlayUntil([&] { return task.Done(); });
  }
};

TEST_F(SmallServicesTest, ThePublishedPageNamesTheVersionsThatWerePushed) {
  auto& configurator = engine::Run::Get<Configurator>();
  const std::string page = ConfigManager::CurrentConfig().baseUrl;
  // Waits for the syncs already under way, so that the version read next is the settled one.
  ASSERT_TRUE(test.PlayUntil([&] { return configurator.IsAllSyncDone(); }));
  const std::optional<int> pushed = configurator.NewestVersion("activity_config");
  // Takes away what was pushed, so that the version found at the end must come from the published
  // page.
  configurator.Discard("activity_config");
  Task<> sync =
      HttpConfigUpdateMode::Initialize(page + "/config/publish", configurator.onHttpRequestContent, {});
  ASSERT_TRUE(Finishes(sync));
  ASSERT_TRUE(test.PlayUntil([&] { return configurator.IsAllSyncDone(); }));
  // Checks pushed first, because two empty optionals compare equal and would pass without any
  // version having been found.
  EXPECT_TRUE(pushed && configurator.NewestVersion("activity_config") == pushed);
}

// A fixture of its own, because the farm has to be built with a different start; it has no SetUp,
// so the test goes home by itself.
struct NewUserBuffTest : testing::Test, protected Farm {
  NewUserBuffTest() : Farm("", 1'750'000'000) {}
};

TEST_F(NewUserBuffTest, HalvesTimesOnBothSidesUntilLevelFour) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(1);
  // Reads the same product's time from the client and from the server together, so both sides can
  // be compared before and after the buff.
  const auto times = [&] {
    return std::pair(GameManager::BuffModule().GetItemProductTime(106),
                     server::PaceOf(ServerPlayer()).ProductTime(106));
  };
  const auto [atHome, onServer] = times();
  EXPECT_TRUE(person.Sees("PlayerUI/newUserBuffBtn"));
  // The experience is given on the server alone. Playing on for a while lets the client hear of it
  // before the times are read again.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 152}}); });
  test.Play(2);
  // The first times were taken with the buff and are half the normal ones, so without it they
  // double: 30 would become 60.
  EXPECT_EQ(times(), std::pair(2 * atHome, 2 * onServer));
  EXPECT_EQ(atHome, onServer);
  EXPECT_FALSE(person.Sees("PlayerUI/newUserBuffBtn"));
}

TEST_F(SmallServicesTest, AModelIsReadOnceUntilItIsUpdated) {
  auto& loader = engine::Run::Get<ConfigLoader>();
  const std::string file = Files::DataFolder() + "/ConfigFiles/prize";
  ASSERT_TRUE(Files::Write(file, R"({"id": 101, "num": 5})"));
  Task<> preload = loader.PreloadConfig<ItemConf>("prize", {});
  ASSERT_TRUE(Finishes(preload));
  // Changes the file behind the loader's back. The next load still gives 5, which shows that it
  // comes from the model read by the preload and not from the file.
  ASSERT_TRUE(Files::Write(file, R"({"id": 101, "num": 6})"));
  EXPECT_EQ(ToString(*loader.LoadConfig<ItemConf>("prize")), "{ Id:101,Num:5,}");
  // The name alone isn't enough: asking for the same config as another type gives nothing.
  EXPECT_FALSE(loader.LoadConfig<ChessboardData>("prize"));
  // The update event makes the loader let go of the model it holds, so the next load reads the
  // file again and finds 6.
  engine::Run::Get<Configurator>().onConfigUpdated.Raise("prize");
  EXPECT_EQ(loader.LoadConfig<ItemConf>("prize")->num, 6);
}

TEST(PlaneClip, LeavesWhatIsAboveThePlaneAsBothMove) {
  engine::Run run;
  auto* plane = Object::Create("plane")->Add<PlaneClipMultipleMat>();
  auto* spike = Object::Create("spike")->Add<Drawable>();
  // A triangle with its base from x = -1 to 1 at y = 0 and its tip at y = 4.
  plane->Add(*spike, {{{{-1, 0, 0}}, {{1, 0, 0}}, {{0, 4, 0}}}, {0, 1, 2}});
  plane->object->SetPosition({0, 2, 0});
  plane->LateUpdate();
  // The plane is y - 2 = 0. It cuts the spike halfway up, where the left edge has come from x = -1
  // to -0.5, hence the new minimum of (-0.5, 2, 0).
  EXPECT_EQ(plane->Plane(), Vec4(0, 1, 0, -2));
  EXPECT_EQ(spike->GetMesh()->GetBounds().min, Vec3(-0.5f, 2, 0));
  // Moved down by 3, the tip is at y = 1 and the whole spike lies below the plane, so no mesh is
  // left.
  spike->object->SetPosition({0, -3, 0});
  plane->LateUpdate();
  EXPECT_FALSE(spike->GetMesh());
}

}  // namespace
}  // namespace game
