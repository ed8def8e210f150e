// What a phone's host app would be asked beyond PlatformAPI, and how a device without one answers.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Log.h"

namespace game {

struct DefaultAPI {
  using Text = std::string_view;
  static constexpr int kVersionCode = 9999;

  static std::string GetVersionName();
  static int GetVersionCode() { return kVersionCode; }
  // Device, version and language, as plain JSON.
  static std::string GetSocketHeader();
  static bool GetFBClassicLoginEnable() { return true; }
  static bool IsAppInstalled(Text appStoreId) { return false; }
  static bool OpenInMarket(Text appStoreId) { return false; }
  static void OpenVideoInYoutube(const std::string& url);
  static void CopyToClipboard(const std::string& input);
  static int64_t GetInstallTime() { return 0; }  // Unix seconds
  static int GetUpdateState() { return 0; }

  // --- Pushes: none arrive ---
  static Text GetPushToken() { return "Token is false"; }
  static Text GetPushDeviceId() { return "DeviceId is false"; }
  static Text GetPushCountryZipCode() { return "Country is false"; }
  static bool IsNotificationOn() { return false; }
  static bool IsLaunchFromNotification() { return false; }
  static bool IsFromPVPAtkNotification() { return false; }
  static Text GetNotifyData() { return ""; }

  // --- Remote settings: there are none ---
  static bool IsFucEnableByRemoteKey(Text key) { return false; }
  static int GetValueByRemoteKey(Text key, int defaultValue) { return 0; }
  static Text GetStringByRemoteKey(Text key) { return ""; }
  static int GetAdLimitTestType() { return 1; }
  static int GetAdLimitCount() { return 4; }
  static int GetAdLimitTime() { return 30; }
  static bool IsUserBehaviorLogEnable() { return false; }
  static Text GetViewConfig(int viewId) { return ""; }
  static Text GetActConfig() { return ""; }

  // --- Where the player came from: nobody has sent them ---
  static Text GetReferKeyword() { return ""; }
  static Text GetLaunchUrlString() { return ""; }
  static Text GetStoredGuildInvitationMsg() { return ""; }

  // --- What the host codes and decodes: without it there is nothing to read ---
  static Text eud(Text bytes) { return ""; }
  static Text eudd(Text text) { return ""; }

  // --- What the host would be told goes to the log ---
  static void ReportEvent(Text category, Text action, Text label) {
    LogInfo("ReportEvent,{},{},{}", category, action, label);
  }
  static void ReportRealTimeEvent(Text category, Text action, Text label) {
    LogInfo("ReportRealTimeEvent,{},{},{}", category, action, label);
  }
  static void ReportBasicAnalytics(Text type) { LogInfo("ReportBasicAnalytics type:{}", type); }
  static void ContactUs() { LogInfo("ContactUs"); }
  static void PrintLog(Text message) {
    if (message.find("=== socket ===") != Text::npos) LogError("{}", message);
  }
  static void SetAddressableMsg(Text message) { LogInfo("SetAddressableMsg => {}", message); }
  static void SetAddressablePro(int progress) { LogInfo("SetAddressablePro => {}", progress); }
  static void HidePlatformSplash() { LogInfo("########## HidePlatformSplash"); }
  static void RestartShowSplash() { LogWarning("RestartShowSplash"); }

  // --- Nobody is there to do these ---
  static void PerformHapticFeedback() {}
  static void Vibrate(int vibrateTime) {}
  static void RateUs() {}
  static void ShowFAQ() {}
  static void EndPreLoadingAnim() {}
  static void LoginGameCenter() {}
  static void FollowSocialPlatform(Text url) {}
  static void RecordFbAppEvent(Text name, Text valueToSum = "", Text params = "") {}
  static void SendGuildInvitationUrl(Text url) {}
  static void ResetGuildRetMsg() {}
  static void RequestNotification() {}
  static void ClearNotifyData() {}
  static void SetIsNotificationOn(bool isOn) {}
  // What notifications would be about while the game is closed.
  static void RecordOfflineRewardsStatus(int remainCoins, int maxCoins, int nextFullTime) {}
  static void RecordDailyTaskStatus(bool isTaskFinished, bool isHasTaskReward) {}
  static void RecordChestStatus(bool isHasLockingChest, bool isChestCanOpen, int nextOpenTime) {}
  static void RecordMaxPassedLevel(int level) {}
  static void RecordPVPHistoryRecordLastShowTime(int lastShowTime) {}
  static void RecordUserToken(Text userToken) {}
};

}  // namespace game
