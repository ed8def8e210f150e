/*
 * Decides what a tap on an object of the home scene opens. OnShortClick chooses by building type;
 * production buildings and special ones have their own functions, which go on to choose by unit id
 * or by what stands on the plot. Visiting somebody else's island changes or suppresses some of the
 * results. IsOpen not only tests a feature but also tells the player when it is locked, so call it
 * only when there is something to open.
 */
#include "game/home/TapRouting.h"

#include "engine/core/Run.h"
#include "game/config/LanguageHelper.h"
#include "game/home/BubbleModule.h"
#include "game/home/CameraPerspective.h"
#include "game/home/Plant.h"
#include "game/home/Selectable.h"
#include "game/home/Soil.h"
#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemIds.h"
#include "game/player/StashModule.h"
#include "game/player/UnlockControlModule.h"
#include "game/production/AnimalDialog.h"
#include "game/production/HarvestDialog.h"
#include "game/production/PlantPanel.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/SoftGuideModule.h"
#include "game/ui/EventTipMessage.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

using Feature = UnlockModuleType;

// Special buildings that open the window of a feature.
struct Door {
  int unitId;
  Feature feature;
  std::string_view dialog;
  std::string_view onVisit;  // on somebody else's island; none: nothing happens there
};
constexpr Door kDoors[] = {
    {2205, Feature::CityHall, "UserHomeDialog", "VisitUserHomeDialog"},
    {2305, Feature::GameRoom, "GameplayMainDialog", "VisitUserHomeDialog"},
    {2405, Feature::LeagueMatchModule, "LeagueEntranceDialog", ""},
    {2505, Feature::None, "CareerMasterDialog", ""},
    {6305, Feature::TradingPost, "PlaneDialog", "PlaneDialog"},
    {6405, Feature::Harbor, "HarborDialog", "HarborDialog"},
    {12405, Feature::GlobalTradingPost, "AdvertiseDialog", "AdvertiseDialog"},
    {12505, Feature::GlobalTradingPost, "TradingDialog", "TradingDialog"},
    {12605, Feature::OrderHelp, "MessageBoardDialog", "MessageBoardDialog"},
    {12705, Feature::LaborUnion, "CommunityHomeDialog", "CommunityHomeDialog"},
    {12905, Feature::ResourceWheel, "ResourceWheelUI", ""},
    {14205, Feature::None, "MushRoomMainGameDialog", "MushRoomMainGameDialog"},
    {14705, Feature::LaborUnion, "GuildLeagueMatchDialog", ""},
    {27805, Feature::LifeTree, "LineChartDialog", "LineChartDialog"},
};

bool IsVisiting() { return GameManager::VisitHomeModule().IsVisitingFriend(); }

// Says at which level it opens, when it isn't open yet.
bool IsOpen(Feature feature) {
  const UnlockControlModule& features = GameManager::UnlockControlModule();
  if (feature == Feature::None || features.IfModuleUnlocked(feature)) return true;
  // A level of 0 counts as no level at all and gives the "coming soon" text; a level of 12 is put
  // into the message as a number.
  const int level = features.UnlockLevel(feature);
  EventTipMessage::ShowTipMessage(level == 0 ? LanguageHelper::Text("recharge_tab_comingsoon")
                                             : LanguageHelper::Format("building_unlocklevel", level));
  return false;
}

void ShowInfo(Selectable& tapped) { GameManager::BubbleModule().ShowBuildingInfo(tapped); }

void TapSpecial(Selectable& tapped) {
  const int unitId = tapped.UnitId();
  StashModule& stashes = GameManager::StashModule();
  // The stashes return before the table is searched, so its tests for visiting and unlocked
  // features don't apply to them.
  if (unitId == kProductStash) return stashes.ShowStashPanel(StashType::Product);
  if (unitId == kCropStash) return stashes.ShowStashPanel(StashType::Crop);
  if (unitId == kTemporaryStash) return stashes.ShowStashPanel(StashType::TemporarilyStash);
  const auto door = std::ranges::find(kDoors, unitId, &Door::unitId);
  // A special building without a door still answers the tap, with its info bubble.
  if (door == std::end(kDoors)) return ShowInfo(tapped);
  const std::string_view dialog = IsVisiting() ? door->onVisit : door->dialog;
  // The empty name is tested first, so that no message about a locked feature appears where
  // nothing would open anyway. Unit 2405 on a visit has an empty onVisit and stays silent; at home
  // it opens LeagueEntranceDialog, or says when that will be unlocked.
  if (!dialog.empty() && IsOpen(door->feature)) GameManager::UIModule().ShowDialogByName(dialog);
}

void TapPlot(Selectable& tapped) {
  auto* soil = tapped.object->Get<Soil>();
  if (!soil || IsVisiting() || HarvestDialog::IsHarvestMode()) return;
  // A planted plot ends here with its crop's info; the camera move and the planting panel are for
  // empty plots only.
  if (soil->plant) return soil->plant->ShowPlantInfo();
  Run::Get<CameraPerspective>().FocusOnPlot(*soil->object);
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Plant, 0);
  PlantPanel::ShowFrame(*soil);
}

void TapProduction(Selectable& tapped) {
  // Plots have to leave first, or they would be reported to the soft guide as a Product step
  // instead of a Plant one.
  if (tapped.UnitId() == kPlowland) return TapPlot(tapped);
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Product, tapped.UnitId());
  // The guide has been told by now, whether or not a dialog follows. The dialog finds its building
  // by uid, so it needs one other than 0, and at least one product to offer.
  if (!BuildingInfo::GetProductIdList(tapped.UnitId()).empty() && tapped.UniqueID() != 0)
    AnimalDialog::ShowDialog(tapped.UniqueID());
}

}  // namespace

void TapRouting::OnShortClick(Selectable& tapped) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(tapped.UnitId());
  switch (type) {
    case BuildingType::Tenement:
    case BuildingType::Community:
      return ShowInfo(tapped);
    case BuildingType::Garnish:
      // Roads belong to the Garnish type too, but a tap on them does nothing.
      if (!BuildDataManager::IsTypeIsRoad(type, tapped.UnitId())) ShowInfo(tapped);
      return;
    case BuildingType::Factory:
    case BuildingType::Till:
      return TapProduction(tapped);
    case BuildingType::Special:
      return TapSpecial(tapped);
    case BuildingType::Plant:
      // A crop that is tapped directly follows the same rule as one reached through its plot: no
      // info on a visit.
      if (auto* plant = tapped.object->Get<Plant>(); plant && !IsVisiting()) plant->ShowPlantInfo();
      return;
    case BuildingType::Collection:
      // While the feature is locked, the tap only brings up the message from IsOpen and collects
      // nothing.
      if (IsOpen(Feature::Collect)) GameManager::FarmCollectModule().Collect(tapped);
      return;
    default:
      return;
  }
}

}  // namespace game
