/*
 * Turns a click on a close button, or the back key, into a request to dismiss the window around
 * it. The back key goes through Press, so it takes the same path as a finger and ends in the
 * button's own Click.
 */
#include "game/ui/CloseButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "game/ui/BaseUI.h"
#include "game/ui/OpenThings.h"

namespace game {

WIDGET(CloseButton)
WIDGET(BackKeyButton)

std::vector<Button*> CloseButton::Crosses() {
  std::vector<Button*> shown;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (const Object* root : scene->Roots())
      if (root->Get<Canvas>())
        root->ForEach<Button>([&](Button* one) {
          if (one->skin == "close") shown.push_back(one);
          return true;
        });
  return shown;
}

void CloseButton::Press(Button& button) { button.OnPointerClick({.time = Run::Get<Clock>().UnscaledTime()}); }

void CloseButton::Click() {
  // Looked up before Button::Click, whose handlers may take this button away with its window; the
  // Ref is tested again afterwards.
  const Ref<BaseUI> window = object->GetInParent<BaseUI>();
  Button::Click();
  if (window) window->Dismiss();
}

void BackKeyButton::OnEnable() {
  const auto press = [this] {
    // Asked at each press, not once in OnEnable, since what covers the button can change
    // meanwhile.
    if (IsInReach(*object)) CloseButton::Press(*object->Get<Button>());
  };
  Run::Get<OpenThings>().Add(*object, {.onBack = press, .isPlace = leadsAway});
}

}  // namespace game
