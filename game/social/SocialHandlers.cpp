/*
 * Ties the names of the server's messages to the methods of the social modules that take them.
 * Each Push pairs a name with one method, and the calls chained to it mark how the name is to be
 * treated. A handler takes the message alone or an error code with it, as OnGetCloverRewards does.
 * Names given to Kind get marks without a method.
 */
#include "game/protocol/features/company.pb.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/npc.pb.h"
#include "game/shell/ServerEventManager.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/visit/Meetings.h"

namespace game {

void BindSocialHandlers(ServerEventManager& on) {
  on.Push("user.info.get", &FriendsDataManager::OnQueryUserInfoResp).Question();
  on.Push("game.recommend.friend", &FriendsDataManager::OnGetFriendRecommendResp);
  on.Push("friend.gift.send", &FriendsDataManager::SendFriendGift);
  on.Push("social.follow.info", &FriendsDataManager::GetFollowInfo).Question().WholeState();
  on.Push("social.follow.action", &FriendsDataManager::OnFollowAction);

  on.Push("game.npc.steal.data", &CropStealingModule::InitPushStealDataList).WholeState();
  on.Push("game.npc.steal.recall", &CropStealingModule::AcceptPushOtherNpcStealRecallResp);
  on.Push("game.npc.steal.drive", &CropStealingModule::AcceptPushSelfNpcStealDriveResp);
  on.Push("npc.steal.apply", &CropStealingModule::AcceptNpcStealRsp);
  on.Push("npc.steal.drive.deal", &CropStealingModule::AcceptNpcDealStealDriveRsp);
  on.Push("npc.get.steal.reward", &CropStealingModule::AcceptPushSelfNpcStealRecallResp);
  on.Push("npc.steal.recall", &CropStealingModule::AcceptPushSelfNpcStealRecallRsp);

  // This handler starts placing boxes on the island, and those of the letters put a bubble over
  // the letter box, so they depend on the scene.
  on.Push("game.friend.gift.change", &SendGiftModule::OnPushSendFriendGiftInfo).AfterScene();
  // Each push overwrites the count of gifts left for today, so the latest alone is enough.
  on.Push("game.friend.gift.count", &SendGiftModule::OnPushSendFriendGiftCount).AfterScene().WholeState();
  on.Push("game.friend.help.gift", &SendGiftModule::OnPushSendHelperGiftInfo).AfterScene();
  on.Push("game.friend.help.gift.change", &SendGiftModule::OnPushSendFriendHelpGiftInfo).AfterScene();
  // The chest list and its refresh time are replaced as a whole, so an earlier push has nothing
  // that a later one lacks.
  on.Push("game.clover.chest.info", &SendGiftModule::OnPushCloverBox).WholeState();
  // Answers SendCloverBoxReqToSever. The handler needs the error code, as it shows a toast instead
  // of the rewards when the server refuses.
  on.Push("resource.clover.box", &SendGiftModule::OnGetCloverRewards);
  // ClaimGifts sends this request, and the handler waits a moment before it places what came.
  on.Push("friend.gift.claim", &SendGiftModule::OnGetUserSendGiftResp).Question().WholeState();
  // CollectLetters asks for this right after its claim, and the answer replaces the letters.
  on.Push("friend.help.gift.info", &SendGiftModule::OnGetUserHelpGift).Question().WholeState();

  // Not marked as a whole state: the handler merges mails by id, so skipping one push for a later
  // one could lose mails.
  on.Push("game.mail.box.info", &MailModule::OnPushMailBoxInfo);
  // Whatever the name suggests, the handler adds nothing: it erases the mails whose ids the
  // message lists.
  on.Push("mail.add", &MailModule::OnPushFailureMailId);

  on.Push("game.friend.plan", &FriendsDataManager::OnPlan);
  on.Push("friend.visit.user", &VisitHomeModule::OnGetFriendBaseInfoResp).Question();
  on.Push("game.friend.where", &Meetings::OnWhereabouts);
  on.Push("game.friend.sit", &Meetings::OnSitDown);
  on.Push("friend.asset.get", &VisitHomeModule::OnGetPersonAsset).Question();

  on.Push("game.social.change.message", &SocialMessageBoardModule::GetUserMessageChange);
  on.Push("social.message.info", &SocialMessageBoardModule::GetUserMessageInfo).Question().WholeState();
  on.Push("social.add.message", &SocialMessageBoardModule::OnPosted);
  on.Push("social.change.message", &SocialMessageBoardModule::OnChanged);

  on.Push("social.read", &SocialRecordModule::OnRead);
  on.Push("social.list", &SocialRecordModule::AcceptSocialNotifyList).Question().WholeState();
  on.Push("game.social.notify.new", &SocialRecordModule::AcceptSocialNotifyUpdate);

  // No method is bound to these names here; only their marks are set.
  on.Kind("friend.recommend.list").Question();
  for (const char* seen : {"friend.sit", "friend.where"}) on.Kind(seen).Question();  // nothing is kept
  on.Kind("friend.gift.buy").TellsRefusal();
}

}  // namespace game
