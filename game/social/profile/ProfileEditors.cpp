#include "game/social/profile/ProfileEditors.h"

#include "engine/core/SettingsStore.h"
#include "engine/ui/View.h"
#include "game/config/ConfigManager.h"
#include "game/config/language/LanguageHelper.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/catalogue/Avatars.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/SocialFwd.h"
#include "game/rules/Names.h"
#include "game/shell/GameManager.h"
#include "game/shell/PerSignIn.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/users/User.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(AvatarCell, View)
VIEW(SetAvatarDialog, UI::Dialog)
VIEW(SetNameDialog, UI::Dialog)

void SetAvatarDialog::ShowStart() {
  curAvatarId_ = dialogContext.CurAvatarId;
  std::vector<AvatarUtils::Avatar> all = AvatarUtils::GetUserAvatarDic();
  std::ranges::stable_partition(all, ItemArt::CheckAvatarIsUnlock, &AvatarUtils::Avatar::id);
  faces.Show(std::move(all), [this](AvatarCell& cell, const AvatarUtils::Avatar& avatar) {
    cell.face->sprite = ItemArt::GetAvatarSprite(avatar.id, SocialHelper::UserId());
    cell.look->SetCurrentState(!ItemArt::CheckAvatarIsUnlock(avatar.id) ? "Locked"
                               : avatar.id == curAvatarId_              ? "Chosen"
                                                                        : "Open");
    cell.cell->onClick.Set([this, id = avatar.id] { Choose(id); });
  });
}

void SetAvatarDialog::Choose(const std::string& avatarId) {
  if (ItemArt::CheckAvatarIsUnlock(avatarId)) {
    curAvatarId_ = avatarId;
    faces->Refresh();
  } else {
    EventTipMessage::ShowTipMessage(LanguageHelper::Format(
        "profile_edit_avatar_toast", NpcDevelopmentInfo::GetNpcName(AvatarUtils::ConvertToNumber(avatarId))));
  }
}

void SetAvatarDialog::CloseStart() {
  if (curAvatarId_ != dialogContext.CurAvatarId) SocialSdk::UserMod().ModifyUserAvatar(curAvatarId_);
}

bool SetNameDialog::IsGivenName(std::string_view userName) {
  return userName == "Player_" + SocialHelper::UserId();
}

bool SetNameDialog::AskTheNameless(std::function<void()> goOn) {
  struct Asked : PerSignIn {
    bool hasBeen = false;
  };
  const std::string name = FriendsDataManager::MyInfo().nickname();
  // A lesson lets nobody tap anything else.
  if (Run::Get<Situation>().IsInGuide() || !IsGivenName(name) ||
      std::exchange(Run::Get<Asked>().hasBeen, true))
    return false;
  if (auto* dialog = UI::Show<SetNameDialog>({name, std::move(goOn)}))
    dialog->problem->Set(Phrase::Colored("#8A7083", LanguageHelper::Text("profile_name_why")));
  return true;
}

void SetNameDialog::ShowStart() {
  inputField->Set(dialogContext.UserName);
  inputField->SelectAll();
  if (IsGivenName(dialogContext.UserName)) inputField->Suggest(dialogContext.UserName);
  inputField->Focus();
  OnInputValueChanged(dialogContext.UserName);
  inputField->onChanged.Add([this](const std::string& text) { OnInputValueChanged(text); });
  inputField->onSubmit.Add([this] {
    if (sureButton->interactable) ConfimName();
  });
  sureButton->onClick.Add([this] { ConfimName(); });
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [this](const sdk::GeneralMsgData& reply) { OnAnswer(reply); });
}

void SetNameDialog::Dismiss() {
  const std::function<void()> goOn = dialogContext.goOn;
  Close();
  if (goOn) goOn();
}

void SetNameDialog::OnInputValueChanged(const std::string& text) {
  problem->Set("");
  sureButton->SetInteractable(!text.empty() && text != dialogContext.UserName,
                              LanguageHelper::Text("profile_name_same"));
}

void SetNameDialog::ConfimName() {
  if (inputField->text != Run::Get<SettingsStore>().GetString("PreServerCode", "Qm7k#Tzr")) {
    if (inputField->text != CleanName(inputField->text, true) || !HasLetterOrDigit(inputField->text))
      return TellProblem(LanguageHelper::Text("profile_name_refused"));
    return SocialSdk::UserMod().ModifyUserName(inputField->text);
  }
  ConfigManager::SetIpWsUrl(ConfigManager::PreIpWsUrl());
  Run::Get<GameManager>().SignIn({.leaveGame = true, .showLoading = true});
}

void SetNameDialog::TellProblem(const Phrase& text) {
  problem->Set(text);
  inputField->Focus();
}

// After a refusal, which brings the old name back, it stays open for another try. What no name may have was
// told before the server was asked.
void SetNameDialog::OnAnswer(const sdk::GeneralMsgData& reply) {
  if (reply.event() != "user.nickname.change") return;
  const std::string name = FriendsDataManager::MyInfo().nickname();
  if (name == dialogContext.UserName)
    return TellProblem(LanguageHelper::Format("profile_name_taken", inputField->text));
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("profile_name_accepted", name));
  Dismiss();
}

}  // namespace game
