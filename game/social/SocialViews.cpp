/*
 * Gives windows the face, figure, name and elapsed time to show for another player. The functions
 * that take a ws::UserInfo go through AsOfNow, which decides between the details in the message
 * and fresher ones held by FriendsDataManager.
 */
#include "game/social/SocialViews.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/player/catalogue/Avatars.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/friends/FriendItem.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// The server tells of a new name or face only to friends and members of the same clan. What is known of
// others may be older than the message.
const ws::UserInfo& AsOfNow(const ws::UserInfo& told) {
  const FriendsDataManager& people = GameManager::FriendsDataManager();
  const auto isOn = [&](FriendPageType page) {
    return std::ranges::any_of(people.PanelDatas(page), [&](const FriendItemModel& row) {
      return row.ItemData.FriendID == told.userid();
    });
  };
  const bool isFollowed = isOn(FriendPageType::CurrentFriend) || isOn(FriendPageType::GuildFriend);
  // Someone on neither list, or listed but without stored details, is shown as the message tells.
  // The result refers either to the argument or to the manager's data, so callers should use it at
  // once and not keep it.
  const ws::UserInfo* known = isFollowed ? people.KnownUserInfo(told.userid()) : nullptr;
  return known ? *known : told;
}

}  // namespace

std::string FaceOf(const ws::UserInfo& user) {
  return ItemArt::GetAvatarSprite(std::to_string(AsOfNow(user).faceurl()), user.userid());
}
std::string FigureOf(const ws::UserInfo& user) {
  return ItemArt::GetAvatarModel(std::to_string(AsOfNow(user).faceurl()), user.userid());
}
std::string FaceOf(const LocalUser& user) { return ItemArt::GetAvatarSprite(user.faceURL, user.userID); }
std::string NicknameOf(const ws::UserInfo& user) { return AsOfNow(user).nickname(); }

int UserNumber(std::string_view userId) { return AvatarUtils::ConvertToNumber(userId); }

Phrase TimeSince(int64_t time) {
  // A time slightly ahead of the clock counts as just now: at 1000, a stamp of 1010 gives -10,
  // which becomes 0.
  return SocialSdkViewUtils::GetIntervalByStamp(std::max<int64_t>(0, DateUtil::NewDate() - time));
}

Vec2 ScreenMiddle() { return Run::Get<Canvases>().Window() / 2.f; }

}  // namespace game
