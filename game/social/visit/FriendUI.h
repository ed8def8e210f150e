// The home screen of a visit: whose island it is, what a guest can do there, and the way back. Friends and
// chats call for the player as they do at home. What a guest can do for the host waits at its own place on
// the island, under a sign: one button leads from each to the next.
#pragma once
#include <functional>
#include <set>
#include <vector>

#include "engine/core/StopScope.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/scene/bubbles/BubbleBase.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class BubbleOrderHelpTip;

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

 private:
  void ShowHost();  // who may choose another name meanwhile
  bool MsgBoardIsOpen() const;
  void ShowLikes(bool isLiked);
  void UpdateFollowBtn();
  // What a guest can do for the host now.
  struct Errand {
    int building;
    SocialNotifyType deed;
    bool waits;
    std::string picture;
    std::function<void()> act;    // null: the building's window opens
    std::vector<ItemConf> taken;  // by that, of the guest's own
    int gain = 0;                 // for the friendship, as long as it still counts today
  };
  void HandOver(int64_t order, int item);
  // The one that brings most comes first.
  std::vector<Errand> Errands(const std::vector<Intimacy::Deed>& today);
  void ShowErrands();
  void DoErrand(const BubbleOrderHelpTip& sign, const std::function<void()>& act);
  void UpdateFriendPoint();
  void OnClickAddFriendBtn();
  void OnClickDeleteBtn();
  void NameNextWay();
  void JumpOrderHelpBuild();
  void TellVisit();
  Task<> SetMsgBoardBubble(std::stop_token stop);

  ws::UserInfo userInfo_;
  int likeCount_ = 0;
  bool planeAsks_ = false, harborAsks_ = false;
  int64_t orderInHand_ = 0;
  std::set<int> handedOver_;  // for that order, which they leave for together
  std::set<int> signed_;      // the buildings under signs
  // What waits under signs, but for likes. With `act` the button does it, as it costs nothing; else it leads
  // there.
  struct NextErrand {
    Ref<Object> place;
    SocialNotifyType deed;
    std::function<void()> act;
  };
  std::vector<NextErrand> orderHelpPos_;
  size_t jumpIndex_ = 0;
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
