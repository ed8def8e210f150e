// Links in a Text, to put beside it. A link "bubble://KEY" is explained in a bubble with the text of that
// key; any other is a page of the web. No window of the game uses it.
#pragma once
#include "game/ui/general/WebLinks.h"

namespace game {

class ClickRichText : public WebLinks {
 public:
  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace game
