// One achievement with all its stages; arrows lead to the others.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/AchievementsDataManager.h"
#include "game/items/ItemCells.h"
#include "game/ui/Dialog.h"

namespace game {

// An id that isn't in the sorted list opens the first achievement instead.
struct AchievementDetailDialogContext {
  int achievementId = 0;
};

// One stage in the row; a tap opens a bubble with its description.
class AchievementStageItem : public View {
 public:
  Part<StateRoot> look;  // Open, Claimed
  Part<Button> button;
  Part<Image> icon;
  Part<Text> goalText, dateText;
  FIELDS(look, button, icon, goalText, dateText)

  void Awake() override;
  void Init(const AchievementStage& stage);

 private:
  // Kept from Init until a tap, since the cell itself has no text for it.
  Phrase description_;
};

class AchievementDetailDialog : public UI::DialogWith<AchievementDetailDialogContext> {
 public:
  // Follows the current stage, not the whole achievement.
  Part<StateRoot> look;  // Open, Finished
  Part<Text> titleText, taskText, progressText;
  Part<Image> icon;
  // Runs across all the stages, while progressText counts within the current one.
  Part<Slider> progress;
  Part<CommonRewardItem> reward;
  List<AchievementStageItem> stageItems;
  Part<Button> medalButton, leftArrow, rightArrow;
  FIELDS(look, titleText, taskText, icon, progress, progressText, reward, stageItems, medalButton, leftArrow,
         rightArrow)

  void ShowStart() override;

 private:
  // `place` has to be a valid index into medals_; the arrows are disabled at both ends for that.
  void ShowPage(int place);

  std::vector<int> medals_;  // as they were listed when it opened
  // An index into medals_, not an achievement's id.
  int place_ = 0;
};

}  // namespace game
