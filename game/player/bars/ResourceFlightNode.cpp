#include "game/player/bars/ResourceFlightNode.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/kit/Dice.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/rules/ItemIds.h"
#include "game/ui/general/ClearWay.h"

namespace game {

VIEW(ResourceFlightNode, View)
WIDGET(FlightTrail)
WIDGET(FlightStream)

namespace {

constexpr float kSize = 0.8f, kSwollen = 1, kLanded = 0.55f;
constexpr float kHop = 90;  // how high what follows hops out of its place

}  // namespace

ResourceFlightNode* ResourceFlightNode::Create() {
  Object& canvas = Run::Get<ResourceAnimController>().NodeCanvas();
  auto* node = Run::Get<Views>().Open<ResourceFlightNode>(&canvas);
  node->object->SetActive(false);
  return node;
}

void ResourceFlightNode::Prepare(const std::string& sprite, const Gain& gain, Vec2 from, const Rect& source,
                                 bool isPicture, float opens, double wait) {
  source_ = source;
  isPicture_ = isPicture;
  gain_ = gain;
  waits_ = true;
  opens_ = opens;
  leaves_ = Run::Get<Clock>().Time() + wait;
  object->Get<FlightTrail>()->SetEnabled(false);
  object->Get<FlightStream>()->Begin(sprite);
  icon->sprite = sprite;
  CountTo(gain.number);
  object->SetLocalPosition(object->Parent()->ToLocal({from, 0}));
  rest_ = Box::Of(object)->OnScreen();  // those that leap before it leave it room
}

bool ResourceFlightNode::Join(const Gain& more, Vec2 from) {
  constexpr float kNear = 500;
  const Vec2 place = object->Parent()->ToLocal({from, 0});
  if (!waits_ || more.itemId != gain_.itemId || more.target.Get() != gain_.target.Get() ||
      glm::distance(place, Vec2(object->LocalPosition())) > kNear ||
      Run::Get<Clock>().Time() + kComesOut > leaves_)
    return false;
  gain_.number += more.number;
  if (more.itemId != kExpKey)
    object->Get<FlightStream>()->Add(place, opens_);  // nothing that could lie there
  Invoke(opens_, [this, number = gain_.number] {
    CountTo(number);
    if (amount->object->LocalScale().x < 1) return;  // it still comes out, with its icon
    amount->object->SetLocalScale(1.5f);
    Tween::Scale(amount->object, 1, 0.2f);
  });
  return true;
}

Gain ResourceFlightNode::SetOff() {
  waits_ = false;
  CancelInvokes();
  CountTo(gain_.number);
  return gain_;
}

void ResourceFlightNode::CountTo(int number) { amount->Set(fmt::format("+{}", number)); }

void ResourceFlightNode::Show(float delay, bool isRare) {
  if (object->ActiveSelf()) return;
  object->SetAsFirstSibling();
  object->SetActive(true);
  swell_.Kill();
  if (isRare) {
    object->SetLocalScale(2.5f);
    swell_ = Tween::Scale(object, 1, 3, {.ease = Ease::InQuad});
  } else {
    constexpr float kSway = 30;  // degrees
    const Vec3 axis(0, 0, 1);
    object->SetLocalScale(kSize);
    swell_ = Tween::Scale(object, kSwollen, 1, {.ease = Ease::InOutSine});
    for (Object* part : {icon->object, amount->object}) {
      part->SetLocalScale(0);
      Tween::Scale(part, 1, 0.3f, {.ease = Ease::OutBack, .delay = delay});
    }
    icon->object->SetLocalRotation(glm::angleAxis(glm::radians(-kSway / 2), axis));
    Tween::Chain(icon->object,
                 {Tween::Turn(icon->object, kSway, axis, 0.5f, {.ease = Ease::InOutSine}),
                  Tween::Turn(icon->object, -kSway / 2, axis, 0.5f, {.ease = Ease::InOutSine})});
    Invoke(delay, [this] { stars->Burst(); });
    // By then the bar that it flies to has its place.
    Invoke(delay + 0.03f, [this] {
      if (waits_) Leap();
    });
  }
}

void ResourceFlightNode::Leap() {
  constexpr float kFarthest = 260, kStep = 20;  // degrees between the ways
  constexpr float kLonger = 0.05f;              // seconds than it waits: it never stands still
  constexpr float kArc = 60, kShort = 0.5f;     // over the straight way, but for a short one
  const Vec3 start = object->LocalPosition(), axis(0, 0, 1);
  Vec3 way(0, kFarthest, 0);
  const Vec2 size = Box::Of(object)->OnScreen().Size();
  std::array sides{0, 1, -1, 2, -2, 3, -3, 4, -4};  // those that are tried first are preferred
  float aside = 1;
  if (source_.height > 0) {
    // Out of a chest they leap to its sides: its name stands above it.
    const bool isChest = isPicture_ && source_.height > 1.5f * size.y;
    const float rise = (source_.height + (isChest ? -size.y : size.y)) / 2;
    aside = 1.5f;  // out of a small thing they would else lie on each other
    if (isChest) {
      aside = 0.75f * (source_.width + size.x) / rise;
      std::ranges::reverse(sides);
    }
    way.y = std::min(way.y, rise / object->Parent()->LocalScale().y);
  } else if (gain_.target) {
    way = object->Parent()->ToLocal({Box::Of(gain_.target.Get())->OnScreen().Center(), 0}) - start;
    way *= std::min(0.7f, kFarthest / std::max(glm::length(way), 1.f));
  }
  std::vector<Path> ways;
  for (const float share : {1.f, 0.85f, 0.7f, 0.55f, 0.4f, 0.25f, 1.5f, 2.f})
    for (const int side : sides) {
      const Vec3 leap =
          glm::angleAxis(glm::radians(float(side) * kStep), axis) * way * share * Vec3(aside, 1, 1);
      const Vec3 arc(0, source_.height > 0 || share < kShort ? 0 : kArc, 0);
      ways.push_back(Path({start, start + leap / 2.f + arc, start + leap}));
    }
  std::vector<Rect> spared;
  if (!isPicture_) spared.push_back(source_);
  for (const auto* other : object->Parent()->GetAllInChildren<ResourceFlightNode>())
    if (other != this && other->waits_) spared.push_back(other->rest_);
  const Path leap = ClearWay::Best(*object, ways, Ease::OutQuart, spared);
  const Vec2 end(object->Parent()->ToWorld(leap.At(1)));
  const Vec2 room = size * 1.4f;  // with its amount, once it has swollen
  rest_ = {end.x - room.x / 2, end.y - room.y / 2, room.x, room.y};
  const auto follow = [this, leap](const float& share) { object->SetLocalPosition(leap.At(share)); };
  const auto rest = float(leaves_ - Run::Get<Clock>().Time());
  leap_ = Tween::Value<float>(object, 0, 1, rest + kLonger, follow, {.ease = Ease::OutSine});
}

Tween ResourceFlightNode::FlyTo(Vec2 to) {
  object->Get<FlightTrail>()->SetEnabled(true);
  // The bar counts it. Beside those that come out meanwhile, too many numbers would be on their way.
  Tween::KillAll(amount->object);
  Tween::Scale(amount->object, 0, 0.12f);
  leap_.Kill();
  swell_.Kill();
  const Vec3 place = object->Parent()->ToLocal({to, 0});
  followers_ = object->Get<FlightStream>()->SetOff(place, std::min(gain_.number - 1, gain_.followers));
  return ClearWay::Fly(object, place, kLanded);
}

int ResourceFlightNode::Land() {
  gain_ = {};
  for (Object* part : {icon->object, amount->object}) {
    Tween::KillAll(part);
    part->SetLocalScale(0);
  }
  return followers_;
}

void FlightStream::Begin(std::string_view sprite) {
  picture_ = Run::Get<Pictures>().Find(sprite);
  pieces_.clear();
  way_.clear();
  leaves_ = INFINITY;
}

void FlightStream::Add(Vec2 from, float after) {
  if (pieces_.size() < ResourceFlightNode::kFollowers)
    pieces_.push_back({from, Run::Get<Clock>().Time() + after});
}

int FlightStream::SetOff(Vec2 to, int followers) {
  to_ = to;
  leaves_ = Run::Get<Clock>().Time();
  const size_t places = pieces_.size();
  const Vec2 first = object->LocalPosition();
  for (size_t i = 0; int(pieces_.size()) < followers; ++i)
    pieces_.push_back(places > 0 ? pieces_[i % places] : Piece{first, -INFINITY});
  return int(pieces_.size());
}

FlightStream::Moment FlightStream::FirstAt(double time) const {
  const auto next = std::ranges::lower_bound(way_, time, {}, &Moment::time);
  if (next == way_.begin()) return way_.front();
  if (next == way_.end()) return way_.back();
  const Moment& last = *std::prev(next);
  const auto share = float((time - last.time) / (next->time - last.time));
  return {time, glm::mix(last.place, next->place, share), std::lerp(last.scale, next->scale, share)};
}

void FlightStream::Paint(Painter& painter) {
  constexpr double kPop = 0.25, kHops = 0.55;  // seconds
  const double now = Run::Get<Clock>().Time();
  const Vec2 here = object->LocalPosition(), whole = GetBox().Size();
  const float scale = object->LocalScale().x;
  if (now >= leaves_) way_.push_back({now, here, scale});
  Dice dice("flight");
  // The next one lies over those behind it.
  for (size_t i = pieces_.size(); i-- > 0;) {
    const auto& [from, comes] = pieces_[i];
    const float bow = dice.Between(50, 130) * (i % 2 == 0 ? 1.f : -1.f), turn = dice.Around(300),
                size = dice.Between(0.75f, 1.15f);
    float turned = 0;
    if (now <= comes) continue;
    Vec2 place =
        from + Vec2(0, kHop * std::sin(glm::pi<float>() * float(std::min((now - comes) / kHops, 1.))));
    float grown = kSize * Eased(Ease::OutBack, float(std::min((now - comes) / kPop, 1.)));
    if (const double leaves = leaves_ + kApart * double(i + 1); now > leaves) {
      const Moment first = FirstAt(now - kApart * double(i + 1));
      const float left = glm::distance(first.place, to_) / std::max(glm::distance(way_[0].place, to_), 1.f);
      if (left < 0.01f) continue;  // it has landed
      const float aside = std::sin(glm::pi<float>() * std::min(left, 1.f));
      const Vec2 across = glm::normalize(to_ - way_[0].place + Vec2(0, 0.01f));
      place = first.place + (place - way_[0].place) * std::min(left, 1.f) +
              Vec2(-across.y, across.x) * bow * aside;
      grown = std::lerp(first.scale, grown, std::min(left, 1.f)) * std::lerp(1.f, size, aside);
      turned = turn * (1 - std::min(left, 1.f));
    }
    const Vec2 middle = (place - here) / scale, half = whole * grown / scale / 2.f;
    const Painter::Scope keep(painter);
    painter.Transform(middle, Vec2(1), turned);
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
  for (float at = kApart; at <= length; at += kApart) way_.push_back(last + (here - last) * (at / length));
  if (way_.size() > kSparks) way_.erase(way_.begin(), way_.end() - kSparks);
  for (size_t i = 0; i < way_.size(); ++i) {
    const float youth = 1 - float(way_.size() - i) / (kSparks + 1), radius = 16 * youth;
    if (way_[i] != here)
      painter.Ring((way_[i] - here) / scale, radius, radius, palette::Chosen.WithAlpha(0.7f * youth));
  }
}

}  // namespace game
