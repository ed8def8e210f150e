// The season's points in the merge garden, and the next three chests that they open.
#pragma once
#include <array>

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/hub/PlayValues.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class MergeRewardPanel : public View {
 public:
  std::array<Part<Slider>, 3> sld_chest;
  std::array<Part<Button>, 3> btn_chest;
  std::array<Part<Text>, 3> txt_target;
  std::array<Part<Image>, 3> effect_tick;
  Part<StateRoot> look;  // Closed, Ready, Claimed: the chest that is next
  Part<Button> btn_curChest;
  Part<Image> curChestImage;
  Part<Text> txt_progress;
  Part<CountdownText> txt_timeCountDown;
  FIELDS(sld_chest, btn_chest, txt_target, effect_tick, look, btn_curChest, curChestImage, txt_progress,
         txt_timeCountDown)

  // Without three chests it stays empty. `onSeasonEnd` is called once.
  void InitShow(std::vector<ChestInfo> chests, int score, std::function<void()> onSeasonEnd);
  // The server has told of the chests anew.
  void SetChests(std::vector<ChestInfo> chests);
  // The number rolls there.
  void SetScore(int score);

 private:
  void UpdateSliders();
  size_t CurChest() const;
  void OnBtnCurChestClick();
  void ShowBubble(Object& at, size_t chest);
  void ShowProgress(int points);

  std::vector<ChestInfo> chests_;
  int curPoint_ = 0;
  Tween roll_;
};

}  // namespace game
