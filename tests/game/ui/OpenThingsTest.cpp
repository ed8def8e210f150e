// Whatever a player opens, also over other things, the back key closes the top one alone; and when nothing is
// left, the game asks whether to leave.
#include "game/ui/OpenThings.h"

#include "engine/scene/World.h"
#include "engine/ui/Group.h"
#include "engine/ui/InputField.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/app/TipManager.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/map/edit/BuildManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/social/Friendships.h"
#include "tests/game/production/Workshop.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

// The news that greet the player would come in between.
void HearTheNews(Person& person) {
  // Waiting for it to come first matters: a look too early would find nothing, and the bubble
  // would appear in the middle of a test.
  ASSERT_TRUE(person.WaitFor("ActivityBubble"));
  person.Wait(4);
  EXPECT_FALSE(person.Sees("ActivityBubble")) << "it leaves by itself";
}

// A home on which windows are piled up. Open notes what has come to the top, and CloseAll takes
// the pile away press by press while it compares `opened` with `things`. Both play their frames
// through Watch, so the rule of one window in sight is also checked while windows come and go.
struct OpenThingsTest : Workshop {
  void SetUp() override {
    Start({{kExpKey, 40000}, {kWheat, 20}});
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    HearTheNews(person);
  }
  static bool IsOpen(const Ref<Object>& thing) { return thing && thing->Active(); }
  void Open(const std::function<void()>& open) {
    open();
    // The frames come before the look at the top, so a window that takes a moment to appear is
    // noticed too.
    Watch();
    // An opener that brings nothing adds the former top once more. That does no harm, since
    // CloseAll strikes out every entry for the same object at once.
    if (things.Top()) opened.emplace_back(things.Top());
    // Opening one thing may close another. What has gone by now isn't expected to survive the
    // presses later.
    std::erase_if(opened, [](const Ref<Object>& thing) { return !IsOpen(thing); });
  }
  // But for places that fill the screen, and windows that lie on another by design.
  static int WindowsInSight() {
    int seen = 0;
    for (const Object* thing : GameManager::UIModule().DialogParent().Children()) {
      const auto* window = thing->Get<UI::Dialog>();
      const auto* group = thing->Get<Group>();
      // A window without a group counts as seen. One that is faded out to 0 doesn't, so a window
      // may stay active underneath as long as it is hidden.
      seen += window && thing->Active() && window->IfOpenShowDialogMask() &&
              !WindowMotion::FillsScreen(*thing) && !(group && group->alpha == 0);
    }
    return seen;
  }
  // One press for each, and the top one alone goes. What is being written there comes first.
  void CloseAll() {
    // The limit is set once, from the pile at the start: four things allow eight rounds. It ends
    // the loop if a press closes nothing or something keeps coming back.
    for (int most = 2 * int(opened.size()); things.Top(); --most) {
      const Ref<Object> top = things.Top();
      SCOPED_TRACE(top->name);
      ASSERT_GT(most, 0);
      // With a field to write in, the window takes two presses: the first only ends the writing
      // and leaves the window on top, the second closes it.
      if (InputField* field = top->GetInChildren<InputField>(); field && field->interactable) {
        field->Set("half a word");
        field->Focus();
        Press();
        EXPECT_FALSE(InputField::Written());
        ASSERT_EQ(things.Top(), top);
      }
      Press();
      // The window may have been destroyed, which empties the Ref, or merely be hidden. Either
      // will do, as long as it isn't on top any more.
      EXPECT_FALSE(top && things.Top() == top);
      std::erase_if(opened, [&](const Ref<Object>& thing) { return thing.Get() == top.Get(); });
      for (const Ref<Object>& thing : opened) EXPECT_TRUE(IsOpen(thing));
      EXPECT_FALSE(person.Sees("QuitGameDialog"));
    }
  }
  void Press() {
    person.PressBack();
    Watch();
  }
  void Watch() {
    // A failed ASSERT leaves only this function. The caller goes on unless it checks for that, as
    // the test of the piles does.
    for (int frame = 0; frame < 72; ++frame) {
      test.Frame();
      ASSERT_LE(WindowsInSight(), 1) << "in frame " << frame;
    }
  }
  void ExpectQuestion() {
    Press();
    EXPECT_TRUE(person.Sees("QuitGameDialog"));
    Press();
    EXPECT_FALSE(person.Sees("QuitGameDialog"));
  }

  // What the back key goes by. The reference stays the same while its content changes, so Top()
  // has to be asked again after each press.
  const OpenThings& things = engine::Run::Get<OpenThings>();
  std::vector<Ref<Object>> opened;
};

TEST_F(OpenThingsTest, TheBackKeyClosesOneAfterTheOther) {
  std::vector<std::function<void()>> all = HomeWindows();
  std::ranges::copy(InnerWindows(), std::back_inserter(all));
  all.emplace_back([] { PlantPanel::ShowFrame(*Soil::GetSoils().front()); });
  all.emplace_back([] { RoadEdit::ShowFrame(RoadEdit::kRoad); });
  constexpr size_t kPile = 4;
  // Piles of four: with ten openers they would start at 0, 4 and 8, and the last would hold two.
  // Small piles keep a failure close to the windows that caused it.
  for (size_t first = 0; first < all.size(); first += kPile) {
    SCOPED_TRACE(first);
    for (size_t i = first; i < std::min(first + kPile, all.size()); ++i) Open(all[i]);
    // A bubble hung on the top window comes last, so it has to go first and leave the window open.
    if (things.Top()) Open([&] { CommonBaseBubble::CreateBubble<CommonInfoBubble>(*things.Top()); });
    ASSERT_NO_FATAL_FAILURE(CloseAll());
  }
  ExpectQuestion();
}

TEST_F(OpenThingsTest, TheKeyIsForTheWindowThatHasComeOverAText) {
  StashDialog::ShowDialog(StashType::Crop);
  test.Play(1);
  const Ref<Object> stash = things.Top();
  Object* text = Object::Create("text", stash);
  text->Add<Box>();
  auto* field = text->Add<InputField>();
  field->Set("half a word");
  field->Focus();
  QuitGameDialog::ShowDialog();
  test.Play(1);
  // The field still counts as being written in although the question covers it. That is the point
  // of the test: the press has to go to the window on top and not to the field.
  ASSERT_EQ(InputField::Written(), field);
  Press();
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
  EXPECT_EQ(things.Top(), stash);
}

TEST_F(OpenThingsTest, WhoeverHasAskedByMistakeTakesItBackAtOnce) {
  // Pressed without Watch, so that the second press follows after 0.3 seconds. Press would play
  // its 72 frames in between.
  person.PressBack();
  EXPECT_TRUE(person.Sees("QuitGameDialog"));
  test.Play(0.3);
  Press();
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
}

TEST_F(OpenThingsTest, WhatHasOnlyJustComeStays) {
  const std::pair<std::string_view, std::function<void()>> cases[] = {
      {"a window", [] { StashDialog::ShowDialog(StashType::Crop); }},
      {"a frame", [] { RoadEdit::ShowFrame(RoadEdit::kRoad); }},
      {"a lesson", [] { GameManager::GuideModule().PlayGuide(GuideTypeLaborUnion, false); }},
  };
  for (const auto& [name, open] : cases) {
    SCOPED_TRACE(name);
    open();
    // 0.1 seconds after opening, a press must leave the thing alone, as it was probably meant for
    // what was there before. After another second the same key closes it.
    test.Play(0.1);
    const Ref<Object> top = things.Top();
    ASSERT_TRUE(top);
    engine::Run::Get<Input>().Push(InputEvent::Press(engine::Key::Back, true));
    test.Play(0.1);
    EXPECT_EQ(things.Top(), top);
    test.Play(1);
    Press();
    EXPECT_FALSE(IsOpen(top));
    GameManager::UIModule().CloseAllUIFrames();  // the one that the roads' led back to
    test.Play(1);
  }
}

TEST_F(OpenThingsTest, TwoQuickTapsOpenWhatOneDoes) {
  const UIModule& ui = GameManager::UIModule();
  // Refs, because what is opened and closed on the way may destroy a button whose turn is still to
  // come.
  std::vector<Ref<Button>> buttons;
  for (Button* button : engine::Run::Get<TheUI>().Screen()->object->GetAllInChildren<Button>())
    if (button->object->Active() && !button->costs) buttons.emplace_back(button);
  int opening = 0;
  for (const Ref<Button>& button : buttons) {
    if (!button) continue;
    const Vec2 at = Box::Of(button->object)->OnScreen().Center();
    // A button whose centre is covered by something else can't be tapped there and is passed over.
    if (engine::Run::Get<engine::Canvases>().Touched(at) != button->object) continue;
    SCOPED_TRACE(PathOf(*button->object));
    std::string opened[2];
    // The first round taps once, the second twice, 0.15 seconds apart. If the second tap closed
    // what the first had opened, only one of the two names would be empty.
    for (const int second : {0, 1}) {
      person.TapAt(at);
      if (second) test.Play(0.15), person.TapAt(at);
      test.Play(1.2);
      if (things.Top()) opened[second] = things.Top()->name;
      for (int press = 0; press < 4 && things.Top(); ++press) Press();
      test.Play(1);
    }
    EXPECT_EQ(opened[0].empty(), opened[1].empty()) << opened[0];
    opening += !opened[0].empty();
    // The next button can only be judged from home, so the test stops if the presses haven't led
    // back there.
    ASSERT_TRUE(ui.IsIslandInFront());
  }
  EXPECT_GE(opening, 6);
}

// Whoever closes a window there, and presses once more, stays.
TEST_F(OpenThingsTest, OnePressTooManyLeadsAwayFromNoPlace) {
  // Each place has a sign that tells when it has been reached, and the way there. Home must stay
  // last, since its round ends the test with the question.
  const std::pair<std::string_view, std::function<void()>> places[] = {
      {"GoFishPanel/endFishedButton", GoFishPanel::ShowGoFishedButton},
      {"ResourceWheelUI", ResourceWheelUI::Open},
      {"craftBtn", [] {}},  // home
  };
  for (const auto& [sign, go] : places) {
    SCOPED_TRACE(sign);
    go();
    ASSERT_TRUE(person.WaitFor(sign));
    test.Play(1);
    // Null at home, where nothing is open. The comparisons below hold for that as well.
    const Ref<Object> place = things.Top();
    StashDialog::ShowDialog(StashType::Crop);
    test.Play(1);
    // The first press closes the window. The second, 0.3 seconds later, is the one too many and
    // must leave the place open.
    for (int press = 0; press < 2; ++press) {
      person.PressBack();
      test.Play(0.3);
      EXPECT_FALSE(person.Sees("StashDialog"));
      EXPECT_EQ(things.Top(), place);
    }
    test.Play(1);
    if (!place) return ExpectQuestion();
    Press();
    EXPECT_FALSE(things.Top());
  }
}

// Each press leads one step back from modes, lessons and small games, and the last one home.
struct OpenPlacesTest : testing::Test, Farm {
  OpenPlacesTest() : Farm(Level{12}) {}
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    HearTheNews(person);
  }
};

TEST_F(OpenPlacesTest, TheBackKeyLeadsHomeStepByStep) {
  // `steps` is the number of presses until nothing is open any more.
  struct Way {
    std::string_view name;
    int steps;
    std::function<void()> go;
  };
  const Way ways[] = {
      {"a house in the hand", 1,
       [] {
         const Uid house = engine::Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid;
         const Construction* bakery = engine::Run::Get<BuildDataManager>().GetConstruction(house);
         engine::Run::Get<BuildManager>().OnLongClick(*bakery->object->Get<Selectable>());
       }},
      {"roads", 2, [] { RoadEdit::StartDrawing(RoadEdit::kRoad); }},
      {"a walk", 1, [] { engine::Run::Get<TheUI>().GetPanel("ThirdPersonUI")->SetActive(true); }},
      {"the clouds on the way to the pier", 2, GoFishPanel::ShowGoFishedButton},
      {"a lesson", 2, [] { GameManager::GuideModule().PlayGuide(GuideTypeLaborUnion, false); }},
      {"a tip", 1,
       [] {
         // The guide is put on the list of those still to do before it is triggered.
         ws::GetUserAssetResp state;
         for (const int guide : {0, int(GuideTypeForTaskNew)}) state.add_guidelist()->set_module(guide);
         GameManager::GuideModule().SetGuideUnDoneList(state);
         GameManager::NewGuideModule().TriggerGuide(GuideTypeForTaskNew);
       }},
      {"the merge garden and its lesson", 2, [] { GameManager::CollectModule().EnterMergeGame(); }},
      {"the mushroom house", 1, [] { MushRoomMainGameDialog::ShowDialog(); }},
  };
  const OpenThings& things = engine::Run::Get<OpenThings>();
  for (const Way& way : ways) {
    SCOPED_TRACE(way.name);
    way.go();
    // The press has to come while the clouds are still on their way. Everything else gets time to
    // arrive.
    test.Play(way.name.starts_with("the clouds") ? 0.4 : 4);
    for (int step = 0; step < way.steps; ++step) {
      // Checked before each press, and the opposite after the loop, so the number of steps has to
      // be exact: roads are still open before the second press and gone after it.
      ASSERT_FALSE(things.IsEmpty()) << step;
      person.PressBack();
      test.Play(2.5);  // also until clouds have parted
    }
    EXPECT_TRUE(things.IsEmpty());
    EXPECT_FALSE(person.Sees("QuitGameDialog"));
    // With nothing open the key asks whether to leave. The press after that takes the question
    // back, so that the next way starts from home.
    person.PressBack();
    test.Play(1.2);
    EXPECT_TRUE(person.Sees("QuitGameDialog"));
    person.PressBack();
    test.Play(1.2);
  }
}

TEST_F(OpenPlacesTest, WhatIsSaidInPassingStaysInItsPlace) {
  CollectModule& hub = GameManager::CollectModule();
  CloudMaskUI& clouds = engine::Run::Get<TheUI>().GetCloudUI();
  const std::pair<std::string_view, std::function<void()>> places[] = {
      {"the fishing ground", GoFishPanel::ShowGoFishedButton},
      {"the merge garden", [&] { hub.EnterMergeGame(); }},
      {"animal tiles", [&] { clouds.CloudIn(true), hub.EnterMatchGame(); }},
      {"animal parking", [&] { clouds.CloudIn(true), hub.StartHuaRongDao(); }},
      {"a friend's island",
       [] {
         GameManager::VisitHomeModule().CallOnPerson(
             ws::UserInfo({.userid = std::to_string(server::kSystemFriend)}));
       }},
  };
  const OpenThings& things = engine::Run::Get<OpenThings>();
  Object& thing = *Soil::GetSoils().front()->object;
  const TipManager& notes = *engine::Run::Get<engine::World>().FindByType<TipManager>();
  const std::string said(1000, '-');  // so long that it would outlast the way
  // The text is compared as well, so another note that happens to be shown doesn't count.
  const auto isNoted = [&] {
    return notes.tipCanvasGroup->object->ActiveSelf() && notes.textDescrip->text.Str() == said;
  };
  const auto say = [&] {
    auto* words = GameManager::BubbleModule().Create<BubbleNpcTipCommon>(thing, BubblePlace::Guide);
    // 600 seconds outlast any way here: the longest one plays about 1 + 6 + 6 * 4 = 31. If the
    // bubble is gone, it has been removed and hasn't just run out.
    words->SetLabel(Phrase("Too early!"), 0, {.seconds = 600});
    EventTipMessage::ShowTipMessage(Phrase(said));
    test.Play(1);
    ASSERT_TRUE(isNoted());
  };
  const auto expectSilence = [&] {
    EXPECT_FALSE(GameManager::BubbleModule().Get<BubbleNpcTipCommon>(thing));
    EXPECT_FALSE(isNoted());
  };
  for (const auto& [name, go] : places) {
    SCOPED_TRACE(name);
    // Said once before leaving and once more at the place, so that both the way there and the way
    // home have something to clear away.
    say();
    go();
    test.Play(5);
    ASSERT_FALSE(things.IsEmpty());
    expectSilence();
    say();
    // Places outside the main scene are left through BackMainScene first. The back key does the
    // rest.
    if (!engine::Run::Get<GamePlayScenes>().GetIsMainGamePlay()) {
      engine::Run::Get<GamePlayScenes>().BackMainScene(true);
      test.Play(6);  // to the lobby of the game
    }
    for (int press = 0; press < 6 && !things.IsEmpty(); ++press) {
      person.PressBack();
      test.Play(4);
    }
    ASSERT_TRUE(things.IsEmpty());
    expectSilence();
  }
}

}  // namespace
}  // namespace game
