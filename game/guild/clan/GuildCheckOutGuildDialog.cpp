/*
 * Looks up one clan by its id, shows its card and members, and sends the request to join.
 * ShowStart subscribes first and then asks for the clan; OnGroupInfoReq fills clan_, on which the
 * button's text, its greyness and the join itself depend. After a join the dialog closes once the
 * joined clan is reported, while a clan that needs approval leaves it open with a notice.
 */
#include "game/guild/clan/GuildCheckOutGuildDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/net/Underway.h"
#include "game/protocol/Social.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GuildCard, View)
VIEW(GuildCheckOutGuildDialog, UI::Dialog)

void GuildCard::Awake() {
  // Added once in Awake and reading groupId_ at the time of the click, so Show can run again for
  // another clan without adding a second handler. The toast appears only if the copying reports
  // success.
  idBtn->onClick.Add([this] {
    if (SocialSdk::Get().copyToClipboardFunc(groupId_)) Toast("copy_success");
  });
}

void GuildCard::Show(const LocalGroup& clan) {
  groupId_ = clan.groupID;
  avatar->SetGuildAvatar(clan.faceURL);
  nameText->Set(clan.groupName);
  idBtn->text = "ID: " + clan.groupID;
  describe->Set(clan.introduction);
  members->Set(GuildModule::MemberCountOf(clan));
  rule->Set(GuildModule::GetGuildLimitLanguageKey(clan.needVerification));
  language->Set(GuildModule::GetLanguageName(clan.lang));
}

void GuildCheckOutGuildDialog::ShowStart() {
  if (dialogContext.GroupId.empty()) return Close();
  SocialGroup& groups = GuildModule::Group();
  // The listeners are in place before GetGroupInfo is called at the end, so the answer can't be
  // missed. They capture this, so subscriptions_ must not outlive the dialog.
  subscriptions_ += groups.listener.onGroupInfoReq.Subscribe(
      [this](const auto& group, const auto& members) { OnGroupInfoReq(group, members); });
  subscriptions_ += groups.listener.onJoinedGroupAdded.Subscribe([this](const LocalGroup& joined) {
    if (joined.groupID == dialogContext.GroupId) Close();
  });
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [this](const sdk::GeneralMsgData& reply) {
        // The dispatcher brings replies to other requests too; only the one to joining matters
        // here.
        if (reply.event() != "group.join") return;
        const bool isRefused = WSUtils::IsRefusal(reply.errcode());
        // A refusal makes the button usable again for another try. Otherwise it stays off, with
        // the text that tells why.
        joinBtn->SetInteractable(isRefused, LanguageHelper::Text("guild_toast_tip_guild_request"));
        // An open clan gets no notice here, because onJoinedGroupAdded closes the dialog for it.
        if (!isRefused && !IsOpenToAll()) Toast("guild_toast_tip_guild_request");
      });
  joinBtn->busyWhile = [] { return Underway::Has("group.join"); };
  joinBtn->onClick.Add([this] { OnClickJoinGuildBtn(); });
  groups.GetGroupInfo(dialogContext.GroupId);
}

void GuildCheckOutGuildDialog::OnGroupInfoReq(const std::optional<LocalGroupFull>& group,
                                              const std::vector<LocalGroupMember>& members) {
  if (!group) {
    Toast("guild_not_exist");
    return Close();
  }
  // The listener is shared, so an answer about another clan can arrive and must not replace this
  // one.
  if (group->localGroup.groupID != dialogContext.GroupId) return;
  clan_ = group->localGroup;
  phase->SetCurrentState("Known");
  card->Show(clan_);
  // For the player's own clan the list that GuildModule keeps is shown instead of the members in
  // the answer.
  GuildMemberItem::ShowAll(memberList,
                           clan_.groupID == GuildModule::GroupID() ? GuildModule::GetMemberList() : members);
  joinBtn->text = LanguageHelper::Text(IsOpenToAll() ? "clan_join" : "clan_ask_to_join");
  // The same two conditions are tested again in OnClickJoinGuildBtn, which names the reason. Keep
  // both places in step.
  joinBtn->grey = !HasRoom() || GuildModule::IsInClan();
}

// Being in a clan is tested first, so a member of one reads that reason even when this clan is
// full as well.
void GuildCheckOutGuildDialog::OnClickJoinGuildBtn() {
  if (GuildModule::IsInClan()) return Toast("guild_toast_tip_guild_joined");
  if (!HasRoom()) return Toast("guild_toast_tip_guild_unavailable");
  GuildModule::Group().JoinGroup(clan_.groupID, "");
}

}  // namespace game
