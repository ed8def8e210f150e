// Keeps numbered messages until the other side has them, to send them again after a reconnect.
#pragma once
#include <cstdint>
#include <deque>
#include <string>

#include "game/net/ConnClient.h"

namespace game {

class ReliableSender {
 public:
  explicit ReliableSender(ConnClient& client) : client_(client) {}

  int IncrId() { return ++msgId_; }
  // One with the id 0 isn't kept.
  void Send(int64_t id, std::string bytes) {
    client_.Send(bytes);
    if (id > 0) queue_.push_back({id, std::move(bytes)});
  }
  // Counts for the oldest message only.
  void OnAck(int64_t id) {
    if (!queue_.empty() && queue_.front().id == id) queue_.pop_front();
  }
  void Resend() {
    for (const Message& message : queue_) client_.Send(message.bytes);
  }

 private:
  struct Message {
    int64_t id;
    std::string bytes;
  };
  ConnClient& client_;
  std::deque<Message> queue_;
  int msgId_ = 0;
};

}  // namespace game
