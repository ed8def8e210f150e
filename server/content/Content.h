// The world of the game, as the designers write it in the sheets of this folder: what can be grown, made and
// built, what it costs, and what a new player begins with. The server plays by it, and the game gets its
// configuration files from it (see ContentFiles.h), so both always agree.
#pragma once
#include <fmt/format.h>

#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "game/config/records/AchievementConfig.h"
#include "game/config/records/ActivityConfig.h"
#include "game/config/records/ActivityLandConfig.h"
#include "game/config/records/ActivityProductConfig.h"
#include "game/config/records/BuildingConfig.h"
#include "game/config/records/EnvironmentConfig.h"
#include "game/config/records/FeatureConfig.h"
#include "game/config/records/GameBaseConfig.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/config/records/ItemConfig.h"
#include "game/config/records/LayoutConfigConfig.h"
#include "game/config/records/LeagueConfig.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/config/records/NpcConfig.h"
#include "game/config/records/PaymentConfig.h"
#include "game/config/records/ProduceConfig.h"
#include "game/config/records/SocialConfig.h"
#include "game/config/records/Tables.h"
#include "game/config/records/ThemeCardConfig.h"
#include "game/config/records/TmpStashConfig.h"
#include "game/config/records/TradeConfig.h"
#include "game/config/records/UserBaseConfig.h"
#include "server/content/Sheet.h"

namespace server {

using game::ItemConf;

// From which level on the player meets a feature of the game.
struct Feature {
  int module = 0;
  std::string name;  // for people
  int level = 0;
  FIELDS(module, name, level)
};

// A building on a new player's island.
struct StartRoad {
  int road = 0;
  std::string from, to;
  FIELDS(road, from, to)
};
struct StartUnit {
  int unit = 0;
  std::string cell;
  int dir = 0;
  int grows = 0;  // the crop that is ripe on it
  FIELDS(unit, cell, dir, grows)
};

struct Text {
  std::string key, en, zh;
  FIELDS(key, en, zh)
};

struct Content {
  // Throws std::runtime_error with the place in the sheets that can't be right.
  explicit Content(const std::string& folder = engine::Files::Project("server/content"));
  Content(const Content&) = delete;

  // What the game also knows. All are initialised.
  game::AchievementConfig achievements;
  game::ActivityConfig activities;
  game::ActivityLandConfig islands;
  game::ActivityProductConfig decorationFactory;
  game::BuildingConfig buildings;
  game::EnvironmentConfig daylight;
  game::FeatureConfig cloverChests;
  game::GameBaseConfig base;
  game::GamePlayConfig gamePlay;
  game::ItemConfig items;
  game::LayoutConfigConfig layout;
  game::LeagueConfig leagues;
  game::LifeSystemConfig lifeTree;
  game::NpcConfig npcs;
  game::PaymentConfig payment;
  game::ProduceConfig slots;
  game::SocialConfig friendship;
  game::ThemeCardConfig cards;
  game::TmpStashConfig warehouses;
  game::TradeConfig trade;
  game::UserBaseConfig levels;
  std::vector<game::CareerMasterData> careerLevels;
  std::vector<game::CareerMasterConditionsData> careerConditions;

  // What only the server knows.
  std::vector<Feature> features;
  std::vector<StartUnit> startUnits;
  std::vector<StartRoad> startRoads;
  std::vector<ItemConf> startItems;
  std::vector<Text> texts;         // all of them
  std::vector<Text> builtInTexts;  // those that are shown before any pack is there

  Sheets sheets;  // and the names that they use

 private:
  void ReadTexts(const std::string& folder);
  // In this order: later ones use the names and levels of earlier ones.
  void ReadNames();
  void ReadBuildings();
  void ReadDecorations();
  void ReadItems();
  void ReadCards();
  void ReadFinds();
  void ReadSlots();
  void ReadLevels();
  void ReadMap();
  void ReadWorkers();
  void ReadTrade();
  void ReadEvents();
  void ReadIslands();
  void ReadDay();

  void Unlock(int id, int level);
  game::BuildingConfData& AddBuilding(int id, const std::string& name, engine::Vec3 size,
                                      game::BuildingType kind);

  std::map<int, game::LevelConfData> unlocks_;  // by level
};

inline const Content& Data() { return engine::Run::Get<Content>(); }

// The rows of a sheet that only one feature of the server reads, once. A call in its FEATURE shows a mistake
// in the sheet at the start.
//   struct Crate {
//     static constexpr auto kSheet = "crates";
//     int level = 0;
//     FIELDS(level)
//   };
//   for (const Crate& crate : Rows<Crate>()) …
template <class Row>
const std::vector<Row>& Rows() {
  struct Sheet {
    const std::vector<Row> rows = Data().sheets.Read<Row>(Row::kSheet);
  };
  return engine::Run::Get<Sheet>().rows;
}

// The one that tells of that thing. Whatever another sheet names has to have one: a feature looks each up in
// its FEATURE.
template <class Row>
const Row& NeededRow(int Row::*thing, int id) {
  if (const Row* row = game::FindRow(Rows<Row>(), thing, id)) return *row;
  throw std::runtime_error(fmt::format("{}.csv: a row for {} is missing", Row::kSheet, id));
}

}  // namespace server
