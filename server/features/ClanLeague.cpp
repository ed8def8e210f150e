// The league of the clans. A season begins with a day of rest, and then they compete for six days.
#include "game/rules/ClanLeague.h"
#include "game/config/records/ConfigRows.h"
#include "game/config/records/LeagueConfig.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/LeagueBoard.h"
#include "server/features/Leagues.h"
#include "server/features/Presence.h"
#include "server/features/Rewards.h"
#include "server/features/Tracks.h"
#include "server/neighbours/Strangers.h"
#include "server/social/Groups.h"

namespace server {
namespace {

using Result = Leagues::Result;
using enum game::GuildLeagueMatchState;

constexpr int64_t kRest = kDay;
constexpr Cycle kClanSeasons{7 * kDay, kEpoch - kRest};  // Sundays are for resting
constexpr int kRivals = 120, kPromotedClans = 5;
constexpr int kPart = 8;  // so many simulated members bring as much as one player who wins

// What those members have scored who really play; the world's, by clan.
struct ClanStanding {
  struct Final {
    int season = 0, room = 0, score = 0, roomRank = 0, globalRank = 0, level = 0, players = 0;
    FIELDS(season, room, score, roomRank, globalRank, level, players)
  };
  int season = 0, room = 1, score = 0;
  std::vector<Final> finals;   // one a season, so years are a short list
  int level = 0, players = 0;  // see Measure; stored once somebody has scored
  FIELDS(season, room, score, finals, level, players)
};
// A member's part of it.
struct ClanShare {
  int season = 0, clan = 0, points = 0;
  FIELDS(season, clan, points)
};
// What the clan had when a member joined: the chests that others have filled by then aren't theirs.
struct ClanEntry {
  int season = 0, clan = 0, score = 0;
  FIELDS(season, clan, score)

  bool IsInto(int thatClan, int inSeason) const { return clan == thatClan && season == inSeason; }
};

auto Clans(Realm& realm) { return realm.World().RowsOf<ClanStanding>(); }

int RivalClan(int number, int season) { return kFirstStrangeClan + (number + season * 13) % kStrangeClans; }

double ElapsedOfClanSeason(int season, Moment time = Now()) {
  const int64_t start = kClanSeasons.Start(season) + kRest;
  return std::clamp(double(time - start) / double(kClanSeasons.End(season) - start), 0., 1.);
}

// Neighbours play for their clans too: so much that one has brought. Some are busy, others look in now and
// then. Who stays long each day brings more, so that clans differ; all do as much as suits one of that level.
// Those who have joined a player's clan begin there with nothing.
int SimulatedShare(const Group& clan, int neighbour, int season, int level, double elapsed) {
  constexpr double kUsualStay = 3 * kHour;
  const double zeal = Dice("clan league", neighbour, season).Range(10, 101) / 100. *
                      FindNeighbour(neighbour)->stays / kUsualStay;
  const auto* member = game::FindRow(clan.members, &Group::Member::id, neighbour);
  const bool hasJoined = member && !FindNeighbour(clan.founder);
  const double played = elapsed - (hasJoined ? ElapsedOfClanSeason(season, member->joined) : 0);
  return int(BestRival(kClanLeague, level) / kPart * zeal * zeal * std::max(0., played));
}

int ScoreOf(Realm& realm, int clan, const ClanStanding& standing, double elapsed) {
  const std::optional<Group> group = FindGroup(realm, clan);
  int score = standing.score;
  for (const int id : group ? group->MemberIds() : std::vector<int>())
    if (FindNeighbour(id)) score += SimulatedShare(*group, id, standing.season, standing.level, elapsed);
  return score;
}

// The highest level in the clan and how many play, among those who have been there since the season before
// began. Rivals are as strong and chests as far apart, whoever scores first, and stay so for the whole
// season.
void Measure(Realm& realm, int clan, ClanStanding& standing) {
  const std::optional<Group> group = FindGroup(realm, clan);
  for (const int id : group ? group->MemberIds() : std::vector<int>())
    if (realm.HasPlayer(id) &&
        WhenLastSeen(realm.GetPlayer(id)) >= kClanSeasons.Start(kClanSeasons.Current() - 1)) {
      standing.level = std::max(standing.level, CountItem(realm.GetPlayer(id), game::kLevelKey));
      ++standing.players;
    }
}

// Rivals score as a clan of the same size would: two friends meet others who are as few, also while one of
// them is yet to join. One that is founded late meets clans that come no further than it can in the days that
// are left, and with what its members have in their barns: that is worth a day.
int BestRivalOf(Realm& realm, int clan, const ClanStanding& standing) {
  constexpr double kPlayed = 6, kWithBarns = kPlayed + 1;  // days
  constexpr int kFewest = 2 * kPart;
  int parts = standing.players * kPart;
  const std::optional<Group> group = FindGroup(realm, clan);
  for (const int id : group ? group->MemberIds() : std::vector<int>()) parts += FindNeighbour(id) != nullptr;
  const double missed =
      group ? ElapsedOfClanSeason(standing.season, kDays.Start(kDays.At(group->founded))) : 0;
  return int(BestRival(kClanLeague, standing.level) * std::max(kFewest, parts) / kPart *
             (1 - missed * kPlayed / kWithBarns));
}

// What the clan had in that season, also when somebody has looked after its end. Nothing if it didn't play.
std::optional<ClanStanding> ClanStandingIn(int season, const ClanStanding& clan) {
  if (clan.season == season) return clan;
  const auto* final = game::FindRow(clan.finals, &ClanStanding::Final::season, season);
  return final ? std::optional(
                     ClanStanding{season, final->room, final->score, {}, final->level, final->players})
               : std::nullopt;
}

// Ranks the clans that really play, and made-up rivals beside them.
Standings RankClans(Realm& realm, int clan, const ClanStanding& own, RankType type) {
  const double elapsed = ElapsedOfClanSeason(own.season);
  const auto players = [&] {
    std::vector<Contender> clans;
    for (const auto& [id, row] : Clans(realm).Read()) {
      std::optional<ClanStanding> other = ClanStandingIn(own.season, row);
      if (!other || (type == kRoomRank && other->room != own.room)) continue;
      if (other->level == 0) Measure(realm, int(id), *other);
      if (const int score = ScoreOf(realm, int(id), *other, elapsed); score > 0)
        clans.push_back({int(id), score});
    }
    return clans;
  };
  return RankLeague(realm,
                    {.league = "clans",
                     .season = own.season,
                     .rivals = kRivals,
                     .best = BestRivalOf(realm, clan, own),
                     .whois = RivalClan},
                    type == kRoomRank ? own.room : 0, elapsed, players,
                    {clan, ScoreOf(realm, clan, own, elapsed)});
}

// The clan as it stands in this season. The first one to look after an earlier season closes that.
ClanStanding StandingOf(Realm& realm, int clan) {
  const int current = kClanSeasons.Current();
  ClanStanding standing = Clans(realm).Find(clan).value_or(ClanStanding{current});
  if (standing.season > current) standing.season = current;  // the clock was ahead for a while
  if (standing.season < current) {
    if (standing.score > 0) {
      const int rank = RankClans(realm, clan, standing, kRoomRank).rank;
      standing.finals.push_back({standing.season, standing.room, standing.score, rank,
                                 RankClans(realm, clan, standing, kGlobalRank).rank, standing.level,
                                 standing.players});
      if (rank <= kPromotedClans) standing.room = std::min(standing.room + 1, kRooms);
    }
    standing.season = current;
    standing.score = standing.level = standing.players = 0;
    Clans(realm).Put(clan, standing);
  }
  if (standing.level == 0) Measure(realm, clan, standing);
  return standing;
}

// Who is in none sees clans of their own strength.
ClanStanding StandingOfClanOf(Player& player) {
  const int clan = player.Get<Profile>().clan;
  ClanStanding standing = clan != 0 ? StandingOf(player.realm, clan) : ClanStanding{kClanSeasons.Current()};
  if (standing.level == 0) standing.level = CountItem(player, game::kLevelKey);
  return standing;
}

std::vector<ItemConf> RewardsOfClan(const ClanStanding::Final& final) {
  std::vector<ItemConf> rewards;
  for (const game::GuildLeagueConfData& row : Data().leagues.guildRankRwd) {
    const bool isEarned = row.rankType == kRoomRank ? row.level == final.room && row.rank == final.roomRank
                                                    : row.rank == final.globalRank;
    if (isEarned) rewards.insert(rewards.end(), row.rewardList.begin(), row.rewardList.end());
  }
  return rewards;
}

// A player who has helped, and is still a member, shares in what the clan has won.
void CloseShare(Player& player) {
  if (player.Get<ClanShare>().season > kClanSeasons.Current())
    player.Edit<ClanShare>().season = kClanSeasons.Current();
  const ClanShare share = player.Get<ClanShare>();
  if (share.points == 0 || share.season == kClanSeasons.Current()) return;
  player.Edit<ClanShare>() = {};
  if (player.Get<Profile>().clan != share.clan) return;
  const std::vector<ClanStanding::Final> finals = StandingOf(player.realm, share.clan).finals;
  const auto* final = game::FindRow(finals, &ClanStanding::Final::season, share.season);
  if (!final) return;
  Leagues::Result result{kClanLeague,     final->season,     final->room,          final->score,
                         final->roomRank, final->globalRank, RewardsOfClan(*final)};
  result.level = final->level;
  result.players = final->players;
  if (!result.rewards.empty()) AddResult(player, std::move(result));
}

void DescribeClan(Realm& realm, const Contender& clan, int rank, ws::GuildLeagueRankInfo& info) {
  info.set_score(clan.score);
  info.set_rank(rank);
  ws::GuildInfo& card = *info.mutable_guildinfo();
  card.set_guildid(std::to_string(clan.id));
  if (const std::optional<Group> group = FindGroup(realm, clan.id)) {
    card.set_guildname(group->name);
    card.set_faceurl(group->emblem);
    card.set_membercount(int(group->members.size()));
  }
}

// While the rewards of an ended season wait, that one is reported.
void ShowClanLeague(Player& player, const ws::GetGuildLeagueReq&, ws::GetGuildLeagueRankResp& reply) {
  CloseShare(player);
  const int clan = player.Get<Profile>().clan;
  ClanStanding standing = StandingOfClanOf(player);
  if (clan != 0)
    TellTrack(player, kClanChests);  // neighbours have scored since, and it stands beside their rank
  const Result* result = player.Get<Leagues>().Waiting(kClanLeague);
  game::GuildLeagueMatchState state = RaceInProgress;
  int64_t until = kClanSeasons.End(standing.season);
  if (const int64_t start = kClanSeasons.Start(standing.season) + kRest; Now() < start)
    state = RecessPeriod, until = start;
  else if (result)
    state = RecessPeriod, until = kClanSeasons.End(result->season);
  if (result) {
    standing.season = result->season;
    standing.room = result->room;
    standing.score = result->score;
    standing.level = result->level;
    standing.players = result->players;
  }
  for (const RankType type : {kRoomRank, kGlobalRank}) {
    ws::GuildLeagueInfo& info = *reply.add_rankinfolist();
    info.set_ranktype(type);
    info.set_roomlevel(standing.room);
    info.set_seasonendtime(until);
    info.set_leaguestatus(int(state));
    const Standings board = RankClans(player.realm, clan, standing, type);
    int rank = 0;
    for (const Contender& contender : board.top)
      if (contender.id != 0) DescribeClan(player.realm, contender, ++rank, *info.add_ranklist());
    if (clan == 0) continue;
    const int reached = !result ? board.rank : type == kRoomRank ? result->roomRank : result->globalRank;
    DescribeClan(player.realm, board.own, reached, *info.mutable_selfrankinfo());
  }
  if (!result) return;
  game::WriteItems(result->Won(), *reply.mutable_rankinfolist(0)->mutable_rewards());
}

// Of the player's own clan, unless another one is named.
void ShowHistory(Player& player, const ws::GetGuildLeagueHistoryReq& request,
                 ws::GetGuildLeagueHistoryResp& reply) {
  const int clan = request.groupid().empty() ? player.Get<Profile>().clan : PlayerId(request.groupid());
  std::map<int, std::map<int, int>> counts;  // by room and rank
  if (clan != 0)
    for (const ClanStanding::Final& final : StandingOf(player.realm, clan).finals)
      ++counts[final.room][final.roomRank];
  for (const auto& [room, ranks] : counts) {
    ws::RoomLevelRank& row = *reply.add_roomlevelranks();
    row.set_roomlevel(room);
    for (const auto& [rank, count] : ranks) {
      *row.add_rankcounts() = ws::RankCount({.rank = rank, .rankcount = count});
    }
  }
}

}  // namespace

void ScoreForClan(Player& player, int points) {
  CloseShare(player);
  const int clan = player.Get<Profile>().clan, season = kClanSeasons.Current();
  if (clan == 0 || Now() < kClanSeasons.Start(season) + kRest) return;
  ClanStanding standing = StandingOfClanOf(player);
  ClanShare& share = player.Edit<ClanShare>();
  if (share.clan != clan) share = {season, clan};
  CountUp(standing.score, points);
  Clans(player.realm).Put(clan, standing);
  CountUp(share.points, points);
  AdvanceTrack(player, kClanChests, points);
  const std::optional<Group> group = FindGroup(player.realm, clan);
  for (const int id : group ? group->MemberIds() : std::vector<int>()) {
    if (id == player.id || FindNeighbour(id)) continue;
    Player& member = player.realm.GetPlayer(id);
    if (HasFilledStage(member, kClanChests, points))
      Notify(member, player.id, game::SocialNotifyType::FilledClanChest);
    if (member.IsOnline()) TellTrack(member, kClanChests);
  }
}

void SettleWithClan(Player& player) {
  CatchUp(player);  // with a season that is over
  SendReached(player, kClanChests);
}

CommonProgress ClanProgress(Player& player, int week) {
  const ClanStanding now = StandingOfClanOf(player);
  // Where only simulated members have scored, nothing was stored.
  ClanStanding then = ClanStandingIn(week, now).value_or(ClanStanding{week});
  if (then.level == 0) then.level = now.level;
  const int clan = player.Get<Profile>().clan;
  const ClanEntry& entry = player.Get<ClanEntry>();
  return {ScoreOf(player.realm, clan, then, ElapsedOfClanSeason(week)), then.level,
          entry.IsInto(clan, week) ? entry.score : 0};
}

int ClanPointsOf(Player& viewer, int id) {
  Realm& realm = viewer.realm;
  const int season = kClanSeasons.Current();
  if (FindNeighbour(id))
    if (const auto clan = FindGroup(realm, GetPerson(realm, id).clan)) {
      // Where nobody really plays yet, they do as much as they will once the viewer has joined.
      const int level = StandingOf(realm, clan->id).level;
      return SimulatedShare(*clan, id, season, level != 0 ? level : CountItem(viewer, game::kLevelKey),
                            ElapsedOfClanSeason(season));
    }
  if (!realm.HasPlayer(id)) return 0;
  const ClanShare& share = realm.GetPlayer(id).Get<ClanShare>();
  return share.season == season ? share.points : 0;
}

// While the clans rest, it is the season that has ended.
void PlanClanLeague(ws::GameConfig& config) {
  const int season = kClanSeasons.At(ClockTime() - kRest);
  config.set_guildstarttime(kClanSeasons.Start(season) + kRest);
  config.set_guildendtime(kClanSeasons.End(season));
}

FEATURE(ClanLeague) {
  game.Answer("guild.league.info", ShowClanLeague);
  game.Answer("guild.league.history", ShowHistory);
  on.Deeds([](Player& player, DeedList deeds) {
    if (CountDeeds(deeds, {Verb::JoinedClan}) == 0) return;
    const int clan = player.Get<Profile>().clan, season = kClanSeasons.Current();
    if (!player.Get<ClanEntry>().IsInto(clan, season))
      player.Edit<ClanEntry>() = {season, clan, ClanProgress(player, season).progress};
    TellTrack(player, kClanChests);
  });
  on.NewPeriod("clan league", kClanSeasons, [](Player& player, int) { CloseShare(player); });
}

}  // namespace server
