// The kinds of tutorials that start by themselves, and at the end the table of those that
// assets/guide_conditions_config.json names.
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/core/StopScope.h"
#include "game/guild/GuildModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/talk/NpcConversations.h"
#include "game/orders/OrderSigns.h"
#include "game/orders/SelfTradingItem.h"
#include "game/orders/TradeModule.h"
#include "game/player/LastDeed.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTargets.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideConditions.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

using Module = NewGuideModule;

constexpr Vec3 kBuildOffset = Module::NewGuideBuildOffset;
constexpr GuideType kNone{-1};
constexpr int kCityHall = int(SpecialBuildingUnitId::CityHall);

// Most lead on to whatever is due next.
class LeadsOn : public NewGuideConditions {
 public:
  void TriggerNextGuide() override { AutoPlay(); }
};

// Whether the lesson can't be done, as the player did it out of turn or has sold what it takes. It is then
// finished, so that the next lessons can come.
bool IsInVain(GuideType type, int product, bool hasPlace) {
  if (!Run::Get<Situation>().isInitBuild) return false;  // nobody can tell yet
  // Both are needed: the goods that the product costs, and a place to make it. With an empty plot
  // but no seed left, the lesson is in vain.
  if (hasPlace && GameManager::PlayerData().CheckItemsIsEnough(ItemInfo::GetItemCostList(product)))
    return false;
  // Goes straight to the server and not through EndGuide, so nothing is published and no next
  // lesson is triggered. The caller's Trigger returns false, and AutoPlayGuide tries the next
  // entry in the same round.
  GameManager::GuideModule().SendEndMessageToSever(type);
  return true;
}

// --- In the fields ---

Module::Signs BesideFields(GuideType type, Vec3 offset) {
  const auto& plots = Soil::GetSoils();
  // Without plots there is no angel, yet the lesson that asked for her still begins.
  if (plots.empty()) return {};
  return {Module::PlaceAngel(type, plots.front()->object->Position() + kBuildOffset + offset), nullptr};
}

// An arrow walks from plot to plot, and it is done when no such plot is left.
class FieldConditions : public LeadsOn {
 public:
  // True for the plots to harvest, false for those to sow. The same flag picks the list that
  // decides whether the lesson is done.
  explicit FieldConditions(bool isCollect) : isCollect_(isCollect) {}

  bool Trigger(GuideType type) override {
    Show(BesideFields(type, {-1, 0, 3}));
    // Has to follow Show, which calls DestroyAngel and would take the new arrow away again.
    GameManager::GuideModule().UpdateArrow(isCollect_, nullptr, false);
    return LeadsOn::Trigger(type);
  }
  // One more plot is done: the arrow goes on to the next.
  bool EndGuide(GuideType type) override {
    // While plots are left this returns false, and the module then keeps the lesson current with
    // its angel in place. With three plots, the first two calls move the arrow and the third one
    // ends the lesson.
    if (GameManager::GuideModule().GetSoilList(isCollect_).empty()) return LeadsOn::EndGuide(type);
    // A plot done while another lesson is current must not bring this arrow back.
    if (GameManager::NewGuideModule().IsinNewGuide(type))
      GameManager::GuideModule().UpdateArrow(isCollect_, nullptr, false);
    return false;
  }
  void DestroyAngel() override {
    LeadsOn::DestroyAngel();
    // GuideModule keeps one arrow for both field lessons. TriggerGuide clears all other lessons
    // before it begins one, so their clearing can't remove the arrow of the one that begins.
    GameManager::GuideModule().RemoveArrow();
  }

 private:
  const bool isCollect_;
};

class SeedNewGuideConditions : public FieldConditions {
 public:
  SeedNewGuideConditions() : FieldConditions(false) {}
  bool Trigger(GuideType type) override {
    // Stands before IsInVain, which may finish the lesson: asked too early, it would strike out
    // sowing while the plots are still full of the harvest.
    if (!IsDone(GuideTypeForHarvestNew)) return false;
    if (IsInVain(type, kWheat, !GameManager::GuideModule().GetSoilList(false).empty())) return false;
    // Before the arrow is placed, so that its walk starts afresh.
    GameManager::GuideModule().ResetNextSoil();
    return FieldConditions::Trigger(type);
  }
  bool TriggerUiGuide(GuideType type) override {
    // A tap may ask for the words before the harvest lesson is over; they are refused until then.
    return IsDone(GuideTypeForHarvestNew) && FieldConditions::TriggerUiGuide(type);
  }
};

// The lesson on rain: it rains, and the player learns what rain is good for.
class BuffNewGuideConditions : public NewGuideConditions {
 public:
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeForSeedNew)) return false;
    Show(BesideFields(type, {-1, 0, -4}));
    // Takes the type along and not this object, and finds the lesson again through the module when
    // the rain comes. An answer that arrives after the lesson was ended or removed does no harm to
    // it.
    Forget(GameManager::TaskModule().BeforeSendHeavyRain([type] {
      GameManager::NewGuideModule().EndGuide(type);
      if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->RefreshLevelUnLock();
      // Stands in for TriggerNextGuide, which this kind leaves empty: with a buff running the
      // player is told of it first, and without one the next lesson comes at once.
      GameManager::NpcDevelopmentModule().IfGetGlobalBuff() > 0 ? TellWhenQuiet() : AutoPlay();
    }));
    return NewGuideConditions::Trigger(type);
  }

 private:
  // The player has seen to something else while it rained.
  static void TellWhenQuiet() {
    // Goes through the queue of dialogs, so it waits its turn behind whatever is open.
    GameManager::UIModule().ShowModuleDialogOrCache({"NewUserBuffBubble", TellOfHelp});
  }
  static void TellOfHelp() {
    // Queues itself again for as long as the player keeps doing things, so the bubble opens at the
    // first quiet turn.
    if (Run::Get<LastDeed>().IsRecent()) return TellWhenQuiet();
    if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->NewUserBuffOnclick();
  }
};

// --- Beside a building that stands already ---

struct PlaceBeside {
  int unitId;
  GuideType after = kNone;  // that one is behind the player
  Vec3 offset = kBuildOffset;
  // False leaves the angel alone beside the building, with no bubble over it.
  bool hasArrow = true;
  // False moves the view just as far as the hand needs, for lessons that shouldn't pull the player
  // across the island.
  bool movesCamera = true;
  // False stops the chain of lessons here: ending this one starts nothing.
  bool leadsOn = true;
  // Asked at each Trigger, not once, so a lesson refused now can begin on a later round.
  bool (*canBeDone)() = nullptr;  // by now; null: always
};

// One slot in one building is enough: of two bakeries, a single finished loaf in the second makes
// this true for Complete. A building without a product record is passed over.
bool HasPlace(int unitId, SlotStatus state) {
  const auto buildings = Run::Get<BuildDataManager>().GetUnits(unitId);
  return std::ranges::any_of(buildings, [state](const BuiltConstructionData* building) {
    const UserProduct* made = GameManager::BuildTimeManager().GetProduct(building->uid);
    return made && made->Has(state);
  });
}
bool IsBreadReady() { return HasPlace(kBakery, SlotStatus::Complete); }
bool CanSendOrder() { return OrderSigns::IsReady(OrderType::Plane); }

class BuildingConditions : public NewGuideConditions {
 public:
  explicit BuildingConditions(const PlaceBeside& place) : place_(place) {}

  bool Trigger(GuideType type) override {
    // Refuses before anything is put on the island, so a lesson that isn't due leaves no angel
    // behind.
    if (!IsDone(place_.after) || (place_.canBeDone && !place_.canBeDone())) return false;
    Show(Module::TriggerGuideCom(type, place_.unitId, place_.offset, place_.hasArrow));
    // Null also when no such building stands; the view then moves as little as with movesCamera
    // off.
    const Object* building = place_.movesCamera ? TaskTargets::FirstOf(place_.unitId) : nullptr;
    building ? LookAt(building->Position()) : MakeRoomForHand();
    return NewGuideConditions::Trigger(type);
  }
  void TriggerNextGuide() override {
    if (place_.leadsOn) AutoPlay();
  }

 private:
  const PlaceBeside place_;
};

class CowNewGuideConditions : public BuildingConditions {
 public:
  using BuildingConditions::BuildingConditions;
  bool Trigger(GuideType type) override {
    // The order matters, as IsInVain may finish the lesson for good. It is asked after the rain
    // lesson is done and before any sign is shown, and a pasture without an empty slot counts as
    // having no place.
    return IsDone(GuideTypeForBuffNew) && !IsInVain(type, kMilk, HasPlace(kCowPasture, SlotStatus::Empty)) &&
           BuildingConditions::Trigger(type);
  }
};

class ActiveTradingGuideConditions : public BuildingConditions {
 public:
  using BuildingConditions::BuildingConditions;
  // Opening the trading post for the lesson on sending an order doesn't end this one.
  bool EndGuide(GuideType type) override {
    // False before that lesson is done, so the module leaves this one running with its signs.
    return IsDone(GuideTypeForTradingNew) && BuildingConditions::EndGuide(type);
  }
};

class CompleteTenementNewGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeForResidenceNew)) return false;
    const auto houses = GameManager::UserResourceManager().GetConstructionAssets(kFarmhouse);
    // Looks for the first house whose building state is BuildFinish, that is, one that is built
    // and waits for the player's tap.
    const auto finished = std::ranges::find(houses, BuildState::BuildFinish, [](const Object* house) {
      return house->Get<Selectable>()->IsBuildingState();
    });
    // Show would clear the old angel, but it isn't called when no house is finished, and she would
    // then stay beside a house that is done.
    DestroyAngel();
    if (finished != houses.end())
      Show({Module::PlaceAngel(type, (*finished)->Position() + kBuildOffset), nullptr});
    return LeadsOn::Trigger(type);
  }
};

// --- Closed areas ---

class AreaConditions : public LeadsOn {
 public:
  AreaConditions(int unitId, Vec3 offset) : unitId_(unitId), offset_(offset) {}
  bool Trigger(GuideType type) override {
    // The angel gets the type from Said, while the lesson itself runs, is reported and ends under
    // its own type.
    Show(Module::TriggerAreaGuideCom(Said(type), unitId_, offset_, true));
    return LeadsOn::Trigger(type);
  }

 protected:
  // The one that brings the building. Null once it is open.
  const AreaSelectable* Area() const { return GameManager::AreaModule().GetAreaBuVantorId(unitId_); }

 private:
  // A player who comes back when the area is open already isn't told to wait for it.
  GuideType Said(GuideType type) const {
    // Compares with the area's state now. For the bread area in BuildFinish,
    // GuideTypeAreaUnlockAcBread becomes GuideTypeAreaUnlockComBread; in any other state, or with
    // the area gone, the type stays as it is.
    if (!Area() || Area()->mapArea.state != BuildState::BuildFinish) return type;
    if (type == GuideTypeAreaUnlockAcBread) return GuideTypeAreaUnlockComBread;
    return type == GuideTypeAreaAcTenement ? GuideTypeAreaComTenement : type;
  }

  const int unitId_;
  const Vec3 offset_;
};

// How to open one. What follows begins with a tap on it.
class AreaUnlockConditions : public AreaConditions {
 public:
  using AreaConditions::AreaConditions;
  bool Trigger(GuideType type) override {
    if (!AreaConditions::Trigger(type)) return false;
    // While it is being opened there is nothing to do there.
    if (Area() && Area()->mapArea.state != BuildState::InBuilding) LookAt(Area()->object->Position());
    // Words come in the same step as the signs, so no tap is needed to open them.
    return TriggerUiGuide(type);
  }
  // Takes back the leading on that it inherits: an automatic round here would reset the signs
  // while the area is still being opened.
  void TriggerNextGuide() override {}
};

class AreaUnlockTenementGuideConditions : public AreaUnlockConditions {
 public:
  using AreaUnlockConditions::AreaUnlockConditions;
  bool Trigger(GuideType type) override {
    // Doesn't push aside a lesson that is running. AutoPlayGuide resets the current one before it
    // asks, so its rounds aren't held up by this.
    return !GameManager::NewGuideModule().IsinNewGuide() && AreaUnlockConditions::Trigger(type);
  }
};

// The bakery, whether or not its area is open.
class ProductBreadNewGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeAreaUnlockComBread)) return false;
    const bool isBuilt = !Run::Get<BuildDataManager>().GetUnits(kBakery).empty();
    // Both functions take the same arguments, so the choice is only where the signs stand: at the
    // bakery itself, or at the closed area that will bring it.
    Show(
        (isBuilt ? Module::TriggerGuideCom : Module::TriggerAreaGuideCom)(type, kBakery, kBuildOffset, true));
    return LeadsOn::Trigger(type);
  }
};

// --- Building: where the next one may stand, and the store ---

class PlaceConditions : public NewGuideConditions {
 public:
  explicit PlaceConditions(GuideType after) : after_(after) {}
  // The store's words can be asked for by a part of a view as well as by ShowAt, so the check of
  // the earlier lesson sits here.
  bool TriggerUiGuide(GuideType type) override {
    return IsDone(after_) && NewGuideConditions::TriggerUiGuide(type);
  }

 protected:
  // The view is led to the place itself, and the angel stands at the place plus the offset. There
  // is no arrow, as there is nothing built to point at.
  bool ShowAt(GuideType type, Vec3 place, Vec3 offset = Vec3(0)) {
    Interrupt(type);
    Show({Module::PlaceAngel(type, place + offset), nullptr});
    LookAt(place);
    // Named in full because only the report of the base is wanted here; a plain Trigger would call
    // the override that led here, without end.
    NewGuideConditions::Trigger(type);
    return TriggerUiGuide(type);
  }
  static Vec3 FreePlace(int unitId) {
    // The offset is in the result already, so the view is led to the shifted spot as well.
    return Run::Get<Placement>().GetBuildInitPos(unitId, {}) + kBuildOffset;
  }

  const GuideType after_;
};

class BuildBreadNewGuideConditions : public PlaceConditions {
 public:
  BuildBreadNewGuideConditions() : PlaceConditions(GuideTypeForCowNew) {}
  bool Trigger(GuideType type) override {
    // The cell is the one that GuideModule holds in gridPos, not a free place looked up now.
    const IVec3 cell = GameManager::GuideModule().gridPos;
    return ShowAt(type, GridUtil::GetCellPositionFromGridCellIndex(cell) + kBuildOffset);
  }
};

class BuildTenementNewGuideConditions : public PlaceConditions {
 public:
  BuildTenementNewGuideConditions() : PlaceConditions(GuideTypeForTradingNew) {}
  // The earlier lesson is checked first, so that neither angel nor camera moves for a lesson that
  // TriggerUiGuide would refuse.
  bool Trigger(GuideType type) override { return IsDone(after_) && ShowAt(type, FreePlace(kFarmhouse)); }
};

class BuildLandNewGuideConditions : public PlaceConditions {
 public:
  BuildLandNewGuideConditions() : PlaceConditions(GuideTypeAreaComTenement) {}
  bool Trigger(GuideType type) override {
    return IsDone(after_) && ShowAt(type, PlaceForPlot(), Module::NewGuideLandOffset);
  }
  void TriggerNextGuide() override { AutoPlay(); }

 private:
  // Beside the last plot of the last row.
  static Vec3 PlaceForPlot() {
    const auto plots = Run::Get<BuildDataManager>().GetUnits(kPlowland);
    if (plots.empty()) return FreePlace(kPlowland);
    // Compares x first and z among equals: of plots at (3, 9), (4, 1) and (4, 6), the last is (4,
    // 6). The list isn't empty here, so the result can be dereferenced.
    const auto last = std::ranges::max_element(
        plots, {}, [](const BuiltConstructionData* plot) { return std::pair(plot->pos.x, plot->pos.z); });
    return GridUtil::GetCellPositionFromGridCellIndex((*last)->pos);
  }
};

// --- Only in the interface ---

class UiConditions : public NewGuideConditions {
 public:
  explicit UiConditions(GuideType after = kNone) : after_(after) {}
  // Has nothing on the island, so beginning it and opening its words are one step.
  bool Trigger(GuideType type) override { return IsDone(after_) && TriggerUiGuide(type); }

 private:
  const GuideType after_;
};

class TaskGuideConditions : public UiConditions {
 public:
  using UiConditions::UiConditions;
  void TriggerNextGuide() override { AutoPlay(); }
};

// A lesson that has the player's whole attention, in a window that they open themselves. Until then the fairy
// only calls them to what opens it.
class WindowConditions : public NewGuideConditions {
 public:
  // `place`: the unit that opens the window; 0 while the lesson isn't due.
  explicit WindowConditions(std::function<int()> place) : place_(std::move(place)) {}

  bool Trigger(GuideType type) override {
    const int place = place_();
    // AutoPlayGuide takes this as a refusal and goes on to the next lesson.
    if (place == 0) return false;
    Show(Module::TriggerGuideCom(type, place, kBuildOffset, true));
    return NewGuideConditions::Trigger(type);
  }
  bool TriggerUiGuide(GuideType type) override {
    GuideModule& script = GameManager::GuideModule();
    // The place is asked for again, as things may have changed since the fairy called: a warehouse
    // with room again needs no lesson. Nor does it start during another scripted guide, or on
    // somebody else's island.
    if (!script.IsInGuide() && !IsVisiting() && place_() != 0) script.PlayGuide(type, true);
    return false;  // no longer one of those that leave the player free
  }

 private:
  const std::function<int()> place_;
};

// A button opens that window.
class FriendsConditions : public WindowConditions {
 public:
  FriendsConditions() : WindowConditions([] { return kCityHall; }) {}
  bool Trigger(GuideType type) override {
    // Speak overwrites the reference to the window, so an earlier one has to be closed first or it
    // would stay open.
    Interrupt(type);
    Speak("FriendsCall");
    return NewGuideConditions::Trigger(type);
  }
};

int FullWarehouse() {
  const StashModule& stash = GameManager::StashModule();
  // Crops come first: with both stores full the lesson leads to the crop store, and to the product
  // store once crops have room again. Zero, with room for one more in each, means that it isn't
  // due.
  return !stash.IsStashCanPlace(1, StashType::Crop)      ? kCropStash
         : !stash.IsStashCanPlace(1, StashType::Product) ? kProductStash
                                                         : 0;
}
int StallToAdvertise() {
  // Needs a free slot and something to put in it; with either missing there is nothing to
  // practise.
  const bool canSell = GameManager::TradeModule().HasEmptySlot() && SelfTradingItem::HasGoods();
  return canSell ? int(SpecialBuildingUnitId::GlobalTradingPost) : 0;
}
int ClanHouse() { return GuildModule::IsInClan() ? 0 : int(SpecialBuildingUnitId::LaborUnion); }

// The fairy's greeting, which the server sends.
class DialogNewGuideConditions : public NewGuideConditions {
 public:
  bool Trigger(GuideType type) override {
    constexpr int kFairy = 200;
    // Once, also when the end of her greeting was refused: its gift may be on the screen, still to be taken.
    if (!std::exchange(hasAsked_, true)) NpcConversations::SendNpcTriggerDialog(kFairy);
    // One wait at a time: several rounds within those seconds would otherwise each try to end the
    // lesson.
    if (!std::exchange(isWaiting_, true)) Forget(WaitForAnswer(life_.Token()));
    return NewGuideConditions::Trigger(type);
  }
  // Goes straight to the lesson on goals, because AutoPlayGuide doesn't trigger that one but ends
  // it.
  void TriggerNextGuide() override { GameManager::NewGuideModule().TriggerGuide(GuideTypeForTaskNew); }

 private:
  // No answer may come: the fairy has greeted the player before.
  Task<> WaitForAnswer(std::stop_token stop) {
    co_await Delay(5, stop);
    // Cleared before EndGuide, so that if the end is refused the next Trigger starts a new wait.
    isWaiting_ = false;
    // With the greeting open the lesson isn't ended here, so that the player can read it.
    if (!GameManager::UIModule().IsDialogOpen("NpcInteractChatDialog"))
      GameManager::NewGuideModule().EndGuide(GuideTypeForDialogNew);
  }

  bool hasAsked_ = false, isWaiting_ = false;
  // Its token goes to the wait, which writes to members of this object and mustn't outlive it.
  StopScope life_;
};

// --- By their names ---

using Maker = std::function<std::unique_ptr<NewGuideConditions>()>;

template <class Kind, class... Args>
Maker Make(const Args&... args) {
  // Copies the arguments into the maker, so a PlaceBeside written inside the table outlives the
  // line it stands in. Each call makes a new lesson with its own state.
  return [=] { return std::make_unique<Kind>(args...); };
}

std::map<std::string_view, Maker> AllKinds() {
  // Where the area has a collider, only the sign of x counts: Beside takes her distance from its
  // size, so -7 and -2 both put her on the left. Without one, they are the distances themselves.
  constexpr Vec3 kBakeryArea(-7, 0, 1), kFarmhouseArea(-2, 0, -6);
  return {
      {"DialogNewGuideConditions", Make<DialogNewGuideConditions>()},
      {"TaskGuideConditions", Make<TaskGuideConditions>(GuideTypeForDialogNew)},
      {"CommonUiNewGuideConditions", Make<UiConditions>()},

      {"HarvestNewGuideConditions", Make<FieldConditions>(true)},
      {"SeedNewGuideConditions", Make<SeedNewGuideConditions>()},
      {"BuffNewGuideConditions", Make<BuffNewGuideConditions>()},
      {"CowNewGuideConditions", Make<CowNewGuideConditions>(PlaceBeside{
                                    .unitId = kCowPasture, .offset = kBuildOffset + Vec3(-2, 0, 0)})},

      {"AreaUnlockBreadGuideConditions", Make<AreaUnlockConditions>(kBakery, kBakeryArea)},
      {"AreaComBreadGuideConditions", Make<AreaConditions>(kBakery, kBakeryArea)},
      {"ProductBreadNewGuideConditions", Make<ProductBreadNewGuideConditions>()},
      {"CollectBreadNewGuideConditions",
       Make<BuildingConditions>(PlaceBeside{
           .unitId = kBakery, .after = GuideTypeForBreadNew, .canBeDone = IsBreadReady})},
      {"AreaUnlockTenementGuideConditions",
       Make<AreaUnlockTenementGuideConditions>(kFarmhouse, kFarmhouseArea)},
      {"AreaComTenementGuideConditions", Make<AreaConditions>(kFarmhouse, kFarmhouseArea)},

      {"SubOrderNewGuideConditions",
       Make<BuildingConditions>(PlaceBeside{
           .unitId = kFreightStation, .after = GuideTypeForBreadNew, .canBeDone = CanSendOrder})},
      {"ActiveTradingGuideConditions",
       Make<ActiveTradingGuideConditions>(PlaceBeside{.unitId = kFreightStation,
                                                      .after = GuideTypeForBreadNew,
                                                      .movesCamera = false,
                                                      .canBeDone = CanSendOrder})},
      {"UpdateNameNewGuideConditions",
       Make<BuildingConditions>(
           PlaceBeside{.unitId = kCityHall, .after = GuideTypeForTradingNew, .movesCamera = false})},
      {"HarborNewGuideConditions", Make<BuildingConditions>(PlaceBeside{
                                       .unitId = kHarbor, .after = GuideTypeForDialogNew, .leadsOn = false})},

      {"BuildBreadNewGuideConditions", Make<BuildBreadNewGuideConditions>()},
      {"CompleteBuildBreadNewGuideConditions",
       Make<BuildingConditions>(PlaceBeside{.unitId = kBakery, .hasArrow = false, .movesCamera = false})},
      {"BuildTenementNewGuideConditions", Make<BuildTenementNewGuideConditions>()},
      {"CfResidenceNewGuideConditions", Make<UiConditions>(GuideTypeForTradingNew)},
      {"CompleteTenementNewGuideConditions", Make<CompleteTenementNewGuideConditions>()},
      {"BuildLandNewGuideConditions", Make<BuildLandNewGuideConditions>()},
      {"CfLandNewGuideConditions", Make<UiConditions>(GuideTypeForComResidenceNew)},

      {"FriendsGuideConditions", Make<FriendsConditions>()},
      {"AchievementsGuideConditions", Make<WindowConditions>([] { return kCityHall; })},
      {"BillboardGuideConditions",
       Make<WindowConditions>([] { return int(SpecialBuildingUnitId::AdvertisingCenter); })},
      {"ClansGuideConditions", Make<WindowConditions>(ClanHouse)},
      {"FullWarehouseGuideConditions", Make<WindowConditions>(FullWarehouse)},
      {"AdvertsGuideConditions", Make<WindowConditions>(StallToAdvertise)},
  };
}

}  // namespace

std::unique_ptr<NewGuideConditions> NewGuideConditions::Create(std::string_view className) {
  // A new table for each call, which matters little as lessons are made when the module registers
  // them. It must live until the maker has run.
  const auto kinds = AllKinds();
  const auto kind = kinds.find(className);
  return kind == kinds.end() ? nullptr : kind->second();
}

}  // namespace game
