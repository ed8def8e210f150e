// Whatever happens to a request on its way, the player ends where they would have ended on a good line: they
// have paid once and got it once, or it was refused and nothing has changed.
#include "engine/Engine.h"
#include "engine/core/Database.h"
#include "engine/platform/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Growth.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/PaymentConfig.h"
#include "game/items/GemQuestion.h"
#include "game/net/Underway.h"
#include "game/orders/OrderPromises.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/Hooks.h"
#include "server/features/Items.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

using Act = std::function<void()>;

void BreakAndReconnect(Doer& me) {
  me.test.Play(1);
  me.test.critic.Tolerate("");
  me.test.web.Cut();
  me.test.web.faults = {};
  me.test.Play(0.5);  // a tap right away would be taken for one on what the question covers
  me.Tap({"ReConnectDialog/confirmButton"});
  me.test.Play(3);
}

// The button that has asked is either busy or covered by what the answer opens: nobody sees it come free for
// a moment before that.
void AskAndWatch(Doer& me, const Act& ask) {
  constexpr int kMoment = 10;  // frames
  Ref<const engine::Button> asked;
  const engine::Subscription presses =
      Run::Get<engine::ButtonPresses>().onUp.Subscribe([&](engine::Button& button) { asked = &button; });
  ask();
  // Without one, nothing has to be drawn before it comes.
  if (asked && asked->busyWhile && !Run::Get<engine::Window>().IsOpen())
    ASSERT_TRUE(Run::Get<engine::Window>().Open({.size = {64, 36}, .headless = true}));
  int free = 0;
  for (int frame = 0; frame < 40; ++frame, me.test.Frame()) {
    if (!asked || !asked->busyWhile || !asked->object->Active()) continue;
    if (Run::Get<engine::Engine>().keepsPicture) continue;
    const UI::Dialog* over = GameManager::UIModule().GetTopDialog();
    const auto* growth = over ? over->object->Get<engine::Growth>() : nullptr;
    const bool isCovered = over && !asked->object->IsChildOf(over->object) && (!growth || growth->IsWhole());
    if (isCovered) EXPECT_FALSE(free > 0 && free < kMoment) << over->Name();
    free = isCovered || asked->IsBusy() ? 0 : free + 1;
  }
}

// What happens to a request on its way.
const struct Line {
  const char* name;
  void (*carry)(Doer&, const Act& ask);
} kLines[] = {{"good", AskAndWatch},
              {"lost on the way",
               [](Doer& me, const Act& ask) {
                 me.test.web.faults.deaf = true;
                 ask();
                 BreakAndReconnect(me);
               }},
              {"done, but its answer is lost",
               [](Doer& me, const Act& ask) {
                 me.test.web.faults.lose = INT_MAX;
                 ask();
                 BreakAndReconnect(me);
               }},
              {"ten seconds late",
               [](Doer& me, const Act& ask) {
                 me.test.web.faults.delay = 10;
                 ask();
                 me.test.Play(1);
                 me.TryAgain();
                 me.test.Play(10);
                 me.test.web.faults = {};
                 me.test.Play(2);
               }},
              {"heard elsewhere", [](Doer& me, const Act& ask) {
                 me.test.web.faults.delay = 2;
                 ask();
                 me.test.Play(0.5);
                 me.GoAway();
                 me.test.Play(5);
                 me.test.web.faults = {};
                 me.GoHome();
               }}};

struct Outcome {
  int done = 0;  // how often the server has done it
  std::string changes;

  bool operator==(const Outcome&) const = default;
  friend std::ostream& operator<<(std::ostream& out, const Outcome& outcome) {
    return out << "done " << outcome.done << " times:\n" << outcome.changes;
  }
};

class EveryRequestTest : public testing::TestWithParam<Deeds> {
 protected:
  static int Done(Doer& me, const char* event) {
    return me.test.server.game.answered[event] + me.test.server.social.answered[event];
  }
  // Waits for the next full 200 seconds after a deed, so that whatever grows has had the same time on each
  // line.
  static void EndDeed(Doer& me) {
    constexpr double kMinutes = 200;  // seconds
    me.GoHome();
    me.test.clock.Step(kMinutes - std::fmod(me.test.clock.Utc(), kMinutes));
    me.test.Play(1.3);
    me.GoHome();
  }
  static Outcome Play(Doer& me, const Deed& deed, const Line& line) {
    const int done = Done(me, deed.event);
    const Facts before = me.ServersFacts();
    me.line = [&](const Act& ask) { line.carry(me, ask); };
    deed.play(me);
    EndDeed(me);
    EXPECT_EQ(me.Differences(), "");
    const Facts after = me.ServersFacts();
    return {Done(me, deed.event) - done, before.Beyond(after, "- ") + after.Beyond(before, "+ ")};
  }
};

TEST_P(EveryRequestTest, EndsAsOnAGoodLine) {
  std::vector<Outcome> expected;
  for (const Line& line : kLines) {
    Doer me(GetParam());
    for (size_t i = 0; i < GetParam().deeds.size() && !HasFailure(); ++i) {
      const Deed& deed = GetParam().deeds[i];
      SCOPED_TRACE(fmt::format("{}: {}", line.name, deed.event));
      const Outcome outcome = Play(me, deed, line);
      if (&line == kLines) expected.push_back(outcome);
      EXPECT_EQ(outcome, expected[i]);
      EXPECT_GT(outcome.done, 0);
    }
  }
}

// The line goes ten minutes before midnight and is back ten minutes after it, when other things are on offer.
TEST_P(EveryRequestTest, IsDoneAlsoWhenItArrivesOnTheNextDay) {
  constexpr double kTenMinutes = 600;
  constexpr double kMonday = Doer::kStart - server::kDay;  // an expedition's island goes with its week
  const Line tunnel{"gone at midnight", [](Doer& me, const Act& ask) {
                      me.test.web.faults.deaf = true;
                      ask();
                      me.test.Play(1);
                      me.test.clock.Step(2 * kTenMinutes);
                      BreakAndReconnect(me);
                    }};
  Doer me(GetParam(), "", kMonday);
  for (const Deed& deed : GetParam().deeds) {
    SCOPED_TRACE(deed.event);
    const double midnight = double(server::kDays.End(server::kDays.Current()));
    me.test.clock.Step(midnight - kTenMinutes - me.test.clock.Utc());
    me.test.Play(5);
    me.GoHome();
    EXPECT_GT(Play(me, deed, tunnel).done, 0);
  }
}

// The answer is lost, and until it is told again the server's state changes: here into what it was before.
TEST_P(EveryRequestTest, AnOldAnswerTakesNoNewStateAway) {
  const TempFolder folder;
  Doer me(GetParam(), folder);
  engine::Database stored(std::string(folder) + "/server.db");
  // All but what the server has answered.
  const auto copy = [&](const std::string& from, const std::string& to) {
    constexpr const char* kWhere = " WHERE name NOT LIKE '%Resp/%'";
    stored.Transaction([&] {
      stored.Execute("DELETE FROM " + to + kWhere);
      stored.Execute("INSERT INTO " + to + " SELECT * FROM " + from + kWhere);
    });
  };
  stored.Execute("CREATE TABLE earlier AS SELECT * FROM lists");
  for (const Deed& deed : GetParam().deeds) {
    SCOPED_TRACE(deed.event);
    me.line = [&](const Act& ask) {
      copy("lists", "earlier");
      me.test.web.faults.lose = INT_MAX;
      const int done = Done(me, deed.event);
      ask();
      me.test.Play(1);
      EXPECT_GT(Done(me, deed.event), done);
      copy("earlier", "lists");
      me.test.server.realm.Rewrite([](std::string_view, const std::string& value) { return value; });
      BreakAndReconnect(me);
    };
    deed.play(me);
    EndDeed(me);
    EXPECT_EQ(me.Differences(), "");
    EXPECT_GT(Play(me, deed, kLines[0]).done, 0) << "the next time it works";
    if (HasFailure()) return;
  }
}

TEST_P(EveryRequestTest, ChangesNothingWhenItIsRefused) {
  Doer me(GetParam());
  const std::array services{&me.test.server.game, &me.test.server.social};
  for (const Deed& deed : GetParam().deeds) {
    SCOPED_TRACE(deed.event);
    me.line = [&](const Act& ask) {
      const Facts before = me.ServersFacts();
      for (server::Service* service : services) service->refused[deed.event] = NetWorkErrorCode::StateError;
      ask();
      me.test.Play(1);
      me.GoHome();
      me.test.Play(1);
      EXPECT_EQ(me.ServersFacts().Text(), before.Text());
      EXPECT_EQ(me.Differences(), "");
      for (server::Service* service : services) service->refused.clear();
    };
    deed.play(me);
    EXPECT_GT(Play(me, deed, kLines[0]).done, 0) << "the next time it works";
  }
}

// Who taps too often means what they saw before the first tap: the same once more, or nothing. They don't ask
// for what has come to that place since, and open or close no window there.
TEST_P(EveryRequestTest, ASecondTapMeansNothingElse) {
  Doer me(GetParam());
  std::set<std::pair<std::string, std::string>> asked;
  const auto watch = [&](double seconds) {
    for (double waited = 0; waited < seconds; waited += 0.05) {
      for (const Underway::Request& request : Run::Get<Underway>().Requests())
        if (!Underway::IsQuestion(request.event)) asked.emplace(request.event, request.data);
      me.test.Frame();
    }
  };
  for (const Deed& deed : GetParam().deeds) {
    me.line = [&](const Act& ask) {
      asked.clear();
      ask();
      watch(0.1);
      const auto meant = asked;
      const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
      me.person.TapAgain();
      const UI::Dialog* now = GameManager::UIModule().GetTopDialog();
      EXPECT_EQ(now, window) << deed.event << ": " << (now ? PathOf(*now->object) : "none") << " instead of "
                             << (window ? PathOf(*window->object) : "none");
      watch(0.05);
      EXPECT_EQ(asked, meant) << deed.event;
      me.test.Play(2);
    };
    deed.play(me);
    EndDeed(me);
  }
}

// Whoever uses up what a friend was promised reads that before. All goods that orders ask for are promised
// here.
TEST_P(EveryRequestTest, TakesNoPromisedGoodsWithoutAWord) {
  constexpr int kMoreThanThereIs = 99;
  constexpr std::string_view kWithoutItsButton = "help.click";  // that shows the sign in the chat
  Doer me(GetParam());
  me.test.critic.Tolerate("is cut off");  // nobody promises so much
  std::vector<ItemConf> promised;
  for (const ItemConfData& goods : ItemInfo::GetCommonItems())
    if (!goods.collectRewards.empty()) promised.push_back({goods.id, kMoreThanThereIs});
  OrderPromises::Add({"90003", 1, 0, DateUtil::NewDate() + 30 * server::kDay, promised});
  const auto held = [&] {
    std::map<int, int> goods;
    for (const ItemConf& one : promised) goods[one.id] = GameManager::PlayerData().GetItemNum(one.id);
    return goods;
  };
  for (const Deed& deed : GetParam().deeds) {
    me.line = [&](const Act& ask) {
      const bool isTold = deed.event == kWithoutItsButton || me.person.Sees("claim");
      const std::map<int, int> before = held();
      ask();
      for (const auto& [item, count] : held())
        EXPECT_TRUE(isTold || count >= before.at(item)) << deed.event << " takes " << item;
      me.test.Play(2);
    };
    deed.play(me);
    EndDeed(me);
  }
}

// Also where waiting is so dear that nobody would skip it by mistake. What the button shows may go at once if
// nobody would miss it.
TEST_P(EveryRequestTest, TakesGemsOnlyAfterAQuestion) {
  constexpr int kMany = 10'000, kShareMissed = 100;
  Doer me(GetParam());
  me.test.critic.Tolerate("");  // the server knows other prices
  auto& payment = const_cast<PaymentConfig&>(*GameManager::ConfigModule().newConfigTable.paymentConfig);
  for (TimeCostConfData& row : payment.exchangeConfig.timeeExchange) row.price *= 1000;
  const auto gems = [] { return GameManager::PlayerData().Diamond(); };
  for (const Deed& deed : GetParam().deeds) {
    me.line = [&](const Act& ask) {
      me.OnServer([=](server::Player& player) { server::GiveItems(player, {{kDiamondKey, kMany}}); });
      const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
      const bool isAsked = window && GemQuestion::IsAskedBy(window->Name());
      const int before = gems();
      ask();
      EXPECT_TRUE(isAsked || gems() >= before - before / kShareMissed) << deed.event;
      me.test.Play(2);
    };
    deed.play(me);
    EndDeed(me);
  }
}

// Requests without a deed, besides those that Underway knows: they change nothing, or are always refused.
const std::set<std::string_view> kQuestions = {"bp.daily.refresh", "npc.trigger.dialog", "order.harbor.enter",
                                               "order.slot.collect"};

TEST(EveryRequestTest, HasADeedOrIsAQuestion) {
  std::set<std::string_view> known = kQuestions;
  for (const Deeds& deeds : DeedList::All())
    for (const Deed& deed : deeds.deeds) known.insert(deed.event);
  const TestServer test;
  Run::Get<ServerEventManager>().Init();
  std::string missing;
  for (const server::Service* service : {&test.server.game, &test.server.social})
    for (const std::string& event : service->Events())
      if (!known.contains(event) && !Underway::IsQuestion(event)) missing += event + "\n";
  EXPECT_EQ(missing, "") << "tests/game/net/Deeds.h tells how to add them";
}

// The game drops a state that lacks what the player has done, and relies on hearing it again.
TEST(EveryRequestTest, EachStateIsToldAgain) {
  TestServer test;
  test.clock.SetUtc(1'700'000'000);
  auto& events = Run::Get<ServerEventManager>();
  events.Init();
  SecondPlayer anna(test.server, 30);
  for (const std::string& event : events.Events()) {
    const std::string& state = events.KindOf(event).state;
    if (state.empty() || events.KindOf(state).isQuestion) continue;
    anna.game.Pushes().clear();
    ws::TellAgainReq request;
    request.add_events(state);
    EXPECT_EQ(anna.game.Ask(kTellAgain, request).code, 0);
    EXPECT_FALSE(anna.game.Pushes().empty()) << state;
    for (const Heard& push : anna.game.Pushes()) EXPECT_EQ(push.event, state);
  }
}

// What a change causes would reach nobody while the game asks for another state.
TEST(EveryRequestTest, TellingAStateChangesNothing) {
  TestServer test;
  SecondPlayer anna(test.server, 30), ben(test.server, 30);
  const std::string host = std::to_string(anna.id);
  EXPECT_EQ(ben.game.Ask("friend.like", ws::FriendLikeReq({.touserid = host})).code, 0);
  const server::Hooks& hooks = test.server.realm.Shared<server::Hooks>();
  for (size_t i = 0; i < hooks.states.size(); ++i) {
    test.server.realm.Do([&] {
      hooks.states[i](anna.player);
      EXPECT_FALSE(test.server.realm.HasChanges()) << i;
    });
  }
}

INSTANTIATE_TEST_SUITE_P(Of, EveryRequestTest, testing::ValuesIn(DeedList::All()),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace game
