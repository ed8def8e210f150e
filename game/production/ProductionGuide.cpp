#include "game/production/ProductionGuide.h"

#include "game/player/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"
#include "game/tasks/NewGuideModule.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// Of the scripted tutorial.
constexpr int kPenGuide = 2, kFactoryGuide = 4, kHarvestGuide = 19;
// Of those that start by themselves.
constexpr int kFeedCow = 204, kSpeedUpCow = 205, kHarvestCow = 206;
constexpr int kFinishBakery = 209, kBakeBread = 210, kSpeedUpBread = 211, kHarvestBread = 212;

GuideModule& Script() { return GameManager::GuideModule(); }
NewGuideModule& Guides() { return GameManager::NewGuideModule(); }

// A lesson is repeated for each animal that it is about, and leads to the next one after the last.
void RepeatOrGoOn(int guide, bool hasMore) {
  if (!hasMore) Guides().EndGuide(guide++);
  if (guide <= kHarvestCow) Guides().TriggerUiGuide(guide);
}

}  // namespace

bool ProductionGuide::TeachesFactory() { return Script().IsInGuide(kFactoryGuide); }

bool ProductionGuide::HoldsFinishButton() {
  return Script().IsInGuide(kPenGuide, 1) || Script().IsInGuide(kFactoryGuide, 1);
}

bool ProductionGuide::ClosesWindow(const EventGuideEnd& end) {
  return (end.id == kPenGuide || end.id == kFactoryGuide) && end.subId == 3;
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
  Guides().EndGuide(kBakeBread);
}

void ProductionGuide::OnProductSpedUp() { Guides().EndGuide(kSpeedUpBread); }

void ProductionGuide::OnProductWaits() {
  const UIModule& ui = GameManager::UIModule();
  if (!Script().IsInGuide() && Script().IsGuideUnDo(kHarvestGuide) && ui.GetDiaLogCount() == 1 &&
      GameManager::StashModule().IsStashCanPlace(1, StashType::Product) && ui.IfInMainScene())
    Script().PlayGuide(kHarvestGuide, true);
}

void ProductionGuide::OnProductCollected() {
  if (Script().IsInGuide(kHarvestGuide)) Script().PlayNextGuide();
  Guides().EndGuide(kHarvestBread);
}

void ProductionGuide::OnFactoryClosed() {
  if (GameManager::UIModule().IfInMainScene() && Guides().AutoPlayGuide() == kFinishBakery)
    Guides().TriggerGuide(kFinishBakery);
}

// --- A pen ---

void ProductionGuide::OnPenShown(const UserProduct& pen) {
  Script().AgainPlayUIFocusAnim();
  if (Script().IsGuideUnDo(kFeedCow)) return;
  if (Script().IsGuideUnDo(kSpeedUpCow) && pen.Has(SlotStatus::InProduct))
    Guides().TriggerUiGuide(kSpeedUpCow);
  else if (pen.Has(SlotStatus::Complete))
    Guides().TriggerUiGuide(kHarvestCow);
}

void ProductionGuide::OnAnimalFed(const UserProduct& pen) {
  RepeatOrGoOn(kFeedCow, pen.Has(SlotStatus::Empty));
}

void ProductionGuide::OnAnimalDone(const UserProduct& pen) {
  if (!Script().IsGuideUnDo(kFeedCow)) RepeatOrGoOn(kSpeedUpCow, pen.Has(SlotStatus::InProduct));
}

void ProductionGuide::OnAnimalCollected(const UserProduct& pen) {
  if (!Script().IsGuideUnDo(kSpeedUpCow)) RepeatOrGoOn(kHarvestCow, pen.Has(SlotStatus::Complete));
}

}  // namespace game
