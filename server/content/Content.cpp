/*
 * Loads the game's content from the sheets in a folder, all of it in the constructor. General
 * names are registered first and those of the features next, before the remaining sheets are read.
 * Texts come last, from as many files as their folder has.
 */
#include "server/content/Content.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "game/config/records/IdNameDic.h"
#include "game/rules/ProductRecords.h"
#include "game/rules/Worth.h"
#include "server/Deeds.h"

namespace server {

using namespace game;

namespace {
struct NameRow {
  int id = 0;
  std::string name;
  FIELDS(id, name)
};
}  // namespace

Content::Content(const std::string& folder) : sheets(folder) {
  ReadNames();
  features = sheets.Read<Feature>("features");
  for (const Feature& feature : features) {
    // Each feature gives two names: "with" and its name stands for its level, "feature" and its
    // name for its module.
    sheets.names.Add("with " + feature.name, feature.level);
    sheets.names.Add("feature " + feature.name, feature.module);
  }
  ReadBuildings();
  ReadDecorations();
  ReadItems();
  ReadLevels();
  ReadMap();
  ReadWorkers();
  ReadTrade();
  ReadEvents();
  ReadIslands();
  ReadDay();
  careerLevels = sheets.Read<CareerMasterData>("career_levels");
  careerConditions = sheets.Read<CareerMasterConditionsData>("career_conditions");
  ReadTexts(folder);
}

void Content::ReadTexts(const std::string& folder) {
  // Kept twice: alone, and as the beginning of all texts. The loop therefore skips that file.
  builtInTexts = texts = sheets.Read<Text>("texts/built_in");
  for (const std::string& file : engine::Files::Names(folder + "/texts")) {
    const std::string name = file.substr(0, file.rfind('.'));
    if (name == "built_in") continue;
    for (Text& text : sheets.Read<Text>("texts/" + name)) texts.push_back(std::move(text));
  }
}

void Content::ReadNames() {
  for (const IdNameDic::Entry& item : IdNameDic::All()) {
    sheets.names.Add(item.name, item.id);
    // A product has a second name with a plus at its end, for its number plus kGrowing.
    if (TypeOfItem(item.id) == ItemType::Product)
      sheets.names.Add(std::string(item.name) + "+", item.id + kGrowing);
  }
  for (const NameRow& row : sheets.Read<NameRow>("names")) {
    sheets.names.Add(row.name, row.id);
    if (row.id == kMaterialCoinKey) sheets.names.Add(row.name + "+", row.id + kGrowing);
  }
  // A verb's number is its place in kVerbNames, so a new order there changes what the names mean.
  for (size_t verb = 0; verb < kVerbNames.size(); ++verb) sheets.names.Add(kVerbNames[verb], int(verb));
  for (const SlotStatus status : {SlotStatus::Empty, SlotStatus::InProduct, SlotStatus::Complete})
    sheets.names.Add(engine::EnumName(status), int(status));
}

}  // namespace server
