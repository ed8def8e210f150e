// The clipboard on the home screen, which opens the tasks, with the three most urgent hints above it. A tap
// on a hint leads there. A hint stays in its place as long as it is among them: the player may be aiming at
// it.
#pragma once
#include <array>
#include <vector>

#include "engine/ui/Group.h"
#include "engine/ui/Text.h"
#include "game/scene/hud/HomeButton.h"
#include "game/tasks/TaskInfo.h"

namespace game {

// A line of text that slides in when it changes. The expedition's task button has the same.
class TaskButtonItem : public View {
 public:
  static constexpr int kTaskMaxLength = 34;  // characters

  Part<Group> canvasGroup;
  Part<Button> pill;
  Part<Text> taskText;
  FIELDS(canvasGroup, pill, taskText)

  void SetText(Phrase text);

 private:
  void FadeIn();
};

class TaskButton : public View {
 public:
  // Null while there is none.
  static TaskButton* Instance();

  Part<HomeButton> button;
  std::array<Part<TaskButtonItem>, 3> rows;
  FIELDS(button, rows)

  void Start() override;
  void OnEnable() override { RefreshRedPoint(); }
  // Never without a hint.
  void FlashButton(bool isFlash) { button->SetFlash(isFlash && !isEmpty_); }

 private:
  static void ShowQuest();
  void RefreshNewTask();
  // The most urgent ones, in the places that they had.
  std::vector<TaskCondition> Arranged() const;
  void RefreshRedPoint();

  bool isEmpty_ = true;
  std::vector<TaskCondition> shown_;
};

// How many tasks and chests of the expedition wait to be claimed.
class IsLandTaskButtonRedPointUI : public RedPointRefreshBase {
 public:
  FIELDS_OF(RedPointRefreshBase)

  void AddListener() override;
};

}  // namespace game
