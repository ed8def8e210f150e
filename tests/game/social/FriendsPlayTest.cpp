// A player among friends, by taps.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/core/Phrase.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/ModelView.h"
#include "game/events/AchievementsDataManager.h"
#include "game/guild/SocializePanel.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/OrderStates.h"
#include "game/rules/SocialRules.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialSdkSettings.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/SocialNotifyPanel.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/socialsdk/SocialController.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Feed.h"
#include "server/features/Gifts.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/Orders.h"
#include "server/features/Visits.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/game/social/Caller.h"

namespace game {
namespace {

constexpr int kCaptain = 90002, kBaker = 90006;

class FriendsPlayTest : public testing::Test, protected Caller {
 protected:
  FriendsPlayTest() : Caller(Level{12}) { server::QuietenNeighbours(realm); }
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
  }

  void TapOn(const Object& thing) {
    LookAt(thing.Position());
    person.TapAt(OnScreen(thing.Position() + Vec3(0, 0.6f, 0)));
    test.Play(1.3);
  }
  void Back() {
    person.PressBack();
    test.Play(0.7);
  }
  void OnServer(const std::function<void(server::Player&)>& change) {
    realm.Do([&] { change(ServerPlayer()); });
    test.Play(1);
  }
  void Refuse(const std::string& event) {
    test.server.game.refused[event] = NetWorkErrorCode::StateError;
    test.critic.Expect(event);
  }
};

TEST_F(FriendsPlayTest, StrangersKeepTheirPlacesWhenOneIsAsked) {
  Tap("friendBtn");
  Tap("FriendDialog/tabs/2");
  ASSERT_TRUE(person.WaitFor("strangers/rows/1"));
  const auto names = [&] {
    return std::pair(person.Read("strangers/rows/0/nameText"), person.Read("strangers/rows/1/nameText"));
  };
  const auto before = names();
  Tap("strangers/rows/0/addBtn");
  EXPECT_EQ(names(), before);
  EXPECT_FALSE(person.Find("strangers/rows/0/addBtn")->Get<Button>()->interactable);
}

TEST_F(FriendsPlayTest, MakesFriendsAndGivesAGift) {
  OnServer([&](server::Player& me) { server::AskForFriendship(realm, kBaker, me.id); });
  EXPECT_TRUE(GameManager::FriendsDataManager().redPoint);
  Tap("friendBtn");
  Tap("FriendDialog/tabs/3");
  Look("friends-requests");
  Tap("requests/rows/0/agreeBtn");
  EXPECT_FALSE(GameManager::FriendsDataManager().redPoint);

  Tap("FriendDialog/tabs/2");
  Look("friends-find");
  ASSERT_TRUE(person.Type("strangers/inputField", std::to_string(kCaptain)));
  Tap("strangers/searchBtn");
  Tap("strangers/rows/0/addBtn");
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::FriendsDataManager().IsFriendById("90002"); }, 60));

  Tap("FriendDialog/tabs/0");
  EXPECT_EQ(person.Read("friends/rows/0/nameText"), "Granny Maple");
  EXPECT_EQ(person.Read("friends/rows/0/visitMarker"), "Visit") << "she has no page";
  EXPECT_FALSE(person.Sees("friends/rows/1/visitMarker"));
  Tap("friends/rows/1/giftSendBtn");
  EXPECT_EQ(person.Read("friends/sendGiftContText"), "4");
  EXPECT_EQ(person.Read("friends/rows/1/intimacyNumber"), "5");
  EXPECT_FALSE(person.Sees("friends/rows/1/giftSendBtn"));
  Tap("friends/sortBtn");
  Look("friends-list");
  Tap("FriendSortBubble/intimacyBut");

  Refuse("friend.gift.send");
  Tap("friends/rows/2/giftSendBtn");
  EXPECT_TRUE(person.Sees("friends/rows/2/giftSendBtn"));
  EXPECT_EQ(person.Read("friends/sendGiftContText"), "4");

  Tap("friends/rows/1/rowBtn");
  Tap("VisitUserHomeDialog/followBtn");
  Look("friends-profile");
  Tap("VisitUserHomeDialog/intimacyBtn");
  EXPECT_EQ(person.Read("deeds/0/messageContent"), "You sent a present.");
  Look("friends-intimacy");
  Back();
  Tap("FriendDialog/tabs/5");
  EXPECT_TRUE(person.Sees("following/rows/0/unFollowBtn"));
  Look("friends-following");

  ASSERT_TRUE(test.PlayUntil([] { return !GameManager::SendGiftModule().GiftInfos().empty(); }, 125))
      << "a gift in return";
  Tap("FriendDialog/tabs/6");
  Look("friends-news");
  EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, TheChatLiesOverTheButtonsOfAVisit) {
  Tap("chatBtn");
  Tap("SocializePanel/closeBtn");
  SetOut(kCaptain);
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  test.Play(0.5);
  Look("friends-chat-on-a-visit");
  for (const auto& tab : Run::Get<TheUI>().GetPanel<SocializePanel>()->tab) {
    person.TapAt(tab->GetBox().OnScreen().Center());
    test.Play(0.5);
    EXPECT_TRUE(tab->isOn);
  }
  Tap("SocializePanel/teamHallBtn");
  EXPECT_TRUE(person.Sees("TeamHallDialog"));
}

TEST_F(FriendsPlayTest, AGuestSeesTheHostsFarmAndHearsOfFriendsAsAtHome) {
  LookAt(Run::Get<CameraPerspective>().FinalOffset() + Vec3(60, 0, 60));
  SetOut(kCaptain);
  const auto plots = GameManager::VisitHomeModule().PersonAsset().unitlist();
  const auto isSeen = [this](const ws::Unit& unit) {
    const Vec2 at = OnScreen(GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(unit.gridpos())));
    const Vec2 window = Run::Get<Canvases>().Window();
    return unit.unitid() == kPlowland && Rect{0, 0, window.x, window.y}.Contains(at);
  };
  EXPECT_GT(std::ranges::count_if(plots, isSeen), 2);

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

TEST_F(FriendsPlayTest, AnOpenListShowsWhoAsksForHelpByNowAndMovesNobody) {
  OnServer([&](server::Player& me) {
    for (const int id : {kCaptain, kBaker}) {
      server::Befriend(realm, id, me.id);
      for (auto& [number, order] : realm.GetPlayer(id).Edit<server::Orders>().all)
        order.state = OrderCommonState::Idle;
    }
  });
  Tap("friendBtn");
  EXPECT_FALSE(person.Sees("friends/rows/2/helpMarker"));
  const std::string last = person.Read("friends/rows/2/nameText");
  const bool isCaptain =
      last == GameManager::FriendsDataManager().GetNameByFriendId(std::to_string(kCaptain));
  OnServer([&](server::Player&) {
    realm.GetPlayer(isCaptain ? kCaptain : kBaker).Edit<server::Orders>().all.begin()->second.state =
        OrderCommonState::RequestedHelp;
  });
  test.Play(12);
  EXPECT_EQ(person.Read("friends/rows/2/nameText"), last);
  EXPECT_TRUE(person.Sees("friends/rows/2/helpMarker"));
  Back();
  Tap("friendBtn");
  EXPECT_EQ(person.Read("friends/rows/1/nameText"), last) << "now the list is sorted anew";
}

TEST_F(FriendsPlayTest, AfterMidnightAFriendMayGetAGiftAgain) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kBaker); });
  Tap("friendBtn");
  Tap("friends/rows/1/giftSendBtn");
  EXPECT_FALSE(person.Sees("friends/rows/1/giftSendBtn"));
  test.clock.Step(double(server::kDays.End(server::kDays.Current()) - server::Now() + 1));
  test.Play(3);
  EXPECT_TRUE(person.Sees("friends/rows/1/giftSendBtn"));
}

TEST_F(FriendsPlayTest, TheClanHasAPageForAsLongAsThePlayerIsInOne) {
  OnServer([&](server::Player& me) {
    server::Group clan = *server::FindGroup(realm, 1);
    server::Admit(realm, clan, me.id);
  });
  Tap("friendBtn");
  EXPECT_TRUE(person.Sees("tabs/1/guildAvatarBox"));
  Tap("FriendDialog/tabs/1");
  Look("friends-clan");
  const FriendItemData member =
      GameManager::FriendsDataManager().PanelDatas(FriendPageType::GuildFriend).at(1).ItemData;
  EXPECT_GT(GameManager::FriendsDataManager().GetUserInfoEx(member.FriendID).helptimes(), 0);

  ASSERT_FALSE(GameManager::FriendsDataManager().IsFriendById(member.FriendID));
  Tap("clan/rows/1/giftSendBtn");
  EXPECT_EQ(person.Read("clan/sendGiftContText"), "4");
  EXPECT_FALSE(person.Sees("clan/rows/1/giftSendBtn"));

  Tap("clan/rows/1/rowBtn");
  EXPECT_TRUE(person.Sees("card/guildAvatarBox"));
  EXPECT_FALSE(person.Sees("VisitUserHomeDialog/moreBtn"));
  Tap("VisitUserHomeDialog/followBtn");
  Tap("VisitUserHomeDialog/moreBtn");
  Look("friends-profile-more");
  Tap("moreList/unFollowBtn");
  EXPECT_FALSE(GameManager::FriendsDataManager().IsFollowerById(member.FriendID));
  Back();

  SocialController::Instance().group.QuitGroup("1");
  test.Play(1);
  EXPECT_FALSE(person.Sees("FriendDialog/clan"));
  EXPECT_TRUE(person.Sees("FriendDialog/friends"));
}

TEST_F(FriendsPlayTest, RenamesThemselves) {
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  Tap("UserHomeDialog/nameBtn");
  const std::string old = person.Read("card/nameText");
  person.Find("SetNameDialog/inputField")->Get<InputField>()->Set("   ");
  test.critic.Tolerate("nickname");
  Tap("SetNameDialog/sureButton");
  EXPECT_EQ(person.Read("card/nameText"), old);
  Look("profile-name");

  person.Find("SetNameDialog/inputField")->Get<InputField>()->Set("<b>Ada'; --");
  Tap("SetNameDialog/sureButton");
  EXPECT_FALSE(person.Sees("SetNameDialog"));
  EXPECT_EQ(ServerPlayer().Get<server::Profile>().name, "<b>Ada'; --");
  EXPECT_EQ(person.Find("card/nameText")->Get<Text>()->text, Phrase("<b>Ada'; --"));
  const std::string me = std::to_string(ServerPlayer().id);
  EXPECT_EQ(GameManager::FriendsDataManager().GetNameByFriendId(me), "<b>Ada'; --") << "for every list";

  ws::MedalInfoV2& medal = GameManager::AchievementsDataManager().medals.MedalDataDic[1];
  medal.set_medalid(1);
  medal.set_medalprogress(600);
  Publish(RefreshMedalPanel());
  Look("profile-own");
  Tap("card/medals/0/medalBtn");
  EXPECT_TRUE(person.Sees("MedalInfoDialog/completeObj"));
  Tap("MedalInfoDialog/addArrow");
  EXPECT_EQ(person.Read("MedalInfoDialog/medalProgressText"), "600/2000");
  Look("profile-medal");
  Back();
  Tap("UserHomeDialog/avatarBtn");
  Look("profile-faces");
  Back();

  person.Find("UserHomeDialog")->Get<UserHomeDialog>()->RefreshExperiencePanelInfo();
  Look("profile-experience");
  Tap("experienceItems/0/medalBtn");
  EXPECT_TRUE(person.Sees("SwitchMedalDialog"));
}

TEST_F(FriendsPlayTest, AnAchievementThatIsAskedForHeadsTheList) {
  const auto all = GameManager::AchievementsDataManager().GetSortedAchievementInfoList();
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement, all[2].first);
  test.Play(1);
  EXPECT_FALSE(person.Sees("achievementItems/1"));
  EXPECT_TRUE(person.Sees("achievementItems/2"));
}

TEST_F(FriendsPlayTest, NewsIsInTheOrderOfTimeAndSaysTheSameOnce) {
  using enum SocialNotifyType;
  const int64_t now = server::Now();
  OnServer([&](server::Player& me) {
    for (const int64_t time : {now - 60, now})
      server::Notify(me, kCaptain, ProductHelpNotice, {{kWheat, 2}}, time);
    server::Notify(me, kBaker, LikeFarm, {}, now - 3600);  // the server has only now heard of it
    server::Notify(me, kCaptain, ProductHelpNotice, {{kWheat, 1}}, now);
  });
  const std::vector<ws::SocialNotifyInfo> news =
      GameManager::SocialRecordModule().GetSocialNotifyInfoByCanShowType();
  ASSERT_EQ(news.size(), 2u);
  EXPECT_EQ(news[0].itemlist(0).itemcnt(), 5);
  EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), 2) << "as many marks as lines";
  EXPECT_EQ(news[1].notifytype(), int(LikeFarm));
}

TEST_F(FriendsPlayTest, NewsLeadsToWhatWaitsAndLosesItsDotWhenFollowed) {
  using enum SocialNotifyType;
  OnServer([](server::Player& me) { server::DeliverGift(me, kCaptain); });
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::SendGiftModule().GetGiftBox(1) != nullptr; }, 5));
  Tap("friendBtn");
  Tap("FriendDialog/tabs/6");
  EXPECT_TRUE(person.Sees("notifyInfoList/0/messageRedPoint"));
  Tap("notifyInfoList/0/rowBtn");
  EXPECT_TRUE(person.Sees("VisitUserHomeDialog"));
  Back();
  EXPECT_FALSE(person.Sees("notifyInfoList/0/messageRedPoint"));
  Look("news-present");
  Tap("notifyInfoList/0/goBtn");
  test.Play(1.5);
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
  EXPECT_TRUE(person.Sees("BubbleArrow"));

  // Each kind leads somewhere exactly as long as something waits there.
  std::vector<TaskCondition>& hints = GameManager::TaskModule().TaskConditionInfos;
  auto* row = Run::Get<Views>().Open<NotifyInfoContent>(&GameManager::UIModule().GetUIParent());
  ws::SocialNotifyInfo news;
  server::GetPerson(realm, kCaptain).ToMessage(*news.mutable_fromuser());
  for (const SocialNotifyType kind :
       {VisitFarm, LikeFarm, BuyItem, SendGift, HelpOrder, StealCrop, DriveAwayThief, FollowNotice,
        ProductHelpNotice, TriggerOthersTrap, TriggerSelfTrap}) {
    news.set_notifytype(int(kind));
    hints.clear();
    row->SetData(news, "");
    EXPECT_EQ(row->goBtn->object->ActiveSelf(), kind == SendGift) << int(kind);
    for (const TaskType hint : {TaskType::ReceiveTrading, TaskType::PortSendNote})
      hints.emplace_back().set_condtype(int(hint));
    row->SetData(news, "");
    EXPECT_EQ(row->goBtn->object->ActiveSelf(), kind == SendGift || kind == BuyItem || kind == HelpOrder)
        << int(kind);
  }
  row->object->Destroy();
}

TEST_F(FriendsPlayTest, VisitsHelpsAndComesHomeToAnUnchangedIsland) {
  const std::string before = OfClient();
  const int likes = server::LikesOf(realm, kCaptain);
  auto& camera = Run::Get<CameraPerspective>();
  const Vec3 view = camera.FinalOffset();
  SetOut(kCaptain);
  ASSERT_TRUE(Visit().IsVisitingFriend());
  EXPECT_NEAR(double(Visit().TimeZoneTime()), double(DateUtil::NewDate()), 60) << "it lights the island";
  EXPECT_FALSE(GameManager::InitGameModule().spawnTransform->Active());
  Look("visit");
  EXPECT_FALSE(person.Sees("FriendUI/likeNum"));
  Tap("FriendUI/likeBtn");
  Tap("FriendUI/followBtn");
  EXPECT_EQ(server::LikesOf(realm, kCaptain), likes + 1);
  EXPECT_EQ(person.Read("FriendUI/likeNum"), std::to_string(likes + 1));

  Tap("FriendUI/msgBoardBtn");
  ASSERT_TRUE(person.Type("MessageBoardDialog/chatInputField",
                          "  What a <color=red>lovely harbor! I could sit on that pier all day long and "
                          "watch your ships come and go.  "));
  Tap("MessageBoardDialog/sendBtn");
  Look("visit-board");
  EXPECT_EQ(GameManager::SocialMessageBoardModule().GetVisitMsgOrDefault("90002").size(), 2u);
  Back();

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
    for (auto& [id, other] : orders)
      if (other.type == OrderType::Plane) other.state = OrderCommonState::Idle;
    server::Order& order = orders.begin()->second;
    order.state = OrderCommonState::RequestedHelp;
    order.goods = {{.item = kWheat, .count = 1}};
    server::GiveItems(me, {{kWheat, 1}});
  });
  SetOut(kCaptain);
  EXPECT_FALSE(person.Sees("FriendUI/likeBtn"));
  Tap("FriendUI/orderHelpBtn");
  TapOn(*Visit().GetSpecialBuild(kFreightStation));
  Look("visit-order");
  Tap("PlaneDialog/helpOtherBtn");
  EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 1u);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, NoButtonMovesUnderAGuestsFingerAndTheBackKeyLeadsHome) {
  SetOut(kCaptain);
  const char* others[] = {"followBtn", "addFriendBtn", "msgBoardBtn"};
  std::vector<Vec2> before, after;
  const auto note = [&](std::vector<Vec2>& places) {
    for (const char* button : others) places.push_back(Box::Of(person.Find(button))->OnScreen().Center());
    if (const Object* help = person.Find("orderHelpBtn"))
      places.push_back(Box::Of(help)->OnScreen().Center());
  };
  note(before);
  Tap("FriendUI/likeBtn");
  note(after);
  EXPECT_EQ(before, after);

  Back();
  test.Play(2);
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
  EXPECT_FALSE(Visit().IsVisitingFriend());
}

TEST_F(FriendsPlayTest, TheHostsGreetingWaitsForTheCloudsToPart) {
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  ws::UserInfo host;
  server::GetPerson(realm, kCaptain).ToMessage(host);
  Visit().CallOnPerson(host);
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

TEST_F(FriendsPlayTest, NoHousePopsUpInViewAfterTheCloudsHaveParted) {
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
  ASSERT_TRUE(test.PlayUntil([&] { return Visit().IsVisitingFriend() && !clouds.IsCovering(); }));
  const int first = inView();
  EXPECT_GT(first, 20);
  test.Play(5);
  EXPECT_LE(inView(), first);
}

TEST_F(FriendsPlayTest, ALifeTreeShowsTheVitalityOfItsOwnIsland) {
  const auto tree = [] { return engine::Run::Get<World>().Find("life_tree")->Get<ModelView>()->Model(); };
  const auto setVitality = [](server::Player& player, int vitality) {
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

TEST_F(FriendsPlayTest, AVisitThatFailsLeavesThePlayerWhereTheyAre) {
  SetOut(kCaptain);
  Refuse("friend.asset.get");
  SetOut(kBaker);
  EXPECT_TRUE(Visit().IsVisitingFriend());
  EXPECT_EQ(Visit().visitPersonInfo.userid(), "90002");
  Tap("FriendUI/backBtn");
  test.Play(2);
  SetOut(kBaker);
  EXPECT_FALSE(Visit().IsVisitingFriend());
  Tap("mailBtn");
}

TEST_F(FriendsPlayTest, RoundTripsLeaveNothingBehind) {
  const auto roundTrip = [&](int host) {
    SetOut(host);
    Forget(Visit().ExitPerson());
    test.Play(3);
    return engine::Run::Get<World>().ObjectCount();
  };
  roundTrip(kBaker);
  const auto objects = roundTrip(kCaptain);
  for (int trip = 3; trip < 20; ++trip) roundTrip(trip % 2 ? kBaker : kCaptain);
  EXPECT_LE(roundTrip(kCaptain), objects);
}

TEST_F(FriendsPlayTest, APresentIsReturnedFirstToWhoHasSentTheLatest) {
  for (const int giver : {kCaptain, kBaker, kCaptain}) {
    OnServer([&](server::Player& me) {
      server::Befriend(realm, me.id, giver);
      server::DeliverGift(me, giver);
    });
    test.Play(1.5);
    EXPECT_EQ(TaskSources::GiftsToSend().owedTo, giver);
  }
}

TEST_F(FriendsPlayTest, GiftsWaitForASpotAndSurviveEscapeAndRefusal) {
  OnServer([](server::Player& me) {
    for (int i = 0; i < 7; ++i) server::DeliverGift(me, kCaptain);
  });
  test.Play(3);
  SendGiftModule& gifts = GameManager::SendGiftModule();
  ASSERT_TRUE(gifts.GetGiftBox(6));
  EXPECT_FALSE(gifts.GetGiftBox(7));

  // Each gift box lies where it can be seen: no trees or houses around it, nor another box in its place.
  std::set<std::pair<int, int>> places;
  for (int gift = 1; gift <= 6; ++gift) {
    const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(gifts.GetGiftBox(gift)->Position());
    EXPECT_TRUE(places.insert({cell.x, cell.z}).second) << gift;
    const CellSet& land = GameManager::MapLockModule().buildCells;
    for (const IVec3 near : CellRect{cell - IVec3(2, 0, 2), cell + IVec3(2, 0, 2)})
      EXPECT_FALSE(land.Has(near) && !land.IsFree(near)) << gift;
  }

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
  camera.FocusCameraOnGameObject(gifts.GetGiftBox(1)->Position(), {.distance = 30, .seconds = 0});
  test.Frame();
  person.TapAt(OnScreen(gifts.GetGiftBox(1)->Position() + Vec3(0, 0.6f, 0)));
  test.Play(1.3);
  EXPECT_LT(camera.FinalDistance(), 31) << "a tap on what is in view doesn't lead away from it";
  Look("gift-bubble");
  Tap("GiftBoxBubble/getReward");
  Look("gift-open");
  Back();
  ASSERT_TRUE(gifts.GetGiftBox(1));

  TapOn(*gifts.GetGiftBox(1));
  Tap("GiftBoxBubble/getReward");
  const auto* opened = GameManager::UIModule().FindDialog<GiftAnimDialog>();
  ASSERT_TRUE(opened);
  const ItemConf inside = ToItemConfs(opened->dialogContext.itemlist()).front();
  const int before = Count(inside.id);
  Tap("GiftAnimDialog/collectBtn");
  test.Play(3);
  EXPECT_EQ(Count(inside.id), before + inside.num);
  EXPECT_FALSE(gifts.GetGiftBox(1));
  EXPECT_TRUE(gifts.GetGiftBox(7));

  TapOn(*gifts.GetGiftBox(3));
  Tap("GiftBoxBubble/getReward");
  ASSERT_TRUE(person.WaitFor("GiftAnimDialog/collectBtn"));
  person.TapAt(Box::Of(person.Find("GiftAnimDialog"))->OnScreen().Center());
  test.Play(3);
  EXPECT_FALSE(gifts.GetGiftBox(3)) << "a tap on the open present takes it";

  Refuse("friend.gift.get");
  gifts.ClaimGift(2);
  test.Play(2);
  EXPECT_TRUE(gifts.GetGiftBox(2));
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, ClaimsMailOnceAndLosesNoneToARefusal) {
  OnServer([](server::Player& me) { server::SendMail(me, "mail_welcome", {{kCoinKey, 7}, {kWheat, 2}}); });
  const int coins = Count(kCoinKey);
  Tap("mailBtn");
  Tap("MailDialog/mails/0/mailContentBtn");
  Look("mail-content");
  Refuse("mail.reward.get");
  Tap("MailContentDialog/sureBtn");
  EXPECT_EQ(Count(kCoinKey), coins);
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
  EXPECT_EQ(Count(kCoinKey), coins + 207);
  EXPECT_TRUE(GameManager::MailModule().GetAllMailInfo().empty());
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, MailsKeepTheirPlacesWhileOneAfterTheOtherIsClaimed) {
  OnServer([](server::Player& me) { server::SendMail(me, "mail_welcome", {{kCoinKey, 7}}); });
  ASSERT_EQ(GameManager::MailModule().GetUnreadMailCount(), 2);
  Tap("mailBtn");
  for (const char* row : {"MailDialog/mails/0/mailContentBtn", "MailDialog/mails/1/mailContentBtn"}) {
    Tap(row);
    Tap("MailContentDialog/sureBtn");
  }
  EXPECT_EQ(GameManager::MailModule().GetUnreadMailCount(), 0);
}

TEST_F(FriendsPlayTest, DeletedMailStaysAwayWhenAnOlderStateArrives) {
  Tap("mailBtn");
  Tap("MailDialog/deleteBtn");
  test.web.faults.delay = 1;
  GameManager::BuildDataModule().GetUserAssetRespData();  // as after a refusal
  EXPECT_TRUE(person.Tap("MailDeleteDialog/sureBtn"));
  test.Play(5);
  EXPECT_TRUE(GameManager::MailModule().GetAllMailInfo().empty());
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, WhatAPlayerWroteIsShownInAMailAsItStands) {
  for (const char* key : {"mail_test_title", "mail_test_text"})
    engine::Run::Get<server::Content>().texts.push_back({key, "From {0} <b>!</b>", "{0} <b>!</b>"});
  OnServer([](server::Player& me) { server::SendMail(me, "mail_test", {}, "<b>Ada"); });
  Tap("mailBtn");
  Tap("MailDialog/mails/0/mailContentBtn");
  const auto shown = [&](const char* part) { return person.Find(part)->Get<Text>()->text; };
  EXPECT_EQ(shown("MailContentDialog/titleText"), Phrase("From <b>Ada <b>!</b>"));
  EXPECT_EQ(shown("MailContentDialog/contentText"),
            Phrase::Markup("From ") + "<b>Ada" + Phrase::Markup(" <b>!</b>"));
}

TEST_F(FriendsPlayTest, AGiftThatComesDuringASignInIsNotWipedByTheOlderList) {
  engine::Run::Get<GameManager>().ReShowSplash();
  ASSERT_TRUE(test.PlayUntil([] { return engine::Run::Get<Situation>().dataProcessed; }));
  ASSERT_FALSE(engine::Run::Get<Situation>().isMainSceneLoaded);
  OnServer([&](server::Player& me) { server::DeliverGift(me, kCaptain), server::SendThanks(me, kCaptain); });
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  EXPECT_EQ(GameManager::SendGiftModule().GiftInfos().size(), 1u);
  EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 1u);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, ARefusalLeavesAVisitedIslandAsItIs) {
  SetOut(kCaptain);
  test.Play(5);
  album.Add("visit-before");
  const Ref<Object> harbor = Visit().GetSpecialBuild(kHarbor);
  ASSERT_TRUE(harbor);
  Refuse("building.store.sell");
  ASSERT_TRUE(GameManager::StashModule().SellStoreItems(kWheat, 1));
  test.Play(5);
  album.Add("visit-after");
  EXPECT_TRUE(harbor) << "it was built anew";
  EXPECT_FALSE(GameManager::InitGameModule().spawnTransform->ActiveSelf()) << "the own island shows through";
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, ClaimsThatALostConnectionSwallowsAreMadeAfterIt) {
  OnServer([&](server::Player& me) {
    server::PayItems(me, {{kCloverKey, Count(kCloverKey)}});
    server::GiveItems(me, {{kCloverKey, 20}});
    server::DeliverGift(me, kCaptain);
    server::SendThanks(me, kCaptain);
  });
  int cloversInBox = 0;
  for (const ItemConf& item : ServerPlayer().Get<server::Presents>().boxes.at(1).items)
    cloversInBox += item.id == kCloverKey ? item.num : 0;
  SetOut(kCaptain);
  const int coins = Count(kCoinKey);
  test.web.Cut();
  GameManager::SendGiftModule().ClaimGift(1);
  GameManager::SendGiftModule().CollectLetters();
  GameManager::PlayerData().SubItem(kCloverKey, 5);
  GameManager::SendGiftModule().SendCloverBoxReqToSever(1);
  GameManager::MailModule().SetMailAllRead();
  test.critic.Tolerate("");
  Tap("ReConnectDialog/confirmButton");
  test.Play(6);
  EXPECT_GT(Count(kCoinKey), coins);
  EXPECT_EQ(Count(kCloverKey), 20 + 1 - 5 + cloversInBox);
  EXPECT_TRUE(GameManager::SendGiftModule().FriendHelpGiftInfos.empty());
  EXPECT_FALSE(GameManager::MailModule().IsHaveRedPoint());
  EXPECT_FALSE(GameManager::SendGiftModule().GetGiftBox(1));
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, LettersBringCloversAndCloversOpenChests) {
  OnServer([&](server::Player& me) {
    server::PayItems(me, {{kCloverKey, Count(kCloverKey)}});
    server::GiveItems(me, {{kCloverKey, 97}, {kDiamondKey, 100}});
    for (int i = 0; i < 5; ++i) server::SendThanks(me, kCaptain + i);
  });
  Look("letters-wait");  // in the view that the game begins with
  Tap("BubbleEmailTip/onClickBtn");
  Tap("withLetter/swipe");
  Look("letters");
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
  EXPECT_EQ(Count(kCloverKey), 75);
  Look("chest-opened");
  EXPECT_EQ(Differences(), "");

  // Two clovers short: the gems go only with the second yes.
  OnServer([](server::Player& me) { server::PayItems(me, {{kCloverKey, 72}}); });
  const int gems = Count(kDiamondKey);
  Tap("chestSlots/0/chestSlot");
  Tap("OnSureCloverChestDialog/confirmBtn");
  Look("chest-gems");
  EXPECT_EQ(Count(kDiamondKey), gems);
  Tap("OnSureBuyAssetDialog/price/button");
  EXPECT_TRUE(person.Sees("CloverChestAnimDialog"));
  EXPECT_EQ(Count(kCloverKey), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, AHostsBoardShowsWhatWasWrittenSinceTheGuestCame) {
  SetOut(kCaptain);
  SecondPlayer other(test.server, 4);
  const ws::SendUserMessageReq post({.receiveid = std::to_string(kCaptain), .content = "Ahoy!"});
  ASSERT_EQ(other.game.Ask("social.add.message", post).code, 0);
  Tap("FriendUI/msgBoardBtn");
  test.Play(0.5);
  SocialMessageBoardModule& boards = GameManager::SocialMessageBoardModule();
  EXPECT_EQ(boards.GetVisitMsgOrDefault(post.receiveid()).at(0).content(), "Ahoy!");

  const size_t before = boards.GetVisitMsgOrDefault(post.receiveid()).size();
  boards.RequestGetUserMessageInfo(post.receiveid());
  boards.SendUserMessage(post.receiveid(), "Hello!");
  test.Play(0.5);
  EXPECT_EQ(boards.GetVisitMsgOrDefault(post.receiveid()).size(), before + 1) << "the answer was older";
}

TEST_F(FriendsPlayTest, TheOwnBoardGrowsByPagesAndPostsCanBeDeleted) {
  ws::SendUserMessageReq post;
  post.set_receiveid(std::to_string(ServerPlayer().id));
  std::unique_ptr<SecondPlayer> guest;
  for (int i = 0; i < 35; ++i) {
    if (i % 10 == 0) guest = std::make_unique<SecondPlayer>(test.server, 4);
    post.set_content(fmt::format("Post {}", i));
    ASSERT_EQ(guest->game.Ask("social.add.message", post).code, 0);
  }
  test.Play(1);
  SocialMessageBoardModule& boards = GameManager::SocialMessageBoardModule();
  WebsocketClient::SendEvent("social.message.info", ws::GetUserMessageInfoReq({.userid = post.receiveid()}));
  test.Play(1);
  ASSERT_EQ(boards.MsgList().size(), 30u);
  boards.RequestGetUserMessageInfo(post.receiveid());
  test.Play(1);
  ASSERT_EQ(boards.MsgList().size(), 35u);

  const Object& letterBox = *GameManager::UserResourceManager().GetConstructionAssets(12605).front();
  TapOn(letterBox);
  const auto outline = [&] { return letterBox.Get<ModelView>()->GetLook().outline.a; };
  EXPECT_GT(outline(), 0);
  Look("letter-box");
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("BubbleMsgBoard"));
  EXPECT_FALSE(person.Sees("QuitGameDialog")) << "the key was for the choice alone";
  TapOn(letterBox);
  Tap("BubbleMsgBoard/msgBoardBtn");
  EXPECT_EQ(outline(), 0);
  EXPECT_FALSE(boards.IfHaveUnReadMessage());
  Tap("messageBoardInfoList/0/rowBtn");
  Look("board-own");
  Tap("DeleteMsgBubble/deleteBtn");
  EXPECT_EQ(boards.MsgList().size(), 34u);
  EXPECT_EQ(ServerPlayer().RowsOf<ws::MsgInfo>().Count(), 34);
}

struct KeptFarm : Farm {
  KeptFarm(const std::string& folder, double time) : Farm(folder, time) {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  using Farm::Differences, Farm::kStart, Farm::ServerPlayer, Farm::test;
};

TEST(FriendsRestartTest, FriendsGiftsNewsAndClaimsAreStillThere) {
  const TempFolder folder;
  {
    KeptFarm farm(folder, KeptFarm::kStart);
    server::Player& me = farm.ServerPlayer();
    me.realm.Do([&] {
      server::Befriend(me.realm, me.id, kCaptain);
      server::DeliverGift(me, kCaptain);
      server::SendThanks(me, kCaptain);
    });
    farm.test.Play(1);
    FriendsDataManager& friends = GameManager::FriendsDataManager();
    friends.GiveGift("90002");
    friends.SendFansChengReq(friends.GetFriendItemDataById("90002").ToUserInfo(), FansActionType::Follow);
    GameManager::SocialMessageBoardModule().SendUserMessage(SocialSdkSettings::GetSelfUserId(), "Buy seeds");
    GameManager::MailModule().SetMailAllRead();
    farm.test.Play(1);
  }
  {
    KeptFarm farm(folder, KeptFarm::kStart + 15);
    const FriendItemData captain = GameManager::FriendsDataManager().GetFriendItemDataById("90002");
    EXPECT_TRUE(captain.SendLimitGift);
    EXPECT_EQ(captain.IntimacyCount, 10);
    EXPECT_TRUE(GameManager::FriendsDataManager().IsFollowerById("90002"));
    EXPECT_TRUE(GameManager::SendGiftModule().GetGiftBox(1));
    EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 1u);
    EXPECT_EQ(GameManager::SocialMessageBoardModule().MsgList().at(0).content(), "Buy seeds");
    EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), 1);
    EXPECT_FALSE(GameManager::MailModule().IsHaveRedPoint());
    EXPECT_EQ(farm.Differences(), "");
  }
}

}  // namespace

}  // namespace game
