/*
 * Deals a player's tasks once a day, follows their progress, and pays for tasks and for the chests
 * that their points open. TellTasks is the way in: it deals when the stored TaskDay is an older
 * one, then pushes the list. Deeds and waiting visitors change the tasks in place and push only
 * those that changed, while requests decide on offers, claim rewards and open chests. What was
 * earned and not claimed before the day is replaced goes out by letter, under a claim text by
 * which a late request can still find it. Pay rests on the level at which the day began, not on
 * the present one.
 */
#include "server/features/Tasks.h"

#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/TaskType.h"
#include "game/rules/Townsfolk.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Mail.h"
#include "server/features/OrderMaker.h"
#include "server/features/Rewards.h"
#include "server/features/Visitors.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// Indexed by DailyTask::Kind, so the order here has to match that enum. These are upper limits: a
// deck with fewer suitable rows gives fewer.
constexpr int kPerDay[] = {4, 3, game::kTownsfolk};  // by kind
constexpr int kLeastShown = 4, kMostShown = 6;
constexpr int kLeastWait = 2 * kMinute, kMostWait = 5 * kMinute;  // until the hall's gaps are filled
constexpr int kFewLeft = 1;
constexpr int kIdsOfADay = 1000;  // so that yesterday's tasks have others
constexpr int kRecordsKept = 30;
// The game asks for a chest when the player has seen what is in it, which may be after midnight. What they
// haven't asked for by then is sent.
constexpr int kLooksAtPrizes = 10 * kMinute;
constexpr const char* kLateChests = "late task chests";

// Only the first entry of the detail list is read, so the activities must hold at least one.
const std::vector<game::ChestConfig>& Chests() {
  return Data().activities.dailyTaskConfig.detailList.front().detail.chestConfig;
}

// The building that makes the item, or 0.
int MakerOf(int item) {
  for (const game::BuildingConfData& kind : Data().buildings.buildingDetailV2.detailList)
    if (std::ranges::count(kind.productIdList, item) > 0) return kind.id;
  return 0;
}

// Opened chests are kept by id for the day, which is what stops a second opening when the points
// still suffice.
bool CanOpen(const TaskDay& day, const game::ChestConfig& chest) {
  return day.points >= chest.needPoints && std::ranges::count(day.openedChests, chest.chestId) == 0;
}

// --- Dealing ---

bool HasLandToClear(Player& player) {
  // Compares the player's land plots with the number of plots in the layout; when all are cleared,
  // a task to expand could not be done.
  const auto cleared = std::ranges::count_if(player.Get<Island>().plots,
                                             [](const auto& entry) { return entry.second.isLand; });
  return cleared < std::ssize(Data().layout.mapConfig.unlockedPlotDatas);
}

// Keeps out tasks that the player couldn't do. A goal whose item no building makes counts as at
// hand, since MakerOf gives 0 for it; an item that some building makes must be among the makeable
// ones. The level range includes both ends, and a building named by the goal must be finished.
bool Suits(Player& player, const DailyTask& task, const std::vector<const game::ItemConfData*>& makeable) {
  if (task.goal.verb == Verb::Expanded && !HasLandToClear(player)) return false;
  const bool isAtHand = MakerOf(task.goal.what) == 0 ||
                        std::ranges::count(makeable, task.goal.what, &game::ItemConfData::id) > 0;
  const int level = CountItem(player, game::kLevelKey);
  return task.from <= level && level <= task.to && isAtHand &&
         (task.goal.where == 0 || HasFinished(player.Get<Island>(), task.goal.where));
}

// What the game claims, as its letter knows it.
std::string ClaimOfTask(int id) { return fmt::format("task {}", id); }
// SendLateChests and OpenChest both build the claim here. A change in the wording would keep
// requests from finding letters that were sent under the old one.
std::string ClaimOfChest(int id) { return fmt::format("task chest {}", id); }

// The rewards of what was finished and not claimed before midnight come by letter, and its points count for
// the day's chests.
void ClaimTheRest(Player& player) {
  // Must run just before the day is replaced: it doesn't mark the tasks as claimed, so a second
  // run on the same day would send them again. Points are taken out of the rewards and added to
  // the old day, so the letter doesn't carry them.
  TaskDay& day = player.Edit<TaskDay>();
  std::vector<LeftReward> left;
  for (const DailyTask& task : day.tasks) {
    if (task.isOffered || task.isClaimed || !task.IsDone()) continue;
    ItemCounts rewards = Sum(task.rewards);
    if (const auto points = rewards.extract(game::kTaskPointsKey)) day.points += points.mapped();
    left.push_back({ClaimOfTask(task.id), std::move(rewards), day.level});
  }
  SendWhatIsLeft(player, "tasks_left", std::move(left));
}

// Goals about coins are told in minutes of work.
Deed InCoins(int level, Deed goal) {
  // Both the item and the count are taken over, because the conversion may name another item than
  // the goal did.
  const ItemConf told = game::WorthAt(level, ItemConf{goal.what, goal.count});
  goal.what = told.id, goal.count = told.num;
  return goal;
}

// Nothing happens when they have today's already, or aren't ready for any.
void Deal(Player& player) {
  const int today = kDays.Current();
  // The tasks come with the harbor.
  if (player.Get<TaskDay>().day == today || !HasPassed(player, Gate::Harbor)) return;

  // This comes before the search for late chests because it can still raise the old day's points.
  // With 80 points, a chest at 100 and an unclaimed task worth 20, the chest becomes a late one
  // only in this order.
  ClaimTheRest(player);
  std::vector<int> lateChests;
  for (const game::ChestConfig& chest : Chests())
    if (CanOpen(player.Get<TaskDay>(), chest)) lateChests.push_back(chest.chestId);
  // A promise holds until it is kept.
  std::vector<DailyTask> promised;
  // Accepted offers that aren't done move into the new day with their id, goal and progress
  // unchanged. Offers without an answer are dropped.
  std::ranges::copy_if(player.Get<TaskDay>().tasks, std::back_inserter(promised), [](const DailyTask& task) {
    return task.kind == DailyTask::kOffer && !task.isOffered && !task.IsDone();
  });
  player.Keep<TaskDay>();
  // The new value is built whole before it is assigned, so lateLevel still reads the level of the
  // old day. Points and opened chests aren't named and start again from nothing.
  TaskDay& day = player.Edit<TaskDay>() = {.day = today,
                                           .level = CountItem(player, game::kLevelKey),
                                           .tasks = std::move(promised),
                                           .lateChests = std::move(lateChests),
                                           .lateLevel = player.Get<TaskDay>().level};
  // Counted from the start of the day, not from this call, so the moment may already be past when
  // the player first comes at noon.
  if (!day.lateChests.empty()) SetDeadline(player, kLateChests, 0, kDays.Start(today) + kLooksAtPrizes);
  std::set<int> asking;  // nobody stands in the hall twice, nor while they wait for what was promised
  for (const DailyTask& task : day.tasks) asking.insert(game::TownspersonOf(task.type));

  const auto makeable = MakeableGoods(player);
  for (const int kind : {DailyTask::kMain, DailyTask::kBranch, DailyTask::kOffer}) {
    // The deck holds copies, so the changes below don't reach the rows of the sheet.
    std::vector<DailyTask> deck;
    std::ranges::copy_if(Rows<DailyTask>(), std::back_inserter(deck), [&](const DailyTask& task) {
      return task.kind == kind && Suits(player, task, makeable);
    });
    // An empty deck would also make the remainder below a division by zero.
    if (deck.empty()) continue;
    // Each day goes on where the one before has stopped.
    std::ranges::rotate(deck, deck.begin() + today * kPerDay[kind] % std::ssize(deck));
    // Only what is really dealt counts, so an offer skipped for its townsperson doesn't use up a
    // place. For the start of the deck: on day 10, with 4 a day and 15 cards, 40 % 15 gives card
    // 10, and cards 10 to 13 are dealt; day 11 starts at 14 and runs on to 0, 1 and 2.
    for (int dealt = 0; DailyTask & task : deck) {
      if (dealt == kPerDay[kind]) break;
      task.isOffered = kind == DailyTask::kOffer;
      // Only offers reach the insert, which fails when that townsperson is already asking. Main
      // and branch tasks pass freely.
      if (task.isOffered && !asking.insert(game::TownspersonOf(task.type)).second) continue;
      ++dealt;
      // Row 17 on day 20123 becomes 123017. The day's part repeats after 1000 days.
      task.id += today % 1000 * kIdsOfADay;
      // The goal is fixed now, by the level of the day, and doesn't grow when the player rises
      // later on.
      task.goal = GoalFor(day.level, task.goal);
      // The game shows only offers from the past, by a clock that may lag.
      task.time = kDays.Start(today) - kHour + (task.isOffered ? dealt : 0);
      day.tasks.push_back(task);
    }
  }
}

// --- What the game is told ---

// The game tags the titles of main and branch tasks. A player has to do both alike.
constexpr int kWithoutTag = 2;

// The day's level is used so that a reward stays as it was shown, even if the player rises before
// claiming it.
std::vector<ItemConf> RewardsOf(Player& player, const DailyTask& task) {
  return WorthFor(player, task.rewards, player.Get<TaskDay>().level);
}

void ToMessage(Player& player, const DailyTask& task, ws::TaskCommonInfo& message) {
  message.set_taskid(task.id);
  message.set_taskmaintype(task.isOffered);
  message.set_taskkind(kWithoutTag);
  message.set_refreshtime(task.time);
  // A claimed task is also done, so the claimed state has to be asked for first.
  message.mutable_taskinfo()->set_medaltaskstatus(task.isClaimed  ? ws::Status_AlGet
                                                  : task.IsDone() ? ws::Status_CanGet
                                                                  : ws::Status_NotGet);
  message.mutable_taskinfo()->set_medaltaskprogress(task.progress);
  if (!task.line.empty()) message.add_npcdialoglist()->set_key(task.line);

  ws::TaskConditionInfo& condition = *message.add_taskcondinfo();
  condition = ConditionOf(task.type, task.goal, task.progress);
  // Replaces the id that ConditionOf has just filled in, so it must come after it.
  if (task.visitor) condition.set_condneedid(task.visitor);
  game::WriteItems(RewardsOf(player, task), *message.mutable_taskrewardlist());
}

// Dealing happens nowhere else, so a player who is offline keeps the old day, with its unclaimed
// rewards, until this runs while they are online.
void TellTasks(Player& player) {
  if (!player.IsOnline()) return;
  Deal(player);
  const TaskDay& day = player.Get<TaskDay>();
  ws::PushUserDailyTask message;
  for (const DailyTask& task : day.tasks) ToMessage(player, task, *message.add_list());
  for (const game::ChestConfig& row : Chests()) {
    ws::ChestInfo& chest = *message.add_chestlist();
    chest.set_chestid(row.chestId);
    // An opened chest still has enough points, so it is looked for among the opened ones first.
    chest.set_cheststatus(std::ranges::count(day.openedChests, row.chestId) > 0 ? ws::Status_AlGet
                          : day.points >= row.needPoints                        ? ws::Status_CanGet
                                                                                : ws::Status_NotGet);
    game::WriteItems(WorthFor(player, row.rewardList, day.level), *chest.mutable_rewards());
  }
  message.set_score(day.points);
  // The upper count goes out one higher than kMostShown, as 7; the waits go out as they are.
  for (const int count : {kLeastShown, kMostShown + 1}) message.add_taskmaxshowcount(count);
  for (const int seconds : {kLeastWait, kMostWait}) message.add_taskgetcd(seconds);
  message.set_emptytipcount(kFewLeft);
  player.Push("game.daily.task", message);
}

// --- Progress ---

void AdvanceTasks(Player& player, DeedList deeds) {
  // Between midnight and the next dealing the old tasks stand still: deeds of the new day don't
  // finish them.
  if (player.Get<TaskDay>().day != kDays.Current()) return;
  const auto gain = [&](const DailyTask& task) {
    return task.isOffered || task.IsDone() ? 0 : CountDeeds(deeds, task.goal);
  };
  // Asked on the read-only day first, so that deeds which concern no task cause neither an edit
  // nor a push.
  if (std::ranges::none_of(player.Get<TaskDay>().tasks, gain)) return;

  ws::PushDailyTaskChange changes;
  for (DailyTask& task : player.Edit<TaskDay>().tasks) {
    if (gain(task) == 0) continue;
    // Progress stops at the goal: 8 of 10 and a gain of 5 make 10, not 13.
    task.progress = std::min(task.goal.count, task.progress + gain(task));
    ToMessage(player, task, *changes.add_list());
  }
  player.Push("game.daily.task.change", changes);
}

// Any visitor counts, and the task names one who is there.
void FollowVisitors(Player& player) {
  const auto& waiting = player.Get<Visitors>().waiting;
  // A new task has visitor 0 and so gets its first visitor by the same way as one whose visitor
  // has left.
  const auto isStale = [&](const DailyTask& task) {
    return task.type == int(game::TaskType::NpcOrder) && !task.isOffered && !task.IsDone() &&
           !waiting.contains(task.visitor);
  };
  // With nobody waiting, the task keeps the visitor that it had. As this runs every second, the
  // usual case ends here without an edit.
  if (waiting.empty() || std::ranges::none_of(player.Get<TaskDay>().tasks, isStale)) return;
  ws::PushDailyTaskChange changes;
  for (DailyTask& task : player.Edit<TaskDay>().tasks) {
    if (!isStale(task)) continue;
    task.visitor = waiting.begin()->first;
    ToMessage(player, task, *changes.add_list());
  }
  player.Push("game.daily.task.change", changes);
}

// --- Requests ---

DailyTask& EditTask(Player& player, int id) {
  // The day is chosen by whether it holds the task, so the search below can't miss. The reference
  // that is returned points into the day's list, and lasts only until tasks are added to or erased
  // from it.
  TaskDay* day = player.EditSeen<TaskDay>(
      [&](const TaskDay& day) { return std::ranges::count(day.tasks, id, &DailyTask::id) > 0; });
  if (!day) throw Refusal{NetWorkErrorCode::ParamError, "there is no such task"};
  return *std::ranges::find(day->tasks, id, &DailyTask::id);
}

void DecideOnOffer(Player& player, const ws::TaskActionReq& request) {
  const bool accepts = request.actiontype() == ws::Accept;
  if (!accepts && request.actiontype() != ws::Refuse)
    throw Refusal{NetWorkErrorCode::ParamError, "neither yes nor no"};
  DailyTask& task = EditTask(player, request.taskid());
  if (!task.isOffered) throw Refusal{NetWorkErrorCode::StateError, "that is no offer"};
  // Cleared for a refusal too, so the record made below shows the task as decided and no longer as
  // an offer.
  task.isOffered = false;
  task.time = Now();
  // Presents that the player can't send any more today count as sent.
  if (accepts && task.goal.verb == Verb::Gave && GiftsLeft(player) < task.goal.count) {
    // With a goal of 5 presents and 2 left to send, progress starts at 3, so the last 2 finish it.
    // With none left the task is done at once.
    task.progress = task.goal.count - GiftsLeft(player);
    ws::PushDailyTaskChange change;
    ToMessage(player, task, *change.add_list());
    player.Push("game.daily.task.change", change);
  }

  ws::TaskRecordInfo record({.actiontype = request.actiontype(), .actiontime = Now()});
  ToMessage(player, task, *record.mutable_taskcommoninfo());
  // Numbers rise by one with each decision, which gives the order for both reading and clearing
  // away: after number 45, those up to 15 go.
  auto records = player.RowsOf<ws::TaskRecordInfo>();
  const int64_t number = records.Last() + 1;
  records.Put(number, record);
  records.EraseUpTo(number - kRecordsKept);

  // This has to stay last: the erasing ends the life of the reference `task`, which the record
  // above still needs.
  if (!accepts)
    std::erase_if(player.Edit<TaskDay>().tasks,
                  [&](const DailyTask& one) { return one.id == request.taskid(); });
}

// Newest first, since the numbers follow the order of the decisions.
void ListRecords(Player& player, const ws::GetTaskRecordReq&, ws::GetTaskRecordResp& reply) {
  for (const auto& [number, record] : player.RowsOf<ws::TaskRecordInfo>().Read({.backwards = true}))
    *reply.add_taskrecordlist() = record;
}

void ClaimTasks(Player& player, const ws::GetDailyTaskRwdReq& request) {
  for (const int id : request.taskids()) {
    // A task that isn't in the present list may have been settled at midnight, so its reward is
    // looked for in the letter.
    if (std::ranges::count(player.Get<TaskDay>().tasks, id, &DailyTask::id) == 0) {
      GiveRewards(player, TakeOutOfLetter(player, ClaimOfTask(id)));
      // Its points went to yesterday's chests. The game has counted them, and hears how many there really are.
      GiveItems(player, ItemCounts{{game::kTaskPointsKey, 0}});
      continue;
    }
    DailyTask& task = EditTask(player, id);
    if (!task.IsDone() || task.isClaimed)
      throw Refusal{NetWorkErrorCode::StateError, "nothing to claim for that task"};
    // An id that stands twice in one request is refused the second time because of this mark.
    task.isClaimed = true;
    ItemCounts rewards = Sum(RewardsOf(player, task));
    GiveRewards(player, rewards);
    // A reward without points adds 0 here. The day's own count is what opens chests, so it is kept
    // beside the items given above.
    player.Edit<TaskDay>().points += rewards[game::kTaskPointsKey];
  }
}

void OpenChest(Player& player, const ws::GetDailyTaskChestRwdReq& request) {
  const game::ChestConfig* chest = game::FindRow(Chests(), &game::ChestConfig::chestId, request.chestid());
  if (!chest) throw Refusal{NetWorkErrorCode::ParamError, "there is no such chest"};
  // Comes before the day is read, so that whatever it changes there counts for the choice below.
  CatchUp(player);
  TaskDay& day = player.Edit<TaskDay>();
  // Chest ids are the same from day to day, so one id can mean two chests. Today's goes first if
  // it can be opened; otherwise the late one of that id is paid at the level of its own day;
  // failing both, the letter is tried. When both are open, a second request gets the late one.
  const bool isTodays = CanOpen(day, *chest);
  if (isTodays)
    day.openedChests.push_back(chest->chestId);
  else if (std::erase(day.lateChests, chest->chestId) == 0)
    return void(GiveRewards(player, TakeOutOfLetter(player, ClaimOfChest(chest->chestId))));
  GiveRewards(player, WorthFor(player, chest->rewardList, isTodays ? day.level : day.lateLevel));
}

void SendLateChests(Player& player, int64_t) {
  // The list is emptied while the letter is made, so a chest sent here can't also be opened as a
  // late one; OpenChest then finds it by its claim. An id that the content no longer has is left
  // out.
  TaskDay& day = player.Edit<TaskDay>();
  std::vector<LeftReward> left;
  for (const int id : std::exchange(day.lateChests, {}))
    if (const auto* chest = game::FindRow(Chests(), &game::ChestConfig::chestId, id))
      left.push_back({ClaimOfChest(id), Sum(chest->rewardList), day.lateLevel});
  SendWhatIsLeft(player, "chests_left", std::move(left));
}

FEATURE(Tasks) {
  // An id of 1000 or more would run into the day's part of a dealt id, and a kind outside 0 to 2
  // would fit none of the three decks and so wouldn't be dealt.
  for (const DailyTask& task : Rows<DailyTask>())
    if (task.id >= kIdsOfADay || task.kind < 0 || task.kind > DailyTask::kOffer)
      throw std::runtime_error(fmt::format("daily_tasks.csv: the id or kind of task {} can't be", task.id));
  game.Answer("task.action", DecideOnOffer);
  game.Answer("task.record.get", ListRecords);
  game.Answer("task.daily.reward", ClaimTasks);
  game.Answer("task.daily.box", OpenChest);
  game.EverySecond(FollowVisitors);
  on.StateOf("tasks", kDays, TellTasks);
  on.Deeds(AdvanceTasks);
  on.Deadline(kLateChests, SendLateChests);
}

}  // namespace

Deed GoalFor(int level, Deed goal) {
  // Coins are converted first and the rounding comes last, so the rounded number is the one that
  // is both shown and compared with the progress. Verbs that don't grow with the level still get
  // both of these steps.
  goal = InCoins(level, goal);
  switch (goal.verb) {
    case Verb::Sowed:
    case Verb::Harvested:
    case Verb::Collected:
      goal.count = game::GoalAt(level, goal.count, 3);
      break;
    case Verb::FinishedOrder:
    case Verb::FilledCrate:
      goal.count = game::GoalAt(level, goal.count, 2);
      break;
    default:  // such as the areas of the expedition's islands, which are as large for everybody
      break;
  }
  goal.count = game::EasyToRead(goal.count);
  return goal;
}

// A building named by the goal goes before the one that makes the item. When there is neither, the
// unit is 0.
ws::TaskConditionInfo ConditionOf(int type, const Deed& goal, int progress) {
  return ws::TaskConditionInfo({.condtype = type,
                                .condneedid = goal.what,
                                .condneednum = goal.count,
                                .condprogress = progress,
                                .unitid = goal.where ? goal.where : MakerOf(goal.what)});
}

}  // namespace server
