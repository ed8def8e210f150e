#include "server/features/LeagueBoard.h"

#include <set>

#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

struct Rival {
  int id = 0;
  float final = 0;  // score
  float haste = 0;  // below 0 they come late, above early
  int ScoreAt(double elapsed) const { return int(final * elapsed * (1 + haste * (1 - elapsed))); }
};

int RoomOf(size_t number) { return int(number) % kRooms + 1; }

// Those of the seasons that were asked for last.
struct RivalCache {
  static constexpr size_t kMost = 64;
  std::map<std::string, std::vector<Rival>> fields;
};

const std::vector<Rival>& RivalsOf(Realm& realm, const LeagueField& field) {
  auto& fields = realm.Shared<RivalCache>().fields;
  if (fields.size() > RivalCache::kMost) fields.clear();
  std::vector<Rival>& rivals = fields[fmt::format("{} {} {}", field.league, field.season, field.rivals)];
  if (!rivals.empty()) return rivals;
  engine::Random dice = Dice(field.league, field.season);
  for (int number = 0; number < field.rivals; ++number) {
    // Few are good, most play now and then.
    const float talent = float(dice.Range(5, 101)) / 100, room = float(number % kRooms);
    rivals.push_back({field.whois(number, field.season),
                      std::max(1.f, float(field.best) * talent * talent * (1 + 0.7f * room)),
                      float(dice.Range(-60, 61)) / 100});
  }
  return rivals;
}

bool IsBefore(const Contender& a, const Contender& b) {
  return std::tuple(-a.score, a.isRival, a.id) < std::tuple(-b.score, b.isRival, b.id);
}

}  // namespace

Standings RankLeague(Realm& realm, const LeagueField& field, int room, double elapsed,
                     const std::vector<Contender>& players, int own) {
  std::vector<Contender> all = players;
  std::set<int> ids;
  for (const Contender& player : players) ids.insert(player.id);
  const std::vector<Rival>& rivals = RivalsOf(realm, field);
  for (size_t number = 0; number < rivals.size(); ++number) {
    if (room != 0 && RoomOf(number) != room) continue;
    const Contender rival{rivals[number].id, rivals[number].ScoreAt(elapsed), true};
    if (rival.score > 0 && !ids.contains(rival.id)) all.push_back(rival);
  }

  Standings standings{.own = {own}};
  if (const auto self = std::ranges::find(players, own, &Contender::id); self != players.end()) {
    standings.own = *self;
    standings.rank =
        1 + int(std::ranges::count_if(all, [&](const auto& one) { return IsBefore(one, *self); }));
  }
  const auto listed = all.begin() + std::min<ptrdiff_t>(std::ssize(all), Standings::kListed);
  std::partial_sort(all.begin(), listed, all.end(), IsBefore);
  standings.top.assign(all.begin(), listed);
  return standings;
}

std::optional<RivalPlace> FindRival(Realm& realm, const LeagueField& field, double elapsed, int id) {
  const std::vector<Rival>& rivals = RivalsOf(realm, field);
  const auto found = std::ranges::find(rivals, id, &Rival::id);
  if (found == rivals.end()) return {};
  return RivalPlace{RoomOf(size_t(found - rivals.begin())), found->ScoreAt(elapsed)};
}

}  // namespace server
