/*
 * Runs three pieces of the island's panel: the loading screen, the button for the multiplier, and
 * the task button with its hint rows. From OpenSilder on the loading bar follows frame time,
 * SetSlider can push it ahead, and CloseSilder waits until it is full before the screen goes. The
 * multiplier is stored in IslandGame(), which also gives the allowed values. The task rows are
 * redrawn on UpIslandTask and when the player comes back from a dialog.
 */
#include "game/minigames/hub/island/IslandHud.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/KeepPlaces.h"
#include "game/art/land/IslandPicture.h"
#include "game/art/land/SampleIsland.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IsLandTaskDialog.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(IsLandLoadUi, View)
WIDGET(MultiplyButton)
VIEW(IsLandTaskButton, View)

namespace {

// Amounts and progress don't count, so a task that has moved on is still the same one and keeps
// its row.
bool IsSame(const TaskData& a, const TaskData& b) {
  return a.isLandTaskType == b.isLandTaskType && a.itemBuildId == b.itemBuildId &&
         std::ranges::equal(a.rewards, b.rewards, {}, &ItemConf::id, &ItemConf::id);
}

}  // namespace

// --- While it loads ---

void IsLandLoadUi::Awake() { picture->Add<IslandPicture>(BuildWildSample); }

void IsLandLoadUi::OpenSilder(float loadTime) {
  loadTime_ = loadTime;
  // Has to come before SetSlider(0), which ignores a value below the one that is shown.
  timer_ = curProgress_ = progressTextValue_ = 0;
  object->SetActive(true);
  SetSlider(0);
}

void IsLandLoadUi::SetSlider(float value) {
  if (value < progressTextValue_) return;
  progressTextValue_ = value;
  progressText->Set(fmt::format("{}%", int(value * 100)));
  slider->value = value;
}

void IsLandLoadUi::Update() {
  if (timer_ >= loadTime_) return;
  timer_ += Run::Get<Clock>().FrameTime();
  const float due = std::min(timer_ / loadTime_, 1.f);
  // A bar that was pushed ahead keeps its lead and grows by this frame's share: shown 0.8, with
  // due going from 0.50 to 0.51, gives 0.81. In the last step due is exactly 1, so the bar reaches
  // the 1 that CloseSilder waits for.
  SetSlider(progressTextValue_ > due ? std::min(progressTextValue_ + due - curProgress_, 1.f) : due);
  curProgress_ = due;
}

Task<> IsLandLoadUi::CloseSilder() {
  const std::stop_token stop = Life();
  while (progressTextValue_ < 1) co_await NextFrame(stop);
  co_await Run::Get<TheUI>().GetCloudUI().Pass([bar = Ref(this)] {
    if (bar) bar->object->SetActive(false);
  });
}

// --- The multiplier ---

void MultiplyButton::Awake() {
  onClick.Add([this] {
    InitMultiply(GetNaxtMultiply());
    IslandGame().SetMultiply(currentMultiply_);
    EventTipMessage::ShowTipMessage(currentMultiply_ > 1
                                        ? LanguageHelper::Format("island_multiply", currentMultiply_)
                                        : LanguageHelper::Text("island_multiply_none"));
  });
}

void MultiplyButton::InitMultiply(int multiplier) {
  const std::vector<int> allowed = IslandGame().IsLandMultiplys();
  // Gold marks the highest multiple allowed right now: of 1, 2 and 5 that is 5, while a lone 1
  // stays teal. max needs at least one element, hence the check for empty before it.
  const bool isMost = multiplier > 1 && !allowed.empty() && multiplier == std::ranges::max(allowed);
  skin = isMost ? "button/gold" : "button/teal";
  text = fmt::format("x{}", multiplier);
  currentMultiply_ = multiplier;
}

int MultiplyButton::GetNaxtMultiply() const {
  const std::vector<int> allowed = IslandGame().IsLandMultiplys();
  if (allowed.empty()) return 1;
  const auto now = std::ranges::find(allowed, currentMultiply_);
  // After the 5 of 1, 2 and 5 comes 1 again. A current value that is no longer in the list also
  // leads back to the first.
  return now == allowed.end() || now + 1 == allowed.end() ? allowed.front() : now[1];
}

// --- The tasks ---

void IsLandTaskButton::Start() {
  button->button->sprite = "tasks";
  button->label->Set(LanguageHelper::Text("task_title"));
  button->button->onClick.Add([] { IsLandTaskDialog::ShowDialog(); });
  button->redPoint->Follow(IsLandTaskDialog::Claimable);
  Listen<UpIslandTask>([this](const UpIslandTask& event) {
    if (GameManager::UIModule().HasDialogOpen()) return;
    // Compares shown_ with the tasks that are left, so it has to run before UpdateUi replaces
    // shown_.
    if (event.isAhead) TickDone();
    UpdateUi();
  });
  UpdateUi();
}

void IsLandTaskButton::Update() {
  const bool isInSight = !GameManager::UIModule().HasDialogOpen();
  if (!std::exchange(wasInSight_, isInSight) && isInSight) UpdateUi();
}

void IsLandTaskButton::TickDone() {
  const std::vector<TaskData> left = IslandGame().GetCurTasks();
  for (size_t row = 0; row < kHintRows; ++row)
    if (shown_[row] && std::ranges::none_of(left, std::bind_front(IsSame, *shown_[row])))
      rows[row]->Tick(shown_[row]->taskDesc);
}

void IsLandTaskButton::UpdateUi() {
  KeepPlaces(shown_, IslandGame().GetCurTasks(), IsSame);
  // Gives each row an entry, empty or not, because TickDone indexes shown_ by row.
  shown_.resize(kHintRows);
  HintsByRow<HintLine> lines(kHintRows);
  for (size_t row = 0; row < kHintRows; ++row)
    if (const auto& task = shown_[row])
      lines[row] = {{int(task->isLandTaskType), task->itemBuildId}, task->Progress(), [task = *task] {
                      IslandGame().TaskJump(task);
                    }};
  ShowHints(rows, lines, [] { IsLandTaskDialog::ShowDialog(); });
}

}  // namespace game
