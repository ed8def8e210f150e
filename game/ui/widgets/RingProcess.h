// A ring that fills, with its percentage in the middle.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

class RingProcess : public View {
 public:
  float speed = 1;  // percent in each frame, on the way up
  Part<Image> mImage;
  OptPart<Text> mText;
  FIELDS(speed, mImage, mText)

  // At once, and step by step. It never counts down.
  void InitTargetProcess(float percent);
  void SetTargetProcess(float percent) { target_ = static_cast<int>(percent); }

  void Update() override;

 private:
  void Show();

  int target_ = 0;
  float shown_ = 0;
};

}  // namespace game
