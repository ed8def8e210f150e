#include "game/items/SlotExpansionDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(SlotExpansionDialog, UI::Dialog, "Trade/SlotExpansionDialog")

void SlotExpansionDialog::ShowDialog(SlotExpansionDialogCtx context) {
  GameManager::UIModule().ShowDialog<SlotExpansionDialog>(std::move(context));
}

void SlotExpansionDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
  ok->onClick
      .Subscribe([this] {
        const auto* context = Context<SlotExpansionDialogCtx>();
        const auto onConfirm = context ? context->onConfirm : nullptr;
        Close();
        if (onConfirm) onConfirm();
      })
      .Keep();
}

void SlotExpansionDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const auto* context = Context<SlotExpansionDialogCtx>();
  if (!context) return;
  titleText->Set(context->title.empty() ? LanguageHelper::Text("notice") : context->title);
  descText->Set(context->descText.empty()
                    ? LanguageHelper::Format("extend_merchandise_slot_desc", context->price.num)
                    : context->descText);
  if (!context->icon.empty()) icon->sprite = context->icon;
  price->SetBtnCostLabel(context->price.num);
  price->costIconImage->sprite = ItemArt::GetItemSprite(context->price.id);
}

}  // namespace game
