/*
 * Shows friends, people to befriend and open requests. FriendsPanel switches between the list of
 * friends and the recommendations, depending on whether the player has a friend. The panels and
 * the request dialog send their wishes to the Friend module and draw again when its events come,
 * reading friends and requests from FriendDB. Recommended and found people arrive in messages
 * instead, and go through LoadRecommendPlayers.
 */
#include "game/guild/page/FriendsPanel.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/views/PlayerInfoDialog.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/Social.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/users/User.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {

VIEW(FriendView, View)
VIEW(RecommendFriendView, View)
VIEW(ApplicationFriendView, View)
VIEW(FriendRecommendPanel, View)
VIEW(FriendListPanel, View)
VIEW(FriendsPanel, View)
VIEW(FriendRecDialog, UI::Dialog)
VIEW(FriendApplicationDialog, UI::Dialog)

namespace {

constexpr int kAccept = 1, kReject = -1;

Friend& Friends() { return SocialSdk::FriendMod(); }

}  // namespace

void FriendView::OnClickEvent() { PlayerInfoDialog::ShowDialog(user_.userID); }

void RecommendFriendView::Setup(const LocalUser& user, bool isAsked) {
  FriendView::Setup(user);
  addBtn->SetInteractable(!isAsked, LanguageHelper::Text("friend_add_friend_toast"));
}

// --- The own friends ---

void FriendsPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // Only adding and deleting can change whether there are friends at all. Changes of a friend's
  // info concern FriendListPanel, which subscribes to them itself.
  for (auto* change : {&Friends().listener.onFriendAdded, &Friends().listener.onFriendDeleted})
    subscriptions_ += change->Subscribe([this](const LocalFriend&) { RefreshView(); });
  subscriptions_ += applicationBtn->onClick.Subscribe([] { UI::Show<FriendApplicationDialog>(); });
  subscriptions_ += friendRecBtn->onClick.Subscribe([] { UI::Show<FriendRecDialog>(); });
  redDot->Follow(
      [] { return Waiting{.toCollect = SocialSdk::RedDot(SocialSdk::RedDotKey_FriendsApplication)}; });
  Friends().RefreshRedDot();
  RefreshView();
}

void FriendsPanel::ClosePanel() {
  TabPanelBase::ClosePanel();
  friendListPanel->ClosePanel();
  friendRecommendPanel->ClosePanel();
}

void FriendsPanel::RefreshView() {
  const bool hasFriends = FriendDB::GetFriendListCount() > 0;
  friendRecBtn->object->SetActive(hasFriends);
  // The two panels are different types, so one branch is cast to their common base to give the
  // conditional a single type.
  TabPanelBase* shown = hasFriends ? static_cast<TabPanelBase*>(friendListPanel) : friendRecommendPanel.Get();
  TabPanelBase* other = hasFriends ? static_cast<TabPanelBase*>(friendRecommendPanel) : friendListPanel.Get();
  other->ClosePanel();
  // A panel already in view isn't opened again, as that would clear its search. Going from 5
  // friends to 6 leaves the list to its own events; going from 0 to 1 swaps the panels.
  if (!shown->object->ActiveSelf()) shown->OpenPanel();
}

void FriendListPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  const auto load = [this](const LocalFriend&) { LoadFriends(); };
  auto& friends = Friends().listener;
  for (auto* change : {&friends.onFriendAdded, &friends.onFriendDeleted, &friends.onFriendInfoChanged})
    subscriptions_ += change->Subscribe(load);
  // The word is kept in keyword_, so a reload after a friend event shows the same search and not
  // the full list.
  const auto search = [this](const std::string& text) {
    keyword_ = text;
    LoadFriends();
  };
  subscriptions_ += searchBar->onSearchAction.Subscribe(search);
  subscriptions_ += searchBar->onCancelAction.Subscribe([search] { search(""); });
  subscriptions_ += titleBtn->onClick.Subscribe([this] { fold->SetNextStateWithLoop(false); });
  fold->SetCurrentState("Open");
  searchBar->Init("friend");
  searchBar->Clear();
  // Forgets the word from an earlier opening and loads the list for the first time.
  search("");
}

// The count stays that of all, whatever is searched for.
void FriendListPanel::LoadFriends() {
  // With 40 friends and 3 that match, 3 rows are shown under a count of 40.
  const auto found = keyword_.empty() ? FriendDB::GetFriendList() : FriendDB::SearchFriends(keyword_);
  friendList.Show(found, &LocalFriend::friendUserID, [](FriendView& row, const LocalFriend& one) {
    row.Setup(UserDB::GetUserInfo(one.friendUserID));
  });
  countText->Set(LanguageHelper::Text("friend") + fmt::format(" {}/{}", FriendDB::GetFriendListCount(),
                                                              FriendsDataManager::DefaultFriendMaxNum));
}

// --- People to ask ---

void FriendRecommendPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // Generic, because recommendations come as a vector and search results as the list inside a
  // message.
  const auto transfer = [](const auto& told) {
    std::vector<LocalUser> users;
    for (const sdk::CmsUser& user : told) users.push_back(UserDB::Transfer(user));
    return users;
  };
  subscriptions_ += SocialSdk::UserMod().listener.onUserRecommend.Subscribe(
      [this, transfer](const std::vector<sdk::CmsUser>& told) { LoadRecommendPlayers(transfer(told)); });
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [this, transfer](const sdk::GeneralMsgData& reply) {
        // The dispatcher carries other messages too; for those SearchResult is empty. isSearching_
        // drops a search reply that arrives after the player has cancelled and gone back to
        // recommendations.
        const auto found = Friend::SearchResult(reply);
        if (found && isSearching_) LoadRecommendPlayers(transfer(found->userlist()));
      });
  const auto recommend = [this] {
    isSearching_ = false;
    Friends().GetRecommendFriends({});
  };
  subscriptions_ += inputField->onSearchAction.Subscribe([this](const std::string& text) {
    isSearching_ = true;
    Friends().SearchUser(text);
  });
  subscriptions_ += inputField->onCancelAction.Subscribe(recommend);
  inputField->Init("friend");
  inputField->Clear();
  noSearchResult->SetActive(false);
  recommend();
}

void FriendRecommendPanel::LoadRecommendPlayers(std::vector<LocalUser> users) {
  // The player is taken out before the test for emptiness, so a search that finds nobody else
  // shows the notice of no result.
  std::erase_if(users, [](const LocalUser& user) { return user.IsSelf(); });
  noSearchResult->SetActive(users.empty());
  content.Show(users, &LocalUser::userID, [this](RecommendFriendView& row, const LocalUser& user) {
    row.Setup(user, askedUsers_.contains(user.userID));
    // The reply can come after the panel or row is gone, hence the two Refs. The id enters
    // askedUsers_ only in the callback, and later redraws then show that person's button as used.
    // Set is needed because rows are filled again.
    row.addBtn->onClick.Set([self = Ref(this), row = Ref(&row), id = user.userID] {
      GameManager::FriendsDataManager().AskForFriendship(id, [=] {
        if (self) self->askedUsers_.insert(id);
        if (row) row->addBtn->interactable = false;
      });
    });
  });
}

// --- Who has asked ---

void FriendApplicationDialog::ShowStart() {
  auto& friends = Friends().listener;
  const auto refresh = [this](const auto&) { Refresh(); };
  // Whether a request comes, goes or is answered, the list is read again. The buttons therefore
  // change nothing on screen themselves.
  for (auto* change : {&friends.onApplicationAdded, &friends.onApplicationDeleted,
                       &friends.onApplicationAccepted, &friends.onApplicationRejected})
    subscriptions_ += change->Subscribe(refresh);
  acceptAllBtn->onClick.Add([] { Friends().OptAllFriendApplication(kAccept); });
  rejectAllBtn->onClick.Add([] { Friends().OptAllFriendApplication(kReject); });
  Refresh();
}

void FriendApplicationDialog::Refresh() {
  const std::vector<LocalFriendRequest> requests = FriendDB::GetActiveApplicationList();
  emptyTip->SetActive(requests.empty());
  // Without requests there is nothing to answer together, so both buttons give way to the empty
  // tip.
  for (const Part<Button>* button : {&acceptAllBtn, &rejectAllBtn})
    (*button)->object->SetActive(!requests.empty());
  content.Show(requests, &LocalFriendRequest::fromUserID,
               [](ApplicationFriendView& row, const LocalFriendRequest& request) {
                 row.Setup(UserDB::GetUserInfo(request.fromUserID));
                 // Builds the handler for either button from its result. The id is copied, as the
                 // list of requests ends with this function.
                 const auto answer = [id = request.fromUserID](int result) {
                   return [id, result] { Friends().OptFriendApplication(id, result); };
                 };
                 row.acceptBtn->onClick.Set(answer(kAccept));
                 row.rejectBtn->onClick.Set(answer(kReject));
               });
}

}  // namespace game
