/*
 * Moves UI objects along curves over the screen. Both kinds of Fly end in FlyTo, which bends the
 * way once at the start, round words if need be, and then asks for the target's place at every
 * step. Send and Bring fly a copy that lies in the sky canvas and destroy it at the end. Land
 * flies the thing itself, then hides it, swings the counter and counts.
 */
#include "game/ui/general/ClearWay.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/Words.h"

namespace game {
namespace {

// Shared through Run, so that all flights lie on one canvas.
struct FlightCanvas {
  Ref<Canvas> canvas;
};

// What lands meanwhile doesn't swing it farther.
struct Swing : Component {
  Tween tween;
};

// A quadratic Bézier curve: it is pulled towards the turn but doesn't reach it. With both ends at
// height 0 and the turn at 200, the middle is at 100.
Vec2 OnWay(Vec2 from, Vec2 turn, Vec2 to, float share) {
  const float left = 1 - share;
  return left * left * from + 2 * left * share * turn + share * share * to;
}

// What is thrown up passes beside words, if that hides clearly less of them than a straighter way.
Vec2 TurnOf(const Object& thing, Vec2 from, Vec2 to) {
  // How far aside and up, as a part of the window's height.
  constexpr Vec2 kThrown[] = {{0, 0.22f},    {-0.25f, 0.22f}, {0.25f, 0.22f}, {-0.5f, 0.22f},
                              {0.5f, 0.22f}, {-0.7f, 0.5f},   {0.7f, 0.5f}};
  constexpr int kSteps = 16;  // closer than most icons are wide
  const Vec2 window = Run::Get<Canvases>().Window(), size = Box::Of(&thing)->OnScreen().Size();
  const std::vector<Rect> words = Sights::Beside(ClearWay::Sky()).words;
  Vec2 best(0);
  float least = INFINITY;
  for (const Vec2 thrown : kThrown) {
    // A point on the curve is a weighted mean of its three points, so with the turn kept inside,
    // the way leaves the window only if an end lies outside.
    const Vec2 turn = glm::clamp(from + thrown * window.y, Vec2(0), window);
    float hidden = 0;
    // Both ends are left out, since they are the same for every way.
    for (int step = 1; step < kSteps; ++step) {
      const Vec2 low = OnWay(from, turn, to, float(step) / kSteps) - size / 2.f;
      hidden += HiddenWords({low.x, low.y, size.x, size.y}, words);
    }
    // The first way is always taken, and a later one must hide less than half as much: after 100,
    // 60 is refused and 40 accepted. When nothing is hidden, nothing can beat it.
    if (hidden < least / 2) least = hidden, best = turn;
  }
  return best;
}

// Thrown upwards, it is drawn on the more, the nearer it comes.
Tween FlyTo(Object* thing, std::function<Vec2()> place, float size) {
  const Vec2 from = Box::Of(thing)->OnScreen().Center(), turn = TurnOf(*thing, from, place());
  // Measured once: a target that moves later changes the way but not the time.
  const float seconds = ClearWay::Seconds(from, place());
  const auto follow = [=, place = std::move(place)](const float& share) {
    // Moves by what the box's centre lacks on the screen, so neither the pivot nor the parent's
    // scale matters.
    const Vec3 step(OnWay(from, turn, place(), share) - Box::Of(thing)->OnScreen().Center(), 0);
    thing->SetLocalPosition(thing->Parent()->ToLocal(thing->Position() + step));
  };
  return Tween::Together(thing, {Tween::Value<float>(thing, 0, 1, seconds, follow, {.ease = Ease::Linear}),
                                 Tween::Scale(thing, size, seconds, {.ease = Ease::InCubic})});
}

// It lies in the sky, just as the picture is shown.
Object* Copy(const Image& picture) {
  const Box& box = picture.GetBox();
  Object& sky = ClearWay::Sky();
  Object* copy = Box::Create("good", &sky, box.Size())->object;
  copy->Add<Image>()->sprite = picture.sprite;
  copy->SetLocalPosition(sky.ToLocal({box.OnScreen().Center(), 0}));
  // Parents may scale the picture, so widths are compared on the screen: 50 for the picture and
  // 100 for the copy give a scale of 0.5.
  copy->SetLocalScale(box.OnScreen().width / Box::Of(copy)->OnScreen().width);
  return copy;
}

Tween ThenGone(Object* copy, Tween flight) {
  return Tween::Chain(copy, {flight, Tween::Call([copy] { copy->Destroy(); })});
}

// Holds references that can become empty, because both objects may go while the clouds part. In
// that case it ends without counting.
Task<> LandInSight(Ref<Object> thing, Ref<Object> counter, std::function<void()> count) {
  thing->SetActive(false);
  co_await Run::Get<CloudMaskUI>().Parted({});
  if (!thing || !counter) co_return;
  thing->SetActive(true);
  // A thing 200 wide shrinks to 0.25 for a counter 50 wide.
  const float size = Box::Of(counter)->Size().x / Box::Of(thing)->Size().x;
  const auto land = [thing, counter, count = std::move(count)] {
    thing->SetActive(false);
    if (counter) ClearWay::Answer(*counter);
    count();
  };
  Tween::Chain(thing, {ClearWay::Fly(thing, *counter, size), Tween::Call(land)});
}

}  // namespace

Object& ClearWay::Sky() {
  Ref<Canvas>& canvas = Run::Get<FlightCanvas>().canvas;
  if (!canvas) {
    canvas = Canvas::Create("Flights", UILayerConst::Flights);
    // Flights lie over the windows and mustn't catch their taps.
    canvas->takesInput = false;
  }
  return *canvas->object;
}

// Half a window's width takes 0.8 seconds; from about 0.57 of it on, the longest time holds.
float ClearWay::Seconds(Vec2 from, Vec2 to) {
  constexpr float kShortest = 0.45f, kLongest = 0.85f, kWidths = 0.7f;  // for the whole width of the window
  const float way = glm::distance(from, to) / Run::Get<Canvases>().Window().x;
  return std::min(kShortest + kWidths * way, kLongest);
}

Tween ClearWay::Fly(Object* thing, const Object& counter, float size) {
  // Where it has been last, should it go.
  const auto place = [counter = Ref(&counter), last = Box::Of(&counter)->OnScreen().Center()]() mutable {
    return last = counter ? Box::Of(counter.Get())->OnScreen().Center() : last;
  };
  return FlyTo(thing, place, size);
}

Tween ClearWay::Fly(Object* thing, Vec2 place, float size) {
  return FlyTo(
      thing, [place] { return place; }, size);
}

void ClearWay::Land(Object& thing, Object& counter, std::function<void()> count) {
  Forget(LandInSight(&thing, &counter, std::move(count)));
}

Tween ClearWay::Send(const Image& picture, const Object& to, float size) {
  Object* copy = Copy(picture);
  return ThenGone(copy, Fly(copy, to, size));
}

Tween ClearWay::Bring(const Image& picture, Vec2 from) {
  constexpr float kSmall = 0.4f;
  Object* copy = Copy(picture);
  // Read before the copy is shrunk, as this is the size it has to grow back to.
  const float size = copy->LocalScale().x;
  copy->SetLocalPosition(Sky().ToLocal({from, 0}));
  copy->SetLocalScale(kSmall * size);
  return ThenGone(copy, Fly(copy, *picture.object, size));
}

void ClearWay::Answer(Object& counter, float strength) {
  Tween& swing = counter.GetOrAdd<Swing>()->tween;
  if (!swing.Running()) swing = Tween::PunchScale(&counter, Vec3(strength), 0.4f, 2);
}

}  // namespace game
