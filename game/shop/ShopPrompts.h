// For developers only, behind their panel: small windows round the shop.
#pragma once
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/shop/packs/NewpieSlot.h"
#include "game/ui/Dialog.h"

namespace game {

struct PayRewardDialogContext {
  std::vector<ItemConf> itemList;
  Phrase btnText;
};

// What a purchase has brought. It is only shown: the server's totals count it.
class PayRewardDialog : public UI::DialogWith<PayRewardDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> itemList, Phrase btnText);

  Cells<NewpieSlot> contents;
  Part<Button> confirm;
  FIELDS(contents, confirm)

  void ShowStart() override;
};

struct LackCoinDialogContext {
  int lackCount = 0;
};

class LackCoinDialog : public UI::DialogWith<LackCoinDialogContext> {
 public:
  static void ShowDialog(int count);

  Part<Text> description, coinCount;
  Part<Button> confirm;
  FIELDS(description, coinCount, confirm)

  void ShowStart() override;
};

// A bare panel with the shop's name.
class ShopPanelDialog : public UI::Dialog {};

}  // namespace game
