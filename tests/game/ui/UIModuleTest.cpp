#include "game/ui/UIModule.h"

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ViewBuilder.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/dialogs/DialogUtil.h"
#include "game/ui/tips/TipManager.h"
#include "tests/Person.h"

namespace game {
namespace {

class AlphaDialog : public UI::Dialog {
 public:
  Part<Button> yes;
  FIELDS(yes)
  void ShowStart() override {
    UI::Dialog::ShowStart();
    if (const auto* text = Context<std::string>()) yes->text = *text;
  }
};
class BetaDialog : public UI::Dialog {
 public:
  bool IsCanCloseByClickMask() const override { return false; }
};
// Finds at once that there is nothing to show.
class EmptyDialog : public UI::Dialog {
 public:
  void ShowStart() override { Close(); }
};

VIEW(AlphaDialog, UI::Dialog, "Dialogs/Alpha")
VIEW(BetaDialog, UI::Dialog, "Dialogs/Beta")
VIEW(EmptyDialog, UI::Dialog, "Dialogs/Empty")

class UIModuleTest : public testing::Test {
 protected:
  UIModuleTest() { run.Get<GameManager>().isLoading = false; }
  engine::Run run;
  UIModule& ui = GameManager::UIModule();
  Person person{[this](double seconds) {
    run.Get<Engine>().Step(seconds);
    ui.ModuleUpdate();
  }};
};

TEST_F(UIModuleTest, DialogsStackAndTapsBesideThemCloseTheTopOne) {
  auto* first = ui.ShowDialog<AlphaDialog>(std::string("Agreed"));
  ASSERT_TRUE(first);
  EXPECT_EQ(person.Read("AlphaDialog/yes"), "Agreed");
  EXPECT_FALSE(run.Get<Pointers>().multiTouch);
  EXPECT_EQ(ui.ShowDialog<AlphaDialog>(), nullptr) << "the same is on top";

  auto* second = ui.ShowDialog<BetaDialog>();
  EXPECT_TRUE(ui.ShowDialog<AlphaDialog>()) << "another lies between";
  EXPECT_EQ(ui.GetDiaLogCount(), 3);

  person.Wait(0.5);
  person.TapAt({3, 3});
  EXPECT_EQ(ui.GetTopDialog(), second);
  person.TapAt({3, 3});
  person.PressBack();
  EXPECT_EQ(ui.GetTopDialog(), second) << "it can't be closed like that";

  second->Close();
  person.Wait(0.5);
  person.PressBack();
  EXPECT_FALSE(ui.HasDialogOpen());
  EXPECT_TRUE(run.Get<Pointers>().multiTouch);
  person.Wait(0.5);
  EXPECT_EQ(run.Get<Canvases>().Touched({3, 3}), nullptr) << "the mask is gone";
}

TEST_F(UIModuleTest, ADialogThatClosesItselfLeavesNothingBehind) {
  EXPECT_EQ(ui.ShowDialog<EmptyDialog>(), nullptr);
  EXPECT_FALSE(ui.HasDialogOpen());
  person.Wait(1);
  EXPECT_EQ(run.Get<Canvases>().Touched({3, 3}), nullptr);
  LogCapture log;
  EXPECT_EQ(ui.ShowDialogByName("NoSuchDialog"), nullptr);
  EXPECT_EQ(ui.ShowDialogByName("HarvestDialog"), nullptr) << "no dialog";
  EXPECT_FALSE(ui.HasDialogOpen());
}

TEST_F(UIModuleTest, TheMaskLiesRightUnderTheTopDialogWhileALowerOneCloses) {
  auto* lowest = ui.ShowDialog<AlphaDialog>();
  ui.ShowDialog<BetaDialog>();
  auto* top = ui.ShowDialog<AlphaDialog>();
  lowest->Close();
  EXPECT_EQ(top->object->PreviousSibling()->name, "UIMask");
}

TEST_F(UIModuleTest, ADialogDestroyedBehindItsBackDoesNotLockTheScreen) {
  ui.ShowDialog<AlphaDialog>()->object->DestroyNow();
  LogCapture log;
  person.TapAt({3, 3});
  EXPECT_FALSE(ui.HasDialogOpen());
  EXPECT_TRUE(run.Get<Pointers>().multiTouch);
  EXPECT_EQ(run.Get<Canvases>().Touched({3, 3}), nullptr);
}

TEST_F(UIModuleTest, ATallDialogMakesRoomForTheBarsAtTheTop) {
  for (const float height : {400.f, 860.f, 1000.f}) {
    Box::Of(run.Get<Views>().Pattern("BetaDialog"))->SetSize({800, height});
    auto* dialog = ui.ShowDialog<BetaDialog>();
    person.Wait(0.5);
    const Rect place = Box::Of(dialog->object)->OnScreen();
    EXPECT_GE(place.y, 0) << height;
    EXPECT_EQ(place.Center().y<540, height> 400);
    if (height < 1000) EXPECT_LE(place.Top(), 1080 - 96 - 62) << height;
    ui.CloseAllDialogs();
  }
}

TEST_F(UIModuleTest, HarvestingEndsWhenADialogOpens) {
  ASSERT_TRUE(ui.ShowUIFrame<HarvestDialog>());
  EXPECT_TRUE(ui.IfCollectUIFrame() && ui.HasShowMainUiFrameOpen() && !ui.IfPlantUIFrame());
  ui.ShowDialog<AlphaDialog>();
  EXPECT_FALSE(ui.HasFrameOpen());
}

TEST_F(UIModuleTest, PopupsWaitUntilThePlayerIsIdle) {
  int shown = 0;
  auto* open = ui.ShowDialog<AlphaDialog>();
  for (int i = 0; i < 2; ++i) ui.ShowModuleDialogOrCache({"News", [&] { ++shown; }});
  ui.ShowModuleDialogOrCache({"Medal", [&] { shown += 10; }});
  person.Wait(1.5);
  EXPECT_EQ(shown, 0);
  EXPECT_EQ(ui.GetModulesDialogCache().size(), 2u) << "each name once";
  open->Close();
  person.Wait(1.5);
  EXPECT_EQ(shown, 1);
  ui.OpenCacheDialog();
  person.Wait(1.5);
  EXPECT_EQ(shown, 11);
}

TEST_F(UIModuleTest, AToastReplacesTheLastOneAndGoesByItself) {
  auto* tips = run.Get<Views>().Open<TipManager>(Canvas::Create("tips")->object);
  ASSERT_TRUE(tips);
  EventTipMessage::ShowTipMessage("one");
  EventTipMessage::ShowTipMessage("two");
  EventTipMessageOnce::ShowTipMessage("three");
  EXPECT_EQ(tips->textDescrip->text, "two");
  person.Wait(2.6);
  EXPECT_TRUE(tips->tipCanvasGroup->object->Active());
  person.Wait(0.3);
  EXPECT_FALSE(tips->tipCanvasGroup->object->Active());
  EventTipMessageOnce::ShowTipMessage("three");
  EXPECT_EQ(tips->textDescrip->text, "three");
}

class ChatDialog : public Dialogs::Dialog {};
class TeamDialog : public Dialogs::Dialog {
 public:
  bool Closable() override { return false; }
};
VIEW(ChatDialog, Dialogs::Dialog, "Dialog/Chat")
VIEW(TeamDialog, Dialogs::Dialog, "Dialog/Team")

TEST_F(UIModuleTest, StackedDialogsHideReplaceOrCoverTheOneBelow) {
  auto& stack = run.Get<DialogUtil>();
  int closed = 0;
  auto context = std::make_shared<DialogContext>();
  context->onCloseAction = [&] { ++closed; };
  auto* chat = stack.ShowDialog<ChatDialog>(context);
  auto* team = stack.ShowDialog<TeamDialog>();
  EXPECT_FALSE(chat->object->Active());
  EXPECT_TRUE(stack.ProcessEscapeRequest());
  EXPECT_EQ(stack.GetTopMostDialog(), team) << "it can't be closed by the back key";

  stack.ShowDialog<ChatDialog>(context, DialogShowOption::kReplaceCurrent);
  EXPECT_TRUE(chat->object->Active()) << "what it replaced lay on this one";
  EXPECT_FALSE(stack.IsDialogShowing<TeamDialog>());
  auto* loose = stack.ShowDialog<TeamDialog>(nullptr, DialogShowOption::ignoreQueue);
  EXPECT_TRUE(loose->object->GetInParent<Canvas>()) << "it is shown all the same";
  EXPECT_FALSE(stack.IsDialogShowing<TeamDialog>());
  ui.ShowDialog<AlphaDialog>();
  person.PressBack();
  EXPECT_TRUE(ui.HasDialogOpen()) << "the back key is for what lies on top";
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(stack.GetTopMostDialog(), chat);
  stack.CloseAll();
  EXPECT_EQ(closed, 2);
  EXPECT_FALSE(stack.HasVisibleDialog());
}

}  // namespace
}  // namespace game
