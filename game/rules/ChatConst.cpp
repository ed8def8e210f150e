/*
 * Builds conversation ids, with SessionTypeOf supplying the number that a group's id can carry.
 */
#include "game/rules/ChatConst.h"

namespace game {

std::string SingleConversationId(int oneUser, int otherUser) {
  return fmt::format("si_{}_{}", std::min(oneUser, otherUser), std::max(oneUser, otherUser));
}

std::string GroupConversationId(int sessionType, std::string_view groupId) {
  return fmt::format("sg_{}_{}", sessionType, groupId);
}

int SessionTypeOf(GroupType type) {
  if (type == GroupType::Clan) return ChatConst::ClanChatType;
  if (type == GroupType::Team) return ChatConst::TeamChatType;
  // Besides GroupType::Group, a value without a case of its own also ends as GroupChatType, 2.
  return type == GroupType::WorldChannel ? ChatConst::WorldChannelChatType : ChatConst::GroupChatType;
}

}  // namespace game
