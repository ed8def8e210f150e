// Somebody of the hall says what they need; the player accepts, refuses or decides later. The window of the
// tasks waits unseen, and is back on every way out.
#pragma once
#include "game/npc/talk/InteractChatDialogBase.h"
#include "game/tasks/DailyTaskPanel.h"

namespace game {

class TaskInteractChatDialog : public InteractChatDialogBase {
 public:
  static void ShowDialog(int taskId) { UI::Show<TaskInteractChatDialog>({taskId}); }

  Cells<DailyTaskRewardItem> rewards;
  Part<Text> wanted;  // orders lack the same, so that the work counts twice
  Part<Button> acceptButton, refuseButton, laterButton;
  FIELDS_OF(InteractChatDialogBase, rewards, wanted, acceptButton, refuseButton, laterButton)

  bool IsCanCloseByClickMask() const override { return true; }
  void ShowStart() override;
  void CloseStart() override;

 protected:
  std::optional<NpcChatDialogData> GetFirstDialogData(int chatId) const override;
  void ShowChatInfo() override;
  void ShowDesLabel() override;
  Phrase GetCurChatDataText() const override;

 private:
  // Null when it is gone.
  const ws::TaskCommonInfo* Offer() const;
  void AcceptTask();
  void AccessibleTask();
};

}  // namespace game
