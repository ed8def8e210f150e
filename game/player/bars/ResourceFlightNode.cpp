#include "game/player/bars/ResourceFlightNode.h"

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/ui/Words.h"

namespace game {

VIEW(ResourceFlightNode, View)
WIDGET(FlightTrail)

namespace {

constexpr float kSize = 0.6f;

// The first of these ways on the canvas that hides least of what can be read, above all no title.
Path Clearest(const std::vector<Path>& ways, const Object& canvas) {
  constexpr int kSteps = 12;
  constexpr float kIcon = 80, kTitle = 20;
  const float size = kIcon * canvas.LocalScale().x;
  const Vec2 window = Run::Get<Canvases>().Window();
  std::vector<Rect> words, titles;
  for (const Object* other : OtherCanvases(canvas)) AddWords(*other, words), AddTitles(*other, titles);
  const auto hidden = [&](const Path& way) {
    float sum = 0;
    for (int step = 0; step <= kSteps; ++step) {
      const Vec2 at(canvas.ToWorld(way.At(float(step) / kSteps)));
      const Rect icon{at.x - size / 2, at.y - size / 2, size, size};
      const Rect seen = icon.Intersect({0, 0, window.x, window.y});
      sum += HiddenWords(icon, words) + kTitle * HiddenWords(icon, titles) + size * size -
             seen.width * seen.height;
    }
    return sum;
  };
  return *std::ranges::min_element(ways, {}, hidden);
}

}  // namespace

ResourceFlightNode* ResourceFlightNode::Create() {
  Object& canvas = Run::Get<ResourceAnimController>().NodeCanvas();
  auto* node = Run::Get<Views>().Open<ResourceFlightNode>(&canvas);
  node->object->SetActive(false);
  return node;
}

void ResourceFlightNode::Prepare(const std::string& sprite, int number, Vec2 from) {
  icon->sprite = sprite;
  amount->Set(fmt::format("+{}", number));
  object->SetLocalPosition(object->Parent()->ToLocal({from, 0}));
}

void ResourceFlightNode::Show(bool isRare) {
  if (object->ActiveSelf()) return;
  object->SetAsFirstSibling();
  object->SetActive(true);
  object->SetLocalScale(isRare ? 2.5f : 0.1f);
  if (isRare) {
    Tween::Scale(object, 1, 3, {.ease = Ease::InQuad});
  } else {
    // It hops out from under the finger, and goes on rising: those of a long harvest form a line.
    Tween::Scale(object, kSize, 0.3f, {.ease = Ease::OutBack});
    const Vec3 start = object->LocalPosition();
    std::vector<Path> ways;
    for (const float rise : {260, 180, 100, 20}) ways.push_back(Path({start, start + Vec3(0, rise, 0)}));
    Tween::Follow(object, Clearest(ways, *object->Parent()), 1, {.ease = Ease::OutSine});
  }
  stars->Burst();
}

Tween ResourceFlightNode::FlyTo(Vec2 to) {
  const Vec3 target = object->Parent()->ToLocal({to, 0});
  const Vec3 start = object->LocalPosition(), way = target - start;
  const Vec3 up = Vec3(way.y, -way.x, 0) * (way.x < 0 ? 1.f : -1.f);
  std::vector<Path> arcs;
  for (const float bend : {0.2f, 0.35f, -0.2f, 0.5f, -0.35f, 0.7f, -0.5f, -0.7f})
    arcs.push_back(Path({start, start + way / 2.f + up * bend, target}));
  const Path arc = Clearest(arcs, *object->Parent());
  return Tween::Follow(object, arc, std::clamp(arc.Length() / 2000, 0.2f, 0.7f), {.ease = Ease::InOutSine});
}

void FlightTrail::Paint(Painter& painter) {
  constexpr size_t kSparks = 14;
  constexpr float kApart = 30;  // the same at any frame rate
  const Vec2 here = object->LocalPosition(), scale = object->LocalScale();
  if (way_.empty()) way_.push_back(here);
  const Vec2 last = way_.back();
  const float length = glm::distance(last, here);
  for (float at = kApart; at <= length; at += kApart) way_.push_back(last + (here - last) * (at / length));
  if (way_.size() > kSparks) way_.erase(way_.begin(), way_.end() - kSparks);
  for (size_t i = 0; i < way_.size(); ++i) {
    const float youth = 1 - float(way_.size() - i) / (kSparks + 1), radius = 16 * youth;
    if (way_[i] != here)
      painter.Ring((way_[i] - here) / scale, radius, radius, palette::Chosen.WithAlpha(0.7f * youth));
  }
}

}  // namespace game
