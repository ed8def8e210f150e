// The clipboard on the home screen, which opens the tasks, with the three most urgent hints above it. A tap
// on a hint leads there. The player may be aiming at a hint: as long as they look at the home screen, each
// stays in its place until it is done. Hints that have become more urgent come while a window is open; only
// what is ready to collect takes the place of a hint to make more at once.
#pragma once
#include <array>
#include <optional>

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
  using Hints = std::array<std::optional<TaskCondition>, 3>;  // by row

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
  void RefreshNewTask(bool isSeen);
  Hints Arranged(bool isSeen) const;
  void RefreshRedPoint();

  bool isEmpty_ = true;
  Hints shown_;
};

// How many tasks and chests of the expedition wait to be claimed.
class IsLandTaskButtonRedPointUI : public RedPointRefreshBase {
 public:
  FIELDS_OF(RedPointRefreshBase)

  void AddListener() override;
};

}  // namespace game
