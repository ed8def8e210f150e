// The panel of the fishing place: the one button that casts, hooks and fights, the bait, the fish of the day,
// and the way out.
#pragma once
#include <functional>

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
  // Behind the clouds.
  void SetGoFishIsActive(bool active);

  // Of the fish that come while so much bait is left, one in so many eats all of it, and the cast is over.
  static constexpr int EatsAllOneIn(int pieces) { return 1 << (pieces - 1); }

  void ShowStashButton() { stashButton->object->SetActive(true); }
  void CloseStashButton() { stashButton->object->SetActive(false); }

  Part<Object> GoFish;   // all of it
  Part<Object> pulsing;  // round the large button, which springs by itself
  Part<Button> goFishedButton, endFishedButton, baitButton, stashButton;
  Part<Button> water;  // all of it: a tap lets the fish pass that bites
  Part<Text> risk;     // of that
  Part<Text> baitCount, baitTime, hint;
  Part<StateRoot> look;  // Idle, LetGo, Lost, or with a fish on the line as that looks
  Part<Text> news;       // which fish comes often today
  Part<Image> newsFish;
  Part<Text> kinds;     // that the player has caught
  Part<Object> lesson;  // on the way to the first fish
  Part<Text> lessonText;
  FIELDS(look, GoFish, pulsing, goFishedButton, endFishedButton, baitButton, stashButton, water, risk,
         baitCount, baitTime, hint, news, newsFish, kinds, lesson, lessonText)

  void Awake() override;
  void LateUpdate() override;

 private:
  static void GoHome();
  void TensionDown();
  void TensionUp();
  void RefreshPowerValue(int curTime);
  // What the button is for now.
  void ShowHint();
  void ShowLesson();
  void ShowNews();

  Subscriptions holds_;  // the camera and the screen
  std::function<void()> wayBack_;
};

}  // namespace game
