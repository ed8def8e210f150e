#include "game/ui/general/UGMBtnInteract.h"

#include "engine/ui/View.h"

namespace game {

WIDGET(UGMBtnInteract)

void UGMBtnInteract::OnEnable() {
  taps_ += Btn().onClick.Subscribe([this] { OnClick(); });
  taps_ += Btn().onLongClick.Subscribe([this] { OnLongClick(); });
  taps_ += Btn().onLongPress.Subscribe([this] { OnLongPressEvent.Raise(); });
}

}  // namespace game
