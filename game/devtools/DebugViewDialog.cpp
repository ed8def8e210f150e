/*
 * Builds the developers' panel from two tables: the module's actions and the doors. Both are drawn
 * with the same cell type, which keeps a title and a function to run on a click. ShowStart fills
 * the lists and hooks up the buttons, while DebugBtn stands on a canvas of its own and opens the
 * dialog.
 */
#include "game/devtools/DebugViewDialog.h"

#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/devtools/DebugDoors.h"
#include "game/devtools/DebugViewModule.h"
#include "game/minigames/hub/PlayValues.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"

namespace game {

VIEW(MyGridItemViewsHolder, View)
VIEW(DebugViewDialog, UI::Dialog)
VIEW(DebugBtn, View)

void MyGridItemViewsHolder::Awake() {
  button->onClick.Add([this] {
    const std::function<void()> run = onClick_;  // the cell may be filled anew meanwhile
    run();
  });
}

void MyGridItemViewsHolder::Show(std::string_view title, std::function<void()> onClick) {
  titleText->Set(std::string(title));
  onClick_ = std::move(onClick);
}

void DebugViewDialog::ShowStart() {
  LogInfo("GAID: {}", Run::Get<PlatformAPI>().GAID);
  DebugViewModule& module = GameManager::DebugViewModule();
  Forget(module.FetchUserInfos());
  adapter.Show(module.list, &IADebugItemParent::Name,
               [this](MyGridItemViewsHolder& cell, const IADebugItemParent& action) {
                 // The text is read at the click, not when the cell is filled, so an action gets
                 // what stands in the field at that moment.
                 cell.Show(action.Name, [this, run = action.OnClickItem] { run(tmpInput->text); });
               });
  doors.Show(DebugDoor::All(), &DebugDoor::name, [this](MyGridItemViewsHolder& cell, const DebugDoor& door) {
    cell.Show(door.name, [this, open = door.open] {
      Close();
      open();
    });
  });

  std::string formats;
  for (const IADebugItemParent& action : module.list)
    if (!action.input.empty()) formats += fmt::format("{}: {}\n", action.Name, action.input);
  tipText->Set(formats);
  tipBtn->onClick.Add([this] { SetActivate(); });
  toggleBtn->onClick.Add([this] { SetImageActive(); });
}

void DebugViewDialog::SetActivate() { tip->SetActive(!tip->Active()); }

void DebugViewDialog::SetImageActive() {
  // Text that is no number leaves the pictures alone. "2" shows the third and hides the rest; "7"
  // fits none of the four, so all are hidden.
  const std::optional<int> shown = ParseNumber<int>(toggleInput->text);
  if (!shown) return;
  for (int i = 0; i < std::ssize(testImages); ++i) testImages[size_t(i)]->object->SetActive(i == *shown);
}

void DebugBtn::Offer() {
  Canvas* canvas = Canvas::Create("DebugCanvas", DebugViewDialog::kLayer);
  Run::Get<World>().Keep(*canvas->object);
  // Awake switches the object off, so it is switched on here after opening.
  Run::Get<Views>().Open<DebugBtn>(canvas->object)->object->SetActive(true);
}

void DebugBtn::Awake() {
  button->onClick.Add(&DebugViewDialog::ShowDialog);
  object->SetActive(false);
}

}  // namespace game
