// So many crystals, where the shop hands them over.
#pragma once
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

class CrystalItemAnimSlot : public View {
 public:
  Part<Text> crystalAmount;
  FIELDS(crystalAmount)

  void SetSlotInfo(int count);
};

}  // namespace game
