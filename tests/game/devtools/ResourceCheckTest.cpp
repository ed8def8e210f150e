// The tools for those who draw: peaks of particles, names of pictures, and where the art is.
#include "game/devtools/ResourceCheck.h"

#include <filesystem>
#include <regex>

#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/devtools/EditorPaths.h"

namespace game {
namespace {

TEST(ResourceCheckTest, ListsThePeakOfEveryEffect) {
  engine::Run run;
  const std::string list = ListEffects();
  // The number in front is the peak, followed by two spaces, the name and the end of the line.
  EXPECT_THAT(list, testing::ContainsRegex(" 40  BuildingFinish\n"));
  EXPECT_THAT(list, testing::ContainsRegex(" 36  Planting\n"));
  // These effects may change their peak, but its first digit must not be 0, so an effect that
  // shows nothing fails here.
  for (const char* name : {"Rain", "Snow", "Smoke", "Sparks", "preCollision", "Flash", "Scuffle"})
    EXPECT_THAT(list, testing::ContainsRegex(std::string("[1-9][0-9]*  ") + name + "\n"));
  // Numbers are padded on the left, so a peak of zero would appear as a lone 0 after spaces.
  EXPECT_THAT(list, testing::Not(testing::HasSubstr("     0  ")));
}

TEST(ResourceCheckTest, NamesAreWordsWithCapitals) {
  // regex_match needs the whole name to fit, so one doubled underscore, hyphen or small first
  // letter is enough to fail it.
  const std::regex pattern{std::string(Definition::pattern)};
  for (const char* name : {"Tree_Big_02", "Tree_B"}) EXPECT_TRUE(std::regex_match(name, pattern)) << name;
  for (const char* name : {"tree_big", "Tree__Big", "Tree-Big", "Tree_big"})
    EXPECT_FALSE(std::regex_match(name, pattern)) << name;
}

TEST(EditorPathsTest, LieInTheFirstSubmodule) {
  engine::Run run;
  LogCapture log;
  // Only the name in quotes counts; the line with the full path is skipped.
  EXPECT_THAT(EditorPaths::PathsIn("Entering 'ArtModule'\n/home/x/ArtModule\n"),
              testing::ElementsAre("ArtModule"));
  // The submodule's name is put below the project's own Assets folder, so a module called Assets
  // gives the word twice.
  EXPECT_EQ(EditorPaths("Assets").ArtResourceRootPath, "Assets/Assets/");
  EXPECT_EQ(EditorPaths("Art").SpriteCheckAsset,
            "Assets/Art/ArtTools/ResourceCheck/EditableAssets/sprite检查.asset");

  // A folder with a quote in its name is no command.
  const std::string folder = Files::DataFolder() + "/it's; exit 0";
  std::filesystem::create_directories(folder);
  EXPECT_TRUE(EditorPaths::ExecuteGit(folder, {"init", "--quiet"}));
  // Git names the folder it ran in, which proves that the quote and the semicolon arrived as plain
  // characters.
  EXPECT_THAT(EditorPaths::ExecuteGit(folder, {"rev-parse", "--show-toplevel"}).value_or(""),
              testing::HasSubstr("it's; exit 0"));
  // This has to come before the failing command below, which is expected to write to the log.
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  EXPECT_EQ(EditorPaths::ExecuteGit(folder, {"no-such-command"}), std::nullopt);
  EXPECT_TRUE(log.Has("no-such-command 执行ExitCode : 1"));
}

}  // namespace
}  // namespace game
