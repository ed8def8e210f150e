// The badge of one path: an object that shows while the count is above 0. It may be empty or already gone.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class RedDotNodeUI {
 public:
  explicit RedDotNodeUI(engine::Ref<engine::Object> redDotObj = {}) : RedDotObj(redDotObj) {}
  virtual ~RedDotNodeUI() = default;
  virtual void UpdateUI(int pointNum) {
    if (RedDotObj) RedDotObj->SetActive(pointNum > 0);
  }

  engine::Ref<engine::Object> RedDotObj;
};

}  // namespace game
