// One player in a list of the friends window.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/OsaListBase.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/social/friends/FriendItem.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class PlayerRow : public View {
 public:
  Part<Button> rowBtn;
  Part<Image> avatarIcon;
  Part<Text> nameText, levelText;
  FIELDS(rowBtn, avatarIcon, nameText, levelText)

 protected:
  void ShowPlayer(const FriendItemData& player);
  static void LeadToIsland(std::initializer_list<Button*> buttons, const FriendItemData& player);
};

// A friend, or a member of the clan.
class CurFriendItemViewsHolder : public PlayerRow {
 public:
  Part<Text> loginTimeText, intimacyNumber, giftGain;
  Part<Button> giftSendBtn, intimacyButton, visitBtn, stallBtn;
  Part<AnimatedButton> inviteBtn;  // to the clan, in place of a present
  Part<Object> helpMarker;         // on visitBtn, which then leads to the orders that want help
  Part<Image> giftMarker, intimacyIcon;
  FIELDS_OF(PlayerRow, loginTimeText, intimacyNumber, giftSendBtn, giftGain, intimacyButton, giftMarker,
            helpMarker, intimacyIcon, visitBtn, stallBtn, inviteBtn)

  void UpDateView(const FriendItemData& player);

 private:
  void ShowIntimacy(const std::string& userId, int count);
  void ShowLastSeen(const std::string& userId);
  void PointAtTask(const FriendItemData& player);
};

// Somebody to add, a fan, or one whom the player follows.
class AddFriendItemViewsHolder : public PlayerRow {
 public:
  Part<StateRoot> page;  // AddFriend, Fans, Following
  Part<AnimatedButton> addBtn;
  Part<Button> removeFansBtn, unFollowBtn, visitBtn;
  FIELDS_OF(PlayerRow, page, addBtn, removeFansBtn, unFollowBtn, visitBtn)

  void UpDateView(const FriendItemModel& row);
};

class AddFriendAdapter : public OsaListBase<FriendItemModel, AddFriendItemViewsHolder> {
  void SetViewsHolderData(const Holder& holder, const FriendItemModel& row) override;
};

// Somebody who asks for friendship or invites the player to join them, or whom the player has asked.
class FriendRequestCell : public PlayerRow {
 public:
  Part<StateRoot> look;  // a FriendRequestState
  Part<Button> agreeBtn, disagreeBtn, cancelBtn;
  Part<Text> plea, note;
  FIELDS_OF(PlayerRow, look, agreeBtn, disagreeBtn, cancelBtn, plea, note)

  void SetShowInfo(const FriendItemModel& request);
};

}  // namespace game
