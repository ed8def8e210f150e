/*
 * Wraps each notice in a struct of its own and publishes it, so callers need not know who shows
 * it. The struct's type tells the kinds of notice apart.
 */
#include "game/ui/tips/EventTipMessage.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"

namespace game {

void EventTipMessage::ShowTipMessage(Phrase message) { Publish(EventTipMessage{std::move(message)}); }
void Toast(std::string_view key) { EventTipMessage::ShowTipMessage(LanguageHelper::Text(key)); }
void EventTipMessageOnce::ShowTipMessage(Phrase message) { Publish(EventTipMessageOnce{std::move(message)}); }
void AchievementPopup::ShowTipMessage(int achievementTaskId, int stageIndex) {
  // Stages count from 0 and stars from 1: stage index 0 shows one star.
  Publish(AchievementPopup{achievementTaskId, stageIndex + 1});
}
void NewMedalPopup::ShowTipMessage(int medalId) { Publish(NewMedalPopup{medalId}); }
void ComPopupData::ShowTipMessage(std::any data, TipType tipType) {
  Publish(ComPopupData{tipType, std::move(data)});
}

}  // namespace game
