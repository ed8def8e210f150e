/*
 * Turns a finished Content into the files that the game loads. BuiltInFiles returns them as a map
 * from path to bytes, and Publish hands them to a ConfigFiles for download. Both draw on the same
 * helpers for the modules, tables, language packs and mini-games, so a change in one of those
 * reaches both. They differ in the wrapping: paths and zip layouts are not the same, and only
 * Publish encrypts the tables. The content is only read, so it has to be complete before either is
 * called.
 */
#include "server/content/ContentFiles.h"

#include "engine/core/Cipher.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Zip.h"
#include "game/config/records/LanguageConf.h"
#include "game/rules/CantClickGridInfo.h"
#include "game/rules/IslandPlaces.h"

namespace server {

using namespace engine;

namespace {

using FileMap = std::map<std::string, std::string>;

// The keys have no folder or ending: BuiltInFiles puts LocalConfigs/ before them, and Publish
// passes them to AddModule as they are.
FileMap Modules(const Content& content) {
  return {
      {"achievement_config", ToJson(content.achievements)},
      {"activity_config", ToJson(content.activities)},
      {"activity_land_config", ToJson(content.islands)},
      {"activity_product_config", ToJson(content.decorationFactory)},
      {"base_props_config", ToJson(content.items)},
      {"building_config", ToJson(content.buildings)},
      {"environment_config", ToJson(content.daylight)},
      {"feature_config", ToJson(content.cloverChests)},
      {"game_base_config", ToJson(content.base)},
      {"game_play_config", ToJson(content.gamePlay)},
      {"layout_config", ToJson(content.layout)},
      {"league_config", ToJson(content.leagues)},
      {"life_system_config", ToJson(content.lifeTree)},
      {"npc_config", ToJson(content.npcs)},
      {"payment_config", ToJson(content.payment)},
      {"product_config", ToJson(content.slots)},
      {"social_config", ToJson(content.friendship)},
      {"store_config", ToJson(content.warehouses)},
      {"theme_card_config", ToJson(content.cards)},
      {"trade_config", ToJson(content.trade)},
      {"user_base_config", ToJson(content.levels)},
  };
}

// Apart from the modules because Publish encrypts these and offers them as files of their own.
FileMap Tables(const Content& content) {
  return {{"cfg_careermaster.json", ToJson(content.careerLevels)},
          {"cfg_careermasterconditions.json", ToJson(content.careerConditions)}};
}

// A quote inside the text is doubled, as CSV wants it: say "hi" becomes "say ""hi""". Commas and
// line breaks can then stay in the text.
std::string Quoted(std::string_view text) {
  std::string cell = "\"";
  for (const char c : text) cell.append(c == '"' ? 2 : 1, c);
  return cell + '"';
}

// The member pointer picks the column of Text, so one loop serves every language.
struct Language {
  const char* code;
  std::string Text::*text;
};
// A further language needs a field in Text and a row here. The packs, the manifest and the
// built-in texts follow from this list.
constexpr Language kLanguages[] = {{"en", &Text::en}, {"zh", &Text::zh}};

// One CSV for each language and a manifest that names them, zipped. The key goes in without
// quotes, so it must hold no comma, quote or line break.
std::string LanguagePacks(const Content& content) {
  FileMap files;
  game::LanguageConfList manifest;
  for (const Language& language : kLanguages) {
    manifest.languages.push_back({language.code, std::string(game::NameOfLanguage(language.code))});
    std::string& pack = files[fmt::format("{}.csv", language.code)];
    for (const Text& text : content.texts)
      pack += fmt::format("{},{}\n", text.key, Quoted(text.*language.text));
  }
  files["manifest.json"] = ToJson(manifest);
  return Zip(files);
}

// What of the first land is beach, sea or fountain.
std::string UnfirmCells() {
  // Only x and z are kept, the height is dropped.
  game::CantClickGridInfo cells;
  for (const engine::IVec3 cell : game::places::kFirstLand) {
    if (!game::places::IsFirmGround(cell)) cells.list.push_back({cell.x, cell.z});
  }
  return ToJson(cells);
}

// Each plot of locked land lies below a cloud of its own.
std::string Clouds(const Content& content) {
  // Plot 7 gives the key "7" with the list ["Cloud_7"].
  JsonValue clouds{JsonValue::Object()};
  for (const game::UnlockedPlotData& plot : content.layout.mapConfig.unlockedPlotDatas)
    clouds.Append(std::to_string(plot.id), JsonValue::List{fmt::format("Cloud_{}", plot.id)});
  return ToJson(clouds);
}

// The tables of a mini-game: the files of a folder beside the sheets. They travel as they are.
struct GameTables {
  // Only Publish uses it, to tell ConfigFiles which game the archive is for.
  int gameplayId;  // as GameModuleId
  const char *folder, *archive;
};
constexpr GameTables kGameTables[] = {{2, "tilematch", "MatchConfig"},
                                      {3, "puzzle", "HuaRongDaoConfig"},
                                      {4, "merge", "MergeConfig"},
                                      {5, "mushroom", "MushroomConfig"}};

// In a folder of that name, or at the top.
std::string Pack(const GameTables& tables, const std::string& top = "") {
  // A folder without files gives an empty string rather than an empty archive, and both callers
  // then leave that game out.
  const std::string folder = Files::Project(fmt::format("server/content/{}", tables.folder));
  FileMap files;
  for (const std::string& name : Files::Names(folder))
    files[top + name] = Files::Read(folder + "/" + name).value_or("");
  return files.empty() ? "" : Zip(files);
}

}  // namespace

std::map<std::string, std::string> BuiltInFiles(const Content& content) {
  FileMap files;
  for (auto& [name, text] : Modules(content)) files["LocalConfigs/" + name] = text;
  for (auto& [name, text] : Tables(content)) files["Conf/" + name] = text;
  for (const Language& language : kLanguages) {
    JsonValue texts{JsonValue::Object()};
    // Just the texts needed before a pack is loaded. The full set travels in lang.zip below.
    for (const Text& text : content.builtInTexts) texts.Append(text.key, text.*language.text);
    files[fmt::format("Languages/General/{}.json", language.code)] = ToJson(texts);
  }
  files["MapCloudConfig.json"] = Clouds(content);
  files["CantClickGridInfo.json"] = UnfirmCells();
  files["IslandGridInfo.json"] = R"({"list": []})";
  // A zip within a zip: the outer one has a single entry, also called lang.zip, and that holds the
  // packs. It takes two rounds of unpacking to reach them.
  files["lang.zip"] = Zip({{"lang.zip", LanguagePacks(content)}});
  for (const GameTables& tables : kGameTables)
    if (std::string archive = Pack(tables); !archive.empty())
      files[fmt::format("{}.zip", tables.archive)] = std::move(archive);
  return files;
}

// Modules, tables and packs have the same contents as the built-in ones. The first table is
// encrypted before anything is added, so if that fails, nothing has been offered yet.
void Publish(const Content& content, ConfigFiles& files) {
  for (const auto& [name, json] : Tables(content)) {
    // Comes back empty when it can't encrypt, which is reported as a bad secret. The result is raw
    // bytes, hence the Base64 below.
    const std::optional<std::string> hidden = EncryptAesBlocks(json, files.secret);
    if (!hidden) throw std::invalid_argument("this can't be the secret of the tables");
    files.Add(name, ToBase64(*hidden));
  }
  // Without the outer zip that the built-in file has.
  files.AddLanguages(LanguagePacks(content));
  for (const GameTables& tables : kGameTables)
    if (std::string archive = Pack(tables, fmt::format("{}/", tables.archive)); !archive.empty())
      files.Add(fmt::format("{}.zip", tables.archive), std::move(archive), tables.gameplayId);
  for (auto& [name, json] : Modules(content)) files.AddModule(name, json);
}

}  // namespace server
