// The developers' list of clans and groups to join; players have CommunityHomeDialog.
#include "game/guild/page/GroupRecPanel.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/page/ClanForms.h"
#include "game/net/Underway.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GroupRecItem, View)
VIEW(ClanRecPanel, View)
VIEW(ClanSearchDialog, UI::Dialog)
VIEW(ClanPreviewDialog, UI::Dialog)

void GroupRecItem::Setup(const LocalGroup& group) {
  icon->Setup(group.faceURL);
  // A group without a name shows its id instead: an empty groupName with groupID "42" gives "ID:
  // 42".
  nameText->Set(group.groupName.empty() ? "ID: " + group.groupID : group.groupName);
  memberCountText->Set(std::to_string(group.memberCount));
}

void GroupRecPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // The signal carries search answers for more than one type of group, so those for another type
  // than Type() are dropped.
  subscriptions_ += GuildModule::Group().listener.onGroupSearchResp.Subscribe(
      [this](GroupType type, const std::vector<LocalGroup>& found) {
        if (type == Type()) UpdateView(found);
      });
  subscriptions_ += searchBar->onSearchAction.Subscribe(
      [this](const std::string& text) { GuildModule::Group().SearchGroup(text, Type()); });
  // Until an answer comes, the list is empty and noResult shows. The request goes out last, when
  // the search subscription already stands.
  UpdateView({});
  searchBar->Clear();
  GetGroupRecommend();
}

void GroupRecPanel::UpdateView(const std::vector<LocalGroup>& groups) {
  noResult->SetActive(groups.empty());
  recTeamParent.Show(groups, &LocalGroup::groupID, [this](GroupRecItem& row, const LocalGroup& group) {
    row.Setup(group);
    // The handler keeps its own copy of the id, since the record that group refers to need not
    // live until the tap.
    row.cell->onClick.Set([this, id = group.groupID] { OnClickItem(id); });
  });
}

// --- Clans ---

void ClanRecPanel::OpenPanel() {
  searchBar->Init("clan");
  GroupRecPanel::OpenPanel();
  // Recommended clans come over a signal of their own, which the base class does not know. Like
  // search answers they end in UpdateView, so the list shows whichever came last.
  subscriptions_ += GuildModule::Group().listener.onGroupClanRecommendResp.Subscribe(
      [this](const std::vector<LocalGroup>& clans) { UpdateView(clans); });
  subscriptions_ += refreshBtn->onClick.Subscribe([this] {
    searchBar->Clear();
    GetGroupRecommend();
  });
}

void ClanRecPanel::GetGroupRecommend() { GuildModule::Group().GetClanRecommend(); }
void ClanRecPanel::OnClickItem(const std::string& groupId) { UI::Show<ClanPreviewDialog>({groupId}); }

// Fills the window in two steps: first with what GuildModule already knows, then with the server's
// answer. The first step leaves groupInfo_ empty, which keeps the join button hidden, so
// OnClickJoin can count on groupInfo_ being set.
void ClanPreviewDialog::ShowStart() {
  const std::string& id = dialogContext.GroupId;
  if (id.empty()) return Close();
  auto& groups = GuildModule::Group().listener;
  subscriptions_ += groups.onGroupInfoReq.Subscribe(
      [this](const std::optional<LocalGroupFull>& clan, const std::vector<LocalGroupMember>& members) {
        // An answer without a clan, or for another clan than this window's, changes nothing.
        if (!clan || clan->localGroup.groupID != dialogContext.GroupId) return;
        // Must be set before SetView, which reads groupInfo_ to decide on the join button.
        groupInfo_ = clan->localGroup;
        SetView(*groupInfo_);
        UpdateMemberPanel(clan->groupRoleList, members);
      });
  // Only sets a mark; the work is left to Update. Thirty changes between two updates thus cost one
  // rebuild, not thirty.
  subscriptions_ += groups.onMembersChange.Subscribe([this](const LocalGroupMember& member) {
    if (member.groupID == dialogContext.GroupId) isStale_ = true;
  });
  subscriptions_ += groups.onJoinedGroupsChange.Subscribe(
      [this](const auto&) { joinBtn->object->SetActive(groupInfo_ && !ClanHandler::IsInClan()); });
  joinBtn->object->SetActive(false);
  joinBtn->busyWhile = [] { return Underway::Has("group.join"); };
  joinBtn->onClick.Add([this] { OnClickJoin(); });
  if (const auto known = GuildModule::GetGroupInfo(id)) SetView(*known);
  GuildModule::Group().GetGroupInfo(id);
}

// The store follows only the own clan. Of one that was left, the last that was shown stays.
void ClanPreviewDialog::Update() {
  // Reads and clears the mark in one go, and asks the store only if it was set.
  const auto clan =
      std::exchange(isStale_, false) ? GroupDB::GetJoinedGroup(dialogContext.GroupId) : std::nullopt;
  if (!clan) return;
  SetView(*(groupInfo_ = clan));
  UpdateMemberPanel(GroupDB::GetGroupRoleList(clan->groupID),
                    GroupDB::GetGroupMemberListByGroupID(clan->groupID));
}

void ClanPreviewDialog::SetView(const LocalGroup& clan) {
  clanIcon->Setup(clan.faceURL);
  clanNameText->Set(clan.groupName);
  clanIDText->Set("ID: " + clan.groupID);
  clanIntroductionText->Set(clan.introduction);
  // A pveLimit of 0 means no limit; a 5 is put into the chapter text.
  levelRequiredText->Set(clan.pveLimit == 0
                             ? LanguageHelper::Text("no_limit")
                             : LanguageHelper::Format("chapter_require_format", clan.pveLimit));
  memberCountText->Set(GuildModule::MemberCountOf(clan));
  languageText->Set(GuildModule::GetLanguageName(clan.lang));
  verificationText->Set(ClanApplyOption::Label(clan.needVerification));
  joinBtn->object->SetActive(groupInfo_ && !ClanHandler::IsInClan());
}

void ClanPreviewDialog::UpdateMemberPanel(std::vector<LocalGroupRole> roles,
                                          const std::vector<LocalGroupMember>& members) {
  loadingPanel->SetActive(false);
  memberParent.Show(members, &LocalGroupMember::userID,
                    [roles = std::move(roles)](ClanMemberItem& row, const LocalGroupMember& member) {
                      row.Setup(member, roles);
                    });
}

void ClanPreviewDialog::OnClickJoin() {
  // A full clan is refused here, without a request: with a limit of 50, a memberCount of 50 gets
  // the toast and 49 goes on.
  if (groupInfo_->memberCount >= uint32_t(ClanManager::GetConfig()->clanMemberLimit))
    return Toast("clan_member_full");
  GuildModule::Group().JoinGroup(groupInfo_->groupID, "");
  // Says that the application was sent only where somebody has to approve it. A clan open to
  // anyone gives no toast here.
  if (groupInfo_->needVerification != int(GuildCompetenceType::PermissionOfAnyPerson)) Toast("apply_success");
}

}  // namespace game
