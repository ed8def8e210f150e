/*
 * Checks a tree of counts in which a change at a dotted path also reaches the paths above it. Bind
 * writes what each callback hears into one string, so the tests compare the order of the news as
 * well as the numbers. Badges are bound to the same tree and are shown or hidden by its counts.
 */
#include "engine/core/Run.h"
#include "game/base/reddot/RedDotManager.h"
#include "game/base/reddot/RedDotNodeUI.h"

using namespace game;

namespace {
class RedDotTest : public testing::Test {
 protected:
  // What the paths tell, as "path=count ".
  void Bind(const std::string& path) {
    // The path is captured by copy because the tree keeps the callback after Bind returns. Binding
    // calls it at once, with the present count.
    tree.SetRedDotNodeCallback(
        path, [=, this](const RedDotNode& node) { told += fmt::format("{}={} ", path, node.DotNum()); },
        nullptr);
  }
  std::string Set(std::string_view path, int number, bool isAdd) {
    told.clear();
    tree.SetInvoke(path, number, isAdd);
    return told;
  }
  RedDotManager tree;
  std::string told;
};
}  // namespace

TEST_F(RedDotTest, CountsAddUpAlongTheirPaths) {
  for (const char* path : {"a", "a.b", "a.b.c", "a.", "a..b"}) Bind(path);
  EXPECT_EQ(told, "a=0 a.b=0 a.b.c=0 a.=0 a..b=0 ");
  // The steps build on each other. At the third, a.b.c falls from 3 to 0, so the paths above lose
  // 3 and not 5: a.b goes from 5 to 2.
  const struct {
    const char* path;
    int number;
    bool isAdd;
    const char* told;
  } steps[] = {
      {"a.b.c", 3, true, "a.b.c=3 a.b=3 a=3 "},
      {"a.b", 2, true, "a.b=5 a=5 "},
      {"a.b.c", -5, true, "a.b.c=0 a.b=2 a=2 "},  // only the 3 that were there go
      {"a.b", 2, false, "a.b=2 "},                // nothing changed above
      {"a.b", -1, false, "a.b=0 a=0 "},
      {"a..b", 1, true, "a..b=1 a.=1 a=1 "},
      {"a", 1, true, "a=2 "},
      {"new.path", 1, true, ""},
  };
  for (const auto& step : steps) EXPECT_EQ(Set(step.path, step.number, step.isAdd), step.told) << step.path;
}

TEST_F(RedDotTest, ABadgeShowsWhileThereIsNews) {
  engine::Run run;
  auto* badge = engine::Object::Create("badge");
  tree.SetInvoke("mail", 1);
  tree.SetRedDotNodeCallback("mail", nullptr, std::make_shared<RedDotNodeUI>(badge));
  EXPECT_TRUE(badge->ActiveSelf());
  tree.ResetData();
  EXPECT_FALSE(badge->ActiveSelf());
  tree.SetInvoke("mail", 1);
  EXPECT_FALSE(badge->ActiveSelf()) << "the binding is forgotten too";

  tree.SetRedDotNodeCallback("mail", nullptr, std::make_shared<RedDotNodeUI>(badge));
  badge->DestroyNow();
  // Nothing is expected here but that the call returns although the bound badge is gone.
  tree.SetInvoke("mail", 1);
}

TEST_F(RedDotTest, ACallbackMayChangeTheTree) {
  Bind("a");
  tree.SetRedDotNodeCallback(
      "a.b",
      [this](const RedDotNode& node) {
        if (node.DotNum() == 1) tree.SetInvoke("a.c", 1);
        if (node.DotNum() == 2) tree.ResetData();
      },
      nullptr);
  // Both counts are raised before the first callback runs: a is already 1 when a.c adds another,
  // so the inner call and then the outer one tell 2.
  EXPECT_EQ(Set("a.b", 1, false), "a=2 a=2 ");
  // The reset in the callback for a.b ends the round, so a is not told.
  EXPECT_EQ(Set("a.b", 2, false), "");
  Bind("a");
  EXPECT_EQ(told, "a=0 ");
}
