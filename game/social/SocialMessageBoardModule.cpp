/*
 * Holds local copies of the posts on the player's own board and on visited ones. Pages arrive
 * through GetUserMessageInfo and single changes through GetUserMessageChange; both place posts
 * with Pin, which keeps the order. Posting on another's board, deleting and marking as read alter
 * the copy before the server has answered, so a refusal makes OnChanged fetch first pages again,
 * and these replace the copies. The social feed is partly built from the own board and has to be
 * refreshed after it changes.
 */
#include "game/social/SocialMessageBoardModule.h"
#include "engine/core/EventBus.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/feed/PeopleNews.h"

namespace game {
namespace {

// SocialRecordModule copies a post's state straight into an entry's status, so these values must
// stay equal to kUnread and kRead there.
constexpr int kUnreadPost = 0, kReadPost = 1;

bool IsOwn(const std::string& ownerId) { return ownerId == Run::Get<GameManager>().MyUserId(); }

// In place of the post with that id, if there is one.
void Pin(std::vector<ws::MsgInfo>& board, const ws::MsgInfo& post) {
  // Erasing first keeps ids unique when a page overlaps what is held or a changed post comes
  // again. The post must not be an element of this same board, as it is still read afterwards.
  std::erase_if(board, [&](const ws::MsgInfo& other) { return other.id() == post.id(); });
  // Sorted by time, then id, both falling. A post (200, 7) put into (300, 9), (200, 5), (100, 2)
  // lands before (200, 5). The search relies on the board being in this order already.
  const auto age = [](const ws::MsgInfo& one) { return std::pair(one.createtime(), one.id()); };
  board.insert(std::ranges::upper_bound(board, age(post), std::greater(), age), post);
}

}  // namespace

void SocialMessageBoardModule::Init() {
  RequestPage(Run::Get<GameManager>().MyUserId(), 0);
  // Others may have written while the connection was lost.
  subscriptions_ += Run::Get<GameManager>().onRestartModule.Subscribe(
      [] { RequestPage(Run::Get<GameManager>().MyUserId(), 0); });
}

void SocialMessageBoardModule::RequestGetUserMessageInfo(const std::string& ownerId) const {
  // With 20 own posts held, the next page starts at offset 20. Offset 0 for others means that the
  // answer replaces their board.
  RequestPage(ownerId, IsOwn(ownerId) ? int(own_.size()) : 0);
}

void SocialMessageBoardModule::RequestPage(const std::string& ownerId, int offset) {
  WebsocketClient::SendEvent("social.message.info",
                             ws::GetUserMessageInfoReq({.userid = ownerId, .offset = offset}));
}

void SocialMessageBoardModule::GetUserMessageInfo(const ws::GetUserMessageInfoResp& reply) {
  if (reply.ownerid().empty()) return;  // a refusal
  std::vector<ws::MsgInfo>& board = IsOwn(reply.ownerid()) ? own_ : visited_[reply.ownerid()];
  // A first page replaces the board, which also drops deleted posts and those with a provisional
  // id. Later pages are merged in.
  if (reply.offset() == 0) board.clear();
  for (const ws::MsgInfo& post : reply.messages()) Pin(board, post);
  PushRefreshPanelAndRedPointEvent(false);
}

void SocialMessageBoardModule::GetUserMessageChange(const ws::PushUserMessageChange& push) {
  const ws::MsgInfo& post = push.message();
  Pin(own_, post);
  if (post.state() == kUnreadPost) PeopleNews::Tell("Received_post_from", post.sender());
  PushRefreshPanelAndRedPointEvent(true);
}

void SocialMessageBoardModule::SendUserMessage(const std::string& ownerId, const std::string& text) {
  WebsocketClient::SendEvent("social.add.message",
                             ws::SendUserMessageReq({.receiveid = ownerId, .content = text}));
  if (IsOwn(ownerId)) return;

  std::vector<ws::MsgInfo>& board = visited_[ownerId];
  ws::MsgInfo post;
  // A provisional id, one above the highest: 4, 9 and 6 give 10, an empty board gives 1. Pin
  // therefore displaces no other post, and this one comes first among those of the same second.
  post.set_id(board.empty() ? 1 : std::ranges::max_element(board, {}, &ws::MsgInfo::id)->id() + 1);
  *post.mutable_sender() = FriendsDataManager::MyInfo();
  post.set_content(text);
  post.set_createtime(DateUtil::NewDate());
  post.set_state(kReadPost);
  Pin(board, post);
  Publish(RefreshMsgBoardList{true});
}

void SocialMessageBoardModule::OnPosted(const ws::Resp& resp) {
  const auto post = Underway::Answered<ws::SendUserMessageReq>();
  std::string& draft = Draft(post.receiveid());
  // The refused text goes back only into an empty draft, so that words typed since then aren't
  // overwritten.
  if (resp.pushdata().errcode() != 0 && draft.empty()) draft = post.content();
  OnChanged(resp);
}

// The boards are as they were, though the player sees them changed.
void SocialMessageBoardModule::OnChanged(const ws::Resp& resp) {
  if (resp.pushdata().errcode() == 0) return;
  RequestPage(Run::Get<GameManager>().MyUserId(), 0);
  // Includes boards that are still empty, because GetVisitMsgOrDefault creates an entry for
  // whichever owner it is asked about.
  for (const auto& [ownerId, board] : visited_) RequestPage(ownerId, 0);
}

void SocialMessageBoardModule::DeleteMsg(int id) {
  std::erase_if(own_, [id](const ws::MsgInfo& post) { return post.id() == id; });
  ChangeUserMessage(id, MsgBoardOpType::Delete, false);
  PushRefreshPanelAndRedPointEvent(false);
}

bool SocialMessageBoardModule::IfHaveUnReadMessage() const {
  return std::ranges::count(own_, kUnreadPost, &ws::MsgInfo::state) > 0;
}

bool SocialMessageBoardModule::HasUnreadPostOf(const ws::UserInfo& visitor) const {
  return std::ranges::any_of(own_, [&](const ws::MsgInfo& post) {
    return post.state() == kUnreadPost && post.sender().userid() == visitor.userid();
  });
}

void SocialMessageBoardModule::PanelNotifyInfoAllRead() {
  // Without unread posts there is neither a request nor a refresh, so this can be called each time
  // the board is looked at.
  if (!IfHaveUnReadMessage()) return;
  ChangeUserMessage(0, MsgBoardOpType::Read, true);
  for (ws::MsgInfo& post : own_) post.set_state(kReadPost);
  RefreshMarks();
}

void SocialMessageBoardModule::ChangeUserMessage(int id, MsgBoardOpType operation, bool all) {
  WebsocketClient::SendEvent("social.change.message",
                             ws::UserChangeMessageReq({.optype = int(operation), .all = all, .id = id}));
}

// On the island, and in the news.
void SocialMessageBoardModule::RefreshMarks() {
  // The record module reads MsgList() for its visits and its unread marks, so own_ must be up to
  // date before this runs.
  GameManager::SendGiftModule().RefreshMailBoxBubble();
  GameManager::SocialRecordModule().PushRefreshPanelAndRedPointEvent();
}

void SocialMessageBoardModule::PushRefreshPanelAndRedPointEvent(bool isNewInfo) const {
  RefreshMarks();
  Publish(RefreshMsgBoardList{isNewInfo});
}

}  // namespace game
