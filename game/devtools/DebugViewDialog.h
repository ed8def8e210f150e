// The panel of those who work on the game: the actions of DebugViewModule, and the doors to what nothing else
// opens. `./play --developer` shows the button that leads there.
#pragma once
#include <array>
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

class MyGridItemViewsHolder : public View {
 public:
  Part<Button> button;
  Part<Text> titleText;
  FIELDS(button, titleText)

  void Awake() override;
  void Show(std::string_view title, std::function<void()> onClick);

 private:
  std::function<void()> onClick_;
};

class DebugViewDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<DebugViewDialog>(); }

  List<MyGridItemViewsHolder> adapter;
  Part<CloseButton> closeBtn;
  Part<InputField> tmpInput;  // what every action gets
  Part<Object> tip;           // what each of them expects
  Part<Text> tipText;
  Part<Button> tipBtn;
  std::array<Part<Image>, 4> testImages;
  Part<InputField> toggleInput;  // which of the pictures is shown
  Part<Button> toggleBtn;
  List<MyGridItemViewsHolder> doors;
  FIELDS(adapter, closeBtn, tmpInput, tip, tipText, tipBtn, testImages, toggleInput, toggleBtn, doors)

  void ShowStart() override;
  // Over the mini-games, too, whose screens are dialogs themselves, and over what the tutorials point with.
  static constexpr int kLayer = UILayerConst::HighLayer + 1;
  int Layer() const override { return kLayer; }

 private:
  void SetActivate();
  void SetImageActive();
};

// The way into the panel. It hides itself.
class DebugBtn : public View {
 public:
  Part<Button> button;
  FIELDS(button)

  // In sight, over every scene from now on.
  static void Offer();

  void Awake() override;
};

}  // namespace game
