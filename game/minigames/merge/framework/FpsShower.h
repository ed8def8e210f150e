// Counts the frames, and tells twice a second how many there are in one.
#pragma once
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

class FpsShower : public View {
 public:
  Part<Text> label;
  FIELDS(label)
  void Start() override;
  void Update() override;

 private:
  int frames_ = 0;
  double since_ = 0;  // unscaled time
};

}  // namespace game
