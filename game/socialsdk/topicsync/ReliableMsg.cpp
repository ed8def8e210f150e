/*
 * Delivers the numbered messages of each topic in order and without repeats, and asks the server
 * for those that are missing. For each topic, local is the last number dealt with and server the
 * highest one known. What comes too early waits in held_ until ReleaseHeld finds its turn. Two
 * loops close the gaps: SyncNewestSeq, started by Run, regularly asks for the newest numbers, and
 * ReSequence runs while something is held. Positions are kept in memory and reach the store
 * through Save.
 */
#include "game/socialsdk/topicsync/ReliableMsg.h"

#include <fmt/ranges.h>

#include "engine/core/Scheduler.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

constexpr double kIntervalTime = 0.35;  // a gap often closes by itself within that time
constexpr double kPullTimeout = 2;
constexpr int kMaxRequestCount = 50;
constexpr auto kEmptyPush = "Don't delete me, please go trouble the server.";

bool Logs() { return Run::Get<ReliableMsg::Settings>().logEnable; }

}  // namespace

topic::Req MsgSendUtil::Wrap(topic::TopicType topic, std::string_view event,
                             const google::protobuf::MessageLite* message) {
  topic::Req request({.identifier = IdentifierConst::SendMsg});
  request.mutable_sendmsgreq()->set_topic(topic);
  request.mutable_sendmsgreq()->set_event(std::string(event));
  if (message) message->SerializeToString(request.mutable_sendmsgreq()->mutable_data());
  return request;
}

// A second call while running does nothing, so there is just one polling loop.
void ReliableMsg::Run() {
  if (!std::exchange(running_, true)) Forget(SyncNewestSeq(loops_.Token()));
}

void ReliableMsg::Close() {
  // The flag is cleared along with the loops, since otherwise ProcessSingleMsg would think that
  // ReSequence was still running and never start it again. The positions stay, so Save still works
  // afterwards.
  running_ = isReSequencing_ = false;
  loops_.Stop();
  held_.clear();
}

void ReliableMsg::Save() {
  LogInfo("reliableMsg save");
  // If no topic has been used, nothing was loaded and there is nothing to write.
  if (!topicDataCache_) return;
  SocialSdk::Db().Transaction([&] {
    for (const auto& [id, topic] : *topicDataCache_) SocialSdk::Db().InsertOrReplace(topic);
  });
}

// The first call loads all stored positions. A topic without one gets a fresh entry, while a known
// one is left as it is.
TopicData& ReliableMsg::GetTopic(int topic) {
  if (!topicDataCache_) {
    topicDataCache_.emplace();
    for (const TopicData& stored : SocialSdk::Db().Query<TopicData>().All())
      (*topicDataCache_)[stored.id] = stored;
  }
  return topicDataCache_->try_emplace(topic, TopicData{topic}).first->second;
}

// --- Delivery ---

void ReliableMsg::OnReceivedData(const topic::Resp& resp) {
  if (Logs()) LogInfo("OnReceivedData: ============================\n{}", resp.DebugString());
  if (resp.identifier() != IdentifierConst::PushMsg) return callbackResp(resp);
  if (!resp.has_pushdata()) return LogError("{}", kEmptyPush);
  const topic::GeneralMsgData& push = resp.pushdata();
  // The answers to this class's own two requests are used up here. Other messages with the number
  // 0 have no place in an order and go straight to callbackMsg.
  if (push.event() == EventNames::TopicGetSeq)
    WSUtils::Hand(push.data(), *this, &ReliableMsg::OnReceivedMaxMinSeq);
  else if (push.event() == EventNames::TopicPullMsgList)
    WSUtils::Hand(push.data(), *this, &ReliableMsg::OnReceivedMsgList);
  else if (push.seqid() == 0)
    callbackMsg(push);
  else
    ProcessSingleMsg(push, GetTopic(push.topic()));
}

// With local at 5, message 7 is held and ReSequence starts. When 6 comes, both are delivered and
// local becomes 7.
void ReliableMsg::ProcessSingleMsg(const topic::GeneralMsgData& message, TopicData& topic) {
  const int seq = static_cast<int>(message.seqid());
  topic.server = std::max(topic.server, seq);
  if (seq <= topic.local) return LogInfo("ignore repeated message: {}", message.seqid());
  // If the same number comes twice while waiting, the first copy is kept.
  held_[topic.id].try_emplace(seq, message);
  ReleaseHeld(topic);
  // One loop serves all topics, so it is started only if none is running.
  if (!held_.empty() && !std::exchange(isReSequencing_, true)) Forget(ReSequence(loops_.Token()));
}

// Delivers those whose turn it is, and drops those that the server has told to skip.
void ReliableMsg::ReleaseHeld(TopicData& topic) {
  // Looked up anew each time, since whoever gets a message may close.
  for (auto held = held_.find(topic.id); held != held_.end(); held = held_.find(topic.id)) {
    // With local at 5, a first held number of 7 means that 6 is missing, so it waits; 6 itself may
    // go.
    if (held->second.begin()->first - 1 > topic.local) return;
    const auto next = held->second.extract(held->second.begin());
    // An empty entry must not stay: the line above reads its first element, and ReSequence runs
    // for as long as held_ has entries.
    if (held->second.empty()) held_.erase(held);
    // Such numbers were overtaken when the server moved local forward.
    if (next.key() <= topic.local) continue;
    // Moved on before the callback, so that the same message arriving again during it counts as
    // repeated.
    topic.local = next.key();
    callbackMsg(next.mapped());
    if (topic.local == topic.server) CallTopicFinish(topic.id);
  }
}

void ReliableMsg::CallTopicFinish(int topic) {
  // Only the first time that a topic catches up is reported.
  if (!finishedTopic_.insert(topic).second) return;
  callbackTopicFinish(topic);
  if (needSyncTopics_.erase(topic) && !needSyncTopics_.empty())
    LogInfo("remaining topics to synchronize: {}", fmt::join(needSyncTopics_, ","));
  else
    LogInfo("all topic sync done!");
}

// --- Asking for what is missing ---

Task<> ReliableMsg::SyncNewestSeq(std::stop_token stop) {
  for (;;) {
    co_await Delay(interval_, stop);
    // Until topicsCache_ is set there is nothing to ask about. Each answer then narrows it to the
    // topics whose numbers have moved.
    if (!topicsCache_) continue;
    topic::GetMsgMaxAndMinSeqReq request;
    request.mutable_topiclist()->Add(topicsCache_->begin(), topicsCache_->end());
    send(MsgSendUtil::Wrap(topic::Topic_BootSync, EventNames::TopicGetSeq, &request));
  }
}

void ReliableMsg::OnReceivedMaxMinSeq(const topic::PushMinAndMaxReq& answer) {
  if (!answer.has_data()) {
    if (Logs()) LogError("{}", kEmptyPush);
    return;
  }
  std::vector<int> changed;
  for (const auto& [id, range] : answer.data().convmaxandminseq()) {
    TopicData& topic = GetTopic(id);
    // Local is raised to the server's minimum, as nothing up to there is asked for. With local 5,
    // minimum 20 and maximum 23, local becomes 20 and 21, 22 and 23 are requested.
    const int local = std::max(topic.local, int(range.minseq())), server = int(range.maxseq());
    if (local != topic.local || server != topic.server) changed.push_back(id);
    topic = {id, local, server};
    if (!finishedTopic_.contains(id)) needSyncTopics_.insert(id);
  }
  // A protobuf map has no fixed order, so sorting makes topics be handled by id.
  std::ranges::sort(changed);
  topicsCache_ = changed;

  Numbers missing;
  for (const int id : changed) {
    TopicData& topic = GetTopic(id);
    // If local has moved forward, held messages may now be due or outdated.
    ReleaseHeld(topic);
    if (topic.local >= topic.server) CallTopicFinish(id);
    // No longer list gets through; the rest is asked for when a later message shows the gap.
    for (int seq = topic.local; seq < topic.server && seq - topic.local < kLongestList;)
      missing[id].push_back(++seq);
  }
  PullNewMessage(missing);
}

void ReliableMsg::OnReceivedMsgList(const topic::PullMsgBySeqListResp& answer) {
  for (const auto& [id, list] : answer.topicmsgdatalist()) {
    TopicData& topic = GetTopic(id);
    if (list.needsync() == 1) {
      // The server declares the topic settled up to this number, so anything missing before it is
      // no longer awaited.
      topic.local = topic.server = int(list.lastseqid());
      ReleaseHeld(topic);
      continue;
    }
    // Local is read afresh for each message, because ProcessSingleMsg may move it, even past later
    // ones in this list that were already held.
    for (const topic::GeneralMsgData& message : list.msgdatalist())
      if (int(message.seqid()) > topic.local) ProcessSingleMsg(message, topic);
  }
}

Task<> ReliableMsg::ReSequence(std::stop_token stop) {
  while (!held_.empty()) {
    co_await Delay(kIntervalTime, stop);
    PullUnSeqMsg();
  }
  // The times of the requests matter only while gaps are open. Clearing the flag lets the next
  // early message start the loop again.
  hasPulledDict_.clear();
  isReSequencing_ = false;
}

void ReliableMsg::PullUnSeqMsg() {
  const double now = engine::Run::Get<Clock>().RealTime();
  Numbers missing;
  for (const auto& [id, held] : held_) {
    const TopicData& topic = GetTopic(id);
    // With local 5, server 9 and 7 held, this asks for 6, 8 and 9. Only numbers really requested
    // count towards the limit of 50 per topic and round.
    for (int seq = topic.local, count = 0; seq < topic.server && count < kMaxRequestCount;) {
      if (held.contains(++seq)) continue;
      const auto [pulled, isFirstTime] = hasPulledDict_.try_emplace({id, seq}, now);
      // A number requested less than 2 seconds ago is skipped, so with rounds 0.35 seconds apart
      // it is requested again about six rounds later.
      if (!isFirstTime && now - pulled->second < kPullTimeout) continue;
      pulled->second = now;
      missing[id].push_back(seq);
      ++count;
    }
  }
  // Each topic gets a request of its own here, unlike in OnReceivedMaxMinSeq, which sends all in
  // one.
  for (const auto& ofOneTopic : missing) PullNewMessage({ofOneTopic});
}

void ReliableMsg::PullNewMessage(const Numbers& numbers) {
  if (numbers.empty()) return;
  topic::PullMsgBySeqListReq request;
  for (const auto& [id, seqs] : numbers)
    (*request.mutable_topicseqlist())[id].mutable_seqlist()->Add(seqs.begin(), seqs.end());
  send(MsgSendUtil::Wrap(topic::Topic_BootSync, EventNames::TopicPullMsgList, &request));
}

}  // namespace game
