#include "game/scene/TapRouting.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/mastery/CareerMasterDialog.h"
#include "game/events/vitality/LineChartDialog.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/orders/AdvertiseDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/OrderManager.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/protocol/game/records.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Effects.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingBuild.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using Feature = UnlockModuleType;

bool IsVisiting() { return GameManager::VisitHomeModule().IsVisitingFriend(); }

// Says at which level it opens, when it isn't open yet.
bool Admits(Feature feature, std::string_view text = "building_unlocklevel") {
  if (IsOpen(feature)) return true;
  const int level = GameManager::UnlockControlModule().UnlockLevel(feature);
  if (level == 0 || level == INT32_MAX)
    Toast("recharge_tab_comingsoon");
  else
    EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("named_notice", LanguageHelper::Text(fmt::format("feature_{}", int(feature))),
                               LanguageHelper::Format(text, level)));
  return false;
}

void ShowInfo(Selectable& tapped) { GameManager::BubbleModule().ShowBuildingInfo(tapped); }

// --- Buildings that stand for a feature ---

// The one ship is there, and the player has all that it asks for.
bool IsSubHarbor() {
  enum { kOpen = 0, kHelpAskedFor = 3 };
  const auto ships = GameManager::OrderManager().GetOrderList(OrderType::Train);
  if (ships.empty() || ships.front()->finishtime() >= DateUtil::NewDate()) return false;
  if (ships.size() != 1 || ships.front()->slots_size() != 3) return true;
  std::map<int, int> needed;
  for (const ws::OrderSlotInfo& slot : ships.front()->slots()) {
    if (slot.state() != kOpen && slot.state() != kHelpAskedFor) return false;
    if ((needed[slot.itemid()] += slot.itemnum()) > GameManager::PlayerData().GetItemNum(slot.itemid()))
      return false;
  }
  return true;
}

void DealWithTrading() {
  GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(GuideTypeForTrading, 1))
    guide.PlayNextGuide();
  else if (guide.IsInGuide())
    return;
  if (Admits(IsVisiting() ? Feature::OrderHelp : Feature::TradingPost))
    PlaneDialog::ShowDialog(IsVisiting() ? OrderPanelType::Other : OrderPanelType::Self);
}

void DealWithHarbor() {
  if (!Admits(Feature::Harbor)) return;
  if (IsVisiting()) {
    if (Admits(Feature::OrderHelp)) HarborDialog::ShowDialog(HarborPanelType::Other);
    return;
  }
  GameManager::NewGuideModule().EndGuide(GuideTypeForHarborNew);
  GuideModule& guide = GameManager::GuideModule();
  if (guide.IsGuideUnDo(GuideTypeForHarbor) && IsSubHarbor()) guide.PlayGuide(GuideTypeForHarbor, false);
  HarborDialog::ShowDialog(HarborPanelType::Self);
}

void DealWithTradingPost() {
  const bool isSystemStall =
      IsOpen(Feature::BobTradingPost) && GameManager::VisitHomeModule().IsSystemVisit();
  if (isSystemStall || Admits(Feature::GlobalTradingPost))
    TradingDialog::ShowDialog(IsVisiting() ? TradingType::TraingOther : TradingType::TraingSelf);
}

void ShowHost() { VisitUserHomeDialog::ShowDialog(GameManager::VisitHomeModule().visitPersonInfo); }

void DealWithMessageBoard(Selectable& board) {
  if (!Admits(Feature::OrderHelp)) return;
  GameManager::BubbleModule().ShowBuildingInfo(board, false);
  BubbleMsgBoard::Show(*board.object);
}

void DealWithLeague() {
  if (!Admits(Feature::LeagueMatchModule)) return;
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  leagues.ShowLeagueMatchDialog(LeagueMatchCycleType::Resident, leagues.CurResidentType());
}

void DealWithWheel() {
  if (Admits(Feature::ResourceWheel) && !IsVisiting()) ResourceWheelUI::Open();
}

void TapSpecial(Selectable& tapped) {
  const int unitId = tapped.UnitId();
  StashModule& stashes = GameManager::StashModule();
  if (unitId == kProductStash) return stashes.ShowStashPanel(StashType::Product);
  if (unitId == kCropStash) return stashes.ShowStashPanel(StashType::Crop);
  if (unitId == kTemporaryStash) return stashes.ShowStashPanel(StashType::TemporarilyStash);

  using enum SpecialBuildingUnitId;
  switch (SpecialBuildingUnitId(unitId)) {
    case CityHall:
      // A new player is asked for their name there, before it has anything else to offer.
      if (!IsVisiting() && NewGuideModule::IsPlayNewGuide(GuideTypeForUpdateNameNew) &&
          !GameManager::GuideModule().IsGuideUnDo(GuideTypeForTradingNew))
        return SetNameDialog::ShowDialog(FriendsDataManager::MyInfo().nickname());
      if (!Admits(Feature::CityHall)) return;
      if (IsVisiting()) return ShowHost();
      return UserHomeDialog::ShowDialog(GameManager::GuideModule().IsInGuide()
                                            ? UserHomeDialogOpenPage::achievement
                                            : UserHomeDialogOpenPage::userInfo);
    case GameRoom:
      if (IsVisiting()) return ShowHost();
      if (Admits(Feature::GameRoom)) GameplayMainDialog::ShowDialog();
      return;
    case LeagueMatch:
      return DealWithLeague();
    case Institute:
      if (!IsVisiting()) UI::Show<CareerMasterDialog>({});
      return;
    case TradingPost:
      return DealWithTrading();
    case Harbor:
      return DealWithHarbor();
    case AdvertisingCenter:
      if (Admits(Feature::GlobalTradingPost)) AdvertiseDialog::ShowDialog();
      return;
    case GlobalTradingPost:
      return DealWithTradingPost();
    case PostOfficeBox:
      return DealWithMessageBoard(tapped);
    case LaborUnion:
      if (Admits(Feature::LaborUnion)) CommunityHomeDialog::ShowDialog();
      return;
    case CropStealingHalt:
      if (!IsVisiting() && Admits(Feature::FriendAndChat))
        CropStealingBuild::DealWithCropStealingHaltOnClickEvent();
      return;
    case Turntable:
      return DealWithWheel();
    case Mushroom:
      return MushRoomMainGameDialog::ShowDialog();
    case LaborLeague:
      if (Admits(Feature::LaborUnion) && !IsVisiting())
        GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog();
      return;
    case Lifetree:
      if (Admits(Feature::LifeTree, "unlock_lv")) UI::Show<LineChartDialog>();
      return;
    default:
      return ShowInfo(tapped);
  }
}

// --- Fields and workshops ---

void TapCrop(Plant& crop) { IsVisiting() ? crop.CropStealingNpcDispatch() : crop.ShowPlantInfo(); }

void TapPlot(Soil& soil) {
  if (HarvestDialog::IsHarvestMode()) return;
  if (soil.plant) return TapCrop(*soil.plant);
  if (IsVisiting()) return;
  auto& camera = Run::Get<CameraPerspective>();
  if (GameManager::GuideModule().IsInGuide())
    camera.FocusCameraOnGameObjectNoDistance(*soil.object);
  else
    camera.FocusOnPlot(*soil.object);
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Plant, 0);
  PlantPanel::ShowFrame(soil);
}

void TapWorkshop(Selectable& tapped) {
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Product, tapped.UnitId());
  if (!BuildingInfo::GetProductIdList(tapped.UnitId()).empty() && tapped.UniqueID() != 0)
    AnimalDialog::ShowDialog(tapped.UniqueID());
}

void TapTill(Selectable& tapped) {
  if (tapped.UnitId() == int(SpecialBuildingUnitId::DecorationFactory))
    return DecorationFactoryDialog::ShowDialog();
  if (auto* soil = tapped.object->Get<Soil>()) return TapPlot(*soil);
  TapWorkshop(tapped);
  if (GameManager::GuideModule().IsInGuide(GuideTypeForBreed, 0)) GameManager::GuideModule().PlayNextGuide();
}

// The first tap shows what it yields, the second picks it up.
void TapFind(Selectable& found) {
  if (!Admits(Feature::Collect, "collect_unlocklevel")) return;
  found.object->Get<Buildable>()->Performance().Bounce();
  Effects::Glisten(*found.object);
  const auto collect = [found = Ref(&found)] {
    if (found) GameManager::FarmCollectModule().OnGoodsDestroy(*found);
  };
  BubbleModule& bubbles = GameManager::BubbleModule();
  if (bubbles.Get<BubbleCollect>(*found.object)) return collect();
  if (auto* bubble = bubbles.Create<BubbleCollect>(*found.object)) bubble->InitData(collect);
}

}  // namespace

void TapRouting::OnShortClick(Selectable& tapped) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(tapped.UnitId());
  switch (type) {
    case BuildingType::Tenement:
    case BuildingType::Community:
      return ShowInfo(tapped);
    case BuildingType::Garnish:
      if (!BuildDataManager::IsTypeIsRoad(type, tapped.UnitId())) ShowInfo(tapped);
      return;
    case BuildingType::Factory:
      return TapWorkshop(tapped);
    case BuildingType::Till:
      return TapTill(tapped);
    case BuildingType::Special:
      return TapSpecial(tapped);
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
