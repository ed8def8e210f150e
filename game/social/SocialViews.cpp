#include "game/social/SocialViews.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/player/catalogue/Avatars.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

std::string FaceOf(const ws::UserInfo& user) {
  return ItemArt::GetAvatarSprite(std::to_string(user.faceurl()), user.userid());
}
std::string FaceOf(const LocalUser& user) { return ItemArt::GetAvatarSprite(user.faceURL, user.userID); }

int UserNumber(std::string_view userId) { return AvatarUtils::ConvertToNumber(userId); }

Phrase TimeSince(int64_t time) {
  return SocialSdkViewUtils::GetIntervalByStamp(std::max<int64_t>(0, DateUtil::NewDate() - time));
}

Vec2 ScreenMiddle() { return Run::Get<Canvases>().Window() / 2.f; }

}  // namespace game
