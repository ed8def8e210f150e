/*
 * Feeds the marks for unseen cards: the panel's button counts the new cards of all albums, while a
 * single card shows a label or a dot, never both.
 */
#include "game/minigames/hub/island/IslandCardBadges.h"

#include "game/minigames/hub/island/IsLandCardSeasonDialog.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/hub/island/IslandModule.h"

namespace game {

VIEW(IslandCardBtn, View)
VIEW(IsLandSubCardRedBut, View)

void IslandCardBtn::Awake() {
  button->onClick.Add([] { IsLandCardSeasonDialog::ShowDialog(); });
  redPointUI->Follow([] {
    int cards = 0;
    for (const ThemeInfo& album : IslandCardConfig::GetIsLandThemeInfos())
      cards += IslandGame().GetNewCardCount(album.cardIds);
    return Waiting{.toCollect = cards, .isDot = true};
  });
}

void IsLandSubCardRedBut::SetCard(int cardId) {
  const bool isNew = IslandGame().GetNewCardCount({cardId}) > 0;
  // A new card with exactly one copy gets the label; one that is new with any other count gets the
  // dot.
  const bool isFirst = IslandGame().isLandCardModel.GetCardCount(cardId) == 1;
  newLabel->SetActive(isNew && isFirst);
  redPointUI->Follow(
      [isOneMore = isNew && !isFirst] { return Waiting{.toCollect = isOneMore, .isDot = true}; });
}

}  // namespace game
