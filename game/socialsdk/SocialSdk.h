// The client of the social server: users, friends, groups and chat, kept in a store on the device. It knows
// nothing of the game, which fills the hooks below (game/social/SocialSdkSettings.h).
//
//   subscriptions_ += SocialSdk::FriendMod().listener.onFriendAdded.Subscribe([](const LocalFriend&) { … });
//   SocialSdk::FriendMod().AddFriend("90002");
//
// An operation only sends its request. What the server then tells is stored first, and announced afterwards.
// The modules and their signals last for the run: who listens goes on hearing after a reconnect.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Phrase.h"
#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "engine/core/Task.h"
#include "game/protocol/SocialFwd.h"
#include "game/rules/ChatConst.h"

namespace game {

class DB;
class Friend;
class User;
class UserState;
class UsersInterface;
struct MsgStruct;

class WebsocketInterface {
 public:
  virtual ~WebsocketInterface() = default;
  virtual void Connect() = 0;
  virtual void Close() = 0;
  virtual Task<bool> InsureConnect() = 0;
  virtual int GetIdentifierConstForSendMsg() const = 0;
  // False when the frame is lost. It may also be kept until there is a connection.
  virtual bool SendMessage(const std::string& bytes) = 0;
  // Base64 of a JSON object.
  virtual std::string GetConnHeader() const = 0;
};

class LocalizationInterface {
 public:
  virtual ~LocalizationInterface() = default;
  virtual Phrase Get(std::string_view key) const = 0;
  virtual Phrase Get(std::string_view key, const std::vector<Phrase>& arguments) const = 0;
  // In one line, and no markup.
  virtual std::string GetContentText(const MsgStruct& message) const = 0;
};

struct ClanConfig {
  struct Profile {
    std::string profile;  // the address of a badge
  };
  virtual ~ClanConfig() = default;

  int clanRoleLimit = 0, clanMemberLimit = 0;
  std::vector<Profile> clanDefaultProfile;
  std::vector<int> clanNameLimit, selectPower;
};

struct FriendConfig {
  int friendLimit = 0;
  bool reciprocalUnfriend = false;  // whoever removes the player leaves the player's list too
};

struct ConversationConfig {
  std::set<std::string> privateSpecialConv;  // users whose messages have a red dot of their own
};

struct UserAvatarConfig {
  std::vector<std::string> avatar;
};

struct LocalizationConst {
  static constexpr auto key_just_now = "just_now", key_min_ago = "min_ago", key_hour_min_ago = "hour_min_ago",
                        key_hour_ago = "hour_ago", key_day_hour_ago = "day_hour_ago", key_day_ago = "day_ago";
};

class SocialSdk {
 public:
  static constexpr auto RedDotKey_PrivateChat = "PrivateChat",
                        RedDotKey_PrivateSpecialChat = "PrivateSpecialChat", RedDotKey_ClanChat = "ClanChat",
                        RedDotKey_GroupChat = "GroupChat", RedDotKey_TeamChat = "TeamChat",
                        RedDotKey_WorldChat = "WorldChat",
                        RedDotKey_FriendsApplication = "FriendsApplication",
                        RedDotKey_ClanMainApplication = "ClanMainApplication",
                        RedDotKey_AvatarUnlock = "AvatarUnlock";

  SocialSdk();
  ~SocialSdk();
  static SocialSdk& Get() { return Run::Get<SocialSdk>(); }

  // Opens the user's store, before each connection. For another user, all that was in memory is forgotten.
  static void Setup(std::function<int()> getAppIdFunc, std::function<std::string()> getSelfUserIdFunc,
                    std::function<void(const sdk::UserInfo&)> updateUserInfoExAction);
  // Forgets what holds for one connection only.
  static void Dispose();

  static DB& Db();
  static UsersInterface& UsersMgr() { return *Get().usersMgr_; }
  static User& UserMod();
  static Friend& FriendMod();
  static UserState& UserStateMod();

  // The transport's header with this client's version in it.
  static std::string GetHeader(const WebsocketInterface& websocket);
  static void SendEventRedDot(const std::string& key, int count);
  // What was sent last, for who begins to listen later.
  static int RedDot(const std::string& key) { return Get().redDots_[key]; }
  static void UpdateAvatarConfig(const UserAvatarConfig& config) { Get().onAvatarConfigUpdate.Raise(config); }

  // --- What the host hears ---
  Signal<const std::string& /*key*/, int /*count*/> eventRedDot;
  Signal<const std::string& /*key of a text*/> showTipFunc;
  Signal<const UserAvatarConfig&> onAvatarConfigUpdate;

  // --- What the host supplies ---
  WebsocketInterface* websocket = nullptr;  // its owner takes it back
  std::unique_ptr<LocalizationInterface> localization;
  std::function<int()> getAppIdFunc = [] { return 0; };
  std::function<std::string()> getSelfUserIdFunc = [] { return ""; };
  std::function<int64_t()> getServerTimestampFunc = [] { return 0; };  // seconds
  std::function<std::shared_ptr<ClanConfig>()> getClanConfig;
  std::function<FriendConfig()> getFriendConfig = [] { return FriendConfig(); };
  std::function<ConversationConfig()> getConvConfig = [] { return ConversationConfig(); };
  std::function<bool(const std::string&)> copyToClipboardFunc;
  std::function<std::string(const std::string& code)> getLanguageNameFunc;
  std::function<int()> getGroupReqPerPageCountLimit = [] { return kClanMemberLimit; };
  std::function<void(const sdk::TranslateMsg&)> translateReqAction;
  std::function<void(const sdk::UserInfo&)> updateUserInfoExAction;
  // Whether a message holds bytes, which are then kept as Base64.
  std::function<bool(const sdk::MsgData&)> parseFromBase64Action;

  // The host calls it with each translation.
  std::function<void(const sdk::TranslateMsg&)> translateRespAction;

 private:
  std::unique_ptr<UsersInterface> usersMgr_;
  std::string userId_;
  std::map<std::string, int> redDots_;
};

struct ClanManager {
  static std::shared_ptr<ClanConfig> GetConfig() { return SocialSdk::Get().getClanConfig(); }
  static bool HasPower(uint32_t mask, int power) { return mask >> (power & 31) & 1; }
};

}  // namespace game
