// Notifications: what the player wants to be told while the game is closed. The server keeps the switches.
#pragma once
#include <vector>

#include "engine/core/Phrase.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class OfflineNotifyType {
  HarvestOfflineSetting = 1,
  FarmingOfflineSetting,
  FactoryOfflineSetting,
  BuildingsOfflineSetting,
  HarborOfflineSetting,
  TradeOfflineSetting,
  SocialOfflineSetting
};

struct OfflineSetting {
  OfflineNotifyType settingType;
  bool open;
};

class OfflineNotifyModule : public BaseModule {
 public:
  OfflineNotifyModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- The switches, in the order in which the server first named them ---
  const std::vector<OfflineSetting>& GetOfflineNotifySettingData() const { return settings_; }
  static engine::Phrase GetOfflineNotifySettingContentText(OfflineNotifyType type);
  void OnPushOfflineSettings(const ws::PushOfflineSettings& message);
  void RequestSetOfflineNotifySetting(std::vector<OfflineSetting> settings);

  // --- The device's permission ---
  static bool CheckOfflineNotifyState();
  // Without the device's permission, all switches go off.
  void CheckOfflineNotifySetting();
  // Without the device's permission, asks for it: the first time through the device, later by telling where
  // it is given.
  static void CheckOfflineNotifySettingOperation();

  // --- The token by which notifications find this device. A failure is made good by the next call ---
  void UpdateCheckOfflineNotifyStateAndToken();
  void SendBandOfflineNotification(const std::string& registerToken);

 private:
  void Keep(OfflineSetting setting);

  std::vector<OfflineSetting> settings_;
};

}  // namespace game
