/*
 * Keeps the numbers of fishing: the bait, the longest fish of each kind and the nibbles of a cast
 * as the server sent them. StartFishing checks the bait and asks for a cast, SetNibbles unpacks
 * the answer, and NextNibble moves hooked along the list. GoFishing copies hooked to caught, has
 * Bobber land the fish and reports it; GetFishReward then shows the dialog. The rest measures how
 * far the float and the fish are from the angler against the config, and bends curves for the
 * line.
 */
#include "game/minigames/hub/fishing/FishingValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/FishDialog.h"
#include "game/npc/NpcModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Weekday.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

const FishShowConfig& Config() {
  // The config has to be loaded before anything here asks for it, as the pointer is followed
  // without a check.
  return GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig;
}

// Along the ground.
float DistanceToNpc(const Object& object) {
  const Object* angler = GameManager::NPCModule().GetNpcObject();
  if (!angler) return 0;
  const Vec3 way = object.Position() - angler->Position();
  return glm::length(Vec2(way.x, way.z));
}

}  // namespace

// --- The server's word ---

void FishingValues::SetNibbles(const ws::StartGamePlayResp& cast) {
  nibbles.clear();
  // Four values make a nibble: fish, length, coins, bait left. An incomplete group at the end is
  // dropped, so 9 values give 2 nibbles, with passed 0 and 1. The longest length and the number of
  // kinds are those known at this moment, which is how FishDialog can tell a new kind.
  for (int i = 0; i + 3 < cast.values_size(); i += 4)
    nibbles.push_back({.fish = cast.values(i),
                       .length = cast.values(i + 1),
                       .coins = cast.values(i + 2),
                       .baitLeft = cast.values(i + 3),
                       .passed = i / 4,
                       .longest = ValueOr(longestFish, cast.values(i)),
                       .kinds = int(longestFish.size())});
  // An empty answer leaves hooked as it was, which after StartFishing is blank.
  if (!nibbles.empty()) hooked = nibbles.front();
}

void FishingValues::SetGoFishData(const Repeated<ws::CommonItemInfo>& balance) {
  for (const ws::CommonItemInfo& item : balance) {
    // One list brings both: for a fish the count is its longest length, for other items it is an
    // amount of bait.
    const bool isFish = FindRow(Config().fishInfo, &FishInfo::fishId, item.itemid());
    (isFish ? longestFish : baitDic)[item.itemid()] = item.itemcnt();
  }
  // After the loop, so that listeners find the new lengths.
  Publish(PushUpdateTask{{TaskType::FishCatch}});
}

void FishingValues::GetBaitInfo(const ws::BaitInfo& message) {
  allBaitValue = message.maxbait();
  // Stored before Bobber calls the player, so that the new amount is there to be read.
  baitDic[kBaitItemId] = message.bait();
  Run::Get<Bobber>().CallPlayer();
  BaitCountDown(message.countdowntime());
}

void FishingValues::BaitCountDown(int seconds) {
  // Set at once, so that readers needn't wait for the first tick.
  countTime = seconds;
  CountDownCenter::StartCountdownWithListener(seconds, kBaitCountDown, this,
                                              [this](int left) { countTime = left; });
}

int FishingValues::GetBaitCnt(int id) const { return ValueOr(baitDic, id); }

int FishingValues::GetBaitAtHand() const {
  const FishState state = Run::Get<Bobber>().GetFishState();
  const bool isOut = state != FishState::Ready && state != FishState::Over;
  // Bait on the hook counts as at hand until the float is out. With 4 left and 1 on the hook this
  // gives 5 while Ready, and 4 once it is cast.
  return GetDefaultBaitCnt() + (isBaited && !isOut ? GetBuckleCount() : 0);
}

// --- A cast ---

int FishingValues::GetBuckleCount() { return Config().baitInfo.front().buckleCount; }

size_t FishingValues::KindsOfFish() { return Config().fishInfo.size(); }

const FishInfo* FishingValues::KindOfToday() {
  return FindRow(Config().fishInfo, &FishInfo::day, WeekdayAt(DateUtil::NewDate()));
}

bool FishingValues::IsExpendBaitValue(int value, int id) const {
  // An id of 0 stands for the common bait. This checks and tells the player, but takes nothing
  // off.
  if (GetBaitCnt(id == 0 ? kBaitItemId : id) >= value) return true;
  Toast("not_enough_bait");
  return false;
}

bool FishingValues::StartFishing() {
  // A baited hook stays good until GoFishing clears isBaited, so asking again starts no second
  // cast.
  if (isBaited) return true;
  if (!IsExpendBaitValue(GetBuckleCount())) return false;
  isBaited = true;
  // The fish of the last cast must not be taken for one of this cast before SetNibbles fills it
  // in.
  hooked = {};
  GameManager::CollectModule().StartGameModule(GameModuleId::FishingGameId);
  return true;
}

const HookedFish* FishingValues::Next() const {
  // passed is the place of hooked in the list: with passed 0 and 3 baits left, the next is
  // nibbles[1]. The bait left must agree with the length of the list, or at() throws.
  return hooked.baitLeft > 1 ? &nibbles.at(size_t(hooked.passed) + 1) : nullptr;
}

void FishingValues::NextNibble() {
  // With no next nibble the present one stays hooked.
  if (const HookedFish* next = Next()) hooked = *next;
}

// --- A fight ---

const FishInfo* FishingValues::KindOf(int fish) {
  return FindRow(Config().fishInfo, &FishInfo::fishId, fish);
}

const FishItem& FishingValues::GetFishItem() {
  // Static, so that the reference stays valid when the table is empty; the getters below then give
  // the defaults of FishItem.
  static const FishItem kNone;
  return Config().fishItem.empty() ? kNone : Config().fishItem.front();
}
float FishingValues::GetTotalTime() { return GetFishItem().totalTime; }
float FishingValues::FloatingDistance() { return GetFishItem().floatingDistance; }
float FishingValues::GetDecouplingDistance() { return GetFishItem().decouplingDistance; }
float FishingValues::GetMedianDistance() { return GetFishItem().medianDistance; }

int FishingValues::PlaceOfFish(float distance) {
  // 0 is too far out, 1 near enough, 2 in between. With limits of 10 and 3, a distance of 12 gives
  // 0, 5 and 3 give 2, and 2.9 gives 1.
  if (distance >= GetDecouplingDistance()) return 0;
  return distance < GetMedianDistance() ? 1 : 2;
}

float FishingValues::WayToDraw() {
  const Object* bobber = Run::Get<Bobber>().Float();
  // What is left until the float is at the floating distance: 6 units away with a limit of 2 gives
  // 4, and less than 0 means it is nearer already.
  return bobber ? DistanceToNpc(*bobber) - FloatingDistance() : 0;
}

int FishingValues::IsUnhook() {
  const Object* fish = Run::Get<Bobber>().Fish();
  // Answers with the places of PlaceOfFish, not yes or no. Without a fish it is 2, neither lost
  // nor landed.
  return fish ? PlaceOfFish(DistanceToNpc(*fish)) : 2;
}

void FishingValues::GoFishing() {
  constexpr float kReported = 0.5f;  // the fish is in the air
  isBaited = false;
  // A copy, since the report below goes out half a second later and reads caught, whatever has
  // become of hooked by then.
  caught = hooked;
  Run::Get<Bobber>().LandFish(hooked.fish ? ItemArt::GetItemSprite(hooked.fish) : "");
  // Passed as parameters because the coroutine outlives the lambda; the token of catch_ lets the
  // wait be stopped.
  Forget([](FishingValues& self, std::stop_token stop) -> Task<> {
    co_await Delay(kReported, stop);
    self.GoFishingGetFish(true);
  }(*this, catch_.Token()));
}

void FishingValues::Unhook() { Run::Get<Bobber>().LoseFish(); }

void FishingValues::GoFishingGetFish(bool isSuccess) {
  // 1 reports a catch and 2 a loss, together with the place of the nibble in the cast.
  CollectModule::SendPlayEvent(GameModuleId::FishingGameId, isSuccess ? 1 : 2, caught.passed);
}

void FishingValues::GetFishReward(const std::vector<ItemConf>& rewards) {
  if (!rewards.empty()) FishDialog::ShowDialog(rewards);
}

// --- Curves ---

engine::Vec3 FishingValues::BezierPoint(engine::Vec3 start, engine::Vec3 mid, engine::Vec3 end, float t) {
  const float u = 1 - t;
  // Runs from start at 0 to end at 1. The middle point draws the curve without lying on it: at 0.5
  // the weights are 0.25, 0.5 and 0.25.
  return u * u * start + 2 * u * t * mid + t * t * end;
}

// The end comes before the middle here, the other way round than in BezierPoint. A resolution of
// 12 gives 13 points, both ends included, and it must be above 0.
std::vector<engine::Vec3> FishingValues::BezierPath(int resolution, engine::Vec3 start, engine::Vec3 end,
                                                    engine::Vec3 arcCenter) {
  std::vector<engine::Vec3> points;
  for (int i = 0; i <= resolution; ++i)
    points.push_back(BezierPoint(start, arcCenter, end, float(i) / float(resolution)));
  return points;
}

std::vector<engine::Vec3> FishingValues::CalculateCurvePath(engine::Vec3 startPoint, engine::Vec3 endPoint,
                                                            float degrees, int points) {
  const engine::Vec3 middle = (startPoint + endPoint) / 2.f, arm = startPoint - endPoint;
  std::vector<engine::Vec3> path;
  // Turns about the z axis in equal steps: 90 degrees with 9 points are steps of 10, and 10 places
  // in all.
  for (int i = 0; i <= points; ++i)
    path.push_back(middle + engine::FromEuler({0, 0, float(i) * degrees / float(points)}) * arm);
  return path;
}

}  // namespace game
