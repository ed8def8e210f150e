// Message boards: anybody may read and write, and only the owner deletes.
#include "game/protocol/Game.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/features/Features.h"
#include "server/features/Visits.h"
#include "server/neighbours/Habits.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Manners.h"
#include "server/social/Traces.h"
#include "server/social/Users.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kPostsPerPage = 30, kKept = 300;

// Ids grow by one with each post and aren't given again, since deleting posts leaves lastId alone.
// A post counts as read when its id is no higher than readUpTo or when its own state is 1.
struct Board {
  int lastId = 0, readUpTo = 0;
  FIELDS(lastId, readUpTo)
};

Table<ws::MsgInfo> Posts(Player& owner) { return owner.RowsOf<ws::MsgInfo>(); }

void Pin(Player& owner, int author, const std::string& text, Moment time) {
  ws::PushUserMessageChange push;
  ws::MsgInfo& post = *push.mutable_message();
  // The first post gets id 1, because the counter is raised before it is used.
  post.set_id(++owner.Edit<Board>().lastId);
  GetPerson(owner.realm, author).ToMessage(*post.mutable_sender());
  post.set_content(text);
  post.set_createtime(time);
  // What owners write on their own board, like the greeting from Greet, is read from the start; a
  // post by anybody else begins as unread.
  post.set_state(author == owner.id);
  Posts(owner).Put(post.id(), post);
  // Goes by id and not by the number of rows: post 301 pushes out post 1, even if others were
  // deleted in between. Up to post 300 the bound is 0 or less and nothing is erased.
  Posts(owner).EraseUpTo(post.id() - kKept);
  LeaveTrace(owner.realm, author, owner.id);
  NotePresence(owner.realm, author, owner.id, time);
  owner.Push("game.social.change.message", push);
}

void Write(Player& player, const ws::SendUserMessageReq& request) {
  const std::string& text = request.content();
  RequireText(text, 1, game::kLongestPost, true);
  // Spaces and line breaks alone don't make a post: the search finds no other character and
  // returns npos.
  Require(text.find_first_not_of(" \n") != text.npos, "the post is empty");
  Player& owner = player.realm.GetPlayer(PlayerId(request.receiveid()));
  Approach(player.realm, player.id, owner.id);
  Pin(owner, player.id, text, Now());
}

// A neighbour's board isn't empty when the first guest comes.
void Greet(Player& owner, Player& guest) {
  const Neighbour* neighbour = FindNeighbour(owner.id);
  // Pin raises lastId, so the greeting comes only once, and it doesn't return when the owner
  // deletes it.
  if (!neighbour || owner.Get<Board>().lastId > 0) return;
  engine::Random dice = Dice("board", owner.id);
  Pin(owner, owner.id, neighbour->Say(Occasion::Greeting, guest, dice), Now() - dice.Range(kHour, kDay));
}

// The newest first.
void ListPosts(Player& player, const ws::GetUserMessageInfoReq& request, ws::GetUserMessageInfoResp& reply) {
  Player& owner = player.realm.GetPlayer(PlayerId(request.userid()));
  reply.set_ownerid(request.userid());
  reply.set_offset(request.offset());
  // Has to come before the rows are read, so that the first guest already finds the greeting in
  // this reply.
  Greet(owner, player);
  // Counted from the newest post: an offset of 30 leaves out the 30 newest and begins with the
  // next.
  int skipped = request.offset();
  for (auto& [id, post] : Posts(owner).Read({.backwards = true})) {
    if (skipped-- > 0) continue;
    if (id <= owner.Get<Board>().readUpTo) post.set_state(1);
    // Shows authors as they are now. For one who can't be found, the sender that Pin stored with
    // the post stays.
    if (const auto author = FindPerson(player.realm, PlayerId(post.sender().userid())))
      author->ToMessage(*post.mutable_sender());
    *reply.add_messages() = std::move(post);
    if (reply.messages_size() == kPostsPerPage) break;
  }
}

// Works on the board of whoever sends the request, which names no other owner; this is what keeps
// others from deleting.
void ChangePosts(Player& player, const ws::UserChangeMessageReq& request) {
  switch (game::MsgBoardOpType(request.optype())) {
    case game::MsgBoardOpType::Read:
      if (request.all()) {
        // Moves one mark and leaves the rows as they are. ListPosts compares ids with it, so posts
        // that are written later have higher ids and stay unread.
        player.Edit<Board>().readUpTo = player.Get<Board>().lastId;
      } else if (std::optional<ws::MsgInfo> post = Posts(player).Find(request.id())) {
        post->set_state(1);
        Posts(player).Put(request.id(), *post);
      }
      return;
    case game::MsgBoardOpType::Delete:
      return request.all() ? Posts(player).Clear() : Posts(player).Erase(request.id());
  }
  // Both known operations have returned by now, so only other values of optype get here.
  throw Refusal{NetWorkErrorCode::ParamError, "no such operation"};
}

void LeaveANote(const Encounter& at) {
  SignGuestBook(at.player, at.neighbour.id, at.time);
  Pin(at.player, at.neighbour.id, at.neighbour.Say(Occasion::Chat, at.player, at.dice), at.time);
}

}  // namespace

FEATURE(Boards) {
  game.Answer("social.add.message", Write);
  game.Answer("social.message.info", ListPosts);
  game.Answer("social.change.message", ChangePosts);
  // The posts that the deleted player left on other boards go too; each stored sender tells whose
  // they are.
  on.AccountDeletion([](Player& gone, const std::vector<Player*>& others) {
    for (Player* owner : others)
      for (const auto& [id, post] : Posts(*owner).Read())
        if (PlayerId(post.sender().userid()) == gone.id) Posts(*owner).Erase(id);
  });
  AddHabit(game, {.name = "post",
                  .every = 10 * kHour,
                  .gate = Gate::OrderHelp,
                  .first = 10 * kMinute,
                  .missed = 2,
                  .act = LeaveANote});
}

}  // namespace server
