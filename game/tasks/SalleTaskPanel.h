// The hall of the townsfolk: the tab with the people who offer tasks.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/tasks/TaskInfo.h"

namespace game {

// A tap begins the talk with them.
class SalleTaskItem : public View {
 public:
  Part<Image> taskNpcIcon, taskIcon;
  Part<Text> npcName, npcReqContent;
  Part<Button> button;
  FIELDS(taskNpcIcon, taskIcon, npcName, npcReqContent, button)

  void SetData(const ws::TaskCommonInfo& offer);
};

class SalleTaskPanel : public View {
 public:
  List<SalleTaskItem> rows;
  Part<Object> taskEmpty, tip;
  Part<Button> recordButton;
  FIELDS(rows, taskEmpty, tip, recordButton)

  void Awake() override;
  // Shows what there is now.
  void InitData();
};

}  // namespace game
