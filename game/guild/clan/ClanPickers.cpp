/*
 * Runs the small windows that hand an answer back through a callback: the question on yes, the
 * emblems on their button, the languages whenever they close. The two pickers keep the choice in a
 * single value, and a tap sets it and fills the cells again so that the mark moves.
 */
#include "game/guild/clan/ClanPickers.h"

#include "engine/core/Numbers.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/SocialTexts.h"

namespace game {

VIEW(TextTipDialog, UI::Dialog)
VIEW(ChoiceCell, View)
VIEW(GuildAvatarCell, View)
VIEW(GuildLanguageDialog, UI::Dialog)
VIEW(GuildAvatarEditDialog, UI::Dialog)

void TextTipDialog::ShowStart() {
  // Without a text there is nothing to ask, so it closes and does not call back.
  if (dialogContext.TipLabel.empty()) return Close();
  title->Set(LanguageHelper::Text(dialogContext.TitleLabel));
  tip->Set(LanguageHelper::Text(dialogContext.TipLabel));
  cancelBtn->onClick.Add([this] { Close(); });
  sureBtn->onClick.Add([this] {
    // Copied out before closing, so that nothing of this window is needed afterwards and the
    // callback can close or open others.
    const auto onYes = dialogContext.Callback;
    Close();
    if (onYes) onYes();
  });
}

void ChoiceCell::Offer(bool isChosen, std::function<void()> choose) {
  look->SetCurrentState(isChosen ? "Chosen" : "Normal");
  choose_ = std::move(choose);
}

void GuildLanguageDialog::ShowStart() {
  languages.Show(Run::Get<LangManifest>().languages, &LangData::code,
                 [this](ChoiceCell& cell, const LangData& language) {
                   cell.label->Set(GuildModule::GetLanguageName(language.code));
                   // The code is copied into the handler, which is still called long after this
                   // fill.
                   cell.Offer(language.code == dialogContext.CurLanguage, [this, code = language.code] {
                     dialogContext.CurLanguage = code;
                     languages->Refresh();
                   });
                 });
}

void GuildLanguageDialog::CloseStart() {
  if (dialogContext.Callback) dialogContext.Callback(dialogContext.CurLanguage);
}

void GuildAvatarEditDialog::ShowStart() {
  // An id that is no number counts as 0, so "12" marks emblem 12 and "abc" marks 0, if the list
  // has it.
  Choose(int(ParseNumber<int64_t>(dialogContext.AvatarId).value_or(0)));
  sureBtn->onClick.Add([this] {
    if (dialogContext.CallBack) dialogContext.CallBack(avatarId_);
    Close();
  });
}

void GuildAvatarEditDialog::Choose(int avatarId) {
  avatarId_ = avatarId;
  avatars.Show(GuildAvatar::kAvatarList, [this](GuildAvatarCell& cell, int id) {
    cell.avatar->SetGuildAvatar(std::to_string(id));
    cell.Offer(id == avatarId_, [this, id] { Choose(id); });
  });
}

}  // namespace game
