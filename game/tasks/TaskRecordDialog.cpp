/*
 * Shows the module's task records as rows, or the page that explains the hall, by switching the
 * dialog's state. ShowStart opens on the records, and the record tab's toggle leads back and forth
 * between the two.
 */
#include "game/tasks/TaskRecordDialog.h"

#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"

namespace game {

VIEW(TaskRecordItem, View)
VIEW(TaskRecordDialog, UI::Dialog)

void TaskRecordItem::SetData(const ws::TaskRecordInfo& record) {
  const TaskCondition& condition = ConditionOf(record.taskcommoninfo());
  taskIcon->sprite = TaskTitles::GetTaskIcon(condition);
  taskName->Set(TaskTitles::GetTaskTitle(condition));
  taskAction->Set(TaskTitles::GetTaskTaskNpcReqContent(condition));
  // Any action other than Accept is shown as refused.
  look->SetCurrentState(record.actiontype() == ws::Accept ? "Accepted" : "Refused");
}

void TaskRecordDialog::ShowStart() {
  recordTab->onChanged.Add([this](bool on) {
    if (on)
      ShowRecordPanel();
    else
      look->SetCurrentState("Description");
  });
  ShowRecordPanel();
}

void TaskRecordDialog::ShowRecordPanel() {
  constexpr size_t kMostRecords = 30;
  std::vector<ws::TaskRecordInfo> records = GameManager::TaskModule().TaskRecordInfos;
  // The copy is cut, not the module's own list: of 45 records the first 30 are shown.
  if (records.size() > kMostRecords) records.resize(kMostRecords);
  look->SetCurrentState(records.empty() ? "Empty" : "Records");
  rows.Show(std::move(records), &ws::TaskRecordInfo::actiontime,
            [](TaskRecordItem& row, const ws::TaskRecordInfo& record) { row.SetData(record); });
}

}  // namespace game
