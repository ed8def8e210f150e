// Panels that lie on the home screen instead of opening as dialogs. TheUI::GetPanel makes them.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

// One that isn't made while its feature is locked.
class BasePanelUI : public View {
 public:
  virtual std::string_view Name() const { return Type().name; }
  // When it is locked, a notice tells the player why.
  bool CheckPanelShow() const;
};

// Dims the island behind a panel.
class BlurUI : public View {
 public:
  Part<Image> turntableImage;
  FIELDS(turntableImage)

  // Null while there is no home screen.
  static BlurUI* Get();
  void OpenTurntableBlur();
  void CloseTurntableBlur();

 private:
  void Fade(float alpha, float seconds);
};

}  // namespace game
