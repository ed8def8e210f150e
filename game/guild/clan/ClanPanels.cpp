/*
 * Fills the clan window's pages for joining, for the own clan, for searching and for applications.
 * On opening, a page subscribes to the events it cares about, draws what is already held, and
 * draws again as replies and changes come in. Joining and searching share the same rows and the
 * same recommended list. The own clan's page only marks itself outdated on a change and redraws in
 * Update, while the applications page redraws at once. Requests to the server go through
 * GuildModule::Group().
 */
#include "game/guild/clan/ClanPanels.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/leagues/GuildLeagueDialogs.h"
#include "game/events/leagues/LeagueSeasons.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/clan/ClanPickers.h"
#include "game/guild/clan/CreateCommunityDialog.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/views/SearchBar.h"
#include "game/rules/ChatConst.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/socialsdk/users/LocalUser.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/Dialog.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(SearchGuildItem, View)
VIEW(GuildJoinPanel, View)
VIEW(GuildHomePanel, View)
VIEW(GuildSearchPanel, View)
VIEW(GuildRequestMemberItem, View)
VIEW(GuildRequestPanel, View)

namespace {

// The first that applies wins: an invitation, then a friend inside, then the entry rule with the
// language. A clan with both an invitation and a friend shows only the invitation.
Phrase TermsOf(const LocalGroup& clan) {
  if (const auto invite = TeamInviteHandler::To(clan.groupID))
    return LanguageHelper::Format("clan_invites", UserDB::GetUserInfo(invite->inviterUserID).DisplayName());
  // The server names a friend who is in there.
  if (!clan.ex.empty()) return LanguageHelper::Format("clan_with_friend", clan.ex);
  return GuildModule::GetGuildLimitLanguageKey(clan.needVerification) + " / " +
         GuildModule::GetLanguageName(clan.lang);
}

}  // namespace

void SearchGuildItem::ShowAll(List<SearchGuildItem> list, const std::vector<LocalGroup>& clans) {
  list.Show(clans, &LocalGroup::groupID, [](SearchGuildItem& row, const LocalGroup& clan) {
    // Kept for the tap, which comes after the clan passed in here may be gone.
    row.groupId_ = clan.groupID;
    row.avatar->SetGuildAvatar(clan.faceURL);
    row.nameText->Set(clan.groupName);
    row.terms->Set(TermsOf(clan));
    row.members->Set(GuildModule::MemberCountOf(clan));
  });
}

void SearchGuildItem::Awake() {
  cell->onClick.Add([this] {
    // Looked up again at the tap, since an invitation may have come or been answered after the row
    // was filled.
    const auto invite = TeamInviteHandler::To(groupId_);
    invite ? TeamInviteHandler::Ask(*invite) : GuildCheckOutGuildDialog::ShowDialog(groupId_);
  });
}

// --- Joining ---

void GuildJoinPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // The empty context has no GuildId, and that is how the dialog knows that a clan is to be
  // founded rather than edited.
  subscriptions_ += createBtn->onClick.Subscribe([] { UI::Show<CreateCommunityDialog>({}); });
  subscriptions_ += GuildModule::Group().listener.onGroupClanRecommendResp.Subscribe(
      [this](const std::vector<LocalGroup>& found) {
        // An empty reply leaves the clans on show where they are.
        if (!found.empty()) SearchGuildItem::ShowAll(clans, found);
      });
  GuildModule& module = GameManager::GuildModule();
  const auto show = [this, &module] { SearchGuildItem::ShowAll(clans, module.RecommendGuildList()); };
  Listen<ChatRedPointInfo>(show);  // an invitation may have come or been answered
  // What is held is shown first, so the page need not wait for the reply. A new list is asked for
  // only when the module says that it is due.
  show();
  if (module.IfRefreshGroupRec()) module.GetGroupRec();
}

// --- The own clan ---

void GuildHomePanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  auto& changes = GuildModule::Group().listener;
  // Five changes between two updates set the same flag five times and lead to one redraw.
  const auto outdate = [this](const auto&) { isStale_ = true; };
  subscriptions_ += changes.onGroupInfoChanged.Subscribe(outdate);
  subscriptions_ += changes.onGroupAllMemberList.Subscribe(outdate);
  subscriptions_ += changes.onMembersChange.Subscribe(outdate);
  subscriptions_ += quitClan->onClick.Subscribe(OnClickExitGuildBtn);
  subscriptions_ += editBtn->onClick.Subscribe([] {
    // The clan is fetched at the tap, so the dialog starts from its present data, and without a
    // clan nothing opens.
    if (const auto clan = ClanHandler::GetLocalClan())
      UI::Show<CreateCommunityDialog>(GuildInfoData::Of(*clan));
  });
  subscriptions_ += historyBtn->onClick.Subscribe([] { UI::Show<GuildLeagueHistoryDialog>(); });
  subscriptions_ += Subscribe<RefreshLeagueMatch>([this](const auto&) { ShowSeason(); });
  // The line below draws the season as known so far, and each RefreshLeagueMatch draws it again.
  GuildLeagueModule::SendGetGuildLeagueRankReq();
  ShowSeason();
  RefreshPanelShow();
}

// Until the server has told about the season, nothing is promised.
void GuildHomePanel::ShowSeason() {
  const LeagueMatchData& season = GameManager::GuildLeagueModule().GetGuildLeagueData();
  if (season.IsYetToBegin())
    return chestText->Until(season.EndTimeStamps, GuildLeagueModule::SendGetGuildLeagueRankReq);
  // A countdown begun by an earlier call has to stop, or it could write over the text set below.
  chestText->Stop();
  // Scoring alone is enough, and so is a season that is not resting. Only when both fail is the
  // promise withdrawn.
  const bool isRunning = GuildLeagueModule::IsScoring() || !season.IsResting;
  chestText->Set(isRunning ? LanguageHelper::Text("clan_tonight") : Phrase());
}

void GuildHomePanel::Update() {
  // The flag is cleared before the redraw, so a change that comes during it marks the page again
  // for the next update.
  if (std::exchange(isStale_, false)) RefreshPanelShow();
}

void GuildHomePanel::RefreshPanelShow() {
  const auto clan = ClanHandler::GetLocalClan();
  // Without a clan the page keeps what it last showed, as there is nothing to fill it with.
  if (!clan) return;
  card->Show(*clan);
  editBtn->object->SetActive(GuildModule::May(RolePowerType::GroupModInfo));
  // This also asks for the members' profiles, so each redraw can cost a query, one more reason to
  // gather the changes.
  GuildMemberItem::ShowAll(memberList, GuildModule::GetMemberList());
}

void GuildHomePanel::OnClickExitGuildBtn() {
  const bool isPresident =
      ClanHandler::GetMemberRole(SocialHelper::UserId()) == int(GuildRoleType::President);
  // A president has to be the last one in the clan before leaving: with two members there is only
  // a toast, with one the question is about dissolving it. Everybody else gets the plain question.
  if (isPresident && GuildModule::GetMemberList().size() > 1) return Toast("guild_homepage_exit_toast");
  // The clan's id is taken when the question opens, so a yes is about that clan even if the own
  // one changes meanwhile.
  TextTipDialog::ShowDialog("notice",
                            isPresident ? "guild_tip_window_dissolved_label" : "guild_tip_window_exit_label",
                            [clan = GuildModule::GroupID()] { GuildModule::Group().QuitGroup(clan); });
}

// --- Searching ---

void GuildSearchPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  SocialGroup& groups = GuildModule::Group();
  // Shared by the button and the enter key. An empty field sends nothing.
  const auto search = [this] {
    if (!searchInput->text.empty()) GuildModule::Group().SearchGroup(searchInput->text, GroupType::Clan);
  };
  searchInput->placeholder = LanguageHelper::Format("enter_nameOrID", LanguageHelper::Text("clan"));
  subscriptions_ += searchBtn->onClick.Subscribe(search);
  subscriptions_ += SearchOnEnter(*searchInput, search);
  // Typing hides the tip about missing results but leaves the rows alone. Only an emptied field
  // brings the recommended clans back.
  subscriptions_ += searchInput->onChanged.Subscribe([this](const auto&) { ShowRecommended(); });
  subscriptions_ +=
      groups.listener.onGroupClanRecommendResp.Subscribe([this](const auto&) { ShowRecommended(); });
  subscriptions_ += groups.listener.onGroupSearchResp.Subscribe(
      [this](GroupType type, const std::vector<LocalGroup>& found) {
        // Searches for other types of groups are answered through the same event and must not fill
        // this list.
        if (type != GroupType::Clan) return;
        // An empty result is shown too, which takes away the rows of the search before it.
        SearchGuildItem::ShowAll(clans, found);
        noDataTip->SetActive(found.empty());
      });
  ShowRecommended();
  if (GameManager::GuildModule().IfRefreshGroupRec()) GameManager::GuildModule().GetGroupRec();
}

void GuildSearchPanel::ShowRecommended() {
  noDataTip->SetActive(false);
  searchTipIcon->SetActive(searchInput->text.empty());
  // This also runs when recommendations arrive, and the check keeps them from replacing the
  // results of a search.
  if (searchInput->text.empty())
    SearchGuildItem::ShowAll(clans, GameManager::GuildModule().RecommendGuildList());
}

// --- Applications ---

void GuildRequestMemberItem::Show(const LocalAdminGroupRequest& application) {
  const LocalUser user = VMTransfer::Transfer(application);
  face->sprite = FaceOf(user);
  nameText->Set(user.DisplayName());
  // The profile may not be known yet. RefreshView asks for it, and the refreshed list then calls
  // this again.
  levelText->Set(std::to_string(VMTransfer::Transfer(user).level()));
}

void GuildRequestPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  auto& changes = GuildModule::Group().listener;
  // Each event rebuilds the whole list from the module's data, so no handler needs to know what
  // has changed.
  const auto refresh = [this](const auto&) { RefreshView(); };
  subscriptions_ += changes.onGroupApplicationAdded.Subscribe(refresh);
  subscriptions_ += changes.onGroupApplicationDeleted.Subscribe(refresh);
  subscriptions_ += changes.onGroupApplicationAccepted.Subscribe(refresh);
  subscriptions_ += changes.onGroupApplicationRejected.Subscribe(refresh);
  subscriptions_ += changes.onGroupInfoChanged.Subscribe(refresh);
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [this](const sdk::GeneralMsgData& reply) {
        // The dispatcher passes on replies of many kinds, so this one is picked out by its event
        // name.
        if (reply.event() == "group.application.response") RefreshView();
      });
  RefreshView();
}

// They are no news to whoever sees them.
void GuildRequestPanel::Update() {
  GuildModule& clan = GameManager::GuildModule();
  // The count is checked first, so that updates with nothing new do not clear it again and again.
  if (clan.GetGuildApplicationRedPoint() > 0) clan.ClearGuildApplicationRedPoint();
}

void GuildRequestPanel::RefreshView() {
  // Stays empty for a viewer without the power, who therefore sees the tip instead of the
  // applications.
  std::vector<LocalAdminGroupRequest> waiting;
  if (GuildModule::May(RolePowerType::GroupMangeApplication))
    waiting = GuildModule::GetGroupApplicationList(GuildModule::GroupID());
  noDataTip->SetActive(waiting.empty());
  applications.Show(
      waiting, &LocalAdminGroupRequest::userID,
      [this](GuildRequestMemberItem& row, const LocalAdminGroupRequest& application) {
        row.Show(application);
        // Both buttons get the same handler with a different answer. Set replaces the one from the
        // last fill, where Add would pile them up and one tap would answer several times. The
        // application is held as a copy, since the list it comes from ends with this call.
        for (const auto& [button, answer] : {std::pair(row.agreeBtn.Get(), Constant::AcceptApplication),
                                             std::pair(row.refuseBtn.Get(), Constant::RejectApplication)})
          button->onClick.Set([this, application, answer = answer] {
            GuildModule::Group().ProcessGroupApplication(application.groupID, application.userID, answer);
            // Redraws straight after sending, without waiting for an event.
            RefreshView();
          });
      });
  // With nobody waiting this stays empty, and RefreshWithProfiles returns without a query.
  std::vector<std::string> ids;
  for (const auto& application : waiting) ids.push_back(application.userID);
  RefreshWithProfiles(applications, std::move(ids));
}

}  // namespace game
