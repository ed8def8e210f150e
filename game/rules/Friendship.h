// What brings two friends closer. The server counts the points; the game says beforehand what brings most.
#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <span>

#include "engine/core/Fields.h"
#include "engine/core/Lookup.h"
#include "game/rules/SocialRules.h"
#include "game/rules/UnlockModuleType.h"

namespace game {

// Friendship grows with the work that a deed gives the other or spares them: by four points a minute.
constexpr int kWorkOfAPoint = 15;  // seconds

// What a deed between them usually brings; nothing for most. What costs nothing counts once a day from each
// of the two, all else each time. Goods are worth what orders pay for them.
struct FriendlyDeed {
  int points = 0;
  bool isOnceADay = false, isInGoods = false;
};
constexpr FriendlyDeed FriendshipFor(SocialNotifyType deed) {
  switch (deed) {
    case SocialNotifyType::VisitFarm:
      return {2, true};
    case SocialNotifyType::LikeFarm:
    case SocialNotifyType::SitTogether:  // which is a deed of both
      return {3, true};
    case SocialNotifyType::SendGift:
      return {4, true};
    case SocialNotifyType::ProductHelpNotice:  // of which many are given one by one
      return {.points = 1, .isInGoods = true};
    case SocialNotifyType::BuyItem:
      return {.points = 2, .isInGoods = true};
    case SocialNotifyType::HelpOrder:
      return {.points = 4, .isInGoods = true};
    case SocialNotifyType::DriveAwayThief:
      return {2};
    case SocialNotifyType::ChaseTogether:  // of each who does, also alone for the other
      return {4};
    default:
      return {};
  }
}

// What has to be open to a player for it. The game offers no other deeds, and the server takes no others.
constexpr UnlockModuleType FeatureFor(SocialNotifyType deed) {
  switch (deed) {
    case SocialNotifyType::BuyItem:
      return UnlockModuleType::GlobalTradingPost;
    case SocialNotifyType::HelpOrder:
      return UnlockModuleType::OrderHelp;
    case SocialNotifyType::ProductHelpNotice:
      return UnlockModuleType::LaborUnion;
    default:
      return UnlockModuleType::FriendAndChat;
  }
}

constexpr int64_t kFriendshipDay = 86'400;  // seconds

// What two friends look forward to on the day of that Unix time. It changes from day to day and differs from
// friend to friend, so that there is always somebody for whom a present or a trip is worth more.
constexpr SocialNotifyType DeedOfDay(int one, int other, int64_t time) {
  using enum SocialNotifyType;
  constexpr std::array kDeeds{SendGift, HelpOrder, BuyItem};
  return kDeeds[size_t((time / kFriendshipDay + one + other) % std::ssize(kDeeds))];
}

// One that was done, in seconds of work.
struct DoneDeed {
  SocialNotifyType type = {};
  int work = 0;
};

// What the next deed of that kind is worth then, in seconds of work, after so many on the same day.
// `inGoods`: what the goods are worth that it gives, if that is known. The day's deed counts half as much
// again.
constexpr int WorkOf(SocialNotifyType deed, int one, int other, int64_t time, int before,
                     std::optional<int> inGoods = {}) {
  const FriendlyDeed usual = FriendshipFor(deed);
  if (usual.isOnceADay && before > 0) return 0;
  const int work = usual.isInGoods && inGoods ? *inGoods : usual.points * kWorkOfAPoint;
  return deed == DeedOfDay(one, other, time) ? work * 3 / 2 : work;
}

// What all of somebody's deeds on one day have brought. Small ones add up. No day counts for more than a long
// evening: whoever has two accounts shall not fill all hearts at once by handing the same goods to and fro.
constexpr int FriendshipBy(std::span<const DoneDeed> ofDay) {
  constexpr int kMostADay = 100;
  int work = 0;
  for (const DoneDeed& deed : ofDay) work += deed.work;
  return std::min(work / kWorkOfAPoint, kMostADay);
}

// A day of two friends, by the points that each has brought. Each goal takes both, and brings both a present.
struct GoodDay {
  int mine = 0, theirs = 0;

  // Behind the last once all are reached.
  template <class Goals>
  auto Next(const Goals& goals) const {
    return std::ranges::find_if(goals,
                                [this](const auto& goal) { return std::min(mine, theirs) < goal.points; });
  }
};

// What two friends build next is what the first of them chooses: the presents of two hearts change places.
struct JointPlan {
  std::map<int, int> instead;  // what comes in place of which
  int heart = 0;               // up to which they have chosen
  FIELDS(instead, heart)

  void Swap(int one, int other) {
    const auto place = [this](int present) {
      const auto found = std::ranges::find(instead, present, [](const auto& entry) { return entry.second; });
      return found == instead.end() ? present : found->first;
    };
    const int first = place(one), second = place(other);
    instead[first] = other;
    instead[second] = one;
  }
  // The hearts with what they bring these two.
  template <class Hearts>
  Hearts Of(Hearts hearts) const {
    for (auto& heart : hearts)
      for (auto& reward : heart.rewards) reward.id = engine::ValueOr(instead, reward.id, reward.id);
    return hearts;
  }
};

}  // namespace game
