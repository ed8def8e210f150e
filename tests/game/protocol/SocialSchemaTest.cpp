/*
 * Checks the chat schema in three ways: the table of its messages is complete, chosen messages
 * have the exact bytes expected on the wire, and a reply of the topic schema can be read as one of
 * this schema. The wire cases are written as protobuf text and turned into messages by reflection,
 * so a new case needs one more line in the table and no code.
 */
#include <google/protobuf/text_format.h>

#include <set>

#include "game/protocol/Social.h"
#include "game/protocol/SocialProtoMsgReflection.h"
#include "game/protocol/topic/topic.pb.h"

using game::SocialProtoMsgReflection;

namespace {
// Going through unsigned char keeps bytes from 0x80 up from turning negative where char is signed.
std::string Hex(const std::string& bytes) {
  std::string hex;
  for (unsigned char byte : bytes) hex += fmt::format("{:02x}", byte);
  return hex;
}
}  // namespace

// The set drops duplicates, so a message listed twice makes it smaller than kMessageCount. A
// message left out shows in the second count, where its file declares more top-level messages than
// the table holds.
TEST(SocialSchema, NoMessageIsMissing) {
  std::set<const google::protobuf::Descriptor*> messages;
  std::set<const google::protobuf::FileDescriptor*> files;
  for (int i = 0; i < SocialProtoMsgReflection::kMessageCount; ++i) {
    messages.insert(SocialProtoMsgReflection::Message(i));
    files.insert(SocialProtoMsgReflection::Message(i)->file());
  }
  EXPECT_EQ(messages.size(), SocialProtoMsgReflection::kMessageCount);
  int inFiles = 0;
  for (const auto* file : files) inFiles += file->message_type_count();
  EXPECT_EQ(inFiles, SocialProtoMsgReflection::kMessageCount);
  // Two fixed places show whether the order has shifted, which the counts above can't tell.
  EXPECT_EQ(SocialProtoMsgReflection::Message(79), social_sdk_ws::Req::descriptor());
  EXPECT_EQ(SocialProtoMsgReflection::Message(192), social_sdk_ws::protoResponseMsg::descriptor());
}

// Numbers and types that a neighbour's record, a gap in the numbering or a wrapper makes easy to get wrong.
TEST(SocialSchema, MessagesKeepTheirFormOnTheWire) {
  // A negative int32 is widened to 64 bits before it is written, hence ten bytes for -1.
  const std::string minusOne = "ffffffffffffffffff01";
  // A tag is the field number times 8 plus the wire type. In 3a0208324802, 3a is field 7 with a
  // length, 0832 is the wrapper's value 50, and 48 is field 9. From field 16 on a tag takes two
  // bytes: a201 is 34 + 128 = 162, or field 20 with a length. An empty wrapper still writes its
  // tag and a length of 0, while an unset one writes nothing.
  struct {
    const char* message;
    const char* fields;
    std::string bytes;
  } cases[] = {
      {"GroupInfoForSet", "groupID: 'g1' needVerification {}", "0a0267313a00"},
      {"GroupInfoForSet", "groupID: 'g1'", "0a026731"},
      {"GroupInfoForSet", "pveLimit { value: 1 }", "62020801"},
      {"SetGroupMemberInfoReq", "roleLevel { value: 50 } GroupType: 2", "3a0208324802"},
      {"UserInfo", "ex: 'x'", "a2010178"},
      {"UserWatchInfo", "SubStatus: 3", "2003"},
      {"ResponsePagination", "CurrentPage: 1 ShowNumber: 2", "28013002"},
      {"MsgData", "createTime: 1 isReact: true", "800101c00201"},
      {"MsgData", "options { key: 'history' value: false }", "92010b0a07686973746f72791000"},
      {"CommID", "ToUserID: 'u'", "220175"},
      {"FriendApplicationResultTips", "handleResult: -1", "18" + minusOne},
      {"FriendAllApplicationResultTips", "userIdList: [1, 2]", "0a020102"},
      {"GroupRoleCancelTips", "groupType: 2 operationTime: 5", "20022805"},
      {"GroupSwitchReq", "switch: 1 groupType: 2", "20012802"},
      {"ConversationSeqs", "seqs: [1, 2, 300]", "12040102ac02"},
      {"Req", "identifier: 1003 sendMsgReq { event: 'group.info' }", "08eb07220c0a0a67726f75702e696e666f"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(fmt::format("{} {{ {} }}", c.message, c.fields));
    // The pool wants the full name with its package and returns null for an unknown one.
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
        std::string("social_sdk_ws.") + c.message);
    ASSERT_TRUE(type);
    std::unique_ptr<google::protobuf::Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
    // Parsing fails on a field name that the message lacks, so the spelling of the names is tested
    // as well.
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(c.fields, message.get()));
    EXPECT_EQ(Hex(message->SerializeAsString()), c.bytes);
  }
}

// The two schemas have messages of the same name. Reading one as the other does no harm.
TEST(SocialSchema, TopicSchemaStaysApart) {
  social_topic::Resp sent;
  sent.mutable_pushdata()->set_event("topic.upload");
  sent.mutable_pushdata()->set_topic(social_topic::Topic_GroupMailJP);
  social_sdk_ws::Resp taken;
  ASSERT_TRUE(taken.ParseFromString(sent.SerializeAsString()));
  EXPECT_EQ(taken.pushdata().event(), "topic.upload");
  // Equal sizes mean that reading and rewriting lost nothing, whether or not this schema knows the
  // topic field.
  EXPECT_EQ(taken.SerializeAsString().size(), sent.SerializeAsString().size());

  // Both replies keep their content in a oneof, so this choice drops pushData from `sent`.
  // ParseFromString clears `taken` first, so nothing remains of the earlier reading either.
  sent.mutable_pullseqfinishresp()->set_topic(social_topic::Topic_User);
  ASSERT_TRUE(taken.ParseFromString(sent.SerializeAsString()));
  EXPECT_EQ(taken.data_case(), social_sdk_ws::Resp::DATA_NOT_SET);
}
