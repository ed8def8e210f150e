/*
 * Moves an icon to the counter of its gain and paints what follows it. Prepare, Fly and Land are
 * called in this order, as Fly uses the place and the target that Prepare has set. The tween moves
 * only the node; the stream notes its place at each paint, and puts the followers where those
 * notes say it was a moment before.
 */
#include "game/player/bars/ResourceFlightNode.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/kit/Dice.h"
#include "game/player/bars/GainRow.h"
#include "game/ui/general/ClearWay.h"

namespace game {
VIEW(ResourceFlightNode, View)
WIDGET(FlightTrail)
WIDGET(FlightStream)

ResourceFlightNode* ResourceFlightNode::Create() {
  auto* node = Run::Get<Views>().Open<ResourceFlightNode>(&ClearWay::Sky());
  node->object->SetActive(false);
  return node;
}

void ResourceFlightNode::Prepare(const Gain& gain, Vec2 from) {
  gain_ = gain;
  object->SetActive(false);
  object->SetLocalPosition(ClearWay::Sky().ToLocal({from, 0}));
  icon->sprite = gain.sprite;
}

Tween ResourceFlightNode::Fly() {
  constexpr float kComes = 0.15f, kLanded = 0.55f;
  // Under a finger that goes on working they are smaller, and nothing follows them: they would hide the
  // basket, and the counter.
  constexpr float kOfStroke = 0.5f;
  const bool isOfStroke = Run::Get<Input>().IsTouched();
  if (isOfStroke) gain_.followers = 0;
  object->SetActive(true);
  object->SetLocalScale(isOfStroke ? kOfStroke : 1);
  icon->object->SetLocalScale(0.8f);
  Tween::Scale(icon->object, 1, kComes, {.ease = Ease::OutBack});
  GainRow::Add(gain_);
  stars->Burst();
  object->Get<FlightStream>()->Begin(icon->sprite, gain_.followers, Seconds());
  return ClearWay::Fly(object, *gain_.target, kLanded);
}

float ResourceFlightNode::Seconds() const {
  return ClearWay::Seconds(Box::Of(object)->OnScreen().Center(),
                           Box::Of(gain_.target.Get())->OnScreen().Center());
}

void ResourceFlightNode::Land() {
  gain_ = {};
  // Its opening tween would scale the icon up again. The object stays active, since the stream on
  // it still paints the followers.
  Tween::KillAll(icon->object);
  icon->object->SetLocalScale(0);
}

void FlightStream::Begin(std::string_view sprite, int followers, float seconds) {
  picture_ = Run::Get<Pictures>().Find(sprite);
  followers_ = followers;
  seconds_ = seconds;
  way_.clear();
}

// Lies between two notes: with 1.00 and 1.02, the time 1.005 gives a share of 0.25. way_ must not
// be empty, and is sorted because Paint appends to it.
FlightStream::Moment FlightStream::FirstAt(double time) const {
  const auto next = std::ranges::lower_bound(way_, time, {}, &Moment::time);
  if (next == way_.begin()) return way_.front();
  if (next == way_.end()) return way_.back();
  const Moment& last = *std::prev(next);
  const auto share = float((time - last.time) / (next->time - last.time));
  return {time, glm::mix(last.place, next->place, share), std::lerp(last.scale, next->scale, share)};
}

void FlightStream::Paint(Painter& painter) {
  const double now = Run::Get<Clock>().Time();
  const Vec2 here = object->LocalPosition(), whole = GetBox().Size();
  const float scale = object->LocalScale().x;
  way_.push_back({now, here, scale});
  Dice dice("flight");
  // The next one lies over those behind it.
  for (int i = followers_; i > 0; --i) {
    // Thrown before the check below, so that followers that aren't in the air use up their throws
    // too.
    const float aside = dice.Between(30, 90) * (i % 2 == 0 ? 1.f : -1.f), turn = dice.Around(200),
                size = dice.Between(0.7f, 0.95f);
    const double time = now - kApart * i;
    // Follower 3 is 0.18 seconds behind, so 0.63 seconds into a flight of 0.9 its share is 0.5.
    const auto share = float(time - way_[0].time) / seconds_;
    if (share <= 0 || share >= 1) continue;
    const Moment first = FirstAt(time);
    // The 0.01 keeps normalize from a vector of length 0 while the first hasn't moved.
    const Vec2 way = here - way_[0].place + Vec2(0, 0.01f), across = glm::normalize(Vec2(-way.y, way.x));
    // The sine is 0 at both ends, so the arc closes there. Places in the parent become the
    // object's own, which moves and scales.
    const Vec2 middle = (first.place + across * aside * std::sin(glm::pi<float>() * share) - here) / scale;
    const Vec2 half = whole * first.scale * size / scale / 2.f;
    const Painter::Scope keep(painter);
    painter.Transform(middle, Vec2(1), turn * (1 - share));
    painter.Picture(picture_, {middle.x - half.x, middle.y - half.y, 2 * half.x, 2 * half.y});
  }
}

void FlightTrail::Paint(Painter& painter) {
  constexpr size_t kSparks = 14;
  constexpr float kApart = 30;  // the same at any frame rate
  const Vec2 here = object->LocalPosition(), scale = object->LocalScale();
  if (way_.empty()) way_.push_back(here);
  const Vec2 last = way_.back();
  const float length = glm::distance(last, here);
  // After a step of 70, sparks lie at 30 and 60; the last 10 count towards the next.
  for (float at = kApart; at <= length; at += kApart) way_.push_back(last + (here - last) * (at / length));
  if (way_.size() > kSparks) way_.erase(way_.begin(), way_.end() - kSparks);
  for (size_t i = 0; i < way_.size(); ++i) {
    // Of 14 sparks the newest has 14/15 of the full size and strength, the oldest 1/15.
    const float youth = 1 - float(way_.size() - i) / (kSparks + 1), radius = 16 * youth;
    if (way_[i] != here)
      painter.Ring((way_[i] - here) / scale, radius, radius, palette::Chosen.WithAlpha(0.7f * youth));
  }
}

}  // namespace game
