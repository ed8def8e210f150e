// Whoever plays on in a tunnel finds everything as they left it when the line is back, or when the game was
// closed in there and is opened again.
#include "engine/core/Files.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ItemConfig.h"
#include "game/events/ActivityModule.h"
#include "game/events/BuffModule.h"
#include "game/events/ProgDataModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/OrderBoard.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/ChatConst.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/ui/UIModule.h"
#include "server/features/Buffs.h"
#include "server/features/Items.h"
#include "server/features/Orders.h"
#include "server/features/Pace.h"
#include "server/features/Rewards.h"
#include "server/features/Tracks.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "tests/TempFolder.h"
#include "tests/game/minigames/hub/FirstIsland.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

constexpr int kBread = 206, kPlots = 4, kMinute = 60;
constexpr int kBush = 50105, kGranny = 90001, kBaker = 90006;

// There is enough wheat to sow and to bake once.
void HaveLittle(server::Player& player) {
  // Paying exactly what is counted brings both stocks to zero, so the counts below don't depend on
  // what a new player starts with.
  server::PayItems(
      player, {{kWheat, server::CountItem(player, kWheat)}, {kBread, server::CountItem(player, kBread)}});
  server::GiveItems(player, {{kWheat, kPlots + 2}, {kCoinKey, 5000}, {kPopulationKey, 50}});
  // Each friend leaves one message, which gives Talk a conversation to pin and another to mark as
  // read.
  for (const int neighbour : {kGranny, kBaker}) {
    server::Befriend(player.realm, player.id, neighbour);
    server::PostToUser(player.realm, neighbour, player.id, "Tea?");
  }
}

const Deeds kTunnel{.name = "Tunnel", .prepare = HaveLittle};

// The deeds are static functions that take a Doer, so they can be played in any game, with or
// without a line. They build on each other: Bake fills the oven that PayForBread empties, and
// GrowAndBake counts on that loaf. Seen writes down what the player has, and
// ExpectNothingHasChanged compares it later, also with the server's side.
class TunnelTest : public testing::Test {
 protected:
  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

  // Dialogs are closed before and after a deed, so that none left open catches the taps of the
  // next. The time in between lets the deed play out.
  static void Do(Doer& me, const std::function<void()>& deed) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    deed();
    me.test.Play(1.2);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    me.test.Play(0.5);  // until the island has been seen
  }
  // The clock jumps in one step and only a second is played after it, so ten minutes cost no more
  // frames than one.
  static void Wait(Doer& me, double seconds) {
    me.test.clock.Step(seconds);
    me.test.Play(1);
  }

  // The same tap offers the harvest on ripe plots and the seeds on empty ones, so the caller has
  // to name the tool that fits their state. There must be at least kPlots plots.
  static void Work(Doer& me, std::string_view tool) {
    Do(me, [&] {
      const std::vector<Soil*>& plots = Soil::GetSoils();
      // The plot has to be in view before its place on the screen can be tapped.
      me.LookAt(plots.front()->object->Position());
      me.person.TapAt(me.OnScreen(*plots.front()->object));
      me.test.Play(1.2);
      me.DragOver(tool, {plots.begin(), plots.begin() + kPlots});
    });
  }

  static void AskForBread(Doer& me) {
    const int64_t order = OrderBoard::OwnOrders().front()->orderid();
    me.OnServer([order](server::Player& player) {
      // This is just what GrowAndBake can deliver: one loaf paid for, one baked, and a wheat left
      // over. It has to be set while there is a line, so that the game hears of it.
      server::EditOrder(player, order).goods = {{kBread, 2}, {kWheat, 1}};
    });
  }

  // --- What is done in the tunnel, one thing with what the other has brought ---

  static IslandModule& Expedition() { return GameManager::IslandModule(); }
  // An ASSERT in here leaves only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
  static void Sail(Doer& me) {
    const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
    Expedition().EnterIslandGame(event->id(), event->openislandid());
    // The island counts as loaded once its pier is there.
    ASSERT_TRUE(me.test.PlayUntil([] { return Expedition().GetConstruction(kPier); }, 20));
    me.test.Play(3);
  }
  static void ClearATree(Doer& me) {
    // The tree is cleared by raising the game's own event, without a tap. This needs the player on
    // the island, where the last Sail has left them; GoHome then takes them back for the deeds
    // that follow.
    Expedition().OnGoodsDestroyAction.Raise(kFirstTree, 1);
    me.test.Play(2);
    EXPECT_FALSE(Expedition().GetConstruction(kFirstTree));
    me.GoHome();
  }

  static Uid Bakery() { return Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid; }
  static void Bake(Doer& me) {
    Do(me, [&] {
      AnimalDialog::ShowDialog(Bakery());
      me.test.Play(1);
      // Dragging the first product to the waiting slots is what starts the baking.
      EXPECT_TRUE(me.person.Drag("products/0", "waitSlots"));
    });
  }
  // It was begun before the tunnel, and would be done before its end.
  static void PayForBread(Doer& me) {
    Do(me, [&] {
      AnimalDialog::ShowDialog(Bakery());
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("inProduction/finishButton"));
    });
    // The loaf is in the store at once, though no server has confirmed the gems.
    EXPECT_EQ(Count(kBread), 1);
  }

  // Nobody is at home without a line, and the player goes on with other things.
  static void CallOnGranny(Doer&) {
    WebsocketClient::SendEvent("friend.asset.get",
                               ws::GetFriendAssetReq({.userid = std::to_string(kGranny)}));
    // With the request dropped, it isn't asked again when the line is back.
    Underway::Drop("friend.asset.get");
  }

  // Sows, harvests, bakes and delivers.
  static void GrowAndBake(Doer& me) {
    // The plots are ripe at the start and have to be emptied before anything can be sown.
    Work(me, "HarvestDialog/collectButton");
    Work(me, "PlantPanel/seeds/0");
    // 72 seconds are enough for the wheat to ripen, as the harvest below shows.
    Wait(me, 1.2 * kMinute);
    Work(me, "HarvestDialog/collectButton");
    EXPECT_GT(Count(kWheat), 0);
    Bake(me);
    // After 126 seconds the loaf is done and can be taken from the dialog.
    Wait(me, 2.1 * kMinute);
    Do(me, [&] {
      AnimalDialog::ShowDialog(Bakery());
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("ProductDialog/harvest/0"));
    });
    // One loaf was paid for by PayForBread, the other has just been baked.
    EXPECT_EQ(Count(kBread), 2);
    Do(me, [&] {
      me.Tap({"tradingBtn", "PlaneDialog/orderContent/0/card"});
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("sendSelfOrderBtn"));
    });
    EXPECT_EQ(Count(kBread), 0) << "it is delivered";
    // A crop is left in the ground, so the comparison at the end also covers plots that were sown
    // without a line.
    Work(me, "PlantPanel/seeds/0");
  }

  static void Build(Doer& me) {
    const int bushes = GameManager::UserResourceManager().GetBuildNum(kBush);
    Do(me, [&] {
      BuildStoreDialog::ShowDialog(BuildingType::Garnish);
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("rows/bush/back"));
      me.test.Play(1.5);
      EXPECT_TRUE(me.person.Tap("BuildEdit/confirmButton"));
    });
    // The bush counts as built as soon as it is confirmed, before any answer.
    EXPECT_EQ(GameManager::UserResourceManager().GetBuildNum(kBush), bushes + 1);
  }

  static void ClearLand(Doer& me) {
    // Takes the last of the plots that can be unlocked now.
    const Ref<MapConstruction> plot = GameManager::MapLockModule().canUnlockPrefabs.rbegin()->second;
    Do(me, [&] {
      plot->OnShortClick();
      me.test.Play(1);
      EXPECT_TRUE(me.person.Tap("MapExDialog/extendBtn"));
    });
    // Clearing takes time, so the plot is on its way and not yet open.
    EXPECT_EQ(MapUnLockState(plot->mapState), MapUnLockState::UnLocking);
  }

  static void Talk(Doer& me) {
    ConversationHandler& talks = SocialController::Instance().convHandler;
    const std::string self = LoginHelper::GetUserId();
    // Pinned and read marks are made on two different talks, so Seen shows whether each of them
    // has stayed where it was put.
    talks.MarkConversationPinned(SingleConversationId(kGranny, std::stoi(self)));
    talks.MarkConversationRead(SingleConversationId(kBaker, std::stoi(self)));
    Do(me, [&] {
      me.Tap({"chatBtn", "friendsTab"});
      me.test.Play(1);
      EXPECT_TRUE(me.person.Type("chatInputField", "With pleasure."));
      EXPECT_TRUE(me.person.Tap("sendButton"));
    });
  }

  static void EnterTunnel(Doer& me) {
    // The critic is told first, because the complaints begin as soon as the line stops. The dialog
    // is closed and not confirmed: the player goes on without a line.
    me.test.critic.Tolerate("");
    me.test.web.Stop();
    me.Tap({"ReConnectDialog/closeButton"});
  }
  static void PlayInTheTunnel(Doer& me) {
    ASSERT_NO_FATAL_FAILURE(Sail(me));
    me.GoHome();
    // The oven stands at home, so the baking is done between two voyages. The second voyage brings
    // the player back to the island before the line goes.
    Bake(me);
    ASSERT_NO_FATAL_FAILURE(Sail(me));
    EnterTunnel(me);
    // The order matters: ClearATree starts on the island and ends at home, where the rest takes
    // place, and PayForBread comes before GrowAndBake, which needs its loaf.
    for (auto* play : {ClearATree, PayForBread, CallOnGranny, GrowAndBake, Build, ClearLand, Talk}) play(me);
  }

  // --- What the player sees ---

  static std::string Seen() {
    // One text for everything makes a single comparison enough, and a failure shows the line that
    // differs. A message that turns up as unsent on one side only would show here too.
    std::string all =
        fmt::format("{} coins, {} gems, {} wheat\n", Count(kCoinKey), Count(kDiamondKey), Count(kWheat));
    for (const LocalConv& talk : ConversationDBUtil::GetAllLocalConversationList()) {
      all += fmt::format("{}: unread {}, pinned {}\n", talk.conversationID, talk.unreadCount, talk.isPinned);
      for (const LocalChatLog& unsent : ChatDbUtil::GetUnsent(talk.conversationID))
        all += fmt::format("{} {}\n", unsent.content, unsent.status);
    }
    return all;
  }
  // The stocks are compared before sailing, which might change them. Only a fresh voyage loads the
  // island again and shows whether the tree is still gone, so the two sides are compared once more
  // after it.
  void ExpectNothingHasChanged(Doer& me) {
    EXPECT_EQ(me.Differences(), "");
    EXPECT_EQ(Seen(), seen_);
    ASSERT_NO_FATAL_FAILURE(Sail(me));
    EXPECT_FALSE(Expedition().GetConstruction(kFirstTree));
    EXPECT_EQ(me.Differences(), "");
  }

  // The player starts the game, sees that there is no line, and closes it. Later the device's clock is set
  // forward.
  void StartInVain(double time) {
    // This game uses the same folder as the one before, so it finds the requests that one left
    // waiting, and has to leave them for the next.
    TestGame game(folder_);
    game.critic.Tolerate("");
    game.clock.SetUtc(time);
    game.web.Stop();
    game.game.Start();
    game.Play(5);
    const std::string file = Files::DataFolder() + "/waiting-" + LoginHelper::GetUserId();
    ws::WaitingRequests list;
    ASSERT_TRUE(list.ParseFromString(Files::Read(file).value_or("")));
    // The time is in milliseconds, so this takes off 86,400,000, one day. To the next game the
    // list looks a day older than it is, as after a clock set forward.
    list.set_written(list.written() - 24 * 60 * kMinute * 1000);
    Files::Write(file, list.SerializeAsString());
  }

  // The folder belongs to the fixture and so outlasts each game in it, which lets the next one
  // find the files.
  TempFolder folder_;
  std::string seen_;
};

// False means that the line comes back to the running game, true that the game is closed in the
// tunnel and opened again.
class LongTunnelTest : public TunnelTest, public testing::WithParamInterface<bool> {};

TEST_P(LongTunnelTest, EverythingIsAsItWasLeft) {
  double time = 0;
  {
    Doer me(kTunnel, folder_);
    AskForBread(me);
    PlayInTheTunnel(me);
    // A fatal failure inside PlayInTheTunnel ends only that function, so the test has to stop
    // itself here.
    if (HasFatalFailure()) return;
    // Written down before the ten minutes, so nothing that happens by itself in that time may
    // change it.
    seen_ = Seen();
    Wait(me, 10 * kMinute);
    time = me.test.clock.Utc();
    if (!GetParam()) {
      me.test.web.Start();
      me.test.Play(12);
      return ExpectNothingHasChanged(me);
    }
  }
  // The first game has ended with its block, so two games don't share the folder at once.
  // StartInVain begins at time + 5 and plays 5 seconds, so the game opened at time + 20 is later
  // than both.
  ASSERT_NO_FATAL_FAILURE(StartInVain(time + 5));
  Doer again(kTunnel, folder_, time + 20);
  again.test.Play(3);
  ExpectNothingHasChanged(again);
}

INSTANTIATE_TEST_SUITE_P(TheGame, LongTunnelTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "IsOpenedAgain" : "GoesOn"; });

// By the time the claims arrive, a new day has begun, and the rewards have been sent by letter.
TEST_F(TunnelTest, WhatWasClaimedBeforeMidnightStaysClaimed) {
  constexpr const char* kClaim = "activity.prog.claim";
  Doer me(kTunnel);
  // Without this progress the server would have no stage 3 to give for the plane task.
  me.OnServer([](server::Player& player) { server::AdvanceTrack(player, "planeTask", 3); });
  EnterTunnel(me);
  ProgDataModule& tracks = GameManager::ProgDataModule();
  for (const auto& [key, stage] : {std::pair(ProgKey::planeTask, 3), {ProgKey::dragon, 1}}) {
    // The claim names the day it belongs to, and the game still knows that day when the claim is
    // made.
    const int day = tracks.GetProgDataItem(key).sid;
    tracks.SendProgClaimReq(stage, day, key);
    // The game marks the stage as claimed by itself, since no answer will come for a while.
    tracks.SetProgClaim(stage, day, key);
  }
  // 86,400 seconds cross midnight whatever the hour was.
  Wait(me, 24 * 60 * kMinute);
  me.test.web.Start();
  me.test.Play(12);
  // Both claims have reached the server, once each.
  EXPECT_EQ(me.test.server.game.answered[kClaim], 2);
  EXPECT_EQ(me.Differences(), "");
}

// Meanwhile the shop has other goods.
TEST_F(TunnelTest, WhatWasTakenAndBoughtStaysSoWeeksLater) {
  Doer me(kTunnel);
  me.Have(kDiamondKey, 200);
  EnterTunnel(me);
  const int before = Count(kDiamondKey);
  Do(me, [&] { me.Tap({"mailBtn", "MailDialog/mails/0/mailContentBtn", "MailContentDialog/sureBtn"}); });
  // The letter's gems can be spent before the server knows that it was opened.
  EXPECT_GT(Count(kDiamondKey), before);
  const int gems = Count(kDiamondKey);
  Do(me, [&] {
    me.Tap({"newShopBtn", "RechargeStoreDialog/tabs/2", "goods/0/price", "OnSureGemStoreDialog/price"});
  });
  EXPECT_LT(Count(kDiamondKey), gems);
  // One minute past its lifetime the letter would be gone, had it not been opened in time.
  Wait(me, kMailLifetime + kMinute);
  me.test.web.Start();
  me.test.Play(12);
  // Exactly one answer each: both were asked after all, and neither was asked twice.
  for (const char* event : {"mail.reward.get", "shop.daily.gem"})
    EXPECT_EQ(me.test.server.game.answered[event], 1) << event;
  EXPECT_EQ(me.Differences(), "");
}

// The order has come by itself meanwhile.
TEST_F(TunnelTest, WhoHurriedAnOrderHasTheGemsBackWhenItsWaitIsOver) {
  Doer me(kTunnel);
  me.Have(kDiamondKey, 200);
  const int64_t order = OrderBoard::OwnOrders().front()->orderid();
  me.OnServer([order](server::Player& player) {
    // The wait is set while there is a line, so the game knows of the ten minutes it is about to
    // buy off.
    server::MakeWait(player, server::EditOrder(player, order), 10 * kMinute);
  });
  EnterTunnel(me);
  EXPECT_TRUE(
      GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Order, 0, 10 * kMinute, order, 0));
  EXPECT_LT(Count(kDiamondKey), 200);
  // Twice the wait goes by, so by the time the server hears of the purchase there is nothing left
  // to hurry, and the gems are given back.
  Wait(me, 20 * kMinute);
  me.test.web.Start();
  me.test.Play(12);
  EXPECT_EQ(me.test.server.game.answered["resource.time.exchange"], 1);
  EXPECT_EQ(Count(kDiamondKey), 200);
  EXPECT_EQ(me.Differences(), "");
}

// The game goes on with the buff until it hears that there is none any more.
TEST_F(TunnelTest, WhatWasSownWithABuffThatEndedMeanwhileIsHarvested) {
  constexpr int kGoldenRain = 50307;
  Doer me(kTunnel);
  me.OnServer([](server::Player& player) { server::GiveReward(player, kGoldenRain, 1); });
  const int usual =
      GameManager::ConfigModule().newConfigTable.itemConfigData->GetOrDefault(kWheat)->buildTime;
  const int time = GameManager::BuffModule().GetItemProductTime(kWheat);
  // The buff has to save more than twice kUnderWay; with less, the harvest below would hardly be
  // early by the usual time, and the test would show nothing.
  ASSERT_LT(time + 2 * server::kUnderWay, usual);
  EnterTunnel(me);
  // The buff ends on the server alone. The game has no line to hear it and goes on reckoning with
  // the shorter time.
  me.test.server.realm.Do([&] { server::EndBlessing(me.ServerPlayer(), kGoldenRain); });
  Work(me, "HarvestDialog/collectButton");
  Work(me, "PlantPanel/seeds/0");
  // The missing second is made up by the play inside Work: 1.7 seconds after sowing and another
  // 1.2 before the harvest, so the wheat is ripe by the buff's time but not by the usual one.
  me.test.clock.Step(time - 1);
  Work(me, "HarvestDialog/collectButton");
  const int wheat = Count(kWheat);
  EXPECT_GT(wheat, 0);
  me.test.web.Start();
  me.test.Play(12);
  // The server has taken the early harvest as it was, or the count would have been put right by
  // now.
  EXPECT_EQ(Count(kWheat), wheat);
  EXPECT_EQ(me.Differences(), "");
}

}  // namespace
}  // namespace game
