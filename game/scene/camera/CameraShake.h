// Shakes its object, one shake after the other, and leaves it where it would be without them.
#pragma once
#include <deque>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

struct ShakeCameraData {
  enum Type { Anyhow = 0, Sideways = 2, UpAndDown = 3 };
  Type type = Anyhow;
  float delay = 0, duration = 0;  // seconds
  float power = 0;                // how far it moves
};

class CameraShake : public Component {
 public:
  std::vector<ShakeCameraData> shakes{{ShakeCameraData::Sideways, 0, 0.08f, 0.12f}};

  // All of `shakes`.
  void ShakeCamera();
  void Play(ShakeCameraData shake);
  void Stop() { SetEnabled(false); }

  void LateUpdate() override;
  void OnDisable() override;

 private:
  void Offset(Vec3 offset);

  std::deque<ShakeCameraData> queue_;
  float age_ = 0;  // of the first
  Vec3 offset_{0};
  Vec3 shakenTo_{0};
};

}  // namespace game
