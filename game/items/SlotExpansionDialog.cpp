/*
 * Shows a price with a title, text and picture, and runs the caller's action once the player
 * agrees. Empty title or text falls back to a default, while an empty icon leaves the picture
 * alone.
 */
#include "game/items/SlotExpansionDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/ui/WindowMotion.h"

namespace game {

VIEW(SlotExpansionDialog, UI::Dialog)

namespace {

// What has been bought is seen as it comes: the window goes first.
Task<> BuyInSight(std::function<void()> buy) {
  co_await WindowMotion::AllLeft({});
  buy();
}

}  // namespace

void SlotExpansionDialog::Awake() {
  ok->onClick.Add([this] {
    // Copied before Close, so the action that runs after the wait does not depend on this dialog's
    // context.
    const auto onConfirm = dialogContext.onConfirm;
    Close();
    if (onConfirm) Forget(BuyInSight(onConfirm));
  });
}

void SlotExpansionDialog::ShowStart() {
  look->SetCurrentState(dialogContext.popupType);
  titleText->Set(dialogContext.title.empty() ? LanguageHelper::Text("notice") : dialogContext.title);
  descText->Set(dialogContext.descText.empty()
                    ? LanguageHelper::Format("extend_merchandise_slot_desc", dialogContext.price.num)
                    : dialogContext.descText);
  if (!dialogContext.icon.empty()) icon->sprite = dialogContext.icon;
  price->SetCost(dialogContext.price);
}

}  // namespace game
