// What ARCHITECTURE.md promises: who may know whom, by the table at its top, and where to find what. That
// client and server don't know each other is the linker's to say.
#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <regex>
#include <string>
#include <vector>

#include "engine/core/Files.h"

namespace {

namespace fs = std::filesystem;

struct Room {
  std::string folder;  // and its sub-folders, but for those in the list before it
  std::vector<std::string> mayKnow, never;
};

const std::vector<std::string> kShared{"engine/core/", "engine/pch.h", "game/rules/", "game/config/records/",
                                       "game/protocol/"};
// What all features stand on.
const std::vector<std::string> kGround{"game/account/sdk/", "game/base/", "game/config/", "game/net/",
                                       "game/shell/",       "game/ui/",   "game/art/",    "game/rules/",
                                       "game/protocol/",    "engine/"};
const Room kRooms[] = {
    {"engine/core/", {"engine/core/"}, {}},
    {"engine/", {"engine/"}, {}},
    {"game/rules/", kShared, {}},
    {"game/config/records/", kShared, {}},
    {"game/protocol/", kShared, {}},
    {"game/art/", {"game/art/", "game/rules/", "game/config/records/", "engine/"}, {}},
    {"game/account/sdk/", kGround, {}},
    {"game/base/", kGround, {}},
    {"game/config/", kGround, {}},
    {"game/net/", kGround, {}},
    {"game/shell/", kGround, {}},
    {"game/ui/", kGround, {}},
    {"game/app/", {"game/", "engine/"}, {}},
    {"game/", {"game/", "engine/"}, {"game/app/"}},
};

bool IsIn(const std::string& path, const std::vector<std::string>& folders) {
  return std::ranges::any_of(folders, [&](const std::string& folder) { return path.starts_with(folder); });
}

TEST(RoomsTest, NobodyKnowsTheRoomsAbove) {
  const fs::path root = engine::Files::Project("");
  int found = 0;
  for (const char* top : {"engine", "game"}) {
    for (const auto& file : fs::recursive_directory_iterator(root / top)) {
      const std::string path = fs::relative(file, root).string();
      const auto room =
          std::ranges::find_if(kRooms, [&](const Room& r) { return path.starts_with(r.folder); });
      std::ifstream source(file.is_regular_file() ? file.path() : fs::path());
      for (std::string line; std::getline(source, line);) {
        constexpr std::string_view kInclude = "#include \"";
        if (!line.starts_with(kInclude)) continue;
        const std::string known = line.substr(kInclude.size(), line.rfind('"') - kInclude.size());
        EXPECT_TRUE(IsIn(known, room->mayKnow) && !IsIn(known, room->never)) << path << " knows " << known;
        ++found;
      }
    }
  }
  EXPECT_GT(found, 0) << "the sources were not found";
}

// Whoever looks for a thing searches these first lines, as ARCHITECTURE.md recommends.
TEST(RoomsTest, HeadersAndSheetsBeginWithWhatTheyAreFor) {
  const fs::path root = engine::Files::Project("");
  for (const char* top : {"engine", "game", "server"}) {
    for (const auto& file : fs::recursive_directory_iterator(root / top)) {
      const bool isHeader = file.path().extension() == ".h";
      const bool isSheet =
          file.path().extension() == ".csv" && file.path().parent_path().filename() == "content";
      if (!isHeader && !isSheet) continue;
      std::string line;
      std::getline(std::ifstream(file.path()), line);
      EXPECT_TRUE(line.starts_with(isHeader ? "// " : "# ")) << file.path();
    }
  }
}

// The first lines of all headers of the game, in small letters.
std::string HeadsOfHeaders(const fs::path& folder) {
  std::string heads;
  for (const auto& file : fs::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".h") continue;
    std::ifstream header(file.path());
    for (std::string line; std::getline(header, line) && line.starts_with("//");) heads += line.substr(2);
    heads += '\n';
  }
  for (char& letter : heads) letter = char(std::tolower(static_cast<unsigned char>(letter)));
  return heads;
}

// Whether the text has the thing's name as a word of its own, alone or in the plural.
bool Mentions(const std::string& text, const std::string& thing) {
  for (size_t at = text.find(' ' + thing); at != text.npos; at = text.find(' ' + thing, at + 1)) {
    const char next = text[at + 1 + thing.size()];
    if (next == 's' || !std::isalpha(static_cast<unsigned char>(next))) return true;
  }
  return false;
}

// A row of the table "What players call it" begins with words such as "warehouse: barn, silo" or "hint on the
// island". A search of the headers' first lines has to find each of these things.
TEST(RoomsTest, APlayersWordLeadsToAHeader) {
  const fs::path root = engine::Files::Project("");
  const std::string heads = HeadsOfHeaders(root / "game");
  const std::regex thing("(?:^\\| |[,;:] )(?:the )?([a-z-]+(?: (?!of|on|over|at|and)[a-z-]+)*)");
  std::ifstream guide(root / "ARCHITECTURE.md");
  std::string row;
  while (std::getline(guide, row) && !row.starts_with("| players say |")) continue;
  int found = 0;
  while (std::getline(guide, row) && row.starts_with('|')) {
    const std::string words = row.substr(0, row.find(" |"));
    for (std::sregex_iterator word(words.begin(), words.end(), thing), end; word != end; ++word, ++found)
      EXPECT_TRUE(Mentions(heads, (*word)[1])) << "no header's first lines tell of a " << (*word)[1];
  }
  EXPECT_GT(found, 30) << "the table wasn't found";
}

}  // namespace
