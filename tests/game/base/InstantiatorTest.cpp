/*
 * Drives the loading of objects by address, frame by frame, under a clock that the tests move.
 * Start hands InstInstance a TestPipeline, Ask makes requests whose results land in made, and
 * Frame lets them run. Recycled objects serve later requests for the same address. The last two
 * tests use the pools directly, without a pipeline.
 */
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "game/base/inst/InstInstance.h"
#include "game/base/inst/InstantiatePool.h"

using namespace game;

namespace {

struct Crop : Component, IInstantiated {
  int harvests = 0;
  void Recycle() override { ++harvests; }
};

// Has a pattern for every address but "none", which takes as long as the test likes.
class TestPipeline : public LoadPipeline {
 public:
  double work = 0;  // what each load takes of the frame
  // While this is set, a load waits until the source gets its result or the load is stopped, which
  // keeps requests open over several frames.
  std::shared_ptr<TaskSource<>> gate;
  int loads = 0;

 protected:
  Task<Object*> InternalLoadAsset(std::string address, std::stop_token stop) override {
    ++loads;
    Run::Get<Clock>().Sleep(work);
    if (gate) co_await gate->Get(stop);
    if (address == "none") co_return nullptr;
    Object* pattern = Object::Create("pattern");
    pattern->Add<Crop>();
    co_return pattern;
  }
};

class InstantiatorTest : public testing::Test {
 protected:
  void Start(int peakLoad) {
    auto lp = std::make_unique<TestPipeline>();
    // Ownership moves to InstInstance, so the tests keep a plain pointer to change work and gate
    // later.
    pipeline = lp.get();
    InstInstance::Init(peakLoad, std::move(lp));
  }
  void Frame(double seconds = 0.02) {
    Run::Get<Clock>().Step(seconds);
    Run::Get<Scheduler>().Step();
    Run::Get<World>().LateUpdate();
  }
  // Notes what comes of a request.
  static Task<> Ask(std::string address, std::vector<Object*>* made, int* cancelled = nullptr) {
    // This may run on after the call has returned, so made and cancelled have to outlive the
    // request.
    try {
      made->push_back(co_await InstInstance::Instance().Instantiate(address));
    } catch (const Cancelled&) {
      if (cancelled) ++*cancelled;
    }
  }

  engine::Run run;
  TestPipeline* pipeline = nullptr;
  std::vector<Object*> made;
};

}  // namespace

TEST_F(InstantiatorTest, StartsSoManyRequestsEachFrame) {
  Start(5);
  for (int i = 0; i < 12; ++i) Forget(Ask("crop", &made));
  std::vector<size_t> seen;
  for (int i = 0; i < 4; ++i) {
    Frame();
    seen.push_back(made.size());
  }
  // At 5 a frame, 12 requests are done after three frames. They share one address, so one load
  // serves them all.
  EXPECT_THAT(seen, testing::ElementsAre(5, 10, 12, 12));
  EXPECT_EQ(pipeline->loads, 1);
  EXPECT_EQ(made[0]->name, "crop");
}

TEST_F(InstantiatorTest, StopsWhenTheTimeSliceIsOver) {
  Start(Instantiator::kTimeSliced);
  InstInstance::Instance().loadingMaxUpdateTimeSlice = 0.01f;
  pipeline->work = 0.004;
  // The addresses differ, so each request costs a load of 4 ms. After 4 and 8 ms the slice of 10
  // ms is still open, after 12 it is over: three get done. Even when one load outlasts the whole
  // slice, one request gets through per frame.
  for (int i = 0; i < 7; ++i) Forget(Ask("crop" + std::to_string(i), &made));
  Frame();
  EXPECT_EQ(made.size(), 3);  // the one that crosses the limit still runs
  pipeline->work = 1;
  Frame();
  EXPECT_EQ(made.size(), 4);
}

TEST_F(InstantiatorTest, GivesNothingForAMissingOrOverduePattern) {
  Start(5);
  Forget(Ask("", &made));
  Forget(Ask("none", &made));
  Frame();
  EXPECT_THAT(made, testing::ElementsAre(nullptr, nullptr));
  pipeline->gate = std::make_shared<TaskSource<>>();
  Forget(Ask("slow", &made));
  Frame();
  // After 9 seconds the request still waits, after 11 it has been given up. The address can be
  // asked for again and then loads.
  Frame(9);
  EXPECT_EQ(made.size(), 2);
  Frame(2);
  EXPECT_EQ(made.size(), 3);
  EXPECT_EQ(made.back(), nullptr);
  pipeline->gate = nullptr;
  Forget(Ask("slow", &made));
  Frame();
  EXPECT_NE(made.back(), nullptr);
}

TEST_F(InstantiatorTest, CloseCancelsWhatWaitsAndLeavesTheNextAlone) {
  Start(1);
  pipeline->gate = std::make_shared<TaskSource<>>();
  int cancelled = 0;
  for (int i = 0; i < 3; ++i) Forget(Ask("crop", &made, &cancelled));
  Frame();  // one is loading, two are waiting
  InstInstance::Close();
  // The request that is loading is cancelled like those in the queue, and its late result must not
  // reach made.
  EXPECT_EQ(cancelled, 3);
  pipeline->gate->SetResult();
  Forget(Ask("crop", &made, &cancelled));
  Frame();
  EXPECT_EQ(made.size(), 1);
  Forget(Ask("crop", &made, &cancelled));
  Start(1);
  EXPECT_EQ(cancelled, 4);
}

TEST_F(InstantiatorTest, HandsRecycledObjectsOutAgain) {
  Start(5);
  for (int i = 0; i < 3; ++i) Forget(Ask("crop", &made));
  Frame();
  const std::vector<Object*> first = std::exchange(made, {});
  for (Object* object : first) InstInstance::Instance().Recycle(*object);
  // Recycled twice: the Crop counts both, but the object is handed out just once below.
  InstInstance::Instance().Recycle(*first[0]);
  EXPECT_EQ(first[0]->Get<Crop>()->harvests, 2);
  EXPECT_FALSE(first[0]->Active());
  first[1]->DestroyNow();
  for (int i = 0; i < 2; ++i) Forget(Ask("crop", &made));
  EXPECT_THAT(made, testing::ElementsAre(first[0], first[2]));  // at once, in the order they came back
  EXPECT_TRUE(made[0]->Active());
  EXPECT_EQ(made[0]->Position(), Vec3(0));
}

TEST_F(InstantiatorTest, APoolDestroysWhatItHasNoRoomFor) {
  InstPool& pool = Run::Get<InstPool>();
  pool.SetLruCapacity(2);
  std::vector<Ref<Object>> objects;
  // Four objects for a capacity of 2: the older a and b go, the newer ones stay.
  for (const char* address : {"a", "b", "a", "b"}) {
    objects.emplace_back(Object::Create("o"));
    pool.Put(*objects.back(), address);
  }
  Frame();
  EXPECT_FALSE(objects[0]);
  EXPECT_FALSE(objects[1]);
  EXPECT_EQ(pool.Get("a"), objects[2]);
  EXPECT_EQ(pool.Get("a"), nullptr);
  EXPECT_FALSE(pool.ClearByStep(0));
  EXPECT_TRUE(pool.ClearByStep(1));
  EXPECT_EQ(pool.Get("b"), nullptr);
}

TEST_F(InstantiatorTest, RowsAreUsedAgainAtTheirPlaces) {
  Object* content = Object::Create("content");
  Crop* row = Object::Create("row")->Add<Crop>();
  InstantiatePool<Crop> pool(row);
  const std::vector<Crop*> five = pool.InstantiateAll(5, content);
  EXPECT_EQ(content->Children().Count(), 5);
  EXPECT_THAT(pool.InstantiateAll(3, content), testing::ElementsAre(five[0], five[1], five[2]));
  EXPECT_FALSE(five[3]->object->Active());
  EXPECT_EQ(pool.InstantiateOne(content), five[3]);

  pool.Hide(*five[1]);
  pool.Destroy(*five[0]);
  EXPECT_THAT(pool.GetAllActivationItem(), testing::ElementsAre(five[2], five[3]));
  const std::vector<Crop*> again = pool.InstantiateAll(5, content);
  // Row 0 is destroyed and row 1, hidden last, comes last. The fifth place goes to a new row.
  EXPECT_THAT(std::vector(again.begin(), again.begin() + 4),
              testing::ElementsAre(five[2], five[3], five[4], five[1]));

  content->DestroyNow();
  // The rows died with content, so the pool has to pass over them and make new ones.
  pool.HideAll();
  EXPECT_EQ(pool.InstantiateAll(2, Object::Create("other")).size(), 2);
}
