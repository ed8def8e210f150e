/*
 * Finds the model that a picture's path asks for. WordsOfIcon brings paths and model names alike
 * into lower-case words joined by underscores, the form in which the table below is written.
 * ModelOfIcon starts with the file's name, puts one folder after another in front, and after each
 * step asks the Dictionary for the longest run of words it knows. The Dictionary is filled once,
 * from the names of the models and then from the table, whose rows take precedence. A path without
 * any known word gives an empty string, which callers have to expect.
 */
#include "game/art/icons/IconNames.h"

#include <map>
#include <vector>

#include "game/art/Catalogue.h"

namespace game {
namespace {

// Words in a picture's name, and the model they stand for where it has another name. The longest match wins.
struct Meaning {
  // The words must be written just as WordsOfIcon puts them out, with digits split from letters:
  // "type_icon_1" can match, "typeIcon1" or "type_icon1" could not. The model is the final answer
  // and isn't looked up again, so it has to be the exact name of a model, capitals included, as in
  // "PropItemPath_116".
  std::string_view words, model;
};
// The order of the rows doesn't matter unless two have the same words, when the later one replaces
// the earlier. Length decides between the rest: "is_land_card_path_117" gives a parasol, though
// "is_land_card" and "card" match as well. Words match whole, so "currency_101" isn't found in
// "currency_1011", and letter for letter, so "musterious_chest" and "game_banner_macth" only serve
// pictures spelled the same way.
constexpr Meaning Meanings[] = {
    // Currencies and numbers
    {"currency_101", "coin"},
    {"currency_201", "gem"},
    {"currency_204", "medal"},
    {"currency_301", "crystal"},
    {"currency_501", "clover"},
    {"currency_601", "npc_shard"},
    {"currency_701", "blue_coin"},
    {"currency_801", "purple_coin"},
    {"currency_901", "purple_coin"},
    {"currency_1001", "material_coin"},
    {"currency_1101", "lucky_ticket"},
    {"currency_1201", "heart"},
    {"currency_1301", "worker_ticket"},
    {"gem_purple", "crystal"},
    {"diamond", "gem"},
    {"npc_stone", "npc_shard"},
    {"exp", "star"},
    {"score", "trophy"},
    {"stamina", "energy"},
    {"power", "energy"},
    {"vitality", "heart"},
    {"like", "thumb_up"},
    {"event_points", "flag"},
    {"bp_badge", "medal"},
    {"population", "inhabitants"},
    {"people", "team"},
    {"population_limit", "more_cottage"},

    // Rewards
    {"chest_2", "silver_chest"},
    {"chest_3", "golden_chest"},
    {"small_chest", "chest"},
    {"middle_chest", "silver_chest"},
    {"musterious_chest", "golden_chest"},
    {"treasure", "chest"},
    {"box_green", "gift"},
    {"box_purple", "golden_chest"},
    {"box", "crate"},
    {"reward", "gift"},
    {"optional_chest", "gift"},
    {"optional_chest_215", "coral_gift"},
    {"optional_chest_315", "plum_gift"},
    {"golden_pass", "golden_ticket"},
    {"pass", "ticket"},
    {"card", "cards"},
    {"is_land_card", "cards"},
    {"league", "trophy"},
    {"achievement", "trophy"},
    {"harvest", "wheat"},
    {"basket", "island_fruit_basket"},
    {"baker", "bread"},
    {"builder", "hammer"},
    {"champion", "crown"},

    // Products without a name of their own
    {"product_200106", "honey"},
    {"product_200206", "fillet"},
    {"product_200306", "pearl"},

    // What can be done, and where
    {"question_mark", "question"},
    {"help", "question"},
    {"unknown", "question"},
    {"optional", "question"},
    {"setting", "settings"},
    {"sound", "speaker"},
    {"language", "globe"},
    {"edit", "pencil"},
    {"rotate", "turn"},
    {"refresh", "turn"},
    {"chat", "bubble"},
    {"message", "bubble"},
    {"letter", "mail"},
    {"letter_open", "open_mail"},
    {"task", "tasks"},
    {"order", "tasks"},
    {"sign_in", "calendar"},
    {"day", "sun"},
    {"night", "moon"},
    {"time", "clock"},
    {"acceleration", "clock"},
    {"speed", "clock"},
    {"illustrations", "book"},
    {"album", "book"},
    {"skill", "book"},
    {"guide", "hand"},
    {"video", "film"},
    {"ad", "film"},
    {"exchange", "turn"},
    {"delete", "bin"},
    {"photo", "camera"},
    {"game", "gamepad"},
    {"match", "gamepad"},
    {"game_banner_macth", "game_tiles"},
    {"game_banner_puzzle", "game_yard"},
    {"game_banner_merge", "game_merge"},
    {"merge", "puzzle"},
    {"hint", "bulb"},
    {"buff", "potion"},
    {"buff_107", "more_warehouse"},
    {"buff_207", "more_plane"},
    {"buff_307", "more_ship"},
    {"buff_407", "more_wheat"},
    {"buff_507", "more_friends"},
    {"buff_607", "more_hammer"},
    {"buff_707", "more_thumb_up"},
    {"buff_116", "PropItemPath_116"},
    {"buff_216", "dog"},
    {"buff_50107", "rain"},
    {"buff_50207", "rain"},
    {"buff_50307", "rain"},
    {"buff_50407", "rain"},
    {"buff_1016", "more_bakery"},
    {"buff_1116", "more_feed_mill"},
    {"buff_1216", "more_dairy"},
    {"emoji", "smile"},
    {"thief", "raccoon"},
    {"guild", "shield"},
    {"clan", "shield"},
    {"union", "shield"},
    {"build", "hammer"},
    {"building", "farmhouse"},
    {"tenement", "farmhouse"},
    {"home", "farmhouse"},
    {"factory", "bakery"},
    {"till", "cow_pasture"},
    {"community", "city_hall"},
    {"garnish", "fountain"},
    {"decoration", "fountain"},
    {"garnish_type_0", "island_fruit_basket"},
    {"garnish_type_1", "crate"},
    {"garnish_type_2", "Road_Brick_01_I"},
    {"garnish_type_3", "flower_bed"},
    {"garnish_type_4", "tree"},
    {"garnish_type_5", "balloon_stand"},
    {"all", "island_fruit_basket"},
    {"crops", "wheat"},
    {"crop", "wheat"},
    {"plant", "wheat"},
    {"product", "bread"},
    {"animal", "cow"},
    {"animals", "egg"},
    {"fish", "fish_clownfish"},
    {"fishing", "fishing_rod"},
    {"stash", "warehouse"},
    {"recycle", "crate"},
    {"capacity", "crate"},
    {"special_mat", "bricks"},
    {"is_land", "palm"},
    {"island", "palm"},
    {"land_transport", "plane"},
    {"water_transport", "ship"},
    {"harbor", "ship"},
    {"port", "ship"},
    {"tradingpost", "trading_post"},
    {"trade", "trading_post"},

    // Cards of the expedition, and their albums
    {"is_land_card_path_117", "parasol"},
    {"is_land_card_path_217", "coconut_palm"},
    {"is_land_card_path_317", "coral"},
    {"is_land_card_path_417", "great_rock"},
    {"is_land_card_path_517", "pier"},
    {"is_land_card_path_617", "drift_bottle"},
    {"is_land_card_path_717", "sunken_chest"},
    {"is_land_card_path_817", "golden_shell"},
    {"is_land_card_path_917", "jungle_tree"},
    {"is_land_card_path_1017", "bamboo"},
    {"is_land_card_path_1117", "moss_gate"},
    {"is_land_card_path_1217", "stone_idol"},
    {"is_land_card_path_1317", "rowboat"},
    {"is_land_card_path_1417", "sailboat"},
    {"is_land_card_path_1517", "plane"},
    {"is_land_card_path_1617", "lighthouse"},
    {"is_land_card_path_1717", "raccoon"},
    {"is_land_card_path_1817", "gull"},
    {"is_land_card_path_1917", "otter"},
    {"is_land_card_path_2017", "octopus"},
    {"is_land_card_path_2117", "campfire"},
    {"is_land_card_path_2217", "island_fruit_basket"},
    {"is_land_card_path_2317", "island_floral_wreath"},
    {"is_land_card_path_2417", "balloon_stand"},
    {"theme_info_path_1", "parasol"},
    {"theme_info_path_2", "ship"},
    {"theme_info_path_11", "palm"},
    {"theme_info_path_12", "chest"},
    {"theme_info_path_13", "jungle_tree"},
    {"theme_info_path_21", "sailboat"},
    {"theme_info_path_22", "otter"},
    {"theme_info_path_23", "balloon_stand"},

    // Leagues
    {"none_icon", "trophy"},
    {"order_icon", "plane"},
    {"breeding_icon", "cow"},
    {"fruit_and_vegetable_icon", "pumpkin"},
    {"dessert_icon", "carrot_cake"},
    {"gourmet_food_icon", "pizza"},
    {"match_icon", "gamepad"},
    {"hua_rong_dao_icon", "crate"},
    {"friend_like_icon", "thumb_up"},
    {"is_land_icon", "palm"},
    {"harbor_icon", "ship"},
    {"labor_union_icon", "shield"},
    {"league_medal_level_1", "league_medal_1"},
    {"league_medal_level_2", "league_medal_2"},
    {"league_medal_level_3", "league_medal_3"},
    {"league_medal_level_4", "league_medal_4"},
    {"league_medal_level_5", "league_medal_5"},
    {"guild_league_1", "clan_medal_1"},
    {"guild_league_2", "clan_medal_2"},
    {"guild_league_3", "clan_medal_3"},
    {"guild_league_4", "clan_medal_4"},
    {"guild_league_5", "clan_medal_5"},
    {"wheel", "fortune_wheel"},
    {"weather", "cloud"},
    {"preview", "gazebo"},
    {"type_icon_1", "wheat"},
    {"type_icon_2", "bread"},
    {"type_icon_3", "cow"},
    {"type_icon_4", "hammer"},
    {"net", "shield"},
    {"friend", "friends"},
    {"avatar", "person"},
    {"npc", "person"},
    {"normal_task", "face_visitor"},
    {"minions", "person"},

    // Tasks
    {"warehouse_upgrade", "warehouse"},
    {"product_stash", "barn"},
    {"animalshed", "cow_pasture"},
    {"animal_product", "island_fruit_basket"},
    {"fish_specie", "fish_clownfish"},
    {"map_expand", "shovel"},
    {"produce_and_collect", "crate"},
    {"trading_add", "market_stall"},
    {"trading_sell", "market_stall"},
    {"tradingpost_purchase", "market_stall"},
    {"turntable", "fortune_wheel"},
    {"island_explore", "palm"},
    // Workers
    {"grace_cora", "face_1010110"},
    {"1010110", "face_1010110"},
    {"jake_carrot", "face_1010210"},
    {"1010210", "face_1010210"},
    {"oliver_berryfield", "face_1010310"},
    {"1010310", "face_1010310"},
    {"bella_cookie", "face_1020110"},
    {"1020110", "face_1020110"},
    {"leo_frost", "face_1020210"},
    {"1020210", "face_1020210"},
    {"max_stitch", "face_1020310"},
    {"1020310", "face_1020310"},
    {"brock_milk", "face_1030110"},
    {"1030110", "face_1030110"},
    {"lily_henley", "face_1030210"},
    {"1030210", "face_1030210"},
    {"ethan_shepherd", "face_1030310"},
    {"1030310", "face_1030310"},
    {"maxwell", "face_1040110"},
    {"1040110", "face_1040110"},
    {"miles_pubrick", "face_1040210"},
    {"1040210", "face_1040210"},
    {"evan_fox", "face_1040310"},
    {"1040310", "face_1040310"},
    {"megan_walker", "face_1040410"},
    {"1040410", "face_1040410"},

    // The mushroom bed
    {"nmk_s_000", "shroom_seedling"},
    {"ngsl_0004", "shroom_5"},

    // Frames
    {"btn_green", "green_button"},
    {"btn_grey", "grey_button"},
    {"btn_blue", "blue_button"},
    {"btn_yellow", "yellow_bar"},
    {"bar_green", "green_bar"},
    {"bar_yellow", "yellow_bar"},
    {"bar_red", "red_bar"},
    {"dot_white", "white_dot"},
    {"panel_pack", "grey_dot"},
    {"panel", "cream_panel"},
    {"panel_yellow", "gold_panel"},
    {"panel_blue", "blue_panel"},
    {"panel_sign_in", "cream_panel"},
    {"panel_sign_in_2", "gold_panel"},
    {"panel_sign_in_4", "gold_panel"},
    {"mushroom_panel_1", "green_panel"},
    {"mushroom_panel_2", "blue_panel"},
    {"mushroom_panel_3", "indigo_panel"},
    {"mushroom_panel_4", "violet_panel"},
    {"mushroom_panel_5", "red_panel"},
    {"skins_1", "grey_panel"},
    {"skins_2", "blue_panel"},
    {"skins_3", "violet_panel"},
    {"skins_4", "gold_panel"},
};

// Maps runs of words to models. Nothing changes it after the constructor, so several threads may
// call Find at once. The views that Find returns point into the map's own strings and last as long
// as the Dictionary does.
class Dictionary {
 public:
  Dictionary() {
    // The key is the name in words while the value keeps the spelling that Build needs: a model
    // "PropItemPath_116" is found under "prop_item_path_116". Where two models come out as the
    // same words, emplace keeps the first.
    for (std::string& model : ModelNames()) models_.emplace(WordsOfIcon(model), model);
    // This has to come after the models' own names: insert_or_assign overwrites, so a row can send
    // words elsewhere even if a model is called by them.
    for (const Meaning& meaning : Meanings)
      models_.insert_or_assign(std::string(meaning.words), meaning.model);
  }

  // The model that the most words in a row stand for; the later ones where two are as long. Else empty.
  std::string_view Find(std::string_view words) const {
    // Where the words begin: 0, 5 and 10 for "icon_blue_coin".
    std::vector<size_t> starts{0};
    for (size_t i = 0; i < words.size(); i++)
      if (words[i] == '_') starts.push_back(i + 1);
    const size_t count = starts.size();
    // An end mark, placed as if one more underscore followed, so that the last word ends by the
    // same sum as the others. For "icon_blue_coin", 14 characters long, it is 15, and the run of
    // two words from 5 is 15 - 1 - 5 = 9 characters: "blue_coin".
    starts.push_back(words.size() + 1);
    for (size_t length = count; length > 0; length--) {
      // The decrement happens in the test, before the body, so first goes from count - length down
      // to 0 and the unsigned value isn't used after it wraps. Three words are tried as 0-2, then
      // 1-2 and 0-1, then 2, 1 and 0; the first hit is therefore the longest run, and the last of
      // its length.
      for (size_t first = count - length + 1; first-- > 0;) {
        const std::string_view run = words.substr(starts[first], starts[first + length] - 1 - starts[first]);
        if (const auto found = models_.find(run); found != models_.end()) return found->second;
      }
    }
    return {};
  }

 private:
  // std::less<> lets find take a string_view as it is; with the default order a std::string would
  // have to be made for each run that is tried.
  std::map<std::string, std::string, std::less<>> models_;
};

}  // namespace

// Splits where letters meet digits and where a capital follows something that isn't one:
// "Icon_BlueCoin2" becomes "icon_blue_coin_2". Capitals in a row stay together with what follows,
// so "UIIcon" is the one word "uiicon". Text already in this form comes out unchanged, which lets
// model names and paths share the function.
std::string WordsOfIcon(std::string_view name) {
  std::string words;
  // The casts matter: a plain char may be negative, and the character functions are undefined for
  // such values.
  auto kind = [](char c) { return std::isdigit(uint8_t(c)) ? 2 : std::isalpha(uint8_t(c)) ? 1 : 0; };
  for (size_t i = 0; i < name.size(); i++) {
    // Pretending that an underscore stands before the name makes its first character start a word
    // like any other.
    const char c = name[i], before = i ? name[i - 1] : '_';
    // Separators aren't copied, but they still part words, since the next character finds one
    // before it. Several in a row give a single underscore.
    if (!kind(c)) continue;
    const bool starts =
        kind(before) != kind(c) || (std::isupper(uint8_t(c)) && !std::isupper(uint8_t(before)));
    // The test for empty words keeps an underscore from the front, where it would add an empty
    // first word in Find.
    if (starts && !words.empty()) words += '_';
    words += char(std::tolower(uint8_t(c)));
  }
  return words;
}

// The extension is cut off only if the last dot lies beyond the first character of the file's
// name, so dots in folders do no harm. Without a slash, npos + 1 wraps round to 0 and the same
// test holds for the whole path.
std::string ModelOfIcon(std::string_view path) {
  // Built on the first call and kept until the program ends; the language makes sure that only one
  // thread builds it while others wait.
  static const Dictionary dictionary;
  // The file's name counts first, then the folders', from the innermost out.
  std::string_view rest = path.substr(0, path.rfind('.') > path.rfind('/') + 1 ? path.rfind('.') : path.npos);
  std::string words, model;
  // Stops at the first step that knows a word, so folders only count when the names within them
  // say nothing. "Currency/Score.png" ends at "score", a trophy, without a look at the folder.
  while (model.empty() && !rest.empty()) {
    const size_t slash = rest.rfind('/');
    // Without a slash, npos + 1 is 0, and the whole of the rest is the part.
    const std::string part = WordsOfIcon(rest.substr(slash + 1));
    // The folder goes in front and the words so far are kept, since a key may span both: if "101"
    // alone is unknown, "Currency/101.png" is asked for again as "currency_101" and gives the
    // coin.
    words = words.empty() ? part : part + '_' + words;
    model = dictionary.Find(words);
    // Once the outermost folder is used up, the empty view ends the loop.
    rest = slash == rest.npos ? std::string_view() : rest.substr(0, slash);
  }
  return model;
}

// Does the whole search and drops the result; a caller that needs the model too can call
// ModelOfIcon and test for empty instead. It is false for the names that Icons.cpp answers with a
// badge.
bool HasIcon(std::string_view path) { return !ModelOfIcon(path).empty(); }

// Meant for paths that have an icon: for an unknown one the result is the bare ending, not an
// empty string, so it can't be tested for empty as ModelOfIcon's can.
std::string OpenedIcon(std::string_view path) { return ModelOfIcon(path) + "_opened"; }
std::string OpeningIcon(std::string_view path) { return ModelOfIcon(path) + "_opening"; }

}  // namespace game
