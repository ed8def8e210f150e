// One achievement with a page for each stage. The stage's tasks are claimed there, and its medal is won by
// looking at it.
#pragma once
#include <set>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/AchievementsDataManager.h"
#include "game/items/ItemCells.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Sparkles.h"

namespace game {

struct AchievementsDialogContext {
  int medalId = 0;
  ws::MedalStageInfos stages;
};

class AchievementsListItem : public View {
 public:
  Part<StateRoot> look;  // Open, Claimable, Finished
  Part<Image> taskIcon;
  Part<Text> description, drawProgress;
  Part<CommonRewardItem> reward;
  Part<Button> drawButton;
  FIELDS(look, taskIcon, description, drawProgress, reward, drawButton)

  void RefreshData(int medalId, const AchievementStage& task);
};

class AchievementsDialog : public UI::DialogWith<AchievementsDialogContext> {
 public:
  static void ShowDialog(int medalId, const ws::MedalStageInfos& stages) {
    UI::Show<AchievementsDialog>({medalId, stages});
  }

  Part<Text> titleText;
  Part<Image> achievementIcon, medalActionIcon;
  List<AchievementsListItem> tasks;
  Part<Button> leftArrow, rightArrow, maskBg;
  Part<Object> medalAction;  // the medal that has just been won, over everything else
  Part<Sparkles> effect;
  FIELDS(titleText, achievementIcon, medalActionIcon, tasks, leftArrow, rightArrow, maskBg, medalAction,
         effect)

  void ShowStart() override;

 private:
  void ShowPage(int place);
  void WinMedal(int stageId);
  std::vector<AchievementStage> TasksOf(int stageId) const;

  std::vector<int> stageIds_;
  int place_ = 0;
  std::set<int> won_;  // stages whose medal has been asked for
  double wonAt_ = 0;
};

}  // namespace game
