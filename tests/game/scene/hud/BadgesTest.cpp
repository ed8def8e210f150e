// A badge on a button of the home screen keeps its promise: what it leads to is marked there, too.
#include <set>

#include "engine/core/Run.h"
#include "engine/ui/Image.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/shell/Reconnection.h"
#include "game/ui/UIModule.h"
#include "tests/Surprises.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class BadgesTest : public testing::Test, protected Farm {
 protected:
  BadgesTest() : Farm(Level{20}) {}

  // The sum of all badges below the object. A bare dot counts as one.
  static int Badges(const Object& root) {
    int sum = 0;
    for (const Text* text : root.GetAllInChildren<Text>())
      if (text->skin == "badge" && text->object->Active())
        sum += text->text.empty() ? 1 : std::stoi(text->text.Str());
    for (const Image* image : root.GetAllInChildren<Image>())
      sum += image->skin == "badge" && image->object->Active();
    return sum;
  }
  // Rows and cards that can be taken have a golden frame in place of a badge.
  static bool HasFrame(const Object& root) {
    const auto isFramed = [](const auto* part) {
      return part->skin == "cell/selected" && part->object->Active();
    };
    return std::ranges::any_of(root.GetAllInChildren<Image>(), isFramed) ||
           std::ranges::any_of(root.GetAllInChildren<Button>(), isFramed);
  }
  const Object* WhatHasOpened() const {
    const BaseUI* window = GameManager::UIModule().GetTopDialog();
    if (window) return window->object;
    for (const char* menu : {"MoreBubble", "SettingBubble"})
      if (const Object* opened = person.Find(menu)) return opened;
    return person.Find("SocializePanel");
  }
};

TEST_F(BadgesTest, LeadToAsMuchAsTheyPromise) {
  // All that these count is in sight at once, and stays until the player takes it.
  const std::set<std::string_view> counted{"mailBtn", "chatBtn", "activityBtn", "rankingBtn"};
  ASSERT_TRUE(test.PlayToHome());
  server::BringSurprises(ServerPlayer());
  Run::Get<Reconnection>().ReloadData();
  test.Play(5);
  int badges = 0;
  for (const HomeEntry& entry : HomeEntry::All()) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    if (WhatHasOpened()) person.PressBack();
    test.Play(1);
    const Object* button = person.Find(entry.name);
    if (!button || entry.name == "homeOrderPanel") continue;
    SCOPED_TRACE(entry.name);
    const int promised = Badges(*button);
    ASSERT_TRUE(person.Tap(entry.name));
    test.Play(0.5);
    const Object* opened = WhatHasOpened();
    if (promised == 0) {
      // The news of friends are the chat's, too, whose button counts them.
      if (opened && entry.name != "friendBtn") EXPECT_EQ(Badges(*opened), 0);
      continue;
    }
    ++badges;
    ASSERT_TRUE(opened);
    if (counted.contains(entry.name))
      EXPECT_EQ(Badges(*opened), promised);
    else
      EXPECT_TRUE(Badges(*opened) > 0 || HasFrame(*opened));
  }
  EXPECT_GE(badges, 9);
}

}  // namespace
}  // namespace game
