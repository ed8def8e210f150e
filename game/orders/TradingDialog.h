// A market stall: the player's own, or that of the island which they visit.
#pragma once

#include "engine/ui/ListView.h"
#include "game/orders/OtherTradingItem.h"
#include "game/orders/SelfTradingItem.h"
#include "game/rules/StashType.h"
#include "game/ui/Dialog.h"

namespace game {

enum class TradingType { TraingSelf, TraingOther };

struct TradingDialogContent {
  TradingType tradingType = TradingType::TraingSelf;
};

class TradingDialog : public UI::DialogWith<TradingDialogContent> {
 public:
  static void ShowDialog(TradingType type = TradingType::TraingSelf) { UI::Show<TradingDialog>({type}); }
  // Offers goods of that warehouse in the first empty place, if there is one.
  static void ShowAddDialog(StashType type);

  Part<StateRoot> page;  // as TradingType
  Part<Text> title, emptyTip, purchases;
  List<SelfTradingItem> own;
  List<OtherTradingItem> other;
  FIELDS(page, title, emptyTip, purchases, own, other)

  void ShowStart() override;
  void Refresh() override { RefreshPanelShow(); }

 private:
  void RefreshPanelShow();
  void ShowOwnStall();
  void ShowVisitedStall();
};

}  // namespace game
