/*
 * Moves one fish from its wait near the float through the bite and the fight to the angler's arms.
 * The component's object holds the position that counts; shown_ below it adds sway and heading,
 * and carries both the dark shape, swimming_, and the model, caught_. Before the bite the tasks
 * Hunt, Approach and Retreat choose where to swim, on the line PerformFishBehavior does; both go
 * through SwimTo or SwimAside, and LateUpdate does the moving. Appear has to come first, as it
 * sets the fish, its temper and its gait. Whatever takes over the steering stops swim_ first, so
 * that two tasks don't pull at one fish.
 */
#include "game/minigames/hub/fishing/FishShadow.h"

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelView.h"
#include "game/art/land/Wanderers.h"
#include "game/config/NewConfigTable.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/shell/Vibration.h"

namespace game {
namespace {

constexpr float kInnerRadius = 1.5f, kOuterRadius = 2.5f, kRetreatDistance = 0.3f;
constexpr float kMoveSpeed = 3;  // units a second
constexpr float kReach = 0.45f;  // so near it touches the float
constexpr float kTurn = 2 * glm::pi<float>();
constexpr float kCaught = 1.1f;                           // as long as its shape in the water
constexpr Vec3 kHeld = Vec3(0, -0.3f, -0.42f) * kCaught;  // the line holds it by the mouth

float Draw(float low, float high) {
  return std::uniform_real_distribution<float>(low, high)(Run::Get<Random>());
}
// Drops the height, so that distances and headings are measured along the water.
Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }

// A shark's shape is twice a sardine's, not fifteen times.
float SizeOf(const HookedFish& fish) { return 0.6f + 0.07f * std::sqrt(float(fish.length) / 10); }

// Most fish look alike from above.
std::string ShapeOf(const HookedFish& fish) {
  // A fish with a shape of its own in the catalogue uses it; the others share one.
  const std::string own = ItemArt::GetItemSprite(fish.fish) + "_shape";
  return HasModel(own) ? own : "fish_shape";
}

}  // namespace

// Builds the nest of objects once and leaves it inactive until Appear. The ModelView of caught_
// stays without a model until Jump or Leap shows one.
FishShadow* FishShadow::Create(Object& parent, Object& buoy, Object& angler) {
  Object* object = Object::Create("Fish", &parent);
  auto* shadow = object->Add<FishShadow>();
  shadow->shown_ = Object::Create("Shown", object);
  shadow->swimming_ = Wanderers::MakeFishShadow(shadow->shown_);
  shadow->caught_ = Object::Create("Caught", shadow->shown_);
  shadow->caught_->Add<ModelView>();
  shadow->caught_->SetActive(false);
  shadow->buoy_ = &buoy;
  shadow->angler_ = &angler;
  object->SetActive(false);
  return shadow;
}

FishShadow::Gait FishShadow::GaitOf(FishTemper temper) {
  switch (temper) {
    case FishTemper::Pulls:
      return {};  // straight on
    case FishTemper::Jerks:
      return {0.2f, 1.8f};
    case FishTemper::Leaps:
      return {0.4f, 1.1f};
    case FishTemper::Dives:
      return {0.12f, 0.3f};  // drifts along
  }
  // Appear casts the temper from a number in the config, so a value outside the enum can get here;
  // such a fish swims straight on.
  return {};
}

// --- Where things are ---

Vec3 FishShadow::Buoy() const {
  const Vec3 buoy = buoy_->Position();
  return {buoy.x, object->Position().y, buoy.z};
}

// Four times the way from the angler to the landing point: a float that landed 3 units out gives a
// point 12 units out, at the fish's own height.
Vec3 FishShadow::FarPoint() const {
  const Vec3 npc = angler_->Position(), far = npc + 4.f * (Run::Get<Bobber>().LandingPoint() - npc);
  return {far.x, object->Position().y, far.z};
}

Vec3 FishShadow::NearBuoy(float inner, float outer) const {
  // The angles lie around 270 degrees, towards negative z. With 270 degrees and a radius of 2 the
  // place is (-0.3, 0, -2) from the float. Each call draws anew, so two calls give different
  // places.
  const float angle = glm::radians(Draw(260, 340)), radius = Draw(inner, outer);
  const float c = std::cos(angle), s = std::sin(angle);
  return Buoy() + Vec3(radius * c + kRetreatDistance * s, 0, radius * s + kRetreatDistance * c);
}

void FishShadow::SetAnimatSpeed(float speed) { swimming_->Get<Animator>()->speed = speed; }

void FishShadow::Face(Vec3 point) {
  const Vec3 way = Flat(point - object->Position());
  // Sets the goal alone; Turn brings the heading there. A point almost underneath gives no
  // direction, so the old goal stays. 0 degrees looks along z, 90 along x.
  if (glm::length(way) > 0.01f) goal_ = glm::degrees(std::atan2(way.x, way.z));
}

void FishShadow::Turn(float most) {
  // The remainder takes the shorter way round: from 350 to 10 degrees it turns by 20, not back by
  // 340.
  heading_ += std::clamp(std::remainder(goal_ - heading_, 360.f), -most, most);
  const float along = kTurn * gait_.times * swum_;
  // The slope of the sway that LateUpdate adds, so that the nose follows the wavy path, taken at
  // one unit a second forwards. A fish that jerks has 0.2 * 1.8 * 2 pi, about 2.26, and so swings
  // up to 66 degrees to each side.
  const float swings = glm::degrees(std::atan(gait_.sway * gait_.times * kTurn * std::cos(along)));
  shown_->SetRotation(FromEuler({0, heading_ + swings, 0}));
}

float FishShadow::CalculateTime(float speed, Vec3 startPos, Vec3 endPos) {
  return glm::length(Flat(endPos - startPos)) / speed;
}

float FishShadow::NewCalculateTime(float time, Vec3 startPos, Vec3 endPos) const {
  // With the far point 12 units from the angler and a time of 2, the speed is 3, so a way of 6
  // units takes 2 seconds.
  const float speed = glm::length(FarPoint() - angler_->Position()) * 0.5f / time;
  return glm::distance(startPos, endPos) / speed;
}

Vec3 FishShadow::CalculateArcCenter(Vec3 startPoint, Vec3 endPoint, float radius) {
  const Vec3 way = Flat(endPoint - startPoint);
  const float length = glm::length(way);
  // At right angles to the way. From (0, 0, 0) to (0, 0, 4) with a radius of 1 the centre is
  // (-0.5, 0, 2). Where both points coincide there is no side, and the check avoids a division by
  // zero.
  const Vec3 side = length > 1e-5f ? Vec3(-way.z, 0, way.x) / length : Vec3(0);
  return (startPoint + endPoint) / 2.f + side * (radius / 2);
}

// Turns the start around the centre in steps of 6 degrees: 11 points over 60 degrees, the first
// being the start itself. The end point of the arc isn't asked for, so the path need not reach it.
std::vector<Vec3> FishShadow::CalculateCurvePath(Vec3 startPoint, Vec3 arcCenter) {
  constexpr int kSteps = 10;
  constexpr float kDegrees = 6;
  std::vector<Vec3> path;
  for (int i = 0; i <= kSteps; ++i)
    path.push_back(arcCenter + FromEuler({0, kDegrees * float(i), 0}) * (startPoint - arcCenter));
  return path;
}

// --- Before the bite ---

void FishShadow::Appear(const HookedFish& fish, float behind) {
  constexpr float kRises = 0.5f, kStays = 4;
  // Clears the tasks, tweens and pose of the fish before, as the same objects are used again.
  Hide();
  fish_ = fish;
  // Counted from now, not from SetOut: a fish sent off after 3 seconds still waits for one more.
  setsOutAt_ = Run::Get<Clock>().Time() + kStays;
  hasBitten_ = false;
  object->SetActive(true);
  swimming_->SetLocalScale(0);
  const FishInfo* kind = FishingValues::KindOf(fish.fish);
  temper_ = FishTemper(kind ? kind->temper : 0);
  gait_ = GaitOf(temper_);
  swimming_->Find("Body")->Get<Drawable>()->SetMesh(
      Run::Get<ModelLibrary>().Get(ShapeOf(fish)).parts[0].mesh);
  // A length of 250 is 25 centimetres, which gives 0.6 + 0.07 * 5 = 0.95.
  Tween::Scale(swimming_, SizeOf(fish), kRises);  // out of the deep
  // This first position gives the height, which NearBuoy takes over from the object; the second
  // one gives the place beside the float.
  object->SetPosition(Run::Get<Bobber>().LandingPoint());
  object->SetPosition(NearBuoy(kInnerRadius + behind, kOuterRadius + behind));
  Face(Buoy());
  // No more than half a turn is ever needed, so 360 lets it face the float at once.
  Turn(360);
  SetAnimatSpeed(1);
}

void FishShadow::SetOut() {
  swim_.Stop();
  Forget(Hunt(swim_.Token()));
}

void FishShadow::ComeBack() {
  swim_.Stop();
  // The fish and the token are parameters, not captures: the lambda is gone once this statement
  // ends, while parameters live on in the coroutine. Hunt waits no second time if setsOutAt_ has
  // passed.
  Forget([](FishShadow& self, std::stop_token stop) -> Task<> {
    co_await self.Retreat(stop);
    co_await self.Hunt(stop);
  }(*this, swim_.Token()));
}

void FishShadow::Hide() {
  swim_.Stop();
  speed_ = 0;
  runs_ = isWild_ = false;
  // A tween left running would go on moving or scaling the parts after they are reset below.
  for (const Object* part : {object, shown_.Get(), swimming_.Get(), caught_.Get()}) Tween::KillAll(part);
  object->SetActive(false);
  hookedAt_ = 0;
  gait_ = {};
  shown_->SetLocalPosition(Vec3(0));
  shown_->SetLocalScale(1);
  swimming_->SetLocalScale(1);
  caught_->SetActive(false);
}

void FishShadow::MakeRoom() {
  constexpr float kSinks = 0.6f;
  if (!object->ActiveSelf()) return;
  swim_.Stop();
  // The retreat takes 0.3 + 10 * 0.04 = 0.7 seconds, the sinking 0.6, so Hide ends the task just
  // before its last points, when nothing can be seen any more.
  Forget(Retreat(swim_.Token()));
  Tween::Scale(swimming_, 0, kSinks, {.ease = Ease::InQuad, .onComplete = [this] { Hide(); }});
}

Task<> FishShadow::Hunt(std::stop_token stop) {
  while (Run::Get<Clock>().Time() < setsOutAt_) co_await NextFrame(stop);
  co_await Approach(stop);
  VibrationUtil::TriggerVibration(80);
  Run::Get<Bobber>().Dip();
  SetAnimatSpeed(10);
  // Set before Bobber is told, so that whoever asks HasBitten from there on gets true. It stays so
  // through ComeBack, until the next Appear.
  hasBitten_ = true;
  Run::Get<Bobber>().Mesichthys();
}

// The float may be pulled away meanwhile.
Task<> FishShadow::Approach(std::stop_token stop) {
  SetAnimatSpeed(1.5f);
  // One frame's way is added to the reach so that it stops short of the float instead of swimming
  // through it: at 0.02 seconds a frame it stops within 0.51 units.
  while (glm::distance(object->Position(), Buoy()) > kReach + kMoveSpeed * Run::Get<Clock>().FrameTime()) {
    SwimTo(Buoy(), CalculateTime(kMoveSpeed, object->Position(), Buoy()));
    co_await NextFrame(stop);
  }
  // Otherwise LateUpdate would carry it on to the last goal, the float itself.
  speed_ = 0;
}

Task<> FishShadow::Retreat(std::stop_token stop) {
  const Vec3 start =
      object->Position() + Vec3(Draw(1.2f, 1.8f) * (Draw(0, 1) > 0.5f ? 1.f : -1.f), 0, Draw(-1.8f, -1.2f));
  const Vec3 goal = NearBuoy(kInnerRadius / 2, kOuterRadius / 2);
  std::vector<Vec3> arc = CalculateCurvePath(start, CalculateArcCenter(start, goal, 1));
  // Ten points remain, at 0.04 seconds each.
  arc.pop_back();

  // Paced for 0.8 seconds but left after 0.3, so it is still on its way when the arc, which begins
  // at the same point, takes over.
  SwimTo(start, 0.8f);
  co_await Delay(0.3, stop);
  for (const Vec3 point : arc) {
    SwimTo(point, 0.04f);
    co_await Delay(0.04, stop);
  }
}

// --- On the line ---

void FishShadow::SwimTo(Vec3 point, float seconds) {
  Face(point);
  goesTo_ = point;
  // Only sets the pace and returns; SwimOn covers the way frame by frame. The lower bound keeps a
  // time of 0 from dividing by zero.
  speed_ = glm::distance(object->Position(), point) / std::max(seconds, 0.01f);
  isAside_ = false;
}

void FishShadow::SwimAside(float speed) {
  SwimTo(object->Position() + Vec3(Draw(0, 1) > 0.5f ? 1 : -1, 0, 0), 1 / speed);
  // After SwimTo, which clears it. SwimOn reads it on arrival and draws the next side, which may
  // be the same one again.
  isAside_ = true;
}

// By the clock that tightens the line, too: a tween falls behind it in late frames, and no pull would gain
// much.
void FishShadow::SwimOn(float seconds) {
  const Vec3 way = goesTo_ - object->Position();
  const float left = glm::length(way), step = speed_ * seconds;
  // The last step lands exactly on the goal. A way of 0 ends up there as well, so the division by
  // left is not reached with 0.
  if (step < left) return object->SetPosition(object->Position() + way / left * step);
  object->SetPosition(goesTo_);
  // Goes on with the current speed_, which SetSpeed may have changed since the last turn.
  if (isAside_) return SwimAside(speed_);
  speed_ = 0;
}

// Each temper at first sight, so that the hand can follow the fish.
void FishShadow::BeginRun() {
  constexpr float kDeep = 0.45f, kSinks = 0.3f;
  // Splashes belong where the fish is seen, which on the line is nearer than the object.
  const Vec3 place = shown_->Position();
  switch (temper_) {
    case FishTemper::Pulls:
      return Run::Get<Bobber>().Splash(place, 30);
    case FishTemper::Jerks:
      Run::Get<Bobber>().Splash(place, 10);
      Tween::PunchScale(swimming_, Vec3(0.3f, 0, -0.2f) * SizeOf(fish_), 0.4f);
      return;
    case FishTemper::Leaps:
      return Jump();
    case FishTemper::Dives:
      Tween::KillAll(swimming_);
      Tween::Scale(swimming_, kDeep * SizeOf(fish_), kSinks);
  }
}

void FishShadow::EndRun() {
  constexpr float kRises = 0.3f;
  // Stops a dive or a punch halfway, whatever size it has reached; the next tween brings the shape
  // back to its full size.
  Tween::KillAll(swimming_);
  Tween::Scale(swimming_, SizeOf(fish_), kRises);
}

void FishShadow::Jump() {
  constexpr float kHeight = 1.3f, kSeconds = 0.6f;
  const std::string fish = ItemArt::GetItemSprite(fish_.fish);
  // A leap that is still in the air isn't started over, and a fish without a model has nothing to
  // show.
  if (caught_->ActiveSelf() || !HasModel(fish)) return;
  Run::Get<Bobber>().Splash(shown_->Position(), 40);
  caught_->SetActive(true);
  caught_->SetLocalPosition(kHeld);
  caught_->SetLocalScale(1);
  caught_->SetLocalRotation(FromEuler({0, 90, 0}));  // its model swims to the left
  caught_->Get<ModelView>()->Show(fish);
  Tween::Jump(caught_, kHeld, kHeight, 1, kSeconds, {.onComplete = [this] {
                caught_->SetActive(false);
                Run::Get<Bobber>().Splash(shown_->Position(), 20);
              }});
}

void FishShadow::PerformFishBehavior(int behavior, float speed) {
  swim_.Stop();
  constexpr float kCalm = 1, kWild = 4;
  SetAnimatSpeed(behavior == 0 || behavior == 3 ? kCalm : kWild);
  const Vec3 here = object->Position(), npc = angler_->Position();
  const Vec3 home(npc.x, here.y, npc.z);
  // Kept from the first move of a fight, as the distance from which LateUpdate reckons how much
  // has been won. Hide and Leap reset it.
  if (hookedAt_ == 0) hookedAt_ = glm::distance(here, home);
  const bool runs = behavior == 2 || behavior == 4;
  // Acts on a change alone: from move 2 to move 4 the run goes on without a second splash or jump.
  if (std::exchange(runs_, runs) != runs) runs ? BeginRun() : EndRun();
  switch (behavior) {
    case 0:
    case 1:
      // Moves 0 and 1 both go to the angler and differ in how fast the tail beats.
      return SwimTo(home, CalculateTime(speed, here, home));
    case 2:
    case 3:
      return SwimAside(speed);
    case 4:
      return SwimTo(FarPoint(), CalculateTime(speed, here, FarPoint()));
    default:
      speed_ = 0;
  }
}

void FishShadow::LookOut(bool isWild) {
  // Calls that repeat the same state make no new splash.
  if (std::exchange(isWild_, isWild) != isWild && isWild) Run::Get<Bobber>().Splash(shown_->Position(), 50);
}

void FishShadow::LateUpdate() {
  constexpr float kNearer = 2.3f;  // at the end of a won fight: just off the beach
  constexpr float kNimble = 360;   // degrees a second
  const float seconds = Run::Get<Clock>().FrameTime();
  if (speed_ > 0) SwimOn(seconds);
  swum_ += seconds;
  // After the swimming and before the turn, as SwimTo and SwimAside set the goal to where the fish
  // is going.
  if (isWild_) Face(FarPoint());
  Turn(kNimble * seconds);
  const Vec3 right = FromEuler({0, heading_, 0}) * Vec3(1, 0, 0);
  Vec3 place = object->Position() + gait_.sway * std::sin(kTurn * gait_.times * swum_) * right;
  if (hookedAt_ > 0) {
    const Vec3 way = Flat(object->Position() - angler_->Position());
    const float left = glm::length(way), won = FishingValues::GetMedianDistance();
    // The part of the fight that is won, from 0 where it was hooked to 1 at the median distance.
    // Hooked at 8, with a median of 3 and now at 5.5, it is 0.5, and the fish is shown 1.15 units
    // nearer. The lower bound guards against a hook at or within the median distance.
    const float share = std::clamp((hookedAt_ - left) / std::max(hookedAt_ - won, 0.1f), 0.f, 1.f);
    place -= way / std::max(left, 0.1f) * share * kNearer;
  }
  shown_->SetPosition(place);
}

void FishShadow::Leap(std::string_view fish, float seconds) {
  constexpr float kHeight = 1.8f, kAlong = 90, kWriggle = 20;  // its model swims to the left
  // The flight waits this long and takes the rest, so the whole ends after the given seconds,
  // which must be more than 0.15.
  constexpr float kRises = 0.15f;
  const Vec3 arms = angler_->Position() + 0.5f * angler_->Forward() + Vec3(0, 0.9f, 0);
  swim_.Stop();
  speed_ = 0;
  Tween::KillAll(caught_);  // it may be in the air
  Tween::KillAll(swimming_);
  hookedAt_ = 0;
  gait_ = {};
  // The object moves to where the fish was seen, and then shown_ goes back to its middle. In the
  // other order the seen place would be lost and the fish would start with a jerk.
  object->SetPosition(shown_->Position());
  shown_->SetLocalPosition(Vec3(0));
  Face(arms);
  // The shape sinks into the splash, out of which the fish comes.
  Tween::Jump(object, object->Parent()->ToLocal(arms), kHeight, 1, seconds - kRises, {.delay = kRises});
  // The shape isn't shrunk in this case, so it makes the flight itself.
  if (!HasModel(fish)) return;
  Tween::Scale(swimming_, 0, kRises, {.ease = Ease::InQuad});
  caught_->SetActive(true);
  caught_->SetLocalPosition(kHeld);
  caught_->SetLocalScale(0);
  Tween::Scale(caught_, kCaught * SizeOf(fish_), kRises, {.ease = Ease::OutBack, .delay = kRises / 2});
  // Swings between 70 and 110 degrees until the tweens of caught_ are killed.
  caught_->SetLocalRotation(FromEuler({0, kAlong - kWriggle, 0}));
  Tween::Rotate(caught_, FromEuler({0, kAlong + kWriggle, 0}), 0.1f,
                {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  caught_->Get<ModelView>()->Show(fish);
}

void FishShadow::FleeInDisorder() {
  constexpr float kSeconds = 2;
  // A task still running would set its own goal again.
  swim_.Stop();
  SwimTo(FarPoint(), kSeconds);
}

}  // namespace game
