// What grows in the merge garden over the days: each family's next source, and the boxes that are open.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/minigames/merge/merge/MainGameController.h"

namespace game {

// A tap tells how it is reached.
class MergeGoalItem : public View {
 public:
  Part<Button> btn_info;
  Part<Image> img_icon;
  Part<Slider> progress;
  FIELDS(btn_info, img_icon, progress)

  void Init(const MergeGoal& goal);

 private:
  MergeGoal shown_;
};

class MergeGoalView : public View {
 public:
  List<MergeGoalItem> goals;
  Part<Button> btn_goal;  // whoever taps the title is told of the next one
  Part<Text> txt_next;    // the plot that comes after the last box
  FIELDS(goals, btn_goal, txt_next)

  void Awake() override;
  void Refresh();
  static Phrase NameOf(const ChessBoardConf& plot);
  static Phrase NextPlot();
  // What to come back for.
  static Phrase Next();
};

}  // namespace game
