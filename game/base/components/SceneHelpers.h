// Small components for things of the 3D scene.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Particles.h"
#include "game/base/components/CameraFit.h"
#include "game/shell/Vibration.h"

namespace game {

// All particle effects on its object and below it, as one.
class ParticleController : public Component {
 public:
  // With `loop`, they begin anew every so many frames.
  void SetLoopInterval(int frames, bool loop) { loopInterval_ = loop ? std::max(frames, 1) : 0; }
  void RestartParticle() {
    Each([](Particles& particles) { particles.Clear(), particles.Pause(false), particles.Play(); });
  }
  void PlayParticle() {
    Each([](Particles& particles) { particles.Pause(false), particles.Play(); });
  }
  void StopParticle() {
    Each([](Particles& particles) { particles.Stop(); });
  }
  void PauseParticle() {
    Each([](Particles& particles) { particles.Pause(); });
  }

  void OnEnable() override { frames_ = 0; }
  void Update() override {
    if (loopInterval_ > 0 && ++frames_ % loopInterval_ == 0) RestartParticle();
  }

 private:
  void Each(void (*act)(Particles&)) {
    object->ForEach<Particles>([act](Particles* particles) { return act(*particles), true; });
  }

  int loopInterval_ = 0, frames_ = 0;
};

// Something that was put on the map by hand, with a body of its size.
class ObjectPlacement : public Component {
 public:
  int type = 0, areaId = 0;
  IVec3 size{1}, position{0};
  Ref<Object> stateContainer;  // is seen while it is active

  bool Active() const { return active_; }
  void SetActive(bool active) {
    active_ = active;
    if (stateContainer) stateContainer->SetActive(active);
  }
  void OnEnable() override { object->GetOrAdd<BoxCollider>()->SetSize(Vec3(size)); }

 private:
  bool active_ = false;
};

// Gives all LookAtCamera on its object and below it one camera.
class LookAtCameraGroup : public Component {
 public:
  Ref<Camera> lookCamera;

  void Start() override {
    for (LookAtCamera* member : object->GetAllInChildren<LookAtCamera>(true)) member->lookCamera = lookCamera;
  }
};

// Turns its object about the upright axis, 100 degrees in a second.
class Rotate : public Component {
 public:
  void Update() override {
    const float angle = glm::radians(100 * float(Run::Get<Clock>().FrameTime()));
    object->SetRotation(glm::angleAxis(angle, Vec3(0, 1, 0)) * object->Rotation());
  }
};

// Lets players feel what their device can do: two pulses now, one after two seconds.
class VibationSample : public Component {
 public:
  void Start() override {
    VibrationManager::Vibrate();
    VibrationManager::Vibrate(2000);
  }
};

struct HidePalyerUIAnim {
  // Lets the object spring to the goal; one that is out of sight goes home instead.
  static Tween TriggerAnimation(Object& object, Vec3 goal) {
    return Tween::Move(&object, object.ActiveSelf() ? goal : Vec3(0), 0.5f, {.ease = Ease::OutBack});
  }
};

}  // namespace game
