#include "game/ui/CloseButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "game/ui/BaseUI.h"

namespace game {

WIDGET(CloseButton)
WIDGET(BackKeyButton)

void CloseButton::Click() {
  const Ref<BaseUI> window = object->GetInParent<BaseUI>();
  Button::Click();
  if (window) window->Dismiss();
}

void BackKeyButton::Press() {
  if (Button* button = object->Get<Button>())
    button->OnPointerClick({.time = Run::Get<Clock>().UnscaledTime()});
}

bool BackKeyButton::PressShown() {
  std::vector<BackKeyButton*> shown;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (const Object* root : scene->Roots())
      if (root->Get<Canvas>())
        root->ForEach<BackKeyButton>([&](BackKeyButton* one) { return shown.push_back(one), true; });
  const auto reached =
      std::ranges::find_if(shown, [](const BackKeyButton* one) { return IsInReach(*one->object); });
  if (reached != shown.end()) (*reached)->Press();
  return !shown.empty();
}

}  // namespace game
