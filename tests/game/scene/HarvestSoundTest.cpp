// The loudest moments of a first evening, as its player hears them.
#include <gtest/gtest.h>

#include "engine/audio/Loudness.h"
#include "engine/audio/Speaker.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/rules/ItemIds.h"
#include "server/features/Island.h"
#include "server/features/Production.h"
#include "tests/Recording.h"
#include "tests/TempFolder.h"
#include "tests/Veteran.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct RecordedFarm : Farm {
  // The farm of a new player, with wheat on twice as many fields.
  explicit RecordedFarm(const std::string& file) : Farm(NewDevice{.starts = false}) {
    // The farm doesn't start by itself, which leaves time to sign up and to change the fields on
    // the server before the game starts.
    test.SignUp();
    test.server.realm.Do([&] {
      server::Player& player = ServerPlayer();
      // The wheat is gathered before a field is added, so the loop doesn't walk over the buildings
      // while PutBuilding adds to them.
      std::vector<ProductSlot> ripe;
      for (const auto& [id, building] : player.Get<server::Island>().buildings)
        if (building.unit == kPlowland) ripe.push_back(server::EditProduct(player, id).output.front());
      for (const ProductSlot& wheat : ripe)
        server::EditProduct(player, server::PutBuilding(player, kPlowland)).output = {wheat};
    });
    // Begins before the game does, so that its first sounds are measured too.
    engine::Run::Get<Speaker>().Record(file);
    test.game.Start();
  }

  // Harvests all fields in one quick stroke.
  void Harvest() {
    const std::vector<Soil*> plots = Soil::GetSoils();
    EXPECT_EQ(plots.size(), 12u);
    person.TapAt(OnScreen(*plots[0]->object));
    test.Play(1.2);
    BeginDrag("HarvestDialog/collectButton");
    for (const Soil* plot : plots) {
      // The finger goes straight to each field and rests there for 0.1 seconds, so twelve fields
      // take 1.2 seconds.
      engine::Run::Get<Input>().Push(
          InputEvent::Finger(InputEvent::Kind::FingerMove, 0, OnScreen(*plot->object)));
      test.Play(0.1);
    }
    EndDrag();
  }
  void EarnTenCoins() {
    // Ten separate additions with no time between them, where a single one of ten coins would be
    // one event.
    for (int coin = 0; coin < 10; ++coin)
      GameManager::PlayerData().AddPlayerResources(
          {.itemList = {{kCoinKey, 1}}, .addData = AddData::Done, .startPos = {600, 300}});
  }

  using Farm::person, Farm::test;
};

TEST(HarvestSoundTest, AHarvestTenCoinsAndANewLevelAreNoDin) {
  const TempFolder folder;
  const std::string file = std::string(folder) + "/evening.wav";
  {
    // The farm is gone at the end of this block, so nothing more goes into the recording when it
    // is read.
    RecordedFarm farm(file);
    ASSERT_TRUE(farm.test.PlayToHome());
    farm.test.Play(2);
    farm.Harvest();
    farm.EarnTenCoins();
    EXPECT_TRUE(farm.person.WaitFor("UpgradeLevelDialog"));
    farm.test.Play(3);
  }
  const engine::Loudness loudness = engine::MeasureLoudness(ReadRecording(file));
  // The loudest moment has to lie between -20 and -12; the lower bound keeps a recording without
  // the harvest from passing.
  EXPECT_LT(loudness.loudest, -12);
  EXPECT_GT(loudness.loudest, -20) << "where is the harvest?";
  EXPECT_LT(loudness.peak, -1) << "full scale is reached";
}

}  // namespace
}  // namespace game
