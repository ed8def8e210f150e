/*
 * Keeps the page, the day and whether today's gift is taken, as the server last reported them, and
 * reads the matching rewards from the config. A push updates the three and may offer the calendar,
 * and ShowDialog notes for which day it had its turn. TakeReward hands out what OpenRewards lists
 * and leads to SendDailySign, which marks the gift as taken and tells the server.
 */
#include "game/player/daily/SignInModule.h"

#include "game/config/ConfigModule.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/daily/LandingShowDialogModule.h"
#include "game/player/daily/SignInDialog.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/DailySign.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

const DailySign& Calendar() {
  return GameManager::ConfigModule().newConfigTable.activityConfigData->dailySign;
}

}  // namespace

void SignInModule::GetPushDailySignInfo(const ws::PushDailySignInfo& message) {
  constexpr int kLastPage = 100'000;
  // Both numbers come from outside and are used in sums and lookups, so they are bounded on
  // arrival. GetDayCountAll, for one, multiplies the page by the days of a page.
  signId_ = std::clamp(message.signid(), 0, kLastPage);
  dayCount_ = std::clamp(message.signday(), 0, kDaysOfSignPage);
  isTaken_ = message.needsign();  // whatever its name suggests
  // A repeated push for page 2, day 5 offers nothing once the calendar has had its turn for that
  // pair; page 2, day 6 does.
  const bool isNewDay = offered_ != std::pair(signId_, dayCount_);
  if (!isTaken_ && isNewDay) GameManager::LandingShowDialogModule().OfferCalendar();
}

bool SignInModule::ShowDialog() {
  LogInfo("_needSign :{}", isTaken_);
  // Noted before anything is opened, so the turn counts even if there is no reward to show.
  offered_ = {signId_, dayCount_};
  return !OpenRewards().empty() && SignInDialog::ShowDialog();
}

std::span<const SignInConfigData> SignInModule::GetSignInConfigData() const {
  return DaysOfSignPage(Calendar(), signId_);
}

std::string SignInModule::ChestOf(int day) { return day == kDaysOfSignPage ? "golden_chest" : "chest"; }

std::vector<ItemConf> SignInModule::RewardsOfDay(int day) const {
  return RewardsOfSignDay(Calendar(), signId_, day, GameManager::PlayerData().Level());
}

Phrase SignInModule::TomorrowsGift() const {
  // The flag adds 0 or 1: on day 3 the next gift is that of day 4 if today's is taken, and
  // otherwise still that of day 3. After the page's last day the sum is one too high, and day 1 of
  // the following page is used.
  const int next = dayCount_ + isTaken_;  // a gift that isn't taken stays
  const bool turnsPage = next > kDaysOfSignPage;
  Phrase gift;
  if (dayCount_ == 0) return gift;
  for (const auto [id, count] : RewardsOfSignDay(Calendar(), signId_ + turnsPage, turnsPage ? 1 : next,
                                                 GameManager::PlayerData().Level()))
    gift += (gift.empty() ? Phrase() : Phrase(" + ")) + ItemInfo::GetNameByUnitId(id) +
            fmt::format(" x{}", count);
  return gift;
}

// On page 3 with day 4 taken, this is two full pages plus 4. With the initial values it is 0.
int SignInModule::GetDayCountAll() const { return (signId_ - 1) * kDaysOfSignPage + GetSignInCount(); }

std::vector<ItemConf> SignInModule::OpenRewards() const {
  return isTaken_ ? std::vector<ItemConf>() : RewardsOfDay(dayCount_);
}

void SignInModule::TakeReward(Vec2 from) {
  const std::vector<ItemConf> rewards = OpenRewards();
  if (rewards.empty()) return;
  // The gift stays open until the chest dialog runs the claim, since only SendDailySign marks it
  // as taken.
  if (rewards.size() > 1)
    return CloverChestAnimDialog::ShowDialog(
        {.claims = {{rewards, [this] { SendDailySign(); }}}, .boxIcon = ChestOf(dayCount_)});
  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .startPos = from});
  SendDailySign();
}

void SignInModule::SendDailySign() {
  // Set without waiting for an answer, so OpenRewards is empty from here on and another TakeReward
  // ends early.
  isTaken_ = true;
  WebsocketClient::SendEvent("activity.daily.sign", ws::GetDailySignRewardReq());
}

}  // namespace game
