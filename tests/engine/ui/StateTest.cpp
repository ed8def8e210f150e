/*
 * Builds one card whose template gives parts different looks for different states, then switches
 * those states and reads the parts back. The view's own line declares two state roots, look and
 * pick, which act on the same parts independently, while the lamp and the tabs have states of
 * their own. Each test instantiates the shared pattern through Open, so changes stay within its
 * copy. Smooth changes and taps need frames, which Pass supplies. The last two tests cover small
 * helpers that need no Run.
 */
#include <gmock/gmock.h>

#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "engine/ui/state/StateKit.h"
#include "engine/ui/state/StateToggle.h"
#include "tests/engine/ui/Touch.h"

namespace engine {
namespace {

// Keep names and order in step with the states of look in kCard: the tests choose a state by
// enumerator as well as by name.
enum class Prize { Open, Locked, Claimed };

struct PrizeCard : View {
  Part<StateRoot> look, pick, lamp;
  Part<Image> back, icon, lock;
  Part<Text> label;
  Part<StateToggle> tabs;
  FIELDS(look, pick, lamp, back, icon, lock, label, tabs)
};
VIEW(PrizeCard, View)

constexpr std::string_view kCard = R"(PrizeCard size=800x600 look=Open,Locked,Claimed pick=Normal,Chosen
  back stretch skin=cell Locked:skin=cell/locked Chosen:stretch=10,10,10,10
  icon center=0,10 size=100x100 Locked:grey Claimed:alpha=0.5 Claimed:size=50x50 Claimed:top-left=5,-5
  lock only=Locked,Claimed Chosen:scale=2 smooth=0.5
  label text=Take Claimed:text=Taken Claimed:color=#FF0000
  lamp right size=100x100 Button states=Dark,Dim,Lit state=Dim isClickSwitchState Claimed:state=Lit
  tabs bottom size=800x100 row includeChilder startSelect=1
    Button states=Off,On On:skin=button/gold
    Button states=Off,On On:skin=button/gold
    Button states=Off,On On:skin=button/gold
)";

struct StateTest : testing::Test {
  void Pass(double seconds) {
    // Steps of at most 0.05 seconds. The small limit takes up the rounding of the repeated
    // subtraction, so that Pass(0.25) makes five steps and no tiny sixth one.
    for (; seconds > 1e-9; seconds -= 0.05) {
      run.Get<Clock>().Step(std::min(seconds, 0.05));
      run.Get<World>().Update();
      run.Get<Tweens>().Step();
    }
  }
  PrizeCard& Open() { return *Object::Instantiate(*pattern, canvas->object)->Get<PrizeCard>(); }

  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  // Built while the members are initialised, where no ASSERT can stand, so the first test checks
  // it. Open dereferences it unchecked.
  Object* pattern = run.Get<Views>().Build(*ViewClass::Find("PrizeCard"), kCard, "PrizeCard.view");
  Touch touch;
};

TEST_F(StateTest, EachStateHasItsLooksAndLeavesNothingBehind) {
  ASSERT_TRUE(pattern);
  PrizeCard &other = Open(), &card = Open();
  // Puts what the states can change into one line, so that a single comparison also finds what a
  // former state has left behind. The icon is given as its width, its left anchor and its y.
  const auto seen = [](const PrizeCard& c) {
    const Box& icon = c.icon->GetBox();
    return fmt::format("{} grey={} alpha={} {}@{},{} lock={} {} {}", c.back->skin, c.icon->grey,
                       c.icon->color.a, icon.Size().x, icon.AnchorMin().x, icon.Position().y,
                       c.lock->object->ActiveSelf(), c.label->text, c.lamp->CurrentStateName());
  };
  const std::string open = "cell grey=false alpha=1 100@0.5,10 lock=false Take Dim";
  EXPECT_EQ(seen(card), open);
  card.look->SetCurrentState("Locked");
  EXPECT_EQ(seen(card), "cell/locked grey=true alpha=1 100@0.5,10 lock=true Take Dim");
  card.look->SetCurrentState(Prize::Claimed);
  card.pick->SetCurrentState("Chosen");
  Pass(0.1);
  // Coming from Locked, the grey and the locked skin have to be gone. The icon is now 50 wide and
  // hangs from the top left at y = -5, and Claimed has also switched the lamp, a root of its own,
  // to Lit.
  EXPECT_EQ(seen(card), "cell grey=false alpha=0.5 50@0,-5 lock=true Taken Lit");
  // Chosen leaves 10 on each side of the 800 by 600 card.
  EXPECT_EQ(card.back->GetBox().Size(), Vec2(780, 580));
  EXPECT_EQ(seen(other), open);
  // A part may be gone while a state still has a look for it; the change has to pass over it and
  // still reach the label.
  card.lock->object->DestroyNow();
  card.look->SetCurrentState("Open");
  EXPECT_EQ(card.label->color, palette::Ink);
}

TEST_F(StateTest, AStateThatIsNotThereChangesNothing) {
  StateRoot& look = *Open().look;
  int told = 0;
  look.onStateChange.Add([&] { ++told; });
  LogCapture log;
  // All three calls return false, so the || goes on to the last one: an unknown name, an index
  // past the three states, and a step back from the first state.
  EXPECT_FALSE(look.SetCurrentState("Lokced", true) || look.SetState(3) || look.FrontState());
  EXPECT_TRUE(log.Has("'PrizeCard' has no state 'Lokced'"));
  EXPECT_EQ(told, 0);
  // Steps back from Open, the first state, round to Claimed, the last one.
  look.SetFrontStateWithLoop(true);
  EXPECT_EQ(look.CurrentStateName(), "Claimed");
  // Claimed is state 2 and already current. Of these three calls, two are told to the listener.
  look.SetState(2);
  look.SetNextStateWithLoop(false);
  EXPECT_EQ(look.CurrentStateName(), "Open");
  EXPECT_EQ(told, 2);
}

TEST_F(StateTest, ASmoothChangeGoesOnFromWhereTheLastOneGotTo) {
  PrizeCard& card = Open();
  const auto scale = [&] { return card.lock->object->LocalScale().x; };
  Pass(1);
  Pass(1);
  card.pick->SetCurrentState("Chosen");
  Pass(0.25);
  // The scale goes from 1 to 2 in 0.5 seconds, so halfway it is 1.5. The second change starts from
  // there and takes 0.5 seconds again: halfway between 1.5 and 2 is 1.75.
  EXPECT_FLOAT_EQ(scale(), 1.5f);
  card.pick->SetCurrentState("Chosen");
  Pass(0.25);
  EXPECT_FLOAT_EQ(scale(), 1.75f);

  // A state that applies at once also ends the smooth change that was under way.
  card.pick->Drive(Element::Type::Scale, *card.lock->object).stateData[0].isSmooth = false;
  // The change towards 2 is still under way. If it weren't ended, it would overwrite the 1 during
  // the following second.
  card.pick->SetCurrentState("Normal");
  Pass(1);
  EXPECT_EQ(scale(), 1);
}

TEST_F(StateTest, TapsSwitchALampAndChooseOneTab) {
  PrizeCard& card = Open();
  std::vector<int> told;
  card.tabs->OnSelectChange.Add([&](StateRoot*, int index) { told.push_back(index); });
  // Returning false refuses the change, so the third tab can't be chosen.
  card.tabs->OnPreChange = [](StateRoot*, int index) { return index != 2; };
  Pass(1);
  const auto tap = [&](const StateRoot* root) { touch.Tap(root->object), Pass(1); };
  tap(card.lamp);
  tap(card.lamp);
  // The lamp starts at Dim; the first tap leads to Lit and the second wraps round to Dark.
  EXPECT_EQ(card.lamp->CurrentStateName(), "Dark");

  const auto& tabs = card.tabs->list;
  for (const size_t tab : {1, 2, 0}) tap(tabs.at(tab));
  EXPECT_EQ(card.tabs->SelectObj(), tabs[0].Get());
  EXPECT_EQ(tabs[0]->CurrentButton()->skin, "button/gold");
  EXPECT_EQ(tabs[1]->CurrentButton()->skin, "button/green");
  card.tabs->OnSelect(0);
  // There are three tabs, so 7 is out of range; it leaves none chosen, which is told as -1.
  card.tabs->OnSelect(7);
  EXPECT_EQ(card.tabs->Select(), -1);
  EXPECT_THAT(told, testing::ElementsAre(1, 0, 0, -1));
}

TEST(StateKit, APoolGrowsOnlyWhenItMay) {
  UIState::BufferPool<int> pool(1, 0);
  int* only = pool.Allocate();
  EXPECT_EQ(pool.Allocate(), nullptr);
  // With a grow size of 0 the full pool gave null. Now it grows by 20, of which one is handed out
  // at once, so 19 are left.
  pool.SetGrowSize(20);
  EXPECT_NE(pool.Allocate(), only);
  EXPECT_EQ(pool.Available(), 19);
  pool.Release(only);
  // What was released last is handed out first, although 19 others are free.
  EXPECT_EQ(pool.Allocate(), only);
}

TEST(StateKit, ReadsStatesByNameAndWritesPairs) {
  EXPECT_EQ(UIState::Str2Enum::To("claimed", Prize::Open), Prize::Claimed);
  EXPECT_EQ(UIState::Str2Enum::To("", Prize::Locked), Prize::Locked);
  // The extra parentheses keep the comma between the template arguments from splitting the macro's
  // arguments.
  EXPECT_EQ((UIState::Pair<std::optional<int>, int>{{}, 2}.ToString()), "f:(null) s:2");
}

}  // namespace
}  // namespace engine
