// Who may know whom: the table at the top of ARCHITECTURE.md. That client and server don't know each other is
// the linker's to say.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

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
  const fs::path root = fs::path(BUILTIN_ASSETS).parent_path();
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
  const fs::path root = fs::path(BUILTIN_ASSETS).parent_path();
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

}  // namespace
