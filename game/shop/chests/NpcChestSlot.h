// A chest of workers' cards in the shop, and the questions before one is opened.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/rules/ShopRules.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

struct ChestOffer {
  ChestId id = ChestId::FreeChest;
  int price = 0;  // gems for one
  int bought = 0, limit = 0;
  int64_t refreshTime = 0;

  // The offer as it is now. Of a chest that the server hasn't told of, none are left.
  static ChestOffer Of(ChestId id);
  int Left() const { return limit - bought; }
  // Pays and opens so many, or tells the player why not.
  void Open(int num) const;
};

class NpcChestSlot : public View {
 public:
  Part<StateRoot> look;  // Free, Opened, Paid
  Part<Text> chestName, chestLimit;
  Part<CountdownText> freeCountDown;
  Part<Button> clickAll;
  Part<CostButton> price;
  FIELDS(look, chestName, chestLimit, freeCountDown, clickAll, price)

  void SetChestInfo(const ChestOffer& chest);
  void Awake() override;

 private:
  void OnClickChest() const;

  ChestOffer chest_;
};

// Asks whether to open one chest or five.
class OnSureChestDialog : public UI::DialogWith<ChestOffer> {
 public:
  Part<Text> description, btnLabelSingle, btnMulti;
  Part<CostButton> single, multiple;
  FIELDS(description, btnLabelSingle, btnMulti, single, multiple)

  void ShowStart() override;

 private:
  void Offer(int num, Text& label, CostButton& price);
};

// No player meets it: only the developers' panel opens it.
class BuyFreeChestDialog : public UI::Dialog {
 public:
  Part<Text> description;
  Part<Button> confirm;
  FIELDS(description, confirm)

  void ShowStart() override;
};

}  // namespace game
