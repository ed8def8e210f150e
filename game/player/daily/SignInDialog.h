// The calendar of the daily sign-in. However it is closed, today's reward is taken.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/items/PrizeDialog.h"

namespace game {

struct SignInConfigData;

// One day. A tap claims it when it is open, and else tells what it holds.
class RewardSlot : public View {
 public:
  Part<StateRoot> look;
  Part<Button> rewardButton;
  Part<Image> rewardIcon;
  Part<Text> dateText, amountText;
  Part<Image> tick;
  FIELDS(look, rewardButton, rewardIcon, dateText, amountText, tick)

  void RefreshData(const SignInConfigData& day, std::function<void()> claim);
  void Tick();
};

class SignInDialog : public UI::PrizeDialog {
 public:
  static bool ShowDialog();

  Part<Layout> slots;
  Part<RewardSlot> lastSlot;
  Part<Text> daysText;
  Part<Button> claimButton;
  FIELDS(slots, lastSlot, daysText, claimButton)

  void ShowStart() override;
  // Whoever leaves takes the reward along, and waits for no tick.
  void CloseStart() override;

 private:
  void ShowCount();
  void Claim();

  Ref<Object> source_;     // where the reward flies from
  Ref<RewardSlot> today_;  // null once it has its tick
};

}  // namespace game
