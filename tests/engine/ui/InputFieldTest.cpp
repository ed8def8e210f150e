/*
 * Drives one InputField in a headless window without a main loop. Events are pushed into Input,
 * NextFrame makes them current, and field->Update acts on them; Send and Press wrap that order.
 * Where a mouse or finger has to hit the field's box, Pointers is updated as well, before the
 * field. The field starts out focused, so a test that needs it otherwise calls Unfocus first.
 * Results are read from the text, the selection, the window's clipboard and what Paint writes.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Composition.h"
#include "engine/platform/Sdl.h"
#include "engine/platform/Window.h"
#include "engine/render/Painter.h"
#include "tests/engine/ui/Touch.h"

namespace engine {
namespace {

struct InputFieldTest : testing::Test {
  InputFieldTest() {
    EXPECT_TRUE(window.Open({.size = {640, 360}, .headless = true}));
    Run::Get<Canvases>().SetWindow({640, 360});
    field->Focus();
  }
  void Send(std::initializer_list<InputEvent> events) {
    // The events of one call share a single frame, so the field sees them in one Update. Events
    // that must be seen one after the other need a Send or a NextFrame each.
    for (const InputEvent& event : events) Run::Get<Input>().Push(event);
    Run::Get<Input>().NextFrame();
    field->Update();
  }
  // Both keys go down and up within one frame, as with quick hands.
  void Press(Key key, Key held = Key::None) {
    // The held key goes down first and up last, so it is down for the whole stroke of the other
    // key.
    Send({InputEvent::Press(held, true), InputEvent::Press(key, true), InputEvent::Press(key, false),
          InputEvent::Press(held, false)});
  }
  // What the field writes.
  std::vector<std::string> Painted() {
    std::vector<std::string> texts;
    Painter witness({.onText = [&](const TextLayout& text) { texts.push_back(text.Text()); }});
    field->Paint(witness);
    return texts;
  }

  // Members are initialised in this order: run has to come first, because window is taken from it,
  // and canvas before field, which is created on it.
  engine::Run run;
  Window& window = run.Get<Window>();
  Canvas* canvas = Canvas::Create("ui");
  InputField* field = Box::Create("field", canvas->object, {600, 160})->object->Add<InputField>();
};

TEST_F(InputFieldTest, WhatIsSelectedIsCopiedCutAndReplaced) {
  Send({InputEvent::Type("tea 茶 time")});
  // The caret stands behind the typed text, so four steps to the left with Shift take in exactly
  // "time".
  for (int i = 0; i < 4; ++i) Press(Key::Left, Key::Shift);
  EXPECT_EQ(field->Selected(), "time");
  Press(Key::X, Key::Control);
  EXPECT_EQ(field->text, "tea 茶 ");
  Press(Key::Home);
  Press(Key::V, Key::Control);
  EXPECT_EQ(field->text, "timetea 茶 ");
  Press(Key::A, Key::Control);
  Press(Key::C, Key::Control);
  Send({InputEvent::Type("好")});
  EXPECT_EQ(field->text, "好");
  EXPECT_EQ(window.Clipboard(), "timetea 茶 ");

  // The text is now "好" while the clipboard still holds the earlier copy, so a copy from the
  // hidden field would show up as "好".
  field->hidden = true;
  Press(Key::A, Key::Control);
  Press(Key::C, Key::Control);
  EXPECT_NE(window.Clipboard(), "好") << "a password stays where it is";
}

TEST_F(InputFieldTest, TheMouseSelectsByDraggingAndByADoubleClick) {
  Send({InputEvent::Type("one two")});
  const Rect area = field->GetBox().OnScreen();
  Touch touch;
  const Vec2 inWord(area.x + 14, area.Center().y);
  // Touch doesn't step the Clock, so no time passes between the two taps and they count as a
  // double click.
  for (int click = 0; click < 2; ++click) touch.Tap(inWord);
  EXPECT_EQ(field->Selected(), "one");

  const Vec2 start(area.x + 2, area.Center().y), end(area.Right() - 2, area.Center().y);
  // Each event gets a frame of its own, so that the drag is seen as a press, a move and a release.
  // The press also has to drop the selection of "one" left from above.
  for (const InputEvent& event :
       {InputEvent::Mouse(start, true), InputEvent::Move(end), InputEvent::Mouse(end, false)}) {
    Run::Get<Input>().Push(event);
    Run::Get<Input>().NextFrame();
    Run::Get<Pointers>().Update();
    field->Update();
  }
  EXPECT_EQ(field->Selected(), "one two");
}

TEST_F(InputFieldTest, ATextThatIsOnlyOfferedGoesWithTheFirstKey) {
  const Vec2 at = field->GetBox().OnScreen().Center();
  using enum InputEvent::Kind;
  const std::pair mouse(InputEvent::Mouse(at, true), InputEvent::Mouse(at, false)),
      finger(InputEvent::Finger(FingerDown, 0, at), InputEvent::Finger(FingerUp, 0, at));
  // Mouse and finger are each tried on a field without and with focus. The tap must not lose the
  // selection made by SelectAll, or "Ada" would be put into "Player_7" instead of replacing it.
  for (const auto& [tap, isFocused] :
       {std::pair(mouse, false), {mouse, true}, {finger, false}, {finger, true}}) {
    const auto& [down, up] = tap;
    field->Unfocus();
    field->Set("Player_7");
    field->SelectAll();
    if (isFocused) field->Focus();  // by its window
    for (const InputEvent& event : {down, up}) {
      Run::Get<Input>().Push(event);
      Run::Get<Input>().NextFrame();
      Run::Get<Pointers>().Update();
      field->Update();
    }
    Send({InputEvent::Type("Ada")});
    EXPECT_EQ(field->text, "Ada");
  }
}

TEST_F(InputFieldTest, ANameThatIsOnlySuggestedGoesHoweverOftenOneTaps) {
  const Vec2 at = field->GetBox().OnScreen().Center();
  field->Suggest("Player_7");
  field->Focus();
  field->Unfocus();  // by a tap beside it
  // Three quick clicks would otherwise place the caret or select a word. The suggestion has to
  // stay replaceable as a whole through all of them.
  for (int tap = 0; tap < 3; ++tap) {
    for (const bool isDown : {true, false}) {
      Run::Get<Input>().Push(InputEvent::Mouse(at, isDown));
      Run::Get<Input>().NextFrame();
      Run::Get<Pointers>().Update();
      field->Update();
    }
  }
  Send({InputEvent::Type("M")});
  // The suggestion goes just once: "M" replaces it, and "ia" is then added behind the "M".
  Send({InputEvent::Type("ia")});
  EXPECT_EQ(field->text, "Mia");
}

TEST_F(InputFieldTest, ASignThatIsRefusedInTheMiddleLeavesTheCaretThere) {
  field->onChanged.Add([&](std::string typed) {
    std::erase(typed, ' ');
    // Sets the text from within the notice of its own change, which the field has to bear without
    // moving the caret to the end.
    field->Set(typed);
  });
  Send({InputEvent::Type("AnnaFarm")});
  for (int i = 0; i < 4; ++i) Press(Key::Left);
  // The caret stands between "Anna" and "Farm". "s" gives "AnnasFarm", the blank is erased again,
  // and "-" must still land behind the "s"; a caret thrown to the end would give "AnnasFarm-".
  for (const char* key : {"s", " ", "-"}) Send({InputEvent::Type(key)});
  EXPECT_EQ(field->text, "Annas-Farm");
}

TEST_F(InputFieldTest, AQuickTapBesideItBeginsOrEndsTheTyping) {
  const Vec2 beside(5, 5);
  field->Unfocus();
  // In the first pass the field gets its focus just before the tap beside it, and that tap must
  // not take it away. The second pass starts with the field still focused, and the same tap ends
  // the typing.
  for (const bool isItsButton : {true, false}) {
    Run::Get<Clock>().Step(0.05);
    if (isItsButton) field->Focus();  // by the click, which comes first
    Send({InputEvent::Mouse(beside, true), InputEvent::Mouse(beside, false)});
    EXPECT_EQ(field->IsFocused(), isItsButton);
  }
}

TEST_F(InputFieldTest, TabLeadsToTheNextFieldAndRoundAgain) {
  auto* next = Box::Create("next", canvas->object, {600, 160})->object->Add<InputField>();
  Run::Get<Clock>().Step(0.05);
  Press(Key::Tab);
  // Press updates just the first field, so the one that is to take the focus is updated by hand.
  next->Update();
  EXPECT_TRUE(next->IsFocused());
  Run::Get<Clock>().Step(0.05);
  // Press isn't used here, because it would update the first field and not the one that has the
  // focus now.
  Run::Get<Input>().Push(InputEvent::Press(Key::Tab, true));
  Run::Get<Input>().NextFrame();
  next->Update();
  EXPECT_TRUE(field->IsFocused());
}

TEST_F(InputFieldTest, AnInputMethodComposesBeforeItWrites) {
  Send({InputEvent::Type("你 !")});
  // Puts the caret before the "!", so that the composition shows up in the middle of the text.
  Press(Key::Left);
  SDL_Event composing{.edit = {.type = SDL_TEXTEDITING, .start = 2}};
  std::strcpy(composing.edit.text, "hao");
  Sdl().SDL_PushEvent(&composing);
  window.Poll();
  // The composed letters are painted at the caret although the field hasn't been updated since;
  // its text stays as it was.
  EXPECT_EQ(Painted(), std::vector<std::string>{"你 hao!"});
  Press(Key::Backspace);
  EXPECT_EQ(field->text, "你 !") << "the key was the input method's";

  // An empty edit ends the composition. The finished sign follows as ordinary text input within
  // the same Poll.
  composing.edit.text[0] = 0;
  Sdl().SDL_PushEvent(&composing);
  SDL_Event written{.text = {.type = SDL_TEXTINPUT}};
  std::strcpy(written.text.text, "好");
  Sdl().SDL_PushEvent(&written);
  window.Poll();
  // Pushes nothing; it just starts the next frame, in which the field takes what Poll has brought.
  Send({});
  EXPECT_EQ(field->text, "你 好!");
}

TEST_F(InputFieldTest, ALongTextScrollsWithTheCaret) {
  field->lines = true;
  for (int i = 0; i < 9; ++i) Send({InputEvent::Type("line"), InputEvent::Press(Key::Enter, true)});
  Painted();
  // A reference, so the checks after each painting read the place as it is then. That is why
  // Painted is called twice with its result unused.
  const Rect& place = Run::Get<Composition>().place;
  const Rect seen = field->GetBox().OnScreen();
  EXPECT_TRUE(seen.Contains(place.Center()));
  for (int i = 0; i < 9; ++i) Press(Key::Up);
  Painted();
  EXPECT_TRUE(seen.Contains(place.Center()));
  // After nine line breaks the caret is at the start of the tenth line, so nine steps up lead to
  // the start of the first.
  Send({InputEvent::Type("x")});
  EXPECT_TRUE(field->text.starts_with("x"));
}

}  // namespace
}  // namespace engine
