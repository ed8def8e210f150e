// The badge of one path: an object that shows while the count is above 0, and a text with the count. Either
// may be missing or already gone.
#pragma once
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"

namespace game {

class RedDotNodeUI {
 public:
  explicit RedDotNodeUI(engine::Ref<engine::Object> redDotObj = {},
                        engine::Ref<engine::Text> redDotNumText = {})
      : RedDotObj(redDotObj), RedDotNumText(redDotNumText) {}
  virtual ~RedDotNodeUI() = default;
  virtual void UpdateUI(int pointNum) {
    if (RedDotObj) RedDotObj->SetActive(pointNum > 0);
    if (RedDotNumText) RedDotNumText->Set(std::to_string(pointNum));
  }

  engine::Ref<engine::Object> RedDotObj;
  engine::Ref<engine::Text> RedDotNumText;
};

}  // namespace game
