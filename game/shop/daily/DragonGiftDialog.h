// The daily gift: a row of steps, each of which opens the next, until its time is up. A tap takes all that
// are free, which are then shown together.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ActivityConfig.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class DragonGiftItem : public View {
 public:
  Part<StateRoot> look;  // Waiting, Ready, Included, Claimed
  Part<Button> card;
  Part<Image> icon;
  Part<Text> count;
  Part<Button> draw;
  FIELDS(look, card, icon, count, draw)

  void SetData(const DragonGiftRewardConfig& step);
  void Awake() override;

 private:
  void OnClickDraw() const;

  DragonGiftRewardConfig step_;
};

class DragonGiftDialog : public UI::Dialog {
 public:
  // The server has sent the track, it hasn't ended, and its steps are known.
  static bool IsRunning();
  // Nothing happens unless the gift is running.
  static void ShowDialog();

  List<DragonGiftItem> steps;
  Part<CountdownText> timeLeft;
  FIELDS(steps, timeLeft)

  void ShowStart() override;
  void CloseStart() override { ShowTaken(); }
  void Update() override;

  void Take(const DragonGiftRewardConfig& step);

 private:
  void UpdateDragonGiftItems();
  void ShowTaken();

  std::vector<ItemConf> taken_;  // and not shown yet
  int claimedStep_ = 0;
};

}  // namespace game
