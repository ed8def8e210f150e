// What brings two friends closer.
#pragma once
#include "game/rules/SocialRules.h"

namespace game {

// Points for a deed between them; nothing for most.
constexpr int FriendshipFor(SocialNotifyType deed) {
  switch (deed) {
    case SocialNotifyType::ProductHelpNotice:  // one piece each time
      return 1;
    case SocialNotifyType::VisitFarm:  // not for who has just been there
    case SocialNotifyType::BuyItem:
      return 2;
    case SocialNotifyType::LikeFarm:  // once a week
    case SocialNotifyType::SendGift:
      return 5;
    case SocialNotifyType::HelpOrder:
      return 10;
    default:
      return 0;
  }
}

}  // namespace game
