/*
 * Gives every lesson its common course: one window of words at a time, signs on the island, and
 * reports of its beginning and end. NewGuideModule calls in through Trigger, TriggerUiGuide and
 * EndGuide, which the kinds override and then mostly pass on to here. The window in newGuideInfo_
 * is filled by Speak, exchanged by TriggerNextUiGuide and closed by Interrupt, so Interrupt has to
 * come before Speak.
 */
#include "game/tasks/tutorial/NewGuideConditions.h"

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/FollowedHint.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideTrigger.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/ui/OpenThings.h"

namespace game {

using Module = NewGuideModule;

namespace {

void Report(TriggerType triggerType, GuideType type) {
  FirebaseAnalyticsUtil::GuideEvent(engine::EnumName(type), engine::EnumName(triggerType));
}

// At the island, and at nothing else.
bool IsPlayerLooking() { return Run::Get<OpenThings>().IsEmpty() && !Run::Get<FollowedHint>().IsRecent(); }

}  // namespace

bool NewGuideConditions::Trigger(GuideType type) {
  Report(TriggerType::Trigger, type);
  return true;
}

bool NewGuideConditions::TriggerUiGuide(GuideType type) {
  Report(TriggerType::TriggerUi, type);
  Interrupt(type);
  Speak(GuideModule::GetConfPath(type));
  return true;
}

bool NewGuideConditions::TriggerNextUiGuide(GuideType type) {
  NewGuideInfo* shown = newGuideInfo_;
  if (!shown) return false;
  NewGuideInfo* next = shown->PlayNext();
  // PlayNext hands back the same window while it has more words. Another one, or null at the end,
  // means that the old one must go.
  if (next != shown) Module::DestroyNewGuideInfo(shown);
  newGuideInfo_ = next;
  if (!next) return false;
  next->onLeft = [type] { GameManager::NewGuideModule().TriggerUiGuide(type); };
  next->StartGuide();
  return true;
}

void NewGuideConditions::Interrupt(GuideType) {
  Module::DestroyNewGuideInfo(newGuideInfo_);
  newGuideInfo_ = nullptr;
}

bool NewGuideConditions::IsInWindow() const { return bool(newGuideInfo_); }

bool NewGuideConditions::IsRead() const { return newGuideInfo_ && newGuideInfo_->IsRead(); }

bool NewGuideConditions::EndGuide(GuideType type) {
  // The report and the event are for the current lesson alone, but the server also hears of one
  // that the player did out of turn.
  if (GameManager::NewGuideModule().IsinNewGuide(type)) {
    Report(TriggerType::End, type);
    Publish(EventSkipGuideEnd{type});
  }
  GameManager::GuideModule().SendEndMessageToSever(type);
  return true;
}

void NewGuideConditions::Speak(std::string_view guideTemplate) {
  newGuideInfo_ = Module::StartUiGuide(guideTemplate);
}

void NewGuideConditions::Show(const Module::Signs& signs) {
  // Virtual, so a field lesson also loses its walking arrow here.
  DestroyAngel();
  signs_.Show(signs);
}

bool NewGuideConditions::IsDone(GuideType earlier) {
  return !GameManager::GuideModule().IsGuideUnDo(earlier);
}
void NewGuideConditions::AutoPlay() { GameManager::NewGuideModule().AutoPlayGuide(); }

void NewGuideConditions::LeadOnce(std::optional<Vec3> place) {
  // The callback sets the flag, so a later call may still lead the view when this one didn't come
  // to that.
  if (!hasBegun_) signs_.LeadAfterWindow(place, IsPlayerLooking, [this] { hasBegun_ = true; });
}

}  // namespace game
