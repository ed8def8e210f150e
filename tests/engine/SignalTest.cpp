/*
 * Signals call their listeners in the order of subscription, and the bus carries events by type on
 * top of that. The tests change the set of listeners in the middle of a call, let listeners throw
 * or publish again, and copy the owners, and read the outcome from a string or a counter.
 */
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"

using namespace engine;

TEST(Signal, ListenersComeGoAndDestroyWhileTheyAreCalled) {
  std::string told;
  auto signal = std::make_unique<Signal<int>>();
  Subscription a, b, late;
  a = signal->Subscribe([&](int) {
    told += 'a';
    a.End();  // itself
    late = signal->Subscribe([&](int) { told += 'l'; });
    // Twenty listeners come and go while this one runs: storage that grows must not move or free
    // the running listener, and no '!' may be heard.
    for (int i = 0; i < 20; ++i) Subscription gone = signal->Subscribe([&](int) { told += '!'; });
  });
  Subscription killer = signal->Subscribe([&, id = std::string("long enough to live on the heap")](int n) {
    told += 'k';
    b.End();  // one that has yet to be called
    // The closure must outlive the signal until it returns, since id is read after this.
    if (n == 2) signal.reset();
    told += id[0];
  });
  b = signal->Subscribe([&](int) { told += 'b'; });
  Subscription last = signal->Subscribe([&](int) { told += "z "; });

  signal->Raise(1);
  EXPECT_EQ(told, "aklz ");
  signal->Raise(2);
  // The second round is k, l from id, "z " and then the late listener: those left are still called
  // after the signal is gone.
  EXPECT_EQ(told, "aklz klz l");
  EXPECT_EQ(signal, nullptr);
}

TEST(Signal, EndsWithTheOwnerOfItsSubscriptions) {
  Signal<> signal;
  int heard = 0;
  {
    Subscriptions owner;
    owner += signal.Subscribe([&] { ++heard; });
    owner += signal.Subscribe([&] { ++heard; });
    signal.Raise();
    EXPECT_TRUE(signal.HasListeners());
  }
  signal.Raise();
  EXPECT_EQ(heard, 2);
  EXPECT_FALSE(signal.HasListeners());
}

namespace {
struct Coins {
  int count;
};
struct Other {};
}  // namespace

TEST(EventBus, AFailingListenerIsLoggedAndTheOthersStillHear) {
  engine::Run run;
  LogCapture log;
  std::string told;
  Subscription a = Subscribe<Coins>([&](const Coins& coins) { told += std::to_string(coins.count); });
  Subscription b = Subscribe<Coins>([&](const Coins&) { throw std::runtime_error("no purse"); });
  Subscription c = Subscribe<Coins>([&](const Coins& coins) { told += "c"; });
  Publish(Coins{5});
  Publish(Other{});
  EXPECT_EQ(told, "5c");
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_THAT(log.Lines()[0].text, testing::HasSubstr("no purse"));
  EXPECT_THAT(log.Lines()[0].where, testing::StartsWith("SignalTest.cpp"));
}

TEST(EventBus, DropsWhatIsNestedTooDeep) {
  engine::Run run;
  LogCapture log;
  int heard = 0;
  Subscription self = Subscribe<Other>([&](const Other& event) {
    ++heard;
    Publish(event);
  });
  Publish(Other{});
  EXPECT_EQ(heard, 5);  // the first and four levels in it
  // Another five are heard, so the depth falls back to zero once the outer call returns.
  Publish(Other{});
  EXPECT_EQ(heard, 10);
  EXPECT_EQ(log.Count(LogLevel::Warning), 2);
}

TEST(Signal, ACopiedOwnerHasNeitherListenersNorSubscriptions) {
  Signal<> source;
  int heard = 0;
  struct View {
    Signal<> onClick;
    Subscriptions subscriptions;
  } view;
  view.subscriptions += source.Subscribe([&] { ++heard; });
  Subscription click = view.onClick.Subscribe([&] { heard += 100; });
  {
    View copy = view;
    copy.onClick.Raise();
    copy = view;
  }
  source.Raise();
  // Copied listeners would add 100, and a copy that ended the subscription of view would leave 0.
  EXPECT_EQ(heard, 1);
}
