// What all parts of the social client need to talk to its server.
#pragma once
#include <map>
#include <stdexcept>

#include "engine/core/Log.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/Social.h"
#include "game/socialsdk/SocialSdk.h"

namespace game {

struct WSUtils {
  static std::string Wrap(std::string_view event, const google::protobuf::MessageLite* message);
  static std::string Wrap(std::string_view event, std::string data);
  // False when it is lost, and nobody will answer.
  static bool SendEvent(std::string_view event, const google::protobuf::MessageLite& message);

  // Throws when the bytes aren't such a message. What is too large in it is cut down.
  template <class Message>
  static Message Read(const std::string& bytes) {
    Message message;
    if (!message.ParseFromString(bytes)) throw std::runtime_error("the push is no " + message.GetTypeName());
    if (const std::string field = Bound(message); !field.empty())
      LogWarning("{} of a {} is out of bounds", field, message.GetTypeName());
    return message;
  }
  // Calls the function with the message that it takes.
  template <class Part, class Message>
  static void Hand(const std::string& bytes, Part& part, void (Part::*function)(const Message&)) {
    (part.*function)(Read<Message>(bytes));
  }
  // The empty list of a refused request must not be taken for the truth.
  static bool IsRefusal(int errCode) {
    return errCode != Constant::Success_0 && errCode != Constant::Success;
  }

  // Positions in a, in b and in a.
  struct DiffResult {
    std::vector<int> aInBNot, bInANot, changes;
  };
  // Throws when a list has a key twice.
  template <class T, class KeyOf>
  static DiffResult CheckDiff(const std::vector<T>& a, const std::vector<T>& b, KeyOf keyOf) {
    const auto index = [&](const std::vector<T>& list) {
      std::map<std::string, const T*> byKey;
      for (const T& record : list)
        if (!byKey.try_emplace(std::invoke(keyOf, record), &record).second)
          throw std::runtime_error("a list has one key twice");
      return byKey;
    };
    const auto inA = index(a), inB = index(b);
    DiffResult diff;
    for (int i = 0; i < std::ssize(a); ++i) {
      const auto other = inB.find(std::invoke(keyOf, a[i]));
      if (other == inB.end())
        diff.aInBNot.push_back(i);
      else if (!(*other->second == a[i]))
        diff.changes.push_back(i);
    }
    for (int i = 0; i < std::ssize(b); ++i)
      if (!inA.contains(std::invoke(keyOf, b[i]))) diff.bInANot.push_back(i);
    return diff;
  }
};

struct SocialHelper {
  static std::string UserId() { return SocialSdk::Get().getSelfUserIdFunc(); }
  static bool IsSelf(std::string_view userId) { return UserId() == userId; }
  // The server's time in milliseconds, of whole seconds.
  static int64_t GetMillionSeconds() { return SocialSdk::Get().getServerTimestampFunc() * 1000; }
  static std::string NewOperationId();
  static sdk::CommID SelfCommId();
};

}  // namespace game
