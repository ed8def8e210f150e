// Whoever plays on in a tunnel finds everything as they left it when the line is back, or when the game was
// closed in there and is opened again.
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/net/Underway.h"
#include "game/orders/OrderBoard.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "server/features/Items.h"
#include "server/features/Orders.h"
#include "tests/TempFolder.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

constexpr int kBread = 206, kPlots = 4, kMinute = 60;

// There is enough wheat to sow, and none to bake with.
void HaveLittle(server::Player& player) {
  server::PayItems(
      player, {{kWheat, server::CountItem(player, kWheat)}, {kBread, server::CountItem(player, kBread)}});
  server::GiveItems(player, {{kWheat, kPlots}});
}

const Deeds kTunnel{.name = "Tunnel", .prepare = HaveLittle};

class TunnelTest : public testing::TestWithParam<bool> {
 protected:
  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

  static void Do(Doer& me, const std::function<void()>& deed) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    deed();
    me.test.Play(1.2);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    me.test.Play(0.5);  // until the island has been seen
  }
  static void Wait(Doer& me, double seconds) {
    me.test.clock.Step(seconds);
    me.test.Play(1);
  }

  static void Work(Doer& me, std::string_view tool) {
    Do(me, [&] {
      const std::vector<Soil*>& plots = Soil::GetSoils();
      me.LookAt(plots.front()->object->Position());
      me.person.TapAt(me.OnScreen(*plots.front()->object));
      me.test.Play(1.2);
      me.DragOver(tool, {plots.begin(), plots.begin() + kPlots});
    });
  }

  void AskForBread(Doer& me) {
    order_ = OrderBoard::OwnOrders().front()->orderid();
    me.OnServer([&](server::Player& player) {
      server::EditOrder(player, order_).goods = {{kBread, 1}, {kWheat, 1}};
    });
  }

  // Sows, harvests, bakes, delivers, builds and clears, one thing with what the other has brought.
  void PlayInTheTunnel(Doer& me) {
    me.test.critic.Tolerate("");
    me.test.web.Stop();
    me.Tap({"ReConnectDialog/closeButton"});
    Work(me, "HarvestDialog/collectButton");
    Work(me, "PlantPanel/seeds/0");
    Wait(me, 1.2 * kMinute);
    Work(me, "HarvestDialog/collectButton");
    EXPECT_GT(Count(kWheat), 0);
    const Uid bakery = Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid;
    Do(me, [&] {
      AnimalDialog::ShowDialog(bakery);
      me.test.Play(1);
      EXPECT_TRUE(me.person.Drag("products/0", "waitSlots"));
    });
    Wait(me, 2.1 * kMinute);
    Do(me, [&] {
      AnimalDialog::ShowDialog(bakery);
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("ProductDialog/harvest/0"));
    });
    EXPECT_EQ(Count(kBread), 1);
    Do(me, [&] {
      me.Tap({"tradingBtn", "PlaneDialog/orderContent/0/card"});
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("sendSelfOrderBtn"));
    });
    EXPECT_EQ(Count(kBread), 0) << "it is delivered";
    Work(me, "PlantPanel/seeds/0");
  }

  TempFolder folder_;
  int64_t order_ = 0;
};

TEST_P(TunnelTest, EverythingIsAsItWasLeft) {
  std::string seen;
  double time = 0;
  {
    Doer me(kTunnel, folder_);
    AskForBread(me);
    PlayInTheTunnel(me);
    if (HasFatalFailure()) return;
    const int coins = Count(kCoinKey), wheat = Count(kWheat);
    time = me.test.clock.Utc();
    seen = fmt::format("{} coins, {} wheat", coins, wheat);
    if (!GetParam()) {
      me.test.web.Start();
      me.test.Play(12);
      EXPECT_EQ(me.Differences(), "");
      EXPECT_EQ(fmt::format("{} coins, {} wheat", Count(kCoinKey), Count(kWheat)), seen);
      return;
    }
  }
  Doer again(kTunnel, folder_, time + 5);
  again.test.Play(3);
  EXPECT_EQ(again.Differences(), "");
  EXPECT_EQ(fmt::format("{} coins, {} wheat", Count(kCoinKey), Count(kWheat)), seen);
}

INSTANTIATE_TEST_SUITE_P(TheGame, TunnelTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "IsOpenedAgain" : "GoesOn"; });

}  // namespace
}  // namespace game
