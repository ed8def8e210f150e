/*
 * Holds the server's list of live events and the player's progress in them, and answers from these
 * two which events are open, which rewards wait and what deserves a notice. Pushes and responses
 * replace or amend both, then publish an update for the views. A claim is written into the local
 * progress before its request goes out, so later checks already count it as claimed; a full report
 * from the server then overwrites that. What a claim's response should show is remembered between
 * request and response. The jumps at the end lead from an event to its dialog or building.
 */
#include "game/events/ActivityModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/liveevents/ActivityInfoDialog.h"
#include "game/events/vitality/LineChartDialog.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/FlipRewardsDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/protocol/Payload.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/StealInfoDialog.h"
#include "game/tasks/TaskJumps.h"
#include "game/ui/Const.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr std::string_view kReadKey = "ActivityBubbleLocalKey";

// Read from local data at each call, so there is no second copy to keep in step with what
// AddReadActivityBubbleTips writes.
std::vector<int> ReadEvents() { return GameManager::LocalDataModule().Read<std::vector<int>>(kReadKey); }

// "Snowman, Lantern"
Phrase WhatTheWorkshopMakes() {
  Phrase names;
  // Without a product list the phrase stays empty. The separator goes before each name except the
  // first, which is known by the phrase still being empty.
  if (const ActivityProductDetailList* made = DecorationFactoryModule::GetActivityProductDetailList())
    for (const ActivityProductDetailItem& item : made->detail.productConfig)
      names += (names.empty() ? "" : ", ") + ItemInfo::GetNameByUnitId(item.itemId);
  return names;
}

Phrase TitleIn(const ActivityConf& event) {
  return Phrase::Colored(Const::NActivityBubbleColor, LanguageHelper::Text(event.title()));
}

void Explain(const ActivityConf& event, std::string_view title, Phrase description) {
  // The button's action holds its own copy of the event, because the dialog can still be open when
  // a push replaces events_.
  StealInfoDialog::ShowDialog({LanguageHelper::Text(title), std::move(description),
                               LanguageHelper::Text("go"), [event] { ActivityModule::CommonJump(event); }});
}

}  // namespace

// --- The server's word ---

void ActivityModule::SetProgress(const google::protobuf::RepeatedPtrField<ws::ActivityInfo>& all) {
  // An event that the message doesn't name falls back to score 0 with nothing claimed. Claims that
  // AddClaim marked locally go too, unless the message contains them.
  progress_.clear();
  for (const ws::ActivityInfo& info : all) progress_[info.activityid()] = info;
  Publish(PushActivityInfoUpdate{.isFresh = true});
}

void ActivityModule::GetPushActivityInfo(const ws::PushActivityInfo& message) {
  // The list is replaced before SetProgress publishes, so listeners that look up an event find the
  // new one. Pointers into the old list are invalid from here on.
  events_.assign(message.activityconfigs().begin(), message.activityconfigs().end());
  SetProgress(message.activityinfos());
}

void ActivityModule::GetActivityChangePush(const ws::ActivityChangePush& message) {
  for (const ws::ActivityInfo& info : message.activityinfos()) {
    // Read before the next line overwrites it, to tell how many points were gained.
    const int before = GetActivityScore(info.activityid());
    // A known event takes over the score alone, so its claimed levels stay. An unknown one is
    // inserted with the whole record.
    progress_.try_emplace(info.activityid(), info).first->second.set_score(info.score());
    const ActivityConf* event = GetActivityConfById(info.activityid());
    // A gain is announced, a fall or an equal score is not: 30 to 45 publishes 15 points. Progress
    // for an event that isn't in the list is kept silently.
    if (event && info.score() > before) Publish(EventScored{event->title(), info.score() - before});
  }
  Publish(PushActivityInfoUpdate());
}

void ActivityModule::SendGetActivityInfoReq() {
  WebsocketClient::SendEvent("activity.get.info", ws::GetActivityInfoReq());
}

void ActivityModule::GetGetActivityInfoResp(const ws::Resp& resp) {
  // On an error the old progress stays. The list of events isn't part of this response and is left
  // alone.
  if (resp.pushdata().errcode() == 0) SetProgress(ReadPayload<ws::GetActivityInfoResp>(resp).activityinfos());
}

void ActivityModule::GetActivityRewardResp(const ws::ActivityRewardResp& message) {
  // Reset before the check for a refusal, so that what one claim expected can't decide how a later
  // response is shown. With Nothing awaited, no dialog opens.
  const Awaited awaited = std::exchange(awaited_, Awaited::Nothing);
  if (message.rewards().empty()) return;  // refused
  if (awaited == Awaited::Cards) FlipRewardsDialog::ShowDialog(ToItemConfs(message.rewards()));
  if (awaited == Awaited::Items)
    CloverChestAnimDialog::ShowDialog({.rewardList = ToItemConfs(message.rewards()),
                                       .boxIcon = awaitedChest_,
                                       .isBoxEnabled = !awaitedChest_.empty()});
}

// --- Events ---

bool ActivityModule::GetActivityIsOpen(const ActivityConf& event) {
  const int now = DateUtil::NewDate();
  // Both ends are exclusive: an event from 100 to 200 is open from 101 to 199.
  if (event.isopen() != 1 || now <= event.starttime() || now >= event.endtime()) return false;
  // The level counts for all kinds. An island event also needs its module unlocked and the
  // decoration for its island.
  return GameManager::PlayerData().Level() >= event.unlocklevel() &&
         (KindOf(event) != ActivityType::IsLand ||
          (GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::IsLand) &&
           IslandModule::DecorationIsHave(event.openislandid())));
}

std::vector<int> ActivityModule::GetActivityList() const {
  std::vector<int> ids;
  for (const ActivityConf& event : events_)
    if (GetActivityIsOpen(event)) ids.push_back(event.id());
  // Events with the same sort index keep the order in which the server sent them. The lookup can't
  // fail, as the ids were just taken from events_.
  std::ranges::stable_sort(ids, {}, [this](int id) { return GetActivityConfById(id)->sortindex(); });
  return ids;
}

const ActivityConf* ActivityModule::GetActivityConfById(int activityId) const {
  const auto found = std::ranges::find(events_, activityId, &ActivityConf::id);
  return found == events_.end() ? nullptr : &*found;
}

// Looks at the end time alone, so an event that hasn't started, or for which the player's level is
// too low, is found as well. GetActivityListConfigConfDataByType is the stricter search.
const ActivityConf* ActivityModule::GetActivityConfByType(int activityType) const {
  for (const ActivityConf& event : events_)
    if (event.activitytype() == activityType && event.endtime() > DateUtil::NewDate()) return &event;
  return nullptr;
}

const ActivityConf* ActivityModule::GetActivityListConfigConfDataByType(ActivityType type) const {
  for (const int id : GetActivityList())
    if (const ActivityConf* event = GetActivityConfById(id); KindOf(*event) == type) return event;
  return nullptr;
}

// --- Scores and rewards ---

std::vector<ActivityRewardRow> ActivityModule::GetActivityRewardConfAllByTemplateId(int activityId) const {
  std::vector<ActivityRewardRow> rows;
  if (const ActivityConf* event = GetActivityConfById(activityId)) {
    // Rows without rewards are dropped here, which keeps them out of the counts, the claims and
    // the test for having claimed everything.
    for (const auto& row : event->activityrewards())
      if (!row.rewardlist().empty())
        rows.push_back({row.level(), row.value(), row.valuepercent(), ToItemConfs(row.rewardlist())});
  }
  return rows;
}

ActivityRewardRow ActivityModule::GetTopReward(int activityId) const {
  const std::vector<ActivityRewardRow> rows = GetActivityRewardConfAllByTemplateId(activityId);
  // The first row wins a tie. The default row has the value 0, by which IsLastChance recognises an
  // event without rewards.
  return rows.empty() ? ActivityRewardRow() : std::ranges::max(rows, {}, &ActivityRewardRow::value);
}

bool ActivityModule::GetBoxIsDraw(int activityId, int level) const {
  // The map must be asked first, since at() throws for an event without progress.
  return progress_.contains(activityId) &&
         std::ranges::count(progress_.at(activityId).getrewardlevel(), level) > 0;
}

bool ActivityModule::HasAllRewards(int activityId) const {
  const std::vector<ActivityRewardRow> rows = GetActivityRewardConfAllByTemplateId(activityId);
  // The check for emptiness is needed because all_of is true for an empty range: an event without
  // rewards would otherwise count as completely claimed.
  return !rows.empty() && std::ranges::all_of(rows, [&](const ActivityRewardRow& row) {
    return GetBoxIsDraw(activityId, row.level);
  });
}

bool ActivityModule::GetBoxCanDraw(int activityId, const ActivityRewardRow& row) const {
  // Progress must exist, or a row that takes 0 points would be claimable in an event of which the
  // server has told nothing.
  return progress_.contains(activityId) && GetActivityScore(activityId) >= row.value &&
         !GetBoxIsDraw(activityId, row.level);
}

int ActivityModule::GetActivityCanDrawCount(int activityId) const {
  return int(
      std::ranges::count_if(GetActivityRewardConfAllByTemplateId(activityId),
                            [&](const ActivityRewardRow& row) { return GetBoxCanDraw(activityId, row); }));
}

int ActivityModule::GetAllActivityCanDrawCount() const {
  int count = 0;
  // Only open events count here; rewards left over in ended ones are the business of
  // ClaimExpiredRewards.
  for (const int id : GetActivityList()) count += GetActivityCanDrawCount(id);
  return count;
}

// The thresholds must ascend. With 10, 30 and 50 and a score of 20, the first share is full, the
// second is (20 - 10) / (30 - 10) = 0.5 and the third is empty, so the bar stands at 1.5 / 3 =
// 0.5.
float ActivityModule::GetSliderValueByScoreAndRewardConf(int score, const std::vector<int>& thresholds) {
  float reached = 0;
  int last = 0;
  for (const int threshold : thresholds) {
    if (score >= threshold)
      reached += 1;
    else if (score > last)
      reached += float(score - last) / float(threshold - last);
    last = threshold;
  }
  return thresholds.empty() ? 0 : reached / float(thresholds.size());
}

void ActivityModule::AddClaim(ws::ActivityRewardReq& request, int activityId, int level) {
  *request.add_activitylevels() = ws::ActivityLevel({.activityid = activityId, .level = level});
  // Marks the level at once, so GetBoxCanDraw refuses it from now on and the same level can't
  // enter a second request before the server answers.
  progress_[activityId].add_getrewardlevel(level);
}

std::string_view ActivityModule::GetBoxState(int activityId, const ActivityRewardRow& row) const {
  // "Ahead" is what remains, which includes an event without progress.
  return GetBoxIsDraw(activityId, row.level) ? "Claimed"
         : GetBoxCanDraw(activityId, row)    ? "Claimable"
                                             : "Ahead";
}

void ActivityModule::AddReward(int activityId, std::string chest) {
  // While a claim is under way, awaited_ and awaitedChest_ still belong to it and must not be
  // overwritten. The count makes sure that the request won't be empty.
  if (Underway::Has("activity.get.reward") || GetActivityCanDrawCount(activityId) == 0) return;
  const auto isChest = [](ItemConf reward) { return TypeOfItem(reward.id) == ItemType::TreasureChest; };
  awaited_ = Awaited::Items;
  awaitedChest_ = std::move(chest);
  ws::ActivityRewardReq request;
  // The rows are copies, so AddClaim can change the progress during the loop without disturbing
  // it.
  for (const ActivityRewardRow& each : GetActivityRewardConfAllByTemplateId(activityId)) {
    if (!GetBoxCanDraw(activityId, each)) continue;
    // One treasure chest in any claimed row is enough to have the whole answer shown as cards.
    if (std::ranges::any_of(each.rewardList, isChest)) awaited_ = Awaited::Cards;
    AddClaim(request, activityId, each.level);
  }
  WebsocketClient::SendEvent("activity.get.reward", request);
  // The views are told without waiting for the answer, as the levels already count as claimed.
  Publish(PushActivityInfoUpdate());
}

ActivityModule::Expired ActivityModule::ClaimExpiredRewards() {
  // An older state may bring back what was claimed a moment ago.
  if (Underway::Has("activity.get.reward")) return {};
  ws::ActivityRewardReq request;
  // Adds up equal items over all rows and events: 5 and 10 of one item are returned as a single
  // entry of 15.
  std::map<int, int> won;
  Expired expired;
  for (const ActivityConf& event : events_) {
    // An event whose end is this very second has ended, which matches GetActivityIsOpen.
    if (event.endtime() > DateUtil::NewDate()) continue;
    // Comparing the size afterwards tells whether this event added a claim. Its title is listed
    // only then, so events with nothing to collect aren't named.
    const int before = request.activitylevels_size();
    for (const ActivityRewardRow& row : GetActivityRewardConfAllByTemplateId(event.id())) {
      if (!GetBoxCanDraw(event.id(), row)) continue;
      AddClaim(request, event.id(), row.level);
      for (const ItemConf& reward : row.rewardList) won[reward.id] += reward.num;
    }
    if (request.activitylevels_size() == before) continue;
    if (!expired.events.empty()) expired.events += ", ";
    expired.events += LanguageHelper::Text(event.title());
  }
  // awaited_ isn't set here, so this claim asks for no dialog; the caller gets the sums and titles
  // to show.
  if (!won.empty()) WebsocketClient::SendEvent("activity.get.reward", request);
  for (const auto& [id, count] : won) expired.rewards.push_back({id, count});
  return expired;
}

// --- What the player has looked at ---

bool ActivityModule::GetIsNeedReadActivity(const ActivityConf& event) const {
  // League events don't count as unread, whether or not their id has been stored.
  return !IsLeagueEvent(event) && std::ranges::count(ReadEvents(), event.id()) == 0;
}

void ActivityModule::AddReadActivityBubbleTips(int activityId) {
  std::vector<int> ids = ReadEvents();
  // Keeps each id in the list once and saves a needless write.
  if (std::ranges::count(ids, activityId) > 0) return;
  ids.push_back(activityId);
  GameManager::LocalDataModule().Write(kReadKey, ids);
}

const ActivityConf* ActivityModule::EndsFirst(bool (ActivityModule::*isMeant)(const ActivityConf&)
                                                  const) const {
  const ActivityConf* first = nullptr;
  for (const int id : GetActivityList()) {
    const ActivityConf* event = GetActivityConfById(id);
    // The comparison is strict, so of two events that end together the one earlier in the list is
    // kept. The result points into events_.
    if ((this->*isMeant)(*event) && (!first || event->endtime() < first->endtime())) first = event;
  }
  return first;
}

bool ActivityModule::IsLastChance(const ActivityConf& event) const {
  constexpr int kSoon = 24 * 3600;
  // The time test would also hold for an ended event; LastChance asks it through EndsFirst, which
  // passes open events only. An event whose highest reward takes 0 points doesn't qualify.
  return !IsLeagueEvent(event) && event.endtime() - DateUtil::NewDate() < kSoon &&
         GetTopReward(event.id()).value > 0 && !HasAllRewards(event.id());
}

Phrase ActivityModule::LastChance() const {
  const ActivityConf* event = EndsFirst(&ActivityModule::IsLastChance);
  return event ? LanguageHelper::Format("event_last_chance", TitleIn(*event),
                                        DateUtil::Duration(int(event->endtime() - DateUtil::NewDate())))
               : Phrase();
}

Phrase ActivityModule::News() const {
  // An event that is about to end goes before an unread one; the unread ones are looked up only
  // when no last chance exists.
  if (const Phrase last = LastChance(); !last.empty()) return last;
  const ActivityConf* unread = EndsFirst(&ActivityModule::GetIsNeedReadActivity);
  return unread ? LanguageHelper::Format("HaveAlreadyStarted", TitleIn(*unread)) : Phrase();
}

// --- The ways in ---

void ActivityModule::JumpActivity(int activityId, int itemId) {
  const ActivityConf* event = GetActivityConfById(activityId);
  if (!event) return;
  switch (KindOf(*event)) {
    case ActivityType::IsLand:
      // The island can't be entered until loading has completed; until then the player gets a
      // notice instead.
      if (!GameManager::InitGameModule().isLoadCompleted) return Toast("guide_d_3_1");
      return GameManager::IslandModule().EnterIslandGame(activityId, event->openislandid());
    case ActivityType::Vegeteal:
      return Explain(*event, "VegetealActivityTitle", LanguageHelper::Text("VegetealActivityDesc"));
    case ActivityType::DecorationFactory:
      return Explain(*event, "DecorationFactoryTitle",
                     LanguageHelper::Format("DecorationFactoryDesc", WhatTheWorkshopMakes()));
    case ActivityType::Resident:
    case ActivityType::Rotation:
      return GameManager::LeagueMatchModule().ShowLeagueMatchActivityDialog(event->activitytype());
    case ActivityType::LifeTree:
      UI::Show<LifeTreeActivityInfoDialog>({*event});
      return;
    default:
      // The other kinds share this dialog, and it is the one way here that uses itemId.
      UI::Show<ActivityInfoDialog>({activityId, itemId});
  }
}

void ActivityModule::CommonJump(ActivityConf event) {
  // The event was passed by value, so it stays valid whatever closing the windows destroys.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  // An id below 1 means that the event has no building, so the player is given its tip instead of
  // a jump.
  if (event.skipbuildid() < 1) {
    // Coins are spent at no building, but in the store.
    if (KindOf(event) == ActivityType::Consume) BuildStoreDialog::ShowWhatIsOpen();
    return Toast(event.skiptip());
  }
  // The callback has its own copy of the event and looks the buildings up when it runs, so it
  // doesn't depend on what stood there when the jump began.
  TaskJumps::JumpToUnit(event.skipbuildid(), false, [event] {
    const std::vector<Object*> buildings =
        GameManager::UserResourceManager().GetConstructionAssets(event.skipbuildid());
    // The building is clicked for the player only if the event asks for it and at least one
    // exists. The first one is taken, and one without a Selectable is left alone.
    if (event.skipisopenui() != 1 || buildings.empty()) return;
    if (auto* building = buildings.front()->Get<Selectable>()) building->OnShortClick();
  });
}

}  // namespace game
