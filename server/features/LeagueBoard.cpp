/*
 * Ranks a league's real players together with invented rivals. RivalsOf draws the rivals of a
 * season from seeded dice and keeps them in the realm, and ScoreAt turns the elapsed share of the
 * season into points. While a season runs, RankLeague gathers and ranks afresh at each call; once
 * it is over, FinalRanking sorts once and answers from its cache. Both ways order by IsBefore, so
 * that places agree.
 */
#include "server/features/LeagueBoard.h"

#include <cmath>
#include <unordered_set>

#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

struct Rival {
  int id = 0;
  float final = 0;  // score
  float haste = 0;  // below 0 they come late, above early
  // By whole orders, so that whoever watches the board sees somebody gain.
  int ScoreAt(double elapsed) const {
    constexpr double kOrders = 200;
    // The haste term is 0 at the end, so all arrive at `final`. With final 1000 at half time,
    // haste 0 gives 100 of 200 orders, 500 points; haste 0.5 gives 125 orders, 625 points. Beyond
    // -1 or 1 a score would fall at times.
    return int(final * std::ceil(kOrders * elapsed * (1 + haste * (1 - elapsed))) / kOrders);
  }
};

int RoomOf(size_t number) { return int(number) % kRooms + 1; }

// The rivals of those seasons that were asked for last.
struct RivalCache {
  static constexpr size_t kMost = 64;
  std::map<std::string, std::vector<Rival>> fields;
};

const std::vector<Rival>& RivalsOf(Realm& realm, const LeagueField& field) {
  auto& fields = realm.Shared<RivalCache>().fields;
  if (fields.size() > RivalCache::kMost) fields.clear();
  // `whois` can't be in the key, so its answers must depend on nothing but the number and what is
  // listed here. The returned reference holds until a later call clears the map.
  std::vector<Rival>& rivals = fields[fmt::format("{} {} {} {} {}", field.league, field.season, field.rivals,
                                                  field.best, field.level)];
  if (!rivals.empty()) return rivals;
  engine::Random dice = Dice(field.league, field.season);
  for (int number = 0; number < field.rivals; ++number) {
    // Few are good, most play now and then.
    const float talent = float(dice.Range(5, 101)) / 100, room = float(number % kRooms);
    // With best 1000 and talent 0.5, a rival of room 1 ends at 250 and one of room 3 at 600, since
    // 1 + 0.7 * 2 is 2.4.
    rivals.push_back({field.whois(number, field.season),
                      std::max(1.f, float(field.best) * talent * talent * (1 + 0.7f * room)),
                      float(dice.Range(-60, 61)) / 100});
  }
  return rivals;
}

bool IsBefore(const Contender& a, const Contender& b) {
  return std::tuple(-a.score, a.isRival, a.id) < std::tuple(-b.score, b.isRival, b.id);
}

// Players and the rivals of that room, in no order.
std::vector<Contender> Gather(Realm& realm, const LeagueField& field, int room, double elapsed,
                              std::vector<Contender> all) {
  std::unordered_set<int> ids;
  for (const Contender& player : all) ids.insert(player.id);
  const std::vector<Rival>& rivals = RivalsOf(realm, field);
  for (size_t number = 0; number < rivals.size(); ++number) {
    if (room != 0 && RoomOf(number) != room) continue;
    const Contender rival{rivals[number].id, rivals[number].ScoreAt(elapsed), true};
    if (rival.score > 0 && !ids.contains(rival.id)) all.push_back(rival);
  }
  return all;
}

// Of seasons that are over, the best first. The oldest seasons are forgotten first.
struct FinalRankings {
  static constexpr size_t kMost = 200;
  std::map<std::tuple<int, std::string, int, int, int, int>, std::vector<Contender>> boards;
  int64_t asked = 0;  // last
};

const std::vector<Contender>& FinalRanking(Realm& realm, const LeagueField& field, int room,
                                           const std::function<std::vector<Contender>()>& players) {
  auto& [boards, asked] = realm.Shared<FinalRankings>();
  // After a clock was put right, a season that seemed to be over goes on.
  if (Now() < std::exchange(asked, Now())) boards.clear();
  // The season comes first, so that boards.begin() below belongs to the oldest one.
  const std::tuple key(field.season, field.league, field.rivals, field.best, field.level, room);
  if (const auto known = boards.find(key); known != boards.end()) return known->second;
  std::vector<Contender> all = Gather(realm, field, room, 1, players());
  std::ranges::sort(all, IsBefore);
  if (boards.size() >= FinalRankings::kMost) boards.erase(boards.begin());
  return boards[key] = std::move(all);
}

}  // namespace

Standings RankLeague(Realm& realm, const LeagueField& field, int room, double elapsed,
                     const std::function<std::vector<Contender>()>& players, const Contender& own) {
  Standings standings{.own = own};
  const auto list = [&](const std::vector<Contender>& ranked) {
    standings.top.assign(ranked.begin(),
                         ranked.begin() + std::min<ptrdiff_t>(std::ssize(ranked), Standings::kListed));
  };
  if (elapsed >= 1) {
    const std::vector<Contender>& all = FinalRanking(realm, field, room, players);
    // Those ahead of `own` are counted by its place in the sorted list: with two ahead, the rank
    // is 3.
    if (own.score > 0) standings.rank = 1 + int(std::ranges::lower_bound(all, own, IsBefore) - all.begin());
    list(all);
    return standings;
  }
  std::vector<Contender> present = players();
  // `own` replaces what the list says of this player, who would otherwise be ranked twice.
  std::erase_if(present, [&](const Contender& player) { return player.id == own.id; });
  if (own.score > 0) present.push_back(own);
  std::vector<Contender> all = Gather(realm, field, room, elapsed, std::move(present));
  if (own.score > 0)
    standings.rank = 1 + int(std::ranges::count_if(all, [&](const auto& one) { return IsBefore(one, own); }));
  // Only the listed places get sorted. The rank above needs no order, as it counts everybody who
  // is ahead.
  std::partial_sort(all.begin(), all.begin() + std::min<ptrdiff_t>(std::ssize(all), Standings::kListed),
                    all.end(), IsBefore);
  list(all);
  return standings;
}

std::optional<RivalPlace> FindRival(Realm& realm, const LeagueField& field, double elapsed, int id) {
  const std::vector<Rival>& rivals = RivalsOf(realm, field);
  const auto found = std::ranges::find(rivals, id, &Rival::id);
  if (found == rivals.end()) return {};
  // The position in the list is the rival's number, from which the room follows.
  return RivalPlace{RoomOf(size_t(found - rivals.begin())), found->ScoreAt(elapsed)};
}

}  // namespace server
