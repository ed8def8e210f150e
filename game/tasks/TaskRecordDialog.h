// The offers that the player has accepted and refused, and a page on how the hall works.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/tasks/TaskInfo.h"
#include "game/ui/Dialog.h"

namespace game {

class TaskRecordItem : public View {
 public:
  Part<StateRoot> look;  // Accepted, Refused
  Part<Image> taskIcon;
  Part<Text> taskName, taskAction;
  FIELDS(look, taskIcon, taskName, taskAction)

  void SetData(const ws::TaskRecordInfo& record);
};

class TaskRecordDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<TaskRecordDialog>(); }

  Part<StateRoot> look;  // Records, Empty, Description
  Part<Toggle> recordTab, descTab;
  List<TaskRecordItem> rows;
  FIELDS(look, recordTab, descTab, rows)

  void ShowStart() override;

 private:
  void ShowRecordPanel();
};

}  // namespace game
