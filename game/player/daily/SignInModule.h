// The calendar of daily gifts: a reward for each day on which the player comes. The server keeps count.
#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct SignInConfigData;

class SignInModule : public BaseModule {
 public:
  SignInModule() : BaseModule(ModuleType::Farm) {}

  void GetPushDailySignInfo(const ws::PushDailySignInfo& message);
  // Opens the calendar while today's reward is open, once a day. Whether it did.
  bool ShowDialog();

  // The days of the page that the player is on.
  std::span<const SignInConfigData> GetSignInConfigData() const;
  int GetDayCount() const { return dayCount_; }  // today's, from 1
  // The rewards taken on this page, and on all.
  int GetSignInCount() const { return dayCount_ - 1 + isTaken_; }
  int GetDayCountAll() const;
  // Whether that day of the page is today, and its reward is open.
  bool GetNeedSign(int day) const { return day == dayCount_ && !isTaken_; }
  // Of any day of the page.
  std::vector<ItemConf> RewardsOfDay(int day) const;
  // The picture of a day with several rewards.
  static std::string ChestOf(int day);
  // In one line. Empty before the first day.
  Phrase TomorrowsGift() const;
  // Empty once they are taken.
  std::vector<ItemConf> OpenRewards() const;
  // Today's gift flies from that point of the window, several come out of a chest, and the server is told.
  void TakeReward(engine::Vec2 from);

 private:
  void SendDailySign();

  int signId_ = 1, dayCount_ = 0;
  bool isTaken_ = true;          // nothing is offered before the server has spoken
  std::pair<int, int> offered_;  // the page and the day with which the calendar had its turn
};

}  // namespace game
