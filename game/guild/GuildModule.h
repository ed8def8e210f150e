// The player's clan. Its record, members and applications are the social client's; this adds the texts, the
// counts behind the chat's red dots, and the goods that members ask each other for.
#pragma once
#include "engine/ui/Group.h"
#include "game/config/records/ItemConf.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ChatConst.h"
#include "game/shell/BaseModule.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/socialsdk/groups/SocialGroup.h"

namespace game {

enum class GuildRoleType { President = 1, VicePresident = 50, Member = 99 };
enum class GuildCompetenceType {
  ApplyNeedVerificationInviteDirectly,
  ApplicationRequired,
  PermissionOfAnyPerson
};
enum class SocialPanelTabType { None, ClanPage, FriendsPage, NotifyPage, WorldChat };

// What the player hasn't read. Published on the event bus.
struct ChatRedPointInfo {
  int GuildCount = 0;  // what is unread in the clan's chat, and applications: both are behind that page
  int FriendCount = 0, SocialCount = 0;
  int TeamCount = 0;  // the team's chat, and an invitation, so that it interrupts no work
  int Sum() const { return GuildCount + FriendCount + SocialCount + TeamCount; }
};

class GuildModule : public BaseModule {
 public:
  static constexpr int GuildMemberMax = kClanMemberLimit, GetGroupRecInterval = 300, ApplyLimit = 100;

  GuildModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- The own clan, as it is stored at this moment; nothing outside of one ---
  static bool IsInClan() { return ClanHandler::IsInClan(); }
  static std::string GroupID();
  static std::vector<LocalGroupMember> GetMemberList() {
    return GroupDB::GetGroupMemberListByGroupID(GroupID());
  }
  // A bit for each power of the player's role.
  static uint32_t GetSelfLocalGroupRole();
  static bool May(RolePowerType power) { return ClanManager::HasPower(GetSelfLocalGroupRole(), int(power)); }
  // The applications that the player hasn't answered, the oldest first. A refusal brings one back.
  static std::vector<LocalAdminGroupRequest> GetGroupApplicationList(const std::string& groupId);
  // The clan's name and the player's role.
  static std::pair<std::string, Phrase> GetUserGuideInfo();
  // A clan or group that the player has joined, or has been told of.
  static std::optional<LocalGroup> GetGroupInfo(const std::string& groupId);
  // Sends what the player does. A refusal is told by a notice.
  static SocialGroup& Group();
  static void InviteToClan(const std::string& userId);
  // Whenever the server has done what was asked by that event.
  static Subscription OnAgreed(std::string event, std::function<void()> action);

  // --- Texts ---
  static Phrase GetGuildMemberRoleLanguageKey(int role);
  static Phrase GetGuildMemberRoleDesLanguageKey(int role);
  static Phrase GetGuildLimitLanguageKey(int entryRule);
  static Phrase GetLanguageName(const std::string& code);
  static std::string MemberCountOf(const LocalGroup& clan);
  // "Online", "3 h ago"
  static Phrase GetUserState(const std::string& userId);
  // Seconds since then; 0 for who is online.
  static int64_t GetUserLoginTime(const std::string& userId);

  // --- Finding and founding ---
  const std::vector<LocalGroup>& RecommendGuildList() const { return recommendGuildList_; }
  bool IfRefreshGroupRec() const;
  void GetGroupRec();
  static ItemConf CreateGuildCostItem();
  static int CreateGuildUnlockLevel();

  // --- Red dots ---
  const ChatRedPointInfo& Unread() const { return unread_; }
  int GetAllUnreadRedPointCount() const { return unread_.Sum(); }
  // The page that has news.
  SocialPanelTabType GetShowChatPanelType() const;
  void RefreshSocialRedPoint();
  // The feed has another count of unread entries.
  void RefreshNotifyRedPoint();
  void SocialRedDotHandler(const std::string& key, int count);
  // None for who has left the clan or can't answer them any more.
  int GetGuildApplicationRedPoint() const;
  void ClearGuildApplicationRedPoint() { SocialRedDotHandler(SocialSdk::RedDotKey_ClanMainApplication, 0); }
  bool IsInitShowChat = false;  // the world's chat is to ask the server for its past

  // --- Help with goods ---
  const ws::HelpData& HelpData() const { return helpData_; }
  bool MayAskForHelp() const;
  // Asks the clan for those that it may be asked for. Null when there are none, or no clan.
  std::function<void()> WayToAskFor(const std::vector<ItemConf>& missing);
  // Books the request, and sends it.
  void SenHelpReq(int itemId, int count);
  // The wait was bought off.
  void SpeedHelpData();
  // Null until the server has told.
  const ws::HelpContent* GetHelpContentById(const std::string& helpId) const;
  static void SendHelpQueryContent(const std::vector<ws::HelpInitiate>& requests);
  // Hands over one gift for that request, and takes the reward. The request has grown by it at once, so that
  // the next gift may follow. The reward's icons fly from `from`.
  void SendHelpClick(const ws::HelpContent& request, Object* from);
  // Tells the clan that the player asks for help with an order.
  static void PushOrderHelpInfo();
  void OnHelpInfoSync(const ws::HelpData& message);
  void OnHelpRequestInitiate(const ws::HelpQueryContentResp& message);
  void OnHelpClick(const ws::Resp& resp);
  Signal<> HelpContentChange, HelpInfoSyncAction;

 private:
  std::vector<LocalGroup> recommendGuildList_;
  int64_t lastGetGroupRecTime_ = 0;
  ChatRedPointInfo unread_;
  int applications_ = 0;
  ws::HelpData helpData_;
  std::map<std::string, ws::HelpContent> helpContents_;
  Subscriptions listeners_;
};

}  // namespace game
