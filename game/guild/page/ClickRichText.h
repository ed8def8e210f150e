// Stands beside a Text. A link "bubble://KEY" is explained in a bubble with the text of that key; any other
// is a page of the web.
#pragma once
#include "game/ui/general/WebLinks.h"

namespace game {

class ClickRichText : public WebLinks {
 public:
  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace game
