// The members of a clan, and what can be done with one of the own.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/guild/views/PlayerView.h"
#include "game/guild/views/TipsBubbleBase.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

class ClanMemberItem : public PlayerView {
 public:
  Part<Text> roleText, trophyText;
  FIELDS_OF(PlayerView, roleText, trophyText)

  // With `onClickBubbleEvent`, that is called for all but the player; else a tap opens the member's card.
  void Setup(const LocalGroupMember& member, const std::vector<LocalGroupRole>& roles,
             std::function<void(Object& row)> onClickBubbleEvent = {});

 private:
  void OnClickEvent() override;
  std::function<void(Object&)> onClickBubbleEvent_;
};

class ClanMemberPanel : public TabPanelBase {
 public:
  List<ClanMemberItem> memberParent;
  FIELDS(memberParent)

  void OpenPanel() override;

 private:
  void UpdateTeamView();
};

class ClanMemberBubble : public TipsBubbleBase {
 public:
  Part<Button> transferBtn, kickOutBtn, roleBtn, playerInfoBtn;
  FIELDS_OF(TipsBubbleBase, transferBtn, kickOutBtn, roleBtn, playerInfoBtn)

  void SetData(const LocalGroupMember& member);
};

struct ClanTransferDialog {
  // Asks first.
  static void ShowDialog(const std::string& groupId, const LocalUser& heir);
};

}  // namespace game
