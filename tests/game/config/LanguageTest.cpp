/*
 * Follows a text from a comma-separated file to a label on the screen. ReadLanguagePack turns the
 * bytes of a file into keys and texts, LanguageManager loads such files from its folder and
 * announces the language in use, and LanguageHelper finds a text by its key and fills its
 * placeholders. LocalizedText does the same inside a view and repeats it when the language
 * changes. Tests that load packs make an engine::Run first, write the files into
 * LanguageManager::Folder(), and only then call LoadLanguageByFile.
 */
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/language/LanguagePack.h"
#include "game/config/language/LocalizedText.h"
#include "game/config/language/ScriptLocalization.h"

using namespace game;

TEST(LanguagePack, KeepsWhatIsQuoted) {
  std::unordered_map<std::string, std::string> texts;
  // The byte order mark must go, or the first key would not be "a". Quotes count only at the start
  // of a field: b keeps its comma, its doubled quotes become single ones and its inner \r\n
  // becomes \n, while e keeps its quotes as written. A lone \r ends a row too, and the empty row
  // after it adds nothing.
  ReadLanguagePack(
      "\xef\xbb\xbf"
      "a,one,ignored\r\nb,\"two, \"\"2\"\"\r\nlines\"\r\rc,\"\"\nd,\ne,x \"a,b\" "
      "y\nlonely\na,last\nf,\"end\"\"\"",
      texts);
  // The later row wins for a, the third field is dropped, and "lonely" has no comma and so no
  // entry. A bare pair of quotes after c gives one quote mark, while nothing after d gives an
  // empty text.
  const std::unordered_map<std::string, std::string> expected = {
      {"a", "last"}, {"b", "two, \"2\"\nlines"}, {"c", "\""},
      {"d", ""},     {"e", "x \"a,b\" y"},       {"f", "end\""}};
  EXPECT_EQ(texts, expected);
}

TEST(LanguageHelper, FillsTextsInTheCurrentLanguage) {
  engine::Run run;
  Run::Get<SettingsStore>().SetString("language_option", "fr");
  // A key without a text comes back as its own text, trimmed.
  EXPECT_EQ(LanguageHelper::Text(" hello "), "hello");  // no packs yet

  const std::string folder = LanguageManager::Folder();
  // French lacks the last three keys, so each shows what the English pack does for a missing text.
  ASSERT_TRUE(
      Files::Write(folder + "/en.csv", "hello,Hello {0}!\nonly,English\nunwritten,LangKey:x\nempty,\n"));
  ASSERT_TRUE(Files::Write(folder + "/fr.csv", "hello,Bonjour {0} !\n"));
  // The file is named kr, but the language is chosen by the code "ko" further down.
  ASSERT_TRUE(Files::Write(folder + "/kr.csv", "hello,\"안녕, {}0\"\n"));
  std::string told;
  // The listener asks for a text itself, so told proves that the new texts are in place before
  // anyone hears of the change.
  const auto listening = LanguageManager::OnLanguageChanged().Subscribe(
      [&](const std::string& code) { told = code + LanguageHelper::Text("hello"); });
  LanguageManager::LoadLanguageByFile();
  EXPECT_EQ(told, "frBonjour {0} !");
  EXPECT_EQ(LanguageHelper::Format("hello", "Ada"), "Bonjour Ada !");
  EXPECT_EQ(LanguageHelper::Text("only"), "English");
  // A text that starts with "LangKey:" counts as not yet translated, so the key is shown instead.
  EXPECT_EQ(LanguageHelper::Text("unwritten"), "unwritten");
  EXPECT_FALSE(LanguageHelper::TextIsExist("empty"));

  told.clear();
  // Choosing the language already in use announces nothing, so told stays empty.
  LanguageManager::SelectLang("fr");
  EXPECT_EQ(told, "");
  LanguageManager::SelectLang("ko");
  EXPECT_EQ(told, "ko안녕, {}0");
  // The Korean text has its braces before the number, and "{}0" is still filled like "{0}".
  EXPECT_EQ(LanguageHelper::Format("hello", "Ada"), "안녕, Ada");
  EXPECT_EQ(Run::Get<SettingsStore>().GetString("language_option"), "ko");
}

TEST(LanguageHelper, PrintsNumbersAsTheTextsAsk) {
  const auto fill = [](const std::string& text) {
    return LanguageHelper::Fill(text, {7, 2.5, "x", -1234567});
  };
  // Doubled braces stand for plain ones, so "{{{0}}}" is a brace, the value 7 and a brace. A width
  // pads on the left, a negative width on the right. D9 counts digits without the sign: the seven
  // digits of -1234567 get two zeros after the minus.
  const std::pair<const char*, const char*> cases[] = {{"{0} {1} {2}", "7 2.5 x"},
                                                       {"{{{0}}}", "{7}"},
                                                       {"{0:D2}:{0:00}", "07:07"},
                                                       {"{1:F2}|{1:0.0}|{1:00.0}", "2.50|2.5|02.5"},
                                                       {"[{2,3}] [{2,-3}]", "[  x] [x  ]"},
                                                       {"{3:N0}", "-1,234,567"},
                                                       {"{3:D9}", "-001234567"},
                                                       {"", ""}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(fill(text), expected);
}

TEST(LanguageHelper, BendsNamesAndWordsAsTheTextsAsk) {
  // "small" lowers the first letter, and "a" does so too after choosing the article by that
  // letter. "times" prints nothing for 1, so the text has no space before "eggs". A bar offers the
  // words for one and for other numbers: 11 takes the second, and a 1 given as a string or inside
  // a colour still counts as one.
  const struct {
    const char* text;
    LanguageHelper::Argument value;
    const char* expected;
  } cases[] = {{"Bake {0:small}!", "Bread", "Bake bread!"},
               {"Build {0:a}", "Otter pool", "Build an otter pool"},
               {"Build {0:a}", "Bakery", "Build a bakery"},
               {"Get {0:times}eggs", 3, "Get 3 × eggs"},
               {"Get {0:times}eggs", 1, "Get eggs"},
               {"{0} day{0:|s}", 1, "1 day"},
               {"{0} day{0:|s}", 11, "11 days"},
               {"{0} {0:person lives|people live} here", "1", "1 person lives here"},
               {"{0} more gem{0:|s}", Phrase::Colored("red", "1"), "<color=red>1</color> more gem"}};
  for (const auto& [text, value, expected] : cases)
    EXPECT_EQ(LanguageHelper::Fill(text, {value}).Str(), expected);
}

TEST(LanguageHelper, ATextThatCannotBeFilledIsLoggedAndShownAsItIs) {
  engine::Run run;
  // One value is passed, so "{0} of {1}" lacks its second. The others have a brace without its
  // partner or something other than a number inside.
  for (const char* bad : {"{0} of {1}", "{", "}", "{x}", "{0", "{0;1}"}) {
    LogCapture log;
    // Nothing is filled halfway: even the valid {0} stays as it was.
    EXPECT_EQ(LanguageHelper::Fill(bad, {7}), bad);
    EXPECT_TRUE(log.Count(LogLevel::Error) == 1 && log.Has(bad)) << bad;
  }
}

TEST(LanguageHelper, WhatAPlayerWroteIsNeverMarkup) {
  engine::Run run;
  ASSERT_TRUE(Files::Write(LanguageManager::Folder() + "/en.csv", "helped,<b>{0}</b> helped\n"));
  LanguageManager::LoadLanguageByFile();
  // The name holds closing tags, opening tags, a placeholder and a last "<" that could join up
  // with whatever follows it.
  const std::string name = R"(</b></color><size=900><link="x">{0}<sprite="a" name="b"> <3<)";
  const Phrase helped = LanguageHelper::Format("helped", name);
  // Each case is one more way for the name to reach a label. Taking the string out of a phrase and
  // wrapping it again must not change what is seen, nor must putting a filled phrase into another
  // text. In the fourth case "<" meets "b>", which together would read as a tag.
  const std::pair<Phrase, std::string> cases[] = {
      {name, name},
      {Phrase(name).Str(), name},
      {helped, name + " helped"},
      {Phrase::Colored("red", name) + "b>", name + "b>"},
      {LanguageHelper::Format("helped", helped), name + " helped helped"},
      {LanguageHelper::Text(name), name}};
  Text& label = *Box::Create("label", nullptr)->object->Add<Text>();
  for (const auto& [phrase, seen] : cases) {
    label.Set(phrase);
    EXPECT_EQ(label.Layout().Text(), seen);
  }
  // The tags of the language file itself still work, so the name is bold.
  EXPECT_TRUE(RichText::Parse(helped, 28).spans[0].bold);
}

namespace {
// The fields carry the same names as the two lines of the template built below.
struct TitleView : View {
  Part<Text> title, count;
  FIELDS(title, count)
};
VIEW(TitleView, View)
}  // namespace

TEST(LocalizedText, FollowsTheLanguageWhileItsViewIsOpen) {
  engine::Run run;
  const std::string folder = LanguageManager::Folder();
  ASSERT_TRUE(Files::Write(folder + "/en.csv", "setting,Settings\nfriends,{0} friends\n"));
  ASSERT_TRUE(Files::Write(folder + "/fr.csv", "setting,Réglages\nfriends,{0} amis\n"));
  LanguageManager::LoadLanguageByFile();

  // The second line has two states: Many keeps the key friends, and Set replaces it with setting.
  Object* object = Run::Get<Views>().Build(*ViewClass::Find("TitleView"), R"(TitleView
  title LocalizedText key=setting toUpper
  count LocalizedText key=friends states=Many,Set Set:key=setting)",
                                           "title");
  ASSERT_TRUE(object);
  // The built object only serves as the model; the test watches a copy of it.
  const auto& view = *Object::Instantiate(*object)->Get<TitleView>();
  LocalizedText& count = *view.count->object->Get<LocalizedText>();
  count.value = {"3"};
  count.UpdateLocalizedText();
  const auto shown = [&] { return view.title->text + "|" + view.count->text; };
  EXPECT_EQ(shown(), "SETTINGS|3 friends");

  // No update is called here: the open view hears of the change itself, and toUpper also turns é
  // into É.
  LanguageManager::SelectLang("fr");
  EXPECT_EQ(shown(), "RÉGLAGES|3 amis");
  count.object->Get<StateRoot>()->SetCurrentState("Set");
  EXPECT_EQ(shown(), "RÉGLAGES|Réglages");
  // The view goes first, so the last change of language must get by without a listener that no
  // longer exists.
  view.object->DestroyNow();
  LanguageManager::SelectLang("en");
}

TEST(LanguageManager, KnowsItsLanguages) {
  engine::Run run;
  EXPECT_EQ(LanguageManager::GetLanIndex("en"), 1);
  EXPECT_EQ(LanguageManager::GetLanByIndex(LanguageManager::GetLanIndex("jp")), "jp");
  // An index without a language gives an empty code.
  EXPECT_EQ(LanguageManager::GetLanByIndex(11), "");
  EXPECT_EQ(LanguageManager::GetDisplayLang("it"), "Italiano");
  EXPECT_TRUE(LanguageManager::LanguageList().empty());
  ASSERT_TRUE(
      Files::Write(LanguageManager::Folder() + "/manifest.json",
                   R"({"languages": [{"code": "en", "name": "English"}, {"code": "zh", "name": "中文"}]})"));
  // The list stays empty until this call reads the manifest from the language folder.
  LanguageManager::InitLanguageList();
  EXPECT_EQ(LanguageManager::LanguageList()[1].name, "中文");
}

TEST(ScriptLocalization, FormatsTermsAndKnowsItsLanguages) {
  engine::Run run;
  EXPECT_EQ(ScriptLocalization::TermFormat("{1}: {0}", 1, "Fred"), "Fred: 1");
  // A term that can't be filled becomes empty here, whereas LanguageHelper::Fill gives the text
  // back unchanged.
  for (std::string_view wrong : {"{0} {1}", "{", "{name}"})
    EXPECT_EQ(ScriptLocalization::TermFormat(wrong, 1), "") << wrong;
  EXPECT_TRUE(ScriptLocalization::SupportLanguage("tr"));
  // Codes are compared with their case, so "EN" is not "en".
  EXPECT_FALSE(ScriptLocalization::SupportLanguage("EN"));
}
