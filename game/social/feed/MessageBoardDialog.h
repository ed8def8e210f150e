// The board of the island that is in sight: the player's own, or their host's.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/OsaListBase.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/social/feed/AgeText.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

// One post. On the own board a tap offers to delete it.
class MessageBoardInfoContent : public View {
 public:
  Part<Button> rowBtn;
  Part<Image> userAvatar;
  Part<Text> userName, messageContent;
  Part<AgeText> messageTime;
  Part<Object> messageRedPoint;
  FIELDS(rowBtn, userAvatar, userName, messageContent, messageTime, messageRedPoint)

  void SetData(const ws::MsgInfo& post);
};

// Ties each post to a cell; how the cell looks is left to SetData().
class MessageBoardInfoList : public OsaListBase<ws::MsgInfo, MessageBoardInfoContent> {
  void SetViewsHolderData(const Holder& holder, const ws::MsgInfo& post) override {
    holder.cell->SetData(post);
  }
};

// Opened at the avatar of a tapped row; either button closes it before it acts.
class DeleteMsgBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Right;

  Part<Button> deleteBtn, profileBtn;
  FIELDS(deleteBtn, profileBtn)

  void SetBubbleData(const ws::MsgInfo& post);
};

class MessageBoardDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<MessageBoardDialog>(); }

  Part<MessageBoardInfoList> messageBoardInfoList;
  Part<InputField> chatInputField;
  Part<Button> sendBtn;
  // Shown while the list holds no post.
  Part<Object> emptyPanel;
  FIELDS(messageBoardInfoList, chatInputField, sendBtn, emptyPanel)

  void ShowStart() override;

 private:
  // Takes posts and draft from the module; true also scrolls to the start of the list.
  void LoadMessagesUpDate(bool isNewInfo);
  void OnSendMessage();

  // Set in ShowStart() before anything is drawn; drafts, requests and new posts go by it.
  std::string ownerId_;
  // Whether ownerId_ is the player. Decides which list is shown, whether a pull asks for posts and
  // whether they are marked as read.
  bool isMine_ = true;
};

}  // namespace game
