// Asks whether the player wants to pay for something, most often for one more slot in a workshop.
#pragma once
#include <functional>
#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/items/CostButton.h"
#include "game/ui/Dialog.h"

namespace game {

enum class PopupType {
  Default,
  Product,  // with a wide picture
  Feed,     // with none
};

struct SlotExpansionDialogCtx {
  ItemConf price;
  std::function<void()> onConfirm;
  // Empty: those for a slot of the market stall.
  Phrase title, descText;
  std::string icon;
  PopupType popupType = PopupType::Default;
};

class SlotExpansionDialog : public UI::DialogWith<SlotExpansionDialogCtx> {
 public:
  static void ShowDialog(SlotExpansionDialogCtx context) {
    UI::Show<SlotExpansionDialog>(std::move(context));
  }

  Part<StateRoot> look;  // as PopupType
  Part<Text> titleText, descText;
  Part<Image> icon;
  Part<Button> ok;
  Part<CostButton> price;
  FIELDS(look, titleText, descText, icon, ok, price)

  void Awake() override;
  void ShowStart() override;
};

}  // namespace game
