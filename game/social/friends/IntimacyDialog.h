// How close the player is to one friend, and the deeds that have led to it.
#pragma once
#include <array>
#include <set>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/SocialConfig.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/Friendship.h"
#include "game/social/feed/SocialNotifyPanel.h"
#include "game/social/friends/Intimacy.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

// A level on the bar.
class IntimacyButton : public View {
 public:
  Part<Button> marker;
  Part<Image> icon;
  Part<Text> count;
  Part<Image> present;  // that both friends will get there
  FIELDS(marker, icon, count, present)

  void SetInfo(const IntimacyConfigConfData& level, int score);
};

// Tells how close a friend is, and what the next heart brings the two.
class IntimacyListBubble : public CommonBaseBubble {
 public:
  Part<Text> tipText;
  Part<Image> icon;
  FIELDS(tipText, icon)

  void SetBubbleData(const std::string& userId);
};

// How far the player and a friend are on the way to their next heart, and what it brings. A tap tells more.
class IntimacyMeter : public View {
 public:
  Part<Button> button;
  Part<Image> heart, prize;
  Part<Slider> way;
  FIELDS(button, heart, prize, way)

  // Empty for somebody who is no friend. Whether it shows anything new.
  bool Show(const std::string& userId);

 private:
  std::string friendId_;
  int count_ = 0;
};

// Something that brings the two closer today.
class IntimacyDeed : public View {
 public:
  Part<StateRoot> look;  // Open, OfDay, Done
  Part<Button> way;
  Part<Image> icon;
  Part<Text> gain, deedName;
  FIELDS(look, way, icon, gain, deedName)

  // A tap leads to where it is done.
  void Show(const Intimacy::Deed& deed, const std::string& userId);
};

// The next goal of today: each of the two fills their own side, and both get the present between them.
class IntimacyDay : public View {
 public:
  Part<Image> myFace, theirFace, present;
  Part<Slider> mine, theirs;
  FIELDS(myFace, theirFace, present, mine, theirs)

  void Show(const ws::UserInfo& theirFriend);
};

struct IntimacyDialogContext {
  std::string FriendId;
};

class IntimacyDialog : public UI::DialogWith<IntimacyDialogContext> {
 public:
  static void ShowDialog(std::string friendId) { UI::Show<IntimacyDialog>({std::move(friendId)}); }

  Part<Slider> slider;
  Part<Text> titleText, sliderText, nextText, hint, goal;
  Part<Object> intimacyButtonList, emptyPanel, loadingImage;
  std::array<Part<IntimacyDeed>, 6> today;
  Part<IntimacyDay> together;
  Part<NotifyInfoList> deeds;
  FIELDS(titleText, slider, sliderText, nextText, hint, goal, intimacyButtonList, emptyPanel, loadingImage,
         today, together, deeds)

  void ShowStart() override;

 private:
  void InitSliderInfo(int score);
  void ShowToday();
  void PullData();
  void AcceptSocialNotifyList(const ws::GetSocialNotifyListResp& reply);

  std::set<int> known_;  // the deeds that have come
};

}  // namespace game
