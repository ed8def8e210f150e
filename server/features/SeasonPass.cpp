/*
 * Runs the season pass: deeds fill tasks, claimed tasks give points, and points open levels on a
 * free and a paid track, then boxes beyond the last level. Progress, claims and the premium mark
 * are in the player's SeasonPass, while the points are a counted item of their own, so both must
 * be cleared when a season ends. The change of day closes tasks, and at a new season it first
 * sends by letter what was reached and not claimed. Late claims are then met from that letter.
 * After most changes TellPass sends the whole state again.
 */
#include "server/features/SeasonPass.h"

#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConf.h"
#include "game/config/records/ItemConfig.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Calendar.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Buffs.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/Presence.h"
#include "server/features/Rewards.h"
#include "server/features/Tasks.h"

namespace server {
namespace {

using game::kGoldenPassScoreKey, game::NetWorkErrorCode;

constexpr int kDailyTurns = 3;
constexpr int kDailyTask = 1, kChallengeTask = 2;  // as the game names them in its claims
constexpr int kPaidTrack = 1;
constexpr int kGemsForSecondPass = 30;
// One name does for all boxes, since they hold the same.
constexpr const char* kClaimOfBox = "pass box";

struct PassLevel {
  static constexpr auto kSheet = "pass_levels";
  // Points are the total needed since the season began, not the step from the level before. The
  // last row has to need the most, as BoxesWaiting counts from it.
  int level = 0, points = 0;
  std::vector<ItemConf> free, paid;
  FIELDS(level, points, free, paid)
};

// What each so many points beyond the last level bring.
struct FindBox {
  static constexpr auto kSheet = "pass_box";
  // Only the first row of this sheet is used.
  int points = 0;
  std::vector<ItemConf> rewards;
  FIELDS(points, rewards)
};

int Points(Player& player) { return CountItem(player, kGoldenPassScoreKey); }
bool Holds(const std::vector<int>& list, int number) { return std::ranges::count(list, number) > 0; }
// A task without an entry has no progress yet; looking it up this way adds none.
int ProgressOf(const SeasonPass& pass, int task) {
  return pass.progress.contains(task) ? pass.progress.at(task) : 0;
}
// The goal is taken at the level kept in the pass, which is set when a season begins, so levels
// gained since then don't move it.
bool IsDone(const SeasonPass& pass, const PassTask& task) {
  return ProgressOf(pass, task.id) >= GoalFor(pass.level, task.goal).count;
}

// --- What the game is told ---

void DescribePassTask(const SeasonPass& pass, const PassTask& task, ws::TaskCommonInfo& info) {
  const int progress = ProgressOf(pass, task.id);
  info.set_modeltype(task.IsDaily() ? kDailyTask : kChallengeTask);
  info.set_taskid(task.id);
  *info.add_taskcondinfo() = ConditionOf(task.type, GoalFor(pass.level, task.goal), progress);
  *info.add_taskrewardlist() = ws::ItemInfo({.itemid = kGoldenPassScoreKey, .itemnum = task.points});
  // Claimed is asked first, because a claimed task is still done.
  info.mutable_taskinfo()->set_medaltaskstatus(Holds(pass.claimedTasks, task.id) ? ws::Status_AlGet
                                               : IsDone(pass, task)              ? ws::Status_CanGet
                                                                                 : ws::Status_NotGet);
}

void DescribeSeason(Player& player, ws::BpInfo& season) {
  season.set_id(kSeasons.Current());
  season.set_starttime(kSeasons.Start(season.id()));
  season.set_endtime(kSeasons.End(season.id()));
  ws::BpDetail& detail = *season.mutable_detail();
  detail.mutable_chestconfig()->set_score(Rows<FindBox>().at(0).points);
  // Shown at the player's present worth, as GiveRewards reckons it when the reward is given.
  game::WriteItems(WorthFor(player, Rows<FindBox>().at(0).rewards),
                   *detail.mutable_chestconfig()->mutable_rewards());
  for (const PassLevel& level : Rows<PassLevel>()) {
    ws::BpRewardConfig& row = *detail.add_rewardconfig();
    row.set_index(level.level);
    row.set_needpoints(level.points);
    game::WriteItems(WorthFor(player, level.free), *row.mutable_freerewardlist());
    game::WriteItems(WorthFor(player, level.paid), *row.mutable_paidrewardlist());
  }
  for (const PassTask& task : Rows<PassTask>()) {
    // Daily tasks travel in TellPass with their progress; here go the challenges, those not yet
    // released included, with the day of their release.
    if (task.IsDaily()) continue;
    ws::BpChallengeTaskConfig& row = *detail.add_challengetask();
    row.set_index(task.id);
    row.set_type(task.type);
    row.set_releasetime(task.release);
    row.set_rewardpoints(task.points);
    const Deed goal = GoalFor(player.Get<SeasonPass>().level, task.goal);
    game::WriteItems(std::vector<ItemConf>{{goal.what, goal.count}}, *row.mutable_needlist());
  }
}

void TellPass(Player& player) {
  if (!player.IsOnline()) return;
  const SeasonPass& pass = player.Get<SeasonPass>();
  ws::BpPushInfo info({.isbuy = pass.isPremium,
                       .bpscore = Points(player),
                       .dailyrefreshtime = kDays.End(kDays.Current()),
                       .bpid = kSeasons.Current()});
  info.mutable_commonrewards()->Add(pass.freeClaims.begin(), pass.freeClaims.end());
  info.mutable_goldrewards()->Add(pass.paidClaims.begin(), pass.paidClaims.end());
  for (const PassTask& task : Rows<PassTask>()) {
    auto& tasks = task.IsDaily() ? *info.mutable_dailytaskinfos() : *info.mutable_challengetaskinfos();
    // The entry is made only for open tasks: indexing the map for a closed one would already add
    // an empty task to the message.
    if (task.IsOpen()) DescribePassTask(pass, task, tasks[task.id]);
  }
  DescribeSeason(player, *info.mutable_bpconfig());
  player.Push("game.bp.info", info);
}

// --- Tasks ---

void CountForPass(Player& player, DeedList deeds) {
  if (!HasPassed(player, Gate::GoldenPassModule)) return;
  ws::PushChangeTaskInfo changes;
  for (const PassTask& task : Rows<PassTask>()) {
    const Deed goal = GoalFor(player.Get<SeasonPass>().level, task.goal);
    // Counts no further than the goal: with a goal of 10 and 8 done, 5 more deeds add 2. A full
    // task gives 0 and is passed over below.
    const int done =
        std::min(CountDeeds(deeds, goal), goal.count - ProgressOf(player.Get<SeasonPass>(), task.id));
    if (done <= 0 || !task.IsOpen()) continue;
    player.Edit<SeasonPass>().progress[task.id] += done;
    DescribePassTask(player.Get<SeasonPass>(), task, *changes.add_taskinfos());
  }
  // Changes of several tasks go out in one push, and deeds that concern no open task send nothing.
  if (changes.taskinfos_size() > 0) player.Push("game.change.task.info", changes);
}

// An unknown task counts as not done and is refused. The checks run from the mildest case on: an
// unfinished daily task and a repeated claim are answered with the present state, and neither
// gives points.
void ClaimPassTask(Player& player, const ws::GetBPScoreReq& request) {
  const PassTask* task = game::FindRow(Rows<PassTask>(), &PassTask::id, request.bptaskid());
  SeasonPass& pass = player.Edit<SeasonPass>();
  const bool isDone = task && IsDone(pass, *task);
  // At midnight, or after a cut line, the game may still be at yesterday's tasks: it hears of the new ones.
  if (task && task->IsDaily() && !isDone) return TellPass(player);
  if (!isDone) throw Refusal{NetWorkErrorCode::StateError, "no points wait there"};
  // On a slow line the game hears of one task before this one has arrived, and asks again.
  if (Holds(pass.claimedTasks, task->id)) return TellPass(player);
  pass.claimedTasks.push_back(task->id);
  GiveItems(player, {{kGoldenPassScoreKey, task->points}});
  // Told last, so that the message has both the claim and the new points.
  TellPass(player);
}

// --- Rewards ---

// What the player has picked out of a chest; any other reward is itself.
std::vector<ItemConf> Picked(ItemConf reward, const ws::GetBPRewardReq& request) {
  const auto* chest =
      game::FindRow(Data().items.chestConfig.optionalChest, &game::OptionalChest::chestId, reward.id);
  if (!chest) return {reward};
  // A set drops repeated places, so picking 1 and 1 where two are due makes one pick and is
  // refused, instead of giving the same thing twice.
  const std::set<int> places(request.selectindex().begin(), request.selectindex().end());
  if (std::ssize(places) != chest->selectCount)
    throw Refusal{NetWorkErrorCode::ParamError, "too many or too few are picked"};
  std::vector<ItemConf> picked;
  for (const int place : places) {
    if (place < 0 || place >= std::ssize(chest->rewards))
      throw Refusal{NetWorkErrorCode::ParamError, "that isn't in the chest"};
    picked.push_back(chest->rewards[size_t(place)]);
  }
  return picked;
}

// With the first things that a chest offers in the place of each chest to choose from.
std::vector<ItemConf> FirstPicks(const std::vector<ItemConf>& rewards) {
  std::vector<ItemConf> picks;
  for (const ItemConf& reward : rewards) {
    const auto* chest =
        game::FindRow(Data().items.chestConfig.optionalChest, &game::OptionalChest::chestId, reward.id);
    // Nobody is there to choose when a season closes, so the first selectCount entries stand in
    // for the picks.
    if (chest)
      picks.insert(picks.end(), chest->rewards.begin(), chest->rewards.begin() + chest->selectCount);
    else
      picks.push_back(reward);
  }
  return picks;
}

// What the game claims, as its letter knows it.
std::string ClaimOf(const PassLevel& level, bool isPaid) {
  // This text ties a claim to its letter: GiveLeftBehind writes it and ClaimLevel looks for it,
  // for example "pass 12 paid". With another wording, letters already sent would no longer match.
  return fmt::format("pass {} {}", level.level, isPaid ? "paid" : "free");
}

// Claims a level in one of two ways. In time, the points suffice, the track is open to the player
// and the level isn't claimed yet: it is marked and given. Otherwise the claim is sought in the
// letter of a season that is over, and the goods come from there.
void ClaimLevel(Player& player, const ws::GetBPRewardReq& request) {
  const PassLevel* level = game::FindRow(Rows<PassLevel>(), &PassLevel::level, request.bprewardid());
  if (!level) throw Refusal{NetWorkErrorCode::ParamError, "there is no such level"};
  const bool isPaid = request.bprewardtype() == kPaidTrack;
  const std::vector<ItemConf>& rewards = isPaid ? level->paid : level->free;
  SeasonPass& pass = player.Edit<SeasonPass>();
  std::vector<int>& claims = isPaid ? pass.paidClaims : pass.freeClaims;
  const bool isInTime =
      Points(player) >= level->points && !Holds(claims, level->level) && (!isPaid || pass.isPremium);
  if (isInTime)
    claims.push_back(level->level);
  else
    TakeOutOfLetter(player, ClaimOf(*level, isPaid));
  // From a letter, what ends with the season is left out: GiveLeftBehind has dealt with it
  // already.
  for (const ItemConf& reward : rewards)
    if (isInTime || !EndsWithSeason(reward.id)) GiveRewards(player, Picked(reward, request));
  TellPass(player);
}

// How many whole boxes the points beyond the last level pay for. With a last level at 1000 and 100
// for a box, 1250 points make 2; below the last level the difference is negative and gives 0.
// Without the premium pass there are none.
int BoxesWaiting(Player& player) {
  const int beyond = Points(player) - Rows<PassLevel>().back().points;
  return player.Get<SeasonPass>().isPremium ? std::max(0, beyond / Rows<FindBox>().at(0).points) : 0;
}

void OpenFindBox(Player& player, const ws::BpChestOpenReq&, ws::BpChestOpenResp& reply) {
  const FindBox& box = Rows<FindBox>().at(0);
  const bool isInTime = BoxesWaiting(player) > 0;
  // The price comes off the points themselves. As a box only waits when its full price lies beyond
  // the last level, paying never takes the player below that level.
  if (isInTime) PayItems(player, {{kGoldenPassScoreKey, box.points}});
  const std::vector<ItemConf> rewards = isInTime ? box.rewards : TakeOutOfLetter(player, kClaimOfBox);
  game::WriteItems(GiveRewards(player, rewards), *reply.mutable_rewards());
  TellPass(player);
}

// The giver for the pass item, called by UnpackReward. The first pass sets the mark and returns
// nothing, so it is shown as got but not stored. A second one in the same season returns gems,
// which are unpacked in its place.
std::vector<ItemConf> GivePremium(Player& player, ItemConf) {
  CatchUp(player);  // else the end of a season that they have missed would take it away
  if (std::exchange(player.Edit<SeasonPass>().isPremium, true))
    return {{game::kDiamondKey, kGemsForSecondPass}};
  TellPass(player);
  return {};
}

// --- The calendar ---

// Gives what the player has reached in a season that is over, and not claimed: the goods by letter. Buffs
// have ended with it, but what they open for good does so now.
void GiveLeftBehind(Player& player, const SeasonPass& pass) {
  std::vector<LeftReward> left;
  const auto keep = [&](const PassLevel& level, bool isPaid) {
    // The reference holds only within this call, since the next entry may move the vector.
    LeftReward& kept = left.emplace_back(LeftReward{ClaimOf(level, isPaid)});
    for (const ItemConf& reward : FirstPicks(isPaid ? level.paid : level.free))
      if (EndsWithSeason(reward.id))
        GivePlacesOfSlots(player, reward.id);
      else
        AddCount(kept.items, reward.id, reward.num);
  };
  // Needs the points and claims of the old season as they were, so it must run before BeginPassDay
  // clears them.
  for (const PassLevel& level : Rows<PassLevel>()) {
    if (Points(player) < level.points) continue;
    if (!Holds(pass.freeClaims, level.level)) keep(level, false);
    if (pass.isPremium && !Holds(pass.paidClaims, level.level)) keep(level, true);
  }
  // One entry for each box, all under the same name, so that OpenFindBox can take them one at a
  // time.
  left.insert(left.end(), size_t(BoxesWaiting(player)), {kClaimOfBox, Sum(Rows<FindBox>().at(0).rewards)});
  SendWhatIsLeft(player, "pass_left", std::move(left));
}

// The game claims a task when the player looks at the pass. Who hasn't looked in time has earned the points,
// too.
void EndPassTask(Player& player, const PassTask& task) {
  // Points are given before progress is erased, because IsDone reads it. Once both entries are
  // gone, the task can be done and claimed anew when its turn comes again.
  SeasonPass& pass = player.Edit<SeasonPass>();
  if (IsDone(pass, task) && !Holds(pass.claimedTasks, task.id))
    GiveItems(player, {{kGoldenPassScoreKey, task.points}});
  pass.progress.erase(task.id);
  std::erase(pass.claimedTasks, task.id);
}

// A season begins with a day.
void BeginPassDay(Player& player, int lastDay) {
  // The order matters when a season is over. Tasks end first, so their points still count for the
  // old season; then the leftovers are reckoned from those points; only then is the pass replaced
  // and the rest of the points taken. Clearing earlier would lose what was earned.
  const int level = CountItem(player, game::kLevelKey);
  // No day before this one: there is nothing to close, and only the level for the goals is noted.
  if (lastDay == 0) {
    player.Edit<SeasonPass>().level = level;
    return;
  }
  // Compares the season of the last day seen with that of now, so an absence over several seasons
  // is closed once.
  const bool isSeasonOver = kSeasons.At(kDays.Start(lastDay)) != kSeasons.Current();
  for (const PassTask& task : Rows<PassTask>())
    if (task.IsDaily() || isSeasonOver) EndPassTask(player, task);
  if (isSeasonOver) {
    GiveLeftBehind(player, player.Get<SeasonPass>());
    player.Edit<SeasonPass>() = {.level = level};
    if (Points(player) > 0) PayItems(player, {{kGoldenPassScoreKey, Points(player)}});
  }
  TellPass(player);
}

void Refresh(Player& player, const ws::DailyRefreshReq&) { TellPass(player); }

}  // namespace

// Who hasn't been here since the last season has its pass still, for what is left to claim.
Moment GoldenNameOf(Player& player) {
  // The premium mark stays set until BeginPassDay runs for the player, so by itself it may belong
  // to an earlier season. Having been seen since this one began shows that it is current;
  // otherwise the answer is 0.
  const int season = kSeasons.Current();
  const bool holds = player.Get<SeasonPass>().isPremium && WhenLastSeen(player) >= kSeasons.Start(season);
  return holds ? kSeasons.End(season) : 0;
}

// Daily tasks take turns by the day's number: day 7 gives 7 % 3 + 1 = 2, so those of turn 2 are
// open. Challenges open release days after the season's start, 0 being at once, and stay open for
// the rest of it.
bool PassTask::IsOpen() const {
  if (IsDaily()) return kDays.Current() % kDailyTurns + 1 == turn;
  return ClockTime() >= kSeasons.Start(kSeasons.Current()) + int64_t{release} * kDay;
}

FEATURE(SeasonPass) {
  Rows<PassLevel>(), Rows<PassTask>(), Rows<FindBox>();
  game.Answer("bp.score.get", ClaimPassTask);
  game.Answer("bp.reward.get", ClaimLevel);
  game.Answer("bp.chest.open", OpenFindBox);
  game.Answer("bp.daily.refresh", Refresh);
  // As a giver, this works for a pass from any source that goes through GiveRewards.
  on.Reward(game::kGoldenPassKey, GivePremium);
  // Registered by days, not seasons: daily tasks have to close each day, and BeginPassDay finds
  // out itself whether a season has ended.
  on.NewPeriod("season pass", kDays, BeginPassDay);
  on.Deeds(CountForPass);
  on.State(TellPass);
}

}  // namespace server
