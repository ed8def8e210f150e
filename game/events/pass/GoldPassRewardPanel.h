// The levels of the season pass in a row, the premium rewards above the free ones, and the find box after
// them.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/events/GoldenPassModule.h"
#include "game/ui/general/Sparkles.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

// One track's reward of one level.
class PassRewardItem : public View {
 public:
  Part<StateRoot> look;  // Ahead, Claimable, Locked, Claimed, Empty
  Part<Button> button;
  Part<Image> icon;
  Part<Text> number;
  FIELDS(look, button, icon, number)

  void Awake() override;
  // `isLit`: the bar has passed the level.
  void SetItemStateIndex(PassTrack track, const GoldenPassRewardLevel& level, bool isLit);
  // Its picture turns grey.
  void Claim() const;

 private:
  void OnClick();

  PassTrack track_ = PassTrack::Free;
  int index_ = 0;
  ItemConf shownReward_;
};

// One level, with its stretch of the bar.
class PassRewardItemParent : public View {
 public:
  Part<StateRoot> look;  // Ahead, Current, Passed
  Part<PassRewardItem> goldItem, commonItem;
  Part<Text> passLevelText;
  Part<Sparkles> knotEffect;
  FIELDS(look, goldItem, commonItem, passLevelText, knotEffect)

  void SetItem(const GoldenPassRewardLevel& level, int litLevel);
};

class FindBoxReward : public View {
 public:
  Part<StateRoot> look;  // Locked, Filling, Ready
  Part<Button> button;
  Part<Text> rewardCountText, boxDescText;
  Part<Slider> progress;
  FIELDS(look, button, rewardCountText, boxDescText, progress)

  void Awake() override;
  void RefreshUi();
};

class GoldPassRewardPanel : public TabPanelBase {
 public:
  List<PassRewardItemParent> levels;
  Part<FindBoxReward> findBoxReward;
  Part<Button> rewardTipBubbleLeft, rewardTipBubbleRight;  // a reward waits out of view
  Part<Object> taskMask;                                   // keeps taps away while levels are run up
  FIELDS(levels, findBoxReward, rewardTipBubbleLeft, rewardTipBubbleRight, taskMask)

  void Awake() override;
  // One press is enough for all that wait, but for those that let the player choose. Each comes out of its
  // own place, if that is in view.
  void ClaimAll(const PassRewardItem& pressed);
  // The next time it opens at that level; at 0 where it sees fit.
  void SetRewardJumpContent(int rewardIndex) { jump_ = rewardIndex; }
  // Runs up the levels that were gained since the player last looked.
  void OpenPanel() override;
  void ClosePanel() override;

 private:
  void ShowLevels();
  void Light(int level);
  // So that the level stands in the first cell.
  void ScrollToLevel(float level);
  void GlideToWaitingLevel();
  int FirstWaitingLevel() const;
  void CheckRewardDrawBubbleShow();

  int jump_ = 0, litLevel_ = 0;
  Tween run_, glide_;
};

}  // namespace game
