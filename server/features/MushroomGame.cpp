// The mushroom game's side of the server: it keeps the bed, and pays for what is picked. No message names a
// sum, so the server reckons by itself: the game tells each sweep with what stood along it, and the server
// pays for what can have stood there.
#include <sstream>

#include "engine/core/CsvFile.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Lookup.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MushroomOffers.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kMushrooms = int(game::GameModuleId::Mushroom), kSlots = 27, kMostKinds = 11;
constexpr const char *kRewardCount = "RewardCount", *kMarks = "Row", *kSweep = "Sweep";
constexpr std::string_view kEquipment = "Equipment";  // the levels that were bought, each behind its number

struct Slot {
  int SlotId = -1, MushroomId = -1, MushroomState = -1, LastStateChangeTimeStamp = -1;
  FIELDS(SlotId, MushroomId, MushroomState, LastStateChangeTimeStamp)
};
struct HandbookEntry {
  int MushroomId = -1, Num = 0;
  bool isNew = false;
  FIELDS(MushroomId, Num, isNew)
};

// The numbers in a column of the game's own tables, by their first one.
std::map<int, std::vector<int>> Column(const std::string& table, std::string_view title) {
  const std::string text =
      engine::Files::Read(engine::Files::Project(fmt::format("server/content/mushroom/{}.csv", table)))
          .value_or("");
  std::map<int, std::vector<int>> numbers;
  std::string_view rest = text;
  engine::CsvRow row;
  ptrdiff_t column = -1;
  while (engine::TakeCsvRow(rest, row)) {
    if (row[0].starts_with('#')) continue;
    if (column < 0) {
      column = std::ranges::find(row, title) - row.begin();
      continue;
    }
    std::istringstream cell(std::string(row.at(size_t(column))));
    for (std::string number; std::getline(cell, number, ',');)
      numbers[std::stoi(std::string(row.at(0)))].push_back(std::stoi(number));
  }
  return numbers;
}

struct MushroomTables {
  std::map<int, std::vector<int>> values = Column("Mushroom", "Value"),
                                  equipment = Column("Equipment", "UpgradeCost"),
                                  needed = Column("UnlockConf", "NeedMushroomId"),
                                  numbers = Column("UnlockConf", "NeedNumber");
  int paidADay = Column("Map", "RewardCount").at(1).front();
};

template <class Record>
Record ReadRecord(const std::string& text) {
  Record record;
  if (std::string error = engine::FromJson(text, record); !error.empty())
    throw Refusal{NetWorkErrorCode::ParamError, "a mushroom can't be read: " + error};
  return record;
}

// The number behind the word; nothing for another key.
std::optional<int> NumberAfter(std::string_view word, const std::string& key, int end) {
  if (!key.starts_with(word)) return std::nullopt;
  for (int number = 0; number < end; ++number)
    if (key.size() <= word.size() + 2 && key.substr(word.size()) == std::to_string(number)) return number;
  return std::nullopt;
}

int CoinsFor(Player& player, int gold) {
  return game::CoinsForGold(CountItem(player, game::kLevelKey), gold);
}

// As the value under that key; without one, as nothing was ever told of it.
template <class Record>
Record KeptRecord(Player& player, const std::string& key) {
  const std::string text = engine::ValueOr(PlayValuesOf(player, kMushrooms), key);
  return text.empty() ? Record() : ReadRecord<Record>(text);
}
std::string SlotKey(int place) { return fmt::format("slot{}", place); }
std::string HandbookKey(int kind) { return fmt::format("Handbook{}", kind); }

// Enough of another kind were picked. Any may wither.
bool CanGrow(Player& player, int kind) {
  const auto& tables = player.realm.Shared<MushroomTables>();
  const auto need = tables.needed.find(kind);
  return kind == game::kWitheredMushroom ||
         (need != tables.needed.end() &&
          KeptRecord<HandbookEntry>(player, HandbookKey(need->second.front())).Num >=
              tables.numbers.at(kind).front());
}

// What stands in a place stays until it withers or is picked. Then anything may come that can grow.
bool CanStand(Player& player, int place, int kind) {
  const int known = KeptRecord<Slot>(player, SlotKey(place)).MushroomId;
  return kind == known || kind == game::kWitheredMushroom ||
         (!CanGrow(player, known) && CanGrow(player, kind));
}

bool AcceptSlot(Player& player, int number, const std::string& text) {
  constexpr int kHarvested = 4;
  const Slot slot = ReadRecord<Slot>(text);
  if (slot.SlotId != number || slot.MushroomState < 0 || slot.MushroomState > kHarvested ||
      slot.LastStateChangeTimeStamp < 0 || !CanStand(player, number, slot.MushroomId))
    throw Refusal{NetWorkErrorCode::ParamError, "no mushroom grows like that"};
  return true;
}

// The game only tells that the player has looked at an entry. What was picked is counted here.
bool AcceptEntry(Player& player, int kind, const std::string& text) {
  const HandbookEntry entry = ReadRecord<HandbookEntry>(text);
  if (entry.MushroomId != kind) throw Refusal{NetWorkErrorCode::ParamError, "that is another mushroom"};
  return entry.Num == KeptRecord<HandbookEntry>(player, HandbookKey(kind)).Num;
}

void TakeMushroom(Player& player, const game::MushroomPath::Step& picked) {
  auto entry = KeptRecord<HandbookEntry>(player, HandbookKey(picked.kind));
  if (entry.Num == 0) entry = {picked.kind, 0, true};
  ++entry.Num;
  SetPlayValue(player, kMushrooms, HandbookKey(picked.kind), engine::ToJson(entry));
  SetPlayValue(player, kMushrooms, SlotKey(picked.place),
               engine::ToJson(Slot{picked.place, -1, 0, int(Now())}));
}

// The path that the sweep tells of. Refuses one that nobody can have swept.
std::vector<game::MushroomPath::Step> PathOf(Player& player, const game::MushroomSweep& sweep) {
  const auto refuseUnless = [](bool isPossible) {
    if (!isPossible) throw Refusal{NetWorkErrorCode::ParamError, "nobody can sweep like that"};
  };
  const auto& values = player.realm.Shared<MushroomTables>().values;
  refuseUnless(!sweep.Places.empty() && sweep.Places.size() == sweep.Kinds.size() &&
               sweep.Places.size() <= size_t(kSlots));
  std::vector<game::MushroomPath::Step> path;
  for (size_t step = 0; step < sweep.Places.size(); ++step) {
    const int place = sweep.Places[step], kind = sweep.Kinds[step];
    refuseUnless(place >= 0 && place < kSlots && values.contains(kind) && CanStand(player, place, kind) &&
                 std::ranges::count(path, place, &game::MushroomPath::Step::place) == 0);
    const game::MushroomPath::Step next{place, kind, values.at(kind).front()};
    refuseUnless(path.empty() || game::MushroomPath::GoesOn(path.back(), next));
    path.push_back(next);
  }
  return path;
}

// A sweep that is told again changes nothing. Beyond the day's limit nothing is paid.
bool SweepMushrooms(Player& player, const PlayChange& change) {
  const auto sweep = ReadRecord<game::MushroomSweep>(change.after);
  if (sweep.Number <= KeptRecord<game::MushroomSweep>(player, kSweep).Number) return false;
  std::vector<game::MushroomPath::Step> path = PathOf(player, sweep);
  const int paid = PlayNumber(player, kMushrooms, kRewardCount),
            left = player.realm.Shared<MushroomTables>().paidADay - paid;
  path.resize(size_t(std::clamp(left, 0, int(path.size()))));
  if (path.empty()) return true;
  auto marks = KeptRecord<game::MushroomMarks>(player, kMarks);
  if (paid == 0) marks.BeginDay();
  const int gold = marks.Sweep(path);
  SetPlayValue(player, kMushrooms, kMarks, engine::ToJson(marks));
  SetPlayValue(player, kMushrooms, kRewardCount, std::to_string(paid + int(path.size())));
  for (const game::MushroomPath::Step& step : path) TakeMushroom(player, step);
  GiveReward(player, game::kCoinKey, CoinsFor(player, gold));
  return true;
}

void BuyEquipment(Player& player, int offerId) {
  const auto offer = game::EquipmentOffer::Of(offerId);
  const auto& all = player.realm.Shared<MushroomTables>().equipment;
  const auto prices = all.find(offer.equipment);
  const std::string key = fmt::format("{}{}", kEquipment, offer.equipment);
  const int level = std::max(1, PlayNumber(player, kMushrooms, key));
  if (prices == all.end() || offer.level != level + 1 || offer.level > std::ssize(prices->second))
    throw Refusal{NetWorkErrorCode::ParamError, "that isn't the next level of any equipment"};
  PayItems(player, {{game::kCoinKey, CoinsFor(player, prices->second[size_t(level - 1)])}});
  SetPlayValue(player, kMushrooms, key, std::to_string(offer.level));
}

bool AcceptMushrooms(Player& player, const PlayChange& change) {
  if (const auto slot = NumberAfter("slot", change.key, kSlots))
    return AcceptSlot(player, *slot, change.after);
  if (const auto kind = NumberAfter("Handbook", change.key, kMostKinds))
    return AcceptEntry(player, *kind, change.after);
  if (change.key == kSweep) return SweepMushrooms(player, change);
  if (change.key == "WiltCountdown" && !change.after.empty() && change.after.size() < 11 &&
      change.after.find_first_not_of("0123456789") == std::string::npos)
    return true;
  throw Refusal{NetWorkErrorCode::ParamError, "the mushroom game keeps no such thing"};
}

}  // namespace

FEATURE(MushroomGame) {
  AddPlayGame(game, {.id = kMushrooms,
                     .first = {{kRewardCount, "0"}, {"WiltCountdown", "0"}},
                     .points = kRewardCount,
                     .season = kDays,
                     .accept = AcceptMushrooms,
                     .exchange = BuyEquipment});
}

}  // namespace server
