// What the servers hear of the device that the game runs on, and what it can't do.
#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Signal.h"

namespace game {

class PlatformAPI {
 public:
  // The game's version: as people read it, and its digits.
  static constexpr const char* kVersion = "1.0.0";
  static std::string Cvc(std::string_view version = kVersion);

  // Made up once on each device, and kept. GetDeviceId has it as JSON: {"deviceId":"..."}.
  static std::string DeviceId();
  std::string GetDeviceId() const;
  std::string GetAppId() const { return "250"; }
  // Device, version and language, as JSON in Base64: goes with the requests to the servers.
  std::string GetHttpHeader() const;
  // That and the app's id, under the names that the HTTP services look for.
  std::vector<std::pair<std::string, std::string>> RequestHeaders() const {
    return {{"basic-info", GetHttpHeader()}, {"appid", GetAppId()}};
  }

  // Nothing reaches a desktop while the game is closed: it has no token, and no permission to ask for. A host
  // that can deliver notifications fills this in.
  struct NotificationHost {
    bool isAllowed = true;
    std::string token;
    std::function<void()> askPermission, fetchToken, openSettings;
  };
  NotificationHost notifications;
  bool GetNotifyPermissionState() const { return notifications.isAllowed; }
  std::string GetOfflineNotifyToken() const { return notifications.token; }
  void CheckPermissionNotify() const { Ask(notifications.askPermission); }
  void UploadOfflineNotifyToken() const { Ask(notifications.fetchToken); }
  void OpenSettingNotify() const { Ask(notifications.openSettings); }
  // The host's answer to fetchToken. An empty one registers nothing.
  static void OnNotifyToken(const std::string& token);
  Signal<const std::string&> onNotifyToken;

  // A host app hears who plays, and in which language.
  std::function<void(const std::string& userId, const std::string& token)> onUserInfo;
  std::function<void(const std::string& code)> onLanguage;
  void SaveUserInfo(const std::string& userId, const std::string& token) const {
    if (onUserInfo) onUserInfo(userId, token);
  }
  void SetLanguage(const std::string& code) const {
    if (onLanguage) onLanguage(code);
  }
  // By which advertisers know the device. Empty where it has none, as a desktop.
  std::string GAID;

  // Pixels at the left, bottom, right and top that a notch may hide, as "96,0,96,0". All of a window is seen.
  std::string GetSafeArea() const { return "0,0,0,0"; }
  // Analytics stay on the device: they are lines in its log.
  void ReportEvent(std::string_view event, std::string_view json) const;

 private:
  static void Ask(const std::function<void()>& host) {
    if (host) host();
  }
};

}  // namespace game
