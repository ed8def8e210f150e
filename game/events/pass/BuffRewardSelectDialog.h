// The player picks what they take out of an optional chest.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/Dialog.h"

namespace game {

struct BuffRewardSelectDialogContext {
  std::vector<ItemConf> ItemConfs;
  int SelectCount = 0;
  std::set<int> UnSelectedIndex;  // places that can't be picked
  std::function<void(const std::vector<int>& places)> SelectAction;
};

class RewardSelectItem : public View {
 public:
  Part<StateRoot> look;  // Open, Chosen, Unavailable
  Part<Button> button;
  Part<Image> icon;
  Part<Text> number;
  FIELDS(look, button, icon, number)

  std::function<void()> onTap;
  void Awake() override;
};

class BuffRewardSelectDialog : public UI::DialogWith<BuffRewardSelectDialogContext> {
 public:
  List<RewardSelectItem> options;
  Part<Text> pickText;
  Part<Button> sendButton;
  FIELDS(options, pickText, sendButton)

  void ShowStart() override;

 private:
  void ShowOptions();
  // One too many takes the place of the earliest.
  void Choose(int place);
  void OnClickConfirm();
  bool IsComplete() const { return std::ssize(chosen_) == dialogContext.SelectCount; }

  std::vector<int> chosen_;
};

}  // namespace game
