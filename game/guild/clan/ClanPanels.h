// The four pages of the clan's window.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/guild/clan/ClanMembers.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/guild/clan/GuildCheckOutGuildDialog.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// A clan in a list. A tap shows more of it.
class SearchGuildItem : public View {
 public:
  Part<Button> cell;
  Part<GuildAvatarBox> avatar;
  // The text in terms is an invitation, a friend's name, or the entry rule with the language.
  Part<Text> nameText, terms, members;
  FIELDS(cell, avatar, nameText, terms, members)

  static void ShowAll(List<SearchGuildItem> list, const std::vector<LocalGroup>& clans);
  void Awake() override;

 private:
  // Changes with every fill, as a row can be given another clan. The tap handler is added once and
  // reads it from here.
  std::string groupId_;
};

// For players without a clan: recommended clans to join, and a button to found one.
class GuildJoinPanel : public TabPanelBase {
 public:
  List<SearchGuildItem> clans;
  Part<Button> createBtn;
  FIELDS(clans, createBtn)

  void OpenPanel() override;
};

class GuildHomePanel : public TabPanelBase {
 public:
  Part<GuildCard> card;
  List<GuildMemberItem> memberList;
  Part<Button> quitClan, editBtn, historyBtn;
  Part<CountdownText> chestText;  // what the members can do for each other now
  FIELDS(card, memberList, quitClan, editBtn, historyBtn, chestText)

  void OpenPanel() override;
  void Update() override;

 private:
  void RefreshPanelShow();
  // Runs on opening and on every RefreshLeagueMatch, apart from the redraw of the members.
  void ShowSeason();
  // Needs nothing of the page, only the own role and clan, and so can be static.
  static void OnClickExitGuildBtn();

  bool isStale_ = false;  // members change in bursts
};

class GuildSearchPanel : public TabPanelBase {
 public:
  Part<InputField> searchInput;
  Part<Button> searchBtn;
  // Holds the recommended clans or the results of a search, whichever was shown last.
  List<SearchGuildItem> clans;
  Part<Object> searchTipIcon, noDataTip;
  FIELDS(searchInput, searchBtn, clans, searchTipIcon, noDataTip)

  void OpenPanel() override;

 private:
  void ShowRecommended();
};

// Shows one applicant. The panel sets the buttons' handlers, because an answer has to redraw the
// whole list.
class GuildRequestMemberItem : public View {
 public:
  Part<Image> face;
  Part<Text> nameText, levelText;
  Part<Button> agreeBtn, refuseBtn;
  FIELDS(face, nameText, levelText, agreeBtn, refuseBtn)

  void Show(const LocalAdminGroupRequest& application);
};

class GuildRequestPanel : public TabPanelBase {
 public:
  List<GuildRequestMemberItem> applications;
  Part<Object> noDataTip;
  FIELDS(applications, noDataTip)

  void OpenPanel() override;
  // Resets the count of new applications, which the window shows as a red point on its tab.
  void Update() override;

 private:
  void RefreshView();
};

}  // namespace game
