#include "game/tasks/tutorial/GuideHand.h"

#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(GuideHand, View)

void GuideHand::PlayOpenAnim() { animator->Play("TiroGuide_Slide_Press"); }
void GuideHand::PlayCloseAnim() { animator->Play("TiroGuide_Slide_Release"); }
void GuideHand::PlayStopAnim() { animator->Play("idle"); }
void GuideHand::PlayTapAnim() { animator->Play("Tap"); }

Vec2 GuideHand::ComeFrom(float side, const Object& target) {
  const Vec2 window = Run::Get<Canvases>().Window(), size = Box::Of(&target)->OnScreen().Size();
  std::vector<Rect> words;
  (target.Parent() ? *target.Parent() : target).ForEach<Text>([&](const Text* text) {
    if (!text->text.empty()) words.push_back(UIUtil::WrittenPart(*text));
    return true;
  });
  if (const auto* button = target.Get<Button>(); button && !button->text.empty()) {
    const Rect place = Box::Of(&target)->OnScreen();  // its label stands in the middle
    words.push_back({place.x + size.x / 4, place.y + size.y / 4, size.x / 2, size.y / 2});
  }
  const auto turn = [&](float degrees) {
    object->SetLocalRotation(glm::angleAxis(glm::radians(side + degrees), Vec3(0, 0, 1)));
  };
  const auto area = [](const Rect& place) { return place.width * place.height; };
  constexpr float kTurns[] = {0, 180, 90, -90, 45, -45, 135, -135};
  constexpr Vec2 kAims[] = {{0, 0}, {0.4f, 0}, {-0.4f, 0}, {0, -0.4f}, {0, 0.4f}};
  float leastHidden = INFINITY, best = 0;
  Vec2 aim(0);
  for (const Vec2 to : kAims) {
    for (const float degrees : kTurns) {
      turn(degrees);
      const Rect seen = Seen(), hand{seen.x + to.x * size.x, seen.y + to.y * size.y, seen.width, seen.height};
      float hidden = area(hand) - area(hand.Intersect({0, 0, window.x, window.y}));
      for (const Rect& text : words) hidden += area(hand.Intersect(text));
      if (hidden >= leastHidden) continue;
      leastHidden = hidden, best = degrees, aim = to;
    }
  }
  turn(best);
  return aim;
}

Rect GuideHand::Seen() const {
  constexpr float kPart = 0.7f;
  const Rect box = Box::Of(picture)->Local();
  const auto inWindow = [this](Vec2 point) { return Vec2(picture->ToWorld({point, 0})); };
  const Vec2 middle = inWindow(box.Center());
  const float half = kPart * glm::distance(middle, inWindow({box.x, box.Center().y}));
  const Vec2 tip(object->Position()), low = glm::min(middle - half, tip), high = glm::max(middle + half, tip);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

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
