// A player on friends' islands, by taps.
#include <gtest/gtest.h>

#include <set>

#include "engine/core/HiddenWork.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/art/ModelView.h"
#include "game/art/land/HomeLand.h"
#include "game/art/land/Meadow.h"
#include "game/guild/SocializePanel.h"
#include "game/map/plots/AreaModule.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderPromises.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradeModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/SocialFwd.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/Friendship.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/rules/OrderStates.h"
#include "game/rules/SocialRules.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/social/visit/FriendUI.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/users/User.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTitles.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Feed.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/Market.h"
#include "server/features/Orders.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/features/Visits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

using VisitPlayTest = AmongFriends;

// With the host in person.
class TogetherTest : WithPeople, public AmongFriends {
 protected:
  // Looks up the figure under the key "player" and the id, and gives null when the NPC module has
  // no such figure. The tests below read that null as "not here", so look it up again after each
  // change instead of keeping the pointer.
  Object* InPerson(int player) {
    NpcActionController* figure =
        GameManager::NPCModule().GetEntityMovement(fmt::format("player {}", player));
    return figure ? figure->object : nullptr;
  }
};

// The ids come in the order in which the island's container yields its buildings. Tests pick
// fields by index from this list, so they need a host who has enough plowland: `at(0)` throws on
// an empty list.
std::vector<int64_t> FieldsOf(server::Player& host) {
  std::vector<int64_t> fields;
  for (const auto& [id, building] : host.Get<server::Island>().buildings)
    if (building.unit == kPlowland) fields.push_back(id);
  return fields;
}

// No crop, 0, leaves the field empty.
void Sow(server::Player& host, int64_t field, int crop, int seconds) {
  // The field must already have an entry among the host's products, with at least one output slot.
  // Just the first slot is rewritten.
  auto& slot = server::EditProducts(host, server::Now()).at(field).output.front();
  slot.itemId = crop;
  // The crop is tested before the time. Wheat with 0 seconds is Complete and ends now, so it is
  // ripe; corn with 600 is InProduct until now + 600; crop 0 is Empty with finish time 0, whatever
  // `seconds` says.
  slot.state = crop == 0 ? SlotStatus::Empty : seconds > 0 ? SlotStatus::InProduct : SlotStatus::Complete;
  slot.finishTime = crop == 0 ? 0 : server::Now() + seconds;
}

// Maps a plant's uid to its unit id. The tests compare these keys with the field ids of the
// server. Bare soil is left out, so a harvested field shows as a missing key and not as a 0.
std::map<int64_t, int> CropsInSight() {
  std::map<int64_t, int> found;
  for (const Soil* soil : Soil::GetSoils(OnIsland::Visited))
    if (soil->plant) found[soil->plant->uid] = soil->plant->unitId;
  return found;
}

TEST_F(VisitPlayTest, TheChatLiesOverTheButtonsOfAVisit) {
  Tap("chatBtn");
  Tap("SocializePanel/closeBtn");
  SetOut(kCaptain);
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  test.Play(0.5);
  Look("friends-chat-on-a-visit");
  // The taps go to the place of the tab on the screen and not to the tab itself. If a button of
  // the visit lay on top, it would take the tap and the tab would stay off.
  for (const auto& tab : Run::Get<TheUI>().GetPanel<SocializePanel>()->tab) {
    person.TapAt(tab->GetBox().OnScreen().Center());
    test.Play(0.5);
    EXPECT_TRUE(tab->isOn);
  }
  Tap("SocializePanel/teamHallBtn");
  EXPECT_TRUE(person.Sees("TeamHallDialog"));
}

TEST_F(VisitPlayTest, AGuestSeesTheHostsFarmAndHearsOfFriendsAsAtHome) {
  // The view is pushed away by 60 on x and z before leaving. The fields counted below are then in
  // the window because the visit chose a view of its own, not because the player happened to look
  // there.
  LookAt(Run::Get<CameraPerspective>().FinalOffset() + Vec3(60, 0, 60));
  SetOut(kCaptain);
  const auto plots = GameManager::VisitHomeModule().PersonAsset().unitlist();
  // Goes from the unit's grid position to its cell, from there to a place in the world and then on
  // the screen. A plot counts if it is plowland and that point lies in the window; more than 2 of
  // them must.
  const auto isSeen = [this](const ws::Unit& unit) {
    const Vec2 at = OnScreen(GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(unit.gridpos())));
    const Vec2 window = Run::Get<Canvases>().Window();
    return unit.unitid() == kPlowland && Rect{0, 0, window.x, window.y}.Contains(at);
  };
  EXPECT_GT(std::ranges::count_if(plots, isSeen), 2);

  // Checked before there is any news, so that the dots seen further down can come from nothing but
  // the message and the request sent in between.
  EXPECT_FALSE(person.Sees("FriendUI/chatBtn/redCount"));
  OnServer([&](server::Player& me) {
    server::Befriend(realm, kCaptain, me.id);
    server::PostToUser(realm, kCaptain, me.id, "Ahoy!");
    server::AskForFriendship(realm, kBaker, me.id);
  });
  Look("visit-news");
  EXPECT_TRUE(person.Sees("FriendUI/chatBtn/redCount"));
  EXPECT_TRUE(person.Sees("FriendUI/friendPoint/redCount"));
  Tap("FriendUI/chatBtn");
  EXPECT_TRUE(person.Sees("SocializePanel/friends"));
  Back();
  EXPECT_TRUE(Visit().IsVisitingFriend()) << "the key was for the chat alone";
  EXPECT_FALSE(person.Sees("FriendUI/chatBtn/redCount"));
}

TEST_F(VisitPlayTest, TheNamelessAreAskedForANameAndGoOnWhateverTheyAnswer) {
  // "Player_" followed by the player's own id is what counts as having no name here: with it,
  // setting out brings up SetNameDialog first.
  SocialSdk::UserMod().ModifyUserName("Player_" + Run::Get<GameManager>().MyUserId());
  test.Play(1);
  SetOut(kCaptain);
  ASSERT_TRUE(person.Sees("SetNameDialog"));
  // The visit is held back until the question is answered. Closing it without a name is an answer
  // too, and the same visit then goes on without a second tap.
  EXPECT_FALSE(Visit().IsVisitingFriend());
  Look("visit-name");
  Tap("SetNameDialog/CloseButton", 5);
  EXPECT_TRUE(Visit().IsVisitingFriend());
  // Sets out from the captain's island straight to the baker's, with no stop at home. The user id
  // at the end tells the two visits apart, which IsVisitingFriend alone could not.
  SetOut(kBaker);
  EXPECT_FALSE(person.Sees("SetNameDialog")) << "once is enough";
  EXPECT_EQ(Visit().visitPersonInfo.userid(), std::to_string(kBaker));
}

TEST_F(VisitPlayTest, WhenTheGameClosesTheQuestionForANameNobodySetsOut) {
  SocialSdk::UserMod().ModifyUserName("Player_" + Run::Get<GameManager>().MyUserId());
  test.Play(1);
  SetOut(kCaptain);
  ASSERT_TRUE(person.Sees("SetNameDialog"));
  // Here the dialog is closed by code, not by its button as in the test above. The waiting visit
  // must end with it: no clouds may close at once, and the 5 seconds leave time for a late
  // departure to show itself.
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_FALSE(Run::Get<TheUI>().GetCloudUI().IsCovering());
  test.Play(5);
  EXPECT_FALSE(Visit().IsVisitingFriend());
}

TEST_F(VisitPlayTest, VisitsHelpsAndComesHomeToAnUnchangedIsland) {
  // Taken before the first visit and compared after it, so that whatever the visit changes in the
  // client's own state and doesn't put back shows up as a difference.
  const std::string before = OfClient();
  const int likes = server::LikesOf(realm, kCaptain);
  auto& camera = Run::Get<CameraPerspective>();
  const Vec3 view = camera.FinalOffset();
  SetOut(kCaptain);
  ASSERT_TRUE(Visit().IsVisitingFriend());
  EXPECT_NEAR(double(Visit().TimeZoneTime()), double(DateUtil::NewDate()), 60) << "it lights the island";
  // spawnTransform holds the player's own island. It is switched off for the length of a visit and
  // must be on again after it, which is checked once the player is home.
  EXPECT_FALSE(GameManager::InitGameModule().spawnTransform->Active());
  Look("visit");
  // The number is hidden until the guest has given a like of their own. It then shows the count of
  // the server, with this like in it.
  EXPECT_FALSE(person.Sees("FriendUI/likeNum"));
  Tap("FriendUI/likeBtn");
  Tap("FriendUI/followBtn");
  EXPECT_EQ(server::LikesOf(realm, kCaptain), likes + 1);
  EXPECT_EQ(person.Read("FriendUI/likeNum"), std::to_string(likes + 1));

  Tap("FriendUI/msgBoardBtn");
  // The text has blanks at both ends and a color tag that is never closed, so the board has to
  // cope with both when it sends and shows it.
  ASSERT_TRUE(person.Type("MessageBoardDialog/chatInputField",
                          "  What a <color=red>lovely harbor! I could sit on that pier all day long and "
                          "watch your ships come and go.  "));
  Tap("MessageBoardDialog/sendBtn");
  Look("visit-board");
  // Boards are kept by the host's user id written as a string; "90002" is the captain's.
  EXPECT_EQ(GameManager::SocialMessageBoardModule().GetVisitMsgOrDefault("90002").size(), 2u);
  Back();

  // The view is moved while away. Without this, the comparison with `view` below would pass even
  // if coming home restored nothing.
  LookAt(view + Vec3(10, 0, 10));
  Tap("FriendUI/backBtn");
  test.Play(2);
  EXPECT_FALSE(Visit().IsVisitingFriend());
  EXPECT_EQ(camera.FinalOffset(), view);
  EXPECT_TRUE(GameManager::InitGameModule().spawnTransform->Active());
  EXPECT_EQ(OfClient(), before);
  Look("visit-home");
  Tap("friendBtn");
  Back();

  OnServer([&](server::Player& me) {
    auto& orders = realm.GetPlayer(kCaptain).Edit<server::Orders>().all;
    // The captain's plane orders are set to Idle before one order is opened for help, so that no
    // other plane order asks for any. That one wants 1 wheat, and the guest is given 1 wheat to
    // fill it with.
    for (auto& [id, other] : orders)
      if (other.type == OrderType::Plane) other.state = OrderCommonState::Idle;
    server::Order& order = orders.begin()->second;
    order.state = OrderCommonState::RequestedHelp;
    order.goods = {{.item = kWheat, .count = 1}};
    server::GiveItems(me, {{kWheat, 1}});
  });
  SetOut(kCaptain);
  // The like from the first visit still counts, so the second visit offers no button for it.
  EXPECT_FALSE(person.Sees("FriendUI/likeBtn"));
  Tap("FriendUI/orderHelpBtn");
  Tap("PlaneDialog/helpOtherBtn");
  EXPECT_TRUE(person.WaitFor("TipManager/textDescrip", 3));
  EXPECT_TRUE(person.Read("TipManager/textDescrip").starts_with("Your help has brought you"));
  EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 1u);
  EXPECT_EQ(Differences(), "");
}

TEST_F(TogetherTest, TwoFriendsMeetInPersonAndReachTheGoalOfTheDay) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, ben.id, me.id); });
  // Searches the serialized mail, so it doesn't matter which field holds the words: protobuf
  // writes strings as their plain bytes. It counts letters, so two presents on one day give 2.
  const auto letters = [](server::Player& player) {
    return std::ranges::count_if(server::MailOf(player), [](const ws::MailInfo& mail) {
      return mail.SerializeAsString().find("good day with") != std::string::npos;
    });
  };
  GrowTo(130, ben.id);  // nothing that they build is finished meanwhile
  LookAt(kFriendsPresents[2]);
  test.Play(2);
  SetOut(ben.id);
  test.Play(2);
  const Object* host = InPerson(ben.id);
  ASSERT_TRUE(host);
  EXPECT_TRUE(Run::Get<BubbleRoom>().Shows(host->Position())) << "who arrives sees them at once";
  EXPECT_EQ(person.Read("BubbleIslander/nameText"), server::GetPerson(realm, ben.id).name);
  Look("visit-host");
  // The sign is found by the object that it hangs on. While the host is at home that is their
  // figure; when they are away it is the place kHost, as a test further down shows.
  const Object* present = GameManager::BubbleModule().Get<BubbleOrderHelpTip>(*host)->object;
  person.TapAt(Box::Of(present)->OnScreen().Center());
  test.Play(1);
  EXPECT_TRUE(person.Sees("BubbleIslander/speech")) << "they say thank you";
  Tap("FriendUI/backBtn");
  test.Play(2);
  EXPECT_FALSE(InPerson(ben.id));

  // Ben's game asks for this player's island, which makes him a guest there for the server. Code 0
  // means that it was granted, and his figure can then appear at home.
  EXPECT_EQ(
      ben.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = Run::Get<GameManager>().MyUserId()}))
          .code,
      0);
  test.Play(1);
  ASSERT_TRUE(InPerson(ben.id)) << "now they are the guest";
  // Tells both sides of the same chase, as the server would. With 2 raccoons each of the two gets
  // 2 notices, 4 in all; the 2 seconds afterwards let the news reach the client.
  const auto bothChase = [&](int raccoons) {
    OnServer([&](server::Player& me) {
      for (int i = 0; i < raccoons; ++i)
        for (const auto& [to, from] : {std::pair(&me, ben.id), {&ben.player, me.id}})
          server::Notify(*to, from, SocialNotifyType::ChaseTogether);
    });
    test.Play(2);
  };
  EXPECT_EQ(letters(ServerPlayer()), 0);
  // The first goal of the day falls within these 2 rounds: one letter for each of the two, and a
  // tip that names 30 as the next goal.
  bothChase(2);
  Look("friendship-good-day");
  ASSERT_TRUE(person.WaitFor("TipManager/textDescrip", 3));
  EXPECT_EQ(person.Read("TipManager/textDescrip"),
            "A good day with " + server::GetPerson(realm, ben.id).name +
                "\nA present came by mail!\nNext present today: 30 from each");
  EXPECT_EQ(letters(ServerPlayer()), 1);
  EXPECT_EQ(letters(ben.player), 1);
  IntimacyDialog::ShowDialog(std::to_string(ben.id));
  test.Play(1);
  Look("friendship-day");
  // The 4 notices of the 2 rounds must show up as 2 deeds. Listing both directions of a chase
  // would give 4 here.
  int chases = 0;
  for (const ws::SocialNotifyInfo& deed : person.Find("IntimacyDialog/deeds")->Get<NotifyInfoList>()->Data())
    chases += deed.notifytype() == int(SocialNotifyType::ChaseTogether);
  EXPECT_EQ(chases, 2) << "each is told once";
  EXPECT_FALSE(person.Find("together/present")->Get<Image>()->grey) << "there is a larger one";
  // Together with the 2 rounds before, this makes 15 for each side. By then no larger present is
  // left, so the picture turns grey, and Ben's letters have gone from 1 to 3.
  bothChase(13);
  Look("friendship-best-day");
  EXPECT_TRUE(person.Find("together/present")->Get<Image>()->grey);
  EXPECT_EQ(letters(ben.player), 3);
  const std::vector<Intimacy::Deed> deeds = Intimacy::DeedsOfToday(std::to_string(ben.id));
  // Finds a deed that isn't done yet and can be done on Ben's island right now; giving a present
  // is left out. Its index in `deeds` serves as the row in the dialog, so both must list the deeds
  // in the same order. If none fits, the index is one past the end and the tap finds no such row.
  const auto todo = std::ranges::find_if(deeds, [&](const Intimacy::Deed& deed) {
    return !deed.isDone && deed.type != SocialNotifyType::SendGift &&
           OpenDeeds::Has(deed.type, std::to_string(ben.id));
  });
  Tap(fmt::format("todayDeeds/{}/way", todo - deeds.begin()), 5);
  EXPECT_TRUE(Visit().IsVisitingFriend()) << "where that can be done";
}

TEST_F(TogetherTest, AllThatAnIslandHasStandsThereAsTheCloudsPart) {
  SecondPlayer ben(test.server, 12);
  ws::UserInfo host;
  server::GetPerson(realm, ben.id).ToMessage(host);
  // Called directly, because the test has to look at the moments before the clouds part and not at
  // the finished visit.
  Visit().CallOnPerson(host);
  const auto& work = Run::Get<engine::HiddenWork>();
  // Two waits in a row: first for the hidden work to begin, then for its end. With the second
  // alone it would return at once, since nothing is hidden yet when the visit starts.
  const auto waitForParting = [&] {
    return test.PlayUntil([&] { return work.isHidden; }) && test.PlayUntil([&] { return !work.isHidden; });
  };
  // Where paths lead, and where grass grows between them.
  const auto ground = [] {
    // Samples the ground at 200 × 200 points, from -100 to 99 in steps of 1 on both axes. Equal
    // samples at two times mean that neither paths nor grass changed in between.
    std::vector<Vec4> depths;
    for (float x = -100; x < 100; ++x)
      for (float z = -100; z < 100; ++z)
        depths.push_back(Run::Get<Stage>().world.terrain->Depths(Vec2(x, z)));
    return depths;
  };
  ASSERT_TRUE(waitForParting());
  // The clouds still cover the view at this moment. Whatever is counted from here on must
  // therefore stand before the player can see the island.
  EXPECT_TRUE(Run::Get<CloudMaskUI>().IsCovering());
  EXPECT_TRUE(InPerson(ben.id));
  const auto standing = Visit().BuildingsInSight()->GetAllInChildren<Construction>().size();
  EXPECT_EQ(standing, size_t(Visit().PersonAsset().unitlist_size()));
  // The same is asked of both directions: first of the island that was reached, then of the own
  // one after leaving. The 2 seconds before leaving let the first clouds finish, so that the wait
  // catches the next ones.
  for (const bool isHome : {false, true}) {
    SCOPED_TRACE(isHome);
    if (isHome) {
      test.Play(2);
      Forget(Visit().ExitPerson());
      ASSERT_TRUE(waitForParting());
    }
    EXPECT_TRUE(Run::Get<Meadow>().IsGrown());
    // The ground is read at the parting and once more a second later. A terrain that is finished
    // late would change under the player's eyes and differ here.
    const std::vector<Vec4> seen = ground();
    test.Play(1);
    EXPECT_TRUE(ground() == seen);
  }
}

TEST_F(TogetherTest, WhoeverIsElsewhereIsNotMetAtHome) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, ben.id, me.id); });
  const ws::GetFriendAssetReq toMe({.userid = std::to_string(ServerPlayer().id)});
  // Ben leaves for this player's island before the player sets out for his, so the two miss each
  // other. That order is the whole point of the test.
  EXPECT_EQ(ben.game.Ask("friend.asset.get", toMe).code, 0);
  SetOut(ben.id);
  EXPECT_FALSE(InPerson(ben.id));
  const Object& place = *Visit().GetSpecialBuild(VisitHomeModule::kHost);
  EXPECT_TRUE(GameManager::BubbleModule().Get<BubbleOrderHelpTip>(place)) << "the present is left for them";
  Look("visit-host-away");
  // An empty Whereabouts names no host, which tells the server that Ben is on his own island
  // again. His figure must then appear without a new visit.
  EXPECT_EQ(ben.game.Ask("friend.where", ws::Whereabouts()).code, 0);
  test.Play(1);
  EXPECT_TRUE(InPerson(ben.id)) << "they are back";
}

TEST_F(TogetherTest, OneButtonLeadsAGuestToTheOrderAndAnotherFillsIt) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, ben.id, me.id);
    auto& orders = ben.player.Edit<server::Orders>().all;
    std::erase_if(orders, [](const auto& entry) { return entry.second.type != OrderType::Plane; });
    orders.begin()->second.state = OrderCommonState::RequestedHelp;
    orders.begin()->second.goods.clear();
    // Ben lacks exactly one of each: with 5 eggs in his stock the order wants 6. The guest is
    // given that one, so a single help fills the order and costs them 1 egg.
    for (const int item : {kWheat, kEgg}) {
      const int wanted = server::CountItem(ben.player, item) + 1;
      orders.begin()->second.goods.push_back({.item = item, .count = wanted});
      server::GiveItems(me, {{item, 1}});
    }
  });
  SetOut(ben.id);
  test.Play(2);
  const int before = Count(kEgg);
  // The button goes from one errand to the next, so it is tapped until it offers to fill the
  // order, at most 3 times. The tap after the loop is the one that opens the order.
  for (int more = 0; more < 3 && person.Read("FriendUI/errandName") != "Fill order"; ++more)
    Tap("FriendUI/orderHelpBtn");
  Tap("FriendUI/orderHelpBtn");
  // Ben's message arrives while the order is open, so the steps after it run with fresh chat news
  // on the screen.
  OnServer([&](server::Player& me) { server::PostToUser(realm, ben.id, me.id, "Hello!"); });
  ASSERT_TRUE(person.WaitFor("productHelp", 3));
  Look("visit-help");
  Tap("PlaneDialog/helpOtherBtn");
  ASSERT_TRUE(person.WaitFor("ResourceBars/level", 3)) << "where the stars for it land";
  EXPECT_FALSE(person.Sees("productHelp")) << "it would hide that";
  Look("visit-helped");
  EXPECT_EQ(Count(kEgg), before - 1);
  EXPECT_TRUE(IsHelped(ben.player.Get<server::Orders>().all.begin()->second.state));
  EXPECT_EQ(Differences(), "");
}

TEST_F(VisitPlayTest, AGuestWhoseHelpIsRefusedSeesAtOnceWhatTheHostLacksByNow) {
  SecondPlayer ben(test.server, 12);
  // Fetches the order anew from the server's state at each call. It is sure to be a plane order
  // only after the others have been erased, so don't call it before that.
  const auto orderOfBen = [&]() -> server::Order& {
    return ben.player.Edit<server::Orders>().all.begin()->second;
  };
  OnServer([&](server::Player& me) {
    server::Befriend(realm, ben.id, me.id);
    server::GiveItems(me, {{kWheat, 2}});
    server::GiveItems(ben.player, {{kWheat, 1}});
    std::erase_if(ben.player.Edit<server::Orders>().all,
                  [](const auto& entry) { return entry.second.type != OrderType::Plane; });
    orderOfBen().state = OrderCommonState::RequestedHelp;
    // The count is read after Ben got his wheat. If he then has 5, the order wants 6 and he lacks
    // 1, which is what the guest's dialog will show.
    orderOfBen().goods = {{.item = kWheat, .count = server::CountItem(ben.player, kWheat) + 1}};
  });
  SetOut(ben.id);
  test.Play(2);
  PlaneDialog::ShowDialog(OrderPanelType::Other);
  test.Play(1.5);
  const int before = Count(kWheat);
  // Ben uses up a wheat after the dialog has opened. In the example he has 4 of the 6 and lacks 2,
  // while the guest still sees 1 and offers that.
  OnServer([&](server::Player&) { server::PayItems(ben.player, {{kWheat, 1}}); });
  // Announced before the tap, since the refusal that the tap brings is part of this test.
  test.critic.Expect("no help is needed there");
  Tap("PlaneDialog/helpOtherBtn");
  const auto orders = GameManager::OrderHelpModule().GetHelpOrderList(OrderType::Plane);
  EXPECT_EQ(orders.front()->slots(0).itemnum(), 2) << "Ben has used up some";
  // Now the order is settled by someone else. The guest taps nothing, so the dialog has to notice
  // by itself within 8 seconds and take the button away. Neither this nor the refused help may
  // cost wheat.
  OnServer([&](server::Player&) { orderOfBen().state = OrderCommonState::ReapHelp; });
  EXPECT_TRUE(test.PlayUntil([this] { return !person.Sees("PlaneDialog/helpOtherBtn"); }, 8))
      << "somebody was faster";
  EXPECT_EQ(Count(kWheat), before);

  Forget(Visit().ExitPerson());
  // Looking again asks for the host's island, and asking is what makes somebody a guest for the
  // server. After the way home has begun it must therefore not count as a new visit.
  Visit().LookAgain();  // as after a refusal that comes late
  test.Play(3);
  EXPECT_FALSE(server::HostOf(ServerPlayer())) << "Ben would see a guest who isn't there";
}

TEST_F(TogetherTest, WhatAGuestTapsAnswersAndFriendsSitDownWhereThereIsRoomForTwo) {
  constexpr int kSwingForTwo = 55105;
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, ben.id, me.id);
    auto& buildings = ben.player.Edit<server::Island>().buildings;
    const auto isHouse = [](const auto& entry) { return entry.second.unit == kFarmhouse; };
    // Ben's farmhouse becomes the swing before the visit starts. The building keeps its id and its
    // place, so there is sure to be room for it on his island.
    std::ranges::find_if(buildings, isHouse)->second.unit = kSwingForTwo;
  });
  SetOut(ben.id);
  test.Play(3);
  // The station's parent is the root of the visited island. Searching below it keeps a bakery on
  // the player's own island from being found instead.
  const Object* island = Visit().GetSpecialBuild(kFreightStation)->Parent();
  const Object* bakery = island->FindDeep("bakery");
  ASSERT_TRUE(bakery);
  TapOn(*bakery);
  EXPECT_TRUE(person.Sees("BubbleBuildShowPerfab"));

  const Object* swing = island->FindDeep("friends_swing");
  ASSERT_TRUE(swing);
  TapOn(*swing);
  // Reads what reached Ben's game. The notice carries the guest and the id of the seat, and Ben
  // sends that same id back below to sit down beside them.
  const auto seated = ben.game.Pushes<ws::SitDown>("game.friend.sit");
  ASSERT_FALSE(seated.empty()) << "the other sees it at once";
  EXPECT_EQ(seated[0].user().userid(), std::to_string(ServerPlayer().id));
  Look("visit-swing-calls");
  // The guest's tap seats the guest alone. Ben's figure must keep its distance until his own game
  // asks for the seat.
  EXPECT_GT(glm::distance(InPerson(ben.id)->Position(), swing->Position()), 1.5f) << "that is for them to do";
  EXPECT_EQ(ben.game.Ask("friend.sit", ws::SitDown({.uniqueunitid = seated[0].uniqueunitid()})).code, 0);
  test.Play(1);
  Look("visit-swing");
  const Object *host = InPerson(ben.id), *guest = InPerson(ServerPlayer().id);
  ASSERT_TRUE(host && guest);
  EXPECT_LT(glm::distance(host->Position(), guest->Position()), 1.2f);
  EXPECT_LT(glm::distance(host->Position(), swing->Position()), 1.5f);
  // After about a minute the sitting is over: the guest's own figure is gone again, while the
  // host, who lives here, stays.
  test.Play(62);
  EXPECT_TRUE(InPerson(ben.id));
  EXPECT_FALSE(InPerson(ServerPlayer().id));
}

TEST_F(VisitPlayTest, AGuestEntersOnlyWhatIsForGuests) {
  SetOut(kCaptain);
  test.Play(3);
  std::set<int> entered;
  int closed = 0;
  for (const BuildingConfData& unit : BuildingInfo::GetAllBuildConf()) {
    // Units that aren't special, or that this host doesn't have, give null and are skipped.
    Object* building =
        unit.buildingType == BuildingType::Special ? Visit().GetSpecialBuild(unit.id) : nullptr;
    if (!building) continue;
    // Calls the click handler directly, so the building needs no place in the view and nothing in
    // front of it can take the tap.
    building->Get<Selectable>()->OnShortClick();
    test.Play(0.5);
    // A building either opens a dialog, and its id is kept, or may answer with its name plate, and
    // is counted. Closing the dialogs at the end of the round matters: one left open would make
    // the next building look as if it could be entered.
    if (GameManager::UIModule().HasDialogOpen())
      entered.insert(unit.id);
    else
      closed += person.Sees("BubbleBuildShowPerfab");
    GameManager::UIModule().CloseAllDialogs();
    test.Play(1);
  }
  using enum SpecialBuildingUnitId;
  // The whole set is compared, so the test fails both when a building for guests stays shut and
  // when another one starts to open.
  EXPECT_EQ(entered, (std::set{int(CityHall), int(TradingPost), int(Harbor), int(AdvertisingCenter),
                               int(GlobalTradingPost)}));
  EXPECT_GT(closed, 5);
}

TEST_F(TogetherTest, EachDeedLeadsToTheVeryThingFromHomeAndFromTheFriendsIsland) {
  using enum SocialNotifyType;
  for (const bool isThere : {false, true}) {
    SCOPED_TRACE(isThere ? "from their island" : "from home");
    // A new Ben for each round. Deeds done with the first would otherwise count as done today and
    // no longer be offered in the second.
    SecondPlayer ben(test.server, 12);
    const std::string id = std::to_string(ben.id);
    OnServer([&](server::Player& me) { server::Befriend(realm, ben.id, me.id); });
    GrowTo(16, ben.id);  // the first present, which is a seat
    // Makes a check that runs later. The name of the window is copied into it, because the
    // argument of `sees` is gone by the time the check is called.
    const auto sees = [&](const char* window) { return [this, window] { return person.Sees(window); }; };
    // Pairs a deed with the sign that its goal was reached. Two open a window; for the chase the
    // thief has to be in view; sitting brings the player's own figure; the like is looked up on
    // the server.
    const std::pair<SocialNotifyType, std::function<bool()>> deeds[] = {
        {HelpOrder, sees("PlaneDialog")},
        {BuyItem, sees("TradingDialog")},
        {ChaseTogether,
         [&] {
           const CropStealingNpc* thief = GameManager::CropStealingModule().ThiefInSight();
           return thief && Run::Get<BubbleRoom>().Shows(thief->object->Position());
         }},
        {SitTogether, [&] { return InPerson(ServerPlayer().id) != nullptr; }},
        {LikeFarm, [&] { return server::LikesOf(realm, ben.id) > 0; }},
    };
    // Brings the player back to the starting point of the round. It is needed before each deed,
    // since LeadTo may have left windows open or taken the player to Ben's island.
    const auto comeFrom = [&] {
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      if (isThere) return SetOut(ben.id);
      if (Visit().IsVisitingFriend()) Tap("FriendUI/backBtn", 5);
    };
    comeFrom();
    IntimacyDialog::ShowDialog(id);
    test.Play(1);
    Look(isThere ? "deeds-of-nobody-there" : "deeds-of-nobody-home");
    // With nothing prepared, these three can't be done. Sitting and liking are left out of the
    // list, as a seat and an island are already there.
    for (const SocialNotifyType deed : {HelpOrder, BuyItem, ChaseTogether})
      EXPECT_FALSE(OpenDeeds::Has(deed, id)) << int(deed);

    OnServer([&](server::Player&) {
      auto& orders = ben.player.Edit<server::Orders>().all;
      const auto order =
          std::ranges::find(orders, OrderType::Plane, [](const auto& entry) { return entry.second.type; });
      order->second.state = OrderCommonState::RequestedHelp;
      // Far more wheat than Ben has, so that the order goes on needing help through all the steps.
      order->second.goods = {{.item = kWheat, .count = 10'000}};
      server::Listing& place = server::EditStall(realm, ben.id).places.at(0);
      place.state = server::ListingState::OnSale;
      place.item = kWheat;
      place.count = place.price = 1;
      const int64_t field = FieldsOf(ben.player).at(0);
      // With 0 seconds the wheat is ripe at once. It has to be sown before the next line, which
      // takes from this very field in the baker's name and so provides the thief to chase.
      Sow(ben.player, field, kWheat, 0);
      server::Steal(realm.GetPlayer(kBaker), 1, ben.player, field, server::Now());
    });
    for (const auto& [deed, isReached] : deeds) {
      comeFrom();
      IntimacyDialog::ShowDialog(id);
      test.Play(6);  // as long as a guest's game may take to look again
      EXPECT_TRUE(OpenDeeds::Has(deed, id)) << int(deed);
      if (deed == HelpOrder) Look(isThere ? "deeds-there" : "deeds-home");
      OpenDeeds::LeadTo(deed, id);
      test.Play(6);
      EXPECT_TRUE(isReached()) << int(deed);
    }
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    // The last deed ended on Ben's island in both rounds, so the button is there, and the next
    // round starts from home.
    Tap("FriendUI/backBtn", 5);
  }
}

TEST_F(TogetherTest, SignsShowAGuestWhatBringsFriendsCloserAndTheWayToPartIsOutOfTheWay) {
  int host = kCaptain;  // or another one who looks forward to a present today
  while (DeedOfDay(host, ServerPlayer().id, DateUtil::NewDate()) != SocialNotifyType::SendGift) ++host;
  OnServer([&](server::Player& me) { server::Befriend(realm, host, me.id); });
  GrowTo(20, host);  // nothing that they build is finished meanwhile
  int closeness = server::IntimacyOf(realm, host, ServerPlayer().id);
  SetOut(host);
  EXPECT_FALSE(person.Sees("FriendUI/deleteBtn"));
  ASSERT_TRUE(person.WaitFor("TipManager/textDescrip", 3));
  EXPECT_TRUE(person.Read("TipManager/textDescrip").ends_with("+2"));
  // The visit itself brings 2. `closeness` is raised inside the check, so from here on it holds
  // what the server should say next: from 30 it goes to 32.
  EXPECT_EQ(server::IntimacyOf(realm, host, ServerPlayer().id), closeness += 2);
  Tap("friendship/button");
  EXPECT_TRUE(person.Sees("todayDeeds/0/star")) << "that is worth most today";
  Look("visit-friendship");
  Back();
  OnServer([&](server::Player& me) {
    server::Notify(realm.GetPlayer(host), me.id, SocialNotifyType::SitTogether);
    // Sitting together is done on the server to get it out of the way. What it brings isn't the
    // question here, so the value is read anew instead of being added up.
    closeness = server::IntimacyOf(realm, host, me.id);
  });
  // Two signs in turn: the present for the host brings 6, the City Hall 3. From 40 the closeness
  // has to go to 46 and then to 49.
  for (const auto& [place, gain] :
       {std::pair(VisitHomeModule::kHost, 6), {int(SpecialBuildingUnitId::CityHall), 3}}) {
    const Ref<Object> building = Visit().GetSpecialBuild(place);
    ASSERT_TRUE(building);
    LookAt(building->Position());
    // Looks the sign up at each use. The tap makes it disappear, so a pointer kept from before the
    // tap must not be used after it.
    const auto sign = [&] { return GameManager::BubbleModule().Get<BubbleOrderHelpTip>(*building); };
    ASSERT_TRUE(sign()) << building->name;
    Look("visit-" + building->name);
    EXPECT_EQ(sign()->gain->text.Str(), fmt::format("+{}", gain));
    person.TapAt(Box::Of(sign()->object)->OnScreen().Center());
    test.Play(0.7);
    EXPECT_EQ(server::IntimacyOf(realm, host, ServerPlayer().id), closeness += gain);
    EXPECT_FALSE(sign()) << "it is done";
  }
  EXPECT_EQ(OpenDeeds::Today(std::to_string(host)).Str(), "Today: Buy goods");
  // Takes away what was still open: the stall has nothing to buy any more, and 5 notices of help
  // use up that deed. With nothing left to do, the line turns from a deed into a request to ask
  // for help.
  OnServer([&](server::Player& me) {
    for (server::Listing& place : server::EditStall(realm, host).places)
      place.state = server::ListingState::Empty;
    for (int time = 0; time < 5; ++time)
      server::Notify(realm.GetPlayer(host), me.id, SocialNotifyType::HelpOrder);
  });
  GameManager::FriendsDataManager().RefreshAllFriendInfo();
  test.Play(6);
  EXPECT_EQ(OpenDeeds::Today(std::to_string(host)).Str(), "Ask each other for help!") << "all evening";
  Tap("FriendUI/moreBtn");
  Look("visit-part");
  // The button to part was out of sight on arrival and shows up behind moreBtn. Tapping it asks
  // first, in FriendTipsDialog, and doesn't end the friendship at once.
  Tap("FriendUI/deleteBtn");
  EXPECT_TRUE(person.Sees("FriendTipsDialog"));
}

TEST_F(VisitPlayTest, ASignPromisesWhatEachPurchaseAdds) {
  OnServer([&](server::Player& me) {
    server::Befriend(realm, kCaptain, me.id);
    // One place on the stall for each of the four purchases below, so that the sign can't vanish
    // for lack of goods.
    for (size_t i : {0, 1, 2, 3}) {
      server::Listing& place = server::EditStall(realm, kCaptain).places.at(i);
      place.state = server::ListingState::OnSale;
      place.item = kBread;
      place.count = 30;  // a trade counts little
      place.price = 1;
    }
  });
  SetOut(kCaptain);
  const Ref<Object> stall = Visit().GetSpecialBuild(kTradingPost);
  ASSERT_TRUE(stall);
  // The sign alone isn't enough: it can stand there without its number, and the number is the
  // promise.
  const auto promises = [&] {
    const auto* sign = GameManager::BubbleModule().Get<BubbleOrderHelpTip>(*stall);
    return sign && sign->gain->object->ActiveSelf();
  };
  TradeModule& market = GameManager::TradeModule();
  for (int bought = 0; bought < 4; ++bought) {
    EXPECT_TRUE(promises());
    // Takes the goods by their index in the list, 0 to 3, while the earlier ones are already
    // bought. This relies on sold places keeping their position in the list.
    market.SendBuyPlayerGoodsInfoReq(market.GetTradingOtherData().at(size_t(bought)).slotIndex);
    test.Play(0.7);
  }
}

TEST_F(VisitPlayTest, EachDeedBringsWhatIsPromisedForIt) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, ben.id, me.id); });
  SetOut(ben.id);
  test.Play(3);
  const std::string id = std::to_string(ben.id);
  int given = 0;
  // Over 4 rounds a deed is done 12 times, 3 times a round: without goods, with 1 loaf and with
  // 20. So the promise is checked for small and large trades and for deeds that are used up for
  // the day.
  for (int round = 0; round < 4; ++round) {  // from the last on a day brings no more
    for (const int type : Intimacy::NotifyInfoTypeList())
      for (const int loaves : {0, 1, 20}) {
        const auto deed = SocialNotifyType(type);
        // Asked before the deed is told to the server, since the answer depends on what was done
        // so far today. Afterwards it would be the promise for the next one.
        const int promised = Intimacy::GainBy(
            deed, id, loaves ? std::vector<ItemConf>{{kBread, loaves}} : std::vector<ItemConf>());
        const int before = server::IntimacyOf(realm, ben.id, ServerPlayer().id);
        OnServer([&](server::Player& me) {
          server::Notify(ben.player, me.id, deed,
                         loaves ? server::ItemCounts{{kBread, loaves}} : server::ItemCounts());
        });
        given = server::IntimacyOf(realm, ben.id, ServerPlayer().id) - before;
        EXPECT_EQ(promised, given) << type << ", with loaves: " << loaves;
        // Fetches the new deed into the client's records. Without it the next promise would be
        // reckoned from an older count than the server's.
        GameManager::SocialRecordModule().PullIntimacyNotify(1, ben.id, Intimacy::NotifyInfoTypeList());
        test.Play(0.5);
      }
  }
  // `given` still holds the gain of the very last deed. It must be 0, which shows that the rounds
  // really went past the limit of the day.
  EXPECT_EQ(given, 0);
}

TEST_F(VisitPlayTest, AHelperIsShownAnOrderThatTheyCanFillFirst) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, ben.id, me.id);
    server::GiveItems(me, {{kWheat, 1}});
    auto& orders = ben.player.Edit<server::Orders>().all;
    std::erase_if(orders, [](const auto& entry) { return entry.second.type != OrderType::Plane; });
    // With a single order the first and the last would be the same, and the test would show
    // nothing about which one comes first.
    ASSERT_GT(orders.size(), 1u);
    for (auto& [id, order] : orders) {
      order.state = OrderCommonState::RequestedHelp;
      order.goods = {{.item = kWheat, .count = 500}};
    }
    // The order that can be filled is the last of them, so a dialog that simply opened the first
    // would offer a promise and not the help.
    orders.rbegin()->second.goods = {{.item = kWheat, .count = 1}};
  });
  SetOut(ben.id);
  test.Play(3);
  PlaneDialog::ShowDialog(OrderPanelType::Other);
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("PlaneDialog/helpOtherBtn"));
  EXPECT_FALSE(person.Sees("PlaneDialog/promiseBtn"));
}

TEST_F(VisitPlayTest, AGuestWithoutTheGoodsTellsTheFriendOnceThatTheyMakeThem) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, ben.id, me.id);
    auto& orders = ben.player.Edit<server::Orders>().all;
    std::erase_if(orders, [](const auto& entry) { return entry.second.type != OrderType::Plane; });
    orders.begin()->second.state = OrderCommonState::RequestedHelp;
    // Both stocks together fall 2 short: with 3 at Ben's and 4 at the guest's the order wants 9.
    // The guest therefore can't fill it and is offered to promise it.
    orders.begin()->second.goods = {
        {.item = kWheat, .count = server::CountItem(ben.player, kWheat) + server::CountItem(me, kWheat) + 2}};
  });
  SetOut(ben.id);
  test.Play(4);
  const int hamburger = server::Data().sheets.names.Get("hamburger");
  ws::UserOrderInfo meal;
  meal.add_slots()->set_itemid(hamburger);
  meal.mutable_slots(0)->set_itemnum(1);
  // The answer is a reason, and an empty one means that a promise can be made. For the hamburger
  // there must be one, so it isn't offered.
  EXPECT_FALSE(OrderHelpModule::WhyNotPromise(meal).empty());
  // Forgets what Ben's chat received so far, so that the count further down is that of the
  // promises alone.
  ben.social.Pushes().clear();
  const Object& post = *Visit().GetSpecialBuild(kFreightStation);
  const auto* sign = GameManager::BubbleModule().Get<BubbleOrderHelpTip>(post);
  ASSERT_TRUE(sign);
  person.TapAt(Box::Of(sign->object)->OnScreen().Center());
  test.Play(1.5);
  Look("visit-promise");
  EXPECT_TRUE(GameManager::OrderHelpModule().OrderToHelpWith());
  Tap("PlaneDialog/promiseBtn");
  EXPECT_FALSE(GameManager::OrderHelpModule().OrderToHelpWith()) << "no button leads there for nothing";
  // The second tap must stay without effect: Ben's chat has exactly one message afterwards.
  Tap("PlaneDialog/promiseBtn");
  const auto said = ben.social.Pushes<sdk::MsgData>("im.msg.receive");
  ASSERT_EQ(said.size(), 1u);
  // 2 is what both stocks together were short of when the order was set up above.
  EXPECT_NE(said[0].content().find("wheat ×2"), std::string::npos) << said[0].content();
  TaskCondition wheat;
  wheat.set_condtype(int(TaskType::OnlyPlant));
  wheat.set_condneedid(kWheat);
  const std::string name = server::GetPerson(realm, ben.id).name;
  EXPECT_EQ(TaskTitles::GetTaskTitle(wheat).Str(), "Wheat for " + name) << "it is remembered";
  EXPECT_TRUE(NeededItems::OfAll().IsLacking(kWheat));
  const auto& goals = GameManager::TaskModule().TaskConditionInfos;
  const auto kept = std::ranges::find(goals, int(TaskType::HelpFriend), &TaskCondition::condtype);
  ASSERT_NE(kept, goals.end());
  EXPECT_TRUE(TaskTitles::GetTaskTitle(*kept).Str().starts_with(name + " waits for "));
  // A copy, because `kept` points into the module's own list, which may change when the server
  // sends news of the goods.
  const TaskCondition goal = *kept;
  OnServer([&](server::Player& me) { server::GiveItems(me, {{kWheat, 100}}); });
  EXPECT_TRUE(TaskTitles::GetTaskTitle(goal).Str().starts_with("Ready for " + name));

  const int promised = OrderPromises::All().front().goods.front().num;
  OnServer([&](server::Player&) { server::GiveItems(ben.player, {{kWheat, 1}}); });
  test.Play(6);
  // A promise follows what the friend still lacks. One more wheat at Ben's lowers it by one and
  // must not end it.
  ASSERT_EQ(OrderPromises::All().size(), 1u) << "Ben has harvested some, and still lacks the rest";
  EXPECT_EQ(OrderPromises::All().front().goods.front().num, promised - 1);
  OrderPromise toAnother = OrderPromises::All().front();
  // A second promise that differs from Ben's in the friend alone. The step after it must drop
  // Ben's and leave this one, though their orders have the same number.
  toAnother.friendId = std::to_string(kBaker);
  OrderPromises::Add(toAnother);
  // Ben discards the order, and asks for help with the next one: it has the same number.
  OnServer([&](server::Player&) {
    server::Order& order = ben.player.Edit<server::Orders>().all.begin()->second;
    order.goods = {{.item = kEgg, .count = 1}};
    // The number of the order stays the same, and the new start is what marks it as another one.
    // Without it, the old promise could pass for one about the eggs.
    order.start = server::Now();
  });
  test.Play(6);
  ASSERT_EQ(OrderPromises::All().size(), 1u);
  EXPECT_EQ(OrderPromises::All().front().friendId, toAnother.friendId) << "whose order still waits";

  // And the other way round, by a friend who plays in another language.
  const OrderList mine = GameManager::OrderManager().GetOrderList(OrderType::Plane);
  EXPECT_TRUE(OrderHelpModule::PromisedBy(*mine[0]).Str().empty());
  sdk::MsgData promise = said[0];
  // The id of the message carries the promise: sender, "promise", receiver, number of the order
  // and its start. The text is in another language, so nothing can be read from it, and the id has
  // to be enough.
  promise.set_clientmsgid(fmt::format("{}-promise-{}-{}-{}", ben.id, ServerPlayer().id, mine[0]->orderid(),
                                      mine[0]->starttime()));
  promise.set_recvid(std::to_string(ServerPlayer().id));
  promise.set_content("我来做！");
  EXPECT_EQ(ben.social.Ask("chat.send", promise).As<sdk::MsgDataResp>().errcode(), 0);
  test.Play(1);
  EXPECT_EQ(OrderHelpModule::PromisedBy(*mine[0]).Str(), server::GetPerson(realm, ben.id).name);
  EXPECT_TRUE(OrderHelpModule::PromisedBy(*mine[1]).Str().empty());
  ws::UserOrderInfo next = *mine[0];
  // The same order number with a later start is a new order, so the friend's promise no longer
  // belongs to it.
  next.set_starttime(DateUtil::NewDate());
  EXPECT_TRUE(OrderHelpModule::PromisedBy(next).Str().empty()) << "the first one was discarded";

  Back();
  Tap("FriendUI/backBtn", 5);
  EXPECT_THAT(TaskTitles::GetTaskTitle(goals.front()).Str(), testing::StartsWith("Ready for "))
      << "whatever else there is to do";
}

TEST_F(TogetherTest, TheViewRestsOnceAGuestIsThereAndOneTapGivesThePresent) {
  int host = kCaptain;  // or another one who looks forward to a present today
  while (DeedOfDay(host, ServerPlayer().id, DateUtil::NewDate()) != SocialNotifyType::SendGift) ++host;
  OnServer([&](server::Player& me) { server::Befriend(realm, host, me.id); });
  GrowTo(20, host);
  SetOut(host);
  const auto view = [] { return Run::Get<CameraPerspective>().FinalOffset(); };
  const Vec3 before = view();
  test.Play(6);
  // Compared exactly, so even a slow drift of the camera within these 6 seconds would fail. Giving
  // the present must not move it either.
  EXPECT_EQ(view(), before);
  EXPECT_EQ(person.Read("FriendUI/errandName"), "Give present");
  Tap("FriendUI/orderHelpBtn");
  test.Play(3);
  EXPECT_EQ(GameManager::SendGiftModule().GivenToday(), 1);
  EXPECT_EQ(view(), before);
}

TEST_F(VisitPlayTest, NoButtonMovesUnderAGuestsFingerAndTheBackKeyLeadsHome) {
  SetOut(kCaptain);
  const char* others[] = {"followBtn", "addFriendBtn", "msgBoardBtn"};
  std::vector<Vec2> before, after;
  // Notes where the buttons are, in a fixed order. The help button may be missing; should it come
  // or go with the like, the lists differ in length and the comparison fails as well.
  const auto note = [&](std::vector<Vec2>& places) {
    for (const char* button : others) places.push_back(Box::Of(person.Find(button))->OnScreen().Center());
    if (const Object* help = person.Find("orderHelpBtn"))
      places.push_back(Box::Of(help)->OnScreen().Center());
  };
  note(before);
  Tap("FriendUI/likeBtn");
  note(after);
  EXPECT_EQ(before, after);

  Tap("FriendUI/msgBoardBtn");
  Back();
  // The board takes the first press. This one follows at once and must not count as a wish to go
  // home; after the second of waiting, the next press does.
  Back();
  EXPECT_TRUE(Visit().IsVisitingFriend()) << "the second press was one too many for the message board";
  test.Play(1);
  Back();
  test.Play(2);
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
  EXPECT_FALSE(Visit().IsVisitingFriend());
}

TEST_F(VisitPlayTest, TheHostsGreetingWaitsForTheCloudsToPart) {
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  ws::UserInfo host;
  server::GetPerson(realm, kCaptain).ToMessage(host);
  Visit().CallOnPerson(host);
  // Closing the clouds again before each frame keeps them shut however fast the island is built.
  // The greeting must stay away for 100 frames, although the visit has begun by the end of them.
  for (int frame = 0; frame < 100; ++frame) {  // the clouds stay, as over a large island
    clouds.CloudIn(false);
    test.Frame();
    ASSERT_FALSE(person.Sees("MsgBoardBubble"));
  }
  album.Add("visit-clouds");
  ASSERT_TRUE(Visit().IsVisitingFriend());
  clouds.CloudOut();
  EXPECT_TRUE(person.WaitFor("MsgBoardBubble"));
}

TEST_F(VisitPlayTest, TheHostsGreetingNeitherCoversAChatNorComesAgainWithTheConnection) {
  const auto isGreeted = [&] { return bool(person.WaitFor("MsgBoardBubble", 5)); };
  SetOut(kCaptain);
  EXPECT_TRUE(isGreeted());
  Tap("chatBtn");
  auto& panel = *engine::Run::Get<TheUI>().GetPanel<FriendUI>();
  // Asks for the greeting while the chat is open, which must not bring it up.
  panel.Welcome();
  EXPECT_FALSE(isGreeted());
  Tap("SocializePanel/closeBtn");
  // Raises what the game raises when its modules start again, as after a lost connection. The
  // visit goes on, so the guest isn't greeted a second time.
  engine::Run::Get<GameManager>().onRestartModule.Raise();
  EXPECT_FALSE(isGreeted());
  // The counterpart to the two checks before: with the chat closed the same call does greet, so it
  // was the chat that held it back and not a rule of one greeting per visit.
  panel.Welcome();
  EXPECT_TRUE(isGreeted());
}

TEST_F(VisitPlayTest, NoHousePopsUpInViewAfterTheCloudsHaveParted) {
  // Counts the things of the visited island whose position falls inside the window. Taken when the
  // clouds part and again 5 seconds later, a larger number would mean that something appeared in
  // plain sight.
  const auto inView = [] {
    const Camera& camera = *engine::Run::Get<Stage>().MainCamera();
    const Vec2 size(engine::Run::Get<Window>().Size());
    int count = 0;
    for (const Object* thing : engine::Run::Get<World>().Find("PersonAsset")->Children())
      count += Rect{0, 0, size.x, size.y}.Contains(Vec2(camera.ToWindow(thing->Position())));
    return count;
  };
  ws::UserInfo host;
  server::GetPerson(realm, kCaptain).ToMessage(host);
  Visit().CallOnPerson(host);
  const CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  const double start = test.clock.Time();
  // Both conditions are needed. Before the clouds close nothing covers the view either, so the
  // second alone would hold at once.
  ASSERT_TRUE(test.PlayUntil([&] { return Visit().IsVisitingFriend() && !clouds.IsCovering(); }));
  EXPECT_LT(test.clock.Time() - start, 1.8);
  const int first = inView();
  EXPECT_GT(first, 20);
  test.Play(5);
  EXPECT_LE(inView(), first);
}

TEST_F(VisitPlayTest, AGuestSeesTheHostHarvestSowAndMoveThings) {
  server::Player& host = realm.GetPlayer(kCaptain);
  const std::vector<int64_t> fields = FieldsOf(host);
  OnServer([&](server::Player&) {
    for (const int64_t field : fields) Sow(host, field, kWheat, 0);
  });
  ASSERT_GT(fields.size(), 2u);
  SetOut(kCaptain);
  test.Play(6);
  // Collects the objects themselves and not their names. One that was built anew is a different
  // pointer, which is how the test tells a kept thing from a replaced one.
  const auto things = [] {
    std::set<const Object*> found;
    for (const Object* thing : engine::Run::Get<World>().Find("PersonAsset")->Children()) found.insert(thing);
    return found;
  };
  std::map<int64_t, int> expected = CropsInSight();
  ASSERT_EQ(expected.size(), fields.size());
  const std::set<const Object*> before = things();
  const Vec3 view = Run::Get<CameraPerspective>().FinalOffset();

  constexpr int kCorn = 406;
  // Three changes at once: the first field is harvested, the second gets young corn, and one
  // building that isn't a field is turned by flipping the lowest bit of its direction.
  OnServer([&](server::Player&) {
    Sow(host, fields[0], 0, 0);
    Sow(host, fields[1], kCorn, 600);
    auto& buildings = host.Edit<server::Island>().buildings;
    std::ranges::find_if(buildings, [](const auto& entry) {
      return entry.second.unit != kPlowland;
    })->second.dir ^= 1;
  });
  test.Play(6);
  expected.erase(fields[0]);
  expected[fields[1]] = kCorn;
  EXPECT_EQ(CropsInSight(), expected);
  std::vector<const Object*> stayed;
  // set_intersection needs both sides sorted alike, which two sets of the same type are. With 60
  // things before, 59 must have stayed and there must be 60 again: the turned one alone was
  // replaced.
  std::ranges::set_intersection(before, things(), std::back_inserter(stayed));
  EXPECT_EQ(stayed.size(), before.size() - 1) << "all but the one that was turned";
  EXPECT_EQ(things().size(), before.size());
  EXPECT_EQ(Run::Get<CameraPerspective>().FinalOffset(), view);
  EXPECT_FALSE(Run::Get<TheUI>().GetCloudUI().IsCovering());
}

TEST_F(VisitPlayTest, AGuestSeesTheHostRepairRuins) {
  server::Player& host = realm.GetPlayer(kCaptain);
  const int area = server::Data().layout.lockRegionConfig.detailList.front().regionId;
  // Takes the area from the host, so that its ruins are untouched when the guest arrives and no
  // scaffold stands yet.
  OnServer([&](server::Player&) { host.Edit<server::Island>().areas.erase(area); });
  SetOut(kCaptain);
  test.Play(6);
  const auto scaffolds = [] {
    std::vector<Object*> found;
    for (Object* thing : GameManager::AreaModule().areaFriendParent->Children())
      if (thing->Find("TempBuilding")) found.push_back(thing);
    return found;
  };
  ASSERT_EQ(scaffolds().size(), 0u);
  // Indexing creates the area again, with an end 600 seconds ahead. It is under repair for the
  // rest of the test, and the guest must see one scaffold without visiting anew.
  OnServer([&](server::Player&) { host.Edit<server::Island>().areas[area].finish = server::Now() + 600; });
  test.Play(6);
  ASSERT_EQ(scaffolds().size(), 1u);
  LookAt(scaffolds().front()->Position());
  Look("visit-repair");
}

TEST_F(VisitPlayTest, AGuestIsToldWhatTheHostIsBuilding) {
  server::Player& host = realm.GetPlayer(kCaptain);
  for (const int unit : {kFarmhouse, kTradingPost}) {
    int64_t site = 0;
    OnServer([&](server::Player&) {
      // If the host has several of a unit, the last one found becomes the site. Exactly one is
      // changed for each of the two units, hence the 2 sites at the end.
      for (auto& [id, building] : host.Edit<server::Island>().buildings)
        if (building.unit == unit) site = id;
      server::Building& building = host.Edit<server::Island>().buildings.at(site);
      building.state = BuildState::InBuilding;
      building.start = server::Now();
      building.finish = server::Now() + 600;
    });
  }
  SetOut(kCaptain);
  test.Play(6);
  int sites = 0;
  for (Object* thing : Run::Get<World>().Find("PersonAsset")->Children()) {
    const Object* scaffold = thing->Find("TempBuilding");
    if (!scaffold) continue;
    ++sites;
    LookAt(thing->Position());
    Look("visit-building-site");
    // Aims at the middle of the collider instead of the object's position, so that the tap hits
    // the body of the building.
    const Vec3 middle = thing->Get<Collider>()->GetBounds().Center();
    person.TapAt(Vec2(Run::Get<Stage>().MainCamera()->ToWindow(middle)));
    test.Play(0.7);
    const auto* plate = GameManager::BubbleModule().Get<BubbleBuildShowPerfab>(*thing);
    EXPECT_TRUE(plate) << thing->name;
    Back();
  }
  EXPECT_EQ(sites, 2);
}

TEST_F(VisitPlayTest, AGuestSeesAHarvestThatCameWhileTheCloudsWereClosed) {
  server::Player& host = realm.GetPlayer(kCaptain);
  const int64_t field = FieldsOf(host).at(0);
  OnServer([&](server::Player&) { Sow(host, field, kWheat, 0); });
  ws::UserInfo captain;
  server::GetPerson(realm, kCaptain).ToMessage(captain);
  Visit().CallOnPerson(captain);
  // Waits until the wheat has been built on the guest's side while the clouds are still closed.
  // The harvest then has to replace something that is already there.
  ASSERT_TRUE(test.PlayUntil([&] { return CropsInSight().contains(field); }));
  const CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  ASSERT_TRUE(clouds.IsCovering());
  realm.Do([&] { Sow(host, field, 0, 0); });
  // Asks for the same island a second time before the clouds part. The answer, now without the
  // wheat, has to be taken in although the visit isn't finished yet.
  WebsocketClient::SendEvent("friend.asset.get", ws::GetFriendAssetReq({.userid = captain.userid()}));
  ASSERT_TRUE(test.PlayUntil([&] { return !clouds.IsCovering(); }));
  EXPECT_FALSE(CropsInSight().contains(field));
}

TEST_F(VisitPlayTest, AFriendsNewNameStandsOnWhatTheySentBefore) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, ben.id, me.id);
    server::DeliverGift(me, ben.id);
  });
  SetOut(ben.id);
  // Puts the line together anew at each call from the kept notice, so it shows whether an older
  // notice takes on a name that was changed later.
  const auto news = [] {
    const SocialRecordModule& feed = GameManager::SocialRecordModule();
    return feed.GetNotifyTypeContent(feed.GetSocialNotifyInfoByType(SocialNotifyType::SendGift).at(0), "")
        .Str();
  };
  const std::string old = server::GetPerson(realm, ben.id).name;
  EXPECT_TRUE(news().starts_with(old));
  EXPECT_EQ(person.Read("FriendUI/nameText"), old);

  const auto rename = [&](const char* name) {
    const social_sdk_ws::NicknameChangeReq wish({.nickname = name});
    return ben.social.Ask("user.nickname.change", wish).code == 0;
  };
  ASSERT_TRUE(rename("Benjamin"));
  test.Play(1);
  EXPECT_TRUE(news().starts_with("Benjamin"));
  EXPECT_EQ(person.Read("FriendUI/nameText"), "Benjamin");
  // The present was also delivered before the new name, and the sender stored with it must have
  // changed too.
  const auto& [id, present] = *GameManager::SendGiftModule().GiftInfos().begin();
  EXPECT_EQ(NicknameOf(present.userinfo()), "Benjamin");

  // The connection is cut before the second change, so no push can bring it. Within the 10 seconds
  // the game has to connect again and ask for what it missed.
  test.web.Cut();
  ASSERT_TRUE(rename("Benno"));
  test.Play(10);
  EXPECT_TRUE(news().starts_with("Benno")) << "it was told while nobody could hear it";
  EXPECT_EQ(person.Read("FriendUI/nameText"), "Benno");
}

TEST_F(VisitPlayTest, ALifeTreeShowsTheVitalityOfItsOwnIsland) {
  // Finds the tree anew at each call, so during a visit it is the one of the host's island. The
  // model tells how it looks.
  const auto tree = [] { return engine::Run::Get<World>().Find("life_tree")->Get<ModelView>()->Model(); };
  const auto setVitality = [](server::Player& player, int vitality) {
    // Takes away whatever is there and then gives the wanted amount, so the result doesn't depend
    // on what the player started with.
    server::PayItems(player, {{kVitalityKey, server::CountItem(player, kVitalityKey)}});
    server::GiveItems(player, {{kVitalityKey, vitality}});
  };
  OnServer([&](server::Player& me) {
    setVitality(me, 100);
    setVitality(realm.GetPlayer(kCaptain), 50);
  });
  EXPECT_EQ(tree(), "life_tree");
  SetOut(kCaptain);
  EXPECT_EQ(tree(), "life_tree_green");
}

TEST_F(VisitPlayTest, AVisitThatFailsLeavesThePlayerWhereTheyAre) {
  SetOut(kCaptain);
  Refuse("friend.asset.get");
  SetOut(kBaker);
  // The refused trip to the baker must leave the guest at the captain's, with the captain's id
  // still in place. Further down the same refusal is met at home, where the player must stay and
  // the buttons must go on working.
  EXPECT_TRUE(Visit().IsVisitingFriend());
  EXPECT_EQ(Visit().visitPersonInfo.userid(), "90002");
  Tap("FriendUI/backBtn");
  test.Play(2);
  SetOut(kBaker);
  EXPECT_FALSE(Visit().IsVisitingFriend());
  Tap("mailBtn");
}

TEST_F(VisitPlayTest, RoundTripsLeaveNothingBehind) {
  // Counts the objects once the player is home again and 3 seconds have passed, so that what the
  // visit leaves behind for a moment can go first.
  const auto roundTrip = [&](int host) {
    SetOut(host);
    Forget(Visit().ExitPerson());
    test.Play(3);
    return engine::Run::Get<World>().ObjectCount();
  };
  // The count of this first trip is dropped. What is made once and then kept exists after it, and
  // the second trip gives the number to compare with.
  roundTrip(kBaker);
  const auto objects = roundTrip(kCaptain);
  for (int trip = 3; trip < 20; ++trip) roundTrip(trip % 2 ? kBaker : kCaptain);
  // At home somebody may just be talking: that isn't left from a visit, and is over the next time.
  bool isAsBefore = false;
  // Up to 6 more trips, until one count is no higher than the first. A leak would have added to it
  // on the 17 trips before and would keep it above in each of them.
  for (int trip = 0; trip < 6 && !isAsBefore; ++trip) isAsBefore = roundTrip(kCaptain) <= objects;
  EXPECT_TRUE(isAsBefore);
}

TEST_F(VisitPlayTest, ARefusalLeavesAVisitedIslandAsItIs) {
  SetOut(kCaptain);
  test.Play(5);
  album.Add("visit-before");
  // The Ref turns false when its object is destroyed. Checked again after the refusal, it tells
  // whether the harbor was kept or built anew.
  const Ref<Object> harbor = Visit().GetSpecialBuild(kHarbor);
  ASSERT_TRUE(harbor);
  // The sale is started on the client and then refused by the server, so the client has to put its
  // own state right in the middle of a visit. The host's island and the hidden own one must not be
  // touched by that.
  Refuse("building.store.sell");
  ASSERT_TRUE(GameManager::StashModule().SellStoreItems(kWheat, 1));
  test.Play(5);
  album.Add("visit-after");
  EXPECT_TRUE(harbor) << "it was built anew";
  EXPECT_FALSE(GameManager::InitGameModule().spawnTransform->ActiveSelf()) << "the own island shows through";
  EXPECT_EQ(Differences(), "");
}

TEST_F(VisitPlayTest, AHostsBoardShowsWhatWasWrittenSinceTheGuestCame) {
  SetOut(kCaptain);
  SecondPlayer other(test.server, 4);
  // Written after the guest has arrived, so it can't be among what came with the visit. Opening
  // the board has to fetch it.
  const ws::SendUserMessageReq post({.receiveid = std::to_string(kCaptain), .content = "Ahoy!"});
  ASSERT_EQ(other.game.Ask("social.add.message", post).code, 0);
  Tap("FriendUI/msgBoardBtn");
  test.Play(0.5);
  SocialMessageBoardModule& boards = GameManager::SocialMessageBoardModule();
  EXPECT_EQ(boards.GetVisitMsgOrDefault(post.receiveid()).at(0).content(), "Ahoy!");

  const size_t before = boards.GetVisitMsgOrDefault(post.receiveid()).size();
  // The order matters: the board is asked for first, and the message is sent before the answer is
  // in. That answer doesn't know the message yet, and must not wipe it off the board when it
  // comes.
  boards.RequestGetUserMessageInfo(post.receiveid());
  boards.SendUserMessage(post.receiveid(), "Hello!");
  test.Play(0.5);
  EXPECT_EQ(boards.GetVisitMsgOrDefault(post.receiveid()).size(), before + 1) << "the answer was older";
}

}  // namespace
}  // namespace game
