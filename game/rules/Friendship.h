// What brings two friends closer.
#pragma once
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

}  // namespace game
