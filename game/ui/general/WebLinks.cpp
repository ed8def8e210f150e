/*
 * Leads from a tapped link to its page. RichURL writes the address into the text's markup,
 * OnPointerClick reads it back from the Text at the place of the tap, and Open shows the page or,
 * failing that, copies the address.
 */
#include "game/ui/general/WebLinks.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

WIDGET(WebLinks)

Phrase WebLinks::RichURL(Phrase text, const std::string& url) {
  return Phrase::Markup(fmt::format(R"(<color=#0076CF><link="{}">)", url)) + std::move(text) +
         Phrase::Markup("</link></color>");
}

void WebLinks::Open(const std::string& url) {
  Window& window = Run::Get<Window>();
  // The system says that it opens a page also where nothing on this machine can.
  if (window.OpenPage(url))
    return EventTipMessage::ShowTipMessage(LanguageHelper::LocalFormat("web_page_opens", url));
  // The player can still paste the address elsewhere, and the tip shows it.
  window.SetClipboard(url);
  EventTipMessage::ShowTipMessage(LanguageHelper::LocalFormat("web_page_address", url));
}

void WebLinks::OnPointerClick(const PointerEvent& event) {
  const auto* text = object->Get<Text>();
  // A copy, so it stays valid if a listener changes the text. Without a Text beside this it is
  // empty, like a tap that hits no link.
  const std::string page(text ? text->LinkAt(event.position) : "");
  if (page.empty()) return;
  // Listeners hear of the link before the page opens, onClickAction_ afterwards.
  OnHrefClick.Raise(page);
  Open(page);
  if (onClickAction_) onClickAction_(page);
}

}  // namespace game
