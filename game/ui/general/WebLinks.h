// Links to the web in a Text: stands beside it, and shows a link's page when the link is tapped.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/core/Signal.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace game {

class WebLinks : public Visual, public PressTarget {
 public:
  Hit Test(Vec2 point) const override {
    return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
  }
  // A link to that page, in the colour of links.
  static Phrase RichURL(Phrase text, const std::string& url);

  // Shows that page of the web, and its address. Where no browser opens, the player can paste the address.
  static void Open(const std::string& url);

  // Both hear the link's target, before and after its page is shown.
  Signal<const std::string&> OnHrefClick;
  void SetClickAction(std::function<void(const std::string&)> action) { onClickAction_ = std::move(action); }

  void OnPointerClick(const PointerEvent& event) override;

 private:
  std::function<void(const std::string&)> onClickAction_;
};

}  // namespace game
