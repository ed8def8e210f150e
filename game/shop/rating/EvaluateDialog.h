// Stars for the game; for fewer than all, what could be better; and thanks.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ShopRules.h"
#include "game/ui/Dialog.h"

namespace game {

// Chosen by a tap, and by a finger that slides on to it.
class UpdateStar : public Button {
 public:
  void OnPointerEnter(const PointerEvent& event) override {
    Button::OnPointerEnter(event);
    if (event.pressed) onClick.Raise();
  }
};

class EvaluateDialog : public UI::Dialog {
 public:
  // Not during a step of the tutorial.
  static void ShowDialog();

  Part<Text> description;
  std::array<Part<UpdateStar>, kMostStars> star;
  std::array<Part<Image>, kMostStars> starIcon;
  Part<Button> decline, review;
  FIELDS(description, star, starIcon, decline, review)

  void ShowStart() override;

 private:
  void UpdateStars(int count);
  void Review();

  int stars_ = 0;
};

struct FeedbackDialogContext {
  ws::RateType rateType = ws::Feedback;
  int stars = 0;  // that were given before
};

class FeedbackDialog : public UI::DialogWith<FeedbackDialogContext> {
 public:
  static void ShowDialog(ws::RateType rateType, int stars = 0);

  Part<InputField> input;
  Part<Button> cancel, send;
  FIELDS(input, cancel, send)

  // What was typed isn't lost to a stray tap.
  bool IsCanCloseByClickMask() const override { return input->text.empty(); }
  void ShowStart() override;

 private:
  void Send();
};

class ThankYouDialog : public UI::Dialog {};

}  // namespace game
