// Whoever taps a grey button is told why it can't be used.
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

// InSight lists the grey buttons of the top window, and TapThemAll taps them and expects a tip for
// each. The list holds Refs because a tap may destroy buttons that are still to come.
class GreyButtonsTest : public testing::Test, protected Farm {
 protected:
  GreyButtonsTest() : Farm(Level{12}) {}

  // Those that a finger can reach.
  static std::vector<Ref<Button>> InSight() {
    std::vector<Ref<Button>> found;
    const BaseUI* window = GameManager::UIModule().GetTopDialog();
    if (!window) return found;
    for (Button* button : window->object->GetAllInChildren<Button>()) {
      // Grey means not interactable but drawn with a skin. The touch test at its centre then
      // leaves out buttons that something else covers.
      const bool isGrey = !button->interactable && !button->skin.empty() && button->object->Active();
      if (isGrey &&
          Run::Get<Canvases>().Touched(Box::Of(button->object)->OnScreen().Center()) == button->object)
        found.emplace_back(button);
    }
    return found;
  }
  void TapThemAll() {
    for (const Ref<Button>& button : InSight()) {
      if (!button) continue;
      // Hides the tip of the tap before, which would otherwise pass for the answer to this one.
      if (Object* last = person.Find("TipManager/tipCanvasGroup")) last->SetActive(false);
      person.TapAt(Box::Of(button->object)->OnScreen().Center());
      test.Frame();
      ++tapped;
      EXPECT_TRUE(person.Sees("TipManager/textDescrip"))
          << (button ? PathOf(*button->object) : "a button that is gone");
    }
  }

  int tapped = 0;
};

TEST_F(GreyButtonsTest, SayWhyTheyCantBeUsed) {
  ASSERT_TRUE(test.PlayToHome());
  std::vector<std::function<void()>> windows = HomeWindows();
  std::ranges::copy(InnerWindows(), std::back_inserter(windows));
  for (const auto& open : windows) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    open();
    test.Play(0.7);
    TapThemAll();
  }
  // Guards against windows that show no grey buttons, where nothing would have been checked.
  EXPECT_GT(tapped, 5);
}

TEST_F(GreyButtonsTest, AStallsPlusAndMinusDoAtEachEnd) {
  ASSERT_TRUE(test.PlayToHome());
  AddGoodsDialog::ShowDialog({}, StashType::Crop);
  test.Play(1);
  // Eight seconds of holding run a value to its end. At the low end both minus buttons and the
  // plus of the price are grey, at the high end both plus buttons: 3 + 2 = 5.
  for (const char* way : {"Sub", "Add"}) {
    for (const char* what : {"count", "price"})
      EXPECT_TRUE(person.Hold(fmt::format("AddGoodsDialog/{}{}", what, way), 8));
    TapThemAll();
  }
  EXPECT_EQ(tapped, 5) << "and a single ear of wheat has but one price";

  // The price stands at its top, so the minus turns grey while the finger is still on it.
  EXPECT_TRUE(person.Hold("AddGoodsDialog/priceSub", 8));
  test.Frame();
  EXPECT_FALSE(person.Sees("TipManager/textDescrip")) << "whoever lets go has not tapped the grey button";
}

}  // namespace
}  // namespace game
