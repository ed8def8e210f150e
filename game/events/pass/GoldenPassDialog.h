// The window of the season pass: its bar of points, and the pages of tasks, rewards and benefits.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/pass/GoldPassBenefitPanel.h"
#include "game/events/pass/GoldPassRewardPanel.h"
#include "game/events/pass/MissionPanel.h"
#include "game/player/bars/ResourceBar.h"
#include "game/ui/Dialog.h"
#include "game/ui/ResourceBarKind.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

enum class GoldenPassType { Default = -1, Mission, Reward, Benefit };

struct GoldenPassDialogContext {
  GoldenPassType Type = GoldenPassType::Default;  // Default: where something waits
  int RewardIndex = 0;                            // the level that the rewards are shown at; 0: any
  bool OpenShop = false;                          // closing it leads to the shop
};

// The points within the level, and the level that they lead to.
class BpResourceBarPage : public ResourceBarNumber {
 public:
  Part<StateRoot> look;  // Level, Box
  Part<Slider> slider;
  Part<Text> levelText;
  FIELDS_OF(ResourceBarNumber, look, slider, levelText)

  void Start() override { SetKind(ResourcePageBarType::PointBar); }

 protected:
  void SetDigitalDataShow(int score) override;

 private:
  int level_ = 0;  // that is shown
};

class GoldenPassDialog : public UI::DialogWith<GoldenPassDialogContext> {
 public:
  // Leads to where the premium track can be had, and points at that buff of its own.
  static void OfferPremium(int buffId = 0);

  Part<StateRoot> look;  // Free, Premium
  Part<Toggle> missionTab, rewardTab, benefitTab;
  Part<RedPointUI> missionPoint, rewardPoint;
  Part<MissionPanel> missionPanel;
  Part<GoldPassRewardPanel> rewardPanel;
  Part<GoldPassBenefitPanel> benefitPanel;
  Part<BpResourceBarPage> scoreBar;
  Part<CountdownText> desEndTime;
  Part<Button> lockState;
  Part<Object> taskMask;  // keeps the player where they are while their tasks are paid
  FIELDS(look, missionTab, rewardTab, benefitTab, missionPoint, rewardPoint, missionPanel, rewardPanel,
         benefitPanel, scoreBar, desEndTime, lockState, taskMask)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void CloseStart() override;

 private:
  void PanelShowForType(GoldenPassType page);
  void ClosePanels();
  void RefreshTaskMaskForMission(bool isMission);
  void ShowHeader();

  Tween unmask_;
};

}  // namespace game
