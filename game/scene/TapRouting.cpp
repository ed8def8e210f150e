/*
 * Sends a short click on a thing of the scene to the dialog, panel or effect that answers it,
 * chosen by the building type of its unit id. OnShortClick first settles whether the thing counts
 * as the host's, which leaves it nothing but its info, and then hands it to one helper. Fields go
 * the longest way: TapTill finds the soil, TapPlot looks whether something grows there, and
 * TapCrop answers for the crop, which a tap on the plant itself reaches directly.
 */
#include "game/scene/TapRouting.h"

#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/SpecialTaps.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Effects.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/social/visit/Islander.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/SoftGuideModule.h"

namespace game {
namespace {

// What it is. It gives way under the finger, and friends sit down where there is room for two.
void ShowInfo(Selectable& tapped) {
  // GetOrAdd gives a thing that lacks the component one at its first tap, so the squeeze needs no
  // check for null.
  tapped.object->GetOrAdd<BuildPerformance>()->Squeeze();
  GameManager::BubbleModule().ShowBuildingInfo(tapped);
  if (tapped.object->Get<Construction>()) Islander::SitDown(*tapped.object);
}

// --- Fields and workshops ---

// A finger that chases a raccoon misses it now and then, and taps once more as it gives up: neither the
// harvest nor the camera takes over then.
void TapCrop(Plant& crop) {
  // A recent chase swallows the tap even when its thief is gone by now; then there is just nobody
  // left to pass it to.
  if (const LastChase& chase = Run::Get<LastChase>(); chase.IsRecent()) {
    if (chase.thief) chase.thief->OnShortClick();
    return;
  }
  IsVisiting() ? crop.CropStealingNpcDispatch() : crop.ShowPlantInfo();
}

void TapPlot(Soil& soil) {
  // This comes before the look at the crop, so in harvest mode a tap opens nothing, whether the
  // plot is planted or bare.
  if (HarvestDialog::IsHarvestMode()) return;
  if (soil.plant) return TapCrop(*soil.plant);
  if (IsVisiting() || soil.GetUid() == 0) return;
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Plant, 0);
  PlantPanel::ShowFrame(soil);
}

void TapWorkshop(Selectable& tapped) {
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Product, tapped.UnitId());
  // The soft guide has heard of the tap by now, even if no dialog follows: that needs at least one
  // product and a unique id other than 0.
  if (!BuildingInfo::GetProductIdList(tapped.UnitId()).empty() && tapped.UniqueID() != 0)
    AnimalDialog::ShowDialog(tapped.UniqueID());
}

void TapTill(Selectable& tapped) {
  // The decoration factory comes under Till as well, so it is picked out before the soil and
  // workshop cases, and its tap doesn't move the breeding guide on.
  if (tapped.UnitId() == int(SpecialBuildingUnitId::DecorationFactory))
    return DecorationFactoryDialog::ShowDialog();
  if (auto* soil = tapped.object->Get<Soil>()) return TapPlot(*soil);
  TapWorkshop(tapped);
  if (GameManager::GuideModule().IsInGuide(GuideTypeForBreed, 0)) GameManager::GuideModule().PlayNextGuide();
}

void TapFind(Selectable& found) {
  if (!Admits(UnlockModuleType::Collect, "collect_unlocklevel")) return;
  GuideModule& guide = GameManager::GuideModule();
  // Only after Admits has let the tap through, so that a find which is still locked leaves this
  // guide undone.
  if (guide.IsGuideUnDo(GuideTypeCollectGuide)) guide.SendEndMessageToSever(GuideTypeCollectGuide);
  Effects::Glisten(*found.object);
  GameManager::FarmCollectModule().OnGoodsDestroy(found);
}

}  // namespace

void TapRouting::OnShortClick(Selectable& tapped) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(tapped.UnitId());
  // What else such a thing does is up to its owner, and what is being built does nothing yet.
  const auto* looks = tapped.object->Get<BuildPerformance>();
  // At home this is false for everything. On a visit, a factory that IsVisitingBuild turns down is
  // handled as Garnish and only shows its info, and so is one that it accepts but that is still
  // being built. Plants are exempt, or TapCrop would never get a visitor's tap on them.
  const bool isHosts =
      IsVisiting() && type != BuildingType::Plant &&
      (!VisitHomeModule::IsVisitingBuild(tapped.UnitId()) || (looks && looks->IsInBuilding()));
  switch (isHosts ? BuildingType::Garnish : type) {
    case BuildingType::Tenement:
    case BuildingType::Community:
      return ShowInfo(tapped);
    case BuildingType::Garnish:
      // The road check gets the real type, not the Garnish that a host's building was turned into
      // for the switch.
      if (!BuildDataManager::IsTypeIsRoad(type, tapped.UnitId())) ShowInfo(tapped);
      return;
    case BuildingType::Factory:
      return TapWorkshop(tapped);
    case BuildingType::Till:
      return TapTill(tapped);
    case BuildingType::Special:
      return SpecialTaps::Open(tapped);
    case BuildingType::Plant:
      if (auto* plant = tapped.object->Get<Plant>()) TapCrop(*plant);
      return;
    case BuildingType::Collection:
      return TapFind(tapped);
    case BuildingType::Other:
      if (tapped.UnitId() == kGiftBox) GiftBoxBubble::Show(*tapped.object);
      return;
    default:
      return;
  }
}

}  // namespace game
