/*
 * Plays the social page with taps and typed text, and checks the outcome on the screen, in the
 * client's data and on the server. Open brings up the page, and FoundClan goes on from there until
 * the player owns a clan, which OwnClan reads from the server. Anna, a second player, sends her
 * requests straight to the same server. The order of taps matters, since a path is looked up among
 * the windows that earlier taps have opened or closed.
 */
#include "game/guild/page/ExampleController.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/socialsdk/users/UserDB.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/game/guild/Clansman.h"

namespace game {
namespace {

struct SocialPageTest : Clansman {
  void Open() {
    ExampleController::OnConnected();
    person.Wait(0.6);
  }
  void FoundClan() {
    // Handed out before the page opens, so that there is something to pay with at costBtn.
    OnServer([&] { server::GiveItems(ServerPlayer(), {{kDiamondKey, 100}}); });
    Open();
    // A failed ASSERT leaves this helper but not the test that called it.
    ASSERT_TRUE(Taps({"clanHallOutside/createBtn"}));
    ASSERT_TRUE(person.Type("ClanCreateDialog/inputField", "Tea Party"));
    ASSERT_TRUE(Taps({"badgeBtn", "avatarItemParent/4/cell"}));
    Album::Add("page-badges");
    ASSERT_TRUE(Taps({"avatarPanel/confirmBtn"}));
    Album::Add("page-create");
    ASSERT_TRUE(Taps({"costBtn/button"}));
  }
  // Fetched anew at each call, as a copy from before a tap would not show what the tap changed.
  server::Group OwnClan() { return server::GetGroup(realm, GuildModule::GroupID()); }
};

TEST_F(SocialPageTest, AClanIsPreviewedAndJoined) {
  Open();
  Album::Add("page-outside");
  ASSERT_TRUE(person.Type("clanRecPanel/inputGuildNameField", "Maple"));
  ASSERT_TRUE(Taps({"clanRecPanel/searchButton", "recTeamParent/0/cell"}));
  Album::Add("page-preview");
  ASSERT_TRUE(Taps({"ClanPreviewDialog/joinBtn"}));
  EXPECT_TRUE(person.Sees("ClanPreviewDialog/memberParent/4")) << "the newcomer is among them";
  ASSERT_TRUE(Taps({"ClanPreviewDialog/CloseButton"}));
  EXPECT_EQ(person.Read("infoPanel/clanNameText"), "Maple-Kitchen");
  Album::Add("page-within");
  ASSERT_TRUE(Taps({"menuBtn", "ClanMainBubble/quitBtn", "CommonMsgDialog/positiveBtn"}));
  EXPECT_TRUE(person.Sees("clanHallOutside"));
}

TEST_F(SocialPageTest, AnOwnerEditsSettingsAndRoles) {
  FoundClan();
  EXPECT_EQ(OwnClan().name, "Tea Party");
  ASSERT_TRUE(person.Type("infoPanel/notificationText", "Scones at five"));
  ASSERT_TRUE(Taps({"menuBtn"}));
  Album::Add("page-menu");
  // No button saves the notice; between typing it and finding it on the server there is just the
  // tap on the menu.
  EXPECT_EQ(OwnClan().notice, "Scones at five");
  ASSERT_TRUE(Taps({"ClanMainBubble/settingBtn", "applyBtn"}));
  Album::Add("page-settings");
  ASSERT_TRUE(Taps({"ClanSettingBubble/options/0/cell", "ClanSettingDialog/settingBtn"}));
  // With rule 0 newcomers have to apply. Anna's group.join further down relies on it: it leaves an
  // application to answer instead of making her a member.
  EXPECT_EQ(OwnClan().entryRule, 0);

  ASSERT_TRUE(Taps({"menuBtn", "authorityBtn", "ClanRoleDialog/addRoleBtn"}));
  // A single letter is not accepted, so the dialog stays open and the next text is added to it:
  // "B" and "ak:er" give "Bak:er", and without the colon "Baker".
  ASSERT_TRUE(person.Type("EditorNameDialog/inputField", "B"));
  ASSERT_TRUE(Taps({"EditorNameDialog/confirmBtn"}));
  ASSERT_TRUE(person.Type("EditorNameDialog/inputField", "ak:er"));
  ASSERT_TRUE(Taps({"EditorNameDialog/confirmBtn"}));
  ASSERT_EQ(OwnClan().roles.back().name, "Baker");
  // Turning to another role with an unsaved switch raises a question. The negative answer keeps
  // the change, so confirmPermBtn can still save it as the lowest bit of powers.
  ASSERT_TRUE(Taps({"mayAccept/toggleBtn", "roleDropdown/0/cell"}));
  Album::Add("page-roles");
  ASSERT_TRUE(Taps({"CommonMsgDialog/negativeBtn", "confirmPermBtn"}));
  EXPECT_EQ(OwnClan().roles.back().powers & 1, 1);
  ASSERT_TRUE(Taps({"ClanRoleDialog/CloseButton"}));

  SecondPlayer anna(test.server, 12);
  anna.social.Ask("group.join", sdk::JoinGroupReq({.groupid = GuildModule::GroupID()}));
  person.Wait(0.5);
  ASSERT_TRUE(Taps({"menuBtn", "applicationBtn"}));
  Album::Add("page-applications");
  ASSERT_TRUE(Taps({"contentRect/0/cell"}));
  EXPECT_TRUE(person.Sees("PlayerInfoDialog")) << "who that is can be looked up first";
  ASSERT_TRUE(Taps({"PlayerInfoDialog/CloseButton", "contentRect/0/acceptBtn",
                    "GroupApplicationDialog/CloseButton", "memberParent/1/cell"}));
  Album::Add("page-member");
  ASSERT_TRUE(Taps({"ClanMemberBubble/roleBtn", "ClanRoleGrandDialog/roles/2/cell"}));
  Album::Add("page-grant");
  ASSERT_TRUE(Taps({"ClanRoleGrandDialog/confirmBtn", "CommonMsgDialog/positiveBtn"}));
  EXPECT_EQ(OwnClan().RoleOf(anna.id), GroupRoleType::GroupCustom);
  EXPECT_EQ(Differences(), "");
}

TEST_F(SocialPageTest, FriendsAreFoundAskedAndAnswered) {
  SecondPlayer anna(test.server, 12);
  // Sent before the page is opened, so the request is already waiting there.
  sdk::AddFriendReq wish;
  wish.mutable_commid()->set_touserid(std::to_string(ServerPlayer().id));
  anna.social.Ask("friend.add", wish);
  Open();
  ASSERT_TRUE(Taps({"tabButtonHub/content/1/button"}));
  Album::Add("page-friends");
  ASSERT_TRUE(Taps({"friendView/applicationBtn"}));
  Album::Add("page-requests");
  ASSERT_TRUE(Taps({"FriendApplicationDialog/content/0/acceptBtn", "FriendApplicationDialog/CloseButton"}));
  EXPECT_TRUE(FriendDB::IsFriend(std::to_string(anna.id)));
  ASSERT_TRUE(Taps({"friendRecBtn"}));
  Album::Add("page-recommended");
  const int people = person.Find("FriendRecDialog/content")->Get<ListView>()->Count();
  EXPECT_GT(people, 1);
  // Loading the data of somebody unknown while the list is open must not slip them in among the
  // recommended, so the count has to stay the same.
  UserDB::GetUserInfo(std::to_string(SecondPlayer(test.server, 12).id));  // new to the game
  person.Wait(0.6);
  EXPECT_EQ(person.Find("FriendRecDialog/content")->Get<ListView>()->Count(), people);
  ASSERT_TRUE(Taps({"FriendRecDialog/content/0/addBtn", "FriendRecDialog/CloseButton"}));
  ASSERT_TRUE(Taps({"tabButtonHub/content/2/button"}));
  Album::Add("page-chats");
  ASSERT_TRUE(Taps({"conversationListPanel/0/cell"}));
  EXPECT_TRUE(person.Sees("ChatDialog"));
}

}  // namespace
}  // namespace game
