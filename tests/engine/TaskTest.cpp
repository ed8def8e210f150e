/*
 * These tests drive coroutine tasks by hand. A task runs from its call to its first wait, and a
 * test then moves the clock and the scheduler on to resume it. Stopping a token or completing a
 * source resumes the waiting task without a step. Tasks and the destructors of their locals write
 * into a string, so the order in which things resume and unwind can be compared as text.
 */
#include "engine/core/Task.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/StopScope.h"
#include "engine/core/TaskSource.h"

using namespace engine;

namespace {

class TaskTest : public testing::Test {
 protected:
  // The clock moves first, so that Step already sees the new time, and StepLate closes the frame
  // for the EndOfFrame waits.
  void Step(double seconds = 0.1, int frames = 1) {
    for (; frames > 0; --frames) {
      engine::Run::Get<Clock>().Step(seconds);
      engine::Run::Get<Scheduler>().Step();
      engine::Run::Get<Scheduler>().StepLate();
    }
  }
  size_t Waiting() { return engine::Run::Get<Scheduler>().Waiting(); }

  engine::Run run_;
  LogCapture log_;
  // Destroyed before run_, whose end unwinds waiting tasks, so a task that writes here on its way
  // out must have ended before the test does.
  std::string told_;
};

struct Tell {  // writes when it is destroyed
  std::string* told;
  const char* word;
  ~Tell() { *told += word; }
};

// With after at 0 there is no wait, and the task is done when the call returns. A negative number
// fails after the same delay.
Task<int> Digit(int number, double after, std::stop_token stop) {
  if (after > 0) co_await Delay(after, stop);
  if (number < 0) throw std::runtime_error("negative");
  co_return number;
}

// The word is taken by value because the coroutine outlives the caller's temporary once it waits.
Task<> Say(std::string* told, std::string word, double after, std::stop_token stop) {
  if (after > 0) co_await Delay(after, stop);
  if (word == "fail") throw std::runtime_error("failed");
  *told += word;
}

}  // namespace

TEST_F(TaskTest, EveryFormOfAwaitGivesItsResult) {
  // The forms of await that are known to go wrong in compilers, each with results that come at once and
  // later.
  struct Pair {
    std::string text;
    std::unique_ptr<int> number;
  };
  struct Patterns {
    static Task<std::string> Text(std::string text, double after) {
      // Waits even when after is 0, which takes one frame, so Text gives its result late in both
      // rounds.
      co_await Delay(after, {});
      co_return text;
    }
    // The result can only be moved, so this fails to compile if await copies it.
    static Task<std::unique_ptr<int>> Owned(int n, double after) {
      if (after > 0) co_await Delay(after, {});
      co_return std::make_unique<int>(n);
    }
    static Task<std::string> If(double after) {
      if (co_await Digit(1, after, {})) co_return "yes";
      co_return "no";
    }
    static Task<std::string> Conditional(double after) {
      // Digit gives 0, so the second branch is taken, and it alone has an await in it.
      co_return co_await Digit(0, after, {}) ? std::string("zero")
                                              : co_await Text("a text too long for a small string", after);
    }
    static Task<std::string> Aggregate(double after) {
      // The text of the first await has to survive in the frame while the second one waits.
      Pair pair{co_await Text("one", after), co_await Owned(2, after)};
      co_return pair.text + std::to_string(*pair.number);
    }
    static Task<std::string> Arguments(double after) {
      co_return fmt::format("{}{}{}", co_await Text("a", after), co_await Digit(7, after, {}),
                            std::string("b"));
    }
    static Task<std::string> Loop(double after) {
      std::string all;
      // The condition is awaited anew in each round: four times Digit and three times Text, so
      // seven waits when after is 0.1.
      for (int i = 0; i < co_await Digit(3, after, {}); ++i) all += co_await Text(std::to_string(i), after);
      co_return all;
    }
    static Task<std::string> Lambda(double after) {
      auto twice = [](int n, double after) -> Task<int> { co_return 2 * co_await Digit(n, after, {}); };
      co_return std::to_string(co_await twice(4, after));
    }
    static Task<std::string> Catch(double after) {
      // The language allows no co_await in a handler, so the message is carried out of it before
      // the next await.
      std::string caught;
      try {
        co_await Digit(-1, after, {});
      } catch (const std::exception& e) {
        caught = e.what();
      }
      co_return caught + co_await Text("!", after);
    }
  };
  struct Case {
    const char* name;
    Task<std::string> (*run)(double after);
    const char* result;
  };
  const Case cases[] = {
      {"if", Patterns::If, "yes"},
      {"conditional", Patterns::Conditional, "a text too long for a small string"},
      {"aggregate", Patterns::Aggregate, "one2"},
      {"arguments", Patterns::Arguments, "a7b"},
      {"loop", Patterns::Loop, "012"},
      {"lambda", Patterns::Lambda, "8"},
      {"catch", Patterns::Catch, "negative!"},
  };
  // Captures nothing: the task and the pointer are parameters and so live in the coroutine's own
  // frame. The string behind out must last until the task is done.
  auto keep = [](Task<std::string> task, std::string* out) -> Task<> { *out = co_await std::move(task); };
  for (const Case& c : cases)
    for (double after : {0.0, 0.1}) {
      SCOPED_TRACE(c.name);
      std::string result;
      Task<> done = keep(c.run(after), &result);
      // Twenty frames are ample for the loop, the longest case with its seven waits.
      Step(0.1, 20);
      EXPECT_TRUE(done.Done());
      EXPECT_EQ(result, c.result);
    }
  EXPECT_EQ(Waiting(), 0u);
}

TEST_F(TaskTest, WaitsEndWhenTheyAreDue) {
  struct Case {
    const char* name;
    Wait (*begin)(std::stop_token);
    int frames;  // of 0.25 s, at half speed
  };
  // At half speed a frame of 0.25 s counts as 0.125 s, so a delay of 1 is due on frame 8 and one
  // of 1.01 on frame 9. Unscaled time needs 1 / 0.25 = 4 frames.
  const Case cases[] = {
      {"next frame", [](std::stop_token s) { return NextFrame(s); }, 1},
      {"frames", [](std::stop_token s) { return Frames(5, s); }, 5},
      {"no delay", [](std::stop_token s) { return Delay(0, s); }, 1},
      {"delay", [](std::stop_token s) { return Delay(1, s); }, 8},
      {"just over", [](std::stop_token s) { return Delay(1.01, s); }, 9},
      {"unscaled", [](std::stop_token s) { return DelayUnscaled(1, s); }, 4},
      {"condition",
       [](std::stop_token s) {
         // Each case begins on a frame number divisible by ten, so this turns true on the third
         // step.
         return WaitUntil([] { return engine::Run::Get<Clock>().Frame() % 10 == 3; }, s);
       },
       3},
  };
  auto wait = [](Wait wait) -> Task<> { co_await std::move(wait); };
  Clock& clock = engine::Run::Get<Clock>();
  clock.SetTimeScale(0.5);
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    while (clock.Frame() % 10 != 0) Step();
    engine::Run::Get<Scheduler>().Step();
    Task<> task = wait(c.begin({}));
    // The clock has not moved since the wait began, so this step must not end it, not even
    // NextFrame.
    engine::Run::Get<Scheduler>().Step();
    for (int i = 1; i < c.frames; ++i) Step(0.25);
    // One frame short of the expected number the task must still wait, so ending too early fails
    // as well as ending too late.
    EXPECT_FALSE(task.Done());
    Step(0.25);
    EXPECT_TRUE(task.Done());
  }
}

TEST_F(TaskTest, OneFrameRunsDelaysByTimeThenTheRestInTheOrderOfTheirBeginning) {
  auto wait = [](Wait wait, std::string* told, char name) -> Task<> {
    co_await std::move(wait);
    *told += name;
  };
  Forget(wait(EndOfFrame({}), &told_, 'L'));
  Forget(wait(NextFrame({}), &told_, 'a'));
  Forget(wait(Delay(0.5, {}), &told_, '2'));
  // Holds only between 'a' and 'c', so 'b' shows that the condition is tested in its turn, after
  // 'a' has resumed and before 'c' has.
  Forget(wait(WaitUntil([this] { return told_.ends_with('a'); }, {}), &told_, 'b'));
  Forget(wait(Delay(0.4, {}), &told_, '1'));
  Forget(wait(NextFrame({}), &told_, 'c'));
  engine::Run::Get<Scheduler>().StepLate();
  EXPECT_EQ(told_, "L");
  Step(1);
  // The step of 1 s makes both delays due. They come by due time, 0.4 before 0.5, though begun the
  // other way round, and ahead of the frame waits that were begun earlier.
  EXPECT_EQ(told_, "L12abc");
}

TEST_F(TaskTest, StoppingUnwindsNestedWaitsAtOnce) {
  struct Nested {
    static Task<> Inner(std::string* told, std::stop_token stop) {
      Tell tell{told, "inner "};
      co_await Delay(10, stop);
      *told += "never";
    }
    static Task<> Outer(std::string* told, std::stop_token stop) {
      Tell tell{told, "outer "};
      try {
        // The stop comes through here as an exception too, but it must pass the handler below, so
        // that code which catches errors doesn't take a stop for one.
        co_await Inner(told, stop);
      } catch (const std::exception&) {
        *told += "no error ";
      }
      *told += "never";
    }
  };
  StopScope scope;
  Task<> task = Nested::Outer(&told_, scope.Token());
  Step();
  scope.Stop();
  // No step lies between the stop and this check: Stop itself unwinds both coroutines, the inner
  // one first.
  EXPECT_EQ(told_, "inner outer ");
  EXPECT_TRUE(task.Failed());
  EXPECT_EQ(Waiting(), 0u);

  // A token that is already stopped ends the first wait; the scope's next token is fresh.
  std::stop_source stopped;
  stopped.request_stop();
  EXPECT_TRUE(Nested::Inner(&told_, stopped.get_token()).Failed());
  EXPECT_FALSE(Nested::Inner(&told_, scope.Token()).Done());
}

TEST_F(TaskTest, ARunningTaskMayEndOthersAndItsOwner) {
  struct Owner {
    std::string* told;
    std::unique_ptr<Owner>* self;
    StopScope scope;
    Task<> task;

    static Task<> Suicide(Owner* owner, std::stop_token stop) {
      co_await NextFrame(stop);
      // Copied out because the next line destroys the owner. From there on the coroutine may use
      // just its own locals and parameters.
      std::string* told = owner->told;
      // Destroys the Task of this very coroutine and the scope it waits with. The two other waits
      // end during this call, while this one runs on to its next await and ends there.
      owner->self->reset();
      *told += "alive ";
      co_await NextFrame(stop);
      *told += "never";
    }
    static Task<> Wait(std::string* told, engine::Wait wait) {
      Tell tell{told, "ended "};
      co_await std::move(wait);
      *told += "never";
    }
  };
  auto owner = std::make_unique<Owner>();
  owner->told = &told_;
  owner->self = &owner;
  owner->task = Owner::Suicide(owner.get(), owner->scope.Token());
  Forget(Owner::Wait(&told_, NextFrame(owner->scope.Token())));
  // Slightly longer than the step of 0.1 s, so it is still waiting when the owner goes. Delays run
  // before frame waits, and one that was due would end normally.
  Forget(Owner::Wait(&told_, Delay(0.1001, owner->scope.Token())));
  Step(0.1, 3);
  EXPECT_EQ(told_, "ended ended alive ");
  EXPECT_EQ(Waiting(), 0u);
}

TEST_F(TaskTest, FailuresOfTasksThatNobodyAwaitsAreLoggedWithTheirPlace) {
  StopScope scope;
  Forget(Say(&told_, "fail", 0, {}));
  Forget(Say(&told_, "fail", 1, {}));
  Forget(Say(&told_, "x", 5, scope.Token()));
  { Task<> dropped = Say(&told_, "goes on", 1, {}); }
  // The failure without a delay is logged at once, and the other has yet to happen.
  EXPECT_EQ(log_.Lines().size(), 1u);
  Step(1);
  scope.Stop();
  // The delayed failure is the second line. The task stopped by its scope adds none, since a
  // cancellation is not logged as a failure.
  ASSERT_EQ(log_.Lines().size(), 2u);
  EXPECT_THAT(log_.Lines()[1].text, testing::HasSubstr("failed"));
  EXPECT_THAT(log_.Lines()[1].where, testing::StartsWith("TaskTest.cpp:"));
  // Dropping a Task doesn't end its coroutine, which still writes its word after 1 s.
  EXPECT_EQ(told_, "goes on");
}

TEST(Task, TheEndOfTheRunUnwindsEverythingWhileInstancesExist) {
  struct Service {
    int value = 1;
  };
  struct Late {
    static Task<> Wait(std::string* told, engine::Wait wait) {
      struct Check {
        std::string* told;
        // Runs while the coroutine unwinds and shows whether instances can still be found at that
        // time.
        ~Check() { *told += engine::Run::Find<Service>() ? "x" : "too late"; }
      } check{told};
      try {
        co_await std::move(wait);
      } catch (const Cancelled&) {
        engine::Run::Get<Service>().value = 2;
      }
      // A wait begun after the cancellation must end as well, or the run could not unwind this
      // coroutine.
      co_await NextFrame({});  // once more, after the cancellation
    }
  };
  auto get = [](Task<> task, std::string* told) -> Task<> {
    Tell tell{told, "x"};
    co_await std::move(task);
  };
  std::string told;
  {
    engine::Run run;
    // Goes before the run does, with a task still waiting on it and no further step to deliver the
    // cancellation, so the end of the run has to see to that.
    TaskSource<> never;
    Forget(Late::Wait(&told, Delay(1, {})));
    engine::Run::Get<Service>();
    Forget(Late::Wait(&told, DelayUnscaled(1, {})));
    Forget(Late::Wait(&told, EndOfFrame({})));
    Forget(Late::Wait(&told, WaitUntil([] { return false; }, {})));
    Forget(get(never.Get({}), &told));
  }
  EXPECT_EQ(told, "xxxxx");
}

TEST_F(TaskTest, AllAreWaitedForOrOnlyTheFirst) {
  auto all = [](std::vector<Task<int>> tasks, int* sum) -> Task<> {
    // Puts the results together as digits, so their order shows: 3, 1, 2 gives 312, the order of
    // the tasks, though they finish as 1, 2, 3.
    for (int n : co_await WhenAll(std::move(tasks))) *sum = *sum * 10 + n;
  };
  std::vector<Task<int>> tasks;
  for (int i : {3, 1, 2}) tasks.push_back(Digit(i, i, {}));
  int sum = 0;
  Forget(all(std::move(tasks), &sum));
  Step(1, 3);
  EXPECT_EQ(sum, 312);

  struct Case {
    int number;
    double after, limit;
    const char* result;
  };
  auto race = [](Case c, std::string* out) -> Task<> {
    try {
      // The optional is empty when the delay ends first, and an exception of the task comes out of
      // this await.
      std::optional<int> number = co_await WhenAny(Digit(c.number, c.after, {}), Delay(c.limit, {}));
      *out = number ? std::to_string(*number) : "time is up";
    } catch (const std::exception& e) {
      *out = e.what();
    }
  };
  // The cases are a task done before the race begins, one that wins, one that loses and one that
  // fails first.
  for (Case c : {Case{5, 0, 1, "5"}, {5, 1, 2, "5"}, {5, 2, 1, "time is up"}, {-1, 1, 2, "negative"}}) {
    std::string result;
    Forget(race(c, &result));
    Step(1, 2);
    EXPECT_EQ(result, c.result);
  }
  auto first = [](std::string* told, std::string word, double after) -> Task<> {
    if (!co_await WhenAny(Say(told, word, after, {}), Delay(1, {}))) *told += "too late ";
  };
  Forget(first(&told_, "slow", 2));
  Forget(first(&told_, "quick ", 0.5));
  Step(0.5, 4);
  // At 0.5 s "quick " wins. At 1 s the limit ends the race of "slow", but the loser is not stopped
  // and still writes at 2 s.
  EXPECT_EQ(told_, "quick too late slow");
}

TEST_F(TaskTest, ASourceIsCompletedOnce) {
  auto get = [](Task<int> task, std::string* told) -> Task<> {
    try {
      *told += std::to_string(co_await std::move(task));
    } catch (const Cancelled&) {
      *told += "cancelled ";
    } catch (const std::exception& e) {
      *told += e.what();
    }
  };
  auto source = std::make_unique<TaskSource<int>>();
  StopScope scope;
  Forget(get(source->Get({}), &told_));
  Forget(get(source->Get(scope.Token()), &told_));
  Forget(get(source->Get({}), &told_));
  scope.Stop();
  EXPECT_TRUE(source->SetResult(7));
  EXPECT_FALSE(source->SetResult(8));
  EXPECT_FALSE(source->Cancel());
  Forget(get(source->Get({}), &told_));
  // The stopped waiter left alone, before the result came. Two waiters got 7 from SetResult
  // itself, and the one that asked afterwards got it at once. The refused 8 changed nothing.
  EXPECT_EQ(told_, "cancelled 777");

  told_.clear();
  source = std::make_unique<TaskSource<int>>();
  Forget(get(source->Get({}), &told_));
  source->SetError(std::make_exception_ptr(std::runtime_error("broken ")));
  source = std::make_unique<TaskSource<int>>();
  Forget(get(source->Get({}), &told_));
  source.reset();
  // An error reaches its waiter within SetError, but the destructor of a source resumes nobody:
  // that cancellation arrives with the next step.
  EXPECT_EQ(told_, "broken ");
  Step();
  EXPECT_EQ(told_, "broken cancelled ");
}
