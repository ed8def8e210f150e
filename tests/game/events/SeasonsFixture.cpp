// The season pass, the live events and mastery.
#include "game/events/ActivityModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/shell/GameManager.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/LiveEvents.h"
#include "server/features/Mastery.h"
#include "server/features/SeasonPass.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Writes down what the client and the server each believe about the pass, the live events and
// mastery. Both functions word a fact in the same way, so that the two accounts can be compared
// line by line. A change to a text or a filter in one of them needs the same change in the other.
void SeasonsOfClient(Facts& facts) {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  facts.Add("premium pass {}", pass.isBuy);
  // Claims are asked for level by level here, whereas the server walks its own record of them.
  for (const GoldenPassRewardLevel& level : pass.GetConfigDataList()) {
    if (pass.IsClaimed(PassTrack::Free, level.index)) facts.Add("free pass level {}", level.index);
    if (pass.IsClaimed(PassTrack::Pay, level.index)) facts.Add("paid pass level {}", level.index);
  }
  // The client keeps daily tasks and challenges apart. The server has one set of claimed tasks, so
  // the fact does not tell which kind it is.
  for (const auto* tasks : {&pass.dailyTaskInfos, &pass.challengeTaskInfos})
    for (const auto& [id, task] : *tasks)
      if (pass.IsClaimed(task)) facts.Add("pass task {} is claimed", id);

  const ActivityModule& events = GameManager::ActivityModule();
  for (const int id : events.GetActivityList())
    for (const ActivityRewardRow& row : events.GetActivityRewardConfAllByTemplateId(id))
      if (events.GetBoxIsDraw(id, row.level)) facts.Add("event {} level {}", id, row.level);

  // Level 1 is left out on both sides, so a crop without any record equals one that is still at
  // the first level.
  for (const int crop : CareerMasterModule::GetItemsOf(CareerMasterType::Planting))
    if (const int level = GameManager::CareerMasterModule().CheckCareerMasterInfo(crop).level; level > 1)
      facts.Add("mastery of {} is {}", crop, level);
}

void SeasonsOfServer(server::Player& player, Facts& facts) {
  const auto& pass = player.Get<server::SeasonPass>();
  facts.Add("premium pass {}", pass.isPremium);
  for (const int level : pass.freeClaims) facts.Add("free pass level {}", level);
  for (const int level : pass.paidClaims) facts.Add("paid pass level {}", level);
  for (const int task : pass.claimedTasks) facts.Add("pass task {} is claimed", task);

  const auto& standings = player.Get<server::EventStandings>().byRun;
  for (const server::LiveEvent& event : server::Rows<server::LiveEvent>()) {
    const int run = event.LatestRun();
    // LatestRun() may name a run that is over, so only running events are told. The standings are
    // checked first because at() throws for a run in which the player has no entry.
    if (!event.IsRunning() || !standings.contains(run)) continue;
    for (const int level : standings.at(run).claimed) facts.Add("event {} level {}", run, level);
  }

  // The record holds items of other kinds too; only planted ones are told, as the client lists no
  // others.
  for (const auto& [item, skill] : player.Get<server::Mastery>().byItem)
    if (skill.level > 1 && CareerMasterModule::GetItemCareerMasterType(item) == CareerMasterType::Planting)
      facts.Add("mastery of {} is {}", item, skill.level);
}

const FeatureFixture kSeasons({.ofClient = SeasonsOfClient, .ofServer = SeasonsOfServer});

}  // namespace
}  // namespace game
