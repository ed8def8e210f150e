/*
 * Poses and moves the pointing hand. ComeFrom tries a fixed set of turns and aims and scores each
 * by the area of words, target and screen edge that it costs; it keeps the cost in words and edge
 * in hidden_, against which HidesMoreWords later measures the same hand. So ComeFrom has to run
 * before HidesMoreWords can say anything useful. Drag is separate from this: it chains press, way
 * and release into one tween owned by the hand.
 */
#include "game/tasks/tutorial/GuideHand.h"

#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "game/ui/Words.h"

namespace game {

VIEW(GuideHand, View)

void GuideHand::PlayOpenAnim() { animator->Play("TiroGuide_Slide_Press"); }
void GuideHand::PlayCloseAnim() { animator->Play("TiroGuide_Slide_Release"); }
void GuideHand::PlayStopAnim() { animator->Play("idle"); }
void GuideHand::PlayTapAnim() { animator->Play("Tap"); }

std::vector<Rect> GuideHand::WordsAround(const Object& target) const {
  std::vector<Rect> words;
  const Rect place = Box::Of(&target)->OnScreen();
  const Object *screen = &target, *lesson = object->Parent();  // which has words, too
  while (screen->Parent()) screen = screen->Parent();
  // A picture without text counts with its middle half: one of 100 by 80 at (0, 0) gives (25, 20,
  // 50, 40). Those that overlap the target are left out, as ComeFrom weighs the target by itself.
  const auto addPicture = [&](const auto* touched) {  // one without a label of its own
    const Rect all = Box::Of(touched->object)->OnScreen();
    if (touched->text.empty() && !all.Overlaps(place))
      words.push_back({all.x + all.width / 4, all.y + all.height / 4, all.width / 2, all.height / 2});
    return true;
  };
  for (const Object* said : {screen, lesson}) {
    AddWords(*said, words);
    said->ForEach<Button>(addPicture);
    said->ForEach<Toggle>(addPicture);
  }
  // Touching words, it seems to lie on them, and its thumb sticks out.
  const float air = Run::Get<Canvases>().Window().y / 45;
  // In a window 1080 high the margin is 24 pixels on each side, so a word of 100 by 30 counts as
  // 148 by 78.
  for (Rect& word : words) word = {word.x - air, word.y - air, word.width + 2 * air, word.height + 2 * air};
  return words;
}

float GuideHand::HiddenBy(const Rect& hand, const std::vector<Rect>& words) {
  const auto area = [](const Rect& place) { return place.width * place.height; };
  constexpr float kCutOff = 10;  // half a hand looks like a mistake
  const Vec2 window = Run::Get<Canvases>().Window();
  // A hand of 100 by 100 with 20 pixels beyond the edge has 2000 square pixels outside, which cost
  // as much as 20000 of hidden words.
  return kCutOff * (area(hand) - area(hand.Intersect({0, 0, window.x, window.y}))) + HiddenWords(hand, words);
}

bool GuideHand::HidesMoreWords(const Object& target) const {
  constexpr float kSlack = 100;  // its finger taps all the time
  // The margin keeps small changes from making the hand look for a new place: with 1000 hidden at
  // the time of aiming, more than 1400 are needed.
  return HiddenBy(Seen(), WordsAround(target)) > 1.3f * hidden_ + kSlack;
}

Vec2 GuideHand::ComeFrom(float side, const Object& target) {
  const Rect place = Box::Of(&target)->OnScreen();
  const std::vector<Rect> words = WordsAround(target);
  const auto turn = [&](float degrees) {
    object->SetLocalRotation(glm::angleAxis(glm::radians(side + degrees), Vec3(0, 0, 1)));
  };
  constexpr float kTurns[] = {0, -45, 45, -90, 90, 135, -135, 180};  // from below first
  constexpr Vec2 kAims[] = {{0, -0.4f}, {0.4f, 0}, {0.4f, -0.3f}, {-0.4f, 0}, {0, 0.25f}, {0, 0}};
  float least = INFINITY, best = 0;
  Vec2 aim(0);
  for (const Vec2 to : kAims) {
    for (const float degrees : kTurns) {
      turn(degrees);
      Rect hand = Seen();
      hand.x += to.x * place.width, hand.y += to.y * place.height;
      const float hidden = HiddenBy(hand, words), all = hidden + HiddenBy(hand, {place});  // it has a picture
      // On a tie the earlier pair stays, so the order in both tables is an order of preference.
      if (all >= least) continue;
      least = all, best = degrees, aim = to, hidden_ = hidden;
    }
  }
  // The search leaves the hand in the last turn that it tried.
  turn(best);
  return aim;
}

Rect GuideHand::Seen() const {
  constexpr float kPart = 0.7f;
  const Rect box = Box::Of(picture)->Local();
  const auto inWindow = [this](Vec2 point) { return Vec2(picture->ToWorld({point, 0})); };
  const Vec2 middle = inWindow(box.Center());
  // Measured between two points in the window, so the hand's turn and scale are already in it.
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
    icon->color = {1, 1, 1, 0.6f};  // the player's own is the solid one
    Box::Of(icon->object)->SetSize(seen->GetBox().Size());
  }
}

Tween GuideHand::Drag(std::vector<Vec2> way, float speed, TweenOptions options) {
  Tween::KillAll(this);
  Box* box = Box::Of(object);
  const auto moveTo = [box](Vec2 place) { box->MoveTo(place); };
  object->SetActive(true);
  // The way needs at least one point. With just one, the hand presses and lets go on the spot.
  moveTo(way.front());
  std::vector<Tween> parts{Tween::Call([this] { PlayOpenAnim(); }), Tween::Pause(0.2f)};
  if (way.size() > 1) {
    std::vector<Vec3> points;
    for (const Vec2 point : way) points.emplace_back(point, 0);
    const Path path(std::move(points));
    // A way of 540 pixels at speed 500 takes 2.16 seconds in a window 540 high, as the speed is
    // halved there.
    const float seconds = path.Length() / (speed * Run::Get<Canvases>().Window().y / 1080);
    parts.push_back(Tween::Value(this, 0.f, 1, seconds, [moveTo, path](float part) { moveTo(path.At(part)); },
                                 {.ease = Ease::Linear}));
  }
  parts.push_back(Tween::Call([this] { PlayCloseAnim(); }));
  parts.push_back(Tween::Pause(1));
  return Tween::Chain(this, std::move(parts), std::move(options));
}

}  // namespace game
