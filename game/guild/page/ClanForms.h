// Founding a clan, and its settings. Both stay open until the server has agreed.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/guild/bridge/ClanHeadFrame.h"
#include "game/guild/clan/ClanPickers.h"
#include "game/guild/page/AvatarPanel.h"
#include "game/guild/page/CostBtn.h"
#include "game/guild/views/TipsBubbleBase.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/EditorOption.h"

namespace game {

class ClanCreateDialog : public UI::Dialog {
 public:
  Part<InputField> inputField;
  Part<ClanHeadFrame> badge;
  Part<Button> badgeBtn, languageBtn;
  Part<CostBtn> costBtn;
  FIELDS(inputField, badge, badgeBtn, languageBtn, costBtn)

  void ShowStart() override;

 private:
  void RefreshLanguageText(const std::string& code);
  void OnCreateClick();

  std::string profile_, languageValue_;
};

class ClanSettingDialog : public UI::DialogWith<LocalGroup> {
 public:
  Part<ClanHeadFrame> badge;
  Part<InputField> nameInputField, introductionInputField, notificationInputField;
  Part<Button> badgeBtn, applyBtn, languageBtn, settingBtn;
  Part<Text> limitText;
  FIELDS(badge, nameInputField, introductionInputField, notificationInputField, badgeBtn, applyBtn,
         languageBtn, settingBtn, limitText)

  void ShowStart() override;

 private:
  void RefreshView();
  void ChooseRule();
  void OnSettingClick();

  LocalGroup edited_;
};

// A few values to choose one from.
class ClanSettingBubble : public TipsBubbleBase {
 public:
  List<ChoiceCell> options;
  FIELDS_OF(TipsBubbleBase, options)

  void ShowBubble(const std::vector<int>& values, int chosen, std::function<Phrase(int)> textOf,
                  std::function<void(int)> choose);
};

// A rule of entry, for a list of options.
class ClanApplyOption : public InternalEditorOption {
 public:
  static Phrase Label(int entryRule);

  Part<Text> sortTypeText;
  FIELDS_OF(InternalEditorOption, sortTypeText)

  void Setup(int value) override { sortTypeText->Set(Label(value)); }
};

}  // namespace game
