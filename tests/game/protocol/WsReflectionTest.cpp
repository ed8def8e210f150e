/*
 * Checks the table of messages that WsReflection looks up by number. A place may be empty, and
 * Message then returns null. The test collects the listed messages, refuses duplicates, and then
 * goes back through their files to find a message that the table lacks.
 */
#include "game/protocol/WsReflection.h"

#include <google/protobuf/descriptor.h>

#include <set>

using game::WsReflection;
using google::protobuf::Descriptor;
using google::protobuf::FileDescriptor;

TEST(WsReflection, HoldsEveryMessageOnceAtItsPlace) {
  std::set<const Descriptor*> listed;
  std::set<const FileDescriptor*> files;
  int absent = 0;
  for (int i = 0; i < WsReflection::kMessageCount; ++i) {
    const Descriptor* message = WsReflection::Message(i);
    if (!message) {
      ++absent;
      continue;
    }
    EXPECT_TRUE(listed.insert(message).second) << message->name() << " stands twice";
    files.insert(message->file());
  }
  // The exact number of empty places is pinned, so one more or one fewer fails here.
  EXPECT_EQ(absent, 7);
  for (const FileDescriptor* file : files)
    for (int i = 0; i < file->message_type_count(); ++i)
      EXPECT_TRUE(listed.contains(file->message_type(i)))
          << file->message_type(i)->name() << " is not listed";

  // Samples from the first place to a late one: an entry slipped in or lost between two of them
  // shifts the later names. Places 3 and 39 differ in the case of one letter. An empty place can't
  // be listed here, since its null would be dereferenced.
  const std::pair<int, const char*> places[] = {{0, "Req"},
                                                {3, "SeqList"},
                                                {39, "seqList"},
                                                {195, "GetUserAssetResp"},
                                                {249, "ThemeCard"},
                                                {255, "ExchangeResourcesReq"},
                                                {399, "GameUserProg"},
                                                {623, "HelpInitiate"}};
  for (auto [place, name] : places) EXPECT_EQ(WsReflection::Message(place)->name(), name);
}
