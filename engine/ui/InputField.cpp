#include "engine/ui/InputField.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Input.h"
#include "engine/platform/Window.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

// Pending: selection, and an input method's composition.
namespace engine {

WIDGET(InputField)

namespace {
constexpr float kEdge = 18;

// The field that takes the keys.
struct Focused {
  Ref<InputField> field;
};
}  // namespace

void InputField::Set(std::string value) {
  if (value == text) return;
  text = std::move(value);
  caret_ = text.size();
  onChanged.Raise(text);
}

void InputField::Focus() {
  if (!interactable || IsFocused()) return;
  if (InputField* other = Run::Get<Focused>().field) other->Unfocus();
  Run::Get<Focused>().field = this;
  caret_ = text.size();
  blinkStart_ = Run::Get<Clock>().UnscaledTime();
}

void InputField::Unfocus() {
  if (!IsFocused()) return;
  Run::Get<Focused>().field = nullptr;
  onEnd.Raise(text);
}

bool InputField::IsFocused() const { return Run::Get<Focused>().field.Get() == this; }

void InputField::Update() {
  if (!IsFocused()) return;
  using Kind = InputEvent::Kind;
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (event.kind == Kind::Text) Type(event.text);
    if (event.kind == Kind::KeyDown) Press(event.key);
    // A touch elsewhere ends the typing.
    const bool touch = event.kind == Kind::MouseDown || event.kind == Kind::FingerDown;
    if (touch && !GetBox().Contains(event.position)) Unfocus();
    if (!IsFocused()) return;
  }
}

void InputField::Type(std::string_view typed) {
  std::string taken;
  int room = limit > 0 ? limit - CountCharacters(text) : INT32_MAX;
  for (size_t at = 0; at < typed.size() && room > 0; --room) {
    const size_t start = at;
    const char32_t sign = NextCharacter(typed, at);
    if (sign < 32 || (digits && (sign < '0' || sign > '9'))) continue;
    taken += typed.substr(start, at - start);
  }
  if (taken.empty()) return;
  text.insert(caret_, taken);
  caret_ += taken.size();
  onChanged.Raise(text);
}

void InputField::Press(Key key) {
  const TextLayout layout = Lines();
  blinkStart_ = Run::Get<Clock>().UnscaledTime();
  switch (key) {
    case Key::Left:
      caret_ = layout.PositionBefore(caret_);
      break;
    case Key::Right:
      caret_ = layout.PositionAfter(caret_);
      break;
    case Key::Home:
      caret_ = 0;
      break;
    case Key::End:
      caret_ = text.size();
      break;
    case Key::Backspace:
      Erase(layout.PositionBefore(caret_), caret_);
      break;
    case Key::Delete:
      Erase(caret_, layout.PositionAfter(caret_));
      break;
    case Key::V:
      if (Run::Get<Input>().IsHeld(Key::Control)) Type(Run::Get<Window>().Clipboard());
      break;
    case Key::Back:
      Unfocus();
      break;
    case Key::Enter:
      if (!lines) {
        Unfocus();
        return onSubmit.Raise();
      }
      text.insert(caret_++, "\n");
      onChanged.Raise(text);
      break;
    default:
      break;
  }
}

void InputField::Erase(size_t from, size_t to) {
  if (from >= to) return;
  text.erase(from, to - from);
  caret_ = from;
  onChanged.Raise(text);
}

TextLayout InputField::Lines() const {
  TextStyle style;
  style.size = font;
  style.tags = false;
  style.wrap = lines;
  const std::string shown = hidden ? std::string(text.size(), '*') : text;
  return TextLayout(shown, style, {lines ? GetBox().Size().x - 2 * kEdge : 0, 0});
}

Vec2 InputField::Corner() const {
  const Rect area = GetBox().Local();
  return {area.x + kEdge, lines ? area.Top() - kEdge : area.Center().y + font * 1.25f / 2};
}

void InputField::Paint(Painter& painter) {
  const Rect area = GetBox().Local();
  Run::Get<Skin>().Draw(painter, "input", area, {.disabled = !interactable, .selected = IsFocused()});
  painter.Clip({area.x + kEdge / 2, area.y, area.width - kEdge, area.height});
  const TextLayout layout = Lines();
  Vec2 corner = Corner();
  const Rect caret = layout.CaretAt(caret_);
  // A long line moves so that the caret stays in sight.
  if (!lines) corner.x -= std::max(0.f, caret.x - (area.width - 2 * kEdge));
  TextLook look = Run::Get<Skin>().TextOn("input");
  if (text.empty() && !placeholder.empty()) {
    TextStyle style;
    style.size = font;
    painter.Text(TextLayout(placeholder, style), corner, Run::Get<Skin>().TextOn("note"));
  } else {
    painter.Text(layout, corner, look);
  }
  const double shown = Run::Get<Clock>().UnscaledTime() - blinkStart_;
  if (!IsFocused() || std::fmod(shown, 1.0) > 0.5) return;
  const Vec2 foot = corner + Vec2(caret.x, caret.y);
  painter.Line(foot, foot + Vec2(0, caret.height), 3, look.color);
}

Visual::Hit InputField::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

void InputField::OnPointerClick(const PointerEvent& event) {
  Focus();
  if (IsFocused()) caret_ = Lines().PositionAt(Vec2(object->ToLocal({event.position, 0})) - Corner());
}

}  // namespace engine
