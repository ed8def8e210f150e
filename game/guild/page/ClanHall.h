// The clan's page: the own clan, or for all others the clans that they could join.
// Only developers see it, in the social page of ExampleController.h; players have CommunityHomeDialog.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/guild/bridge/ClanHeadFrame.h"
#include "game/guild/page/ClanMemberPanel.h"
#include "game/guild/page/GroupRecPanel.h"
#include "game/guild/views/TipsBubbleBase.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

class ClanHallOutside : public TabPanelBase {
 public:
  Part<ClanRecPanel> clanRecPanel;
  Part<Button> createBtn;
  FIELDS(clanRecPanel, createBtn)

  void OpenPanel() override;
  void ClosePanel() override;
};

// What the clan says of itself. Anybody may try to write its notice.
class ClanInfoPanel : public TabPanelBase {
 public:
  Part<ClanHeadFrame> clanIcon;
  Part<Button> clanIDText, clanNameText;  // a tap copies them
  Part<Text> clanMemberText;
  Part<InputField> notificationText;
  Part<Button> menuBtn;
  FIELDS(clanIcon, clanIDText, clanNameText, clanMemberText, notificationText, menuBtn)

  void OpenPanel() override;

 private:
  void SetView();
  void OnEndEditor(const std::string& notice);

  LocalGroup localGroup_;
};

// All else that can be done with the own clan.
class ClanMainBubble : public TipsBubbleBase {
 public:
  Part<Button> applicationBtn, settingBtn, authorityBtn, chatBtn, searchBtn, quitBtn;
  FIELDS_OF(TipsBubbleBase, applicationBtn, settingBtn, authorityBtn, chatBtn, searchBtn, quitBtn)

  void SetLocalGroup(const LocalGroup& clan);

 private:
  static void OnClickQuit(const LocalGroup& clan);
};

class ClanHallWithinV2 : public TabPanelBase {
 public:
  Part<ClanInfoPanel> infoPanel;
  Part<ClanMemberPanel> memberPanel;
  FIELDS(infoPanel, memberPanel)

  void OpenPanel() override;
  void ClosePanel() override;
};

}  // namespace game
