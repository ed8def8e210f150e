/*
 * Draws the line anew in each LateUpdate, from the tip of the rod to what Bobber gives as its end.
 * While whole, it sags, colours and trembles by Bobber's strain. Break notes where and when it
 * parted, and from then on ShowHalves draws two pieces until OnEnable makes it whole again.
 */
#include "game/minigames/hub/fishing/FishingStrrng.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Terrain.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/npc/NpcModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr Color kSlack = Color::Hex(0xFFF8EA);

}  // namespace

void FishingStrrng::OnEnable() {
  Ribbon::OnEnable();
  line.width = 0.035f;
  line.color = kSlack;
  line.points.clear();
  // The second ribbon is kept for later breaks, so what it last showed has to go.
  if (otherHalf_) otherHalf_->line.points.clear();
  brokeAt_ = 0;
  isArmed_ = true;
}

void FishingStrrng::Break() {
  // Without points there is no middle to part at, so the line stays whole.
  if (line.points.empty()) return;
  if (!otherHalf_) otherHalf_ = object->Add<Ribbon>();
  otherHalf_->line = line;
  // A whole line has 13 points, so this is number 6, its middle.
  broken_ = line.points[line.points.size() / 2];
  half_ = glm::distance(broken_, line.points.back());
  brokeAt_ = Run::Get<Clock>().Time();
}

void FishingStrrng::ShowHalves(Vec3 top, Vec3 fish) {
  constexpr float kHanging = 1.8f;
  const float falling = std::min(float(Run::Get<Clock>().Time() - brokeAt_) / kFall, 1.f);
  // Squared, so that it falls faster and faster: halfway through the time it has fallen a quarter.
  const float fallen = falling * falling;
  const Vec3 loose = glm::mix(broken_, top - Vec3(0, kHanging, 0), fallen);
  // The bend starts in the middle, which makes a straight line, and ends straight below the rod.
  const Vec3 slack = glm::mix((top + loose) / 2.f, Vec3(top.x, loose.y, top.z), falling);
  line.points = FishingValues::BezierPath(8, top, loose, slack);
  const Vec3 water(broken_.x, Terrain::kSeaLevel, broken_.z), way = glm::mix(broken_, water, fallen) - fish;
  const float length = std::max(glm::length(way), 0.01f);
  // Points from the fish to the broken end but is no longer than half_, so a fish that swims off
  // drags it along.
  otherHalf_->line.points = {fish, fish + way / length * std::min(length, half_)};
}

// It reddens, and trembles before it breaks.
void FishingStrrng::ShowStrain(float strain) {
  constexpr float kTrembles = 0.7f, kFar = 0.5f, kTimes = 70;
  const Color tight = Color::Hex(0xFFB938), breaking = Color::Hex(0xF0443A);
  // A strain of 0.35 is halfway to tight, 0.85 halfway from there to breaking.
  line.color = strain < kTrembles ? Lerp(kSlack, tight, strain / kTrembles)
                                  : Lerp(tight, breaking, (strain - kTrembles) / (1 - kTrembles));
  // Still up to 0.7; at full strain it swings by 0.15 units.
  trembling_ = std::max(0.f, strain - kTrembles) * kFar * float(std::sin(Run::Get<Clock>().Time() * kTimes));
}

void FishingStrrng::LateUpdate() {
  Bobber& bobber = Run::Get<Bobber>();
  const NpcController* angler = GameManager::NPCModule().npcController;
  if (!angler || !angler->toolTop) return;
  const Object* end = bobber.LineEnd();
  const bool isHooked = end != bobber.Float();
  // The line sags while nothing pulls on it.
  const Vec3 from = angler->toolTop->Position();
  if (brokeAt_ > 0) return ShowHalves(from, end->Position());
  const Vec3 to = end->Position() + Vec3(0, isHooked ? 0 : 0.2f, 0);
  // On the hook a strain of 0.5 leaves 0.8 * 0.25 = 0.2. The curve itself hangs half as deep as
  // its middle point.
  const float strain = bobber.Strain(), slack = isHooked ? 0.8f * (1 - strain) * (1 - strain) : 1;
  // Before the points are made, as they use trembling_.
  ShowStrain(strain);
  line.points = FishingValues::BezierPath(12, from, to, (from + to) / 2.f - Vec3(0, slack + trembling_, 0));

  if (!isArmed_ || bobber.GetFishState() != FishState::Waiting ||
      !GameManager::CollectModule().IsBobberUnhook())
    return;
  // Disarmed first, so that the next frames don't tell it again; OnEnable arms it.
  isArmed_ = false;
  bobber.BobberReset(FishState::Over, 0.3f);
  bobber.ShowHideFishNpcTips("fish_failure_toast2");
}

}  // namespace game
