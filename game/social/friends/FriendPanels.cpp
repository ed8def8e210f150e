/*
 * Opens, draws and updates the pages of the friends window, apart from the news. A page draws
 * itself on opening from what FriendsDataManager holds for its type, and hears of later changes
 * through EventFriendRefrsh. The base's OpenPanel already calls RefreshFriendPanel, so whatever
 * that reads has to be set before the base is called. Friends and clan share the gift count and
 * the kind of row. Searching goes in steps instead: ids come first, and rows once the profiles
 * have been asked for.
 */
#include "game/social/friends/FriendPanels.h"

#include "engine/core/Phrase.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/views/SearchBar.h"
#include "game/net/Underway.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/SocialFwd.h"
#include "game/rules/Pace.h"
#include "game/rules/SocialRules.h"
#include "game/rules/TaskType.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/FriendRows.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/UserInfoCache.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(FriendPanel, View)
VIEW(FriendSortBubble, View)
VIEW(FriendGuildPanel, View)
VIEW(FriendAddPanel, View)
VIEW(FriendRequsetPanel, View)
VIEW(FansPanel, View)

namespace {

// The row that the task at hand leads to. Without one, the task stops leading.
int GetTaskIndex(const FriendPage& page) {
  TaskModule& tasks = GameManager::TaskModule();
  for (int i = 0; i < std::ssize(page); ++i) {
    const FriendItemData& player = page[size_t(i)].ItemData;
    const bool wantsGift = tasks.arrowInfo == int(TaskType::SendGiftCount) && !player.SendLimitGift;
    const bool wantsHelp = tasks.arrowInfo == int(TaskType::HelpFriend) && player.IsOrderHelp;
    // `arrowInfo` holds either a kind of task or the number of one player. For a kind of task the
    // first row is passed over: if rows 0 and 1 both still lack today's gift, the result is 1. A
    // player's number may match any row, the first too.
    if ((i > 0 && (wantsGift || wantsHelp)) || tasks.arrowInfo == UserNumber(player.FriendID)) return i;
  }
  tasks.EndLeading();
  // Also the result for an empty page, so the caller has to check for that before it scrolls.
  return 0;
}

}  // namespace

void FriendPageBase::OpenPanel() {
  TabPanelBase::OpenPanel();
  Listen<EventFriendRefrsh>([this](const EventFriendRefrsh& change) {
    if (change.type == PanelType()) OnChange(change);
  });
  RefreshFriendPanel();
}

// Refers to the manager's own data. Pages that sort or filter must copy it first, as the friends
// and the requests do.
const FriendPage& FriendPageBase::Rows() const {
  return GameManager::FriendsDataManager().PanelDatas(PanelType());
}

// --- Friends and the clan ---

void GiftPageBase::OpenPanel() {
  FriendPageBase::OpenPanel();
  bpEntranceBut->SetActive(
      IsOpen(UnlockModuleType::GoldenPassModule) &&
      GameManager::GoldenPassModule().GetBuffUnLockLevel(int(BuffType::FriendSendGiftCount)) > 0);
  sendGiftBtn->onClick.Set([this] {
    CommonBaseBubble::Open<CommonInfoBubble>(*sendGiftBtn->object,
                                             {.Des = LanguageHelper::Text("friend_gift_rule")},
                                             CommonBaseBubble::Side::Down);
  });
}

void GiftPageBase::ShowRows(FriendPage page, Phrase count) {
  // `page` is read here and in the next line before it is moved into the rows.
  panelTips->SetActive(page.empty());
  curDesLabel->Set(page.empty() ? Phrase() : std::move(count));
  sendGiftContText->Set(std::to_string(GameManager::SendGiftModule().FriendGiftCounts));
  // Each cell is filled through ShowRow, which is where the friends page adds its invitations.
  rows.Show(std::move(page), [this](CurFriendItemViewsHolder& cell, const FriendItemModel& row) {
    ShowRow(cell, row.ItemData);
  });
}

// Only the server knows who asks for help now: what was known before may be long over. The list comes with
// the answer, so that it needn't be sorted anew under a finger.
void FriendPanel::OpenPanel() {
  constexpr float kPatience = 0.7f;  // seconds
  // Set before the base opens the page, since that draws at once and RefreshFriendPanel holds the
  // rows back while this is true.
  waits_ = Underway::Has("user.info.get");
  GiftPageBase::OpenPanel();
  // Drops a timer that an earlier opening may have left.
  CancelInvokes();
  // If no answer has come after 0.7 seconds, the friends known so far are shown. A later answer
  // still redraws them.
  if (waits_) Invoke(kPatience, [this] { OnChange({}); });
  sortBtn->onClick.Set([this] { CommonBaseBubble::Open<FriendSortBubble>(*sortBtn->object, *this); });
  TurnSortArrow(false);
}

void FriendPanel::TurnSortArrow(bool up) {
  sortBubbleArrow->object->SetLocalRotation(glm::angleAxis(glm::radians(up ? 90.f : -90.f), Vec3(0, 0, 1)));
}

void FriendPanel::ToggleSortType(FriendSort sort) {
  friendSort_ = sort;
  rows->SortAnew();
  RefreshFriendPanel();
}

// Serves both the event and the timer. Neither needs the argument, as the whole page is read anew.
void FriendPanel::OnChange(const EventFriendRefrsh&) {
  waits_ = false;
  RefreshFriendPanel();
}

FriendPage FriendPanel::GetFriendItemModelList() const {
  FriendPage page = Rows();
  // System friends at the head of the page keep their places; sorting starts at the first row that
  // is not one. If there is none, nothing is sorted.
  const auto players = std::ranges::find_if_not(page, [](const FriendItemModel& row) {
    return GameManager::FriendsDataManager().CheckSystemFriend(UserNumber(row.ItemData.FriendID));
  });
  // Sorts from high to low, first by the call for help, if that is the chosen order, and then by
  // intimacy. Take A with 50, B with 10 and C with 30, where B and C ask for help: NeedHelp gives
  // C, B, A, and Intimacy gives A, C, B. Equal rows keep their order.
  std::ranges::stable_sort(players, page.end(), std::greater(), [this](const FriendItemModel& row) {
    const bool isCalling = friendSort_ == FriendSort::NeedHelp && row.ItemData.IsOrderHelp;
    return std::pair(isCalling, row.ItemData.IntimacyCount);
  });
  return page;
}

void FriendPanel::ShowRow(CurFriendItemViewsHolder& cell, const FriendItemData& player) {
  const std::string& id = player.FriendID;
  cell.UpDateView(player);
  // The button is offered only if the window was opened for inviting, to players with no known
  // clan who are not system friends.
  const bool mayInvite = invitesToClan && UserDB::GetUserInfo(id).clanID.empty() &&
                         !GameManager::FriendsDataManager().CheckSystemFriend(UserNumber(id));
  // Set either way before the early return, as a cell may have shown another player before.
  cell.inviteBtn->object->SetActive(mayInvite);
  if (!mayInvite) return;
  // Has to come after UpDateView, which fills the cell as for any friend. Here the invitation
  // takes the place of the gift.
  for (Object* present : {cell.giftSendBtn->object, cell.giftMarker->object}) present->SetActive(false);
  cell.inviteBtn->SetInteractable(!invited_.contains(id), LanguageHelper::Text("apply_success"));
  cell.inviteBtn->onClick.Set([this, id] {
    GuildModule::InviteToClan(id);
    // Noted at once, without waiting for an answer, so that the redraw disables the button and a
    // second tap can't send the invitation again.
    invited_.insert(id);
    RefreshFriendPanel();
  });
}

void FriendPanel::RefreshFriendPanel() {
  sortBtn->text = LanguageHelper::Text(friendSort_ == FriendSort::Intimacy ? "friendSort_Intimacy"
                                                                           : "friendSort_NeedHelp");
  // The label of the sort button above is set even while the page waits; only the rows and their
  // count are held back.
  if (waits_) return;
  // Read before ShowRows fills the list. The page scrolls to the task's row only on the first
  // filling, so that later refreshes don't pull the list from under the player.
  const bool isNew = rows->Count() == 0;
  const FriendPage page = GetFriendItemModelList();
  // The count is that of the whole page, system friends included.
  ShowRows(page, LanguageHelper::Format("friend_number", page.size(),
                                        GameManager::FriendsDataManager().GetMaxFriendNum()));
  if (isNew && !page.empty() && GameManager::TaskModule().IsTask(0)) rows->ScrollTo(GetTaskIndex(page));
}

void FriendSortBubble::SetBubbleData(FriendPanel& page) {
  page_ = &page;
  page.TurnSortArrow(true);
  // The value of FriendSort picks the state by its index, so the states must stand in the order
  // Intimacy (0), NeedHelp (1).
  sort->SetCurrentState(int(page.GetFriendSort()));
  for (const auto& [button, key] :
       {std::pair{intimacyBut.Get(), FriendSort::Intimacy}, {needHelpBut.Get(), FriendSort::NeedHelp}}) {
    // `key` is copied into the handler, because the pairs of this loop are gone by the time of a
    // tap.
    button->onClick.Set([this, key = key] {
      if (page_) page_->ToggleSortType(key);
      CloseBubble();
    });
  }
}

void FriendSortBubble::OnDestroy() {
  // Turns the arrow back however the bubble was closed, be it by a choice or otherwise.
  if (page_) page_->TurnSortArrow(false);
  CommonBaseBubble::OnDestroy();
}

void FriendGuildPanel::OpenPanel() {
  GiftPageBase::OpenPanel();
  // Asked for after the base has begun to listen and has drawn the members known so far, so the
  // answer can update the page.
  GameManager::FriendsDataManager().RequestGetFriendGuildPanelData();
}

void FriendGuildPanel::RefreshFriendPanel() {
  const auto clan = ClanHandler::GetLocalClan();
  // Without a clan, an empty LocalGroup stands in, and the optional is not read while it holds
  // nothing.
  ShowRows(Rows(), LanguageHelper::Format("named_notice", LanguageHelper::Text("guild_homepage_type_member"),
                                          GuildModule::MemberCountOf(clan.value_or(LocalGroup()))));
}

// --- Adding ---

void FriendAddPanel::OpenPanel() {
  FriendPageBase::OpenPanel();
  // An empty field also means that no search is wanted: LoadRecommendPlayers drops results that
  // arrive while it is empty.
  inputField->Set("");
  inputField->placeholder = LanguageHelper::Text("friend_search_hint");
  searchBtn->onClick.Set([this] { OnClickSearchBtn(); });
  subscriptions_ += SearchOnEnter(*inputField, [this] { OnClickSearchBtn(); });
  freshFriendBtn->onClick.Set(FriendsDataManager::GetFriendRecommendList);
  // A second listener, because the one in the base lets through only changes of this page's own
  // type.
  Listen<EventFriendRefrsh>([this](const EventFriendRefrsh& change) {
    if (change.type == FriendPageType::CurrentFriend) rows->Refresh();  // some may be friends by now
  });
  // The first half of a search: the reply brings ids, which are kept in `found_` while their
  // profiles are asked for. The trigger below starts the second half, which turns them into rows.
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [this](const sdk::GeneralMsgData& push) { LoadRecommendPlayers(push); });
  subscriptions_ +=
      GameManager::FriendsDataManager().RecommendPlayerTriger.Subscribe([this] { OnGetSearchFriendList(); });
}

void FriendAddPanel::ShowRows(FriendPage page) {
  panelTips->SetActive(page.empty());
  rows->SetItems(std::move(page));
}

void FriendAddPanel::OnClickSearchBtn() {
  if (!inputField->text.empty()) FriendsDataManager::SearchFriend(inputField->text);
}

void FriendAddPanel::LoadRecommendPlayers(const sdk::GeneralMsgData& push) {
  const auto reply = Friend::SearchResult(push);
  if (!reply || inputField->text.empty()) return;  // for an earlier visit to this page
  // A newer result replaces ids that still wait for their profiles.
  found_.clear();
  for (const sdk::CmsUser& hit : reply->userlist())
    if (hit.user().userid() != Run::Get<GameManager>().MyUserId()) found_.push_back(hit.user().userid());

  FriendsDataManager& friends = GameManager::FriendsDataManager();
  // Tested before and after friends are taken out, to tell two cases apart. If the only hit is the
  // player, who was left out above, nobody was found; if it is a friend, the second message says
  // so.
  if (found_.empty()) return Toast("friend_quest_failed_noexist");
  std::erase_if(found_, [&](const std::string& id) { return friends.IsFriendById(id); });
  if (found_.empty()) return Toast("friend_quest_failed_exist");
  friends.QueryUserInfosForType(found_, QueryUserInfoType::baseInfo);
}

void FriendAddPanel::OnGetSearchFriendList() {
  // With no ids waiting, the trigger is not for a search from this page, and the rows stay as they
  // are.
  if (found_.empty()) return;
  FriendPage page;
  // Empties `found_` while going through its old content, so that the next trigger doesn't show
  // the same result again.
  for (const std::string& id : std::exchange(found_, {}))
    page.push_back({FriendPageType::FriendSearch,
                    FriendItemData::Of(VMTransfer::Transfer(SocialSdk::UsersMgr().GetUserInfo(id)))});
  ShowRows(std::move(page));
}

// --- Requests ---

void FriendRequsetPanel::RefreshFriendPanel() {
  // A copy, as the page also holds sent requests and notes. They are taken out before counting, so
  // the number shown is of received requests alone.
  FriendPage received = Rows();
  std::erase_if(received,
                [](const FriendItemModel& row) { return row.State != FriendRequestState::Received; });
  reqCountText->Set(LanguageHelper::Format("friend_received", received.size(),
                                           GameManager::FriendsDataManager().GetMaxFriendRequestNum()));
  panelTips->SetActive(received.empty());
  rows.Show(std::move(received),
            [](FriendRequestCell& cell, const FriendItemModel& row) { cell.SetShowInfo(row); });
}

// --- Fans ---

void FansPanel::OpenPanel() {
  FriendPageBase::OpenPanel();
  // One class serves both pages; `showsFans` chooses the heading here and the list that a pull
  // asks for.
  heading->Set(LanguageHelper::Text(showsFans ? "friend_fans_heading" : "friend_following_heading"));
  rows->onPullReleased.Set([this](int sign) {
    if (sign < 0)
      GameManager::FriendsDataManager().PullFansRequest(showsFans ? FollowReqType::Fans
                                                                  : FollowReqType::Follow);
  });
}

void FansPanel::RefreshFriendPanel() {
  panelTips->SetActive(Rows().empty());
  rows->SetItems(Rows());
}

// A change that carries items only adds these at the end, and the rows already there are not set
// anew: 20 rows and 10 new items make 30. Without items the whole page is read again, which also
// covers removals.
void FansPanel::OnChange(const EventFriendRefrsh& change) {
  if (change.NewFriendItems.empty()) return RefreshFriendPanel();
  panelTips->SetActive(false);
  rows->InsertItemsAtEnd(change.NewFriendItems);
}

}  // namespace game
