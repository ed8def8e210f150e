/*
 * Decides whether a step of a guide has been passed. Every condition answers false for guides that
 * aren't its own, so they can all be asked about the same step. StepRules only looks at the
 * present state, while others remember events or the step they last saw. Some questions also act:
 * they close a window, tap a building or refresh the board. They should therefore be asked only
 * about the step the player is really at.
 */
#include "game/tasks/tutorial/GuideConditions.h"

#include "engine/core/EventBus.h"
#include "engine/core/StopScope.h"
#include "engine/ui/FindShown.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

GuideModule& Guide() { return GameManager::GuideModule(); }
const UIModule& Windows() { return GameManager::UIModule(); }
bool HasDialog() { return Windows().HasDialogOpen(); }
// The one that the next step speaks of: the player may have opened another.
template <class Window>
bool Shows() {
  return Windows().FindDialog<Window>();
}
bool HasFrame() { return Windows().HasFrameOpen(); }
bool HasSeenToEnough() { return Guide().IsCanPlayNextByControlsCount(); }

// --- Steps that only look at what there is ---

struct StepRule {
  int guideId, step;
  // A plain function pointer, so a rule can't capture anything; what has to be remembered needs a
  // class of its own.
  bool (*isDone)();
};

bool AreFieldsHarvested() {
  // The basket stays open until no ripe field is left. With none from the start, the step passes
  // at the first question.
  if (!Guide().GetSoilList(true).empty()) return false;
  if (auto* basket = Windows().FindFrame<HarvestDialog>()) basket->Close();
  return true;
}

bool AreFieldsSown() {
  // The same for empty fields: the seeds are put away only when all are sown.
  if (!Guide().GetSoilList(false).empty()) return false;
  if (auto* seeds = Windows().FindFrame<PlantPanel>()) seeds->Close();
  return true;
}

// Makes a plain function out of a test of the dialog, to fit the table. While the pen is closed
// the answer is false.
template <bool (AnimalDialog::*test)() const>
bool InPen() {
  const auto* pen = Windows().FindDialog<AnimalDialog>();
  return pen && (pen->*test)();
}

// The order within an `or` matters, since the field checks also close a window. In the harvest row
// the basket closes whenever no ripe field is left; in the seed row the panel is left alone once
// HasSeenToEnough is true.
constexpr StepRule kSteps[] = {
    {GuideTypeForHarvest, 1, HasFrame},
    {GuideTypeForHarvest, 2, [] { return AreFieldsHarvested() || HasSeenToEnough(); }},
    {GuideTypeForSeed, 1, HasFrame},
    {GuideTypeForSeed, 2, [] { return HasSeenToEnough() || AreFieldsSown(); }},
    {GuideTypeForBreed, 1, [] { return InPen<&AnimalDialog::CheckGuideSuccess2_2>() || HasSeenToEnough(); }},
    {GuideTypeForBreed, 2, InPen<&AnimalDialog::CheckGuideSuccess2_3>},
    {GuideTypeForBreed, 3, InPen<&AnimalDialog::CheckGuideSuccess2_4>},
    {GuideTypeForOther, 0, HasDialog},
    {GuideTypeForHarbor, 0, Shows<HarborDialog>},
    {GuideTypeFriend, 0, [] { return HasDialog() && FindShown("FriendDialog/friends/rows/0"); }},
    {GuideTypeFriend, 2, [] { return GameManager::VisitHomeModule().isLoadComplete; }},
    {GuideTypeFriend, 3, [] { return FindShown("FriendUI") && !FindShown("FriendUI/likeBtn"); }},
    {GuideTypeFriend, 4, Shows<TradingDialog>},
};

class StepRules : public IGuideCondition {
 public:
  bool CheckGuidePass(int guideId, int step) override {
    return std::ranges::any_of(kSteps, [&](const StepRule& rule) {
      // The test comes last, so that its side effects happen only for the step that was asked
      // about. A step without a row never passes here.
      return rule.guideId == guideId && rule.step == step && rule.isDone();
    });
  }
};

// --- The building of a bakery, a farmhouse and a plot ---

// From the store to the finished building. The first steps are those of every building.
class BuildIGuideCondition : public IGuideCondition {
 public:
  // `storeStep`: the one that waits for the build store.
  BuildIGuideCondition(int guideId, int storeStep, int unitId)
      : guideId_(guideId), storeStep_(storeStep), unitId_(unitId) {
    progress_ = Subscribe<NextGuide>([this](const NextGuide& event) { Hear(event.unitId); });
  }

  bool CheckGuidePass(int guideId, int step) override {
    if (guideId != guideId_) return false;
    // Counted from the store step. For the bakery, with store step 1, steps 1 to 6 are Store to
    // Completed; for the plot, with 0, Placed is step 3. An earlier step gives a negative number,
    // matches no case and doesn't pass.
    enum { Store, Slot, Chosen, Placed, Time, Completed };
    // A farmhouse is tapped for the player first, so that they see how long it takes.
    const int isTapped = unitId_ == kFarmhouse && step > storeStep_ + Placed;
    // The farmhouse has one step more, so Placed comes up twice. With store step 1, step 4 waits
    // until the frame is closed; step 5 gives 5 - 1 - 1 = 3, Placed again, and taps the building.
    // Steps 6 and 7 are then Time and Completed.
    switch (step - storeStep_ - isTapped) {
      case Store:
        return HasDialog();
      case Slot:
        return FindShown(unitId_ == kPlowland ? "BuildStoreDialog/rows/farmland"
                         : unitId_ == kBakery ? "BuildStoreDialog/rows/bakery"
                                              : "BuildStoreDialog/rows/farmhouse");
      case Chosen:
        return !HasDialog();
      case Placed:
        return isTapped ? TapPlaced() : !HasFrame();
      case Time:
        // A plot has no building time to show, so this and the next step never pass for it.
        return unitId_ != kPlowland && isTimeOver_;
      case Completed:
        return unitId_ != kPlowland && isCompleted_;
    }
    return false;
  }

 private:
  void Hear(int unitId) {
    // Tested before the flag below is set, so that one event can't do both. The first event with
    // this unit means the time is over; the next one, whatever its unit, means completed. Events
    // of other units before that change nothing.
    if (isTimeOver_) isCompleted_ = true;
    isTimeOver_ |= unitId == unitId_;
  }
  bool TapPlaced() const {
    const auto& map = Run::Get<BuildDataManager>();
    for (const BuiltConstructionData* unit : map.GetUnits(unitId_)) {
      const Construction* building = map.GetConstruction(unit->uid);
      // Finished ones are skipped, since the tap is meant for the one still under way. If there is
      // none yet, the answer is false and the next question tries again.
      if (!building || building->object->Get<Selectable>()->IsBuildingState() == BuildState::BuildComplete)
        continue;
      building->object->Get<Selectable>()->OnShortClick();
      return true;
    }
    return false;
  }

  int guideId_, storeStep_, unitId_;
  bool isTimeOver_ = false, isCompleted_ = false;
  // Declared last and so destroyed first: no event can reach the flags after they are gone.
  Subscription progress_;
};

// --- Others that remember something ---

// The board shows what the step speaks of, if a friend has helped by then.
class FriendAssistanceCondition : public IGuideCondition {
 public:
  bool CheckGuidePass(int guideId, int step) override {
    if (guideId != GuideTypeFriendAssistance || (step != 3 && step != 4)) return false;
    // The exchange refreshes the board once on entering a step and not at every question; going
    // from 3 to 4 refreshes it again. Step 3 never passes here, and step 4 does when no dialog is
    // open.
    if (std::exchange(shownAt_, step) != step) PlaneDialog::GuideRefreshSelfOrder();
    return step == 4 && !HasDialog();
  }

 private:
  int shownAt_ = 0;
};

class MushroomCondition : public IGuideCondition {
 public:
  // Step 2 asks about the row from index 9, or is content with 18 rewarded today; step 3 asks from
  // 18, or needs 27. The range of steps is tested first, so no other index reaches the rules.
  bool CheckGuidePass(int guideId, int step) override {
    constexpr int kRow = 9;
    const auto& rules = Run::Get<GameLogicController>();
    // Whoever has picked as many needn't wait for a moment in which none has grown again.
    return guideId == GuideTypeMushroom && step >= 1 && step <= 3 &&
           (rules.GetIsHarvestByByIndex((step - 1) * kRow, kRow) || rules.GetRewardedToday() >= step * kRow);
  }
};

// The board is in the way of what comes next.
class TradeOrderGuideCondition : public IGuideCondition {
 public:
  bool CheckGuidePass(int guideId, int step) override {
    // The question serves only as the moment to close the board; the answer is false in any case,
    // so this never passes a step.
    if (guideId == GuideTypeForTrading && step == 3) {
      if (auto* board = Windows().FindDialog<PlaneDialog>()) board->Close();
    }
    return false;
  }
};

}  // namespace

// The building conditions listen from the moment they are made, so this has to run before the
// events they count. Each call gives a new set that remembers nothing of an earlier one.
std::vector<std::shared_ptr<IGuideCondition>> MakeGuideConditions() {
  std::vector<std::shared_ptr<IGuideCondition>> all;
  all.push_back(std::make_shared<StepRules>());
  all.push_back(std::make_shared<BuildIGuideCondition>(GuideTypeForBuild, 1, kBakery));
  all.push_back(std::make_shared<BuildIGuideCondition>(GuideTypeForResidence, 1, kFarmhouse));
  all.push_back(std::make_shared<BuildIGuideCondition>(GuideTypeForAgriculture, 0, kPlowland));
  all.push_back(std::make_shared<FriendAssistanceCondition>());
  all.push_back(std::make_shared<MushroomCondition>());
  all.push_back(std::make_shared<TradeOrderGuideCondition>());
  return all;
}

}  // namespace game
