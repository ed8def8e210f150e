// Presents, letters, mail, news, boards and likes.
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialSdkSettings.h"
#include "game/social/VisitHomeModule.h"
#include "game/socialsdk/SocialController.h"
#include "server/Directory.h"
#include "server/features/Gifts.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/social/Friendships.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

constexpr int kCaptain = 90002, kBaker = 90006;

// Sets up what the deeds below use up: two friends, a present and a thank-you letter from the
// captain, clovers for the box, and a mail with coins attached.
void MakeFriends(server::Player& player) {
  for (const int neighbour : {kCaptain, kBaker}) server::Befriend(player.realm, player.id, neighbour);
  server::DeliverGift(player, kCaptain);
  server::SendThanks(player, kCaptain);
  server::GiveItems(player, {{kCloverKey, 20}});
  server::SendMail(player, "mail_welcome", {{kCoinKey, 7}});
}

// Needs at least one mail; the welcome mail from MakeFriends provides it.
int FirstMail() { return GameManager::MailModule().GetAllMailInfo().front().mailid(); }

const DeedList kFriendDeeds(
    {"Friends",
     {{"friend.gift.send",
       [](Doer& me) {
         // Opens the friends list first, as the button belongs to one of its rows. Row 1 is the
         // second, which exists because two friends were made.
         me.Tap({"friendBtn"});
         me.Ask("friends/rows/1/giftSendBtn");
       }},
      {"friend.gift.get", [](Doer& me) { me.Ask([] { GameManager::SendGiftModule().ClaimGifts({1}); }); }},
      {"friend.help.gift.get",
       [](Doer& me) { me.Ask([] { GameManager::SendGiftModule().CollectLetters(); }); }},
      {"resource.clover.box",
       [](Doer& me) {
         me.Ask([] {
           // The client takes the five clovers off its own count before it asks for the box, here
           // from 20 down to 15.
           GameManager::PlayerData().SubItem(kCloverKey, 5);
           GameManager::SendGiftModule().SendCloverBoxReqToSever(1);
         });
       }},
      {"mail.read", [](Doer& me) { me.Ask([] { GameManager::MailModule().SetMailRead(FirstMail()); }); }},
      {"mail.reward.get",
       [](Doer& me) {
         // The mail has to be opened from the list before its content dialog, with the button that
         // claims the coins, is there to tap.
         me.Tap({"mailBtn", "MailDialog/mails/0/mailContentBtn"});
         me.AskForNext("MailContentDialog/sureBtn");
       }},
      {"mail.quick.operation",
       [](Doer& me) {
         // The delete button only brings up a question; the request follows when that is
         // confirmed. This comes after the deeds that read and claim the mail, since they need it
         // to be there.
         me.Tap({"mailBtn", "MailDialog/deleteBtn"});
         me.Ask("MailDeleteDialog/sureBtn");
       }},
      {"friend.like",
       [](Doer& me) { me.Ask([] { FriendsDataManager::FriendLike(std::to_string(kCaptain)); }); }},
      {"friend.build",
       [](Doer& me) {
         me.Ask([] {
           constexpr int kPicnic = 55405;
           // The present is set while the message is built, but the receiver is a nested message
           // and has to be filled in through mutable_user.
           ws::BuildNext request({.present = kPicnic});
           request.mutable_user()->set_userid(std::to_string(kCaptain));
           WebsocketClient::SendEvent("friend.build", request);
         });
       }},
      {"social.follow.action",
       [](Doer& me) {
         me.Ask([] {
           FriendsDataManager& friends = GameManager::FriendsDataManager();
           // Looks the captain up in the client's own list of friends, so the friendship must have
           // reached the client by now.
           friends.SendFansChengReq(friends.GetFriendItemDataById(std::to_string(kCaptain)).ToUserInfo(),
                                    FansActionType::Follow);
         });
       }},
      {"social.add.message",
       [](Doer& me) {
         me.Ask([] {
           // Writes on the player's own board, which leaves a message for the next deed to delete.
           GameManager::SocialMessageBoardModule().SendUserMessage(SocialSdkSettings::GetSelfUserId(),
                                                                   "Hello!");
         });
       }},
      {"social.change.message",
       [](Doer& me) {
         me.Ask([] {
           SocialMessageBoardModule& board = GameManager::SocialMessageBoardModule();
           // Deletes the first message on the board. The list must not be empty, so this has to
           // come after social.add.message.
           board.DeleteMsg(board.MsgList().front().id());
         });
       }},
      {"social.read",
       [](Doer& me) { me.Ask([] { GameManager::SocialRecordModule().PanelNotifyInfoAllRead(); }); }}},
     MakeFriends});

}  // namespace
}  // namespace game
