/*
 * Fills the bubbles that open beside buttons of the home screen. AddFolded walks the list of
 * HomeEntry and makes an item for each shown button that now lies behind the menu; the items hand
 * clicks and badges through to the original buttons. Choose wires folded and built-in items alike,
 * and SettingBubble puts a feature gate before it. The beginner's bubble only sets its texts, and
 * its end lets the tutorial go on.
 */
#include "game/scene/hud/HomeBubbles.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ActivityConfig.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/social/MailModule.h"
#include "game/social/mail/MailDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

VIEW(HomeMenuItem, View)
VIEW(MoreBubble, View)
VIEW(SettingBubble, View)
VIEW(NewUserBuffBubble, View)

namespace {

void Walk() {
  Forget(Run::Get<CloudMaskUI>().Pass([] {
    if (Object* walk = Run::Get<TheUI>().GetPanel("ThirdPersonUI")) walk->SetActive(true);
  }));
}
void OpenProfile() { UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo); }

// Waits for a frame, since the bubble also ends when the screen or the game does.
Task<> ResumeGuides() {
  co_await NextFrame({});
  // The home screen may have gone during that frame, and then no guide starts.
  if (Run::Get<TheUI>().Screen()) GameManager::NewGuideModule().AutoPlayGuide();
}

}  // namespace

void HomeMenu::AddFolded(std::string_view behind) {
  clickMode = false;
  const PlayerUI* screen = Run::Get<TheUI>().Screen();
  const Object* menu = screen ? screen->Find(behind) : nullptr;
  for (const HomeEntry& entry : HomeEntry::All()) {
    const Object* folded = menu ? screen->Find(entry.name) : nullptr;
    // A button counts as folded here when looking for it in sight leads to the menu instead.
    // Hidden buttons are left out, and so are those whose name the bubble already has, such as the
    // mail button of the settings.
    if (!folded || folded == menu || !folded->ActiveSelf() || screen->FindInSight(entry.name) != menu ||
        object->Find(entry.name))
      continue;
    auto* item = Run::Get<Views>().Open<HomeMenuItem>(object);
    // The name lets the check above find this item, so a second call adds no duplicate.
    item->object->name = entry.name;
    auto* button = folded->GetInChildren<Button>();
    item->button->sprite = button->sprite;
    item->button->text = LanguageHelper::Text(entry.NameKey());
    Choose(*item->button, [button = Ref<Button>(button)] {
      // Raises the original's own click, so whatever listens there runs as if it had been pressed.
      // The reference is tested because that button can be gone by then.
      if (button) button->onClick.Raise();
    });
    item->redPoint->Follow([folded = Ref(folded)] {
      const std::optional<int> news = folded ? PlayerUI::News(*folded) : std::nullopt;
      // No news shows nothing, and news of 3 shows 3. News of 0 means a dot without a number; it
      // still needs a count of at least 1 to be seen as waiting.
      return Waiting{.toCollect = news ? std::max(*news, 1) : 0, .isDot = news == 0};
    });
  }
}

void HomeMenu::Choose(Button& item, std::function<void()> open) {
  item.onClick.Add([this, open = std::move(open)] {
    CloseBubble();
    open();
  });
}

void SettingBubble::Awake() {
  AddFolded("settingBtn");
  Offer(*settingBtn, SettingDialog::ShowDialog);
  Offer(*mailBtn, MailDialog::ShowDialog);
  Offer(*editBtn, PlayerUI::OnClickEditBtn);
  Offer(*thirdPersonBtn, Walk, UnlockModuleType::ThirdPerson);
  Offer(*userInfoBtn, OpenProfile, UnlockModuleType::CityHall);
  profilePoint->Follow(UserHomeDialog::Rewards);
  mailPoint->Follow([] { return Waiting{.toCollect = GameManager::MailModule().GetUnreadMailCount()}; });
}

void SettingBubble::Offer(AnimatedButton& button, void (*open)(), UnlockModuleType feature) {
  const UnlockControlModule& gates = GameManager::UnlockControlModule();
  // The gate is checked once, as the bubble awakes. A feature of None skips it, so the settings,
  // the mail and the editor are open from the start.
  if (feature != UnlockModuleType::None && !gates.IfModuleUnlocked(feature)) {
    button.sprite = "lock";
    button.SetInteractable(false, LanguageHelper::Format("building_unlocklevel", gates.UnlockLevel(feature)));
  }
  Choose(button, open);
}

void NewUserBuffBubble::Awake() {
  const auto stressed = [](std::string_view key) {
    return Phrase::Colored("#0083C0", LanguageHelper::Text(key));
  };
  descText->Set(
      LanguageHelper::Format("time_significantly_reduced", stressed("Production"), stressed("Construction")));
  // This is the same level up to which HomeEntry shows the beginner's clock, so the text and the
  // button end together.
  giftLastsText->Set(LanguageHelper::Format(
      "Gift_lasts_until",
      GameManager::ConfigModule().newConfigTable.activityConfigData->GetProduceBuffLevel()));
}

void NewUserBuffBubble::OnDestroy() {
  CommonBaseBubble::OnDestroy();
  // The task uses nothing of this bubble, so it can outlive it by the frame it waits.
  Forget(ResumeGuides());
}

}  // namespace game
