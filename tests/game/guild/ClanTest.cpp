/*
 * Plays the clan features from joining and founding to chat and gifts, with one player tapping
 * through the real windows while others act through their own connections or straight in the
 * server's data. A typical test sets the scene on the server, waits for the news to reach the
 * client, taps, and then compares what the windows show with what the server holds. The waits are
 * part of the order: a reading taken before one may still show the old state. Client modules such
 * as the guild module are shared state, so several tests check that nothing of an earlier clan,
 * day or sign-in lingers in them. A short test at the end checks the rules for names, emblems and
 * roles without a fixture.
 */
#include "engine/core/EventBus.h"
#include "engine/core/SettingsStore.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/chat/ChatContent.h"
#include "game/guild/clan/ClanMembers.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/clan/CreateCommunityDialog.h"
#include "game/guild/clan/HelpItemDialog.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/rules/Names.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/socialsdk/SocialController.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/features/Feed.h"
#include "server/features/Orders.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/game/guild/Clansman.h"

namespace game {
namespace {

struct ClanTest : Clansman {
  void OpenClanChat() {
    SocializePanel::Open(SocialPanelTabType::ClanPage);
    person.Wait(0.5);
  }
  // Stops with the form filled in but not sent, so that a test can still choose an emblem or a
  // rule before it taps submitBtn. A failed ASSERT leaves only this helper, and the calling test
  // runs on.
  void FillInClan() {
    // Founding costs diamond keys. They are given first, and tests that check the price count them
    // after this helper, so that the gift doesn't spoil the difference.
    OnServer([&] { server::GiveItems(ServerPlayer(), {{kDiamondKey, 100}}); });
    OpenClanChat();
    ASSERT_TRUE(Taps({"clan/joinBtn", "join/createBtn"}));
    ASSERT_TRUE(person.Type("CreateCommunityDialog/nameInput", "Tea Party!"));
  }
  bool Lists(const std::string& panel, const char* clan) {
    // Rows are tried from 0 until one isn't found, so an empty list gives false, and a gap in the
    // numbers would hide the rows behind it.
    for (int i = 0; const Object* name = person.Find(fmt::format("{}/clans/{}/nameText", panel, i)); ++i)
      if (name->Get<Text>()->text == Phrase(clan)) return true;
    return false;
  }
  // The text of the one that a friend has sent meanwhile.
  std::string FindInvitation() {
    // Anna is local and gone when the helper returns. The clan and the invitation stay in the
    // realm, where the caller can still accept or refuse.
    SecondPlayer anna(test.server, 12);
    OnServer([&] {
      server::Group clan = server::NewGroup(realm, GroupType::Clan);
      clan.isRecommended = false;
      server::AddMember(realm, clan, anna.id, GroupRoleType::GroupOwner);
      server::Invite(realm, clan, anna.id, ServerPlayer().id);
    });
    // Nothing is tapped before the unread count is read, so the invitation has to reach the client
    // by itself within this time.
    person.Wait(10);
    EXPECT_EQ(GameManager::GuildModule().Unread().GuildCount, 1);
    EXPECT_TRUE(Taps({"chatBtn", "clan/joinBtn"}));
    Album::Add("clan-invites");
    // The row must name the one who invited. The text is also returned, so that a caller can tell
    // later whether row 0 still shows this invitation.
    const std::string invitation =
        LanguageHelper::Format("clan_invites", server::GetPerson(realm, anna.id).name).Str();
    EXPECT_EQ(person.Read("join/clans/0/terms"), invitation);
    return invitation;
  }
  // Goes by the group id that the client holds, so it needs a client that is already in a clan.
  // Checks call it anew each time and thus see the server's state after the latest change.
  server::Group OwnClan() { return server::GetGroup(realm, GuildModule::GroupID()); }
  void Admit(int player) {
    OnServer([&] {
      server::Group clan = OwnClan();
      server::Admit(realm, clan, player);
    });
  }
  // Asks over the asker's own game connection, so the server's rules apply as they do to a real
  // request. The whole answer is returned because tests expect refusals as well as code 0.
  static Heard AskFor(SecondPlayer& asker, int item, int count) {
    ws::HelpRequestInitiateReq request;
    request.mutable_initiateitem()->set_itemid(item);
    request.set_requestcnt(count);
    return asker.game.Ask("help.request.initiate", request);
  }
  // The tests also count on this being the first of the goods in the help dialog: they tap
  // goods/0/cell and then look at the stock of this crop.
  static int Crop() { return HelpItemDialog::Candidates(12, StashType::Crop).at(0); }
};

TEST_F(ClanTest, APlayerFindsAClanJoinsItAndLeaves) {
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  ASSERT_TRUE(Taps({"UserHomeDialog/clanBtn"}));
  EXPECT_TRUE(person.Sees("CommunityHomeDialog/join"));
  person.PressBack();
  person.PressBack();
  person.Wait(1);
  ASSERT_TRUE(Taps({"chatBtn", "clanTab", "clan/joinBtn"}));
  Album::Add("clan-join");
  EXPECT_EQ(GuildModule::GetSelfLocalGroupRole(), 0u);
  ASSERT_TRUE(Taps({"searchTab"}));
  ASSERT_TRUE(person.Type("searchInput", "Maple"));
  ASSERT_TRUE(Taps({"searchBtn", "search/clans/0/cell"}));
  Album::Add("clan-preview");
  // Measured while the preview is still open, because the tap below leads on to the clan's home.
  // The quit button there must not lie under the same finger, or a double tap would join and leave
  // at once.
  const Rect join = Box::Of(person.Find("GuildCheckOutGuildDialog/joinBtn"))->OnScreen();
  ASSERT_TRUE(Taps({"GuildCheckOutGuildDialog/joinBtn"}));
  EXPECT_EQ(person.Read("home/card/nameText"), "Maple-Kitchen");
  EXPECT_FALSE(join.Overlaps(Box::Of(person.Find("home/quitClan"))->OnScreen()))
      << "a second tap would mean the opposite";
  EXPECT_FALSE(person.Sees("home/editBtn"));
  Album::Add("clan-home");
  // Cleaning a name that is already clean must change nothing. The ids are walked from 1 to the
  // first that isn't found, so they have to be without gaps.
  for (int id = 1; const auto clan = server::FindGroup(realm, id); ++id)
    EXPECT_EQ(CleanName(clan->name), clan->name) << "neighbours keep to it, too";

  // Asked twice, once as a member and once after leaving, since the clan league may be listed only
  // for somebody who is in a clan.
  const auto listsClanLeague = [] {
    return std::ranges::count(LeagueMatches().GetShowLeagueMatchType(), int(LeagueMatchType::LaborUnion)) > 0;
  };
  EXPECT_TRUE(listsClanLeague());

  Run::Get<SettingsStore>().SetInt(std::to_string(int(TaskType::JoinGuild)), 1);  // it is another day
  ASSERT_TRUE(Taps({"CommunityHomeDialog/CloseButton", "chatBtn", "clanTab", "clanBtn"}));
  ASSERT_TRUE(Taps({"quitClan", "TextTipDialog/sureBtn"}));
  EXPECT_TRUE(person.Sees("join"));
  EXPECT_TRUE(Lists("join", "Maple-Kitchen")) << "they may change their mind";
  // Exactly one, so a task that is missing after the clan is left fails as well as one that is
  // listed twice.
  EXPECT_EQ(std::ranges::count(GameManager::TaskModule().TaskConditionInfos, TaskType::JoinGuild, TypeOf), 1);
  EXPECT_TRUE(server::GroupsOf(realm, ServerPlayer().id).empty());
  EXPECT_FALSE(listsClanLeague());
}

TEST_F(ClanTest, AFriendsNewClanIsListedAndFoundAsItsNameWasTyped) {
  // The window is opened and closed once before the clan exists. A list that is merely kept from
  // this first visit would lack the new clan below.
  ASSERT_TRUE(Taps({"chatBtn", "clanTab", "clan/joinBtn", "CommunityHomeDialog/CloseButton"}));
  SecondPlayer anna(test.server, 12);
  OnServer([&] { server::GiveItems(realm.GetPlayer(anna.id), {{kDiamondKey, 100}}); });
  sdk::CreateGroupReq wish;
  wish.mutable_groupinfo()->set_groupname("TwoTiredFarmers");
  wish.mutable_groupinfo()->set_grouptype(int(GroupType::Clan));
  ASSERT_EQ(anna.social.Ask("group.create", wish).code, 0);

  ASSERT_TRUE(Taps({"chatBtn", "clanTab", "clan/joinBtn"}));
  EXPECT_TRUE(Lists("join", "TwoTiredFarmers"));
  ASSERT_TRUE(Taps({"searchTab", "searchInput"}));
  // The field isn't tapped again between the two, so after Enter it has to stay ready and replace
  // its text. Otherwise the second search would be for "nobodytwo tired Farmers!". Spaces,
  // capitals and the exclamation mark must not keep "two tired Farmers!" from finding
  // TwoTiredFarmers.
  for (const char* typed : {"nobody", "two tired Farmers!"}) {  // one search after the other, by keys alone
    Run::Get<Input>().Push(InputEvent::Type(typed));
    Run::Get<Input>().Push(InputEvent::Press(Key::Enter, true));
    person.Wait(0.8);
  }
  EXPECT_TRUE(Lists("search", "TwoTiredFarmers"));
}

TEST_F(ClanTest, AMissedInvitationWaitsWhereClansAreJoined) {
  FindInvitation();
  ASSERT_TRUE(Taps({"join/clans/0/cell", "CommonMsgDialog/positiveBtn"}));
  EXPECT_TRUE(GuildModule::IsInClan());
  EXPECT_EQ(GameManager::GuildModule().Unread().GuildCount, 0);
}

TEST_F(ClanTest, AnInvitationThatIsRefusedIsGoneFromTheListAtOnce) {
  const std::string invitation = FindInvitation();
  ASSERT_TRUE(Taps({"join/clans/0/cell", "CommonMsgDialog/negativeBtn"}));
  // Compared with the old text instead of asking for an empty list, since another clan may have
  // moved up to row 0.
  EXPECT_NE(person.Read("join/clans/0/terms"), invitation);
  EXPECT_EQ(GameManager::GuildModule().Unread().GuildCount, 0);
}

TEST_F(ClanTest, WhoeverIsAcceptedHearsOfItWhateverTheyDo) {
  std::string said;
  // Each tip overwrites the one before, so the message must be the last tip heard, not just one of
  // them. The string is declared before the subscription and therefore outlives it.
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message.Str(); });
  JoinClan();
  EXPECT_EQ(said, LanguageHelper::Text("guild_toast_tip_guild_join_success").Str());
}

TEST_F(ClanTest, WhoeverAsksAgainIsAnnouncedAgainAndHearsOfARejection) {
  SecondPlayer anna(test.server, 12);
  OnServer([&] { server::GiveItems(realm.GetPlayer(anna.id), {{kDiamondKey, 100}}); });
  sdk::CreateGroupReq wish;
  wish.mutable_groupinfo()->set_groupname("TwoTiredFarmers");
  wish.mutable_groupinfo()->set_grouptype(int(GroupType::Clan));
  // With this rule a wish to join becomes an application that waits for an answer, which is what
  // is announced and rejected below.
  wish.mutable_groupinfo()->set_needverification(int(GuildCompetenceType::ApplicationRequired));
  const std::string clan =
      anna.social.Ask("group.create", wish).As<sdk::CreateGroupResp>().groupinfo().groupid();
  // The second round asks again while the first application is still unanswered. The pushes are
  // cleared in each round, so the count of 1 means one new announcement and not a leftover.
  for (int time = 0; time < 2; ++time) {
    anna.social.Pushes().clear();
    SocialController::Instance().group.JoinGroup(clan, "");
    person.Wait(1);
    EXPECT_EQ(anna.social.Pushes<sdk::TipsComm>("group.notification").size(), 1u);
  }

  std::string said;
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message.Str(); });
  EXPECT_EQ(anna.social
                .Ask("group.application.response",
                     sdk::GroupApplicationResponseReq({.groupid = clan,
                                                       .fromuserid = std::to_string(ServerPlayer().id),
                                                       .handleresult = Constant::RejectApplication}))
                .code,
            0);
  person.Wait(1);
  EXPECT_EQ(said, LanguageHelper::Format("guild_request_rejected", "TwoTiredFarmers").Str());
}

TEST_F(ClanTest, AFounderPaysOnceAcceptsPromotesAndHandsOver) {
  FillInClan();
  const int gems = Count(kDiamondKey);
  ASSERT_TRUE(Taps({"avatarBtn", "avatars/3/cell"}));
  Album::Add("clan-emblems");
  ASSERT_TRUE(Taps({"GuildAvatarEditDialog/sureBtn", "ruleBtn"}));
  Album::Add("clan-found");
  ASSERT_TRUE(Taps({"submitBtn"}));
  EXPECT_EQ(OwnClan().name, "TeaParty");
  EXPECT_EQ(OwnClan().emblem, "60704");
  EXPECT_EQ(Count(kDiamondKey), gems - 10);

  SecondPlayer anna(test.server, 12);
  anna.social.Ask("group.join", sdk::JoinGroupReq({.groupid = GuildModule::GroupID()}));
  person.Wait(0.5);
  EXPECT_TRUE(person.Sees("requestPoint/redCount"));
  ASSERT_TRUE(Taps({"requestsTab"}));
  Album::Add("clan-applications");
  for (const bool isRefused : {true, false}) {
    auto& refused = test.server.social.refused;
    // Both branches of the conditional must have the same type. clear() returns void, so the
    // assignment is cast to void as well.
    isRefused ? void(refused["group.application.response"] = Constant::Error_400) : refused.clear();
    // The answer takes 0.5 seconds and the look at the list comes after 0.2, so the row has to go
    // before the server has spoken. Two seconds later it is back if the server refused, and stays
    // away if it agreed. The refusal comes first because the same application is needed for the
    // second round.
    test.web.faults.delay = 0.5;
    ASSERT_TRUE(person.Tap("applications/0/agreeBtn"));
    person.Wait(0.2);
    EXPECT_FALSE(person.Sees("applications/0")) << "they have an answer";
    test.web.faults = {};
    person.Wait(2);
    EXPECT_EQ(bool(person.Sees("applications/0")), isRefused);
  }
  // Member 1 is Anna, who joined after the founder. Role 1 makes her a manager, and role 0 below
  // hands her the clan, which alone asks for a confirmation.
  ASSERT_TRUE(Taps({"clanTab", "memberList/1/cell", "manageBtn", "roles/1/cell"}));
  Album::Add("clan-manage");
  ASSERT_TRUE(Taps({"saveBtn"}));
  EXPECT_EQ(OwnClan().RoleOf(anna.id), GroupRoleType::GroupManager);
  ASSERT_TRUE(Taps({"memberList/1/cell", "manageBtn", "roles/0/cell", "saveBtn", "TextTipDialog/sureBtn"}));
  EXPECT_EQ(OwnClan().owner, anna.id);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ClanTest, ApplicationsAreAnnouncedAndEachApplicantHasALevel) {
  FillInClan();
  // The tap on ruleBtn has to come before the form is sent. It makes the new clan take
  // applications, so that group.join leaves a row to be answered instead of a member.
  ASSERT_TRUE(Taps({"ruleBtn", "submitBtn"}));
  SecondPlayer anna(test.server, 12), ben(test.server, 12), cara(test.server, 12);
  const sdk::JoinGroupReq application({.groupid = GuildModule::GroupID()});
  person.Wait(1);
  // Founding may leave news of its own, so the badge is compared with this number plus one and not
  // with a fixed 1.
  const int before = GameManager::GuildModule().Unread().Sum();
  anna.social.Ask("group.join", application);
  person.Wait(1);
  EXPECT_EQ(person.Read("PlayerUI/chatBtn/redCount"), std::to_string(before + 1))
      << "the way there begins at home";
  Run::Get<GameManager>().ReShowSplash();
  // First the old scene has to be gone. Without this wait, PlayToHome might be content with the
  // home that is still loaded, and nothing would have been signed in anew.
  ASSERT_TRUE(test.PlayUntil([] { return !Run::Get<Situation>().isMainSceneLoaded; }));
  ASSERT_TRUE(test.PlayToHome());
  person.Wait(1);
  EXPECT_EQ(person.Read("PlayerUI/chatBtn/redCount"), std::to_string(before + 1))
      << "also after a new sign-in";
  Album::Add("clan-news-home");
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_TRUE(person.Sees("clanTab/dot/redCount"));
  EXPECT_TRUE(person.Sees("clanBtn/requestPoint/redCount"));
  Album::Add("clan-news-chat");

  ASSERT_TRUE(Taps({"clanBtn", "requestsTab"}));
  EXPECT_EQ(GameManager::GuildModule().Unread().Sum(), 0) << "the news has been seen";
  // These two apply while the list is open. Their rows have to appear in it, but without a red
  // point, unlike Anna's application, which came while the player was elsewhere.
  ben.social.Ask("group.join", application);
  cara.social.Ask("group.join", application);
  person.Wait(1);
  for (int row = 0; row < 3; ++row)
    EXPECT_EQ(person.Read(fmt::format("applications/{}/levelText", row)), "12");
  EXPECT_FALSE(person.Sees("requestPoint/redCount")) << "they are being looked at";

  // Ben is taken into another clan while his row still stands here. Agreeing to row 1, the second
  // of the three who applied, must then not make him a member, and row 2 must stay where it is.
  server::Group other = *server::FindGroup(realm, 1);
  OnServer([&] { server::Admit(realm, other, ben.id); });
  ASSERT_TRUE(Taps({"applications/1/agreeBtn"}));
  EXPECT_FALSE(OwnClan().Has(ben.id));
  EXPECT_TRUE(person.Sees("applications/2"));
}

TEST_F(ClanTest, AFounderFindsTheWayToInviteAFriendInTheClansWindow) {
  // Both become friends of the player, but only Ben is free to be invited, since Anna owns a clan
  // of her own.
  SecondPlayer ben(test.server, 12), anna(test.server, 12);
  OnServer([&] {
    server::Group other = server::NewGroup(realm, GroupType::Clan);
    server::AddMember(realm, other, anna.id, GroupRoleType::GroupOwner);
    for (const int friendly : {ben.id, anna.id}) server::Befriend(realm, ServerPlayer().id, friendly);
  });
  FillInClan();
  ASSERT_TRUE(Taps({"submitBtn"}));
  Album::Add("clan-founded");
  ASSERT_TRUE(Taps({"CommunityHomeDialog/inviteBtn"}));
  Album::Add("clan-whom-to-invite");
  std::vector<std::string> buttons;
  // The order of the friends isn't relied on. The loop collects whichever rows offer a button, and
  // the test goes on with the only one.
  for (int row = 0; row < 3; ++row)
    if (const auto button = fmt::format("friends/rows/{}/inviteBtn", row); person.Sees(button))
      buttons.push_back(button);
  ASSERT_EQ(buttons.size(), 1u) << "the guide is in no clan, and Anna in another";
  // The row's path is cut out of the button's: "friends/rows/1/inviteBtn" loses what follows the
  // last slash and becomes "friends/rows/1/visitBtn".
  EXPECT_TRUE(person.Sees(buttons[0].substr(0, buttons[0].rfind('/')) + "/visitBtn"));
  ASSERT_TRUE(Taps({buttons[0]}));
  // The set holds the id of the one who was invited. The button stays in its place but takes no
  // second tap.
  EXPECT_TRUE(OwnClan().inviters.contains(ben.id));
  EXPECT_FALSE(person.Find(buttons[0])->Get<Button>()->interactable);
}

TEST_F(ClanTest, ANewClanHasNoApplicationsOfTheOneBefore) {
  FillInClan();
  ASSERT_TRUE(Taps({"ruleBtn", "submitBtn"}));
  SecondPlayer anna(test.server, 12);
  // Kept as a copy, because GroupID() changes with the new clan. The ASSERT_NE below makes sure
  // that there really is another clan before its red points are judged.
  const std::string before = GuildModule::GroupID();
  anna.social.Ask("group.join", sdk::JoinGroupReq({.groupid = before}));
  person.Wait(1);
  EXPECT_EQ(GameManager::GuildModule().GetGuildApplicationRedPoint(), 1);
  OnServer([&] { server::GiveItems(ServerPlayer(), {{kDiamondKey, 100}}); });
  ASSERT_TRUE(Taps({"quitClan", "TextTipDialog/sureBtn", "join/createBtn"}));
  ASSERT_TRUE(person.Type("CreateCommunityDialog/nameInput", "Coffee Party!"));
  ASSERT_TRUE(Taps({"submitBtn"}));
  ASSERT_TRUE(GuildModule::IsInClan());
  ASSERT_NE(GuildModule::GroupID(), before);
  EXPECT_EQ(GameManager::GuildModule().GetGuildApplicationRedPoint(), 0);
  EXPECT_FALSE(person.Sees("requestPoint/redCount"));
}

TEST_F(ClanTest, AQuickTapForTheNextApplicantAcceptsNobodyElse) {
  FillInClan();
  ASSERT_TRUE(Taps({"ruleBtn", "submitBtn"}));
  SecondPlayer anna(test.server, 12), ben(test.server, 12), cara(test.server, 12);
  for (SecondPlayer* one : {&anna, &ben, &cara})
    one->social.Ask("group.join", sdk::JoinGroupReq({.groupid = GuildModule::GroupID()}));
  person.Wait(0.5);
  ASSERT_TRUE(Taps({"requestsTab"}));
  // The place of the second button is noted before the first row is answered, as a finger would
  // aim that is already on its way.
  const Vec2 next = Box::Of(person.Find("applications/1/agreeBtn"))->OnScreen().Center();
  ASSERT_TRUE(person.Tap("applications/0/agreeBtn"));
  person.Wait(0.2);
  // The first tap accepts Ben, which makes three members with the founder and Anna. The second
  // falls on the place he left. If the rows moved up, it would hit Cara and the count would be 4.
  for (int tap = 0; tap < 2; ++tap) {
    person.TapAt(next);
    person.Wait(1);
    EXPECT_EQ(OwnClan().members.size(), 3u) << "the next one stays there, and leaves an empty place";
  }
  EXPECT_TRUE(person.Sees("applications/2/agreeBtn")) << "the last one keeps its place, too";
}

TEST_F(ClanTest, AClansNameMayBeginWithItsFoundersButIsAnother) {
  FillInClan();
  auto* field = person.Find("CreateCommunityDialog/nameInput")->Get<InputField>();
  const std::string own = FriendsDataManager::MyInfo().nickname();
  // The founder's own name is cleared when the editing ends, but a longer one that begins with it
  // stays. The empty text is spelled std::string() because both pairs need the same type to stand
  // in one list.
  for (const auto& [typed, left] :
       {std::pair(own + "s-Farm", own + "s-Farm"), std::pair(own, std::string())}) {
    field->Focus();
    field->SelectAll();
    // Typed letter by letter, so that on the way to the longer name the field holds exactly the
    // founder's own for a moment. A check at each key would clear it there; it may come only when
    // the field loses the focus.
    for (const char letter : typed) {
      Run::Get<Input>().Push(InputEvent::Type(std::string(1, letter)));
      person.Wait(0.05);
    }
    field->Unfocus();
    EXPECT_EQ(field->text, left);
  }
}

TEST_F(ClanTest, AFoundersNameIsRefusedToAQuickTapAndForgottenWithTheWindow) {
  FillInClan();
  Object* dialog = person.Find("CreateCommunityDialog");
  auto* field = person.Find("CreateCommunityDialog/nameInput")->Get<InputField>();
  const auto typeOwnName = [&] {
    field->SelectAll();
    field->Focus();
    person.Wait(0.05);
    Run::Get<Input>().Push(InputEvent::Type(FriendsDataManager::MyInfo().nickname()));
    person.Wait(0.05);
  };
  typeOwnName();
  // Both within one frame: the button is tapped before the typing has ended.
  const Vec2 button = Box::Of(person.Find("CreateCommunityDialog/submitBtn"))->OnScreen().Center();
  for (const bool down : {true, false}) Run::Get<Input>().Push(InputEvent::Mouse(button, down));
  person.Wait(1);
  // The tap on the button also ends the typing, so the name must be turned down before the form
  // goes out: there is no clan, and the field is empty again.
  EXPECT_EQ(GuildModule::GroupID(), "");
  EXPECT_EQ(field->text, "");

  // The window is destroyed while the field is still being edited. No expectation follows; the
  // test is that this passes without a crash. Neither dialog nor field may be used afterwards.
  typeOwnName();
  dialog->DestroyNow();
}

TEST_F(ClanTest, ARefusedFoundingCostsNothingAndKeepsTheForm) {
  FillInClan();
  const int gems = Count(kDiamondKey);
  test.server.social.refused["group.create"] = NetWorkErrorCode::StateError;
  ASSERT_TRUE(Taps({"submitBtn"}));
  EXPECT_TRUE(person.Sees("CreateCommunityDialog"));
  EXPECT_EQ(Count(kDiamondKey), gems);
}

TEST_F(ClanTest, TheClanIsToldOfARequestForHelpOnceItIsGranted) {
  JoinClan();
  OpenClanChat();
  test.critic.Expect("friend.help.launch");
  // Refused first and granted second, with the same kind of order. The messages are counted anew
  // in each round, so the clan may hear of the call only in the second.
  for (const bool isRefused : {true, false}) {
    isRefused ? void(test.server.game.refused["friend.help.launch"] = NetWorkErrorCode::StateError)
              : test.server.game.refused.clear();
    const int64_t order = GameManager::OrderManager().GetOrderList(OrderType::Plane).at(0)->orderid();
    const int told = Messages().Count();
    GameManager::OrderHelpModule().SendAskFriendHelpOrder(order, 0, OrderType::Plane);
    person.Wait(2);
    EXPECT_EQ(Messages().Count() > told, !isRefused);
  }
}

TEST_F(ClanTest, OfOnePersonsCallsForHelpTheLastIsShown) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  const auto call = [&](int who) {
    OnServer([&] {
      const ws::CustomMsg plea({.customtype = ws::CustomType_Order_Help});
      server::PostToGroup(realm, who, OwnClan(), plea.SerializeAsString(), sdk::Custom);
    });
  };
  // Gives the senders of the help calls in the order of the rows and leaves out other messages,
  // such as those about members who join.
  const auto callers = [this] {
    std::vector<int> ids;
    for (const ChatContentData& item : Messages().Data())
      if (ChatList::KindFor(item) == ChatList::OrderHelp) ids.push_back(std::stoi(item.message.sendID));
    return ids;
  };
  const int me = ServerPlayer().id;
  // Changes a plane order directly on the server and tells the player of it. The search goes by
  // the order's type and yields its id as the key; the player must have such an order, as the
  // result is used unchecked.
  const auto needHelp = [&](int who, OrderCommonState state) {
    OnServer([&] {
      server::Player& player = realm.GetPlayer(who);
      const auto& orders = player.Get<server::Orders>().all;
      const auto plane =
          std::ranges::find(orders, OrderType::Plane, [](const auto& row) { return row.second.type; });
      server::Order& order = server::EditOrder(player, plane->first);
      order.state = state;
      server::TellOrder(player, order);
    });
  };
  OnServer([&] { server::Befriend(realm, anna.id, me); });
  for (const int who : {me, anna.id}) needHelp(who, OrderCommonState::RequestedHelp);
  // Anna, the player and Anna again call, and only each one's last call counts, so the rows read
  // player, Anna. When the player calls once more below, they read Anna, player.
  for (const int who : {anna.id, me, anna.id}) call(who);
  person.Wait(1);
  OpenClanChat();
  person.Wait(1);
  EXPECT_EQ(callers(), std::vector({me, anna.id}));
  Album::Add("clan-calls");
  call(me);
  person.Wait(1);
  EXPECT_EQ(callers(), std::vector({anna.id, me}));
  // Anna's order no longer asks for help, but her row stays as long as the chat is open. Only
  // leaving for the friends' page and coming back drops it.
  needHelp(anna.id, OrderCommonState::Idle);
  person.Wait(4);
  EXPECT_EQ(callers(), std::vector({anna.id, me})) << "no row moves under the finger";
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  OpenClanChat();
  person.Wait(1);
  EXPECT_EQ(callers(), std::vector({me})) << "somebody has helped her";
}

TEST_F(ClanTest, GoodsThatAreBoughtForAMemberReachThem) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  OnServer([&] {
    server::GiveItems(ServerPlayer(), {{kDiamondKey, 100}});
    // Takes away the whole stock of the crop, so that the gift has to be bought. What is bought
    // goes on to Anna at once: the player's count stays 0 while hers grows by one.
    server::PayItems(ServerPlayer(), {{Crop(), server::CountItem(ServerPlayer(), Crop())}});
  });
  ASSERT_EQ(AskFor(anna, Crop(), 1).code, 0);
  const int hers = server::CountItem(anna.player, Crop()), gems = Count(kDiamondKey);
  OpenClanChat();
  person.Wait(1);
  EXPECT_TRUE(person.Find("giveBtn")->Get<Button>()->grey) << "a tap tells what is missing";
  TapLast(&ChatContentIProductHelp::giveBtn);
  ASSERT_TRUE(Taps({"OrderMaterialPopup/buy"}));
  EXPECT_LT(Count(kDiamondKey), gems);
  EXPECT_EQ(Count(Crop()), 0);
  EXPECT_EQ(server::CountItem(anna.player, Crop()), hers + 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ClanTest, GoodsAreGivenToAMemberForCoins) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  // Asked before she is admitted, and refused for that. Below, 99 pieces are too many and diamond
  // keys can't be asked for, so only the request for 2 goes through.
  EXPECT_NE(AskFor(anna, Crop(), 1).code, 0) << "she is in no clan";
  Admit(anna.id);
  OnServer([&] { server::GiveItems(ServerPlayer(), {{Crop(), 5}}); });
  EXPECT_NE(AskFor(anna, Crop(), 99).code, 0);
  EXPECT_NE(AskFor(anna, kDiamondKey, 1).code, 0);
  ASSERT_EQ(AskFor(anna, Crop(), 2).code, 0);
  // She tries to give to her own request. The id counts on the server numbering granted requests
  // from 1.
  ws::HelpClickReq own;
  own.mutable_helpinitiate()->set_helpid("1");
  EXPECT_NE(anna.game.Ask("help.click", own).code, 0);

  OnServer([&] { server::Befriend(realm, anna.id, ServerPlayer().id); });
  const int held = Count(Crop()), hers = server::CountItem(anna.player, Crop()), coins = Count(kCoinKey);
  OpenClanChat();
  person.Wait(1);
  Album::Add("clan-chat");
  // Three taps for a request of two: the third must take nothing, so the stock falls by 2 and not
  // by 3.
  for (int taps = 0; taps < 3; ++taps) TapLast(&ChatContentIProductHelp::giveBtn);
  EXPECT_EQ(Count(Crop()), held - 2);
  EXPECT_EQ(server::CountItem(anna.player, Crop()), hers + 2);
  EXPECT_GT(Count(kCoinKey), coins);
  EXPECT_EQ(server::IntimacyOf(realm, anna.id, ServerPlayer().id), 0) << "that was hardly any work";
  EXPECT_FALSE(GameManager::GuildModule().HelpData().reqitemlimit().contains(Crop()))
      << "the same goods don't come back for coins";
  ASSERT_TRUE(Taps({"helpItemBtn", "goods/0/cell"}));
  Album::Add("clan-ask-given");
  EXPECT_TRUE(person.Find("goods/0/cell")->Get<Button>()->grey);
  EXPECT_FALSE(person.Find("goods/1/cell")->Get<Button>()->grey);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text("clan_help_given_today").Str());
  person.PressBack();
  person.Wait(1);

  // A request that lapses while the chat is open takes no more, and is gone when it opens again.
  ASSERT_EQ(AskFor(anna, Crop(), 1).code, 0);
  person.Wait(1);
  const int messages = Messages().Count();
  // Nine hours are enough for the request to lapse. The row still stands there and is tapped, but
  // the stock stays at held - 2.
  test.clock.Sleep(9 * 3600);
  Messages().Refresh();
  TapLast(&ChatContentIProductHelp::giveBtn);
  EXPECT_EQ(Count(Crop()), held - 2);
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  OpenClanChat();
  EXPECT_LT(Messages().Count(), messages);
  EXPECT_EQ(Differences(), "");

  test.clock.Sleep(24 * 3600);
  person.Wait(1);
  EXPECT_TRUE(GameManager::GuildModule().HelpData().reqitemlimit().contains(Crop())) << "on the next day";
}

TEST_F(ClanTest, WhileTheClansRestTheirWindowSaysWhenOrdersFillTheChestAgain) {
  JoinClan();
  // Goes on in steps of half a day until the league stops scoring, at most 14 of them, so that the
  // test ends even if no rest ever comes. The short wait lets the client catch up with the clock.
  for (int hours = 0; GuildLeagueModule::IsScoring() && hours < 7 * 24; hours += 12) {
    test.clock.Sleep(12 * 3600);
    person.Wait(1);
  }
  CommunityHomeDialog::ShowDialog(GuildHomePanelType::GuildPanel);
  person.Wait(1.5);
  Album::Add("clan-rests");
  EXPECT_TRUE(person.Read("chestText").starts_with("The next season begins in ")) << person.Read("chestText");
  // The window stays open over the day that passes, so its text has to change by itself.
  test.clock.Sleep(24 * 3600);
  person.Wait(3);
  EXPECT_EQ(person.Read("chestText"), LanguageHelper::Text("clan_tonight").Str());
}

TEST_F(ClanTest, ANewMemberFindsWhatIsStillAskedForAndNothingElseThatWasSaid) {
  SecondPlayer anna(test.server, 12);
  OnServer([&] {
    server::Group clan = *server::FindGroup(realm, 1);
    server::Admit(realm, clan, anna.id);
    server::GiveItems(ServerPlayer(), {{Crop(), 5}});
    server::PostToGroup(realm, anna.id, clan, "Between us!");
  });
  ASSERT_EQ(AskFor(anna, Crop(), 2).code, 0);
  // One message lies before the request and one after it, so neither a cut by time nor one by
  // number could hide both and still show the request.
  OnServer([&] { server::PostToGroup(realm, anna.id, *server::FindGroup(realm, 1), "This, too!"); });
  JoinClan();
  person.Wait(1);
  OpenClanChat();
  person.Wait(1);
  Album::Add("clan-new-member");
  int requests = 0;
  for (const ChatContentData& row : Messages().Data()) {
    // The comparison counts as 1 or 0, so this adds up the rows that carry a request.
    requests += row.HelpRequest() != nullptr;
    EXPECT_NE(row.message.content, "Between us!");
    EXPECT_NE(row.message.content, "This, too!");
  }
  EXPECT_EQ(requests, 1);
}

TEST_F(ClanTest, WhoeverLeavesIsGivenNothingMore) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  OnServer([&] { server::GiveItems(ServerPlayer(), {{Crop(), 5}}); });
  ASSERT_EQ(AskFor(anna, Crop(), 3).code, 0);
  OpenClanChat();
  person.Wait(1);
  // The row is remembered by number, since news of her leaving may come in below it and the last
  // row would then be another. Three pieces were asked for and one is given, so only her leaving
  // can stop the second gift.
  const int request = Messages().Count() - 1, held = Count(Crop());
  const auto give = [&] {
    const auto* card = Messages().Row(request)->Get<ChatContentIProductHelp>();
    person.TapAt(card->giveBtn->GetBox().OnScreen().Center());
    person.Wait(1);
  };
  give();
  EXPECT_EQ(Count(Crop()), held - 1);
  ASSERT_EQ(anna.social.Ask("group.quit", sdk::QuitGroupReq({.groupid = GuildModule::GroupID()})).code, 0);
  person.Wait(1);
  Album::Add("clan-left");
  give();
  EXPECT_EQ(Count(Crop()), held - 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ClanTest, EveryTapGivesThoughTheLineIsSlowAndARefusedGiftComesBack) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  OnServer([&] { server::GiveItems(ServerPlayer(), {{Crop(), 9}}); });
  ASSERT_EQ(AskFor(anna, Crop(), 4).code, 0);
  const int held = Count(Crop()), hers = server::CountItem(anna.player, Crop());
  OpenClanChat();
  person.Wait(1);
  test.web.faults.delay = 1.5;
  // Answers take 1.5 seconds, yet the card must count at once: 1/4, 2/4, 3/4, 4/4, and 4/4 again
  // for the last two taps. The player's stock falls by 4 before the line is quick again, and
  // Anna's count is read only after the answers are in.
  for (int taps = 0; taps < 6; ++taps) {
    TapLast(&ChatContentIProductHelp::giveBtn);
    EXPECT_EQ(person.Read("sliderText"), fmt::format("{}/4", std::min(taps + 1, 4)));
  }
  EXPECT_EQ(Count(Crop()), held - 4);
  test.web.faults.delay = 0;
  person.Wait(3);
  EXPECT_EQ(server::CountItem(anna.player, Crop()), hers + 4);

  ASSERT_EQ(AskFor(anna, Crop(), 3).code, 0);
  person.Wait(1);
  const auto* asked = Messages().Row(Messages().Count() - 1)->Get<ChatContentIProductHelp>();
  // One long touch gives all three pieces. With the four from before, that makes 7 of the stock.
  person.HoldAt(asked->giveBtn->GetBox().OnScreen().Center(), 2);
  EXPECT_EQ(Count(Crop()), held - 7) << "a finger that stays gives on";

  ASSERT_EQ(AskFor(anna, Crop(), 1).code, 0);
  person.Wait(1);
  // The server now refuses the gift. The piece has to return to the stock, which stays at held -
  // 7, and the card has to go back to 0/1.
  test.server.game.refused["help.click"] = NetWorkErrorCode::StateError;
  TapLast(&ChatContentIProductHelp::giveBtn);
  person.Wait(2);
  EXPECT_EQ(Count(Crop()), held - 7);
  const auto* card = Messages().Row(Messages().Count() - 1)->Get<ChatContentIProductHelp>();
  EXPECT_EQ(card->sliderText->text.Str(), "0/1");
  EXPECT_EQ(Differences(), "");
}

TEST_F(ClanTest, AFingerThatStaysGivesWhatThereIsAndBuysNothing) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  OnServer([&] {
    // Leaves exactly 3 pieces for a request of 5. The finger stays longer than they last, and the
    // offer to buy must not open, though a single tap with an empty stock does open it.
    server::PayItems(ServerPlayer(), {{Crop(), server::CountItem(ServerPlayer(), Crop()) - 3}});
  });
  ASSERT_EQ(AskFor(anna, Crop(), 5).code, 0);
  OpenClanChat();
  person.Wait(1);
  ASSERT_EQ(Count(Crop()), 3);
  const auto* asked = Messages().Row(Messages().Count() - 1)->Get<ChatContentIProductHelp>();
  person.HoldAt(asked->giveBtn->GetBox().OnScreen().Center(), 2);
  person.Wait(0.5);
  EXPECT_EQ(Count(Crop()), 0);
  EXPECT_FALSE(person.Sees("OrderMaterialPopup"));
}

// By then the request has lapsed, and there are others.
TEST_F(ClanTest, AGiftOutOfATunnelArrivesOnTheNextDay) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  OnServer([&] { server::GiveItems(ServerPlayer(), {{Crop(), 9}}); });
  ASSERT_EQ(AskFor(anna, Crop(), 1).code, 0);
  const int hers = server::CountItem(anna.player, Crop());
  OpenClanChat();
  person.Wait(1);
  // The gift is tapped while the line is deaf, and the line stays so until a day has passed and
  // Anna has a new request. Cutting it makes the client connect anew. Her count must grow by
  // exactly 1: the gift is neither lost nor given twice.
  test.web.faults.deaf = true;
  TapLast(&ChatContentIProductHelp::giveBtn);
  test.clock.Step(25 * 3600);
  ASSERT_EQ(AskFor(anna, Crop(), 1).code, 0);
  test.web.faults.deaf = false;
  test.web.Cut();
  person.Wait(5);
  EXPECT_EQ(server::CountItem(anna.player, Crop()), hers + 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ClanTest, LapsedRequestsDoNotHideWhatWasSaidBefore) {
  JoinClan();
  OnServer([&] {
    const server::Group clan = OwnClan();
    server::PostToGroup(realm, clan.owner, clan, "Good morning!");
    ws::CustomMsg card({.customtype = ws::CustomType_Group_Help});
    // Expired a second ago, so these cards have lapsed before they are posted. As many follow as
    // fit on one page, so the newest page has nothing to show, and the chat must reach further
    // back for the greeting.
    card.mutable_helpinitiate()->set_expiretime(server::Now() - 1);
    for (int i = 0; i < ChatField::OnePageMsgCount; ++i)
      server::PostToGroup(realm, clan.owner, clan, card.SerializeAsString(), sdk::Custom);
  });
  OpenClanChat();
  ASSERT_GT(Messages().Count(), 0);
  EXPECT_EQ(Last().content, "Good morning!");
}

TEST_F(ClanTest, NeighboursAnswerRequestsAndTheWaitIsBoughtOff) {
  JoinClan();
  OnServer([&] { server::GiveItems(ServerPlayer(), {{kDiamondKey, 500}}); });
  OpenClanChat();
  const int held = Count(Crop()), gems = Count(kDiamondKey);
  // Three requests use up what may be asked for now. After that the dialog offers speedBtn, which
  // takes diamond keys and makes asking possible again.
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(Taps({"helpItemBtn", "goods/0/cell"}));
    if (i == 0) Album::Add("clan-ask");
    ASSERT_TRUE(Taps({"requestBtn"}));
  }
  Album::Add("clan-asked");
  EXPECT_FALSE(person.Sees("giveBtn")) << "nobody gives to themselves";
  EXPECT_FALSE(GameManager::GuildModule().MayAskForHelp());
  ASSERT_TRUE(Taps({"helpItemBtn", "speedBtn", "SlotExpansionDialog/ok"}));
  EXPECT_TRUE(GameManager::GuildModule().MayAskForHelp());
  EXPECT_LT(Count(kDiamondKey), gems);
  // Nobody in this test gives anything by hand, so the goods have to come from the neighbours,
  // within 45 seconds.
  EXPECT_TRUE(person.WaitUntil([&] { return Count(Crop()) > held; }, 45));
  EXPECT_EQ(Differences(), "");
}

TEST_F(ClanTest, AnOwnRequestSaysWhenAllHasCome) {
  JoinClan();
  SecondPlayer anna(test.server, 12);
  Admit(anna.id);
  OnServer([&] { server::GiveItems(anna.player, {{Crop(), 50}}); });
  OpenClanChat();
  ASSERT_TRUE(Taps({"helpItemBtn", "goods/0/cell", "requestBtn"}));
  person.Wait(1);
  EXPECT_EQ(person.Read("ownText"), LanguageHelper::Text("chat_help_own").Str());

  // Anna gives one piece after the other until the server says no. Her 50 pieces have to outlast
  // the request, so that it is the full request that ends the loop.
  ws::HelpClickReq gift;
  gift.mutable_helpinitiate()->set_helpid("1");
  while (anna.game.Ask("help.click", gift).code == 0) continue;
  person.Wait(1);
  Album::Add("clan-helped");
  EXPECT_EQ(person.Read("ownText"), LanguageHelper::Text("chat_help_complete").Str());

  // Once the player has looked away, it is out of the way of those that are still open.
  OnServer([&] { AskFor(anna, kEgg, 1); });
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  OpenClanChat();
  person.Wait(1);
  // Only Anna's request for eggs is left. The player's own has been filled, and it went when the
  // chat was opened again.
  EXPECT_EQ(
      std::ranges::count_if(Messages().Data(), [](const auto& row) { return row.HelpRequest() != nullptr; }),
      1);
}

TEST(ClanRulesTest, NamesAreCleanedEmblemsReadAndRolesOfferedByRank) {
  // The spaces, the @, the brackets and the wide comma go, while letters of other scripts and the
  // signs - _ . , ; stay.
  EXPECT_EQ(CleanName("a b@c-d_e.,;【茶】，"), "abc-d_e.,;茶");
  for (const char* name : {"विक्रम", "শ্রেয়া", "தமிழ்"}) EXPECT_EQ(CleanName(name), name);
  // The mark at the start and the one after the hyphen have no letter to stand on and are dropped;
  // the one after the a stays.
  EXPECT_EQ(CleanName("\u0301a\u0301-\u0301b"), "a\u0301-b") << "a mark belongs to a letter";
  // The text is read in pairs of digits from the right: 110608 gives 11, 06 and 08. The extra
  // parentheses keep the macro from splitting at the commas inside the braces.
  EXPECT_EQ(GuildAvatar::GetGuildAvatarIdAnalyze("110608"), (GuildAvatar{11, 6, 8}));
  // Text that is empty, no number or negative gives the default emblem instead of an error.
  for (const char* odd : {"", "tea", "-5"})
    EXPECT_EQ(GuildAvatar::GetGuildAvatarIdAnalyze(odd), GuildAvatar());
  // Rank 1 may offer its own rank too, which is how a clan is handed over, but rank 50 may offer
  // only the one below it.
  EXPECT_EQ(GuildEditMemberDialog::RolesOfferedBy(1), (std::vector{1, 50, 99}));
  EXPECT_EQ(GuildEditMemberDialog::RolesOfferedBy(50), std::vector{99});
}

}  // namespace
}  // namespace game
