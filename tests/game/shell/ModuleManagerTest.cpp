/*
 * Drives the module manager with three recording modules that write their calls into one shared
 * string, so that a test can check who was reached and in what order with a single comparison. The
 * middle module throws after noting each call, which shows what a failure does to its neighbours.
 * Work begun in Init waits for the scheduler, so a test has to call NextFrame before its effect
 * can be seen.
 */
#include "game/shell/ModuleManager.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Task.h"
#include "game/npc/NpcModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

class Recorder : public BaseModule {
 public:
  Recorder(std::string& calls, char name, ModuleType type, bool fails = false)
      : BaseModule(type), calls_(calls), name_(name), fails_(fails) {}
  void Init() override {
    // Comes before the work is started, so a module that fails here throws without having begun
    // any work.
    Note('i');
    Forget(Work(this, session_.Token()));
  }
  void ModuleUpdate() override { Note('u'); }
  void Destroy() override { Note('d'); }
  int worked = 0;

 private:
  // Static, with the stop token passed by value, because the coroutine runs on after Init has
  // returned. A stop requested before the next frame ends it at the co_await, and worked keeps its
  // value.
  static Task<> Work(Recorder* self, std::stop_token stop) {
    co_await engine::NextFrame(stop);
    ++self->worked;
  }
  void Note(char what) {
    // Written before the throw, so the failing module still appears in the text, as in "bi ".
    calls_ += {name_, what, ' '};
    if (fails_) throw std::runtime_error("broken");
  }
  std::string& calls_;
  char name_;
  bool fails_;
};

class ModuleManagerTest : public testing::Test {
 protected:
  ModuleManagerTest() {
    for (Recorder* module : {&first_, &broken_, &last_}) modules_.RegisterModule(*module);
  }
  void NextFrame() {
    engine::Run::Get<Clock>().Step(0.02);
    engine::Run::Get<Scheduler>().Step();
  }
  std::string Calls() { return std::exchange(calls_, ""); }

  // Stands first so that it is built before the other members and destroyed after them.
  engine::Run run_;
  LogCapture log_;
  std::string calls_;
  ModuleManager modules_;
  Recorder first_{calls_, 'a', ModuleType::Farm}, broken_{calls_, 'b', ModuleType::Common, true},
      last_{calls_, 'c', ModuleType::Island};
};

TEST_F(ModuleManagerTest, OneThatFailsDoesNotKeepTheOthersFromTheirTurn) {
  modules_.InitModule();
  engine::Run::Get<Situation>().isInitModule = true;
  modules_.DestroyModule();
  EXPECT_EQ(Calls(), "ai bi ci ad bd cd ");
  EXPECT_FALSE(engine::Run::Get<Situation>().isInitModule);
  EXPECT_TRUE(log_.Has("初始化错误：std::runtime_error: broken"));
  EXPECT_TRUE(log_.Has("销毁模块错误：std::runtime_error: broken"));
}

TEST_F(ModuleManagerTest, UpdatesGoToTheCurrentTypeAndEndWithAFailure) {
  // With true the Farm module a is passed over and the Common module b gets its turn; with false a
  // is called as well. Both times b throws, and c, registered after it, is not reached.
  EXPECT_THROW(modules_.UpdateModule(true, ModuleType::Island), std::runtime_error);
  EXPECT_EQ(Calls(), "bu ");
  EXPECT_THROW(modules_.UpdateModule(false, ModuleType::Island), std::runtime_error);
  EXPECT_EQ(Calls(), "au bu ");
}

TEST_F(ModuleManagerTest, WhatASignInBeganEndsWithIt) {
  // Two Inits start the work twice, yet worked ends at 1 because the second Init stops what the
  // first began. The third Init is followed by a Destroy before any frame has passed, so its work
  // doesn't count either.
  modules_.InitModule();
  modules_.InitModule();  // signed in again without a Destroy
  NextFrame();
  EXPECT_EQ(first_.worked, 1);
  modules_.InitModule();
  modules_.DestroyModule();
  NextFrame();
  EXPECT_EQ(first_.worked, 1);
}

TEST(ModulesTest, EveryModuleIsThereAndReachedByItsName) {
  engine::Run run;
  ModuleManager modules;
  modules.RegisterAllModule();  // throws for one that is made and never registered
  EXPECT_EQ(&GameManager::NPCModule(), engine::Run::Find<NpcModule>());
}

}  // namespace
}  // namespace game
