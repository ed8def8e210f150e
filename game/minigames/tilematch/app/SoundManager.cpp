/*
 * Plays sounds and music by their number in the table of resources, and answers events of the
 * staging area, the board and the interface with sounds. The handlers use no state of the object;
 * the member that holds their subscriptions is all it keeps.
 */
#include "game/minigames/tilematch/app/SoundManager.h"

#include "game/minigames/tilematch/config/CommonResources.h"
#include "game/minigames/tilematch/events/MatchEvents.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game::AnimalMatch {

void SoundManager::PlaySoundOnce(Sounds sound) {
  GameManager::SoundModule().PlaySound(SoundsResouceController::GetSoundsInfo(int(sound)));
}
void SoundManager::PlayBackGroundSound(Sounds music) {
  GameManager::SoundModule().PlayMusic(SoundsResouceController::GetSoundsInfo(int(music)));
}

// A second call would add the handlers again and double the sounds. GlobalLogicManager refuses a
// name it knows already, so it calls this once.
void SoundManager::Init() {
  subscriptions_ += Subscribe<StagingAreaEvent>([](const StagingAreaEvent& event) {
    using enum StagingAreaEventType;
    if (event.type == InitAnimalList || event.type == BackAnimalList) PlaySoundOnce(Sounds::Touch_Combo_1);
    if (event.type == ThreeAnimalDisappear) PlaySoundOnce(Sounds::ITEM_ROLLBACK_START);
    if (event.type == RemoveFromAnimalList || event.type == UseBalloonEvent)
      PlaySoundOnce(Sounds::HourglassPutBack);
  });
  subscriptions_ += Subscribe<BoardEvent>([](const BoardEvent& event) {
    if (event.type == BoardEventType::WallUnlock) PlaySoundOnce(Sounds::NORMAL_BUY_ITEM);
  });
  subscriptions_ += Subscribe<EventForUI>([](const EventForUI& event) {
    if (event.type == EventUIType::GetStar) PlaySoundOnce(Sounds::GET_STAR_01);
  });
}

}  // namespace game::AnimalMatch
