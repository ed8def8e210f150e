#include "game/minigames/hub/island/IslandCardBadges.h"

#include "game/minigames/hub/island/IsLandCardSeasonDialog.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/hub/island/IslandModule.h"

namespace game {

VIEW(IslandCardBtn, View)
VIEW(IsLandSubRedBut, View)
VIEW(IsLandSubCardRedBut, View)

void IslandCardBtn::AddListener() {
  button->onClick.Add([] { IsLandCardSeasonDialog::ShowDialog(); });
  subscriptions_ += IslandGame().GameThemeCardChangeAction.Subscribe([this] { RefreshBtn(); });
  subscriptions_ += IslandGame().RefreshRedPointAction.Subscribe([this] { RefreshBtn(); });
  RefreshBtn();
}

void IslandCardBtn::RefreshBtn() {
  const auto isNew = [](const ThemeInfo& album) { return IslandGame().GetNewCardCount(album.cardIds) > 0; };
  redPointUI->SetRedPointVisible(std::ranges::any_of(IslandCardConfig::GetIsLandThemeInfos(), isNew));
}

void IsLandSubRedBut::SetAlbum(const ThemeInfo& album) {
  redPointUI->SetRedPointVisible(IslandGame().GetNewCardCount(album.cardIds) > 0);
}

void IsLandSubCardRedBut::SetCard(int cardId) {
  const bool isNew = IslandGame().GetNewCardCount({cardId}) > 0;
  const bool isFirst = IslandGame().isLandCardModel.GetCardCount(cardId) == 1;
  newLabel->SetActive(isNew && isFirst);
  redPointUI->SetRedPointVisible(isNew && !isFirst);
}

}  // namespace game
