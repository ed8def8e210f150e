/*
 * Plays clips written as text on a small tree of objects and checks what they do to it. The
 * fixture builds a chest with a lid and coins, gives them a pose at rest and hands the parsed
 * clips to the animator; Wait then runs whole frames. Values are compared with that pose, since
 * clips move and scale relative to it and it comes back once a clip no longer touches a value. The
 * later tests cover the reading of clips: errors with their line, the files that ship, and
 * downloaded ones that can't be used.
 */
#include "engine/animation/Animator.h"

#include <filesystem>

#include "engine/core/AssetPatches.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"

namespace engine {
namespace {

// The first line names the template, two spaces begin a clip and four a track. A track has an
// optional path to a child, the value it drives, an optional ease and keys as time:value. Without
// a path it drives the animator's own object, as turn does in Shake.
constexpr std::string_view kChest = R"(Chest
  Closed
  Shake loop on=Ready
    turn Linear 0:0 0.5:90 1:0
    call 0.25:Rattle 0.75:Rattle
  Open on=Claimed next=Glow
    lid/move Linear 0:0,0 1:10,-40
    lid/scale Linear 0:1 1:2
    lid/color Linear 0:#000000 1:#FFFFFF
    lid/alpha Linear 0:1 1:0
    coins/active 0:false 0.5:true
  Glow seconds=0.5
  Three on=Slots:3
)";

class AnimatorTest : public testing::Test {
 protected:
  // The pose has to stand before Use, which starts the first clip and so needs the values to which
  // later clips are added.
  AnimatorTest() {
    lid->SetPosition({100, 0});
    coins->object->SetActive(false);
    lid->object->SetLocalScale(0.5f);
    animator->Use(ClipSet::Parse(kChest, "Chest.clips"));
  }
  // Steps of 1/8 second are exact in binary, so the sums have no rounding error and many tests can
  // compare with EXPECT_EQ. A time that is no multiple of 0.125 is rounded up to the next whole
  // step.
  void Wait(double seconds) {
    for (; seconds > 1e-9; seconds -= 0.125) {
      clock.Step(0.125);
      world.Update();
      Run::Get<Scheduler>().Step();
      world.LateUpdate();
    }
  }
  float Turn() const { return ToEuler(animator->object->LocalRotation()).z; }

  // This has to be the first field: the initialisers below reach the clock, the world and the
  // objects through the current Run, and it is destroyed after them.
  engine::Run run;
  Clock& clock = Run::Get<Clock>();
  World& world = Run::Get<World>();
  Box* chest = Box::Create("chest", Canvas::Create("ui")->object);
  Box* lid = Box::Create("lid", chest->object);
  Image* picture = lid->object->Add<Image>();
  Box* coins = Box::Create("coins", chest->object);
  Animator* animator = chest->object->Add<Animator>();
};

TEST_F(AnimatorTest, MovesEveryKindOfValueAndPutsBackWhatTheNextClipLeavesAlone) {
  EXPECT_EQ(animator->Playing(), "Closed");
  animator->Play("Open");
  Wait(0.25);
  // A quarter of the way the offset is (2.5, -10), added to the lid's (100, 0). Scale is
  // multiplied instead: 0.5 * 1.25 = 0.625. Colour and alpha are taken as the clip gives them.
  EXPECT_EQ(lid->Position(), Vec2(102.5f, -10));
  EXPECT_EQ(lid->object->LocalScale().x, 0.625f);
  EXPECT_EQ(picture->color.g, 0.25f);
  EXPECT_EQ(lid->object->Get<Group>()->alpha, 0.75f);
  // A switch doesn't blend: it keeps the value of the last key passed, so the coins stay hidden
  // until 0.5.
  EXPECT_FALSE(coins->object->ActiveSelf());
  Wait(0.25);
  EXPECT_TRUE(coins->object->ActiveSelf());

  lid->SetPosition({0, 0});  // other code moves the lid in the middle of the clip
  Wait(0.25);
  // The foreign position becomes the new rest, and the offset at 0.75, (7.5, -30), is added to it.
  // Going on from the old rest would give 107.5.
  EXPECT_EQ(lid->Position(), Vec2(7.5f, -30));

  animator->Play("Closed", {.fade = 0.5f});
  Wait(0.25);
  // Closed has no tracks, so the lid returns to its rest. Halfway through the fade half of the
  // offset is left: 7.5 / 2 and -30 / 2.
  EXPECT_EQ(lid->Position(), Vec2(3.75f, -15));
  Wait(0.25);
  EXPECT_EQ(lid->Position(), Vec2(0, 0));
  EXPECT_EQ(lid->object->LocalScale().x, 0.5f);
  EXPECT_EQ(lid->object->Get<Group>()->alpha, 1);
  EXPECT_FALSE(coins->object->ActiveSelf());
}

TEST_F(AnimatorTest, AModelIsTintedAsAWhole) {
  Object* npc = Object::Create("npc");
  auto* body = Object::Create("body", npc)->Add<Drawable>();
  auto* hat = Object::Create("hat", body->object)->Add<Drawable>();
  // No Play is needed, since Use starts the first clip. The alpha is set on the root and the
  // colour on the body, and the hat below both gets the two together.
  npc->Add<Animator>()->Use(
      ClipSet::Parse("Npc\n  Leave\n    alpha Linear 0:1 1:0\n    body/color 0:#FF0000", "Npc.clips"));
  Wait(0.25);
  EXPECT_EQ(hat->GetLook().tint, (Color{1, 0, 0, 0.75f}));
  Wait(1);
  EXPECT_EQ(body->GetLook().tint.a, 0);
}

TEST_F(AnimatorTest, LoopsAtItsSpeedCallsAndGoesOnToTheNextClip) {
  std::string told;
  animator->onCall.Add([&](const std::string& name) { told += name[0]; });
  animator->speed = 2;
  // Shake begins at 0.5, so the call at 0.25 is behind it. At double speed 0.125 s lead to 0.75,
  // which gives the first R. One more second leads to 2.75: the end of the first round gives the
  // dot, and four more calls follow. The second round's end adds no dot, so onEnd runs once even
  // for a loop.
  animator->Play("Shake", {.from = 0.5f, .onEnd = [&] { told += '.'; }});
  EXPECT_NEAR(Turn(), 90, 1e-3);
  Wait(0.125);
  EXPECT_NEAR(Turn(), 45, 1e-3);
  EXPECT_EQ(told, "R");
  Wait(1);
  EXPECT_EQ(told, "R.RRRR");
  // Progress counts whole rounds too: two of them and three quarters.
  EXPECT_FLOAT_EQ(animator->Progress(), 2.75f);

  animator->Play("Open", {.onEnd = [&] { told = "open"; }});
  Wait(0.5);
  EXPECT_EQ(told, "open");
  EXPECT_EQ(animator->Playing(), "Glow");
  // Open has no turn, so what Shake had turned is put back.
  EXPECT_EQ(Turn(), 0);
}

TEST_F(AnimatorTest, AMissingClipEndsAtOnceAndAWaitEndsWithItsClip) {
  bool ended = false;
  // The callback runs inside Play already. A caller that waits for the end of a clip the set lacks
  // is therefore not left hanging.
  animator->Play("Dance", {.onEnd = [&] { ended = true; }});
  EXPECT_TRUE(ended);
  EXPECT_EQ(animator->Progress(), 1);
  EXPECT_TRUE(animator->End({}).Done());

  animator->Play("Open");
  Task<> wait = animator->End({});
  Wait(0.875);
  EXPECT_FALSE(wait.Done());
  Wait(0.125);
  EXPECT_TRUE(wait.Done());

  // A hidden object's clip can't go on, so waiting for its end would never end.
  animator->Play("Open");
  wait = animator->End({});
  chest->object->SetActive(false);
  Wait(0.125);
  EXPECT_TRUE(wait.Done() && !wait.Failed());
  chest->object->SetActive(true);
  wait = animator->End({});
  // Hiding lets the wait end normally, but destroying the animator makes it fail, so the code
  // behind the wait doesn't go on with an object that is gone.
  chest->object->DestroyNow();
  Wait(0.125);
  EXPECT_TRUE(wait.Failed());
}

TEST_F(AnimatorTest, SwitchesStartTheClipsThatNameThem) {
  // Glow has no on=, so a trigger also finds a clip by its plain name. A number has to match the
  // value after the colon, as in Slots:3.
  animator->SetTrigger("Glow");
  EXPECT_EQ(animator->Playing(), "Glow");
  animator->SetBool("Ready", true);
  EXPECT_EQ(animator->Playing(), "Shake");
  animator->SetInt("Slots", 3);
  EXPECT_EQ(animator->Playing(), "Three");
  animator->SetBool("Ready", true);  // nothing new
  animator->SetTrigger("Unknown");
  EXPECT_EQ(animator->Playing(), "Three");
}

TEST_F(AnimatorTest, TheFirstClipPlaysWheneverTheObjectAppears) {
  animator->Use(ClipSet::Parse("Hand\n  Tap\n    move 0:0,0 1:0,10\n  Rest\n", "Hand.clips"));
  Wait(1);
  EXPECT_EQ(chest->Position().y, 10);
  chest->object->SetActive(false);
  chest->object->SetActive(true);
  // Tap had run to its end and starts again from 0. After Rest was chosen it is Rest that comes
  // back, not the first clip.
  EXPECT_EQ(animator->Progress(), 0);
  animator->Play("Rest");
  chest->object->SetActive(false);
  chest->object->SetActive(true);
  EXPECT_EQ(animator->Playing(), "Rest");
}

// An object that a clip shows may play another clip in that very moment.
TEST_F(AnimatorTest, AClipMayBeReplacedWhileItShowsItself) {
  struct Greeter : Component {
    Animator* animator;
    void OnEnable() override { animator->Play("Shake"); }
  };
  // The coins are still inactive, so Add doesn't call OnEnable before the pointer is set. Open
  // shows them at 0.5, and Play then runs in the middle of Open's own step.
  coins->object->Add<Greeter>()->animator = animator;
  animator->Play("Open");
  Wait(0.75);
  EXPECT_EQ(animator->Playing(), "Shake");
  // Nothing of Open may be applied after the change, or the lid would keep an offset that Shake
  // doesn't know.
  EXPECT_EQ(lid->Position(), Vec2(100, 0));
}

TEST_F(AnimatorTest, BrokenClipsAreNamedWithTheirPlace) {
  const std::pair<std::string_view, std::string_view> kCases[] = {
      {"A\n  Open\n    turn 0.5", "A.clips:3: '0.5' is neither"},
      {"A\n  Open\n    turn 1:0 0.5:1", "A.clips:3: '0.5:1' comes too late"},
      {"A\n  Open\n    turn 0:x", "A.clips:3: '0:x' is neither"},
      {"A\n  Open lop", "A.clips:2: a clip knows no 'lop'"},
      {"", "A.clips:0: the template is empty"},
  };
  for (const auto& [text, cause] : kCases) {
    LogCapture log;
    EXPECT_EQ(ClipSet::Parse(text, "A.clips"), nullptr);
    EXPECT_TRUE(log.Has(cause)) << cause;
  }
  LogCapture log;
  // Such a clip can be read, since the text alone doesn't tell which children exist. Only Use,
  // which knows the tree, can miss the path.
  animator->Use(ClipSet::Parse("A\n  Open\n    lidd/turn 0:1\n", "A.clips"));
  EXPECT_TRUE(log.Has("finds no turn of 'lidd' below 'chest'"));
}

TEST_F(AnimatorTest, EveryClipThatShipsCanBeRead) {
  LogCapture log;
  for (const auto& entry : std::filesystem::directory_iterator(Files::Project("assets/clips"))) {
    const auto set = run.Get<ClipSets>().Get(entry.path().stem());
    ASSERT_TRUE(set) << entry.path();
    for (const Clip& clip : set->clips) EXPECT_TRUE(clip.next.empty() || set->Find(clip.next)) << clip.name;
  }
  EXPECT_TRUE(log.Lines().empty());
}

TEST_F(AnimatorTest, ADownloadedClipThatIsBrokenOrGoneGivesWayToTheBuiltInOne) {
  const std::string broken = testing::TempDir() + "Broken.clips";
  ASSERT_TRUE(Files::Write(broken, "Boat\n  Idle\n    Body/move nonsense\n"));
  // The first file exists but doesn't parse, the second doesn't exist. Both have to be logged and
  // still yield a set with Idle.
  for (const std::string& file : {broken, testing::TempDir() + "Gone.clips"}) {
    LogCapture log;
    run.Get<AssetPatches>().paths = {{"clips/Boat.clips", file}};
    const auto set = ClipSets().Get("Boat");
    ASSERT_TRUE(set) << file;
    EXPECT_TRUE(set->Find("Idle")) << file;
    EXPECT_TRUE(log.Has("Boat.clips")) << file;
  }
}

}  // namespace
}  // namespace engine
