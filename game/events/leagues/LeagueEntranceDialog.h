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

  void SetData(LeagueMatchType league, std::function<void()> onClick);
  void RefreshView(LeagueMatchType selected);
  LeagueMatchType league = LeagueMatchType::None;
};

// Opens on that league, or for None on the first that there is.
class LeagueEntranceDialog : public UI::DialogWith<LeagueMatchType> {
 public:
  static void ShowDialog(LeagueMatchType league = LeagueMatchType::None);

  Part<Layout> tabs, mainLeagueSelectParent, eventLeagueSelectParent;
  Part<LeagueMatchBase> leagueMatchBase;
  FIELDS(tabs, mainLeagueSelectParent, eventLeagueSelectParent, leagueMatchBase)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void SelectLeague(LeagueMatchType league);

 private:
  void InitUnlockLeague();
  void AddTabs(Layout& column, std::vector<LeagueMatchType> leagues);

  std::vector<Ref<LeagueSelectItem>> leagueSelectItems_;
  LeagueMatchType curLeague_ = LeagueMatchType::None;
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
