/*
 * Writes title and text into the bubble by one rule, so that both wrap alike.
 */
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

VIEW(CommonInfoBubble, View)
VIEW(GoldenPassBuffBubble, View)

void CommonInfoBubble::SetBubbleData(const CommonInfoBubbleData& data) {
  // The usual width of 564 leaves lines of 464 before they wrap.
  constexpr int kDesSpace = 100;  // of the width, which isn't written on
  const auto write = [&](Text& label, const Phrase& words) {
    label.maxWidth = float(data.MaxWidth - kDesSpace);
    label.Set(words);
    label.object->SetActive(!words.empty());
  };
  write(*titleText, data.Title);
  write(*desText, data.Des);
}

}  // namespace game
