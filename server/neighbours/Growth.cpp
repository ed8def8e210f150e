/*
 * Brings a player to a given level and builds up an island to match. Experience comes first, then
 * warehouse sizes; then a Grower opens land, changes the ornaments and places fields, buildings,
 * trees and trinkets through one Site, which finds the room. What is placed early takes ground
 * from what comes later, so the order of steps shapes the island. Chance comes from one Random
 * made from the player's id: a draw that is added, dropped or moved changes what the later ones
 * give.
 */
#include "server/neighbours/Growth.h"

#include "engine/core/Run.h"
#include "game/rules/ItemIds.h"
#include "game/rules/StashType.h"
#include "game/rules/Tile.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/neighbours/Neighbour.h"
#include "server/neighbours/Site.h"

namespace server {
namespace {

using engine::IVec3;
using game::BuildingConfData;
using game::BuildingType;
using game::CellRect;

constexpr IVec3 kOneCell{1, 0, 1};

// Clears the height, since room is sought on the ground: bounds of 2, 3, 2 become 2, 0, 2.
IVec3 SizeOf(const BuildingConfData& kind) { return IVec3(kind.bounds) * kOneCell; }

// A copy without a condition on the level counts as open from level 1. Other conditions are not
// looked at.
int LevelOf(const game::BuildConfig& copy) {
  const auto* level = game::FindRow(copy.unlockCondition, &game::UnlockCondition::id, game::kLevelKey);
  return level ? level->num : 1;
}

// Good for a single Grow(): the lists and gains only pile up, so a second run would still hold
// those of the first. It keeps references to the player and the taste, which must outlive it.
class Grower {
 public:
  Grower(Player& player, int level, const Taste& taste)
      : player_(player), island_(player.Edit<Island>()), level_(level), taste_(taste) {}

  void Grow() {
    OpenAreas();
    ChooseOrnaments();
    Redecorate();
    // Made only now, because the steps before it change `island_.buildings` directly and not
    // through a Site.
    Site site(island_);
    FindMiddle();
    // Homes, farms and workshops each have their quarter of the island, and no two islands the same ones.
    std::array<IVec3, 4> quarters{IVec3(-6, 0, -5), IVec3(6, 0, -6), IVec3(6, 0, 5), IVec3(-6, 0, 6)};
    std::ranges::shuffle(quarters, dice_);
    // Fields go first and only half as far out as the farm buildings, so they get the ground near
    // the middle.
    LayOutFields(site, middle_ + quarters[0] / 2);
    Build(site, BuildingType::Till, middle_ + quarters[0]);
    Build(site, BuildingType::Factory, middle_ + quarters[1]);
    Build(site, BuildingType::Tenement, middle_ + quarters[2]);
    Build(site, BuildingType::Community, middle_ + quarters[3]);
    Build(site, BuildingType::Special, middle_ + quarters[3]);
    PlantRows(site);
    PutUpLandmarks(site);
    LinePaths(site);
    site.Pave(taste_.road);
    gains_.erase(game::kExpKey);  // the level is the one that was asked for
    GiveItems(player_, gains_);
  }

 private:
  template <class T>
  const T& Any(const std::vector<T>& all) {
    // `all` must not be empty, which the callers check. Range leaves out its upper end, so each
    // index can come up.
    return all[size_t(dice_.Range(0, int(all.size())))];
  }
  IVec3 Around(IVec3 cell, int reach) {
    // The braces fix that x is drawn before z; the arguments of a call would have no set order. A
    // reach of 3 shifts each by -3 to 3.
    return cell + IVec3{dice_.Range(-reach, reach + 1), 0, dice_.Range(-reach, reach + 1)};
  }

  // Where the player looks first: at their fields.
  void FindMiddle() {
    const auto field = std::ranges::find(island_.buildings, game::kPlowland,
                                         [](const auto& entry) { return entry.second.unit; });
    // Without a field the first building serves, so at least one must be standing.
    middle_ = (field == island_.buildings.end() ? island_.buildings.begin() : field)->second.cell;
  }

  // --- Buildings ---

  void OpenAreas() {
    for (const auto& area : Data().layout.lockRegionConfig.detailList) {
      const ItemConf* level = game::FindRow(area.conditions, &ItemConf::id, game::kLevelKey);
      // An area above the level is skipped before `exchange` can mark it. One that was open
      // already is skipped too, or its buildings would be added a second time.
      if ((level && level->num > level_) || std::exchange(island_.areas[area.regionId].isLand, true))
        continue;
      for (const auto& unit : area.detail.unitList)
        island_.buildings[++island_.lastId] = {.unit = unit.unitId, .cell = unit.Pos(), .dir = unit.dir};
    }
  }

  // The copies that the level allows and the island lacks.
  std::vector<const game::BuildConfig*> Missing(const BuildingConfData& kind) {
    const auto standing =
        std::ranges::count(island_.buildings, kind.id, [](const auto& entry) { return entry.second.unit; });
    std::vector<const game::BuildConfig*> copies;
    for (const game::BuildConfig& copy : kind.buildConfig) {
      if (copy.cnt <= standing) continue;
      // Stops at the first copy above the level, which relies on the rows being sorted by rising
      // level.
      if (kind.isShow == game::BuildOpenType::Close || LevelOf(copy) > level_) break;
      copies.push_back(&copy);
    }
    // Rounds up: 3 copies at a zeal of 50 give (150 + 99) / 100 = 2, and a single missing copy is
    // built at any zeal from 1 on.
    const size_t wanted = (copies.size() * size_t(taste_.zeal) + 99) / 100;
    copies.resize(std::min(copies.size(), wanted));
    return copies;
  }

  void Build(Site& site, BuildingType type, IVec3 quarter) {
    for (const BuildingConfData& kind : Data().buildings.buildingDetailV2.detailList) {
      if (kind.buildingType != type || kind.id == game::kPlowland) continue;
      for (const game::BuildConfig* copy : Missing(kind)) {
        const IVec3 near = Around(quarter, 3);
        std::optional<CellRect> room = site.FindRoom(SizeOf(kind), near, true);
        if (!room) room = site.FindRoom(SizeOf(kind), near, false);  // on a full island, wall to wall
        // Gives up this kind only; a later, smaller one may still fit.
        if (!room) break;
        site.Put(kind.id, room->min);
        site.LayPath(*room);
        for (const ItemConf& reward : copy->rewardList) gains_[reward.id] += reward.num;
      }
    }
  }

  void LayOutFields(Site& site, IVec3 near) {
    for (auto left = Missing(*Data().buildings.GetOrDefault(game::kPlowland)).size(); left > 0;) {
      const std::optional<CellRect> bed =
          site.FindRoom({dice_.Range(2, 5), 0, dice_.Range(2, 4)}, near, true);
      if (!bed) return;
      for (const IVec3 cell : *bed) {
        // A bed may have more cells than there are fields left: with 5 to go, a bed of 3 by 2 gets
        // 5 and keeps a bare cell.
        if (left > 0) {
          site.Put(game::kPlowland, cell);
          --left;
        }
      }
    }
  }

  // --- Decorations ---

  void ChooseOrnaments() {
    const auto& all = Data().buildings.buildingDetailV2;
    for (const BuildingConfData& kind : all.detailList) {
      const auto about = all.decorationExtInfo.find(kind.id);
      if (about == all.decorationExtInfo.end() || kind.garnishType == game::GarnishType::RoadFloor ||
          !kind.Copy(1) || LevelOf(*kind.Copy(1)) > level_ || kind.endTime)  // what can only be won is rare
        continue;
      const bool isLiked = about->second.themeType == taste_.theme;
      if (SizeOf(kind) != kOneCell) {
        if (isLiked || dice_.Range(0, 2) == 0) landmarks_.push_back(&kind);
      } else {
        auto& choice = kind.garnishType == game::GarnishType::Trees ? trees_ : trinkets_;
        // Repeated entries weight the draw: 2 liked kinds and 8 others make 16 entries, half of
        // them liked.
        choice.insert(choice.end(), isLiked ? 4 : 1, kind.id);
      }
    }
  }

  // All islands begin alike. Their owners have planted other trees since, and cleared some away.
  void Redecorate() {
    std::map<int, int> instead;
    // The chance of being cleared grows by 5 percent a level: none at level 1, 30 at level 7, 60
    // from level 13 on.
    std::erase_if(island_.buildings, [&](const auto& entry) {
      const BuildingConfData& kind = *Data().buildings.GetOrDefault(entry.second.unit);
      return kind.buildingType == BuildingType::Garnish && kind.id != game::kBridge &&
             dice_.Range(0, 100) < std::min(60, 5 * (level_ - 1));
    });
    for (auto& [id, building] : island_.buildings) {
      const BuildingConfData& kind = *Data().buildings.GetOrDefault(building.unit);
      // The first draw for a kind is kept, so all its trees turn into the same other kind. Any()
      // still runs for each tree and moves the dice on, even when its result goes unused.
      if (kind.garnishType == game::GarnishType::Trees && SizeOf(kind) == kOneCell && !trees_.empty())
        building.unit = instead.try_emplace(kind.id, Any(trees_)).first->second;
    }
  }

  void PlantRows(Site& site) {
    // Level 20 gives 20 / 6 + 1 = 4 groves, each sought in a wider area than the one before. A
    // favourite takes the even ones.
    for (int grove = 0; grove <= level_ / 6 && !trees_.empty(); ++grove) {
      const int unit = taste_.favourite && grove % 2 == 0 ? taste_.favourite : Any(trees_);
      // 3 or 5 cells by 1 or 3. Odd sides let the chequered planting below put a tree in each
      // corner.
      const IVec3 size{1 + 2 * dice_.Range(1, 3), 0, 1 + 2 * dice_.Range(0, 2)};
      const std::optional<CellRect> room = site.FindRoom(size, Around(middle_, 4 + 3 * grove), false);
      for (const IVec3 cell : room.value_or(CellRect()))
        if ((cell.x - room->min.x + cell.z - room->min.z) % 2 == 0) site.Put(unit, cell);
    }
  }

  void PutUpLandmarks(Site& site) {
    for (const BuildingConfData* kind : landmarks_) {
      if (const auto room = site.FindRoom(SizeOf(*kind), Around(middle_, 10), false))
        site.Put(kind->id, room->min);
    }
  }

  // A few of one kind, then a few of another.
  void LinePaths(Site& site) {
    int unit = 0, count = 0;
    for (const IVec3 path : site.Paths()) {
      // One side is tried for each path cell; if it is taken, the cell goes without, which leaves
      // gaps.
      const IVec3 cell = path + game::Tile::Side(dice_.Range(0, 4));
      // Both lists must have entries, as the draw below may turn to either. Skipped cells don't
      // count towards the three of a kind.
      if (!site.IsFree(cell) || trinkets_.empty() || trees_.empty()) continue;
      if (count++ % 3 == 0) unit = Any(dice_.Range(0, 3) == 0 ? trees_ : trinkets_);
      site.Put(unit, cell);
    }
  }

  Player& player_;
  Island& island_;
  const int level_;
  const Taste& taste_;
  // Reads `player_`, so it must stay declared after it.
  engine::Random dice_ = Dice("island", player_.id);
  IVec3 middle_{0};
  std::vector<int> trees_, trinkets_;  // of one cell; those of the owner's theme several times
  std::vector<const BuildingConfData*> landmarks_;
  ItemCounts gains_;
};

// From the smallest at level 1 to the largest at the last level.
void EnlargeWarehouses(Player& player, int level) {
  const int lastLevel = int(Data().levels.growConfig.levelConfig.size());
  for (const game::StashType store : {game::StashType::Crop, game::StashType::Product}) {
    int sizes = 1;
    while (Data().warehouses.Find(int(store), sizes + 1)) ++sizes;
    const int item = game::GetStashKeyByStashType(store);
    // Multiplies before dividing, to keep the fraction: with 11 sizes and 50 levels, level 20
    // gives 1 + 200 / 50 = 5. What the player has already is taken off, and a larger store stays
    // as it is.
    const int more = 1 + (sizes - 1) * level / lastLevel - CountItem(player, item);
    if (more > 0) GiveItems(player, {{item, more}});
  }
}

}  // namespace

void GrowIsland(Player& player, int level, const Taste& taste) {
  const game::LevelConfData* goal = Data().levels.GetOrDefault(level);
  // Thrown before anything is changed.
  if (!goal) throw std::invalid_argument(fmt::format("there is no level {}", level));
  if (const int lacking = goal->exp - CountItem(player, game::kExpKey); lacking > 0)
    GiveItems(player, {{game::kExpKey, lacking}});
  EnlargeWarehouses(player, level);
  Grower(player, level, taste).Grow();
}

}  // namespace server
