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

using LeagueContext = LeagueEntranceDialogContext;
using enum LeagueMatchType;
using enum LeagueMatchCycleType;
using enum LeagueMatchRangeType;

bool IsCanShow(LeagueMatchType type) { return GameManager::UnlockControlModule().IsCanShow(int(type)); }

}  // namespace

// --- Tabs ---

void LeagueSelectItem::SetData(const LeagueContext& league, std::function<void()> onClick) {
  context = league;
  button->onClick.Set(std::move(onClick));
}

void LeagueSelectItem::RefreshView(LeagueMatchType selected) {
  if (context.CycleType == Rotation) context.MatchType = LeagueMatches().CurRotationType();
  const LeagueMatchType type = context.MatchType;
  look->SetCurrentState(type == selected ? "On" : "Off");
  icon->sprite = LeagueMatchModule::GetLeagueMatchPath(type);
  const bool isMain = type == LaborUnion || type == Order;
  for (Text* name : {selectText.Get(), noSelectText.Get()}) {
    name->Set(LeagueMatchModule::GetLeagueMatchNameByMatchType(type));
    name->object->SetActive((name == selectText.Get()) == isMain);
  }
  tigIcon->SetActive(context.CycleType == Rotation && IsCanShow(type));
  lockIcon->SetActive(!IsCanShow(type));
  redPoint->Follow([type] {
    return Waiting{.toCollect = LeagueMatches().GetLeagueReaCountByMatchType(type), .isDot = true};
  });
}

// --- The window ---

void LeagueEntranceDialog::ShowDialog(std::optional<LeagueContext> context) {
  UI::Show<LeagueEntranceDialog>(std::move(context));
}

void LeagueEntranceDialog::ShowStart() {
  Listen<RefreshLeagueMatch>([this] {
    const LeagueMatchType rotation = LeagueMatches().CurRotationType();
    if (curLeague_.CycleType == Rotation && curLeague_.MatchType != rotation)
      return SelectLeague({curLeague_.RangeType, rotation, Rotation});
    for (const auto& tab : leagueSelectItems_)
      if (tab && tab->context.CycleType == Rotation) tab->RefreshView(curLeague_.MatchType);
  });
  InitUnlockLeague();
  if (dialogContext) curLeague_ = *dialogContext;
  SelectLeague(curLeague_);
}

void LeagueEntranceDialog::InitUnlockLeague() {
  const LeagueMatchType rotation = LeagueMatches().CurRotationType();
  tabs->stretch = true;
  AddTabs(*mainLeagueSelectParent, {{RoomLeague, LaborUnion, Resident}, {RoomLeague, Order, Resident}});
  AddTabs(*eventLeagueSelectParent, {{RoomLeague, Harbor, Resident},
                                     {GlobalLeague, IsLand, GameResident},
                                     {RoomLeague, rotation, Rotation},
                                     {GlobalLeague, FriendLike, GameResident},
                                     {GlobalLeague, Match, GameResident},
                                     {GlobalLeague, HuaRongDao, GameResident}});
}

void LeagueEntranceDialog::AddTabs(Layout& column, std::vector<LeagueContext> leagues) {
  std::erase_if(leagues, [](const LeagueContext& league) {
    return std::ranges::count(LeagueMatches().GetShowLeagueMatchType(), int(league.MatchType)) == 0;
  });
  if (curLeague_.MatchType == None && !leagues.empty()) curLeague_ = leagues.front();
  std::ranges::stable_partition(leagues,
                                [](const LeagueContext& league) { return IsCanShow(league.MatchType); });
  column.stretch = true;
  for (const LeagueContext& league : leagues) {
    auto* tab = Run::Get<Views>().Open<LeagueSelectItem>(column.object);
    leagueSelectItems_.emplace_back(tab);
    tab->object->name = fmt::format("tab{}", leagueSelectItems_.size() - 1);
    tab->SetData(league, [this, tab] { SelectLeague(tab->context); });
  }
}

void LeagueEntranceDialog::SelectLeague(const LeagueContext& context) {
  curLeague_ = context;
  for (const auto& tab : leagueSelectItems_) tab->RefreshView(context.MatchType);
  leagueMatchBase->object->SetActive(context.MatchType != None);
  if (context.MatchType != None) leagueMatchBase->ShowStart(context);
}

// --- On the home island ---

void LeagueMatchBuildingAniCtr::Start() {
  if (!contestants_.empty()) return;
  const auto* hall = object->Get<ModelView>();
  for (const char* name : {"pig", "cat"}) {
    Object* figure = ModelView::Make(name, object);
    const std::string place{char(std::toupper(name[0])), name[1], name[2]};
    if (hall) figure->SetLocalPosition(hall->Point(place));
    figure->SetLocalRotation(FromEuler({0, 180, 0}));
    figure->SetLocalScale(0.8f);
    contestants_.emplace_back(figure);
  }
  PlayAni();
}

void LeagueMatchBuildingAniCtr::PlayAni() {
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
