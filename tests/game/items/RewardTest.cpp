// Rewards that the player is given, and those that they work towards.
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/CommonRewardDialog.h"
#include "game/items/FlipRewardsDialog.h"
#include "game/items/ItemCells.h"
#include "game/items/SliderChest.h"
#include "game/items/SliderReward.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/orders/RewardCardDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/shell/GameManager.h"
#include "game/shop/chests/ChestCardDialog.h"
#include "game/social/SendGiftModule.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/mail/MailDialog.h"
#include "game/tasks/TaskChestBubble.h"
#include "server/features/Gifts.h"
#include "tests/game/social/AmongFriends.h"
#include "tests/game/ui/AtHome.h"

namespace game {
namespace {

using UIRewardTest = AtHome;
using PrizesTest = AmongFriends;

// Follows one window from its first frame to the end. While the cells are popping up, neither a
// tap nor the back key may close it. The rewards count when the player collects them, not when the
// window opens.
TEST_F(UIRewardTest, RewardsPopUpInTurnAndCountOnceCollected) {
  const NewPlayerData& player = GameManager::PlayerData();
  const int coins = player.Coin(), eggs = player.GetItemNum(kEgg);
  // A list instead of a flag, so that the last check sees two things at once: the callback ran a
  // single time, and the coins had already been added by then.
  std::vector<int> coinsWhenSent;
  CommonRewardDialog::ShowDialog("", "", {{kCoinKey, 12500}, {kEgg, 2}, {kDiamondKey, 1}},
                                 [&] { coinsWhenSent.push_back(player.Coin()); });
  EXPECT_EQ(person.Read("CommonRewardDialog/title"), LanguageHelper::Text("ach_ui_reward"));
  EXPECT_EQ(person.Read("CommonRewardDialog/des"), LanguageHelper::Text("tap_to_continue"));
  // A cell exists from the start but has a scale of zero until its turn, so finding it is not
  // enough.
  const auto shown = [&](const char* cell) { return person.Find(cell)->LocalScale().x > 0; };
  test.Play(0.1);
  EXPECT_FALSE(shown("rewardLayout/0"));
  // After 0.3 seconds in all, the first cell has appeared and the second has not.
  test.Play(0.2);
  EXPECT_TRUE(shown("rewardLayout/0") && !shown("rewardLayout/1"));
  person.TapAt({3, 3});
  EXPECT_FALSE(person.Sees("exitBtn"));
  person.PressBack();
  ASSERT_TRUE(GameManager::UIModule().FindDialog<CommonRewardDialog>()) << "the rewards would be lost";
  EXPECT_EQ(player.Coin(), coins);

  test.Play(0.5);
  Album::Add("rewards");
  EXPECT_EQ(person.Read("rewardLayout/1"), "2");
  // At 0.8 seconds the exit button can be tapped. The eggs are in the player's count right after
  // the tap, while the window may still be on its way out.
  EXPECT_TRUE(person.Tap("exitBtn"));
  EXPECT_EQ(player.GetItemNum(kEgg), eggs + 2);
  ASSERT_TRUE(person.WaitUntil([] { return !GameManager::UIModule().HasDialogOpen(); }));
  EXPECT_TRUE(Run::Get<ResourceAnimController>().IsCounting()) << "the window leaves with them";
  EXPECT_EQ(coinsWhenSent, std::vector{coins + 12500});
}

TEST_F(UIRewardTest, ATapAnywhereCollectsAndTheNextRewardsMayFollow) {
  const std::vector<ItemConf> many(8, {kEgg, 1});
  // The callback opens a dialog of the same type while the first one is ending. Closing the first
  // must not take the second along.
  CommonRewardDialog::ShowDialog("npc_gift", "", many, [] { CommonRewardDialog::ShowDialog("", "", {}); });
  test.Play(3);
  Album::Add("rewards-many");
  person.TapAt({3, 3});
  test.Play(3);
  // The first window was opened with npc_gift, so this title belongs to the one that followed it.
  EXPECT_EQ(person.Read("CommonRewardDialog/title"), LanguageHelper::Text("ach_ui_reward"));
}

TEST_F(UIRewardTest, RewardsAreNotLostWhenTheGameClosesTheirDialog) {
  const int eggs = GameManager::PlayerData().GetItemNum(kEgg);
  int told = 0;
  CommonRewardDialog::ShowDialog("", "", {{kEgg, 2}}, [&] { ++told; });
  // Not a moment is played in between, so the dialog is closed before its cells have popped up.
  // The eggs must arrive all the same, and the callback must run once, not a second time for the
  // closing.
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kEgg), eggs + 2);
  EXPECT_EQ(told, 1);
}

// Taps ten times a second from the moment a window opens. The window has to close in the end, but
// not before its last prize has been in view for a while.
TEST_F(UIRewardTest, AnImpatientHandClosesNoPrizeUnseen) {
  constexpr int kOfGrace = 1010109, kCardsOfGrace = 3;
  const std::vector<ItemConf> goods(6, {kEgg, 2}), cards{{kOfGrace, kCardsOfGrace}};
  // Each entry pairs the path of the last prize with the way to open its window. Six goods make
  // index 5 the last one, while the single kind of card is found at index 0.
  const std::pair<const char*, std::function<void()>> kWindows[] = {
      {"CloverChestAnimDialog/rewardLayout/5",
       [&] { CloverChestAnimDialog::ShowDialog({.rewardList = goods}); }},
      {"CloverChestAnimDialog/rewardLayout/5",
       [&] { CloverChestAnimDialog::ShowDialog({.rewardList = goods, .isBoxEnabled = false}); }},
      {"ChestCardDialog/cardLayout/0", [&] { ChestCardDialog::ShowDialog(cards); }},
      {"CommonRewardDialog/rewardLayout/5", [&] { CommonRewardDialog::ShowDialog("", "", goods); }},
      {"FlipRewardsDialog/cardList/5/content", [&] { FlipRewardsDialog::ShowDialog(goods); }},
      {"RewardCardDialog/card5/content", [&] { RewardCardDialog::ShowDialog({.rewards = goods}); }},
  };
  for (const auto& [prize, open] : kWindows) {
    SCOPED_TRACE(prize);
    open();
    double seen = 0;
    // Adds 0.1 for a look at which the prize has nearly its full size, which matches the 0.1
    // seconds played between two looks.
    const auto look = [&] {
      const Object* shown = person.Find(prize);
      if (shown && shown->LocalScale().x > 0.9f) seen += 0.1;
    };
    // look() stands in the loop's last clause and so runs after the tap and the play of its round.
    // A hundred rounds of 0.1 seconds give the window ten seconds to close.
    for (int tap = 0; tap < 100 && GameManager::UIModule().HasDialogOpen(); ++tap, look()) {
      person.TapAt({3, 3});
      test.Play(0.1);
    }
    EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
    EXPECT_GT(seen, 0.3);
    test.Play(1);
  }
}

// Crosses eight windows with three ways to close them. In each of the 24 rounds a single action
// must close the window and set off the counting of the resources.
TEST_F(PrizesTest, WhoeverHasSeenThemTakesThemAlongByOneTouchAnywhere) {
  // Each round of the "present" window uses up one gift. Three ways of closing take three of the
  // four, which leaves the one that the last line of the test expects.
  OnServer([](server::Player& me) {
    for (int i = 0; i < 4; ++i) server::DeliverGift(me, kBaker);
  });
  const std::vector<ItemConf> goods{{kEgg, 2}, {kWheat, 3}};
  const std::pair<const char*, std::function<void()>> windows[] = {
      {"rewards", [&] { CommonRewardDialog::ShowDialog("", "", goods); }},
      {"chest", [&] { CloverChestAnimDialog::ShowDialog({.rewardList = goods}); }},
      {"no chest", [&] { CloverChestAnimDialog::ShowDialog({.rewardList = goods, .isBoxEnabled = false}); }},
      {"worker's card",
       [] {
         ChestCardDialog::ShowDialog({{1010109, 2}});
       }},
      {"ship",
       [&] {
         // The first tap is part of the opening here, so that the closing action under test is the
         // next one.
         RewardCardDialog::ShowDialog({.rewards = goods});
         test.Play(1);
         person.TapAt({3, 3});
       }},
      {"away", [&] { OfflineRewardsDialog::ShowDialog(goods, {}, {}); }},
      {"mail", [&] { UI::Show<MailRewardDialog>(goods); }},
      {"present",
       [] { UI::Show<GiftAnimDialog>(GameManager::SendGiftModule().GiftInfos().begin()->second); }},
  };
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"a tap beside it",
       [&] {
         person.TapAt({3, 3});
       }},
      {"the back key", [&] { person.PressBack(); }},
      {"the game", [] { GameManager::UIModule().CloseAllDialogs(); }},
  };
  for (const auto& [window, open] : windows) {
    for (const auto& [way, close] : ways) {
      SCOPED_TRACE(fmt::format("{}, closed by {}", window, way));
      open();
      // Long enough for the prizes to have been seen, after which one touch suffices. A touch that
      // comes too early is the matter of the tests around this one.
      test.Play(2.5);
      ASSERT_TRUE(GameManager::UIModule().HasDialogOpen());
      // The counting of an earlier round must be over, or the check after close() would prove
      // nothing. That is why a round ends with three seconds of play.
      ASSERT_FALSE(Run::Get<ResourceAnimController>().IsCounting());
      close();
      test.Play(0.1);
      EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
      EXPECT_TRUE(Run::Get<ResourceAnimController>().IsCounting());
      test.Play(3);
    }
  }
  EXPECT_EQ(GameManager::SendGiftModule().GiftInfos().size(), 1u);
}

// The early tap may hurry the animation but must not count as collecting. Ten seconds later the
// exit button is still there to be tapped, so the window doesn't close by itself either.
TEST_F(UIRewardTest, AHurriedPrizeStaysUntilItIsCollected) {
  CloverChestAnimDialog::ShowDialog({.rewardList = {{kEgg, 2}}});
  test.Play(0.5);
  person.TapAt({3, 3});
  test.Play(10);
  EXPECT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
}

// The player aims at the exit button just before it appears. A tap at that place so soon after the
// last prize has popped up must not close the window.
TEST_F(UIRewardTest, AFingerOnItsWayClosesNoPrizeUnseen) {
  const std::vector<ItemConf> goods(2, {kEgg, 2});
  for (const bool hasChest : {true, false}) {
    CloverChestAnimDialog::ShowDialog({.rewardList = goods, .isBoxEnabled = hasChest});
    const Object& dialog = *GameManager::UIModule().GetTopDialog()->object;
    // The button's place is worked out in advance, because the tap falls before the player can see
    // the button.
    const Vec2 button = Box::Of(dialog.FindDeep("exitBtn"))->OnScreen().Center();
    // Waits for the first moment at which the second and last prize has any size. The early tap
    // follows 0.3 seconds later.
    ASSERT_TRUE(test.PlayUntil([&] {
      const Object* last = person.Find("CloverChestAnimDialog/rewardLayout/1");
      return last && last->LocalScale().x > 0;
    }));
    test.Play(0.3);
    person.TapAt(button);
    test.Play(0.3);
    EXPECT_TRUE(person.Sees("CloverChestAnimDialog")) << hasChest;
    ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
    test.Play(1);
    EXPECT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
    test.Play(1);
  }
}

TEST_F(UIRewardTest, QuickHandsCollectACardAtTheFirstTap) {
  constexpr int kOfGrace = 1010109;
  ChestCardDialog::ShowDialog({{kOfGrace, 2}});
  test.Play(0.7);
  const Object* collect = person.Find("ChestCardDialog/exitBtn");
  ASSERT_TRUE(collect);
  // Touches the screen at the button's place at once instead of waiting for the button, 0.7
  // seconds after the opening. This one tap has to be enough.
  person.TapAt(Box::Of(collect)->OnScreen().Center());
  test.Play(0.1);
  // The button goes right away, while the dialog may take a little longer to close.
  EXPECT_FALSE(person.Sees("ChestCardDialog/exitBtn"));
  EXPECT_TRUE(person.WaitUntil([] { return !GameManager::UIModule().HasDialogOpen(); }));
}

TEST_F(UIRewardTest, CellsTellWhatIsShortAndWhatStands) {
  // With four eggs in stock, a cost of five is short and shown in red. A cost of four is just
  // covered and stays plain.
  GameManager::PlayerData().SetItem(kEgg, 4);
  auto* cost = Open<NpcUpButItem>();
  cost->SetRewardItemInfo({kEgg, 5});
  EXPECT_EQ(cost->itemAmount->text, Phrase::Colored("#FB5151", "5"));
  cost->SetRewardItemInfo({kEgg, 4});
  EXPECT_EQ(cost->itemAmount->text, "4");

  auto* item = Open<CommonItem>();
  item->SetItemData(kCropStash);
  EXPECT_EQ(person.Read("countText"), "1");
  // The same cell is filled a second time. The count shown for the item before must be hidden
  // again, not left standing.
  item->SetItemData(kWheat);
  EXPECT_EQ(item->nameText->text, "Wheat");
  EXPECT_FALSE(item->countText->object->Active());
}

// Builds the data of a bar: the score goes into the track and also into each chest, next to the
// threshold of that chest.
SliderRewardData Track(int score, std::vector<int> thresholds) {
  SliderRewardData data{score};
  for (const int value : thresholds) data.ChestDatas.push_back({.CruCount = score, .Value = value});
  return data;
}

TEST_F(UIRewardTest, ChestsShareTheirBarEvenlyWhateverTheyTake) {
  auto* bar = Open<SliderReward>();
  const struct {
    SliderRewardData data;
    // The fill gives each chest an equal part of the bar, and the label is the score's share of
    // the last threshold. For 150 of 100, 300 and 600, the first third is full and the second a
    // quarter full, since (150 - 100) / (300 - 100) = 0.25. That makes 33.3 + 8.3 = 41.7, while
    // the label says 150 / 600 = 25%. Thresholds of zero must not lead to a division by zero. With
    // 30,000,000 points, a multiplication by 100 would exceed a 32-bit int.
    float fill;
    const char* label;
  } kCases[] = {{Track(0, {}), 0, "0%"},
                {Track(0, {0, 0}), 100, "0%"},
                {Track(30'000'000, {60'000'000}), 50, "50%"},
                {Track(150, {100, 300, 600}), 41.7f, "25%"}};
  for (const auto& [data, fill, label] : kCases) {
    bar->InitSliderInfo(data);
    EXPECT_NEAR(bar->slider->value, fill, 0.1) << label;
    EXPECT_EQ(bar->sliderText->text, label);
  }
  test.Frame();
  Album::Add("reward-bar");
  const Rect line = PlaceOf(bar->slider->object);
  ASSERT_EQ(bar->intimacyButtonList->Children().Count(), 3);
  for (int i = 0; i < 3; ++i) {
    // The chests stand at one, two and three thirds of the line, although their thresholds are at
    // a sixth, a half and the whole of the score.
    EXPECT_NEAR(PlaceOf(bar->intimacyButtonList->Children().At(i)).Center().x,
                line.x + line.width * float(i + 1) / 3, 0.1);
  }

  // The label changes at once while the fill glides. It starts from 41.7, so after one of the
  // three seconds it must be clearly between there and 100.
  bar->UpdateSliderInfo(Track(600, {100, 300, 600}));
  EXPECT_EQ(bar->sliderText->text, "100%");
  test.Play(1);
  EXPECT_TRUE(bar->slider->value > 45 && bar->slider->value < 99) << "it takes three seconds";
  // This update arrives while the earlier one is still gliding towards 100. The earlier glide must
  // stop, or it would overwrite the zero.
  bar->UpdateSliderInfo(Track(0, {100}));
  test.Play(3);
  EXPECT_EQ(bar->slider->value, 0) << "the last word holds";
}

// Makes one threshold of a track claimable by handing the client's module a progress message
// directly, without the test server.
void Reach(const std::string& track, int threshold) {
  ws::GameUserProg message;
  (*(*message.mutable_progs())[track].mutable_status())[threshold] = int(ProgState::Claimable);
  GameManager::ProgDataModule().GetGameUserProg(message);
}

TEST_F(UIRewardTest, OneTapOpensAllChestsOfATrackThatWait) {
  // Since the claim is refused, the Claimed states checked below are the client's own doing.
  test.server.game.refused["activity.prog.claim"] = 209;  // the server knows nothing of this track
  ws::GameUserProg message;
  ws::ProgDataItem& track = (*message.mutable_progs())["guildLeague"];
  for (const int threshold : {10, 20, 30}) {
    (*track.mutable_status())[threshold] =
        int(threshold > 20 ? ProgState::UnClaimable : ProgState::Claimable);
    ws::StageInfo& stage = *track.add_stageinfo();
    // A stage gives as many eggs as its threshold. The tap claims the stages at 10 and 20, so the
    // dialog shows 10 + 20 = 30 eggs, more than the 20 listed for the tapped chest itself.
    stage.set_prog(threshold);
    *stage.add_rewards() = ws::CommonItemInfo({.itemid = kEgg, .itemcnt = threshold});
  }
  GameManager::ProgDataModule().GetGameUserProg(message);
  Open<SliderChestLeague>()->InitChest({ProgKey::guildLeague, 20, {{kEgg, 20}}, "chest"});
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("SliderChestLeague"));
  const ProgDataItem& now = GameManager::ProgDataModule().GetProgDataItem(ProgKey::guildLeague);
  EXPECT_EQ(now.StateOf(10), ProgState::Claimed);
  EXPECT_EQ(now.StateOf(20), ProgState::Claimed);
  EXPECT_EQ(now.StateOf(30), ProgState::UnClaimable);
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog/exitBtn"));
  EXPECT_EQ(person.Read("CloverChestAnimDialog/amount"), "x30");
}

TEST_F(UIRewardTest, AChestIsClaimedOnceAndElseShowsWhatIsInIt) {
  ProgDataModule& tracks = GameManager::ProgDataModule();
  auto* chest = Open<SliderChestLeague>();
  // The two pictures belong to different states: small_chest is shown while the chest is locked,
  // golden_chest once it can be claimed.
  chest->InitChest({ProgKey::guildLeague, 1500, {{kEgg, 3}}, "golden_chest", "small_chest"});
  EXPECT_EQ(chest->progressValue->text, "1.5K");
  EXPECT_EQ(chest->chestImage->sprite, "small_chest");
  EXPECT_TRUE(person.Tap("SliderChestLeague"));
  test.Play(0.5);
  Album::Add("chest-locked");
  ASSERT_TRUE(person.Sees("TaskChestBubbleLeague"));
  EXPECT_EQ(person.Find("TaskChestBubbleLeague")->Get<TaskChestBubbleLeague>()->league,
            LeagueMatchType::LaborUnion);

  Reach("guildLeague", 1500);
  test.server.game.refused["activity.prog.claim"] = 209;  // the server knows nothing of this track
  // The chest is not set up again after the message. It has to notice the new state by itself
  // while the game plays.
  test.Play(1.5);
  EXPECT_EQ(chest->chestImage->sprite, "golden_chest");
  EXPECT_TRUE(person.Sees("canGetVFX") && !person.Sees("SliderChestLeague/lock"));
  Album::Add("chest-waiting");
  EXPECT_TRUE(person.Tap("SliderChestLeague"));
  EXPECT_EQ(tracks.GetProgDataItem(ProgKey::guildLeague).StateOf(1500), ProgState::Claimed);
  EXPECT_TRUE(person.Sees("canNotGetTag") && !person.Sees("canGetVFX"));
  // The tap that claims must not open the bubble with the contents. Once the chest is claimed, a
  // tap shows the bubble again.
  EXPECT_FALSE(person.Sees("TaskChestBubbleLeague"));

  // The windows that the claim brought up have to go first, or they would be in the way of the
  // next tap.
  GameManager::UIModule().CloseAllDialogs();
  test.Play(0.4);
  Album::Add("chest-claimed");
  EXPECT_TRUE(person.Tap("SliderChestLeague"));
  EXPECT_TRUE(person.Sees("TaskChestBubbleLeague"));
}

TEST_F(UIRewardTest, EveryChestWearsALockUntilItCanBeOpened) {
  for (const std::string chest : {"SliderChest", "DailyTaskChest", "GamePlayChest", "WheelChestInfo",
                                  "IslandChestItem", "ChestButton", "MergeRewardPanel"}) {
    // The views are opened by name and without data, so the lock must follow from the state alone.
    Object* shown = Run::Get<Views>().Open(chest, canvas->object);
    ASSERT_TRUE(shown) << chest;
    for (const int state : {0, 1, 2}) {  // closed, ready, claimed
      shown->Get<engine::StateRoot>()->SetCurrentState(state);
      EXPECT_EQ(person.Sees(chest + "/lock"), state == 0) << chest << " " << state;
      test.Frame();
      if (state == 0) Album::Add("closed-" + chest);
    }
    // Removed at once, so that the next chest has the canvas to itself.
    shown->DestroyNow();
  }
}

TEST_F(UIRewardTest, AWaitingChestShinesOnlyWhileAllOfItIsSeen) {
  // The stage is made claimable before the chest is set up, so the chest's place is the one thing
  // left that decides about the shine.
  Reach("dragon", 1);
  Object* list = Box::Create("list", canvas->object, {400, 400})->object;
  list->Add<ScrollView>();
  auto* chest = Run::Get<Views>().Open<SliderChest>(list);
  chest->InitChest({.prog = 1, .Sprite = "chest"});
  // At 200, half the width of the list, the chest is no longer wholly inside. At 0 it is. This
  // order also shows that the shine comes on when the chest moves into view.
  for (const float x : {200.f, 0.f}) {
    Box::Of(chest->object)->SetPosition({x, 0});
    test.Play(0.1);
    EXPECT_EQ(chest->canGetVFX->Active(), x == 0);
  }
}

}  // namespace
}  // namespace game
