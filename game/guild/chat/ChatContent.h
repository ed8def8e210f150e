// How a message looks in a chat: a class for each kind of row.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/OsaListBase.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/views/PlayerView.h"
#include "game/items/OrderClaim.h"
#include "game/player/warehouse/LongPressButton.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct ChatContentData {
  explicit ChatContentData(MsgStruct stored);
  const ws::HelpInitiate* HelpRequest() const {
    return custom.has_helpinitiate() ? &custom.helpinitiate() : nullptr;
  }

  MsgStruct message;
  ws::CustomMsg custom;  // empty unless it is one
};

inline engine::Topic TopicOf(const ChatContentData& row) { return row.message.clientMsgID; }

class ChatContent : public View {
 public:
  // Replaces all that the row shows.
  virtual void Setup(const ChatContentData& data) = 0;
};

class ChatContentNotice : public ChatContent {
 public:
  Part<Text> noticeText;
  FIELDS(noticeText)

  void Setup(const ChatContentData& data) override;
};

// What somebody has sent: the player's own on the right, all others on the left.
class ChatContentItem : public ChatContent {
 public:
  Part<StateRoot> side;
  Part<PlayerView> playerView;
  Part<Text> timeText;
  Part<Button> body, resendBtn;
  FIELDS(side, playerView, timeText, body, resendBtn)

  // A text was tapped.
  std::function<void(Object& at, const MsgStruct&)> onOperation;

  void Setup(const ChatContentData& data) final;
  void Awake() override;

 protected:
  virtual void SetContent(const ChatContentData& data) = 0;
  virtual void OnClickBody() {}
  bool IsOwn() const;

  MsgStruct message_;
};

class ChatContentChat : public ChatContentItem {
 public:
  Part<Text> msgContentText, quoteText, translateText;
  Part<Object> dividingLine, translating, translatorMark;
  FIELDS_OF(ChatContentItem, msgContentText, quoteText, translateText, dividingLine, translating,
            translatorMark)

 private:
  void SetContent(const ChatContentData& data) override;
  void SetTranslateView();
  void OnClickBody() override;

  std::string awaited_;  // the message whose translation is on its way
  Tween dots_;
};

// Somebody needs help with an order.
class ChatContentHelp : public ChatContentItem {
 public:
  Part<Button> visitBtn;
  FIELDS_OF(ChatContentItem, visitBtn)

  void Awake() override;

 private:
  void SetContent(const ChatContentData&) override;
  void ShowNeed();

  std::string asked_;  // about whom
};

// Somebody asks the clan for goods.
class ChatContentIProductHelp : public ChatContentItem {
 public:
  Part<StateRoot> phase;
  Part<Image> itemIcon;
  Part<Slider> slider;
  Part<Text> sliderText, havaText, ownText;
  Part<LongPressButton> giveBtn;
  Part<OrderClaim> claim;
  FIELDS_OF(ChatContentItem, phase, itemIcon, slider, sliderText, havaText, ownText, giveBtn, claim)

  void Awake() override;

 private:
  void SetContent(const ChatContentData& data) override;
  void HelpContentChange();
  void OnProductHelpBtn();

  std::string helpId_;
  bool gives_ = false;  // so the player is told how to go on
};

// A team that anybody may join.
class ChatContentCard : public ChatContentItem {
 public:
  Part<Text> teamName;
  Part<AnimatedButton> joinBtn;
  FIELDS_OF(ChatContentItem, teamName, joinBtn)

  void Awake() override;

 private:
  void SetContent(const ChatContentData& data) override;
  std::string teamId_;
};

// The messages, oldest first.
class ChatList : public OsaListBase<ChatContentData, ChatContent> {
 public:
  // In the order of the template's lines.
  enum Kind { None = -1, Chat, OrderHelp, ProductHelp, Card, Notice };
  // Whether it gets a row: not when it says nothing to the player, or asks for help that comes too late. One
  // that lapses while it is listed stays there.
  static bool IsWorthARow(const ChatContentData& data);
  static Kind KindFor(const ChatContentData& data);

  std::function<void(Object& at, const MsgStruct&)> onMessageOperation;
  // -1 when it isn't listed.
  int IndexOf(std::string_view clientMsgId) const;

 private:
  int KindOf(const ChatContentData& data) const override { return KindFor(data); }
  void SetViewsHolderData(const Holder& holder, const ChatContentData& data) override;
};

}  // namespace game
