// The whole world of the sheets: what one of them names has to exist in the others, and a player has to get
// everywhere with what the levels so far have opened.
#include "server/content/Content.h"

#include <filesystem>
#include <regex>
#include <set>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/art/icons/Icons.h"
#include "game/config/records/ConfigEnums.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"

namespace server {
namespace {

using namespace engine;
using namespace game;

// Calls the function with every pile of items in a record, however deep.
void EachPile(const FieldType& type, const void* value,
              const std::function<void(const ItemConf&)>& function) {
  if (&type == &FieldKind<ItemConf>::type) return function(*static_cast<const ItemConf*>(value));
  if (type.kind == FieldType::Kind::Record) {
    for (const Field& field : static_cast<const RecordType&>(type).record().Fields())
      EachPile(*field.type, field.In(value), function);
  } else if (type.kind == FieldType::Kind::List) {
    const auto& list = static_cast<const ListType&>(type);
    for (size_t i = 0; i < list.count(value); ++i)
      EachPile(*list.element, list.at(const_cast<void*>(value), i), function);
  } else if (type.kind == FieldType::Kind::Map) {
    const auto& map = static_cast<const MapType&>(type);
    std::function<void(const void*)> visit = [&](const void* entry) {
      EachPile(*map.value, entry, function);
    };
    map.each(value, &visit, [](void* visit, std::string_view, const void* entry) {
      (*static_cast<std::function<void(const void*)>*>(visit))(entry);
    });
  }
}

class ContentTest : public testing::Test {
 protected:
  template <class... Roots>
  void EachPileOf(const std::function<void(const ItemConf&)>& function, const Roots&... roots) {
    (EachPile(FieldKind<Roots>::type, &roots, function), ...);
  }
  const std::vector<BuildingConfData>& Buildings() { return content_.buildings.buildingDetailV2.detailList; }

  // The level at which the player meets a building or an item; 99 for what comes in other ways.
  int LevelOf(int id) {
    for (const LevelConfData& level : content_.levels.growConfig.levelConfig)
      for (const auto* list : {&level.unlockBuilds, &level.unlockItems})
        if (std::ranges::count(*list, id)) return level.level;
    return 99;
  }

  engine::Run run_;
  Content content_;
};

TEST_F(ContentTest, PilesAreOfThingsThatThereAre) {
  const auto& c = content_;
  int piles = 0;
  EachPileOf(
      [&](const ItemConf& pile) {
        ++piles;
        EXPECT_GT(pile.num, 0) << pile.id;
        if (TypeOfItem(pile.id) == ItemType::Product) EXPECT_TRUE(c.items.GetOrDefault(pile.id)) << pile.id;
        if (TypeOfItem(pile.id) == ItemType::Build) EXPECT_TRUE(c.buildings.GetOrDefault(pile.id)) << pile.id;
      },
      c.achievements, c.activities, c.islands, c.decorationFactory, c.buildings, c.cloverChests, c.gamePlay,
      c.items, c.layout, c.leagues, c.levels, c.npcs, c.payment, c.slots, c.cards, c.warehouses, c.trade);
  EXPECT_GT(piles, 1000);
}

TEST_F(ContentTest, TheNumbersInTheCodeMeanWhatTheySay) {
  const std::pair<int, const char*> buildings[] = {
      {kFarmhouse, "farmhouse"}, {kPlowland, "farmland"},      {kBakery, "bakery"},
      {kFeedMill, "feed_mill"},  {kProductStash, "warehouse"}, {kCropStash, "barn"},
      {kTemporaryStash, "silo"}, {kGrocery, "grocery"},        {kHarbor, "harbor"},
      {kTree, "tree"},           {kBridge, "bridge"},          {kBeeFarm, "bee_farm"},
      {kFishFarm, "fish_farm"}};
  for (const auto& [id, name] : buildings) {
    const BuildingConfData* building = content_.buildings.GetOrDefault(id);
    EXPECT_EQ(building ? building->name : "", name) << id;
  }
  for (const int id : {kWheat, kMilk, kEgg, kWool, kDuckDown, kPork, kRotItemKey, kFishMeat})
    EXPECT_TRUE(content_.items.GetOrDefault(id)) << id;
}

TEST_F(ContentTest, ThereArePeopleEnoughForWhatALevelOpens) {
  const auto needed = [](const BuildConfig& copy, int id) {
    const UnlockCondition* condition = FindRow(copy.unlockCondition, &UnlockCondition::id, id);
    return condition ? condition->num : 0;
  };
  // From all that can be built up to that level.
  const auto gained = [&](int id, int level) {
    int sum = 0;
    for (const BuildingConfData& building : Buildings())
      for (const BuildConfig& copy : building.buildConfig)
        if (const ItemConf* reward = FindRow(copy.rewardList, &ItemConf::id, id))
          sum += needed(copy, kLevelKey) <= level ? reward->num : 0;
    return sum;
  };
  const int firstLimit = FindRow(content_.startItems, &ItemConf::id, kPopulationCeilingKey)->num;
  for (const BuildingConfData& building : Buildings())
    for (const BuildConfig& copy : building.buildConfig) {
      const int level = needed(copy, kLevelKey);
      EXPECT_LE(needed(copy, kPopulationKey),
                std::min(gained(kPopulationKey, level), firstLimit + gained(kPopulationCeilingKey, level)))
          << building.name << " " << copy.cnt;
    }
}

TEST_F(ContentTest, GoodsCanBeMadeWhenTheyAreUnlockedAndArePaidFor) {
  for (const BuildingConfData& building : Buildings()) {
    if (building.buildingType == BuildingType::IsLandFactory) continue;  // it lives on what is found there
    for (const int product : building.productIdList) {
      const ItemConfData& item = *content_.items.GetOrDefault(product);
      SCOPED_TRACE(item.name);
      EXPECT_LE(LevelOf(building.id), LevelOf(product)) << building.name;
      int cost = 0;
      for (const ItemConf& part : item.costList) {
        if (part.id == ItemId(CurrencyType::Coin)) {
          cost += part.num;
          continue;
        }
        const ItemConfData& need = *content_.items.GetOrDefault(part.id);
        // The first cows live on what the player is given, until the mill comes.
        const bool isGiven = FindRow(content_.startItems, &ItemConf::id, part.id);
        EXPECT_LE(LevelOf(part.id), LevelOf(product) + (isGiven ? 2 : 0)) << need.name;
        EXPECT_LT(need.buildTime, 86400);
        cost += part.num * need.sellList[0].num;
      }
      ASSERT_FALSE(item.collectRewards.empty());
      const ItemConf yield = item.collectRewards[0];
      EXPECT_GT(content_.items.GetOrDefault(yield.id)->sellList[0].num * yield.num, cost);
      EXPECT_GT(item.buildTime, 30) << "that could be skipped for free, again and again";
    }
  }
}

TEST_F(ContentTest, ALevelBringsTheCoinsForWhatItOpens) {
  const auto coinsOf = [](const std::vector<ItemConf>& items) {
    const ItemConf* coins = FindRow(items, &ItemConf::id, kCoinKey);
    return coins ? coins->num : 0;
  };
  const auto priceOf = [&](int id) { return content_.items.GetOrDefault(id)->sellList[0].num; };
  const auto& levels = content_.levels.growConfig.levelConfig;
  // All that is known is made equally long, and half of it is sold to the warehouse, half by orders.
  constexpr double kPay = (1 + 1.5) / 2;
  double coinsASecond = 0, expASecond = 0, earned = coinsOf(content_.startItems), spent = 0;
  for (size_t i = 0; i + 1 < levels.size(); ++i) {
    const int level = levels[i].level;
    for (const BuildingConfData& building : Buildings()) {
      for (const int product : building.productIdList) {
        if (!std::ranges::count(levels[i].unlockItems, product)) continue;
        const ItemConfData& item = *content_.items.GetOrDefault(product);
        double gain = item.collectRewards[0].num * priceOf(item.collectRewards[0].id) * kPay;
        for (const ItemConf& part : item.costList)
          gain -= part.num * (part.id == kCoinKey ? 1 : priceOf(part.id));
        coinsASecond += gain / item.buildTime;
        expASecond += double(FindRow(item.collectRewards, &ItemConf::id, kExpKey)->num) / item.buildTime;
      }
      if (building.buildingType == BuildingType::Garnish || level == 1) continue;
      for (const BuildConfig& copy : building.buildConfig) {
        const UnlockCondition* opens = FindRow(copy.unlockCondition, &UnlockCondition::id, kLevelKey);
        if (opens && opens->num == level) spent += coinsOf(copy.costBeforeList);
      }
    }
    earned += coinsOf(levels[i].rewards) + (levels[i + 1].exp - levels[i].exp) * coinsASecond / expASecond;
    EXPECT_GE(earned, spent) << "by the end of level " << level;
  }
  EXPECT_GT(spent, 40000);
}

TEST_F(ContentTest, EachFurtherCropIsWorthMoreAHarvest) {
  int last = 0;
  for (const int crop : content_.buildings.GetOrDefault(kPlowland)->productIdList) {
    const ItemConfData& item = *content_.items.GetOrDefault(crop);
    int gain = item.collectRewards[0].num * item.sellList[0].num;
    for (const ItemConf& part : item.costList) gain -= part.num;
    EXPECT_GT(gain, std::exchange(last, gain)) << item.name;
  }
}

TEST_F(ContentTest, TheFirstHarvestOpensTheBakeryAndNobodyIsEverStuck) {
  const ItemConfData& wheat = *content_.items.GetOrDefault(kWheat);
  EXPECT_TRUE(wheat.costList.empty()) << "who has nothing can still sow";
  const int ripe = int(std::ranges::count(content_.startUnits, kWheat, &StartUnit::grows));
  EXPECT_EQ(ripe, 6);
  const auto& levels = content_.levels.growConfig.levelConfig;
  EXPECT_GE(ripe * FindRow(wheat.collectRewards, &ItemConf::id, kExpKey)->num,
            levels[size_t(LevelOf(kBakery) - 1)].exp);
}

TEST_F(ContentTest, EveryLevelOpensSomethingAndTakesLonger) {
  const std::vector<LevelConfData>& levels = content_.levels.growConfig.levelConfig;
  ASSERT_EQ(levels.size(), 30u);
  for (size_t i = 1; i < levels.size(); ++i) {
    EXPECT_EQ(levels[i].level, int(i) + 1);
    EXPECT_FALSE(levels[i].unlockBuilds.empty() && levels[i].unlockItems.empty()) << levels[i].level;
    if (i > 1)
      EXPECT_GT(levels[i].exp - levels[i - 1].exp, levels[i - 1].exp - levels[i - 2].exp) << levels[i].level;
  }
  for (const StorageLevelData& store : content_.warehouses.storeDetail.storeLevelInfos)
    for (size_t i = 1; i < store.levels.size(); ++i) {
      EXPECT_EQ(store.levels[i].level, int(i) + 1) << store.storeType;
      EXPECT_GT(store.levels[i].capacity, store.levels[i - 1].capacity) << store.storeType;
    }
}

// The cells of a building: one of an even size reaches further towards the smaller numbers.
std::vector<std::pair<int, int>> Cells(IVec3 anchor, Vec3 size, int dir) {
  const int x = int(dir % 2 ? size.z : size.x), z = int(dir % 2 ? size.x : size.z);
  std::vector<std::pair<int, int>> cells;
  for (int i = 0; i < x; ++i)
    for (int j = 0; j < z; ++j) cells.emplace_back(anchor.x - x / 2 + i, anchor.z - z / 2 + j);
  return cells;
}

TEST_F(ContentTest, TheIslandHasRoomForWhatStandsThere) {
  std::map<std::pair<int, int>, std::string> taken;
  const auto take = [&](const std::string& name, const std::vector<std::pair<int, int>>& cells) {
    for (const auto& cell : cells) {
      EXPECT_TRUE(taken.emplace(cell, name).second)
          << name << " on " << taken[cell] << " at " << cell.first << "," << cell.second;
      EXPECT_TRUE(cell.first >= 30 && cell.first <= 73 && cell.second >= 41 && cell.second <= 82) << name;
      EXPECT_TRUE(places::IsFirmGround({cell.first, 0, cell.second}) || name == "harbor") << name;
    }
  };
  for (const StartUnit& unit : content_.startUnits) {
    const BuildingConfData& building = *content_.buildings.GetOrDefault(unit.unit);
    take(building.name, Cells(ParseCell(unit.cell), building.bounds, unit.dir));
  }
  for (const auto& region : content_.layout.lockRegionConfig.detailList) {
    const auto cells = Cells(region.Pos(), Vec3(region.Size()), 0);
    take("region", cells);
    std::set<std::pair<int, int>> free(cells.begin(), cells.end());
    for (const auto& unit : region.detail.unitList)
      for (const auto& cell :
           Cells(unit.Pos(), content_.buildings.GetOrDefault(unit.unitId)->bounds, unit.dir))
        EXPECT_EQ(free.erase(cell), 1u) << "region " << region.regionId << " holds " << unit.unitId;
  }

  const auto keepClear = [&](IVec3 cell) { take("a fixed place", {{cell.x, cell.z}}); };
  keepClear(places::kWorkersBirthplace);
  for (const IVec3 cell : places::kTaskWorkerSpots) keepClear(cell);
  for (const IVec3 cell : places::kVisitorSpots) keepClear(cell);
  for (const Vec3 spot : places::kGiftSpots) keepClear(GridUtil::GetCellIndexFromWorldPosition(spot));
  for (const StartRoad& road : content_.startRoads)
    for (const IVec3 cell : CellRect{ParseCell(road.from), ParseCell(road.to)})
      EXPECT_FALSE(taken.contains({cell.x, cell.z})) << "a road under " << (taken[{cell.x, cell.z}]);

  std::set<std::pair<int, int>> land;
  for (const UnlockedPlotData& plot : content_.layout.mapConfig.unlockedPlotDatas)
    for (const auto& cell : Cells(ParseCell(plot.pos), Vec3(3, 0, 3), 0)) {
      EXPECT_TRUE(land.insert(cell).second) << "plot " << plot.id;
      EXPECT_TRUE(places::IsFirmGround({cell.first, 0, cell.second})) << "plot " << plot.id;
      EXPECT_FALSE(cell.first >= 30 && cell.first <= 73 && cell.second >= 41 && cell.second <= 82) << plot.id;
    }
}

TEST_F(ContentTest, ThingsHaveAShapeThatFitsTheirCells) {
  const std::vector<std::string> names = ModelNames();
  const std::set<std::string> models(names.begin(), names.end());
  for (const BuildingConfData& building : Buildings()) {
    ASSERT_TRUE(models.contains(building.name)) << building.name;
    // Leaves may reach over the border, walls may not.
    const float over = IsOneOf(Plants(), building.name) ? 1.6f : 0.1f;
    const Bounds shape = ModelLibrary::Shape(building.name).Whole().GetBounds();
    const Vec3 half = building.bounds * (UnitsPerCell / 2) + over;
    EXPECT_TRUE(glm::all(glm::lessThanEqual(glm::max(-shape.min, shape.max) * Vec3(1, 0, 1), half)))
        << building.name << " needs more than " << building.bounds.x << " by " << building.bounds.z;
  }
  LogCapture log;
  for (const auto* list :
       {&content_.items.productConfig, &content_.items.actIsland, &content_.items.gameplayProps})
    for (const ItemConfData& item : list->detailList)
      EXPECT_TRUE(models.contains(item.name) || !DrawIcon(item.name).image.pixels.empty()) << item.name;
  EXPECT_FALSE(log.Has("no icon"));
}

std::set<int> Places(const std::string& text) {
  std::set<int> places;
  for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
    places.insert(std::atoi(&text[at + 1]));
  return places;
}

TEST_F(ContentTest, TheExpeditionLeadsThroughAllAreasAndNothingStandsInTheWay) {
  std::set<std::string> texts;
  for (const Text& text : content_.texts) texts.insert(text.key);
  std::set<int> talks;
  for (const IslandConversationData& line : content_.islands.isLandConversation) {
    EXPECT_TRUE(texts.contains(line.key)) << line.key;
    talks.insert(line.conversationId);
  }
  for (const auto& [number, island] : content_.islands.islandInfo) {
    std::set<std::pair<int, int>> covered;
    std::set<int> opened{0};
    for (const IslandLayoutConfData& place : island.layout) {
      SCOPED_TRACE(place.id);
      const auto* goods = FindRow(content_.islands.islandGoods, &IslandGoodsData::goodId, place.goodId);
      ASSERT_TRUE(goods);
      const BuildingConfData* building = content_.buildings.GetOrDefault(goods->buildingId);
      ASSERT_TRUE(building || HasModel(goods->key)) << goods->key;
      EXPECT_TRUE(texts.contains(goods->key.empty() ? building->name : goods->key));
      EXPECT_TRUE(place.conversationId == 0 || talks.contains(place.conversationId));
      EXPECT_TRUE(opened.contains(place.areaId)) << "its area opens earlier";
      if (place.unlockArea) EXPECT_TRUE(opened.insert(place.unlockArea).second);
      for (const int before : place.beforeIds) {
        const IslandLayoutConfData& first = *island.layoutDic.Find(before);
        EXPECT_EQ(first.areaId, place.areaId) << "what comes first is at hand";
        EXPECT_EQ(FindRow(content_.islands.islandGoods, &IslandGoodsData::goodId, first.goodId)->time, 0)
            << "and doesn't grow again";
      }

      const IVec2 size = CellsOf(building ? building->name : goods->key);
      const IsLandAreaConfData& area = *island.areaDic.Find(place.areaId);
      const IVec3 middle = ParseCell(area.pos), half = ParseCell(area.size) / 2;
      for (const IVec3 cell : GridUtil::GetCells({place.pos[0], 0, place.pos[2]}, {size.x, 0, size.y})) {
        EXPECT_TRUE(covered.emplace(cell.x, cell.z).second) << "something else stands there";
        const bool isPier = goods->key == "old_pier";  // it reaches out to sea
        EXPECT_TRUE(isPier ||
                    (std::abs(cell.x - middle.x) <= half.x && std::abs(cell.z - middle.z) <= half.z));
      }
    }
    EXPECT_EQ(opened.size(), island.areas.size());
    EXPECT_GE(island.layout.size(), 150u);
    for (const IsLandTaskConfData& task : island.tasks) {
      EXPECT_TRUE(texts.contains(task.taskTitle) && texts.contains(task.taskDesc)) << task.taskId;
      EXPECT_NE(task.obtainItem.empty(), task.unlockItem == 0) << task.taskId;
      EXPECT_TRUE(task.unlockItem == 0 || island.layoutDic.Find(task.unlockItem)) << task.taskId;
    }
  }
}

TEST_F(ContentTest, EverySeasonHasCardsForAllThatItsChestsPromise) {
  int seasons = 0;
  for (const ThemeInfo& season : content_.cards.themeInfos) {
    if (season.themeType != ThemeType::Main) continue;
    ++seasons;
    std::set<int> stars;
    int cards = 0;
    for (const int album : season.subThemeId)
      for (const int id : FindRow(content_.cards.themeInfos, &ThemeInfo::themeId, album)->cardIds) {
        stars.insert(FindRow(content_.items.cardInfo, &CardConfig::id, id)->star);
        EXPECT_TRUE(HasIcon(CardConfig{.id = id}.IconPath())) << id;
        ++cards;
      }
    EXPECT_TRUE((stars.contains(1) || stars.contains(2)) && (stars.contains(3) || stars.contains(4)) &&
                stars.contains(5));
    EXPECT_EQ(season.rewardList.front().prog, cards);
  }
  EXPECT_GT(seasons, 200);
}

TEST_F(ContentTest, EveryThingHasANameInEveryLanguage) {
  std::set<std::string> texts;
  for (const Text& text : content_.texts) {
    EXPECT_TRUE(texts.insert(text.key).second) << text.key << " is there twice";
    EXPECT_FALSE(text.en.empty() || text.zh.empty()) << text.key;
    EXPECT_EQ(Places(text.en), Places(text.zh)) << text.key;
  }
  for (const BuildingConfData& building : Buildings())
    EXPECT_TRUE(texts.contains(building.name)) << building.name;
  for (const auto* list :
       {&content_.items.productConfig, &content_.items.actIsland, &content_.items.gameplayProps})
    for (const ItemConfData& item : list->detailList) EXPECT_TRUE(texts.contains(item.name)) << item.name;
}

TEST_F(ContentTest, NoTwoGoodsOrBuildingsShareAPictureOrAName) {
  std::map<std::string, std::string> texts, pictures, names;
  for (const Text& text : content_.texts) texts[text.key] = text.en;
  const auto check = [&](const std::string& thing) {
    const auto [picture, isNewPicture] = pictures.emplace(ModelOfIcon(thing), thing);
    EXPECT_TRUE(isNewPicture) << thing << " looks like " << picture->second;
    const auto [name, isNewName] = names.emplace(texts[thing], thing);
    EXPECT_TRUE(isNewName) << thing << " is called like " << name->second;
  };
  for (const BuildingConfData& building : Buildings()) check(building.name);
  for (const auto* list : {&content_.items.productConfig, &content_.items.actIsland})
    for (const ItemConfData& item : list->detailList) check(item.name);
}

// Players see the key of a text that is missing. It belongs into one of server/content/texts.
TEST_F(ContentTest, EveryTextThatTheGameAsksForIsThere) {
  std::set<std::string> all, builtIn;
  for (const Text& text : content_.texts) all.insert(text.key);
  for (const Text& text : content_.builtInTexts) builtIn.insert(text.key);

  const std::regex asked(
      R"re(LanguageHelper::(Local)?(Text|Format)\(\s*"(\w+)"\s*[,)]|LocalizedText key=(\w+))re");
  int count = 0;
  for (const char* folder : {"/../../game", "/../../assets/views"})
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(std::string(CONTENT_FOLDER) + folder)) {
      if (!file.is_regular_file()) continue;
      const std::string source = Files::Read(file.path()).value_or("");
      for (std::sregex_iterator found(source.begin(), source.end(), asked), end; found != end;
           ++found, ++count) {
        const std::string key = (*found)[3].str() + (*found)[4].str();
        EXPECT_TRUE(((*found)[1].matched ? builtIn : all).contains(key)) << key << " in " << file.path();
      }
    }
  EXPECT_GT(count, 20);
}

// Calls the function with the name and the text of each of the client's source files.
void EachSource(const std::function<void(const std::string& file, const std::string& source)>& visit) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(CONTENT_FOLDER "/../../game")) {
    if (file.is_regular_file()) visit(file.path().filename(), Files::Read(file.path()).value_or(""));
  }
}

// The arguments of the call whose opening bracket comes just before the text.
std::vector<std::string> Arguments(std::string_view text) {
  std::vector<std::string> all(1);
  int depth = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    const size_t from = at;
    const char sign = text[at];
    if (sign == '"' || (sign == '\'' && (at == 0 || !std::isdigit(text[at - 1])))) {
      while (++at < text.size() && text[at] != sign) at += text[at] == '\\';
    }
    depth += (sign == '(' || sign == '{' || sign == '[') - (sign == ')' || sign == '}' || sign == ']');
    if (depth < 0) break;
    if (sign == ',' && depth == 0)
      all.emplace_back();
    else if (!std::isspace(uint8_t(sign)))
      all.back() += text.substr(from, at + 1 - from);
  }
  return all;
}

TEST_F(ContentTest, EveryTextIsGivenAsManyArgumentsAsItHasPlaces) {
  std::map<std::string, int> places;
  for (const auto* texts : {&content_.texts, &content_.builtInTexts}) {
    for (const Text& text : *texts)
      places[text.key] = Places(text.en).empty() ? 0 : *Places(text.en).rbegin() + 1;
  }
  // A key, or either of two.
  const std::regex keys(R"re((?:.*\?"(\w+)":)?"(\w+)")re");
  int calls = 0;
  EachSource([&](const std::string& file, const std::string& source) {
    for (const std::string_view call : {"LanguageHelper::Format(", "LanguageHelper::LocalFormat("}) {
      for (size_t at = 0; (at = source.find(call, at)) != source.npos;) {
        at += call.size();
        const std::vector<std::string> given = Arguments(std::string_view(source).substr(at));
        std::smatch found;
        if (!std::regex_match(given[0], found, keys)) continue;
        ++calls;
        for (const std::string& key : {found[1].str(), found[2].str()}) {
          if (places.contains(key)) EXPECT_EQ(int(given.size()) - 1, places[key]) << key << " in " << file;
        }
      }
    }
  });
  EXPECT_GT(calls, 20);
}

// In a mere string the player would read the tag itself.
TEST_F(ContentTest, TagsInTheCodeAreMarkedAsMarkup) {
  EachSource([](const std::string& file, const std::string& source) {
    for (const std::string_view tag : {"<color=", "<size=", "<link=", "<sprite=", "<b>"}) {
      for (size_t at = source.find(tag); at != source.npos; at = source.find(tag, at + 1)) {
        const size_t start = source.rfind(';', at) + 1, line = source.rfind('\n', at) + 1;
        const std::string before = source.substr(line, at - line);
        if (before.find("//") != before.npos || before.find('"') == before.npos) continue;
        if (before.find("constexpr") != before.npos) continue;  // marked where it is used
        EXPECT_LT(source.find("Markup(", start), at)
            << file << ": use Phrase::Colored or Markup for " << before;
      }
    }
  });
}

}  // namespace
}  // namespace server
