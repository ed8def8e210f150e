// A label that says how long ago something was, "2 min ago", and keeps up with the clock.
#pragma once
#include "engine/ui/Text.h"

namespace game {

class AgeText : public Text {
 public:
  FIELDS_OF(Text)

  void Since(int64_t time);  // Unix seconds
  void Update() override;

 private:
  std::optional<int64_t> time_;
};

}  // namespace game
