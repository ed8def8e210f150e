/*
 * Lets a developer read and change the puzzle's tuning while it runs. Show fills the fields from
 * the shared PuzzleTuning and wires the buttons, and SaveData parses the fields and writes them
 * straight back there. Fields and values are matched by position alone, so kValues and inputs must
 * keep the same length and order. The other two buttons close the dialog before they act on the
 * scene.
 */
#include "game/minigames/merge/puzzle/ui/DebugValue.h"

#include <cmath>
#include <sstream>

#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/merge/puzzle/ui/HuaRongDaoStartUI.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(DebugValue, Dialogs::Dialog)

namespace {

constexpr float PuzzleTuning::*kValues[] = {&PuzzleTuning::MoveSpeed,
                                            &PuzzleTuning::AnimSpeed,
                                            &PuzzleTuning::OperatingAngle,
                                            &PuzzleTuning::StraightRayLength,
                                            &PuzzleTuning::StraightRayWaitingTime,
                                            &PuzzleTuning::TurnRayLength,
                                            &PuzzleTuning::TurnRayOffset};

PuzzleTuning& Tuning() { return GameManager::CollectModule().puzzleTuning; }

}  // namespace

void DebugValue::OpenUI() {
  auto& dialogs = Run::Get<DialogUtil>();
  if (dialogs.IsDialogShowing<DebugValue>())
    dialogs.CloseDialog<DebugValue>();
  else
    dialogs.ShowDialog<DebugValue>(DialogShowOption::kToast);
}

void DebugValue::Show() {
  for (size_t i = 0; i < inputs.size(); ++i) inputs[i]->Set(fmt::format("{}", Tuning().*kValues[i]));
  saveBtn->onClick.Add([this] { SaveData(); });
  outlineBtn->onClick.Add([this] {
    Close();
    if (PuzzleScene* scene = PuzzleScene::Get()) scene->Map().ShowOutline(true);
  });
  levelsBtn->onClick.Add([this] {
    Close();
    if (HuaRongDaoStartUI* screen = PuzzleScene::Get() ? PuzzleScene::Get()->Screen() : nullptr)
      screen->ShowSelectPanel();
  });
}

void DebugValue::SaveData() {
  // Each value is stored as soon as it has passed: when the third field is bad, the first two are
  // already in force and the rest keep their old values.
  for (size_t i = 0; i < inputs.size(); ++i) {
    std::istringstream text(inputs[i]->text);
    float value = 0;
    const bool isOffset = kValues[i] == &PuzzleTuning::TurnRayOffset;
    // Reading must end exactly at the end of the text, so "2.5" passes, while "2.5 " with a space
    // after it is refused.
    if (!(text >> value) || !text.eof() || !std::isfinite(value) || (value <= 0 && !isOffset)) return;
    Tuning().*kValues[i] = value;
  }
}

}  // namespace game
