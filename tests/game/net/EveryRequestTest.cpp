// Whatever happens to a request on its way, the player ends where they would have ended on a good line: they
// have paid once and got it once, or it was refused and nothing has changed.
#include "game/net/Underway.h"
#include "game/rules/NetWorkErrorCode.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// What happens to a deed's request.
struct Line {
  const char* name;
  void (*beforeAsking)(Doer&);
  void (*afterwards)(Doer&);
};

void BreakDown(Doer& me) {
  me.test.Play(1);
  me.test.critic.Tolerate("");
  me.test.web.Cut();
  me.test.web.faults = {};
  me.Tap({"ReConnectDialog/confirmButton"});
  me.test.Play(3);
}

const Line kLines[] = {
    {"good", [](Doer&) {}, [](Doer& me) { me.test.Play(2); }},
    {"lost on the way", [](Doer& me) { me.test.web.faults.deaf = true; }, BreakDown},
    {"done, but its answer is lost", [](Doer& me) { me.test.web.faults.lose = INT_MAX; }, BreakDown},
    {"ten seconds late", [](Doer& me) { me.test.web.faults.delay = 10; },
     [](Doer& me) {
       me.test.Play(1);
       me.TapAgain();
       me.test.Play(10);
       me.test.web.faults = {};
       me.test.Play(2);
     }},
    {"heard elsewhere", [](Doer& me) { me.test.web.faults.delay = 2; },
     [](Doer& me) {
       me.test.Play(0.5);
       me.GoHome();
       me.test.Play(3);
       me.test.web.faults = {};
       me.test.Play(1);
     }}};

struct Outcome {
  int done = 0;  // so often by the server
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
  // Each deed ends with its minutes, so that whatever grows or waits has had the same time on each line.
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
    me.beforeAsking = [&] { line.beforeAsking(me); };
    deed.play(me);
    line.afterwards(me);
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

TEST_P(EveryRequestTest, ChangesNothingWhenItIsRefused) {
  Doer me(GetParam());
  for (const Deed& deed : GetParam().deeds) {
    SCOPED_TRACE(deed.event);
    Facts before;
    me.beforeAsking = [&] {
      before = me.ServersFacts();
      for (server::Service* service : {&me.test.server.game, &me.test.server.social})
        service->refused[deed.event] = NetWorkErrorCode::StateError;
    };
    deed.play(me);
    me.test.Play(1);
    me.GoHome();
    me.test.Play(1);
    EXPECT_EQ(me.ServersFacts().Text(), before.Text());
    EXPECT_EQ(me.Differences(), "");
    for (server::Service* service : {&me.test.server.game, &me.test.server.social}) service->refused.clear();
    EXPECT_GT(Play(me, deed, kLines[0]).done, 0) << "the next time it works";
  }
}

// Beside those that Underway knows. They change nothing, or are always refused.
const std::set<std::string_view> kQuestions = {"bp.daily.refresh",
                                               "order.harbor.enter",
                                               "order.slot.collect",
                                               "user.info",
                                               "user.info.list",
                                               "user.info.query",
                                               "user.recommend",
                                               "msg.pull.by.seqs",
                                               "conversation.batch.get.seq",
                                               "group.application.list",
                                               "group.joined.list",
                                               "group.member.list.by.page",
                                               "group.recommend.clan",
                                               "group.recommend.bt",
                                               "group.search",
                                               "group.info"};

const std::set<std::string_view> kDeedsToCome = {"user.guide.finish",
                                                 "user.guide.start",
                                                 "user.set.offline",
                                                 "chat.send",
                                                 "conversation.delete",
                                                 "conversation.field.update",
                                                 "friend.add",
                                                 "friend.delete",
                                                 "friend.response",
                                                 "friend.response.all",
                                                 "group.add.users",
                                                 "group.application.response",
                                                 "group.create",
                                                 "group.invite.response",
                                                 "group.invite.switch",
                                                 "group.invite.users",
                                                 "group.join",
                                                 "group.kick.user",
                                                 "group.member.info.set",
                                                 "group.mute.switch",
                                                 "group.quit",
                                                 "group.recommend.switch",
                                                 "group.role.add",
                                                 "group.role.update",
                                                 "group.set.info",
                                                 "group.transfer",
                                                 "user.avatar.change",
                                                 "user.nickname.change",
                                                 "activity.daily.sign",
                                                 "activity.island.collect",
                                                 "activity.league.reward",
                                                 "activity.prog.claim",
                                                 "building.confirm.unlock.region",
                                                 "building.map.unlock",
                                                 "building.map.unlock.finish",
                                                 "building.start.unlock.region",
                                                 "friend.help.submit",
                                                 "gameplay.chest.get",
                                                 "gameplay.data.action",
                                                 "gameplay.event",
                                                 "gameplay.exchange",
                                                 "gameplay.start",
                                                 "help.click",
                                                 "help.request.initiate",
                                                 "npc.bob.gift",
                                                 "npc.dialog.reward",
                                                 "npc.get.steal.reward",
                                                 "npc.steal.apply",
                                                 "npc.steal.drive",
                                                 "npc.steal.drive.deal",
                                                 "npc.steal.recall",
                                                 "npc.task.finish",
                                                 "npc.task.refresh",
                                                 "npc.trigger.dialog",
                                                 "produce.slot.unlock",
                                                 "resource.unit.collect",
                                                 "resource.unit.multi.operate",
                                                 "resource.unlock.review",
                                                 "task.idle",
                                                 "task.island.reward"};

TEST(EveryRequestTest, HasADeedOrIsAQuestion) {
  std::set<std::string_view> known = kQuestions;
  known.insert(kDeedsToCome.begin(), kDeedsToCome.end());
  for (const Deeds& deeds : DeedList::All())
    for (const Deed& deed : deeds.deeds) known.insert(deed.event);
  const TestServer test;
  std::string missing;
  for (const server::Service* service : {&test.server.game, &test.server.social})
    for (const std::string& event : service->Events())
      if (!known.contains(event) && !Underway::IsQuestion(event)) missing += event + "\n";
  EXPECT_EQ(missing, "") << "tests/game/net/Deeds.h tells how to add them";
}

INSTANTIATE_TEST_SUITE_P(Of, EveryRequestTest, testing::ValuesIn(DeedList::All()),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace game
