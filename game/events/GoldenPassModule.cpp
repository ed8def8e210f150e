/*
 * Runs the season pass: its levels, rewards on a free and a paid track, tasks that give points,
 * and the buffs among the rewards. A push from the server replaces the season's state, while
 * claims and the purchase are applied locally at once and then sent or confirmed. The score lives
 * in the player data, and levels and claimable rewards are derived from it. State changes end in
 * Changed, which recounts the waiting rewards and tells the listeners.
 */
#include "game/events/GoldenPassModule.h"

#include "engine/core/EventBus.h"
#include "engine/ui/Gradient.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ConfigEnums.h"
#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConfig.h"
#include "game/events/BuffModule.h"
#include "game/events/pass/BuffRewardSelectDialog.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Payload.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr std::string_view kSeenSeason = "LocalBpIdNew", kSeenLevel = "GoldenPassRewardView";
// Lets the count of waiting rewards treat both tracks alike.
constexpr PassTrack kTracks[] = {PassTrack::Free, PassTrack::Pay};

// Null when there is none.
const OptionalChest* FindChest(int chestId) {
  const auto& chests = GameManager::ConfigModule().newConfigTable.itemConfigData->chestConfig.optionalChest;
  return FindRow(chests, &OptionalChest::chestId, chestId);
}

// What the reward makes of a buff: its own value, or the best that can be picked out of a chest. 0 for none.
int BuffValueIn(const ItemConf& reward, int buffId) {
  // A direct reward is matched by its own id, but an offer in a chest by the buffType of its row,
  // because there the offer's id names the row.
  if (reward.id == buffId) return reward.num;
  const OptionalChest* chest = FindChest(reward.id);
  if (!chest) return 0;
  int best = 0;
  for (const ItemConf& offer : chest->rewards) {
    const BuffList* buff = BuffModule::GetBuffList(offer.id);
    // The player picks from the chest, so the best offer counts and not the sum: 5 and 10 give 10.
    if (buff && buff->buffType == buffId) best = std::max(best, buff->value);
  }
  return best;
}

}  // namespace

// --- The server's word ---

void GoldenPassModule::PushPushBpInfo(const ws::Resp& resp) {
  OnBpPushInfo(ReadPayload<ws::BpPushInfo>(resp));
}

void GoldenPassModule::OnBpPushInfo(const ws::BpPushInfo& info) {
  // The old value is kept to decide at the end whether the shown buffs have to be refreshed.
  const bool wasBought = std::exchange(isBuy, info.isbuy());
  // The score is stored as an item of the player data, which is where BpScore reads it; this
  // module has no copy.
  GameManager::PlayerData().SetItem(kGoldenPassScoreKey, info.bpscore());
  dailyTaskInfos = {info.dailytaskinfos().begin(), info.dailytaskinfos().end()};
  challengeTaskInfos = {info.challengetaskinfos().begin(), info.challengetaskinfos().end()};
  // The order has to follow the values of PassTrack, since GetBPReward uses the track as the
  // index.
  claims_ = {std::set<int>(info.commonrewards().begin(), info.commonrewards().end()),
             std::set<int>(info.goldrewards().begin(), info.goldrewards().end())};
  seasonId_ = info.bpid();
  season_ = info.bpconfig();
  // Pointers that GetPassConfigDataByIndex gave out earlier are invalid after this.
  levels_.clear();
  for (const ws::BpRewardConfig& row : season_.detail().rewardconfig())
    levels_.push_back({row.index(), row.needpoints(), ToItemConfs(row.freerewardlist()),
                       ToItemConfs(row.paidrewardlist())});
  // Needs the new seasonId_ and levels_, so it has to follow them.
  GetRewardViewDic();
  Changed();
  if (isBuy != wasBought) Publish(RefreshGoldenPassBuffShowEvent());
}

void GoldenPassModule::PushPushChangeTaskInfo(const ws::Resp& resp) {
  const auto changes = ReadPayload<ws::PushChangeTaskInfo>(resp);
  for (const ws::TaskCommonInfo& task : changes.taskinfos())
    for (Tasks* tasks : {&dailyTaskInfos, &challengeTaskInfos})
      if (tasks->contains(task.taskid())) tasks->at(task.taskid()) = task;
  Changed();
}

void GoldenPassModule::OnPushBuffInfo(const ws::PushBuffInfo& message) {
  // Buffs that the message doesn't name stay as they are, unlike in BuffModule, where a push
  // replaces them all.
  for (const ws::Buff& buff : message.bufflist()) buffs_[buff.id()] = buff;
  // The frame's cached pace contains the values of the pass, so it is dropped before the listeners
  // ask for new times.
  GameManager::BuffModule().GatherAgain();
  Changed();
  Publish(RefreshGoldenPassBuffShowEvent());
}

void GoldenPassModule::GetBpChestOpenResp(const ws::BpChestOpenResp& message) {
  if (message.rewards().empty()) return;  // refused
  CloverChestAnimDialog::ShowDialog(
      {.rewardList = ToItemConfs(message.rewards()), .boxIcon = kFindBoxIconPath});
}

void GoldenPassModule::Init() {
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this, known = 0](const auto&) mutable {
    // Player data changes for many reasons, so the last score is remembered and only a different
    // one counts. It starts at 0, which makes the first score above that a change.
    if (std::exchange(known, BpScore()) != BpScore()) Changed();
  });
  subscriptions_ += Subscribe<NewDay>([this](const NewDay&) {
    // The dialog is closed before new tasks are requested, so it doesn't go on showing those of
    // the day before.
    GameManager::UIModule().CloseDialog("GoldenPassDialog");
    DailyRefresh();
  });
}

void GoldenPassModule::DailyRefresh() {
  WebsocketClient::SendEvent("bp.daily.refresh", ws::DailyRefreshReq());
}

void GoldenPassModule::BuyBPSuccess() {
  // Set without waiting for the server. When its next push confirms the purchase, isBuy is
  // unchanged and the buffs aren't refreshed a second time.
  isBuy = true;
  Changed();
  Publish(RefreshGoldenPassBuffShowEvent());
}

void GoldenPassModule::Changed() {
  // CheckDrawRewardCount raises onChanged itself when the count differs. Comparing with the count
  // from before makes sure that listeners are told once per call, not twice.
  const int before = UnclaimedAwardCount;
  CheckDrawRewardCount();
  if (UnclaimedAwardCount == before) onChanged.Raise();  // else it has been told
}

// --- Levels ---

int GoldenPassModule::BpScore() { return GameManager::PlayerData().GoldenPassScore(); }

int GoldenPassModule::GetCurLevel(int score) const {
  int reached = kDefaultLevel;
  for (const GoldenPassRewardLevel& level : levels_)
    if (score >= level.needPoints) reached = level.index;
  return reached;
}

int GoldenPassModule::GetCruLevelScore() const {
  const GoldenPassRewardLevel* level = GetPassConfigDataByIndex(GetCurLevel());
  // The points beyond what the current level took: 120 with a level at 100 gives 20. A default
  // level without a row gives 0, and one that needs more than the score doesn't go negative.
  return level ? std::max(BpScore() - level->needPoints, 0) : 0;
}

const GoldenPassRewardLevel* GoldenPassModule::GetPassConfigDataByIndex(int index) const {
  return FindRow(levels_, &GoldenPassRewardLevel::index, index);
}

void GoldenPassModule::GetRewardViewDic() {
  const LocalDataModule& local = GameManager::LocalDataModule();
  // The stored level belongs to another season and says nothing about this one, so the present
  // level is taken as seen and saved.
  if (local.GetUserIntLocalData(kSeenSeason) != seasonId_) return SetRewardViewDic();
  seenLevel_ = local.GetUserIntLocalData(kSeenLevel);
}

void GoldenPassModule::SetRewardViewDic() {
  seenLevel_ = GetCurLevel();
  // Season and level are stored together, as GetRewardViewDic trusts the level only if the season
  // matches.
  GameManager::LocalDataModule().SetUserIntLocalData(kSeenSeason, seasonId_);
  GameManager::LocalDataModule().SetUserIntLocalData(kSeenLevel, seenLevel_);
}

// --- Rewards ---

bool GoldenPassModule::CanClaim(PassTrack track, const GoldenPassRewardLevel& level) const {
  // Needs enough points, a purchase for the paid track, something to receive and no earlier claim.
  return BpScore() >= level.needPoints && (track == PassTrack::Free || isBuy) &&
         !level.Rewards(track).empty() && !IsClaimed(track, level.index);
}

int GoldenPassModule::GetDrawNewReward() const {
  // Takes the first level in order on which either track has a waiting reward. 0 means that there
  // is none.
  for (const GoldenPassRewardLevel& level : levels_)
    if (CanClaim(PassTrack::Free, level) || CanClaim(PassTrack::Pay, level)) return level.index;
  return 0;
}

void GoldenPassModule::CheckDrawRewardCount() {
  // While the pass is locked, the count stays as it was and nothing is raised here.
  if (!GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::GoldenPassModule)) return;
  int count = 0;
  for (const GoldenPassRewardLevel& level : levels_)
    for (const PassTrack track : kTracks) count += CanClaim(track, level);
  if (std::exchange(UnclaimedAwardCount, count) != count) onChanged.Raise();
}

bool GoldenPassModule::IsChoice(PassTrack track, const GoldenPassRewardLevel& level) {
  return std::ranges::any_of(level.Rewards(track), [](const ItemConf& reward) {
    return TypeOfItem(reward.id) == ItemType::OptionalChestType;
  });
}

void GoldenPassModule::Claim(PassTrack track, int index, Object* from) {
  const GoldenPassRewardLevel* level = GetPassConfigDataByIndex(index);
  if (!level || !CanClaim(track, *level)) return;
  std::vector<ItemConf> shown;
  for (const ItemConf& reward : level->Rewards(track)) {
    const ItemType type = TypeOfItem(reward.id);
    // Leaves before anything is shown, marked or sent. The level remains claimable until the
    // player has picked, and closing the choice costs nothing.
    if (type == ItemType::OptionalChestType) return GetBpOptionalChest(track, index, reward.id);
    // Buffs and treasure chests aren't added to the goods that are shown flying in.
    if (type != ItemType::Buff && type != ItemType::TreasureChest) shown.push_back(reward);
  }
  // Only shown: the server decides where goods are stored, and its totals follow.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = shown, .addData = AddData::Later, .startObject = from});
  GetBPReward(track, index);
}

void GoldenPassModule::GetBPReward(PassTrack track, int index, const std::vector<int>& selectIndex) {
  // The insertion fails if the level was claimed already, so a double tap sends one request. The
  // mark is made before the answer and stops CanClaim from offering it again.
  if (!claims_[size_t(track)].insert(index).second) return;
  ws::GetBPRewardReq request({.bprewardtype = int(track), .bprewardid = index});
  // Empty for a plain reward; for a chest, the positions of the picked offers.
  request.mutable_selectindex()->Add(selectIndex.begin(), selectIndex.end());
  WebsocketClient::SendEvent("bp.reward.get", request);
  Changed();
}

void GoldenPassModule::GetBpOptionalChest(PassTrack track, int index, int chestId) {
  const OptionalChest* chest = FindChest(chestId);
  // Nothing has been marked at this point, so the level stays claimable.
  if (!chest) return LogWarning("there is no optional chest {}", chestId);

  BuffRewardSelectDialogContext choice{.SelectCount = chest->selectCount};
  // Buildings that already have the additional slot are shown but can't be picked again.
  const std::vector<int> widened = GetBuffProductBuildIds();
  for (ItemConf offer : chest->rewards) {
    // A slot is offered as the building that gets it.
    if (TypeOfItem(offer.id) == ItemType::BpBuffType) {
      const BuffList* buff = BuffModule::GetBuffList(offer.id);
      // The first target stands for the buff. Without a row or a target the id becomes 0.
      offer = {buff && !buff->targetIds.empty() ? buff->targetIds.front() : 0, 1};
    }
    // A building is worth offering only when at least one of it is completed.
    const bool isMissing =
        TypeOfItem(offer.id) == ItemType::Build &&
        GameManager::UserResourceManager().GetBuildCompleteBuildNum(offer.id, BuildState::BuildComplete) < 1;
    if (isMissing || std::ranges::count(widened, offer.id) > 0)
      choice.UnSelectedIndex.insert(int(choice.ItemConfs.size()));
    choice.ItemConfs.push_back(WorthAt(GameManager::PlayerData().Level(), offer));
  }
  // Keeps the index and not the level itself, because a push may rebuild levels_ while the dialog
  // is open.
  choice.SelectAction = [this, track, index](const std::vector<int>& picked) {
    GetBPReward(track, index, picked);
  };
  UI::Show<BuffRewardSelectDialog>(std::move(choice));
}

void GoldenPassModule::ShowRewardDialog(int rewardIndex) {
  UI::Show<GoldenPassDialog>({GoldenPassType::Reward, rewardIndex});
}

GoldenPassModule::ShopRewards GoldenPassModule::GetShopGoldenPassDialogRewardList() const {
  ShopRewards rewards;
  for (const GoldenPassRewardLevel& level : levels_) {
    if (level.paidRewardList.empty()) continue;
    // Only the first paid reward of a level represents it in the shop, and the sets drop repeated
    // ids.
    const int id = level.paidRewardList.front().id;
    const ItemType type = TypeOfItem(id);
    if (type == ItemType::Build) rewards.buildings.insert(id);
    if (type == ItemType::Currency || type == ItemType::Product) rewards.goods.insert(id);
  }
  return rewards;
}

int GoldenPassModule::FindBoxCount() const {
  // Boxes come after the last level of a bought pass. The test for a positive price also guards
  // the division below.
  const bool isOpen = isBuy && GetBpFindBoxScore() > 0 && GetCurLevel() >= GetCurPassMaxLevel();
  // Only whole boxes count: 250 points past the last level at 100 a box make 2.
  return isOpen ? GetCruLevelScore() / GetBpFindBoxScore() : 0;
}

void GoldenPassModule::GetBpChestOpen() {
  if (FindBoxCount() > 0) WebsocketClient::SendEvent("bp.chest.open", ws::BpChestOpenReq());
}

// --- Tasks ---

const ws::TaskCommonInfo* GoldenPassModule::FindTask(int taskId) const {
  // The daily tasks are searched first and win if both lists had the same id.
  for (const Tasks* tasks : {&dailyTaskInfos, &challengeTaskInfos})
    if (tasks->contains(taskId)) return &tasks->at(taskId);
  return nullptr;
}

bool GoldenPassModule::CanClaim(const ws::TaskCommonInfo& task) {
  constexpr int kComing = 3;  // as the server marks a task that isn't open yet
  // Only the first condition is compared, and the test for emptiness has to come before it is
  // read.
  return task.modeltype() != kComing && !IsClaimed(task) && !task.taskcondinfo().empty() &&
         task.taskcondinfo(0).condprogress() >= task.taskcondinfo(0).condneednum();
}

int GoldenPassModule::CompleteTaskCount() const {
  const auto waits = [](const auto& task) { return CanClaim(task.second); };
  return int(std::ranges::count_if(dailyTaskInfos, waits) + std::ranges::count_if(challengeTaskInfos, waits));
}

void GoldenPassModule::ClaimTask(int taskId, Object* from) {
  // An id that isn't among the daily tasks falls through to the challenges, and the next line then
  // rejects it if it is unknown there too.
  Tasks& tasks = dailyTaskInfos.contains(taskId) ? dailyTaskInfos : challengeTaskInfos;
  if (!tasks.contains(taskId) || !CanClaim(tasks.at(taskId))) return;
  ws::TaskCommonInfo& task = tasks.at(taskId);
  // Marked as received before the request goes out, without waiting for the answer.
  task.mutable_taskinfo()->set_medaltaskstatus(ws::Status_AlGet);
  const ws::GetBPScoreReq request({.bptasktype = task.modeltype(), .bptaskid = taskId});
  // Only the first reward is read as points. A task without rewards adds 0.
  const int points = task.taskrewardlist().empty() ? 0 : task.taskrewardlist(0).itemnum();
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kGoldenPassScoreKey, points}}, .startObject = from});
  WebsocketClient::SendEvent("bp.score.get", request);
  Changed();
}

int64_t GoldenPassModule::ReleaseTime(const ws::BpChallengeTaskConfig& task) const {
  // The release time counts days from the start of the season. The product is formed in 64 bits so
  // that it can't overflow an int.
  return season_.starttime() + int64_t{task.releasetime()} * DateUtil::OneDateTime;
}

std::vector<ws::BpChallengeTaskConfig> GoldenPassModule::GetUnChallengeTaskInfos() const {
  // Groups the tasks by the moment of their release, in ascending order, so that the next group
  // can be searched for directly.
  std::map<int64_t, std::vector<ws::BpChallengeTaskConfig>> releases;
  for (const ws::BpChallengeTaskConfig& task : season_.detail().challengetask())
    releases[ReleaseTime(task)].push_back(task);
  // Finds the first release strictly after now. With releases at 100 and 200, at 100 the group of
  // 200 is returned, as the first is already out.
  const auto next = releases.upper_bound(DateUtil::NewDate());
  return next == releases.end() ? std::vector<ws::BpChallengeTaskConfig>() : next->second;
}

// --- Buffs ---

std::map<int, int> GoldenPassModule::GetBuffLevelConfig(int buffId) const {
  std::map<int, int> values;
  for (const GoldenPassRewardLevel& level : levels_)
    for (const ItemConf& reward : level.paidRewardList)
      if (const int value = BuffValueIn(reward, buffId)) values[level.index] = value;
  return values;
}

std::string GoldenPassModule::BuffAmount(int buffId, int value) {
  constexpr BuffType kCounted[] = {BuffType::FriendSendGiftCount, BuffType::ProductSlotCount,
                                   BuffType::OrderHelpCount};
  // Counted buffs read as "+2", the others as "2%".
  return std::ranges::count(kCounted, BuffType(buffId)) > 0 ? fmt::format("+{}", value)
                                                            : fmt::format("{}%", value);
}

std::vector<int> GoldenPassModule::GetShownBuffs() const {
  std::vector<int> buffs;
  for (const BuffConfData& buff : GameManager::ConfigModule().newConfigTable.itemConfigData->buffShowConfig)
    if (GetBuffUnLockLevel(buff.id) != 0) buffs.push_back(buff.id);
  std::ranges::stable_sort(buffs, {}, [this](int id) { return GetBuffUnLockLevel(id); });
  return buffs;
}

int GoldenPassModule::GetNextLevelBuffValue(int buffId) const {
  int next = INT32_MAX;
  for (const auto& [index, value] : GetBuffLevelConfig(buffId))
    if (value > GetBuffValue(buffId)) next = std::min(next, value);
  return next;
}

int GoldenPassModule::GetBuffMaxValue(int buffId) const {
  int most = 0;
  for (const auto& [index, value] : GetBuffLevelConfig(buffId)) most = std::max(most, value);
  return most;
}

std::vector<int> GoldenPassModule::GetBuffProductBuildIds() const {
  // The entry is looked up by the buff type as its id. Until the server has sent it, no building
  // has an additional slot.
  const auto slots = buffs_.find(int(BuffType::ProductSlotCount));
  if (slots == buffs_.end()) return {};
  return {slots->second.bufftargets().begin(), slots->second.bufftargets().end()};
}

int GoldenPassModule::GetBuffUnLockLevel(int buffId) const {
  const std::map<int, int> values = GetBuffLevelConfig(buffId);
  // The map is sorted by level, so its first key is the lowest that grants the buff. 0 means that
  // none does.
  return values.empty() ? 0 : values.begin()->first;
}

int GoldenPassModule::GetCanDrawBpIndex(int buffId) const {
  for (const auto& [index, value] : GetBuffLevelConfig(buffId))
    if (index <= GetCurLevel() && !IsClaimed(PassTrack::Pay, index)) return index;
  return 0;
}

int GoldenPassModule::GetBuffBtnJumpIndex(int buffId) const {
  // A reward that waits goes first, then the first level with a higher value than now. If levels 5
  // and 12 give 10 and 20, a player with 10 is led to 12.
  if (const int waiting = GetCanDrawBpIndex(buffId)) return waiting;
  const std::map<int, int> values = GetBuffLevelConfig(buffId);
  for (const auto& [index, value] : values)
    if (value > GetBuffValue(buffId)) return index;
  // Nothing higher is left, so the last level with the buff is shown. With a single such level, or
  // none, 0 means no jump.
  return values.size() > 1 ? values.rbegin()->first : 0;
}

void GoldenPassModule::SetBpGoldenName(Text& name, int64_t goldenUntil) const {
  constexpr Color kTop{1, 0.98f, 0.396f, 1}, kBottom{1, 0.824f, 0.353f, 1},
      kShadow{0.514f, 0.235f, 0.106f, 1};
  constexpr float kOutline = 3;
  // The name is still golden in the very second at which the time ends.
  if (goldenUntil >= DateUtil::NewDate()) {
    // Reuses a gradient that is already there, so the method can be called repeatedly on the same
    // text.
    Gradient& gold = *name.object->GetOrAdd<Gradient>();
    gold.gradientTop = kTop;
    gold.gradientBottom = kBottom;
    name.outlineColor = kShadow;
    name.outline = kOutline;
  } else if (Gradient* gold = name.object->Get<Gradient>()) {
    gold->gradientTop = gold->gradientBottom = name.color;
    name.outline = 0;
  }
}

}  // namespace game
