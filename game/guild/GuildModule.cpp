/*
 * Turns the social client's events into notices and red dots, and keeps the books for the goods
 * that clan members give each other. Init subscribes to the social signals; from then on an event
 * leads to a recount, a notice or both. The clan itself is read from the social client's store at
 * each call, so nothing here goes stale when the player changes clans. Help requests and gifts are
 * counted locally before the server has answered, and its later messages overwrite those counts.
 */
#include "game/guild/GuildModule.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Lookup.h"
#include "engine/core/Numbers.h"
#include "engine/core/SettingsStore.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConfig.h"
#include "game/guild/bridge/SocialTexts.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/chat/ChatContent.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/items/ItemCells.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Social.h"
#include "game/rules/ClanHelp.h"
#include "game/rules/TaskType.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/Intimacy.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/socialsdk/users/UserState.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// In seconds. A year is 365 days flat.
constexpr int64_t kHour = 3600, kDay = 24 * kHour, kYear = 365 * kDay;

// A role that is neither president nor vice president, an unknown number included, reads as a
// member. The result also serves as a stem: the key for the role's description is this one with
// "_des" behind it.
std::string RoleKey(int role) {
  if (role == int(GuildRoleType::President)) return "guild_member_role_president";
  return role == int(GuildRoleType::VicePresident) ? "guild_member_role_vice_president"
                                                   : "guild_member_role_member";
}

// The group is taken only to fit the signals for joining and leaving. Without a screen there is
// nothing to refresh.
void RefreshTeamButton(const LocalGroup&) {
  if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->RefreshLevelUnLock();
}

// An application may be accepted while the player does something else. During the sign-in, old clans arrive.
void Welcome(const LocalGroup& joined) {
  // A team gives no welcome, and neither does a clan that the player owns, since its founder
  // hasn't been let in by anyone.
  if (joined.groupType == GroupType::Clan && !SocialHelper::IsSelf(joined.ownerUserID) &&
      Run::Get<Situation>().isMainSceneLoaded)
    Toast("guild_toast_tip_guild_join_success");
}

ws::UserInfo PersonOf(const std::string& userId) { return VMTransfer::Transfer(UserDB::GetUserInfo(userId)); }

void TellInvitation(const LocalGroupInvite& invite) {
  const bool isToClan = invite.groupType == GroupType::Clan;
  PeopleNews::Tell(isToClan ? "Received_clan_invitation_from" : "Received_invitation_from",
                   PersonOf(invite.inviterUserID));
}

void TellApplication(const LocalGroupRequest& request) {
  if (PeopleNews::IsNew(request.reqTime))
    PeopleNews::Tell("Received_application_from", PersonOf(request.userID));
}

// Whatever is said where the player belongs is meant for them. Of the world's talk it is what names them.
void TellMessage(const MsgStruct& message) {
  // The send time is in milliseconds and IsNew takes seconds, hence the division: 1700000000500
  // goes in as 1700000000.
  if (SocialHelper::IsSelf(message.sendID) || !PeopleNews::IsNew(message.sendTime / 1000)) return;
  const auto tell = [&](std::string_view news, const Phrase& said = {}) {
    // The conversation is looked up when the news is about to be told. One that isn't stored, or
    // has nothing unread, gives no banner, whatever the kind of message.
    const auto conv = ConversationDBUtil::GetLocalConversation(message.convId);
    if (conv && conv->unreadCount > 0) PeopleNews::Tell(news, PersonOf(message.sendID), {}, said);
  };
  const auto kind = ChatList::KindFor(ChatContentData(message));
  if (kind == ChatList::OrderHelp && FriendDB::IsFriend(message.sendID))
    return;  // who asks all friends as well
  // Pleas have to be handled before the test for plain chat below, which would drop them.
  if (kind == ChatList::ProductHelp || kind == ChatList::OrderHelp) return tell("Received_clan_plea_from");
  if (kind != ChatList::Chat) return;
  // Tested before the kind of talk, so that a message in the clan's chat that names the player is
  // told once, as a mention, and not as a clan message.
  if (message.atElem && message.atElem->isAtSelf) return tell("Received_mention_from");
  constexpr std::pair<int, std::string_view> kOwnTalks[] = {
      {ChatConst::SingleChatType, "Received_message_from"},
      {ChatConst::TeamChatType, "Received_team_message_from"},
      {ChatConst::ClanChatType, "Received_clan_message_from"}};
  constexpr int kLetters = 22;  // that a banner has room for
  // A session type without a row here, such as the world's talk, gives no banner.
  for (const auto& [type, news] : kOwnTalks)
    if (message.sessionType == type)
      tell(news, ChatViewExt::Excerpt(SocialSdk::Get().localization->GetContentText(message), kLetters));
}

// Whoever applies is told to wait for the answer, and one who is accepted hears of it as a new member.
void TellRejection(const LocalAdminGroupRequest& application) {
  // The rejection of somebody else's application passes without a notice.
  if (SocialHelper::IsSelf(application.userID))
    EventTipMessage::ShowTipMessage(LanguageHelper::Format("guild_request_rejected", application.groupName));
}

// Whoever was away hears of it once they are at home.
void TellRemoval(const LocalGroup& group) {
  if (group.groupType != GroupType::Team && group.groupType != GroupType::Clan) return;
  // The text is made now and held by value, because the notice may be shown long after the group
  // passed in here is gone.
  const auto tell = [text = LanguageHelper::Format("group_removed", TeamHandler::NameOf(group))] {
    EventTipMessage::ShowTipMessage(text);
  };
  if (Run::Get<Situation>().isMainSceneLoaded) return tell();
  // The group's ID is part of the key, so that removals from two groups are kept apart while they
  // wait.
  GameManager::UIModule().ShowModuleDialogOrCache({"RemovedFrom" + group.groupID, tell});
}

// Whose fault it is depends on who was to join. The refusal of a new team tells its kind only when it is for
// the guest's sake.
bool IsAboutOther(const sdk::GeneralMsgData& reply) {
  // The reply to a founding names the new group, and its type decides: for a team the trouble lies
  // with the guest, for a clan with the founder. Inviting and answering an application are about
  // another person in any case. Other events are about the player.
  if (reply.event() == "group.create")
    return int(WSUtils::Read<sdk::CreateGroupResp>(reply.data()).groupinfo().grouptype()) ==
           int(GroupType::Team);
  return reply.event() == "group.invite.users" || reply.event() == "group.application.response";
}

// Replies to other than group events, and those that aren't refusals, are left alone. A full clan
// has a text of its own, and only the code for having joined another group needs to know whom it
// is about. With that code, a refused invitation says that the other has joined elsewhere, while
// an event not named in IsAboutOther says it of the player.
void TellRefusal(const sdk::GeneralMsgData& reply) {
  if (!reply.event().starts_with("group.") || !WSUtils::IsRefusal(reply.errcode())) return;
  if (reply.errcode() == Constant::GroupReachedMemberLimit) return Toast("clan_member_full");
  if (reply.errcode() != Constant::PlayerJoinedAnotherGroup) return Toast("group_refused");
  Toast(IsAboutOther(reply) ? "group_other_joined_another" : "group_joined_another");
}

// Notes on this device, for each user, until when a notice counts as recent. No notice is held back for it.
void NoteOrderHelp() {
  constexpr auto kCooldown = "LaborOrderHelpInfoCooldownTime";
  SettingsStore& settings = Run::Get<SettingsStore>();
  std::map<std::string, int64_t> until;
  // A note that can't be read is dropped whole, so that no half-read entries are written back
  // below.
  if (!FromJson(settings.GetString(kCooldown, "{}"), until, kCooldown).empty()) until.clear();
  // A user without an entry gets 0 here, which is long past, so a new time is noted.
  int64_t& own = until[SocialHelper::UserId()];
  // A time that still runs isn't prolonged. Noted at 1000 it lasts until 4600, and another notice
  // at 2000 leaves it at that.
  if (own > DateUtil::NewDate()) return;
  own = DateUtil::NewDate() + kHour;
  settings.SetString(kCooldown, ToJson(until));
}

}  // namespace

void GuildModule::Init() {
  SocialController& social = SocialController::Instance();
  // Takes arguments of whatever kind, so that one function fits signals with different parameters.
  // The recount reads the stores afresh and needs none of them.
  const auto recount = [this](const auto&...) { RefreshSocialRedPoint(); };
  // Ends the subscriptions of an earlier Init. Without this a second one would have each event
  // handled twice, with two banners for one message.
  listeners_.End();
  listeners_ += social.convHandler.listener.onConvAllSync.Subscribe(recount);
  listeners_ += social.convHandler.listener.onConvSync.Subscribe(recount);
  listeners_ += social.convHandler.listener.onConvChanged.Subscribe(recount);
  listeners_ += social.chatNotify.listener.onRecvHistory.Subscribe(recount);
  listeners_ += Group().listener.onJoinedGroupsChange.Subscribe(recount);
  listeners_ += Group().listener.onGroupInfoChanged.Subscribe(recount);
  listeners_ += Group().listener.onGroupBeInvited.Subscribe(recount);
  listeners_ += Group().listener.onGroupBeInvited.Subscribe(TellInvitation);
  listeners_ += Group().listener.onGroupApplicationAdded.Subscribe(TellApplication);
  listeners_ += social.chatNotify.listener.onRecvNewMessage.Subscribe(TellMessage);
  listeners_ += Group().listener.onJoinedGroupAdded.Subscribe(RefreshTeamButton);
  listeners_ += Group().listener.onJoinedGroupAdded.Subscribe(Welcome);
  listeners_ += Group().listener.onGroupApplicationRejected.Subscribe(TellRejection);
  listeners_ += Group().listener.onJoinedGroupDeleted.Subscribe(RefreshTeamButton);
  listeners_ += Group().listener.onRemovedFromGroup.Subscribe(TellRemoval);
  listeners_ += Group().listener.onJoinedGroupsChange.Subscribe([](const LocalGroup& group) {
    if (group.groupType == GroupType::Clan) Publish(PushUpdateTask{{TaskType::JoinGuild}});
  });
  // The answer to GetGroupRec arrives here and replaces the former list as a whole.
  listeners_ += Group().listener.onGroupClanRecommendResp.Subscribe(
      [this](const std::vector<LocalGroup>& clans) { recommendGuildList_ = clans; });
  listeners_ += social.socialSdkMsgDispatcher.onReceiveMsg.Subscribe(TellRefusal);
  // The signals tell only of changes from now on, so what is already stored has to be counted once
  // by hand.
  RefreshSocialRedPoint();

  std::vector<std::string> members;
  for (const LocalGroupMember& member : GetMemberList()) members.push_back(member.userID);
  if (!members.empty())
    GameManager::FriendsDataManager().QueryUserInfosForType(std::move(members), QueryUserInfoType::groupInfo);
}

// --- The own clan ---

void GuildModule::InviteToClan(const std::string& userId) {
  // The toast doesn't wait for the server. If the invitation is refused, TellRefusal shows a
  // second one.
  Group().InviteUserToGroup(GroupID(), {userId});
  Toast("team_invite");
}

SocialGroup& GuildModule::Group() { return SocialController::Instance().group; }

// The action runs at each reply that fits, not just at the next one, for as long as the
// subscription lasts. Replies are matched by the event's name alone, so one to a request made
// elsewhere counts too. Both arguments are moved into the function since they have to outlive this
// call.
Subscription GuildModule::OnAgreed(std::string event, std::function<void()> action) {
  return SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [event = std::move(event), action = std::move(action)](const sdk::GeneralMsgData& reply) {
        if (reply.event() == event && !WSUtils::IsRefusal(reply.errcode())) action();
      });
}

std::string GuildModule::GroupID() { return ClanHandler::GetLocalClan().value_or(LocalGroup()).groupID; }

// Outside a clan, or without a stored role, the result is 0: a mask with no power set.
uint32_t GuildModule::GetSelfLocalGroupRole() {
  const auto role = IsInClan() ? ClanHandler::GetMemberRoleData(SocialHelper::UserId()) : std::nullopt;
  return role ? role->rolePower : 0;
}

std::vector<LocalAdminGroupRequest> GuildModule::GetGroupApplicationList(const std::string& groupId) {
  auto waiting = GroupDB::GetAdminGroupApplicationByGroupID(groupId, true);
  // Answers that are still on their way to the server take their applicants off the list at once.
  // The store isn't touched, so an application shows again if its answer leaves the queue without
  // having been accepted.
  for (const auto& answer : Underway::All<sdk::GroupApplicationResponseReq>("group.application.response"))
    std::erase_if(waiting, [&](const auto& one) { return one.userID == answer.fromuserid(); });
  // Cut only after the answered ones are gone, so that they take up no places. Of 110 stored with
  // 5 being answered, 105 are left and 100 returned.
  if (waiting.size() > ApplyLimit) waiting.resize(ApplyLimit);
  return waiting;
}

std::pair<std::string, Phrase> GuildModule::GetUserGuideInfo() {
  const auto clan = ClanHandler::GetLocalClan();
  if (!clan) return {};
  return {clan->groupName, GetGuildMemberRoleLanguageKey(ClanHandler::GetMemberRole(SocialHelper::UserId()))};
}

std::optional<LocalGroup> GuildModule::GetGroupInfo(const std::string& groupId) {
  // The record of a joined group goes before the cache, which serves for groups that the player
  // isn't in.
  if (auto joined = GroupDB::GetJoinedGroup(groupId)) return joined;
  if (auto cached = GroupDB::LoadGroupInfoCache(groupId)) return cached->localGroup;
  return {};
}

// --- Texts ---

Phrase GuildModule::GetGuildMemberRoleLanguageKey(int role) { return LanguageHelper::Text(RoleKey(role)); }
Phrase GuildModule::GetGuildMemberRoleDesLanguageKey(int role) {
  return LanguageHelper::Text(RoleKey(role) + "_des");
}

// Any rule other than open entry, an unknown number as well, reads as needing an application.
Phrase GuildModule::GetGuildLimitLanguageKey(int entryRule) {
  const bool isOpen = entryRule == int(GuildCompetenceType::PermissionOfAnyPerson);
  return LanguageHelper::Text(isOpen ? "guild_limit_entry_anyone" : "guild_limit_entry_application");
}

Phrase GuildModule::GetLanguageName(const std::string& code) {
  const std::string key = "setting_language_" + code;
  // A language that has no translated name goes by the manifest's own string for its code.
  return LanguageHelper::TextIsExist(key) ? LanguageHelper::Text(key)
                                          : Phrase(Run::Get<LangManifest>().GetLanguageStr(code));
}

std::string GuildModule::MemberCountOf(const LocalGroup& clan) {
  return fmt::format("{}/{}", clan.memberCount, GuildMemberMax);
}

int64_t GuildModule::GetUserLoginTime(const std::string& userId) {
  const UserStateData state = SocialSdk::UserStateMod().GetUserStateData(userId);
  // Measured by the server's clock, so that a wrong clock on the device doesn't shift it.
  return state.stateType == UserStateType::OnLine
             ? 0
             : SocialSdk::Get().getServerTimestampFunc() - state.lastOnline;
}

Phrase GuildModule::GetUserState(const std::string& userId) {
  if (SocialHelper::IsSelf(userId) ||
      SocialSdk::UserStateMod().GetUserStateData(userId).stateType == UserStateType::OnLine)
    return LanguageHelper::Text("online");
  const int64_t away = GetUserLoginTime(userId);
  // The limits belong to the smaller unit: 3600 seconds is still just now, and 86400 is 24 hours,
  // while 86401 is 1 day. In between lrint rounds to the nearest, and halves to the even number,
  // so 5400 seconds (1.5 hours) and 9000 seconds (2.5 hours) both give 2. A last visit slightly
  // ahead of the clock gives a negative time and reads as just now.
  if (away <= kHour) return LanguageHelper::Text("just_now");
  if (away <= kDay) return LanguageHelper::Format("hour_ago", std::lrint(float(away) / kHour));
  if (away <= kYear) return LanguageHelper::Format("day_ago", std::lrint(float(away) / kDay));
  return LanguageHelper::Text("month_ago");
}

// --- Finding and founding ---

bool GuildModule::IfRefreshGroupRec() const {
  // An empty list is always worth asking for again. A filled one holds for 300 seconds, and is old
  // from the 301st.
  return recommendGuildList_.empty() || DateUtil::NewDate() - lastGetGroupRecTime_ > GetGroupRecInterval;
}

void GuildModule::GetGroupRec() {
  // The time is that of asking, not of the answer, so a slow answer doesn't lengthen the interval.
  lastGetGroupRecTime_ = DateUtil::NewDate();
  Group().GetClanRecommend();
}

ItemConf GuildModule::CreateGuildCostItem() {
  const auto& cost = Run::Get<GameManager>().GameConfigResp().gameconfig().creategroupcost();
  // Item and count are taken together or not at all. If either is 0, the price is the default of
  // 100.
  return cost.itemid() && cost.itemcnt() ? ItemConf{cost.itemid(), cost.itemcnt()}
                                         : ItemConf{kDiamondKey, 100};
}

int GuildModule::CreateGuildUnlockLevel() {
  const auto& settings = Run::Get<GameManager>().GameConfigResp().gameconfig().clientexcfg();
  const auto found = settings.find("createGroupLv");
  const auto level = found == settings.end() ? std::nullopt : ParseNumber<int64_t>(found->second);
  // A setting that is missing or isn't a number gives the highest level, so that a faulty
  // configuration keeps founding locked rather than open to everyone.
  return int(level.value_or(LevelInfo::GetMaxLevel()));
}

// --- Red dots ---

SocialPanelTabType GuildModule::GetShowChatPanelType() const {
  using enum SocialPanelTabType;
  // The order is the precedence: with 3 unread for the clan and 5 notices, the clan's page is
  // shown. The team's count has no say here, and with nothing else unread the world's chat is
  // shown.
  if (unread_.FriendCount > 0) return FriendsPage;
  if (unread_.GuildCount > 0) return ClanPage;
  return unread_.SocialCount > 0 ? NotifyPage : WorldChat;
}

// Counts friends, clan and team from zero each time, so that it may run after any event without
// adding twice. SocialCount stays as it is, since RefreshNotifyRedPoint alone sets it.
void GuildModule::RefreshSocialRedPoint() {
  const std::string clanChat = GroupConversationId(ChatConst::ClanChatType, GroupID()),
                    teamChat = GroupConversationId(ChatConst::TeamChatType, TeamHandler::GetTeamId());
  unread_.FriendCount = 0;
  // An invitation adds 1, however many there are. With 2 applications, invitations to clans and 5
  // unread messages in the clan's chat, the count ends at 8.
  unread_.GuildCount = GetGuildApplicationRedPoint() + TeamInviteHandler::Newest(GroupType::Clan).has_value();
  unread_.TeamCount = int(TeamInviteHandler::Newest().has_value());
  for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList()) {
    if (conv.conversationType == ChatConst::SingleChatType) unread_.FriendCount += conv.unreadCount;
    if (conv.conversationID == clanChat) unread_.GuildCount += conv.unreadCount;
    if (conv.conversationID == teamChat) unread_.TeamCount += conv.unreadCount;
  }
  Publish(unread_);
}

void GuildModule::RefreshNotifyRedPoint() {
  unread_.SocialCount = GameManager::SocialRecordModule().SocialRedPoint();
  Publish(unread_);
}

int GuildModule::GetGuildApplicationRedPoint() const {
  // What was last heard of may have been for another clan, where the player was before.
  const bool canAnswer = applications_ > 0 && May(RolePowerType::GroupMangeApplication) &&
                         !GetGroupApplicationList(GroupID()).empty();
  // The stored list only decides whether there is anything to answer; the number is the one last
  // reported. A report of 3 gives 3 while the list has an entry, and 0 once it is empty.
  return canAnswer ? applications_ : 0;
}

// The count replaces the former one and isn't added to it, so 0 clears the dot. Other keys are
// ignored.
void GuildModule::SocialRedDotHandler(const std::string& key, int count) {
  if (key != SocialSdk::RedDotKey_ClanMainApplication) return;
  applications_ = count;
  RefreshSocialRedPoint();
}

// --- Help with goods ---

bool GuildModule::MayAskForHelp() const {
  // Both must hold: the wait is over, and requests are left. Time alone doesn't lower the count;
  // that takes new data from the server or SpeedHelpData.
  return DateUtil::NewDate() >= helpData_.resethelpts() && helpData_.reqhelpcnt() < helpData_.maxreqcnt();
}

std::function<void()> GuildModule::WayToAskFor(const std::vector<ItemConf>& missing) {
  std::vector<ItemConf> wishes;
  // An item without a limit, or with 0, can't be asked for and is left out. The others are capped:
  // 30 missing with a limit of 20 makes a wish for 20.
  for (const auto& [id, num] : missing)
    if (const int most = ValueOr(helpData_.reqitemlimit(), id); most > 0)
      wishes.push_back({id, std::min(num, most)});
  // The empty function tells the caller that there is no way to ask, so it has to be tested before
  // it is called.
  if (!IsInClan() || !MayAskForHelp() || wishes.empty()) return {};
  // The wishes are copied, as the function may be called long after this method has returned.
  return [this, wishes] {
    std::vector<ItemConf> asked;  // each is a request of its own, of which there may not be enough
    for (const ItemConf& wish : wishes) {
      // Asked anew before each request, because SenHelpReq has just booked one. With 2 left and 3
      // wishes, the first two are sent and named in the notice, and the third is dropped.
      if (!MayAskForHelp()) break;
      SenHelpReq(wish.id, wish.num);
      asked.push_back(wish);
    }
    EventTipMessage::ShowTipMessage(LanguageHelper::Format("ask_clan_told", ListOf(asked)));
  };
}

void GuildModule::SenHelpReq(int itemId, int count) {
  // Booked before the server answers, so that MayAskForHelp is right at once for the next wish.
  helpData_.set_reqhelpcnt(helpData_.reqhelpcnt() + 1);
  // The last request starts the wait. With 3 allowed and an expiry of 7200, the third one made at
  // 1000 blocks asking until 8200. Since only equality counts, a call beyond the limit wouldn't
  // push the end further back.
  if (helpData_.reqhelpcnt() == helpData_.maxreqcnt())
    helpData_.set_resethelpts(DateUtil::NewDate() + helpData_.expiretime());
  // How many are wished for goes into requestcnt, while the item's own count stays at 1.
  ws::HelpRequestInitiateReq request({.requestcnt = count});
  *request.mutable_initiateitem() = ws::CommonItemInfo({.itemid = itemId, .itemcnt = 1});
  WebsocketClient::SendEvent("help.request.initiate", request);
}

// Changes the local copy only. No message is sent and HelpInfoSyncAction isn't raised, so a view
// that shows the wait has to be refreshed by the caller.
void GuildModule::SpeedHelpData() {
  helpData_.set_reqhelpcnt(0);
  helpData_.set_resethelpts(0);
}

// The entry stays the map's own. Adding others doesn't move it, but its content changes with gifts
// and answers.
const ws::HelpContent* GuildModule::GetHelpContentById(const std::string& helpId) const {
  return FindValue(helpContents_, helpId);
}

void GuildModule::SendHelpQueryContent(const std::vector<ws::HelpInitiate>& requests) {
  ws::HelpQueryContent query;
  for (const ws::HelpInitiate& request : requests) *query.add_queryhelp() = request;
  WebsocketClient::SendEvent("help.query.content", query);
}

void GuildModule::SendHelpClick(const ws::HelpContent& request, Object* from) {
  const ItemConfData* goods = ItemInfo::GetItemConfById(request.itemlist().itemid());
  // The goods are looked up before anything is taken, so an unknown item costs nothing. If the
  // player can't pay, the gift ends here, with no reward, message or count.
  if (!goods ||
      !GameManager::PlayerData().SubItem(request.itemlist().itemid(), request.itemlist().itemnumber()))
    return;
  ws::HelpClickReq click;
  *click.mutable_helpinitiate() =
      ws::HelpInitiate({.helpid = request.helpid(), .userid = request.initiator()});
  // The reward is worked out here and credited at once, without waiting for the server's answer to
  // the click.
  const std::vector<ItemConf> reward = HelperReward(helpData_, goods->tradeSellList);
  GameManager::PlayerData().AddPlayerResources({.itemList = reward, .startObject = from});
  WebsocketClient::SendEvent("help.click", click);
  Intimacy::TellHelper(reward, request.initiator());
  // An entry that is already there is kept, and the request passed in only fills a gap. If 4 gifts
  // are known and the caller's copy says 3, the count becomes 5.
  ws::HelpContent& known = helpContents_.try_emplace(request.helpid(), request).first->second;
  known.set_currpg(known.currpg() + 1);
  HelpContentChange.Raise();
}

// Nothing else would correct what was counted for a gift that wasn't taken.
void GuildModule::OnHelpClick(const ws::Resp& resp) {
  // Asks again only for the request that the refused click was meant for. The answer goes through
  // OnHelpRequestInitiate, which sets the count right.
  if (resp.pushdata().errcode() != 0)
    SendHelpQueryContent({Underway::Answered<ws::HelpClickReq>().helpinitiate()});
}

void GuildModule::PushOrderHelpInfo() {
  if (!GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::LaborUnion) || !IsInClan() ||
      Run::Get<Situation>().IsInGuide())
    return;
  NoteOrderHelp();
  // The notice carries nothing but its type. Its serialized form is binary, so it travels through
  // the chat as Base64 text.
  const ws::CustomMsg notice({.customtype = ws::CustomType_Order_Help});
  SocialController::Instance().integration.SendCustomMessage(ToBase64(notice.SerializeAsString()), GroupID(),
                                                             ChatConst::ClanChatType);
}

void GuildModule::OnHelpInfoSync(const ws::HelpData& message) {
  // Replaces the copy as a whole, so what SenHelpReq has booked ahead gives way to the server's
  // numbers.
  helpData_ = message;
  HelpInfoSyncAction.Raise();
}

void GuildModule::OnHelpRequestInitiate(const ws::HelpQueryContentResp& message) {
  // The server tells of one gift after the other, while the player has given more already.
  const bool isGiving = Underway::Has("help.click");
  for (const auto& [id, content] : message.helpcontentmap()) {
    ws::HelpContent& known = helpContents_[id];
    // While a click is under way the count may not fall back: 5 known here against 4 from the
    // server stays at 5. With none under way the server's 4 is taken, which also undoes a refused
    // gift. This has to be worked out before the next line overwrites the known count. A request
    // seen for the first time starts from a fresh entry, so the server's number stands.
    const int given = isGiving ? std::max(known.currpg(), content.currpg()) : content.currpg();
    known = content;
    known.set_helpid(id);  // only the key has to tell it
    known.set_currpg(given);
  }
  HelpContentChange.Raise();
}

}  // namespace game
