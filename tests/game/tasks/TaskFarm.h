// A farm whose player uses the window of the tasks.
#pragma once
#include <gtest/gtest.h>

#include "engine/ui/Box.h"
#include "engine/ui/ListView.h"
#include "game/config/language/LanguageManager.h"
#include "game/player/NewPlayerData.h"
#include "game/tasks/GrowthTaskPanel.h"
#include "game/tasks/TaskArrows.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/Words.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {

// Puts a test on a farm whose player has already reached home, and lets it set up items, follow
// the hints of the task window and judge the arrow they lead to. Both constructors end in
// Arrive(), so a test's body begins with the island shown. Go() is the longest path: it opens the
// window, scrolls to the hint's row, presses its button and then checks that the arrow hides no
// words. OnServer() changes the server's player within the realm and plays on a little afterwards,
// and SetCount() is built on it.
class TaskFarm : public Farm {
 public:
  // Level 0 stands for a new player.
  explicit TaskFarm(int level) : Farm(Level{level}) { Arrive(); }
  TaskFarm(const std::string& folder, double time) : Farm(folder, time) { Arrive(); }
  using Farm::kBread, Farm::kStart, Farm::Differences, Farm::DragOver, Farm::LookAt, Farm::OfClient,
      Farm::OnScreen, Farm::ServerPlayer, Farm::Tap, Farm::person, Farm::test;

  static TaskModule& Tasks() { return GameManager::TaskModule(); }
  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

  void OpenTab(std::string_view toggle) {
    if (!person.Sees("TaskDialog")) Tap("taskButton/button");
    Tap(toggle);
  }
  void OnServer(const std::function<void(server::Player&)>& action) {
    test.server.realm.Do([&] { action(ServerPlayer()); });
    test.Play(0.6);
  }
  void SetCount(int item, int count) {
    OnServer([&](server::Player& player) {
      const int more = count - server::CountItem(player, item);
      // A lack becomes a gift and a surplus a payment: from 5 in stock, a count of 9 gives 4,
      // while a count of 2 makes `more` -3 and pays 3.
      more < 0 ? server::PayItems(player, {{item, -more}}) : server::GiveItems(player, {{item, more}});
    });
  }
  // The place of a task of this type among the hints, or -1.
  static int PlaceOf(TaskType type) {
    const auto& hints = Tasks().TaskConditionInfos;
    const auto found = std::ranges::find(hints, type, TypeOf);
    return found == hints.end() ? -1 : int(found - hints.begin());
  }
  // Presses the "Go" button of the hint, which has to be there.
  void Go(TaskType type) {
    ASSERT_GE(PlaceOf(type), 0);
    OpenTab("growthTaskToggle");
    const std::vector<TaskCondition> rows = GrowthTaskPanel::Hints();
    // The row is counted in the panel's own list, while PlaceOf() counts in TaskConditionInfos, so
    // the two numbers need not be the same.
    const int row = int(std::ranges::find(rows, type, TypeOf) - rows.begin());
    person.Find("growthTaskPanel/rows")->Get<ListView>()->ScrollTo(row);
    Tap(fmt::format("growthTaskPanel/rows/{}/goButton", row), 1.5);
    ExpectNothingUnderArrow();
  }
  // Wherever a hint leads, its arrow leaves words and numbers to be read.
  void ExpectNothingUnderArrow() const {
    const Object* arrow = person.Find("TaskArrow");
    if (!arrow || !person.Sees("TaskArrow/anim")) return;
    std::vector<Rect> words;
    AddWords(*arrow->Parent(), words);
    const Rect place = Box::Of(arrow)->OnScreen();
    // Less than a twentieth of the arrow's box may lie on words: for a box of 100 by 80 that is an
    // area below 400.
    EXPECT_LT(HiddenWords(place, words), 0.05f * place.width * place.height)
        << "in " << PathOf(*arrow->Parent());
  }
  bool ArrowIsOn(std::string_view path) const {
    const Object *arrow = person.Find("TaskArrow"), *target = person.Find(path);
    return arrow && target && Box::Of(target)->Contains(Vec2(arrow->Position()));
  }
  // In both languages.
  void Picture(const std::string& name) {
    for (const char* language : {"zh", "en"}) {
      LanguageManager::SelectLang(language);
      test.Play(0.5);
      Album::Add(fmt::format("tasks-{}-{}", name, language));
    }
  }

 private:
  void Arrive() {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }
};

}  // namespace game
