/*
 * Blinks by laying a colour wash over the looks that SetTargetMat has saved. StartUpdate must
 * follow SetTargetMat, which stops any blinking; Update then swings the strength, and ResetMat
 * restores the looks.
 */
#include "game/tasks/tutorial/SetGameObjMat.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {

void SetGameObjMat::SetTargetMat(Color light) {
  // Without this, a second call would save tinted looks as the originals.
  ResetMat();
  light_ = light;
  for (Drawable* part : object->GetAllInChildren<Drawable>(true))
    originalLooks_.push_back({part, part->GetLook()});
}

void SetGameObjMat::StartUpdate(bool isUpdate, float speed, float min, float max) {
  isUpdate_ = isUpdate;
  speed_ = speed;
  minProgress_ = min;
  maxProgress_ = max;
}

void SetGameObjMat::ResetMat() {
  isUpdate_ = false;
  for (const Before& before : std::exchange(originalLooks_, {}))
    if (before.part) before.part->SetLook(before.look);
}

void SetGameObjMat::Show() const {
  for (const Before& before : originalLooks_) {
    if (!before.part) continue;
    Look look = before.look;
    look.wash = light_.WithAlpha(light_.a * progress_);
    before.part->SetLook(look);
  }
}

void SetGameObjMat::Update() {
  if (!isUpdate_) return;
  Show();
  progress_ += Run::Get<Clock>().FrameTime() * speed_;
  if (progress_ < maxProgress_ && progress_ > minProgress_) return;
  // With bounds 0 and 1, 1.1 is cut to 1 before the direction turns, so the next step leads back
  // inside.
  progress_ = std::clamp(progress_, minProgress_, maxProgress_);
  speed_ = -speed_;
}

}  // namespace game
