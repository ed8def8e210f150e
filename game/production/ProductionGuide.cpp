/*
 * Connects the production windows with two kinds of guidance: a script of numbered steps, reached
 * through Script(), and single hints that are triggered and ended one by one, reached through
 * Guides(). Nothing is stored here; the functions ask those modules how far the player has come.
 * The hints for the first pen and the first factory come from one small table, looked up by unit,
 * so for a unit without a row Teach, OnHurried and OnCollected do nothing and IsFirstHurryFree is
 * false.
 */
#include "game/production/ProductionGuide.h"

#include "game/player/warehouse/StashModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

GuideModule& Script() { return GameManager::GuideModule(); }
NewGuideModule& Guides() { return GameManager::NewGuideModule(); }

struct Lessons {
  int unitId;
  GuideType begin, hurry, collect;
};
constexpr Lessons kLessons[] = {
    {kCowPasture, GuideTypeForCowNew, GuideTypeForAcCowNew, GuideTypeForHarvestCowNew},
    {kBakery, GuideTypeForBreadNew, GuideTypeForAcBreadNew, GuideTypeForHarvestBreadNew}};

// Null for a unit without a row, so callers must check before they read a lesson.
const Lessons* LessonsOf(int unitId) {
  const auto found = std::ranges::find(kLessons, unitId, &Lessons::unitId);
  return found == std::end(kLessons) ? nullptr : found;
}

}  // namespace

bool ProductionGuide::TeachesFactory() { return Script().IsInGuide(GuideTypeForProduct); }

bool ProductionGuide::HoldsFinishButton() {
  return Script().IsInGuide(GuideTypeForBreed, 1) || Script().IsInGuide(GuideTypeForProduct, 1);
}

// Only the end of step 3 of either script closes the window; the ends of other steps leave it
// open.
bool ProductionGuide::ClosesWindow(const EventGuideEnd& end) {
  return (end.id == GuideTypeForBreed || end.id == GuideTypeForProduct) && end.subId == 3;
}

void ProductionGuide::PointAt(Object& target, int itemId) {
  if (GameManager::TaskModule().IsTask(itemId)) GameManager::TaskModule().AddArrow(target);
}

// --- A factory ---

void ProductionGuide::OnFactoryStep() {
  if (TeachesFactory()) Script().PlayNextGuide();
}

void ProductionGuide::OnProductPlaced() {
  OnFactoryStep();
  Guides().EndGuide(GuideTypeForBreadNew, false);
}

void ProductionGuide::OnProductWaits() {
  const UIModule& ui = GameManager::UIModule();
  // The lesson starts only when no script is running, exactly one dialog is open and the warehouse
  // has room for one more product, since the player is about to be asked to collect.
  if (!Script().IsInGuide() && Script().IsGuideUnDo(GuideTypeHarvestProduct) && ui.GetDiaLogCount() == 1 &&
      GameManager::StashModule().IsStashCanPlace(1, StashType::Product) && ui.IfInMainScene())
    Script().PlayGuide(GuideTypeHarvestProduct, true);
}

void ProductionGuide::OnProductCollected() {
  if (Script().IsInGuide(GuideTypeHarvestProduct)) Script().PlayNextGuide();
}

// --- The first pen and the first factory ---

void ProductionGuide::Teach(int unitId, const UserProduct& made) {
  const Lessons* lessons = LessonsOf(unitId);
  // While the opening lesson is still undone, neither of the later hints is touched.
  if (!lessons || Script().IsGuideUnDo(lessons->begin)) return;
  const bool isReady = made.Has(SlotStatus::Complete);
  const bool isNew = Script().IsGuideUnDo(lessons->collect);
  // The two conditions exclude each other. With one slot complete and another in production,
  // isReady is true, so only the hint to collect is given.
  Guides().SayWhile(lessons->hurry, isNew && !isReady && made.Has(SlotStatus::InProduct));
  Guides().SayWhile(lessons->collect, isReady);
}

bool ProductionGuide::IsFirstHurryFree(int unitId) {
  const Lessons* lessons = LessonsOf(unitId);
  return lessons && NewGuideModule::IsPlayNewGuide(lessons->hurry);
}

void ProductionGuide::OnHurried(int unitId) {
  if (const Lessons* lessons = LessonsOf(unitId)) Guides().EndGuide(lessons->hurry);
}

// Her hand shows the next hungry one.
void ProductionGuide::OnAnimalFed(const UserProduct& pen) {
  // As long as an empty slot is left the hint is triggered again for it; when the last one is
  // filled it ends.
  pen.Has(SlotStatus::Empty) ? Guides().TriggerUiGuide(GuideTypeForCowNew)
                             : Guides().EndGuide(GuideTypeForCowNew);
}

void ProductionGuide::OnCollected(int unitId, const UserProduct& left) {
  const Lessons* lessons = LessonsOf(unitId);
  // With two finished products, taking the first leaves one complete and the hint stays; taking
  // the second ends it.
  if (lessons && !left.Has(SlotStatus::Complete)) Guides().EndGuide(lessons->collect);
}

void ProductionGuide::OnWindowClosed() {
  if (GameManager::UIModule().IfInMainScene() &&
      Guides().AutoPlayGuide() == GuideTypeForCompleteBuildBreadNew)
    Guides().TriggerGuide(GuideTypeForCompleteBuildBreadNew);
}

}  // namespace game
