// Makes numbered pushes reliable: those of each topic are delivered once and in their order, and what is
// missing is fetched. Its owner sets the four callbacks, hands it every frame that arrives, calls Run while
// connected, and Save to have the next start go on from there.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "engine/core/Fields.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/topic/topic.pb.h"

namespace game {

namespace topic = ::social_topic;

struct IdentifierConst {
  static constexpr int SendMsg = 1003, ServerTimeSync = 1004, PushMsg = 2001, KickOut = 2002;
};
struct EventNames {
  static constexpr auto TopicGetSeq = "topic.get.seq", TopicPullMsgList = "topic.upload";
};

struct MsgSendUtil {
  static topic::Req Wrap(topic::TopicType topic, std::string_view event,
                         const google::protobuf::MessageLite* message);
};

struct TopicData {
  int id = 0;
  int local = 0;   // the last number that was delivered
  int server = 0;  // the highest that is known to exist
  FIELDS(id, local, server)
};

class ReliableMsg {
 public:
  // The settings of all instances: Run::Get<ReliableMsg::Settings>().
  struct Settings {
    bool logEnable = false;
  };

  // It asks for the newest numbers every so many seconds.
  explicit ReliableMsg(double interval) : interval_(interval) {}

  std::function<void(const topic::Resp&)> callbackResp;  // all that is no push
  std::function<void(const topic::GeneralMsgData&)> callbackMsg;
  std::function<void(int topic)> callbackTopicFinish;  // once for each, when it has caught up
  std::function<void(const topic::Req&)> send;

  void Run();
  // Stops asking, and drops what was held back.
  void Close();
  void Save();
  // Throws when a push isn't the message that its event says.
  void OnReceivedData(const topic::Resp& resp);
  TopicData& GetTopic(int topic);

 private:
  using Numbers = std::map<int, std::vector<int>>;  // by topic

  void ProcessSingleMsg(const topic::GeneralMsgData& message, TopicData& topic);
  void ReleaseHeld(TopicData& topic);
  void OnReceivedMaxMinSeq(const topic::PushMinAndMaxReq& answer);
  void OnReceivedMsgList(const topic::PullMsgBySeqListResp& answer);
  void CallTopicFinish(int topic);
  void PullNewMessage(const Numbers& numbers);
  void PullUnSeqMsg();
  Task<> SyncNewestSeq(std::stop_token stop);
  Task<> ReSequence(std::stop_token stop);

  const double interval_;
  std::optional<std::map<int, TopicData>> topicDataCache_;
  std::optional<std::vector<int>> topicsCache_;  // those that the last answer has changed
  std::set<int> finishedTopic_, needSyncTopics_;
  std::map<int, std::map<int, topic::GeneralMsgData>>
      held_;                                             // by topic and number: they came before their turn
  std::map<std::pair<int, int>, double> hasPulledDict_;  // when each of those before them was asked for
  bool running_ = false, isReSequencing_ = false;
  StopScope loops_;
};

}  // namespace game
