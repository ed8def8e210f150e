/*
 * These are the parts of the records that need more than plain fields: reading a message's element
 * out of its content, comparing conversations, and making ids and hashes. An id of a conversation
 * is built from a source and a session type, and for groups the type can be read back out of it.
 * Client ids and salted hashes both draw on RandomKey, whose hexadecimal digits they cut up in
 * their own ways.
 */
#include "game/socialsdk/chat/ChatRecords.h"

#include "engine/core/Cipher.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Numbers.h"
#include "game/base/kits/TimeKit.h"
#include "game/socialsdk/WSUtils.h"

namespace game {
bool MsgStruct::ParseElements() {
  // FromJson gives back an error text, so empty means success. Content that reads without error
  // but leaves the element unset fails as well.
  const auto parse = [this](auto& element) { return FromJson(content, element).empty() && element; };
  if (contentType == sdk::AtText) return parse(atElem);
  if (contentType == sdk::Quote) return parse(quoteElem);
  // Types without an element succeed without a look at the content.
  return contentType != sdk::Card || parse(chatCardElem);
}

// Preview, unread count and lastReadSeq are left out, so two records that differ only in those are
// equal.
bool LocalConv::operator==(const LocalConv& other) const {
  const auto compared = [](const LocalConv& c) {
    return std::tie(c.conversationID, c.conversationType, c.ownerUserID, c.recvMsgOpt, c.userID, c.groupID,
                    c.isPinned, c.groupAtType, c.maxSeq, c.lastReadSeqTs);
  };
  return compared(*this) == compared(other);
}

std::string ChatUtil::GetConvIDBySessionType(const std::string& sourceId, int sessionType) {
  if (sessionType == ChatConst::SingleChatType) {
    const std::optional<int> self = ParseNumber<int>(SocialHelper::UserId()),
                             other = ParseNumber<int>(sourceId);
    // Both ids have to be numbers, the player's own included, so this also throws while that one
    // is empty.
    if (!self || !other) throw std::invalid_argument("the id of a user is a number");
    return SingleConversationId(*self, *other);
  }
  const bool isKnown = ChatConst::IsGroupChatType(sessionType) ||
                       sessionType == ChatConst::SuperGroupChatType ||
                       sessionType == ChatConst::NotificationChatType;
  return isKnown ? GroupConversationId(sessionType, sourceId) : "";
}

// For "sg_3_123" the second underscore is at 4, and the characters from 3 up to it give 3.
// "sg_123" has no second underscore and "sg_x_1" no number, so both give 0.
int ChatUtil::GetSessionTypeByConvId(std::string_view convId) {
  constexpr size_t kPrefix = 3;
  if (convId.starts_with("si_")) return ChatConst::SingleChatType;
  const size_t end = convId.find('_', kPrefix);
  if (!convId.starts_with("sg_") || end == convId.npos) return 0;
  return ParseNumber<int>(convId.substr(kPrefix, end - kPrefix)).value_or(0);
}

// After the sender's id comes the form of a random UUID, with its fixed 4 and a. Sender 42 and a
// key that starts 0123456789abcdef0123456789abcd give 42-01234567-89ab-4cde-af01-23456789abcd.
std::string ChatUtil::GetClientMsgId(const std::string& sendId) {
  const std::string key = RandomKey();
  return fmt::format("{}-{}-{}-4{}-a{}-{}", sendId, key.substr(0, 8), key.substr(8, 4), key.substr(12, 3),
                     key.substr(15, 3), key.substr(18, 12));
}

std::string HashGenerator::ComputeSha256Hash(std::string_view text) { return Sha256(text); }

std::string HashGenerator::GenerateHash(std::string_view key) {
  // The same key gives the same hash within one millisecond and another one after it.
  return Sha256(fmt::format("{}{}", key, TimeKit::GetCurrentUnixTimeStampMil()));
}

std::string HashGenerator::GenerateHashWithSalt(std::string_view key) {
  const std::string digits = RandomKey();
  std::string salt;
  // Two hexadecimal digits make one byte, so "1f" becomes 31, and 32 digits make the 16 bytes. The
  // salt isn't handed out, so the hash can't be computed again from the key.
  for (size_t i = 0; i < 16; ++i) salt += char(std::stoi(digits.substr(2 * i, 2), nullptr, 16));
  return Sha256(fmt::format("{}{}{}", key, TimeKit::GetCurrentUnixTimeStampMil(), ToBase64(salt)));
}

}  // namespace game
