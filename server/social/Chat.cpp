/*
 * Numbers, keeps and hands out the messages of private, group and world conversations. A player's
 * message goes from Send to Deliver, which checks the right to speak in EnterTalk or EnterGroup,
 * the content in TakeContent and the quote in Checked, and ends in Post. PostToUser and
 * PostToGroup go to Post without these checks. Stored are the messages by conversation and number,
 * the Index from a message's id to its place, and each player's Seats; whatever adds or removes
 * messages has to keep the Index in step.
 */
#include "server/social/Chat.h"

#include "engine/core/Clock.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "server/Allowance.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/neighbours/Habits.h"
#include "server/social/Friendships.h"
#include "server/social/Manners.h"
#include "server/social/Quotes.h"

namespace server {
namespace {

using game::ChatConst;
using game::Constant;
using game::Milliseconds;

constexpr int kLongestMessage = 1000;    // characters that a player types
constexpr int kLargestContent = 16'000;  // bytes of any content: a quote carries what it quotes
constexpr int kLongestId = 64, kLongestPull = 100, kMostRanges = 500;
constexpr int kMessagesKept = 5000;  // the latest messages of each conversation
constexpr const char *kNeighbourAnswers = "neighbour answers", *kPrivate = "si_";
constexpr int kTypingTime = 6;

// `read` is a time, while `deleted` and `hidden` are message numbers. The defaults are those of
// somebody who has read nothing and deleted nothing.
struct Seat {
  int option = 0;
  bool isPinned = false;
  Milliseconds read = 0;  // the time of the last message that was
  int64_t deleted = 0;    // messages up to that number are gone for them
  bool isListed = true;
  int64_t hidden = 0;  // of those up to that number they read only what asks for help
  FIELDS(option, isPinned, read, deleted, isListed, hidden)
};
// The world has such a row for each player, by the ids of their conversations.
struct Seats {
  std::map<std::string, Seat> all;
  FIELDS(all)
};
// Where a message is, by its id.
struct Posted {
  std::string conversation;
  int64_t seq = 0;
  FIELDS(conversation, seq)
};

// A conversation, as one of those in it sees it.
struct Talk {
  std::string id;
  int type = 0;
  int other = 0;  // a player, or a group
};

Talk TalkWith(int self, int other) {
  return {game::SingleConversationId(self, other), ChatConst::SingleChatType, other};
}

Talk TalkOf(const Group& group) {
  const int type = game::SessionTypeOf(group.type);
  return {game::GroupConversationId(type, std::to_string(group.id)), type, group.id};
}

// Nothing unless the player is in it.
std::optional<Talk> FindTalk(Player& player, const std::string& id) {
  // The last underscore must lie behind the three characters of the prefix, or mark - 3 would wrap
  // around. Of si_12_34, player 34 gets first 12 and last 34, so the other one is 12.
  const size_t mark = id.rfind('_');
  if (mark == id.npos || mark < 3) return {};
  const int first = PlayerId(id.substr(3, mark - 3)), last = PlayerId(id.substr(mark + 1));
  std::optional<Talk> talk;
  if (id.starts_with(kPrivate)) {
    const int other = first == player.id ? last : first;
    if (other != player.id && FindPerson(player.realm, other)) talk = TalkWith(player.id, other);
  } else if (const std::optional<Group> group = FindGroup(player.realm, last);
             group && group->Has(player.id)) {
    talk = TalkOf(*group);
  }
  // The id is built anew and compared, as its parts alone don't prove that the player is in it:
  // player 56, asking for si_12_34, gets as far as the talk of 56 with 12, which has another id. A
  // group's number behind a wrong prefix ends here too.
  return talk && talk->id == id ? talk : std::nullopt;
}

Talk GetTalk(Player& player, const std::string& id) {
  const std::optional<Talk> talk = FindTalk(player, id);
  Require(talk.has_value(), "no conversation of yours");
  return *talk;
}

auto Messages(Realm& realm, const std::string& conversation) {
  return realm.World().RowsOf<sdk::MsgData>(conversation);
}
auto Index(Realm& realm) { return realm.World().RowsOf<Posted, std::string>(); }

Seats SeatsOf(Realm& realm, int id) { return realm.World().RowsOf<Seats>().Find(id).value_or(Seats()); }

// Neighbours have no seats. For others the row is changed in a copy and put back whole, so
// `change` must not edit the same row itself: that would be overwritten. A conversation that isn't
// there yet gets a seat with the defaults.
template <class Change>
void EditSeat(Realm& realm, int id, const std::string& conversation, Change change) {
  if (FindNeighbour(id)) return;
  Seats seats = SeatsOf(realm, id);
  change(seats.all[conversation]);
  realm.World().RowsOf<Seats>().Put(id, seats);
}

Milliseconds LatestTime(Realm& realm, const std::string& conversation, int64_t upTo = Stretch().to) {
  const auto latest = Messages(realm, conversation).Read({.to = upTo, .limit = 1, .backwards = true});
  return latest.empty() ? 0 : latest.front().second.sendtime();
}

sdk::Conversation Describe(Player& player, const Talk& talk, const Seat& seat) {
  sdk::Conversation told;
  told.set_owneruserid(std::to_string(player.id));
  told.set_conversationid(talk.id);
  told.set_conversationtype(talk.type);
  *(talk.type == ChatConst::SingleChatType ? told.mutable_userid() : told.mutable_groupid()) =
      std::to_string(talk.other);
  told.set_recvmsgopt(seat.option);
  told.set_ispinned(seat.isPinned);
  told.set_lastreadseqts(seat.read);
  // The numbers that the player can fetch: with 7 deleted and 10 the last, 8 to 10. If all are
  // deleted, the first is one above the last.
  told.set_minseq(seat.deleted + 1);
  told.set_maxseq(Messages(player.realm, talk.id).Last());
  return told;
}

// --- Posting ---

// Numbers the message, keeps it, and gives it to all in the conversation: its sender too.
void Post(Realm& realm, int from, const Talk& talk, const std::vector<int>& audience, sdk::MsgData& message) {
  auto messages = Messages(realm, talk.id);
  const int64_t seq = messages.Last() + 1;
  // Pages are cut by time, so no two have the same.
  const auto now = static_cast<Milliseconds>(engine::Run::Get<engine::Clock>().Utc() * 1000);
  // A second message within the same millisecond, or after the clock was set back, gets the latest
  // time plus 1: 5000 twice becomes 5000 and 5001.
  const Milliseconds time = std::max(now, LatestTime(realm, talk.id) + 1);
  message.set_servermsgid(fmt::format("{}-{}", talk.id, seq));
  // What the server posts has no id from a game, so it takes the server's. This must come before
  // the Index gets its row below.
  if (message.clientmsgid().empty()) message.set_clientmsgid(message.servermsgid());
  message.set_sendid(std::to_string(from));
  message.set_recvid(std::to_string(talk.other));
  if (talk.type != ChatConst::SingleChatType) message.set_groupid(message.recvid());
  message.set_sessiontype(talk.type);
  message.set_msgfrom(message.contenttype() >= Constant::NotifyBegin ? ChatConst::SysMsgType
                                                                     : ChatConst::UserMsgType);
  message.set_status(ChatConst::MsgStatusSendSuccess);
  message.set_createtime(time);
  message.set_sendtime(time);
  message.set_convid(talk.id);
  message.set_convseq(seq);

  messages.Put(seq, message);
  Index(realm).Put(message.clientmsgid(), {talk.id, seq});
  // Each post drops at most one message: number 5001 drops 1. Its row in the Index goes with it,
  // or a message sent again would lead Deliver to a place that is empty.
  if (const std::optional<sdk::MsgData> oldest = messages.Find(seq - kMessagesKept)) {
    Index(realm).Erase(oldest->clientmsgid());
    messages.Erase(seq - kMessagesKept);
  }
  if (talk.type == ChatConst::SingleChatType)
    for (const int id : audience) EditSeat(realm, id, talk.id, [](Seat& seat) { seat.isListed = true; });
  for (const int id : audience) {
    NotePresence(realm, from, id, Now());
    Tell(realm, id, "im.msg.receive", message);
  }
}

sdk::MsgData Message(const std::string& content, int type) {
  return sdk::MsgData({.contenttype = type, .content = content});
}

std::vector<int> AudienceOf(Realm& realm, const Group& group) {
  return group.type == game::GroupType::WorldChannel ? Connected(realm) : group.MemberIds();
}

// --- Sending ---

engine::JsonValue ReadObject(const std::string& content) {
  engine::JsonValue json;
  Require(engine::FromJson(content, json).empty() && json.IsObject(), "the content is no JSON object");
  return json;
}

// What a message is to say, with a true quote.
std::string Checked(Realm& realm, const Talk& talk, int type, const std::string& content) {
  const bool mayQuote = type == sdk::Quote || type == sdk::AtText;
  if (!mayQuote) return content;
  // The original is looked up by the id in the quote. If it is gone or belongs to another
  // conversation, WithQuote gets nothing, just as when an original is revoked.
  const std::optional<Posted> quoted = Index(realm).Find(QuotedId(type, content));
  const bool isFromHere = quoted && quoted->conversation == talk.id;
  return WithQuote(content, isFromHere ? Messages(realm, talk.id).Find(quoted->seq) : std::nullopt);
}

// Empties a message: players who fetch it later get its number and nothing else.
void TakeBack(sdk::MsgData& message) {
  // The id, sender, number and time stay, so the Index and the numbering hold. The type becomes
  // plain text, as empty content is neither a card nor JSON.
  message.clear_content();
  message.set_contenttype(sdk::Text);
  message.set_status(ChatConst::MsgStatusRevoked);
  (*message.mutable_options())[ChatConst::IsConversationUpdate] = false;
}

// For goods that a new member may give as well.
bool AsksForHelp(const sdk::MsgData& message) {
  ws::CustomMsg card;
  return message.contenttype() == sdk::Custom && card.ParseFromString(message.content()) &&
         card.helpinitiate().expiretime() > Now();
}

void Revoke(Player& player, const Talk& talk, int64_t seq) {
  auto messages = Messages(player.realm, talk.id);
  // Number 0 stands for a message that wasn't found. It is refused below, like those of others,
  // the server's own and those already taken back.
  std::optional<sdk::MsgData> message = messages.Find(seq);
  Require(message && message->sendid() == std::to_string(player.id) &&
              message->msgfrom() == ChatConst::UserMsgType &&
              message->status() != ChatConst::MsgStatusRevoked,
          "no message of yours");
  TakeBack(*message);
  messages.Put(seq, *message);

  // A message can only be quoted after it was posted, so reading from the next number on is
  // enough. TakeBack has kept the client's id that is compared here.
  for (auto& [later, quoting] : messages.Read({.from = seq + 1})) {
    if (QuotedId(quoting.contenttype(), quoting.content()) != message->clientmsgid()) continue;
    quoting.set_content(WithQuote(quoting.content(), {}));
    messages.Put(later, quoting);
  }
}

// Refuses what no player may send, and does what a revoke says.
void TakeContent(Player& player, const Talk& talk, const std::string& content, int type) {
  Require(std::ssize(content) <= kLargestContent, "the message is too long");
  switch (type) {
    case sdk::Text:
      return RequireText(content, 1, kLongestMessage, true);
    // Only the typed text is held to kLongestMessage. A quote beside it counts just towards the
    // bytes above.
    case sdk::AtText:
    case sdk::Quote:
      return RequireText(ReadObject(content)["Text"].Text(), 1, kLongestMessage, true);
    case sdk::Card:
      return Require(ReadObject(content)["Details"].IsText(), "the card has no details");
    case sdk::Custom: {
      ws::CustomMsg custom;
      return Require(custom.ParseFromString(content) && !custom.has_helpinitiate(),
                     "the server posts those cards");
    }
    // Here the content is the message's id, in RevokeV3 a JSON object with its number. Either way
    // Deliver then posts the revoke as a message of its own, and so all in the conversation hear
    // of it.
    case sdk::Revoke: {
      const std::optional<Posted> target = Index(player.realm).Find(content);
      return Revoke(player, talk, target && target->conversation == talk.id ? target->seq : 0);
    }
    case Constant::RevokeV3:
      return Revoke(player, talk, ReadObject(content)[Constant::ContentKeyConvSeq].Int());
  }
  Require(false, "no player sends that kind of message");
}

void RequireVoice(Player& player, const Group& group) {
  Require(group.Has(player.id), "no member", Constant::Error_1004);
  // The owner can speak while all others are muted. Level and ban count only in the world channel,
  // so a banned player can still talk in other groups.
  Require(!group.isMuted || group.owner == player.id, "the group is muted", Constant::Error_1022);
  if (group.type != game::GroupType::WorldChannel) return;
  Require(HasPassed(player, Gate::WorldChatSend), "the level is too low", Constant::Error_1022);
  Require(player.Get<ChatBan>().until <= Now(), "banned", Constant::Error_1022);
}

// Where a message is heard.
struct Room {
  Talk talk;
  std::vector<int> audience;
};

Room EnterTalk(Player& player, const sdk::MsgData& request) {
  const int other = ReadPlayerId(player.realm, request.recvid());
  const Talk talk = TalkWith(player.id, other);
  const bool haveTalked = Messages(player.realm, talk.id).Last() > 0;
  Require(AreFriends(player.realm, player.id, other), "no friends",
          haveTalked ? Constant::Error_601 : Constant::Error_1009);
  // The answer comes six seconds later through NeighbourAnswers. A revoke gets none.
  if (FindNeighbour(other) && request.contenttype() != sdk::Revoke)
    SetDeadline(player, kNeighbourAnswers, other, Now() + kTypingTime);
  return {talk, {player.id, other}};
}

Room EnterGroup(Player& player, const sdk::MsgData& request) {
  const Group group = GetGroup(player.realm, request.groupid());
  RequireVoice(player, group);
  const Talk talk = TalkOf(group);
  Require(talk.type == request.sessiontype(), "the group is of another kind");
  return {talk, AudienceOf(player.realm, group)};
}

// A message sent again is answered from the store before friendship or mute are looked at, so it
// is neither posted twice nor refused after it has been heard. For a new one come the right to
// speak, the content and, last, Post: what is refused on the way is not posted.
void Deliver(Player& player, const sdk::MsgData& request, sdk::MsgDataResp& reply) {
  Realm& realm = player.realm;
  const std::string& id = request.clientmsgid();
  RequireText(id, 1, kLongestId);
  // Keeps the ids of different senders apart in the Index, which has one row for an id: 12-7 can
  // only be player 12's.
  Require(id.starts_with(fmt::format("{}-", player.id)), "the id of a message begins with its sender's");
  // Sent again because the answer was lost.
  if (const std::optional<Posted> posted = Index(realm).Find(id))
    return player.PushSocial("im.msg.receive",
                             Messages(realm, posted->conversation).Find(posted->seq).value());

  const bool isPrivate = request.sessiontype() == ChatConst::SingleChatType;
  const auto [talk, audience] = isPrivate ? EnterTalk(player, request) : EnterGroup(player, request);
  TakeContent(player, talk, request.content(), request.contenttype());
  constexpr int kLaterReaders = 0;
  if (realm.onTold) realm.onTold(realm, kLaterReaders);

  // Nothing else of the request is passed on.
  const int type = request.contenttype();
  sdk::MsgData message = Message(Checked(realm, talk, type, request.content()), type);
  message.set_clientmsgid(id);
  message.set_senderplatformid(request.senderplatformid());
  Post(realm, player.id, talk, audience, message);
  reply.set_servermsgid(message.servermsgid());
  reply.set_sendtime(message.sendtime());
  Did(player, {Verb::Chatted, talk.type});
}

// The game looks for the refusal in the reply's body.
void Send(Player& player, const sdk::MsgData& request, sdk::MsgDataResp& reply) {
  // Set before anything can be refused, so a refusal names its message too. The exception still
  // goes on to the caller once the reply has its code and text.
  reply.set_clientmsgid(request.clientmsgid());
  try {
    Deliver(player, request, reply);
  } catch (const Refusal& refusal) {
    reply.set_errcode(refusal.code);
    reply.set_errmsg(refusal.text);
    throw;
  }
}

// --- Reading ---

// Each that was asked for is in the reply, or the game would wait for it.
void Pull(Player& player, const sdk::PullMessageBySeqsReq& request, sdk::PullMessageBySeqsResp& reply) {
  Require(request.seqranges_size() <= kMostRanges, "too many at once");
  reply.set_order(request.order());
  Seats seats = SeatsOf(player.realm, player.id);
  for (const sdk::SeqRange& range : request.seqranges()) {
    const std::string& id = range.conversationid();
    // The entry is made before the check, so a conversation that isn't the player's comes back
    // empty and not missing.
    sdk::PullMsgs& pulled = (*reply.mutable_msgs())[id] = {};
    if (!FindTalk(player, id)) continue;
    // At most the newest 100 of a range: 1 to 250 becomes 151 to 250, and with 200 deleted 201 to
    // 250. msgstart tells the game where the reply begins.
    const int64_t first =
        std::max({range.begin(), range.end() - kLongestPull + 1, seats.all[id].deleted + 1});
    for (auto& [seq, message] : Messages(player.realm, id).Read({first, range.end()})) {
      // Empties only the copy in this reply; the stored message stays as it is for the other
      // members.
      if (seq <= seats.all[id].hidden && !AsksForHelp(message)) TakeBack(message);
      *pulled.add_msgs() = std::move(message);
    }
    pulled.set_msgstart(first);
    pulled.set_msgend(range.end());
  }
}

void GetNewest(Player& player, const sdk::ConversationBatchGetSeqReq& request,
               sdk::ConversationBatchGetSeqResp& reply) {
  Require(request.conversationidlist_size() <= kMostRanges, "too many at once");
  Seats seats = SeatsOf(player.realm, player.id);
  for (const std::string& id : request.conversationidlist())
    if (const std::optional<Talk> talk = FindTalk(player, id))
      *reply.add_conversationlist() = Describe(player, *talk, seats.all[id]);
}

void ChangeSeat(Player& player, const sdk::ConversationFieldUpdateReq& request) {
  const Talk talk = GetTalk(player, request.conversationid());
  EditSeat(player.realm, player.id, talk.id, [&](Seat& seat) {
    // Who only looks into a conversation that they have deleted doesn't bring it back.
    seat.isListed |= request.fieldtype() != ChatConst::FieldUnread;
    if (request.fieldtype() == ChatConst::FieldIsPinned) seat.isPinned = request.conversation().ispinned();
    if (request.fieldtype() == ChatConst::FieldRecvMsgOpt)
      seat.option = std::clamp(request.conversation().recvmsgopt(), 0, ChatConst::ReceiveNotNotifyMessage);
    // The mark doesn't go back: number 3 reported after 8 changes nothing, as message 3 has the
    // earlier time.
    if (request.fieldtype() == ChatConst::FieldUnread)
      seat.read = std::max(seat.read, LatestTime(player.realm, talk.id, request.lastreadseq()));
  });
}

void DeleteConversation(Player& player, const sdk::DelConversationReq& request) {
  const Talk talk = GetTalk(player, request.conversationid());
  // Replaces the whole seat, so pin and option go back to their defaults, while the messages stay
  // for the others. If 40 was the last, the next one, 41, is the first that this player gets.
  EditSeat(player.realm, player.id, talk.id, [&](Seat& seat) {
    seat = {.read = LatestTime(player.realm, talk.id),
            .deleted = Messages(player.realm, talk.id).Last(),
            .isListed = false};
  });
}

// --- Accounts that end ---

// Takes back what the deleted account has said in groups, and removes its conversations with single players.
void ForgetMessages(Player& gone, const std::vector<Player*>&) {
  Realm& realm = gone.realm;
  for (const auto& [conversation, seat] : SeatsOf(realm, gone.id).all) {
    auto messages = Messages(realm, conversation);
    // The ids of their messages met so far. A quote follows what it quotes, so one pass in the
    // order of the numbers finds both.
    std::set<std::string> own;
    for (auto& [seq, message] : messages.Read()) {
      if (message.sendid() == std::to_string(gone.id)) {
        own.insert(message.clientmsgid());
        TakeBack(message);
      } else if (own.contains(QuotedId(message.contenttype(), message.content()))) {
        message.set_content(WithQuote(message.content(), {}));
      } else {
        continue;
      }
      messages.Put(seq, message);
    }
    if (!conversation.starts_with(kPrivate)) continue;
    // The ids are read from the messages, so their rows in the Index have to go before the
    // messages do.
    for (const auto& [seq, message] : messages.Read()) Index(realm).Erase(message.clientmsgid());
    messages.Clear();
  }
  realm.World().RowsOf<Seats>().Erase(gone.id);
}

// --- Neighbours ---

void NeighbourAnswers(Player& player, int64_t id) { Speak(*FindNeighbour(int(id)), Occasion::Chat, player); }

// However many players are there to be talked to, the neighbours leave room for them.
bool MaySpeakUp(Realm& realm, int group) {
  // A type of its own gives these lines their own meter. It counts by group and not by player, so
  // all players' habits draw on the same allowance.
  struct Talkers : Meter<int> {};
  constexpr Allowance kLines{.atOnce = 3, .seconds = 300};
  return realm.Shared<Talkers>().Take(group, kLines);
}

void TalkToWorld(const Encounter& at) {
  // Asked before Say, which notes its line as said even if it is then not posted.
  if (!MaySpeakUp(at.player.realm, WorldChannel().id)) return;
  PostToGroup(at.player.realm, at.neighbour.id, WorldChannel(),
              at.neighbour.Say(Occasion::Chat, at.player, at.dice));
}

void TalkToClan(const Encounter& at) {
  const std::optional<Group> clan = FindGroup(at.player.realm, at.player.Get<Profile>().clan);
  if (!clan || clan->isMuted) return;
  // Any member may be drawn. If it is a player, the turn passes in silence: with 5 neighbours
  // among 20 members, at most about every fourth turn is heard.
  const int id = clan->members[size_t(at.dice.Range(0, int(clan->members.size())))].id;
  if (const Neighbour* neighbour = FindNeighbour(id); neighbour && MaySpeakUp(at.player.realm, clan->id))
    PostToGroup(at.player.realm, id, *clan, neighbour->Say(Occasion::Chat, at.player, at.dice));
}

}  // namespace

Moment TimeOfPost(Realm& realm, const std::string& id) {
  const std::optional<Posted> place = Index(realm).Find(id);
  const auto message = place ? Messages(realm, place->conversation).Find(place->seq) : std::nullopt;
  return message ? message->sendtime() / 1000 : 0;
}

// Asks nothing about friendship or content, so that is up to the caller.
void PostToUser(Realm& realm, int from, int to, const std::string& content, int type) {
  sdk::MsgData message = Message(content, type);
  Post(realm, from, TalkWith(from, to), {from, to}, message);
}

void PostToGroup(Realm& realm, int from, const Group& group, const std::string& content, int type) {
  sdk::MsgData message = Message(content, type);
  Post(realm, from, TalkOf(group), AudienceOf(realm, group), message);
}

// This message is what gives two new friends their conversation: Post makes a seat for each of
// them who is no neighbour.
void NoteFriendship(Realm& realm, int accepter, int asker) {
  PostToUser(realm, accepter, asker, "", sdk::FriendAddedNotification);
}

void Speak(const Neighbour& neighbour, Occasion occasion, Player& listener) {
  // Asked again here, as the friendship may have ended in the seconds before a neighbour's answer
  // is due.
  if (!AreFriends(listener.realm, listener.id, neighbour.id)) return;
  engine::Random dice = Dice("speak", listener.id, Now());
  PostToUser(listener.realm, neighbour.id, listener.id, neighbour.Say(occasion, listener, dice));
}

void TakeSeat(Realm& realm, int id, const Group& group) {
  const std::string conversation = TalkOf(group).id;
  const auto messages = Messages(realm, conversation);
  Seat seat{.read = LatestTime(realm, conversation)};
  if (group.type != game::GroupType::WorldChannel) {
    // A new member starts behind the old messages, except for calls for help. If 40 is the last
    // and calls are at 37 and 30, reading backwards sets `deleted` to 36 and then 29, while
    // `hidden` stays 40. Pull then gives 30 to 40, with all but the two calls emptied.
    seat.deleted = seat.hidden = messages.Last();
    for (const auto& [seq, message] : messages.Read({.limit = kLongestPull, .backwards = true}))
      if (AsksForHelp(message)) seat.deleted = seq - 1;
    // Taken again from the lowered number, so that the calls count as unread. In the world channel
    // the old messages can all be fetched and count as read.
    seat.read = LatestTime(realm, conversation, seat.deleted);
  }
  EditSeat(realm, id, conversation, [&](Seat& own) { own = seat; });
}

sdk::ConversationBootSyncResp ConversationsOf(Player& player) {
  Realm& realm = player.realm;
  sdk::ConversationBootSyncResp sync;
  for (const auto& [id, seat] : SeatsOf(realm, player.id).all) {
    const std::optional<Talk> talk = FindTalk(player, id);
    // A conversation that the player has deleted comes back with its next message.
    if (talk && (seat.isListed || Messages(realm, id).Last() > seat.deleted))
      *sync.add_conversations() = Describe(player, *talk, seat);
  }
  return sync;
}

void TellConversations(Player& player) {
  // The world channel needs its seat before the list is made, or it would be missing there the
  // first time.
  if (!SeatsOf(player.realm, player.id).all.contains(TalkOf(WorldChannel()).id))
    TakeSeat(player.realm, player.id, WorldChannel());
  player.PushSocial("conversation.sync", ConversationsOf(player));
}

// The deadline must have the name that EnterTalk sets. As for `missed`: after an hour away, of
// about six turns to talk to the world only the last three happen.
FEATURE(Chat) {
  social.Answer("chat.send", Send);
  social.Answer("msg.pull.by.seqs", Pull);
  social.Answer("conversation.batch.get.seq", GetNewest);
  social.Answer("conversation.field.update", ChangeSeat);
  social.Answer("conversation.delete", DeleteConversation);
  on.Deadline(kNeighbourAnswers, NeighbourAnswers);
  on.AccountDeletion(ForgetMessages);
  AddHabit(game, {.name = "talk to the world",
                  .every = 10 * 60,
                  .gate = Gate::WorldChatSend,
                  .missed = 3,
                  .act = TalkToWorld});
  AddHabit(game, {.name = "talk to the clan",
                  .every = 30 * 60,
                  .gate = Gate::LaborUnion,
                  .missed = 2,
                  .act = TalkToClan});
}

}  // namespace server
