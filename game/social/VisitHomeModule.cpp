/*
 * Takes the player to another player's island, keeps it up to date and brings them back.
 * CallOnPerson sends a request and starts a timeout; OnGetPersonAsset gets the answer and either
 * runs Arrive or leaves the player where they are. At the island the same request is repeated, and
 * its answers go to FollowHost instead. trip_ tells the two apart: it is set while the player is
 * on the way, empty while they stay somewhere, and without a person while they go home. journey_
 * stops what belongs to the way, building_ what works on the standing island.
 */
#include "game/social/VisitHomeModule.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"
#include "game/config/records/NpcConfig.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TrainVisibilityController.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/SocialFwd.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/SpecialTaps.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/social/visit/FriendUI.h"
#include "game/social/visit/Meetings.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/users/User.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// The first counts from the moment the player sets out until the trip is given up; the second is
// the pause between two looks at the host's island.
constexpr double kPatience = 5, kBetweenLooks = 5;              // seconds
constexpr int kBuildingsPerFrame = 400, kTilesPerFrame = 2000;  // that are taken down

CloudMaskUI& Clouds() { return Run::Get<TheUI>().GetCloudUI(); }

// Returns once the clouds have settled, so that callers can swap the islands behind them. A
// rebuild after a lost connection comes here with no earlier CloudIn, unlike a trip from
// CallOnPerson.
Task<> CoverScreen(std::stop_token stop) {
  Clouds().CloudIn(false);
  co_await Clouds().Settled(stop);
}

// A like that the player gave after asking for the island isn't in the answer.
void AddNewLike(ws::GetFriendAssetResp& island) {
  ws::FriendLikeInfo& likes = *island.mutable_likeinfolist();
  // The numbers stay as they are when the answer counts the like already, or when none for this
  // very host is underway. Otherwise 12 likes become 13.
  if (likes.iflike() || !Underway::Has("friend.like", &ws::FriendLikeReq::touserid, island.userid())) return;
  likes.set_iflike(true);
  likes.set_likecount(likes.likecount() + 1);
}

// A large island is too much for one frame.
Task<> TakeDown(Ref<Object> root, int perFrame, std::stop_token stop) {
  // Stops as soon as one frame's share is left and leaves that to whoever removes the root. With
  // 1000 children and 400 per frame, two rounds remove 800 and 200 remain. The root is checked
  // again after each wait, since it may be gone by then; a null root ends the loop at once.
  while (root && root->Children().Count() > perFrame) {
    // The children are collected first, so that the list isn't changed while it is being walked.
    std::vector<Object*> some;
    for (Object* child : root->Children()) {
      some.push_back(child);
      if (std::ssize(some) == perFrame) break;
    }
    for (Object* child : some) child->Destroy();
    co_await NextFrame(stop);
  }
}

// What a visitor can buy there, and help with.
std::string OffersOf(const ws::GetFriendAssetResp& island) {
  // Copies two lists into an otherwise empty message, so that FollowHost can compare two answers
  // as strings. A difference elsewhere, such as a new building, doesn't count.
  ws::GetFriendAssetResp offers;
  *offers.mutable_tradedatalist() = island.tradedatalist();
  *offers.mutable_orderinfolist() = island.orderinfolist();
  return offers.SerializeAsString();
}

void LookAtOwnMarket() {
  const auto markets = GameManager::UserResourceManager().GetConstructionAssets(kTradingPost);
  if (!markets.empty()) Run::Get<CameraPerspective>().FocusCameraOnGameObject(markets.front()->Position());
}

// The orders that the host asks help for. Somebody may have been faster.
void ShowPleas() {
  const OrderHelpModule& orders = GameManager::OrderHelpModule();
  // When both kinds are wanted, the plane comes first and the harbor stays closed.
  if (orders.IsHelpWanted(OrderType::Plane)) return PlaneDialog::ShowDialog(OrderPanelType::Other);
  if (orders.IsHelpWanted(OrderType::Train)) return HarborDialog::ShowDialog(HarborPanelType::Other);
  Toast("friendship_no_HelpOrder");
}

// What a guest has come for.
void OpenFor(VisitMode mode) {
  // The other modes open nothing here.
  if (mode == VisitMode::Trading) SpecialTaps::Enter(SpecialBuildingUnitId::GlobalTradingPost);
  if (mode == VisitMode::TradingPostHelp) ShowPleas();
}

// The plot that lies amid most other buildings; nothing without any.
std::optional<Vec3> HeartOf(const ws::GetFriendAssetResp& island) {
  // A building adds 1 at the plot itself, less with distance and nothing from 20 units on.
  // Buildings at 5, 10 and 30 units give 0.75 + 0.5 + 0 = 1.25. The sum runs over all buildings
  // for each plot compared, so the work grows with plots times buildings.
  constexpr float kInView = 20;  // units
  std::vector<Vec3> plots, all;
  for (const ws::Unit& unit : island.unitlist()) {
    const Vec3 place = GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(unit.gridpos()));
    if (unit.unitid() == kPlowland) plots.push_back(place);
    // This relies on the order of BuildingType: kinds with a greater value than Till are no
    // company.
    if (BuildDataManager::GetBuildTypeByUnitId(unit.unitid()) <= BuildingType::Till) all.push_back(place);
  }
  // Has to come before the search, whose result can't be dereferenced when there are no plots.
  if (plots.empty()) return {};
  return *std::ranges::max_element(plots, {}, [&](Vec3 plot) {
    float company = 0;
    for (const Vec3 place : all) company += std::max(1 - glm::distance(place, plot) / kInView, 0.f);
    return company;
  });
}

// What the player looked at on their own island may lie under clouds there.
void LookAt(Vec3 heart) {
  constexpr float kDistance = 50;
  auto& camera = Run::Get<CameraPerspective>();
  // Place and distance are replaced, while pitch and yaw stay as the player had them.
  camera.SetPose({heart, camera.GetPose().pitch, camera.GetPose().yaw, kDistance});
}

}  // namespace

void VisitHomeModule::Init() {
  subscriptions_ += Run::Get<GameManager>().onRestartModule.Subscribe([this] { Restart(); });
  // The answer to GetFriendUserInfo arrives here. The event carries the address of the callback's
  // argument, so a listener that needs the data later has to copy it.
  subscriptions_ += SocialSdk::UserMod().listener.onUserInfoQuery.Subscribe(
      [](const sdk::UserInfo& user) { Publish(RefreshVisitUserHomePanelInfo{.GuildInfo = &user}); });
}

// --- There ---

void VisitHomeModule::CallOnPerson(const ws::UserInfo& person, VisitMode mode) {
  // An empty id stands for home in trip_, so it can't be accepted as a person to visit. A journey
  // home isn't interrupted either.
  if (person.userid().empty() || IsGoingHome()) return;
  if (IsVisitingFriend() && person.userid() == visitPersonInfo.userid()) {
    GameManager::UIModule().CloseAllDialogs();
    return OpenFor(mode);
  }
  // The expedition's ranking leads here, too.
  if (!Run::Get<GamePlayScenes>().GetIsMainGamePlay()) return Toast("CurrentlyParticipating");
  // The name dialog opens after this, or it would be closed with the rest. When it does ask, this
  // call ends, and the callback starts again from the top, as things may have changed meanwhile.
  Run::Get<TheUI>().CloseAllUI();
  // So that the host learns who has come.
  if (SetNameDialog::AskTheNameless([this, person, mode] { CallOnPerson(person, mode); })) return;
  // Set before the request goes out, because OnGetPersonAsset takes an answer for an arrival only
  // while trip_ is set.
  trip_ = {person, mode};
  auto& camera = Run::Get<CameraPerspective>();
  // The pose is stored by value and only when leaving home. Going on from one host to the next
  // keeps it, so GoHome restores the view from before the first visit.
  if (!IsVisitingFriend()) lookAsBefore_ = [&camera, pose = camera.GetPose()] { camera.SetPose(pose); };
  GetPersonAsset(person.userid());
  GameManager::SocialMessageBoardModule().RequestGetUserMessageInfo(person.userid());

  Clouds().CloudIn(false);
  // Ends the timer of an earlier trip. If the player set out at 0 seconds and again at 4, the old
  // timer would otherwise give up the new trip after one second.
  journey_.Stop();
  // Comes after the pose has been stored, so that the way home doesn't lead to the market instead.
  if (mode == VisitMode::Trading) LookAtOwnMarket();
  Forget(WaitForVisitFriend(kPatience, journey_.Token()));
}

// OnGetPersonAsset doesn't compare the id in an answer with trip_, so two of these requests must
// not be underway together. The older one is dropped before the new one is sent.
void VisitHomeModule::GetPersonAsset(const std::string& userId) {
  Underway::Drop("friend.asset.get");  // the player may have set out for somewhere else before
  WebsocketClient::SendEvent("friend.asset.get", ws::GetFriendAssetReq({.userid = userId}));
}

// An answer that comes after this leads nowhere: the player has been told that it failed, and does other
// things.
Task<> VisitHomeModule::WaitForVisitFriend(double seconds, std::stop_token stop) {
  co_await Delay(seconds, stop);
  Underway::Drop("friend.asset.get");
  // If the player set out from another host's island, this makes IsThere true again, and the
  // regular looks at that host go on.
  trip_.reset();
  LogWarning("Timeout occurred when visit friend");
  Toast("reconnect");
  Clouds().CloudOut();
}

// A trip in either direction is left alone. The person is copied, because Arrive writes
// visitPersonInfo anew, and the mode stays Friend, so that no window opens on arrival.
void VisitHomeModule::Restart() {
  if (!IsThere()) return;
  LogInfo("拜访模块进行重连");
  trip_ = {.person = visitPersonInfo, .isRebuilding = true};
  GetPersonAsset(visitPersonInfo.userid());
}

// Serves both a trip and a regular look; without a trip the answer is news about the island in
// sight.
void VisitHomeModule::OnGetPersonAsset(ws::GetFriendAssetResp&& island, int errCode) {
  if (!trip_) return FollowHost(std::move(island), errCode);
  Trip trip = *std::exchange(trip_, std::nullopt);
  // Ends the timeout. The token taken below is a new one, so another CallOnPerson can still stop
  // this arrival while the clouds close.
  journey_.Stop();
  // Has to happen before the message is moved behind a pointer to const.
  AddNewLike(island);
  if (errCode == 0)
    return Forget(Arrive(std::move(trip), std::make_shared<ws::GetFriendAssetResp>(std::move(island)),
                         journey_.Token()));
  Toast("visit_failed");
  Clouds().CloudOut();
}

// The old island is removed and the new one built behind the clouds, in this order: cover, clear,
// replace the data, hide the own island, build, then show the panel.
Task<> VisitHomeModule::Arrive(Trip trip, std::shared_ptr<const ws::GetFriendAssetResp> island,
                               std::stop_token stop) {
  // Not when the player sets out: whoever doesn't get there goes on with the lesson.
  if (!trip.isRebuilding) GameManager::GuideModule().PlayNextGuide();
  const std::optional<Vec3> heart = HeartOf(*island);
  if (heart) VisitedIsland::BuildAhead(*island, *heart);
  co_await CoverScreen(stop);
  GameManager::UIModule().CloseAllUIFrames();
  // A window that has opened on the same island since the connection is back may show what the player has
  // won.
  if (!trip.isRebuilding) GameManager::UIModule().CloseAllDialogs();
  if (auto* wheel = Run::Get<TheUI>().GetPanel<ResourceWheelUI>()) wheel->CloseStart();
  // Also stops the looks and the building of an earlier visit, so that none of them meets the data
  // that is replaced next. On the way from home there is nothing to remove.
  DestroyPersonData();
  visitPersonInfo = std::move(trip.person);
  // The level in the answer replaces the one that the caller brought along.
  if (island->has_levelinfo()) visitPersonInfo.set_level(island->levelinfo().userlevel());
  personAsset_ = std::move(island);
  situation_.isVisitingFriend = isShowPlantRisk_ = true;
  GameManager::NewGuideModule().ResetGuide();  // its lessons need the player's own island

  RefreshVisitData();
  ShowMyData(false);
  // The wait hangs on building_, not on stop. A further CallOnPerson stops only journey_, and if
  // that trip fails, the player needs this island complete.
  co_await NextFrame(building_.Token());  // hiding a large island was enough for one
  if (heart && !trip.isRebuilding) LookAt(*heart);
  LoadPersonData();
  if (FriendUI* panel = Run::Get<TheUI>().GetPanel<FriendUI>()) {
    panel->SetFriendInfo(visitPersonInfo, personAsset_->likeinfolist(), personAsset_->levelinfo());
    panel->ShowUI(true);
    if (!trip.isRebuilding) panel->Welcome();
  }
  OpenFor(trip.mode);
  VisitAction.Raise();
  // Runs on the island's own token, so it ends when the island is taken down.
  Forget(KeepLooking(building_.Token()));
}

// The host goes on playing, puts something up for sale and asks for help.
Task<> VisitHomeModule::KeepLooking(std::stop_token stop) {
  // The loop has no end of its own and relies on the token. It waits first, since the arrival has
  // just brought new data.
  for (;;) {
    co_await Delay(kBetweenLooks, stop);
    LookAgain();
  }
}

// Whoever looks is there for all others: so not once the player has set out for home.
void VisitHomeModule::LookAgain() {
  // During a trip the answer would be taken for an arrival. A request that is already underway is
  // left to finish, as GetPersonAsset would drop it and start over.
  if (IsThere() && !Underway::Has("friend.asset.get") && Run::Get<WebsocketClient>().IfWebSocketConnected())
    GetPersonAsset(visitPersonInfo.userid());
}

void VisitHomeModule::FollowHost(ws::GetFriendAssetResp&& island, int errCode) {
  // A failed look changes nothing, and the next one tries again.
  if (errCode != 0) return;
  const std::string before = OffersOf(*personAsset_);
  // A new message takes the place of the old one instead of changing it, so whoever still holds
  // the former pointer sees constant data.
  personAsset_ = std::make_shared<ws::GetFriendAssetResp>(std::move(island));
  // Spares the trade and order modules a new start at each look that brings no change for them.
  if (OffersOf(*personAsset_) != before) RefreshOffers();
  Forget(VisitedIsland::Follow(personAsset_, friendRoot_, building_.Token()));
}

void VisitHomeModule::RefreshOffers() {
  GameManager::TradeModule().InitTradeOtherSlotData(personAsset_->tradedatalist());
  GameManager::OrderHelpModule().RefreshOrderHelpModule();
  GameManager::OrderHelpModule().UpDataUserOrderDic(personAsset_->orderinfolist());
}

// Has to run before LoadPersonData: the VisitFriend calls there take no data, so the host's areas
// and roads must be in the modules by then.
void VisitHomeModule::RefreshVisitData() {
  const ws::GetFriendAssetResp& island = *personAsset_;
  RefreshOffers();
  GameManager::CropStealingModule().SetVisitStealingNpcData(island.npcstealdatalist());
  GameManager::AreaModule().SetFriendAreaList(island.lockregion());
  GameManager::RoadManager().SetFriendFloorAndTerrainData(island);
}

// The builder of the island uncovers it.
void VisitHomeModule::LoadPersonData() {
  friendRoot_ = Object::Create("PersonAsset");
  // Nobody waits for the builder, so the calls below run while it may still be at work. Stopping
  // building_ ends it.
  Forget(VisitedIsland::StartInitFriendAssetOnScene(personAsset_, friendRoot_, building_.Token()));
  GameManager::MapLockModule().InitUnlockedPlotData(personAsset_->maplist());
  GameManager::SoftGuideModule().DestroyCurrentSoftGuide();
  GameManager::AreaModule().VisitFriend();
  GameManager::RoadManager().VisitFriend();
}

// The own buildings are switched off, not destroyed, so the way home needs no rebuilding. They may
// not exist yet, hence the check.
void VisitHomeModule::ShowMyData(bool show) {
  BubbleModule& bubbles = GameManager::BubbleModule();
  show ? bubbles.RecoverAllBuildingBubbleObject() : bubbles.DisableAllBuildingBubbleObject();
  if (Object* buildings = GameManager::InitGameModule().spawnTransform) buildings->SetActive(show);
  TheGame::ShowOrHideGiftObj(show);
}

// Waits for the clouds and not for trip_, so it also ends after a refusal or a timeout, both of
// which call CloudOut.
Task<> VisitHomeModule::Arrival() { return Clouds().Parted(session_.Token()); }

// --- Back ---

Task<> VisitHomeModule::GoHome(std::stop_token stop) {
  if (!IsVisitingFriend() || IsGoingHome()) co_return;
  // From here on IsGoingHome is true: CallOnPerson and a second GoHome return at once, and neither
  // Restart nor LookAgain asks for the island.
  trip_ = Trip();
  // An answer that still came through would meet a trip_ that is set, and would be treated as an
  // arrival.
  Underway::Drop("friend.asset.get");
  journey_.Stop();
  // The builder has to stop before the island is taken down, or it could add buildings while
  // others are removed.
  building_.Stop();
  WebsocketClient::SendEvent("friend.where", ws::Whereabouts());
  GameManager::GuideModule().LeaveVisit();
  co_await CoverScreen(stop);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  co_await TakeDown(friendRoot_, kBuildingsPerFrame, stop);
  co_await TakeDown(GameManager::RoadManager().roadFriendParent, kTilesPerFrame, stop);
  // Removes what TakeDown has left, together with the root.
  DestroyPersonData();
  // Changes after the host's buildings are gone and before home is set up, so that
  // BuildingsInSight gives the own ones from here on.
  situation_.isVisitingFriend = isShowPlantRisk_ = false;

  GameManager::MapLockModule().InitUnlockedPlotData();
  ShowMyData(true);
  co_await NextFrame(stop);  // showing a large island was enough for one
  GameManager::AreaModule().BackHome();
  GameManager::RoadManager().BackHome();
  GameManager::NPCModule().InitNpcOnScene();
  GameManager::CropStealingModule().InitSceneCropStealingNpc();
  Run::Get<TheUI>().Init();
  lookAsBefore_();
  GameManager::GuideModule().PlayFriendGuide();
  TrainVisibilityController::SendRefreshTrainNumber();
  GameManager::NewGuideModule().AutoPlayGuide();
  // Cleared before the clouds part, so that a player who sees their home can set out again.
  // Listeners of VisitAction then find both the flag and trip_ settled.
  trip_.reset();
  Clouds().CloudOut();
  VisitAction.Raise();
}

void VisitHomeModule::DestroyPersonData() {
  // Comes first, so that no running task works on what is removed below. personAsset_ and
  // visitPersonInfo stay, which keeps PersonAsset() usable after the visit.
  building_.Stop();
  isLoadComplete = false;
  friendMapPosList_.clear();
  specialBuildDic_.clear();
  if (!friendRoot_) return;
  GameManager::BubbleModule().ClearVisitBubbleCanvas();
  // The field is emptied before the object goes, so BuildingsInSight doesn't hand out a root that
  // is being destroyed.
  std::exchange(friendRoot_, nullptr)->Destroy();
}

// --- The island ---

bool VisitHomeModule::IsSystemVisit() const {
  // visitPersonInfo still names the last host when the player is back home, so the first check is
  // needed.
  return IsVisitingFriend() &&
         GameManager::FriendsDataManager().CheckSystemFriend(UserNumber(visitPersonInfo.userid()));
}

int VisitHomeModule::GetFriendResourceCount(int itemId) const {
  return ValueOr(personAsset_->resource(), itemId);
}

bool VisitHomeModule::CheckNpcInit(int npcId) const {
  const auto worker = std::ranges::find(personAsset_->npclist(), npcId, &ws::NpcInfo::id);
  // Being on the list isn't enough: a worker at level 0 counts as one the host doesn't have.
  return worker != personAsset_->npclist().end() && worker->level() > 0;
}

// Doesn't look at the level, unlike CheckNpcInit. A worker who isn't listed gives an empty list.
std::vector<int> VisitHomeModule::GetVisitNpcFashionList(int npcId) const {
  const auto worker = std::ranges::find(personAsset_->npclist(), npcId, &ws::NpcInfo::id);
  if (worker == personAsset_->npclist().end()) return {};
  return {worker->skininfo().begin(), worker->skininfo().end()};
}

// One prop on one plot is enough, if it has a defense left and ends later than now. With the clock
// at 1000, an end time of 1000 is over and 1001 still counts.
bool VisitHomeModule::IsShowPromptWindow() const {
  if (!isShowPlantRisk_) return false;
  for (const auto& [plot, mount] : personAsset_->unitmount()) {
    for (const ws::PropsInfo& prop : mount.propslist())
      if (prop.leftdefense() >= 1 && prop.endtime() > DateUtil::NewDate()) return true;
  }
  return false;
}

bool VisitHomeModule::IsVisitingBuild(int unitId) {
  return unitId == kPlowland || SpecialTaps::IsForGuests(SpecialBuildingUnitId(unitId));
}

void VisitHomeModule::AddSpecialBuild(int unitId, Object& building) {
  // A second building with the same id replaces the first.
  specialBuildDic_[unitId] = &building;
  // These are refreshed as they come up, and once more when the whole island stands.
  if (unitId == kHarbor || unitId == kFreightStation || unitId == kHost)
    GameManager::OrderHelpModule().RefreshOrderHelpBubble();
}

Object* VisitHomeModule::GetSpecialBuild(int unitId) const { return ValueOr(specialBuildDic_, unitId); }

Object* VisitHomeModule::BuildingsInSight() const {
  // During a visit this is null between DestroyPersonData and LoadPersonData, so callers have to
  // check.
  return IsVisitingFriend() ? friendRoot_ : GameManager::InitGameModule().spawnTransform;
}

void VisitHomeModule::FriendScenesLoadFinishEvent() {
  GameManager::NPCModule().InitFriendNpcOnScene(GameManager::NPCModule().NpcConfig());
  Run::Get<Meetings>().ShowHost();
  GameManager::OrderHelpModule().RefreshOrderHelpBubble();  // every place for a guest's errand stands now
}

// --- Profile pages ---

void VisitHomeModule::GetFriendBaseInfo(const std::string& userId) {
  // The two halves of a page come from different sources, this one from the game's server and the
  // other from the SDK, so either may arrive first.
  WebsocketClient::SendEvent("friend.visit.user", ws::VisitUserSelfInfoReq({.userid = userId}));
}

void VisitHomeModule::GetFriendUserInfo(const std::string& userId) {
  SocialSdk::UserMod().QueryUserInfo(userId);
}

void VisitHomeModule::OnGetFriendBaseInfoResp(const ws::VisitUserSelfInfoResp& page) {
  // No event goes out for an answer without a user.
  if (page.has_userinfo()) Publish(RefreshVisitUserHomePanelInfo{.VisitUserSelfInfo = &page});
}

}  // namespace game
