// An evening at the game: the same farm is played again and again, and things go wrong on the way.
#pragma once
#include <gtest/gtest.h>

#include "game/player/NewPlayerData.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/shell/GameManager.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game {

struct Evening : Farm {
  using Farm::Differences, Farm::ServerPlayer, Farm::Tap, Farm::album, Farm::person, Farm::test;

  // On the first evening, `prepare` changes the player on the server before the game begins.
  Evening(const std::string& folder, double time,
          const std::function<void(server::Player&)>& prepare = nullptr)
      : Farm(folder, time) {
    if (prepare) test.server.realm.Do([&] { prepare(ServerPlayer()); });
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }

  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }
  void SowAndHarvest() {
    const std::vector<Soil*> plots = Soil::GetSoils();
    for (const char* tool : {"PlantPanel/seeds/0", "HarvestDialog/collectButton"}) {
      LookAt(plots[0]->object->Position());
      test.Play(1);
      person.TapAt(OnScreen(*plots[0]->object));
      test.Play(1.2);
      DragOver(tool, plots);
      test.clock.Step(90);
      test.Play(1);
    }
    GameManager::UIModule().CloseAllUIFrames();  // the seeds for the next round
    test.Play(1);
  }
  void TapWhileRefused(const std::string& event, std::string_view path) {
    test.server.game.refused[event] = NetWorkErrorCode::StateError;
    Tap(path, 2);
    test.server.game.refused.clear();
  }
  void TapWhileTheLineBreaks(std::string_view path) {
    test.critic.Tolerate("");
    EXPECT_TRUE(person.WaitFor(path));
    test.web.Cut();
    EXPECT_TRUE(person.Tap(path)) << "before the game notices";
    test.Play(0.5);
    Tap("ReConnectDialog/confirmButton", 6);
  }
};

// Keeps the farm from one evening to the next.
class EveningTest : public testing::Test {
 protected:
  const TempFolder folder;
};

}  // namespace game
