/*
 * Keeps the notification switches in step with the server and registers the device's token over
 * HTTP. Switches come in by OnPushOfflineSettings and go out by RequestSetOfflineNotifySetting,
 * and both store them through Keep. The token is either at hand in the platform or announced later
 * to the subscription made in Init; both ways end in SendBandOfflineNotification.
 */
#include "game/account/notify/OfflineNotifyModule.h"

#include "engine/core/EnumNames.h"
#include "engine/core/SettingsStore.h"
#include "game/account/notify/SystemNotificationDialog.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigManager.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/net/WebsocketClient.h"
#include "game/net/core/HttpClient.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/PlatformAPI.h"

namespace game {
namespace {

struct OfflineNotifyData {
  static constexpr int PermissionOn = 1, PermissionOff = 2;
  std::string registerToken;
  int notifyState = PermissionOff;
  FIELDS(registerToken, notifyState)
};

// Takes its arguments by value, because the coroutine can outlive the call that started it and
// nobody waits for it. For the same reason a std::runtime_error ends in the log.
Task<> OfflineNotifyInfoRegister(std::string token, OfflineNotifyData data, std::stop_token stop) {
  const PlatformAPI& platform = Run::Get<PlatformAPI>();
  HttpSettings settings{.baseUrl = ConfigManager::CurrentConfig().offlineNotifyUrl,
                        .headers = platform.RequestHeaders()};
  settings.logBodies = false;
  const Core::HttpClient client(std::move(settings));
  Core::Req request = client.Request("client/register");
  request.AddParam("token", token)
      .AddParam("appid", platform.GetAppId())
      .AddParam("ls", LanguageManager::CurrentLang());
  try {
    co_await client.Post<OfflineNotifyData>(request, data, stop);
  } catch (const std::runtime_error& error) {
    LogInfo("the device wasn't registered for notifications: {}", error.what());
  }
}

}  // namespace

Phrase OfflineNotifyModule::GetOfflineNotifySettingContentText(OfflineNotifyType type) {
  return LanguageHelper::Text(fmt::format("offlineNotification_{}", EnumName(type)));
}

// A known kind is overwritten where it stands and a new one goes to the end, so the order holds
// and no kind appears twice.
void OfflineNotifyModule::Keep(OfflineSetting setting) {
  const auto known = std::ranges::find(settings_, setting.settingType, &OfflineSetting::settingType);
  if (known == settings_.end())
    settings_.push_back(setting);
  else
    *known = setting;
}

void OfflineNotifyModule::Init() {
  subscriptions_ += Run::Get<PlatformAPI>().onNotifyToken.Subscribe(
      [this](const std::string& token) { SendBandOfflineNotification(token); });
}

void OfflineNotifyModule::OnPushOfflineSettings(const ws::PushOfflineSettings& message) {
  using enum OfflineNotifyType;
  for (const ws::OfflineSetting& setting : message.offlinesettings()) {
    const auto type = OfflineNotifyType(setting.settingtype());
    // Only the kinds 1 to 7 are taken. A number this enum doesn't know, such as 8, is skipped.
    if (type >= HarvestOfflineSetting && type <= SocialOfflineSetting) Keep({type, setting.open()});
  }
}

// Takes a copy, as CheckOfflineNotifySetting passes settings_ itself, which Keep writes to during
// the loop. The switches change here without waiting for an answer from the server.
void OfflineNotifyModule::RequestSetOfflineNotifySetting(std::vector<OfflineSetting> settings) {
  ws::SetPushOfflineSettingsReq request;
  for (const OfflineSetting& setting : settings) {
    Keep(setting);
    *request.add_offlinesettings() =
        ws::OfflineSetting({.settingtype = int(setting.settingType), .open = setting.open});
  }
  WebsocketClient::SendEvent("user.set.offline", request);
}

bool OfflineNotifyModule::CheckOfflineNotifyState() {
  return Run::Get<PlatformAPI>().GetNotifyPermissionState();
}

void OfflineNotifyModule::CheckOfflineNotifySetting() {
  // When all switches are off already there is nothing to tell the server, so repeated calls send
  // nothing more.
  if (CheckOfflineNotifyState() || std::ranges::none_of(settings_, &OfflineSetting::open)) return;
  for (OfflineSetting& setting : settings_) setting.open = false;
  RequestSetOfflineNotifySetting(settings_);
}

void OfflineNotifyModule::CheckOfflineNotifySettingOperation() {
  constexpr std::string_view kHasAsked = "OfflineNotifyState";
  if (CheckOfflineNotifyState()) return;
  if (Run::Get<SettingsStore>().GetInt(kHasAsked) != 0) return SystemNotificationTipDialog::ShowDialog();
  Run::Get<PlatformAPI>().CheckPermissionNotify();
  // Noted whatever the player answers, so after a refusal the next call shows the tip dialog.
  Run::Get<SettingsStore>().SetInt(kHasAsked, 1);
}

void OfflineNotifyModule::UpdateCheckOfflineNotifyStateAndToken() {
  const std::string token = Run::Get<PlatformAPI>().GetOfflineNotifyToken();
  // Without a token nothing is registered yet. One that the platform announces later arrives
  // through the subscription of Init.
  if (token.empty()) return Run::Get<PlatformAPI>().UploadOfflineNotifyToken();
  SendBandOfflineNotification(token);
}

// Does nothing while nobody is signed in, since the registration goes out under the user's token.
void OfflineNotifyModule::SendBandOfflineNotification(const std::string& registerToken) {
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  const int state =
      CheckOfflineNotifyState() ? OfflineNotifyData::PermissionOn : OfflineNotifyData::PermissionOff;
  if (user) Forget(OfflineNotifyInfoRegister(user->token, {registerToken, state}, session_.Token()));
}

}  // namespace game
