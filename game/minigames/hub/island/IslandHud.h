// The pieces of the expedition's panel.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/minigames/hub/island/IslandTasks.h"
#include "game/tasks/TaskButton.h"

namespace game {

// A picture over the whole screen while the island loads, with a bar that never goes back: it fills by itself
// in the time that loading usually takes, and leaps ahead when that goes faster.
class IsLandLoadUi : public View {
 public:
  Part<Object> picture;
  Part<Slider> slider;
  Part<Text> progressText;
  FIELDS(picture, slider, progressText)

  void Awake() override;
  void OpenSilder(float loadTime);
  void SetSlider(float value);
  // Waits until it is full.
  Task<> CloseSilder();

  void Update() override;

 private:
  float loadTime_ = 3, timer_ = 0;  // seconds
  float curProgress_ = 0;           // that the time alone would have brought
  float progressTextValue_ = 0;
};

// How much power goes into each thing, and how much of it comes back. A tap chooses the next.
class MultiplyButton : public Button {
 public:
  void Awake() override;
  void InitMultiply(int multiplier);
  // Of those that the power allows; after the last comes the first.
  int GetNaxtMultiply() const;

 private:
  int currentMultiply_ = 1;
};

// The expedition's way to its tasks, with the three that come next above it. A tap on one leads there. Each
// stays in its place until it is done, and behind a window nothing changes, as at home.
class IsLandTaskButton : public View {
 public:
  Part<HomeButton> button;
  std::array<Part<TaskButtonItem>, kHintRows> rows;
  FIELDS(button, rows)

  void Start() override;
  void Update() override;

 private:
  void TickDone();
  void UpdateUi();

  bool wasInSight_ = true;  // in the frame before
  HintsByRow<TaskData> shown_;
};

}  // namespace game
