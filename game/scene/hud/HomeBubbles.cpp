#include "game/scene/hud/HomeBubbles.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ActivityConfig.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/social/MailModule.h"
#include "game/social/mail/MailDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(SettingBubble, View)
VIEW(NewUserBuffBubble, View)

namespace {

bool OnClickSetting() { return SettingDialog::ShowDialog(), true; }
bool OnClickMailBtn() { return MailDialog::ShowDialog(), true; }
bool OnClickEditBtn() { return PlayerUI::OnClickEditBtn(), true; }

bool IsOpenOrTell(UnlockModuleType feature) {
  const UnlockControlModule& gates = GameManager::UnlockControlModule();
  if (gates.IfModuleUnlocked(feature)) return true;
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("building_unlocklevel", gates.UnlockLevel(feature)));
  return false;
}

bool OnClickThirdPersonBtn() {
  if (!IsOpenOrTell(UnlockModuleType::ThirdPerson)) return false;
  if (Object* walk = Run::Get<TheUI>().GetPanel("ThirdPersonUI")) walk->SetActive(true);
  return true;
}

bool OnClickUserInfoBtn() {
  if (IsOpenOrTell(UnlockModuleType::CityHall)) UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  return true;
}

// Waits for a frame, since the bubble also ends when the screen or the game does.
Task<> ResumeGuides() {
  co_await NextFrame({});
  if (Run::Get<TheUI>().Screen()) GameManager::NewGuideModule().AutoPlayGuide();
}

}  // namespace

void SettingBubble::Awake() {
  clickMode = false;
  Offer(*settingBtn, OnClickSetting);
  Offer(*mailBtn, OnClickMailBtn);
  Offer(*editBtn, OnClickEditBtn);
  Offer(*thirdPersonBtn, OnClickThirdPersonBtn);
  Offer(*userInfoBtn, OnClickUserInfoBtn);
  const int mails = GameManager::MailModule().GetUnreadMailCount();
  mailPoint->SetRedPointVisible(mails > 0, mails);
}

void SettingBubble::Offer(Button& button, bool (*open)()) {
  button.onClick.Add([this, open] {
    if (open()) CloseBubble();
  });
}

void SettingBubble::CloseBubble() {
  GameManager::BubbleModule().RemoveMainUiBubble(*object);
  CommonBaseBubble::CloseBubble();
}

void NewUserBuffBubble::Awake() {
  const auto stressed = [](std::string_view key) {
    return Phrase::Colored("#0083C0", LanguageHelper::Text(key));
  };
  descText->Set(
      LanguageHelper::Format("time_significantly_reduced", stressed("Production"), stressed("Construction")));
  giftLastsText->Set(LanguageHelper::Format(
      "Gift_lasts_until",
      GameManager::ConfigModule().newConfigTable.activityConfigData->GetProduceBuffLevel()));
}

void NewUserBuffBubble::OnDestroy() {
  CommonBaseBubble::OnDestroy();
  Forget(ResumeGuides());
}

}  // namespace game
