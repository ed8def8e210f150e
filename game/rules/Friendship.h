// What brings two friends closer. The server counts the points; the game says beforehand what brings most.
#pragma once
#include <array>
#include <cstdint>

#include "game/rules/SocialRules.h"

namespace game {

// Points for a deed between them; nothing for most. Each kind counts once a day from each of the two: a loaf
// bought ten times is no better than ten loaves.
constexpr int FriendshipFor(SocialNotifyType deed) {
  switch (deed) {
    case SocialNotifyType::VisitFarm:
    case SocialNotifyType::BuyItem:
    case SocialNotifyType::ProductHelpNotice:
      return 2;
    case SocialNotifyType::LikeFarm:
    case SocialNotifyType::SendGift:
      return 5;
    case SocialNotifyType::HelpOrder:
      return 10;
    default:
      return 0;
  }
}

constexpr int64_t kFriendshipDay = 86'400;  // seconds

// Each day the two have a goal that only both can reach: so many kinds of deeds by either. A visit and a
// present are always possible.
constexpr int kDeedsOfEach = 2;

// What two friends look forward to on the day of that Unix time. It changes from day to day and differs from
// friend to friend, so that there is always somebody for whom a present or a trip is worth more.
constexpr SocialNotifyType DeedOfDay(int one, int other, int64_t time) {
  using enum SocialNotifyType;
  constexpr std::array kDeeds{SendGift, HelpOrder, BuyItem};
  return kDeeds[size_t((time / kFriendshipDay + one + other) % std::ssize(kDeeds))];
}

// The same points, with those that the deed of the day brings besides.
constexpr int FriendshipFor(SocialNotifyType deed, int one, int other, int64_t time) {
  constexpr int kOfDay = 10;
  return FriendshipFor(deed) + (deed == DeedOfDay(one, other, time) ? kOfDay : 0);
}

}  // namespace game
