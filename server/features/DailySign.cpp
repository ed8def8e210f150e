#include "server/features/DailySign.h"

#include "engine/core/Run.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/DailySign.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

ws::PushDailySignInfo Today(Player& player) {
  const SignInCalendar& calendar = player.Get<SignInCalendar>();
  const bool isTaken = calendar.taken > 0 && kDays.At(calendar.lastTaken) >= kDays.Current();
  const int before = calendar.taken - isTaken;
  return ws::PushDailySignInfo({.signid = before / game::kDaysOfSignPage + 1,
                                .signday = before % game::kDaysOfSignPage + 1,
                                .needsign = isTaken});
}

void TellSignIn(Player& player) { player.Push("game.daily.sign.info", Today(player)); }

void Sign(Player& player, const ws::GetDailySignRewardReq&) {
  RequirePassed(player, Gate::SignInModule);
  const ws::PushDailySignInfo today = Today(player);
  if (today.needsign()) throw Refusal{game::NetWorkErrorCode::StateError, "taken already"};
  GiveRewards(player, game::RewardsOfSignDay(Data().activities.dailySign, today.signid(), today.signday()));
  SignInCalendar& calendar = player.Edit<SignInCalendar>();
  calendar = {calendar.taken + 1, Now()};
  TellSignIn(player);
}

FEATURE(DailySign) {
  game.Answer("activity.daily.sign", Sign);
  on.NewPeriod("daily sign-in", kDays, [](Player& player, int) { TellSignIn(player); });
  on.State(TellSignIn);
}

}  // namespace
}  // namespace server
