// What brings two friends closer. The server counts the points; the game says beforehand what brings most.
#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Lookup.h"
#include "game/rules/SocialRules.h"
#include "game/rules/UnlockModuleType.h"

namespace game {

// Friendship grows with the work that a deed gives the other or spares them: by four points a minute. What is
// paid for spares them little: they would have sold it to anybody.
constexpr int kWorkOfAPoint = 15;  // seconds
constexpr int kTradeForAGift = 5;  // so much has to be bought to count as much as what is given

// What a deed between them usually brings; nothing for most. What costs nothing counts once a day from each
// of the two, all else each time. Goods are worth what orders pay for them.
struct FriendlyDeed {
  int points = 0;
  bool isOnceADay = false, isInGoods = false, isPaid = false;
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
      return {.points = 1, .isInGoods = true, .isPaid = true};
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
// friend to friend, so that there is always somebody for whom a present or a trip is worth more. No raccoon
// comes to neighbours, and a stall may be empty: these can be done for anybody.
constexpr SocialNotifyType DeedOfDay(int one, int other, int64_t time) {
  using enum SocialNotifyType;
  constexpr std::array kDeeds{SendGift, HelpOrder};
  return kDeeds[size_t((time / kFriendshipDay + one + other) % std::ssize(kDeeds))];
}

// What one of two friends has done for the other on one day. Both sides promise and give by this alone.
struct FriendlyDay {
  std::set<SocialNotifyType> kinds;
  int work = 0;  // in seconds

  // By the news between the two: each tells the work of that day up to then.
  template <class News>
  static FriendlyDay Of(News&& between, const std::string& doer, int64_t time) {
    FriendlyDay day;
    for (const auto& deed : between) {
      if (deed.fromuser().userid() != doer || deed.createtime() / kFriendshipDay != time / kFriendshipDay)
        continue;
      day.work = std::max(day.work, deed.work());
      day.kinds.insert(SocialNotifyType(deed.notifytype()));
    }
    return day;
  }

  // Small deeds add up. No day counts for more than a long evening: whoever has two accounts shall not fill
  // all hearts at once by handing the same goods to and fro.
  static constexpr int kMost = 100;
  int Points() const { return std::min(work / kWorkOfAPoint, kMost); }

  // With one more deed. `inGoods`: the work in the goods that change hands, if they are known. The day's deed
  // counts half as much again.
  FriendlyDay With(SocialNotifyType deed, int one, int other, int64_t time,
                   std::optional<int> inGoods = {}) const {
    const FriendlyDeed usual = FriendshipFor(deed);
    FriendlyDay after = *this;
    if (!after.kinds.insert(deed).second && usual.isOnceADay) return after;
    int more = usual.points * kWorkOfAPoint;
    if (usual.isInGoods && inGoods)
      more = usual.isPaid ? (*inGoods + kTradeForAGift - 1) / kTradeForAGift : *inGoods;
    after.work += deed == DeedOfDay(one, other, time) ? more * 3 / 2 : more;
    return after;
  }
};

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
