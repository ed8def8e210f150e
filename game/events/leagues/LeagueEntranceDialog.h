// The window of all leagues: one tab for each, and the page of the chosen one.
#pragma once
#include "engine/ui/Layout.h"
#include "game/events/leagues/LeagueMatchBase.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class LeagueSelectItem : public View {
 public:
  Part<StateRoot> look;  // Off, On
  Part<Button> button;
  Part<Image> icon;
  Part<Text> selectText, noSelectText;  // the name: of a main league, of another
  Part<Object> tigIcon;                 // it changes each week
  Part<Object> lockIcon;
  Part<RedPointUI> redPoint;  // a reward waits
  FIELDS(look, button, icon, selectText, noSelectText, tigIcon, lockIcon, redPoint)

  void SetData(const LeagueEntranceDialogContext& context, std::function<void()> onClick);
  void RefreshView(LeagueMatchType selected);
  LeagueEntranceDialogContext context;
};

// Without a context it shows the first league that there is.
class LeagueEntranceDialog : public UI::DialogWith<std::optional<LeagueEntranceDialogContext>> {
 public:
  static void ShowDialog(std::optional<LeagueEntranceDialogContext> context = {});

  Part<Layout> tabs, mainLeagueSelectParent, eventLeagueSelectParent;
  Part<LeagueMatchBase> leagueMatchBase;
  FIELDS(tabs, mainLeagueSelectParent, eventLeagueSelectParent, leagueMatchBase)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void SelectLeague(const LeagueEntranceDialogContext& context);

 private:
  void InitUnlockLeague();
  void AddTabs(Layout& column, std::vector<LeagueEntranceDialogContext> leagues);

  std::vector<Ref<LeagueSelectItem>> leagueSelectItems_;
  LeagueEntranceDialogContext curLeague_;
};

// On the league's hall: now and then a pig and a cat compete, and one of them wins.
class LeagueMatchBuildingAniCtr : public Component {
 public:
  void Start() override;

 private:
  void PlayAni();

  std::vector<Ref<Object>> contestants_;
};

}  // namespace game
