// The build joins neighbouring files, so one that forgets an include still compiles while a neighbour has it.
// Compiling each alone takes long. This test reads them as text and notices nine in ten missing includes.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

namespace {

namespace fs = std::filesystem;
using Word = std::string_view;

struct Source {
  std::string path, text;
  std::vector<Word> words{};
  std::vector<Source*> includes{};
  const Source* reader = nullptr;  // the last file whose includes led here
};

struct Declaration {
  const Source* source;
  bool whole;   // with members: `class Name {`, not `class Name;`
  bool shared;  // whether a header declares it, for all who include that header
};

bool IsAmong(Word word, std::initializer_list<Word> words) {
  return std::find(words.begin(), words.end(), word) != words.end();
}

// The end of the word, text in quotes, comment or sign that begins here.
size_t EndOfWord(const std::string& text, size_t at) {
  static const std::string kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_0123456789";
  if (kLetters.find(text[at]) != std::string::npos) return text.find_first_not_of(kLetters, at);
  if (text.compare(at, 2, "//") == 0) return text.find('\n', at);
  if (text.compare(at, 2, "::") == 0 || text.compare(at, 2, "->") == 0) return at + 2;
  if (text[at] == '"' && text[at - 1] == 'R') {
    const std::string closing = ")" + text.substr(at + 1, text.find('(', at) - at - 1) + "\"";
    return text.find(closing, at) + closing.size();
  }
  if (text[at] == '"' || (text[at] == '\'' && !std::isdigit(text[at - 1]))) {
    const char quote = text[at++];
    while (text[at] != quote) at += text[at] == '\\' ? 2 : 1;
  }
  return at + 1;
}

std::vector<Word> WordsOf(const std::string& text) {
  std::vector<Word> words(3, ";");  // so that each word has neighbours
  for (size_t at = 0, end = 0; at < text.size(); at = end) {
    end = EndOfWord(text, at);
    if (!std::isspace(text[at]) && text.compare(at, 2, "//") != 0)
      words.push_back(Word(text).substr(at, end - at));
  }
  words.insert(words.end(), 3, ";");
  return words;
}

// Whether the word can be the name of a class, function or constant. Variables are seldom shared.
bool IsName(Word word) {
  return word.size() > 1 && (std::isupper(word[0]) || (word[0] == 'k' && std::isupper(word[1])));
}

// Whether the name belongs to an object, a class, another library or a macro.
bool HasOwner(const Word* word) {
  return IsAmong(word[-1], {".", "->", "#"}) ||
         (word[-1] == "::" && !IsAmong(word[-2], {"engine", "game", "server"})) ||
         (word[-1] == "(" && word[-2].size() > 1 && std::isupper(word[-2][1]));
}

// `class Name {`, `using Name =`, `using other::Name;` or a macro's `Name`.
bool DeclaresWhole(const Word* word) {
  const Word before = word[-1], after = word[1];
  return (IsAmong(before, {"class", "struct", "enum", "namespace", "define"}) && after != ";") ||
         (before == "using" && after == "=") || (before == "::" && IsAmong(after, {";", "{"})) ||
         word[-3] == "define";
}

// `Type Name`, or one of several: `{Name, Name = 2}`.
bool DeclaresName(const Word* word) {
  const Word before = word[-1], after = word[1];
  return (std::isalpha(before[0]) && !IsAmong(before, {"return", "const", "public", "static"})) ||
         IsAmong(before, {">", "*", "&"}) ||
         (IsAmong(before, {",", "{"}) && IsAmong(after, {",", "}", "=", ";"}));
}

// Whether the name stands outside of classes and functions: there, lines aren't indented.
bool IsShared(const Source& source, Word name) {
  const size_t at = name.data() - source.text.data(), start = source.text.rfind('\n', at) + 1;
  const std::string before = source.text.substr(start, at - start);
  return source.path.ends_with(".h") && !before.starts_with(' ') && !before.starts_with("template") &&
         before.find_first_of("({=") == std::string::npos;
}

class IncludesTest : public testing::Test {
 protected:
  IncludesTest() {
    const fs::path root = fs::path(BUILTIN_ASSETS).parent_path();
    for (const char* top : {"engine", "game", "server", "tests"}) {
      for (const auto& file : fs::recursive_directory_iterator(root / top)) {
        if (!IsAmong(file.path().extension().c_str(), {".h", ".cpp"})) continue;
        const std::string path = fs::relative(file, root);
        std::ifstream stream(file.path());
        sources_[path] = {path, "\n" + std::string(std::istreambuf_iterator<char>(stream), {})};
      }
    }
    for (auto& [path, source] : sources_) Read(source);
  }

  void Read(Source& source) {
    source.words = WordsOf(source.text);
    source.includes = {&PrecompiledFor(source.path)};
    for (const Word* word = &source.words[3]; word != &source.words.end()[-3]; ++word) {
      if (IsName(*word)) Declare(source, word);
      if (word[-1] != "include") continue;
      const auto included = sources_.find(word->substr(1, word->size() - 2));
      if (included != sources_.end()) source.includes.push_back(&included->second);
    }
  }

  Source& PrecompiledFor(const fs::path& path) {
    for (fs::path folder = path.parent_path(); !folder.empty(); folder = folder.parent_path()) {
      const auto found = sources_.find((folder / "pch.h").string());
      if (found != sources_.end()) return found->second;
    }
    return sources_.at("game/rules/pch.h");
  }

  void Declare(const Source& source, const Word* word) {
    const bool whole = DeclaresWhole(word);
    if (!whole && !DeclaresName(word)) return;
    declarations_[*word].push_back({&source, whole, IsShared(source, *word)});
    if (whole || word[1] != "(") return;
    const Word type = IsAmong(word[-1], {"&", "*"}) && !HasOwner(word - 2) ? word[-2] : "";
    Word& returned = returned_.try_emplace(*word, type).first->second;
    if (returned != type) returned = "";
  }

  // Headers that the file should include, each with a name that the file has from there.
  std::map<std::string, Word> Missing(Source& source) {
    Follow(source, source);
    std::map<std::string, Word> missing;
    for (const Word* word = &source.words[3]; word != &source.words.end()[-3]; ++word) {
      if (!IsName(*word)) continue;
      if (!HasOwner(word)) missing.emplace(HeaderFor(*word, word[1] == "::", source), *word);
      if (word[1] == "(" && word[2] == ")" && word[3] == "." && returned_.contains(*word))
        missing.emplace(HeaderFor(returned_[*word], true, source), returned_[*word]);
    }
    missing.erase("");
    return missing;
  }

  static void Follow(Source& source, const Source& reader) {
    if (std::exchange(source.reader, &reader) == &reader) return;
    for (Source* included : source.includes) Follow(*included, reader);
  }

  // The header that declares the name. Empty when the reader declares it itself, or no header does.
  std::string HeaderFor(Word name, bool whole, const Source& reader) {
    const Declaration* best = nullptr;
    const auto found = declarations_.find(name);
    if (found == declarations_.end()) return "";
    for (const Declaration& declaration : found->second) {
      if (whole && !declaration.whole) continue;
      if (declaration.source->reader == &reader) return "";
      if (declaration.shared && (!best || declaration.whole)) best = &declaration;
    }
    return best ? best->source->path : "";
  }

  std::map<std::string, Source, std::less<>> sources_;
  std::unordered_map<Word, std::vector<Declaration>> declarations_;
  std::unordered_map<Word, Word> returned_;  // a function's class, if it always returns a reference to one
};

TEST_F(IncludesTest, EachFileIncludesWhatItNames) {
  for (auto& [path, source] : sources_) {
    if (path.find("game/protocol/") != std::string::npos) continue;  // messages, some named like classes
    for (const auto& [header, name] : Missing(source))
      ADD_FAILURE() << path << " names " << name << " without #include \"" << header << '"';
  }

  Source forgetful{"game/Forgetful.cpp", "\nbool isNew = GameManager::MailModule().HasNew();\n"};
  Read(forgetful);
  EXPECT_EQ(Missing(forgetful), (std::map<std::string, Word>{{"game/shell/GameManager.h", "GameManager"},
                                                             {"game/social/MailModule.h", "MailModule"}}));
}

}  // namespace
