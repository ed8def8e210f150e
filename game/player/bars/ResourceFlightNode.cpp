#include "game/player/bars/ResourceFlightNode.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/ui/general/ClearWay.h"

namespace game {

VIEW(ResourceFlightNode, View)
WIDGET(FlightTrail)

namespace {

constexpr float kSize = 0.8f, kSwollen = 1, kLanded = 0.55f;

}  // namespace

ResourceFlightNode* ResourceFlightNode::Create() {
  Object& canvas = Run::Get<ResourceAnimController>().NodeCanvas();
  auto* node = Run::Get<Views>().Open<ResourceFlightNode>(&canvas);
  node->object->SetActive(false);
  return node;
}

void ResourceFlightNode::Prepare(const std::string& sprite, const Gain& gain, Vec2 from, const Rect& source,
                                 bool isPicture) {
  source_ = source;
  isPicture_ = isPicture;
  gain_ = gain;
  waits_ = true;
  object->Get<FlightTrail>()->SetEnabled(false);
  icon->sprite = sprite;
  SetAmount();
  object->SetLocalPosition(object->Parent()->ToLocal({from, 0}));
  rest_ = Box::Of(object)->OnScreen();  // those that leap before it leave it room
}

bool ResourceFlightNode::Join(const Gain& more, Vec2 from) {
  constexpr float kNear = 500;
  const Vec2 way(object->Parent()->ToLocal({from, 0}) - object->LocalPosition());
  if (!waits_ || more.itemId != gain_.itemId || more.isCounted != gain_.isCounted ||
      more.target.Get() != gain_.target.Get() || glm::length(way) > kNear)
    return false;
  gain_.number += more.number;
  SetAmount();
  amount->object->SetLocalScale(1.5f);
  Tween::Scale(amount->object, 1, 0.2f);
  return true;
}

Gain ResourceFlightNode::SetOff() {
  waits_ = false;
  return gain_;
}

void ResourceFlightNode::SetAmount() { amount->Set(fmt::format("+{}", gain_.number)); }

void ResourceFlightNode::Show(bool isRare) {
  if (object->ActiveSelf()) return;
  object->SetAsFirstSibling();
  object->SetActive(true);
  swell_.Kill();
  if (isRare) {
    object->SetLocalScale(2.5f);
    swell_ = Tween::Scale(object, 1, 3, {.ease = Ease::InQuad});
  } else {
    constexpr float kSway = 30;  // degrees
    constexpr float kMoment = 0.05f;
    const Vec3 axis(0, 0, 1);
    object->SetLocalScale(kSize);
    swell_ = Tween::Scale(object, kSwollen, 1, {.ease = Ease::InOutSine});
    for (Object* part : {icon->object, amount->object}) {
      part->SetLocalScale(0.1f);
      Tween::Scale(part, 1, 0.3f, {.ease = Ease::OutBack});
    }
    icon->object->SetLocalRotation(glm::angleAxis(glm::radians(-kSway / 2), axis));
    Tween::Chain(icon->object,
                 {Tween::Turn(icon->object, kSway, axis, 0.5f, {.ease = Ease::InOutSine}),
                  Tween::Turn(icon->object, -kSway / 2, axis, 0.5f, {.ease = Ease::InOutSine})});
    // Once the window that it comes from has made room for the one below.
    Invoke(kMoment, [this] {
      if (waits_) Leap();
    });
  }
  stars->Burst();
}

void ResourceFlightNode::Leap() {
  constexpr float kFarthest = 260, kStep = 20;  // degrees between the ways
  constexpr float kSeconds = 1.2f;              // longer than the wait
  constexpr float kDrift = 0.4f;                // the part of the way that is drifted
  const Vec3 start = object->LocalPosition(), axis(0, 0, 1);
  Vec3 way(0, kFarthest, 0);
  const Vec2 size = Box::Of(object)->OnScreen().Size();
  if (source_.height > 0) {
    way.y = std::min(way.y, (source_.height + size.y) / 2 / object->Parent()->LocalScale().y);
  } else if (gain_.target) {
    way = object->Parent()->ToLocal({Box::Of(gain_.target.Get())->OnScreen().Center(), 0}) - start;
    way *= std::min(0.7f, kFarthest / std::max(glm::length(way), 1.f));
  }
  std::vector<Path> ways;
  for (const float share : {1.f, 0.85f, 0.7f, 0.55f, 0.4f, 0.25f})
    for (const float side : {0, 1, -1, 2, -2, 3, -3, 4, -4})
      ways.push_back(Path({start, start + glm::angleAxis(glm::radians(side * kStep), axis) * way * share}));
  std::vector<Rect> spared;
  if (!isPicture_) spared.push_back(source_);
  for (const auto* other : object->Parent()->GetAllInChildren<ResourceFlightNode>())
    if (other != this && other->waits_) spared.push_back(other->rest_);
  const Path leap = ClearWay::Best(*object, ways, Ease::OutQuart, spared);
  const Vec2 rest(object->Parent()->ToWorld(leap.At(1)));
  const Vec2 room = size * 1.4f;  // with its amount, once it has swollen
  rest_ = {rest.x - room.x / 2, rest.y - room.y / 2, room.x, room.y};
  const auto follow = [this, leap](const float& share) {
    object->SetLocalPosition(leap.At((1 - kDrift) * Eased(Ease::OutExpo, share) + kDrift * share));
  };
  leap_ = Tween::Value<float>(object, 0, 1, kSeconds, follow, {.ease = Ease::Linear});
}

Tween ResourceFlightNode::FlyTo(Vec2 to) {
  object->Get<FlightTrail>()->SetEnabled(true);
  leap_.Kill();
  swell_.Kill();
  return ClearWay::Fly(object, object->Parent()->ToLocal({to, 0}), kLanded);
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
