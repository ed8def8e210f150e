/*
 * Gives one sign-in reward for a day and tells the client which page and day of the calendar are
 * next. The count of rewards taken, not the date, picks the reward; the time of the last one only
 * decides whether a day is used up. Sign checks the day, gives the reward, moves the calendar on
 * and then pushes the new state.
 */
#include "server/features/DailySign.h"

#include "game/protocol/game/tasks.pb.h"
#include "game/rules/DailySign.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Pace.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

// A last time later than the given day also counts as taken, so a clock that went back gives no
// second reward.
bool IsTaken(Player& player, int64_t time) {
  const SignInCalendar& calendar = player.Get<SignInCalendar>();
  return calendar.taken > 0 && kDays.At(calendar.lastTaken) >= kDays.At(time);
}

ws::PushDailySignInfo Today(Player& player) {
  const SignInCalendar& calendar = player.Get<SignInCalendar>();
  const bool isTaken = IsTaken(player, ClockTime());
  // Today's reward is left out, so the position stays put until the next day. If a page had 7
  // days, 7 taken before today would show page 2, day 1, and so would 8 with today's among them.
  const int before = calendar.taken - isTaken;
  return ws::PushDailySignInfo({.signid = before / game::kDaysOfSignPage + 1,
                                .signday = before % game::kDaysOfSignPage + 1,
                                .needsign = isTaken});
}

void TellSignIn(Player& player) { player.Push("game.daily.sign.info", Today(player)); }

void Sign(Player& player, const ws::GetDailySignRewardReq&) {
  // Asked for before midnight, it is that day's: the new one has a gift of its own. Who was away for longer
  // has missed the days between.
  const int64_t since = std::max(Now(), ClockTime() - kDay);
  // A request shortly after midnight counts for the day before if that one is still open,
  // otherwise for the new day.
  const int64_t asked = IsTaken(player, since - kUnderWay) ? since : since - kUnderWay;
  if (IsTaken(player, asked)) throw Refusal{game::NetWorkErrorCode::StateError, "taken already"};
  SignInCalendar& calendar = player.Edit<SignInCalendar>();
  const int page = calendar.taken / game::kDaysOfSignPage + 1,
            day = calendar.taken % game::kDaysOfSignPage + 1;
  GiveRewards(player, game::RewardsOfSignDay(Data().activities.dailySign, page, day,
                                             CountItem(player, game::kLevelKey)));
  // It stores the day that was asked for, not the present, or a late sign-in for yesterday would
  // also use up today.
  calendar = {calendar.taken + 1, asked};
  TellSignIn(player);
}

FEATURE(DailySign) {
  game.Answer("activity.daily.sign", Sign);
  on.StateOf("daily sign-in", kDays, TellSignIn);
}

}  // namespace
}  // namespace server
