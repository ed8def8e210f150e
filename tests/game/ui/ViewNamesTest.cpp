// A view is found by its name, so no two views may share a name, and each view that the code names has to
// exist.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"

namespace {

using namespace engine;
namespace fs = std::filesystem;

// A string names a view when it ends as their names do, or is the first argument of a call that takes one.
constexpr std::string_view kEndings[] = {"Dialog", "Popup", "Window", "Panel", "Frame", "Bubble", "UI", "Ui"};
// The opening bracket belongs to the entry, since the text right before the quote has to end with
// it.
constexpr std::string_view kCalls[] = {"DialogByName(",    "FrameByName(",    "CloseDialog(",
                                       "CloseUIFrame(",    "IsDialogOpen(",   "GetPanel(",
                                       "ShownPanel(",      "SetPanel(",       "CreateBubble(",
                                       "ViewClass::Find(", "<Views>().Open(", "<Views>().Pattern("};

// For `Open("Twin", "BagPanel")` this gives BagPanel by its ending; Twin would count only if the
// text before its quote ended with one of kCalls.
std::vector<std::string> ViewsNamedIn(std::string_view line) {
  const auto endsWithAny = [](std::string_view text, const auto& endings) {
    return std::ranges::any_of(endings, [&](std::string_view ending) { return text.ends_with(ending); });
  };
  std::vector<std::string> names;
  // The search goes on from the next quote, so a closing quote is tried as an opening one too.
  // What follows it is rarely a capitalised word shut by another quote, and the check below drops
  // the rest.
  for (size_t open = line.find('"'); open != line.npos; open = line.find('"', open + 1)) {
    size_t end = open + 1;
    while (end < line.size() && std::isalnum(static_cast<unsigned char>(line[end]))) ++end;
    const std::string_view word = line.substr(open + 1, end - open - 1);
    // The word has to run right up to a closing quote, so "Bag Panel" or a path with a slash is no
    // name. The test for empty comes first because word[0] needs a character.
    if (word.empty() || !std::isupper(word[0]) || !line.substr(end).starts_with('"')) continue;
    if (endsWithAny(word, kEndings) || endsWithAny(line.substr(0, open), kCalls)) names.emplace_back(word);
  }
  return names;
}

TEST(ViewNamesTest, EveryViewThatTheCodeNamesExists) {
  // These strings end like names of views, but are none.
  const std::set<std::string> others{"FrameUI", "Popup", "TestPlayGuildLeagueDialog", "TestShowDialog"};
  int found = 0;
  for (const auto& file : fs::recursive_directory_iterator(Files::Project("game"))) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    std::ifstream source(file.path());
    for (std::string line; std::getline(source, line);) {
      // The test is on the raw start of the line, so an indented comment is still searched. VIEW(
      // lines declare a name rather than use one.
      if (line.starts_with("VIEW(") || line.starts_with("//") || line.find("LogInfo(") != line.npos) continue;
      for (const std::string& name : ViewsNamedIn(line)) {
        ++found;
        EXPECT_TRUE(ViewClass::Find(name) || others.contains(name))
            << file.path().filename() << " names " << name << ": there is no such view";
      }
    }
  }
  // Without this the test would pass when the folder holds no sources or the search for names
  // stops matching.
  EXPECT_GT(found, 0) << "the sources were not found";
}

TEST(ViewNamesTest, EveryTemplateIsOfAViewAndTheOnlyOneOfItsName) {
  std::set<std::string> seen;
  for (const auto& file : fs::recursive_directory_iterator(Files::Project("assets/views"))) {
    if (file.path().extension() != ".view") continue;
    EXPECT_TRUE(ViewClass::Find(file.path().stem().string())) << file.path();
    // The stem leaves out the folder, so a/Twin.view and b/Twin.view clash. insert gives false in
    // second when the name is already there.
    EXPECT_TRUE(seen.insert(file.path().stem()).second) << file.path();
  }
}

TEST(ViewNamesTest, TwoTemplatesOfOneNameAreAnError) {
  engine::Run run;
  // The process id keeps test processes that run at the same time out of one another's folder.
  const fs::path folder = fs::path(testing::TempDir()) / ("views" + std::to_string(getpid()));
  for (const char* feature : {"a", "b"}) {
    fs::create_directories(folder / feature);
    // The stream is a temporary, so the file is written and closed at the end of this statement,
    // before Views reads the folder.
    std::ofstream(folder / feature / "Twin.view") << "Twin";
  }
  // Has to stand before the Views are made, as the error is logged while they are being built.
  LogCapture log;
  const Views views(folder);
  // Removed before the checks, since a failed ASSERT leaves the test at once and would leave the
  // folder behind.
  fs::remove_all(folder);
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(log.Lines().front().text.starts_with("two templates are called 'Twin'"));
}

TEST(ViewNamesTest, TwoViewsOfOneNameEndTheProgram) {
  // In this style the child process runs the test program anew instead of going on from a bare
  // fork, which matters once threads exist.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // The call runs in the child process, so the views registered in this one stay as they are.
  EXPECT_DEATH(ViewClass::Register({.name = "SettingDialog"}), "two views are called 'SettingDialog'");
  // A second name must be free as well: here the clash comes from otherName, although the view's
  // own name is a different one.
  EXPECT_DEATH(ViewClass::Register({.name = "Other", .otherName = "TrainWindow"}), "two views are called");
}

}  // namespace
