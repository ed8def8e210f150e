/*
 * Tests the life of objects and components: the order of callbacks, activation, destruction,
 * references, places, copies, timed calls and scenes. Teller writes each callback into the shared
 * string `told`, and Step clears it, runs one frame and returns what that frame added. What
 * happens outside a frame, such as in Add or SetActive, is therefore read from `told` directly.
 */
#include "engine/scene/World.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

using namespace engine;

namespace {

// Outlives the single test, so a test that reads it without Step clears it first.
std::string told;

struct Teller : Component {
  std::string who = "a";
  void Awake() override { told += who + ".awake "; }
  void OnEnable() override { told += who + ".enable "; }
  void Start() override { told += who + ".start "; }
  void Update() override { told += who + ".update "; }
  void LateUpdate() override { told += who + ".late "; }
  void OnDisable() override { told += who + ".disable "; }
  void OnDestroy() override { told += who + ".destroy "; }
};

// Runs any code inside an update. `onUpdate` must be set before the next frame, as calling an
// empty std::function throws.
struct Doer : Component {
  std::function<void()> onUpdate;
  void Update() override { onUpdate(); }
};

class WorldTest : public testing::Test {
 protected:
  std::string Step(double seconds = 0.1) {
    told.clear();
    Run::Get<Clock>().Step(seconds);
    world.Update();
    world.LateUpdate();
    return told;
  }

  // Must be declared before `world`, whose initializer already asks Run::Get for it.
  engine::Run run;
  World& world = engine::Run::Get<World>();
};

}  // namespace

TEST_F(WorldTest, CallsBackInOrder) {
  told.clear();
  Object* object = Object::Create("o");
  object->Add<Teller>();
  // Awake and OnEnable come within Add, while Start waits for the first frame.
  EXPECT_EQ(told, "a.awake a.enable ");
  EXPECT_EQ(Step(), "a.start a.update a.late ");
  EXPECT_EQ(Step(), "a.update a.late ");
  object->SetActive(false);
  EXPECT_EQ(Step(), "");
  told.clear();
  object->SetActive(true);
  EXPECT_EQ(told, "a.enable ");
  object->Destroy();
  // Destroy lets the object finish the frame and removes it at the end; DestroyNow, used in other
  // tests, doesn't wait.
  EXPECT_EQ(Step(), "a.update a.late a.disable a.destroy ");
  EXPECT_EQ(world.ObjectCount(), 0);
}

TEST_F(WorldTest, OneThatLeavesBeforeItsFirstFrameIsNeverStarted) {
  Object::Create("a")->Add<Teller>()->object->DestroyNow();
  Object* b = Object::Create("b");
  b->Add<Teller>();
  // Start is held back, not lost: it comes in the first frame in which the object is active.
  b->SetActive(false);
  EXPECT_EQ(Step(), "");
  b->SetActive(true);
  EXPECT_EQ(Step(), "a.start a.update a.late ");
}

TEST_F(WorldTest, InactiveParentsHoldTheirChildrenBack) {
  Object* parent = Object::Create("parent");
  parent->SetActive(false);
  told.clear();
  Object* child = Object::Create("child", parent);
  child->Add<Teller>();
  // Even Awake waits until the whole line of parents is active.
  EXPECT_EQ(told, "");
  EXPECT_TRUE(child->ActiveSelf());
  EXPECT_FALSE(child->Active());
  parent->SetActive(true);
  EXPECT_EQ(told, "a.awake a.enable ");
}

TEST_F(WorldTest, ReferencesReadNullOnceTheTargetIsGone) {
  Object* object = Object::Create("o");
  Ref<Object> toObject = object;
  Ref<Teller> toComponent = object->Add<Teller>();
  EXPECT_EQ(toComponent->who, "a");
  object->DestroyNow();
  EXPECT_FALSE(toObject);
  EXPECT_FALSE(toComponent);
  EXPECT_THROW(toComponent->Update(), std::runtime_error);
  Step();
  // The next object takes the same memory; the old reference must not take it for its own.
  Object* next = Object::Create("next");
  // Makes sure the case is really met: at another address the last check would prove nothing. The
  // old pointer is just compared, not followed.
  EXPECT_EQ(next, object);
  EXPECT_FALSE(toObject);
}

TEST_F(WorldTest, AnUpdateMayDestroyAndMakeObjects) {
  std::vector<Ref<Object>> others;
  Object* doer = Object::Create("doer");
  // The doer was made first and so updates first. The three others have been started by then but
  // never get their update, and the new object wakes at once but starts in the next frame.
  doer->Add<Doer>()->onUpdate = [&] {
    for (Object* other : others) other->DestroyNow();
    doer->DestroyNow();
    Object::Create("new")->Add<Teller>();
  };
  for (int i = 0; i < 3; ++i) others.push_back(Object::Create("other")->Add<Teller>()->object);
  EXPECT_EQ(Step(),
            "a.start a.start a.start a.disable a.destroy a.disable a.destroy a.disable a.destroy a.awake "
            "a.enable ");
  EXPECT_EQ(Step(), "a.start a.update a.late ");
  EXPECT_EQ(world.ObjectCount(), 1);
}

TEST_F(WorldTest, AFailingUpdateIsLoggedAndTheOthersRun) {
  LogCapture log;
  // Made before the good one, so its exception comes first and must not keep the other's update
  // from running.
  Object::Create("bad")->Add<Doer>()->onUpdate = [] { throw std::runtime_error("no wheat"); };
  Object::Create("good")->Add<Teller>();
  EXPECT_EQ(Step(), "a.start a.update a.late ");
  EXPECT_TRUE(log.Has("Update of Doer on 'bad' failed: no wheat"));
}

TEST_F(WorldTest, PlacesFollowTheirParents) {
  Object* parent = Object::Create("parent");
  Object* child = Object::Create("child", parent);
  child->SetLocalPosition({1, 0, 0});
  EXPECT_EQ(child->Position(), Vec3(1, 0, 0));
  parent->SetLocalPosition({0, 5, 0});
  parent->SetLocalRotation(glm::angleAxis(glm::radians(90.f), Vec3(0, 1, 0)));
  parent->SetLocalScale(2);
  // The child's (1, 0, 0) is doubled to (2, 0, 0), turned about y to (0, 0, -2) and moved up by 5.
  EXPECT_LT(glm::length(child->Position() - Vec3(0, 5, -2)), 1e-5);
  Vec3 before = child->Position();
  // Leaving the parent keeps the place in the world, so the parent's scale of 2 passes into the
  // child's own.
  child->SetParent(nullptr);
  EXPECT_LT(glm::length(child->Position() - before), 1e-5);
  EXPECT_LT(glm::length(child->LocalScale() - Vec3(2)), 1e-5);
  child->SetPosition({7, 7, 7});
  EXPECT_EQ(child->LocalPosition(), Vec3(7, 7, 7));
}

TEST_F(WorldTest, CopiesAWholeTree) {
  Object* source = Object::Create("source");
  Object::Create("leaf", source)->Add<Teller>()->who = "leaf";
  source->SetLocalPosition({1, 2, 3});
  Object* parent = Object::Create("parent");
  told.clear();
  Object* copy = Object::Instantiate(*source, parent);
  // The name "leaf" instead of the default "a" shows that fields are copied before Awake runs.
  EXPECT_EQ(told, "leaf.awake leaf.enable ");
  EXPECT_EQ(parent->Find("source/leaf"), copy->Children().First());
  EXPECT_EQ(copy->LocalPosition(), Vec3(1, 2, 3));
}

TEST_F(WorldTest, TimedCallsRepeatAndEndWithTheirOwner) {
  int once = 0, often = 0;
  Object* object = Object::Create("o");
  Teller* teller = object->Add<Teller>();
  // Five steps of 0.1 reach 0.5. The single call is due at 0.25; the repeating one starts at 0.15
  // and comes again every 0.1, so at 0.15, 0.25, 0.35 and 0.45, four times in all.
  teller->Invoke(0.25f, [&] { ++once; });
  teller->Invoke(
      0.15f, [&] { ++often; }, 0.1f);
  for (int i = 0; i < 5; ++i) Step();
  EXPECT_EQ(once, 1);
  EXPECT_EQ(often, 4);
  object->DestroyNow();
  Step();
  EXPECT_EQ(often, 4);
}

TEST_F(WorldTest, AnInactiveNamesakeHidesNobody) {
  Object* root = Object::Create("root");
  Object* hidden = Object::Create("leaf", root);
  Object* shown = Object::Create("leaf", Object::Create("branch", root));
  EXPECT_EQ(world.Find("leaf"), hidden);
  hidden->SetActive(false);
  EXPECT_EQ(world.Find("leaf"), shown);
  // The path may begin below the root: "branch" is itself a child.
  EXPECT_EQ(world.Find("branch/leaf"), shown);
}

TEST_F(WorldTest, ScenesWaitForTheirActivationAndComeSideBySide) {
  LogCapture log;
  world.DefineScene("Home", [] { Object::Create("Canvas"); });
  Object* kept = Object::Create("manager");
  // Kept objects survive the change of scene, unlike "splash" below.
  world.Keep(*kept);
  Object::Create("splash");

  auto load = world.Load("Home");
  // Without this the scene would come by itself. Loading now stops at 0.9 and the old objects stay
  // until `activate` is set.
  load->activate = false;
  Step();
  Step();
  EXPECT_FLOAT_EQ(load->progress, 0.9f);
  EXPECT_TRUE(world.Find("splash"));
  load->activate = true;
  Step();
  EXPECT_EQ(load->progress, 1);
  EXPECT_FALSE(world.Find("splash"));
  EXPECT_TRUE(world.Find("manager"));
  EXPECT_EQ(world.ActiveScene().name, "Home");

  // With true the scene is to come beside the present one. As the name is unknown, it is logged
  // and nothing changes.
  world.Load("Unknown", true);
  Step();
  EXPECT_TRUE(log.Has("no scene is named 'Unknown'"));
  EXPECT_TRUE(world.Find("Canvas"));
  EXPECT_EQ(world.ActiveScene().name, "Home");
}
