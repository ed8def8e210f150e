#include "game/ui/general/Celebration.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Skin.h"
#include "game/art/kit/Dice.h"
#include "game/rules/ItemIds.h"
#include "game/ui/UIUtil.h"

namespace game {

WIDGET(Celebration)
WIDGET(PrizeRays)
WIDGET(Stamp)

namespace {

struct Manner {
  int bursts, papers;  // papers in each burst
  float reach;         // how far the paper flies, as a part of the box
  float seconds;       // until the last paper has faded
  float neighbours;    // how far away they still cheer, in units
};
constexpr Manner kManners[] = {{1, 28, 0.35f, 1.3f, 5}, {1, 90, 0.7f, 2.2f, 12}, {3, 130, 1, 3.2f, 20}};
constexpr float kBetweenBursts = 0.3f;  // seconds

// Where on the screen something was celebrated last.
struct LastPlace {
  Vec2 place{0};
  double time = -1e9;
};

// What falls now, wherever.
struct Climax {
  Celebration::Size size{};
  double until = -1e9;
};

}  // namespace

void Celebration::Announce(News news) {
  if (news.place) Run::Get<LastPlace>() = {*news.place, Run::Get<Clock>().UnscaledTime()};
  Publish(std::move(news));
}

bool Celebration::News::Reaches(const Object& neighbour) const {
  return thing && glm::distance(thing->Position(), neighbour.Position()) < kManners[int(size)].neighbours;
}

Celebration::Size Celebration::SizeFor(const std::vector<ItemConf>& price) {
  constexpr int kMedium = 100, kLarge = 2000;  // coins
  constexpr int kOther = 50;                   // what a gem, a tool or a brick counts as
  int coins = 0;
  for (const ItemConf& cost : price) coins += cost.num * (cost.id == kCoinKey ? 1 : kOther);
  return coins < kMedium ? Size::Small : coins < kLarge ? Size::Medium : Size::Large;
}

void Celebration::Begin(Object& prize, Size size, Vec2 from) {
  constexpr float kFlight = 0.45f, kSmall = 0.4f, kTilt = 40;  // degrees: its number stays readable
  size_ = size;
  landed_ = INFINITY;
  // What else there is to celebrate comes after.
  const float seconds = kManners[int(size)].seconds;
  Run::Get<Climax>() = {size, Run::Get<Clock>().UnscaledTime() + kFlight + seconds};
  CancelInvokes();
  if (!flight_.Running()) place_ = prize.LocalPosition();
  flight_.Kill();
  prize.SetLocalScale(kSmall);
  prize.SetLocalRotation(glm::angleAxis(glm::radians(kTilt), Vec3(0, 0, 1)));
  // The window may still be on its way, too.
  const auto fly = [this, &prize, from](float way) {
    prize.SetLocalPosition(glm::mix(prize.Parent()->ToLocal({from, 0}), place_, way));
  };
  fly(0);
  flight_ = Tween::Chain(&prize,
                         {Tween::Together(&prize, {Tween::Value(&prize, 0.f, 1, kFlight, fly),
                                                   Tween::Scale(&prize, 1, kFlight, {.ease = Ease::OutBack}),
                                                   Tween::Turn(&prize, -kTilt, {0, 0, 1}, kFlight)}),
                          Tween::Call([this] {
                            Land();
                            landed_ = Run::Get<Clock>().UnscaledTime();
                          }),
                          Tween::PunchScale(&prize, Vec3(0.25f, -0.2f, 0), 0.45f, 2)});
}

bool Celebration::Begin(const News& news) {
  const auto& [size, until] = Run::Get<Climax>();
  if (news.size < size && Run::Get<Clock>().UnscaledTime() < until) return false;
  size_ = news.size;
  source_ = news.thing ? std::optional(news.thing->Position()) : std::nullopt;
  const Vec2 before = GetBox().OnScreen().Center();
  GetBox().MoveTo(news.place.value_or(Run::Get<Canvases>().Window() / 2.f));
  const Vec2 left = Vec2(object->ToLocal({before, 0})) - GetBox().Local().Center();
  for (Fall& fall : falls_) fall.place += left;
  CancelInvokes();
  if (news.after > 0)
    Invoke(news.after, [this] { Land(); });
  else
    Land();
  LateUpdate();
  return true;
}

void Celebration::LateUpdate() {
  const double now = Run::Get<Clock>().UnscaledTime();
  std::erase_if(falls_,
                [now](const Fall& fall) { return now >= fall.since + kManners[int(fall.size)].seconds; });
  if (source_ && !falls_.empty()) GetBox().MoveTo(TransformUtility::WorldToScreenPoint(*source_));
}

void Celebration::Land() {
  Burst();
  const double now = Run::Get<Clock>().UnscaledTime();
  Run::Get<Climax>() = {size_, now + kManners[int(size_)].seconds};
  falls_.push_back({size_, now, GetBox().Local().Center()});
}

Rect Celebration::Area() const {
  const Rect all = GetBox().Local();
  const float side = all.height * 0.5f * std::sqrt(kManners[int(size_)].reach);
  return {all.Center().x - side / 2, all.Center().y - side / 2, side, side};
}

void Celebration::PaintRays(Painter& painter) const {
  constexpr int kRays = 14;
  constexpr double kTurn = 4;  // seconds until a ray stands where the next one was
  const double age = Run::Get<Clock>().UnscaledTime() - landed_;
  if (age < 0) return;
  const Rect area = GetBox().Local();
  const float reach = area.height * 0.42f * Eased(Ease::OutCubic, std::min(float(age) / 0.5f, 1.f));
  const auto turned = float(std::fmod(age / kTurn, 1.0));
  // They fade towards their ends: each is drawn upright, where its disc has lost its colour at the top.
  const Fill light(palette::Chosen.WithAlpha(0), palette::Chosen);
  for (int i = 0; i < kRays; ++i) {
    const Painter::Scope keep(painter);
    painter.Transform(area.Center(), Vec2(1), -360 * (float(i) + turned) / kRays);
    painter.Ring(area.Center(), reach, reach, light, -0.25f / kRays, 0.5f / kRays);
  }
}

void Celebration::Paint(Painter& painter) {
  PaintRays(painter);
  Sparkles::Paint(painter);
  const double now = Run::Get<Clock>().UnscaledTime();
  for (const Fall& fall : falls_) PaintFall(painter, fall, float(now - fall.since));
}

void Celebration::PaintFall(Painter& painter, const Fall& fall, float elapsed) const {
  const auto [bursts, papers, reach, seconds, neighbours] = kManners[int(fall.size)];
  const Rect area = GetBox().Local();
  // As wide as a screen, also round a prize whose box is low.
  constexpr float kWide = 16 / 9.f;
  const float unit = std::max(area.height, area.width / kWide) / 2 * reach;
  // The blow of it goes out over the screen.
  constexpr float kBlow = 0.4f;  // seconds
  if (const float share = elapsed / kBlow; share < 1) {
    const float radius = unit * 0.8f * Eased(Ease::OutCubic, share);
    painter.Ring(fall.place, radius, radius * 0.14f * (1 - share),
                 palette::Chosen.WithAlpha(0.8f * (1 - share)));
  }
  Dice dice("paper");
  for (int i = 0; i < bursts * papers; ++i) {
    // The first rises in the middle, the others on both sides of it.
    const int burst = i / papers;
    const float age = elapsed - kBetweenBursts * float(burst);
    const float aside = burst == 0 ? 0 : (burst % 2 == 0 ? 0.35f : -0.35f) * kWide * unit;
    // The air slows it down soon, and from then on it flutters.
    const float angle = glm::radians(dice.Around(75)), force = dice.Between(0.35f, 1.25f);
    const float thrown = 1 - std::exp(-4 * age), sinks = unit * dice.Between(0.22f, 0.4f) * age * age;
    const float swings = dice.Between(2, 4), phase = dice.Between(0, 6), turns = dice.Between(5, 11);
    const Vec2 way = Vec2(std::sin(angle) * kWide, std::cos(angle)) * unit * force;
    const Vec2 at =
        fall.place + way * thrown + Vec2(aside + std::sin(age * swings + phase) * 18 * age, -sinks);
    const Color color =
        dice.Pick(std::array{palette::Gold, palette::Coral, palette::Choose, palette::Lilac, palette::Go});
    const Vec2 half = (0.6f + reach) * Vec2(dice.Between(5, 8), dice.Between(7, 11));
    if (age < 0) continue;

    const Painter::Scope keep(painter);
    painter.Transform(at, Vec2(1), glm::degrees(phase) + age * turns * 20);
    painter.Transform(at, Vec2(1, std::cos(age * turns + phase)));  // seen from its edge now and then
    painter.Box({at.x - half.x, at.y - half.y, 2 * half.x, 2 * half.y}, 3,
                color.WithAlpha(std::min(1.f, (seconds - elapsed) / 0.7f)));
  }
}

void Stamp::OnEnable() {
  constexpr double kJustNow = 0.8;  // seconds: the server may have been asked
  constexpr float kRaised = 2.6f, kFalls = 0.2f;
  const auto& [place, time] = Run::Get<LastPlace>();
  const Box* cell = Box::Of(object->Parent());
  if (Run::Get<Clock>().UnscaledTime() > time + kJustNow || !cell || !cell->OnScreen().Contains(place))
    return;
  object->SetLocalScale(kRaised);
  Tween::Chain(object, {Tween::Scale(object, 1, kFalls, {.ease = Ease::InCubic}),
                        Tween::PunchScale(object, Vec3(0.2f, -0.2f, 0), 0.3f, 2)});
}

void PrizeRays::OnEnable() {
  constexpr float kOpen = 0.15f;
  size_ = Size::Medium;
  Invoke(kOpen, [this] { Land(); });
}

void PrizeRays::PaintRays(Painter& painter) const {
  constexpr double kTurn = 3;  // seconds until a ray stands where the next one was
  const auto turned = float(std::fmod(Run::Get<Clock>().UnscaledTime() / kTurn, 1.0));
  Run::Get<Skin>().Draw(painter, "rays", GetBox().Local(), {.amount = turned});
}

}  // namespace game
