#include "game/scene/hud/PeopleInfoBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(PeopleInfoBubble, View)
WIDGET(PeopleUIBubble)

namespace {

Phrase Population() { return LanguageHelper::Format("bubble_popu", GameManager::PlayerData().Population()); }

}  // namespace

void PeopleInfoBubble::OnEnable() {
  clickMode = false;
  peopleText->Set(Population());
}

void PeopleUIBubble::Awake() {
  showAction.Add([this] {
    peopleText->Set(Population());
    itemInfo->SetActive(true);
  });
}

}  // namespace game
