// The game server's schema as a whole. Its messages stand in one fixed order, which their spread over
// several files does not show.
#pragma once

namespace google::protobuf {
class Descriptor;
}

namespace game {

class WsReflection {
 public:
  static constexpr int kMessageCount = 624;
  // The message at a place of the schema's order, 0 to kMessageCount - 1. Null for the few places whose
  // messages this client doesn't have.
  static const google::protobuf::Descriptor* Message(int index);
};

}  // namespace game
