#include "game/production/ProductionGuide.h"

#include "game/player/warehouse/StashModule.h"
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

// A lesson is repeated for each animal that it is about, and leads to the next one after the last.
void RepeatOrGoOn(int guide, bool hasMore) {
  if (!hasMore) Guides().EndGuide(guide++);
  if (guide <= GuideTypeForHarvestCowNew) Guides().TriggerUiGuide(guide);
}

// The advice follows the lesson on beginning the work. What it offers free stays free until there is nothing
// left to speed up, however often the player closes the window.
void EndAdviceOnGems(GuideType advice, GuideType lesson) {
  if (!Script().IsGuideUnDo(lesson)) Guides().EndGuide(advice, false);
}

}  // namespace

bool ProductionGuide::TeachesFactory() { return Script().IsInGuide(GuideTypeForProduct); }

bool ProductionGuide::HoldsFinishButton() {
  return Script().IsInGuide(GuideTypeForBreed, 1) || Script().IsInGuide(GuideTypeForProduct, 1);
}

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

void ProductionGuide::OnProductSpedUp() { Guides().EndGuide(GuideTypeForAcBreadNew); }

void ProductionGuide::OnProductWaits() {
  const UIModule& ui = GameManager::UIModule();
  if (!Script().IsInGuide() && Script().IsGuideUnDo(GuideTypeHarvestProduct) && ui.GetDiaLogCount() == 1 &&
      GameManager::StashModule().IsStashCanPlace(1, StashType::Product) && ui.IfInMainScene())
    Script().PlayGuide(GuideTypeHarvestProduct, true);
}

void ProductionGuide::OnProductCollected() {
  EndAdviceOnGems(GuideTypeForAcBreadNew, GuideTypeForBreadNew);
  if (Script().IsInGuide(GuideTypeHarvestProduct)) Script().PlayNextGuide();
  Guides().EndGuide(GuideTypeForHarvestBreadNew);
}

void ProductionGuide::OnFactoryClosed() {
  if (GameManager::UIModule().IfInMainScene() &&
      Guides().AutoPlayGuide() == GuideTypeForCompleteBuildBreadNew)
    Guides().TriggerGuide(GuideTypeForCompleteBuildBreadNew);
}

// --- A pen ---

void ProductionGuide::OnPenShown(const UserProduct& pen) {
  Script().AgainPlayUIFocusAnim();
  if (Script().IsGuideUnDo(GuideTypeForCowNew)) return;
  if (Script().IsGuideUnDo(GuideTypeForAcCowNew) && pen.Has(SlotStatus::InProduct))
    Guides().TriggerUiGuide(GuideTypeForAcCowNew);
  else if (pen.Has(SlotStatus::Complete))
    Guides().TriggerUiGuide(GuideTypeForHarvestCowNew);
}

void ProductionGuide::OnAnimalFed(const UserProduct& pen) {
  RepeatOrGoOn(GuideTypeForCowNew, pen.Has(SlotStatus::Empty));
}

// Whoever has paid for one animal isn't asked to pay for the next.
void ProductionGuide::OnAnimalDone() {
  if (!Script().IsGuideUnDo(GuideTypeForCowNew)) RepeatOrGoOn(GuideTypeForAcCowNew, false);
}

void ProductionGuide::OnAnimalCollected(const UserProduct& pen) {
  EndAdviceOnGems(GuideTypeForAcCowNew, GuideTypeForCowNew);
  if (!Script().IsGuideUnDo(GuideTypeForAcCowNew))
    RepeatOrGoOn(GuideTypeForHarvestCowNew, pen.Has(SlotStatus::Complete));
}

}  // namespace game
