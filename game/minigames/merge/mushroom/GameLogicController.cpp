/*
 * Runs the mushroom bed as a replay of timed events. Each growing place carries the time of its
 * next step and the bed shares one time for withering; AdvanceTo works these off in order up to
 * now, and Arm sets one timer for the earliest left, which calls Advance again. Loading uses the
 * same path silently, so time away gives the same results as time spent watching. Sweep picks a
 * path, books it with the hub and the handbook, then lets ResetMushrooms draw what comes next.
 * Changes to a place go to the hub as they happen.
 */
#include "game/minigames/merge/mushroom/GameLogicController.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/HandbookModel.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"
#include "game/scene/bubbles/BubbleStateEvent.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {
namespace {

constexpr std::string_view kCountDown = "mushrooms";

const MushRoomConfDataManager& Tables() { return Run::Get<MushRoomConfDataManager>(); }
// Takes two numbers, the end not included: GetRandomMushroomId draws an index up to a list's size
// with it.
int Draw(const std::vector<int>& range) { return Run::Get<Random>().Range(range[0], range[1]); }
// False for a kind without a row, so the -1 of an empty place is never precious.
bool IsPrecious(int kind) {
  const MushroomConf* conf = Tables().FindMushroom(kind);
  return conf && MushroomPath::IsPrecious(conf->Value);
}
void TellHints() {
  Publish(PushUpdateTask{{TaskType::MushroomRewardTask}});
  Publish(BubbleStateEvent());
}

}  // namespace

// The tables must be there, as Map() is null before that; Init and InitFirstData check it before
// they build a bed.
const MapConf& GameLogicController::Conf() const { return *Tables().Map(); }

// --- Beginning ---

void GameLogicController::Init(MushroomValues& hub) {
  hub_ = &hub;
  Run::Get<HandbookModel>().Init(hub);
  if (hub.HasSavedData() && Tables().Map()) InitBySavedData();
  Publish(MushroomsLoaded());
  TellHints();
}

void GameLogicController::InitFirstData() {
  if (HasBed() || !hub_ || !Tables().Map()) return;
  if (hub_->HasSavedData()) return InitBySavedData();  // the tables have come after it
  const int now = DateUtil::NewDate();
  RecoverEnergy();
  // What shines joins two groups, and some of the last log belong to the path over the second.
  constexpr std::string_view kKinds =
      "0000*1111"
      "222222222"
      "223333333";
  // The partition puts plain kinds in front and precious ones behind, both in the table's order,
  // and returns the precious part. A digit in the pattern counts through the plain ones and wraps
  // round: with two of them, '3' gives kinds[3 % 2], the second. A '*' gives the first precious
  // kind.
  std::vector<int> kinds = GetUnlockMushrooms();
  const auto shining = std::ranges::stable_partition(kinds, std::not_fn(IsPrecious));
  const size_t plain = kinds.size() - shining.size();
  std::vector<MushroomSavedData> records;
  for (int slot = 0; slot < Conf().ProductNumLimit; ++slot) {
    const char which = kKinds[size_t(slot)];
    const int kind = which == '*' ? shining.front() : kinds[size_t(which - '0') % plain];
    mushrooms_.push_back({kind, slot, MushroomState::Maturity, now});
    maturityQueue_.push_back(slot);
    records.push_back(mushrooms_.back().ToSaveData());
  }
  hub_->UpdateMushroomData(records);
  RestartCountDown(now);
  Arm();
  Publish(MushroomsLoaded());
}

void GameLogicController::InitBySavedData() {
  const int now = DateUtil::NewDate();
  mushrooms_.clear();
  maturityQueue_.clear();
  // Comes before the replay: the energy now ends after the present, so nothing that was due in the
  // meantime finds it gone.
  RecoverEnergy();
  int latest = 0;
  for (int slot = 0; slot < Conf().ProductNumLimit; ++slot) {
    const auto saved = hub_->mushroomSavedDataDic.find(slot);
    // A place without a record starts with a grown mushroom; its -1 has no row in the tables, so a
    // kind is drawn for it below.
    MushroomModel& mushroom = mushrooms_.emplace_back(MushroomModel{-1, slot, MushroomState::Maturity, now});
    if (saved != hub_->mushroomSavedDataDic.end()) {
      const MushroomSavedData& data = saved->second;
      mushroom.Id = data.MushroomId;
      // Saved numbers are brought into range first: an unknown state becomes the nearest one, and
      // a time in the future becomes now.
      mushroom.mushroomState = MushroomState(std::clamp(data.MushroomState, 0, int(MushroomState::Withered)));
      mushroom.lastStateChangeTimeStamp = std::clamp(data.LastStateChangeTimeStamp, 0, now);
    }
    if (!Tables().FindMushroom(mushroom.Id)) mushroom.Id = GetRandomMushroomId(slot);
    // Due times aren't saved. A new one is drawn from the last change, and when it has already
    // passed, AdvanceTo makes up for it.
    if (mushroom.IsGrowing()) mushroom.due = DrawDue(mushroom, mushroom.lastStateChangeTimeStamp);
    if (mushroom.mushroomState == MushroomState::Maturity) maturityQueue_.push_back(slot);
    latest = std::max(latest, mushroom.lastStateChangeTimeStamp);
  }
  // The oldest come first, as they wither first. Those of the same age stay in the order of their
  // places.
  std::ranges::stable_sort(maturityQueue_, {},
                           [&](int slot) { return mushrooms_[size_t(slot)].lastStateChangeTimeStamp; });
  // Counts from the last change in the bed, which may be long ago, so that several can wither in
  // the replay that follows.
  RestartCountDown(latest);
  AdvanceTo(now, false);
  Arm();
}

// --- Growing ---

void GameLogicController::Advance() {
  if (!HasBed()) return;
  AdvanceTo(DateUtil::NewDate(), true);
  Arm();
}

// Everything in the order in which it happens: what grows keeps the others from withering.
void GameLogicController::AdvanceTo(int now, bool isLive) {
  // Each round handles the one earliest event, as it may change what comes next. Growth wins a
  // tie: when a seedling is due at 100 and so is the withering, it grows first and the countdown
  // starts again from 100, so nothing withers then. The loop ends because each event uses up its
  // time or moves it on.
  for (;;) {
    MushroomModel* next = nullptr;
    for (MushroomModel& mushroom : mushrooms_)
      if (IsCanReward() && mushroom.IsGrowing() && mushroom.due <= now && (!next || mushroom.due < next->due))
        next = &mushroom;
    const bool isWithering = witherAt_ != 0 && witherAt_ <= now;
    if (next && (!isWithering || next->due <= witherAt_))
      Grow(*next, now, isLive);
    else if (isWithering)
      Wither(now, isLive);
    else
      return;
  }
}

void GameLogicController::Grow(MushroomModel& mushroom, int now, bool isLive) {
  // Works with the time at which it was due, not with now, so that whatever follows is dated as if
  // somebody had been watching.
  const int time = mushroom.due;
  if (time >= energyEnd_) {
    // The flag lets this be logged once; RecoverEnergy and ResetEnergyFlag set it again.
    if (std::exchange(logsWhenEmpty_, false)) LogInfo("能量耗尽！！");
    mushroom.due = DrawDue(mushroom, now);  // without energy it waits as long again
    return;
  }
  mushroom.ChangeState(time);
  const bool isGrown = mushroom.mushroomState == MushroomState::Maturity;
  if (isGrown) {
    maturityQueue_.push_back(mushroom.SlotId);
    // A newly grown mushroom gives the whole bed a full period before the next one withers.
    RestartCountDown(time);
  } else {
    // Drawn from the due time, so a long absence can take a place through both steps: empty at
    // 1000 with draws of 60 and 300 and a humidifier rate of 0, it sprouts at 1060 and is grown at
    // 1360.
    mushroom.due = DrawDue(mushroom, time);
  }
  // Stands before the check for isLive, since the hub has to learn of replayed changes, too.
  // Events and log lines are left out of a replay.
  Report(mushroom);
  if (!isLive) return;
  LogInfo("蘑菇{}从{}切换到{}状态！！", mushroom.SlotId, isGrown ? "Seedling" : "UnExist",
          isGrown ? "成熟" : "幼苗");
  if (!isGrown) return Publish(MushroomBorn{mushroom.SlotId});
  Publish(MushroomGrowth{mushroom.SlotId});
  TellHints();
}

void GameLogicController::Wither(int now, bool isLive) {
  // Stops the countdown while anything grows; RestartCountDown sets it going again.
  if (IsGrowing() || maturityQueue_.empty()) {
    witherAt_ = 0;  // until something is grown
    return;
  }
  const int time = witherAt_, period = Conf().WitheredTimeConst;
  if (maturityQueue_.size() <= kWitheredMinCount) {
    // Nothing withers at this size, but the countdown keeps its rhythm and skips what has passed.
    // With a time of 1000, a period of 60 and now at 1130, it moves on by (130 / 60 + 1) * 60 =
    // 180 to 1180.
    witherAt_ += ((now - time) / period + 1) * period;
    return;
  }
  // Moves on from the time that was due, not from now, so that a replay can let several wither:
  // from 1000 with a period of 60, by 1130 they go at 1000, 1060 and 1120, as long as more than
  // three are left.
  witherAt_ += period;
  MushroomModel& mushroom = mushrooms_[size_t(maturityQueue_.front())];
  maturityQueue_.erase(maturityQueue_.begin());
  mushroom.ChangeState(time);
  Report(mushroom);
  if (!isLive) return;
  LogInfo("蘑菇{}从{}切换到枯萎状态！！", mushroom.SlotId, "Maturity");
  Publish(MushroomWithered{mushroom.SlotId});
}

// The hub's countdown and the one here start together. A time in the past is fine if AdvanceTo
// runs afterwards.
void GameLogicController::RestartCountDown(int from) {
  hub_->UpdateWiltCountdown();
  witherAt_ = from + Conf().WitheredTimeConst;
}

void GameLogicController::Report(const MushroomModel& mushroom) {
  hub_->UpdateMushroomData(mushroom.SlotId, mushroom.ToSaveData());
}

// One timer for the whole bed: it rings when the next thing is due.
void GameLogicController::Arm() {
  // INT32_MAX stands for nothing due. What grows counts only while there are picks left: AdvanceTo
  // passes it over otherwise, and a due time that has gone by would make the timer ring at once,
  // again and again.
  int next = witherAt_ != 0 ? witherAt_ : INT32_MAX;
  for (const MushroomModel& mushroom : mushrooms_)
    if (mushroom.IsGrowing() && IsCanReward()) next = std::min(next, mushroom.due);
  if (next == INT32_MAX) return CountDownCenter::StopCountdown(kCountDown);
  CountDownCenter::StartCountdownWithListener(next - DateUtil::NewDate(), kCountDown, this, [this](int left) {
    if (left <= 0) Advance();
  });
}

// --- Harvesting ---

std::vector<MushroomPath::Step> GameLogicController::StepsOf(const std::vector<int>& path) const {
  std::vector<MushroomPath::Step> steps;
  for (const int slot : path) {
    // Throws for a place outside the bed, and the kind needs a row in the tables. CanGoOn looks
    // the place up before it comes here.
    const int kind = mushrooms_.at(size_t(slot)).Id;
    steps.push_back({slot, kind, Tables().FindMushroom(kind)->Value});
  }
  return steps;
}

bool GameLogicController::CanGoOn(const std::vector<int>& path, int slot) const {
  const MushroomModel* next = GetMushroomModelBySlotId(slot);
  // The path may not be longer than the picks left today: with 5 left, a path of 5 takes no sixth.
  // No place comes twice.
  if (!next || !next->CanHarvest() || std::ssize(path) >= GetPicksLeft() ||
      std::ranges::count(path, slot) > 0)
    return false;
  // Only the last place matters for the next step; a path may begin at any place that passes the
  // checks above.
  return path.empty() || MushroomPath::GoesOn(StepsOf({path.back()}).front(), StepsOf({slot}).front());
}

void GameLogicController::Sweep(const std::vector<int>& path) {
  std::vector<int> picked;
  // Keeps the part before the first place that doesn't fit and drops the rest, even if later
  // places would fit: 4, 5, 5, 6 becomes at most 4, 5.
  for (const int slot : path) {
    if (!CanGoOn(picked, slot)) break;
    picked.push_back(slot);
  }
  if (picked.empty()) return;
  const int now = DateUtil::NewDate();
  // Taken before ResetMushrooms, which overwrites the kinds that were picked.
  const std::vector<MushroomPath::Step> steps = StepsOf(picked);
  const int gold = hub_->AddSweep(steps);
  // The handbook counts before the places are filled again, so that a kind unlocked by this very
  // path can already be drawn for them.
  for (const MushroomPath::Step& step : steps) Run::Get<HandbookModel>().OnCollectMushroom(step.kind);
  ResetMushrooms(picked, now);
  RestartCountDown(now);
  Arm();
  Run::Get<ItemManager>().AddItem(gold);  // whoever hears of it reads the rest, too
  for (int place = 0; const MushroomPath::Step& step : steps) {
    Publish(MushroomHarvested{step.place, place, MushroomPath::GoldAt(place, step.value)});
    ++place;
  }
  TellHints();
}

void GameLogicController::ResetMushrooms(const std::vector<int>& slots, int now) {
  // Empties all the places before any is drawn for. Otherwise a picked mushroom that is still
  // listed could pass its kind on to a neighbour, or keep a new kind from coming because it seems
  // to stand there.
  for (const int slot : slots) {
    std::erase(maturityQueue_, slot);
    mushrooms_[size_t(slot)] = {-1, slot, MushroomState::UnExist, now};
  }
  for (const int slot : slots) {
    MushroomModel& mushroom = mushrooms_[size_t(slot)];
    // The kind is settled while the place is still empty. Places later in the list can take after
    // those drawn before them.
    mushroom.Id = GetRandomMushroomId(slot);
    mushroom.due = DrawDue(mushroom, now);
    Report(mushroom);
  }
}

void GameLogicController::RecoverEnergy() {
  LogInfo("能量补充！！");
  lastFillEnergyTimeStamp_ = DateUtil::NewDate();
  // Due times stay as they are: one that found the energy gone goes on when the time drawn for it
  // then comes.
  energyEnd_ = lastFillEnergyTimeStamp_ + kEnergySeconds;
  logsWhenEmpty_ = true;
}

void GameLogicController::StartGrowth() {
  for (MushroomModel& mushroom : mushrooms_)
    if (mushroom.mushroomState == MushroomState::UnExist)
      mushroom.due = DrawDue(mushroom, DateUtil::NewDate());
  Arm();
}

// --- Chance ---

// When a growing one goes on: the humidifier makes seedlings faster.
int GameLogicController::DrawDue(const MushroomModel& mushroom, int from) const {
  // The humidifier has no say in when an empty place sprouts.
  if (mushroom.mushroomState == MushroomState::UnExist) return from + Draw(Conf().CDRange);
  // The rate is the part by which growth is held up: a draw of 300 seconds at 0.25 takes 300 /
  // 0.75 = 400. The rate must stay below 1.
  const float rate = 1 - Run::Get<EquipmentManager>().GetHumidifierRate();
  return from + int(float(Draw(Conf().GrowthRange)) / rate);
}

std::vector<int> GameLogicController::GetUnlockMushrooms() const {
  const HandbookModel& handbook = Run::Get<HandbookModel>();
  std::vector<int> kinds;
  for (const int kind : Conf().Mushrooms) {
    // The withered kind needs no row among the unlocks, so at() could throw for it; leaving it out
    // here also keeps it from being drawn.
    if (kind == kWitheredMushroom) continue;
    if (handbook.GetMissingNum(Tables().UnlockConfs.at(kind)) <= 0) kinds.push_back(kind);
  }
  return kinds;
}

int GameLogicController::WeightOf(int kind, std::pair<int, int> light) {
  const int weight = Tables().FindMushroom(kind)->RefreshWeight;
  // Takes the second number off weights above the first, and stops at 0. With a light of {50, 20},
  // a weight of 60 becomes 40, while 50 stays 50.
  return weight > light.first ? std::max(0, weight - light.second) : weight;
}

int GameLogicController::PreciousOneIn(std::pair<int, int> light) const {
  int all = 0, precious = 0;
  for (const int kind : GetUnlockMushrooms()) {
    all += WeightOf(kind, light);
    if (IsPrecious(kind)) precious += WeightOf(kind, light);
  }
  // The total weight over the precious weight: 200 to 8 gives 25. Without a precious kind it
  // divides by 1 instead of 0 and returns the total.
  return int(std::lround(double(all) / std::max(precious, 1)));
}

int GameLogicController::GetRandomMushroomId(int slot) const {
  const std::vector<int> kinds = GetUnlockMushrooms();
  // Whoever has picked enough for a new kind sees it come.
  for (const int kind : kinds)
    if (!Run::Get<HandbookModel>().CheckHasCollectedByMushroomId(kind) &&
        std::ranges::count(mushrooms_, kind, &MushroomModel::Id) == 0)
      return kind;
  const auto& equipment = Run::Get<EquipmentManager>();
  const std::pair<int, int> light = equipment.GetLightEffectDic();
  std::vector<int> weights;
  for (const int kind : kinds) weights.push_back(WeightOf(kind, light));
  // Also true when no kind is unlocked, as both numbers are 0 then. Weighted is left with at least
  // one weight to choose from.
  if (std::ranges::count(weights, 0) == std::ssize(weights)) return -1;
  const int kind = kinds[size_t(Run::Get<Random>().Weighted(weights))];
  // The draw is 0 to 99, so a 30 lets 30 in 100 plain seedlings look to their neighbours. A
  // precious draw stands, which keeps its odds at those of the weights.
  if (IsPrecious(kind) || Draw({0, 100}) >= equipment.EffectAt(EquipmentType::Humidifier).second) return kind;
  std::vector<int> neighbours;
  for (const MushroomModel& other : mushrooms_)
    if (MushroomPath::AreBeside(slot, other.SlotId) && std::ranges::count(kinds, other.Id) > 0 &&
        !IsPrecious(other.Id))
      neighbours.push_back(other.Id);
  // A kind is listed once for each neighbour that has it, so two of a kind are twice as likely as
  // one of another. Without a fitting neighbour the first draw counts.
  return neighbours.empty() ? kind : neighbours[size_t(Draw({0, int(neighbours.size())}))];
}

// --- Questions ---

const MushroomModel* GameLogicController::GetMushroomModelBySlotId(int slot) const {
  return slot >= 0 && slot < std::ssize(mushrooms_) ? &mushrooms_[size_t(slot)] : nullptr;
}

std::map<int, MushroomSavedData> GameLogicController::GetSaveDataDic() const {
  std::map<int, MushroomSavedData> records;
  for (const MushroomModel& mushroom : mushrooms_) records[mushroom.SlotId] = mushroom.ToSaveData();
  return records;
}

bool GameLogicController::IsGrowing() const {
  return std::ranges::any_of(mushrooms_, &MushroomModel::IsGrowing);
}

bool GameLogicController::IsNewKindGrowing() const {
  return std::ranges::any_of(mushrooms_, [](const MushroomModel& mushroom) {
    // Empty places count as well, since their next kind is already drawn.
    return mushroom.IsGrowing() && !Run::Get<HandbookModel>().CheckHasCollectedByMushroomId(mushroom.Id);
  });
}

bool GameLogicController::IsHaveMaturity() const {
  return std::ranges::count(mushrooms_, MushroomState::Maturity, &MushroomModel::mushroomState) > 0;
}

bool GameLogicController::IsAllWither() const {
  const auto withered =
      std::ranges::count(mushrooms_, MushroomState::Withered, &MushroomModel::mushroomState);
  // Places that are empty or have a seedling count as not withered: 10 places with 7 withered give
  // 3, which is true.
  return std::ssize(mushrooms_) - withered <= kWitheredMinCount;
}

int GameLogicController::GetWitheredMushroomNum() const {
  return std::ranges::count(mushrooms_, MushroomState::Withered, &MushroomModel::mushroomState) > 0;
}

// The hub's count may pass the limit; cut off here, it keeps GetPicksLeft from going below 0.
int GameLogicController::GetRewardedToday() const { return std::min(hub_->rewardCount, GetRewardLimit()); }

bool GameLogicController::GetIsHarvestByByIndex(int start, int count) const {
  if (start < 0 || start + count > std::ssize(mushrooms_)) return true;
  return std::ranges::none_of(
      mushrooms_.begin() + start, mushrooms_.begin() + start + count,
      [](const MushroomModel& mushroom) { return mushroom.mushroomState == MushroomState::Maturity; });
}

float GameLogicController::GetEnergyRemainedTime() const {
  // Counts from the last filling and not from energyEnd_, so ResetEnergyFlag doesn't change it.
  return float(std::max(lastFillEnergyTimeStamp_ + kEnergySeconds - DateUtil::NewDate(), 0));
}

int GameLogicController::GetTimeToNext() const {
  // Starting from the end of the energy leaves out seedlings due at or after it; if none is
  // earlier, the answer is -1. One that is overdue gives 0.
  int next = energyEnd_;
  for (const MushroomModel& mushroom : mushrooms_)
    if (mushroom.mushroomState == MushroomState::Seedling) next = std::min(next, mushroom.due);
  return next < energyEnd_ ? std::max(next - DateUtil::NewDate(), 0) : -1;
}

int GameLogicController::GetCountDownTime() const {
  // While the countdown rests, it shows the full period that it would start with.
  return witherAt_ == 0 ? Conf().WitheredTimeConst : std::max(0, witherAt_ - DateUtil::NewDate());
}

}  // namespace game
