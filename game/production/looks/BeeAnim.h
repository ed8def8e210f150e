// The bees of a farm that makes honey fly out to its flowers and back, together.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class BeeAnim : public Component {
 public:
  void Awake() override;
  void PlayAnimation();
  void StopAnimation();

 private:
  struct Bee {
    Ref<Object> object;
    Vec3 home, flower;  // beside each other in the tree
  };
  void PlayAnim();
  void BackHome();
  void Fly(Bee& bee, Vec3 to);

  std::vector<Bee> bees_;
  bool isPlay_ = false;
};

}  // namespace game
