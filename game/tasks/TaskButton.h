// The clipboard on the home screen, which opens the tasks, with the three most urgent hints above it. A tap
// on a hint leads there. The player may be aiming at a hint: each stays in its place until it is done, and
// then the most urgent of the others comes there. One that the player passes over for long makes room for
// others, too. Behind a window nothing changes.
#pragma once
#include <array>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/scene/hud/HomeButton.h"
#include "game/tasks/TaskInfo.h"

namespace game {

struct HintLine {
  Topic about;  // stays while the text only counts on
  Phrase text;
  std::function<void()> onTap;
  std::string picture = "";  // of a goal for the days to come
};

// A hint, which slides in when it is about something else than the one before.
class TaskButtonItem : public View {
 public:
  static constexpr int kTaskMaxLength = 34;  // characters

  Part<Group> canvasGroup;
  Part<Button> pill;
  Part<Image> picture;
  Part<Text> taskText, doneText;
  Part<Group> done;
  FIELDS(canvasGroup, pill, picture, taskText, doneText, done)

  void Show(const HintLine& hint);
  // What stood there is done: `what` gets a tick, and makes room for the next one.
  void Tick(const Phrase& what);
  // Without a hint.
  void FadeOut();

 private:
  void FadeIn();

  bool isShown_ = true;
};

// --- The hints above a task button, at home and on the expedition ---

constexpr size_t kHintRows = 3;
// As many as there are rows, each in its own.
template <class Hint>
using HintsByRow = std::vector<std::optional<Hint>>;

// Without any hint the first row says so, and a tap on it calls `showTasks`.
void ShowHints(const std::array<Part<TaskButtonItem>, kHintRows>& rows, const HintsByRow<HintLine>& lines,
               const std::function<void()>& showTasks);

class TaskButton : public View {
 public:
  // Null while there is none.
  static TaskButton* Instance();
  // After so many others were done beside it, a hint comes last until the next sign-in.
  static constexpr int kPatience = 5;

  Part<HomeButton> button;
  Part<Group> hints;
  std::array<Part<TaskButtonItem>, kHintRows> rows;
  FIELDS(button, hints, rows)

  void Start() override;
  void Update() override;
  // Of the goals that the player reads there, the one that they have the largest part of.
  std::optional<TaskCondition> NearestGoal() const;
  // Never without a hint.
  void FlashButton(bool isFlash) { button->SetFlash(isFlash && !isEmpty_); }

 private:
  static void ShowQuest();
  static bool MayChange();
  void RefreshNewTask();
  void CountPassedOver(const std::vector<TaskCondition>& hints);
  // A bubble lies over some of their words, or a new level is about to change them all.
  bool AreHintsCut() const;

  bool isEmpty_ = true, areHintsCut_ = false;
  bool mayChange_ = true;  // in the frame before
  HintsByRow<TaskCondition> shown_;
  std::map<std::pair<int, int>, int> passedOver_;  // by what they are about: how many others were done
};

}  // namespace game
