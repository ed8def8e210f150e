// One conversation of any kind: its messages, past and live, and the place to answer.
#pragma once
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/guild/chat/ChatContent.h"
#include "game/guild/chat/ChatInput.h"
#include "game/guild/chat/ChatMsgBubble.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/ui/Dialog.h"

namespace game {

class ChatField : public View {
 public:
  static constexpr int OnePageMsgCount = 10;

  Part<ChatList> chatList;
  Part<ChatInput> chatInput;
  Part<Object> emptyTip;  // while nobody has said anything
  FIELDS(chatList, chatInput, emptyTip)

  // In place of the one before. A source is the other user, or the group.
  void Enter(std::string sourceId, int sessionType);
  void ClearData();
  // One more page from the store, or else from the server.
  void PreLoadHistoryMessage();
  void Update() override;

 private:
  void ListenToChat();
  bool Belongs(const MsgStruct& message) const;
  void LoadHistoryMessages(const std::vector<MsgStruct>& messages);
  void ShowArrivals();
  void PutInOrder();
  void CancelHiddenQuote();
  void MakeRoomForQuote();
  void RemoveHidden();
  void QueryHelpIn(const std::vector<ChatContentData>& items);
  void RemoveDoneRequests();
  void RefreshMsgItem(const std::string& clientMsgId);
  void MarkRead() const;

  Phrase Invitation() const;
  std::optional<Phrase> WhyNotWrite() const;
  void OnSendMessage();
  void OnMsgOperation(const MsgStruct& message, ChatOperationType operation);
  void Translate(const MsgStruct& message);

  std::string sourceId_, convId_;
  int sessionType_ = 0;
  std::set<std::string> msgHashSet_;           // all that were offered to the list, shown or not
  std::map<std::string, MsgStruct> arrivals_;  // of this frame, by their ids: a burst is laid out once
  std::set<std::string> unheard_;              // of which the server has yet to tell whether help is needed
  bool isOutdated_ = false;  // the rows are to be filled anew, with new names or without quotes
  float quoteHeight_ = 0;
};

struct ChatPanelVM {
  Phrase Title;
  std::string SourceId;
  int SessionType = 0;
  std::string AvatarId;  // a clan's emblem, or empty
};

class ChatPanel : public View {
 public:
  Part<Text> titleText;
  Part<GuildAvatarBox> guildAvatarBox;
  Part<ChatField> chatField;
  FIELDS(titleText, guildAvatarBox, chatField)

  void Enter(const ChatPanelVM& conversation);
  void Leave();
};

// A chat in a window of its own.
class ChatDialog : public UI::DialogWith<ChatPanelVM> {
 public:
  static void ShowDialog(Phrase title, const std::string& receiver, const std::string& groupId,
                         int sessionType) {
    UI::Show<ChatDialog>({std::move(title), receiver.empty() ? groupId : receiver, sessionType});
  }

  Part<ChatPanel> chatPanel;
  FIELDS(chatPanel)

  void ShowStart() override { dialogContext.SourceId.empty() ? Close() : chatPanel->Enter(dialogContext); }
  void CloseStart() override { chatPanel->Leave(); }
};

}  // namespace game
