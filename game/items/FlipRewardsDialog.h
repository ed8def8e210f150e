// Rewards as cards: they are dealt face down, then turned over one by one. It only shows them.
#pragma once
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class FlipRewardItem : public View {
 public:
  Part<Object> card, back, content;
  Part<Image> cardIcon, cardItemIcon;  // on the back, and on the face
  Part<Text> cardItemName, cardItemCount;
  Part<Sparkles> cardItemVFX;
  FIELDS(card, back, content, cardIcon, cardItemIcon, cardItemName, cardItemCount, cardItemVFX)

  void RefreshData(int itemId, std::string itemNum);
  // To its place, from a point of the window.
  void FlyIn(Vec2 from, float seconds);
  void TurnOverCard();
  void ShowContent();
};

struct FlipRewardsDialogContext {
  std::vector<ItemConf> CommonItems;
};

class FlipRewardsDialog : public UI::DialogWith<FlipRewardsDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> commonItems) {
    UI::Show<FlipRewardsDialog>({std::move(commonItems)});
  }

  Part<Layout> cardList;
  Part<CloseButton> okButton;
  float intervalTime = 0.08f, flightTime = 0.11f;  // seconds between two cards, and of one's flight
  FIELDS(cardList, okButton, intervalTime, flightTime)

  std::string_view Name() const override { return "RewardCardDialog"; }
  void ShowStart() override;
  // Not before the show is over.
  void Dismiss() override;

 private:
  Task<> Play(std::vector<Ref<FlipRewardItem>> cards, std::stop_token stop);
};

}  // namespace game
