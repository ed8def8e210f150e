#include "game/ui/Words.h"

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/ui/UIUtil.h"

namespace game {

void AddWords(const Object& view, std::vector<Rect>& words) {
  view.ForEach<Text>([&](const Text* text) {
    if (!text->text.empty()) words.push_back(UIUtil::WrittenPart(*text));
    return true;
  });
  // The label stands in the middle, beside a picture.
  const auto addLabel = [&](const auto* labelled) {
    const Rect all = labelled->GetBox().OnScreen();
    if (!labelled->text.empty())
      words.push_back({all.x + all.width * 0.15f, all.y + all.height / 4, all.width * 0.7f, all.height / 2});
    return true;
  };
  view.ForEach<Button>(addLabel);
  view.ForEach<Toggle>(addLabel);
}

float HiddenWords(const Rect& place, const std::vector<Rect>& words) {
  float hidden = 0;
  for (const Rect& text : words) {
    const Rect part = place.Intersect(text);
    hidden += part.width * part.height;
  }
  return hidden;
}

}  // namespace game
