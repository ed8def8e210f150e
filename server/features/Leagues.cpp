/*
 * Runs the weekly leagues: deeds become points, points a standing, and an ended week a result
 * whose prizes wait to be claimed. ScoreDeeds and CountLikes feed AddScore, which keeps the score
 * with the player and, through EnterLeague, in the season's list that the rankings read. Nothing
 * closes a week by itself: StandingIn does so when it meets a standing of an earlier season, so
 * code that needs the present standing must go through it. The clan league takes another way,
 * through ScoreForClan and a track with ClanProgress.
 */
#include "server/features/Leagues.h"

#include <ranges>

#include "game/config/records/ConfigRows.h"
#include "game/config/records/LeagueConfig.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Achievements.h"
#include "server/features/Features.h"
#include "server/features/LeagueBoard.h"
#include "server/features/Rewards.h"
#include "server/features/Tracks.h"
#include "server/features/Visits.h"
#include "server/neighbours/Strangers.h"

namespace server {
namespace {

using LeagueRow = game::RotationLeagueMatchConfData;
using Standing = Leagues::Standing;
using Result = Leagues::Result;

// Rotating leagues take turns by the week, the others run every week. A kGameResident league has
// no rooms, only the ranking among all.
enum Cycles { kResident = 1, kRotation, kGameResident };  // of leagues.csv
enum PrizeStatus { kPrizesWait = 1, kPrizesClaimed };

constexpr int kOrderLeague = 1, kTileLeague = 6, kPuzzleLeague = 7, kLikeLeague = 8, kExpeditionLeague = 9,
              kShipLeague = 10;
constexpr int kTileGame = 2, kPuzzleGame = 3, kPointsPerWin = 10;
constexpr int kPromoted = 10;  // so many of a room rise to the next

struct Rivalry {
  static constexpr auto kSheet = "league_rivals";
  int league = 0, best = 0, minutes = 0;
  FIELDS(league, best, minutes)
};
struct LeagueStage {
  static constexpr auto kSheet = "league_chests";
  std::string track;
  int prog = 0;
  std::vector<ItemConf> rewards;
  FIELDS(track, prog, rewards)
};
// What the world knows of who plays in a season: a list for each league and season, by player.
struct LeagueEntry {
  int room = 0, score = 0;
  FIELDS(room, score)
};

const std::vector<LeagueRow>& AllLeagues() { return Data().leagues.leagueTypeTargetItems; }
// League numbers from requests are looked up here, so an unknown one ends in a refusal.
const LeagueRow& RowOfLeague(int league) {
  if (const LeagueRow* row = game::FindRow(AllLeagues(), &LeagueRow::typeId, league)) return *row;
  throw Refusal{game::NetWorkErrorCode::ParamError, "there is no such league"};
}

// The order of the rows decides whose turn it is: with three rotating leagues, season 10 belongs
// to the second, as 10 % 3 is 1. Adding or moving such a row shifts the turns of past seasons too.
int RotatingIn(int season) {
  std::vector<int> turns;
  for (const LeagueRow& row : AllLeagues())
    if (row.cycleType == kRotation) turns.push_back(row.typeId);
  return turns.at(size_t(season) % turns.size());
}
// The clan league never counts as running here, so callers that have to treat it must do so before
// they ask.
bool Runs(const LeagueRow& row) {
  return row.typeId != kClanLeague &&
         (row.cycleType != kRotation || row.typeId == RotatingIn(kWeeks.Current()));
}

// A season that has begun goes on, also when the clock was set back to before its start.
bool GoesOn(int season) { return season == kWeeks.Current() || season == kWeeks.Current() + 1; }

// --- Who plays ---

auto EntriesOf(Realm& realm, int league, int season) {
  return realm.World().RowsOf<LeagueEntry>(fmt::format("{}/{}", league, season));
}

// The same in memory, by season and league: a ranking needs all of them.
struct SeasonsAtHand {
  static constexpr size_t kMost = 30;
  std::map<std::pair<int, int>, std::map<int, LeagueEntry>> all;
};

// Loads a season's list at the first call and answers from memory afterwards. When there are too
// many, the oldest season goes, since the key begins with the season; its rows can be read again.
// The reference holds until then.
std::map<int, LeagueEntry>& PlayersIn(Realm& realm, int league, int season) {
  auto& all = realm.Shared<SeasonsAtHand>().all;
  const std::pair key(season, league);
  if (const auto known = all.find(key); known != all.end()) return known->second;
  if (all.size() >= SeasonsAtHand::kMost) all.erase(all.begin());
  std::map<int, LeagueEntry>& players = all[key];
  for (const auto& [id, entry] : EntriesOf(realm, league, season).Read()) players[int(id)] = entry;
  return players;
}

void EnterLeague(Player& player, int league, const Standing& standing) {
  const LeagueEntry entry{standing.room, standing.score};
  // Stored list and memory must both get the entry: once a season is loaded, PlayersIn doesn't
  // read the stored rows again.
  EntriesOf(player.realm, league, standing.season).Put(player.id, entry);
  // When the request fails after all, the boards are a few points ahead until the player's next score.
  PlayersIn(player.realm, league, standing.season)[player.id] = entry;
}

// Drops the rows of an old season that no board shows. The others stay, since some players come back for
// their rewards after months: they are still ranked against these.
void KeepTheBest(Realm& realm, int league, int season) {
  // 100 places in each of 5 rooms and 100 among all make 600. A list no longer than that is left
  // as it is.
  constexpr int kKept = Standings::kListed * (kRooms + 1);
  auto list = EntriesOf(realm, league, season);
  if (list.Count() <= kKept) return;
  auto all = list.Read();
  std::ranges::stable_sort(all, std::greater(), [](const auto& row) { return row.second.score; });
  list.Clear();
  std::map<int, int> places;  // by room; 0: among all
  for (const auto& [id, entry] : all) {
    // The rows come in order of falling score, so these counters are the places of this row. It
    // stays if it is among the first 100 of its room or of all.
    const int inRoom = ++places[entry.room], inAll = ++places[0];
    if (std::min(inRoom, inAll) <= Standings::kListed) list.Put(id, entry);
  }
}

// --- Places ---

int LevelIn(Player& player, const Standing& standing) {
  // AddScore notes the level with the first points of a season, so that the rivals stay the same
  // when the player rises during the week. Until then the level is 0 here, and the present one
  // counts.
  return standing.level > 0 ? standing.level : CountItem(player, game::kLevelKey);
}

LeagueField FieldOf(Realm& realm, int league, int season, int level) {
  // Those who play at about that level.
  const auto whois = [level](int number, int season) {
    constexpr int kChoice = 17, kNear = 5;  // of so many strangers, the one who fits best
    // FindNeighbour's answer is used unchecked, so only ids that it knows may be passed in.
    const auto distance = [level](int id) { return std::abs(FindNeighbour(id)->level - level); };
    const auto& neighbours = AllNeighbours();
    if (number < std::ssize(neighbours)) {
      // With 10 neighbours, number 2 in season 3 gets the one at index 7, as 2 * 7 + 3 is 17. If
      // that one is more than kNear levels away, a stranger is chosen instead.
      const int id = neighbours[size_t(number * 7 + season) % neighbours.size()].id;
      if (distance(id) <= kNear) return id;
    }
    // Each number has its own 17 candidates: in season 1, number 2 looks at 165 to 181 and number
    // 3 goes on at 182. The remainder below wraps them round to ids that exist, and 64 bits keep
    // the products from overflowing.
    const int64_t first = int64_t{number} * kChoice + int64_t{season} * 131;
    const auto strangers = std::views::iota(first, first + kChoice) | std::views::transform([](int64_t one) {
                             return kFirstStranger + int(one % kStrangers);
                           });
    return *std::ranges::min_element(strangers, {}, distance);
  };
  return {.league = fmt::format("league {}", league),
          .season = season,
          .rivals = realm.Shared<LeagueCrowd>().rivals,
          .best = BestRival(league, level),
          .level = level,
          .whois = whois};
}

double ElapsedOfWeek(int season) {
  // A season that hasn't begun, as after the clock was set back, gives 0. One that is over gives
  // exactly 1, which RankLeague takes as final.
  return std::clamp(double(Now() - kWeeks.Start(season)) / double(kWeeks.length), 0., 1.);
}

// Ranks in the season of `own`, which needn't be the current one. The level is part of the field,
// so two players of a room may meet different rivals while the real players are the same.
Standings RankPlayers(Player& player, int league, const Standing& own, RankType type) {
  const int season = own.season, room = type == kRoomRank ? own.room : 0;
  const auto players = [&] {
    std::vector<Contender> all;
    for (const auto& [id, entry] : PlayersIn(player.realm, league, season))
      if (room == 0 || entry.room == room) all.push_back({id, entry.score});
    return all;
  };
  return RankLeague(player.realm, FieldOf(player.realm, league, season, LevelIn(player, own)), room,
                    ElapsedOfWeek(season), players, {player.id, own.score});
}

// Room prizes need the right room and rank, global ones the rank alone. Somebody first in room 3
// and twelfth among all gets both lists, one after the other, so an item may appear twice.
std::vector<ItemConf> RewardsOfPlayer(const Result& result) {
  std::vector<ItemConf> rewards;
  for (const game::LeagueMatchConfData& row : Data().leagues.personalLeagueRwd) {
    const bool isEarned = row.rankType == kRoomRank
                              ? row.level == result.room && row.rank == result.roomRank
                              : row.rankType == kGlobalRank && row.rank == result.globalRank;
    if (isEarned && std::ranges::count(row.matchTypeList, result.league) > 0)
      rewards.insert(rewards.end(), row.rewardList.begin(), row.rewardList.end());
  }
  return rewards;
}

// --- Seasons ---

void EndLeagueWeek(Player& player, const LeagueRow& row) {
  // A copy, because the entry is overwritten at the end.
  const Standing ended = player.Get<Leagues>().byLeague.at(row.typeId);
  const bool hasRooms = row.cycleType != kGameResident;
  Standing next{kWeeks.Current(), ended.room};
  // A score of 0 brings no result even where the condition is 0. Whoever falls short just starts
  // again in the same room.
  if (ended.score >= std::max(row.condition, 1)) {
    Result result{row.typeId, ended.season, ended.room, ended.score};
    result.level = LevelIn(player, ended);
    if (hasRooms) result.roomRank = RankPlayers(player, row.typeId, ended, kRoomRank).rank;
    NoteLeagueRank(player, result.roomRank);
    result.globalRank = RankPlayers(player, row.typeId, ended, kGlobalRank).rank;
    // The score is at least 1 here, so the rank is too, and the 0 of somebody who doesn't take
    // part can't pass for a promotion. From room 4 one gets to 5, from 5 no further, and nobody is
    // moved down.
    if (hasRooms && result.roomRank <= kPromoted) next.room = std::min(next.room + 1, kRooms);
    result.rewards = RewardsOfPlayer(result);
    AddResult(player, std::move(result));
  }
  player.Edit<Leagues>().byLeague[row.typeId] = next;
}

// In the season that runs now. What an earlier one has brought waits from then on.
Standing StandingIn(Player& player, const LeagueRow& row) {
  // Without an entry the answer is a fresh standing that isn't stored. It is a copy in any case:
  // whoever changes it has to write it back, as AddScore does.
  const auto& all = player.Get<Leagues>().byLeague;
  const auto own = all.find(row.typeId);
  if (own == all.end()) return {kWeeks.Current()};
  // If the current season is 100, standings of 100 and 101 go on, one of 102 or later is brought
  // back to 100, and one of 99 or earlier is ended.
  if (own->second.season > kWeeks.Current() + 1) {
    // The clock was far ahead for a while. What was scored then counts for the season that runs.
    Standing& standing = player.Edit<Leagues>().byLeague[row.typeId];
    standing.season = kWeeks.Current();
    EnterLeague(player, row.typeId, standing);
  } else if (!GoesOn(own->second.season)) {
    EndLeagueWeek(player, row);
  }
  // Looked up anew, since EndLeagueWeek has put the next season's standing in place of the old
  // one.
  return player.Get<Leagues>().byLeague.at(row.typeId);
}

// --- What the game is told ---

// Two leagues have chests besides, which open while their season runs.
constexpr std::pair<int, const char*> kChestTracks[] = {{kOrderLeague, "deliverLeague"},
                                                        {kClanLeague, kClanChests}};

bool HasPrizesWaiting(Player& player, int league) {
  const Result* result = player.Get<Leagues>().Waiting(league);
  // A result without rewards doesn't count, but the chests below may still have something. This
  // comes before the question about the clan, so a clan league's rewards show even to somebody who
  // has left.
  if (result && !result->rewards.empty()) return true;
  if (league == kClanLeague && player.Get<Profile>().clan == 0) return false;  // nobody shows them its chests
  return std::ranges::any_of(kChestTracks, [&](const auto& chests) {
    return chests.first == league && HasStageWaiting(player, chests.second);
  });
}

void TellStatus(Player& player) {
  ws::PushLeagueStatusInfo status;
  for (const LeagueRow& row : AllLeagues()) {
    ws::LeagueStatusInfo& info = *status.add_leaguestatusinfo();
    info.set_leaguetype(row.typeId);
    // Leagues that aren't running are listed too. kPrizesClaimed also stands for those where
    // nothing was ever won.
    info.set_status(HasPrizesWaiting(player, row.typeId) ? kPrizesWait : kPrizesClaimed);
  }
  player.Push("game.league.status.info", status);
}

void TellLeagues(Player& player) {
  if (!player.IsOnline()) return;
  TellStandings(player);
  TellStatus(player);
}

// --- Scores ---

void AddScore(Player& player, const LeagueRow& row, int points) {
  if (points <= 0 || CountItem(player, game::kLevelKey) < row.unlockLevel) return;
  // Has to come before the next line, for which the clan league never runs.
  if (row.typeId == kClanLeague) return ScoreForClan(player, points);
  if (!Runs(row)) return;
  // This first ends a season that is over, so that the new points don't count for the old week.
  Standing standing = StandingIn(player, row);
  // Each season somebody scores first: nothing else would come by to tidy up an old one.
  if (standing.score == 0) {
    // In season 100 the list of 97 is trimmed, while those of 98 and 99 stay whole.
    KeepTheBest(player.realm, row.typeId, standing.season - 3);
    standing.level = CountItem(player, game::kLevelKey);
  }
  CountUp(standing.score, points);
  player.Edit<Leagues>().byLeague[row.typeId] = standing;
  EnterLeague(player, row.typeId, standing);
  // The chests of this league open by the same points. The key must match the one in kChestTracks.
  if (row.typeId == kOrderLeague) AdvanceTrack(player, "deliverLeague", points);
}

// Only the first entry of leagueMatchRewards counts. Unknown goods and those without an entry are
// worth 0 and so bring no points.
int WorthOf(int item) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(item);
  return goods && !goods->leagueMatchRewards.empty() ? goods->leagueMatchRewards.front().num : 0;
}

// Harvests are counted in pieces, of which each brings several.
int64_t HarvestsOf(const Deed& deed) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(deed.what);
  const int yield = goods && !goods->collectRewards.empty() ? goods->collectRewards.front().num : 1;
  // With a yield of 3, 12 pieces are 4 harvests. 2 pieces would be none, but count as 1.
  return std::max(1, deed.count / std::max(1, yield));
}

// One deed may score in several leagues: a delivery by ship counts for the clan and the ship
// league, any other for the clan and the order league. Worth times count is reckoned in 64 bits,
// and ScoreDeeds limits the sum.
int64_t PointsOf(const LeagueRow& row, const Deed& deed) {
  const bool isAShip = deed.where == game::kHarbor;
  switch (row.typeId) {
    case kClanLeague:
      return deed.verb == Verb::Delivered ? int64_t{WorthOf(deed.what)} * deed.count : 0;
    case kOrderLeague:
      return deed.verb == Verb::Delivered && !isAShip ? int64_t{WorthOf(deed.what)} * deed.count : 0;
    case kShipLeague:
      return deed.verb == Verb::Delivered && isAShip ? int64_t{WorthOf(deed.what)} * deed.count : 0;
    case kTileLeague:
      return deed.verb == Verb::Won && deed.what == kTileGame ? kPointsPerWin * deed.count : 0;
    case kPuzzleLeague:
      return deed.verb == Verb::Won && deed.what == kPuzzleGame ? kPointsPerWin * deed.count : 0;
    case kExpeditionLeague:
      return deed.verb == Verb::Spent && deed.what == game::kIsLandPowerKey ? deed.count : 0;
    default:
      // The remaining leagues go by their targetItems. Goods worth 5 with a yield of 3 bring 20
      // points for 12 pieces, 5 for each of 4 harvests.
      return (deed.verb == Verb::Harvested || deed.verb == Verb::Collected) &&
                     std::ranges::count(row.targetItems, deed.what) > 0
                 ? WorthOf(deed.what) * HarvestsOf(deed)
                 : 0;
  }
}

void CountLikes(Player& player) {
  // `more` is below 0 when likes were lost. The new number is noted all the same, but AddScore
  // ignores such points, so the score never sinks.
  const int likes = LikesThatScore(player), more = likes - player.Get<Leagues>().likes;
  if (more == 0) return;
  player.Edit<Leagues>().likes = likes;
  AddScore(player, RowOfLeague(kLikeLeague), more);
}

void ScoreDeeds(Player& player, DeedList deeds) {
  if (FindNeighbour(player.id)) return;
  bool hasScored = CountDeeds(deeds, {Verb::JoinedClan}) > 0;  // its league shows from then on
  for (const LeagueRow& row : AllLeagues()) {
    int64_t points = 0;
    for (const Deed& deed : deeds) points += PointsOf(row, deed);
    if (points <= 0) continue;
    // The sum is cut to kMostCount before it becomes an int, which a sum in 64 bits might not fit.
    AddScore(player, row, int(std::min<int64_t>(points, game::kMostCount)));
    hasScored = true;
  }
  if (hasScored) TellStandings(player);
}

// --- Requests ---

void DescribeContender(const Person& person, const Contender& contender, int rank,
                       ws::PersonalLeagueRankInfo& info) {
  person.ToMessage(*info.mutable_userinfo());
  info.set_score(contender.score);
  info.set_rank(rank);
}

void DescribeBoard(Player& player, const LeagueRow& row, const Standing& standing, const Result* result,
                   RankType type, ws::LeagueRankInfo& info) {
  const Standings board = RankPlayers(player, row.typeId, standing, type);
  info.set_ranktype(type);
  info.set_roomlevel(standing.room);
  // The game takes one whose end lies ahead for the season that runs, and its clock may lag a little.
  const int64_t end = kWeeks.End(standing.season);
  // With the clock set back, even an ended season may have its end ahead. The start of the current
  // week is the upper limit then, and the minute less allows for the lag.
  info.set_seasonendtime(result ? std::min(end, kWeeks.Start(kWeeks.Current())) - kMinute : end);
  int rank = 0;
  for (const Contender& contender : board.top) {
    ++rank;  // also of somebody who has deleted their account since
    if (const auto person = FindPerson(player.realm, contender.id))
      DescribeContender(*person, contender, rank, *info.add_ranklist());
  }
  // For an ended season the rank noted at its end is shown, because the rewards were chosen by it.
  const int reached = !result ? board.rank : type == kRoomRank ? result->roomRank : result->globalRank;
  DescribeContender(GetPerson(player.realm, player.id), {player.id, standing.score}, reached,
                    *info.mutable_selfrankinfo());
}

// While the rewards of an ended season wait, that one is reported. In the place of the league that changes,
// it may be another one than was asked for.
void ShowLeague(Player& player, const ws::GetPersonalLeagueRankReq& request,
                ws::GetPersonalLeagueRankRespV2& reply) {
  // Before the standing is read, so that new likes are already in it.
  if (request.leaguetype() == kLikeLeague) CountLikes(player);
  const LeagueRow* row = &RowOfLeague(request.leaguetype());
  Standing standing;
  const Result* result = nullptr;
  // This may end a week and add the very result that is looked for below, so it has to come first.
  if (Runs(*row)) standing = StandingIn(player, *row);
  const Leagues& own = player.Get<Leagues>();
  for (const Result& waiting : own.results) {
    const bool takesItsPlace = row->cycleType == kRotation && waiting.league != kClanLeague &&
                               RowOfLeague(waiting.league).cycleType == kRotation;
    // The first match wins, and AddResult appends, so the oldest result is shown first. The
    // pointer leads into the player's own list, which mustn't change until the reply is written.
    if (!result && (waiting.league == row->typeId || takesItsPlace)) result = &waiting;
  }
  if (result) {
    row = &RowOfLeague(result->league);
    standing = {result->season, result->room, result->score, result->level};
  } else if (!Runs(*row)) {
    row = &RowOfLeague(row->cycleType == kRotation ? RotatingIn(kWeeks.Current()) : request.leaguetype());
    standing = StandingIn(player, *row);
  }

  reply.set_leaguetype(row->typeId);
  if (row->cycleType != kGameResident)
    DescribeBoard(player, *row, standing, result, kRoomRank, *reply.add_rankinfolist());
  ws::LeagueRankInfo& global = *reply.add_rankinfolist();
  DescribeBoard(player, *row, standing, result, kGlobalRank, global);
  if (!result) return;
  // The first board is that of the room, or the one among all where a league has no rooms. The
  // rank below is chosen in the same way.
  ws::SeasonRwd& season = *reply.mutable_rankinfolist(0)->add_seasonrwdlist();
  season.set_seasonid(result->season);
  season.set_score(result->score);
  season.set_rank(result->roomRank > 0 ? result->roomRank : result->globalRank);
  game::WriteItems(result->Won(), *season.mutable_rewards());
}

void ClaimPrizes(Player& player, const ws::GetLeagueRewardReq& request) {
  auto& results = player.Edit<Leagues>().results;
  // Takes the oldest result of that league. Once it is erased, repeating the request finds the
  // next one or is refused.
  const auto result = std::ranges::find(results, request.leaguetype(), &Result::league);
  if (result == results.end()) throw Refusal{game::NetWorkErrorCode::StateError, "no reward waits there"};
  // Copied, since erasing the result takes its prizes with it.
  const std::vector<ItemConf> prizes = result->prizes;
  results.erase(result);
  GiveRewards(player, prizes);
  TellStatus(player);
}

// --- The calendar ---

void BeginLeagueWeek(Player& player, int last) {
  if (last == 0 || FindNeighbour(player.id)) return;
  // Called for what StandingIn does, not for its answer: weeks that are over become results here,
  // before the game is told what waits. Leagues without a standing have nothing to end.
  for (const LeagueRow& row : AllLeagues())
    if (player.Get<Leagues>().byLeague.contains(row.typeId) && row.typeId != kClanLeague)
      StandingIn(player, row);
  TellLeagues(player);

  const auto tell = [&](ws::LeagueChangeType type, int league, int next) {
    player.Push("game.league.info.change",
                ws::PushLeagueInfoChange({.changetype = type, .leaguetype = league, .nextleaguetype = next}));
  };
  const int rotating = RotatingIn(kWeeks.Current());
  // This goes to everybody, whether they scored in that league or not, whereas the start below is
  // told only from the unlock level on.
  tell(ws::END, RotatingIn(kWeeks.Current() - 1), rotating);
  if (player.Get<Leagues>().Waiting(kOrderLeague)) tell(ws::END, kOrderLeague, kOrderLeague);
  if (CountItem(player, game::kLevelKey) >= RowOfLeague(rotating).unlockLevel)
    tell(ws::START, rotating, rotating);
}

void ShowOnCard(Player& owner, Player& visitor, ws::VisitUserSelfInfoResp& page) {
  // The rivals are those of the visitor's level, so that the card agrees with the board the
  // visitor sees.
  const int season = kWeeks.Current(),
            level = LevelIn(visitor, StandingIn(visitor, RowOfLeague(kOrderLeague)));
  const auto& all = owner.Get<Leagues>().byLeague;
  if (const auto own = all.find(kOrderLeague); own != all.end()) {
    page.set_leaguematchroomlevel(own->second.room);
    // The owner's week isn't ended by a visit; a score from a season that is over just shows as 0.
    page.set_leaguematchscore(GoesOn(own->second.season) ? own->second.score : 0);
  } else if (const auto rival = FindRival(owner.realm, FieldOf(owner.realm, kOrderLeague, season, level),
                                          ElapsedOfWeek(season), owner.id)) {
    page.set_leaguematchroomlevel(rival->room);
    page.set_leaguematchscore(rival->score);
  } else if (FindNeighbour(owner.id)) {
    // A neighbour who isn't among these rivals gets a room by id, such as 3 for id 12, and no
    // score.
    page.set_leaguematchroomlevel(1 + owner.id % kRooms);
  } else {
    page.set_leaguematchroomlevel(Leagues::Standing().room);  // where everybody begins
  }
}

}  // namespace

int BestRival(int league, int level) {
  const Rivalry& rivalry = NeededRow(&Rivalry::league, league);
  // With best 500, 60 minutes and 10 earned a minute, this gives 1100. Levels below the league's
  // unlock level count as that level.
  return rivalry.best +
         rivalry.minutes * game::EarnedAMinute(std::max(level, RowOfLeague(league).unlockLevel));
}

const Result* Leagues::Waiting(int league) const { return game::FindRow(results, &Result::league, league); }

// Prizes are added only where their id isn't among the rewards, so that what stands in both lists
// counts once. Rewards of 5 A and a chest with prizes of 5 A and 3 B make 5 A, the chest and 3 B.
ItemCounts Result::Won() const {
  ItemCounts won = Sum(rewards);
  for (const ItemConf& prize : prizes)
    if (std::ranges::count(rewards, prize.id, &ItemConf::id) == 0) AddCount(won, prize.id, prize.num);
  return won;
}

void TellStandings(Player& player) {
  if (!player.IsOnline()) return;
  ws::PushUserLeagueInfos all;
  // The clan league is only named as one to show: the loop below skips it, as Runs refuses it.
  if (player.Get<Profile>().clan != 0 || player.Get<Leagues>().Waiting(kClanLeague))
    all.add_showleaguetype(kClanLeague);
  for (const LeagueRow& row : AllLeagues()) {
    if (!Runs(row)) continue;
    const Standing standing = StandingIn(player, row);
    *all.add_userleagueinfos() = ws::PushUserLeagueInfo({.roomlevel = standing.room,
                                                         .seasonendtime = kWeeks.End(standing.season),
                                                         .score = standing.score,
                                                         .leaguetype = row.typeId});
    all.add_showleaguetype(row.typeId);
  }
  player.Push("game.league.info.multi", all);
}

void AddResult(Player& player, Result result) {
  // Amounts are fitted to the present level first, because the chests are opened from these
  // rewards. `prizes` is settled here and merely handed out by ClaimPrizes, however much later
  // that is.
  for (ItemConf& reward : result.rewards) reward = game::WorthAt(CountItem(player, game::kLevelKey), reward);
  result.prizes = OpenChests(player, result.rewards);
  if (result.roomRank == 1) Did(player, {Verb::Won, game::kRotationLeagueMatchScoreKey});
  // Must stay last, as the result is moved away.
  player.Edit<Leagues>().results.push_back(std::move(result));
}

FEATURE(Leagues) {
  // The rows themselves aren't used here, but BestRival needs one for each league.
  for (const LeagueRow& row : AllLeagues()) NeededRow(&Rivalry::league, row.typeId);
  game.Answer("activity.league.info", ShowLeague);
  game.Answer("activity.league.reward", ClaimPrizes);
  game.OnEnter(CountLikes);
  on.NewPeriod("leagues", kWeeks, BeginLeagueWeek);
  on.Deeds(ScoreDeeds);
  on.State(TellLeagues);
  OnProfile(game, ShowOnCard);
  for (const auto& [league, key] : kChestTracks) {
    Track track{.key = key, .cycle = kWeeks, .isInMinutes = true, .changed = TellStatus};
    // Rows go to the track whose key they name, so the names in league_chests must match
    // kChestTracks exactly; a row with another name is left out.
    for (const LeagueStage& stage : Rows<LeagueStage>())
      if (stage.track == key) track.stages.push_back({stage.prog, 0, stage.rewards});
    if (league == kClanLeague) track.common = ClanProgress;
    AddTrack(game, std::move(track));
  }
}

}  // namespace server
