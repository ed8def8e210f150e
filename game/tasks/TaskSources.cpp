/*
 * Answers what tasks and hints need to know about closed areas, the market, workers, visitors and
 * friends. Nothing is stored here: the functions read the game's modules afresh, so an answer
 * holds for the moment of the call, and the pointers handed out aren't owned by the caller. "None"
 * comes back as 0, null, false or an empty optional, so a caller can test the result directly.
 * Several functions build on one another: the list of visitors' requests relies on the lookup of
 * their bubbles, and the search for a gift on the lookup of its box.
 */
#include "game/tasks/TaskSources.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/LayoutConfigConfig.h"
#include "game/map/MapConstruction.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/AreaSelectable.h"
#include "game/map/plots/MapArea.h"
#include "game/map/plots/MapLockModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/orders/TradeModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/game/records.pb.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"

namespace game {

// --- Closed areas, and land ---

int TaskSources::GetAreaTask() {
  const NewPlayerData& player = GameManager::PlayerData();
  // `lowest` starts at the largest int, so the first area that passes the checks beats it. With
  // needed levels 12, 9 and 9 the second area is kept, because the comparison is strict and a tie
  // changes nothing.
  int first = 0, lowest = INT32_MAX;
  for (const MapArea& closed : GameManager::AreaModule().ListArea()) {
    // A repaired area ends the search at once, even if one that could be opened was already
    // remembered from earlier in the list.
    if (IsRepaired(closed.regionId)) return closed.regionId;
    if (closed.state != BuildState::Default) continue;  // paid for
    const int areaId = closed.regionId;
    const LayoutConfigConfig::DetailList* area = MapArea::Layout(areaId);
    // Goods to pay and conditions to meet are tested separately, and both must hold. An area
    // without a layout has neither and is passed over.
    if (!area || !player.CheckItemsIsEnough(area->costs) || !player.CheckItemsIsEnough(area->conditions))
      continue;
    const ItemConf* level = FindRow(area->conditions, &ItemConf::id, kLevelKey);
    if (const int needed = level ? level->num : 0; needed < lowest) {
      first = level ? areaId : 0;
      lowest = needed;
    }
  }
  return first;
}

bool TaskSources::IsRepaired(int areaId) {
  // An unknown area gives null here and counts as not repaired.
  const AreaSelectable* area = GameManager::AreaModule().GetArea(areaId);
  return area && area->mapArea.state == BuildState::BuildFinish;
}

Object* TaskSources::ClearedPlot() {
  // Takes the first match in the container's own order. Entries may be null, and the state is
  // stored as a plain value, hence the cast.
  for (const auto& [id, plot] : GameManager::MapLockModule().unlockPrefabs)
    if (plot && MapUnLockState(plot->mapState) == MapUnLockState::ToBeConfirmed) return plot->object;
  return nullptr;
}

// Area 0 means "no area", so it is answered before a MapArea is made from it.
int TaskSources::GetBuildIdByAreaId(int areaId) { return areaId ? MapArea{areaId}.BuildId() : 0; }

// --- The market ---

bool TaskSources::HasFreeStall() {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::GlobalTradingPost) &&
         GameManager::TradeModule().HasEmptySlot();
}

// --- Workers and visitors ---

TaskSources::Person TaskSources::Npc(int npcId) {
  const NpcModule& people = GameManager::NPCModule();
  const NpcActionController* npc = people.GetNpcByAvatarId(npcId);
  Object* bubble = people.GetNpcBubble(npcId);
  // A worker, or nobody at all, is answered here. Only a bubble without a worker goes on to the
  // next line, where the figure is whatever the bubble is attached to.
  if (npc || !bubble) return {npc ? npc->object : nullptr, bubble};
  return {bubble->Get<BubblePrefabBase>()->Target(), bubble};  // the fairy is nobody's worker
}

TaskSources::Person TaskSources::NpcOfTask(int npcTaskId) {
  const NpcModule& people = GameManager::NPCModule();
  // The task number is first turned into the visitor's text id, because both the figure and the
  // bubble are looked up by that.
  const std::string id = NpcModule::GetNpcByTaskId(npcTaskId);
  const NpcActionController* visitor = people.GetEntityMovement(id);
  return {visitor ? visitor->object : nullptr, people.GetNpcTaskBubble(id)};
}

// Somebody who isn't a worker is one of the villagers.
Phrase TaskSources::NpcName(int npcId) {
  if (npcId == NpcModule::kAngelChatId) return LanguageHelper::Text("angel");
  const std::string name = NpcDevelopmentInfo::GetNpcNameById(npcId);
  return LanguageHelper::Text(name.empty() ? "Minions" : NpcDevelopmentInfo::GetNpcNameLanguageKey(name));
}

std::string TaskSources::NpcIcon(int npcId) {
  if (npcId == NpcModule::kAngelChatId) return "fairy";
  const NpcInfoAllData* worker = GameManager::NpcDevelopmentModule().GetNpcInfoData(npcId);
  return worker ? NpcDevelopmentInfo::GetNpcIcon(worker->iconPath) : "person";
}

const ws::TaskCommonInfo* TaskSources::NpcTask(int npcTaskId) {
  return GameManager::NPCModule().GetTaskForNpcTask(NpcModule::GetNpcByTaskId(npcTaskId));
}

std::vector<const ws::TaskCommonInfo*> TaskSources::ShownNpcTasks() {
  std::vector<const ws::TaskCommonInfo*> shown;
  for (const ws::TaskCommonInfo& request : GameManager::NPCModule().GetNpcTasks()) {
    // The pointer is looked up again by task id instead of being taken from `request`, so it isn't
    // tied to the list that this loop runs over.
    if (NpcOfTask(request.taskid()).bubble) shown.push_back(NpcTask(request.taskid()));
  }
  return shown;
}

int TaskSources::NpcWithTip() {
  const auto invitations = GameManager::NPCModule().GetNpcIdAndBubbleDic();
  return invitations.empty() ? 0 : invitations.begin()->first;
}

bool TaskSources::CanDevelopNpc() { return GameManager::NpcDevelopmentModule().GetRedPointNum() > 0; }

// --- Friends ---

Phrase TaskSources::FriendName(int userId) {
  // Friends are keyed by text while tasks carry a number, hence the conversion. Somebody who isn't
  // found has an empty name.
  return GameManager::FriendsDataManager().GetNameByFriendId(std::to_string(userId)).value_or("");
}

TaskSources::Gifts TaskSources::GiftsToSend() {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  std::set<std::string> waiting;
  for (const FriendItemModel& row : friends.PanelDatas(FriendPageType::CurrentFriend)) {
    const FriendItemData& player = row.ItemData;
    // System friends don't count. The ids go into a set, so a friend listed twice is still one who
    // waits, and the notices below can be matched quickly.
    if (!player.SendLimitGift && !friends.CheckSystemFriend(UserNumber(player.FriendID)))
      waiting.insert(player.FriendID);
  }
  const SendGiftModule& sent = GameManager::SendGiftModule();
  Gifts gifts{.given = sent.GivenToday(), .left = sent.FriendGiftCounts, .friends = int(waiting.size())};
  for (const auto& entry :
       GameManager::SocialRecordModule().GetSocialNotifyInfoByType(SocialNotifyType::SendGift)) {
    // The first match wins and later ones are ignored, so `owedTo` names the latest sender only as
    // long as the notices come newest first.
    if (gifts.owedTo == 0 && waiting.contains(entry.fromuser().userid()))
      gifts.owedTo = UserNumber(entry.fromuser().userid());
  }
  return gifts;
}

std::optional<int> TaskSources::FirstGift() {
  // Gifts without a box on the island are skipped, so the id returned here can be passed on to
  // GiftBox.
  for (const auto& [id, gift] : GameManager::SendGiftModule().GiftInfos())
    if (GiftBox(int(id))) return int(id);
  return std::nullopt;
}

Object* TaskSources::GiftBox(int giftId) { return GameManager::SendGiftModule().GetGiftBox(giftId); }

bool TaskSources::HasThiefToRecall() {
  const ws::NpcStealData* thief = GameManager::CropStealingModule().GetSuccessNpcStealDataWithSelf();
  // Having a thief isn't enough: the end time must have been reached, and the exact moment counts.
  return thief && thief->endtime() <= DateUtil::NewDate();
}

}  // namespace game
