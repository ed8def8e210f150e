/*
 * Counts a player's deeds towards medals and lets the player claim what the counts have reached.
 * CountMedals and CountExperience get the same deeds but keep separate counters in Achievements.
 * Whether a task or stage can be claimed is worked out by StatusOf whenever it is needed; only the
 * counts and the claims are stored. League places come in through NoteLeagueRank instead, which
 * keeps the best place in the same map of counts, where lower is better.
 */
#include "server/features/Achievements.h"

#include "engine/core/Lookup.h"
#include "game/config/records/AchievementConfig.h"
#include "game/config/records/ConfigRows.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Deeds.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Rewards.h"
#include "server/features/Visits.h"

namespace server {
namespace {

using game::AchievementConfData, game::NetWorkErrorCode;

// What moves on the achievement, and the medal of the same number.
struct MedalGoal {
  static constexpr auto kSheet = "medal_goals";
  int medal = 0;
  Deed counts;
  FIELDS(medal, counts)
};

constexpr int kHelped = 23;
// The ids are the keys of the experience map and go out in the messages unchanged, so a new number
// here would leave the old count behind.
constexpr std::pair<int, Deed> kExperience[] = {{2, {Verb::FinishedOrder, game::kHarbor}},
                                                {3, {Verb::FinishedOrder, game::kFreightStation}},
                                                {kHelped, {Verb::Helped}}};

const game::AchievementConfig& MedalConfig() { return Data().achievements; }

// The player counts what stands on the island, and not only what they have added to it.
int BuiltFromTheStart(int medal) {
  const auto goal = std::ranges::find(Rows<MedalGoal>(), medal, &MedalGoal::medal);
  if (goal == Rows<MedalGoal>().end() || goal->counts.verb != Verb::Built) return 0;
  // With three of the unit there at the start and two built since, CountOf gives five. The three
  // are counted anew at each call and never stored, so they mustn't be added to counts as well.
  return int(std::ranges::count(Data().startUnits, goal->counts.what, &StartUnit::unit));
}

int CountOf(Player& player, int medal) {
  return engine::ValueOr(player.Get<Achievements>().counts, medal) + BuiltFromTheStart(medal);
}

ws::MedalStatus StatusOf(Player& player, const AchievementConfData& task, bool isClaimed) {
  if (isClaimed) return ws::Status_AlGet;
  return CountOf(player, task.medalId) >= task.configNum ? ws::Status_CanGet : ws::Status_NotGet;
}

ws::MedalInfoV2 MedalOf(Player& player, int id) {
  ws::MedalInfoV2 medal;
  medal.set_medalid(id);
  medal.set_medalprogress(CountOf(player, id));
  const game::MedalInfoConfData* row = MedalConfig().GetMedalInfoConfData(id);
  // For these medals the progress is a place in the league, so the number of leagues won travels
  // in a field of its own.
  if (row && row->medalType == game::MedalType::RankCount)
    medal.set_medalcount(player.Get<Achievements>().leaguesWon);
  return medal;
}

void DescribeStages(Player& player, ws::MedalInfo& all) {
  const Achievements& own = player.Get<Achievements>();
  for (const AchievementConfData& task : MedalConfig().achvTaskShowConfig) {
    // The maps create missing entries, so tasks of the same medal and stage gather in one message,
    // and the last of their rows sets the stage's status. Claims are kept by stage number alone:
    // two medals that shared a number would share the claim.
    ws::MedalStageInfo& stage =
        (*(*all.mutable_medalstageinfos())[task.medalId].mutable_medalstageinfo())[task.medalStage];
    stage.set_medalstagestatus(
        StatusOf(player, task, std::ranges::count(own.claimedStages, task.medalStage) > 0));
    ws::MedalTaskInfo& info = (*stage.mutable_medaltaskinfo())[task.medalTaskId];
    const bool isClaimed = own.claimedAt.contains(task.medalTaskId);
    info.set_medaltaskstatus(StatusOf(player, task, isClaimed));
    // Progress stops at the goal: 14 of 10 is sent as 10.
    info.set_medaltaskprogress(std::min(CountOf(player, task.medalId), task.configNum));
    if (isClaimed) info.set_medaltaskfinishtime(own.claimedAt.at(task.medalTaskId));
  }
}

void TellExperience(Player& player, std::string_view event) {
  const std::map<int, int>& counts = player.Get<Achievements>().experience;
  ws::PushUserExperience all;
  // Each id is sent even if nothing was counted for it, so the message is complete both at the
  // start and after a change.
  for (const auto& [id, deed] : kExperience) {
    *all.add_data() = ws::ExperienceInfo({.id = id, .num = counts.contains(id) ? counts.at(id) : 0});
  }
  player.Push(event, all);
}

// --- Counting ---

void CountMedals(Player& player, DeedList deeds) {
  ws::MedalTaskTipMessage tip;
  ws::PushNewMedalChange risen;
  for (const MedalGoal& goal : Rows<MedalGoal>()) {
    // The old count has to be read before CountUp, or isJustReached would compare against a count
    // that already holds the new deeds.
    const int done = CountDeeds(deeds, goal.counts), before = CountOf(player, goal.medal);
    if (done <= 0) continue;
    CountUp(player.Edit<Achievements>().counts[goal.medal], done);
    const auto isJustReached = [&](int threshold) {
      // True only for the deeds that cross the threshold: from 8, three more reach 10, as 8 < 10
      // and 2 <= 3. From 10 on it stays false, so nothing is announced twice.
      return before < threshold && threshold - before <= done;
    };
    // The tip has room for one task, so if several are reached at once, the last in the sheet's
    // order is the one told.
    for (const AchievementConfData& task : MedalConfig().achvTaskShowConfig)
      if (task.medalId == goal.medal && isJustReached(task.configNum)) tip.set_medaltaskid(task.medalTaskId);
    const game::MedalInfoConfData* medal = MedalConfig().GetMedalInfoConfData(goal.medal);
    if (medal && std::ranges::any_of(medal->pointStage, isJustReached))
      *risen.add_medalinfos() = MedalOf(player, goal.medal);
  }
  // A beginner's deeds count, but nothing is said of what they can't open yet.
  if (!HasPassed(player, Gate::CityHall)) return;
  if (tip.medaltaskid() != 0) player.Push("game.medal.task.tip", tip);
  if (risen.medalinfos_size() > 0) player.Push("game.new.medal.change", risen);
}

void CountExperience(Player& player, DeedList deeds) {
  bool isChanged = false;
  for (const auto& [id, deed] : kExperience) {
    const int done = CountDeeds(deeds, deed);
    if (done > 0) {
      CountUp(player.Edit<Achievements>().experience[id], done);
      isChanged = true;
    }
  }
  if (isChanged) TellExperience(player, "game.user.experience.change");
}

// --- Requests ---

void ListStages(Player& player, const ws::GetMedalReq&, ws::GetMedalInfoResp& reply) {
  DescribeStages(player, *reply.mutable_medalinfo());
}

void ListMedals(Player& player, const ws::GetNewMedalInfosReq&, ws::GetNewMedalInfosRsp& reply) {
  for (const auto& row : MedalConfig().medalShowConfig)
    *reply.add_medalinfos() = MedalOf(player, row.medalId);
}

void ShowMedals(Player& owner, Player&, ws::VisitUserSelfInfoResp& page) {
  for (const auto& row : MedalConfig().medalShowConfig)
    *page.add_newmedalinfos() = MedalOf(owner, row.medalId);
}

void ClaimMedalTask(Player& player, const ws::GetMedalTaskReq& request, ws::GetMedalTaskResp& reply) {
  const AchievementConfData* task = MedalConfig().GetAchievementConfData(request.medaltaskid());
  auto& claimedAt = player.Edit<Achievements>().claimedAt;
  // Only CanGet passes, which refuses unknown tasks, counts that are too low and second claims
  // alike.
  if (!task || StatusOf(player, *task, claimedAt.contains(task->medalTaskId)) != ws::Status_CanGet)
    throw Refusal{NetWorkErrorCode::StateError, "no reward waits there"};
  // The claim is noted before the stages are described, so the reply already shows this task as
  // taken.
  claimedAt[task->medalTaskId] = Now();
  GiveRewards(player, task->taskReward);
  DescribeStages(player, *reply.mutable_medalinfo());
}

void ClaimMedal(Player& player, const ws::GetMedalReq& request, ws::GetMedalResp& reply) {
  const auto* task =
      game::FindRow(MedalConfig().achvTaskShowConfig, &AchievementConfData::medalStage, request.medalstage());
  std::vector<int>& claimed = player.Edit<Achievements>().claimedStages;
  if (!task ||
      StatusOf(player, *task, std::ranges::count(claimed, task->medalStage) > 0) != ws::Status_CanGet)
    throw Refusal{NetWorkErrorCode::StateError, "no medal waits there"};
  // Unlike a task, a stage hands out no items here; the claim itself is all that is stored.
  claimed.push_back(task->medalStage);
  DescribeStages(player, *reply.mutable_medalinfo());
}

}  // namespace

void NoteLeagueRank(Player& player, int rank) {
  // Zero in counts means that there is no place yet, so it must never be stored as one.
  if (rank <= 0) return;
  // Counted before the loop, so that MedalOf puts the new number of wins into the message.
  if (rank == 1) ++player.Edit<Achievements>().leaguesWon;
  ws::PushNewMedalChange risen;
  for (const game::MedalInfoConfData& medal : MedalConfig().medalShowConfig) {
    const int before = CountOf(player, medal.medalId);
    // A place is kept only if it's the first or better than the old one: after a 5, a 3 is stored
    // and another 3 or a 7 is passed over. CountMedals adds to the same map, so a medal of this
    // type mustn't have a row among the goals.
    if (medal.medalType != game::MedalType::RankCount || (before != 0 && before <= rank)) continue;
    player.Edit<Achievements>().counts[medal.medalId] = rank;
    if (std::ranges::any_of(medal.pointStage, [&](int threshold) {
          // Going from 5 to 3 reaches a threshold of 3 or 4, but not 5, which was reached before.
          return rank <= threshold && (before == 0 || before > threshold);
        }))
      *risen.add_medalinfos() = MedalOf(player, medal.medalId);
  }
  if (risen.medalinfos_size() > 0) player.Push("game.new.medal.change", risen);
}

int TimesHelped(Player& player) {
  const std::map<int, int>& counts = player.Get<Achievements>().experience;
  return counts.contains(kHelped) ? counts.at(kHelped) : 0;
}

FEATURE(Achievements) {
  // The result is dropped; the call asks for the goals during the set-up instead of at the first
  // deed.
  Rows<MedalGoal>();
  game.Answer("achv.medal.info", ListStages);
  game.Answer("achv.medal.info.new", ListMedals);
  game.Answer("achv.medal.task", ClaimMedalTask);
  game.Answer("achv.medal.get", ClaimMedal);
  OnProfile(game, ShowMedals);
  on.Deeds(CountMedals);
  on.Deeds(CountExperience);
  on.State([](Player& player) { TellExperience(player, "game.user.experience"); });
}

}  // namespace server
