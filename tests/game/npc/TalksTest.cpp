// Conversations that are kept on the device.
#include "game/npc/NpcModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct Listener : Farm {
  Listener(const std::string& folder, double time) : Farm(folder, time) {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  static bool FairyWaits() { return GameManager::NPCModule().CheckHasDialogData(NpcModule::kAngelChatId); }
  using Farm::kStart, Farm::ServerPlayer, Farm::test;
};

TEST(TalksTest, TheFairyOffersNothingThatWasHeardOnAnotherDevice) {
  const TempFolder folder;
  {
    Listener here(folder, Listener::kStart);
    const int experience = Run::Get<server::Content>().levels.growConfig.levelConfig[8].exp;
    here.test.server.realm.Do([&] { server::GiveItems(here.ServerPlayer(), {{kExpKey, experience}}); });
    here.test.Play(1);
    ASSERT_TRUE(here.FairyWaits());
    // Another device has heard the talk to its end, and tells the server. This device still keeps the talk.
    constexpr int kLastLine = 111;
    NpcModule::SendReceiveGiftRequest(NpcModule::kAngelChatId, kLastLine);
    here.test.Play(1);
    EXPECT_TRUE(here.FairyWaits());
  }
  const Listener later(folder, Listener::kStart + 60);
  EXPECT_FALSE(later.FairyWaits());
}

}  // namespace
}  // namespace game
