// Bubbles that count down to the end of something, and sell the player the rest of the time.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/home/Bubble.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/time/EntityTaskManager.h"
#include "game/ui/CostButton.h"

namespace game {

class Plant;

class CountdownBubble : public BubblePrefabBase, public ITaskMonitor {
 public:
  Part<Slider> slider;
  Part<Text> timeAuto;
  Part<Button> FinishNowBtn;
  Part<CostButton> costButton;
  FIELDS(slider, timeAuto, FinishNowBtn, costButton)

  void Start() override;
  void OnDestroy() override { Cancel(); }
  // The button that buys the rest, and what belongs to it.
  virtual void ShowFinishNowBtn(bool show) { FinishNowBtn->object->SetActive(show); }
  // Seconds that are left, as the bubble says.
  int GetCountTime() const { return countTime_; }

  void TaskProgress(BasicTask& task) override;
  void TaskComplete(BasicTask& task) override;

 protected:
  // A task of this bubble that ends then, in Unix seconds.
  template <class T>
  std::shared_ptr<T> NewTask(int64_t finishTime) const {
    return BasicTask::CreateTask<T>(Key(), Now(), float(std::max<int64_t>(finishTime - Now(), 0)));
  }
  // Counts down to the end of the task, in place of the one before. `wholeTime`: what all of it takes, in
  // seconds, a part of which may be over already.
  void Count(const std::shared_ptr<BasicTask>& task, float wholeTime);
  BasicTask* Current() const { return task_.get(); }

  // Seconds that workers have saved.
  virtual float SecondsHelped() const { return 0; }
  virtual void FinishNow() = 0;
  void OnClickTarget(bool onIt) override { ShowFinishNowBtn(onIt); }

 private:
  std::string Key() const;
  static int Now();
  void Cancel();

  std::shared_ptr<BasicTask> task_;
  float wholeTime_ = 0;
  int countTime_ = 0;
};

// A construction.
class BubbleBuilding : public CountdownBubble {
 public:
  Part<Text> NameAuto, PeopleAuto;
  Part<Object> people;  // how many may live there
  FIELDS_OF(CountdownBubble, NameAuto, PeopleAuto, people)
  static constexpr std::string_view kKind = "Building";
  bool isFirstShow = false;  // with the button at once

  void Start() override;
  void ShowFinishNowBtn(bool show) override;

 protected:
  void FinishNow() override;

 private:
  void Restart(const ws::PushBuildTimeChange& change);
  void CountTo(int64_t finishTime);

  Subscriptions subscriptions_;
};

// A growing crop, while the player looks at it.
class BubblePlanting : public CountdownBubble {
 public:
  Part<Text> NameAuto;
  FIELDS_OF(CountdownBubble, NameAuto)
  static constexpr std::string_view kKind = "Planting";
  static constexpr BubbleLayer kLayer = BubbleLayer::Finish;

  // Nothing for a ripe one. isUpdateShow: shows or hides it, as isOn says; else only its time has changed.
  static void ShowPlantTime(Plant& plant, bool isOn, bool isUpdateShow);

  void Start() override;
  void OnDestroy() override;
  void ShowFinishNowBtn(bool show) override;

 protected:
  float SecondsHelped() const override;
  void FinishNow() override;

 private:
  void CountAnew();
  void Highlight(bool on) const;
};

// A plot of land that is being cleared.
class BubbleMapUnLocking : public CountdownBubble {
 public:
  static constexpr std::string_view kKind = "MapUnLocking";
  void Start() override;
  void TaskComplete(BasicTask& task) override;

 protected:
  void FinishNow() override;
};

}  // namespace game
