// The fight, as long as it lasts: leads the fish by the tension of the line, and shows that over it.
#pragma once
#include <array>

#include "engine/core/Task.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/hub/fishing/LineTension.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

// Over a fish that touches the float: what it would bring, how much bait it leaves, and who would come for
// that.
class BubbleFish : public BubblePrefabBase {
 public:
  Part<Image> icon, record;
  Part<Text> coins;
  Part<Object> next;
  Part<Image> nextIcon, nextRecord;
  Part<Text> nextCoins;
  std::array<Part<Image>, 5> piece;  // of bait
  FIELDS_OF(BubblePrefabBase, icon, record, coins, next, nextIcon, nextRecord, nextCoins, piece)
  BubbleFish() : BubblePrefabBase({.kind = "GoFinshExclamation", .layer = BubbleLayer::Pointer}) {}

 protected:
  void Begin() override;
};

class BubbleFishTension : public BubblePrefabBase {
 public:
  Part<StateRoot> look;  // Calm, Tight, Breaking
  Part<StateRoot> hand;  // as Tension::Look
  Part<Slider> slider;
  FIELDS_OF(BubblePrefabBase, look, hand, slider)
  BubbleFishTension() : BubblePrefabBase({.kind = "GoFishTension"}) {}

 protected:
  void Begin() override { SetOpened(true); }
};

class FishShadow;

class Tension : public Component {
 public:
  // Lasts until it is stopped: the fight is a part of the cast, and ends with it.
  Task<> Begin(std::stop_token stop);
  void CloseOn();
  // The button is held, or let go.
  void SetDown() { line_.Turn(LineTension::Down); }
  void SetUp() { line_.Turn(LineTension::Up); }
  // How fast the line tightens and slackens, until the fish's next move; see LineTension::speed.
  void SetSpeed(float speed) { line_.speed = speed; }
  void SetTensionSpeed(float speed) { SetSpeed(speed); }
  float Value() const { return line_.value; }
  bool IsHeld() const { return line_.tensionState == LineTension::Down; }
  // The one sign of the fight, as a look of all that shows it, and as a text.
  bool ShouldHold() const { return line_.ShouldHold(); }
  std::string_view Look() const { return ShouldHold() ? "Hold" : "LetGo"; }
  std::string_view Advice() const { return ShouldHold() ? "fish_hint_hold" : "fish_hint_release"; }

 private:
  void Step();
  FishShadow& Fish() const;

  LineTension line_;
  int move_ = -1;  // that the fish has begun
};

}  // namespace game
