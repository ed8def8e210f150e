// Bubbles that count down to the end of something. Most of them sell the player the rest of the time.
#pragma once
#include "engine/ui/Slider.h"
#include "game/items/CostButton.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/shell/time/EntityTaskManager.h"

namespace game {

class Plant;
class Soil;

// Something else is about to open over the fields: the bubble of a crop goes. Published on the event bus.
struct BubblePlantingEvent {};

// A bar with the time that is left. It unfolds while the player looks at its target.
class CountdownBubble : public BubblePrefabBase, public ITaskMonitor {
 public:
  Part<Slider> slider;
  Part<Text> timeAuto;
  Part<Button> FinishNowBtn;
  Part<CostButton> costButton;
  OptPart<BubbleNameplate> nameplate;
  FIELDS_OF(BubblePrefabBase, slider, timeAuto, FinishNowBtn, costButton, nameplate)

  // Unfolds it: the button that buys the rest, and what belongs to it.
  virtual void ShowFinishNowBtn(bool show);
  // What that button does. Who has too few gems is led to the shop, and the countdown goes on.
  void FinishNow();
  // Seconds that are left, as the bubble says.
  int GetCountTime() const { return countTime_; }

  void TaskProgress(BasicTask& task) final;
  void TaskComplete(BasicTask& task) final;

 protected:
  explicit CountdownBubble(BubbleManner manner) : BubblePrefabBase(manner) {}
  void Begin() override;
  void End() override { Cancel(); }
  void OnClickTarget(bool onIt) override;
  void OnTap() override { ShowFinishNowBtn(true); }
  // Where the tap was that unfolded it: a second tap there, meant to close it, must not buy anything.
  std::vector<Rect> Spared() const override;

  // A task of this bubble that ends then, in Unix seconds.
  template <class T>
  std::shared_ptr<T> NewTask(int64_t finishTime) const {
    return BasicTask::CreateTask<T>(Key(), Now(), float(std::max<int64_t>(finishTime - Now(), 0)));
  }
  // Counts down to the end of the task, in place of the one before. `wholeTime`: what all of it takes, in
  // seconds, a part of which may be over already.
  void Count(const std::shared_ptr<BasicTask>& task, float wholeTime);

  // From Begin on, until it is closed.
  bool IsCounting() const { return task_ != nullptr; }

  // Seconds that workers have saved.
  virtual float SecondsHelped() const { return 0; }
  virtual void BuyTheRest(BasicTask& task) = 0;
  // The time is over, and the bubble is closed.
  virtual void OnTimeOver(Object& target) {}

 private:
  std::string Key() const;
  static int Now();
  void Cancel();

  std::shared_ptr<BasicTask> task_;
  Vec2 tapped_{0};  // the last press before it unfolded, in pixels of the window
  float wholeTime_ = 0;
  int countTime_ = 0;
};

// A construction, which also finishes without the bubble.
class BubbleBuilding : public CountdownBubble {
 public:
  BubbleBuilding() : CountdownBubble({.kind = "Building", .spot = BubbleSpot::Body}) {}
  bool isFirstShow = false;  // with the button at once

  void ShowFinishNowBtn(bool show) override;
  // Its construction ends at another time.
  void FollowTime();

 protected:
  void Begin() override;
  void OnTap() override;
  float SecondsHelped() const override;
  void BuyTheRest(BasicTask& task) override;

 private:
  void CountAnew();

  int allTime_ = 0;
};

// A growing crop, while the player looks at it. The crop ripens without it.
class BubblePlanting : public CountdownBubble {
 public:
  BubblePlanting() : CountdownBubble({.kind = "Planting"}) {}

  // Nothing for a ripe one. isUpdateShow: shows or hides it, as isOn says; else only its time has changed.
  static void ShowPlantTime(Plant& plant, bool isOn, bool isUpdateShow);

 protected:
  void Begin() override;
  void End() override;
  void OnClickTarget(bool onIt) override;
  void OnTap() override {}  // it is always unfolded
  // All plots as well, as long as there is room beside them: hands sweep over them, and tap once more.
  std::vector<Rect> Spared() const override;
  float SecondsHelped() const override;
  void BuyTheRest(BasicTask& task) override;

 private:
  void CountAnew();

  Ref<Soil> soil_;  // from Begin on
};

// A plot of land that is being cleared: its target has a MapConstruction.
class BubbleMapUnLocking : public CountdownBubble {
 public:
  BubbleMapUnLocking() : CountdownBubble({.kind = "MapUnLocking", .rises = true}) {}

 protected:
  void Begin() override;
  void BuyTheRest(BasicTask& task) override;
  void OnTimeOver(Object& target) override;
};

// An area that is being opened: its target has an AreaSelectable.
class BubbleAreaUnLocking : public CountdownBubble {
 public:
  BubbleAreaUnLocking() : CountdownBubble({.kind = "BubbleAreaUnLocking", .rises = true}) {}

 protected:
  void Begin() override;
  void OnTap() override;
  void BuyTheRest(BasicTask& task) override;
  void OnTimeOver(Object& target) override;
};

// How long something still guards a crop. That time can't be bought.
class BubbleTime : public BubblePrefabBase {
 public:
  Part<Slider> slider;
  Part<Text> timeAuto;
  FIELDS_OF(BubblePrefabBase, slider, timeAuto)
  BubbleTime() : BubblePrefabBase({.kind = "BubbleTime"}) {}

  // In Unix seconds. It closes at the end; when that is past already, it shows nothing.
  void ShowBubbleTime(int startTime, int endTime);
};

}  // namespace game
