// What both sides of a socket agree on about its frames.
#pragma once

namespace game {

constexpr int kRequestFrame = 1003, kSignedInElsewhereFrame = 2002;

// A server with this among its settings for the client, as "1", does no request twice: one that comes again
// with its old operation is answered as it was before. Whatever else it sends because of a request has the
// request's operation as its msgId.
constexpr const char* kDoneOnceSetting = "requestsDoneOnce";

}  // namespace game
