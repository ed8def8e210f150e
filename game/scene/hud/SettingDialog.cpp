/*
 * Shows the stored switches and sends the player on to other dialogs or web pages. Each switch is
 * a row in kSwitches, and ShowStart ties it to its toggle: the stored value goes in first, and
 * from then on a change is stored and applied at once. The buttons are wired in the same pass, and
 * those without a page or an unlocked feature are hidden.
 */
#include "game/scene/hud/SettingDialog.h"

#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/platform/Window.h"
#include "game/account/login/BindAccountDialog.h"
#include "game/account/login/OptionDialogs.h"
#include "game/account/login/SupportSettingDialog.h"
#include "game/account/notify/SystemNotificationDialog.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"
#include "game/shop/rating/EvaluateDialog.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/general/WebLinks.h"

namespace game {

VIEW(SettingDialog, UI::Dialog)

namespace {

constexpr std::string_view k60FpsOn = "60FpsOn";

// The toggle is a pointer to a member, so that one static table serves whichever dialog is open.
struct Switch {
  Part<Toggle> SettingDialog::*toggle;
  std::string_view key;
  bool atFirst;
  void (*apply)(bool on);
};
constexpr Switch kSwitches[] = {
    {&SettingDialog::musicSwitch, "MusicOn", true,
     [](bool on) { GameManager::SoundModule().SetCanPlayMusic(on); }},
    {&SettingDialog::soundSwitch, "SoundOn", true,
     [](bool on) { GameManager::SoundModule().SetCanPlaySound(on); }},
    {&SettingDialog::fpsSwitch, k60FpsOn, false, [](bool) { SettingDialog::ApplyFrameRate(); }},
};

// Whoever runs the server names the page. Without one there is no button.
void LinkTo(Button& button, const std::string& setting) {
  const std::string page = Run::Get<GameManager>().ClientExCfg(setting);
  // A setting that is missing or holds anything but a web address hides the button.
  button.object->SetActive(page.starts_with("https://") || page.starts_with("http://"));
  button.onClick.Add([page] { WebLinks::Open(page); });
}

}  // namespace

void SettingDialog::ApplyFrameRate() {
  // Only a stored 1 gives 60. The value is read from the store, so it has to be written before
  // this is called.
  Run::Get<Window>().SetFrameRate(Run::Get<SettingsStore>().GetInt(k60FpsOn) == 1 ? 60 : 30);
}

void SettingDialog::ShowStart() {
  for (const Switch& entry : kSwitches) {
    Toggle& toggle = *(this->*entry.toggle);
    // Set comes before the handler is added, so that showing the stored value can't write or apply
    // it again.
    toggle.Set(Run::Get<SettingsStore>().GetInt(entry.key, entry.atFirst) == 1);
    // The reference stays valid after this method, as kSwitches is static.
    toggle.onChanged.Add([&entry](bool on) {
      // Stored first: the row for the frame rate ignores its argument and reads the store.
      Run::Get<SettingsStore>().SetInt(entry.key, on);
      entry.apply(on);
    });
  }
  SetQualityText();
  versionText->text = fmt::format("v{}", PlatformAPI::kVersion);

  languageBtn->onClick.Add([] { LanguageDialog::ShowDialog(); });
  // The choice may be made when this dialog is already gone, hence the Ref and its check.
  qualityBtn->onClick.Add([self = Ref<SettingDialog>(this)] {
    QualitySettingDialog::ShowDialog([self](int) {
      if (self) self->SetQualityText();
    });
  });
  envBtn->onClick.Add([] { EnvSettingDialog::ShowDialog(); });
  notificationBtn->onClick.Add([] { SystemNotificationDialog::ShowDialog(); });
  notificationBtn->object->SetActive(
      GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::OfflineNotifyModule));
  bindAccountBtn->onClick.Add([] { BindAccountDialog::ShowDialog(); });
  termsofServiceBtn->onClick.Add([] { SupportSettingDialog::ShowDialog(); });
  contractBtn->onClick.Add([] { FeedbackDialog::ShowDialog(ws::Feedback); });
  LinkTo(*communityBtn, "CommunityPage");
  LinkTo(*socialBtn, "SocialPage");
}

// Asks for the current name each time, so it has to run again after every choice of quality.
void SettingDialog::SetQualityText() {
  qualityBtn->text = LanguageHelper::Format("quality_graph", QualitySettingDialog::CurrentName());
}

}  // namespace game
