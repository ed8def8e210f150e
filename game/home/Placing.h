// Follows the finger with an object that is being placed. Only there while that lasts.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class Buildable;

class Placing : public Component {
 public:
  void Start() override;
  void Update() override;

  // The finger holds the object; the camera stays meanwhile.
  void SetDragged(bool dragged);

 private:
  void Release();
  void Follow();
  void Tint();

  bool dragged_ = false;
  bool isOpeningPress_ = true;  // the press that began the placing: its release moves nothing
  bool wasFollowed_ = false;    // the finger has left the object's first place once
  Vec2 pressedAt_{0};
  Vec3 lastFloor_{0};  // the last place that it followed to
};

}  // namespace game
