// Where a message is written: its text, whom it mentions and what it quotes.
#pragma once
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/guild/views/PlayerView.h"
#include "game/shell/PerSignIn.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {

// The members of a group, to choose one to mention.
class ChatMemberDropDown : public View {
 public:
  static constexpr auto kEverybody = "All";

  Part<InputField> searchField;
  List<DropDownPlayerView> options;
  Part<Button> closeBtn;
  FIELDS(searchField, options, closeBtn)

  // Not where no others are known, as in the world's chat.
  void Open(const std::string& groupId, std::function<void(const LocalUser&)> onSelected);
  void Close();
  void Awake() override;

 private:
  void LoadByKeyword(const std::string& keyword);

  std::string groupId_;
  std::function<void(const LocalUser&)> onSelected_;
};

class ChatInput : public View {
 public:
  Part<InputField> chatInputField;
  Part<Object> quoteGroup;
  Part<Text> quoteField;
  Part<Button> cancelQuote, sendButton;
  Part<ChatMemberDropDown> dropDown;
  FIELDS(chatInputField, quoteGroup, quoteField, cancelQuote, sendButton, dropDown)

  Signal<> onSend;

  // For a conversation, with what the player was writing there: neither a lost line nor a closed window takes
  // that away. `invitation` says who reads it. Without a group, "@" is a sign like any other.
  void Setup(std::string conversationId, std::string groupId, Phrase invitation);
  // Shows why the player may not write; nothing when they may.
  void DisableChatInput(const std::optional<Phrase>& reason);
  // One backspace takes a whole mention away again.
  void OnMention(const LocalUser& user);
  void OnQuoteMessage(const MsgStruct& message);
  // Null while nothing is quoted.
  const MsgStruct* Quoted() const { return Written().quoted.get(); }
  void OnCancelQuote();
  // As it would be sent.
  MsgStruct Composed() const;
  void Clear();
  void Awake() override;

 private:
  struct Mention {
    std::string userId, words;  // "@Anna"
  };
  struct Draft {
    std::string text;
    std::vector<Mention> mentions;
    std::shared_ptr<MsgStruct> quoted;
  };
  struct Drafts : PerSignIn {
    std::map<std::string, Draft> byConversation;
  };
  Draft& Written() const { return Run::Get<Drafts>().byConversation[conversationId_]; }
  void OnValueChanged(std::string text);
  void ShowQuote();

  std::string conversationId_, groupId_;
  Phrase invitation_;
};

}  // namespace game
