/*
 * Holds what the client knows of the clan league and reacts to it. Rank replies are copied into
 * leagueData_, then an event tells the views, and the reward lookups read the room level from
 * there. Init hooks up two more paths: progress changes lead to the chest celebration, and the
 * build timer's updates keep the bubble over the hall. The bubble's state is a stored note per
 * player, written when a season's start or end is first noticed and again when the dialog opens.
 */
#include "game/events/GuildLeagueModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/core/Known.h"
#include "engine/core/SettingsStore.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/LeagueConfig.h"
#include "game/events/ProgDataModule.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/guild/GuildModule.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ClanLeague.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

constexpr const char* kLocalDataKey = "GuildLeagueLocalData";

const ws::GameConfig& Settings() { return Run::Get<GameManager>().GameConfigResp().gameconfig(); }
// Another member has filled a chest just now: a banner with their face says so.
bool IsChestNews() {
  constexpr int64_t kMoment = 10;  // seconds
  // An entry created at 100 counts up to 109 and no longer at 110.
  const auto news =
      GameManager::SocialRecordModule().GetSocialNotifyInfoByType(SocialNotifyType::FilledClanChest);
  return std::ranges::any_of(
      news, [](const auto& entry) { return DateUtil::NewDate() < entry.createtime() + kMoment; });
}
int MyId() { return int(UserNumber(Run::Get<GameManager>().MyUserId())); }

}  // namespace

void GuildLeagueModule::Init() {
  subscriptions_ += GameManager::BuildTimeManager().UpdateAction.Subscribe([this] { ModuleCountTime(); });
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { CelebrateChest(); });
}

void GuildLeagueModule::CelebrateChest() {
  const ProgDataItem& track = ProgressTracks().GetProgDataItem(ProgKey::guildLeague);
  // A chest already claimed still counts as full, so claiming one doesn't change the number.
  const auto full = std::ranges::count_if(
      track.status, [](const auto& chest) { return chest.second != ProgState::UnClaimable; });
  // The new count is stored whatever follows. After a change of season or clan it merely becomes
  // the baseline, so chests that were full before aren't celebrated. On the same track, going from
  // 2 to 3 is announced once, and so is a jump from 1 to 3.
  const Chests before = std::exchange(chests_, {track.sid, GuildModule::GroupID(), int(full)});
  const bool isSameTrack = before.season == chests_.season && before.clan == chests_.clan;
  if (GuildModule::IsInClan() && isSameTrack && before.full < chests_.full)
    Celebration::Announce({.text = IsChestNews() ? Phrase() : LanguageHelper::Text("league_clan_chest_full"),
                           .picture = "chest",
                           .size = Celebration::Size::Medium});
}

void GuildLeagueModule::AcceptGetGuildLeagueRankResp(const ws::GetGuildLeagueRankResp& message) {
  using enum LeagueMatchRangeType;
  // Each entry replaces its range as a whole, so a repeated reply doesn't pile up ranks. Other
  // rank types are skipped before the number is cast to the enum.
  for (const ws::GuildLeagueInfo& info : message.rankinfolist()) {
    if (info.ranktype() != int(RoomLeague) && info.ranktype() != int(GlobalLeague)) continue;
    leagueData_.GetSeasonData(LeagueMatchRangeType(info.ranktype())) = {
        {info.ranklist().begin(), info.ranklist().end()}, ToItemConfs(info.rewards()), info.selfrankinfo()};
    // Room level, end time and rest come from the room's entry alone; a global entry leaves them
    // as they were.
    if (info.ranktype() != int(RoomLeague)) continue;
    leagueData_.RoomLevel = info.roomlevel();
    leagueData_.EndTimeStamps = info.seasonendtime();
    leagueData_.IsResting = Known(info.leaguestatus(), GuildLeagueMatchState::RecessPeriod) ==
                            GuildLeagueMatchState::RecessPeriod;
  }
  Publish(RefreshLeagueMatch{LeagueMatchType::LaborUnion});
}

void GuildLeagueModule::AcceptGetGuildLeagueHistoryResp(const ws::GetGuildLeagueHistoryResp& message) {
  Publish(RefreshGuildLeagueHistoryDialogEvent{
      {message.roomlevelranks().begin(), message.roomlevelranks().end()}});
}

void GuildLeagueModule::SendGetGuildLeagueRankReq() {
  WebsocketClient::SendEvent("guild.league.info", ws::GetGuildLeagueReq());
}
void GuildLeagueModule::SendGetGuildLeagueHistoryReq() {
  WebsocketClient::SendEvent("guild.league.history", ws::GetGuildLeagueHistoryReq());
}

std::vector<ItemConf> GuildLeagueModule::GetRewardListByRank(LeagueMatchRangeType range, int rank) const {
  for (const GuildLeagueConfData& row :
       GameManager::ConfigModule().newConfigTable.leagueConfig->guildRankRwd) {
    // Room rewards depend on the room's level, global ones don't. At RoomLevel 2, rank 3 in the
    // room needs a row with rank 3 and level 2. The first match wins, and without one the list is
    // empty.
    if (row.rank == rank && row.rankType == int(range) &&
        (range == LeagueMatchRangeType::GlobalLeague || row.level == leagueData_.RoomLevel))
      return WorthAt(GameManager::PlayerData().Level(), row.rewardList);
  }
  return {};
}

std::vector<ItemConf> GuildLeagueModule::GetAllRewardListByRank(int roomRank, int globalRank) const {
  // Room rewards come first and the global ones follow; an item found in both stays as two
  // entries.
  std::vector<ItemConf> all = GetRewardListByRank(LeagueMatchRangeType::RoomLeague, roomRank);
  std::ranges::copy(GetRewardListByRank(LeagueMatchRangeType::GlobalLeague, globalRank),
                    std::back_inserter(all));
  return all;
}

bool GuildLeagueModule::IsScoring() {
  const int64_t now = DateUtil::NewDate();
  // The start belongs to the season and the end doesn't. With both times at 0 nothing scores.
  return GuildModule::IsInClan() && Settings().guildstarttime() <= now && now < Settings().guildendtime();
}

// The server can lower the limit but not raise it above 5: 3 stays 3, 7 becomes 5.
int GuildLeagueModule::MaxRoomLevel() { return std::min(Settings().guildmaxroomlevel(), 5); }

Phrase GuildLeagueModule::GetGuildLeagueRoomName(int roomLevel) {
  return roomLevel < 1 ? Phrase("--") : LanguageHelper::Text(fmt::format("GuildLeagueRoom{}", roomLevel));
}
std::string GuildLeagueModule::GetGuildLeagueRoomLevelIcon(int roomLevel) {
  return fmt::format("GuildLeague_{}", std::max(roomLevel, 1));
}

void GuildLeagueModule::ShowGuildLeagueMatchDialog() {
  LeagueEntranceDialog::ShowDialog(LeagueMatchType::LaborUnion);
  // ModuleCountTime only ever puts the bubble up, so it has to be taken down here. The note below
  // is needed as well, or the next check would bring it back.
  if (const Construction* hall = Run::Get<BuildDataManager>().GetConstruction(guildLeagueBuildUid))
    GameManager::BubbleModule().Remove<BubbleGuildLeagueTip>(*hall->object);
  SetGuildLeagueBubbleTipRead();
}

// --- The bubble ---

// Each frame; what it looks at only changes with the seconds.
void GuildLeagueModule::ModuleCountTime() {
  const int64_t now = DateUtil::NewDate();
  // The exchange comes first so that the time is stored on each call, and the costlier check runs
  // once per new second.
  if (std::exchange(checkedAt_, now) == now || !CheckGuildLeagueBubbleTipShow()) return;
  const Construction* hall = Run::Get<BuildDataManager>().GetConstruction(guildLeagueBuildUid);
  // If the hall isn't there yet, the note still says shown, and a later second puts the bubble up.
  if (hall) GameManager::BubbleModule().Keep<BubbleGuildLeagueTip>(*hall->object, true);
}

bool GuildLeagueModule::CheckGuildLeagueBubbleTipShow() {
  const int64_t start = Settings().guildstarttime(), end = Settings().guildendtime();
  // Returning here also leaves the stored notes unread, and until they are read
  // SetGuildLeagueBubbleTipRead does nothing.
  if (start == 0 || end == 0 || MyId() == 0 || !GuildModule::IsInClan()) return false;
  if (!localData_) {
    localData_.emplace();
    const std::string stored = Run::Get<SettingsStore>().GetString(kLocalDataKey);
    // When FromJson returns anything but an empty result, whatever it has filled in is dropped and
    // all notes start afresh.
    if (!stored.empty() && !FromJson(stored, *localData_, kLocalDataKey).empty()) *localData_ = {};
  }
  const int64_t now = DateUtil::NewDate();
  // A player without a note gets one with time 0, so a season already running counts as new to
  // them.
  GuildLeagueLocalData::Tip& tip = localData_->GuildTipData[MyId()];
  if (tip.Item1 > now + DateUtil::OneHour) tip = {};  // kept while a clock was ahead
  // Take a season from 1000 to 2000. A note from 500 is older than the start, so at 1000 the
  // bubble appears and the note becomes 1000. Read at 1200, it stays away until 2001, when 1200 is
  // older than the end. If neither holds, the last saved state stands.
  const bool hasBegun = start <= now && tip.Item1 < start, hasEnded = end < now && tip.Item1 < end;
  if (!hasBegun && !hasEnded) return tip.Item2;
  SaveTip(true);
  return true;
}

void GuildLeagueModule::SetGuildLeagueBubbleTipRead() {
  // SaveTip dereferences localData_, so it must have been loaded by the check above.
  if (localData_ && MyId() != 0) SaveTip(false);
}

void GuildLeagueModule::SaveTip(bool isShown) {
  // The time is renewed on reading too, which marks the start or end just seen as dealt with. The
  // whole map is written, so other players' notes on this device survive.
  localData_->GuildTipData[MyId()] = {DateUtil::NewDate(), isShown};
  Run::Get<SettingsStore>().SetString(kLocalDataKey, ToJson(*localData_));
}

}  // namespace game
