/*
 * Plays through the chat with friends, the world, the clan and a team, and compares what the panel
 * shows with what is stored locally and what the server knows. Messages from others are posted on
 * the server, while taps and typing drive the player's side; the last row and the list's data are
 * then read back. Later tests delay, lose or cut the line at a chosen moment and expect both sides
 * to agree again. Those that break the line call Tolerate on the critic beforehand. The moment at
 * which a fault is set or lifted is part of each case, so such steps can't change places.
 */
#include "game/config/language/LanguageHelper.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/teams/TeamPreviewDialog.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/ui/UIModule.h"
#include "server/Operator.h"
#include "server/social/Friendships.h"
#include "server/social/WorldChat.h"
#include "tests/game/guild/Clansman.h"

namespace game {
namespace {

// Granny can write to the player without further ado, while the tests befriend the baker first or
// keep the baker a stranger.
constexpr int kGranny = server::kSystemFriend, kBaker = kGranny + 1;

struct ChatTest : Clansman {
  // Posts all copies in one step on the server, so many messages can bear the same time. Tests of
  // paging rely on that.
  void Hear(int from, const std::string& text, int times = 1) {
    OnServer([&] {
      for (int i = 0; i < times; ++i) server::PostToUser(realm, from, ServerPlayer().id, text);
    });
  }
  // Changes the stored copy alone and tells nobody, so an open list doesn't learn of it from here.
  // The message must already be in the local log of single chats.
  static void MarkAsTakenBack(const MsgStruct& message) {
    auto stored = *ChatDbUtil::GetLocalChatLog(message.clientMsgID, ChatConst::SingleChatType);
    stored.status = ChatConst::MsgStatusRevoked;
    ChatDbUtil::UpdateLocalChatLog(stored);
  }
  // Searches the data behind the list and not the drawn rows, so a message scrolled out of sight
  // counts too.
  bool Lists(std::string_view content) {
    return std::ranges::any_of(Messages().Data(),
                               [&](const auto& item) { return item.message.content == content; });
  }
};

TEST_F(ChatTest, AFriendIsAnsweredAndQuotedAndAMessageRevoked) {
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_TRUE(person.Sees("world/emptyTip")) << "nobody has said anything";
  // The panel is closed first, so the message that follows stays unread until the chat is opened
  // again.
  ASSERT_TRUE(Taps({"SocializePanel/closeBtn"}));
  Hear(kGranny, "Tea at <b>five</b>? Bring some of that bread of yours, dear, and a warm coat.");
  EXPECT_GT(GameManager::GuildModule().Unread().FriendCount, 0);
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_EQ(GameManager::GuildModule().Unread().FriendCount, 0);

  TapLast(&ChatContentItem::body);
  Album::Add("chat-menu");
  // The back key closes one layer at a time: first the menu, while the panel beneath stays.
  person.PressBack();
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("ChatMsgBubble"));
  ASSERT_TRUE(person.Sees("SocializePanel")) << "the key was for the menu alone";
  TapLast(&ChatContentItem::body);
  ASSERT_TRUE(Taps({"ChatMsgBubble/quote"}));
  ASSERT_TRUE(Write("好的 gladly"));
  ASSERT_TRUE(Last().quoteElem);
  EXPECT_EQ(Last().quoteElem->quoteMessage->sendID, std::to_string(kGranny));

  ASSERT_TRUE(person.Type("chatInputField", "Half a"));
  person.PressBack();
  person.Wait(0.5);
  EXPECT_EQ(person.Read("chatInputField"), "Half a") << "the key only ended the typing";

  // The field still holds "Half a" from before the back key, so typing " word" sends "Half a
  // word".
  ASSERT_TRUE(Write(" word"));
  EXPECT_EQ(Last().content, "Half a word");
  ASSERT_TRUE(Write("oops"));
  ASSERT_EQ(Last().content, "oops");
  TapLast(&ChatContentItem::body);
  ASSERT_TRUE(Taps({"ChatMsgBubble/revoke"}));
  EXPECT_FALSE(Lists("oops"));
  Album::Add("chat-friend");
}

TEST_F(ChatTest, AQuotedMessageThatHasJustComeStaysInSight) {
  // Enough rows to fill the list, so that the newest can be pushed out of sight.
  Hear(kGranny, "Tea?", 12);
  ASSERT_TRUE(Taps({"chatBtn"}));
  // Comes while the chat is open, so the list has to take in a new row before the quote is begun.
  Hear(kGranny, "With cake!");
  person.Wait(1);
  TapLast(&ChatContentItem::body);
  ASSERT_TRUE(Taps({"ChatMsgBubble/quote"}));
  const Object* newest = Messages().Row(Messages().Count() - 1);
  ASSERT_TRUE(newest);
  // The row's y must not be less than that of the list: with the list at 200, a row at 180 would
  // stick out by 20.
  EXPECT_GE(Box::Of(newest)->OnScreen().y, Messages().GetBox().OnScreen().y);
}

// The 4 makes the player a beginner, for whom the world chat is still locked.
struct BeginnersChatTest : Clansman {
  BeginnersChatTest() : Clansman(4) {}
};

TEST_F(BeginnersChatTest, TellsAtWhichLevelTheWorldIsHeard) {
  // With nothing left unread the chat button opens the world's page, so its text can be read
  // without a tap on a tab.
  GameManager::SocialRecordModule().PanelNotifyInfoAllRead();
  ASSERT_TRUE(Taps({"chatBtn"}));
  // Asked of the game's own rules, so the test holds when the level is changed there.
  const int level = GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::WorldChat);
  EXPECT_EQ(person.Read("SocializePanel/world/emptyText"),
            LanguageHelper::Format("world_chat_lock_tip", level).Str());
}

TEST_F(ChatTest, ConversationsStayApartAndTheColumnFollowsADeletion) {
  OnServer([&] { server::Befriend(realm, kBaker, ServerPlayer().id); });
  Hear(kBaker, "Buns!");
  // These must fill at least two pages, or the second count below couldn't be reached.
  Hear(kGranny, "Tea?", 25);
  ASSERT_TRUE(Taps({"chatBtn"}));
  EXPECT_EQ(Messages().Count(), ChatField::OnePageMsgCount);
  // Stands for the player's pull at the top of the list, which fetches the next older page.
  // Messages of the same time must be neither skipped nor repeated at the border between pages.
  Messages().onPullReleased.Raise(1);
  EXPECT_EQ(Messages().Count(), 2 * ChatField::OnePageMsgCount) << "though all were sent in one instant";
  EXPECT_FALSE(Lists("Buns!"));
  EXPECT_TRUE(person.Sees("conversations/1/unread/redCount"));

  // Held and not tapped: a tap would choose the conversation, while holding opens its menu.
  ASSERT_TRUE(person.Hold("conversations/0/cell", 0.8));
  ASSERT_TRUE(Taps({"ConversationItemBubble/deleteBtn", "CommonMsgDialog/positiveBtn"}));
  // The baker's talk moves up when Granny's is deleted, and the list must show it without another
  // tap.
  EXPECT_TRUE(Lists("Buns!"));
  EXPECT_FALSE(Lists("Tea?"));
}

TEST_F(ChatTest, ATalkWithAFriendIsBegunByATap) {
  OnServer([&] { server::Befriend(realm, kBaker, ServerPlayer().id); });
  // Nobody has written yet, so the talk exists only as a friend in the column until the player
  // sends something.
  ASSERT_TRUE(Taps({"chatBtn", "friendsTab", "conversations/1/cell"}));
  Album::Add("chat-begin");
  ASSERT_TRUE(Write("Any buns left?"));
  EXPECT_EQ(Last().status, ChatConst::MsgStatusSendSuccess);
}

TEST_F(ChatTest, TheWorldIsTranslatedAndABanKeepsThePlayerSilent) {
  OnServer([&] { server::PostToGroup(realm, kBaker, server::WorldChannel(), "快进来，孩子，水正烧着呢。"); });
  const auto namesBaker = [] {
    return GameManager::FriendsDataManager().GetNameByFriendId(std::to_string(kBaker)).has_value();
  };
  // Makes sure that the name is unknown at first, so that finding it later is due to opening the
  // chat.
  EXPECT_FALSE(namesBaker());
  ASSERT_TRUE(Taps({"chatBtn", "worldTab"}));
  EXPECT_TRUE(namesBaker()) << "a stranger in the history is asked for";
  TapLast(&ChatContentItem::body);
  ASSERT_TRUE(Taps({"ChatMsgBubble/translate"}));
  EXPECT_EQ(Messages().Row(Messages().Count() - 1)->Get<ChatContentChat>()->translateText->text.Str(),
            "Come in, dear, the kettle is on.");
  Album::Add("chat-world");

  // The first command has the right form but names nobody, the second lacks the form. Each gets
  // its own answer.
  EXPECT_EQ(server::Obey(test.server, "ban 999999 10"), "There is no such player.");
  EXPECT_EQ(server::Obey(test.server, "ban them"), "I know only: ban PLAYER MINUTES, signout PLAYER");
  OnServer([&] { server::Obey(test.server, fmt::format("ban {} 10", ServerPlayer().id)); });
  ASSERT_TRUE(Write("Hello"));
  EXPECT_FALSE(Lists("Hello"));
  OnServer([&] { server::Obey(test.server, fmt::format("ban {} 0", ServerPlayer().id)); });
  // A tap on the button alone is enough: the refused "Hello" stayed in the field and goes out once
  // a ban of 0 minutes has lifted the first one.
  ASSERT_TRUE(Taps({"sendButton"}));
  EXPECT_EQ(Last().content, "Hello");
  EXPECT_EQ(Last().status, ChatConst::MsgStatusSendSuccess);
}

TEST_F(ChatTest, AMentionComesFromTheListAndGoesWithOneBackspace) {
  ASSERT_TRUE(Taps({"chatBtn", "worldTab"}));
  // The world's history is empty here, so there is nobody to offer and no list may open.
  ASSERT_TRUE(person.Type("world/chatInputField", "@"));
  person.Wait(0.3);
  EXPECT_FALSE(person.Sees("world/dropDown")) << "nobody knows who is there";
  JoinClan();
  SocializePanel::Open(SocialPanelTabType::ClanPage);
  person.Wait(0.5);
  ChatInput& input = *person.Find("chatInput")->Get<ChatInput>();
  ASSERT_TRUE(person.Type("chatInputField", "Hi @"));
  person.Wait(0.5);
  Album::Add("chat-mention");
  ASSERT_TRUE(Taps({"dropDown/options/1/cell"}));
  EXPECT_EQ(input.Composed().atElem.value().atUserList.size(), 1u);

  // One press takes away the whole mention and not just its last letter, which leaves "Hi " in the
  // field and no mention in what would be sent.
  Run::Get<Input>().Push(InputEvent::Press(Key::Backspace, true));
  person.Wait(0.1);
  EXPECT_EQ(input.chatInputField->text, "Hi ");
  EXPECT_FALSE(input.Composed().atElem);

  Run::Get<Input>().Push(InputEvent::Press(Key::Enter, true));
  person.Wait(0.5);
  // The blank left behind by the mention is cut off on sending: "Hi " arrives as "Hi".
  EXPECT_EQ(Last().content, "Hi");
  person.PressBack();
  person.Wait(0.2);
  EXPECT_FALSE(person.Sees("SocializePanel"));
}

TEST_F(ChatTest, WhatIsBeingWrittenOutlastsALostLine) {
  JoinClan();
  OnServer([&] {
    server::Group team = server::NewGroup(realm, GroupType::Team);
    // The baker owns the team, so that it has a leader before the player is let in.
    server::AddMember(realm, team, kBaker, GroupRoleType::GroupOwner);
    server::Admit(realm, team, ServerPlayer().id);
  });
  // The same walk is made for three fields that belong to different windows. Each comes with the
  // function that opens its window.
  const struct {
    std::string_view field;
    std::function<void()> open;
  } places[] = {
      {"clan/chatInputField", [] { SocializePanel::Open(SocialPanelTabType::ClanPage); }},
      {"TeamPreviewDialog/chatInputField", [] { UI::Show<TeamPreviewDialog>(); }},
      {"MessageBoardDialog/chatInputField", MessageBoardDialog::ShowDialog},
  };
  test.critic.Tolerate("");
  for (const auto& place : places) {
    SCOPED_TRACE(place.field);
    place.open();
    person.Wait(0.6);
    ASSERT_TRUE(person.Type(place.field, "Half a word"));
    test.web.Cut();
    ASSERT_TRUE(person.WaitFor("ReConnectDialog/confirmButton"));
    ASSERT_TRUE(Taps({"ReConnectDialog/confirmButton"}));
    person.Wait(5);
    EXPECT_EQ(person.Read(place.field), "Half a word");
    // The first round closes everything, opens the window again and looks for the draft. The
    // second has an empty function: it closes everything and stops, so that the next place starts
    // from a bare screen.
    for (const auto& then : {place.open, std::function<void()>()}) {
      GameManager::UIModule().CloseAllDialogs();
      // The places include both dialogs and a panel of the main screen, so closing the dialogs
      // alone wouldn't be enough.
      Run::Get<TheUI>().CloseAllUI();
      person.Wait(0.6);
      if (!then) break;
      then();
      person.Wait(0.6);
      EXPECT_EQ(person.Read(place.field), "Half a word") << "nor does a closed window take it";
    }
  }
}

TEST_F(ChatTest, AnOpenChatShowsWhatCameDuringALostLine) {
  Hear(kGranny, "Are you there?");
  ASSERT_TRUE(Taps({"chatBtn"}));
  test.critic.Tolerate("");
  test.web.Cut();
  Hear(kGranny, "Hello?", 2);
  ASSERT_TRUE(person.WaitFor("ReConnectDialog/confirmButton"));
  // Sent while the player is still being asked to reconnect, so it too has to be fetched later.
  // With one message before and two during the cut, that makes 4.
  Hear(kGranny, "Well, good night.");
  ASSERT_TRUE(Taps({"ReConnectDialog/confirmButton"}));
  person.Wait(3);
  ASSERT_TRUE(person.Sees("chatList"));
  EXPECT_EQ(Messages().Count(), 4);
  EXPECT_EQ(Last().content, "Well, good night.");
}

TEST_F(ChatTest, AMessageStaysInSightAndCanBeSentAgainWhicheverLineBreaks) {
  // Lifts the faults and then closes the social connection from the server's side, while the other
  // line stays up.
  const auto breakSocialLine = [&] {
    test.web.faults = {};
    OnServer([&] { ServerPlayer().social->Close(0); });
  };
  const auto breakBoth = [&] {
    test.web.Cut();
    test.web.faults = {};
  };
  // The function "before" runs ahead of sending and "after" once the message is on its way; an
  // empty one is skipped.
  const struct {
    const char* name;
    std::function<void()> before, after;  // the player taps on "send"
  } cases[] = {{"sent, then the social line breaks", {}, breakSocialLine},
               {"sent, then both lines break", {}, breakBoth},
               {"written into a broken line", breakSocialLine, {}}};
  test.critic.Tolerate("");
  ASSERT_TRUE(Taps({"chatBtn"}));
  const auto row = [&] { return Messages().Row(Messages().Count() - 1)->Get<ChatContentChat>(); };
  int written = 0;
  for (const auto& [name, before, after] : cases) {
    SCOPED_TRACE(name);
    // The message gets no answer, so it stays in the state of being sent until the line breaks.
    // Set anew for each case, since breaking the line clears it.
    test.web.faults.deaf = true;
    if (before) before();
    ASSERT_TRUE(Write(fmt::format("Tea {}?", ++written)));
    // The row is there at once, without waiting for the server, and the player can see what
    // becomes of it.
    EXPECT_EQ(Messages().Count(), written);
    EXPECT_EQ(row()->msgContentText->text.Str(), fmt::format("Tea {}?", written));
    // Only in these cases is the line still whole after the tap, so only here must the row say
    // that it is being sent.
    if (after) {
      EXPECT_EQ(row()->timeText->text.Str(), LanguageHelper::Text("chat_sending").Str());
      after();
    }
    if (person.WaitFor("ReConnectDialog/confirmButton", 1)) Taps({"ReConnectDialog/confirmButton"});
    person.Wait(6);
    EXPECT_EQ(row()->timeText->text.Str(), LanguageHelper::Text("chat_send_failed").Str());
    Album::Add("chat-failed");
    TapLast(&ChatContentItem::resendBtn);
    EXPECT_EQ(Last().status, ChatConst::MsgStatusSendSuccess);
    EXPECT_FALSE(row()->resendBtn->object->Active());
    // Sending again uses the row that failed. After the third case there are 3 rows; a fourth
    // would mean that a copy was added.
    EXPECT_EQ(Messages().Count(), written);
  }
}

TEST_F(ChatTest, AMessageIsGoneThoughNobodyHeardThatItWasTakenBack) {
  Hear(kGranny, "Tea?");
  ASSERT_TRUE(Taps({"chatBtn"}));
  ASSERT_TRUE(Write("oops"));
  test.critic.Tolerate("");
  TapLast(&ChatContentItem::body);
  // Set just before the message is taken back and lifted right after, so word of it is lost while
  // everything before and later gets through.
  test.web.faults.lose = INT_MAX;
  ASSERT_TRUE(Taps({"ChatMsgBubble/revoke"}));
  test.web.faults = {};
  // A new connection makes the game catch up, and that is where it has to find out that the
  // message is gone.
  OnServer([&] { ServerPlayer().social->Close(0); });
  person.Wait(6);
  EXPECT_FALSE(Lists("oops"));
}

TEST_F(ChatTest, AnOlderListOfConversationsUndoesNothing) {
  Hear(kGranny, "Tea?");
  test.critic.Tolerate("");
  const auto isConnected = [&] { return ServerPlayer().social != nullptr; };
  ServerPlayer().social->Close(0);
  ASSERT_TRUE(test.PlayUntil([&] { return !isConnected(); }));
  // Set between the break and the new connection, so the list of conversations fetched on return
  // is late and already old when it comes.
  test.web.faults.delay = 1;
  ASSERT_TRUE(test.PlayUntil(isConnected));
  const std::string talk = SingleConversationId(kGranny, ServerPlayer().id);
  SocialController::Instance().convHandler.MarkConversationPinned(talk);
  // Looks once a second, because the old list could undo the pin for a while before something
  // newer puts it right.
  for (int second = 0; second < 6; ++second) {
    person.Wait(1);
    EXPECT_TRUE(ConversationDBUtil::GetLocalConversation(talk).value().isPinned);
  }
  EXPECT_EQ(Differences(), "");
}

TEST_F(ChatTest, WhatIsDoneInATunnelIsDoneWhenTheLineIsBack) {
  // One friend for each thing done without a line: pinning, muting, deleting and marking as read.
  constexpr int kFriends[] = {kGranny, kBaker, kBaker + 1, kBaker + 2};
  std::vector<std::string> talks;
  for (const int id : kFriends) {
    OnServer([&] { server::Befriend(realm, id, ServerPlayer().id); });
    Hear(id, "Tea?");
    talks.push_back(SingleConversationId(id, ServerPlayer().id));
  }
  test.critic.Tolerate("");
  // Unlike a cut, this keeps the line down until Start, so the player has to go on without it.
  test.web.Stop();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog/closeButton"));
  ASSERT_TRUE(Taps({"ReConnectDialog/closeButton", "chatBtn", "friendsTab"}));
  ConversationHandler& handler = SocialController::Instance().convHandler;
  handler.MarkConversationPinned(talks[0]);
  handler.MarkConversationRecvMsgOpt(talks[1], ChatConst::ReceiveNotNotifyMessage);
  handler.DeleteConversation(talks[2]);
  handler.MarkConversationRead(talks[3]);
  person.Wait(1);
  for (const char* text : {"With pleasure.", "At five?"}) {
    ASSERT_TRUE(Write(text));
    EXPECT_EQ(Last().status, ChatConst::MsgStatusSendFailed);
    test.clock.Step(150);
  }
  // One line of text for each conversation, in a set, so their order doesn't matter. A deleted
  // talk that came back would be one line too many.
  const auto seen = [] {
    std::set<std::string> all;
    for (const LocalConv& talk : ConversationDBUtil::GetAllLocalConversationList())
      all.insert(fmt::format("{}: unread {}, option {}, pinned {}", talk.conversationID, talk.unreadCount,
                             talk.recvMsgOpt, talk.isPinned));
    return all;
  };
  const std::set<std::string> before = seen();

  test.web.Start();
  person.Wait(15);
  EXPECT_EQ(Differences(), "");
  // What the player did while offline outweighs what the server remembered: its older list must
  // not undo any of the four changes.
  EXPECT_EQ(seen(), before);
  for (int left = 2; left > 0; --left) {
    // Finds the first message that still counts as failed. Once sent it no longer does, so the
    // second round finds the other one and the order of writing is kept.
    const auto failed = std::ranges::find(Messages().Data(), ChatConst::MsgStatusSendFailed,
                                          [](const auto& row) { return row.message.status; });
    ASSERT_NE(failed, Messages().Data().end());
    // Hands over a copy, since the row it was found in may change while the message is sent.
    SocialController::Instance().chatHandler.Resend(MsgStruct(failed->message));
    person.Wait(1);
  }
  EXPECT_EQ(Last().content, "At five?");
  EXPECT_EQ(Last().status, ChatConst::MsgStatusSendSuccess);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ChatTest, WhatIsStillOnItsWayIsUnreadWhenTheRestWasRead) {
  Hear(kGranny, "Tea?");
  const std::string talk = SingleConversationId(kGranny, ServerPlayer().id);
  test.web.faults.delay = 3;
  Hear(kGranny, "With cake!");
  // Half of the delay of 3, so the second message has left the server but hasn't reached the
  // player.
  person.Wait(1.5);
  SocialController::Instance().convHandler.MarkConversationRead(talk);
  person.Wait(8);
  // Marking as read may reach only as far as what the player has received. Zero would mean that a
  // message was lost from sight unread.
  EXPECT_EQ(ConversationDBUtil::GetLocalConversation(talk).value().unreadCount, 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(ChatTest, WhatIsStillOnItsWayIsUnreadWhenThePlayerHasWrittenMeanwhile) {
  Hear(kGranny, "Tea?");
  ASSERT_TRUE(Taps({"chatBtn"}));
  test.web.faults.delay = 8;
  Hear(kGranny, "With cake!");
  person.Wait(1.5);
  ASSERT_TRUE(Write("Gladly."));
  ASSERT_TRUE(Taps({"SocializePanel/closeBtn"}));
  // Covers the delay of 8 twice over, for the player's message on its way out and the answer on
  // its way back.
  person.Wait(18);
  const std::string talk = SingleConversationId(kGranny, ServerPlayer().id);
  EXPECT_EQ(ConversationDBUtil::GetLocalConversation(talk).value().unreadCount, 2) << "and her answer";
  EXPECT_EQ(Differences(), "");
}

TEST_F(ChatTest, WhatWasMissedComesBeforeWhatIsOlder) {
  Hear(kGranny, "old", 3);
  test.critic.Tolerate("");
  test.web.Cut();
  // More than a page, so the gap between the old messages and the newest can't be closed by one
  // fetch.
  Hear(kGranny, "missed", 70);
  ASSERT_TRUE(person.WaitFor("ReConnectDialog/confirmButton"));
  ASSERT_TRUE(Taps({"ReConnectDialog/confirmButton"}));
  person.Wait(3);
  ASSERT_TRUE(Taps({"chatBtn"}));
  while (Messages().Count() < 73) {
    const int before = Messages().Count();
    Messages().onPullReleased.Raise(1);
    person.Wait(0.5);
    // Each pull has to bring something; without this check a list that stopped growing would keep
    // the loop going forever.
    ASSERT_GT(Messages().Count(), before);
    // The numbers must follow one another without a gap or a repetition. If the old message 3 were
    // followed directly by 54, the missed ones between them would be hidden.
    for (size_t i = 1; i < Messages().Data().size(); ++i)
      ASSERT_EQ(Messages().Data()[i].message.convSeq, Messages().Data()[i - 1].message.convSeq + 1);
  }
}

TEST_F(ChatTest, WhatWasTakenBackIsQuotedNoMore) {
  Hear(kGranny, "My secret recipe");
  ASSERT_TRUE(Taps({"chatBtn"}));
  TapLast(&ChatContentItem::body);
  ASSERT_TRUE(Taps({"ChatMsgBubble/quote"}));
  ASSERT_TRUE(Write("Thank you!"));
  const auto quote = [&] {
    return Messages().Row(Messages().Count() - 1)->Get<ChatContentChat>()->quoteText->object->Active();
  };
  EXPECT_TRUE(quote());
  MarkAsTakenBack(*Last().quoteElem->quoteMessage);
  // Names just the kind of chat and the sender, not the message. The open list has to look up in
  // the store which quotes still hold.
  MsgStruct notice;
  notice.sessionType = ChatConst::SingleChatType;
  notice.sendID = std::to_string(kGranny);
  SocialController::Instance().chatNotify.listener.onRevokeMessage.Raise(notice);
  person.Wait(0.3);
  EXPECT_FALSE(quote());
}

TEST_F(ChatTest, ADraftQuotesNothingThatWasTakenBackMeanwhile) {
  Hear(kGranny, "My secret recipe");
  ASSERT_TRUE(Taps({"chatBtn"}));
  TapLast(&ChatContentItem::body);
  ASSERT_TRUE(Taps({"ChatMsgBubble/quote"}));
  ASSERT_TRUE(person.Type("chatInputField", "How much"));
  // Copied now, because further messages arrive below and the last row will then be another one.
  const MsgStruct secret = Last();
  // The first round shows that closing the chat keeps the quote in the draft. In the second the
  // quoted message has been taken back, so the quote goes while the typed words stay.
  for (const bool isQuoted : {true, false}) {
    ASSERT_TRUE(Taps({"SocializePanel/closeBtn"}));
    if (!isQuoted) MarkAsTakenBack(secret);
    Hear(kGranny, "Well?");
    ASSERT_TRUE(Taps({"chatBtn"}));
    EXPECT_EQ(person.Read("chatInputField"), "How much");
    EXPECT_EQ(bool(person.Sees("cancelQuote")), isQuoted);
  }
}

}  // namespace
}  // namespace game
