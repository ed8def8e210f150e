// The ring that fills while a finger stays on something.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

class FillLongState : public View {
 public:
  Part<Image> imageToFill;
  FIELDS(imageToFill)

  void StartFill();
};

}  // namespace game
