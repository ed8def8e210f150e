// The mushroom game's side of the server: it keeps the bed, and pays for what is picked. No message names a
// sum, so the server reckons by itself: each harvest arrives as an entry of the handbook whose number has
// grown.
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
constexpr const char *kRewardCount = "RewardCount", *kRow = "Row";
constexpr std::string_view kEquipment = "Equipment";  // the levels that were bought, each behind its number

struct Slot {
  int SlotId = -1, MushroomId = 0, MushroomState = -1, LastStateChangeTimeStamp = -1;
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

bool AcceptSlot(int number, const std::string& text) {
  constexpr int kHarvested = 4;
  const Slot slot = ReadRecord<Slot>(text);
  if (slot.SlotId != number || slot.MushroomId < -1 || slot.MushroomId >= kMostKinds ||
      slot.MushroomState < 0 || slot.MushroomState > kHarvested || slot.LastStateChangeTimeStamp < 0)
    throw Refusal{NetWorkErrorCode::ParamError, "no mushroom grows like that"};
  return true;
}

int CoinsFor(Player& player, int gold) {
  return game::CoinsForGold(CountItem(player, game::kLevelKey), gold);
}

int PickedOf(Player& player, int kind) {
  const std::string entry =
      engine::ValueOr(PlayValuesOf(player, kMushrooms), fmt::format("Handbook{}", kind));
  return entry.empty() ? 0 : ReadRecord<HandbookEntry>(entry).Num;
}

// Enough of another kind were picked. Any may wither.
bool CanGrow(Player& player, int kind) {
  const auto& tables = player.realm.Shared<MushroomTables>();
  const auto need = tables.needed.find(kind);
  return kind == game::kWitheredMushroom ||
         (need != tables.needed.end() &&
          PickedOf(player, need->second.front()) >= tables.numbers.at(kind).front());
}

// A harvest that is told again changes nothing, and neither does one beyond the day's limit.
bool CollectMushroom(Player& player, int kind, const PlayChange& change) {
  const auto& tables = player.realm.Shared<MushroomTables>();
  const HandbookEntry entry = ReadRecord<HandbookEntry>(change.after);
  const int before = PickedOf(player, kind), paid = PlayNumber(player, kMushrooms, kRewardCount);
  if (entry.MushroomId != kind || entry.Num < 1 || !CanGrow(player, kind))
    throw Refusal{NetWorkErrorCode::ParamError, "no such mushroom grows there"};
  if (entry.Num <= before) return entry.Num == before;
  if (paid >= tables.paidADay) return false;
  if (entry.Num > before + 1) throw Refusal{NetWorkErrorCode::ParamError, "mushrooms are picked one by one"};
  SetPlayValue(player, kMushrooms, kRewardCount, std::to_string(paid + 1));
  const std::string known = engine::ValueOr(PlayValuesOf(player, kMushrooms), kRow);
  auto row = known.empty() ? game::MushroomRow() : ReadRecord<game::MushroomRow>(known);
  if (paid == 0) row.BeginDay();
  const int gold = row.Pick(kind, tables.values.at(kind).front());
  SetPlayValue(player, kMushrooms, kRow, engine::ToJson(row));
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
  if (const auto slot = NumberAfter("slot", change.key, kSlots)) return AcceptSlot(*slot, change.after);
  if (const auto kind = NumberAfter("Handbook", change.key, kMostKinds))
    return CollectMushroom(player, *kind, change);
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
