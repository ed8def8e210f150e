// The lists that the server sends about groups.
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {

// Routes each push by its event name; a name that matches nothing here is dropped without a word.
void SocialGroup::DoHandlePushMessage(const sdk::GeneralMsgData& push) {
  const std::string &event = push.event(), &data = push.data();
  // For the questions before the check for refusals, a refusal counts as an answer that has found nothing.
  if (event == "group.info") return WSUtils::Hand(data, *this, &SocialGroup::OnGroupInfo);
  if (event == "group.search") {
    const auto reply = WSUtils::Read<sdk::SearchGroupsResp>(data);
    return listener.onGroupSearchResp.Raise(GroupType(reply.grouptype()),
                                            GroupConvert::ServerDataToLocal(reply.groupinfolist()));
  }
  if (const bool isTeam = event == "group.recommend.bt"; isTeam || event == "group.recommend.clan") {
    return (isTeam ? listener.onGroupTeamRecommendResp : listener.onGroupClanRecommendResp)
        .Raise(
            GroupConvert::ServerDataToLocal(WSUtils::Read<sdk::RecommendGroupsResp>(data).groupinfolist()));
  }

  // Below this line the events change the store, and an empty list counts as the whole truth
  // there: ReplaceApplications would clear its table and OnSyncGroupList would remove the stored
  // groups. A refusal must therefore stop here.
  if (WSUtils::IsRefusal(push.errcode())) return;
  if (event == "topic.group.sync") return WSUtils::Hand(data, *this, &SocialGroup::OnTopicSync);
  if (event == "group.notification") return WSUtils::Hand(data, *this, &SocialGroup::OnNotification);
  if (event == "group.member.list.by.page") return WSUtils::Hand(data, *this, &SocialGroup::OnMemberPage);
  if (event == "group.member.role.update")
    return UpdateMember(WSUtils::Read<sdk::MemberRoleUpdateMsg>(data).changeuser());
  if (event == "group.application.list")
    return ReplaceApplications(WSUtils::Read<sdk::GetGroupApplicationListResp>(data).grouprequestlist());
  if (event == "group.joined.list") {
    const auto reply = WSUtils::Read<sdk::GetJoinedGroupListResp>(data);
    return OnSyncGroupList(reply.grouplist(), GroupType(reply.grouptype()));
  }
  if (event == "group.all.member.list") {
    const auto reply = WSUtils::Read<sdk::GetGroupMemberListResp>(data);
    SyncMembers(reply.groupid(), reply.memberlist());
    listener.onGroupAllMemberList.Raise(reply.groupid());
  }
}

// --- Groups ---

void SocialGroup::OnTopicSync(const sdk::SyncGroupResp& sync) {
  Repeated<sdk::GroupInfo> groups;
  for (const sdk::GroupListInfo& group : sync.grouplist()) *groups.Add() = group.groupinfo();
  // Groups go first, because removing one also deletes its members. Transactions nest here, since
  // StoreRoles and ReplaceApplications open their own inside this one, and the listeners are
  // called before it ends.
  SocialSdk::Db().Transaction([&] {
    OnSyncGroupList(groups, GroupType::Group);
    for (const sdk::GroupListInfo& group : sync.grouplist())
      SyncMembers(group.groupinfo().groupid(), group.memberlist());
    ReplaceApplications(sync.groupmanagerequestlist());
  });
}

// Compares the server's list with the stored one and turns the difference into writes and signals.
// With A and B sent and B and C stored, A is inserted, C is removed, and B is written only if it
// is among the changes.
void SocialGroup::OnSyncGroupList(const Repeated<sdk::GroupInfo>& groups, GroupType type) {
  const std::vector<LocalGroup> now = GroupConvert::ServerDataToLocal(groups);
  // The stored side must cover the same types as the list. If a list of clans were compared with
  // all joined groups, the teams would look as if they had been left.
  const std::vector<LocalGroup> stored =
      type == GroupType::Group ? GroupDB::GetJoinedGroupList() : GroupDB::GetJoinedGroupListByType(type);
  const WSUtils::DiffResult diff = WSUtils::CheckDiff(now, stored, &LocalGroup::groupID);
  // Roles are stored for each group in the list, changed or not, and before the signals, so that a
  // listener finds them in place.
  for (const sdk::GroupInfo& group : groups) StoreRoles(group);
  for (const int i : diff.aInBNot) {
    SocialSdk::Db().InsertOrReplace(now[i]);
    listener.onJoinedGroupAdded.Raise(now[i]);
  }
  // These indexes point into stored, while those of the other two loops point into now.
  for (const int i : diff.bInANot) OnRemoved(stored[i].groupID);
  for (const int i : diff.changes) {
    SocialSdk::Db().UpdateItem(now[i]);
    listener.onGroupInfoChanged.Raise(now[i]);
  }
}

// Adds and overwrites only: a role that is no longer in the list keeps its row.
void SocialGroup::StoreRoles(const sdk::GroupInfo& group) {
  SocialSdk::Db().InsertOrReplaceAll(GroupConvert::ServerDataToLocal(group.groupid(), group.grouprole()));
}

void SocialGroup::DeleteJoinedGroup(const std::string& groupId) {
  // Read before the row goes, since the listeners get the record as it was. The members go without
  // a signal for each.
  const LocalGroup group = GroupDB::GetJoinedGroup(groupId).value_or(LocalGroup{groupId});
  SocialSdk::Db().DeleteItem(group);
  GroupDB::DeleteAllMembers(groupId);
  listener.onJoinedGroupDeleted.Raise(group);
}

// Nobody can remove the owner, who is also the one who ends the group.
void SocialGroup::OnRemoved(const std::string& groupId) {
  // The owner has to be read first, because DeleteJoinedGroup erases the row that names them.
  // Without a stored row the owner is unknown, and onRemovedFromGroup stays silent.
  const std::optional<LocalGroup> group = GroupDB::GetJoinedGroup(groupId);
  DeleteJoinedGroup(groupId);
  if (group && !SocialHelper::IsSelf(group->ownerUserID)) listener.onRemovedFromGroup.Raise(*group);
}

void SocialGroup::OnGroupInfo(const sdk::GetGroupsInfoResp& reply) {
  // The listeners are told even when no group was found, so whoever asked isn't left waiting.
  if (!reply.has_groupinfo()) return listener.onGroupInfoReq.Raise({}, {});
  SocialSdk::UsersMgr().UpdateUserInfos(reply.memberlist());
  const std::vector<LocalGroupMember> members = GroupConvert::ServerDataToLocal(reply.memberlist());
  for (const LocalGroupMember& member : members) GroupDB::SaveGroupMemberInfoCache(member);
  listener.onGroupInfoReq.Raise(GroupDB::SaveGroupInfoCache(reply.groupinfo()), members);
}

// --- Members ---

void SocialGroup::SyncMembers(const std::string& groupId, const Repeated<sdk::GroupMemberFullInfo>& list) {
  // This list is complete, so whoever isn't in it is deleted. An empty list removes all stored
  // members of the group.
  std::set<std::string> seen;
  MergeMembers(groupId, list, seen);
  KeepMembers(groupId, seen);
}

void SocialGroup::OnMemberPage(const sdk::MemberListByPageResp& page) {
  // A failed page ends the chain, as no further one is requested. The ids gathered so far stay
  // until a new first page clears them.
  if (page.errcode() != Constant::Success) return;
  const std::string& groupId = page.groupid();
  const int number = page.pagination().page();
  const bool isLast = number >= page.pagination().totalpage();
  // The first page also creates the entry, so an entry means that the count began at the start. Of
  // three pages, the first creates it, the second adds to it and the third takes it out.
  if (number <= 1) onPagesSoFar_[groupId].clear();

  // A member who is on no page has left the group, which is known only after all pages from the first on.
  std::set<std::string> ignored;
  const auto seen = onPagesSoFar_.find(groupId);
  MergeMembers(groupId, page.memberlist(), seen == onPagesSoFar_.end() ? ignored : seen->second);
  // The set is taken out of the map before KeepMembers raises its signals, so it no longer depends
  // on what listeners do to the map.
  if (isLast && seen != onPagesSoFar_.end()) KeepMembers(groupId, onPagesSoFar_.extract(seen).mapped());

  listener.onGroupAllMemberList.Raise(groupId);
  // Each answer requests the next page, so only one is under way per chain. A total of 0 makes any
  // page the last and ends it.
  if (!isLast)
    SyncGroupMemberPageListByGroupID(groupId, number + 1, SocialSdk::Get().getGroupReqPerPageCountLimit());
}

void SocialGroup::MergeMembers(const std::string& groupId, const Repeated<sdk::GroupMemberFullInfo>& list,
                               std::set<std::string>& seen) {
  SocialSdk::UsersMgr().UpdateUserInfos(list);
  const std::vector<LocalGroupMember> now = GroupConvert::ServerDataToLocal(list);
  // The list may be a single page, yet it is compared with all stored members of the group. So
  // bInANot would also name those on other pages and is left alone; deleting is up to KeepMembers.
  const WSUtils::DiffResult diff =
      WSUtils::CheckDiff(now, GroupDB::GetGroupMemberListByGroupID(groupId), &LocalGroupMember::Id);
  for (const LocalGroupMember& member : now) seen.insert(member.userID);
  // The index comes from now but is used on list, which relies on the conversion keeping length
  // and order.
  for (const int i : diff.aInBNot) AddMemberImmediately(list[i]);
  for (const int i : diff.changes) {
    SocialSdk::Db().UpdateItem(now[i]);
    listener.onGroupMemberChanged.Raise(now[i]);
  }
}

void SocialGroup::KeepMembers(const std::string& groupId, const std::set<std::string>& userIds) {
  for (const LocalGroupMember& member : GroupDB::GetGroupMemberListByGroupID(groupId)) {
    if (userIds.contains(member.userID)) continue;
    SocialSdk::Db().DeleteItem(member);
    listener.onGroupMemberDeleted.Raise(member);
  }
}

void SocialGroup::AddMemberImmediately(const sdk::GroupMemberFullInfo& info) {
  const LocalGroupMember member = GroupConvert::ServerDataToLocal(info);
  SocialSdk::Db().InsertOrReplace(member);
  listener.onGroupMemberAdded.Raise(member);
}

void SocialGroup::UpdateMember(const sdk::GroupMemberFullInfo& info) {
  SocialSdk::UsersMgr().UpdateUserInfo(info);
  const LocalGroupMember member = GroupConvert::ServerDataToLocal(info);
  // UpdateItem writes nothing for a member who has no row, but the signal is raised all the same.
  SocialSdk::Db().UpdateItem(member);
  listener.onGroupMemberChanged.Raise(member);
}

// --- Applications ---

void SocialGroup::ReplaceApplications(const Repeated<sdk::GroupRequest>& requests) {
  SocialSdk::UsersMgr().UpdateUserInfos(requests);
  DB& db = SocialSdk::Db();
  // Deleting and inserting belong together: if the insert fails, the earlier applications remain.
  // An empty list just clears the table, and no application signal is raised.
  db.Transaction([&] {
    db.DeleteAll<LocalAdminGroupRequest>();
    db.InsertOrReplaceAll(GroupConvert::ServerDataToLocal(requests));
  });
}

void SocialGroup::CheckRedGuildApplication() {
  // The dot is lit while the query finds at least one clan application and goes out when it finds
  // none.
  SocialSdk::SendEventRedDot(SocialSdk::RedDotKey_ClanMainApplication,
                             !GroupDB::GetAdminGroupApplicationByGroupType(GroupType::Clan, true).empty());
}

}  // namespace game
