/*
 * Puts a player's data into one row of the friends window and ties the row's buttons to visits,
 * gifts, dialogs and answers. ShowPlayer fills what the kinds of row share, and the row's own
 * method then adds to that or writes over it. The handlers hold copies of the id, user info or
 * invitation, so they don't depend on the data passed in for the fill. Some steps read back what
 * an earlier one has shown or hidden, so their order matters.
 */
#include "game/social/friends/FriendRows.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/guild/GuildModule.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/rules/TaskType.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/users/UserState.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(CurFriendItemViewsHolder, View)
VIEW(AddFriendItemViewsHolder, View)
VIEW(FriendRequestCell, View)
WIDGET(AddFriendAdapter)

void PlayerRow::ShowPlayer(const FriendItemData& player) {
  avatarIcon->sprite = FaceOf(player.ToUserInfo());
  nameText->Set(player.Nickname);
  GameManager::GoldenPassModule().SetBpGoldenName(
      *nameText, GameManager::FriendsDataManager().GetExDataByFriendId(player.FriendID).goldenName);
  // A bare number. Rows of strangers and requests write "level_lv" over it, so they must set their
  // level after this call.
  levelText->Set(std::to_string(player.Level));
}

void PlayerRow::LeadToIsland(std::initializer_list<Button*> buttons, const FriendItemData& player) {
  // Settled when the row is filled, not at the tap: IsOrderHelp leads to the trading post's
  // orders, otherwise it is a plain visit.
  const VisitMode mode = player.IsOrderHelp ? VisitMode::TradingPostHelp : VisitMode::Friend;
  for (Button* button : buttons) {
    button->onClick.Set(
        [mode, user = player.ToUserInfo()] { GameManager::VisitHomeModule().CallOnPerson(user, mode); });
  }
}

// --- Friends ---

void CurFriendItemViewsHolder::UpDateView(const FriendItemData& player) {
  FriendsDataManager& friends = GameManager::FriendsDataManager();
  // False for a system friend, which switches off the login time, the intimacy, the help marker
  // and both the gift button and its marker.
  const bool isPlayer = !friends.CheckSystemFriend(UserNumber(player.FriendID));
  ShowPlayer(player);
  ShowLastSeen(player.FriendID);
  loginTimeText->object->SetActive(isPlayer && FriendsDataManager::ShowOnlineTime());
  // A clan member need not be a friend. Whoever isn't one passes 0, which hides the intimacy
  // button.
  ShowIntimacy(player.FriendID, isPlayer && friends.IsFriendById(player.FriendID) ? player.IntimacyCount : 0);
  // Button and marker exclude each other: a real player shows the button until SendLimitGift is
  // set and the marker from then on, a system friend neither.
  giftSendBtn->object->SetActive(isPlayer && !player.SendLimitGift);
  giftMarker->object->SetActive(isPlayer && player.SendLimitGift);
  const int gain = Intimacy::GainBy(SocialNotifyType::SendGift, player.FriendID);
  giftGain->object->SetActive(gain > 0);
  giftGain->Set(fmt::format("+{}", gain));
  helpMarker->SetActive(isPlayer && player.IsOrderHelp);
  // Reads back the marker set just above, so these two lines must keep their order.
  visitBtn->text = LanguageHelper::Text(helpMarker->ActiveSelf() ? "visit_help" : "friend_visit");
  const VisitHomeModule& visit = GameManager::VisitHomeModule();
  // On this friend's own island there is nowhere to go, so both the visit and the stall button
  // disappear.
  const bool isHost = visit.IsVisitingFriend() && visit.visitPersonInfo.userid() == player.FriendID;
  visitBtn->object->SetActive(!isHost);
  stallBtn->object->SetActive(!isHost && IsOpen(UnlockModuleType::GlobalTradingPost) &&
                              friends.GetExDataByFriendId(player.FriendID).sells);
  // Looks at whether the gift button and the help marker are shown, so it has to follow the lines
  // that decide that.
  PointAtTask(player);

  LeadToIsland({visitBtn.Get()}, player);
  stallBtn->onClick.Set([user = player.ToUserInfo()] {
    GameManager::VisitHomeModule().CallOnPerson(user, VisitMode::Trading);
  });
  giftSendBtn->onClick.Set([id = player.FriendID] { GameManager::FriendsDataManager().GiveGift(id); });
  rowBtn->onClick.Set([user = player.ToUserInfo()] {
    // Asked at the tap, not at the fill. During the guide the tap skips the dialog and goes
    // straight to the island.
    if (Run::Get<Situation>().IsInGuide())
      GameManager::VisitHomeModule().CallOnPerson(user);
    else
      VisitUserHomeDialog::ShowDialog(user);
  });
}

void CurFriendItemViewsHolder::ShowLastSeen(const std::string& userId) {
  const bool isHere = SocialSdk::UserStateMod().GetUserStateData(userId).stateType == UserStateType::OnLine;
  loginTimeText->Set(Phrase::Colored(isHere ? "#76c364" : "#c39764", GuildModule::GetUserState(userId)));
}

void CurFriendItemViewsHolder::ShowIntimacy(const std::string& userId, int count) {
  intimacyButton->object->SetActive(count != 0);
  intimacyNumber->Set(std::to_string(count));
  // The icon follows the count even at 0, when the button is hidden.
  intimacyIcon->sprite = Intimacy::GetIntimacyIcon(Intimacy::GetIntimacyConfByCount(count));
  intimacyButton->onClick.Set(
      [this, userId] { CommonBaseBubble::Open<IntimacyListBubble>(*intimacyIcon->object, userId); });
}

void CurFriendItemViewsHolder::PointAtTask(const FriendItemData& player) {
  TaskModule& tasks = GameManager::TaskModule();
  // A task may want gifts in general or carry this friend's own number; either will do, but a
  // hidden button gets no arrow.
  if (giftSendBtn->object->ActiveSelf() &&
      (tasks.IsTask(int(TaskType::SendGiftCount)) || tasks.IsTask(UserNumber(player.FriendID))))
    tasks.AddArrow(*giftSendBtn->object);
  if (helpMarker->Active() && tasks.IsTask(int(TaskType::HelpFriend))) tasks.AddArrow(*visitBtn->object);
}

// --- Others ---

void AddFriendItemViewsHolder::UpDateView(const FriendItemModel& row) {
  ShowPlayer(row.ItemData);
  // Fans and followed players keep the bare level from ShowPlayer; on the other pages it becomes a
  // phrase.
  const bool isStranger = row.PageType != FriendPageType::Fans && row.PageType != FriendPageType::Following;
  if (isStranger) levelText->Set(LanguageHelper::Format("level_lv", row.ItemData.Level));
  // The enumerator's name doubles as the name of the widget's state, so Fans and Following can't
  // be renamed in one place alone.
  page->SetCurrentState(isStranger ? "AddFriend" : EnumName(row.PageType));

  const ws::UserInfo user = row.ItemData.ToUserInfo();
  addBtn->object->SetActive(isStranger &&
                            !GameManager::FriendsDataManager().IsFriendById(row.ItemData.FriendID));
  addBtn->SetInteractable(!GameManager::FriendsDataManager().HasAsked(user.userid()),
                          LanguageHelper::Text("friend_add_friend_toast"));
  // Whoever was asked stays in the list: the next tap there would ask whoever has moved up.
  addBtn->onClick.Set([user, button = Ref(addBtn.Get())] {
    // The callback may come after the row has gone, hence the Ref that is tested before use.
    GameManager::FriendsDataManager().AskForFriendship(user.userid(), [button] {
      if (button) button->interactable = false;
    });
  });
  removeFansBtn->onClick.Set(
      [user] { GameManager::FriendsDataManager().SendFansChengReq(user, FansActionType::Remove); });
  unFollowBtn->onClick.Set(
      [user] { GameManager::FriendsDataManager().SendFansChengReq(user, FansActionType::UnFollow); });
  // Here the row itself leads to the island too, where a friend's row opens a dialog outside the
  // guide.
  LeadToIsland({visitBtn.Get(), rowBtn.Get()}, row.ItemData);
}

void AddFriendAdapter::SetViewsHolderData(const Holder& holder, const FriendItemModel& row) {
  holder.cell->UpDateView(row);
}

void FriendRequestCell::SetShowInfo(const FriendItemModel& request) {
  const FriendItemData& player = request.ItemData;
  look->SetCurrentState(request.State);
  // A note is no player: its Nickname holds a language key, and nothing beyond the text is filled
  // in.
  if (request.State == FriendRequestState::Note) return note->Set(LanguageHelper::Text(player.Nickname));
  ShowPlayer(player);
  levelText->Set(LanguageHelper::Format("level_lv", player.Level));
  rowBtn->onClick.Set([user = player.ToUserInfo()] { VisitUserHomeDialog::ShowDialog(user); });
  const std::optional<LocalGroupInvite>& invite = request.invite;
  plea->Set(LanguageHelper::Text(!invite                                ? "Received_request_from"
                                 : invite->groupType == GroupType::Clan ? "Received_clan_invitation_from"
                                                                        : "Received_invitation_from"));
  if (invite) {
    // Being shown is enough to count as read; no tap is needed.
    TeamInviteHandler::MarkRead(*invite);
    // Takes the place of the profile dialog set above, so it must come later.
    rowBtn->onClick.Set([invite = *invite] { TeamInviteHandler::Ask(invite); });
    for (const auto& [button, accepts] : {std::pair{disagreeBtn.Get(), false}, {agreeBtn.Get(), true}})
      button->onClick.Set(
          [invite = *invite, accepts = accepts] { TeamInviteHandler::Respond(invite, accepts); });
    // Keeps the friend request handlers below from replacing the answers to the invitation.
    return;
  }
  // The answers are numbers: -1 declines, 0 cancels, and 1, sent by agreeBtn below, accepts.
  for (const auto& [button, answer] : {std::pair{disagreeBtn.Get(), -1}, {cancelBtn.Get(), 0}}) {
    button->onClick.Set([id = player.FriendID, answer = answer] {
      GameManager::FriendsDataManager().FriendRequestHandle(id, answer);
    });
  }
  agreeBtn->onClick.Set([id = player.FriendID] {
    FriendsDataManager& friends = GameManager::FriendsDataManager();
    // Only accepting has to pass this check, made at the tap; declining and cancelling go through
    // without it.
    if (friends.CheckIsAcceptFriendRequest()) friends.FriendRequestHandle(id, 1);
  });
}

}  // namespace game
