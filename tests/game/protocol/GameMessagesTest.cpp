/*
 * Pins down how protobuf reads and rewrites the game's messages, byte by byte in hex. Parse makes
 * a fresh message of the wanted type, reads the bytes and, if asked, writes them back. One test
 * compares what is written with the expected form, the other expects the reading to fail.
 */
#include <boost/algorithm/hex.hpp>

#include "game/protocol/Game.h"

namespace game_social_sdk {
namespace {

using boost::algorithm::hex;
using boost::algorithm::unhex;
using google::protobuf::Message;
using namespace std::string_literals;

// The given message serves just as a pattern for New(), so it stays unchanged. On failure
// `written` is left as it was.
bool Parse(const Message& kind, const std::string& bytes, std::string* written = nullptr) {
  std::unique_ptr<Message> message(kind.New());
  if (!message->ParseFromString(bytes)) return false;
  if (written) *written = message->SerializeAsString();
  return true;
}

TEST(GameMessages, ReadWhatServersSendAndWriteItInOneForm) {
  struct Case {
    std::string what;
    // Refers to a temporary whose life lasts as long as the array, because Case is an aggregate
    // initialized with braces. Giving Case a constructor would leave the reference dangling.
    const Message& kind;
    std::string read, written;
  };
  // For example, 0801 0802 08AC02 holds 1, 2 and 300 as three entries of field 1. It is written
  // packed as 0A 04 01 02 AC02: one tag, the length 4, then the numbers.
  const Case cases[] = {
      {"an unknown field survives, after the known ones", RefreshPlaneOrderReq(), "48010805", "08054801"},
      {"so does a known number of another wire type", RefreshPlaneOrderReq(), "0A026162", "0A026162"},
      {"an empty nested message is kept", RefreshPlaneOrderResp(), "0A00", "0A00"},
      {"a negative int32 takes ten bytes", CommonItem(), "10FFFFFFFF0F", "10FFFFFFFFFFFFFFFFFF01"},
      {"an unpacked list", SeqList(), "0801080208AC02", "0A040102AC02"},
      {"a packed list and a single value behind it", SeqList(), "0A0201020803", "0A03010203"},
      {"the last of two equal keys wins", PushForUserUnitStoreChange(), "0A04080510020A0408051007",
       "0A0408051007"},
      {"a map entry without a value", PullMsgBySeqListReq(), "0A020807", "0A0408071200"},
      {"the last member of a oneof wins", Resp(), "52003200", "3200"},
      {"two halves of one member are merged", Resp(), "3202100532023007", "320410053007"},
      {"a value that the enumeration doesn't name", GeneralMsgData(), "1807", "1807"},
  };
  for (const Case& c : cases) {
    std::string written;
    EXPECT_TRUE(Parse(c.kind, unhex(c.read), &written)) << c.what;
    EXPECT_EQ(hex(written), c.written) << c.what;
  }
}

TEST(GameMessages, RefuseBrokenFrames) {
  struct Case {
    std::string what, bytes;
  };
  // The deep case consists of balanced groups: 0x7B opens field 15 and 0x7C closes it, so the
  // depth is what gets it refused. A zero byte would be a tag with field number 0, which isn't
  // legal.
  const Case cases[] = {
      {"cut off inside a number", unhex("0880"s)},
      {"cut off inside the event", unhex("08EB0732040A0261"s)},
      {"a length past the end", unhex("32FFFFFFFF07"s)},
      {"a nested length past its holder's end", unhex("32020A7F"s)},
      {"a number of eleven bytes", unhex("08FFFFFFFFFFFFFFFFFFFF01"s)},
      {"text that isn't UTF-8", unhex("1202C328"s)},
      {"nested too deep", std::string(10'000, '\x7B') + std::string(10'000, '\x7C')},
      {"10 MB of zero bytes", std::string(10 << 20, '\0')},
  };
  google::protobuf::LogSilencer quiet;
  for (const Case& c : cases) EXPECT_FALSE(Parse(Resp(), c.bytes)) << c.what;
}

}  // namespace
}  // namespace game_social_sdk
