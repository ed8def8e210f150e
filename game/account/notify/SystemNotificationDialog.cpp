/*
 * Builds a row for each switch and sends every accepted change. The dialog edits its own copy of
 * the module's list: a row checks the permission and calls back, the dialog notes the value, and
 * Save sends the whole list and registers the device's token again.
 */
#include "game/account/notify/SystemNotificationDialog.h"

#include "engine/ui/ViewBuilder.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"

namespace game {

VIEW(SystemNotificationItem, View)
VIEW(SystemNotificationDialog, UI::Dialog)
VIEW(SystemNotificationTipDialog, UI::Dialog)

void SystemNotificationItem::SetData(OfflineSetting data, std::function<void(bool open)> saveAction) {
  object->name = fmt::format("kind{}", int(data.settingType));
  contentText->Set(OfflineNotifyModule::GetOfflineNotifySettingContentText(data.settingType));
  onOff->isOn = data.open;
  onOff->onChanged.Set([this, saveAction](bool open) {
    OfflineNotifyModule::CheckOfflineNotifySettingOperation();
    // Asked again after the request above. Without the permission the switch goes back and nothing
    // is saved.
    if (OfflineNotifyModule::CheckOfflineNotifyState())
      saveAction(open);
    else
      onOff->isOn = !open;
  });
}

void SystemNotificationDialog::ShowStart() {
  OfflineNotifyModule& notifications = GameManager::OfflineNotifyModule();
  notifications.CheckOfflineNotifySetting();
  settings_ = notifications.GetOfflineNotifySettingData();
  for (OfflineSetting& setting : settings_) {
    auto* row = Run::Get<Views>().Open<SystemNotificationItem>(contentRoot->object);
    // The row refers to an element of settings_, so the vector must not grow or be replaced once
    // the rows exist.
    row->SetData(setting, [this, &setting](bool open) {
      setting.open = open;
      Save();
    });
  }
  unreachable->object->SetActive(Run::Get<PlatformAPI>().GetOfflineNotifyToken().empty());
}

void SystemNotificationDialog::Save() {
  GameManager::OfflineNotifyModule().RequestSetOfflineNotifySetting(settings_);
  GameManager::OfflineNotifyModule().UpdateCheckOfflineNotifyStateAndToken();
}

void SystemNotificationTipDialog::ShowStart() {
  confirmButton->onClick.Add([this] {
    Run::Get<PlatformAPI>().OpenSettingNotify();
    Close();
  });
}

}  // namespace game
