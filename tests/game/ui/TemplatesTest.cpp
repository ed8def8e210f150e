/*
 * Opens the registered views and checks rules that the compiler can't see in a template: that it
 * can be built, and that buttons, titles, text sizes, panels and list cells are laid out for use.
 * Most tests walk through ViewClass::All(), skip widgets and either read the shared pattern or
 * open a copy on a canvas. A copy is needed where places on the screen or taps matter, and it is
 * destroyed before the next view opens so that it can't cover that one. Failures name the view, as
 * one loop covers them all.
 */
#include <iostream>

#include "engine/core/AssetPatches.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ViewBuilder.h"
#include "engine/ui/state/StateRoot.h"
#include "game/production/factories/ProductUIBubble.h"
#include "game/ui/BaseUI.h"
#include "game/ui/UIFrame.h"
#include "game/ui/dialogs/DialogUtil.h"
#include "tests/TempFolder.h"

namespace game {
namespace {

// A template that names what isn't there opens nothing: the player would tap in vain.
TEST(TemplatesTest, EveryViewOfTheGameCanBeMade) {
  engine::Run run;
  std::string plain;
  for (const ViewClass& view : ViewClass::All()) {
    if (view.isWidget) continue;
    // Made anew for each view, so the first captured line tells why this very pattern failed.
    LogCapture log;
    if (!run.Get<Views>().Pattern(view.name))
      ADD_FAILURE() << view.name << ": " << (log.Lines().empty() ? "" : log.Lines().front().text);
    // A view without a template is no failure; the names are only gathered and printed at the end.
    if (!run.Get<Views>().HasTemplate(view)) plain += fmt::format(" {}", view.name);
  }
  if (!plain.empty()) std::cout << "Views without a template:" << plain << std::endl;
}

TEST(TemplatesTest, EveryQuestionHasItsWayBackAtTheLeft) {
  engine::Run run;
  int questions = 0;
  for (const ViewClass& view : ViewClass::All()) {
    const Object* pattern = view.isWidget ? nullptr : run.Get<Views>().Pattern(view.name);
    if (!pattern) continue;
    // Only views with both buttons under one parent count as questions: local positions can't be
    // compared across parents.
    const Button *back = nullptr, *ahead = nullptr;
    for (const Button* button : pattern->GetAllInChildren<Button>(true)) {
      if (button->object->name.starts_with("cancel")) back = button;
      if (button->object->name.starts_with("sure")) ahead = button;
    }
    if (!back || !ahead || back->object->Parent() != ahead->object->Parent()) continue;
    ++questions;
    EXPECT_LT(back->object->LocalPosition().x, ahead->object->LocalPosition().x) << view.name;
  }
  // Keeps the test from passing without having compared anything, say after the buttons were
  // renamed.
  EXPECT_GT(questions, 5);
}

// Such a patch stays on the device: it would end the game at each start.
TEST(TemplatesTest, APatchThatContainsItselfGivesWayToTheBuiltInTemplate) {
  // Each case names the patched view, the view nested in its patch, and the view asked for first.
  // The first loop is direct; the other two run through NpcInfoDialog and are entered from either
  // end.
  struct {
    const char *patched, *inside, *asked;
  } const cases[] = {{"NpcPurse", "NpcPurse", "NpcPurse"},
                     {"NpcPurse", "NpcInfoDialog", "NpcPurse"},  // which has such a purse
                     {"NpcPurse", "NpcInfoDialog", "NpcInfoDialog"}};
  for (const auto& [patched, inside, asked] : cases) {
    engine::Run run;
    LogCapture log;
    const TempFolder folder;
    const std::string patch = static_cast<std::string>(folder) + "/patch";
    // The patch is a root line with an indented child, for instance NpcPurse with NpcInfoDialog in
    // it. The path is registered before a pattern is requested, so the first request already meets
    // the patch.
    Files::Write(patch, fmt::format("{}\n  {}\n", patched, inside));
    run.Get<engine::AssetPatches>().paths = {{fmt::format("views/{}.view", patched), patch}};
    EXPECT_TRUE(run.Get<Views>().Pattern(asked)) << asked;
    EXPECT_THAT(log.Lines(),
                testing::Contains(testing::Field(&LogLine::text, testing::HasSubstr("contains itself"))));
    // Both ends of the loop must be usable afterwards, not just the view that was asked for first.
    for (const char* view : {patched, inside}) EXPECT_TRUE(run.Get<Views>().Pattern(view)) << view;
  }
}

// Banners slide in between the counters, also over a window.
TEST(TemplatesTest, NoButtonOfADialogLiesBeyondTheScreenAndNoTitleUnderOthers) {
  // Height kept free at the upper edge: in a window 1080 high a title may reach up to 984.
  constexpr float kBanner = 96;
  engine::Run run;
  LogCapture log;
  const Rect window{0, 0, 1920, 1080};
  run.Get<Canvases>().SetWindow(window.Size());
  Canvas* canvas = Canvas::Create("ui");
  for (const ViewClass& view : ViewClass::All()) {
    const Object* pattern = view.isWidget ? nullptr : run.Get<Views>().Pattern(view.name);
    if (!pattern || !(pattern->Get<BaseUI>() || pattern->Get<Dialogs::Dialog>())) continue;
    Object* dialog = run.Get<Views>().Open(view.name, canvas->object);
    dialog->ForEach<Button>([&](Button* button) {
      // The centre decides, so a button may stick out over the edge as long as its middle can be
      // tapped.
      const Vec2 at = Box::Of(button->object)->OnScreen().Center();
      EXPECT_TRUE(window.Contains(at))
          << view.name << ": " << button->object->name << " at " << at.x << "," << at.y;
      return true;
    });
    dialog->ForEach<Text>([&](Text* text) {
      if (text->skin != "title") return true;
      const Rect board = Box::Of(text->object)->OnScreen();
      if (!pattern->Get<Dialogs::Dialog>())  // no banner comes into a mini-game
        EXPECT_LE(board.Top(), window.Top() - kBanner) << view.name;
      dialog->ForEach<Button>([&](Button* button) {
        // Only the closing cross is compared with the title; other buttons may overlap it.
        EXPECT_FALSE(button->skin == "close" && Box::Of(button->object)->OnScreen().Overlaps(board))
            << "the title of " << view.name << " reaches its cross";
        return true;
      });
      return true;
    });
    dialog->DestroyNow();
  }
}

template <class T>
void AddSizes(const Object& view, std::set<float>& sizes) {
  // A set keeps each size once, however many parts of the view use it.
  for (const T* part : view.GetAllInChildren<T>(true)) sizes.insert(part->font);
}

// Many sizes that differ a little look like mistakes, and small ones can't be read on a phone.
TEST(TemplatesTest, WordsHaveOneOfAFewSizes) {
  engine::Run run;
  LogCapture log;
  for (const ViewClass& view : ViewClass::All()) {
    const Object* pattern = view.isWidget ? nullptr : run.Get<Views>().Pattern(view.name);
    if (!pattern) continue;
    std::set<float> sizes;
    AddSizes<Text>(*pattern, sizes);
    AddSizes<Button>(*pattern, sizes);
    AddSizes<Toggle>(*pattern, sizes);
    AddSizes<Slider>(*pattern, sizes);
    AddSizes<InputField>(*pattern, sizes);
    // Checked for each view on its own, so a failure names the view that has the odd size. A new
    // size has to be added here as well as in the template.
    EXPECT_THAT(sizes, testing::Each(testing::AnyOf(25, 28, 32, 36, 42, 46, 56, 84, 154))) << view.name;
  }
}

// What is written or pictured on a panel hides what is behind.
template <class T>
void AddPanels(Object& view, std::vector<const Object*>& panels) {
  // A part without a skin draws no panel, and the skins "scene" and "veil" aren't counted as
  // panels either.
  for (const T* part : view.GetAllInChildren<T>(true))
    if (!part->skin.empty() && part->skin != "scene" && part->skin != "veil") panels.push_back(part->object);
}

// Looks for a visual that catches a tap, first on the panel and then on its ancestors up to the
// root. Each step tests the middle of the object it has reached, not the middle of the first
// panel, so a large background with a hole at its centre would not count.
bool TakesTaps(const Object& panel) {
  const Vec2 middle = Box::Of(&panel)->Local().Center();
  for (Component* part = panel.FirstComponent(); part; part = part->Next()) {
    const auto* visual = dynamic_cast<const Visual*>(part);
    if (visual && visual->Test(middle) == Visual::Hit::Caught) return true;
  }
  return panel.Parent() && TakesTaps(*panel.Parent());
}

// Frames leave the island within reach: who taps on what they say doesn't mean a tree behind.
TEST(TemplatesTest, NoTapGoesThroughThePanelsOfAFrame) {
  engine::Run run;
  LogCapture log;
  run.Get<Canvases>().SetWindow({1920, 1080});
  Canvas* canvas = Canvas::Create("ui");
  int frames = 0;
  for (const ViewClass& view : ViewClass::All()) {
    const Object* pattern = view.isWidget ? nullptr : run.Get<Views>().Pattern(view.name);
    if (!pattern || !pattern->Get<UIFrame>()) continue;
    ++frames;
    Object* frame = run.Get<Views>().Open(view.name, canvas->object);
    // A touch near the corner that hits something means that the frame covers the island; its
    // panels then needn't catch taps themselves.
    const bool coversTheIsland = run.Get<Canvases>().Touched({5, 5});
    std::vector<const Object*> panels;
    AddPanels<Text>(*frame, panels);
    AddPanels<Image>(*frame, panels);
    // A seed is explained only while a finger holds it.
    std::erase_if(panels, [](const Object* panel) { return panel->GetInParent<ProductUIBubble>(); });
    for (const Object* panel : panels)
      EXPECT_TRUE(coversTheIsland || TakesTaps(*panel))
          << view.name << ": " << panel->name << " in " << panel->Parent()->name;
    frame->DestroyNow();
  }
  // Guards against a loop that finds no frames and so proves nothing.
  EXPECT_GE(frames, 6);
}

// Adds the places of all parts with a frame that marks the chosen one.
template <class T>
void AddChosen(Object& object, std::vector<Rect>& places) {
  // The place is taken on the screen, so that it can be compared with the edges of the list.
  for (T* part : object.GetAllInChildren<T>(true))
    if (part->skin == "cell/selected") places.push_back(Box::Of(part->object)->OnScreen());
}

// Whether the list's edge cuts off the frame of its first cell, in any of the cell's states.
bool CutsAFrame(ListView& list) {
  constexpr float kFrame = 4;
  // One cell is enough, and the empty filler leaves it as the template made it. Without this call
  // there might be no cell 0 to look at.
  list.Show(1, [](int, Object&) {});
  Object& cell = *list.Cell(0);
  std::vector<Rect> chosen;
  for (StateRoot* look : cell.GetAllInChildren<StateRoot>(true)) {
    // SetCurrentState returns false past the last state, which ends the loop. Frames are gathered
    // in each state, as a part may be marked or moved in only one of them.
    for (int state = 0; look->SetCurrentState(state); ++state) {
      AddChosen<Image>(cell, chosen);
      AddChosen<Button>(cell, chosen);
    }
  }
  const Rect seen = Box::Of(list.object)->OnScreen();
  // The frame reaches 4 beyond its part: in a list whose left edge is at 100, a chosen part has to
  // begin at 104 or further right. The lower edge isn't compared.
  return std::ranges::any_of(chosen, [&](const Rect& place) {
    return place.x - kFrame < seen.x || place.Right() + kFrame > seen.Right() ||
           place.Top() + kFrame > seen.Top();
  });
}

TEST(TemplatesTest, NoListCutsTheFrameOfAChosenCell) {
  engine::Run run;
  LogCapture log;
  run.Get<Canvases>().SetWindow({1920, 1080});
  Canvas* canvas = Canvas::Create("ui");
  for (const ViewClass& view : ViewClass::All()) {
    if (view.isWidget || !run.Get<Views>().Pattern(view.name)) continue;
    Object* object = run.Get<Views>().Open(view.name, canvas->object);
    for (ListView* list : object->GetAllInChildren<ListView>(true))
      EXPECT_FALSE(CutsAFrame(*list)) << view.name << ": " << list->object->name;
    object->DestroyNow();
  }
}

}  // namespace
}  // namespace game
