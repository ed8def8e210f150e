// The island's land, its workers, trade, and what goes on in the world around it.
#include "server/content/Content.h"

#include <random>

#include "game/rules/GridUtil.h"
#include "server/Calendar.h"

namespace server {

using namespace game;

namespace {

// A block of plots: x and z are the cell where it begins, while columns and rows count plots, not
// cells.
struct PlotRow {
  int x = 0, z = 0, columns = 0, rows = 0;
  FIELDS(x, z, columns, rows)
};
// Holds from the plot numbered from until the next row's from, so rows have to go upwards.
struct ExpansionRow {
  int from = 0, people = 0, time = 0;
  std::vector<ItemConf> cost, reward;
  FIELDS(from, people, time, cost, reward)
};
struct RegionRow {
  int id = 0;
  std::string cell, size;
  int level = 0, people = 0, time = 0;
  std::vector<ItemConf> cost;
  FIELDS(id, cell, size, level, people, time, cost)
};
// Joined to its region by number in ReadMap.
struct RegionUnitRow {
  int region = 0, unit = 0;
  std::string cell;
  int dir = 0;
  FIELDS(region, unit, cell, dir)
};

struct StartItemRow {
  ItemConf item;
  FIELDS(item)
};

struct WorkerRow {
  int id = 0;
  std::string name;
  int career = 0, level = 0, first = 0, last = 0;
  std::vector<int> works, stations;
  FIELDS(id, name, career, level, first, last, works, stations)
};
// One stage for workers of every career. The columns work and station pick from the lists in the
// worker's own row.
struct WorkerLevelRow {
  int level = 0, capacity = 0, recover = 0, use = 0;
  int work = 0, station = 0;  // which of the worker's, from 1
  std::vector<ItemConf> cost;
  FIELDS(level, capacity, recover, use, work, station, cost)
};
// The list's element of that number alone, counted from 1; nothing when there is none.
std::vector<int> Nth(const std::vector<int>& list, int number) {
  return number >= 1 && number <= std::ssize(list) ? std::vector{list[size_t(number) - 1]}
                                                   : std::vector<int>();
}
// For the skill that saves time, level is also the number of the station that it works on, see
// ReadWorkers.
struct WorkerSkillRow {
  int skill = 0, level = 0, value = 0, npcLevel = 0;
  std::vector<ItemConf> cost;
  FIELDS(skill, level, value, npcLevel, cost)
};

// Three reward tracks share the sheet "progress", and this column says where a row goes.
enum class RewardTrack { Gifts, Planes, Expedition };
struct ProgressRow {
  RewardTrack track = RewardTrack::Gifts;
  int id = 0, prog = 0, goodsId = 0;
  std::vector<ItemConf> rewardList;
  FIELDS(track, id, prog, goodsId, rewardList)
};
struct SignRow {
  int group = 0, dayIndex = 0;
  std::vector<ItemConf> rewardsList;
  FIELDS(group, dayIndex, rewardsList)
};
// The game is told of them all in advance: fifteen years of them.
constexpr int kFactoryEvents = 60;
// Thirteen weeks, a quarter of a year. Sixty of them make 5460 days.
constexpr int64_t kFactoryEventLength = 13 * 7 * kDay;
struct FactoryEventRow {
  int event = 0, itemId = 0, buildTime = 0, limit = 0;
  std::vector<ItemConf> costs, rewards;
  FIELDS(event, itemId, buildTime, limit, costs, rewards)
};
struct LifeRow {
  int stage = 0, modelStage = 0, maxVal = 0;
  std::vector<int> buffs;
  FIELDS(stage, modelStage, maxVal, buffs)
};

// In good there is one number for each island or a shared one, see OnIsland. The places in before
// are those that this one waits for.
struct PlaceRow {
  int id = 0;
  std::vector<int> good;
  int area = 0;
  std::vector<int> before;
  int opens = 0;
  std::vector<int> pos;
  int talk = 0;
  FIELDS(id, good, area, before, opens, pos, talk)
};
// A taskId of 0 leaves the task out on that island.
struct IslandTaskRow {
  std::vector<int> taskId;
  std::vector<ItemConf> obtainItem;
  int unlockItem = 0;
  std::string taskTitle, taskDesc;
  FIELDS(taskId, obtainItem, unlockItem, taskTitle, taskDesc)
};

// Where a cell names several, they are for the first island, the second and the third.
int OnIsland(int island, const std::vector<int>& each) {
  // The last value holds for all further islands: {7, 9} gives 7, 9 and 9, and {7} gives 7 each
  // time. An empty cell throws std::out_of_range, as the index wraps round to a huge number.
  return each.at(std::min(size_t(island), each.size()) - 1);
}

// Swaps x and z everywhere, so places keep their neighbours and stay inside their areas. Places
// hold numbers, but areas hold text, which has to be taken apart and written again: "4,0,9"
// becomes "9,0,4". Sizes have to turn too, or an area would no longer cover its places.
void TurnOver(IslandConfData& island) {
  for (IslandLayoutConfData& place : island.layout) std::swap(place.pos.at(0), place.pos.at(2));
  const auto turned = [](const std::string& cell) {
    const IVec3 own = GridUtil::GetPos(cell);
    return fmt::format("{},{},{}", own.z, own.y, own.x);
  };
  for (IsLandAreaConfData& area : island.areas) {
    area.pos = turned(area.pos);
    area.size = turned(area.size);
  }
}

// Within each area. The tree of the first lesson stays, and so does what others wait for, and what is larger
// than a cell.
void Mingle(IslandConfData& island, const std::vector<IslandGoodsData>& goods) {
  // Only positions change hands. Ids, goods and conditions stay with their places, so the tasks
  // still find them.
  constexpr int kFirstTree = 4;
  constexpr std::string_view kLarge[] = {"fallen_trunk", "great_rock"};
  // Has to be complete before any place is chosen, since a place can be awaited by one that stands
  // earlier or later in the list.
  std::set<int> awaited{kFirstTree};
  for (const IslandLayoutConfData& place : island.layout)
    awaited.insert(place.beforeIds.begin(), place.beforeIds.end());
  // Pointers into island.layout, so nothing may be added to that list until the shuffle is done.
  std::map<int, std::vector<IslandLayoutConfData*>> areas;
  for (IslandLayoutConfData& place : island.layout) {
    // Every goodId of the layout needs a row in the goods, as the result is used at once.
    const IslandGoodsData* good = game::FindRow(goods, &IslandGoodsData::goodId, place.goodId);
    if (good->type == IslandGoodsType::Common && place.beforeIds.empty() && !awaited.contains(place.id) &&
        std::ranges::count(kLarge, good->key) == 0)
      areas[place.areaId].push_back(&place);
  }
  // The seed is fixed and the areas come in the order of the map, so the island is the same at
  // every start. Another seed or one more draw would move things on islands that players already
  // know. The shuffle is written out because std::shuffle may give different results with
  // different standard libraries.
  std::minstd_rand random(3);
  for (auto& [area, places] : areas)
    for (size_t i = places.size(); i > 1; --i) std::swap(places[i - 1]->pos, places[random() % i]->pos);
}

// The rows with snow describe the same times of day once more, with another look.
struct DayRow {
  int id = 0;
  bool snow = false;
  int from = 0, to = 0;
  bool lamps = false;
  float intensity = 0;
  std::string light, sky, equator, ground, skybox, lawn, sea;
  FIELDS(id, snow, from, to, lamps, intensity, light, sky, equator, ground, skybox, lawn, sea)
};

// The last row when its number is that one, else a new row.
template <class Row>
Row& RowFor(std::vector<Row>& rows, int Row::*number, int value) {
  // Groups rows that stand together. If a number comes back after another one, it gets a second
  // entry. The reference holds until the next row is added.
  if (rows.empty() || rows.back().*number != value) rows.emplace_back().*number = value;
  return rows.back();
}

// What comes day by day, and step by step.
void ReadActivities(const Sheets& sheets, ActivityConfig& activities) {
  // The three lists have the same type, so one path fills them. Each is compared with its own last
  // entry, so rows of different tracks may mix, but those of one id within a track have to stay
  // together.
  for (const ProgressRow& row : sheets.Read<ProgressRow>("progress")) {
    auto& tracks = row.track == RewardTrack::Gifts    ? activities.dragonGift.detailList
                   : row.track == RewardTrack::Planes ? activities.planeProgTask.detailList
                                                      : activities.landConfig.progDetail;
    RowFor(tracks, &DragonGiftDetail::id, row.id)
        .rewardConfig.push_back({row.prog, row.goodsId, row.rewardList});
  }
  for (const SignRow& row : sheets.Read<SignRow>("daily_sign"))
    RowFor(activities.dailySign.detailList, &SignGroup::group, row.group)
        .detail.rewardConfig.push_back({row.dayIndex, row.rewardsList});
  // A single entry holds the chests for all days.
  activities.dailyTaskConfig.detailList.emplace_back().detail.chestConfig =
      sheets.Read<ChestConfig>("task_chests");
  activities.npcStealData.dailyCount = 5;
  activities.isLandEnergyConfig.energyPatio = 1;
  activities.isLandEnergyConfig.energyRecommend = sheets.Read<EnergyRecommend>("stamina_bands");
}

// The decoration factory's events come round in turn.
void ReadFactoryEvents(const Sheets& sheets, ActivityProductConfig& decorationFactory) {
  const std::vector<FactoryEventRow> made = sheets.Read<FactoryEventRow>("factory_events");
  // The highest event number is taken as how many kinds there are. The sheet needs at least one
  // row, and a number left out would give an event without products.
  const int kinds = std::ranges::max(made, {}, &FactoryEventRow::event).event;
  for (int number = 1; number <= kFactoryEvents; ++number) {
    ActivityProductDetailList& event = decorationFactory.activityProduct.detailList.emplace_back();
    event.id = number;
    // Events follow each other without a gap from kEpoch on. Each ends 1 before the next starts,
    // so no two overlap.
    event.startTime = kEpoch + (number - 1) * kFactoryEventLength;
    event.endTime = event.startTime + kFactoryEventLength - 1;
    // A copy, because its rewards are changed below and the same row serves again in a later
    // round.
    for (FactoryEventRow row : made) {
      // With three kinds, event 4 shows the products of the first again.
      if (row.event != (number - 1) % kinds + 1) continue;
      // The product itself comes first, before the extra rewards of the sheet.
      row.rewards.insert(row.rewards.begin(), {row.itemId, 1});
      event.detail.productConfig.push_back({row.itemId, row.buildTime, row.limit, row.costs, row.rewards});
    }
  }
  decorationFactory.Init();
}

}  // namespace

// Builds the plots, what each costs to open, and the locked regions, and then reads what a new
// player starts with.
void Content::ReadMap() {
  // A plot is 3 cells wide, so a block at x 10 with two columns has plots at 10 and 13. The
  // numbers run on through all blocks in the order of the sheet: a block added in the middle
  // renumbers the plots behind it, and the expansions go by these numbers.
  constexpr int kPlotSize = 3;
  auto& plots = layout.mapConfig.mapPos;
  for (const PlotRow& block : sheets.Read<PlotRow>("plots"))
    for (int row = 0; row < block.rows; ++row)
      for (int column = 0; column < block.columns; ++column)
        plots.emplace_back(int(plots.size()) + 1,
                           fmt::format("{},0,{}", block.x + column * kPlotSize, block.z + row * kPlotSize));

  const std::vector<ExpansionRow> expansions = sheets.Read<ExpansionRow>("expansions");
  // The first row holds from plot 1, whatever its from says. The step below moves on by one row at
  // most, so two rows mustn't have the same from.
  size_t current = 0;
  std::vector<ItemConf> reward;  // of the plot before: when one pays, the next one's row is up already
  // One entry more than there are plots, so that the reward of the last one has an entry to stand
  // in.
  for (int index = 1; index <= int(plots.size()) + 1; ++index) {
    if (current + 1 < expansions.size() && expansions[current + 1].from == index) ++current;
    const ExpansionRow& row = expansions[current];
    // Puts the reward of the plot before into this entry and keeps this plot's own for the next.
    // The first entry gets none.
    layout.mapConfig.unlockConfigs.push_back(
        {index, row.people, row.cost, row.time, std::exchange(reward, row.reward)});
  }

  for (const RegionRow& row : sheets.Read<RegionRow>("regions")) {
    auto& region = layout.lockRegionConfig.detailList.emplace_back();
    region.regionId = row.id;
    region.pos = row.cell;
    region.size = row.size;
    region.costTime = row.time;
    region.costs = row.cost;
    // The level is always asked for, the people only when the sheet names a number.
    region.conditions = {{ItemId(LevelType::GameLevel), row.level}};
    if (row.people) region.conditions.push_back({ItemId(PopulationType::Population), row.people});
  }
  // Units whose region isn't in the sheet of regions are left out without an error.
  for (const RegionUnitRow& row : sheets.Read<RegionUnitRow>("region_units"))
    for (auto& region : layout.lockRegionConfig.detailList)
      if (region.regionId == row.region) region.detail.unitList.push_back({row.unit, row.cell, row.dir});
  layout.Init();

  startUnits = sheets.Read<StartUnit>("start_units");
  startRoads = sheets.Read<StartRoad>("start_roads");
  for (const StartItemRow& row : sheets.Read<StartItemRow>("start_items")) startItems.push_back(row.item);
}

// Also changes the buildings: stations get a further condition on their copies, so ReadBuildings
// has to come first.
void Content::ReadWorkers() {
  // The one skill that is tied to a station. The others get 0 for it.
  constexpr int kReduceTime = 1;
  const std::vector<NpcFashionsData> wardrobe = sheets.Read<NpcFashionsData>("skins");
  const std::vector<WorkerLevelRow> stages = sheets.Read<WorkerLevelRow>("npc_levels");
  const std::vector<WorkerSkillRow> skills = sheets.Read<WorkerSkillRow>("npc_skills");
  for (const WorkerLevelRow& row : stages)
    npcs.baseConfig.energyConfig.levelStages.push_back({row.level, row.capacity, row.recover, row.use});
  // The cost of a skill is the same for all workers, so it stands once in the base config and not
  // with each of them.
  for (const WorkerSkillRow& row : skills)
    RowFor(npcs.baseConfig.skillUpgradeCost, &SkillUpgradeCost::skillId, row.skill)
        .upgradeCost.push_back({row.level, row.cost});

  for (const WorkerRow& row : sheets.Read<WorkerRow>("npcs")) {
    sheets.names.Add(row.name, row.id);
    NpcDetail& worker = npcs.npcInfo.npcDetail.emplace_back();
    worker.id = row.id;
    worker.npcType = row.career;
    worker.desc = row.name;
    // Shared by all workers of a career. The first of them in the sheet fills it, and his stations
    // count for the whole career.
    auto& costs = npcs.baseConfig.npcUpgradeConfig[row.career].upgradeCost;
    // Has to be asked before the loop, as costs is no longer empty after the first stage.
    const bool isNewCareer = costs.empty();
    for (const WorkerLevelRow& stage : stages) {
      // Goes evenly from first to last: with 10, 50 and five stages, level 1 gives 10, level 3
      // gives 30 and level 5 gives 50. Fractions are cut off. There have to be at least two
      // stages, with levels from 1 up without gaps.
      const int faster = row.first + (row.last - row.first) * (stage.level - 1) / int(stages.size() - 1);
      worker.detail.levelConfig.push_back({stage.level, faster, Nth(row.works, stage.work), row.level});
      if (!isNewCareer) continue;
      // Each copy of these buildings gets a condition of type 2, whose id joins the level before
      // this stage with the career: career 3 at stage 4 gives 303.
      const std::vector<int> stations = Nth(row.stations, stage.station);
      costs.push_back({stage.level, stations, stage.cost});
      // Nobody buys a station that none of their workers is about to need.
      for (BuildingConfData& building : buildings.buildingDetailV2.detailList)
        if (std::ranges::count(stations, building.id) > 0)
          for (BuildConfig& copy : building.buildConfig)
            copy.unlockCondition.push_back({2, 100 * (stage.level - 1) + row.career, 1});
    }
    for (NpcFashionsData fashion : wardrobe) {
      // The worker is in the list already, so the first one's skins start at 100: skin 2 of the
      // third worker becomes 302. Skin ids in the sheet have to stay below 100 to be unique.
      fashion.id += 100 * int(npcs.npcInfo.npcDetail.size());
      fashion.npcId = row.id;
      npcs.npcFashion.fashionList.push_back(fashion);
    }
    for (const WorkerSkillRow& skill : skills) {
      auto& learnt = RowFor(worker.detail.skillInfos, &NpcDetailInner::SkillInfo::skillId, skill.skill);
      learnt.skillType = skill.skill;
      // For the time skill, level 2 stands for the worker's second station. Any other skill asks
      // for number 0, which Nth answers with an empty list.
      const std::vector<int> station = Nth(row.stations, skill.skill == kReduceTime ? skill.level : 0);
      learnt.levelStages.push_back(
          {skill.level, skill.value, skill.npcLevel, station.empty() ? 0 : station[0]});
    }
  }
  npcs.npcAction.npcStealInfo.stealFailStamina = 1;  // of the tries of a day
  npcs.baseConfig.energyConfig.workMinEnergy = 5;
}

// These sheets have the fields of the game's own records as columns, so they need no row types in
// between. Each Init comes after its lists are filled.
void Content::ReadTrade() {
  payment.skuConfDatas = sheets.Read<SkuConfData>("packs");
  payment.exchangeConfig.exchangeInfo = sheets.Read<ExchangeConfData>("exchanges");
  payment.exchangeConfig.timeeExchange = sheets.Read<TimeCostConfData>("time_prices");
  payment.Init();
  trade.orderUnlockList = sheets.Read<UnlockOrderConfData>("order_slots");
  trade.unlockTradeSlotList = sheets.Read<TradingSlot>("stall_slots");
  trade.Init();
  friendship.intimacyShowList = sheets.Read<IntimacyConfigConfData>("friendship");
  friendship.goalsOfDay = sheets.Read<GoalOfDayConfData>("good_day");
  cloverChests.cloverChestList = sheets.Read<ProbilityRewardConfData>("clover_chests");
}

// The simple sheets go straight into the records, while activities, factory events and life stages
// are put together from rows.
void Content::ReadEvents() {
  leagues.leagueTypeTargetItems = sheets.Read<RotationLeagueMatchConfData>("leagues");
  leagues.personalLeagueRwd = sheets.Read<LeagueMatchConfData>("league_rewards");
  leagues.guildRankRwd = sheets.Read<GuildLeagueConfData>("clan_league_rewards");
  achievements.medalShowConfig = sheets.Read<MedalInfoConfData>("medals");
  achievements.achvTaskShowConfig = sheets.Read<AchievementConfData>("achievements");
  achievements.Init();

  ReadActivities(sheets, activities);
  ReadFactoryEvents(sheets, decorationFactory);
  for (const LifeRow& row : sheets.Read<LifeRow>("life_stages")) {
    lifeTree.lifeStage.push_back({row.stage, row.modelStage, row.maxVal, {{100, row.buffs}}});
    // The last row wins, so the stages have to go upwards for this to be the highest value.
    lifeTree.lifeMax = row.maxVal;
  }

  gamePlay.playChestConfigList = sheets.Read<GameplayChestConfigConfData>("game_chests");
  gamePlay.fishShowConfig.fishItem = sheets.Read<FishItem>("fishing_line");
  gamePlay.fishShowConfig.fishInfo = sheets.Read<FishInfo>("fish");
  gamePlay.fishShowConfig.baitInfo = sheets.Read<BaitInfoConfData>("fishing_baits");
  gamePlay.fishShowConfig.behaviorInfo = sheets.Read<BehaviorInfoConfData>("fishing_moves");
  gamePlay.Init();
}

// The island, and two others made from it: the second is turned over its diagonal, and on the third all that
// can be cleared away has changed places with its neighbours. What has to be done, and where one gets by it,
// stays the same, but the tasks lead another way. How many of them expeditions go to, one after the other,
// stands in events.csv.
void Content::ReadIslands() {
  constexpr int kLayouts = 3;
  islands.islandGoods = sheets.Read<IslandGoodsData>("island_goods");
  islands.isLandConversation = sheets.Read<IslandConversationData>("island_talk");
  const std::vector<PlaceRow> places = sheets.Read<PlaceRow>("island_places");
  const std::vector<IslandTaskRow> tasks = sheets.Read<IslandTaskRow>("island_tasks");
  for (int number = 1; number <= kLayouts; ++number) {
    // Each island is made in full from the same rows, and only then changed.
    IslandConfData& island = islands.islandInfo[number];
    island.islandId = number;
    // The number of a task differs from island to island, and 0 skips it.
    for (const IslandTaskRow& row : tasks)
      if (const int id = OnIsland(number, row.taskId))
        island.tasks.push_back({id, row.obtainItem, row.unlockItem, row.taskTitle, row.taskDesc});
    // Since the islands number the tasks differently, the order of the sheet isn't the order of
    // the tasks.
    std::ranges::sort(island.tasks, {}, &IsLandTaskConfData::taskId);
    // Read anew for each island, since TurnOver changes the areas in place.
    island.areas = sheets.Read<IsLandAreaConfData>("island_areas");
    for (const PlaceRow& row : places)
      island.layout.push_back(
          {number, row.id, OnIsland(number, row.good), row.area, row.before, row.opens, row.pos, row.talk});
    // Both need the whole layout, so they come after the loop above. The first island stays as the
    // sheets have it.
    if (number == 3) Mingle(island, islands.islandGoods);
    if (number == 2) TurnOver(island);
  }
  islands.Init();
}

void Content::ReadDay() {
  for (const DayRow& row : sheets.Read<DayRow>("day")) {
    // The hours are taken from the rows without snow alone, or each time of day would be listed
    // twice.
    if (!row.snow) base.environmentTime.details.push_back({row.id, row.from, row.to});
    EnvironmentMode& mode = daylight.modeConfig.detailList.emplace_back();
    // 0 without snow and 1 with it. Each row makes an entry of its own, so several entries share a
    // modeId and differ in environmentType.
    mode.modeId = row.snow;
    mode.environments.environmentType = row.id;
    EnvironmentData& look = mode.environments.environmentData;
    look.isOpenLight = row.lamps;
    look.lightIntensity = row.intensity;
    look.lightColor = row.light;
    look.ambientSkyColor = row.sky;
    look.ambientEquatorColor = row.equator;
    look.ambientGroundColor = row.ground;
    look.redOutRedInValue = look.blueOutBlueInValue = 100;
    look.skyBoxMatPath = row.skybox;
    constexpr int kColor = 2;
    look.matDatas = {{"MapGrass_V2_Mat", {{"_Color", row.lawn, "", kColor}}},
                     {"MapSea_Mat", {{"_Color", row.sea, "", kColor}}}};
  }
}

}  // namespace server
