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

// Points for a deed between them. What costs nothing counts once a day from each of the two. All else counts
// each time: as long as they do things for each other, what they build comes nearer. Nothing for most.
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
      return {5, true};
    case SocialNotifyType::SitTogether:  // which is a deed of both
      return {3, true};
    case SocialNotifyType::BuyItem:
    case SocialNotifyType::ProductHelpNotice:
    case SocialNotifyType::DriveAwayThief:
      return {1};
    case SocialNotifyType::ChaseTogether:  // of each who does, also alone for the other
      return {5};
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
// An island is liked once in each: the number of the one in which that Unix time lies. They begin on Mondays.
constexpr int64_t WeekOfLikes(int64_t time) { return (time / kFriendshipDay + 3) / 7; }

// Each day the two have goals that only both can reach, one after the other: so many deeds by either, and no
// two of them of the same kind. Who does what is for them to agree on, since help and purchases need a friend
// who asks or sells.
constexpr std::array kGoalsOfDay{2, 3};

// The deeds of a day that count for those goals; empty: still to do.
struct GoodDay {
  using Deeds = std::array<SocialNotifyType, kGoalsOfDay.back()>;
  Deeds mine{}, theirs{};

  // Of what either has done. What both have done counts for who has less; if they have as much, for the first
  // of the two: both see the same.
  constexpr GoodDay(std::span<const SocialNotifyType> byMe, std::span<const SocialNotifyType> byThem,
                    bool amFirst = true) {
    const auto has = [](std::span<const SocialNotifyType> deeds, SocialNotifyType deed) {
      return std::ranges::find(deeds, deed) != deeds.end();
    };
    const auto left = [](const Deeds& places) { return std::ranges::count(places, SocialNotifyType()); };
    const auto count = [&](Deeds& places, SocialNotifyType deed) {
      const auto free = std::ranges::find(places, SocialNotifyType());
      if (free != places.end() && !has(mine, deed) && !has(theirs, deed)) *free = deed;
    };
    for (const SocialNotifyType deed : byMe)
      if (!has(byThem, deed)) count(mine, deed);
    for (const SocialNotifyType deed : byThem)
      if (!has(byMe, deed)) count(theirs, deed);
    for (const SocialNotifyType deed : amFirst ? byMe : byThem)
      if (has(byMe, deed) && has(byThem, deed))
        count(left(mine) + amFirst > left(theirs) ? mine : theirs, deed);
  }
  // So many goals.
  constexpr int Reached() const {
    const auto isReached = [this](int ofEach) {
      return mine[size_t(ofEach - 1)] != SocialNotifyType() &&
             theirs[size_t(ofEach - 1)] != SocialNotifyType();
    };
    return int(std::ranges::count_if(kGoalsOfDay, isReached));
  }
  // What either has to do for the next goal, or for the last.
  constexpr int OfEach() const {
    return kGoalsOfDay[size_t(std::min(Reached(), int(kGoalsOfDay.size()) - 1))];
  }
};

// What two friends look forward to on the day of that Unix time. It changes from day to day and differs from
// friend to friend, so that there is always somebody for whom a present or a trip is worth more.
constexpr SocialNotifyType DeedOfDay(int one, int other, int64_t time) {
  using enum SocialNotifyType;
  constexpr std::array kDeeds{SendGift, HelpOrder, BuyItem};
  return kDeeds[size_t((time / kFriendshipDay + one + other) % std::ssize(kDeeds))];
}

// What the next deed of that kind brings then, after so many on the same day: the first one of the day's deed
// brings more.
constexpr int FriendshipFor(SocialNotifyType deed, int one, int other, int64_t time, int before) {
  constexpr int kOfDay = 10;
  const FriendlyDeed usual = FriendshipFor(deed);
  if (usual.isOnceADay && before > 0) return 0;
  return usual.points + (before == 0 && deed == DeedOfDay(one, other, time) ? kOfDay : 0);
}

// What two friends build next is what both have chosen: then the presents of two hearts change places.
struct JointPlan {
  std::map<int, int> instead;  // what comes in place of which
  int heart = 0;               // up to which they have agreed
  std::map<int, int> wishes;   // what each of them has chosen since, by their ids
  FIELDS(instead, heart, wishes)

  int WishOf(int player) const { return engine::ValueOr(wishes, player); }  // 0: none yet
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
