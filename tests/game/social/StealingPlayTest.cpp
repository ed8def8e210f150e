// Raccoons, by taps: the player's own on a neighbour's island, and those of others at home.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/level/LevelDialog.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/social/CropStealingModule.h"
#include "game/social/PropItemModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingBubbles.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/Calendar.h"
#include "server/features/Defences.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/neighbours/Habits.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/game/social/Caller.h"

namespace game {
namespace {

using enum CropStealingState;

// Some tests count on from kThief to get more thieves, up to 90005, and that range takes in kHost.
constexpr int kHost = 90004, kThief = 90001, kNet = 116, kDog = 216;
constexpr int kCourage = 4;    // a raccoon gives up when it is chased for the so many-th time
constexpr double kSteal = 91;  // as many seconds as stealing wheat takes, and one more

// Ripe wheat on all their fields. Returns these, the oldest first.
std::vector<int64_t> Ripen(server::Player& player) {
  std::vector<int64_t> plots;
  for (auto& [id, product] : server::EditProducts(player, server::Now())) {
    // The products also include those of other buildings, which are left as they are.
    if (server::GetBuilding(player, id).unit != kPlowland) continue;
    ProductSlot& crop = product.output[0];
    // The slot is written anew but keeps its productId, by which thefts refer to the crop. The
    // right side is evaluated before the assignment, so the old id is still there to be read.
    crop = {.itemId = kWheat,
            .state = SlotStatus::Complete,
            .finishTime = server::Now(),
            .productId = crop.productId};
    plots.push_back(id);
  }
  return plots;
}

// Puts the prop into the player's stock first, so that there is one to mount. What mounting writes
// into `nobody` goes no further, so the tests call this before the client starts.
void Guard(server::Player& player, int64_t plot, int prop = kNet) {
  server::MountMessages nobody;
  server::GiveItems(player, {{prop, 1}});
  server::MountProp(player, plot, prop, nobody);
}

// The gestures that the raccoon tests share. It isn't a testing::Test itself, which lets the
// restart tests derive a Game from it and build several, one after another, within a single test.
class StealingPlay : protected Caller {
 protected:
  using Caller::Caller;
  // Kept apart from the constructor so that a test can first prepare the server's state, which the
  // client then loads. ASSERT_TRUE also needs a function that returns void, so it couldn't stand
  // in a constructor.
  void Start() {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  // The camera gets 0.3 seconds to arrive before the position is turned into a point on the
  // screen; a point worked out earlier would miss. The longer wait afterwards is for whatever the
  // tap opens.
  void TapOn(const Object& thing) {
    LookAt(thing.Position());
    test.Play(0.3);
    person.TapAt(OnScreen(thing.Position() + Vec3(0, 0.4f, 0)));
    test.Play(0.8);
  }
  void TapTower() {
    TapOn(*GameManager::UserResourceManager()
               .GetConstructionAssets(int(SpecialBuildingUnitId::CropStealingHalt))
               .front());
  }
  void GoHome() {
    Tap("FriendUI/backBtn");
    test.Play(2.5);
  }
  // The field of the visited island on which this crop grows.
  static const Soil& Field(int64_t uid) {
    // The plots that Ripen returns serve as crop ids here. Bare fields are passed over, so a plot
    // whose crop is gone ends in the exception.
    for (const Soil* soil : Soil::GetSoils(OnIsland::Visited))
      if (soil->plant && soil->plant->uid == uid) return *soil;
    throw std::runtime_error("no such field");
  }
  // A warning may follow the dispatch, for instance when a dog guards the field. Confirming it is
  // left to the caller.
  void SendTo(int64_t plot) {
    TapOn(*Field(plot).object);
    Tap("BubbleCropStealDispatch/dispatchBtn");
  }
  // The sign is found through the raccoon's own object, so several raccoons can't be mixed up. On
  // one at work this tap counts as a chase; on one that has finished it opens the window that
  // leads to its owner.
  void TapBadge(const CropStealingNpc& thief) {
    LookAt(thief.object->Position());
    test.Play(0.6);
    const auto* badge = GameManager::BubbleModule().Get<BubbleCropStealingOtherState>(*thief.object);
    ASSERT_TRUE(badge);
    person.TapAt(Box::Of(badge->object)->OnScreen().Center());
    test.Play(1.2);
  }
  // Once, by the raccoon itself.
  void Chase(const CropStealingNpc& thief) {
    // The aim is one unit above the raccoon's position, at its body and not at the ground. The
    // wait afterwards lets the chase take effect before a test reads the courage that is left.
    LookAt(thief.object->Position());
    test.Play(0.3);
    person.TapAt(OnScreen(thief.object->Position() + Vec3(0, 1, 0)));
    test.Play(1.2);
  }
  // Inside this class and its fixtures the name hides the enumerator Stealing, which `using enum`
  // brings into the namespace. A plain TEST still sees the enumerator.
  static CropStealingModule& Stealing() { return GameManager::CropStealingModule(); }
};

// The neighbours are quietened before a test prepares anything, so that the numbers of thieves it
// expects rest on the thefts it begins itself.
class StealingPlayTest : public testing::Test, protected StealingPlay {
 protected:
  StealingPlayTest() : StealingPlay(Level{12}) { server::QuietenNeighbours(realm); }
};

TEST_F(StealingPlayTest, ARaccoonIsSentOutAndBringsWheat) {
  std::vector<int64_t> plots;
  realm.Do([&] {
    plots = Ripen(realm.GetPlayer(kHost));
    // Only the third field gets a net. The first two raccoons go to open fields, and the last one
    // is sent here to be caught.
    Guard(realm.GetPlayer(kHost), plots[2]);
  });
  Start();
  TapTower();
  Look("steal-tower");
  Tap("StealNpcListDialog/infoBtn");
  Look("steal-info");
  Tap("StealInfoDialog/confirm");
  Tap("stealNpcList/0/idleBtn");
  EXPECT_TRUE(person.Sees("FriendDialog"));

  SetOut(kHost);
  TapOn(*Field(plots[0]).object);
  Look("steal-dispatch");
  Tap("BubbleCropStealDispatch/dispatchBtn");
  Look("steal-risk");
  Tap("VisitPromptDialog/confirm");
  test.Play(1);
  // Of five thefts one is used. Two more dispatches follow, and the recall in between gives
  // nothing back, so the count goes 4, 3 and ends at 2.
  EXPECT_EQ(Stealing().StealRemainCount(), 4);
  Look("steal-at-work");
  TapOn(*Field(plots[0]).object);
  EXPECT_FALSE(person.Sees("BubbleCropStealDispatch")) << "it is taken";

  IdleTipDialog::ShowDialog();
  Look("steal-nobody-free");
  Tap("IdleTipDialog/sure");
  Look("steal-list-busy");
  person.PressBack();
  test.Play(0.7);

  // Another raccoon is called back, and a third one meets the net.
  SendTo(plots[1]);
  test.Play(1);
  LookAt(Field(plots[1]).object->Position());
  // Raccoon 1 is still at work, so the second dispatch must have taken number 2.
  const ws::NpcStealData* second = Stealing().GetNpcStealDataWithSelfById(2);
  ASSERT_TRUE(second);
  EXPECT_EQ(second->targetid(), plots[1]);
  // The view is remembered before the badge is tapped, to show afterwards that the tap didn't move
  // the camera.
  const Vec3 seen = Run::Get<CameraPerspective>().GetPose().center;
  Tap("BubbleCropStealingSelfState/badgeBtn");
  Look("steal-recall");
  EXPECT_EQ(Run::Get<CameraPerspective>().GetPose().center, seen) << "the next tap is for what came up there";
  Tap("BubbleCropStealProgress/actionBtn");
  test.Play(1);
  // There are three raccoons: the first is at work, the recalled one is free again and the last
  // hasn't been out.
  EXPECT_EQ(Stealing().GetAllStateNpcStealDataWithSelf({Idle}).size(), 2u);
  SendTo(plots[2]);
  for (const char* moment : {"walks-in", "caught", "floats", "away"}) {
    test.Play(1.3);
    album.Add(std::string("steal-") + moment);
  }
  ASSERT_TRUE(person.WaitFor("VisitPromptDialog"));
  Look("steal-caught-told");
  // A tap beside the window must neither close it nor reach the island behind it.
  person.TapAt({5, 300});
  test.Play(1);
  EXPECT_TRUE(person.Sees("VisitPromptDialog")) << "that was meant for what lies behind it";
  Tap("VisitPromptDialog/confirm");
  EXPECT_EQ(Stealing().StealRemainCount(), 2);

  const int wheat = Count(kWheat);
  // The first raccoon set out some time ago, so waiting the whole span again is sure to see it
  // finished.
  test.Play(kSteal);
  GoHome();
  test.Play(1);
  LookAt(GameManager::UserResourceManager().GetConstructionAssets(12805).front()->Position());
  Look("steal-back");
  EXPECT_FALSE(person.Sees("CropStealingBillboard/cropStealingBillboard")) << "a clock that stands still";
  // The reward is refused at both places where it can be collected, over the tower and in the
  // list. Both must keep their offer, and only after the refusal is lifted does the wheat arrive,
  // once.
  test.server.game.refused["npc.get.steal.reward"] = NetWorkErrorCode::StateError;
  test.critic.Expect("npc.get.steal.reward");
  Tap("BubbleProductStatePrefab/onClickBtn");
  EXPECT_TRUE(person.Sees("BubbleProductStatePrefab")) << "nothing is lost";
  TapTower();
  Look("steal-list-back");
  Tap("stealNpcList/0/collectBtn");
  test.Play(1);
  EXPECT_TRUE(person.Sees("stealNpcList/0/collectBtn")) << "nothing is lost";
  test.server.game.refused.clear();
  Tap("stealNpcList/0/collectBtn");
  test.Play(2);
  EXPECT_EQ(Count(kWheat), wheat + 1);
  // Differences() compares what client and server report about the same player. An empty text
  // means that they agree, and other text names what doesn't match.
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, NewsOfARaccoonMayComeInTheFrameInWhichTheListCloses) {
  Start();
  StealNpcListDialog::ShowDialog();
  test.Play(1);
  // The list is destroyed directly and the event raised with no time played in between, so a
  // listener that outlived its window would be called on it.
  GameManager::UIModule().GetTopDialog()->object->DestroyNow();
  Stealing().RefreshBuildBubbleShowEvent.Raise(
      1);  // a listener that fails would be a complaint of the critic
}

TEST_F(StealingPlayTest, ADogLeavesItsLookoutForARaccoonAndReturnsToIt) {
  std::vector<int64_t> plots;
  realm.Do([&] {
    plots = Ripen(realm.GetPlayer(kHost));
    Guard(realm.GetPlayer(kHost), plots[2], kDog);
  });
  Start();
  SetOut(kHost);
  SendTo(plots[2]);
  Tap("VisitPromptDialog/confirm");
  const Object& plot = *Field(plots[2]).object;
  // Dog and raccoon are looked up by name beneath the field's object, so both belong to this very
  // plot.
  const Object* dog = plot.FindDeep("Animal");
  ASSERT_TRUE(dog);
  const Vec3 lookout = dog->Position();
  EXPECT_GT(lookout.y, plot.Position().y + 1) << "above the ripe crop";

  const Object* raccoon = plot.FindDeep("BalloonPoint");
  ASSERT_TRUE(raccoon);
  const Vec3 before = raccoon->Position();
  test.Play(0.3);
  // The product is positive when the step points where the raccoon looks: facing (0, 0, 1), a step
  // of 0.2 ahead gives 0.2 and a step back gives -0.2.
  EXPECT_GT(glm::dot(raccoon->Position() - before, raccoon->Forward()), 0) << "it walks backwards";

  // The largest distance over 12 looks, 4.8 seconds in all, is kept. A single look might find the
  // dog at its post before it left or after it came back.
  float farthest = 0;
  for (int moment = 0; moment < 12; ++moment) {
    test.Play(0.4);
    album.Add("dog-" + std::to_string(moment));
    farthest = std::max(farthest, glm::distance(dog->Position(), lookout));
  }
  EXPECT_GT(farthest, 1.5f);
  ASSERT_TRUE(person.WaitFor("VisitPromptDialog"));
  // By the time the player is told, the dog must be on its lookout again, to within a hundredth of
  // a unit.
  EXPECT_NEAR(glm::distance(dog->Position(), lookout), 0, 0.01f);
}

TEST_F(StealingPlayTest, TwoFriendsChaseEachOthersRaccoonsWhileBothPlay) {
  // Anna is a second client on the same server. She acts by sending requests with Ask, and what
  // the server pushes to her can be read back.
  SecondPlayer anna(test.server, 12);
  std::vector<int64_t> hers, mine;
  realm.Do([&] {
    server::Befriend(realm, anna.id, ServerPlayer().id);
    hers = Ripen(anna.player);
    mine = Ripen(ServerPlayer());
  });
  Start();

  // Hers comes before the player's eyes, and the banner leads to it.
  ws::NpcStealReq request({.npcid = 1, .itemid = kWheat, .targetid = mine[0], .touserid = ServerPlayer().id});
  // Only the server's slot knows the product that grows on the plot, so the request is completed
  // there before it is sent.
  realm.Do([&] {
    request.set_productid(
        server::EditProducts(ServerPlayer(), server::Now()).at(mine[0]).output[0].productId);
  });
  ASSERT_EQ(anna.game.Ask("npc.steal.apply", request).code, 0);
  ASSERT_TRUE(person.WaitFor("productHelp"));
  Look("steal-friend-comes");
  // The banner gives way while a window is open and gains are shown, and must come back once the
  // windows are closed.
  LevelDialog::ShowDialog();
  test.Play(0.5);
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kWheat, 2}}, .addData = AddData::Done, .startPos = {800, 400}});
  test.Play(1);
  EXPECT_FALSE(person.Sees("productHelp")) << "gains are counted there";
  GameManager::UIModule().CloseAllDialogs();
  ASSERT_TRUE(person.WaitFor("productHelp"));
  const int64_t product = Stealing().OtherNpcStealDataList().at(0).productid();
  ASSERT_TRUE(Stealing().GetOtherCropStealingNpcObject(product));
  for (int time = 0; time < kCourage; ++time) {
    // The owner is told once, when the raccoon gives up. Before each of the four chases there must
    // be no message, and after the last exactly one.
    EXPECT_TRUE(anna.game.Pushes<ws::PushSelfNpcStealDriveResp>("game.npc.steal.drive").empty()) << time;
    Chase(*Stealing().GetOtherCropStealingNpcObject(product));
  }
  EXPECT_EQ(anna.game.Pushes<ws::PushSelfNpcStealDriveResp>("game.npc.steal.drive").size(), 1u);

  // The player's is chased in its turn, and they see that.
  SetOut(anna.id);
  SendTo(hers[0]);
  if (person.Sees("VisitPromptDialog")) Tap("VisitPromptDialog/confirm");
  test.Play(1);
  // Held as a constant Ref that is never assigned again, so when it turns false below, the raccoon
  // itself has been destroyed.
  const Ref<CropStealingNpc> thief =
      Stealing().GetVisitOtherCropStealingNpcObject(Stealing().GetNpcStealDataWithSelfById(1)->productid());
  ASSERT_TRUE(thief);
  // A chase names the raccoon by its owner and number, not by the field. Here that is the player's
  // own raccoon 1.
  const ws::NpcStealDriveReq drive({.userid = ServerPlayer().id, .npcid = 1});
  for (int time = 0; time < kCourage; ++time) EXPECT_EQ(anna.game.Ask("npc.steal.drive", drive).code, 0);
  // After three seconds the raccoon must still be seen running, and after eight more it must be
  // gone. It may not vanish the moment its courage is spent.
  test.Play(3);
  Look("steal-friend-chases");
  EXPECT_TRUE(thief) << "it runs before the player's eyes";
  test.Play(8);
  EXPECT_FALSE(thief);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, AGuestAndTheHostChaseARaccoonTogetherAndBothGetWhatItDrops) {
  SecondPlayer ben(test.server, 12);
  server::Theft theft;
  realm.Do([&] {
    server::Befriend(realm, ben.id, ServerPlayer().id);
    // Steal takes the thief, the number of the raccoon, the host, the plot and the moment at which
    // the theft began. The theft it returns carries the product, by which the client finds the
    // raccoon.
    theft = server::Steal(realm.GetPlayer(kThief), 1, ben.player, Ripen(ben.player)[0], server::Now());
  });
  Start();
  SetOut(ben.id);
  // Looks the raccoon up anew at every call, so it can also tell that the raccoon is gone. A
  // pointer kept from the start couldn't be used after that.
  const auto thief = [&] { return Stealing().GetVisitOtherCropStealingNpcObject(theft.product); };
  ASSERT_TRUE(thief());
  // Both stocks are noted before the first chase, since at the end each of the two must have
  // gained exactly one wheat.
  const int mine = Count(kWheat), bens = server::CountItem(ben.player, kWheat);
  const auto courage = [&] { return thief()->GetNpcStealData().courage(); };
  Chase(*thief());
  EXPECT_EQ(courage(), kCourage - 1);
  Look("steal-guest-chases");

  const ws::NpcStealDriveReq drive({.userid = kThief, .npcid = 1});
  EXPECT_EQ(ben.game.Ask("npc.steal.drive", drive).code, 0);
  test.Play(1);
  EXPECT_EQ(courage(), kCourage - 2) << "a friend's finger counts, too";
  EXPECT_EQ(ben.game.Ask("npc.steal.drive", drive).code, 0);
  test.Play(1);
  // Courage goes from 4 to 3 by the player, to 2 and 1 by Ben, and to 0 here. Ben's next request
  // comes too late and is still answered with code 0.
  Chase(*thief());
  EXPECT_EQ(ben.game.Ask("npc.steal.drive", drive).code, 0) << "who comes too late has done nothing wrong";
  test.Play(6);
  EXPECT_FALSE(thief());
  EXPECT_EQ(Count(kWheat), mine + 1);
  EXPECT_EQ(server::CountItem(ben.player, kWheat), bens + 1);
  EXPECT_EQ(Differences(), "");
}

// A camera that flew to the harvest would take the raccoon out of sight.
TEST_F(StealingPlayTest, AFingerThatMissesAChasedRaccoonHarvestsNothing) {
  std::vector<int64_t> plots;
  server::Theft chased;
  realm.Do([&] {
    plots = Ripen(ServerPlayer());
    server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), plots[0], server::Now());
    chased = server::Steal(realm.GetPlayer(kThief + 1), 1, ServerPlayer(), plots[1], server::Now());
  });
  Start();
  const auto thief = [&] { return Stealing().GetOtherCropStealingNpcObject(chased.product); };
  ASSERT_TRUE(thief());
  Chase(*thief());
  const auto fields = Soil::GetSoils();
  // The last ripe field has no raccoon on it, so without a chase going on a tap there would open
  // the harvest.
  const auto beside =
      std::ranges::find(fields, plots.back(), [](const Soil* soil) { return soil->GetUid(); });
  ASSERT_NE(beside, fields.end());
  LookAt((*beside)->object->Position());
  // Taps the field beside the raccoon. One call lasts half a second, which keeps the chase going
  // from tap to tap.
  const auto miss = [&] {
    test.Play(0.4);
    person.TapAt(OnScreen(*(*beside)->object));
    test.Play(0.1);
  };
  // The chase above left 3. Each round first checks 3, 2 and 1, and its miss then takes one more,
  // so after the third round no courage is left.
  for (int time = 1; time < kCourage; ++time) {
    ASSERT_TRUE(thief());
    EXPECT_EQ(thief()->GetNpcStealData().courage(), kCourage - time);
    miss();
  }
  test.Play(0.2);
  EXPECT_FALSE(thief()) << "it has given up";
  // The raccoon has just gone, and a finger still in motion must not harvest. Two seconds later
  // the very same tap opens the dialog.
  miss();
  EXPECT_FALSE(person.Sees("HarvestDialog"));
  test.Play(2);
  miss();
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("HarvestDialog"));
}

TEST_F(StealingPlayTest, ARaccoonWhoseCropIsHarvestedRunsOffAndLeavesTheFieldFree) {
  server::Theft theft;
  realm.Do([&] {
    theft =
        server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), Ripen(ServerPlayer())[0], server::Now());
  });
  Start();
  // The Ref is held from before the harvest, because the test follows this one raccoon until it is
  // destroyed.
  const Ref<CropStealingNpc> thief = Stealing().GetOtherCropStealingNpcObject(theft.product);
  ASSERT_TRUE(thief);
  LookAt(thief->object->Position());
  // The place is noted while the raccoon still stands on the field, for both the tap and the
  // distance it covers later.
  const Vec3 field = thief->object->Position();
  // The harvest is called on the plant directly, without the dialog and the finger, as only the
  // raccoon's answer to it matters here.
  Plant::On(theft.plot)->HarvestServer();
  test.Play(0.5);
  person.TapAt(OnScreen(field));
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("PlantPanel")) << "the field can be sown at once";
  test.Play(2);
  // The news of the harvest is given a second time, while the raccoon is already running. It must
  // not lose its model over that.
  Stealing().PushPlantHarvestRefreshSelfSceneOtherNpcStealState(theft.plot);
  EXPECT_TRUE(thief->object->GetInChildren<ModelView>()) << "whatever becomes of the field meanwhile";
  for (int picture = 0; picture < 5; ++picture) {
    album.Add(fmt::format("thief-runs-off-{}", picture));
    test.Play(0.4);
  }
  ASSERT_TRUE(thief);
  const Vec3 now = thief->object->Position();
  // About five seconds have passed since the harvest, and more than 4 units must lie behind it by
  // then.
  EXPECT_GT(glm::distance(now, field), 4) << "it strolls";
  for (const Soil* bed : Soil::GetSoils())
    EXPECT_GT(glm::distance(bed->object->Position(), now), 1.5f) << "its way leads through the beds";
  test.Play(5);
  EXPECT_FALSE(thief);
}

TEST_F(StealingPlayTest, WhoeverIsAwayHasNoShareInTheRaccoonThatAGuestChases) {
  SecondPlayer ben(test.server, 12);
  realm.Do([&] {
    server::Befriend(realm, ben.id, ServerPlayer().id);
    server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), Ripen(ServerPlayer())[0], server::Now());
  });
  Start();
  // The player is on another island while Ben chases the raccoon at the player's home.
  SetOut(kHost);
  const int wheat = Count(kWheat);
  // Tips are strung together and not overwritten, so the empty text at the end proves that none
  // came at any moment.
  std::string said;
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said += tip.Message.Str(); });
  // Ben asks for the island before he chases, as a visitor would. The id goes as text here, but as
  // a number in the chase.
  const ws::GetFriendAssetReq look({.userid = std::to_string(ServerPlayer().id)});
  ASSERT_EQ(ben.game.Ask("friend.asset.get", look).code, 0);
  const ws::NpcStealDriveReq drive({.userid = kThief, .npcid = 1});
  for (int time = 0; time < kCourage; ++time) EXPECT_EQ(ben.game.Ask("npc.steal.drive", drive).code, 0);
  test.Play(3);
  // The raccoon must leave the player's list although they are away, while wheat and messages stay
  // as they were.
  EXPECT_TRUE(Stealing().OtherNpcStealDataList().empty());
  EXPECT_EQ(said, "");
  EXPECT_EQ(Count(kWheat), wheat);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, ARaccoonAtWorkIsSeenAmongWhatOthersHaveBitten) {
  Start();
  std::vector<Soil*> fields = Soil::GetSoils();
  // Bare fields are dropped, because each field that is used below is asked for the id of its
  // plant.
  std::erase_if(fields, [](const Soil* field) { return !field->plant; });
  // The camera is placed before sorting, since the order goes by height on the screen and would
  // change with the view.
  LookAt(fields.front()->object->Position());
  const auto height = [&](const Soil* field) { return OnScreen(field->object->Position()).y; };
  std::ranges::sort(fields, std::greater(), height);
  constexpr int kOthers = 4;
  int64_t product = 0;
  // This happens with the game already running, so the client must learn of all five raccoons as
  // they come.
  realm.Do([&] {
    Ripen(ServerPlayer());
    for (int i = 0; i <= kOthers; ++i) {
      // Stealing wheat takes less than kSteal, 91 seconds, so whatever began 300 seconds ago is
      // done and only the first raccoon is still busy.
      const int64_t begun = server::Now() - (i > 0 ? 300 : 0);  // the farthest is still at work
      const int64_t plot = fields[size_t(i)]->plant->uid;
      const server::Theft theft = server::Steal(realm.GetPlayer(kThief + i), 1, ServerPlayer(), plot, begun);
      if (i == 0) product = theft.product;
    }
  });
  test.Play(3);
  Look("steal-among-old");
  const CropStealingNpc* thief = Stealing().GetOtherCropStealingNpcObject(product);
  ASSERT_TRUE(thief);
  const auto* sign = GameManager::BubbleModule().Get<BubbleCropStealingOtherState>(*thief->object);
  ASSERT_TRUE(sign);
  // Full opacity means that the sign of the raccoon at work kept its place among the four others
  // and didn't fade for lack of room.
  EXPECT_EQ(sign->object->Get<Group>()->alpha, 1);
}

TEST_F(StealingPlayTest, LootFromBeforeTheStartWaitsOverTheTower) {
  realm.Do([&] {
    server::Player& host = realm.GetPlayer(kHost);
    // Begun 300 seconds ago, the theft is over before the client starts, so the loot must be found
    // on loading and not by watching it end.
    server::Steal(ServerPlayer(), 1, host, Ripen(host)[0], server::Now() - 300);
  });
  Start();
  const Vec3 tower = GameManager::UserResourceManager().GetConstructionAssets(12805).front()->Position();
  // The camera first stands 6 units off along both ground axes, where the billboard has to say
  // that loot waits. Over the tower itself the loot can then be tapped.
  LookAt(tower - Vec3(6, 0, 6));
  test.Play(1);
  EXPECT_EQ(person.Read("CropStealingBillboard/atHome"), LanguageHelper::Text("steal_loot_waits").Str())
      << "its sign would lie under the counters";
  LookAt(tower);
  test.Play(1);
  const int wheat = Count(kWheat);
  Tap("BubbleProductStatePrefab/onClickBtn");
  album.Add("loot-waits");
  EXPECT_EQ(Count(kWheat), wheat + 1);
}

TEST_F(StealingPlayTest, TheClockHangsBelowWhatAnotherRaccoonHasBrought) {
  realm.Do([&] {
    server::Player& host = realm.GetPlayer(kHost);
    const auto plots = Ripen(host);
    // One raccoon is long done and the other just begins, so the bubble with the loot and the
    // clock want room over the same tower at once.
    server::Steal(ServerPlayer(), 1, host, plots[0], server::Now() - 300);
    server::Steal(ServerPlayer(), 2, host, plots[1], server::Now());
  });
  Start();
  LookAt(GameManager::UserResourceManager().GetConstructionAssets(12805).front()->Position());
  test.Play(1);
  for (const char* sign : {"BubbleProductStatePrefab", "CropStealingBillboard"})
    EXPECT_EQ(person.Find(sign)->Get<Group>()->alpha, 1) << sign << " has faded for want of room";
}

TEST_F(StealingPlayTest, ARaccoonThatIsChasedOffTellsSoAndBringsCoins) {
  realm.Do([&] {
    server::Player& host = realm.GetPlayer(kHost);
    server::Steal(ServerPlayer(), 1, host, Ripen(host)[0], server::Now());
  });
  Start();
  // The list is opened before the chase, so its row must change before the player's eyes and not
  // merely be right when it is built.
  TapTower();
  EXPECT_TRUE(person.Sees("stealNpcList/0/stealBtn"));
  realm.Do([&] {
    // The host's chases are performed directly on the server, as many as it takes for the raccoon
    // to give up.
    for (int time = 0; time < kCourage; ++time)
      test.server.game.Perform(realm.GetPlayer(kHost), "npc.steal.drive",
                               ws::NpcStealDriveReq({.userid = ServerPlayer().id, .npcid = 1}));
  });
  test.Play(1);
  Look("steal-list-chased");
  EXPECT_EQ(person.Read("stealNpcList/0/descText"), "Old Barley chased it off.");
  EXPECT_TRUE(person.Sees("stealNpcList/0/cropIcon")) << "what it was after";
  // A raccoon that was chased off brings coins and not the crop, and collecting them makes it free
  // to be sent again.
  const int coins = Count(kCoinKey);
  Tap("stealNpcList/0/collectBtn");
  test.Play(1);
  EXPECT_TRUE(person.Sees("stealNpcList/0/idleBtn"));
  EXPECT_GT(Count(kCoinKey), coins);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, ARaccoonThatIsChasedOffBeforeThePlayersEyesIsNotJustGone) {
  std::vector<int64_t> plots;
  realm.Do([&] { plots = Ripen(realm.GetPlayer(kHost)); });
  Start();
  SetOut(kHost);
  SendTo(plots[0]);
  // The player stays on the island, so the raccoon is in view when the host chases it and its end
  // has to be explained by a message.
  test.Play(4);
  realm.Do([&] {
    for (int time = 0; time < kCourage; ++time)
      test.server.game.Perform(realm.GetPlayer(kHost), "npc.steal.drive",
                               ws::NpcStealDriveReq({.userid = ServerPlayer().id, .npcid = 1}));
  });
  test.Play(1);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Old Barley drove your raccoon away.");
}

TEST_F(StealingPlayTest, ForeignRaccoonsAreChasedOffOrLeadToTheirOwner) {
  std::vector<int64_t> plots;
  realm.Do([&] {
    server::Player &me = ServerPlayer(), &thief = realm.GetPlayer(kThief);
    plots = Ripen(me);
    Guard(me, plots[2]);
    // Three cases at once: the first raccoon is at work, the second has finished, and the third
    // went to the field with the net.
    server::Steal(thief, 1, me, plots[0], server::Now());
    server::Steal(thief, 2, me, plots[1], server::Now() - 300);
    server::Steal(thief, 3, me, plots[2], server::Now() - 300);
  });
  Start();
  EXPECT_EQ(Stealing().OtherNpcStealDataList().size(), 3u);
  LookAt(Soil::GetSoils().front()->object->Position());
  Look("thieves-at-home");
  const int64_t product = Stealing().OtherNpcStealDataList()[0].productid();
  CropStealingNpc* thief = Stealing().GetOtherCropStealingNpcObject(product);
  ASSERT_TRUE(thief);
  // The list's first entry is taken for the raccoon on the first plot. This check makes the test
  // stop if the order is ever another.
  ASSERT_EQ(thief->GetNpcStealData().targetid(), plots[0]);

  LookAt(thief->object->Position());
  test.Play(0.6);
  const auto* badge = GameManager::BubbleModule().Get<BubbleCropStealingOtherState>(*thief->object);
  ASSERT_TRUE(badge);
  constexpr float kInTheAir = 2.4f;
  // Four spots that all have to count as a hit: the sign's area for taps, the sign's middle, the
  // air above the raccoon and its body.
  const Vec2 places[] = {Box::Of(badge->taps->object)->OnScreen().Center(),
                         Box::Of(badge->object)->OnScreen().Center(),
                         OnScreen(thief->object->Position() + Vec3(0, kInTheAir, 0)),
                         OnScreen(thief->object->Position() + Vec3(0, 1, 0))};
  static_assert(std::size(places) == kCourage);
  // `left` runs from 4 to 1 and picks the places 0 to 3. Courage is read before each tap, so every
  // tap must have counted by the next round, 0.2 seconds later.
  for (int left = kCourage; left > 0; --left) {
    EXPECT_EQ(thief->GetNpcStealData().courage(), left) << "each of the quick taps counts";
    person.TapAt(places[kCourage - left]);
    test.Play(0.2);
    if (left == kCourage) Look("thief-jumps");
  }
  album.Add("thief-chased");
  // Holds the latest tip. The extra tap comes when the courage is already spent, and must not
  // bring up any message.
  Phrase said;
  const auto listening = Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message; });
  person.TapAt(OnScreen(thief->object->Position() + Vec3(0, 1, 0)));  // a quick finger
  test.Play(2);
  EXPECT_EQ(said.Str(), "") << "it is as good as gone";
  album.Add("thief-weeps");
  // The place is noted after the weeping, so the distance measures only the two seconds in which
  // it should be walking.
  const Vec3 before = thief->object->Position();
  test.Play(2);
  EXPECT_GT(glm::distance(thief->object->Position(), before), 1.5f) << "it stays where it is";
  album.Add("thief-walks");
  test.Play(3);
  EXPECT_FALSE(Stealing().GetOtherCropStealingNpcObject(product));
  EXPECT_EQ(Stealing().OtherNpcStealDataList().size(), 2u);
  EXPECT_EQ(Differences(), "");
  Tap("friendBtn");
  Tap("FriendDialog/tabs/6");
  Look("thief-news");
  person.PressBack();
  test.Play(0.7);

  // The finished raccoon on the second plot is picked by its plot. Its badge opens a window whose
  // button leads to the owner's island.
  for (const ws::NpcStealData& theft : Stealing().OtherNpcStealDataList())
    if (theft.targetid() == plots[1]) TapBadge(*Stealing().GetOtherCropStealingNpcObject(theft.productid()));
  Look("thief-visit");
  Tap("BubbleCropStealProgress/actionBtn");
  test.Play(4);
  EXPECT_TRUE(Visit().IsVisitingFriend());

  // A new theft begins at home during the visit, and the player's own state is then fetched while
  // still abroad. On the return the raccoon has to stand there.
  realm.Do([&] { server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), plots[3], server::Now()); });
  GameManager::BuildDataModule().GetUserAssetRespData();
  test.Play(1);
  GoHome();
  const auto& thieves = Stealing().OtherNpcStealDataList();
  const auto newcomer = std::ranges::find(thieves, plots[3], &ws::NpcStealData::targetid);
  ASSERT_NE(newcomer, thieves.end());
  EXPECT_TRUE(Stealing().GetOtherCropStealingNpcObject(newcomer->productid())) << "came during the visit";
}

TEST_F(StealingPlayTest, ARaccoonIsSentOnceHoweverSlowTheAnswer) {
  std::vector<int64_t> plots;
  realm.Do([&] { plots = Ripen(realm.GetPlayer(kHost)); });
  Start();
  SetOut(kHost);
  // With answers held back for 5 seconds, the first dispatch is still open when the second field
  // is tapped.
  test.web.faults.delay = 5;
  SendTo(plots[0]);
  TapOn(*Field(plots[1]).object);
  ASSERT_TRUE(person.WaitFor("BubbleCropStealDispatch/dispatchBtn"));
  EXPECT_TRUE(CropStealingModule::IsAsking());
  // Whether the button takes this tap doesn't matter, so the result is dropped. What counts is
  // that the server has answered only one dispatch, the one for the first field.
  static_cast<void>(person.Tap("BubbleCropStealDispatch/dispatchBtn"));
  test.Play(6);
  test.web.faults = {};
  test.Play(1);
  EXPECT_EQ(test.server.game.answered["npc.steal.apply"], 1);
  EXPECT_EQ(Stealing().GetNpcStealDataWithSelfById(1)->targetid(), plots[0]);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, ARaccoonThatCouldNotBeDrivenAwayIsThereAgain) {
  realm.Do([&] {
    server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), Ripen(ServerPlayer())[0], server::Now());
  });
  Start();
  // The product is kept, because after the refusal the raccoon is looked up once more by it.
  const int64_t product = Stealing().OtherNpcStealDataList().at(0).productid();
  test.server.game.refused["npc.steal.drive"] = NetWorkErrorCode::StateError;
  test.critic.Expect("npc.steal.drive");
  TapBadge(*Stealing().GetOtherCropStealingNpcObject(product));
  // Nine seconds outlast a raccoon's run out of sight, so the one that is found afterwards isn't
  // merely still on its way out.
  test.Play(9);
  EXPECT_TRUE(Stealing().GetOtherCropStealingNpcObject(product));
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, AHarvestCountsAlthoughARaccoonIsDoneBeforeTheFingerIsLifted) {
  std::vector<int64_t> plots;
  realm.Do([&] {
    plots = Ripen(ServerPlayer());
    server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), plots[0], server::Now());
  });
  Start();
  const int wheat = Count(kWheat);
  // The soils are kept and not the plants, since the plant is gone after the harvest while its
  // field remains.
  const Soil &robbed = *Plant::On(plots[0])->soil, &other = *Plant::On(plots[1])->soil;
  TapOn(*other.object);
  BeginDrag("HarvestDialog/collectButton");
  DragTo(other);
  DragTo(robbed);
  // The clock jumps past the end of the theft while the finger is still down on the robbed field,
  // so the raccoon finishes between harvesting and lifting.
  test.clock.Step(kSteal);
  test.Play(1);
  EndDrag();
  test.Play(1);
  // Both fields must have paid, the robbed one too, which makes at least two. The exact yield is
  // left open.
  EXPECT_GE(Count(kWheat), wheat + 2);
  EXPECT_FALSE(robbed.plant);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, ARaccoonThatComesForWhatTheFingerHasJustHarvestedGoesAgain) {
  std::vector<int64_t> plots;
  realm.Do([&] { plots = Ripen(ServerPlayer()); });
  Start();
  const Soil &robbed = *Plant::On(plots[0])->soil, &other = *Plant::On(plots[1])->soil;
  TapOn(*other.object);
  BeginDrag("HarvestDialog/collectButton");
  DragTo(other);
  DragTo(robbed);
  // On the client the field is already bare, though the finger hasn't been lifted. The theft is
  // then begun on that plot, so a raccoon arrives for a crop the player no longer sees.
  ASSERT_FALSE(robbed.plant);
  realm.Do([&] { server::Steal(realm.GetPlayer(kThief), 1, ServerPlayer(), plots[0], server::Now()); });
  test.Play(1);
  EndDrag();
  test.Play(9);  // it runs off
  EXPECT_FALSE(robbed.object->GetInChildren<CropStealingNpc>()) << "the server knows of none to chase";
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, NetsAreTakenFromStockAndThenBought) {
  // One net in stock and gems for more: the first placement uses up the net, and the second has to
  // be bought for one gem.
  realm.Do([&] { server::GiveItems(ServerPlayer(), {{kNet, 1}, {kDiamondKey, 100}}); });
  Start();
  const int gems = Count(kDiamondKey);
  TapTower();
  Tap("StealNpcListDialog/defenseTab");
  Look("defence-list");
  Tap("stealDefenseProps/0/placeBtn");
  test.Play(1.2);
  Look("defence-frame");
  Tap("CropStealDefenseFrame/confirmButton");
  test.Play(1);
  Look("defence-second");
  Tap("CropStealDefenseFrame/confirmButton");
  test.Play(0.5);
  Run::Get<Reconnection>().ReloadData();  // the server's state lacks both
  test.Play(2);
  // Both nets were placed but not yet known to the server when the state was loaded anew, and they
  // must survive that.
  EXPECT_EQ(GameManager::PropItemModule().PropItemDictionary().size(), 2u);
  Tap("CropStealDefenseFrame/cancelButton");
  test.Play(1.5);
  // Cancelling closes the frame and drops only the net in the hand. The two that were confirmed
  // stay.
  EXPECT_EQ(GameManager::PropItemModule().PropItemDictionary().size(), 2u);
  EXPECT_EQ(Count(kNet), 0);
  EXPECT_EQ(Count(kDiamondKey), gems - 1);
  EXPECT_EQ(Differences(), "");
  album.Add("defence-placed");

  // When the server refuses, what was placed vanishes again, and nothing is paid.
  test.server.game.refused["resource.unit.multi.operate"] = NetWorkErrorCode::StateError;
  test.server.game.refused["resource.props.exchange"] = NetWorkErrorCode::StateError;
  test.critic.Expect("resource.unit.multi.operate");
  test.critic.Tolerate("resource.props.exchange");
  TapTower();
  Tap("StealNpcListDialog/defenseTab");
  Tap("stealDefenseProps/0/placeBtn");
  test.Play(1.2);
  Tap("CropStealDefenseFrame/confirmButton");
  Tap("CropStealDefenseFrame/cancelButton");
  test.Play(4);
  // The third net is taken back after the refusal, so there are two again and the price of one gem
  // was paid only for the earlier purchase.
  EXPECT_EQ(GameManager::PropItemModule().PropItemDictionary().size(), 2u);
  EXPECT_EQ(Count(kDiamondKey), gems - 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, ADogIsAsLargeInTheHandAsOnItsLookout) {
  // Two dogs, so that after one has been placed the next is in the hand and both can be measured
  // in the same scene.
  realm.Do([&] { server::GiveItems(ServerPlayer(), {{kDog, 2}}); });
  Start();
  TapTower();
  Tap("StealNpcListDialog/defenseTab");
  Tap("stealDefenseProps/1/placeBtn");
  test.Play(1.2);
  Look("dog-ghost");
  Tap("CropStealDefenseFrame/confirmButton");
  test.Play(1);
  std::vector<float> sizes;
  // Every model in the scene is gone through by name, which finds the placed dog and the one in
  // the hand alike.
  for (const ModelView* view : GameManager::InitGameModule().spawnTransform->GetAllInChildren<ModelView>())
    if (view->Model() == "dog") sizes.push_back(view->object->LocalScale().x);
  ASSERT_EQ(sizes.size(), 2u) << "one guards, and the next is in the hand";
  EXPECT_NEAR(sizes[0], sizes[1], 0.01f);
}

TEST_F(StealingPlayTest, GemsThatAreBoughtForTheNextNetDontPayTheLastOneAgain) {
  realm.Do([&] {
    server::Player& player = ServerPlayer();
    // Pays all gems but one: of 57 it takes 56. That is just enough for a single net, as there is
    // none in stock.
    server::PayItems(player, {{kDiamondKey, server::AllItems(player).at(kDiamondKey) - 1}});
  });
  Start();
  TapTower();
  Tap("StealNpcListDialog/defenseTab");
  Tap("stealDefenseProps/0/placeBtn");
  test.Play(1.2);
  Tap("CropStealDefenseFrame/confirmButton");
  EXPECT_EQ(Count(kDiamondKey), 0);
  // The second net can't be paid, so gems are offered instead.
  Tap("CropStealDefenseFrame/confirmButton");
  ASSERT_TRUE(person.WaitFor("OfferTipDialog"));
  realm.Do([&] { server::GiveItems(ServerPlayer(), {{kDiamondKey, 30}}); });
  test.Play(1);
  // All 30 must still be there. If the net placed before were charged again, 29 would be left.
  EXPECT_EQ(Count(kDiamondKey), 30);
  EXPECT_EQ(Differences(), "");
}

// Nothing in the game opens these yet.
TEST_F(StealingPlayTest, ABusyRaccoonIsSentOnAndOneThatIsBackShowsItsLoot) {
  std::vector<int64_t> plots;
  realm.Do([&] { plots = Ripen(realm.GetPlayer(kHost)); });
  Start();
  SetOut(kHost);
  SendTo(plots[0]);
  // Raccoon 1 is sent on twice, first while it is busy on the first field, then after it has
  // finished on the second. Only the busy one can be cancelled in the dialog.
  for (const auto& [next, name] : {std::pair(plots[1], "busy"), std::pair(plots[2], "done")}) {
    NpcCropStealingTipDialog::ShowDialog(*Stealing().GetNpcStealDataWithSelfById(1), kWheat, next);
    Look(std::string("steal-reassign-") + name);
    EXPECT_EQ(person.Sees("NpcCropStealingTipDialog/cancelBtn"), next == plots[1]) << name;
    Tap("NpcCropStealingTipDialog/sureBtn");
    test.Play(1);
    const ws::NpcStealData& theft = *Stealing().GetNpcStealDataWithSelfById(1);
    EXPECT_EQ(theft.targetid(), next) << name;
    // Only the first round waits, so that the second finds the raccoon done.
    if (next == plots[1]) test.Play(kSteal);
  }
  Look("steal-loot");
  Tap("ResourceWheelOptionalRewardDialog/sendButton");

  CropStealingNpc* thief =
      Stealing().GetVisitOtherCropStealingNpcObject(Stealing().GetNpcStealDataWithSelfById(1)->productid());
  ASSERT_TRUE(thief);
  LookAt(thief->object->Position());
  // This loot is made up for the effect that is called directly below; it isn't what the theft
  // brought.
  const ws::CommonItemInfo loot({.itemid = kWheat, .itemcnt = 2});
  // The raccoon is destroyed in the end, and the plain pointer `thief` must not be used after
  // that. The Ref can still be asked whether the object exists.
  Ref<Object> figure = thief->object;
  thief->PlayCompleteEffect({loot});
  ASSERT_TRUE(person.WaitFor("BubbleCropStealingStateTip"));
  Look("steal-complete");
  person.TapAt({300, 300});
  test.Play(8);
  EXPECT_FALSE(figure);

  GoHome();
  Object* tower = GameManager::UserResourceManager().GetConstructionAssets(12805).front();
  LookAt(tower->Position());
  // The bubble is created on the tower by hand and given a finished theft, and its badge must lead
  // to the island where that took place.
  auto* badge = GameManager::BubbleModule().Create<BubbleCropStealingBuildState>(*tower);
  badge->SetCropState(BubbleCropStealingBuildState::State::Success,
                      *Stealing().GetNpcStealDataWithSelfById(1));
  Look("steal-result");
  Tap("BubbleCropStealingBuildState/badgeBtn");
  test.Play(4);
  EXPECT_TRUE(Visit().IsVisitingFriend());
}

TEST_F(StealingPlayTest, ALostConnectionLosesNoLoot) {
  std::vector<int64_t> plots;
  realm.Do([&] { plots = Ripen(realm.GetPlayer(kHost)); });
  Start();
  SetOut(kHost);
  SendTo(plots[0]);
  test.Play(kSteal);
  const int wheat = Count(kWheat);
  test.web.Cut();
  test.critic.Tolerate("");
  // The request is made while the line is cut, so the reward can only come after reconnecting.
  CropStealingModule::RequestNpcStealReward(1);
  Tap("ReConnectDialog/confirmButton", 0);
  ASSERT_TRUE(person.WaitFor("ResourceWheelOptionalRewardDialog"));
  // An impatient finger asks for the same reward again.
  CropStealingModule::RequestNpcStealReward(1);
  test.Play(6);
  // Two requests for one reward must yield one wheat.
  EXPECT_EQ(Count(kWheat), wheat + 1);
  // The visited island was built anew meanwhile, under the window.
  EXPECT_TRUE(person.Tap("ResourceWheelOptionalRewardDialog/sendButton"));
  EXPECT_TRUE(Visit().IsVisitingFriend());
  EXPECT_EQ(Differences(), "");
}

TEST_F(StealingPlayTest, WhatThievesDidWhileTheConnectionWasCutIsSeenAfterIt) {
  std::vector<int64_t> plots;
  realm.Do([&] {
    server::Player &me = ServerPlayer(), &thief = realm.GetPlayer(kThief);
    plots = Ripen(me);
    server::Steal(thief, 1, me, plots[0], server::Now());
    server::Steal(thief, 2, me, plots[1], server::Now());
  });
  Start();
  // Maps each plot to its product while all is still connected. After the cut these ids tell the
  // old raccoons from new ones.
  std::map<int64_t, int64_t> products;
  for (const ws::NpcStealData& theft : Stealing().OtherNpcStealDataList())
    products[theft.targetid()] = theft.productid();
  ASSERT_EQ(products.size(), 2u);

  test.web.Cut();
  test.critic.Tolerate("");
  realm.Do([&] {
    server::Player& thief = realm.GetPlayer(kThief);
    // A theft is recorded with the thief and with the host, so both entries are removed. Raccoon 2
    // is then free and goes to another field.
    thief.Edit<server::Raccoons>().out.erase(2);
    ServerPlayer().Edit<server::Intruders>().thefts.erase(products[plots[1]]);
    server::Steal(thief, 2, ServerPlayer(), plots[2], server::Now());
  });
  // The step takes the theft on the first plot past its end, so the client must come back to a
  // raccoon that is done. The newcomer's time passes as well, and only its presence is checked.
  test.clock.Step(int(kSteal));
  Tap("ReConnectDialog/confirmButton");
  test.Play(6);
  const CropStealingNpc* done = Stealing().GetOtherCropStealingNpcObject(products[plots[0]]);
  ASSERT_TRUE(done);
  EXPECT_EQ(done->GetNpcStealData().state(), int(Success));
  EXPECT_FALSE(Stealing().GetOtherCropStealingNpcObject(products[plots[1]]));
  const auto& thieves = Stealing().OtherNpcStealDataList();
  const auto newcomer = std::ranges::find(thieves, plots[2], &ws::NpcStealData::targetid);
  ASSERT_NE(newcomer, thieves.end());
  EXPECT_TRUE(Stealing().GetOtherCropStealingNpcObject(newcomer->productid()));
}

TEST(StealingRestartTest, AllOfItIsThereAfterARestart) {
  // The using-declarations make protected members public here, as the test body stands outside the
  // class.
  struct Game : StealingPlay {
    using StealingPlay::Differences, StealingPlay::kStart, StealingPlay::realm, StealingPlay::ServerPlayer,
        StealingPlay::Start, StealingPlay::Stealing, StealingPlay::test;
    Game(const std::string& folder, double time) : StealingPlay(folder, time) {}
  };
  const TempFolder folder;
  // The three games share one folder, and each is destroyed before the next begins. After 20
  // seconds the theft still runs; after 150, more than the 91 it takes, it has succeeded.
  for (const int later : {0, 20, 150}) {
    Game game(folder, Game::kStart + later);
    server::QuietenNeighbours(game.realm);
    // Only the first game sets things up. The later ones must find the thefts and the net as they
    // were left.
    if (later == 0) {
      game.realm.Do([&] {
        server::Player &me = game.ServerPlayer(), &other = game.realm.GetPlayer(kThief);
        while (server::CountItem(me, kLevelKey) < 8) server::GiveItems(me, {{kExpKey, 500}});
        const std::vector<int64_t> own = Ripen(me), theirs = Ripen(other);
        Guard(me, own[1]);
        server::Steal(me, 1, other, theirs[0], server::Now());
        server::Steal(other, 1, me, own[0], server::Now());
      });
    }
    game.Start();
    EXPECT_EQ(game.Stealing().GetAllStateNpcStealDataWithSelf({Success}).size(), later == 150 ? 1u : 0u);
    // The foreign raccoon stays in the list whether it is at work or done, so this number is the
    // same in all three rounds.
    EXPECT_EQ(game.Stealing().OtherNpcStealDataList().size(), 1u);
    EXPECT_EQ(game.Differences(), "");
  }
}

// A player who was away for a day.
TEST(StealingAbsenceTest, NeighboursHaveComeAndOneIsStillThere) {
  struct Game : StealingPlay {
    using StealingPlay::Differences, StealingPlay::realm, StealingPlay::ServerPlayer, StealingPlay::Start,
        StealingPlay::Stealing, StealingPlay::test;
    Game(const std::string& folder, double time) : StealingPlay(folder, time) {}
  };
  const TempFolder folder;
  {
    // This game has a block of its own, so it is gone before the next one opens the same folder.
    Game game(folder, 1'700'000'000);
    game.realm.Do([&] {
      server::Player& me = game.ServerPlayer();
      while (server::CountItem(me, kLevelKey) < 8) server::GiveItems(me, {{kExpKey, 500}});
      // Ripe wheat gives the neighbours something to come for. Unlike in the other tests they
      // aren't quietened, since their visits are what is tested.
      Ripen(me);
    });
    game.Start();
  }
  Game game(folder, 1'700'000'000 + server::kDay);
  game.Start();
  // Counts those still stealing at this moment. Exactly one must be, while the list holds more, so
  // others have come and finished during the day.
  int atWork = 0;
  for (const ws::NpcStealData& theft : game.Stealing().OtherNpcStealDataList())
    atWork += CropStealingModule::GetNpcStealDataWithNpcForNpc(theft) == Stealing;
  EXPECT_EQ(atWork, 1);
  EXPECT_GT(game.Stealing().OtherNpcStealDataList().size(), 1u);
  EXPECT_EQ(game.Differences(), "");
}

}  // namespace
}  // namespace game
