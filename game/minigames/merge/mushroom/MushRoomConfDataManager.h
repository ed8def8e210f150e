// The mushroom game's tables: the bed, the kinds that grow in it, and what the player can improve there.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Lookup.h"
#include "game/rules/MushroomOffers.h"

namespace game {

struct MapConf {
  int Id = 0;
  std::string Name;
  std::vector<int> Mushrooms;  // the kinds that may grow, in the order in which they are drawn
  int ProductNumLimit = 0;     // places
  // In seconds; the second number isn't reached. Until something sprouts, and from then until it is grown.
  std::vector<int> CDRange, GrowthRange;
  int WitheredTimeConst = 0;  // seconds between one that withers and the next
  std::string BgPath;
  int RewardCount = 0;  // harvests of a day that are paid
  FIELDS(Id, Name, Mushrooms, ProductNumLimit, CDRange, GrowthRange, WitheredTimeConst, BgPath, RewardCount)
};

struct MushroomConf {
  int Id = 0;
  std::string Name;  // a text's key, as Desc
  int Rarity = 1;    // 1 to 5
  int RefreshWeight = 0;
  int Value = 0;  // gold for one
  std::string Desc, Icon;
  FIELDS(Id, Name, Rarity, RefreshWeight, Value, Desc, Icon)
};

enum class EquipmentType { Humidifier = 1, Light = 2 };
constexpr EquipmentType kEquipmentTypes[] = {EquipmentType::Humidifier, EquipmentType::Light};

// The numbers of a level stand at its place: the first is level 1.
struct EquipmentConf {
  int Id = 0;  // an EquipmentType
  std::string Name, Desc;
  std::vector<int> EquipmentLevel;
  // Humidifier: percent by which dry air holds growth up, and of seedlings that take after a neighbour.
  // Light: kinds that weigh more than the first number weigh less by the second, so that rare ones come more
  // often.
  std::vector<int> EquipmentParam1, EquipmentParam2;
  std::vector<int> UpgradeCost;
  FIELDS(Id, Name, Desc, EquipmentLevel, EquipmentParam1, EquipmentParam2, UpgradeCost)
};

// A kind is found once so many of another one were collected.
struct UnlockConf {
  int MushroomId = 0, NeedMushroomId = 0, NeedNumber = 0;
  FIELDS(MushroomId, NeedMushroomId, NeedNumber)
};

class MushRoomConfDataManager {
 public:
  std::map<int, MapConf> MapConfDic;
  std::map<int, MushroomConf> MushConfDic;
  std::map<int, EquipmentConf> EquipMentConf;
  std::map<int, UnlockConf> UnlockConfs;  // by the kind that is found

  // Reads all four from the folder. Throws std::runtime_error, and keeps what it had, when one can't be read
  // or lacks what the game can't do without.
  void LoadAllConfig(const std::string& folder);

  // The bed that is played. Null until the tables are there.
  const MapConf* Map() const { return Find(MapConfDic, 1); }
  // These are null for one without a row.
  const MushroomConf* FindMushroom(int kind) const { return Find(MushConfDic, kind); }
  const EquipmentConf* FindEquipment(EquipmentType type) const { return Find(EquipMentConf, int(type)); }

 private:
  template <class Row>
  static const Row* Find(const std::map<int, Row>& rows, int id) {
    return FindValue(rows, id);
  }
  void Check() const;
};

}  // namespace game
