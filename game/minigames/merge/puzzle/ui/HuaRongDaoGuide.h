// The hand that shows the next move on animal parking's first boards, whenever the player hesitates.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class HuaRongDaoGuide : public Component {
 public:
  explicit HuaRongDaoGuide(Object* hand = nullptr) : guideHand_(hand) {}

  // A board begins.
  void PlayHuaRongDaoGuide();

  void Update() override;
  void OnDestroy() override { Hide(); }

 private:
  // The animal that is next in the order of the file; -1 where nothing is shown.
  int Next() const;
  void PlayGuideAnim();
  void MoveHand();
  void Hide();

  Ref<Object> guideHand_;
  Ref<Object> arrow_;  // before the animal
  float guideDelayTime_ = 3;
  float timer_ = 0;
  bool isKeyReleased_ = false;  // and the hand hasn't been shown since
  int piece_ = -1;              // that it shows
  float playing_ = 0;           // seconds
};

}  // namespace game
