/*
 * Checks the critic itself. The first test brings about one flaw after another in a running game
 * and takes the complaints after each, so that they don't fail the test. The second runs a critic
 * without a game and looks at the verdict that its destructor gives.
 */
#include "tests/Critic.h"

#include <gtest/gtest-spi.h>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "tests/game/ui/AtHome.h"

namespace game {
namespace {

using CriticTest = AtHome;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

TEST_F(CriticTest, NoticesWhatAPlayerWould) {
  const std::string tooLong = "Far more words than such a small box can hold";
  // Each function makes one flaw, and the words beside it must be in the complaint. The two cut
  // off texts differ by a \"!\" because both sit in test/thing, and the critic notes equal words
  // just once.
  const std::pair<std::function<void(Object&)>, std::string> flaws[] = {
      {[](Object&) { LogError("out of luck"); }, "out of luck"},
      {[](Object& o) { o.Add<Text>()->Set(LanguageHelper::Text("k_e_y")); }, "no text for k_e_y"},
      {[](Object& o) { o.Add<Image>()->sprite = ItemArt::GetItemSprite(103); }, "question mark"},
      {[](Object& o) { o.Add<Image>()->sprite = "Qwertz"; }, "Qwertz"},
      {[](Object& o) { o.Add<Text>()->Set(R"(<sprite="Zxcv" name="Asdf">)"); }, "Asdf"},
      {[&](Object& o) { o.Add<Text>()->Set(tooLong); }, "is cut off in test/thing"},
      {[&](Object& o) { o.Add<Button>()->text = tooLong + "!"; }, "is cut off in test/thing"},
      {[](Object& o) {
         // Three cells are more than a box of 200 by 60 has room for.
         o.Add<engine::Layout>()->direction = engine::Layout::Direction::Grid;
         for (int i = 0; i < 3; ++i) Box::Create("cell", &o);
       },
       "more than there is room for in test/thing"},
      {[](Object&) {
         engine::Run::Get<Views>().Build(*ViewClass::Find("StashDialog"), "StashDialog\n  Image\n", "a.view");
       },
       "has no line for"},
  };
  for (const auto& [make, words] : flaws) {
    Object* thing = Box::Create("thing", canvas->object, {200, 60})->object;
    make(*thing);
    // Time for enough frames that the critic looks at least once.
    test.Play(0.5);
    // Exactly one complaint: a second flaw from the same cause would fail here too.
    EXPECT_THAT(test.critic.TakeComplaints(), ElementsAre(HasSubstr(words)));
    thing->DestroyNow();
  }

  // The same text that was cut off above, but under another path, so a complaint about it would be
  // new.
  Object* hidden = Box::Create("hidden", canvas->object, {200, 60})->object;
  hidden->Add<Text>()->Set(tooLong);
  hidden->SetActive(false);
  test.Play(0.5);
  EXPECT_THAT(test.critic.TakeComplaints(), IsEmpty());
}

void LogWhileExpecting(const char* logged, const char* expected) {
  // Declared before the critic, so it is still there when the critic's destructor looks at the
  // screen.
  engine::Run run;
  LogCapture quiet;
  Critic critic;
  if (logged) LogError("{}", logged);
  // Expecting after the error was logged is early enough, since the verdict falls at the end of
  // this function.
  if (expected) critic.Expect(expected);
}

TEST(CriticsVerdictTest, FailsForWhatWasNotExpectedAndForWhatNeverCame) {
  LogWhileExpecting("no luck", "luck");
  EXPECT_NONFATAL_FAILURE(LogWhileExpecting("no luck", nullptr), "no luck");
  EXPECT_NONFATAL_FAILURE(LogWhileExpecting(nullptr, "luck"), "never noticed");
}

}  // namespace
}  // namespace game
