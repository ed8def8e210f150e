/*
 * Keeps track of raccoons that steal crops: the player's own in own_, and the thefts on two
 * islands, home_ for the player's and visit_ for the one being visited. A Scene pairs its list of
 * thefts with the raccoon objects standing there, both keyed by product id. Requests just send;
 * the records change when the server's word comes in through the Accept and Push methods, which
 * then raise events for the views. A visit needs its thefts set first, then
 * InitVisitSceneCropStealingNpc, which supplies the plots to stand the raccoons on.
 */
#include "game/social/CropStealingModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/RewardDialogs.h"
#include "game/map/BuildDataManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Payload.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/PropItemModule.h"
#include "game/social/SocialSdkSettings.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/visit/Islander.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using enum CropStealingState;

VisitHomeModule& Visit() { return GameManager::VisitHomeModule(); }

// A theft names two people: fromuser sent the raccoon, touser owns the plot it steals from.
bool IsOwn(const ws::NpcStealData& theft) {
  return theft.fromuser().userid() == SocialSdkSettings::GetSelfUserId();
}
// On the player's own island.
bool IsAtHome(const ws::NpcStealData& theft) {
  return theft.touser().userid() == SocialSdkSettings::GetSelfUserId();
}

// Serves the requests that carry nothing but the raccoon's id.
template <class Request>
void Send(std::string_view event, int npcId) {
  Request request;
  request.set_npcid(npcId);
  WebsocketClient::SendEvent(event, request);
}

}  // namespace

CropStealingModule& CropThieves() { return GameManager::CropStealingModule(); }

CropStealingNpc* CropStealingModule::Scene::Find(int64_t productId) const {
  return ValueOr(thieves, productId);
}

// The raccoon is looked up and taken out of the map before it is told to leave, so whatever its
// leaving sets off no longer finds it in the scene. With no object for the product, just the
// record goes; with neither, nothing happens.
void CropStealingModule::Scene::Remove(int64_t productId, void (CropStealingNpc::*leave)()) {
  std::erase_if(thefts, [=](const ws::NpcStealData& theft) { return theft.productid() == productId; });
  CropStealingNpc* thief = Find(productId);
  thieves.erase(productId);
  if (thief) (thief->*leave)();
}

// Until the server has spoken there is one raccoon, which waits and may not go anywhere.
CropStealingModule::CropStealingModule() : BaseModule(ModuleType::Farm), own_(1) {
  own_.front().mutable_selfnpcstealdata()->set_npcid(1);
}

// --- The player's own ---

CropStealingState CropStealingModule::GetNpcStealDataWithNpcForNpc(const ws::NpcStealData& theft) {
  // A raccoon with neither target nor item is at rest. An outcome told by the server stands;
  // otherwise the clock decides, so a theft turns into Success without any message. With an end
  // time of 1000 it is Stealing at 999 and Success at 1000.
  if (theft.targetid() == 0 && theft.itemid() == 0) return Idle;
  const auto told = CropStealingState(theft.state());
  if (told == Success || told == Failure || told == DefenseSuccessful) return told;
  return theft.endtime() <= DateUtil::NewDate() ? Success : Stealing;
}

// Unlike the reading above, this one ignores the clock and the other outcomes: a raccoon that has
// an item and is back with Success still counts as Stealing here, and just Failure stands apart.
CropStealingState CropStealingModule::GetNpcStealDataWithSelfStateForBuild(const ws::NpcStealData& theft) {
  if (theft.targetid() == 0 && theft.itemid() == 0) return Idle;
  return theft.state() == int(Failure) ? Failure : Stealing;
}

// The pointer leads into own_. It is good until InitPushStealDataList assigns the list anew, and
// what it shows changes with UpdateSelfCropStealingNpcData. Null for an unknown id.
const ws::NpcStealData* CropStealingModule::GetNpcStealDataWithSelfById(int npcId) const {
  for (const ws::NpcStealDataWithSelf& own : own_)
    if (own.selfnpcstealdata().npcid() == npcId) return &own.selfnpcstealdata();
  return nullptr;
}

// States are worked out at the time of the call, by the clock too, so the same records can give
// another answer a second later. The pointers lead into own_ and keep its order.
std::vector<const ws::NpcStealData*> CropStealingModule::GetAllStateNpcStealDataWithSelf(
    std::initializer_list<CropStealingState> states) const {
  std::vector<const ws::NpcStealData*> found;
  for (const ws::NpcStealDataWithSelf& own : own_) {
    const CropStealingState state = GetNpcStealDataWithNpcForNpc(own.selfnpcstealdata());
    if (std::ranges::count(states, state) > 0) found.push_back(&own.selfnpcstealdata());
  }
  return found;
}

const ws::NpcStealData* CropStealingModule::GetIdleNpcStealDataWithSelf() const {
  const auto idle = GetAllStateNpcStealDataWithSelf({Idle});
  return idle.empty() ? nullptr : idle.front();
}

const ws::NpcStealData* CropStealingModule::GetSuccessNpcStealDataWithSelf() const {
  const auto back = GetAllStateNpcStealDataWithSelf({Success});
  return back.empty() ? nullptr : back.front();
}

// Reports a raccoon once, when its time runs out between two calls: with 2 seconds left at the
// last call and -1 now it is reported, and at the next call, from -1 to -2, it isn't. The
// remaining time is stored before the other conditions are tested, so it stays current for
// raccoons without an item as well.
void CropStealingModule::CheckCropStealingFinishTime() {
  const int64_t now = DateUtil::NewDate();
  std::vector<int> done;
  for (const ws::NpcStealDataWithSelf& own : own_) {
    const ws::NpcStealData& theft = own.selfnpcstealdata();
    const int64_t left = theft.endtime() - now;
    // However many seconds have passed in one frame.
    if (std::exchange(secondsLeft_[theft.npcid()], left) > 0 && left <= 0 && theft.itemid() != 0)
      done.push_back(theft.npcid());
  }
  // Raised after the loop, from a list of ids, so a listener that changes own_ can't upset the
  // walk through it.
  for (const int npcId : done) RefreshCropStealingCutDownEvent.Raise(npcId);
}

// Replaces the whole record of the raccoon with the same id. It doesn't add one: an unknown id
// changes nothing and gives false.
bool CropStealingModule::UpdateSelfCropStealingNpcData(const ws::NpcStealData& theft) {
  const auto isIt = [&](const ws::NpcStealDataWithSelf& own) {
    return own.selfnpcstealdata().npcid() == theft.npcid();
  };
  const auto own = std::ranges::find_if(own_, isIt);
  if (own == own_.end()) return false;
  *own->mutable_selfnpcstealdata() = theft;
  return true;
}

void CropStealingModule::RestartSelfCropStealingData(int npcId) {
  const ws::NpcStealData* own = GetNpcStealDataWithSelfById(npcId);
  if (!own) return;
  // A fresh record has no target and no item, which is what Idle means. The sender is carried
  // over, as IsOwn tells the player's raccoons by it.
  ws::NpcStealData idle({.npcid = npcId});
  *idle.mutable_fromuser() = own->fromuser();
  UpdateSelfCropStealingNpcData(idle);
}

// --- Requests ---

void CropStealingModule::RequestDispatchNpcSteal(int npcId, int itemId, Uid plot, int toUserId,
                                                 int64_t productId) {
  // Nothing is marked as stealing yet; AcceptNpcStealRsp does that when the reply comes.
  WebsocketClient::SendEvent("npc.steal.apply", ws::NpcStealReq({.npcid = npcId,
                                                                 .itemid = itemId,
                                                                 .targetid = plot,
                                                                 .touserid = toUserId,
                                                                 .productid = productId}));
}

void CropStealingModule::RequestNpcStealRecall(int npcId) {
  Send<ws::NpcStealRecallReq>("npc.steal.recall", npcId);
}
void CropStealingModule::RequestNpcStealReward(int npcId) {
  Send<ws::NpcStealRewardReq>("npc.get.steal.reward", npcId);
}
void CropStealingModule::RequestDealNpcStealDrive(int npcId) {
  Send<ws::NpcDealStealDriveReq>("npc.steal.drive.deal", npcId);
}

// Covers the four requests about the player's own raccoons. Driving off someone else's,
// npc.steal.drive, isn't among them.
bool CropStealingModule::IsAsking() {
  constexpr std::string_view kDeeds[] = {"npc.steal.apply", "npc.steal.recall", "npc.get.steal.reward",
                                         "npc.steal.drive.deal"};
  return std::ranges::any_of(kDeeds, [](std::string_view deed) { return Underway::Has(deed); });
}

void CropStealingModule::RequestNpcStealDrive(int userId, int npcId) {
  WebsocketClient::SendEvent("npc.steal.drive", ws::NpcStealDriveReq({.userid = userId, .npcid = npcId}));
}

// --- The server's word ---

void CropStealingModule::InitPushStealDataList(const ws::PushNpcStealData& message) {
  own_.assign(message.selfnpcstealdatalist().begin(), message.selfnpcstealdatalist().end());
  // The old list is kept for comparing by product id: what is missing from the new one has to
  // leave the island, and what is missing from the old one is news further down. Remove finds no
  // record of the former any more, but still takes the object away.
  const std::vector<ws::NpcStealData> before = std::exchange(
      home_.thefts, {message.othernpcstealdatalist().begin(), message.othernpcstealdatalist().end()});
  stealRemainCount_ = message.stealremaincount();
  // Raccoons that stand on the island may have gone, or be done, since the connection was lost.
  for (const ws::NpcStealData& theft : before)
    if (std::ranges::count(home_.thefts, theft.productid(), &ws::NpcStealData::productid) == 0)
      home_.Remove(theft.productid(), &CropStealingNpc::DestroyNpcObjectAndData);
  for (const ws::NpcStealData& theft : home_.thefts) Publish(RefreshSelfSceneOtherNpcStealRecallResp{theft});
  // Raccoons need built plots to stand on, and while a friend is visited the home island isn't on
  // show. Then the records are kept and no objects are made.
  if (Run::Get<Situation>().isInitBuild && !Visit().IsVisitingFriend()) InitSceneCropStealingNpc();
  // Just thefts that weren't known before and are still going on are announced, so a repeated push
  // doesn't tell them twice. At home CallToChase is tried first, and the news is told if it
  // returns false; on a visit it isn't called at all.
  for (const ws::NpcStealData& theft : home_.thefts)
    if (std::ranges::count(before, theft.productid(), &ws::NpcStealData::productid) == 0 &&
        GetNpcStealDataWithNpcForNpc(theft) == Stealing &&
        (Visit().IsVisitingFriend() || !Islander::CallToChase()))
      PeopleNews::Tell("Received_thief_from", theft.fromuser());
  // Also after a refusal, when something was shown ahead of it.
  for (const ws::NpcStealDataWithSelf& own : message.selfnpcstealdatalist())
    RefreshBuildBubbleShowEvent.Raise(own.selfnpcstealdata().npcid());
}

// Answers a dispatch. An error code shows its toast and returns before any record or count is
// touched.
void CropStealingModule::AcceptNpcStealRsp(const ws::Resp& resp) {
  const auto reply = ReadPayload<ws::NpcStealRsp>(resp);
  const ws::NpcStealData& theft = reply.selfnpcstealdata().selfnpcstealdata();
  switch (const int errCode = resp.pushdata().errcode()) {
    case NetWorkErrorCode::ErrUserIsOnline:
      return Toast("cropStealing_toast_label_online");
    case NetWorkErrorCode::ErrStealCookNumOutOfLimit:
      return Toast("cropStealing_toast_crowded");
    case NetWorkErrorCode::ErrUnlock:
    case NetWorkErrorCode::ErrRepeatSteal:
      return Toast("cropStealing_toast_steal");
    default:
      if (errCode != 0) return Toast("cropStealing_toast_steal_failure");
  }
  if (!reply.selfnpcstealdata().has_selfnpcstealdata()) return Toast("cropStealing_toast_steal");

  stealRemainCount_ = reply.stealremaincount();
  // A raccoon stopped by a prop still brings a new remaining count, but its own record stays as it
  // was, because no theft has begun. If the player is still on that island, the prop is set off
  // instead of a raccoon being shown.
  const bool isDefended = reply.failtype() == int(BeDefencedType::TriggerPropItem);
  if (!isDefended) {
    UpdateSelfCropStealingNpcData(theft);
    RefreshBuildBubbleShowEvent.Raise(theft.npcid());
  }
  if (!IsInSight(theft)) return;  // the player has moved on since
  if (isDefended) return GameManager::PropItemModule().TriggerPropItem(theft.productid(), reply.propsid());
  const auto isThere = [&](const ws::NpcStealData& other) {
    return other.productid() == theft.productid() && other.state() == int(Stealing);
  };
  // A record of this product that is still Stealing gives way to the new one, so the theft isn't
  // listed twice. One that ended in Failure stays.
  std::erase_if(visit_.thefts, isThere);
  visit_.thefts.push_back(theft);
  RefreshVisitSelfCropStealingNpc(theft);
}

// A reward fetched and a raccoon called back end alike, so both replies go through
// AcceptPushSelfNpcStealRsp.
void CropStealingModule::AcceptPushSelfNpcStealRecallResp(const ws::NpcStealRewardResp& message,
                                                          int errCode) {
  AcceptPushSelfNpcStealRsp(message.npcid(), message.rewards(), errCode);
}
void CropStealingModule::AcceptPushSelfNpcStealRecallRsp(const ws::NpcStealRecallRsp& message, int errCode) {
  AcceptPushSelfNpcStealRsp(message.npcid(), message.rewards(), errCode);
}

void CropStealingModule::AcceptPushSelfNpcStealRsp(int npcId, const Repeated<ws::CommonItemInfo>& rewards,
                                                   int errCode) {
  if (errCode != 0) return;  // all of them follow anew
  const ws::NpcStealData* own = GetNpcStealDataWithSelfById(npcId);
  if (!own) return LogError("------------获取不到偷菜npc数据");
  // A copy, because the entry it comes from is reset below. The reward text needs its item and
  // owner, and the visit its product.
  const ws::NpcStealData theft = *own;
  if (!rewards.empty()) PlayReward(ToItemConfs(rewards), theft);
  TakeFromVisit(theft, &CropStealingNpc::DestroyNpcObjectAndData);
  RestartSelfCropStealingData(npcId);
  RefreshBuildBubbleShowEvent.Raise(npcId);
}

void CropStealingModule::PlayReward(const std::vector<ItemConf>& rewards,
                                    const ws::NpcStealData& theft) const {
  // At home the rewards go straight to the player's resources; on a visit a dialog shows them.
  if (!Visit().IsVisitingFriend())
    return GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .addData = AddData::Done});
  // Coins among the rewards mark a theft that failed, and choose the text of consolation.
  // Otherwise the text names the owner and the stolen item.
  const bool isConsolation = std::ranges::count(rewards, kCoinKey, &ItemConf::id) > 0;
  ResourceWheelOptionalRewardDialog::ShowDialog(
      rewards, int(rewards.size()), nullptr,
      isConsolation ? LanguageHelper::Text("cropStealing_bubble_failure_label")
                    : LanguageHelper::Format("TheftNoSuccessDesc", NicknameOf(theft.touser()),
                                             ItemInfo::GetNameByUnitId(theft.itemid())));
}

// One of the player's raccoons was driven off. The tip and the kick show just when the player is
// on that island, but the record is updated anywhere. It isn't reset here: that waits for
// AcceptNpcDealStealDriveRsp.
void CropStealingModule::AcceptPushSelfNpcStealDriveResp(const ws::PushSelfNpcStealDriveResp& message) {
  const ws::NpcStealData& theft = message.selfnpcstealdata();
  if (IsInSight(theft))
    EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("Social_notify_DriveAwayThief", NicknameOf(theft.touser())));
  TakeFromVisit(theft, &CropStealingNpc::PlayKickOutEffect);
  UpdateSelfCropStealingNpcData(theft);
  RefreshBuildBubbleShowEvent.Raise(theft.npcid());
}

// The raccoon is made idle before the event goes out, so listeners already find it free. On an
// error it keeps its record.
void CropStealingModule::AcceptNpcDealStealDriveRsp(const ws::NpcDealStealDriveRsp& message, int errCode) {
  if (errCode != 0) return;
  RestartSelfCropStealingData(message.npcid());
  Publish(RefreshBuildAcceptNpcDealStealDriveRsp{message.npcid(), ToItemConfs(message.rewards())});
}

void CropStealingModule::AcceptPushOtherNpcStealRecallResp(const ws::PushOtherNpcStealRecallResp& message) {
  const ws::NpcStealData& theft = message.othernpcstealdata();
  Scene* scene = SceneOf(theft);
  if (!scene) return;  // the player has moved on since
  const auto state = CropStealingState(theft.state());
  // Stealing and Success leave the raccoon in place with a newer record. Any other state ends its
  // stay: Failure with a kick, the rest by running off.
  if (state != Stealing && state != Success)
    return scene->Remove(theft.productid(),
                         state == Failure ? &CropStealingNpc::PlayKickOutEffect : &CropStealingNpc::RunOff);
  const auto known = std::ranges::find(scene->thefts, theft.productid(), &ws::NpcStealData::productid);
  // A theft that isn't listed isn't added here, though the event below is published all the same.
  if (known != scene->thefts.end()) *known = theft;
  Publish(RefreshSelfSceneOtherNpcStealRecallResp{theft});
}

// --- The player's island ---

void CropStealingModule::InitSceneCropStealingNpc() {
  for (const ws::NpcStealData& theft : home_.thefts) {
    // Raccoons already standing are passed over, so this can be called again after each push. One
    // whose plot isn't found is left for a later call.
    if (GetOtherCropStealingNpcObject(theft.productid())) continue;
    Object* plot = PlotOf(theft);
    if (!plot) continue;
    if (CropStealingNpc* thief = CropStealingNpc::CreateCropStealingNpcObject(*plot, theft, false))
      home_.thieves[theft.productid()] = thief;
  }
}

void CropStealingModule::PushPlantHarvestRefreshSelfSceneOtherNpcStealState(Uid plot) {
  // The member has the same name as the event, so the event needs its namespace spelled out.
  Publish(game::PushPlantHarvestRefreshSelfSceneOtherNpcStealState{plot});
}

// Harvesting ends the theft of the first finished product on the plot. An empty output is logged
// and nothing is removed.
void CropStealingModule::DealWithHoldHarvestForOtherNpcData(Uid plot) {
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(plot);
  if (!product || product->output.empty()) return LogError("当前生产队列为空");
  const int64_t id = product->output.front().productId;
  const auto theft = std::ranges::find(home_.thefts, id, &ws::NpcStealData::productid);
  // Chased means that the theft is still going on and its courage is below kRaccoonCourage. This
  // is settled before Remove, which erases the record that the iterator points to. With no theft
  // on record it is false.
  const bool wasChased = theft != home_.thefts.end() && theft->courage() < kRaccoonCourage &&
                         GetNpcStealDataWithNpcForNpc(*theft) == Stealing;
  home_.Remove(id, wasChased ? &CropStealingNpc::PlayKickOutEffect : &CropStealingNpc::RunOff);
}

void CropStealingModule::DealWithOtherCropStealingRefresh(Uid plot) {
  Plant* crop = Plant::On(plot);
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(plot);
  const ProductSlot* slot = product ? product->Number(0) : nullptr;
  if (!crop || !slot || slot->itemId == 0) return;
  // The plant is changed just when the first slot grows another item than it shows. This comes
  // before FollowSlot, so that the right plant follows the slot.
  if (crop->unitId != slot->itemId) crop->UpdatePlantPrefab(slot->itemId);
  crop->FollowSlot();
  GameManager::BuildTimeManager().PushPlantBuffRefreshEvent(plot, slot->finishTime);
}

// --- A visited island ---

void CropStealingModule::SetVisitStealingNpcData(const Repeated<ws::NpcStealData>& thieves) {
  // Drops the pointers without telling the raccoons to leave.
  visit_.thieves.clear();
  visit_.thefts.assign(thieves.begin(), thieves.end());
}

// FollowVisitedFields goes first, because PlotOf looks up its plots. Raccoons on hand are then
// cleared, including those it has just made, and one is made for each theft whose plot is found.
void CropStealingModule::InitVisitSceneCropStealingNpc(const ws::GetFriendAssetResp& island,
                                                       const PlotsByUid& plots) {
  FollowVisitedFields(island, plots);
  // The map is emptied before the first raccoon is destroyed, so the loop walks a list of its own.
  for (const auto& [product, thief] : std::exchange(visit_.thieves, {}))
    if (thief) thief->DestroyNpcObjectAndData();
  for (const ws::NpcStealData& theft : visit_.thefts) RefreshVisitSelfCropStealingNpc(theft);
  // The focus serves one arrival; left set, a later refresh of the same plot would move the camera
  // again.
  FocusFarmLandUid = 0;
}

void CropStealingModule::FollowVisitedFields(const ws::GetFriendAssetResp& island, const PlotsByUid& plots) {
  visitedProducts_.assign(island.productlist().begin(), island.productlist().end());
  visitedPlots_ = plots;
  // Of the player's own the server tells as things happen: the island may be older.
  const auto isAmong = [](const auto& thefts, const ws::NpcStealData& theft) {
    // Product and sender must both match, so the same crop taken by someone else's raccoon counts
    // as another theft.
    return std::ranges::any_of(thefts, [&](const ws::NpcStealData& other) {
      return other.productid() == theft.productid() && other.fromuser().userid() == theft.fromuser().userid();
    });
  };
  // Walks a copy, since TakeFromVisit erases from visit_.thefts.
  for (const ws::NpcStealData& theft : std::vector(visit_.thefts))
    if (!IsOwn(theft) && !isAmong(island.npcstealdatalist(), theft))
      TakeFromVisit(theft, &CropStealingNpc::DestroyNpcObjectAndData);
  for (const ws::NpcStealData& theft : island.npcstealdatalist())
    if (!IsOwn(theft) && !isAmong(visit_.thefts, theft)) {
      visit_.thefts.push_back(theft);
      RefreshVisitSelfCropStealingNpc(theft);
    }
}

void CropStealingModule::RefreshVisitSelfCropStealingNpc(const ws::NpcStealData& theft) {
  // Without a plot, or once the player is back home, no raccoon is made and the record alone
  // remains.
  Object* plot = PlotOf(theft);
  if (!Visit().IsVisitingFriend() || !plot) return;
  CropStealingNpc* thief = CropStealingNpc::CreateCropStealingNpcObject(*plot, theft, true);
  if (!thief) return;
  visit_.thieves[theft.productid()] = thief;
  // The focus is set in OnClickVisitOrVisitNoTimeBtn; 0 means that no plot is waited for.
  if (FocusFarmLandUid != 0 && FocusFarmLandUid == theft.targetid()) thief->VisitFocusCropStealingNpc();
}

// Points into visitedProducts_, so it holds until FollowVisitedFields assigns the list again.
const ws::UserProductInfo* CropStealingModule::GetVisitProductInfo(Uid plot) const {
  const auto found = std::ranges::find(visitedProducts_, plot, &ws::UserProductInfo::uniqueunitid);
  return found == visitedProducts_.end() ? nullptr : &*found;
}

bool CropStealingModule::IsInSight(const ws::NpcStealData& theft) {
  return Visit().IsVisitingFriend() && theft.touser().userid() == Visit().visitPersonInfo.userid();
}

CropStealingModule::Scene* CropStealingModule::SceneOf(const ws::NpcStealData& theft) {
  // The player's own island comes first, so its thefts go to home_ even during a visit. Null means
  // an island that isn't in view.
  if (IsAtHome(theft)) return &home_;
  return IsInSight(theft) ? &visit_ : nullptr;
}

void CropStealingModule::TakeFromVisit(const ws::NpcStealData& theft, void (CropStealingNpc::*leave)()) {
  if (IsInSight(theft)) visit_.Remove(theft.productid(), leave);
}

// True when the plot's first product is free to steal. A theft of it by anyone blocks it, finished
// or not, unless it ended in Failure.
bool CropStealingModule::CheckPlantOnClickEvent(Uid plot) const {
  const ws::UserProductInfo* product = GetVisitProductInfo(plot);
  if (!product || product->productinfo().empty()) return false;
  return std::ranges::none_of(visit_.thefts, [&](const ws::NpcStealData& theft) {
    return theft.productid() == product->productinfo(0).productid() && theft.state() != int(Failure);
  });
}

// The first condition that fails tells the player why, and the later ones aren't tested.
bool CropStealingModule::CheckDispatchEvent(const Plant& crop) const {
  if (stealRemainCount_ < 1) {
    Toast("cropStealing_toast_not_enough_times");
    return false;
  }
  if (!CheckPlantOnClickEvent(crop.uid)) {
    Toast("cropStealing_toast_steal");
    return false;
  }
  // Raccoons that are back with Success or Failure count as free, because Dispatch collects from
  // them before sending them out again.
  if (!GetAllStateNpcStealDataWithSelf({Idle, Success, Failure}).empty()) return true;
  IdleTipDialog::ShowDialog();
  return false;
}

void CropStealingModule::Dispatch(int itemId, Uid plot) const {
  const ws::UserProductInfo* product = GetVisitProductInfo(plot);
  const ws::NpcStealData* thief = GetIdleNpcStealDataWithSelf();
  if (!thief) {
    const auto back = GetAllStateNpcStealDataWithSelf({Success, Failure});
    if (back.empty()) return;
    thief = back.front();
    // Goes out ahead of the dispatch, so that the raccoon is relieved of its last theft before it
    // gets a new one.
    RequestNpcStealReward(thief->npcid());
  }
  if (!product || product->productinfo().empty()) return;
  RequestDispatchNpcSteal(thief->npcid(), itemId, plot, UserNumber(Visit().visitPersonInfo.userid()),
                          product->productinfo(0).productid());
}

// --- Ways there ---

const CropStealingNpc* CropStealingModule::ThiefInSight() const {
  // Looks at the island on screen and gives the first raccoon of someone else's that is still
  // stealing and has an object. Null if there is none.
  const Scene& scene = Visit().IsVisitingFriend() ? visit_ : home_;
  for (const ws::NpcStealData& theft : scene.thefts)
    if (!IsOwn(theft) && GetNpcStealDataWithNpcForNpc(theft) == Stealing)
      if (const CropStealingNpc* thief = scene.Find(theft.productid())) return thief;
  return nullptr;
}

Object* CropStealingModule::PlotOf(const ws::NpcStealData& theft) const {
  // Away from home the plot is found by target id alone, among the plots of the last visited
  // island. Whose theft it is isn't checked here.
  if (!IsAtHome(theft)) return ValueOr(visitedPlots_, theft.targetid());
  const Construction* plot = Run::Get<BuildDataManager>().GetConstruction(theft.targetid());
  return plot ? plot->object : nullptr;
}

void CropStealingModule::FocusCropStealingBubbleMove(const Object& thief, std::function<void()> onComplete) {
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(
      thief.Position() + Vec3(0, CameraOffsetY, 0),
      {.distance = CameraDepth, .onComplete = std::move(onComplete)});
}

void CropStealingModule::OnClickVisitOrVisitNoTimeBtn(const ws::NpcStealData& theft) {
  if (!IsOwn(theft)) return TakeRevenge(theft.fromuser());
  // Set before the visit starts, so that the raccoon is found and focused on when the island's
  // thieves are made.
  FocusFarmLandUid = theft.targetid();
  Visit().CallOnPerson(theft.touser());
}

void CropStealingModule::TakeRevenge(const ws::UserInfo& owner) {
  FriendsDataManager& friends = GameManager::FriendsDataManager();
  if (friends.IsFriendById(owner.userid())) return Visit().CallOnPerson(owner);
  // Runs once the user's details are in, so it holds its own copy of the owner. For someone who
  // isn't a friend, the guards flag in those details decides between the visit and the toast.
  const auto setOut = [owner] {
    const bool isGuarded = GameManager::FriendsDataManager().GetExDataByFriendId(owner.userid()).guards;
    isGuarded ? Toast("cropStealing_toast_label_online") : Visit().CallOnPerson(owner);
  };
  // Registered before the query is sent, so the answer finds it waiting.
  friends.AddUserInfoTrigger(setOut, owner.userid());
  friends.QueryUserInfosForType({owner.userid()}, QueryUserInfoType::friendInfo);
}

}  // namespace game
