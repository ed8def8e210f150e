#include "game/ui/general/WebLinks.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(WebLinks)

Phrase WebLinks::RichURL(Phrase text, const std::string& url) {
  return Phrase::Markup(fmt::format(R"(<color=#0076CF><link="{}">)", url)) + std::move(text) +
         Phrase::Markup("</link></color>");
}

void WebLinks::OnPointerClick(const PointerEvent& event) {
  const auto* text = object->Get<Text>();
  const std::string page(text ? text->LinkAt(event.position) : "");
  if (page.empty()) return;
  OnHrefClick.Raise(page);
  Run::Get<Window>().OpenPage(page);
  if (onClickAction_) onClickAction_(page);
}

}  // namespace game
