// What players read: every text is there, in every language, and gets what it asks for.
#include <filesystem>
#include <regex>
#include <set>

#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "game/art/icons/IconNames.h"
#include "server/content/Content.h"

namespace server {
namespace {

using namespace engine;
using namespace game;

// Members are built in the order they are declared and destroyed in reverse, so the Run is there
// before the Content and outlives it. Each test gets a fresh pair.
struct TextsTest : testing::Test {
  const std::vector<BuildingConfData>& Buildings() { return content_.buildings.buildingDetailV2.detailList; }

  engine::Run run_;
  Content content_;
};

// Collects the number after each opening brace. atoi stops at the first sign that is no digit, so
// "{1:small}" gives 1, and a brace without a number gives 0. As a set it ignores order and
// repetition: "{1} of {0}, {1}" gives 0 and 1.
std::set<int> Places(const std::string& text) {
  std::set<int> places;
  for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1))
    places.insert(std::atoi(&text[at + 1]));
  return places;
}

TEST_F(TextsTest, EveryThingHasANameInEveryLanguage) {
  std::set<std::string> texts;
  for (const Text& text : content_.texts) {
    // The second half of what insert returns is false when the key was there before. The set is
    // filled here and serves the checks of names below.
    EXPECT_TRUE(texts.insert(text.key).second) << text.key << " is there twice";
    EXPECT_FALSE(text.en.empty() || text.zh.empty()) << text.key;
    // A translation may put the places in another order or repeat one, but may neither drop nor
    // add any.
    EXPECT_EQ(Places(text.en), Places(text.zh)) << text.key;
  }
  // The name in a configuration is the key of a text, not what the player reads.
  for (const BuildingConfData& building : Buildings())
    EXPECT_TRUE(texts.contains(building.name)) << building.name;
  for (const auto* list :
       {&content_.items.productConfig, &content_.items.actIsland, &content_.items.gameplayProps})
    for (const ItemConfData& item : list->detailList) EXPECT_TRUE(texts.contains(item.name)) << item.name;
}

// "1 days", "1 carrots", "a Otter pool": see game/config/language/Grammar.h.
TEST_F(TextsTest, EnglishBendsWordsAfterNumbersAndArticlesBeforeNames) {
  // Verbs after the name of a player or a thing, and what there are always several of.
  const std::set<std::string> fine{"has",     "is",   "was",   "gets",   "likes",  "follows",
                                   "opens",   "goes", "sends", "makes",  "spoils", "invites",
                                   "letters", "less", "needs", "brings", "drives", "waits"};
  // The first finds "{0} carrots" and "{0} more carrots" and captures "carrots", which would be
  // wrong after a 1. The second finds "a {0}" and "an {0}", where the right article depends on
  // what is put in. The third finds a number before a thing, as in "{0} {1:small}".
  const std::regex many(R"re(\{\d\} (?:more )?([a-z]+s)\b)re"), article(R"re(\b[Aa]n? \{)re"),
      counted(R"re(\{\d\} (?:more )?\{\d(?::small)?\})re");
  const std::set<std::string> ofMoney{"TaskTypeGetCoin",
                                      "task_line_savings"};  // of which there is always much
  for (const Text& text : content_.texts) {
    std::smatch word;
    // The captured word is looked at only when the search has found something, as the left side is
    // true otherwise.
    EXPECT_TRUE(!std::regex_search(text.en, word, many) || fine.contains(word[1]))
        << text.key << ": " << text.en;
    EXPECT_FALSE(std::regex_search(text.en, article)) << text.key << ": " << text.en;
    EXPECT_TRUE(!std::regex_search(text.en, counted) || ofMoney.contains(text.key))
        << text.key << ": " << text.en;
  }
}

// "Make fruit basket": the texts put goods into their sentences without an article.
TEST_F(TextsTest, GoodsAreNamedSoThatTheyNeedNoArticle) {
  // Last words of names that can stand without an article though they don't end in "s". They must
  // be in lower case, since the last word's first letter is lowered before the comparison.
  const std::set<std::string> uncountable{
      "bacon",     "bread",   "butter", "cake",  "cane",      "cheese", "cheesecake", "cocoa",  "corn",
      "cornbread", "cotton",  "cream",  "down",  "fabric",    "feed",   "fruit",      "glass",  "grass",
      "ham",       "honey",   "jam",    "juice", "milk",      "paper",  "pie",        "pizza",  "pork",
      "steel",     "popcorn", "sugar",  "syrup", "sugarcane", "wheat",  "wool",       "yogurt", "yarn"};
  std::map<std::string, std::string> texts;
  for (const Text& text : content_.texts) texts[text.key] = text.en;
  for (const auto* list : {&content_.items.productConfig, &content_.items.actIsland})
    for (const ItemConfData& item : list->detailList) {
      if (item.type == ItemUseingType::FisheryPdt) continue;  // "Sell carp"
      const std::string name = texts[item.name];
      // Without a space rfind returns npos, and npos + 1 wraps to 0, so a name of one word is
      // taken whole. "Goat cheese" gives "cheese" and passes, while "Fruit basket" gives "basket"
      // and fails.
      std::string last = name.substr(name.rfind(' ') + 1);
      last.front() = char(std::tolower(last.front()));
      EXPECT_TRUE(last.ends_with('s') || uncountable.contains(last)) << name;
    }
}

// Buildings and goods go through the same two maps, so a building can't share a picture or a name
// with a good either.
TEST_F(TextsTest, NoTwoGoodsOrBuildingsShareAPictureOrAName) {
  std::map<std::string, std::string> texts, pictures, names;
  for (const Text& text : content_.texts) texts[text.key] = text.en;
  const auto check = [&](const std::string& thing) {
    // When the picture is taken already, emplace changes nothing and returns the earlier entry,
    // from which the message learns the other thing.
    const auto [picture, isNewPicture] = pictures.emplace(ModelOfIcon(thing), thing);
    EXPECT_TRUE(isNewPicture) << thing << " looks like " << picture->second;
    // Names are compared as the English text, so two different keys with the same words clash.
    // Things without a text all get an empty name, and so the second of them is reported too.
    const auto [name, isNewName] = names.emplace(texts[thing], thing);
    EXPECT_TRUE(isNewName) << thing << " is called like " << name->second;
  };
  for (const BuildingConfData& building : Buildings()) check(building.name);
  for (const auto* list : {&content_.items.productConfig, &content_.items.actIsland})
    for (const ItemConfData& item : list->detailList) check(item.name);
}

// Players see the key of a text that is missing. It belongs into one of server/content/texts.
TEST_F(TextsTest, EveryTextThatTheGameAsksForIsThere) {
  std::set<std::string> all, builtIn;
  for (const Text& text : content_.texts) all.insert(text.key);
  for (const Text& text : content_.builtInTexts) builtIn.insert(text.key);

  // Group 1 is set for LocalText and LocalFormat, group 3 holds a key from the code and group 4
  // one from a view. The comma or bracket after the closing quote makes sure that the literal is
  // the whole argument; keys put together while the game runs are passed over.
  const std::regex asked(
      R"re(LanguageHelper::(Local)?(Text|Format)\(\s*"(\w+)"\s*[,)]|LocalizedText key=(\w+))re");
  int count = 0;
  for (const char* folder : {"game", "assets/views"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Project(folder))) {
      if (!file.is_regular_file()) continue;
      const std::string source = Files::Read(file.path()).value_or("");
      for (std::sregex_iterator found(source.begin(), source.end(), asked), end; found != end;
           ++found, ++count) {
        // Only one of the two groups takes part in a match and the other is empty, so joining them
        // gives the key.
        const std::string key = (*found)[3].str() + (*found)[4].str();
        // The Local calls are checked against the built-in texts alone, so a key that is only
        // among the others fails for them.
        EXPECT_TRUE(((*found)[1].matched ? builtIn : all).contains(key)) << key << " in " << file.path();
      }
    }
  // If the folders or the spelling of the calls changed, the loop would find nothing and check
  // nothing. This makes such a test fail.
  EXPECT_GT(count, 20);
}

// Calls the function with the name and the text of each of the client's source files.
void EachSource(const std::function<void(const std::string& file, const std::string& source)>& visit) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Project("game"))) {
    if (file.is_regular_file()) visit(file.path().filename(), Files::Read(file.path()).value_or(""));
  }
}

// The arguments of the call whose opening bracket comes just before the text.
std::vector<std::string> Arguments(std::string_view text) {
  // Starts with one empty argument, so there is a first one to look at even when the call has
  // none.
  std::vector<std::string> all(1);
  int depth = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    // A literal moves the index on to its closing quote. From here to there it is added in one
    // piece, with its spaces, while spaces outside of literals are dropped: `"a, b", f(x, y))`
    // gives `"a, b"` and `f(x,y)`.
    const size_t from = at;
    const char sign = text[at];
    // Brackets and commas within a literal must not count. An apostrophe after a digit separates
    // digits, as in 20'000, and opens no literal.
    if (sign == '"' || (sign == '\'' && (at == 0 || !std::isdigit(text[at - 1])))) {
      while (++at < text.size() && text[at] != sign) at += text[at] == '\\';
    }
    depth += (sign == '(' || sign == '{' || sign == '[') - (sign == ')' || sign == '}' || sign == ']');
    // The call's own opening bracket isn't in the text, so its closing one takes the depth to -1
    // and ends the list.
    if (depth < 0) break;
    if (sign == ',' && depth == 0)
      all.emplace_back();
    else if (!std::isspace(uint8_t(sign)))
      all.back() += text.substr(from, at + 1 - from);
  }
  return all;
}

TEST_F(TextsTest, EveryTextIsGivenAsManyArgumentsAsItHasPlaces) {
  std::map<std::string, int> places;
  // Counts what each text needs: its highest place plus one, so "{0} of {2}" needs three, and a
  // text without places needs none. For a key in both lists the built-in text counts, as it comes
  // last.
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
        // Stepping just past the bracket, and not past the whole call, also finds calls among the
        // arguments of this one.
        at += call.size();
        const std::vector<std::string> given = Arguments(std::string_view(source).substr(at));
        std::smatch found;
        // The first argument must be a literal or a choice between two, which comes without spaces
        // from Arguments: `one?"a":"b"` gives both keys. A call with anything else there is
        // neither checked nor counted.
        if (!std::regex_match(given[0], found, keys)) continue;
        ++calls;
        for (const std::string& key : {found[1].str(), found[2].str()}) {
          // The key itself is the first of the given arguments, hence one less.
          if (places.contains(key)) EXPECT_EQ(int(given.size()) - 1, places[key]) << key << " in " << file;
        }
      }
    }
  });
  EXPECT_GT(calls, 20);
}

// In a mere string the player would read the tag itself.
TEST_F(TextsTest, TagsInTheCodeAreMarkedAsMarkup) {
  EachSource([](const std::string& file, const std::string& source) {
    for (const std::string_view tag : {"<color=", "<size=", "<link=", "<sprite=", "<b>"}) {
      for (size_t at = source.find(tag); at != source.npos; at = source.find(tag, at + 1)) {
        // The statement may have begun lines earlier, so its start is sought at the last semicolon
        // and the line's start separately. Where nothing is found, npos + 1 gives 0, the start of
        // the file.
        const size_t start = source.rfind(';', at) + 1, line = source.rfind('\n', at) + 1;
        const std::string before = source.substr(line, at - line);
        // Only a tag with a quote before it on its line, and no comment sign, is taken for part of
        // a string.
        if (before.find("//") != before.npos || before.find('"') == before.npos) continue;
        if (before.find("constexpr") != before.npos) continue;  // marked where it is used
        // Without any Markup after the statement's start, find returns npos, which is greater than
        // every position, and the check fails.
        EXPECT_LT(source.find("Markup(", start), at)
            << file << ": use Phrase::Colored or Markup for " << before;
      }
    }
  });
}

}  // namespace
}  // namespace server
