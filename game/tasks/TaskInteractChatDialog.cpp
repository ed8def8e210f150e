/*
 * Holds the talk about one offer from the hall and carries the player's answer to the task module.
 * The offer isn't kept: Offer() looks it up by dialogContext.chatId at each use, so it can turn
 * null while the dialog is open. ShowStart hides the task window and CloseStart brings it back;
 * both answers therefore call Close first and then choose the tab that the window shows.
 */
#include "game/tasks/TaskInteractChatDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(TaskInteractChatDialog, UI::Dialog)

namespace {

TaskDialog* Window() { return GameManager::UIModule().FindDialog<TaskDialog>(); }

}  // namespace

const ws::TaskCommonInfo* TaskInteractChatDialog::Offer() const {
  return GameManager::TaskModule().GetOffer(dialogContext.chatId);
}

void TaskInteractChatDialog::ShowStart() {
  if (Window()) Window()->SetShown(false);
  acceptButton->onClick.Add([this] { AcceptTask(); });
  refuseButton->onClick.Add([this] { AccessibleTask(); });
  laterButton->onClick.Add([this] { Close(); });
  InteractChatDialogBase::ShowStart();
}

void TaskInteractChatDialog::CloseStart() {
  InteractChatDialogBase::CloseStart();
  if (Window()) Window()->SetShown(true);
}

// --- What they say ---

std::optional<NpcChatDialogData> TaskInteractChatDialog::GetFirstDialogData(int) const {
  // Without an offer, or without lines in it, the result is still a chat whose key is unset, not
  // nullopt.
  NpcChatDialogData chat;
  if (Offer() && !Offer()->npcdialoglist().empty()) chat.dialogData.set_key(Offer()->npcdialoglist(0).key());
  return chat;
}

void TaskInteractChatDialog::ShowChatInfo() {
  if (!Offer()) return;
  npcName->Set(TaskTitles::GetTaskNpcName(ConditionOf(*Offer())));
  npcIcon->sprite = TaskTitles::GetTaskNpcIcon(ConditionOf(*Offer()));
  DailyTaskRewardItem::Show(rewards, *Offer());
  wanted->object->SetActive(NeededItems::OfAll().IsLacking(ConditionOf(*Offer()).condneedid()));
}

void TaskInteractChatDialog::ShowDesLabel() {
  nextButton->object->SetActive(false);
  contentDes->Set(GetCurChatDataText());
}

Phrase TaskInteractChatDialog::GetCurChatDataText() const {
  return Offer() ? TaskTitles::GetTaskDesc(ConditionOf(*Offer()), curChatData->key()) : "--";
}

// --- What the player says ---

void TaskInteractChatDialog::AcceptTask() {
  const int id = dialogContext.chatId;
  // Asked before UpdateTaskAction, so that the choice of tab below doesn't hang on whether the
  // offer can still be found after it.
  const bool isOffered = Offer();
  GameManager::TaskModule().UpdateTaskAction(id, ws::Accept);
  Close();
  if (!isOffered || !Window()) return;
  // Whoever has more people to answer stays with them.
  if (!GameManager::TaskModule().TypeAccessibleShowTask().empty()) {
    // The id is left in NewTaskId here, while the way below plays the task's animation at once.
    GameManager::TaskModule().NewTaskId.insert(id);
    return Window()->SwitchTaskUiByType(TaskUiType::SalleTask);
  }
  Window()->SwitchTaskUiByType(TaskUiType::DailyTask);
  Window()->dailyTaskPanel->AddTaskAnim(id);
}

void TaskInteractChatDialog::AccessibleTask() {
  if (Offer()) {
    // The title comes from the offer, so the tip is made before the refusal is sent.
    EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("Rejected_task", TaskTitles::GetTaskTitle(ConditionOf(*Offer()))));
    GameManager::TaskModule().UpdateTaskAction(dialogContext.chatId, ws::Refuse);
  }
  Close();
  if (Window()) Window()->SwitchTaskUiByType(TaskUiType::SalleTask);
}

}  // namespace game
