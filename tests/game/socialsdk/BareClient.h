// The social client without a game. What the client sends is kept in `sent`. A test decides what it gets.
#pragma once
#include <deque>

#include "engine/core/Clock.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"

namespace game {

constexpr int kSingle = ChatConst::SingleChatType;

// The constructor registers the object's own address with SocialSdk, so it must stay in place
// while the SDK is in use. Requests end up in `sent`, and Hear publishes answers to the receive
// dispatcher as if a server had sent them.
class BareClient : WebsocketInterface {
 public:
  // Needs a run.
  BareClient() {
    SocialSdk::Get().websocket = this;
    SocialSdk::Get().localization = std::make_unique<PlainWords>();
    // The clock is looked up on each call, so a test that moves the run's clock also moves the
    // server time that the SDK sees.
    SocialSdk::Get().getServerTimestampFunc = [] { return int64_t(Run::Get<Clock>().Utc()); };
  }
  ~BareClient() override { SocialSdk::Get().websocket = nullptr; }

  // It leaves the websocket alone, so a test can call it again with another id to change the
  // account.
  static void SetUp(int user) {
    SocialSdk::Setup([] { return 250; }, [user] { return std::to_string(user); }, nullptr);
  }
  // `data` holds the serialized bytes of the event's message. A `code` other than 0 marks a
  // refusal.
  static void Hear(const std::string& event, const std::string& data, int code = 0) {
    SocialController::Instance().socialSdkMsgDispatcher.PublishReceiveMsg(
        sdk::GeneralMsgData({.event = event, .data = data, .errcode = code}));
  }
  static void Hear(const std::string& event, const google::protobuf::MessageLite& message) {
    Hear(event, message.SerializeAsString());
  }
  // A conversation between two people: its message with the number `seq`.
  static sdk::MsgData Message(int from, int to, int seq, const std::string& content, int type = sdk::Text) {
    // The client id is made of sender and number, so Message(1, 2, 3, ...) is "1-3", and the same
    // pair gives the same id again. Each number adds a millisecond, which keeps send time and
    // number in the same order.
    return sdk::MsgData({.sendid = std::to_string(from),
                         .recvid = std::to_string(to),
                         .clientmsgid = fmt::format("{}-{}", from, seq),
                         .sessiontype = kSingle,
                         .msgfrom = ChatConst::UserMsgType,
                         .contenttype = type,
                         .content = content,
                         .sendtime = 1'700'000'000'000 + seq,
                         .status = ChatConst::MsgStatusSendSuccess,
                         .convseq = seq,
                         .convid = SingleConversationId(from, to)});
  }

  std::deque<sdk::SendMsgReq> sent;
  bool isOpen = true;

 private:
  struct PlainWords : LocalizationInterface {
    Phrase Get(std::string_view key) const override { return key; }
    Phrase Get(std::string_view key, const std::vector<Phrase>&) const override { return key; }
    std::string GetContentText(const MsgStruct& message) const override { return message.content; }
  };

  void Connect() override { isOpen = true; }
  void Close() override { isOpen = false; }
  // It never waits and doesn't reopen a closed connection.
  Task<bool> InsureConnect() override { co_return isOpen; }
  int GetIdentifierConstForSendMsg() const override { return 1003; }
  std::string GetConnHeader() const override { return ""; }
  // Only the inner request is kept. When closed it keeps nothing and returns false, which is how a
  // test makes a send fail.
  bool SendMessage(const std::string& bytes) override {
    if (isOpen) sent.push_back(WSUtils::Read<sdk::Req>(bytes).sendmsgreq());
    return isOpen;
  }
};

}  // namespace game
