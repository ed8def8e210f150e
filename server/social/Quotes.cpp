/*
 * Finds which message a chat text quotes, and writes that quote anew from the message itself.
 * QuotedId reads the id out of the content; WithQuote takes the message found for it and replaces
 * whatever the sender had put there.
 */
#include "server/social/Quotes.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "game/rules/ChatConst.h"

namespace server {

namespace sdk = ::social_sdk_ws;
using engine::JsonValue;

namespace {

constexpr const char* kQuoted = "QuoteMessage";

JsonValue Parse(const std::string& content) {
  JsonValue json;
  // Content that can't be read counts as an empty value, and nothing half read is used.
  return engine::FromJson(content, json).empty() ? json : JsonValue();
}

// As the games write it. A quote in a quote is a plain text.
JsonValue Describe(const sdk::MsgData& message) {
  int type = message.contenttype();
  JsonValue content = message.content();
  JsonValue told;
  // Only the words go on, as a plain text, so quotes don't nest however long a chain of answers
  // gets.
  if (type == sdk::Quote || type == sdk::AtText) {
    content = Parse(message.content())["Text"];
    type = sdk::Text;
  } else if (type == sdk::Custom) {
    content = engine::ToBase64(message.content());
  } else if (type == sdk::Card) {
    constexpr int kTeam = 1;
    told.Set("ChatCardElem", JsonValue::Object{{"ChatCardType", kTeam}});
  }
  told.Set("ClientMsgID", message.clientmsgid());
  told.Set("SendTime", message.sendtime());
  told.Set("SessionType", message.sessiontype());
  told.Set("SendID", message.sendid());
  told.Set("MsgFrom", message.msgfrom());
  told.Set("ContentType", type);
  told.Set("Content", content);
  told.Set("ConvSeq", message.convseq());
  told.Set("ConvId", message.convid());
  return told;
}

}  // namespace

std::string QuotedId(int type, const std::string& content) {
  if (type != sdk::Quote && type != sdk::AtText) return {};
  return Parse(content)[kQuoted]["ClientMsgID"].Text();
}

std::string WithQuote(const std::string& content, const std::optional<sdk::MsgData>& quoted) {
  JsonValue json = Parse(content);
  const bool canBeQuoted = quoted && quoted->status() != game::ChatConst::MsgStatusRevoked &&
                           quoted->msgfrom() == game::ChatConst::UserMsgType;
  // The key is set even without a quote: left alone, it would keep the sender's own version.
  json.Set(kQuoted, canBeQuoted ? Describe(*quoted) : JsonValue());
  return engine::ToJson(json);
}

}  // namespace server
