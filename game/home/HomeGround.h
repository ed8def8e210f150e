// The home island itself: land, shore and sea, and the wild plants on it.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class HomeGround : public Component {
 public:
  static Object* Create(Object* parent);

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace game
