// The friends' page: the own friends, or for who has none people to ask. All of it is the social server's.
// Only developers see it, in the social page of ExampleController.h; players have FriendDialog.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/views/PlayerView.h"
#include "game/guild/views/SearchBar.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

// A tap opens their card.
class FriendView : public PlayerView {
 public:
  FIELDS_OF(PlayerView)

 private:
  void OnClickEvent() override;
};

// Somebody to ask for friendship, once.
class RecommendFriendView : public FriendView {
 public:
  Part<AnimatedButton> addBtn;
  FIELDS_OF(FriendView, addBtn)

  void Setup(const LocalUser& user, bool isAsked);
};

// Who has asked the player.
class ApplicationFriendView : public FriendView {
 public:
  Part<Button> acceptBtn, rejectBtn;
  FIELDS_OF(FriendView, acceptBtn, rejectBtn)
};

class FriendRecommendPanel : public TabPanelBase {
 public:
  Part<SearchBar> inputField;
  List<RecommendFriendView> content;
  Part<Object> noSearchResult;
  FIELDS(inputField, content, noSearchResult)

  void OpenPanel() override;

 private:
  void LoadRecommendPlayers(std::vector<LocalUser> users);

  std::set<std::string> askedUsers_;
  bool isSearching_ = false;
};

class FriendRecDialog : public UI::Dialog {
 public:
  Part<FriendRecommendPanel> panel;
  FIELDS(panel)

  void ShowStart() override { panel->OpenPanel(); }
};

class FriendApplicationDialog : public UI::Dialog {
 public:
  List<ApplicationFriendView> content;
  Part<Button> acceptAllBtn, rejectAllBtn;
  Part<Object> emptyTip;
  FIELDS(content, acceptAllBtn, rejectAllBtn, emptyTip)

  void ShowStart() override;
  void Refresh() override;
};

class FriendListPanel : public TabPanelBase {
 public:
  Part<SearchBar> searchBar;
  Part<Button> titleBtn;  // folds the list
  Part<Text> countText;
  Part<StateRoot> fold;  // Open, Folded
  List<FriendView> friendList;
  FIELDS(searchBar, titleBtn, countText, fold, friendList)

  void OpenPanel() override;

 private:
  void LoadFriends();
  std::string keyword_;
};

class FriendsPanel : public TabPanelBase {
 public:
  Part<FriendListPanel> friendListPanel;
  Part<FriendRecommendPanel> friendRecommendPanel;
  Part<Button> applicationBtn, friendRecBtn;
  Part<RedPointUI> redDot;
  FIELDS(friendListPanel, friendRecommendPanel, applicationBtn, friendRecBtn, redDot)

  void OpenPanel() override;
  void ClosePanel() override;

 private:
  void RefreshView();
};

}  // namespace game
