// The harbor's three ships, and the chests that the day's crates earn. On a friend's island it shows their
// ships, to help with.
#pragma once
#include <array>

#include "game/events/ProgRewardPanel.h"
#include "game/orders/HarborItem.h"
#include "game/orders/OrderManager.h"
#include "game/ui/Dialog.h"

namespace game {

struct HarborDialogContext {
  HarborPanelType pageType = HarborPanelType::Self;
};

class HarborDialog : public UI::DialogWith<HarborDialogContext> {
 public:
  static void ShowDialog(HarborPanelType page) { UI::Show<HarborDialog>({page}); }

  Part<StateRoot> page;  // as HarborPanelType
  std::array<Part<HarborItem>, OrderManager::kMostShips> harborItems;
  Part<ProgRewardPanel> progRewardPanel;
  Part<CountdownText> dayTaskTimeText;
  Part<Button> buildCoin;
  Part<Text> buildCoinText;
  Part<Object> buffShip;
  float longDistance = 0, shortDistance = 0;  // from the left to the chests, on long screens and on others
  FIELDS(page, harborItems, progRewardPanel, dayTaskTimeText, buildCoin, buildCoinText, buffShip,
         longDistance, shortDistance)

  // Not while a ship is being loaded or leaves.
  bool IsCanOnClick() const;

  std::string_view Name() const override { return "TrainWindow"; }
  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void Refresh() override { SetTrainInfo(); }
  void Update() override;
  void Dismiss() override;
  void CloseStart() override;

 private:
  bool IsOwn() const { return dialogContext.pageType == HarborPanelType::Self; }
  void ShowOwnPage();
  void SetTrainInfo();
};

}  // namespace game
