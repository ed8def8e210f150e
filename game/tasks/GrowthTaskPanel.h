// The clipboard's tab of goals, with all hints. Those about the same thing as the most urgent one shine.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/tasks/TaskInfo.h"

namespace game {

class GrowthTaskItem : public View {
 public:
  Part<Object> vfxObject;
  Part<StateRoot> phase;  // Open, Done
  Part<Image> taskIcon;
  Part<Text> questName;
  Part<Button> goButton;
  FIELDS(vfxObject, phase, taskIcon, questName, goButton)

  void InitData(const TaskCondition& hint, bool isUrgent);
  void ShowDone();  // in the place of one that has gone
  void Update() override;

 private:
  bool isUrgent_ = false;
};

class GrowthTaskPanel : public View {
 public:
  List<GrowthTaskItem> rows;
  Part<Object> taskEmpty;
  Part<Text> later;  // what they needn't wait for now
  FIELDS(rows, taskEmpty, later)

  void Awake() override;

  // What the player saves for leads, and then the next worker, for the days to come. All else is on the way.
  // Those that were listed before keep their places.
  static std::vector<TaskCondition> Hints();
  // Shows what there is now.
  void InitDate();
};

}  // namespace game
