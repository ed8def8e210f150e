// How large things in a message may be. Client and server apply this where a message comes in, so that no
// handler has to: it may add up what it gets, and add it to a time, in `int`.
//
// The schema tells what kind of number a field holds, see numbers.proto:
//   AMOUNT                 up to kMostCount; all of one message together fit into an `int` twice
//   MOMENT, MILLISECONDS   up to kLatestTime
//   FEW                    up to kMostSteps
//   ID, BYTES              nearly any number
// Numbers may be as far below zero; a moment only as far as an amount.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace game {

constexpr int kMostCount = 9'999'999;
constexpr int kMostSteps = 999;
constexpr int kLatestTime = INT32_MAX - 2 * kMostCount;  // the game keeps its time in 32 bits
constexpr int kLongestList = 20'000;
constexpr int kLongestText = 64 * 1024;  // bytes

// Cuts down what is too large, at any depth. Returns the name of the first such field, or an empty text.
std::string Bound(google::protobuf::Message& message);

// Short and printable, and so fit for a log. Empty is fine.
bool IsEventName(std::string_view text);

}  // namespace game
