// A line or a box of text that the player types.
#pragma once
#include "engine/core/Signal.h"
#include "engine/render/TextLayout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

class InputField : public Visual, public PressTarget {
 public:
  std::string text;
  Phrase placeholder;  // seen while the text is empty
  float font = 28;
  int limit = 0;        // the longest text, in characters; 0: none
  bool lines = false;   // Enter begins a new line instead of ending the typing
  bool hidden = false;  // shows dots
  bool digits = false;  // takes nothing but digits
  bool interactable = true;
  FIELDS(text, placeholder, font, limit, lines, hidden, digits, interactable)

  Signal<const std::string&> onChanged;
  Signal<const std::string&> onEnd;  // Enter, or a touch somewhere else
  Signal<> onSubmit;                 // Enter alone, after onEnd

  void Set(std::string value);
  // Takes the keys until another field does or the typing ends.
  void Focus();
  void Unfocus();
  bool IsFocused() const;

  void Update() override;
  void OnDisable() override { Unfocus(); }
  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Type(std::string_view typed);
  void Press(Key key);
  void Erase(size_t from, size_t to);
  TextLayout Lines() const;
  Vec2 Corner() const;

  size_t caret_ = 0;
  double blinkStart_ = 0;
};

}  // namespace engine
