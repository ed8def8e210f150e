/*
 * Times the whole show when the window opens, with one running delay for dealing, turning and the
 * button.
 */
#include "game/items/FlipRewardsDialog.h"

#include "game/player/catalogue/ItemArt.h"

namespace game {

VIEW(FlipRewardsDialog, UI::Dialog)

void FlipRewardsDialog::ShowStart() {
  constexpr float kDealt = 0.32f, kAdmired = 1;  // seconds until they are turned, and until the button comes
  float delay = CardItem::kBetweenDeals;
  cardList.Show(dialogContext.CommonItems, [&](CardItem& card, ItemConf reward) {
    card.RefreshData(reward);
    const std::string use = ItemArt::GetCardIconByItemId(reward.id);
    card.cardIcon->sprite = use.empty() ? "star" : use;
    card.Deal(delay += CardItem::kBetweenDeals);
  });
  // With three cards and g between deals they come at 2g, 3g and 4g, turn at 5g, 6g and 7g plus
  // 0.32, and the button appears a second after the last.
  delay += kDealt;
  for (CardItem* card : cardList.All())
    Invoke(delay += CardItem::kBetweenDeals, [card] { card->TurnOverCard(); });
  Invoke(delay + kAdmired, [this] { okButton->object->SetActive(true); });
}

void FlipRewardsDialog::Dismiss() {
  if (okButton->object->ActiveSelf()) Close();
}

}  // namespace game
