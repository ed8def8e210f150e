// A switch for each kind of notification. Every change is sent at once.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/account/notify/OfflineNotifyModule.h"
#include "game/ui/Dialog.h"

namespace game {

class SystemNotificationItem : public View {
 public:
  Part<Text> contentText;
  Part<Toggle> onOff;
  FIELDS(contentText, onOff)

  void SetData(OfflineSetting data, std::function<void(bool open)> saveAction);
};

class SystemNotificationDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SystemNotificationDialog>(); }

  Part<Layout> contentRoot;
  Part<Text> unreachable;  // on a device that gets none
  FIELDS(contentRoot, unreachable)

  bool IfAddLog() const override { return false; }
  void ShowStart() override;

 private:
  void Save();

  std::vector<OfflineSetting> settings_;
};

// Leads to the device's own settings, where notifications are allowed.
class SystemNotificationTipDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SystemNotificationTipDialog>(); }

  Part<Button> confirmButton;
  FIELDS(confirmButton)

  bool IfAddLog() const override { return false; }
  void ShowStart() override;
};

}  // namespace game
