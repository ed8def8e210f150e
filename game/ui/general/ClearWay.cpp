#include "game/ui/general/ClearWay.h"

#include <cmath>

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Words.h"

namespace game {
namespace {

constexpr Ease kFlight = Ease::InOutSine;

// What lands meanwhile doesn't swing it farther.
struct Swing : Component {
  Tween tween;
};

}  // namespace

Path ClearWay::Best(const Object& thing, const std::vector<Path>& ways, Ease ease,
                    const std::vector<Rect>& spared) {
  constexpr int kSteps = 12;
  constexpr float kTitle = 20, kPicture = 0.3f, kAir = 1.2f;
  constexpr float kLost = 10;    // as it seems beyond the edge of the window
  constexpr float kDetour = 30;  // so much would be hidden for a way that is twice as long
  const Object& parent = *thing.Parent();
  const Vec2 size = Box::Of(&thing)->OnScreen().Size() * kAir, window = Run::Get<Canvases>().Window();
  std::vector<Rect> words, titles(spared), pictures;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (const Object* root : scene->Roots())
      // What takes no touches flies or points, too.
      if (const auto* canvas = root->Get<Canvas>(); canvas && canvas->takesInput)
        AddWords(*root, words), AddTitles(*root, titles), AddPictures(*root, pictures);
  // Where the thing is on each of them, and all around.
  std::vector<std::array<Rect, kSteps + 1>> flights(ways.size());
  Vec2 low(INFINITY), high(-INFINITY);
  for (size_t i = 0; i < ways.size(); ++i)
    for (int step = 0; step <= kSteps; ++step) {
      const Vec2 corner = Vec2(parent.ToWorld(ways[i].At(Eased(ease, float(step) / kSteps)))) - size / 2.f;
      flights[i][size_t(step)] = {corner.x, corner.y, size.x, size.y};
      low = glm::min(low, corner), high = glm::max(high, corner + size);
    }
  const Rect around{low.x, low.y, high.x - low.x, high.y - low.y};
  for (std::vector<Rect>* things : {&words, &titles, &pictures})
    std::erase_if(*things, [&](const Rect& thing) { return !thing.Overlaps(around); });

  size_t best = 0;
  float least = INFINITY;
  for (size_t i = 0; i < ways.size(); ++i) {
    float sum = size.x * size.y * kDetour * std::max(ways[i].Length() / ways.front().Length() - 1, 0.f);
    for (const Rect& place : flights[i]) {
      const Rect seen = place.Intersect({0, 0, window.x, window.y});
      sum += HiddenWords(place, words) + kTitle * HiddenWords(place, titles) +
             kPicture * HiddenWords(place, pictures) + kLost * (size.x * size.y - seen.width * seen.height);
    }
    sum = std::round(sum);  // what rounding errors add decides nothing
    if (sum < least) least = sum, best = i;
  }
  return ways[best];
}

Tween ClearWay::Fly(Object* thing, Vec3 to, float size) {
  constexpr float kShortest = 0.2f, kUnitsPerSecond = 2000;
  const Vec3 start = thing->LocalPosition(), way = to - start;
  const Vec3 up = Vec3(way.y, -way.x, 0) * (way.x < 0 ? 1.f : -1.f);
  std::vector<Path> arcs;
  for (const float bend : {0.2f, 0.35f, -0.2f, 0.05f, 0.5f, -0.35f, 0.7f, -0.5f, -0.7f})
    arcs.push_back(Path({start, start + way / 2.f + up * bend, to}));
  const Path arc = Best(*thing, arcs, kFlight);
  const float seconds = std::clamp(arc.Length() / kUnitsPerSecond, kShortest, kLongest);
  return Tween::Together(thing, {Tween::Follow(thing, arc, seconds, {.ease = kFlight}),
                                 Tween::Scale(thing, size, seconds, {.ease = Ease::InQuad})});
}

void ClearWay::Land(Object& thing, Object& counter, std::function<void()> count) {
  const Box &box = *Box::Of(&thing), &goal = *Box::Of(&counter);
  const Vec3 place = thing.Parent()->ToLocal({goal.OnScreen().Center(), 0});
  const auto land = [&thing, goal = Ref(&counter), count = std::move(count)] {
    thing.SetActive(false);
    if (goal) Answer(*goal);
    count();
  };
  Tween::Chain(&thing, {Fly(&thing, place, goal.Size().x / box.Size().x), Tween::Call(land)});
}

Tween ClearWay::Send(const Image& picture, Object& window, Vec2 to, float size) {
  const Box& box = picture.GetBox();
  Object* copy = Box::Create("good", &window, box.Size())->object;
  copy->Add<Image>()->sprite = picture.sprite;
  copy->SetLocalPosition(window.ToLocal({box.OnScreen().Center(), 0}));
  return Tween::Chain(copy,
                      {Fly(copy, window.ToLocal({to, 0}), size), Tween::Call([copy] { copy->Destroy(); })});
}

void ClearWay::Answer(Object& counter, float strength) {
  Tween& swing = counter.GetOrAdd<Swing>()->tween;
  if (!swing.Running()) swing = Tween::PunchScale(&counter, Vec3(strength), 0.4f, 2);
}

}  // namespace game
