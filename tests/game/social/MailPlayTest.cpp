// What friends send a player: gifts, letters and posts on the board, by taps.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Text.h"
#include "game/art/ModelView.h"
#include "game/config/records/ConfigEnums.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/SeeThrough.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/mail/MailDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/CloseButton.h"
#include "game/ui/UIModule.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Gifts.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "tests/SecondPlayer.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

using MailPlayTest = AmongFriends;

// Seven gifts for six spots. The test takes them in different ways: by looking inside, by the
// button, by quick taps, through a refusal and all at once.
TEST_F(MailPlayTest, GiftsWaitForASpotAndSurviveRefusal) {
  OnServer([](server::Player& me) {
    for (int i = 0; i < 7; ++i) server::DeliverGift(me, kCaptain);
  });
  test.Play(3);
  SendGiftModule& gifts = GameManager::SendGiftModule();
  ASSERT_TRUE(gifts.GetGiftBox(6));
  EXPECT_FALSE(gifts.GetGiftBox(7));

  // Each gift box lies where it can be seen: no trees or houses around it, nor another box in its place.
  std::set<std::pair<int, int>> places;
  // Gifts are numbered from 1. A cell that is already in the set makes insert report false, which
  // is how two boxes in one place are found.
  for (int gift = 1; gift <= 6; ++gift) {
    const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(gifts.GetGiftBox(gift)->Position());
    EXPECT_TRUE(places.insert({cell.x, cell.z}).second) << gift;
    const CellSet& land = GameManager::MapLockModule().buildCells;
    // Looks two cells to each side in x and z. Cells outside the land for building pass, and on
    // the land only those that aren't free count against the spot.
    for (const IVec3 near : CellRect{cell - IVec3(2, 0, 2), cell + IVec3(2, 0, 2)})
      EXPECT_FALSE(land.Has(near) && !land.IsFree(near)) << gift;
    EXPECT_EQ(SeeThrough::CountBefore(*gifts.GetGiftBox(gift)), 0u) << gift;
  }

  // A task that asks for a friend's gift makes the hand point at one. The hand must leave the box
  // free, so a point slightly above its ground is tested against the hand's area.
  TaskCondition wish;
  wish.set_condtype(int(TaskType::GetFriendGift));
  wish.set_condneedid(1);
  GameManager::TaskModule().PerformTask(wish);
  test.Play(2);
  Look("gift-hand");
  const Object* hand = person.Find("BubbleArrow");
  ASSERT_TRUE(hand);
  EXPECT_FALSE(Box::Of(hand)->Contains(OnScreen(gifts.GetGiftBox(1)->Position() + Vec3(0, 0.4f, 0))))
      << "it hides the gift";

  auto& camera = Run::Get<CameraPerspective>();
  const Vec3 ahead = camera.GetPose().Rotation() * Vec3(0, 0, 1);
  // The direction of view is laid flat on the ground, and the point lies 4 units from the gift
  // towards the viewer. With a view along (0, -0.8, 0.6) the flat direction is (0, 0, 1), so 4 is
  // taken from z. Looking straight down would leave nothing to normalize.
  const Vec3 below = gifts.GetGiftBox(1)->Position() - 4.f * glm::normalize(Vec3(ahead.x, 0, ahead.z));
  // Zero seconds and one frame put the camera in place at once, so that the positions on screen
  // read next are final.
  camera.FocusCameraOnGameObject(below, {.distance = 30, .seconds = 0});
  test.Frame();
  const Vec2 next = OnScreen(*gifts.GetGiftBox(2));
  person.TapAt(OnScreen(gifts.GetGiftBox(1)->Position() + Vec3(0, 0.6f, 0)));
  test.Play(1.3);
  // After the tap on the first gift the second must be where it was, to within one unit on screen,
  // and the distance of 30 must not have grown to 31.
  EXPECT_LT(glm::distance(OnScreen(*gifts.GetGiftBox(2)), next), 1) << "the next tap means that one";
  EXPECT_LT(camera.FinalDistance(), 31) << "a tap on what is in view doesn't lead away from it";
  Look("gift-bubble");
  Tap("GiftBoxBubble/getReward");
  Look("gift-open");
  Back();
  EXPECT_FALSE(gifts.GetGiftBox(1)) << "who has seen what is in it takes it along";
  test.Play(3);

  TapOn(*gifts.GetGiftBox(5));
  Tap("GiftBoxBubble/getReward");
  const auto* opened = GameManager::UIModule().FindDialog<GiftAnimDialog>();
  ASSERT_TRUE(opened);
  // Taken by value, as the dialog is no longer there when the counts are compared. Only the first
  // item of the gift is followed.
  const ItemConf inside = ToItemConfs(opened->dialogContext.itemlist()).front();
  const int before = Count(inside.id);
  Tap("GiftAnimDialog/collectBtn");
  test.Play(3);
  EXPECT_EQ(Count(inside.id), before + inside.num);
  EXPECT_FALSE(gifts.GetGiftBox(5));
  // With the first and the fifth gift gone there is a spot for the seventh, which had to wait
  // until now.
  EXPECT_TRUE(gifts.GetGiftBox(7));

  TapOn(*gifts.GetGiftBox(3));
  Tap("GiftBoxBubble/getReward", 0.1);
  // Waits only until the present can be tapped anywhere, then taps the same place again 0.3
  // seconds later, as an impatient player would.
  ASSERT_TRUE(person.WaitFor("GiftAnimDialog/anywhere"));
  test.Play(0.3);
  person.TapAgain();
  test.Play(3);
  EXPECT_FALSE(gifts.GetGiftBox(3)) << "a tap on the open present takes it, however quick";

  TapOn(*gifts.GetGiftBox(4));
  Tap("GiftBoxBubble/getReward", 0.6);
  const Object* collect = person.Find("GiftAnimDialog/collectBtn");
  ASSERT_TRUE(collect);
  // Goes by the place of the button, 0.6 seconds after the present was opened, while its contents
  // may still be appearing.
  person.TapAt(Box::Of(collect)->OnScreen().Center());
  test.Play(3);
  EXPECT_FALSE(gifts.GetGiftBox(4)) << "it needn't have shown all";

  // The server refuses the claim, so the box must be there again, or still, two seconds later.
  Refuse("friend.gift.get");
  gifts.ClaimGifts({2});
  test.Play(2);
  EXPECT_TRUE(gifts.GetGiftBox(2));

  // The refusal is lifted before the same gift is opened. It must be as good as any other now.
  test.server.game.refused.clear();
  ASSERT_GT(gifts.GiftInfos().size(), 2u);
  TapOn(*gifts.GetGiftBox(2));
  Tap("GiftBoxBubble/getReward");
  // With answers half a second late, the news of this extra gift is still under way when the
  // player takes all. It must not be claimed along with the rest, as nobody has seen it.
  test.web.faults.delay = 0.5;
  realm.Do([&] { server::DeliverGift(ServerPlayer(), kCaptain); });
  const auto collectAt = [&] {
    return Box::Of(person.Find("GiftAnimDialog/collectBtn"))->OnScreen().Center();
  };
  // The button is measured before and after the tap on the other one. It must not slide away from
  // under a finger.
  const Vec2 place = collectAt();
  Tap("GiftAnimDialog/allBtn");
  test.web.faults = {};
  Look("gift-all");
  EXPECT_EQ(collectAt(), place);
  EXPECT_GT(gifts.GiftInfos().size(), 2u) << "the player sees first what is in them, and from whom";
  Tap("GiftAnimDialog/collectBtn");
  // Only now are the gifts claimed. The list shrinks to the latecomer alone.
  test.Play(3);
  EXPECT_FALSE(gifts.GetGiftBox(2));
  EXPECT_EQ(gifts.GiftInfos().size(), 1u) << "it takes all but the one that was still on its way";
  EXPECT_EQ(Differences(), "");
}

// Three gifts from three senders are opened by one button. The test watches frame by frame that
// each box is seen closed, with its own sender above it, and that the sum at the end is right.
TEST_F(MailPlayTest, EachOfSeveralPresentsIsOpenedBeforeThePlayersEyes) {
  constexpr int kSenders[] = {kCaptain, 90006, 90003};
  OnServer([&](server::Player& me) {
    for (const int sender : kSenders) server::DeliverGift(me, sender);
  });
  test.Play(3);
  TapOn(*GameManager::SendGiftModule().GetGiftBox(1));
  Tap("GiftBoxBubble/getReward");
  ASSERT_TRUE(person.Tap("GiftAnimDialog/allBtn"));
  std::set<std::string> titles;
  int boxes = 0;
  bool wasClosed = false;
  // Runs until the dialog can be tapped away, or until nine different titles have been read, far
  // more than three senders can give.
  while (!person.Sees("GiftAnimDialog/anywhere") && titles.size() < 9) {
    const bool isClosed = person.Find("GiftAnimDialog/box")->Get<Image>()->sprite == "gift";
    // Counts the changes from open to closed, not the frames. The frames open, closed, closed,
    // open, closed give 2. While the box is open the exchange isn't reached, so the next line has
    // to record that state.
    boxes += isClosed && !std::exchange(wasClosed, isClosed);
    wasClosed = isClosed;
    titles.insert(person.Read("GiftAnimDialog/senderText"));
    test.Frame();
  }
  Look("gifts-of-all");
  EXPECT_EQ(boxes, 2) << "after the first, which was open";
  EXPECT_EQ(titles.size(), 3u) << "each is from somebody else";

  // Adds up what all gifts hold by item: 2 of one thing in one gift and 3 in another must appear
  // as a single cell with 5.
  std::map<int, int> inside;
  for (const auto& [id, gift] : GameManager::SendGiftModule().GiftInfos())
    for (const ItemConf& item : ToItemConfs(gift.itemlist())) inside[item.id] += item.num;
  test.Play(1);
  for (const CommonRewardItem* cell :
       person.Find("GiftAnimDialog/rewardLayout")->GetAllInChildren<CommonRewardItem>()) {
    // A cell is matched to its item by the topic of its box. The ASSERT after it must come before
    // the iterator is used.
    const auto shown = std::ranges::find_if(
        inside, [&](const auto& item) { return engine::Topic(item.first) == Box::Of(cell->object)->about; });
    ASSERT_NE(shown, inside.end());
    EXPECT_EQ(cell->itemAmount->text, std::to_string(shown->second));
    // Each item found is struck off. A second cell for the same item then finds nothing and fails,
    // and what is left at the end was never shown.
    inside.erase(shown);
  }
  EXPECT_TRUE(inside.empty());
}

// The server answers for one after the other.
TEST_F(MailPlayTest, NoCountFallsWhileGiftsOfAnyKindAreCollected) {
  OnServer([](server::Player& me) {
    // Pays away all the clovers the player has, so that the letters start from zero.
    server::PayItems(me, {{kCloverKey, Count(kCloverKey)}});
    for (int i = 0; i < 3; ++i) server::DeliverGift(me, kCaptain), server::SendThanks(me, kCaptain);
    for (int i = 0; i < 2; ++i) server::SendMail(me, "mail_welcome", {{kCoinKey, 70}, {kWheat, 2}});
  });
  test.Play(3);
  // Each kind needs its own way to the dialog and its own button to collect. All the rest of the
  // test is the same for the three.
  const struct {
    const char* name;
    std::function<void()> open;
    const char* collect;
  } kinds[] = {
      {"presents",
       [&] {
         TapOn(*GameManager::SendGiftModule().GetGiftBox(1));
         Tap("GiftBoxBubble/getReward");
         Tap("GiftAnimDialog/allBtn");
       },
       "GiftAnimDialog/collectBtn"},
      {"letters", GiftInfoDialog::ShowDialog, "GiftInfoDialog/collectAllBtn"},
      {"mail", [&] { Tap("mailBtn"), Tap("MailDialog/deleteBtn"); }, "MailDeleteDialog/sureBtn"},
  };
  // A picture of all that the player can see counted. The bars share the map with the items under
  // keys of their own: kind 0 becomes -1 and kind 1 becomes -2, below zero and so apart from the
  // item ids.
  const auto seen = [] {
    std::map<int, int> counts;
    for (const auto& [item, count] : GameManager::PlayerData().Counts()) counts[item] = count;
    const auto& bars = Run::Get<ResourceAnimController>();
    for (const auto kind : {ResourceNumberBarType::CoinBar, ResourceNumberBarType::DiamondBar})
      counts[-1 - int(kind)] = std::stoi(bars.GetResourceBar(kind)->number->text);
    return counts;
  };
  for (const auto& [name, open, collect] : kinds) {
    SCOPED_TRACE(name);
    open();
    test.Play(1.5);
    const auto before = seen();
    auto last = before;
    // Compares with the last look, not with the start: going 5, 7, 6 fails, although 6 is more
    // than 5. An item that has dropped out of the counts is looked up with ValueOr, so it is
    // compared too and not passed over.
    const auto check = [&] {
      const auto now = seen();
      for (const auto& [item, count] : last) EXPECT_GE(ValueOr(now, item), count) << item;
      last = now;
    };
    // Several answers may come between two frames, or may not.
    const Subscription changed = Subscribe<PlayerDataChangeEvent>([&](const auto&) { check(); });
    EXPECT_TRUE(person.Tap(collect));
    // Looks after every frame as well, since the bars may change their numbers without a change of
    // the player's data.
    for (int frame = 0; frame < 80; ++frame, check()) test.Frame();
    // If nothing had been collected, no count could have fallen either, and the round would say
    // nothing.
    EXPECT_NE(last, before);
    GameManager::UIModule().CloseAllDialogs();
    test.Play(2);
  }
}

// At that level a house hides the place that is nearest to one of the spots for presents.
class PresentsDuringAVisitTest : public AmongFriends {
 protected:
  PresentsDuringAVisitTest() : AmongFriends(Level{8}) {}
};

// The presents arrive while the player is on another island. They must be laid out at home, where
// nothing stands before them.
TEST_F(PresentsDuringAVisitTest, LieInSightAtHome) {
  SetOut(kCaptain);
  ASSERT_TRUE(IsVisiting());
  OnServer([](server::Player& me) {
    for (int i = 0; i < 6; ++i) server::DeliverGift(me, kCaptain);
  });
  test.Play(4);
  // The way home is only set going here. The wait below needs both, the sixth box and the end of
  // the visit, because the boxes alone could belong to a moment before the return.
  Forget(Visit().ExitPerson());
  ASSERT_TRUE(
      test.PlayUntil([] { return GameManager::SendGiftModule().GetGiftBox(6) && !IsVisiting(); }, 20));
  for (int gift = 1; gift <= 6; ++gift)
    EXPECT_EQ(SeeThrough::CountBefore(*GameManager::SendGiftModule().GetGiftBox(gift)), 0u) << gift;
}

// The same mail is claimed three times over: refused, granted, and swept up by deleting. Its 7
// coins must come exactly once.
TEST_F(MailPlayTest, ClaimsMailOnceAndLosesNoneToARefusal) {
  OnServer([](server::Player& me) { server::SendMail(me, "mail_welcome", {{kCoinKey, 7}, {kWheat, 2}}); });
  const int coins = Count(kCoinKey);
  Tap("mailBtn");
  Tap("MailDialog/mails/0/mailContentBtn");
  Look("mail-content");
  Refuse("mail.reward.get");
  Tap("MailContentDialog/sureBtn");
  EXPECT_EQ(Count(kCoinKey), coins);
  // Two are unread, the one just sent and one that was there before. After the refusal neither may
  // count as read.
  EXPECT_EQ(GameManager::MailModule().GetUnreadMailCount(), 2);

  test.server.game.refused.clear();
  Tap("MailDialog/mails/0/mailContentBtn");
  Tap("MailContentDialog/sureBtn");
  EXPECT_EQ(Count(kCoinKey), coins + 7);
  Look("mail-box");
  Tap("MailDialog/deleteBtn");
  Look("mail-delete");
  Tap("MailDeleteDialog/sureBtn");
  Look("mail-rewards");
  // Deleting hands out what is still unclaimed. The coins of the first mail have been paid, so
  // their number stays.
  EXPECT_EQ(Count(kCoinKey), coins + 7);
  EXPECT_TRUE(GameManager::MailModule().GetAllMailInfo().empty());
  EXPECT_EQ(Differences(), "");
}

// Taking all marks every mail as read but leaves it in the box, where it can still be opened.
TEST_F(MailPlayTest, WhoeverTakesAllCanStillReadTheLetters) {
  OnServer([](server::Player& me) { server::SendMail(me, "mail_welcome", {{kCoinKey, 7}, {kWheat, 2}}); });
  Tap("mailBtn");
  Tap("MailDialog/readBtn");
  EXPECT_EQ(GameManager::MailModule().GetUnreadMailCount(), 0);
  Look("mail-taken");
  Tap("MailRewardDialog/sureBtn");
  Tap("MailDialog/mails/0/mailContentBtn");
  EXPECT_TRUE(GameManager::UIModule().FindDialog<MailContentDialog>());
  EXPECT_EQ(Differences(), "");
}

// Right after taking all, the prizes lie over the mailbox. One tap beside them closes the prizes
// and the next one the box, whether the player waits 0.35 seconds or 0.8.
TEST_F(MailPlayTest, WhoeverTakesAllClosesTheBoxByTheirNextTap) {
  for (const double after : {0.35, 0.5, 0.8}) {
    OnServer([](server::Player& me) { server::SendMail(me, "mail_welcome", {{kCoinKey, 7}}); });
    Tap("mailBtn");
    // The place of the cross is noted while the box is on top, since both taps go there once the
    // prizes cover it.
    const Vec2 cross = person.Find("MailDialog")->GetInChildren<CloseButton>()->GetBox().OnScreen().Center();
    Tap("MailDialog/readBtn");
    person.TapAt(cross);  // beside the prizes
    test.Play(after);
    EXPECT_FALSE(GameManager::UIModule().FindDialog<MailRewardDialog>()) << after;
    person.TapAt(cross);
    test.Play(1);
    EXPECT_FALSE(GameManager::UIModule().FindDialog<MailDialog>()) << after;
    // Begins each round from the same state, also when a check above has failed.
    GameManager::UIModule().CloseAllDialogs();
    test.Play(1);
  }
}

// Ten rewards are more than the row can show at once. The last must be reachable by dragging, and
// none may stick out of the window at the side.
TEST_F(MailPlayTest, ManyRewardsOfALetterScrollWithinItsWindow) {
  constexpr int kMany = 10;
  OnServer([](server::Player& me) {
    server::ItemCounts rewards;
    // Gathers ten different products from the levels' unlocks. The map is keyed by item, so one
    // that is listed twice counts once, and its number is set to 3 and not added up.
    for (const auto& row : Run::Get<server::Content>().levels.growConfig.levelConfig)
      for (const int item : row.unlockItems)
        if (TypeOfItem(item) == ItemType::Product && rewards.size() < kMany) rewards[item] = 3;
    server::SendMail(me, "mail_welcome", rewards);
  });
  Tap("mailBtn");
  Tap("MailDialog/mails/0/mailContentBtn");
  Look("mail-many-rewards");
  const Rect window = Box::Of(person.Find("MailContentDialog"))->OnScreen();
  // Only left and right are compared, as the row scrolls sideways. A cell that isn't found counts
  // as not inside.
  const auto isInside = [&](int reward) {
    const Object* cell = person.Find(fmt::format("MailContentDialog/rewards/{}", reward));
    if (!cell) return false;
    const Rect place = Box::Of(cell)->OnScreen();
    return place.x > window.x && place.Right() < window.Right();
  };
  EXPECT_TRUE(isInside(0));
  const Vec2 row = Box::Of(person.Find("MailContentDialog/rewards"))->OnScreen().Center();
  // Four drags of 400 units to the left should bring the end of the row into view.
  for (int drags = 0; drags < 4; ++drags) person.DragAt(row + Vec2(200, 0), row - Vec2(200, 0));
  test.Play(1);
  EXPECT_TRUE(isInside(kMany - 1));
  Look("mail-last-reward");
}

// Taps the rows 0 and 1 in turn. If a claimed mail changed its place, the second tap would meet
// the same mail again and one would stay unread.
TEST_F(MailPlayTest, MailsKeepTheirPlacesWhileOneAfterTheOtherIsClaimed) {
  OnServer([](server::Player& me) { server::SendMail(me, "mail_welcome", {{kCoinKey, 7}}); });
  ASSERT_EQ(GameManager::MailModule().GetUnreadMailCount(), 2);
  Tap("mailBtn");
  for (const char* row : {"MailDialog/mails/0/mailContentBtn", "MailDialog/mails/1/mailContentBtn"}) {
    Tap(row);
    Tap("MailContentDialog/sureBtn");
  }
  EXPECT_EQ(GameManager::MailModule().GetUnreadMailCount(), 0);
}

// The state is requested before the deletion, so its answer still lists the mail. Arriving late,
// it must not put the mail back into the box.
TEST_F(MailPlayTest, DeletedMailStaysAwayWhenAnOlderStateArrives) {
  Tap("mailBtn");
  Tap("MailDialog/deleteBtn");
  // One second of delay keeps the answer under way while the player confirms.
  test.web.faults.delay = 1;
  GameManager::BuildDataModule().GetUserAssetRespData();  // as after a refusal
  EXPECT_TRUE(person.Tap("MailDeleteDialog/sureBtn"));
  test.Play(5);
  EXPECT_TRUE(GameManager::MailModule().GetAllMailInfo().empty());
  EXPECT_EQ(Differences(), "");
}

// A name that looks like a tag must come out letter for letter, while the tags of the mail's own
// text keep their effect in the content.
TEST_F(MailPlayTest, WhatAPlayerWroteIsShownInAMailAsItStands) {
  for (const char* key : {"mail_test_title", "mail_test_text"})
    engine::Run::Get<server::Content>().texts.push_back({key, "From {0} <b>!</b>", "{0} <b>!</b>"});
  OnServer([](server::Player& me) { server::SendMail(me, "mail_test", {}, "<b>Ada"); });
  Tap("mailBtn");
  Tap("MailDialog/mails/0/mailContentBtn");
  const auto shown = [&](const char* part) { return person.Find(part)->Get<Text>()->text; };
  EXPECT_EQ(shown("MailContentDialog/titleText"), Phrase("From <b>Ada <b>!</b>"));
  // The pieces before and after the name are markup, and the name between them is joined as an
  // ordinary string.
  EXPECT_EQ(shown("MailContentDialog/contentText"),
            Phrase::Markup("From ") + "<b>Ada" + Phrase::Markup(" <b>!</b>"));
}

// The gift comes between two steps of signing in: the player's data has been processed, but the
// main scene isn't loaded. Both ASSERTs make sure that the test hits this gap.
TEST_F(MailPlayTest, AGiftThatComesDuringASignInIsNotWipedByTheOlderList) {
  engine::Run::Get<GameManager>().ReShowSplash();
  ASSERT_TRUE(test.PlayUntil([] { return engine::Run::Get<Situation>().dataProcessed; }));
  ASSERT_FALSE(engine::Run::Get<Situation>().isMainSceneLoaded);
  OnServer([&](server::Player& me) { server::DeliverGift(me, kCaptain), server::SendThanks(me, kCaptain); });
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  // One gift and one letter: neither lost to the list fetched before them nor entered twice.
  EXPECT_EQ(GameManager::SendGiftModule().GiftInfos().size(), 1u);
  EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 1u);
  EXPECT_EQ(Differences(), "");
}

// Five requests are made while the line is cut. After the reconnection each must have had its
// effect once.
TEST_F(MailPlayTest, ClaimsThatALostConnectionSwallowsAreMadeAfterIt) {
  OnServer([&](server::Player& me) {
    server::PayItems(me, {{kCloverKey, Count(kCloverKey)}});
    server::GiveItems(me, {{kCloverKey, 20}});
    server::DeliverGift(me, kCaptain);
    server::SendThanks(me, kCaptain);
  });
  // What a box holds isn't fixed by the test, so its clovers are read on the server before
  // anything is claimed. It may be 0.
  int cloversInBox = 0;
  for (const ItemConf& item : ServerPlayer().Get<server::Presents>().boxes.at(1).items)
    cloversInBox += item.id == kCloverKey ? item.num : 0;
  SetOut(kCaptain);
  const int gems = Count(kDiamondKey);
  test.web.Cut();
  GameManager::SendGiftModule().ClaimGifts({1});
  GameManager::SendGiftModule().CollectLetters();
  // Opening a chest has two sides here: the price is taken from the client's own count, and the
  // request goes to the server.
  GameManager::PlayerData().SubItem(kCloverKey, 5);
  GameManager::SendGiftModule().SendCloverBoxReqToSever(1);
  GameManager::MailModule().SetMailAllRead();
  test.critic.Tolerate("");
  Tap("ReConnectDialog/confirmButton");
  test.Play(6);
  EXPECT_GT(Count(kDiamondKey), gems);
  // 20 to begin with, 1 from the letter, less 5 for the chest, and what was in the present. A
  // claim that is lost or made twice changes the sum.
  EXPECT_EQ(Count(kCloverKey), 20 + 1 - 5 + cloversInBox);
  EXPECT_TRUE(GameManager::SendGiftModule().FriendHelpGiftInfos.empty());
  EXPECT_FALSE(GameManager::MailModule().IsHaveRedPoint());
  EXPECT_FALSE(GameManager::SendGiftModule().GetGiftBox(1));
  EXPECT_EQ(Differences(), "");
}

// Follows the clovers from the letters into the chests, with the upper limit and the lower end of
// the count on the way.
TEST_F(MailPlayTest, LettersBringCloversAndCloversOpenChests) {
  OnServer([&](server::Player& me) {
    server::PayItems(me, {{kCloverKey, Count(kCloverKey)}});
    server::GiveItems(me, {{kCloverKey, 97}, {kDiamondKey, 100}});
    for (int i = 0; i < 5; ++i) server::SendThanks(me, kCaptain + i);
  });
  Look("letters-wait");  // in the view that the game begins with
  Tap("BubbleEmailTip/onClickBtn");
  EXPECT_EQ(person.Read("withLetter/userName"), server::GetPerson(realm, kCaptain + 4).name) << "the newest";
  Tap("withLetter/swipe");
  Look("letters");
  // Each letter brings one clover, and 100 is the most there can be. From 97 only three of the
  // five letters fit, and two stay for later.
  Tap("GiftInfoDialog/collectAllBtn");
  EXPECT_EQ(person.Read("GiftInfoDialog/cloverAmount"), "100/100");
  EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 2u);

  Tap("GiftInfoDialog/goBtn");
  Look("chests");
  Tap("chestSlots/2/goToInfo");
  Look("chest-odds");
  Back();
  Tap("chestSlots/3/chestSlot");
  Look("chest-sure");
  Tap("OnSureCloverChestDialog/confirmBtn");
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
  test.Play(3);
  Tap("CloverChestAnimDialog/exitBtn");
  // This chest costs 25 clovers, from the full 100.
  EXPECT_EQ(Count(kCloverKey), 75);
  Look("chest-opened");
  EXPECT_EQ(Differences(), "");

  // Two clovers short: the gems go only with the second yes.
  OnServer([](server::Player& me) { server::PayItems(me, {{kCloverKey, 72}}); });
  // 75 less 72 leaves 3 clovers, and the chest costs 5. The first yes only leads to the question
  // about gems, so their number must be the same until the second.
  const int gems = Count(kDiamondKey);
  Tap("chestSlots/0/chestSlot");
  Tap("OnSureCloverChestDialog/confirmBtn");
  Look("chest-gems");
  EXPECT_EQ(Count(kDiamondKey), gems);
  Tap("OnSureBuyAssetDialog/price");
  EXPECT_TRUE(person.Sees("CloverChestAnimDialog"));
  EXPECT_EQ(Count(kCloverKey), 0);
  EXPECT_EQ(Differences(), "");
}

// Fills the board beyond one page, then uses it from the letter box on the island: choosing it,
// letting go, opening it and deleting a post.
TEST_F(MailPlayTest, TheOwnBoardGrowsByPagesAndPostsCanBeDeleted) {
  ws::SendUserMessageReq post;
  post.set_receiveid(std::to_string(ServerPlayer().id));
  std::unique_ptr<SecondPlayer> guest;
  for (int i = 0; i < 35; ++i) {
    // A new guest takes over after every ten posts, so four of them write the 35.
    if (i % 10 == 0) guest = std::make_unique<SecondPlayer>(test.server, 4);
    post.set_content(fmt::format("Post {}", i));
    ASSERT_EQ(guest->game.Ask("social.add.message", post).code, 0);
  }
  test.Play(1);
  SocialMessageBoardModule& boards = GameManager::SocialMessageBoardModule();
  // The first answer holds 30 posts, and the request after it adds the remaining 5 to the list and
  // doesn't replace it.
  WebsocketClient::SendEvent("social.message.info", ws::GetUserMessageInfoReq({.userid = post.receiveid()}));
  test.Play(1);
  ASSERT_EQ(boards.MsgList().size(), 30u);
  boards.RequestGetUserMessageInfo(post.receiveid());
  test.Play(1);
  ASSERT_EQ(boards.MsgList().size(), 35u);

  const Object& letterBox = *GameManager::UserResourceManager().GetConstructionAssets(12605).front();
  test.Play(1);  // an event has only just announced itself: the next tap puts that away
  TapOn(letterBox);
  // The strength of the outline tells whether the letter box is chosen: above 0 after the tap, and
  // 0 again once the board is open.
  const auto outline = [&] { return letterBox.Get<ModelView>()->GetLook().outline.a; };
  EXPECT_GT(outline(), 0);
  Look("letter-box");
  // The back key has to undo the choice and stop there. Going on to the question about leaving the
  // game would be one step too many.
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("BubbleMsgBoard"));
  EXPECT_FALSE(person.Sees("QuitGameDialog")) << "the key was for the choice alone";
  TapOn(letterBox);
  Tap("BubbleMsgBoard/msgBoardBtn");
  EXPECT_EQ(outline(), 0);
  // Opening the board is enough to make its posts count as read.
  EXPECT_FALSE(boards.IfHaveUnReadMessage());
  Tap("messageBoardInfoList/0/rowBtn");
  Look("board-own");
  Tap("DeleteMsgBubble/deleteBtn");
  // The post must be gone from the list on screen and from the server's rows, or it would come
  // back with the next request.
  EXPECT_EQ(boards.MsgList().size(), 34u);
  EXPECT_EQ(ServerPlayer().RowsOf<ws::MsgInfo>().Count(), 34);
}

}  // namespace
}  // namespace game
