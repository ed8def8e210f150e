#include "game/player/bars/ResourceFlightNode.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/ui/general/ClearWay.h"

namespace game {

VIEW(ResourceFlightNode, View)
WIDGET(FlightTrail)

namespace {

constexpr float kSize = 0.6f;

}  // namespace

ResourceFlightNode* ResourceFlightNode::Create() {
  Object& canvas = Run::Get<ResourceAnimController>().NodeCanvas();
  auto* node = Run::Get<Views>().Open<ResourceFlightNode>(&canvas);
  node->object->SetActive(false);
  return node;
}

void ResourceFlightNode::Prepare(const std::string& sprite, int number, Vec2 from, const Rect& source) {
  source_ = source;
  icon->sprite = sprite;
  amount->Set(fmt::format("+{}", number));
  object->SetLocalPosition(object->Parent()->ToLocal({from, 0}));
}

void ResourceFlightNode::Show(bool isRare) {
  if (object->ActiveSelf()) return;
  object->SetAsFirstSibling();
  object->SetActive(true);
  if (isRare) {
    object->SetLocalScale(2.5f);
    Tween::Scale(object, 1, 3, {.ease = Ease::InQuad});
  } else {
    // It leaps out from under the finger, and off what comes in its place. Then it goes on rising: those of a
    // long harvest form a line.
    constexpr Ease kRise = Ease::OutCirc;
    const Vec3 start = object->LocalPosition();
    std::vector<Path> ways;
    for (float rise = 260; rise > 0; rise -= 20) ways.push_back(Path({start, start + Vec3(0, rise, 0)}));
    object->SetLocalScale(kSize);
    Tween::Follow(object, ClearWay::Best(*object, ways, kRise, source_), 1, {.ease = kRise});
    object->SetLocalScale(0.1f);
    Tween::Scale(object, kSize, 0.3f, {.ease = Ease::OutBack});
  }
  stars->Burst();
}

Tween ResourceFlightNode::FlyTo(Vec2 to) { return ClearWay::Fly(object, object->Parent()->ToLocal({to, 0})); }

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
