/*
 * Shows one island's board, takes new posts and keeps the unfinished one. ShowStart() settles
 * whose board it is; from then on the owner's id stands for the draft, the requests and the
 * receiver of a post. The module holds the data: what it already has is drawn at once, and
 * RefreshMsgBoardList has it drawn again after a change. A tapped row on the player's own board
 * opens a bubble that deletes the post or leads to its sender.
 */
#include "game/social/feed/MessageBoardDialog.h"
#include "engine/core/Phrase.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(MessageBoardInfoContent, View)
WIDGET(MessageBoardInfoList)
VIEW(DeleteMsgBubble, View)
VIEW(MessageBoardDialog, UI::Dialog)

void MessageBoardInfoContent::SetData(const ws::MsgInfo& post) {
  const bool isAtHome = !GameManager::VisitHomeModule().IsVisitingFriend();
  const bool isMine = post.sender().userid() == Run::Get<GameManager>().MyUserId();
  userAvatar->sprite = FaceOf(post.sender());
  userName->Set(isMine ? Phrase::Colored("#1E9D01", LanguageHelper::Text("mine"))
                       : Phrase(NicknameOf(post.sender())));
  messageContent->Set(post.content());
  messageTime->Since(post.createtime());
  messageRedPoint->SetActive(isAtHome && post.state() == 0);
  rowBtn->interactable = isAtHome;
  // Set replaces the previous handler, as a cell may be filled again with another post. The post
  // is captured by value, because the tap comes after this call has returned.
  rowBtn->onClick.Set([this, post] { CommonBaseBubble::Open<DeleteMsgBubble>(*userAvatar->object, post); });
}

void DeleteMsgBubble::SetBubbleData(const ws::MsgInfo& post) {
  deleteBtn->onClick.Set([this, id = post.id()] {
    CloseBubble();
    GameManager::SocialMessageBoardModule().DeleteMsg(id);
  });
  profileBtn->onClick.Set([this, sender = post.sender()] {
    CloseBubble();
    VisitUserHomeDialog::ShowDialog(sender);
  });
}

void MessageBoardDialog::ShowStart() {
  const VisitHomeModule& visit = GameManager::VisitHomeModule();
  isMine_ = !visit.IsVisitingFriend();
  ownerId_ = isMine_ ? Run::Get<GameManager>().MyUserId() : visit.visitPersonInfo.userid();

  chatInputField->limit = kLongestPost;
  chatInputField->placeholder = LanguageHelper::Text("board_hint");
  chatInputField->onChanged.Add(
      [this](const std::string& text) { GameManager::SocialMessageBoardModule().Draft(ownerId_) = text; });
  for (auto* send : {&sendBtn->onClick, &chatInputField->onSubmit}) send->Add([this] { OnSendMessage(); });
  messageBoardInfoList->onPullReleased.Add([this](int sign) {
    if (sign < 0 && isMine_) GameManager::SocialMessageBoardModule().RequestGetUserMessageInfo(ownerId_);
  });
  Listen<RefreshMsgBoardList>(
      [this](const RefreshMsgBoardList& change) { LoadMessagesUpDate(change.IsNewInfo); });
  LoadMessagesUpDate(false);
  // The server tells owners alone of new posts, and the guest may have been here for a while.
  if (!isMine_) GameManager::SocialMessageBoardModule().RequestGetUserMessageInfo(ownerId_);
}

void MessageBoardDialog::LoadMessagesUpDate(bool isNewInfo) {
  SocialMessageBoardModule& boards = GameManager::SocialMessageBoardModule();
  messageBoardInfoList->SetItems(isMine_ ? boards.MsgList() : boards.GetVisitMsgOrDefault(ownerId_));
  // Puts back what was typed but not sent, also when the list is redrawn while the player is
  // writing.
  chatInputField->Set(boards.Draft(ownerId_));
  if (isNewInfo) messageBoardInfoList->ScrollTo(0);
  emptyPanel->SetActive(messageBoardInfoList->Count() == 0);
  if (isMine_) boards.PanelNotifyInfoAllRead();
}

void MessageBoardDialog::OnSendMessage() {
  constexpr std::string_view kBlank = " \t\r\n";
  const std::string typed = chatInputField->text;
  const size_t first = typed.find_first_not_of(kBlank);
  // Nothing but blanks is not sent, and stays in the field.
  if (first == typed.npos) return;
  chatInputField->Set("");
  // Blanks are cut from both ends only: in "  hi " the text starts at 2 and ends at 3, so 3 + 1 -
  // 2 = 2 characters are sent.
  GameManager::SocialMessageBoardModule().SendUserMessage(
      ownerId_, typed.substr(first, typed.find_last_not_of(kBlank) + 1 - first));
}

}  // namespace game
