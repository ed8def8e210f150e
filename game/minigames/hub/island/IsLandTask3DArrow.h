// An arrow over something on the expedition's island. It goes at the player's next tap, wherever that is.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/Object.h"

namespace game {

class IsLandTask3DArrow : public Component {
 public:
  static void Create(const Object& target);

  void Update() override;

 private:
  uint64_t born_ = Run::Get<Clock>().Frame();
};

}  // namespace game
