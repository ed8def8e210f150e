// A line or a box of text that the player types. What is selected, by dragging, a double click or with Shift,
// is copied, cut or replaced.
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
  // A text that the player hasn't chosen: the first thing typed replaces it, wherever taps have fallen.
  void Suggest(std::string value);
  // Takes the keys until another field does or the typing ends.
  void Focus();
  void Unfocus();
  bool IsFocused() const;
  // The one that takes the keys and holds some text, or null. What closes its window would lose the text.
  static InputField* Written();

  void SelectAll() { anchor_ = 0, caret_ = text.size(); }
  std::string Selected() const { return text.substr(From(), To() - From()); }

  void Update() override;
  void OnDisable() override { Unfocus(); }
  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  size_t From() const { return std::min({anchor_, caret_, text.size()}); }
  size_t To() const { return std::min(std::max(anchor_, caret_), text.size()); }
  void Type(std::string_view typed);
  void Press(const InputEvent& press);
  void PressWithControl(Key key);
  // While it selects, the selection grows or shrinks to there.
  void MoveCaret(size_t position);
  void Replace(size_t from, size_t to, std::string_view by);
  void SelectWordAt(size_t position);

  TextLayout Lines() const;
  size_t PositionAt(Vec2 windowPoint) const;
  Vec2 Corner() const;
  void KeepInSight(const Rect& caret, Vec2 written);
  void PaintSelection(Painter& painter, const TextLayout& layout) const;

  size_t caret_ = 0;
  size_t anchor_ = 0;  // the selection's other end
  Vec2 scrolled_{0};   // to the right and down, in a text that is larger than the field
  bool isDragging_ = false, selects_ = false;
  bool isOffered_ = false;    // selected before the typing began: a suggestion, which the first key replaces
  bool isSuggested_ = false;  // see Suggest
  double blinkStart_ = 0, lastClick_ = -1;
};

}  // namespace engine
