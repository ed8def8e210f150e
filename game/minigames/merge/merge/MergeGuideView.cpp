/*
 * Presents one step of the tutorial: text, a shining rim around the targets, and a hand that
 * points or drags. ShowGuide() stores the targets first, because both the hand and the rim read
 * them from there. The hand is set up anew whenever it is shown, while the rim is measured in
 * every update, so it stays with targets that move. Targets are held as Ref and tested before the
 * rim uses them.
 */
#include "game/minigames/merge/merge/MergeGuideView.h"

#include "engine/render/Painter.h"
#include "engine/render/Palette.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/framework/DialogExtention.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/ui/OpenThings.h"

namespace game {

VIEW(MergeGuideView, View)
WIDGET(ShiningRim)

void MergeGuideView::ShowGuide(const GuideModel& step, Object* from, Object* to) {
  const bool isOnlyRead = step.guideType == MergeGuideType::Tip;
  from_ = from;
  to_ = to;
  DialogExtention::Fade(*object, true);
  txt_desc->Set(LanguageHelper::Text(step.desc));
  goOn->SetActive(isOnlyRead);
  // A step that is only read has no deed on the board that could complete it, so a tap on these
  // words reports the deed instead.
  if (isOnlyRead) Run::Get<OpenThings>().AddWords(*goOn, [] { MergeGuide().OnDeed(MergeGuideType::Tip); });
  // The pointer turns into a bool here: without a starting object there is no hand.
  ShowHand(from);
  // Measured at once, so that the rim does not show the former step's place until the next update.
  Follow();
}

void MergeGuideView::Hide() { DialogExtention::Fade(*object, false); }

void MergeGuideView::ShowHand(bool isShown) {
  swipe_.Kill();
  handImage->object->SetActive(isShown && from_);
  // This also covers an empty from_, which the lines below dereference.
  if (!handImage->object->ActiveSelf()) return;
  // Of what is only tapped the hand holds the corner: there may be words in the middle.
  const Rect tapped = Box::Of(from_.Get())->Local();
  // For a target of 100 by 100 around 0 this is (36, -30): to the right of the middle and below
  // it.
  const Vec2 corner = tapped.Center() + tapped.Size() * Vec2(0.36f, -0.3f);
  handImage->object->SetPosition(to_ ? GameObjectUtil::MiddleOf(*from_) : from_->ToWorld({corner, 0}));
  // A swipe that was killed midway may have left the hand pressed at 0.85 or half faded, so both
  // are reset.
  handImage->object->SetLocalScale(1);
  handImage->color.a = 1;
  if (to_) SwipeHand();
}

void MergeGuideView::SwipeHand() {
  constexpr float kSwipe = 1.5f, kWait = 0.5f, kFade = 0.3f, kRest = 0.2f;
  Object* hand = handImage->object;
  // The start is read from where ShowHand() has just put the hand, so SwipeHand() has to come
  // after that. The end is brought into the same local space, since the hand may have another
  // parent than the target.
  const Vec3 start = hand->LocalPosition(), end = hand->Parent()->ToLocal(GameObjectUtil::MiddleOf(*to_));
  const auto fade = [this](float alpha) {
    return Tween::To<&Image::color>(handImage.Get(), {1, 1, 1, alpha}, kFade);
  };
  const auto press = [hand](float scale) { return Tween::Scale(hand, scale, kRest); };
  handImage->color.a = 0;
  // One round takes 0.5 + 0.3 + 0.2 + 1.5 + 0.2 + 0.3 = 3. The hand jumps back to the start while
  // it is invisible.
  swipe_ = Tween::Chain(
      hand,
      {Tween::Call([hand, start] { hand->SetLocalPosition(start); }), Tween::Pause(kWait), fade(1),
       press(0.85f), Tween::Move(hand, end, kSwipe, {.ease = Ease::InOutQuad}), press(1), fade(0)},
      {.loops = Tween::kForever});
}

void MergeGuideView::Follow() {
  constexpr float kMargin = 10;
  // Starting from nothing lets the rim vanish when neither target exists any longer.
  rim->around.reset();
  for (const Ref<Object>& target : {from_, to_}) {
    if (!target) continue;
    const Rect area = Box::Of(target.Get())->OnScreen();
    Vec2 low(rim->object->ToLocal({area.x, area.y, 0})),
        high(rim->object->ToLocal({area.Right(), area.Top(), 0}));
    low -= kMargin;
    high += kMargin;
    // With a second target the rim grows to the smallest box that holds both, margins included.
    if (const std::optional<Rect>& other = rim->around) {
      low = glm::min(low, {other->x, other->y});
      high = glm::max(high, {other->Right(), other->Top()});
    }
    rim->around = Rect{low.x, low.y, high.x - low.x, high.y - low.y};
  }
}

void ShiningRim::Paint(Painter& painter) {
  constexpr float kRound = 18, kStep = 3;
  constexpr int kSteps = 7;
  if (!around) return;
  for (int i = 0; i < kSteps; ++i) {
    // Seven frames lie around each other, from 3 to 21 beyond the area, while their alpha falls
    // from 1 to 1/7. The rounding grows by the same distance, so the corners stay parallel.
    const float beyond = kStep * float(i + 1), fade = float(i) / kSteps;
    painter.Frame(
        {around->x - beyond, around->y - beyond, around->width + 2 * beyond, around->height + 2 * beyond},
        kRound + beyond, kStep, palette::Gold.WithAlpha(1 - fade));
  }
}

}  // namespace game
