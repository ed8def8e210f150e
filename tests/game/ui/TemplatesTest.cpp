#include <iostream>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/BaseUI.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {
namespace {

// A template that names what isn't there opens nothing: the player would tap in vain.
TEST(TemplatesTest, EveryViewOfTheGameCanBeMade) {
  engine::Run run;
  std::string plain;
  for (const ViewClass& view : ViewClass::All()) {
    if (view.path.empty()) continue;
    LogCapture log;
    if (!run.Get<Views>().Pattern(view.name))
      ADD_FAILURE() << view.name << ": " << (log.Lines().empty() ? "" : log.Lines().front().text);
    if (!run.Get<Views>().HasTemplate(view)) plain += fmt::format(" {}", view.name);
  }
  if (!plain.empty()) std::cout << "Views without a template:" << plain << std::endl;
}

TEST(TemplatesTest, NoButtonOfADialogLiesBeyondTheScreen) {
  engine::Run run;
  LogCapture log;
  const Rect window{0, 0, 1920, 1080};
  run.Get<Canvases>().SetWindow(window.Size());
  Canvas* canvas = Canvas::Create("ui");
  for (const ViewClass& view : ViewClass::All()) {
    const Object* pattern = view.path.empty() ? nullptr : run.Get<Views>().Pattern(view.name);
    if (!pattern || !(pattern->Get<BaseUI>() || pattern->Get<Dialogs::Dialog>())) continue;
    Object* dialog = run.Get<Views>().Open(view.name, canvas->object);
    dialog->ForEach<Button>([&](Button* button) {
      const Vec2 at = Box::Of(button->object)->OnScreen().Center();
      EXPECT_TRUE(window.Contains(at))
          << view.name << ": " << button->object->name << " at " << at.x << "," << at.y;
      return true;
    });
    dialog->DestroyNow();
  }
}

}  // namespace
}  // namespace game
