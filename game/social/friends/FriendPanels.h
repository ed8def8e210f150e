// The pages of the friends window, one for each tab: a list that scrolls, however long it is.
#pragma once
#include <set>

#include "engine/core/Phrase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/SocialFwd.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/FriendRows.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

// Each draws one page of FriendsDataManager, when it opens and whenever that changes.
class FriendPageBase : public TabPanelBase {
 public:
  Part<Object> panelTips;  // in place of an empty list
  FIELDS(panelTips)

  void OpenPanel() override;

 protected:
  virtual FriendPageType PanelType() const = 0;
  virtual void RefreshFriendPanel() = 0;
  virtual void OnChange(const EventFriendRefrsh&) { RefreshFriendPanel(); }
  const FriendPage& Rows() const;
};

// Players who may get gifts.
class GiftPageBase : public FriendPageBase {
 public:
  List<CurFriendItemViewsHolder> rows;
  Part<Text> curDesLabel, sendGiftContText;
  Part<Button> sendGiftBtn;
  Part<Object> bpEntranceBut;  // to the season pass, which can add gifts
  FIELDS_OF(FriendPageBase, rows, curDesLabel, sendGiftContText, sendGiftBtn, bpEntranceBut)

  void OpenPanel() override;

 protected:
  void ShowRows(FriendPage page, Phrase count);
  virtual void ShowRow(CurFriendItemViewsHolder& cell, const FriendItemData& player) {
    cell.UpDateView(player);
  }
};

class FriendPanel : public GiftPageBase {
 public:
  Part<Button> sortBtn;
  Part<Image> sortBubbleArrow;
  FIELDS_OF(GiftPageBase, sortBtn, sortBubbleArrow)

  bool invitesToClan = false;

  void OpenPanel() override;
  void ToggleSortType(FriendSort sort);
  // The arrow points up while the choice is open.
  void TurnSortArrow(bool up);
  FriendSort GetFriendSort() const { return friendSort_; }
  // System friends first, then by the chosen key.
  FriendPage GetFriendItemModelList() const;

 private:
  FriendPageType PanelType() const override { return FriendPageType::CurrentFriend; }
  void RefreshFriendPanel() override;
  void OnChange(const EventFriendRefrsh&) override;
  void ShowRow(CurFriendItemViewsHolder& cell, const FriendItemData& player) override;

  std::set<std::string> invited_;  // from this window: they need time to answer
  FriendSort friendSort_ = FriendSort::NeedHelp;
  bool waits_ = false;  // for the server's answer
};

class FriendSortBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Part<Button> intimacyBut, needHelpBut;
  Part<StateRoot> sort;  // a FriendSort
  FIELDS(intimacyBut, needHelpBut, sort)

  void SetBubbleData(FriendPanel& page);
  void OnDestroy() override;

 private:
  Ref<FriendPanel> page_;
};

class FriendGuildPanel : public GiftPageBase {
 public:
  FIELDS_OF(GiftPageBase)
  void OpenPanel() override;

 private:
  FriendPageType PanelType() const override { return FriendPageType::GuildFriend; }
  void RefreshFriendPanel() override;
};

// Recommended players, or those whom a search has found.
class FriendAddPanel : public FriendPageBase {
 public:
  Part<AddFriendAdapter> rows;
  Part<InputField> inputField;
  Part<Button> searchBtn, freshFriendBtn;
  FIELDS_OF(FriendPageBase, rows, inputField, searchBtn, freshFriendBtn)

  void OpenPanel() override;

 private:
  FriendPageType PanelType() const override { return FriendPageType::AddFriend; }
  void RefreshFriendPanel() override { ShowRows(Rows()); }
  void ShowRows(FriendPage page);
  void OnClickSearchBtn();
  void LoadRecommendPlayers(const sdk::GeneralMsgData& push);
  void OnGetSearchFriendList();

  std::vector<std::string> found_;  // until their levels have come
};

class FriendRequsetPanel : public FriendPageBase {
 public:
  List<FriendRequestCell> rows;
  Part<Text> reqCountText;
  FIELDS_OF(FriendPageBase, rows, reqCountText)

 private:
  FriendPageType PanelType() const override { return FriendPageType::FriendRequest; }
  void RefreshFriendPanel() override;
};

// The player's fans, or those whom the player follows.
class FansPanel : public FriendPageBase {
 public:
  Part<AddFriendAdapter> rows;
  Part<Text> heading;
  bool showsFans = true;
  FIELDS_OF(FriendPageBase, rows, heading, showsFans)

  void OpenPanel() override;

 private:
  FriendPageType PanelType() const override {
    return showsFans ? FriendPageType::Fans : FriendPageType::Following;
  }
  void RefreshFriendPanel() override;
  void OnChange(const EventFriendRefrsh& change) override;
};

}  // namespace game
