// The small windows that the clan's others open: a question, a language, an emblem.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/ui/Dialog.h"

namespace game {

struct TextTipDialogContext {
  std::string TitleLabel, TipLabel;  // keys of texts
  std::function<void()> Callback;    // only on yes
};

class TextTipDialog : public UI::DialogWith<TextTipDialogContext> {
 public:
  static void ShowDialog(std::string titleKey, std::string tipKey, std::function<void()> onYes) {
    UI::Show<TextTipDialog>({std::move(titleKey), std::move(tipKey), std::move(onYes)});
  }

  Part<Text> title, tip;
  Part<Button> sureBtn, cancelBtn;
  FIELDS(title, tip, sureBtn, cancelBtn)

  void ShowStart() override;
};

// One of several, of which one is chosen.
class ChoiceCell : public View {
 public:
  Part<Button> cell;
  Part<StateRoot> look;
  OptPart<Text> label, detail;
  FIELDS(cell, look, label, detail)

  void Offer(bool isChosen, std::function<void()> choose);
  void Awake() override {
    cell->onClick.Add([this] {
      const auto choose = choose_;  // choosing fills the cell anew
      choose();
    });
  }

 private:
  std::function<void()> choose_;
};

class GuildAvatarCell : public ChoiceCell {
 public:
  Part<GuildAvatarBox> avatar;
  FIELDS_OF(ChoiceCell, avatar)
};

struct GuildLanguageDialogContext {
  std::string CurLanguage;
  std::function<void(const std::string&)> Callback;  // on every way out
};

class GuildLanguageDialog : public UI::DialogWith<GuildLanguageDialogContext> {
 public:
  List<ChoiceCell> languages;
  FIELDS(languages)

  void ShowStart() override;
  void CloseStart() override;
};

struct GuildAvatarEditDialogContext {
  std::string AvatarId;
  std::function<void(int)> CallBack;  // only when it is confirmed
};

class GuildAvatarEditDialog : public UI::DialogWith<GuildAvatarEditDialogContext> {
 public:
  List<GuildAvatarCell> avatars;
  Part<Button> sureBtn;
  FIELDS(avatars, sureBtn)

  void ShowStart() override;

 private:
  void Choose(int avatarId);
  int avatarId_ = 0;
};

}  // namespace game
