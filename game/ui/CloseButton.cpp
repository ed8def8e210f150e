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

namespace {

template <class T>
std::vector<T*> AllShown() {
  std::vector<T*> shown;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (const Object* root : scene->Roots())
      if (root->Get<Canvas>()) root->ForEach<T>([&](T* one) { return shown.push_back(one), true; });
  return shown;
}

}  // namespace

std::vector<Button*> CloseButton::Crosses() {
  std::vector<Button*> shown = AllShown<Button>();
  std::erase_if(shown, [](const Button* button) { return button->skin != "close"; });
  return shown;
}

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
  const std::vector<BackKeyButton*> shown = AllShown<BackKeyButton>();
  const auto reached =
      std::ranges::find_if(shown, [](const BackKeyButton* one) { return IsInReach(*one->object); });
  if (reached != shown.end()) (*reached)->Press();
  return !shown.empty();
}

}  // namespace game
