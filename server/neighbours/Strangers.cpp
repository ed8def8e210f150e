/*
 * Makes up people and clans from their numbers. The ids are cut into rows of kLargestClan, one row
 * for a clan; RowOf and ClanOf translate between the two, so a stranger's clan and the clan's list
 * of members agree without being stored. FindStranger makes a person when first asked and keeps
 * them in Met for the run.
 */
#include "server/neighbours/Strangers.h"

#include "engine/core/Run.h"
#include "server/content/Content.h"

namespace server {
namespace {

constexpr int kSmallestClan = 11, kLargestClan = 24;
constexpr auto kEmblems =
    std::to_array({"110608", "81200", "60704", "100803", "71007", "51106", "80005", "90702", "31401"});

// Names are put together from the columns, each word with each.
struct NameParts {
  static constexpr auto kSheet = "strangers";
  std::string first, last, clan, band;
  FIELDS(first, last, clan, band)
};

// Nothing is erased from it, and an unordered_map doesn't move its elements when it grows, so the
// pointers from FindStranger stay good.
struct Met : std::unordered_map<int, Neighbour> {};

int IndexOf(int id) { return id - kFirstStranger; }
// Range leaves out its upper end, so this gives 11 to 23.
int SizeOf(int clan) { return Dice("clan size", clan).Range(kSmallestClan, kLargestClan); }

// Each clan has a row of them, the neighbours' clans the last rows.
int RowOf(int clan) {
  return clan >= kFirstStrangeClan ? clan - kFirstStrangeClan : kStrangeClans + clan - 1;
}
int ClanOf(int id) {
  // Id 93886 has index 2885: row 120, place 5, and so clan 1 if a neighbour is in it. Places
  // beyond the clan's size get clan 0.
  const int row = IndexOf(id) / kLargestClan;
  const int clan = row < kStrangeClans ? kFirstStrangeClan + row : row - kStrangeClans + 1;
  const bool exists = row < kStrangeClans || game::FindRow(AllNeighbours(), &Neighbour::clan, clan);
  return exists && IndexOf(id) % kLargestClan < SizeOf(clan) ? clan : 0;
}

// All draws come from the same dice, so one more in between changes whatever is drawn after it.
// Face and hours come from one neighbour, the taste from a separate draw.
Neighbour MakeUp(int id) {
  engine::Random dice = Dice("stranger", id);
  const auto& names = Rows<NameParts>();
  const auto any = [&](const auto& list) -> const auto& {
    return list[size_t(dice.Range(0, int(list.size())))];
  };
  const Neighbour& twin = any(AllNeighbours());
  Neighbour stranger;
  static_cast<Taste&>(stranger) = any(AllNeighbours());
  stranger.id = id;
  stranger.name = any(names).first + " " + any(names).last;
  stranger.face = twin.face;
  stranger.level = dice.Range(10, 31);
  stranger.clan = ClanOf(id);
  stranger.comes = twin.comes;
  stranger.stays = twin.stays;
  return stranger;
}

}  // namespace

const Neighbour* FindStranger(int id) {
  if (id < kFirstStranger || id >= kFirstStranger + kStrangers) return nullptr;
  Met& met = engine::Run::Get<Met>();
  const auto known = met.find(id);
  return known != met.end() ? &known->second : &met.emplace(id, MakeUp(id)).first->second;
}

std::vector<int> StrangersIn(int clan) {
  std::vector<int> members;
  for (int place = 0; place < SizeOf(clan); ++place)
    members.push_back(kFirstStranger + RowOf(clan) * kLargestClan + place);
  return members;
}

StrangeClan DescribeStrangeClan(int id) {
  if (id < kFirstStrangeClan || id >= kFirstStrangeClan + kStrangeClans) return {};
  engine::Random dice = Dice("clan", id);
  const auto& names = Rows<NameParts>();
  StrangeClan clan;
  // No two have the same name: one word goes round with the number, the other once for each round.
  const size_t number = size_t(id - kFirstStrangeClan), words = names.size();
  // With 50 rows, numbers 0 and 50 share the first word, but take the second from rows 0 and (350
  // + 1) % 50 = 1.
  clan.name = names[number % words].clan + " " + names[(number * 7 + number / words) % words].band;
  clan.emblem = kEmblems[size_t(dice.Range(0, int(kEmblems.size())))];
  clan.members = StrangersIn(id);
  return clan;
}

}  // namespace server
