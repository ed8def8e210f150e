// Starts tutorial 9 when the player has reached level 4 and has nothing else to look at.
#pragma once
#include "game/shell/AutoUpdateModule.h"

namespace game {

class Guide9AutoUpdate : public IAutoUpdate {
 public:
  // The dialog that congratulates on level 4 was closed. It opens twice.
  void CountAdd() { ++count_; }
  bool AutoUpdate() override;

 private:
  int count_ = 0;
};

}  // namespace game
