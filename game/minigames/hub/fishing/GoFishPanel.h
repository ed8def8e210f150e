// The panel of the fishing place: the one button that casts, reels in and fights, the places in the water
// with the bait that each takes, what bites at the chosen one, and the way out.
#pragma once
#include <array>

#include "engine/core/Holds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/scene/hud/BasePanelUI.h"

namespace game {

class GoFishPanel : public BasePanelUI {
 public:
  // Null while there is no home screen, or fishing is locked.
  static GoFishPanel* Get();
  // Opens the fishing place. When it is locked, a notice tells why.
  static void ShowGoFishedButton();
  static void CloseGoFishedButton();
  // The player fishes: taps on the island don't count.
  static bool GetGoFishIsActive();
  void SetGoFishIsActive(bool active) { GoFish->SetActive(active); }

  void ShowStashButton() { stashButton->object->SetActive(true); }
  void CloseStashButton() { stashButton->object->SetActive(false); }

  Part<Object> GoFish;   // all of it
  Part<Object> pulsing;  // round the large button, which springs by itself
  Part<Button> goFishedButton, endFishedButton, baitButton, stashButton;
  Part<Text> baitCount, baitTime, hint;
  Part<StateRoot> look;               // Idle, LetGo, Lost, or with a fish on the line as that looks
  Part<Object> baits;                 // to choose from, while no line is out
  std::array<Part<Button>, 3> bait;   // where the float would come down; a second tap casts
  std::array<Part<Object>, 3> today;  // a star where today's fish is
  Part<Text> bites;
  std::array<Part<Image>, 6> kind;  // that bites, most likely first
  FIELDS(look, GoFish, pulsing, goFishedButton, endFishedButton, baitButton, stashButton, baitCount, baitTime,
         hint, baits, bait, today, bites, kind)

  void Awake() override;
  void LateUpdate() override;

 private:
  void TensionDown();
  void TensionUp();
  void RefreshPowerValue(int curTime);
  // What the button is for now.
  void ShowHint();
  void ShowBaits();

  Subscriptions holds_;  // the camera and the screen
};

}  // namespace game
