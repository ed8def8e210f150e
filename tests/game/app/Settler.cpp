#include "tests/game/app/Settler.h"

#include "engine/core/EnumNames.h"
#include "engine/ui/Canvas.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/production/factories/ProductDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr double kNothingToDo = 20;  // seconds until they look again
constexpr double kToSee = 2;         // what has come of a tap
constexpr double kPatience = 60;     // until they open the same building again
constexpr int kTries = 3;            // of the same hint in one visit
constexpr int kButtons = 8;          // that they press in a window which they know nothing about
constexpr float kFull = 0.9f;        // of a warehouse

int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

bool IsFull(StashType store) {
  const StashModule& stashes = GameManager::StashModule();
  return float(stashes.IsStashMargin(store)) < float(stashes.GetCurLevelMaxCapacity(store)) * (1 - kFull);
}

bool CanMake(int item) {
  return LevelInfo::IsUnLock(item) &&
         GameManager::PlayerData().CheckItemsIsEnough(ItemInfo::GetItemCostList(item));
}

Vec2 Middle(const Object& widget) { return Box::Of(&widget)->OnScreen().Center(); }

}  // namespace

// --- Days ---

void Settler::Return(double secondsLater) {
  Leave();
  test.clock.Sleep(secondsLater);
  test.game.SignIn({.leaveGame = true, .reloadScene = true});
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
}

void Settler::Visit(double seconds) {
  taken_.clear(), restless_.clear();
  const double end = test.clock.RealTime() + seconds;
  while (test.clock.RealTime() < end) {
    const bool isBusy = Act();
    test.Play(0.6);
    if (const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog()) seen_.insert(dialog->object->name);
    if (isBusy) continue;
    test.clock.Step(kNothingToDo);
    test.Play(0.5);
  }
  Leave();
}

bool Settler::Act() {
  if (Follow()) {
    test.Play(kToSee);
    // Some windows have nothing for somebody who just goes on.
    const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog();
    if ((dialog && ++taken_["in " + dialog->object->name] > kButtons) || Repeats() % kTries == 0) Leave();
    return true;
  }
  if (GameManager::UIModule().HasFrameOpen()) return Leave(), true;
  if (person.Sees("FriendUI/backBtn")) {
    Note("goes home");
    return bool(person.Tap("FriendUI/backBtn"));
  }
  return Harvest() || Sow() || Work() || Sell() || TakeHint() || LookAround();
}

// They don't let one thing take the whole visit.
bool Settler::FollowOnIsland() {
  if (taken_["island"] > kTries) return false;
  if (!Newcomer::FollowOnIsland()) return taken_["island"] = 0, false;
  if (Repeats() > kTries) ++taken_["island"];
  return true;
}

// --- The farm ---

// One without a bubble before it, such as that of a thief.
const Soil& Settler::Reachable(const std::vector<Soil*>& plots) {
  LookAt(plots[0]->object->Position());
  const auto free = std::ranges::find_if(plots, [this](const Soil* plot) {
    return IsOnScreen(*plot->object) && !Run::Get<Canvases>().Touched(OnScreen(*plot->object));
  });
  return free == plots.end() ? *plots[0] : **free;
}

bool Settler::Harvest() {
  std::vector<Soil*> ripe;
  for (Soil* plot : Soil::GetSoils())
    if (plot->plant && plot->plant->CanHarvest(true)) ripe.push_back(plot);
  if (ripe.empty() || IsFull(StashType::Crop)) return false;
  Note(fmt::format("harvests {} plots", ripe.size()));
  Touch(*Reachable(ripe).object);
  if (!person.Sees("HarvestDialog/collectButton")) return Leave(), false;
  std::erase_if(ripe, [this](const Soil* plot) { return !IsOnScreen(*plot->object); });
  DragOver("HarvestDialog/collectButton", ripe);
  return true;
}

bool Settler::Sow() {
  std::vector<Soil*> free;
  for (Soil* plot : Soil::GetSoils())
    if (!plot->plant) free.push_back(plot);
  if (free.empty() || restless_["fields"] > test.clock.RealTime()) return false;
  restless_["fields"] = test.clock.RealTime() + 5;
  const std::vector<int> seeds = PlantPanel::Seeds();
  int best = -1;
  for (int i = 0; i < int(seeds.size()); ++i)
    if (CanMake(seeds[size_t(i)]) && (best < 0 || Count(seeds[size_t(i)]) < Count(seeds[size_t(best)])))
      best = i;
  if (best < 0) return false;
  Touch(*Reachable(free).object);
  const Object* panel = person.Find("PlantPanel");
  if (!panel) return Leave(), false;
  panel->Get<PlantPanel>()->seeds->ScrollTo(best);
  test.Play(0.3);
  Note(fmt::format("sows {} on {} plots", ItemInfo::GetItemNameById(seeds[size_t(best)]), free.size()));
  std::erase_if(free, [this](const Soil* plot) { return !IsOnScreen(*plot->object); });
  DragOver(fmt::format("PlantPanel/seeds/{}", best), free);
  return true;
}

int Settler::Choice(int unitId) const {
  int best = 0;
  for (const int item : BuildingInfo::GetProductIdList(unitId))
    if (CanMake(item) && (!best || Count(item) < Count(best))) best = item;
  return best;
}

bool Settler::Work() {
  for (const auto& [uid, product] : GameManager::BuildTimeManager().Products()) {
    const int unitId = Run::Get<BuildDataManager>().UniqueIdToUnitId(uid);
    const Construction* building = Run::Get<BuildDataManager>().GetConstruction(uid);
    if (unitId == kPlowland || !building || IsFull(StashType::Product)) continue;
    const bool isFree = std::ranges::count(product.Places(), SlotStatus::Empty, &ProductSlot::state) > 0;
    if (!product.Has(SlotStatus::Complete) && !(isFree && Choice(unitId))) continue;
    double& again = restless_[fmt::format("building {}", uid)];
    if (again > test.clock.RealTime()) continue;
    again = test.clock.RealTime() + kPatience;

    Note(fmt::format("works in {}", BuildingInfo::GetBuildNameById(unitId)));
    Touch(*building->object);
    auto* window = dynamic_cast<ProductionDialog*>(GameManager::UIModule().GetTopDialog());
    if (!window) return true;
    auto* factory = dynamic_cast<ProductDialog*>(window);
    const ListView& done = factory ? *factory->harvest : *dynamic_cast<AnimalDialog&>(*window).slots;
    const ListView& places = factory ? *factory->waitSlots : done;
    const auto stroke = [&](const ListView& over, std::vector<Vec2> way) {
      for (int i = 0; i < over.Count(); ++i)
        if (const Object* cell = over.Cell(i)) way.push_back(Middle(*cell));
      if (way.size() == 1) way.push_back(way[0] + Vec2(5));
      if (!way.empty()) person.DragAlong(way, 0.1);
      test.Play(0.4);
    };
    stroke(done, {});
    for (int tries = 0; tries < (factory ? 8 : 1) && GameManager::UIModule().GetTopDialog() == window;
         ++tries) {
      const int wanted = Choice(unitId);
      int index = 0;
      while (index < window->products->Count() &&
             (!window->products[index] || window->products[index]->ProductId() != wanted))
        window->products->ScrollTo(index), ++index;
      if (!wanted || index == window->products->Count()) break;
      const Vec2 from = Middle(*window->products->Cell(index));
      if (factory)
        person.DragAlong({from, Middle(*places.object)}, 0.2), test.Play(0.4);
      else
        stroke(places, {from});
    }
    Leave();
    return true;
  }
  return false;
}

// What there is most of, out of a warehouse that is full.
bool Settler::Sell() {
  for (const StashType store : {StashType::Crop, StashType::Product}) {
    if (IsFull(store)) return MakeRoomIn(store), true;
  }
  return false;
}

void Settler::MakeRoomIn(StashType store) {
  Note(fmt::format("makes room in warehouse {}", int(store)));
  StashDialog::ShowDialog(store);
  test.Play(1);
  if (person.Tap("StashDialog/upgrade")) test.Play(1);
  const UI::Dialog* upgrade = GameManager::UIModule().GetTopDialog();
  if (upgrade && upgrade->object->name != "StashDialog") Follow(), test.Play(1);
  Leave();
  if (!IsFull(store)) return;
  StashDialog::ShowDialog(store);
  test.Play(1);
  const auto* window = dynamic_cast<StashDialog*>(GameManager::UIModule().GetTopDialog());
  if (!window) return Leave();
  int most = 0;
  for (int i = 0, best = -1; i < window->grid->Count(); ++i)
    if (const StashItem* cell = window->grid[i]; cell && Count(cell->ItemId()) > best)
      best = Count(cell->ItemId()), most = i;
  person.Tap(fmt::format("StashDialog/grid/{}", most));
  test.Play(0.5);
  person.Tap("StashDialog/stashHelp/sellButton");
  test.Play(0.7);
  Leave();
}

// --- The rest of the island ---

bool Settler::TakeHint() {
  const std::vector<TaskCondition> hints = GameManager::TaskModule().TaskConditionInfos;
  for (size_t i = 0; i < std::min<size_t>(hints.size(), 4); ++i) {
    const std::string name = fmt::format("{} {}", EnumName(TypeOf(hints[i])), hints[i].condneedid());
    if (++taken_[name] > kTries) continue;
    Note("takes the hint " + name);
    taken_["island"] = 0;
    if (!person.Tap("PlayerUI/taskButton")) return Leave(), false;
    test.Play(1);
    person.Tap(fmt::format("TaskDialog/growthTaskPanel/rows/{}/goButton", i));
    test.Play(2);
    for (int steps = 0; steps < 6; ++steps) {
      if (person.Sees("BuildEdit/confirmButton"))
        person.Tap("BuildEdit/confirmButton");
      else if (Arrow())
        TapAtArrow();
      else if (!Follow())
        break;
      test.Play(1.2);
    }
    Leave();
    return true;
  }
  return false;
}

bool Settler::LookAround() {
  for (const HomeEntry& entry : HomeEntry::All()) {
    if (!entry.IsShown() || ++taken_[fmt::format("button {}", entry.name)] > 1) continue;
    Note(fmt::format("looks behind {}", entry.name));
    person.Tap(fmt::format("PlayerUI/{}", entry.name));
    test.Play(1);
    for (int steps = 0; steps < kButtons && GameManager::UIModule().HasDialogOpen() && Follow(); ++steps) {
      if (const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog())
        seen_.insert(dialog->object->name);
      test.Play(0.8);
    }
    Leave();
    return true;
  }
  return false;
}

// --- Fingers ---

void Settler::Touch(const Object& thing) {
  LookAt(thing.Position());
  test.Play(0.3);
  TapAt(thing);
  test.Play(1);
}

void Settler::Leave() {
  const UIModule& ui = GameManager::UIModule();
  const auto isAnythingOpen = [&] {
    return ui.HasDialogOpen() || ui.HasFrameOpen() || person.Sees("BuildEdit") ||
           person.Sees("SocializePanel");
  };
  for (int tries = 0; tries < 12 && isAnythingOpen(); ++tries) {
    const char* way =
        person.Sees("BuildEdit/cancelButton") ? "BuildEdit/cancelButton" : "BuildEdit/returnButton";
    if (ui.HasDialogOpen() || !person.Sees(way) || !person.Tap(way)) person.PressBack();
    test.Play(0.5);
  }
}

}  // namespace game
