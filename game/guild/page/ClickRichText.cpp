/*
 * Sorts taps by the kind of link under them: bubble links open an explanation here, the rest go on
 * to WebLinks.
 */
#include "game/guild/page/ClickRichText.h"

#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

WIDGET(ClickRichText)

void ClickRichText::OnPointerClick(const PointerEvent& event) {
  constexpr std::string_view kBubble = "bubble://";
  const auto* text = object->Get<Text>();
  const std::string_view link = text ? text->LinkAt(event.position) : "";
  if (!link.starts_with(kBubble)) return WebLinks::OnPointerClick(event);
  CommonBaseBubble::Open<CommonInfoBubble>(*object,
                                           {.Des = LanguageHelper::Text(link.substr(kBubble.size()))});
}

}  // namespace game
