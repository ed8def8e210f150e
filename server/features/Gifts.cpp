/*
 * Carries gift boxes and thank-you letters from one player to another and pays out what they hold.
 * A box that a player sends passes SendPresent, which spends one of the sender's gifts of the day,
 * and Deliver, which may put it off by a deadline. Those from neighbours go straight to
 * DeliverGift, where all boxes are filled and stored. Letters come in through SendThanks and are
 * exchanged for clovers by CollectLetters. Whatever waits lies in the receiver's Presents, while
 * GiftsGiven keeps the sender's side.
 */
#include "server/features/Gifts.h"

#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Pace.h"
#include "game/rules/SocialRules.h"
#include "server/Deeds.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Buffs.h"
#include "server/features/ClanHelp.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Items.h"
#include "server/features/Orders.h"
#include "server/features/Rewards.h"
#include "server/neighbours/Habits.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Manners.h"

namespace server {
namespace {

using game::NetWorkErrorCode;
using GiftList = google::protobuf::RepeatedPtrField<ws::SendGiftInfo>;

constexpr int kPassBuff = int(game::BuffType::FriendSendGiftCount);
// How many can wait at a time; the limits further below are for a day.
constexpr size_t kMostBoxes = 30, kMostLetters = 300;
constexpr int kWordings = 5;  // of letters: thanks_letter_1 and so on
// Names of deadlines. The first is set on the player who is to receive the gift, the second on the
// one who sends it.
constexpr const char *kGiftInReturn = "gift in return", *kFirstGift = "first gift";
// Limits, since accounts made for the purpose could otherwise bring a player gifts without end.
constexpr int kBoxesADay = 30, kNewFriendsADay = 3, kTimeToKnowEachOther = 3 * kHour;

// One possible filling of a box. Wrap draws among the rows whose level the receiver has reached,
// by weight.
struct GiftContents {
  static constexpr auto kSheet = "gifts";
  int level = 0, weight = 0;
  std::vector<ItemConf> items;
  FIELDS(level, weight, items)
};

// Whom the player gave to on that day. Nothing clears it at midnight: the list simply stops
// counting once the day is another, so read it through GivenToday.
struct GiftsGiven {
  int day = 0;
  std::vector<int> to;
  FIELDS(day, to)
};

std::vector<int> GivenToday(Player& player) {
  const GiftsGiven& given = player.Get<GiftsGiven>();
  return given.day == kDays.Current() ? given.to : std::vector<int>();
}

// --- What the game is told ---

void ToMessage(Realm& realm, int64_t id, const Present& present, ws::SendGiftInfo& message) {
  message.set_giftid(id);
  message.set_content(present.words);
  // If the sender can't be found any more, the present is still listed, only without a person.
  if (const auto sender = FindPerson(realm, present.from)) sender->ToMessage(*message.mutable_userinfo());
  game::WriteItems(present.items, *message.mutable_itemlist());
}

void ListPresents(Realm& realm, const std::map<int64_t, Present>& presents, GiftList& list) {
  for (const auto& [id, present] : presents) ToMessage(realm, id, present, *list.Add());
}

void TellGiftsLeft(Player& player) {
  player.Push("game.friend.gift.count",
              ws::SendFriendGiftCount({.sendfriendgiftremaincount = GiftsLeft(player)}));
}

void TellPresents(Player& player) {
  ws::PushSendGiftInfo boxes;
  ListPresents(player.realm, player.Get<Presents>().boxes, *boxes.mutable_sendgiftinfolist());
  player.Push("game.friend.gift", boxes);
  ws::PushSendHelperGiftInfo letters;
  ListPresents(player.realm, player.Get<Presents>().letters, *letters.mutable_sendgiftinfolist());
  player.Push("game.friend.help.gift", letters);
}

// --- Boxes ---

// Friends know what an order waits for, and add as much as one would ask a clan for.
std::vector<ItemConf> MissingGoods(Player& to) {
  // Looks for the first good that is short in an idle, unfinished order, and returns that one
  // alone. If 10 are needed, 4 are there and 5 is the most to ask for, it gives 5, the smaller of
  // 5 and 6. An item without a row counts as 0 and is passed over.
  for (const auto& [id, order] : to.Get<Orders>().all) {
    if (order.finish != 0 || order.state != OrderCommonState::Idle) continue;
    for (const auto& [item, count] : order.Needs()) {
      const game::ItemConfData* goods = Data().items.GetOrDefault(item);
      const int most = goods ? MostAskedFor(*goods, CountItem(to, game::kLevelKey)) : 0;
      if (const int missing = std::min(most, count - CountItem(to, item)); missing > 0)
        return {{item, missing}};
    }
  }
  return {};
}

std::vector<ItemConf> Wrap(Player& to, int from) {
  std::vector<int> weights;
  // Rows above the receiver's level get a weight of 0 instead of being left out, since the number
  // drawn is used as an index into the same rows.
  for (const GiftContents& row : Rows<GiftContents>())
    weights.push_back(row.level <= CountItem(to, game::kLevelKey) ? row.weight : 0);
  std::vector<ItemConf> items =
      WorthFor(to, Rows<GiftContents>()[size_t(engine::Run::Get<engine::Random>().Weighted(weights))].items);
  // Friendship multiplies only what was drawn. The missing goods are added afterwards, so they
  // never exceed what the order lacks.
  if (const auto* heart = HeartOf(to.realm, to.id, from))
    for (ItemConf& item : items) item.num *= heart->presents;
  std::ranges::move(MissingGoods(to), std::back_inserter(items));
  return items;
}

// Presents go to friends and to members of the clan: the friends window has a page for each.
bool MayGiveTo(Player& player, int other) {
  if (other == player.id) return false;
  if (HasFriend(player.realm, player.id, other)) return true;
  const int clan = player.Get<Profile>().clan;
  const auto person = FindPerson(player.realm, other);
  // Players without a clan all have 0 here, which must not make them members of the same one.
  return clan != 0 && person && person->clan == clan;
}

// Of many new friends in a day, only the first few bring their gift at once. That of any other takes a while,
// and is lost if the friendship ends before.
void Deliver(Player& from, int to) {
  // A gift to a neighbour, or from a friend of three hours or more, arrives at once and isn't
  // counted as one from a new friend. For others the first three of the receiver's day do; the
  // fourth waits until the three hours are over.
  Player& receiver = from.realm.GetPlayer(to);
  const int64_t known = FriendsSince(from.realm, from.id, to) + kTimeToKnowEachOther;
  if (!FindNeighbour(to) && Now() < known) {
    if (receiver.Get<Presents>().fromNewFriendsToday.Today() >= kNewFriendsADay)
      return SetDeadline(from, kFirstGift, to, known);
    receiver.Edit<Presents>().fromNewFriendsToday.Add();
  }
  DeliverGift(receiver, from.id);
}

// All refusals come before anything is changed. The gift is then entered as given before it is
// delivered, so it is spent even if it has to wait or the receiver can take no more today.
void SendPresent(Player& player, const ws::FriendSendGiftReq& request) {
  const int to = request.friendid();
  if (!MayGiveTo(player, to))
    throw Refusal{NetWorkErrorCode::ParamError, "gifts are for friends and the clan"};
  if (HasGivenToday(player, to)) throw Refusal{NetWorkErrorCode::StateError, "one gift for a friend a day"};
  if (GiftsLeft(player) < 1) throw Refusal{NetWorkErrorCode::ErrUnlock, "no gift is left today"};
  Approach(player.realm, player.id, to);

  // This copy is empty on a new day, so storing it with the current day also drops yesterday's
  // names.
  std::vector<int> given = GivenToday(player);
  given.push_back(to);
  player.Edit<GiftsGiven>() = {kDays.Current(), std::move(given)};
  Deliver(player, to);
  // Only neighbours answer by themselves, after a short while. GiveInReturn relies on this check.
  if (FindNeighbour(to))
    SetDeadline(player, kGiftInReturn, to, Now() + Dice(kGiftInReturn, to, Now()).Range(20, 2 * kMinute));
  Did(player, {Verb::Gave, to});
  TellGiftsLeft(player);
}

void ListBoxes(Player& player, const ws::GetUserSendGiftReq&, ws::GetUserSendGiftResp& reply) {
  ListPresents(player.realm, player.Get<Presents>().boxes, *reply.mutable_giftinfolist());
}

void OpenBox(Player& player, int64_t id) {
  // Takes the box out of the map before paying, so it can't be opened twice; the contents live on
  // in what was extracted. An unknown id yields nothing and is refused.
  const auto box = player.Edit<Presents>().boxes.extract(id);
  if (!box) throw Refusal{NetWorkErrorCode::StateError, "there is no such gift"};
  GiveRewards(player, box.mapped().items);
}

void ClaimBox(Player& player, const ws::GetFriendSendGiftReq& request) {
  // Opening all begins anew at the first box each time, because OpenBox removes it. With no box
  // left that does nothing, while a single unknown id is refused.
  if (!request.all()) return OpenBox(player, request.giftid());
  while (!player.Get<Presents>().boxes.empty()) OpenBox(player, player.Get<Presents>().boxes.begin()->first);
}

// --- Letters ---

void ListLetters(Player& player, const ws::GetUserHelpGiftReq&, ws::GetUserHelpGiftResp& reply) {
  ListPresents(player.realm, player.Get<Presents>().letters, *reply.mutable_giftinfolist());
}

void CollectLetters(Player& player, const ws::GetFriendHelpSendGiftReq& request) {
  std::map<int64_t, Present>& letters = player.Edit<Presents>().letters;
  // Each letter brings one clover, so this is also the number of letters that can be taken.
  const int room = std::max(0, GameSettings().clovermax() - CountItem(player, game::kCloverKey));
  std::vector<int64_t> ids;
  // Asking for all takes what fits, lowest id first: with room for 3 and 10 letters, the three
  // oldest go and seven stay. Letters that are named must all fit, or the request is refused.
  if (request.all()) {
    for (const auto& [id, letter] : letters)
      if (std::ssize(ids) < room) ids.push_back(id);
  } else {
    ids.assign(request.giftid().begin(), request.giftid().end());
  }
  if (std::ssize(ids) > room) throw Refusal{NetWorkErrorCode::StateError, "no room for so many clovers"};
  // An id that is unknown, or named a second time, finds nothing to erase and is refused.
  for (const int64_t id : ids)
    if (!letters.erase(id)) throw Refusal{NetWorkErrorCode::StateError, "there is no such letter"};
  if (!ids.empty()) GiveItems(player, {{game::kCloverKey, int(ids.size())}});
}

// --- Neighbours ---

void GiveInReturn(Player& player, int64_t from) {
  DeliverGift(player, int(from));
  // The neighbour is looked up without a check, as this deadline is set only for a gift to one.
  Speak(*FindNeighbour(int(from)), Occasion::Thanks, player);
}

// The giver is drawn from the player's friends who are neighbours. Without such a friend nothing
// is sent, and nothing is drawn from an empty list.
void SurpriseAFriend(const Encounter& at) {
  std::vector<int> givers = FriendsOf(at.player.realm, at.player.id);
  std::erase_if(givers, [](int id) { return !FindNeighbour(id); });
  if (!givers.empty()) DeliverGift(at.player, givers[size_t(at.dice.Range(0, int(givers.size())))], at.time);
}

}  // namespace

void DeliverGift(Player& to, int from, Moment time) {
  if (to.Get<Presents>().boxesToday.Today() >= kBoxesADay) return;
  const Present box{.from = from, .items = Wrap(to, from)};
  // Comes before the neighbour is sorted out below: neighbours get the notice too, but no box is
  // stored or counted for them.
  Notify(to, from, game::SocialNotifyType::SendGift, Sum(box.items), time);
  if (FindNeighbour(to.id) || to.Get<Presents>().boxes.size() >= kMostBoxes) return;
  to.Edit<Presents>().boxesToday.Add();
  // Boxes and letters share this counter, so an id is never used for both, and the order of the
  // maps is that of arrival.
  const int64_t id = ++to.Edit<Presents>().lastId;
  to.Edit<Presents>().boxes[id] = box;
  ws::SendFriendGiftInfo push;
  ToMessage(to.realm, id, box, *push.mutable_giftinfo());
  to.Push("game.friend.gift.change", push);
}

void SendThanks(Player& to, int from) {
  if (FindNeighbour(to.id) || to.Get<Presents>().letters.size() >= kMostLetters) return;
  const int64_t id = ++to.Edit<Presents>().lastId;
  // The wording changes with the id and the sender: id 7 from player 4 makes 11, which leaves 1
  // when divided by 5, so it is thanks_letter_2.
  const Present& letter = to.Edit<Presents>().letters[id] = {
      .from = from, .words = fmt::format("thanks_letter_{}", (id + from) % kWordings + 1)};
  ws::SendFriendHelpGiftInfo push;
  ToMessage(to.realm, id, letter, *push.mutable_giftinfo());
  to.Push("game.friend.help.gift.change", push);
}

bool HasGivenToday(Player& player, int friendId) {
  return std::ranges::count(GivenToday(player), friendId) > 0;
}

int GiftsLeft(Player& player) {
  // The buff may shrink after its extra gifts were given, which would make the difference
  // negative.
  return std::max(0, game::kGiftsADay + PassBuff(player, kPassBuff) - int(GivenToday(player).size()));
}

FEATURE(Gifts) {
  Rows<GiftContents>();
  game.Answer("friend.gift.send", SendPresent);
  // Despite its name this request only lists the boxes; the next one opens them.
  game.Answer("friend.gift.claim", ListBoxes);
  game.Answer("friend.gift.get", ClaimBox);
  game.Answer("friend.help.gift.info", ListLetters);
  game.Answer("friend.help.gift.get", CollectLetters);
  on.State(TellPresents);
  on.StateOf("gifts", kDays, TellGiftsLeft);
  // Earning this buff raises what GiftsLeft returns, so the game is told the new number.
  on.Deeds([](Player& player, DeedList deeds) {
    if (CountDeeds(deeds, {Verb::Earned, kPassBuff}) > 0) TellGiftsLeft(player);
  });
  // Asks again, since the bond may have ended while the gift waited. It calls DeliverGift
  // directly, so a late gift takes no place among those from new friends.
  on.Deadline(kFirstGift, [](Player& player, int64_t to) {
    if (MayGiveTo(player, int(to))) DeliverGift(player.realm.GetPlayer(int(to)), player.id);
  });
  on.Deadline(kGiftInReturn, GiveInReturn);
  AddHabit(
      game,
      {.name = "gift box", .every = 8 * kHour, .first = 15 * kMinute, .missed = 2, .act = SurpriseAFriend});
}

}  // namespace server
