#include "game/tasks/tutorial/GuideHand.h"

namespace game {

VIEW(GuideHand, View, "Guide/GuideHand")

void GuideHand::PlayOpenAnim() { animator->Play("TiroGuide_Slide_Press"); }
void GuideHand::PlayCloseAnim() { animator->Play("TiroGuide_Slide_Release"); }
void GuideHand::PlayStopAnim() { animator->Play("idle"); }
void GuideHand::PlayTapAnim() { animator->Play("Tap"); }

void GuideHand::SetIcon(Object& thing) {
  for (Object* child : thing.Children()) child->SetActive(false);
  Image* picture = thing.Get<Image>();
  if (picture) {
    picture->SetEnabled(false);
    picture->color.a = 0;
    for (Image* icon : {icon1.Get(), icon2.Get()}) {
      if (!icon) continue;
      icon->sprite = picture->sprite;
      Box::Of(icon->object)->SetSize(picture->GetBox().Size());
    }
  }
  if (!icon1 || !icon1->sprite.empty()) return;
  icon1->object->Destroy();
  if (icon2) icon2->object->Destroy();
}

}  // namespace game
