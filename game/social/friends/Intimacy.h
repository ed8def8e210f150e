// The levels of friendship. The server counts the points.
#pragma once
#include <optional>

#include "engine/core/Phrase.h"
#include "game/config/records/SocialConfig.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/Friendship.h"
#include "game/rules/SocialRules.h"

namespace game {

struct Intimacy {
  static int MyNumber();
  // The deeds that bring points.
  static std::vector<int> NotifyInfoTypeList();

  static const std::vector<IntimacyConfigConfData>& GetIntimacyShowList();
  // With what they bring the player and that friend, who may have chosen.
  static std::vector<IntimacyConfigConfData> HeartsWith(const std::string& userId);
  // At least 1.
  static int IntimacyMaxCount();
  // The first whose threshold isn't below the count, else the last. Null only when there are no levels.
  static const IntimacyConfigConfData* GetIntimacyConfByCount(int count);
  static const IntimacyConfigConfData* GetIntimacyConfByLevel(int level);
  // Where two friends are on their way from heart to heart.
  struct Way {
    std::optional<IntimacyConfigConfData> last;  // none before the first
    std::vector<IntimacyConfigConfData> ahead;   // the next one first
    bool mayChoose = false;                      // what they build next isn't settled yet
    const IntimacyConfigConfData* Next() const { return ahead.empty() ? nullptr : &ahead.front(); }
    int Start() const { return last ? last->intimacy : 0; }
  };
  // That of the player and that friend: see HeartsWith.
  static Way WayAt(int count, const std::string& userId);
  // So many points, and what they help to build once the two have settled that.
  static Phrase TextFor(int gain, const std::string& userId);
  // What its heart brings each of the two, in words.
  static Phrase PresentOf(const IntimacyConfigConfData& level);
  // The closest friend with whom a heart has brought that. Empty when there is none.
  static Phrase GiverOf(int item);
  // Celebrates the heart that the two have just filled, if they have.
  static void CelebrateHeart(int countBefore, const ws::UserInfoEx& theirFriend);
  // Names the next heart and its present. Empty once all are reached.
  static Phrase NextHeart(int count, const std::string& userId);
  // What the two have done today, and the goal that they can reach next: null once they have reached all.
  static GoodDay Today(const std::string& userId);
  static const GoalOfDayConfData* NextGoal(const GoodDay& day);
  // Celebrates the goal that they have reached since, and names what comes next.
  static void CelebrateDay(const GoodDay& before, const std::string& userId);
  // Says what the player has done for them, and how much closer that has brought the two. The server alone
  // knows, and is asked: so that comes after the deed has been sent.
  static void TellDeed(const std::string& userId, Phrase deed, bool onlyIfCloser = false);
  // Tells the player what their help has brought them.
  static void TellHelper(const std::vector<ItemConf>& reward, const std::string& userId);
  // What brings the player and them closest on that day.
  static SocialNotifyType DeedOfDay(const std::string& userId, int inDays = 0);
  static Phrase NameOf(SocialNotifyType deed);
  // What the player can do for their friendship today, and what of that they have done. What brings most
  // comes first.
  struct Deed {
    SocialNotifyType type;
    std::string_view icon;
    int gain = 0;  // usually; 0 once no more counts today
    bool isDone = false, isOfDay = false;
  };
  static std::vector<Deed> DeedsOfToday(const std::string& userId);
  // What the next deed of that kind adds to the player's friendship with them today: with these goods, or
  // else usually.
  static int GainBy(SocialNotifyType deed, const std::string& userId,
                    const std::vector<ItemConf>& goods = {});
  // Of that level; Image::grey shows one that isn't reached.
  static std::string GetIntimacyIcon(const IntimacyConfigConfData* level) {
    return level ? level->intimacyName : "heart";
  }
};

}  // namespace game
