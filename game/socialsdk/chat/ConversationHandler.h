// Keeps the player's conversations in step with the server, fetches the messages that were missed, and sums
// up what is unread. Operations on a conversation that isn't stored do nothing.
#pragma once
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/chat/ChatRecords.h"

namespace game {

class ConversationHandler {
 public:
  struct ConvNotifyListener {
    Signal<const LocalConv&> onConvChanged;
    Signal<> onConvSync;     // one was added, pinned or deleted
    Signal<> onConvAllSync;  // the server's whole list has come
  };
  ConvNotifyListener listener;

  // Of a longer absence, the newest and so many before it are fetched; the rest is history.
  static constexpr int kSeqPage = 50;
  // The conversations whose messages are on their way.
  std::set<std::string> pullingConvSet;

  void MarkConversationRead(const std::string& convId);
  // Pins it, or takes the pin off.
  void MarkConversationPinned(const std::string& convId);
  void MarkConversationRecvMsgOpt(const std::string& convId, int recvMsgOpt);
  // With its messages, here and on the server.
  void DeleteConversation(const std::string& convId);
  // Asks again about those whose newest message isn't stored, and fetches what there is.
  void ConvBatchGetSeq(const std::vector<std::string>& convIds);
  void InsertWorldChannel();

  void CheckConvPullBySeqs(const std::vector<LocalConv>& convs);
  // Sends all six red dots.
  void CheckRedChat();
  void ModifyConv(const LocalConv& conv, int fieldType);
  void DoHandlePushMessage(const sdk::GeneralMsgData& push);

 private:
  void OnBootSync(const std::string& data);
  void InsertOrUpdateConv(const Repeated<sdk::Conversation>& list);
  void OnNotification(const sdk::TipsComm& tips);
  void OnPulled(const sdk::PullMessageBySeqsResp& reply);
  void OnCaughtUp(const std::string& convId, const sdk::PullMsgs& pulled);
  void OnBatchSeq(const sdk::ConversationBatchGetSeqResp& reply);
};

}  // namespace game
