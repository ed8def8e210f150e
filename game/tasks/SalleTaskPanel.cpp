/*
 * Lists the tasks on offer, a row for each. `InitData` fetches them anew, drops those whose
 * refresh time hasn't passed and hands the rest to the rows, which take their pictures and words
 * from the task's condition. A tap on a row opens the talk by task id.
 */
#include "game/tasks/SalleTaskPanel.h"

#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskInteractChatDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskRecordDialog.h"

namespace game {

VIEW(SalleTaskItem, View)
VIEW(SalleTaskPanel, View)

void SalleTaskItem::SetData(const ws::TaskCommonInfo& offer) {
  const TaskCondition& condition = ConditionOf(offer);
  taskNpcIcon->sprite = TaskTitles::GetTaskNpcIcon(condition);
  taskIcon->sprite = TaskTitles::GetTaskIcon(condition);
  taskIcon->object->SetLocalScale(TaskTitles::GetTaskIconScale(condition, true));
  npcName->Set(TaskTitles::GetTaskNpcName(condition));
  npcReqContent->Set(TaskTitles::GetTaskTaskNpcReqContent(condition));
  // Keeps the id by value, since `offer` is only a reference and may be gone when the tap comes.
  button->onClick.Set([id = offer.taskid()] { TaskInteractChatDialog::ShowDialog(id); });
}

void SalleTaskPanel::Awake() { recordButton->onClick.Add(TaskRecordDialog::ShowDialog); }

void SalleTaskPanel::InitData() {
  std::vector<ws::TaskCommonInfo> offers = GameManager::TaskModule().TypeAccessibleShowTask();
  // The refresh time must lie in the past: at 100, an offer with 99 stays and one with 100 goes.
  std::erase_if(offers,
                [](const ws::TaskCommonInfo& offer) { return offer.refreshtime() >= DateUtil::NewDate(); });
  // Both switches read `offers` before it is moved into the rows below.
  taskEmpty->SetActive(offers.empty());
  tip->SetActive(!offers.empty());
  rows.Show(std::move(offers), &ws::TaskCommonInfo::taskid,
            [](SalleTaskItem& row, const ws::TaskCommonInfo& offer) { row.SetData(offer); });
}

}  // namespace game
