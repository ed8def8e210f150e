#include "game/ui/reddot/RedPointUI.h"

namespace game {

VIEW(RedPointUI, View)

void RedPointUI::Know() {
  known_ = news_;
  if (news_ > 0) redCount->object->SetActive(false);
}

void RedPointUI::SetRedPointVisible(bool visible, int count, int news) {
  news_ = visible ? news : 0;
  known_ = std::min(known_, news_);
  redCount->object->SetActive(visible && count >= 0 && (news_ == 0 || news_ > known_));
  const std::string text = count <= 0 ? "" : count < 100 ? std::to_string(count) : "99+";
  redCount->Set(text);
  // As wide as the count needs it. Most buttons have a bare dot at some time: all together they stay calm.
  const float height = Box::Of(object)->Size().y;
  constexpr float kWiden[] = {0, 0, 0.36f, 0.8f};
  Box::Of(redCount->object)
      ->SetSize(text.empty() ? Vec2(height * 0.55f) : Vec2(height * (1 + kWiden[text.size()]), height));
}

}  // namespace game
