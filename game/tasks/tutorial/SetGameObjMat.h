// Makes a thing of the scene blink: all that is drawn of it grows brighter and darker again.
#pragma once
#include <vector>

#include "engine/stage/Drawable.h"

namespace game {

class SetGameObjMat : public Component {
 public:
  SetGameObjMat() = default;
  SetGameObjMat(const SetGameObjMat& other) : Component(other) {}  // a copy blinks when it is told to

  // What it is tinted with.
  void SetTargetMat(Color light);
  // How strongly: to and fro between the two bounds, at `speed` a second.
  void StartUpdate(bool isUpdate, float speed, float min, float max);
  void SetColor(Color light) { light_ = light; }
  // As it was before.
  void ResetMat();
  float Progress() const { return progress_; }

  void Update() override;
  void OnDestroy() override { ResetMat(); }

 private:
  void Show() const;

  struct Before {
    Ref<Drawable> part;
    Look look;
  };
  std::vector<Before> originalLooks_;
  Color light_;
  bool isUpdate_ = false;
  float progress_ = 0, minProgress_ = 0, maxProgress_ = 1, speed_ = 1;
};

}  // namespace game
