/*
 * Lets the members of a clan ask each other for goods, which arrive one piece at a time. AskClan
 * stores a request as a Plea in a table of the world and posts a card with its id to the clan's
 * chat. Give, for players, and NeighbourGives, for neighbours, check that the plea is open and
 * then both go through DeliverHelp, which counts the piece, rewards the asker and tells the
 * connected members. Each player's HelpAllowance limits the asking, and deadlines end the wait,
 * bring the neighbours' gifts and greet new members with a plea.
 */
#include "server/features/ClanHelp.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/rules/ClanHelp.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// Three requests may be made one after the other; the third starts a wait of four hours. A request
// itself stays open for eight hours.
constexpr int kRequests = 3, kWait = 4 * 3600, kLasts = 8 * 3600;
// A request is for goods that are worth so many minutes of the asker's work.
constexpr int kWorth = 3, kMostGoods = 10;
constexpr int kHelpSpeedUp = 6, kNeighbourDelay = 40;
constexpr const char *kHelpWaitEnds = "clan help wait", *kNeighbourGives = "clan help gift",
                     *kFirstPlea = "clan first plea";

// The requests used don't come back one by one: used returns to 0 when the wait ends or is bought
// off. The goods given are counted by day.
struct HelpAllowance {
  int used = 0;
  std::map<int, DailyCount> given;  // by the goods
  FIELDS(used, given)
};

// Who has given such goods away can't ask for them on the same day: else two players would earn coins by
// handing the same goods back and forth.
int MostAskedForBy(Player& player, const game::ItemConfData& goods) {
  // Goods that were never given away aren't in the map and count as none today.
  const bool hasGiven = engine::ValueOr(player.Get<HelpAllowance>().given, goods.id).Today() > 0;
  return hasGiven ? 0 : MostAskedFor(goods, CountItem(player, game::kLevelKey));
}

// A request for goods. The world has a row for each that may still be open.
struct Plea {
  // The asker wants so many pieces and has been given so many; each help adds exactly one.
  int clan = 0, asker = 0, item = 0, wanted = 0, given = 0;
  Moment ends = 0;
  FIELDS(clan, asker, item, wanted, given, ends)

  // Whoever has left the clan, or the game, gets nothing more there.
  int64_t EndsIn(const Group& group) const { return group.Has(asker) ? ends : 0; }
  // A default Plea is never open, since given < wanted is 0 < 0. PleaOf relies on this for ids
  // without a row. For an asker who has left, EndsIn gives 0, which is long past.
  bool IsOpenIn(const Group& group) const {
    return group.id == clan && given < wanted && EndsIn(group) > Now();
  }
};
struct HelpPleas {
  int lastId = 0;
  FIELDS(lastId)
};
auto Pleas(Realm& realm) { return realm.World().RowsOf<Plea>(); }

const std::vector<game::ItemConfData>& AllGoods() { return Data().items.productConfig.detailList; }

// Refuses an item that isn't among the goods, so callers may use the result without a check.
const game::ItemConfData& FindGoods(int item) {
  const auto* goods = game::FindRow(AllGoods(), &game::ItemConfData::id, item);
  Require(goods, "no such goods");
  return *goods;
}

// Gives the first group of the type Clan, or nothing for a player without one, which callers must
// check.
std::optional<Group> ClanOf(Realm& realm, int player) {
  for (Group& group : GroupsOf(realm, player))
    if (group.type == game::GroupType::Clan) return std::move(group);
  return {};
}

// Picks among those members of the clan who are neighbours, and gives nullptr if there are none.
// The dice are a copy, so the caller's own don't move on.
const Neighbour* NeighbourIn(const Group& clan, engine::Random dice) {
  std::vector<int> ids = clan.MemberIds();
  std::erase_if(ids, [](int id) { return !FindNeighbour(id); });
  return ids.empty() ? nullptr : FindNeighbour(ids[size_t(dice.Range(0, int(ids.size())))]);
}

// --- What the game is told ---

ws::HelpData Terms(Player& player) {
  ws::HelpData terms({.reqhelpcnt = player.Get<HelpAllowance>().used,
                      .resethelpts = DeadlineOf(player, kHelpWaitEnds, 0),
                      .maxreqcnt = kRequests,
                      .expiretime = kWait});
  // Goods that can't be asked for now, such as those the player gave away today, are missing from
  // the map instead of standing there with 0.
  for (const game::ItemConfData& goods : AllGoods())
    if (const int most = MostAskedForBy(player, goods)) (*terms.mutable_reqitemlimit())[goods.id] = most;
  // A member is no worse a customer than one at the stall.
  *terms.add_helpreturnrwd() =
      ws::HelpReturnRwd({.itemid = game::kCoinKey, .orderpriceper = GameSettings().tradeslotdefaultprice()});
  return terms;
}

void TellTerms(Player& player) { player.Push("game.help.info.sync", Terms(player)); }

// Entries are keyed by the id as text. Once the asker is out of the clan, the end is sent as 0, so
// that the card closes for those who see it. The itemnumber of 1 fits the single piece that one
// help brings.
void DescribePlea(int64_t id, const Plea& plea, const Group& clan, ws::HelpQueryContentResp& out) {
  ws::HelpContent& content = (*out.mutable_helpcontentmap())[std::to_string(id)];
  content.set_helpid(std::to_string(id));
  content.set_targetpg(plea.wanted);
  content.set_currpg(plea.given);
  content.set_initiator(std::to_string(plea.asker));
  content.set_expirets(plea.EndsIn(clan));
  content.mutable_itemlist()->set_itemid(plea.item);
  content.mutable_itemlist()->set_itemnumber(1);
}

void DescribePleas(Player& player, const ws::HelpQueryContent& query, ws::HelpQueryContentResp& reply) {
  const auto clan = ClanOf(player.realm, player.id);
  if (!clan) return;
  for (const ws::HelpInitiate& card : query.queryhelp()) {
    const int id = PlayerId(card.helpid());
    // Pleas of other clans and ids without a row are passed over, and the rest of the query is
    // still answered.
    if (const auto plea = Pleas(player.realm).Find(id); plea && plea->clan == clan->id)
      DescribePlea(id, *plea, *clan, reply);
  }
}

// Only members who are connected get the push; the others can ask for the state with
// help.query.content.
void TellMembers(Realm& realm, const Group& clan, const ws::HelpQueryContentResp& pleas) {
  for (const int member : Connected(realm))
    if (clan.Has(member)) realm.GetPlayer(member).Push("help.query.content", pleas);
}

// --- Asking ---

int PostPlea(Realm& realm, const Group& clan, int asker, int item, int count) {
  // All last equally long, so the oldest end first. Some gifts arrive days later, out of a tunnel.
  constexpr int kTidiedAtOnce = 10, kLatestGift = 7 * 24 * 3600;
  // Every new plea looks at up to ten of the oldest rows, so tidying outpaces posting without a
  // pass over the whole table. A row stays for seven days after its plea has ended, so that a gift
  // arriving late can still find it.
  for (const auto& [old, plea] : Pleas(realm).Read({.limit = kTidiedAtOnce}))
    if (plea.ends + kLatestGift <= Now()) Pleas(realm).Erase(old);
  const int id = ++realm.World().Edit<HelpPleas>().lastId;
  Pleas(realm).Put(id,
                   {.clan = clan.id, .asker = asker, .item = item, .wanted = count, .ends = Now() + kLasts});

  // The card holds no goods or progress, just the id, the asker and the end. The game gets the
  // rest through DescribePleas and the pushes of DeliverHelp.
  ws::CustomMsg card({.customtype = ws::CustomType_Group_Help});
  card.mutable_helpinitiate()->set_helpid(std::to_string(id));
  card.mutable_helpinitiate()->set_userid(std::to_string(asker));
  card.mutable_helpinitiate()->set_expiretime(Now() + kLasts);
  PostToGroup(realm, asker, clan, card.SerializeAsString(), sdk::Custom);
  return id;
}

void AskClan(Player& player, const ws::HelpRequestInitiateReq& request) {
  const auto clan = ClanOf(player.realm, player.id);
  const int item = request.initiateitem().itemid(), count = request.requestcnt();
  // The limit is worked out here anew, from the level and what was given away today, so it doesn't
  // depend on the terms the game was last told.
  const int most = MostAskedForBy(player, FindGoods(item));
  Require(clan.has_value(), "not in a clan", NetWorkErrorCode::StateError);
  Require(count >= 1 && count <= most, "not so many of these");
  const int used = ++player.Edit<HelpAllowance>().used;
  Require(used <= kRequests, "no request is left", NetWorkErrorCode::StateError);
  // Only the third request starts the wait. After the first two, used simply stays at 1 or 2.
  if (used == kRequests) SetDeadline(player, kHelpWaitEnds, 0, Now() + kWait);
  // PostPlea runs first and its id becomes the key of the deadline, so up to three pleas of one
  // player each have their own neighbours' gifts coming.
  SetDeadline(player, kNeighbourGives, PostPlea(player.realm, *clan, player.id, item, count),
              Now() + kNeighbourDelay);
  TellTerms(player);
}

void EndHelpWait(Player& player, int64_t) {
  // BuyOffWait gets here before the deadline is due. Were it left in place, it would go off later
  // and reset requests that were used in the meantime.
  CancelDeadline(player, kHelpWaitEnds, 0);
  player.Edit<HelpAllowance>().used = 0;
  TellTerms(player);
}

void BuyOffWait(Player& player, const ws::ExchangeTimeReq& request) {
  const int64_t ends = DeadlineOf(player, kHelpWaitEnds, 0);
  Require(ends > Now(), "there is no wait", NetWorkErrorCode::StateError);
  PayForTime(player, ends, request.costitemnum());
  EndHelpWait(player, 0);
}

// --- Giving ---

// A request that doesn't exist counts as one that isn't open.
Plea PleaOf(Realm& realm, int id) { return Pleas(realm).Find(id).value_or(Plea()); }

// Checks nothing itself: the caller must have found the plea open, or more pieces than wanted
// could arrive. It reads the row again, so the count goes up from what is stored.
void DeliverHelp(Realm& realm, const Group& clan, int id, int giver) {
  Plea plea = PleaOf(realm, id);
  ++plea.given;
  Pleas(realm).Put(id, plea);
  Player& asker = realm.GetPlayer(plea.asker);
  GiveReward(asker, plea.item, 1);
  Notify(asker, giver, game::SocialNotifyType::ProductHelpNotice, {{plea.item, 1}});
  ws::HelpQueryContentResp progress;
  DescribePlea(id, plea, clan, progress);
  TellMembers(realm, clan, progress);
}

void Give(Player& player, const ws::HelpClickReq& request) {
  const int id = PlayerId(request.helpinitiate().helpid());
  const Plea plea = PleaOf(player.realm, id);
  const auto clan = ClanOf(player.realm, player.id);
  // This also refuses an id without a row and a plea of another clan, as IsOpenIn compares the
  // clan.
  Require(clan && plea.IsOpenIn(*clan), "no such request is open", NetWorkErrorCode::StateError);
  Require(plea.asker != player.id, "it is their own request");
  // The helper gives one piece out of their own stock, and is paid for it by the terms that
  // TellTerms sends.
  PayItems(player, {{plea.item, 1}});
  GiveRewards(player, game::HelperReward(Terms(player), FindGoods(plea.item).tradeSellList));
  Did(player, {Verb::Helped, plea.asker});
  // Must come before TellTerms: from now on MostAskedForBy gives 0 for these goods today, and the
  // new terms have to show it.
  player.Edit<HelpAllowance>().given[plea.item].Add();
  TellTerms(player);
  DeliverHelp(player.realm, *clan, id, player.id);
}

// --- The neighbours ---

void NeighbourGives(Player& asker, int64_t id) {
  const Plea plea = PleaOf(asker.realm, int(id));
  const auto clan = ClanOf(asker.realm, asker.id);
  // Ends the chain of gifts: without a new deadline, nothing more comes for a plea that is full,
  // over or left behind.
  if (!clan || !plea.IsOpenIn(*clan)) return;
  // A clan that was founded just now may have none yet.
  if (const Neighbour* giver = NeighbourIn(*clan, Dice("clan help", id, plea.given)))
    DeliverHelp(asker.realm, *clan, int(id), giver->id);
  // The pauses grow with the pieces given, counted before this gift. If only neighbours help with
  // three pieces, these come 40, 120 and 240 seconds after the request; the deadline after them
  // finds the plea full. Without a neighbour in the clan it tries again, as one may join.
  SetDeadline(asker, kNeighbourGives, id, Now() + kNeighbourDelay * (plea.given + 2));
}

// For something of which the player has enough.
void NeighbourAsksClan(Player& player, engine::Random dice) {
  const auto clan = ClanOf(player.realm, player.id);
  const int level = CountItem(player, game::kLevelKey);
  // Goods that could be asked for at the player's level and of which the player has three or more,
  // so that the plea can be answered at once.
  std::vector<const game::ItemConfData*> plenty;
  for (const game::ItemConfData& goods : AllGoods())
    if (MostAskedFor(goods, level) > 0 && CountItem(player, goods.id) >= 3) plenty.push_back(&goods);
  if (!clan || plenty.empty()) return;
  const game::ItemConfData& goods = *plenty[size_t(dice.Range(0, int(plenty.size())))];
  // The dice ask for two or more, but the limit for the goods goes first: where only 1 may be
  // asked for, the neighbour asks for 1.
  const int count = std::min(MostAskedFor(goods, level), dice.Range(2, 6));
  if (const Neighbour* asker = NeighbourIn(*clan, dice))
    PostPlea(player.realm, *clan, asker->id, goods.id, count);
}

// Whoever has just joined finds something to do, though nobody there may have asked for anything.
void LetNewMemberHelp(Player& member, int64_t) {
  if (!AreNeighboursQuiet(member.realm)) NeighbourAsksClan(member, Dice(kFirstPlea, member.id, Now()));
}

FEATURE(ClanHelp) {
  game.Answer("help.request.initiate", AskClan);
  game.Answer("help.query.content", DescribePleas);
  game.Answer("help.click", Give);
  // The terms depend on what was given today, so they are tied to the days and change when a new
  // one begins.
  on.StateOf("clan help", kDays, TellTerms);
  on.Deadline(kHelpWaitEnds, EndHelpWait);
  on.Deadline(kNeighbourGives, NeighbourGives);
  on.SpeedUp(kHelpSpeedUp, BuyOffWait);
  on.Deadline(kFirstPlea, LetNewMemberHelp);
  // A new member's first plea comes 15 seconds after joining, by way of the deadline that
  // LetNewMemberHelp answers.
  on.Deeds([](Player& player, DeedList deeds) {
    if (CountDeeds(deeds, {Verb::JoinedClan}) > 0) SetDeadline(player, kFirstPlea, 0, Now() + 15);
  });
  AddHabit(game, {.name = "ask the clan",
                  .every = 3 * kHour,
                  .gate = Gate::LaborUnion,
                  .first = 240,
                  .missed = 1,
                  .act = [](const Encounter& at) {
                    NeighbourAsksClan(at.player, Dice("clan plea", at.player.id, at.time));
                  }});
}

}  // namespace

int MostAskedFor(const game::ItemConfData& goods, int level) {
  using enum game::ItemUseingType;
  const auto use = goods.type;
  const bool isProduce = use == AgriculturalPdt || use == AnimalPdt || use == FactoryPdt || use == FisheryPdt;
  // An empty price list has to be ruled out here, since the first price is read below.
  if (!isProduce || goods.id == game::kRotItemKey || goods.tradeSellList.empty()) return 0;
  // Three minutes' earnings divided by the price, within 1 and 10. At 50 coins a minute, goods at
  // 40 allow 150 / 40 = 3; at 200 the result 0 is raised to 1, and at 10 the 15 is cut to 10. The
  // inner max keeps a price of 0 from dividing by zero.
  return std::clamp(kWorth * game::EarnedAMinute(level) / std::max(1, goods.tradeSellList[0].num), 1,
                    kMostGoods);
}

// The group that is passed must no longer have the former member in it: only then does EndsIn give
// 0 and the message close the cards. The rows stay unchanged, as IsOpenIn refuses them by itself.
void ClosePleasOf(Realm& realm, const Group& clan, int former) {
  ws::HelpQueryContentResp closed;
  for (const auto& [id, plea] : Pleas(realm).Read())
    if (plea.ends > Now() && plea.asker == former && plea.clan == clan.id)
      DescribePlea(id, plea, clan, closed);
  if (closed.helpcontentmap_size() > 0) TellMembers(realm, clan, closed);
}

}  // namespace server
