/*
 * Edits text with keys, mouse and fingers. One field at a time has the focus, kept in the Focused
 * that they share, and Update passes the frame's events to Type and Press while this field is that
 * one. Typing, pasting and deleting end in Replace, keys that move the caret in MoveCaret. The
 * selection lies between anchor_ and caret_, which are byte positions in the text. Lines lays out
 * what is shown; painting and the search for a touched position both use it, shifted by Corner.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Composition.h"
#include "engine/platform/Input.h"
#include "engine/platform/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(InputField)

namespace {
constexpr float kPadding = 18;
constexpr double kDoubleClick = 0.4;  // seconds

// The field that takes the keys.
struct Focused {
  Ref<InputField> field;
  double since = 0;       // the time of that frame
  uint64_t tabFrame = 0;  // in which the typing went on to this field, which sees that key, too
};

// Whether the key was held when that event came. By the end of the frame a quick hand has let go of it again.
bool WasHeld(Key key, const InputEvent& then) {
  // Goes back from the newest event to `then` and undoes each change of the key. After Control
  // down, A down, Control up it isn't held now, but stepping back over its KeyUp gives true.
  // `then` has to be an element of this list, as it is recognised by its address.
  const std::vector<InputEvent>& events = Run::Get<Input>().Events();
  bool isHeld = Run::Get<Input>().IsHeld(key);
  for (auto event = events.rbegin(); event != events.rend() && &*event != &then; ++event)
    if (event->key == key) isHeld = event->kind == InputEvent::Kind::KeyUp;
  return isHeld;
}

// The next one of its window; the first after the last.
InputField* After(const InputField& field) {
  const Object* window = field.object;
  std::vector<InputField*> fields;
  // Climbs until a branch has at least two usable fields, or up to a canvas or the root. If the
  // field is the only one found, it gets itself back.
  while (fields.size() < 2 && window->Parent() && !window->Get<Canvas>()) {
    window = window->Parent();
    fields = window->GetAllInChildren<InputField>();
    std::erase_if(fields, [](const InputField* one) { return !one->interactable; });
  }
  const auto at = std::ranges::find(fields, &field);
  return at == fields.end() ? nullptr : at + 1 == fields.end() ? fields.front() : at[1];
}

// Bytes of signs beyond ASCII are negative where char is signed. They count as letters, and
// testing them first keeps them from isalnum, which isn't defined for them.
bool IsInWord(char letter) { return letter < 0 || std::isalnum(letter) || letter == '_'; }

}  // namespace

void InputField::Set(std::string value) {
  if (value == text) return;
  // A sign that is taken out again while somebody types in the middle leaves the caret there.
  const std::string behind = text.substr(std::min(caret_, text.size()));
  text = std::move(value);
  // With "ab1cd" and the caret at 3, "cd" lies behind it; the new value "abcd" still ends so, and
  // the caret goes to 4 - 2 = 2. Otherwise it goes to the end.
  anchor_ = caret_ = text.size() - (text.ends_with(behind) ? behind.size() : 0);
  isOffered_ = isSuggested_ = false;
  onChanged.Raise(text);
}

void InputField::Suggest(std::string value) {
  Set(std::move(value));
  // Set clears this flag, so it is raised afterwards.
  isSuggested_ = true;
  SelectAll();
}

void InputField::Focus() {
  if (!interactable || IsFocused()) return;
  if (InputField* other = Run::Get<Focused>().field) other->Unfocus();
  blinkStart_ = Run::Get<Clock>().UnscaledTime();
  Run::Get<Focused>() = {this, blinkStart_};
  if (isSuggested_) SelectAll();
  isOffered_ = From() < To();
  if (!isOffered_) caret_ = anchor_ = text.size();
}

void InputField::Unfocus() {
  if (!IsFocused()) return;
  // The focus is given up before onEnd is raised, so a handler finds this field without it and may
  // focus another.
  Run::Get<Focused>().field = nullptr;
  Run::Get<Composition>().text.clear();
  anchor_ = caret_;
  scrolled_ = Vec2(0);
  isDragging_ = false;
  onEnd.Raise(text);
}

bool InputField::IsFocused() const { return Run::Get<Focused>().field.Get() == this; }

InputField* InputField::Written() {
  InputField* field = Run::Get<Focused>().field;
  return field && !field->text.empty() ? field : nullptr;
}

void InputField::Update() {
  if (!IsFocused()) return;
  using Kind = InputEvent::Kind;
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (event.kind == Kind::Text) Type(event.text);
    // While something is being composed, the keys are the input method's.
    if (event.kind == Kind::KeyDown && Run::Get<Composition>().text.empty()) Press(event);
    if (event.kind == Kind::MouseMove && isDragging_) caret_ = PositionAt(event.position);
    if (event.kind == Kind::MouseUp) isDragging_ = false;
    // A touch elsewhere ends the typing, unless it was a quick tap on what has just begun it.
    const bool touch = event.IsPress() && Run::Get<Focused>().since < Run::Get<Clock>().UnscaledTime();
    if (touch && !GetBox().Contains(event.position)) Unfocus();
    // Enter, Tab or a touch elsewhere may have ended the focus; the remaining events aren't for
    // this field then.
    if (!IsFocused()) return;
  }
}

// --- Keys ---

void InputField::Type(std::string_view typed) {
  std::string taken;
  // The selection will be replaced, so its characters count as room: a limit of 10 with 10 written
  // and 3 selected leaves 3.
  int room = limit > 0 ? limit - CountCharacters(text) + CountCharacters(Selected()) : INT32_MAX;
  for (size_t at = 0; at < typed.size() && room > 0;) {
    const size_t start = at;
    const char32_t sign = NextCharacter(typed, at);
    if ((sign < 32 && !(lines && sign == '\n')) || (digits && (sign < '0' || sign > '9'))) continue;
    taken += typed.substr(start, at - start);
    --room;
  }
  if (!taken.empty()) Replace(From(), To(), taken);
}

void InputField::Press(const InputEvent& press) {
  const Key key = press.key;
  if (key >= Key::A && key <= Key::Z && WasHeld(Key::Control, press)) return PressWithControl(key);
  selects_ = WasHeld(Key::Shift, press);
  const TextLayout layout = Lines();
  const auto above = [&](float lineHeights) {
    const Rect at = layout.CaretAt(caret_);
    // Counted from the caret's lower edge, 1.5 heights up is the middle of the line above, and
    // half a height down that of the line below.
    return layout.PositionAt({at.x, at.y + at.height * (0.5f + lineHeights)});
  };
  const bool hasSelection = From() < To();
  blinkStart_ = Run::Get<Clock>().UnscaledTime();
  switch (key) {
    case Key::Left:
      return MoveCaret(layout.PositionBefore(caret_));
    case Key::Right:
      return MoveCaret(layout.PositionAfter(caret_));
    case Key::Up:
      if (lines) MoveCaret(above(1));
      break;
    case Key::Down:
      if (lines) MoveCaret(above(-1));
      break;
    case Key::Home:
      return MoveCaret(0);
    case Key::End:
      return MoveCaret(text.size());
    case Key::Backspace:
      return Replace(hasSelection ? From() : layout.PositionBefore(caret_), To(), "");
    case Key::Delete:
      return Replace(From(), hasSelection ? To() : layout.PositionAfter(caret_), "");
    case Key::Tab:
      if (InputField* next = After(*this);
          next && Run::Get<Focused>().tabFrame != Run::Get<Clock>().Frame()) {
        next->Focus();
        // Has to follow Focus, which fills Focused anew and so sets tabFrame to 0. Without it the
        // next field, if updated later in this frame, would see the same Tab and pass the focus on
        // again.
        Run::Get<Focused>().tabFrame = Run::Get<Clock>().Frame();
      }
      return;
    case Key::Enter:
      if (lines) return Type("\n");
      Unfocus();
      return onSubmit.Raise();
    default:
      break;
  }
}

void InputField::PressWithControl(Key key) {
  if (key == Key::A) SelectAll();
  // Pasting goes through Type, so the limit and the filters hold for it, too.
  if (key == Key::V) Type(Run::Get<Window>().Clipboard());
  const bool copies = key == Key::C || key == Key::X;
  // A hidden text is neither copied nor cut.
  if (!copies || hidden || From() == To()) return;
  Run::Get<Window>().SetClipboard(Selected());
  if (key == Key::X) Replace(From(), To(), "");
}

void InputField::MoveCaret(size_t position) {
  isOffered_ = isSuggested_ = false;
  caret_ = position;
  if (!selects_) anchor_ = caret_;
}

void InputField::Replace(size_t from, size_t to, std::string_view by) {
  // With nothing to take out or put in, onChanged isn't raised.
  if (from >= to && by.empty()) return;
  isOffered_ = isSuggested_ = false;
  text.replace(from, to - from, by);
  anchor_ = caret_ = from + by.size();
  onChanged.Raise(text);
}

// --- Mouse and fingers ---

// A finger may be about to scroll what the field lies in, and counts only once it has lifted.
void InputField::OnPointerDown(const PointerEvent& event) {
  if (event.pointer != PointerEvent::kMouseLeft) return;
  Focus();
  // The first press leaves an offered selection as it is, so that typing replaces it. A suggested
  // one outlasts further presses, until the text is edited or a key moves the caret.
  if (std::exchange(isOffered_, false) || isSuggested_) return;
  selects_ = Run::Get<Input>().IsHeld(Key::Shift);
  if (IsFocused()) MoveCaret(PositionAt(event.position));
  isDragging_ = IsFocused();
}

void InputField::OnPointerClick(const PointerEvent& event) {
  Focus();
  const bool wasOffered = std::exchange(isOffered_, false);
  const bool wasDragged =
      glm::distance(event.position, event.pressPosition) > Run::Get<Pointers>().dragDistance;
  if (!IsFocused() || wasDragged || isSuggested_) return;
  const size_t position = PositionAt(event.position);
  const double before = std::exchange(lastClick_, event.time);
  // Clicks 0.3 seconds apart select the word. A single tap of a finger places the caret here; for
  // the mouse OnPointerDown has done so.
  if (before >= 0 && event.time - before < kDoubleClick)
    SelectWordAt(position);
  else if (event.pointer != PointerEvent::kMouseLeft && !wasOffered)
    anchor_ = caret_ = position;
}

void InputField::SelectWordAt(size_t position) {
  // In "foo bar" position 5 grows to the range from 4 to 7.
  anchor_ = caret_ = position;
  while (anchor_ > 0 && IsInWord(text[anchor_ - 1])) --anchor_;
  while (caret_ < text.size() && IsInWord(text[caret_])) ++caret_;
}

size_t InputField::PositionAt(Vec2 windowPoint) const {
  // While something is being composed the layout is longer than the text, hence the upper bound.
  return std::min(Lines().PositionAt(Vec2(object->ToLocal({windowPoint, 0})) - Corner()), text.size());
}

Visual::Hit InputField::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

// --- How it looks ---

// With what is being composed, as if it were written already.
TextLayout InputField::Lines() const {
  TextStyle style;
  style.size = font;
  style.tags = false;
  style.wrap = lines;
  // One star for each byte, so that positions in the layout are also positions in the text.
  std::string shown = hidden ? std::string(text.size(), '*') : text;
  if (IsFocused()) shown.insert(std::min(caret_, shown.size()), Run::Get<Composition>().text);
  return TextLayout(shown, style, {lines ? GetBox().Size().x - 2 * kPadding : 0, 0});
}

Vec2 InputField::Corner() const {
  const Rect area = GetBox().Local();
  const float top = lines ? area.Top() - kPadding : area.Center().y + font * 1.25f / 2;
  return {area.x + kPadding - scrolled_.x, top + scrolled_.y};
}

void InputField::KeepInSight(const Rect& caret, Vec2 written) {
  const Vec2 room = GetBox().Size() - 2 * kPadding;
  // Scrolls just far enough to show the caret, then stays within what overflows: with room for
  // 200, the caret at 260 and 300 written, 0 becomes 60. The inner max keeps the bounds in order,
  // as std::clamp demands, when the caret is larger than the room.
  const auto into = [](float scrolled, float least, float most, float all) {
    return std::clamp(std::clamp(scrolled, least, std::max(least, most)), 0.f, std::max(0.f, all));
  };
  if (lines)
    scrolled_ = {0, into(scrolled_.y, -caret.y - room.y, -caret.Top(), written.y - room.y)};
  else
    scrolled_ = {into(scrolled_.x, caret.x - room.x, caret.x, written.x - room.x), 0};
}

void InputField::Paint(Painter& painter) {
  const Rect area = GetBox().Local();
  Run::Get<Skin>().Draw(painter, "input", area, {.disabled = !interactable, .selected = IsFocused()});
  painter.Clip({area.x + kPadding / 2, area.y, area.width - kPadding, area.height});
  const TextLayout layout = Lines();
  Composition& composition = Run::Get<Composition>();
  const bool composes = IsFocused() && !composition.text.empty();
  const Rect caret = layout.CaretAt(caret_ + (composes ? composition.caret : 0));
  // Comes before Corner, which reads the scroll that is set here.
  if (IsFocused()) KeepInSight(caret, layout.Size());
  const Vec2 corner = Corner();
  const TextLook look = Run::Get<Skin>().TextOn("input");
  // The layout includes what is being composed, so the placeholder gives way before anything is
  // written.
  if (layout.Text().empty() && !placeholder.empty()) {
    TextStyle style;
    style.size = font;
    painter.Text(TextLayout(placeholder, style), corner, Run::Get<Skin>().TextOn("note"));
  } else {
    if (!composes) PaintSelection(painter, layout);
    painter.Text(layout, corner, look);
  }
  if (!IsFocused()) return;
  const Vec2 foot = corner + Vec2(caret.x, caret.y);
  if (composes) {
    const Rect start = layout.CaretAt(caret_), end = layout.CaretAt(caret_ + composition.text.size());
    // If the composed text has wrapped, its last row alone is underlined, from the left edge on.
    const float left = start.y == end.y ? start.x : 0;
    painter.Line(corner + Vec2(left, end.y), corner + Vec2(end.x, end.y), 2, look.color);
  }
  const Vec2 low(object->ToWorld({foot, 0})), high(object->ToWorld({foot + Vec2(3, caret.height), 0}));
  composition.place = {low.x, low.y, high.x - low.x, high.y - low.y};
  const double shown = Run::Get<Clock>().UnscaledTime() - blinkStart_;
  // Seen in the first half of each second since blinkStart_, which Focus and Press set anew, so
  // the caret shows right after a key.
  if (std::fmod(shown, 1.0) <= 0.5) painter.Line(foot, foot + Vec2(0, caret.height), 3, look.color);
}

// A box for each line, up to the field's edge where it goes on in the next.
void InputField::PaintSelection(Painter& painter, const TextLayout& layout) const {
  const Color color = palette::Teal.WithAlpha(0.35f);
  const Vec2 corner = Corner();
  const auto mark = [&](const Rect& start, float right) {
    painter.Box({corner.x + start.x, corner.y + start.y, right - start.x, start.height}, 4, color);
  };
  Rect start = layout.CaretAt(From());
  for (size_t at = From(); at < To();) {
    at = layout.PositionAfter(at);
    const Rect next = layout.CaretAt(at);
    // A change of line closes the box at the right edge and moves `start` to the new line. This
    // comes before the last mark, which then begins there.
    if (next.y != start.y) mark(std::exchange(start, next), GetBox().Size().x - 2 * kPadding);
    if (at >= To()) mark(start, next.x);
  }
}

}  // namespace engine
