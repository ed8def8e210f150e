// The offers that end, a page for each.
#pragma once
#include <array>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shop/DollarGiftItem.h"
#include "game/shop/packs/NewpieSlot.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"
#include "game/ui/widgets/SlideList.h"

namespace game {

class TimingGiftPack : public SlidingNode {
 public:
  Part<StateRoot> look;   // Single, Pair: by the number of its packs
  Part<StateRoot> scene;  // what it is for: Stash, Expand, Build, or just a Gift
  Part<Text> title, worth, remaining;
  Part<CountdownText> timeLeft;
  Part<Image> picture;
  Cells<NewpieSlot> contents;
  Part<CostButton> price;
  std::array<Part<DollarGiftItem>, 2> card;
  FIELDS(look, scene, title, worth, remaining, timeLeft, picture, contents, price, card)

  // From a ws::GiftPanelInfo that has packs.
  void RefreshData(const std::any& data, int index) override;
  void Awake() override;

 private:
  ws::GiftPackageInfo pack_;
};

struct TimingGiftPackListDialogContext {
  int firstPanel = 0;  // its id
};

class TimingGiftPackListDialog : public WithContext<SlidDialogList, TimingGiftPackListDialogContext> {
 public:
  // Not when nothing is on sale.
  static void ShowDialog(const ws::GiftPanelInfo& first);

  std::array<Part<Image>, 5> dot;
  FIELDS_OF(SlidDialogList, dot)

  void ShowStart() override;

 private:
  void ShowDots(int current);
};

}  // namespace game
