// The windows of the fish farm and of the otters' pool. Both work as a pen's does.
#pragma once
#include "game/production/factories/AnimalDialog.h"

namespace game {

struct ItemConfData;

// How many of one item the player has.
class ItemCount : public View {
 public:
  int itemId = 0;
  Part<Text> countText;
  FIELDS(itemId, countText)

  void Start() override;

 private:
  void UpdateText();
};

// With the stock of fillets, and a way to what each fish gives.
class FishProductlDialog : public AnimalDialog {
 public:
  Part<Button> helpButton;
  FIELDS_OF(AnimalDialog, helpButton)

  void Awake() override;
};

// Shows all places that the pool can ever have, also those that aren't for sale yet.
class AnimalOtterDialog : public AnimalDialog {
 protected:
  int CountPlaces() const override;
};

class FishDescItem : public View {
 public:
  Part<Image> fishIcon;
  Part<Text> fishName, fishMeatCount;
  FIELDS(fishIcon, fishName, fishMeatCount)

  void SetData(const ItemConfData& fish);
};

// All fish, with the fillets that each gives.
class FishProductDescDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<FishProductDescDialog>(); }

  List<FishDescItem> fishes;
  FIELDS(fishes)

  void ShowStart() override;
};

}  // namespace game
