/*
 * Ties the names of server messages to the module methods that take them in, for achievements,
 * passes, buffs, leagues and other activities. Calls chained to a binding add what kind of message
 * it is, such as an answer to a question or a bearer of whole state, and may name the message
 * whose state it shares. The names have to match the server's exactly, and for questions also
 * those that the modules send.
 */
#include "game/events/AchievementsDataManager.h"
#include "game/events/ActivityModule.h"
#include "game/events/BuffModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgDataModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/VitalityModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindActivityHandlers(ServerEventManager& on) {
  on.Push("game.user.prog", &ProgDataModule::GetGameUserProg).WholeState();
  // Goes to the same method as the push above, and so names that push as the state it belongs to.
  on.Push("activity.prog.claim", &ProgDataModule::GetGameUserProg).WholeState("game.user.prog");

  on.Push("game.medal.task.tip", &AchievementsDataManager::OnGetMedalTaskTipMessage);
  on.Push("game.user.experience", &AchievementsDataManager::OnSCUserExperienceInfo);
  // Both names can share a method, because it overwrites just the counters that a message lists. A
  // full list and a partial one are handled alike.
  on.Push("game.user.experience.change", &AchievementsDataManager::OnSCUserExperienceInfo);
  on.Push("game.new.medal.change", &AchievementsDataManager::OnPushNewMedalChange);
  on.Push("achv.medal.get", &AchievementsDataManager::PushGetMedalResp);
  // GetMedalInfo sends its empty request under this same name, and the reply replaces all
  // achievements.
  on.Push("achv.medal.info", &AchievementsDataManager::PushGetMedalInfoResp).Question().WholeState();
  // The reply to a claim may carry the achievements too, and Accept then replaces the same map
  // that achv.medal.info fills.
  on.Push("achv.medal.task", &AchievementsDataManager::PushGetMedalTaskResp).AlsoState("achv.medal.info");
  on.Push("achv.medal.info.new", &AchievementsDataManager::OnGetNewMedalInfosRsp).Question().WholeState();

  on.Push("game.bp.info", &GoldenPassModule::PushPushBpInfo).WholeState();
  on.Push("game.buff.info", &GoldenPassModule::OnPushBuffInfo);
  on.Push("game.change.task.info", &GoldenPassModule::PushPushChangeTaskInfo).WholeState("game.bp.info");
  on.Push("bp.chest.open", &GoldenPassModule::GetBpChestOpenResp);

  on.Push("game.buff.all", &BuffModule::GetPushBuffInfoAll);

  // These names are digits but are still matched as text, and 101 names 100 as the state it
  // belongs to.
  on.Push("100", &CareerMasterModule::AcceptPushCareerMasterInfoEvent).WholeState();
  on.Push("101", &CareerMasterModule::AcceptCareerMasterUpgradeEvent).WholeState("100");

  on.Push("game.life.info", &VitalityModule::EventPushLifeInfo);

  on.Push("game.activity.info", &ActivityModule::GetPushActivityInfo).WholeState();
  on.Push("game.activity.change", &ActivityModule::GetActivityChangePush).WholeState("game.activity.info");
  on.Push("activity.get.info", &ActivityModule::GetGetActivityInfoResp).Question().WholeState();
  on.Push("activity.get.reward", &ActivityModule::GetActivityRewardResp);

  // The module and the message type are spelled out here, where most bindings leave them to be
  // deduced from the method.
  on.Push<LeagueMatchModule, ws::PushUserLeagueInfos>("game.league.info.multi",
                                                      &LeagueMatchModule::AcceptPushUserLeagueInfos)
      .WholeState();
  on.Push("game.league.info.change", &LeagueMatchModule::AcceptLeagueMatchChangeEvent);
  on.Push<LeagueMatchModule, ws::Resp>("game.league.status.info",
                                       &LeagueMatchModule::PushPushLeagueStatusInfo);
  on.Push<LeagueMatchModule, ws::Resp>("activity.league.info",
                                       &LeagueMatchModule::AcceptGetPersonalLeagueRankRespV2)
      .Question();

  on.Push("activity.turn.draw", &ResourceWheelModule::PushTurnDrawResp);
  on.Push("game.turntable.info.v2", &ResourceWheelModule::PushTurntableInfo).WholeState();

  on.Push("guild.league.info", &GuildLeagueModule::AcceptGetGuildLeagueRankResp).Question();
  on.Push("guild.league.history", &GuildLeagueModule::AcceptGetGuildLeagueHistoryResp).Question();

  // Marks the name as a question without binding a method to it here.
  on.Kind("activity.league.rank").Question();
}

}  // namespace game
