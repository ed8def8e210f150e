/*
 * Reads the four tables into maps by id and checks what the game later takes for granted.
 * LoadAllConfig fills a separate object and takes it over once Check has passed, so a failure on
 * the way leaves the old tables in place. Errors travel as std::runtime_error with a text that
 * says what is wrong.
 */
#include "game/minigames/merge/mushroom/MushRoomConfDataManager.h"

#include <stdexcept>

#include "game/base/csv/CsvHelper.h"

namespace game {
namespace {

template <class Row>
std::map<int, Row> Load(const std::string& path, int Row::*id) {
  std::vector<Row> rows;
  // ReadFile returns its error as a text; an empty one means that the rows are there.
  if (const std::string error = CsvHelper::ReadFile(path, rows); !error.empty())
    throw std::runtime_error(error);
  std::map<int, Row> byId;
  for (Row& row : rows)
    if (const int number = row.*id; !byId.try_emplace(number, std::move(row)).second)
      throw std::runtime_error(fmt::format("{}: {} is there twice", path, number));
  return byId;
}

void Need(bool isTrue, std::string_view what) {
  if (!isTrue) throw std::runtime_error(fmt::format("the mushrooms' tables: {}", what));
}
bool IsRange(const std::vector<int>& range) {
  // Both numbers may be equal, but not 0 or less, so that a drawn time lies ahead of its start.
  return range.size() == 2 && range[0] > 0 && range[1] >= range[0];
}

}  // namespace

void MushRoomConfDataManager::LoadAllConfig(const std::string& folder) {
  // Pointers from Map() or the Find methods don't outlive a reload, since the maps they point into
  // are replaced.
  MushRoomConfDataManager loaded;
  loaded.MapConfDic = Load(folder + "/Map.csv", &MapConf::Id);
  loaded.MushConfDic = Load(folder + "/Mushroom.csv", &MushroomConf::Id);
  loaded.EquipMentConf = Load(folder + "/Equipment.csv", &EquipmentConf::Id);
  loaded.UnlockConfs = Load(folder + "/UnlockConf.csv", &UnlockConf::MushroomId);
  loaded.Check();
  *this = std::move(loaded);
}

void MushRoomConfDataManager::Check() const {
  constexpr int kMostPlaces = 27;  // that the server keeps
  const MapConf* map = Map();
  // Has to come first, as the checks below read through this pointer.
  Need(map, "there is no bed 1");
  Need(map->ProductNumLimit > 0 && map->ProductNumLimit <= kMostPlaces, "a bed has 1 to 27 places");
  Need(IsRange(map->CDRange) && IsRange(map->GrowthRange) && map->WitheredTimeConst > 0,
       "a time isn't above 0");
  Need(FindMushroom(kWitheredMushroom), "there is no withered kind");
  // The controller looks these rows up without asking again. Only the withered kind may lack an
  // unlock row, because it is never drawn.
  for (const int kind : map->Mushrooms)
    Need(FindMushroom(kind) && (kind == kWitheredMushroom || UnlockConfs.contains(kind)),
         fmt::format("kind {} has no row", kind));
  for (const EquipmentType type : kEquipmentTypes) {
    const EquipmentConf* equipment = FindEquipment(type);
    Need(equipment && !equipment->EquipmentLevel.empty(), "some equipment is missing");
    // A level is an index into all three lists, so they must be equally long.
    const size_t levels = equipment->EquipmentLevel.size();
    Need(equipment->EquipmentParam1.size() == levels && equipment->EquipmentParam2.size() == levels &&
             equipment->UpgradeCost.size() == levels,
         "some equipment has levels without numbers");
  }
  // DrawDue divides by what is left after the humidifier's rate, which would be 0 at 100 percent.
  for (const int percent : FindEquipment(EquipmentType::Humidifier)->EquipmentParam1)
    Need(percent < 100, "the humidifier would stop the time");
}

}  // namespace game
