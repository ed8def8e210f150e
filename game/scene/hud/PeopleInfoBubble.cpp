/*
 * Fills two bubbles about the island's population. Both take the number from the player's data
 * when they appear, so the text doesn't follow later changes while they stand; the larger one adds
 * what more people would bring.
 */
#include "game/scene/hud/PeopleInfoBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/PeopleGoal.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(PeopleInfoBubble, View)
WIDGET(PeopleUIBubble)

namespace {

Phrase Population() { return LanguageHelper::Format("bubble_popu", GameManager::PlayerData().Population()); }

Phrase NextGoal() {
  const std::optional<PeopleGoal> goal = PeopleGoal::Next();
  if (!goal) return LanguageHelper::Text("bubble_popu_all");
  // Zero means no level is needed for more homes, and the goal itself is told.
  if (const int level = PeopleGoal::LevelOfMoreHomes())
    return LanguageHelper::Format("bubble_popu_homes", level);
  // A goal without a unitId has no name to show, only its number of people.
  return goal->unitId ? LanguageHelper::Format("bubble_popu_next", goal->people, goal->Name())
                      : LanguageHelper::Format("bubble_popu_land", goal->people);
}

}  // namespace

void PeopleInfoBubble::OnEnable() {
  clickMode = false;
  peopleText->Set(Population());
  next->Set(NextGoal());
}

void PeopleUIBubble::Awake() {
  showAction.Add([this] {
    peopleText->Set(Population());
    itemInfo->SetActive(true);
  });
}

}  // namespace game
