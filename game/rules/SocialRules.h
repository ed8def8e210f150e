// What both sides must know about feeds, follows, boards and mail.
#pragma once

namespace game {

// What news can be about. A game keeps a kind to itself that it doesn't know.
enum class SocialNotifyType {
  VisitFarm = 1,
  LikeFarm,
  BuyItem,
  SendGift,
  HelpOrder,
  StealCrop,
  DriveAwayThief,
  FilledClanChest,
  FollowNotice,
  ProductHelpNotice,
  TriggerOthersTrap,
  TriggerSelfTrap,
  SitTogether,
  ChaseTogether
};

enum class FollowReqType { Follow = 1, Fans };
enum class FansActionType { Follow, UnFollow, Remove };

enum class MsgBoardOpType { Read = 1, Delete };
constexpr int kLongestPost = 200;  // characters

enum class MailQuickOptType { ReadAll, DeleteAll };
constexpr int kMailLifetime = 14 * 86400;  // seconds
constexpr int kMostMails = 100;

constexpr int kGiftsADay = 5;  // to friends; the season pass adds some

constexpr int kRaccoonCourage = 4;  // it gives up when it is chased for the so many-th time

enum class CloverChestType { NormalChest = 1, MysteriousChest };

}  // namespace game
