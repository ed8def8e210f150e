// The home screen of a visit: whose island it is, what a guest can do there, and the way back. Friends and
// chats call for the player as they do at home.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/bubbles/BubbleBase.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/visit/GuestErrands.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class FriendUI : public BasePanelUI {
 public:
  Part<AnimatedButton> addFriendBtn;
  Part<Button> btn_avatar, likeBtn, backBtn, friendBtn, deleteBtn, followBtn, unFollowBtn, orderHelpBtn,
      msgBoardBtn, chatBtn, moreBtn;
  Part<BubbleBase> moreList;  // the way to part
  Part<Image> avatarIcon;
  Part<Text> nameText, levelText, likeNum;
  Part<IntimacyMeter> friendship;
  Part<IntimacyDay> together;
  Part<Text> errandName;         // to what the button there leads
  Part<Object> likeCounter;      // seen by a guest who has given theirs
  Part<RedPointUI> friendPoint;  // somebody asks to be a friend
  FIELDS(btn_avatar, likeBtn, backBtn, friendBtn, addFriendBtn, deleteBtn, followBtn, unFollowBtn,
         orderHelpBtn, msgBoardBtn, chatBtn, moreBtn, moreList, friendPoint, avatarIcon, nameText, levelText,
         likeNum, likeCounter, friendship, together, errandName)

  void Start() override;
  void OnDisable() override;

  void SetFriendInfo(const ws::UserInfo& user, const ws::FriendLikeInfo& likes,
                     const ws::UserLevelInfo& level);
  // While it is shown, the player's own buttons make room.
  void ShowUI(bool isFriend);
  // Once the guest can see the island: what the visit has done for the friendship, and the newest post unless
  // they do something else by then.
  void Welcome();
  // Whether the host asks for help with orders there.
  void SetOrderHelpBuildPos(bool planeIsOn, bool harborIsOn);
  void Like();  // once
  const ws::UserInfo& Host() const { return userInfo_; }

 private:
  void ShowHost();  // who may choose another name meanwhile
  bool MsgBoardIsOpen() const;
  void ShowLikes(bool isLiked);
  void UpdateFollowBtn();
  GuestErrands& Errands() const { return *object->GetOrAdd<GuestErrands>(); }
  void ShowErrands();
  void OnClickAddFriendBtn();
  void OnClickDeleteBtn();
  void TellVisit();
  Task<> SetMsgBoardBubble(std::stop_token stop);

  ws::UserInfo userInfo_;
  int likeCount_ = 0;
  Subscriptions room_;
  StopScope shown_;
};

// The newest post of the host's board.
class MsgBoardBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Left;

  Part<Text> nickName, content;
  Part<Image> icon;
  FIELDS(nickName, content, icon)

  void SetBubbleData(const ws::MsgInfo& post);
};

}  // namespace game
