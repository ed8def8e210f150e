// Quotes in messages. The game that sends one puts the quoted message into it, and would show any words under
// anybody's name: so the server writes what was really said.
#pragma once
#include <optional>
#include <string>

#include "game/protocol/Social.h"

namespace server {

// The id by which that content names the message that it quotes; empty when it quotes none.
std::string QuotedId(int type, const std::string& content);
// The content with what that message says, or without a quote when there is no such message any more.
std::string WithQuote(const std::string& content, const std::optional<social_sdk_ws::MsgData>& quoted);

}  // namespace server
