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
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(SettingBubble, View, "NpcUI/SettingBubble")
VIEW(NewUserBuffBubble, View, "NpcUI/NewUserBuffBubble")

namespace {

bool OnClickSetting() { return SettingDialog::ShowDialog(), true; }
bool OnClickMailBtn() { return GameManager::UIModule().ShowDialogByName("MailDialog"), true; }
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
  if (IsOpenOrTell(UnlockModuleType::CityHall)) GameManager::UIModule().ShowDialogByName("UserHomeDialog");
  return true;
}

// Not at once: the bubble also ends with the screen, and with the game.
Task<> ResumeGuides() {
  co_await NextFrame({});
  if (Run::Get<TheUI>().Screen()) GameManager::NewGuideModule().AutoPlayGuide();
}

}  // namespace

void SettingBubble::Awake() {
  clickMode = false;
  Offer(*settingBtn, "SettingDialog", OnClickSetting);
  Offer(*mailBtn, "MailDialog", OnClickMailBtn);
  Offer(*editBtn, "BuildEdit", OnClickEditBtn);
  Offer(*thirdPersonBtn, "ThirdPersonUI", OnClickThirdPersonBtn);
  Offer(*userInfoBtn, "UserHomeDialog", OnClickUserInfoBtn);
}

void SettingBubble::Offer(Button& button, std::string_view view, bool (*open)()) {
  button.object->SetActive(ViewClass::Find(view));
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
