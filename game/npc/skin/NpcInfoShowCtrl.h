// The little stage on which windows show a worker: a turntable, and a camera that sees nothing else.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/StopScope.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/View.h"

namespace game {

class NpcInfoShowCtrl : public Component {
 public:
  // The root of the scene "NpcInfoShow".
  static Object* Create();

  Ref<Camera> camera;

  // The figure stays when it is the same worker's.
  void InitNpcModelShow(int npcId, const std::vector<int>& fashionIds);
  void UpdateNpcModel(const std::vector<int>& fashionIds);
  Object* Model() const { return model_; }

  void RotationNpcModel(bool isFront);
  void StopRotation() { rotation_.Kill(); }
  // Not while it turns to the front or the back.
  void SetNpcRotation(float degrees);
  void PlayNpcModelImpactAction();
  void PlayLevelUpState();

 private:
  Task<> Celebrate(std::stop_token stop);

  Ref<Object> npcModelParent_, model_;
  int npcId_ = 0;
  Tween rotation_;
  StopScope celebration_;
};

// Shows that stage in a window: a drag turns the worker, a tap nudges them.
class NpcShowPanelModelCtrl : public View, public PressTarget, public DragTarget {
 public:
  float sensitivity = 0.6f;  // degrees for each pixel
  FIELDS(sensitivity)

  void Start() override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
};

}  // namespace game
