/*
 * Lets the player mark a set number of offers and hands their places to the caller. A tap runs
 * through the cell's onTap into Choose, which changes chosen_ and draws the options and the send
 * button again. Confirming passes chosen_ on, in the order of picking, once the count is exact,
 * and then closes the window.
 */
#include "game/events/pass/BuffRewardSelectDialog.h"

#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(RewardSelectItem, View)
VIEW(BuffRewardSelectDialog, UI::Dialog)

void RewardSelectItem::Awake() {
  button->onClick.Add([this] {
    // The copy keeps the function alive while it runs: Choose draws the options again, which
    // assigns a new onTap to this very cell.
    if (const auto action = onTap) action();
  });
}

void BuffRewardSelectDialog::ShowStart() {
  pickText->Set(LanguageHelper::Format("Please_select_rewards_below", dialogContext.ItemConfs.size(),
                                       dialogContext.SelectCount));
  sendButton->onClick.Add([this] { OnClickConfirm(); });
  ShowOptions();
}

void BuffRewardSelectDialog::ShowOptions() {
  sendButton->grey = !IsComplete();
  options->Show(int(dialogContext.ItemConfs.size()), [this](int place, Object& cell) {
    RewardSelectItem& option = *cell.Get<RewardSelectItem>();
    const ItemConf offer = dialogContext.ItemConfs[size_t(place)];
    option.icon->sprite = ItemArt::GetItemSprite(offer.id);
    option.number->Set(fmt::format("+{}", offer.num));
    option.look->SetCurrentState(dialogContext.UnSelectedIndex.contains(place) ? "Unavailable"
                                 : std::ranges::count(chosen_, place) > 0      ? "Chosen"
                                                                               : "Open");
    option.onTap = [this, place] { Choose(place); };
  });
}

void BuffRewardSelectDialog::Choose(int place) {
  if (dialogContext.UnSelectedIndex.contains(place)) return;
  // A second tap on a chosen place takes it back; erase returns 0 if it wasn't chosen, and then it
  // is added.
  if (std::erase(chosen_, place) == 0) chosen_.push_back(place);
  // With two to pick and places 0 and 3 chosen, a tap on 5 gives 0, 3, 5 and then leaves 3, 5.
  if (std::ssize(chosen_) > dialogContext.SelectCount) chosen_.erase(chosen_.begin());
  ShowOptions();
}

void BuffRewardSelectDialog::OnClickConfirm() {
  if (!IsComplete()) return Toast("select_reward_tip");
  if (dialogContext.SelectAction) dialogContext.SelectAction(chosen_);
  Close();
}

}  // namespace game
