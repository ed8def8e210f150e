// The hints on the home screen during a newcomer's first evening.
#include <gmock/gmock.h>

#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "engine/core/Scheduler.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/orders/OrderSigns.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskButton.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "tests/game/app/Settler.h"

namespace game {
namespace {

using Line = std::pair<TaskType, int>;  // what it is about

// Asks the island itself, not those who make the hints.
bool IsTrue(const TaskCondition& hint) {
  const int target = hint.condneedid();
  const auto isSame = [&](const TaskCondition& other) {
    return TypeOf(other) == TypeOf(hint) && other.condneedid() == target;
  };
  switch (TypeOf(hint)) {
    case TaskType::FeedCount:
      return std::ranges::any_of(NeededItems().HungryAnimals(), isSame);
    case TaskType::NewBuild:
      // A new building can be hinted at while it may be built, no site is at work on it, and no
      // area that has it has left its default state.
      return BuildingInfo::GetCanBuildAllBuild({target}) == target &&
             !TaskChecks::IsUnderWay(target, TaskChecks::AllSites()) &&
             std::ranges::none_of(GameManager::AreaModule().ListArea(), [&](const MapArea& area) {
               return area.Has(target) && area.state != BuildState::Default;
             });
    case TaskType::NewBuildComplete: {
      // The building is looked up by its own id, not its kind. If there is none with that id, the
      // hint is no longer true.
      const auto* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(hint.uniqueunitid());
      return unit && unit->buildState == BuildState::BuildFinish;
    }
    case TaskType::NewProductComplete:
      // Goods count as finished when they lie ready in a building, and crops when they stand ripe
      // on a plot.
      return std::ranges::any_of(GameManager::BuildTimeManager().FinishedGoods(),
                                 [&](const auto& good) { return good.itemId == target; }) ||
             std::ranges::any_of(Soil::GetSoils(), [&](const Soil* plot) {
               return plot->plant && plot->plant->unitId == target && plot->plant->CanHarvest(true);
             });
    case TaskType::OnlyPlant:
    case TaskType::OnlyProduct: {
      const NeededItems needed = NeededItems::OfAll();
      const auto coming = GameManager::BuildTimeManager().GetProductNumDic({hint.unitid()}, false);
      // What is being made counts as if it were in stock: with 5 wanted, 3 in stock and 2 on the
      // way, the goal is reached and the hint may go. A wanted number of 0 sets no goal, so such a
      // hint is never reached this way.
      const int stock = GameManager::PlayerData().GetItemNum(target) + ValueOr(coming, target);
      const bool isReached = hint.condneednum() > 0 && stock >= hint.condneednum();
      return !isReached && FindRow(needed.FindSourceData(), &ItemConf::id, target) &&
             needed.GetProductNumMax(target) > 0;
    }
    case TaskType::ForPlaneFinish:
      return OrderSigns::IsReady(OrderType::Plane);
    default:
      // The other kinds have no check of their own: they are true as long as the module still
      // lists a hint of that type and target.
      return std::ranges::any_of(GameManager::TaskModule().TaskConditionInfos, isSame);
  }
}

// What is finished, or paid, comes before all that costs something.
bool MakesWay(const TaskCondition& before, const std::optional<TaskCondition>& now) {
  const auto isFinished = [](const TaskCondition& hint) {
    return TypeOf(hint) == TaskType::NewBuildComplete || TypeOf(hint) == TaskType::ReceiveTrading ||
           (TypeOf(hint) == TaskType::AreaUnlock && TaskSources::IsRepaired(hint.condneedid()));
  };
  const bool costs = TaskTitles::IsGoal(before) || TypeOf(before) == TaskType::NewBuild ||
                     TypeOf(before) == TaskType::AreaUnlock;
  // A row that has become empty excuses nothing: something finished must have taken the place.
  return costs && !isFinished(before) && now && isFinished(*now);
}

// Looks at the rows of hints once a frame and compares them with the last look. A hint that went
// while it was still true, without one of the accepted reasons, leaves a line in moved, which the
// tests expect to be empty.
class HintRowsTest : public testing::Test, protected Settler {
 protected:
  // Watch runs on its own and uses the members of this object, so it is told to stop before they
  // are destroyed.
  ~HintRowsTest() override { evening_.request_stop(); }
  void Begin() {
    // The seed is set before the game starts, so that a failure can be repeated.
    Run::Get<Random>().seed(1);
    test.game.Start();
    Arrive();
    Forget(Watch(evening_.get_token()));
  }

  std::vector<std::string> moved;

 private:
  Task<> Watch(std::stop_token stop) {
    for (;; co_await NextFrame(stop)) Look();
  }
  void Look() {
    const TaskButton* button = TaskButton::Instance();
    // Without the button there is nothing to compare. The last look is kept, and the next one is
    // measured against it.
    if (!button) return;
    for (const TaskCondition& hint : GameManager::TaskModule().TaskConditionInfos)
      known_[TaskTitles::TruncateStringByLength(TaskTitles::GetTaskTitle(hint),
                                                TaskButtonItem::kTaskMaxLength)] = hint;
    std::vector<std::optional<TaskCondition>> now;
    for (const auto& row : button->rows) {
      const auto hint = known_.find(row->taskText->text.Str());
      // A hidden row counts as empty, and so does one whose words belong to no known hint.
      const bool isThere = row->canvasGroup->object->ActiveSelf() && hint != known_.end();
      now.push_back(isThere ? std::optional(hint->second) : std::nullopt);
    }
    const auto about = [](const std::optional<TaskCondition>& hint) {
      return hint ? Line(TypeOf(*hint), hint->condneedid()) : Line();
    };
    // What reads the same hasn't moved, whichever kind of hint says it.
    const auto readsTheSame = [&](size_t row) {
      return TaskTitles::GetTaskTitle(*before_[row]).Str() == button->rows[row]->taskText->text.Str();
    };
    const auto isAnother = [&](size_t row) { return before_[row] && about(before_[row]) != about(now[row]); };
    // The order matters: isAnother makes sure that there was a hint before, and readsTheSame reads
    // it without asking.
    const auto hasChanged = [&](size_t row) { return isAnother(row) && !readsTheSame(row); };
    int changes = 0;
    for (size_t row = 0; row < before_.size(); ++row) changes += isAnother(row);
    for (size_t row = 0; row < before_.size(); ++row) {
      int& passedOver = passedOver_[about(before_[row])];
      // A hint's own change isn't counted against it. If rows 0 and 2 change and row 1 stays, row
      // 1 gains two and each of the others one. The tally belongs to the subject and is never
      // reset, so a hint that returns goes on from its old number.
      passedOver += changes - isAnother(row);
      const bool isPassedOver = passedOver >= TaskButton::kPatience;
      // A hint that has seen enough others go may leave even if it is true. The island is asked
      // last, only about hints that have no other excuse.
      if (hasChanged(row) && !isPassedOver && !MakesWay(*before_[row], now[row]) && IsTrue(*before_[row]))
        moved.push_back(fmt::format(
            "{:.0f} s, level {}, row {}: {} -> {}", test.clock.RealTime(), GameManager::PlayerData().Level(),
            row, TaskTitles::GetTaskTitle(*before_[row]).Str(), button->rows[row]->taskText->text.Str()));
    }
    before_ = now;
  }

  std::stop_source evening_;
  std::map<std::string, TaskCondition> known_;  // by their words
  std::map<Line, int> passedOver_;              // how many others went while each was there
  std::vector<std::optional<TaskCondition>> before_;
};

TEST_F(HintRowsTest, WhatIsStillTrueKeepsItsRowAllEvening) {
  Begin();
  Visit(1200);
  EXPECT_THAT(moved, testing::IsEmpty());
  // An evening in which nothing happens would move no hints either, so the level proves that the
  // player got on.
  EXPECT_GE(GameManager::PlayerData().Level(), 4);
}

TEST_F(HintRowsTest, ItDoesSoAlsoForWhoFarmsOnAndBuildsNothing) {
  Begin();
  const double end = test.clock.RealTime() + 1200;
  while (test.clock.RealTime() < end) {
    // The first of these that returns true ends the chain, and Leave is called only when all five
    // return false. A second is played after each round, so time passes even when there is nothing
    // to do.
    if (!(Follow() || Harvest() || Deliver() || Sow() || Work())) Leave();
    test.Play(1);
  }
  EXPECT_THAT(moved, testing::IsEmpty());
  EXPECT_GE(GameManager::PlayerData().Level(), 3);
}

}  // namespace
}  // namespace game
