// Groups to join: those that the server recommends, or those that were searched for.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/guild/bridge/ClanHeadFrame.h"
#include "game/guild/page/ClanMemberPanel.h"
#include "game/guild/views/SearchBar.h"
#include "game/ui/Dialog.h"

namespace game {

class GroupRecItem : public View {
 public:
  Part<Button> cell;
  Part<ClanHeadFrame> icon;
  Part<Text> nameText, memberCountText;
  FIELDS(cell, icon, nameText, memberCountText)

  void Setup(const LocalGroup& group);
};

class GroupRecPanel : public TabPanelBase {
 public:
  Part<SearchBar> searchBar;
  List<GroupRecItem> recTeamParent;
  Part<Object> noResult;
  FIELDS(searchBar, recTeamParent, noResult)

  void OpenPanel() override;

 protected:
  virtual GroupType Type() const = 0;
  virtual void GetGroupRecommend() = 0;
  virtual void OnClickItem(const std::string& groupId) = 0;
  // But for the player's own team.
  void UpdateView(const std::vector<LocalGroup>& groups);
};

class ClanRecPanel : public GroupRecPanel {
 public:
  Part<Button> refreshBtn;
  FIELDS_OF(GroupRecPanel, refreshBtn)

  void OpenPanel() override;

 private:
  GroupType Type() const override { return GroupType::Clan; }
  void GetGroupRecommend() override;
  void OnClickItem(const std::string& groupId) override;
};

class ClanSearchDialog : public UI::Dialog {
 public:
  Part<ClanRecPanel> clanRecPanel;
  FIELDS(clanRecPanel)

  void ShowStart() override { clanRecPanel->OpenPanel(); }
};

struct ClanPreviewDialogContext {
  std::string GroupId;
};

// One clan with its members. What is known of it is shown at once, the rest when the server has told.
class ClanPreviewDialog : public UI::DialogWith<ClanPreviewDialogContext> {
 public:
  Part<ClanHeadFrame> clanIcon;
  Part<Text> clanNameText, clanIDText, clanIntroductionText, levelRequiredText, memberCountText, languageText,
      verificationText;
  List<ClanMemberItem> memberParent;
  Part<Object> loadingPanel;
  Part<Button> joinBtn;
  FIELDS(clanIcon, clanNameText, clanIDText, clanIntroductionText, levelRequiredText, memberCountText,
         languageText, verificationText, memberParent, loadingPanel, joinBtn)

  void ShowStart() override;
  void Update() override;

 private:
  void SetView(const LocalGroup& clan);
  void UpdateMemberPanel(std::vector<LocalGroupRole> roles, const std::vector<LocalGroupMember>& members);
  void OnClickJoin();

  std::optional<LocalGroup> groupInfo_;
  bool isStale_ = false;  // members change in bursts
};

}  // namespace game
