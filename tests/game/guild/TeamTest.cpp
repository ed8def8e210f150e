/*
 * Follows teams through invitation, answer, chat, leaving and removal, with two or three players
 * on one server. The player acts through taps or TeamHandler, the others send requests straight to
 * the server, and OnServer changes the shared realm directly. Such changes reach the client as
 * messages, which is why a wait stands between a deed and its check. Results are read from the
 * client's TeamHandler, its windows and the server's groups. The two restart tests build their own
 * farms, since they need one folder to outlast a game.
 */
#include "engine/core/EventBus.h"
#include "engine/ui/Layout.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/social/VisitHomeModule.h"
#include "game/socialsdk/users/User.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/Directory.h"
#include "server/features/Gifts.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/game/guild/Clansman.h"

namespace game {
namespace {

struct TeamTest : Clansman {
  // The members are built before this body runs, so anna already has her id although she is
  // declared at the end.
  TeamTest() {
    OnServer([&] { server::Befriend(realm, anna.id, ServerPlayer().id); });
  }
  // Meant for a founder without other groups, as the first group found is taken for the new team.
  // If there is none, at() throws.
  server::Group TeamOf(SecondPlayer& founder, const char* name) {
    sdk::CreateGroupReq wish;
    wish.mutable_groupinfo()->set_groupname(name);
    wish.mutable_groupinfo()->set_grouptype(int(GroupType::Team));
    EXPECT_EQ(founder.social.Ask("group.create", wish).code, 0);
    return server::GroupsOf(realm, founder.id).at(0);
  }
  server::Group AnnasTeam() { return TeamOf(anna, "Early Birds"); }
  // Raises a question that no tap has called for, so it is up to the UI module whether to show it
  // at once or keep it for later.
  static void AskUnasked() {
    GameManager::UIModule().ShowModuleDialogOrCache(
        {"Question", [] { CommonMsgDialog::Ask(LanguageHelper::Text("team_leave_sure"), {}); }});
  }
  // A waiting question comes up once the chat panel has been opened and closed again. This goes
  // that way, checks that the question keeps out of the chat, and leaves it open and ready to be
  // answered.
  void OpenQuestion() {
    ASSERT_TRUE(Taps({"chatBtn"}));
    EXPECT_FALSE(person.WaitFor("CommonMsgDialog", 10)) << "nor one that is meant for the chat";
    ASSERT_TRUE(Taps({"SocializePanel/closeBtn"}));
    EXPECT_TRUE(person.WaitFor("CommonMsgDialog", 10));
    person.Wait(1);  // for a moment it takes no taps
  }
  static std::map<std::string, Rect> PlacesOfButtons() {
    // Pending layout has to be done first, or the rectangles could be those from before the last
    // change.
    engine::Run::Get<LayoutQueue>().Run();
    std::map<std::string, Rect> found;
    for (const auto& place : engine::Run::Get<TheUI>().Screen()->places)
      for (const Object* button : place->Children())
        if (button->Active()) found[button->name] = Box::Of(button)->OnScreen();
    return found;
  }

  // As a member of the derived class she is destroyed before the server in the base, to which she
  // is connected.
  SecondPlayer anna{test.server, 12};
};

TEST_F(TeamTest, AnInvitationIsAcceptedAndTheTeamSharedWithTheClan) {
  // The team is shared with the clan later on, so the player needs one.
  JoinClan();
  sdk::InviteUserToGroupReq invitation({.groupid = std::to_string(AnnasTeam().id)});
  invitation.add_inviteduseridlist(std::to_string(ServerPlayer().id));
  ASSERT_EQ(anna.social.Ask("group.invite.users", invitation).code, 0);
  EXPECT_FALSE(person.WaitFor("CommonMsgDialog", 10)) << "it catches no tap that is meant for the island";
  EXPECT_FALSE(person.Sees("teamBtn"));
  // Holds names and rectangles, so a button that is added, lost or shifted among these places
  // makes the later comparison fail.
  const std::map<std::string, Rect> before = PlacesOfButtons();
  OpenQuestion();
  Album::Add("team-question");
  ASSERT_TRUE(Taps({"CommonMsgDialog/positiveBtn"}));
  Album::Add("team-home");
  EXPECT_EQ(PlacesOfButtons(), before) << "a team that is known late moves nothing under the finger";
  ASSERT_TRUE(Taps({"teamBtn"}));
  ASSERT_TRUE(Write("Morning!"));
  EXPECT_EQ(Last().status, ChatConst::MsgStatusSendSuccess);

  ASSERT_TRUE(Taps({"hallBtn", "muteAll"}));
  EXPECT_FALSE(server::GroupsOf(realm, anna.id).at(0).isMuted) << "that is for its owner";
  ASSERT_TRUE(Taps({"shareBtn", "teamMembers/0/cell"}));
  Album::Add("team-player");
  ASSERT_TRUE(Taps({"PlayerInfoDialog/CloseButton", "TeamHallDialog/CloseButton"}));
  SocializePanel::Open(SocialPanelTabType::ClanPage);
  person.Wait(0.5);
  EXPECT_EQ(person.Read("teamName"), "Early Birds");
}

TEST_F(TeamTest, TheTeamsWindowAndTheChatPanelLeadToTheTeamsChat) {
  TeamHandler::CreateTeam();
  person.Wait(0.5);
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/teamHallBtn"}));
  ASSERT_TRUE(Write("Morning!"));
  EXPECT_EQ(Last().content, "Morning!");
  ASSERT_TRUE(Taps({"TeamPreviewDialog/hallBtn"}));
  Album::Add("team-member");
  ASSERT_TRUE(Taps({"TeamHallDialog/chatBtn"}));
  // The way through the hall ends in the same talk as the preview did, so the message written
  // there is the newest here too.
  EXPECT_EQ(Last().content, "Morning!");
}

TEST_F(TeamTest, TheTeamCallsAlsoDuringAVisit) {
  server::Group team = AnnasTeam();
  OnServer([&] { server::Admit(realm, team, ServerPlayer().id); });
  ws::UserInfo host;
  OnServer([&] { server::GetPerson(realm, anna.id).ToMessage(host); });
  GameManager::VisitHomeModule().CallOnPerson(host);
  ASSERT_TRUE(person.WaitFor("FriendUI/chatBtn", 10));
  person.Wait(3);
  // The badge must be off before Anna writes, or seeing it afterwards would prove nothing.
  EXPECT_FALSE(person.Sees("FriendUI/chatBtn/redCount"));
  OnServer([&] { server::PostToGroup(realm, anna.id, team, "Look behind the mill!"); });
  EXPECT_TRUE(person.Sees("FriendUI/chatBtn/redCount"));
  ASSERT_TRUE(Taps({"FriendUI/chatBtn", "SocializePanel/teamHallBtn"}));
  EXPECT_EQ(Last().content, "Look behind the mill!");
}

TEST_F(TeamTest, AnInvitationIsSeenAndAnsweredInTheTeamWindow) {
  const server::Group hers = AnnasTeam();
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/teamHallBtn"}));
  EXPECT_FALSE(person.Sees("TeamHallDialog/invitation"));
  OnServer([&] {
    // A group is handed over for changing, so the const one is copied.
    server::Group team = hers;
    server::Invite(realm, team, anna.id, ServerPlayer().id);
  });
  EXPECT_TRUE(person.Sees("TeamHallDialog/invitation"));
  Album::Add("team-invited");
  ASSERT_TRUE(Taps({"TeamHallDialog/CloseButton"}));
  // Seen and answered are two things: having seen the invitation keeps the question from popping
  // up, but the dot stays until there is an answer.
  EXPECT_TRUE(person.Sees("teamDot/redCount"));
  ASSERT_TRUE(Taps({"SocializePanel/closeBtn"}));
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_FALSE(person.Sees("CommonMsgDialog")) << "they have read it";
  ASSERT_TRUE(Taps({"SocializePanel/teamHallBtn"}));
  GameManager::UIModule().CloseAllDialogs();  // as a lost line does
  person.Wait(0.6);
  EXPECT_TRUE(person.Sees("teamDot/redCount")) << "it has no answer yet";
  ASSERT_TRUE(Taps({"SocializePanel/teamHallBtn", "acceptBtn"}));
  EXPECT_FALSE(person.Sees("CommonMsgDialog")) << "one answer is enough";
  EXPECT_EQ(TeamHandler::GetTeamId(), std::to_string(hers.id));
  EXPECT_FALSE(person.Sees("TeamHallDialog/invitation"));
}

TEST_F(TeamTest, TwoWhoInviteEachOtherAreATeam) {
  // First the player has no team when inviting Anna, then a team of one, which has to give way to
  // hers.
  for (const bool hasTeam : {false, true}) {
    SCOPED_TRACE(hasTeam);
    server::Group hers = AnnasTeam();
    if (hasTeam) TeamHandler::CreateTeam();
    person.Wait(0.5);
    // The key is the guest and the value the host. It is entered by hand instead of through
    // server::Invite, so that the two invitations cross.
    hers.inviters[ServerPlayer().id] = anna.id;  // as long as neither has seen the other's question
    OnServer([&] { server::SaveGroup(realm, hers); });
    TeamHandler::InviteUserToGroup(std::to_string(anna.id));
    person.Wait(1);
    EXPECT_EQ(TeamHandler::GetTeamId(), std::to_string(hers.id));
    EXPECT_EQ(TeamHandler::GetLocalTeamMembers().size(), 2u);
    sdk::QuitGroupReq farewell;
    farewell.set_groupid(std::to_string(hers.id));
    // Both leave at the end of a round. Otherwise the second round would start with the player in
    // a team, and Anna would found hers while still in the old one.
    GuildModule::Group().QuitGroup(farewell.groupid());
    person.Wait(0.5);
    EXPECT_EQ(anna.social.Ask("group.quit", farewell).code, 0);
  }
}

TEST_F(TeamTest, ATeamWithoutANameOfItsOwnIsItsOwners) {
  TeamHandler::CreateTeam();
  person.Wait(0.5);
  OnServer([&] { ServerPlayer().Edit<server::Profile>().name = "Ada"; });
  // The name is changed on the server and in the client's social data after the team was founded.
  // The team's name follows, so it is put together when it is read and not stored at the start.
  SocialSdk::UserMod().ModifyUserName("Ada");
  person.Wait(0.5);
  EXPECT_EQ(TeamHandler::NameOf(*TeamHandler::GetLocalTeam()).Str(), "Ada's team");
  EXPECT_EQ(TeamHandler::NameOf({.groupName = "Early Birds"}).Str(), "Early Birds");
}

TEST_F(TeamTest, WhoeverIsInvitedAgainAndAgainAnswersOnce) {
  sdk::InviteUserToGroupReq invitation({.groupid = std::to_string(AnnasTeam().id)});
  invitation.add_inviteduseridlist(std::to_string(ServerPlayer().id));
  // Used twice before the question is shown and once while it is open. The one answer has to
  // settle all three.
  const auto invite = [&] { EXPECT_EQ(anna.social.Ask("group.invite.users", invitation).code, 0); };
  invite();
  invite();
  OpenQuestion();
  invite();
  person.Wait(0.5);
  ASSERT_TRUE(Taps({"CommonMsgDialog/positiveBtn"}));
  EXPECT_EQ(TeamHandler::GetTeamId(), invitation.groupid());
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/closeBtn"}));
  EXPECT_FALSE(person.WaitFor("CommonMsgDialog", 10));
}

TEST_F(TeamTest, AnInvitationThatIsClosedAsksNoMoreAndStaysInTheTeamWindow) {
  const server::Group hers = AnnasTeam();
  const auto invite = [&] {
    OnServer([&] {
      // Read anew for each invitation, because hers is still as it was at the founding and would
      // bring back old inviters.
      server::Group team = server::GetGroup(realm, std::to_string(hers.id));
      server::Invite(realm, team, anna.id, ServerPlayer().id);
    });
  };
  invite();
  // True while the server still lists an inviter and the client still has an invitation to show;
  // it turns false as soon as one of them has let go.
  const auto waits = [&] {
    return !server::GetGroup(realm, std::to_string(hers.id)).inviters.empty() && TeamInviteHandler::Newest();
  };
  OpenQuestion();
  person.Wait(1);
  // A tap beside the window closes it without an answer, so the invitation stays open on both
  // sides.
  person.TapAt({20, 450});
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("CommonMsgDialog"));
  EXPECT_TRUE(waits());
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_TRUE(person.Sees("teamDot/redCount"));
  ASSERT_TRUE(Taps({"SocializePanel/closeBtn"}));
  EXPECT_FALSE(person.WaitFor("CommonMsgDialog", 200));
  // Inviting again while the first invitation is unanswered raises no new question. After the
  // refusal below the same call does.
  invite();
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_FALSE(person.Sees("CommonMsgDialog")) << "it has asked already";
  ASSERT_TRUE(Taps({"SocializePanel/teamHallBtn", "refuseBtn"}));
  EXPECT_FALSE(waits());
  ASSERT_TRUE(Taps({"TeamHallDialog/CloseButton", "SocializePanel/closeBtn"}));
  invite();
  OpenQuestion();  // who has refused may be asked anew
}

TEST_F(TeamTest, AQuestionThatComesByItselfWaitsForWhoIsLedToAPresent) {
  OnServer([&] { server::DeliverGift(ServerPlayer(), anna.id); });
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/closeBtn"}))
      << "it also closes the bubble that tells of an event";
  person.Wait(3);
  TaskCondition wish;
  wish.set_condtype(int(TaskType::GetFriendGift));
  wish.set_condneedid(1);
  GameManager::TaskModule().PerformTask(wish);
  // Comes after PerformTask, so the player is already being led to the present when the question
  // arrives.
  AskUnasked();
  EXPECT_FALSE(person.WaitFor("CommonMsgDialog", 8)) << "they look for it";
  // Not there within the first 8, but within 15 more: the question is put off and not dropped.
  EXPECT_TRUE(person.WaitFor("CommonMsgDialog", 15));
}

TEST_F(TeamTest, WhoHasJoinedATeamIsAskedAboutNoOther) {
  SecondPlayer ben{test.server, 12};
  // Both invitations are open at once, and still the badge counts 1. Accepting one of them settles
  // the other as well.
  for (SecondPlayer* host : {&anna, &ben}) {
    server::Group team = TeamOf(*host, "Early Birds");
    OnServer([&] { server::Invite(realm, team, host->id, ServerPlayer().id); });
  }
  EXPECT_EQ(person.Read("PlayerUI/chatBtn/redCount"), "1") << "the team's window shows one after the other";
  OpenQuestion();
  ASSERT_TRUE(Taps({"CommonMsgDialog/positiveBtn"}));
  EXPECT_FALSE(person.Sees("PlayerUI/chatBtn/redCount")) << "nothing is left that they could accept";
  // The host and the player; which of the two hosts it is does not matter here.
  EXPECT_EQ(TeamHandler::GetLocalTeamMembers().size(), 2u);
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_FALSE(person.Sees("CommonMsgDialog")) << "they would have to leave the first one";
}

TEST_F(TeamTest, ATapThatWasMeantForTheChatLeavesAQuestionOpenOnASlowMachine) {
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/closeBtn"}));
  AskUnasked();
  // Measured while the button is still free, for the finger will come down here when the window
  // already exists.
  const Vec2 chat = Box::Of(person.Find("chatBtn"))->OnScreen().Center();
  ASSERT_TRUE(person.WaitFor("CommonMsgDialog"));
  // The finger comes down before the window is seen, as building it has taken a second.
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, chat));
  // One long frame stands for the slow machine. If the time in which the window takes no taps ran
  // from its creation, this second would use it up, and the finger lifted next would count as a
  // tap on the window.
  Run::Get<engine::Engine>().Step(1);
  Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, chat));
  person.Wait(0.5);
  EXPECT_TRUE(person.Sees("CommonMsgDialog"));
}

TEST_F(TeamTest, InvitingAFriendMakesATeamWhichIsGivenUpForAnother) {
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/teamHallBtn"}));
  // Anna is in row 1 if there is one, otherwise in row 0. The check of the inviters fails if
  // somebody else was asked.
  ASSERT_TRUE(Taps({person.Sees("recFriends/1") ? "recFriends/1/actionBtn" : "recFriends/0/actionBtn"}));
  Album::Add("team-hall");
  // Nobody has called CreateTeam: the first invitation founds the team it invites to.
  EXPECT_TRUE(server::GetGroup(realm, TeamHandler::GetTeamId()).inviters.contains(anna.id));

  const int hers = AnnasTeam().id;
  ASSERT_TRUE(Taps({"teamsTab"}));
  ASSERT_TRUE(person.Type("searchBar", "Early"));
  // The search is started with Enter after the text has been typed.
  Run::Get<Input>().Push(InputEvent::Press(Key::Enter, true));
  person.Wait(0.5);
  ASSERT_TRUE(Taps({"recTeams/0/joinBtn"}));
  // The player's own team, with nobody else in it, is given up without a question.
  EXPECT_EQ(TeamHandler::GetTeamId(), std::to_string(hers));
  EXPECT_FALSE(person.Sees("recTeams/0")) << "nobody joins their own team";
}

TEST_F(TeamTest, AFriendIsInvitedOnceAndNobodyLeavesOrHasToLeaveByOneTap) {
  ASSERT_TRUE(Taps({"chatBtn", "SocializePanel/teamHallBtn"}));
  const std::string invite =
      person.Sees("recFriends/1") ? "recFriends/1/actionBtn" : "recFriends/0/actionBtn";
  ASSERT_TRUE(Taps({invite}));
  EXPECT_FALSE(person.Find(invite)->Get<Button>()->interactable);

  const std::string team = TeamHandler::GetTeamId();
  // Anna is let in by the server directly, as her answer to the invitation is not the point here.
  OnServer([&] {
    server::Group own = server::GetGroup(realm, team);
    server::Admit(realm, own, anna.id);
  });
  ASSERT_TRUE(Taps({"teamMembers/1/actionBtn"}));
  // Still 2 after the tap on her row; the confirmation is what brings it down to 1. Leaving works
  // likewise, and there the negative answer is tried as well.
  EXPECT_EQ(TeamHandler::GetLocalTeamMembers().size(), 2u);
  ASSERT_TRUE(Taps({"CommonMsgDialog/positiveBtn"}));
  EXPECT_EQ(TeamHandler::GetLocalTeamMembers().size(), 1u);

  ASSERT_TRUE(Taps({"TeamHallDialog/leaveBtn", "CommonMsgDialog/negativeBtn"}));
  EXPECT_EQ(TeamHandler::GetTeamId(), team);
  ASSERT_TRUE(Taps({"TeamHallDialog/leaveBtn", "CommonMsgDialog/positiveBtn"}));
  EXPECT_FALSE(TeamHandler::IsInTeam());
}

TEST_F(TeamTest, WhoIsNotLetIntoAnotherTeamKeepsTheirOwn) {
  const std::string hers = std::to_string(AnnasTeam().id);
  TeamHandler::CreateTeam();
  person.Wait(0.5);
  const std::string own = TeamHandler::GetTeamId();
  // Without a team of their own, the last check would compare two empty ids and pass for nothing.
  ASSERT_NE(own, "");
  // Makes the server turn down the next join as if the team were full. The player's own team may
  // be left only after a join has succeeded, or they would end up with neither.
  test.server.social.refused["group.join"] = Constant::GroupReachedMemberLimit;
  TeamHandler::JoinTeam(hers);
  person.Wait(0.5);
  EXPECT_EQ(TeamHandler::GetTeamId(), own);
}

TEST_F(TeamTest, ATeamOfOneIsGivenUpOnlyWhenAnotherAccepts) {
  server::Group hers = AnnasTeam();
  hers.entryRule = 0;  // who wants to join has to apply
  OnServer([&] { server::SaveGroup(realm, hers); });
  SecondPlayer ben{test.server, 12};
  const int his = TeamOf(ben, "Night Owls").id;

  const sdk::JoinGroupReq plea({.groupid = std::to_string(hers.id)});
  // Code 0 means that the application was taken, not that he is a member.
  EXPECT_EQ(ben.social.Ask("group.join", plea).code, 0);
  EXPECT_EQ(server::GroupsOf(realm, ben.id).at(0).id, his) << "nobody has let him in yet";

  const sdk::GroupApplicationResponseReq yes({.groupid = plea.groupid(),
                                              .fromuserid = std::to_string(ben.id),
                                              .handleresult = Constant::AcceptApplication});
  EXPECT_EQ(anna.social.Ask("group.application.response", yes).code, 0);
  const auto groups = server::GroupsOf(realm, ben.id);
  // Exactly one group: Anna's yes brings him in and ends his membership in his own team, so he is
  // not in two at once.
  ASSERT_EQ(groups.size(), 1u);
  EXPECT_EQ(groups[0].id, hers.id);
}

TEST_F(TeamTest, NobodyFoundsATeamForAGuestWhoHasOne) {
  AnnasTeam();
  Phrase said;
  const auto listening = Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message; });
  // Inviting usually founds a team first. As this guest already has one, the player must end up
  // with a tip and no team.
  TeamHandler::InviteUserToGroup(std::to_string(anna.id));
  person.Wait(0.5);
  EXPECT_FALSE(TeamHandler::IsInTeam());
  EXPECT_EQ(said.Str(), LanguageHelper::Text("group_other_joined_another").Str());
}

TEST_F(TeamTest, WhoInvitesTwoAtOnceHearsNothingWrongOfTheSecond) {
  const SecondPlayer ben{test.server, 12};
  std::vector<std::string> said;
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said.push_back(tip.Message.Str()); });
  // No wait between the two, so the second invitation sets out before the team founded for the
  // first is known. It must not be mistaken for one to a guest who is in another team.
  for (const int guest : {anna.id, ben.id}) TeamHandler::InviteUserToGroup(std::to_string(guest));
  person.Wait(0.5);
  EXPECT_TRUE(TeamHandler::IsInTeam());
  EXPECT_EQ(std::ranges::count(said, LanguageHelper::Text("group_other_joined_another").Str()), 0);
}

TEST_F(TeamTest, AnOwnerMayLeaveAndTheTeamGoesOn) {
  const sdk::QuitGroupReq farewell({.groupid = std::to_string(AnnasTeam().id)});
  TeamHandler::JoinTeam(farewell.groupid());
  person.Wait(0.5);
  EXPECT_EQ(anna.social.Ask("group.quit", farewell).code, 0);
  person.Wait(0.5);
  // Ownership passes to the member who is left.
  EXPECT_EQ(TeamHandler::GetOwnerId(), std::to_string(ServerPlayer().id));
  EXPECT_EQ(TeamHandler::GetLocalTeamMembers().size(), 1u);
}

TEST_F(TeamTest, OnlyWhoeverIsOutByTheDoingOfOthersIsTold) {
  const std::string team = std::to_string(AnnasTeam().id);
  // A failed ASSERT in here ends the lambda, not the test.
  const auto join = [&] {
    TeamHandler::JoinTeam(team);
    person.Wait(0.5);
    ASSERT_EQ(TeamHandler::GetTeamId(), team);
  };
  std::vector<std::string> said;
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said.push_back(tip.Message.Str()); });
  join();
  // Whoever leaves by themselves knows it, so the list of tips stays empty. The removal then adds
  // the first tip and the dismissal the second.
  GuildModule::Group().QuitGroup(team);
  person.Wait(0.5);
  EXPECT_FALSE(TeamHandler::IsInTeam());
  EXPECT_THAT(said, testing::IsEmpty());

  join();
  sdk::KickGroupMemberReq kick({.groupid = team});
  kick.add_kickeduseridlist(std::to_string(ServerPlayer().id));
  EXPECT_EQ(anna.social.Ask("group.kick.user", kick).code, 0);
  person.Wait(0.5);
  EXPECT_FALSE(TeamHandler::IsInTeam());
  EXPECT_THAT(said, testing::ElementsAre("You are no longer in Early Birds."));

  join();
  OnServer([&] {
    const server::Group hers = server::GetGroup(realm, team);
    sdk::GroupDismissedTips tips;
    *tips.mutable_group() = hers.Info();
    // The members are just told of the dismissal, while the group itself is not deleted. The
    // client has to act on the message alone.
    server::NotifyMembers(realm, hers, sdk::GroupDismissedNotification, tips);
  });
  EXPECT_FALSE(TeamHandler::IsInTeam());
  EXPECT_EQ(said.size(), 2u);
}

// Makes these members of Farm public, since the restart tests use a farm as a local variable and
// do not derive from it.
struct KeptFarm : Farm {
  explicit KeptFarm(const std::string& folder) : Farm(folder) {}
  using Farm::ServerPlayer, Farm::test;
};

TEST(TeamRestartTest, AnInvitationWaitsForThePlayerToComeBack) {
  // Declared outside the inner block, so that it outlives the first game. That game has to be gone
  // before the second one opens the same folder.
  const TempFolder folder;
  {
    KeptFarm farm(folder);
    ASSERT_TRUE(farm.test.PlayToHome());
    const SecondPlayer anna{farm.test.server, 12};
    server::Realm& realm = farm.test.server.realm;
    realm.Do([&] {
      server::Group hers = server::NewGroup(realm, GroupType::Team);
      server::AddMember(realm, hers, anna.id, GroupRoleType::GroupOwner);
      server::Invite(realm, hers, anna.id, farm.ServerPlayer().id);
    });
    farm.test.Play(1);
    // Makes sure that the invitation had arrived before the restart, so that the end of the test
    // is about coming back.
    ASSERT_TRUE(TeamInviteHandler::Newest());
  }
  KeptFarm farm(folder);
  ASSERT_TRUE(farm.test.PlayToHome());
  EXPECT_TRUE(farm.test.PlayUntil([] { return TeamInviteHandler::Newest().has_value(); }, 10));
}

TEST(TeamRestartTest, WhoeverIsRemovedWhileAwayIsToldAtHome) {
  const TempFolder folder;
  int team = 0;
  {
    KeptFarm farm(folder);
    ASSERT_TRUE(farm.test.PlayToHome());
    SecondPlayer anna{farm.test.server, 12};
    sdk::CreateGroupReq wish;
    wish.mutable_groupinfo()->set_groupname("Early Birds");
    wish.mutable_groupinfo()->set_grouptype(int(GroupType::Team));
    EXPECT_EQ(anna.social.Ask("group.create", wish).code, 0);
    server::Realm& realm = farm.test.server.realm;
    realm.Do([&] {
      server::Group hers = server::GroupsOf(realm, anna.id).at(0);
      server::Admit(realm, hers, farm.ServerPlayer().id);
      team = hers.id;
    });
    farm.test.Play(1);
    // The client must have known the team, or there would be nothing to miss on return.
    ASSERT_TRUE(TeamHandler::IsInTeam());
  }
  KeptFarm farm(folder);
  server::Realm& realm = farm.test.server.realm;
  // Done after the farm has been loaded but before the player is home, which makes it a removal in
  // their absence.
  realm.Do([&] {
    server::Group hers = server::GetGroup(realm, std::to_string(team));
    server::RemoveMember(realm, hers, farm.ServerPlayer().id);
  });
  std::string said;
  // Listening starts before the way home, so that a tip which comes early is not missed.
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message.Str(); });
  ASSERT_TRUE(farm.test.PlayToHome());
  EXPECT_TRUE(farm.test.PlayUntil([&] { return said == "You are no longer in Early Birds."; }, 30)) << said;
}

}  // namespace
}  // namespace game
