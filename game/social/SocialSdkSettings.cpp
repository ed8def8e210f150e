/*
 * Supplies the social SDK with what it needs from the game, and owns its connection. The hooks are
 * filled in once, when Wiring is first asked for; Setup then runs at each sign-in or reconnect,
 * closing the old socket, storing the user and opening a new one. The static getters read the user
 * from the same Wiring, so they give the values of the latest Setup.
 */
#include "game/social/SocialSdkSettings.h"

#include "engine/core/Hash.h"
#include "engine/core/Numbers.h"
#include "engine/net/Network.h"
#include "engine/platform/Window.h"
#include "game/config/ConfigManager.h"
#include "game/guild/GuildModule.h"
#include "game/guild/WorldChatModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/SocialTexts.h"
#include "game/guild/bridge/SocialWebsocketImpl.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/ServerTimeManager.h"

namespace game {
namespace {

constexpr int kBinaryContent = 301;

void FillHooks(SocialSdk& sdk) {
  sdk.localization = std::make_unique<DefaultSocialLocalizationImpl>();
  sdk.getServerTimestampFunc = [] { return Run::Get<ServerTimeManager>().GetServerTimestamp(); };
  sdk.getClanConfig = SocialSdkSettings::GetTestClanConfig;
  sdk.getFriendConfig = SocialSdkSettings::GetTestFriendConfig;
  sdk.copyToClipboardFunc = [](const std::string& text) {
    Run::Get<Window>().SetClipboard(text);
    return true;
  };
  sdk.getLanguageNameFunc = [](const std::string& code) {
    return Run::Get<LangManifest>().GetLanguageStr(code);
  };
  sdk.getGroupReqPerPageCountLimit = [] { return SocialSdkSettings::kPerPageCountLimit; };
  // The hook is stored in the very object that it refers to. It looks up translateRespAction when
  // a request comes, so that action may be set later than this hook.
  sdk.translateReqAction = [&sdk](const sdk::TranslateMsg& request) {
    Forget(WorldChatModule::GetTranslateByHttp(request, sdk.translateRespAction, sdk.translateRespAction));
  };
  sdk.parseFromBase64Action = [](const sdk::MsgData& message) {
    return message.contenttype() == kBinaryContent;
  };
  // This adds a handler where the lines above assign one, so filling the same SDK twice would
  // handle each count twice.
  sdk.eventRedDot.Add(
      [](const std::string& key, int count) { GameManager::GuildModule().SocialRedDotHandler(key, count); });
}

// Owns the socket, while the SDK holds just a plain pointer to it. Connect expects Disconnect to
// have run, since replacing a live socket would destroy it without Close.
struct Wiring {
  Wiring() {
    Network::Get();  // it has to outlast the connection
    FillHooks(SocialSdk::Get());
  }
  ~Wiring() { Disconnect(); }

  void Disconnect() {
    // The SDK must let go of the pointer before the socket is destroyed. The member is emptied
    // before Close too, so whatever Close sets off finds no socket here.
    SocialSdk::Get().websocket = nullptr;
    if (websocket) std::exchange(websocket, nullptr)->Close();
  }
  void Connect() {
    websocket = std::make_unique<SocialWebsocketImpl>();
    // Set before connecting, so that the SDK already knows the socket when the first events
    // arrive.
    SocialSdk::Get().websocket = websocket.get();
    websocket->Connect();
  }

  std::string userId, token;
  std::unique_ptr<SocialWebsocketImpl> websocket;
};

}  // namespace

void SocialSdkSettings::Setup(const std::string& userId, const std::string& token) {
  Wiring& wiring = Run::Get<Wiring>();
  // Closed before the id and token change, so that the old connection never runs under the new
  // user.
  wiring.Disconnect();
  // The id names a file.
  wiring.userId = std::to_string(ParseNumber<int64_t>(userId).value_or(0));
  wiring.token = token;
  SocialSdk::Setup(GetServerId, GetSelfUserId, UserDBCache::UpdateUserInfoEx);
  wiring.Connect();
}

std::string SocialSdkSettings::GetSelfUserId() { return Run::Get<Wiring>().userId; }
std::string SocialSdkSettings::GetSelfUserToken() { return Run::Get<Wiring>().token; }
std::string SocialSdkSettings::GetWsUrl() { return ConfigManager::CurrentConfig().chatWsUrl; }
std::string SocialSdkSettings::GetWsUrlSuffix() { return ConfigManager::CurrentConfig().chatWsSuffix; }

std::string SocialSdkSettings::GetHttpHeader() {
  return ToBase64(
      R"({"svc":25,"cvc":100,"device":"Phone","uid":"3f2a9c1e-7b4d-4e60-a8c5-1d9e0b6f7a24",)"
      R"("chan":"10001","adid":"","gaid":"8c5d1b7e-2f93-4a06-b4e1-6a0c9d3f5e72","network":"wifi",)"
      R"("lang":"en_US"})");
}

std::shared_ptr<ClanConfig> SocialSdkSettings::GetTestClanConfig() {
  const auto config = std::make_shared<CustomClanConfig>();
  config->clanRoleLimit = kClanRoleLimit;
  config->clanMemberLimit = kClanMemberLimit;
  for (int badge = 1; badge <= kClanBadges; ++badge)
    config->clanDefaultProfile.push_back({fmt::format("local://clan_1_{}", badge)});
  const auto& cost = Run::Get<GameManager>().GameConfigResp().gameconfig().creategroupcost();
  // With a count of 0 no price is added, and createClanSpend stays empty.
  if (cost.itemcnt() > 0) config->createClanSpend.push_back({cost.itemid(), cost.itemcnt()});
  return config;
}

FriendConfig SocialSdkSettings::GetTestFriendConfig() {
  return {.friendLimit = 50, .reciprocalUnfriend = false};
}

}  // namespace game
