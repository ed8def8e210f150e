/*
 * Checks that numbered messages of a topic are delivered in order, that gaps are asked for again,
 * and that the position reached outlives the object. The fixture plays the server: Push hands
 * frames to ReliableMsg, and its callbacks note what was delivered, which topics finished and what
 * was requested. No request is answered by itself, so a test builds each answer and pushes it.
 * Time passes only in Play, which makes the moment of a repeat predictable.
 */
#include "game/socialsdk/topicsync/ReliableMsg.h"

#include "engine/core/Scheduler.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The test is the server.
class ReliableMsgTest : public testing::Test {
 protected:
  ReliableMsgTest() {
    sync.callbackMsg = [this](const topic::GeneralMsgData& message) {
      delivered.push_back(int(message.seqid()));
    };
    sync.callbackTopicFinish = [this](int topic) { finished.push_back(topic); };
    sync.send = [this](const topic::Req& request) {
      // A poll is only counted. Any other request is read as a pull and noted by its first and
      // last number, so 1 to 50 of topic 1 becomes "1: 1-50".
      if (request.sendmsgreq().event() == EventNames::TopicGetSeq) return void(++polls);
      topic::PullMsgBySeqListReq pull;
      pull.ParseFromString(request.sendmsgreq().data());
      for (const auto& [id, list] : pull.topicseqlist())
        pulls.push_back(fmt::format("{}: {}-{}", id, list.seqlist(0), *list.seqlist().rbegin()));
    };
  }

  void Push(const std::string& event, const std::string& data, int topic = 0, int seq = 0) {
    topic::Resp frame({.identifier = IdentifierConst::PushMsg});
    frame.mutable_pushdata()->set_event(event);
    frame.mutable_pushdata()->set_data(data);
    frame.mutable_pushdata()->set_topic(topic::TopicType(topic));
    frame.mutable_pushdata()->set_seqid(seq);
    sync.OnReceivedData(frame);
  }
  void Push(int topic, int seq) { Push("news", "", topic, seq); }
  void TellRange(int id, int min, int max) {
    topic::PushMinAndMaxReq answer;
    topic::MaxAndMinSeq& range = (*answer.mutable_data()->mutable_convmaxandminseq())[id];
    range.set_minseq(min);
    range.set_maxseq(max);
    Push(EventNames::TopicGetSeq, answer.SerializeAsString());
  }
  void Play(double seconds) {
    // Twenty frames make a second, so Play(2) takes 40 steps. The clock moves first, so that the
    // scheduler works with the new time.
    for (int frame = 0; frame < seconds * 20; ++frame) {
      engine::Run::Get<Clock>().Step(0.05);
      engine::Run::Get<Scheduler>().Step();
    }
  }

  engine::Run run;
  LogCapture log;
  std::vector<int> delivered, finished;
  std::vector<std::string> pulls;
  int polls = 0;
  ReliableMsg sync{10};
};

TEST_F(ReliableMsgTest, EachIsDeliveredOnceAndInItsTurn) {
  // 3 and 2 have to wait for 1, which releases all three. The repeats are dropped, and 4 follows
  // without finishing the topic a second time.
  for (const int seq : {3, 2, 3, 0, 1, 2, 4}) Push(1, seq);
  EXPECT_THAT(delivered, ElementsAre(0, 1, 2, 3, 4));
  EXPECT_THAT(finished, ElementsAre(1));
  Play(1);
  EXPECT_THAT(pulls, IsEmpty());
}

TEST_F(ReliableMsgTest, AGapIsAskedForInPortionsAndAgainAfterTwoSeconds) {
  // 1 to 120 are missing here, which makes portions of 50, 50 and 20. Topic 2 lacks only 1 and
  // gets its turn before topic 1 goes on.
  Push(1, 121);
  Push(2, 2);
  Play(2);
  EXPECT_THAT(pulls, ElementsAre("1: 1-50", "2: 1-1", "1: 51-100", "1: 101-120"));
  Play(1);
  EXPECT_EQ(pulls.at(4), "1: 1-50");

  // The server no longer has the missing messages.
  topic::PullMsgBySeqListResp answer;
  (*answer.mutable_topicmsgdatalist())[1].set_needsync(1);
  (*answer.mutable_topicmsgdatalist())[1].set_lastseqid(120);
  // The answer moves the position to 120, so the waiting 121 is next and goes out without the
  // others.
  Push(EventNames::TopicPullMsgList, answer.SerializeAsString());
  EXPECT_THAT(delivered, ElementsAre(121));
  sync.Close();
  pulls.clear();
  Play(5);
  EXPECT_THAT(pulls, IsEmpty());
}

TEST_F(ReliableMsgTest, ItCatchesUpAndTheNextStartGoesOnFromThere) {
  SocialSdk::Db().New("7");
  sync.Run();
  // A second Run must not double the polling: the count at the end is 1.
  sync.Run();
  Play(11);
  EXPECT_EQ(polls, 0) << "the server begins";
  // The position starts at the minimum, 4, so only 5 and 6 are pulled. The 4 in the answer below
  // is not delivered.
  TellRange(3, 4, 6);
  EXPECT_THAT(pulls, ElementsAre("3: 5-6"));
  topic::PullMsgBySeqListResp answer;
  for (const int seq : {4, 5, 6}) (*answer.mutable_topicmsgdatalist())[3].add_msgdatalist()->set_seqid(seq);
  Push(EventNames::TopicPullMsgList, answer.SerializeAsString());
  EXPECT_THAT(delivered, ElementsAre(5, 6));
  EXPECT_THAT(finished, ElementsAre(3));
  Play(10);
  EXPECT_EQ(polls, 1);

  sync.Save();
  // A new object starts from what the first one saved.
  EXPECT_EQ(ReliableMsg(10).GetTopic(3).local, 6);
}

}  // namespace
}  // namespace game
