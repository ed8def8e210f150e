/*
 * Each kind of message is built the same way: BasicSetupMsg fills in sender, receiver, times and
 * id, then the type and the content follow, and ChatHandler::Send takes over. Content starts as
 * the player's plain text and, for mentions, quotes and cards, ends as the JSON of the matching
 * element, so the element must be complete before it is written out. A revocation is a message
 * too, and changes nothing here until it comes back through ChatNotify. DeleteMsg is the exception
 * that sends nothing and only alters the stored record.
 */
#include "game/socialsdk/chat/ChatIntegration.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "game/socialsdk/SocialSdkVer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/groups/GroupDB.h"

namespace game {
namespace {

constexpr int kPlatform = 2;

bool UsesV3() { return Run::Get<SocialSdkVer>().userProtocV3; }

// Quotes never nest, or each answer would carry the whole talk.
std::shared_ptr<MsgStruct> Flattened(const std::shared_ptr<MsgStruct>& quoted) {
  if (!quoted) return nullptr;
  // The pointer is shared with the message that the caller holds, so the changes are made to a
  // copy.
  auto flat = std::make_shared<MsgStruct>(*quoted);
  if (flat->quoteElem || (flat->atElem && flat->atElem->quoteMessage)) {
    // What remains is the words its sender wrote. An answer "yes" that quotes "coming?" becomes a
    // plain text "yes".
    flat->content =
        flat->atElem && flat->contentType == sdk::AtText ? flat->atElem->text : flat->quoteElem->text;
    flat->contentType = sdk::Text;
    flat->quoteElem.reset();
    flat->atElem.reset();
  }
  return flat;
}

// The text is saved in the element before content is overwritten with JSON. A quote moves into the
// mention, and since the type is then AtText, Transmit leaves the quoted message in it under
// either protocol.
void MakeMention(MsgStruct& message) {
  message.contentType = sdk::AtText;
  message.atElem->text = message.content;
  if (message.quoteElem) message.atElem->quoteMessage = Flattened(message.quoteElem->quoteMessage);
  message.content = ToJson(*message.atElem);
}

void MakeQuote(MsgStruct& message) {
  QuoteElem& quote = *message.quoteElem;
  message.contentType = sdk::Quote;
  quote.text = message.content;
  // Read before flattening, which can change the type: for a quoted answer, quote.type still says
  // Quote while the copy below says Text.
  if (quote.quoteMessage && UsesV3()) {
    quote.type = quote.quoteMessage->contentType;
    quote.quoteMessageSeq = quote.quoteMessage->convSeq;
  }
  quote.quoteMessage = Flattened(quote.quoteMessage);
  // A card has its type by name, a quote of it by number, so "BattleTeam" becomes 1. This touches
  // the element of the flattened copy, not the quoted card's own content.
  if (quote.quoteMessage && quote.quoteMessage->chatCardElem)
    quote.quoteMessage->chatCardElem->chatCardType = int(quote.quoteMessage->chatCardElem->Type());
  message.content = ToJson(quote);
}

}  // namespace

// The source goes into both recvID and groupID, whatever the session type; ChatHandler::Send finds
// the conversation by recvID. An id that the message already has is kept, and a new one needs
// sendID to be set first. Type and content aren't touched.
void ChatIntegration::BasicSetupMsg(MsgStruct& message, const std::string& sourceId, int sessionType) {
  message.sessionType = sessionType;
  message.recvID = message.groupID = sourceId;
  message.createTime = message.sendTime = SocialHelper::GetMillionSeconds();
  message.status = ChatConst::MsgStatusSending;
  message.sendID = SocialHelper::UserId();
  if (message.clientMsgID.empty()) message.clientMsgID = ChatUtil::GetClientMsgId(message.sendID);
  message.msgFrom = ChatConst::UserMsgType;
  message.senderPlatformID = kPlatform;
}

MsgStruct ChatIntegration::CreateBasicMsgModel(int contentType, const std::string& sourceId,
                                               int sessionType) {
  MsgStruct message{.contentType = contentType};
  BasicSetupMsg(message, sourceId, sessionType);
  return message;
}

void ChatIntegration::SendNormalMessage(MsgStruct message, const std::string& sourceId, int sessionType) {
  BasicSetupMsg(message, sourceId, sessionType);
  // A mention comes first: a message with both users and a quote becomes a mention that holds the
  // quote. An empty list of users doesn't count as one.
  if (message.atElem && !message.atElem->atUserList.empty())
    MakeMention(message);
  else if (message.quoteElem)
    MakeQuote(message);
  else
    message.contentType = sdk::Text;
  chat_.Send(std::move(message));
}

void ChatIntegration::SendCustomMessage(const std::string& base64, const std::string& sourceId,
                                        int sessionType) {
  MsgStruct message = CreateBasicMsgModel(sdk::Custom, sourceId, sessionType);
  // It stays Base64 in the store; the bytes are made only when it is transmitted.
  message.content = base64;
  chat_.Send(std::move(message), true);
}

void ChatIntegration::SendShareBattleTeamMessage(const LocalGroup& team, const std::string& sourceId,
                                                 int sessionType) {
  MsgStruct message = CreateBasicMsgModel(sdk::Card, sourceId, sessionType);
  message.chatCardElem = ChatCardHandler::CreateBattleTeamChatCard(team);
  message.content = ToJson(*message.chatCardElem);
  chat_.Send(std::move(message));
}

void ChatIntegration::RevokeMsg(const MsgStruct& message, const std::string& sourceId, int sessionType) {
  MsgStruct revoke = CreateBasicMsgModel(UsesV3() ? Constant::RevokeV3 : sdk::Revoke, sourceId, sessionType);
  // The content names the message to take back, by its number or by its client id. ChatNotify's
  // TargetOf reads the same two forms, so they must change together.
  revoke.content = UsesV3() ? SetConvSeqAsContent(message) : message.clientMsgID;
  chat_.Send(std::move(revoke));
}

// The message's number stays, or the server would be asked for the message again.
void ChatIntegration::DeleteMsg(const MsgStruct& message) {
  std::optional<LocalChatLog> log = ChatDbUtil::GetCommonMessage(message.clientMsgID);
  if (!log) return;
  // The record with this status also keeps a later copy of the message from bringing it back,
  // since ChatNotify turns away anything whose stored version is deleted.
  log->status = ChatConst::MsgStatusHasDeleted;
  log->content.clear();
  ChatDbUtil::UpdateLocalChatLog(*log);
}

std::string ChatIntegration::SetConvSeqAsContent(const MsgStruct& message) {
  // Doubled braces are single ones to fmt, so number 7 gives {"convSeq":7}.
  return fmt::format(R"({{"{}":{}}})", Constant::ContentKeyConvSeq, message.convSeq);
}

ChatCardElem ChatCardHandler::CreateBattleTeamChatCard(const LocalGroup& team) {
  // A serialized protobuf is binary and can't stand in a JSON string as it is. The key must stay
  // the field name of GroupJson, and the card's name the one that ChatCardElem::Type compares.
  const std::string group = ToBase64(GroupConvert::LocalToServerData(team).SerializeAsString());
  return {"BattleTeam", fmt::format(R"({{"group" : "{}"}})", group)};
}

}  // namespace game
