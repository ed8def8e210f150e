// The clan's window: for a member their clan, for all others the clans that they could join.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/guild/clan/ClanPanels.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

enum class GuildHomePanelType { Default = -1, JoinGuild, GuildPanel, SearchGuild, RequestGuild };

struct CommunityHomeDialogContext {
  GuildHomePanelType Type = GuildHomePanelType::Default;
};

class CommunityHomeDialog : public UI::DialogWith<CommunityHomeDialogContext> {
 public:
  // Until clans are open, it says at which level they will be.
  static void ShowDialog(GuildHomePanelType type = GuildHomePanelType::Default);

  std::array<Part<Toggle>, 4> tab;  // by GuildHomePanelType
  Part<GuildJoinPanel> join;
  Part<GuildHomePanel> home;
  Part<GuildSearchPanel> search;
  Part<GuildRequestPanel> requests;
  Part<RedPointUI> requestPoint;
  Part<Button> chatBtn, leagueBtn, inviteBtn;
  FIELDS(tab, join, home, search, requests, requestPoint, chatBtn, leagueBtn, inviteBtn)

  void ShowStart() override;
  void CloseStart() override;

 private:
  void InitGuildHomeShow(GuildHomePanelType type);
  void SwitchPanelShow(size_t index);
};

}  // namespace game
