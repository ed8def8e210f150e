// One kind of goods in a warehouse, as a cell of a grid: its picture, how many there are, and in the
// temporary store how long until one of them rots. The fish store is the angler's book as well: its cells
// show the longest of each kind, and what hasn't been caught yet as a dark shape, at which touch of
// the float it comes; and on which day it comes in numbers.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/player/warehouse/LongPressButton.h"
#include "game/rules/StashType.h"

namespace game {

class NeededItems;

class StashItem : public View {
 public:
  Part<StateRoot> look, keeping;
  Part<LongPressButton> cell;
  Part<Image> icon;
  Part<Text> count, time, day;
  Part<Slider> freshness;
  FIELDS(look, keeping, cell, icon, count, time, day, freshness)

  void SetData(int itemId, StashType type, const NeededItems& needs);
  int ItemId() const { return itemId_; }
  // Some that the player has picked.
  void SetPicked(int itemId, int num);
  void SetSelected(bool selected);

  void Awake() override;
  void Update() override;

  // The cell was tapped, or is held.
  std::function<void(int itemId)> onStep;

 private:
  void Set(int itemId, Phrase num, bool rots);
  void ShowRecord();
  void ShowFreshness();

  int itemId_ = 0;
  bool rots_ = false;
};

}  // namespace game
