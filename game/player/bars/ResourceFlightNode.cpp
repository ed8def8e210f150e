#include "game/player/bars/ResourceFlightNode.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/player/bars/ResourceAnimController.h"

namespace game {

VIEW(ResourceFlightNode, View)
WIDGET(FlightTrail)

namespace {
constexpr float kRise = 260, kSize = 0.6f;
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
    Tween::Move(object, object->LocalPosition() + Vec3(0, kRise, 0), 1, {.ease = Ease::OutSine});
  }
  stars->Burst();
}

Tween ResourceFlightNode::FlyTo(Vec2 to) {
  const Vec3 target = object->Parent()->ToLocal({to, 0});
  const float seconds = std::clamp(glm::distance(target, object->LocalPosition()) / 2000, 0.2f, 0.7f);
  const Vec3 start = object->LocalPosition(), way = target - start;
  const Vec3 top = start + way / 2.f + Vec3(way.y, -way.x, 0) * (way.x < 0 ? 0.2f : -0.2f);
  return Tween::Follow(object, Path({start, top, target}), seconds, {.ease = Ease::InOutSine});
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
