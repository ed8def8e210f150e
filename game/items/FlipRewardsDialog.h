// Rewards as cards: they are dealt face down, then turned over one by one. It only shows them.
#pragma once
#include <vector>

#include "engine/ui/Cells.h"
#include "game/items/CardItem.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

struct FlipRewardsDialogContext {
  std::vector<ItemConf> CommonItems;
};

class FlipRewardsDialog : public UI::DialogWith<FlipRewardsDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> commonItems) {
    UI::Show<FlipRewardsDialog>({std::move(commonItems)});
  }

  Cells<CardItem> cardList;
  Part<CloseButton> okButton;
  FIELDS(cardList, okButton)

  std::string_view Name() const override { return "RewardCardDialog"; }
  void ShowStart() override;
  // Not before the show is over.
  void Dismiss() override;
};

}  // namespace game
