// What brings two friends closer. The server counts the points; the game says beforehand what brings most.
#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <span>

#include "engine/core/Fields.h"
#include "engine/core/Lookup.h"
#include "game/rules/SocialRules.h"
#include "game/rules/UnlockModuleType.h"

namespace game {

// Points for a deed between them. What costs nothing counts once a day from each of the two. All else brings
// the same each time: as long as they do things for each other, what they build grows at a steady rate.
// Nothing for most.
struct FriendlyDeed {
  int points = 0;
  bool isOnceADay = false;
};
constexpr FriendlyDeed FriendshipFor(SocialNotifyType deed) {
  switch (deed) {
    case SocialNotifyType::VisitFarm:
      return {2, true};
    case SocialNotifyType::LikeFarm:
    case SocialNotifyType::SendGift:
    case SocialNotifyType::SitTogether:  // which is a deed of both
      return {3, true};
    case SocialNotifyType::ProductHelpNotice:  // of which many are given one by one
      return {1};
    case SocialNotifyType::BuyItem:
    case SocialNotifyType::DriveAwayThief:
      return {2};
    case SocialNotifyType::ChaseTogether:  // of each who does, also alone for the other
    case SocialNotifyType::HelpOrder:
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

// What the next deed of that kind brings then, after so many on the same day. The day's deed brings more.
constexpr int FriendshipFor(SocialNotifyType deed, int one, int other, int64_t time, int before) {
  constexpr int kOfDay = 2;
  const FriendlyDeed usual = FriendshipFor(deed);
  if (usual.isOnceADay && before > 0) return 0;
  return usual.points + (deed == DeedOfDay(one, other, time) ? kOfDay : 0);
}

// What all of somebody's deeds on the day of that Unix time have brought.
constexpr int FriendshipBy(std::span<const SocialNotifyType> deeds, int one, int other, int64_t time) {
  int points = 0;
  for (size_t i = 0; i < deeds.size(); ++i)
    points += FriendshipFor(deeds[i], one, other, time, int(std::ranges::count(deeds.first(i), deeds[i])));
  return points;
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
