// The player founds a clan, looks after it, hands it over and joins another.
#include "game/guild/GuildModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/socialsdk/SocialController.h"
#include "server/features/Items.h"
#include "server/social/Groups.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

constexpr int kBen = 90006, kCara = 90007, kDora = 90008, kOtherClan = 1;

SocialGroup& Clans() { return SocialController::Instance().group; }
// Asked anew at each use, because the clan is founded, left and exchanged for another while the
// deeds go on.
std::string Own() { return GuildModule::GroupID(); }

// Takes the neighbour out of each group the server lists for them; with no groups, nothing
// happens.
void LeaveClan(Doer& me, int neighbour) {
  me.OnServer([&](server::Player& player) {
    for (server::Group& clan : server::GroupsOf(player.realm, neighbour))
      server::RemoveMember(player.realm, clan, neighbour);
  });
}

// Puts the neighbour straight into the player's clan on the server, with no invitation or request.
// They leave their old groups first, so they end up in this one whatever they belonged to.
void Admit(Doer& me, int neighbour) {
  LeaveClan(me, neighbour);
  me.OnServer([&](server::Player& player) {
    server::Group clan = server::GetGroup(player.realm, Own());
    server::Admit(player.realm, clan, neighbour);
  });
}

// The newest request for goods in the clan.
ws::HelpContent LatestPlea(Doer& me) {
  // Asks for the ids 1 to 5 without knowing which exist. Unknown ones yield no content and are
  // passed over.
  std::vector<ws::HelpInitiate> pleas(5);
  for (size_t i = 0; i < pleas.size(); ++i) pleas[i].set_helpid(std::to_string(i + 1));
  GuildModule::SendHelpQueryContent(pleas);
  // Gives the answers time to arrive before they are looked up.
  me.test.Play(0.3);
  ws::HelpContent latest;
  // Goes upwards, so the highest id found wins: with 1 and 2 known, 2 is returned. With none known
  // the result is an empty message.
  for (const ws::HelpInitiate& plea : pleas)
    if (const auto* content = GameManager::GuildModule().GetHelpContentById(plea.helpid())) latest = *content;
  return latest;
}

// The order matters: a clan has to be founded before it can be changed, Ben is admitted before he
// takes it over, and the player quits it before joining the other one.
const DeedList kClanDeeds(
    {"Clans",
     {{"group.create",
       [](Doer& me) {
         me.Have(kDiamondKey, 200);
         me.Ask([] {
           Clans().CreateGroup(sdk::GroupInfo({.groupname = "Tea Party", .grouptype = int(GroupType::Clan)}));
         });
       }},
      {"group.mute.switch",
       [](Doer& me) { me.Ask([] { Clans().GroupSwitch(Own(), 1, "group.mute.switch"); }); }},
      {"group.invite.switch",
       [](Doer& me) { me.Ask([] { Clans().GroupSwitch(Own(), 1, "group.invite.switch"); }); }},
      {"group.recommend.switch",
       [](Doer& me) { me.Ask([] { Clans().GroupSwitch(Own(), 0, "group.recommend.switch"); }); }},
      {"group.set.info",
       [](Doer& me) {
         me.Ask([] {
           // A copy, so the new text reaches the clan only by way of SetGroupInfo.
           LocalGroup clan = *GroupDB::GetJoinedGroup(Own());
           clan.introduction = "Come in!";
           Clans().SetGroupInfo(clan);
         });
       }},
      {"group.role.add", [](Doer& me) { me.Ask([] { Clans().AddGroupRole(Own(), "Baker"); }); }},
      {"group.role.update",
       [](Doer& me) {
         me.Ask([] {
           // Takes the last role of the list, which must not be empty; group.role.add comes
           // earlier for that reason.
           LocalGroupRole role = GroupDB::GetGroupRoleList(Own()).back();
           role.roleName = "Cook";
           Clans().UpdateGroupRole(role);
         });
       }},
      {"group.invite.users", [](Doer& me) { me.Ask([] { Clans().InviteUserToGroup(Own(), {"90010"}); }); }},
      {"group.member.info.set",
       [](Doer& me) {
         // Ben stays in the clan afterwards, and group.transfer counts on finding him there.
         Admit(me, kBen);
         me.Ask([] { Clans().SetGroupMemberInfo(Own(), std::to_string(kBen), GroupRoleType::GroupManager); });
       }},
      {"group.application.response",
       [](Doer& me) {
         LeaveClan(me, kDora);
         me.OnServer([](server::Player& player) {
           server::Group clan = server::GetGroup(player.realm, Own());
           // Replaces the whole list of applications, leaving Dora's as the only one. The clan
           // here is a local copy, so SaveGroup is needed for the change to last.
           clan.applications = {{.id = kDora, .time = server::Now()}};
           server::SaveGroup(player.realm, clan);
         });
         me.Ask([] { Clans().AcceptGroupApplication(Own(), std::to_string(kDora)); });
       }},
      {"group.kick.user",
       [](Doer& me) {
         // Cara is admitted just to be removed, which leaves Ben in place for the transfer.
         Admit(me, kCara);
         me.Ask([] { Clans().KickGroupUser(Own(), {std::to_string(kCara)}); });
       }},
      {"help.request.initiate",
       [](Doer& me) { me.Ask([] { GameManager::GuildModule().SenHelpReq(kWheat, 1); }); }},
      {"group.transfer",
       [](Doer& me) { me.Ask([] { Clans().TransferGroup(Own(), std::to_string(kBen)); }); }},
      {"group.quit", [](Doer& me) { me.Ask([] { Clans().QuitGroup(Own()); }); }},
      {"group.invite.response",
       [](Doer& me) {
         // Filled in on the server and read again in Ask, as the refusal has to name who invited.
         int inviter = 0;
         me.OnServer([&](server::Player& player) {
           server::Group clan = *server::FindGroup(player.realm, kOtherClan);
           server::Invite(player.realm, clan, inviter = clan.owner, player.id);
         });
         // Refusing answers the invitation yet leaves the player without a clan, so group.join
         // still has something to do.
         me.Ask([&] { Clans().RefuseGroupInvite(std::to_string(kOtherClan), std::to_string(inviter)); });
       }},
      {"group.join", [](Doer& me) { me.Ask([] { Clans().JoinGroup(std::to_string(kOtherClan), ""); }); }},
      {"help.click", [](Doer& me) {
         me.Have(kWheat, 9);
         me.OnServer([&](server::Player& player) {
           ws::HelpRequestInitiateReq plea;
           plea.mutable_initiateitem()->set_itemid(kWheat);
           plea.set_requestcnt(5);
           // The other clan's owner asks for wheat directly on the server, so no second client is
           // needed. The player must have joined that clan by now to see the request.
           me.test.server.game.Perform(
               player.realm.GetPlayer(server::FindGroup(player.realm, kOtherClan)->owner),
               "help.request.initiate", plea);
         });
         // The capture is worked out before Ask is entered, so the query inside LatestPlea is over
         // when the click is sent.
         me.Ask([plea = LatestPlea(me)] { GameManager::GuildModule().SendHelpClick(plea, nullptr); });
       }}}});

}  // namespace
}  // namespace game
