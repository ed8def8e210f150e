// A chat with a long past, and one in which much is said at once.
#include <benchmark/benchmark.h>

#include "game/guild/SocializePanel.h"
#include "game/scene/hud/TheUI.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/store/DB.h"
#include "server/social/Friendships.h"
#include "tests/TestGame.h"

namespace game {
namespace {

const std::string kGranny = std::to_string(server::kSystemFriend);

struct Talker : TestGame {
  Talker() {
    SignUp(12);
    game.Start();
    PlayToHome();
    Play(1);
  }
  // A message, by its number short or long, and from either side.
  static MsgStruct Message(int number, const std::string& source, int sessionType) {
    MsgStruct message = ChatIntegration::CreateBasicMsgModel(sdk::Text, source, sessionType);
    // Two messages in three come from her. Numbers that divide by 3 keep the sender that
    // CreateBasicMsgModel has set.
    if (number % 3) message.sendID = kGranny;
    message.clientMsgID = std::to_string(number);
    message.convId = ChatUtil::GetConvIDBySessionType(source, sessionType);
    message.convSeq = number;
    message.status = ChatConst::MsgStatusSendSuccess;
    // One to seven sentences, so that rows differ in length: number 6 gets seven, number 7 gets
    // one again.
    for (int i = 0; i <= number % 7; ++i) message.content += "How is the wheat today? ";
    // Stored before it is returned, so a caller that announces the message does so when the
    // database already has it.
    ChatDbUtil::InsertOrUpdateMessage(message);
    return message;
  }
  static void Store(int count) {
    // One transaction around the whole batch, so that 10,000 messages don't each need their own.
    SocialSdk::Db().Transaction([&] {
      for (int i = 1; i <= count; ++i) Message(i, kGranny, ChatConst::SingleChatType);
    });
  }
  static ChatField& Open(const std::string& source, int sessionType) {
    ChatField& field = *UI::Show<ChatDialog>({"Chat", source, sessionType})->chatPanel->chatField;
    return field;
  }
};

void ScrollingFiveHundredMessages(benchmark::State& state) {
  Talker talker;
  talker.Store(500);
  ChatField& chat = talker.Open(kGranny, ChatConst::SingleChatType);
  // 49 more pages after the chat has opened. The check that follows needs 500 rows in the list,
  // which is ten for each of fifty pages.
  for (int page = 1; page < 50; ++page) chat.PreLoadHistoryMessage();
  if (chat.chatList->Count() < 500) state.SkipWithError("messages are missing");
  int row = 0;
  // With 500 iterations each row is the target once, from the first to the last.
  for (auto _ : state) chat.chatList->ScrollTo(row++ % 500);
}
BENCHMARK(ScrollingFiveHundredMessages)->Iterations(500)->Unit(benchmark::kMillisecond);

void OpeningTenThousandMessages(benchmark::State& state) {
  Talker talker;
  talker.Store(10'000);
  ChatField& chat = talker.Open(kGranny, ChatConst::SingleChatType);
  // The chat is already open, so this times entering the conversation again, without the dialog's
  // own creation.
  for (auto _ : state) chat.Enter(kGranny, ChatConst::SingleChatType);
  if (chat.chatList->Count() == 0) state.SkipWithError("messages are missing");
}
BENCHMARK(OpeningTenThousandMessages)->Iterations(20)->Unit(benchmark::kMillisecond);

// From the stored messages to the list.
void ABurstOfAHundredWorldMessages(benchmark::State& state) {
  Talker talker;
  const std::string world = ClanHandler::GetLocalWorldGroup()->groupID;
  ChatField& chat = talker.Open(world, ChatConst::WorldChannelChatType);
  // Runs on across the bursts, because it becomes the message's ID and its place in the
  // conversation. Starting again at 1 would repeat stored messages, and the count at the end would
  // fall short.
  int number = 0;
  for (auto _ : state) {
    // Storing each message is timed along with announcing it. A single Update() then follows the
    // whole hundred.
    for (int i = 0; i < 100; ++i)
      SocialController::Instance().chatNotify.listener.onRecvNewMessage.Raise(
          talker.Message(++number, world, ChatConst::WorldChannelChatType));
    chat.Update();
  }
  if (chat.chatList->Count() < number) state.SkipWithError("messages are missing");
}
BENCHMARK(ABurstOfAHundredWorldMessages)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
