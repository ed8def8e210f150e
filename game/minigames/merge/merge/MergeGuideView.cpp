#include "game/minigames/merge/merge/MergeGuideView.h"

#include "game/minigames/merge/framework/DialogExtention.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/minigames/merge/merge/GuideManager.h"

namespace game {

VIEW(MergeGuideView, View)

void MergeGuideView::ShowGuide(Phrase text, bool isLow, Object* from, Object* to) {
  constexpr Vec2 kOverBoard(0, 200), kLow(0, -335);
  from_ = from;
  to_ = to;
  DialogExtention::Fade(*object, true);
  txt_desc->Set(std::move(text));
  Box::Of(textPanel.Get())->SetPosition(isLow ? kLow : kOverBoard);
  btn_mask->object->SetActive(!from);
  btn_mask->onClick.Set([] { Run::Get<GuideManager>().PlayNextGuide(); });
  ShowHand(from);
  Follow();
}

void MergeGuideView::Hide() { DialogExtention::Fade(*object, false); }

void MergeGuideView::ShowHand(bool isShown) {
  swipe_.Kill();
  handImage->object->SetActive(isShown && from_);
  if (!handImage->object->ActiveSelf()) return;
  handImage->object->SetPosition(GameObjectUtil::MiddleOf(*from_));
  handImage->object->SetLocalScale(1);
  handImage->color.a = 1;
  if (to_) SwipeHand();
}

void MergeGuideView::SwipeHand() {
  constexpr float kSwipe = 1.5f, kWait = 0.5f, kFade = 0.3f, kRest = 0.2f;
  Object* hand = handImage->object;
  const Vec3 start = hand->LocalPosition(), end = hand->Parent()->ToLocal(GameObjectUtil::MiddleOf(*to_));
  const auto fade = [this](float alpha) {
    return Tween::To<&Image::color>(handImage.Get(), {1, 1, 1, alpha}, kFade);
  };
  const auto press = [hand](float scale) { return Tween::Scale(hand, scale, kRest); };
  handImage->color.a = 0;
  swipe_ = Tween::Chain(
      hand,
      {Tween::Call([hand, start] { hand->SetLocalPosition(start); }), Tween::Pause(kWait), fade(1),
       press(0.85f), Tween::Move(hand, end, kSwipe, {.ease = Ease::InOutQuad}), press(1), fade(0)},
      {.loops = Tween::kForever});
}

void MergeGuideView::Follow() {
  constexpr float kMargin = 10;
  const Vec2 size = Box::Of(object)->Size();
  const Rect screen = Box::Of(object)->OnScreen();
  if (screen.width <= 0) return;
  const float unit = size.x / screen.width;
  // In units from the lower left corner. Without a target there is no hole.
  Vec2 low(0), high(0);
  bool isFirst = true;
  for (const Ref<Object>& target : {from_, to_}) {
    if (!target) continue;
    const Rect area = Box::Of(target.Get())->OnScreen();
    const Vec2 corner = (Vec2(area.x, area.y) - Vec2(screen.x, screen.y)) * unit - kMargin,
               other = corner + area.Size() * unit + 2 * kMargin;
    low = isFirst ? corner : glm::min(low, corner);
    high = isFirst ? other : glm::max(high, other);
    isFirst = false;
  }
  // On whole pixels: else a pale line shows where two veils meet.
  low = glm::round(low / unit) * unit;
  high = glm::round(high / unit) * unit;
  const Rect veils[] = {{0, 0, size.x, low.y},
                        {0, high.y, size.x, size.y - high.y},
                        {0, low.y, low.x, high.y - low.y},
                        {high.x, low.y, size.x - high.x, high.y - low.y}};
  for (size_t i = 0; i < masks.size(); ++i)
    masks[i]->GetBox().Hang({0, 0}, {veils[i].x, veils[i].y}, glm::max(veils[i].Size(), Vec2(0)));
}

}  // namespace game
