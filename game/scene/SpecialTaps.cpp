/*
 * Leads a tap on a building that stands for a feature to the window of that feature. One table
 * ties each building to the function that opens it, the feature that has to be unlocked and
 * whether guests may use it. Open looks the building up through Enter, which checks the feature,
 * notes the visit and calls the function; a building without an entry shows its info instead. The
 * same table, with a list of visited buildings kept on the device, answers what a level unlocks
 * and which new place to point out.
 */
#include "game/scene/SpecialTaps.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/mastery/CareerMasterDialog.h"
#include "game/events/vitality/LineChartDialog.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/orders/AdvertiseDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/OrderManager.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingBuild.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using Feature = UnlockModuleType;

// A template, so that each type of stash yields a plain function without arguments, as the table
// needs.
template <StashType type>
void OpenStash() {
  GameManager::StashModule().ShowStashPanel(type);
}

// --- People ---

void DealWithCityHall() {
  const GuideModule& guide = GameManager::GuideModule();
  // A new player is asked for their name there, before it has anything else to offer; also once the lesson on
  // that is over, if they have closed its window.
  const std::string name = FriendsDataManager::MyInfo().nickname();
  // Asked only while the feature is still closed, which is why this comes before Admits: that
  // would turn the player away with a notice.
  const bool isNameless = !IsOpen(Feature::CityHall) && SetNameDialog::IsGivenName(name);
  if (!IsVisiting() && !guide.IsGuideUnDo(GuideTypeForTradingNew) &&
      (isNameless || NewGuideModule::IsPlayNewGuide(GuideTypeForUpdateNameNew)))
    return SetNameDialog::ShowDialog(name);
  if (!Admits(Feature::CityHall)) return;
  if (IsVisiting()) return VisitUserHomeDialog::ShowDialog(GameManager::VisitHomeModule().visitPersonInfo);
  // When the tutorial has sent the player here, the window opens on the achievements.
  const bool isCalled = GameManager::NewGuideModule().IsinNewGuide(GuideTypeUserHome);
  UserHomeDialog::ShowDialog(isCalled ? UserHomeDialogOpenPage::achievement
                                      : UserHomeDialogOpenPage::userInfo);
}

void DealWithMessageBoard(Selectable& board) {
  if (!Admits(Feature::OrderHelp)) return;
  GameManager::BubbleModule().ShowBuildingInfo(board, false);
  BubbleMsgBoard::Show(*board.object);
}

void DealWithClan() { CommunityHomeDialog::ShowDialog(); }

void DealWithWatchtower() {
  if (Admits(Feature::FriendAndChat)) CropStealingBuild::DealWithCropStealingHaltOnClickEvent();
}

// --- Trade ---

// A ship is there. Of an only one with three crates, all are yet to be filled, and the player has the goods.
bool IsSubHarbor() {
  // With two ships or more, the crates aren't looked at. A single ship with three crates, one of
  // them filled, gives false; a single one with four gives true. The first ship's finish time has
  // to be past in any case.
  const OrderList ships = GameManager::OrderManager().GetOrderList(OrderType::Train);
  if (ships.empty() || ships.front()->finishtime() >= DateUtil::NewDate()) return false;
  const auto& crates = ships.front()->slots();
  if (ships.size() != 1 || crates.size() != 3) return true;
  return OrderManager::IsMeetCondition(*ships.front()) &&
         std::ranges::none_of(crates, [](const auto& crate) { return IsFilled(StateOf(crate)); });
}

void DealWithTrading() {
  // Only the step that waits for this tap goes on and opens the window; any other lesson swallows
  // the tap.
  GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(GuideTypeForTrading, 1))
    guide.PlayNextGuide();
  else if (guide.IsInGuide())
    return;
  // Guests and the owner need different features, and a table entry holds just one, so the check
  // is made here.
  if (Admits(IsVisiting() ? Feature::OrderHelp : Feature::TradingPost))
    PlaneDialog::ShowDialog(IsVisiting() ? OrderPanelType::Other : OrderPanelType::Self);
}

void DealWithHarbor() {
  if (IsVisiting()) {
    if (Admits(Feature::OrderHelp)) HarborDialog::ShowDialog(HarborPanelType::Other);
    return;
  }
  // The lesson starts before the window opens, and only if the ship suits it; otherwise it stays
  // undone for a later tap.
  GuideModule& guide = GameManager::GuideModule();
  if (guide.IsGuideUnDo(GuideTypeForHarbor) && IsSubHarbor()) guide.PlayGuide(GuideTypeForHarbor, false);
  HarborDialog::ShowDialog(HarborPanelType::Self);
}

void DealWithTradingPost() {
  TradingDialog::ShowDialog(IsVisiting() ? TradingType::TraingOther : TradingType::TraingSelf);
}

// --- Contests and pastimes ---

void DealWithLeague() { LeagueMatchModule::ShowLeagueMatchDialog(LeagueMatches().CurResidentType()); }

void DealWithClanLeague() { GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog(); }

void DealWithGameRoom() {
  if (Admits(Feature::GameRoom)) GameplayMainDialog::ShowDialog();
}

void DealWithInstitute() { UI::Show<CareerMasterDialog>({}); }

void DealWithLifeTree() {
  if (Admits(Feature::LifeTree, "unlock_lv")) UI::Show<LineChartDialog>();
}

// --- All of them ---

struct Door {
  // The key of the table: lookups take the first entry that matches.
  SpecialBuildingUnitId building;
  void (*open)();
  // Without one, Enter opens the door unasked and leaves checks to the function, and OpenedAt and
  // NewPlace pass the building over.
  std::optional<Feature> feature = {};  // that has to be open for it
  // Read by IsForGuests alone. Enter doesn't look at it, so callers have to ask first.
  bool isForGuests = false;
};
constexpr bool kForGuests = true;

using enum SpecialBuildingUnitId;
// The stashes have their ids in ItemIds.h, not in the enum, hence the conversions. The order
// matters to NewPlace, where the earlier of two entries with the same level wins.
constexpr Door kDoors[] = {
    {SpecialBuildingUnitId{kProductStash}, OpenStash<StashType::Product>},
    {SpecialBuildingUnitId{kCropStash}, OpenStash<StashType::Crop>},
    {SpecialBuildingUnitId{kTemporaryStash}, OpenStash<StashType::TemporarilyStash>},
    {CityHall, DealWithCityHall, {}, kForGuests},
    {LaborUnion, DealWithClan, Feature::LaborUnion},
    {CropStealingHalt, DealWithWatchtower},
    {TradingPost, DealWithTrading, {}, kForGuests},
    {Harbor, DealWithHarbor, Feature::Harbor, kForGuests},
    {GlobalTradingPost, DealWithTradingPost, Feature::GlobalTradingPost, kForGuests},
    {AdvertisingCenter, AdvertiseDialog::ShowDialog, Feature::GlobalTradingPost, kForGuests},
    {LeagueMatch, DealWithLeague, Feature::LeagueMatchModule},
    {LaborLeague, DealWithClanLeague, Feature::LaborUnion},
    {GameRoom, DealWithGameRoom},
    {Turntable, ResourceWheelUI::Open, Feature::ResourceWheel},
    {Mushroom, MushRoomMainGameDialog::ShowDialog},
    {Institute, DealWithInstitute},
    {Lifetree, DealWithLifeTree},
};

// Under another key the old list would no longer be found, and visited places would count as new
// again.
constexpr std::string_view kBeenIn = "BuildingsBeenIn";  // kept on the device
std::vector<int> BeenIn() { return GameManager::LocalDataModule().Read<std::vector<int>>(kBeenIn); }

// Each building is stored once, and the task advances on its first visit only. The list is written
// before the event, so a listener that asks for NewPlace gets the new answer.
void NoteVisitOf(int building) {
  std::vector<int> all = BeenIn();
  if (std::ranges::count(all, building) > 0) return;
  all.push_back(building);
  GameManager::LocalDataModule().Write(kBeenIn, all);
  Publish(PushUpdateTask{{TaskType::NewPlace}});
}

}  // namespace

// Tells the player why when the answer is no, so callers can simply return. The number of the
// feature is part of a text key, as in "feature_7" for 7, so renumbering the enum would mix up the
// names. The text is a key too, and is filled with the level.
bool Admits(Feature feature, std::string_view text) {
  if (IsOpen(feature)) return true;
  const int level = GameManager::UnlockControlModule().UnlockLevel(feature);
  // Neither value is a level that a player could be told to reach.
  if (level == 0 || level == INT32_MAX)
    Toast("recharge_tab_comingsoon");
  else
    EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("named_notice", LanguageHelper::Text(fmt::format("feature_{}", int(feature))),
                               LanguageHelper::Format(text, level)));
  return false;
}

void SpecialTaps::Open(Selectable& tapped) {
  const SpecialBuildingUnitId building{tapped.UnitId()};
  // It needs the tapped object itself, which the functions in the table don't receive.
  if (building == PostOfficeBox) return DealWithMessageBoard(tapped);
  // A closed feature has already shown its notice and counts as handled, so the info appears only
  // for buildings without an entry.
  if (!Enter(building)) GameManager::BubbleModule().ShowBuildingInfo(tapped);
}

// False for a building that isn't in the table.
bool SpecialTaps::IsForGuests(SpecialBuildingUnitId building) {
  const auto door = std::ranges::find(kDoors, building, &Door::building);
  return door != std::end(kDoors) && door->isForGuests;
}

// False means that the building has no entry, not that the player was refused.
bool SpecialTaps::Enter(SpecialBuildingUnitId building) {
  const auto door = std::ranges::find(kDoors, building, &Door::building);
  if (door == std::end(kDoors)) return false;
  // The first friend sells to beginners, too.
  const bool isBobs = building == GlobalTradingPost && GameManager::VisitHomeModule().IsSystemVisit();
  const auto feature = isBobs ? Feature::BobTradingPost : door->feature;
  if (feature && !Admits(*feature)) return true;
  // Only visits at home count; a friend's building leaves the list as it is.
  if (!IsVisiting()) NoteVisitOf(int(building));
  door->open();
  return true;
}

// The level must match exactly. Two buildings that share a feature, such as LaborUnion and
// LaborLeague, are listed together.
std::vector<int> SpecialTaps::OpenedAt(int level) {
  std::vector<int> opened;
  for (const Door& door : kDoors)
    if (door.feature && GameManager::UnlockControlModule().UnlockLevel(*door.feature) == level)
      opened.push_back(int(door.building));
  return opened;
}

// The unvisited building with the highest unlock level, or 0 if there is none. With candidates at
// levels 5, 9 and 9, it is the first entry at 9; once that has been visited, the other one
// follows.
int SpecialTaps::NewPlace() {
  const std::vector<int> known = BeenIn();
  std::map<int, int> byLevel;
  for (const Door& door : kDoors) {
    // Left out are buildings without a feature, closed ones, visited ones, and those whose feature
    // has an entry in HomeEntry.
    if (!door.feature || !IsOpen(*door.feature) || std::ranges::count(known, int(door.building)) > 0 ||
        std::ranges::count(HomeEntry::All(), *door.feature, &HomeEntry::feature) > 0)
      continue;
    // An entry that is already there stays, so the first building of a level keeps its place.
    byLevel.try_emplace(GameManager::UnlockControlModule().UnlockLevel(*door.feature), int(door.building));
  }
  return byLevel.empty() ? 0 : byLevel.rbegin()->second;
}

}  // namespace game
