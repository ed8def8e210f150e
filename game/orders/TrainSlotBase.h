// One cargo slot of a ship in the harbor.
#pragma once
#include "engine/ui/View.h"

namespace game {

enum class HarborStowageState { Default = -1, NoRequestStowage, NoRequestStowaged, RequestStowage = 3 };

// Pending
class TrainSlotBase : public View {
 public:
  // The experience that loading it brings.
  virtual int GetExeNumber() const { return 0; }
  virtual void OnStowageClick() {}
  // Friends have been asked to load it.
  virtual void DealWithAskHelpUpdateLocalData() {}
};

}  // namespace game
