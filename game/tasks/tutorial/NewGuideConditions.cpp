#include "game/tasks/tutorial/NewGuideConditions.h"

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/core/StopScope.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/npc/talk/NpcConversations.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Soil.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/InitGameModule.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideTrigger.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/ui/UIModule.h"

namespace game {

using Module = NewGuideModule;

namespace {

constexpr int kFairy = 200;
constexpr Vec3 kBuildOffset = Module::NewGuideBuildOffset;
constexpr Vec3 kBakeryAreaOffset(-7, 0, 1), kFarmhouseAreaOffset(-2, 0, -6);

void Report(TriggerType triggerType, GuideType type) {
  FirebaseAnalyticsUtil::GuideEvent(engine::EnumName(type), engine::EnumName(triggerType));
}

}  // namespace

// --- What all have in common ---

bool NewGuideConditions::Trigger(GuideType type) { return Report(TriggerType::Trigger, type), true; }

bool NewGuideConditions::TriggerUiGuide(GuideType type) {
  Report(TriggerType::TriggerUi, type);
  Interrupt(type);
  newGuideInfo_ = Module::StartUiGuide(type);
  return true;
}

bool NewGuideConditions::TriggerNextUiGuide() {
  NewGuideInfo* shown = newGuideInfo_;
  if (!shown) return false;
  NewGuideInfo* next = shown->PlayNext();
  if (next != shown) Module::DestroyNewGuideInfo(shown);
  newGuideInfo_ = next;
  if (next) next->StartGuide();
  return next;
}

void NewGuideConditions::Interrupt(GuideType) {
  Module::DestroyNewGuideInfo(newGuideInfo_);
  newGuideInfo_ = nullptr;
}

bool NewGuideConditions::EndGuide(GuideType type) {
  if (GameManager::NewGuideModule().IsinNewGuide(type)) {
    Report(TriggerType::End, type);
    Publish(EventSkipGuideEnd{type});
  }
  GameManager::GuideModule().SendEndMessageToSever(type);
  return true;
}

void NewGuideConditions::DestroyAngel() {
  if (signs_.angel) {
    BubbleGuideTip::DestroyGuideBubble(*signs_.angel);
    signs_.angel->Destroy();
  }
  if (signs_.arrow) signs_.arrow->Close();
  signs_ = {};
}

void NewGuideConditions::Show(Module::Signs signs) {
  DestroyAngel();
  signs_ = signs;
}

bool NewGuideConditions::IsDone(GuideType earlier) {
  return !GameManager::GuideModule().IsGuideUnDo(earlier);
}
void NewGuideConditions::AutoPlay() { GameManager::NewGuideModule().AutoPlayGuide(); }
void NewGuideConditions::LookAt(Vec3 place) {
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(place, {.distance = 38, .seconds = 1});
}

// --- The kinds ---

namespace {

// Most lead on to whatever is due next.
class LeadsOn : public NewGuideConditions {
 public:
  void TriggerNextGuide() override { AutoPlay(); }
};

// Whoever has done it out of turn, or has sold what it takes, isn't kept from the next lessons.
bool IsInVain(GuideType type, int product, bool hasPlace) {
  if (!GameManager::InitGameModule().isInitBuild) return false;  // nobody can tell yet
  if (hasPlace && GameManager::PlayerData().CheckItemsIsEnough(ItemInfo::GetItemCostList(product)))
    return false;
  GameManager::GuideModule().SendEndMessageToSever(type);
  return true;
}

bool HasHungryCow() {
  return std::ranges::any_of(Run::Get<BuildDataManager>().GetUnits(kCowPasture),
                             [](const BuiltConstructionData* pen) {
                               const UserProduct* cows = GameManager::BuildTimeManager().GetProduct(pen->uid);
                               return cows && cows->Has(SlotStatus::Empty);
                             });
}

// In the fields: the arrow walks from plot to plot, and it is done when no such plot is left.
class FieldConditions : public LeadsOn {
 public:
  explicit FieldConditions(bool isCollect) : isCollect_(isCollect) {}

  bool Trigger(GuideType type) override {
    ShowBesideFields(type, {-1, 0, 3});
    GameManager::GuideModule().UpdateArrow(isCollect_, nullptr, false);
    return LeadsOn::Trigger(type);
  }
  // One more plot is done: the arrow goes on to the next.
  bool EndGuide(GuideType type) override {
    if (GameManager::GuideModule().GetSoilList(isCollect_).empty()) return LeadsOn::EndGuide(type);
    if (GameManager::NewGuideModule().IsinNewGuide(type))
      GameManager::GuideModule().UpdateArrow(isCollect_, nullptr, false);
    return false;
  }
  void DestroyAngel() override {
    LeadsOn::DestroyAngel();
    GameManager::GuideModule().RemoveArrow();
  }

 protected:
  void ShowBesideFields(GuideType type, Vec3 offset) {
    if (const auto& plots = Soil::GetSoils(); !plots.empty())
      Show({Module::PlaceAngel(type, plots.front()->object->Position() + kBuildOffset + offset), nullptr});
  }

 private:
  const bool isCollect_;
};

class HarvestNewGuideConditions : public FieldConditions {
 public:
  HarvestNewGuideConditions() : FieldConditions(true) {}
};

class SeedNewGuideConditions : public FieldConditions {
 public:
  SeedNewGuideConditions() : FieldConditions(false) {}
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeForHarvestNew)) return false;
    if (IsInVain(type, kWheat, !GameManager::GuideModule().GetSoilList(false).empty())) return false;
    GameManager::GuideModule().ResetNextSoil();
    return FieldConditions::Trigger(type);
  }
  bool TriggerUiGuide(GuideType type) override {
    return IsDone(GuideTypeForHarvestNew) && FieldConditions::TriggerUiGuide(type);
  }
};

class BuffNewGuideConditions : public FieldConditions {
 public:
  BuffNewGuideConditions() : FieldConditions(false) {}
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeForSeedNew)) return false;
    ShowBesideFields(type, {-1, 0, -4});
    Forget(GameManager::TaskModule().BeforeSendHeavyRain([type] {
      GameManager::NewGuideModule().EndGuide(type);
      PlayerUI* screen = Run::Get<TheUI>().Screen();
      if (!screen) return;
      screen->RefreshLevelUnLock();
      screen->NewUserBuffOnclick();
    }));
    return NewGuideConditions::Trigger(type);
  }
  bool EndGuide(GuideType type) override { return NewGuideConditions::EndGuide(type); }
  void TriggerNextGuide() override {}
};

class CowNewGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeForBuffNew) || IsInVain(type, kMilk, HasHungryCow())) return false;
    Show(Module::TriggerGuideCom(type, kCowPasture, kBuildOffset + Vec3(-2, 0, 0), true));
    if (IsNews()) GameManager::TaskModule().JumpToUnit(kCowPasture, false);
    return LeadsOn::Trigger(type);
  }
};

// Beside a building that stands already.
class BuildingConditions : public LeadsOn {
 public:
  BuildingConditions(GuideType earlier, SpecialBuildingUnitId building, bool isArrow, bool leadsThere)
      : earlier_(earlier), building_(building), isArrow_(isArrow), leadsThere_(leadsThere) {}

  bool Trigger(GuideType type) override {
    if (!IsDone(earlier_)) return false;
    if (leadsThere_ && IsNews()) GameManager::TaskModule().JumpToUnit(int(building_), false);
    Show(Module::TriggerGuideCom(type, int(building_), kBuildOffset, isArrow_));
    return LeadsOn::Trigger(type);
  }

 private:
  const GuideType earlier_;
  const SpecialBuildingUnitId building_;
  const bool isArrow_, leadsThere_;
};

class ActiveTradingGuideConditions : public BuildingConditions {
 public:
  ActiveTradingGuideConditions()
      : BuildingConditions(GuideTypeForBreadNew, SpecialBuildingUnitId::TradingPost, true, false) {}
  // Not by the visit that teaches how to send an order.
  bool EndGuide(GuideType type) override {
    return IsDone(GuideTypeForTradingNew) && BuildingConditions::EndGuide(type);
  }
};
class SubOrderNewGuideConditions : public BuildingConditions {
 public:
  SubOrderNewGuideConditions()
      : BuildingConditions(GuideTypeForBreadNew, SpecialBuildingUnitId::TradingPost, true, true) {}
};
class UpdateNameNewGuideConditions : public BuildingConditions {
 public:
  UpdateNameNewGuideConditions()
      : BuildingConditions(GuideTypeForTradingNew, SpecialBuildingUnitId::CityHall, true, true) {}
};
class HarborNewGuideConditions : public BuildingConditions {
 public:
  HarborNewGuideConditions()
      : BuildingConditions(GuideTypeForDialogNew, SpecialBuildingUnitId::Harbor, true, true) {}
  void TriggerNextGuide() override {}
};

// --- Closed areas ---

class AreaConditions : public LeadsOn {
 public:
  AreaConditions(int unitId, Vec3 offset) : unitId_(unitId), offset_(offset) {}
  bool Trigger(GuideType type) override {
    Show(Module::TriggerAreaGuideCom(Said(type), unitId_, offset_, true));
    return LeadsOn::Trigger(type);
  }

 protected:
  // Who comes back when the area is open already has nothing to wait for.
  GuideType Said(GuideType type) const {
    const AreaSelectable* area = GameManager::AreaModule().GetAreaBuVantorId(unitId_);
    if (!area || area->mapArea.state != BuildState::BuildFinish) return type;
    if (type == GuideTypeAreaUnlockAcBread) return GuideTypeAreaUnlockComBread;
    return type == GuideTypeAreaAcTenement ? GuideTypeAreaComTenement : type;
  }
  void LookThere() {
    const AreaSelectable* area = GameManager::AreaModule().GetAreaBuVantorId(unitId_);
    if (area && IsNews()) LookAt(area->object->Position());
  }

 private:
  const int unitId_;
  const Vec3 offset_;
};

class AreaComBreadGuideConditions : public AreaConditions {
 public:
  AreaComBreadGuideConditions() : AreaConditions(kBakery, kBakeryAreaOffset) {}
};
class AreaComTenementGuideConditions : public AreaConditions {
 public:
  AreaComTenementGuideConditions() : AreaConditions(kFarmhouse, kFarmhouseAreaOffset) {}
};

class AreaUnlockBreadGuideConditions : public AreaComBreadGuideConditions {
 public:
  bool Trigger(GuideType type) override {
    LookThere();
    return AreaComBreadGuideConditions::Trigger(type) && TriggerUiGuide(type);
  }
  void TriggerNextGuide() override {}
};
class AreaUnlockTenementGuideConditions : public AreaComTenementGuideConditions {
 public:
  bool Trigger(GuideType type) override {
    if (GameManager::NewGuideModule().IsinNewGuide()) return false;
    LookThere();
    return AreaComTenementGuideConditions::Trigger(type) && TriggerUiGuide(type);
  }
  void TriggerNextGuide() override {}
};

// --- Building ---

// Leads to where the next one may stand, and to the store.
class PlaceConditions : public NewGuideConditions {
 public:
  explicit PlaceConditions(GuideType earlier) : earlier_(earlier) {}
  bool TriggerUiGuide(GuideType type) override {
    return IsDone(earlier_) && NewGuideConditions::TriggerUiGuide(type);
  }

 protected:
  bool ShowAt(GuideType type, Vec3 place, Vec3 offset) {
    if (IsNews()) LookAt(place);
    Interrupt(type);
    Show({Module::PlaceAngel(type, place + offset), nullptr});
    NewGuideConditions::Trigger(type);
    return TriggerUiGuide(type);
  }
  const GuideType earlier_;
};

class BuildBreadNewGuideConditions : public PlaceConditions {
 public:
  BuildBreadNewGuideConditions() : PlaceConditions(GuideTypeForCowNew) {}
  bool Trigger(GuideType type) override {
    const IVec3 cell = GameManager::GuideModule().gridPos;
    return ShowAt(type, GridUtil::GetCellPositionFromGridCellIndex(cell) + kBuildOffset, Vec3(0));
  }
};

class BuildTenementNewGuideConditions : public PlaceConditions {
 public:
  BuildTenementNewGuideConditions() : PlaceConditions(GuideTypeForTradingNew) {}
  bool Trigger(GuideType type) override {
    return IsDone(earlier_) &&
           ShowAt(type, Run::Get<Placement>().GetBuildInitPos(kFarmhouse, {}) + kBuildOffset, Vec3(0));
  }
};

class BuildLandNewGuideConditions : public PlaceConditions {
 public:
  BuildLandNewGuideConditions() : PlaceConditions(GuideTypeAreaComTenement) {}
  bool Trigger(GuideType type) override {
    return IsDone(earlier_) && ShowAt(type, PlaceForPlot(), Module::NewGuideLandOffset);
  }
  void TriggerNextGuide() override { AutoPlay(); }

 private:
  // Beside the last plot of the last row.
  static Vec3 PlaceForPlot() {
    const auto plots = Run::Get<BuildDataManager>().GetUnits(kPlowland);
    if (plots.empty()) return Run::Get<Placement>().GetBuildInitPos(kPlowland, {}) + kBuildOffset;
    const auto last = std::ranges::max_element(
        plots, {}, [](const BuiltConstructionData* plot) { return std::pair(plot->pos.x, plot->pos.z); });
    return GridUtil::GetCellPositionFromGridCellIndex((*last)->pos);
  }
};

class CompleteBuildBreadNewGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override {
    Show(Module::TriggerGuideCom(type, kBakery, kBuildOffset, false));
    return LeadsOn::Trigger(type);
  }
};

class CompleteTenementNewGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeForResidenceNew)) return false;
    DestroyAngel();
    for (const Object* house : GameManager::UserResourceManager().GetConstructionAssets(kFarmhouse)) {
      if (house->Get<Selectable>()->IsBuildingState() != BuildState::BuildFinish) continue;
      Show({Module::PlaceAngel(type, house->Position() + kBuildOffset), nullptr});
      break;
    }
    return LeadsOn::Trigger(type);
  }
};

class ProductBreadNewGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override {
    if (!IsDone(GuideTypeAreaUnlockComBread)) return false;
    if (!Run::Get<BuildDataManager>().GetUnits(kBakery).empty()) {
      Show(Module::TriggerGuideCom(type, kBakery, kBuildOffset, true));
    } else {
      Module::Signs signs = Module::TriggerAreaGuideCom(type, kBakery, kBuildOffset, false);
      if (const AreaSelectable* area = GameManager::AreaModule().GetAreaBuVantorId(kBakery)) {
        for (const Construction* building : area->Buildings())
          if (building->unitId == kBakery)
            signs.arrow = GameManager::BubbleModule().CreateNewGuideBubble(*building->object, {0, -50});
      }
      Show(signs);
    }
    return LeadsOn::Trigger(type);
  }
};

// --- Only in the interface ---

class CommonUiNewGuideConditions : public NewGuideConditions {
 public:
  bool Trigger(GuideType type) override { return TriggerUiGuide(type); }
};
class CfLandNewGuideConditions : public NewGuideConditions {
 public:
  bool Trigger(GuideType type) override {
    return IsDone(GuideTypeForComResidenceNew) && TriggerUiGuide(type);
  }
};
class CfResidenceNewGuideConditions : public NewGuideConditions {
 public:
  bool Trigger(GuideType type) override { return IsDone(GuideTypeForTradingNew) && TriggerUiGuide(type); }
};
class TaskGuideConditions : public LeadsOn {
 public:
  bool Trigger(GuideType type) override { return IsDone(GuideTypeForDialogNew) && TriggerUiGuide(type); }
};

// The fairy's greeting, which the server sends.
class DialogNewGuideConditions : public NewGuideConditions {
 public:
  bool Trigger(GuideType type) override {
    if (!std::exchange(isAsked_, true)) {
      NpcConversations::SendNpcTriggerDialog(kFairy);
      Forget(WaitForAnswer(life_.Token()));
    }
    return NewGuideConditions::Trigger(type);
  }
  void TriggerNextGuide() override { GameManager::NewGuideModule().TriggerGuide(GuideTypeForTaskNew); }

 private:
  // She may have said it already, to a player who then lost the connection. Or the question was lost.
  Task<> WaitForAnswer(std::stop_token stop) {
    co_await Delay(5, stop);
    isAsked_ = false;
    if (!GameManager::UIModule().IsDialogOpen("NpcInteractChatDialog"))
      GameManager::NewGuideModule().EndGuide(GuideTypeForDialogNew);
  }

  bool isAsked_ = false;
  StopScope life_;
};

template <class T>
std::unique_ptr<NewGuideConditions> Make() {
  return std::make_unique<T>();
}
struct Kind {
  std::string_view name;
  std::unique_ptr<NewGuideConditions> (*make)();
};
#define KIND(Class) \
  { #Class, Make < Class> }
constexpr Kind kKinds[] = {KIND(ActiveTradingGuideConditions),
                           KIND(AreaComBreadGuideConditions),
                           KIND(AreaComTenementGuideConditions),
                           KIND(AreaUnlockBreadGuideConditions),
                           KIND(AreaUnlockTenementGuideConditions),
                           KIND(BuffNewGuideConditions),
                           KIND(BuildBreadNewGuideConditions),
                           KIND(BuildLandNewGuideConditions),
                           KIND(BuildTenementNewGuideConditions),
                           KIND(CfLandNewGuideConditions),
                           KIND(CfResidenceNewGuideConditions),
                           KIND(CommonUiNewGuideConditions),
                           KIND(CompleteBuildBreadNewGuideConditions),
                           KIND(CompleteTenementNewGuideConditions),
                           KIND(CowNewGuideConditions),
                           KIND(DialogNewGuideConditions),
                           KIND(HarborNewGuideConditions),
                           KIND(HarvestNewGuideConditions),
                           KIND(ProductBreadNewGuideConditions),
                           KIND(SeedNewGuideConditions),
                           KIND(SubOrderNewGuideConditions),
                           KIND(TaskGuideConditions),
                           KIND(UpdateNameNewGuideConditions)};
#undef KIND

}  // namespace

std::unique_ptr<NewGuideConditions> NewGuideConditions::Create(std::string_view className) {
  const auto kind = std::ranges::find(kKinds, className, &Kind::name);
  return kind == std::end(kKinds) ? nullptr : kind->make();
}

}  // namespace game
