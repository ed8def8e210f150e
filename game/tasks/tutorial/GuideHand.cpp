#include "game/tasks/tutorial/GuideHand.h"

namespace game {

VIEW(GuideHand, View)

void GuideHand::PlayOpenAnim() { animator->Play("TiroGuide_Slide_Press"); }
void GuideHand::PlayCloseAnim() { animator->Play("TiroGuide_Slide_Release"); }
void GuideHand::PlayStopAnim() { animator->Play("idle"); }
void GuideHand::PlayTapAnim() { animator->Play("Tap"); }

void GuideHand::SetIcon(const Object& thing) {
  const Image* seen = thing.Get<Image>();
  for (Image* icon : {icon1.Get(), icon2.Get()}) {
    if (!icon) continue;
    icon->object->SetActive(seen && !seen->sprite.empty());
    if (!icon->object->ActiveSelf()) continue;
    icon->sprite = seen->sprite;
    Box::Of(icon->object)->SetSize(seen->GetBox().Size());
  }
}

}  // namespace game
