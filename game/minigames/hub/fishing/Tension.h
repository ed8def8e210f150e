// The fight, as long as it lasts: leads the fish by the tension of the line, and shows that over it.
#pragma once
#include "engine/ui/Slider.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/hub/fishing/LineTension.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

// Over a fish that has bitten.
class BubbleFish : public BubblePrefabBase {
 public:
  BubbleFish() : BubblePrefabBase({.kind = "GoFinshExclamation", .layer = BubbleLayer::Pointer}) {}
};

class BubbleFishTension : public BubblePrefabBase {
 public:
  Part<StateRoot> look;  // Calm, Tight, Breaking
  Part<StateRoot> hand;  // Hold, LetGo: what the player should do
  Part<Slider> slider;
  FIELDS_OF(BubblePrefabBase, look, hand, slider)
  BubbleFishTension() : BubblePrefabBase({.kind = "GoFishTension"}) {}

 protected:
  void Begin() override { SetOpened(true); }
};

class FishShadow;

class Tension : public Component {
 public:
  void Begin();
  void CloseOn();
  // The button is held, or let go.
  void SetDown() { Turn(LineTension::Down); }
  void SetUp() { Turn(LineTension::Up); }
  // How fast the line tightens and slackens, until the fish's next move; see LineTension::speed.
  void SetSpeed(float speed) { line_.speed = speed; }
  void SetTensionSpeed(float speed) { SetSpeed(speed); }
  float Value() const { return line_.value; }
  bool IsHeld() const { return line_.tensionState == LineTension::Down; }
  bool ShouldHold() const { return line_.ShouldHold(); }
  std::string_view Look() const { return line_.Look(); }
  // The screen says when to hold and when to let go, until the player has caught one of that kind. Then they
  // know its temper, and read the rest from the line and the fish.
  static bool Teaches();

  void Update() override;

 private:
  void Turn(LineTension::TensionState state);
  // In another mood, or in the same one for another hand.
  void NextMood();
  void Move();
  const BehaviorInfoConfData* MoveOf(int type) const;
  FishShadow& Fish() const;

  LineTension line_;
  float moodLeft_ = 0;  // seconds
};

}  // namespace game
