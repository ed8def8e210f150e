/*
 * Builds the window's two columns of tabs, keeps one league selected, and passes that league to
 * the page, which loads and draws itself. SelectLeague is where tabs and page are brought in line,
 * whether a tap, the opening or a change of the rotating league calls for it. The tab for the
 * leagues that take turns changes its league in place. Apart from the window, the code also
 * animates two figures at the league's hall.
 */
#include "game/events/leagues/LeagueEntranceDialog.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/ModelView.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(LeagueSelectItem, View)
VIEW(LeagueEntranceDialog, UI::Dialog)

namespace {

using enum LeagueMatchType;

bool IsCanShow(LeagueMatchType type) { return GameManager::UnlockControlModule().IsCanShow(int(type)); }

}  // namespace

// --- Tabs ---

void LeagueSelectItem::SetData(LeagueMatchType which, std::function<void()> onClick) {
  league = which;
  button->onClick.Set(std::move(onClick));
}

void LeagueSelectItem::RefreshView(LeagueMatchType selected) {
  const bool takesTurns = LeagueMatchModule::TakesTurns(league);
  // The tab moves on to the league whose turn it is. Its click handler reads this field at the
  // time of the tap, so it selects the new league without being set again.
  if (takesTurns) league = LeagueMatches().CurRotationType();
  const LeagueMatchType type = league;
  look->SetCurrentState(type == selected ? "On" : "Off");
  icon->sprite = LeagueMatchModule::GetLeagueMatchPath(type);
  const bool isMain = type == LaborUnion || type == Order;
  for (Text* name : {selectText.Get(), noSelectText.Get()}) {
    name->Set(LeagueMatchModule::GetLeagueMatchNameByMatchType(type));
    // Exactly one of the two texts shows, chosen by whether the league is a main one, not by
    // whether it is selected.
    name->object->SetActive((name == selectText.Get()) == isMain);
  }
  tigIcon->SetActive(takesTurns && IsCanShow(type));
  lockIcon->SetActive(!IsCanShow(type));
  // The dot captures the type by value, so it asks for the new league only after another
  // RefreshView.
  redPoint->Follow([type] {
    return Waiting{.toCollect = LeagueMatches().GetLeagueReaCountByMatchType(type), .isDot = true};
  });
}

// --- The window ---

void LeagueEntranceDialog::ShowDialog(LeagueMatchType league) { UI::Show<LeagueEntranceDialog>(league); }

void LeagueEntranceDialog::ShowStart() {
  Listen<RefreshLeagueMatch>([this] {
    const LeagueMatchType rotation = LeagueMatches().CurRotationType();
    // When the shown league has had its turn, the page must change too. SelectLeague refreshes all
    // tabs itself, hence the return.
    if (LeagueMatchModule::TakesTurns(curLeague_) && curLeague_ != rotation) return SelectLeague(rotation);
    for (const auto& tab : leagueSelectItems_)
      if (tab && LeagueMatchModule::TakesTurns(tab->league)) tab->RefreshView(curLeague_);
  });
  InitUnlockLeague();
  // InitUnlockLeague must have run by now: it creates the tabs and gives curLeague_ the default
  // that None falls back on.
  SelectLeague(dialogContext == None ? curLeague_ : dialogContext);
}

void LeagueEntranceDialog::InitUnlockLeague() {
  tabs->stretch = true;
  AddTabs(*mainLeagueSelectParent, {LaborUnion, Order});
  AddTabs(*eventLeagueSelectParent,
          {Harbor, IsLand, LeagueMatches().CurRotationType(), FriendLike, Match, HuaRongDao});
}

void LeagueEntranceDialog::AddTabs(Layout& column, std::vector<LeagueMatchType> leagues) {
  std::erase_if(leagues, [](LeagueMatchType league) {
    return std::ranges::count(LeagueMatches().GetShowLeagueMatchType(), int(league)) == 0;
  });
  // Taken before the unlocked leagues move up, so the default follows the listed order, with the
  // main column first as it is added first.
  if (curLeague_ == None && !leagues.empty()) curLeague_ = leagues.front();
  // Unlocked leagues come first and otherwise keep their order: Harbor, IsLand, Match with only
  // Harbor locked become IsLand, Match, Harbor.
  std::ranges::stable_partition(leagues, IsCanShow);
  column.stretch = true;
  for (const LeagueMatchType league : leagues) {
    auto* tab = Run::Get<Views>().Open<LeagueSelectItem>(column.object);
    leagueSelectItems_.emplace_back(tab);
    // The number runs on through both columns: after two main tabs, the first event tab is tab2.
    tab->object->name = fmt::format("tab{}", leagueSelectItems_.size() - 1);
    tab->SetData(league, [this, tab] { SelectLeague(tab->league); });
  }
}

void LeagueEntranceDialog::SelectLeague(LeagueMatchType league) {
  curLeague_ = league;
  for (const auto& tab : leagueSelectItems_) tab->RefreshView(league);
  leagueMatchBase->object->SetActive(league != None);
  if (league != None) leagueMatchBase->ShowStart(league);
}

// --- On the home island ---

void LeagueMatchBuildingAniCtr::Start() {
  // A repeated Start must not add more figures or a second chain of animations.
  if (!contestants_.empty()) return;
  const auto* hall = object->Get<ModelView>();
  for (const char* name : {"pig", "cat"}) {
    Object* figure = ModelView::Make(name, object);
    // The model's points are named with a capital: "pig" stands at "Pig".
    const std::string place{char(std::toupper(name[0])), name[1], name[2]};
    if (hall) figure->SetLocalPosition(hall->Point(place));
    figure->SetLocalRotation(FromEuler({0, 180, 0}));
    figure->SetLocalScale(0.8f);
    contestants_.emplace_back(figure);
  }
  PlayAni();
}

void LeagueMatchBuildingAniCtr::PlayAni() {
  // Drawn in hundredths: 1250 gives a pause of 12.5. Each round draws anew, as PlayAni calls
  // itself at the end of the chain.
  const float pause = float(Run::Get<Random>().Range(1000, 1500)) / 100;
  Tween::Chain(this, {Tween::Pause(pause), Tween::Call([this] {
                        Random& random = Run::Get<Random>();
                        const size_t winner = size_t(random.Range(0, 2));
                        const std::string pose = fmt::format("show{}", random.Range(1, 3));
                        for (size_t i = 0; i < contestants_.size(); ++i)
                          if (auto* animator = contestants_[i] ? contestants_[i]->Get<Animator>() : nullptr)
                            animator->SetTrigger(i == winner ? pose : "defeat");
                        PlayAni();
                      })});
}

}  // namespace game
