// On the institute's object: flags and a bubble over it while a mastery can be raised.
#pragma once
#include "engine/ui/View.h"

namespace game {

class CareerMasterBuild : public View {
 public:
  void Start() override;
  // Once for a whole harvest.
  void LateUpdate() override;

 private:
  void SetState(bool canUpgrade);

  bool isStale_ = true;
};

}  // namespace game
