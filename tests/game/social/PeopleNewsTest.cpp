// What other people do for the player, or ask of them, is told at once.
#include "game/social/feed/PeopleNews.h"

#include "engine/core/Json.h"
#include "engine/core/SettingsStore.h"
#include "engine/scene/World.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderSigns.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/scene/hud/TheUI.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendsSite.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/social/visit/Islander.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/features/Feed.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Leagues.h"
#include "server/features/Orders.h"
#include "server/features/Production.h"
#include "server/features/Raccoons.h"
#include "server/features/Visits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

// Each test lets something happen on the server, either straight in the realm or through a request
// from Anna, who is a second player on the same test server, and then watches the player's own
// screen for the banner "productHelp". The fixture's state is shared by all helpers, so the order
// in which a test calls them matters: an order filled, a raccoon sent or a clan left stays so
// until something undoes it.
class PeopleNewsTest : WithPeople, public AmongFriends {
 protected:
  using Deed = std::function<void()>;

  // The relations set up here are uneven on purpose: the clan belongs to the player and has Anna
  // in it, while the team is Anna's and lacks the player, so she can still invite them or let them
  // in. The loop adds likes dated one, two, three weeks back and so on until closeness reaches 50,
  // so the present stands without the likes being fresh news.
  void SetUp() override {
    AmongFriends::SetUp();
    OnServer([&](server::Player& me) {
      server::Befriend(realm, anna.id, me.id);
      clan_ = server::NewGroup(realm, GroupType::Clan);
      clan_.entryRule = 0;
      server::AddMember(realm, clan_, me.id, GroupRoleType::GroupOwner);
      server::Admit(realm, clan_, anna.id);
      server::TellGroups(me);
      team_ = server::NewGroup(realm, GroupType::Team);
      server::AddMember(realm, team_, anna.id, GroupRoleType::GroupOwner);
      // They have built a swing.
      for (int week = 1; server::IntimacyOf(realm, me.id, anna.id) < 50; ++week)
        server::Notify(me, anna.id, SocialNotifyType::LikeFarm, {}, server::Now() - week * 7 * server::kDay);
    });
    // The client needs time to receive all this. Whatever it tells is then played to its end, or
    // the first banner a test waits for could be a leftover from here.
    test.Play(5);
    Hear();  // that she is a friend now
  }

  // The player is looked up when the deed runs, not when it is made, so a list of deeds can be
  // built in advance. Deeds that send a request as another client do without this wrapper and open
  // the realm themselves where they need it. The result holds this fixture and mustn't outlive it.
  Deed Within(std::function<void(server::Player& me)> deed) {
    return [this, deed] { realm.Do([&] { deed(ServerPlayer()); }); };
  }
  // Type and fixture are captured by copy, as the parameter is gone by the time the deed runs. The
  // entry comes from Anna and carries two wheat.
  Deed InFeed(SocialNotifyType type) {
    return Within([=, this](server::Player& me) { server::Notify(me, anna.id, type, {{kWheat, 2}}); });
  }
  // Takes the first of Anna's plane orders that is unfinished, idle and no home order. An order
  // she has asked help for is no longer idle, so a second call picks another one. It returns right
  // after asking, because the request may change the orders that the loop is walking through.
  void AskForHelp() {
    for (const auto& [id, order] : anna.player.Get<server::Orders>().all) {
      if (order.type != OrderType::Plane || IsHomeOrder(order.diff) || order.finish != 0 ||
          order.state != OrderCommonState::Idle)
        continue;
      EXPECT_EQ(anna.game.Ask("friend.help.launch", ws::AskFriendHelpOrderReq({.orderid = id})).code, 0);
      return;
    }
    ADD_FAILURE() << "no order needs help";
  }
  // Puts one of the player's orders straight into the state of waiting for help, gives Anna just
  // the goods it needs and lets her hand them in by a request of her own. The id stays in filled_,
  // by which others later submit the order or look up its pay.
  void FillMyOrder() {
    realm.Do([&] {
      for (auto& [id, order] : ServerPlayer().Edit<server::Orders>().all) {
        if (order.type != OrderType::Plane || IsHomeOrder(order.diff) || order.finish != 0) continue;
        order.state = OrderCommonState::RequestedHelp;
        filled_ = id;
        server::GiveItems(anna.player, order.Needs());
        break;
      }
    });
    const ws::HelpFriendFinishOrderReq help({.orderid = filled_, .userid = ServerPlayer().id});
    EXPECT_EQ(anna.game.Ask("friend.help.submit", help).code, 0);
  }
  // Here the player is the thief and Anna the victim. The same theft is entered on both sides, in
  // the thief's raccoons that are out and in the victim's intruders, both under number 1, which is
  // also the number the request names.
  void DriveARaccoonAway() {
    realm.Do([&] {
      const server::Theft theft{.raccoon = 1,
                                .thief = ServerPlayer().id,
                                .victim = anna.id,
                                .crop = kWheat,
                                .product = 1,
                                .end = server::Now() + 60};
      ServerPlayer().Edit<server::Raccoons>().out[1] = theft;
      anna.player.Edit<server::Intruders>().thefts[1] = theft;
    });
    const ws::NpcStealDriveReq drive({.userid = ServerPlayer().id, .npcid = 1});
    // One drive need not be enough, so she repeats it until her list of intruders is empty. Any
    // other theft in that list would keep the loop going, as the request names raccoon 1 only.
    while (!anna.player.Get<server::Intruders>().thefts.empty())
      EXPECT_EQ(anna.game.Ask("npc.steal.drive", drive).code, 0);
  }
  // Posts directly in the realm, so callers run it inside Within().
  void SayToClan(const std::string& content, int type) {
    server::PostToGroup(realm, anna.id, clan_, content, type);
  }
  // The content is JSON and therefore goes out as AtText, not as plain Text. It refers to the
  // player by id in atUserList besides the name in its words.
  void Mention(const server::Player& me) {
    const AtElem mention{.text = "@Ada look!", .atUserList = {std::to_string(me.id)}};
    SayToClan(engine::ToJson(mention), server::sdk::AtText);
  }
  // A request from Anna's own client, so it is called bare and not from inside Within().
  void AskClanForGoods() {
    ws::HelpRequestInitiateReq request({.requestcnt = 5});
    *request.mutable_initiateitem() = ws::CommonItemInfo({.itemid = kWheat, .itemcnt = 1});
    EXPECT_EQ(anna.game.Ask("help.request.initiate", request).code, 0);
  }

  // So nobody needs help any more.
  void TakeOrdersBack() {
    // A copy, since each refresh changes the very orders that would otherwise be walked through.
    const std::map<int64_t, server::Order> orders = anna.player.Get<server::Orders>().all;
    for (const auto& [id, order] : orders)
      if (order.state == OrderCommonState::RequestedHelp)
        EXPECT_EQ(anna.game.Ask("order.plane.refresh", ws::RefreshPlaneOrderReq({.orderid = id})).code, 0);
  }
  // Works from the list the client holds, so the applications must have reached it before. The
  // player may accept them as owner of the clan.
  void AnswerApplicants() {
    const std::string clan = std::to_string(clan_.id);
    for (const auto& one : GuildModule::GetGroupApplicationList(clan))
      GuildModule::Group().AcceptGroupApplication(clan, one.userID);
  }
  static FriendsDataManager& Friends() { return GameManager::FriendsDataManager(); }
  static void ReadFeed() { GameManager::SocialRecordModule().PanelNotifyInfoAllRead(); }
  // Marks every conversation the client knows, not only Anna's, so the same end serves for
  // private, team and clan messages.
  static void ReadChats() {
    for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList())
      SocialController::Instance().convHandler.MarkConversationRead(conv.conversationID);
  }

  // By Anna's raccoon of that number, each on a field of its own.
  void Rob(server::Player& thief, int raccoon) {
    // Counts plowland only: the unit is compared first, and ++field isn't reached for other
    // buildings. For raccoon 2 the first field gives 1 and is skipped, the second gives 2 and is
    // robbed. With fewer fields than that number nothing is stolen.
    int field = 0;
    for (auto& [plot, product] : server::EditProducts(ServerPlayer(), server::Now())) {
      if (server::GetBuilding(ServerPlayer(), plot).unit != kPlowland || ++field != raccoon) continue;
      // The slot is turned into wheat that is ripe this very moment, so there is something to
      // steal whatever grew there before.
      ProductSlot& crop = product.output[0];
      crop.itemId = kWheat;
      crop.state = SlotStatus::Complete;
      crop.finishTime = server::Now();
      server::Steal(thief, raccoon, ServerPlayer(), plot, server::Now());
      return;
    }
  }

  // One row of the table that several tests run through. The text is the language key of the
  // banner and also tells the rows apart; leadsTo is what must be in sight after a tap on the
  // banner. Both are views, so they have to point to literals.
  struct Event {
    std::string_view text;
    Deed deed;
    std::string_view leadsTo;
    Deed end;  // it is over, or the player has found it by themselves
  };
  // One of each kind.
  std::vector<Event> Events() {
    using enum SocialNotifyType;
    // The rows share one world and run in this order. Team membership comes after the invitation
    // to that team, and the row that takes the player out of the clan stands behind those that
    // need them in it. The lambdas run after this function has returned, so by reference they may
    // use the fixture but no local such as kChat.
    constexpr std::string_view kProfile = "VisitUserHomeDialog", kChat = "SocializePanel";
    return {
        {"Received_purchase_from", InFeed(BuyItem), kProfile, ReadFeed},
        {"Received_gift_from", Within([&](auto& me) { server::DeliverGift(me, anna.id); }), "BubbleArrow",
         ReadFeed},
        {"Received_order_help_from", [&] { FillMyOrder(); }, "PlaneDialog",
         [&] { GameManager::OrderManager().SubmitPlaneOrder(filled_, {}); }},
        {"Received_chase_from", [&] { DriveARaccoonAway(); }, "StealNpcListDialog", ReadFeed},
        {"Received_chest_from", Within([&](auto&) { server::ScoreForClan(anna.player, 2'000); }),
         "LeagueEntranceDialog", ReadFeed},
        {"Received_help_from", InFeed(ProductHelpNotice), kProfile, ReadFeed},
        {"Received_hunt_from", InFeed(ChaseTogether), kProfile, ReadFeed},
        {"Received_seat_from", Within([&](auto& me) {
           // Takes whatever finished present stands on the island and uses it unchecked, so it
           // relies on the closeness that SetUp() has built up. Anna is the one who sits and the
           // player is the host; the message is pushed to the island without a request from her.
           const auto* bench = Run::Get<World>().FindByType<FinishedPresent>();
           ws::SitDown seat({.uniqueunitid = -bench->unit});
           seat.set_seconds(60);
           server::GetPerson(realm, anna.id).ToMessage(*seat.mutable_user());
           server::GetPerson(realm, me.id).ToMessage(*seat.mutable_host());
           server::PushToIsland(me, "game.friend.sit", seat);
         }),
         "speech", [] { Islander::SitDown(*Run::Get<World>().FindByType<FinishedPresent>()->object); }},
        {"Received_post_from",
         [&] {
           const std::string me = std::to_string(ServerPlayer().id);
           anna.game.Ask("social.add.message",
                         ws::SendUserMessageReq({.receiveid = me, .content = "Hello!"}));
         },
         "MessageBoardDialog", [] { GameManager::SocialMessageBoardModule().PanelNotifyInfoAllRead(); }},
        {"Received_letter_from", Within([&](auto& me) { server::SendThanks(me, anna.id); }), "GiftInfoDialog",
         [] { GameManager::SendGiftModule().CollectLetters(); }},
        {"Received_request_from", Within([&](auto& me) { server::AskForFriendship(realm, kBaker, me.id); }),
         "FriendDialog/requests",
         [] { Friends().FriendRequestHandle(std::to_string(kBaker), Constant::RejectApplication); }},
        {"Received_yes_from", Within([&](auto& me) { server::Befriend(realm, kCaptain, me.id); }), kProfile,
         [] { Friends().DeleteFriend(std::to_string(kCaptain)); }},
        {"Received_invitation_from", Within([&](auto& me) { server::Invite(realm, team_, anna.id, me.id); }),
         "CommonMsgDialog", [] { TeamInviteHandler::MarkRead(*TeamInviteHandler::Newest()); }},
        {"Received_message_from",
         Within([&](auto& me) { server::PostToUser(realm, anna.id, me.id, "Hello!"); }), kChat, ReadChats},
        {"Received_team_message_from", Within([&](auto& me) {
           // SetUp() leaves the player out of Anna's team, so she lets them in before she writes
           // to its members.
           server::Admit(realm, team_, me.id);
           server::PostToGroup(realm, anna.id, team_, "Hello!");
         }),
         "TeamPreviewDialog", ReadChats},
        {"Received_clan_message_from", Within([&](auto&) { SayToClan("Hello!", server::sdk::Text); }), kChat,
         ReadChats},
        {"Received_mention_from", Within([&](auto& me) { Mention(me); }), kChat, ReadChats},
        {"Received_clan_plea_from", [&] { AskClanForGoods(); }, kChat, ReadChats},
        {"Received_application_from",
         [&] {
           // This player exists for the length of the deed only; the application stays with the
           // clan and is answered later by AnswerApplicants().
           SecondPlayer ben(test.server, 12);
           ben.social.Ask("group.join", server::sdk::JoinGroupReq({.groupid = std::to_string(clan_.id)}));
         },
         "CommunityHomeDialog", [&] { AnswerApplicants(); }},
        {"Received_plea_from", [&] { AskForHelp(); }, "PlaneDialog", [&] { TakeOrdersBack(); }},
        {"Received_clan_invitation_from", Within([&](auto& me) {
           // Read afresh by id, because clan_ is a copy from SetUp() and may lack later changes.
           // The player has to be out of the clan, and their client told so, before an invitation
           // into it makes sense.
           server::Group hers = server::GetGroup(realm, std::to_string(clan_.id));
           server::RemoveMember(realm, hers, me.id);
           server::TellGroups(me);
           server::Invite(realm, hers, anna.id, me.id);
         }),
         "CommonMsgDialog", [] { TeamInviteHandler::MarkRead(*TeamInviteHandler::Newest(GroupType::Clan)); }},
        // Last, as there is more news of them once they are done.
        {"Received_thief_from", Within([&](auto&) { Rob(anna.player, 1); }), "BubbleCropStealingOtherState",
         [&] { anna.game.Ask("npc.steal.recall", ws::NpcStealRecallReq({.npcid = 1})); }},
        {"Received_call_from",
         [&] {
           // What sets this row apart from the one before is that Anna stays on the island while
           // her raccoon steals. It is raccoon 2, on the second field, because the first theft may
           // still be going on: not every test ends its rows.
           Islander::Stay(Friends().GetUserInfoEx(std::to_string(anna.id)).userinfo());
           realm.Do([&] { Rob(anna.player, 2); });
         },
         "BubbleCropStealingOtherState",
         [&] { anna.game.Ask("npc.steal.recall", ws::NpcStealRecallReq({.npcid = 2})); }},
        {"Received_finish_from", Within([&](auto& me) {
           // Closeness climbs from the 50 of SetUp() to 120 by help with orders, each entry dated
           // one day further back than the last. The loop asks the server after every entry, so it
           // needs no knowledge of what a single one is worth.
           LookAt(Vec3(0));
           constexpr int kThirdHeart = 120;
           for (int day = 1; server::IntimacyOf(realm, me.id, anna.id) < kThirdHeart; ++day)
             server::Notify(me, anna.id, SocialNotifyType::HelpOrder, {}, server::Now() - day * server::kDay);
         }),
         "FriendsSign",
         [&] {
           // The setting is kept per pair of players. A value of 1'000 lies far above the 120 that
           // the deed reaches, so nothing built between the two is left to tell.
           Run::Get<SettingsStore>().SetInt(fmt::format("built_by_{}_{}", ServerPlayer().id, anna.id), 1'000);
         }},
    };
  }

  // While the island is out of sight.
  void Meanwhile(const Deed& deed) {
    // The splash covers the island first and gets half a second, so a banner already showing has
    // time to go. One second after the deed there still mustn't be any.
    Run::Get<SplashPanel>().Show(true, false);
    test.Play(0.5);
    deed();
    test.Play(1);
    EXPECT_FALSE(person.Sees("productHelp"));
    Run::Get<SplashPanel>().Hide();
    // Long enough for a waiting banner to come in, so a caller may check right away that there is
    // none.
    test.Play(0.8);
  }
  // Of whom the banners tell, one after the other.
  std::vector<std::string> Hear() {
    // Each banner is played to its end before the next is awaited, or the same one would be
    // counted twice. Three seconds of silence end the list, and the limit of four keeps a banner
    // that returns again and again from holding up the test.
    std::vector<std::string> heard;
    while (heard.size() < 4 && person.WaitFor("productHelp", 3)) {
      heard.push_back(person.Read("productHelp/fromUserName"));
      test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18);
    }
    return heard;
  }
  std::string NameOf(int id) { return server::GetPerson(realm, id).name; }

  // Made along with the fixture and therefore before SetUp(), which already needs her id.
  SecondPlayer anna{test.server, 12};
  server::Group clan_, team_;
  int64_t filled_ = 0;  // by Anna
};

TEST_F(PeopleNewsTest, WhoComesBackHearsOnceWhoHasHelped) {
  // The connection is cut before Anna helps, so the client can learn of it only by coming back.
  // Hers is separate and goes on working.
  test.web.Cut();
  test.critic.Tolerate("");
  FillMyOrder();
  Tap("ReConnectDialog/confirmButton");
  ASSERT_TRUE(person.WaitFor("productHelp", 30));
  EXPECT_EQ(person.Read("productHelp/fromUserTip"), LanguageHelper::Text("Received_order_help_from").Str());
  ASSERT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18));
  // Starting the modules again makes them read the same state anew, and what has been told must
  // not count as news a second time.
  Run::Get<GameManager>().onRestartModule.Raise();
  EXPECT_FALSE(person.WaitFor("productHelp", 5));
}

TEST_F(PeopleNewsTest, AShipThatAFriendHasFilledIsToldOnceAndWaitsWithASign) {
  int64_t ship = 0;
  OnServer([&](server::Player& me) {
    // The other ships are put off by a day, so the new one is the only ship that can be ready.
    for (auto& [id, order] : me.Edit<server::Orders>().all)
      if (order.type == OrderType::Train) order.finish = server::Now() + server::kDay;
    ship = server::AddOrder(me, {.type = OrderType::Train,
                                 .goods = {{kEgg, 1, 2, OrderCommonState::Product},
                                           {kWheat, 4, 3, OrderCommonState::RequestedHelp}}})
               .id;
    server::GiveItems(anna.player, {{kWheat, 4}});
  });
  // Slots count from 0, so 1 is the wheat that waits for help. The eggs in slot 0 need nothing
  // more, and with Anna's four wheat the whole ship is ready.
  const ws::HelpFriendFinishOrderReq help({.orderid = ship, .userid = ServerPlayer().id, .slotid = 1});
  EXPECT_EQ(anna.game.Ask("friend.help.submit", help).code, 0);
  ASSERT_TRUE(person.WaitFor("productHelp", 5));
  EXPECT_EQ(person.Read("productHelp/fromUserTip"), LanguageHelper::Text("Received_ship_from").Str());
  ASSERT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18));
  EXPECT_FALSE(person.WaitFor("productHelp", 5));
  EXPECT_TRUE(OrderSigns::IsReady(OrderType::Train));
}

TEST_F(PeopleNewsTest, EachKindIsToldWithinThreeSecondsAlsoOverALargeWindowAndLeadsOn) {
  // Compares the table with the kinds themselves: a kind with a text must have exactly one row (1
  // equals true), a kind without one must have none (0 equals false). A new kind with a text
  // therefore fails here until it gets a row in Events().
  const std::vector<Event> events = Events();
  for (const PeopleNews::Kind& kind : PeopleNews::Kinds())
    EXPECT_EQ(std::ranges::count(events, kind.text, &Event::text), !kind.text.empty()) << kind.text;

  for (const auto& [text, deed, leadsTo, end] : events) {
    SCOPED_TRACE(text);
    RechargeStoreDialog::ShowDialog(false, ShopItemType::Default);
    test.Play(0.5);
    deed();
    ASSERT_TRUE(person.WaitFor("productHelp", 3));
    test.Play(0.5);
    // The three kinds of message show the words that were written, here "Hello!", and all others
    // the text of their key.
    EXPECT_EQ(person.Read("productHelp/fromUserTip"),
              text.ends_with("message_from") ? "Hello!" : LanguageHelper::Text(text).Str());
    album.Add(std::string(text));
    Tap("TipManager/bannerButton", text == "Received_plea_from" ? 4 : 1.5);
    EXPECT_TRUE(person.Sees(leadsTo));
    EXPECT_FALSE(person.Sees("RechargeStoreDialog")) << "it would lie over that";
    EXPECT_FALSE(person.Sees("productHelp"));
    // No end() is called in this test, so at least the windows have to go before the next row
    // opens the shop again.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    Run::Get<TheUI>().CloseAllUI();
    test.Play(1);
  }
}

TEST_F(PeopleNewsTest, WhatIsOverOrWasFoundMeanwhileIsNoNews) {
  for (const auto& [text, deed, leadsTo, end] : Events()) {
    // The client gets a second to hear of the deed and then loses the reason for it, all behind
    // the splash. Had the deed been ended at once, the client might not have known of it at all
    // and the test would show nothing.
    Meanwhile([&] {
      deed();
      test.Play(1);
      end();
    });
    EXPECT_FALSE(person.Sees("productHelp")) << text;
    // Should a banner have come after all, it is played out, so that one failing row doesn't spoil
    // the next.
    test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18);
  }
  // Anna's earlier plea was ended in the loop. This one must be told all the same, so what is
  // remembered of her may not outlast her need.
  AskForHelp();
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id))) << "she needs help with something else";
}

TEST_F(PeopleNewsTest, WhatPeopleAskForWaitsInAListWithTheButtonThatAnswersIt) {
  // Returns a deed that opens the page later, so the table can be filled without opening anything.
  const auto friends = [](FriendPageType page) { return [page] { FriendDialog::ShowDialog(page, true); }; };
  const Deed requests = friends(FriendPageType::FriendRequest);
  const std::map<std::string_view, std::pair<Deed, std::string>> lists{
      {"Received_request_from", {requests, "requests/rows/0/disagreeBtn"}},
      {"Received_invitation_from", {requests, "requests/rows/0/disagreeBtn"}},
      {"Received_clan_invitation_from", {requests, "requests/rows/0/disagreeBtn"}},
      {"Received_plea_from", {friends(FriendPageType::CurrentFriend), "friends/rows/1/helpMarker"}},
      {"Received_clan_plea_from", {[] { SocializePanel::Open(SocialPanelTabType::ClanPage); }, "giveBtn"}},
      {"Received_application_from",
       {[] { CommunityHomeDialog::ShowDialog(GuildHomePanelType::RequestGuild); }, "agreeBtn"}}};
  for (const auto& [text, deed, leadsTo, end] : Events()) {
    SCOPED_TRACE(text);
    const auto asks = [&text](std::string_view word) { return text.find(word) != text.npos; };
    const auto list = lists.find(text);
    // Keeps the table complete: a row must have a list exactly if its key contains one of these
    // words. "Received_clan_plea_from" contains "plea" and needs one, "Received_gift_from"
    // contains none and mustn't have one.
    ASSERT_EQ(list != lists.end(), asks("plea") || asks("request") || asks("invit") || asks("applic"));
    if (list == lists.end()) continue;
    deed();
    ASSERT_TRUE(person.WaitFor("productHelp", 8));
    ASSERT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18));
    const auto& [open, button] = list->second;
    open();
    test.Play(1.5);
    Look("asked-" + std::string(text));
    EXPECT_TRUE(person.Sees(button));
    if (button == "requests/rows/0/disagreeBtn") {
      Tap(button);
      EXPECT_FALSE(person.Sees(button)) << "it has got its answer";
    }
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    Run::Get<TheUI>().CloseAllUI();
    test.Play(1);
  }
}

TEST_F(PeopleNewsTest, ABannerGoesAsSoonAsItIsOver) {
  for (const auto& [text, deed, leadsTo, end] : Events()) {
    deed();
    ASSERT_TRUE(person.WaitFor("productHelp", 8)) << text;
    test.Play(1);
    end();
    // Two seconds are far less than the 18 that the tests allow a banner to run out by itself, so
    // it must be the end that takes it away.
    EXPECT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 2)) << text;
    test.Play(1);
    test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18);  // some ends are news themselves
  }
}

TEST_F(PeopleNewsTest, ABannerNamesWhatTheDeedHasHelpedToBuildAlsoOnceThatIsFinished) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  GrowTo(12, ben.id);
  Hear();
  // The gift arrives behind the splash, after earlier banners have been played out, so the news of
  // what is finished and the news of the gift wait together.
  Meanwhile([&] {
    OnServer([&](server::Player& me) {
      server::Notify(me, ben.id, SocialNotifyType::SendGift, {{kWheat, 2}});
    });
    // Checks the premise, that the gift carries closeness past 14 and so finishes something. A
    // failing ASSERT leaves only this lambda, and the test goes on after it.
    ASSERT_GT(server::IntimacyOf(realm, ServerPlayer().id, ben.id), 14);
  });
  ASSERT_TRUE(person.WaitFor("productHelp/friendship", 12)) << "after the news of what is finished";
  EXPECT_THAT(person.Read("productHelp/friendship"), testing::StartsWith("Bench for two +"));
}

TEST_F(PeopleNewsTest, TheNewestComesFirstAndWhatIsOldIsLeftToTheMarks) {
  SecondPlayer ben(test.server, 12);
  Meanwhile([&] {
    OnServer([&](server::Player& me) { server::SendThanks(me, anna.id); });
    // After this minute the letter is old beside the two newer things, and no banner tells of it.
    // Anna's name comes first because of her message, which is newer than Ben's help.
    test.Play(60);
    OnServer([&](server::Player& me) {
      server::Notify(me, ben.id, SocialNotifyType::ProductHelpNotice, {{kWheat, 1}});
    });
    OnServer([&](server::Player& me) { server::PostToUser(realm, anna.id, me.id, "Hello!"); });
  });
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id), NameOf(ben.id)));

  // The same letter just as old, but the message has been read before the island is back. With
  // nothing newer left the letter is told, so age alone doesn't silence it.
  Meanwhile([&] {
    OnServer([&](server::Player& me) { server::SendThanks(me, anna.id); });
    test.Play(60);
    OnServer([&](server::Player& me) { server::PostToUser(realm, anna.id, me.id, "Hello!"); });
    ReadChats();
  });
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id))) << "the letter is all that is still news";
}

TEST_F(PeopleNewsTest, WhoeverTapsJustAsABannerGoesStillFollowsIt) {
  OnServer([&](server::Player& me) { server::PostToUser(realm, anna.id, me.id, "Hello!"); });
  ASSERT_TRUE(person.WaitFor("productHelp", 4));
  test.Play(0.5);
  // The place must be taken while the banner stands, as there is nothing to measure once it has
  // gone. The tap comes 0.3 seconds after that and still has to open the chat.
  const Vec2 place = Box::Of(person.Find("productHelp"))->OnScreen().Center();
  ASSERT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 18));
  test.Play(0.3);
  person.TapAt(place);
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("SocializePanel"));
}

TEST_F(PeopleNewsTest, ACallGoesBeforePresentsAndEachIsToldOnce) {
  SecondPlayer ben(test.server, 12);
  Meanwhile([&] {
    // The plea is the older of the two. If only age counted, Ben's present would come first.
    AskForHelp();
    OnServer([&](server::Player& me) {
      server::Notify(me, ben.id, SocialNotifyType::ProductHelpNotice, {{kWheat, 1}});
    });
  });
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id), NameOf(ben.id)));
}

TEST_F(PeopleNewsTest, NothingElseTakesThePlaceOfABannerThatMayBeTapped) {
  OnServer([&](server::Player& me) { server::SendThanks(me, anna.id); });
  ASSERT_TRUE(person.WaitFor("productHelp", 3));
  // Both use the same place on the screen, so the achievement has to wait until the banner is
  // through.
  AchievementPopup::ShowTipMessage(101, 0);
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("productHelp"));
  EXPECT_TRUE(person.WaitFor("achievementCanvasGroup", 8)) << "it comes after that";
}

TEST_F(PeopleNewsTest, ABannerKeepsItsPlaceAndMeaningUntilItHasGone) {
  OnServer([&](server::Player& me) { server::PostToUser(realm, anna.id, me.id, "Hello!"); });
  ASSERT_TRUE(person.WaitFor("productHelp", 3));
  test.Play(0.5);
  const Vec2 place = Box::Of(person.Find("productHelp"))->OnScreen().Center();
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kWheat, 2}}, .addData = AddData::Done, .startPos = {800, 400}});
  // Ten steps of 0.4 seconds, so the banner is watched for four seconds while the wheat flies in.
  for (int i = 0; i < 10; ++i, test.Play(0.4)) EXPECT_TRUE(person.Sees("productHelp")) << "while gains land";
  ReadChats();  // so it is over
  // One frame lets the banner notice that its message is read before the achievement asks for the
  // place.
  test.Frame();
  AchievementPopup::ShowTipMessage(101, 0);
  ASSERT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 2));
  // Even now the place is held back for a late tap. As the chat is already read, that tap leads to
  // the page of its writer and not to the chat, unlike the tap on a message still unread.
  test.Play(0.3);
  EXPECT_FALSE(person.Sees("achievementCanvasGroup"));
  person.TapAt(place);
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("VisitUserHomeDialog")) << "who has written";
}

TEST_F(PeopleNewsTest, ABannerThatNobodyCouldReachComesBackHoweverLongItHadWaited) {
  OnServer([&](server::Player& me) {
    server::PostToUser(realm, anna.id, me.id, "Hello!");
    server::Notify(me, kBaker, SocialNotifyType::ProductHelpNotice, {{kWheat, 1}});
  });
  // Looks for the banner first, since its name can be read only while it is there.
  const auto isBakers = [&] {
    return person.Sees("productHelp") && person.Read("productHelp/fromUserName") == NameOf(kBaker);
  };
  ASSERT_TRUE(test.PlayUntil(isBakers, 12)) << "after Anna's";
  test.Play(1);
  // The Baker's news has already waited behind Anna's and is now covered after a single second in
  // sight. That second doesn't count as told, so it must come again.
  Meanwhile([&] { test.Play(4); });
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(kBaker)));
}

TEST_F(PeopleNewsTest, WhatACloserFriendDoesIsToldFirst) {
  Meanwhile([&] {
    OnServer([&](server::Player& me) {
      // Anna writes first and the Baker last, so by age alone the Baker would be heard first.
      // Closeness decides here.
      for (const int writer : {anna.id, kBaker}) server::PostToUser(realm, writer, me.id, "Hello!");
    });
  });
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id), testing::_));
}

TEST_F(PeopleNewsTest, WhatOnePersonGivesOneByOneIsCountedOnOneBanner) {
  const auto give = [&](int item) {
    OnServer([&](server::Player& me) {
      server::Notify(me, anna.id, SocialNotifyType::ProductHelpNotice, {{item, 1}});
    });
  };
  // One wheat a second for ten seconds: the banner in sight has to take in each further gift and
  // stay, which gives "x10" instead of ten banners in a row.
  for (int gift = 0; gift < 10; ++gift) {
    give(kWheat);
    test.Play(1);
  }
  EXPECT_EQ(person.Read("productHelp/itemNum"), "x10");
  Look("news-ten-gifts");
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id)));

  Meanwhile([&] {
    // Two wheat and one milk make two banners, as goods are joined by kind.
    for (const int item : {kWheat, kWheat, kMilk}) give(item);
  });
  EXPECT_EQ(Hear().size(), 2u) << "a banner for each kind of goods";
}

TEST_F(PeopleNewsTest, WhoeverComesBackHearsOfAllGoodsAndNamesOfAllGivers) {
  SecondPlayer ben(test.server, 12);
  test.web.Cut();
  test.critic.Tolerate("");
  OnServer([&](server::Player& me) {
    // Three gifts become two banners: the wheat of Anna and Ben with both names, the later giver
    // first, and Anna's milk with hers alone. The order of the banners themselves is left open.
    for (const auto& [giver, item] : {std::pair(anna.id, kWheat), {ben.id, kWheat}, {anna.id, kMilk}})
      server::Notify(me, giver, SocialNotifyType::ProductHelpNotice, {{item, 1}});
  });
  Tap("ReConnectDialog/confirmButton");
  ASSERT_TRUE(person.WaitFor("productHelp", 30));
  Look("news-several-givers");
  EXPECT_THAT(Hear(),
              testing::UnorderedElementsAre(NameOf(anna.id), NameOf(ben.id) + ", " + NameOf(anna.id)));
}

TEST_F(PeopleNewsTest, AFilledOrderIsToldWithItsPayAlsoBesideAWindow) {
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  test.Play(1);
  FillMyOrder();
  ASSERT_TRUE(person.WaitFor("productHelp", 3));
  Look("news-beside-a-window");
  // The order is filled but not yet submitted, so the client still holds it and the expected coins
  // can be read from its reward.
  const ws::UserOrderInfo* order = GameManager::OrderManager().GetOrderById(filled_);
  ASSERT_TRUE(order);
  EXPECT_EQ(person.Read("productHelp/itemNum"), fmt::format("x{}", CountOf(kCoinKey, order->orderreward())));
  EXPECT_TRUE(person.Sees("UserHomeDialog"));
}

TEST_F(PeopleNewsTest, RaccoonsOfSeveralFriendsAreOneCall) {
  SecondPlayer ben(test.server, 12);
  // Two thieves with different raccoon numbers, so Rob() gives each a field of its own.
  Meanwhile([&] { OnServer([&](server::Player&) { Rob(anna.player, 1), Rob(ben.player, 2); }); });
  EXPECT_THAT(Hear(), testing::ElementsAre(testing::HasSubstr(", ")));
}

TEST_F(PeopleNewsTest, WhatAsksForNothingWaitsInTheFeed) {
  // The mark must start from nothing, because its number is compared below with the entries added
  // here.
  ReadFeed();
  int quiet = 0;
  for (const PeopleNews::Kind& kind : PeopleNews::Kinds())
    if (kind.text.empty()) InFeed(kind.type)(), ++quiet;
  EXPECT_FALSE(person.WaitFor("productHelp", 5)) << person.Read("productHelp/fromUserTip");
  EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), quiet);
}

TEST_F(PeopleNewsTest, AGuestHearsItToo) {
  SetOut(kCaptain);
  test.Play(4);
  ASSERT_TRUE(person.Sees("MsgBoardBubble")) << Run::Get<OpenThings>().Top()->name;
  OnServer([&](server::Player& me) { server::PostToUser(realm, anna.id, me.id, "Hello!"); });
  ASSERT_TRUE(person.WaitFor("productHelp", 3)) << "beside the bubble";
  Look("news-on-a-visit");
  Tap("TipManager/bannerButton", 1.5);
  EXPECT_TRUE(person.Sees("SocializePanel"));
  Run::Get<TheUI>().CloseAllUI();
  test.Play(1);

  OnServer([&](server::Player& me) { server::DeliverGift(me, anna.id); });
  ASSERT_TRUE(person.WaitFor("productHelp", 3));
  // The present lies at home, so the tap has to end the visit first and gets 8 where the chat
  // above needed 1.5.
  Tap("TipManager/bannerButton", 8);
  EXPECT_FALSE(Visit().IsVisitingFriend());
  EXPECT_TRUE(person.Sees("BubbleArrow")) << "over the present";
}

TEST_F(PeopleNewsTest, AFriendInNeedIsHeardOnceAlsoByWhoeverSitsInTheChat) {
  SocializePanel::Open(SocialPanelTabType::WorldChat);
  test.Play(1);
  AskForHelp();
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id)));
  // This is another order of hers, yet no news: what counts is that she needs help, not for how
  // many orders. Only once all are taken back can the next plea be told.
  AskForHelp();
  EXPECT_THAT(Hear(), testing::IsEmpty()) << "everybody knows that she needs help";
  TakeOrdersBack();
  test.Play(1);
  AskForHelp();
  EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id))) << "she needs it again";
  const server::sdk::NicknameChangeReq wish({.nickname = "Annabel"});
  ASSERT_EQ(anna.social.Ask("user.nickname.change", wish).code, 0);
  EXPECT_THAT(Hear(), testing::IsEmpty()) << "only her name is new";
  // Shows that the new name did reach the client. Without this the silence before it would prove
  // nothing.
  EXPECT_EQ(Friends().GetNameByFriendId(std::to_string(anna.id)), "Annabel");
}

// Whatever older things of the same kind the player has left alone.
TEST_F(PeopleNewsTest, EachThingIsToldOnce) {
  SecondPlayer ben(test.server, 12);
  // The messages of the first round stay unread, so the second round checks that they neither hide
  // the new ones nor are told again.
  for (int time = 0; time < 2; ++time) {
    OnServer([&](server::Player& me) {
      for (const char* line : {"Hello!", "Are you there?"}) server::PostToUser(realm, anna.id, me.id, line);
    });
    EXPECT_THAT(Hear(), testing::ElementsAre(NameOf(anna.id))) << "both stand in one place";
  }
  // Two invitations of one kind but to different teams, so unlike the two lines in one chat they
  // get a banner each.
  OnServer([&](server::Player& me) {
    server::Invite(realm, team_, anna.id, me.id);
    server::Group other = server::NewGroup(realm, GroupType::Team);
    server::AddMember(realm, other, ben.id, GroupRoleType::GroupOwner);
    server::Invite(realm, other, ben.id, me.id);
  });
  EXPECT_THAT(Hear(), testing::UnorderedElementsAre(NameOf(anna.id), NameOf(ben.id)));
}

TEST_F(PeopleNewsTest, WhatThePlayerDidForAFriendIsToldAsTheirOwnDeed) {
  // The entry is made up here without the server, with the player as the one who did it and Anna
  // as the friend concerned. Each type that counts for closeness needs a wording for this side
  // too.
  for (const int deed : Intimacy::NotifyInfoTypeList()) {
    ws::SocialNotifyInfo entry;
    entry.set_id(1);
    entry.set_notifytype(deed);
    entry.mutable_fromuser()->set_userid(Run::Get<GameManager>().MyUserId());
    const Phrase told =
        GameManager::SocialRecordModule().GetNotifyTypeContent(entry, std::to_string(anna.id));
    EXPECT_THAT(told.Str(), testing::StartsWith("You ")) << deed;
  }
}

TEST_F(PeopleNewsTest, AFriendIsInvitedToTheClanFromTheirPage) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  test.Play(2);
  ws::UserInfo friendWithoutClan;
  server::GetPerson(realm, ben.id).ToMessage(friendWithoutClan);
  VisitUserHomeDialog::ShowDialog(friendWithoutClan);
  test.Play(2);
  Look("profile-invite");
  Tap("VisitUserHomeDialog/inviteBtn");
  // The group is read again from the realm, as clan_ is a copy from SetUp() that a later
  // invitation doesn't reach. It is the id of the invited friend that inviters must hold.
  EXPECT_TRUE(server::GetGroup(realm, std::to_string(clan_.id)).inviters.contains(ben.id));
}

TEST_F(PeopleNewsTest, AChatOfManyPeopleIsOneNewsWhoeverWritesThere) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Admit(realm, team_, me.id);
    // Ben joins both groups, so that each has two people other than the player who can write
    // there.
    for (server::Group* group : {&clan_, &team_}) server::Admit(realm, *group, ben.id);
  });
  test.Play(2);
  // Both write in one go, so the two messages reach the client as close together as they can. One
  // banner per chat is expected, whichever name it bears.
  const auto bothWrite = [&](server::Group& group, const std::string& content, int type) {
    OnServer([&](server::Player&) {
      for (const int writer : {anna.id, ben.id}) server::PostToGroup(realm, writer, group, content, type);
    });
    return Hear();
  };
  EXPECT_THAT(bothWrite(team_, "Hello!", server::sdk::Text), testing::SizeIs(1));
  const AtElem mention{.text = "@Ada look!", .atUserList = {std::to_string(ServerPlayer().id)}};
  EXPECT_THAT(bothWrite(clan_, engine::ToJson(mention), server::sdk::AtText), testing::SizeIs(1));
}

TEST_F(PeopleNewsTest, ANewcomerHearsItWhileALessonsSignIsInSight) {
  GameManager::UIModule().isPlayerFree = [] { return false; };  // so no window opens by itself
  OnServer([&](server::Player& me) { server::AskForFriendship(realm, kBaker, me.id); });
  EXPECT_TRUE(person.WaitFor("productHelp", 4));
}

TEST_F(PeopleNewsTest, ItWaitsUntilTheIslandIsInSight) {
  Run::Get<SplashPanel>().Show(true, false);
  OnServer([&](server::Player& me) { server::AskForFriendship(realm, kBaker, me.id); });
  // Four seconds would be plenty on an open island, where the same request is told within that
  // time.
  EXPECT_FALSE(person.WaitFor("productHelp", 4));
  Run::Get<SplashPanel>().Hide();
  EXPECT_TRUE(person.WaitFor("productHelp", 4));

  CloudMaskUI& clouds = Run::Get<CloudMaskUI>();
  // The clouds come while the banner is in sight and take it away early. The request is still
  // unanswered, so it has to return once they part.
  clouds.CloudIn(false);
  test.Play(1);
  EXPECT_FALSE(person.Sees("productHelp")) << "it doesn't go along to another place";
  clouds.CloudOut();
  EXPECT_TRUE(person.WaitFor("productHelp", 4));
}

}  // namespace
}  // namespace game
