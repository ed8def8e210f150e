// What both sides of a socket agree on about its frames.
#pragma once
#include <algorithm>
#include <charconv>
#include <cstdint>
#include <string_view>

namespace game {

constexpr int kRequestFrame = 1003, kSignedInElsewhereFrame = 2002;

// A server with this among its settings for the client, as "1", does no request twice: one that comes again
// with its old operation is answered as it was before. Whatever else it sends because of a request has the
// request's operation as its msgId.
constexpr const char* kDoneOnceSetting = "requestsDoneOnce";

// An operation is "player|number", and the numbers of a player's requests rise. 0 for one without a number,
// or with one that no game reaches: there is room to count on from the others.
inline int64_t NumberOf(std::string_view operation) {
  int64_t number = 0;
  operation.remove_prefix(std::min(operation.size(), operation.find('|') + 1));
  std::from_chars(operation.data(), operation.data() + operation.size(), number);
  return number > 0 && number < INT64_MAX / 2 ? number : 0;
}

// Asks either server for states that it tells by itself.
constexpr std::string_view kTellAgain = "state.tell.again";

}  // namespace game
