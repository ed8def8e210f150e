// Buildings, decorations, and the levels that unlock them.
#include "game/config/records/ConfigRows.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"

namespace server {

using namespace game;

namespace {

constexpr int kLevel = ItemId(LevelType::GameLevel);
constexpr int kPeople = ItemId(PopulationType::Population);
constexpr int kPeopleLimit = ItemId(PopulationType::PopulationCeiling);
// From this level on, costs come from what a player earns instead of from the cost column, and the
// people needed come from the homes instead of from needs.
constexpr int kLateLevel = 25;

// The length of copies is how many of the building a player may have, and each element is the
// level at which that copy opens. An empty list keeps the building out of the shop, though its
// name and record still exist.
struct BuildingRow {
  int id = 0;
  std::string name;
  BuildingType kind = BuildingType::Tenement;
  engine::Vec3 size{1, 0, 1};
  std::vector<int> copies;
  int time = 0;
  std::vector<ItemConf> cost;
  int late = 0;
  std::vector<ItemConf> finish;
  int people = 0, limit = 0, needs = 0, exp = 0;
  std::string place;
  FIELDS(id, name, kind, size, copies, time, cost, late, finish, people, limit, needs, exp, place)
};

// A level of 0 means that the decoration is no longer on offer, see ReadDecorations.
struct DecorationRow {
  int id = 0;
  std::string name;
  GarnishType tab = GarnishType::All;
  engine::Vec3 size{1, 0, 1};
  int level = 0;
  std::vector<ItemConf> cost;
  int theme = 0, score = 0;
  FIELDS(id, name, tab, size, level, cost, theme, score)
};

// Rows of one find have to stand together in the sheet, as ReadFinds compares each row with the
// last find only.
struct YieldRow {
  int find = 0, weight = 0;
  std::vector<ItemConf> rewards;
  FIELDS(find, weight, rewards)
};

// Levels also bring one more of what the player knows. That comes after what is new.
void AddFurtherCopies(const std::vector<BuildingConfData>& buildings, LevelConfData& level) {
  // The count check below keeps out a building whose first copy opens at this level, as Unlock has
  // listed it already, and one that opens two copies at once.
  for (const BuildingConfData& building : buildings) {
    const bool isMore = std::ranges::any_of(building.buildConfig, [&](const BuildConfig& copy) {
      const UnlockCondition* opens = FindRow(copy.unlockCondition, &UnlockCondition::id, kLevel);
      return opens && opens->num == level.level;
    });
    if (isMore && std::ranges::count(level.unlockBuilds, building.id) == 0)
      level.unlockBuilds.push_back(building.id);
  }
}

// Late workshops and pens need all the people that homes up to their level can hold, but for a small home: so
// each home is built for something.
int PeopleFor(const BuildingRow& row, int copy, int level, const std::vector<BuildingRow>& all) {
  // Early copies ask for half of needs more each time, rounded down: with needs of 10, copies 1, 2
  // and 3 want 10, 15 and 20 people.
  constexpr int kSpare = 10;
  const bool works = row.kind == BuildingType::Factory || row.kind == BuildingType::Till;
  if (!works || level < kLateLevel) return row.needs * (copy + 1) / 2;
  // Each home counts once for every copy open by then. One that houses 20 with copies at levels 1,
  // 5 and 30 adds 40 at level 25, and kSpare then comes off the sum.
  int people = 0;
  for (const BuildingRow& home : all)
    people += home.people * int(std::ranges::count_if(home.copies, [=](int from) { return from <= level; }));
  return people - kSpare;
}

// Late buildings are saved for, and so worth a good piece of a level's way.
int StarsFor(const BuildingRow& row, int level, const std::vector<ItemConf>& cost) {
  // 900 coins give 100 stars. The exp column holds up to level 10, and later for whatever costs no
  // coins.
  constexpr int kFirstLevels = 10, kCoinsPerStar = 9;
  const ItemConf* coins = FindRow(cost, &ItemConf::id, kCoinKey);
  return level <= kFirstLevels || !coins ? row.exp : coins->num / kCoinsPerStar;
}

// Leaves out zero amounts, so that an empty column makes no entry in the game's lists.
void AddSome(std::vector<ItemConf>& list, int id, int num) {
  if (num) list.push_back({id, num});
}

}  // namespace

// The name is known to the sheets from here on, so whatever is read later can use it. The
// reference points into detailList and holds only until the next building is added.
BuildingConfData& Content::AddBuilding(int id, const std::string& name, engine::Vec3 size,
                                       BuildingType kind) {
  sheets.names.Add(name, id);
  BuildingConfData& building = buildings.buildingDetailV2.detailList.emplace_back();
  building.id = id;
  building.name = name;
  building.bounds = size;
  building.buildingType = kind;
  return building;
}

// Collects by level, in the order of the calls, until ReadLevels copies it into the level records.
// Buildings and all other things go to separate lists.
void Content::Unlock(int id, int level) {
  LevelConfData& unlocks = unlocks_[level];
  (TypeOfItem(id) == ItemType::Build ? unlocks.unlockBuilds : unlocks.unlockItems).push_back(id);
}

// Makes one BuildConfig for each copy, with its own conditions, cost and rewards. All rows are
// read first because PeopleFor looks at every home, also at those further down the sheet.
void Content::ReadBuildings() {
  const auto rows = sheets.Read<BuildingRow>("buildings");
  for (const BuildingRow& row : rows) {
    BuildingConfData& building = AddBuilding(row.id, row.name, row.size, row.kind);
    building.count = int(row.copies.size());
    building.isShow = row.copies.empty() ? BuildOpenType::Close : BuildOpenType::Open;
    // Only the first copy is news for its level. AddFurtherCopies finds the others through their
    // conditions.
    if (!row.copies.empty()) Unlock(row.id, row.copies.front());
    for (int level : row.copies) {
      BuildConfig& copy = building.buildConfig.emplace_back();
      // The new copy is in the list already, so the number starts at 1.
      const int before = copy.cnt = int(building.buildConfig.size());
      copy.buildTime = row.time;
      copy.buildPos = row.place;
      // The level has to stay the first condition: ReadItems takes the fish farm's level from the
      // front of this list.
      copy.unlockCondition.push_back({1, kLevel, level});
      if (row.needs) copy.unlockCondition.push_back({1, kPeople, PeopleFor(row, before, level, rows)});
      // Late copies cost coins alone. For early ones each amount grows like the people: 100
      // becomes 100, 150, 200.
      if (level >= kLateLevel)
        AddSome(copy.costBeforeList, kCoinKey, row.late * EarnedAMinute(level));
      else
        for (const ItemConf& cost : row.cost)
          copy.costBeforeList.push_back({cost.id, cost.num * (before + 1) / 2});
      copy.costAfterList = row.finish;
      AddSome(copy.rewardList, kPeople, row.people);
      AddSome(copy.rewardList, kPeopleLimit, row.limit);
      // StarsFor looks for the coins in costBeforeList, so this has to follow the cost.
      AddSome(copy.rewardList, kExpKey, StarsFor(row, level, copy.costBeforeList));
    }
  }
}

void Content::ReadDecorations() {
  for (const DecorationRow& row : sheets.Read<DecorationRow>("decorations")) {
    BuildingConfData& decoration = AddBuilding(row.id, row.name, row.size, BuildingType::Garnish);
    decoration.isShow = BuildOpenType::Open;
    decoration.garnishType = row.tab;
    decoration.buildConfig.push_back(
        {.cnt = 1, .unlockCondition = {{1, kLevel, row.level}}, .costBeforeList = row.cost});
    // Decorations without a score get no entry here, so their theme isn't passed on either.
    if (row.score) buildings.buildingDetailV2.decorationExtInfo[row.id] = {row.theme, row.score};
    if (row.level)
      Unlock(row.id, row.level);
    else
      decoration.startTime = decoration.endTime = 1;  // a season that never comes again
  }
}

void Content::ReadFinds() {
  std::vector<ResourceBuilding>& finds = buildings.buildingDetailV2.resourceBuildings;
  for (const YieldRow& row : sheets.Read<YieldRow>("finds")) {
    if (finds.empty() || finds.back().buildingId != row.find) finds.push_back({row.find, {}});
    finds.back().collectRewards.push_back({row.weight, row.rewards});
  }
}

void Content::ReadLevels() {
  levels.growConfig.levelConfig = sheets.Read<LevelConfData>("levels");
  for (LevelConfData& level : levels.growConfig.levelConfig) {
    // Takes what Unlock has gathered so far, so the readers that call it have to run before. A
    // level without unlocks gets empty lists, and an unlock at a level that has no row in the
    // sheet shows up nowhere.
    level.unlockBuilds = unlocks_[level.level].unlockBuilds;
    level.unlockItems = unlocks_[level.level].unlockItems;
    // After the assignment above, which would otherwise overwrite the further copies.
    AddFurtherCopies(buildings.buildingDetailV2.detailList, level);
    level.rewards = game::WorthAt(level.level, level.rewards);
  }
  levels.guideList = sheets.Read<GuideData>("guides");
  levels.softGuideConfig = sheets.Read<SoftGuideData>("hints");
  levels.Init();
  buildings.Init();
}

}  // namespace server
