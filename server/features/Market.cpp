/*
 * Runs the players' stalls, and the market on which they buy from each other and from neighbours.
 * A place goes from empty to on sale to sold, and is empty again when the owner cashes in or takes
 * the goods back; OwnPlace checks the expected state before each of these steps. A listing's id
 * tells its owner, so requests name only the place. Adverts of people are also copied to a table
 * of the world, which must change along with a listing's adEnds. Purchases look at the stall
 * itself and at what the buyer was last shown there.
 */
#include "server/features/Market.h"

#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "game/rules/Friendship.h"
#include "game/rules/ItemIds.h"
#include "game/rules/ListingPrice.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "game/rules/StashType.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Gates.h"
#include "server/features/Items.h"
#include "server/features/MarketTraders.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/features/Unlocks.h"
#include "server/features/Visits.h"
#include "server/features/Warehouse.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// The first is how many adverts one reply holds. The second limits how many of people's adverts
// are gathered before they are shuffled; expired ones don't count towards it.
constexpr int kShownAdverts = 20, kMostLookedAt = 100;

// What the n-th of a day costs, in gems. The last row is for all that follow.
struct MarketPrice {
  // Rows are found by how many were bought before: the first row is the price of the day's first.
  static constexpr auto kSheet = "market_prices";
  int permit = 0;   // to buy once more than the market allows
  int refresh = 0;  // to see other adverts at once
  FIELDS(permit, refresh)
};

// Permits raise the limit of purchases for the day on which they were bought.
struct MarketDay {
  DailyCount purchases, permits, refreshes;
  FIELDS(purchases, permits, refreshes)
};

// With three rows, nobody's first costs the first row, and the fourth and all later ones cost the
// third. The sheet must not be empty, which is checked when the feature starts.
int PriceOfNext(int MarketPrice::*what, int before) {
  const std::vector<MarketPrice>& prices = Rows<MarketPrice>();
  return prices[size_t(std::clamp(before, 0, int(prices.size()) - 1))].*what;
}

// A template because the replies have cost messages of different types.
template <class Cost>
void WriteGems(int gems, Cost& cost) {
  cost.set_itemid(game::kDiamondKey);
  cost.set_itemcnt(gems);
}

// A price of 0 in the sheet makes it free, and nothing is taken then.
void PayGems(Player& player, int gems) {
  if (gems > 0) PayItems(player, {{game::kDiamondKey, gems}});
}

// --- What the game is told ---

void ToMessage(const Listing& listing, ws::TradeData& message) {
  // An empty place has only its id and state, so that nothing is told of goods that aren't there.
  // The price is for the whole pile, not for one piece.
  message.set_id(listing.id);
  message.set_status(int(listing.state));
  if (listing.state == ListingState::Empty) return;
  message.set_itemid(listing.item);
  message.set_itemcnt(listing.count);
  message.set_expenseitemid(game::kCoinKey);
  message.set_price(listing.price);
  message.set_adfinishtime(listing.adEnds);
}

// The person in it is the buyer, so it stays unset while nobody has bought. ShowAdverts fills the
// same message with the seller instead.
void ToMessage(Realm& realm, const Listing& listing, ws::UserTradeData& message) {
  ToMessage(listing, *message.mutable_usertradedata());
  if (const auto buyer = FindPerson(realm, listing.buyer)) buyer->ToMessage(*message.mutable_userinfo());
}

// The cost is that of the next permit, so this has to run after a purchase of permits is counted.
void TellPermits(Player& player, ws::TradeBuyPermitCntResp& permits) {
  const int bought = player.Get<MarketDay>().permits.Today();
  permits.set_permitbuycnt(bought);
  WriteGems(PriceOfNext(&MarketPrice::permit, bought), *permits.mutable_cost());
}

// The time from which the stall may advertise again.
void TellNextAd(Player& player) {
  player.Push("game.ad.info.change", ws::PushAdInfoChange({.freerefreshtime = player.Get<Stall>().nextAd}));
}

// --- The own stall ---

Listing& OwnPlace(Player& player, int id, ListingState state) {
  // The owner is checked by the id before anything is looked up, so a request can't reach into
  // another's stall. The reference points into the vector of places and is valid only until that
  // grows, as in AddPlace.
  Listing* place = OwnerOfPlace(id) == player.id ? FindListing(player.realm, id) : nullptr;
  if (!place || place->state != state)
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("place {} of the stall isn't like that", id)};
  return *place;
}

// Those of people, by the ids of their listings. Those of neighbours are at their stalls alone.
Table<Listing> Adverts(Realm& realm) { return realm.World().RowsOf<Listing>("advertised"); }

// An advert that has run out keeps its adEnds until somebody resets it, so its row is erased here
// too if it is still there.
void EndAdvert(Realm& realm, Listing& listing) {
  if (std::exchange(listing.adEnds, 0) != 0) Adverts(realm).Erase(listing.id);
}

// Two waits apply: the stall's, between one advert and the next, and the listing's, whose advert
// must have run out. Both tests are strict, so an advert is allowed in the very second in which a
// wait ends.
void Advertise(Player& player, Listing& listing) {
  Stall& stall = player.Edit<Stall>();
  if (stall.nextAd > Now() || listing.adEnds > Now())
    throw Refusal{NetWorkErrorCode::StateError, "it is too early for another advert"};
  PutAdvert(player.realm, listing, Now() + GameSettings().adduration());
  stall.nextAd = Now() + GameSettings().adcountdowntime();
  HurryBuyer(player, listing);
  Did(player, {Verb::Advertised, listing.item});
  TellNextAd(player);
}

// Throws unless the goods, the count and the price are all acceptable. It changes nothing, so it
// can run before goods are taken.
void CheckOffer(const ws::TradeData& offer) {
  const auto& range = GameSettings().tradeslotpricerange();
  const game::ListingPrice prices{MarketValue(offer.itemid()), *std::ranges::min_element(range),
                                  *std::ranges::max_element(range)};
  if (prices.value < 1) throw Refusal{NetWorkErrorCode::ParamError, "nobody sells that on the market"};
  if (offer.itemcnt() < 1 || offer.itemcnt() > GameSettings().tradesellmaxnum())
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("nobody sells {} at once", offer.itemcnt())};
  // For cheap goods in small numbers the highest price can fall below the lowest. Then the lowest
  // is the one price allowed: with a lowest of 1 and a highest of 0, that is 1.
  if (offer.expenseitemid() != game::kCoinKey || offer.price() < prices.Lowest(offer.itemcnt()) ||
      offer.price() > std::max(prices.Lowest(offer.itemcnt()), prices.Highest(offer.itemcnt())))
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} is no price for that", offer.price())};
}

// The offer and the place are checked before the goods leave the warehouse or the temporary store.
void OfferGoods(Player& player, const ws::UserTradeShelveReq& request, ws::UserTradeShelveResp& reply) {
  const ws::TradeData& offer = request.data();
  CheckOffer(offer);
  Listing& place = OwnPlace(player, offer.id(), ListingState::Empty);
  const ItemCounts goods{{offer.itemid(), offer.itemcnt()}};
  offer.fromtmpstore() ? TakeTemporaryGoods(player, goods) : PayItems(player, goods);
  // Replaces the whole listing except its id, so no buyer or advert of an earlier sale is carried
  // over.
  place = {.id = place.id,
           .state = ListingState::OnSale,
           .item = offer.itemid(),
           .count = offer.itemcnt(),
           .price = offer.price()};
  AwaitBuyer(player, place);
  Did(player, {Verb::Offered, place.item, place.count, game::kTradingPost});
  // Comes after the place is filled, since the advert is a copy of the listing, and before the
  // reply, which tells when the advert ends.
  if (request.openad()) Advertise(player, place);
  ToMessage(place, *reply.mutable_data());
}

void OpenAdvert(Player& player, const ws::UserTradeOpenAdReq& request, ws::UserTradeOpenAdResp& reply) {
  Listing& place = OwnPlace(player, request.slotid(), ListingState::OnSale);
  Advertise(player, place);
  ToMessage(place, *reply.mutable_data());
}

void TakeBack(Player& player, const ws::UserTradeUnshelveReq& request, ws::UserTradeUnshelveResp& reply) {
  Listing& place = OwnPlace(player, request.slotid(), ListingState::OnSale);
  const auto& cost = GameSettings().tradeunshelvecost();
  PayItems(player, {{cost.itemid(), int(cost.itemcnt())}});
  // The advert and the expected buyer have to go while the listing is still intact. Once the place
  // is reset adEnds is 0, EndAdvert would do nothing, and the row would go on advertising goods
  // that are gone.
  EndAdvert(player.realm, place);
  ForgetBuyer(player, place);
  const Listing before = std::exchange(place, {.id = place.id});
  StoreGoods(player, {{before.item, before.count}});
  ToMessage(player.realm, place, *reply.mutable_data());
}

// Empties the place as it reads the price, so a second request finds no sold place and is refused.
void CashIn(Player& player, const ws::GetTradeRwdReq& request) {
  Listing& place = OwnPlace(player, request.id(), ListingState::Sold);
  const int price = std::exchange(place, {.id = place.id}).price;
  GiveItems(player, {{game::kCoinKey, price}});
}

void AddPlace(Player& player, const ws::UserTradeUnlockSlotReq&, ws::UserTradeUnlockSlotResp& reply) {
  std::vector<Listing>& places = player.Edit<Stall>().places;
  // Slots are numbered from 1: a stall with 8 places gets the costs of slot 9.
  const game::TradingSlot* next = Data().trade.tradingSlotDic.Find(int(places.size()) + 1);
  if (!next) throw Refusal{NetWorkErrorCode::StateError, "no stall has more places"};
  PayItems(player, Sum(next->costList));
  // One above the highest id, so ids stay unique and follow on from those that the constructor
  // gave.
  places.push_back({.id = std::ranges::max(places, {}, &Listing::id).id + 1});
  ToMessage(player.realm, places.back(), *reply.mutable_data());
}

// Sets the wait to end now, which is enough for Advertise. An advert that already runs on a
// listing isn't affected.
void HurryAdvert(Player& player, const ws::GemExchangeAdTimeReq& request) {
  PayForTime(player, player.Get<Stall>().nextAd, request.gemcount());
  player.Edit<Stall>().nextAd = Now();
}

// --- Other stalls ---

// The stall that each player has visited last, as they have seen it. A purchase names only the place, and its
// owner may have put something else there since, or asked more.
struct SeenStalls {
  // `places` is what was shown last and `before` what was shown until then, which may be another
  // stall.
  struct Stall {
    std::vector<Listing> places, before;
    int64_t changed = 0;  // when the visitor was told of `places`
  };
  std::map<int, Stall> byVisitor;

  // An unchanged stall leaves `changed` alone. Otherwise each repeated visit would restart the
  // moment in which the older view counts too, and would lose that view.
  void Show(int visitor, const std::vector<Listing>& places) {
    Stall& stall = byVisitor[visitor];
    if (std::ranges::equal(stall.places, places, IsSameOffer)) return;
    stall = {places, std::move(stall.places), Now()};
  }
  // The news takes a moment to the visitor, and so does a purchase to the server. What is sold within that
  // moment has to be as it was before, too.
  bool IsAsSeen(int visitor, const Listing& listing) const {
    // Say a price rises from 50 to 80 and the visitor is told at second 100. A purchase at 101 or
    // 102 may still mean the 50 and is refused, and from 103 on it goes through at 80. Who has
    // visited no stall passes, as there is nothing to compare with.
    constexpr int kOnTheWay = 2;
    const auto stall = byVisitor.find(visitor);
    if (stall == byVisitor.end()) return true;
    const auto& [places, before, changed] = stall->second;
    return IsIn(places, listing) && (Now() > changed + kOnTheWay || IsIn(before, listing));
  }

 private:
  // The state is left out: a sale alone changes none of these four, and BuyListing checks for it
  // separately.
  static bool IsSameOffer(const Listing& a, const Listing& b) {
    return a.id == b.id && a.item == b.item && a.count == b.count && a.price == b.price;
  }
  // A place that isn't among those shown counts as seen. So an advert can be bought from without a
  // visit to its stall, even if the buyer was at another one last.
  static bool IsIn(const std::vector<Listing>& places, const Listing& listing) {
    const auto seen = std::ranges::find(places, listing.id, &Listing::id);
    return seen == places.end() || IsSameOffer(*seen, listing);
  }
};

// All conditions of the market are checked first, then the purchase is counted, paid and handed
// over, and Sell settles the seller's side at the end.
void BuyListing(Player& player, const ws::UserTradeBuy& request, ws::UserTradeBuyResp& reply) {
  const int seller = OwnerOfPlace(request.slotid());
  if (seller == player.id) throw Refusal{NetWorkErrorCode::ParamError, "nobody buys from themselves"};
  if (std::ranges::count(GameSettings().internaluserid(), seller) == 0)
    RequirePassed(player, game::FeatureFor(game::SocialNotifyType::BuyItem));
  const MarketDay& today = player.Get<MarketDay>();
  // With a limit of 10 and 2 permits bought today, the 13th purchase is refused.
  if (today.purchases.Today() >= GameSettings().tradebuylimit() + today.permits.Today())
    throw Refusal{NetWorkErrorCode::ErrUnlock, "no purchase is left today"};
  Listing* listing = FindListing(player.realm, request.slotid());
  if (!listing || listing->state != ListingState::OnSale ||
      !player.realm.Shared<SeenStalls>().IsAsSeen(player.id, *listing))
    throw Refusal{NetWorkErrorCode::BuyError, "what the player has seen is no longer for sale"};
  // ShowAdverts leaves such goods out, but ShowStall shows all places, so a request for them can
  // still come.
  if (!Knows(player, listing->item))
    throw Refusal{NetWorkErrorCode::StateError, "the player doesn't know these goods yet"};

  CountPurchase(player);
  reply.mutable_item()->set_itemid(listing->item);
  reply.mutable_item()->set_itemcnt(listing->count);
  PayItems(player, {{game::kCoinKey, listing->price}});
  GiveReward(player, listing->item, listing->count);
  Did(player, {Verb::Bought, listing->item, listing->count});
  Sell(player.realm, *listing, player.id);
}

// Each permit is paid at its own price, because the count rises within the loop. With prices of 5,
// 10 and 15 and one bought before, two more cost 10 + 15 = 25.
void BuyPermits(Player& player, const ws::TradeBuyPermitCntReq& request, ws::TradeBuyPermitCntResp& reply) {
  constexpr int kMost = 10;
  if (request.cnt() < 1 || request.cnt() > kMost)
    throw Refusal{NetWorkErrorCode::ParamError, "nobody needs that many"};
  DailyCount& permits = player.Edit<MarketDay>().permits;
  for (int i = 0; i < request.cnt(); ++i) {
    PayGems(player, PriceOfNext(&MarketPrice::permit, permits.Today()));
    permits.Add();
  }
  TellPermits(player, reply);
}

// Remembers the same list that it sends, which is what a purchase is later compared with.
void ShowStall(Player& host, Player& visitor, ws::GetFriendAssetResp& island) {
  const std::vector<Listing>& places = GetStall(host.realm, host.id).places;
  for (const Listing& place : places) ToMessage(host.realm, place, *island.add_tradedatalist());
  host.realm.Shared<SeenStalls>().Show(visitor.id, places);
}

// --- Adverts ---

// All that they sell: who has put something there for the player needs no advert for it.
std::vector<Listing> FriendsOffers(Player& player, engine::Random& dice) {
  std::vector<Listing> found;
  for (const int id : FriendsOf(player.realm, player.id)) {
    // Neighbours can be among the friends, but their adverts are gathered separately.
    if (FindNeighbour(id) || !player.realm.HasPlayer(id)) continue;
    for (const Listing& place : player.realm.GetPlayer(id).Get<Stall>().places)
      if (place.state == ListingState::OnSale) found.push_back(place);
  }
  std::ranges::shuffle(found, dice);
  return found;
}

// From one on that differs each time, and in any order, so that everybody's turn comes.
std::vector<Listing> PeoplesAdverts(Realm& realm, engine::Random& dice) {
  Table<Listing> adverts = Adverts(realm);
  std::vector<Listing> found;
  const auto look = [&](Stretch stretch) {
    // Expired rows are erased on the way and leave room for others: if 30 of the first 100 have
    // expired, it asks for 30 more. Going on after the last id read works whether or not that row
    // was erased.
    while ((stretch.limit = kMostLookedAt - int(found.size())) > 0) {
      const auto rows = adverts.Read(stretch);
      if (rows.empty()) return;
      for (const auto& [id, listing] : rows)
        listing.adEnds > Now() ? found.push_back(listing) : adverts.Erase(id);
      stretch.from = rows.back().first + 1;
    }
  };
  const auto first = adverts.Read({.limit = 1});
  const int64_t from = first.empty() ? 0 : dice.Range(int(first[0].first), int(adverts.Last()) + 1);
  look({.from = from});
  look({.to = from - 1});
  std::ranges::shuffle(found, dice);
  return found;
}

// Unlike with friends, a place needs a running advert here. These never get into the table of
// adverts, so the stalls themselves are searched.
std::vector<Listing> NeighboursAdverts(Realm& realm, engine::Random& dice) {
  std::vector<Listing> found;
  for (const auto& [owner, stall] : NeighbourStalls(realm))
    for (const Listing& place : stall.places)
      if (place.state == ListingState::OnSale && place.adEnds > Now()) found.push_back(place);
  std::ranges::shuffle(found, dice);
  return found;
}

// A refresh is paid at the price shown before, then counted, so the cost in the reply is that of
// the next one.
void ShowAdverts(Player& player, const ws::WorldTradeReq& request, ws::WorldTradeResp& reply) {
  DailyCount& refreshes = player.Edit<MarketDay>().refreshes;
  if (request.refresh()) {
    PayGems(player, PriceOfNext(&MarketPrice::refresh, refreshes.Today()));
    refreshes.Add();
  }
  WriteGems(PriceOfNext(&MarketPrice::refresh, refreshes.Today()), *reply.mutable_cost());

  // The count of refreshes is part of the seed, so that two refreshes within one second still give
  // different adverts.
  engine::Random dice = Dice("adverts", player.id, Now() * 100 + refreshes.Today());
  std::set<int> shown;
  // `upTo` is the size of the whole reply, not a share of its own: friends fill up to 5, people up
  // to 10 and neighbours up to 20. If friends have only 2, people can add 8. The set is needed
  // because a friend's offer may be among people's adverts as well.
  const auto show = [&](const std::vector<Listing>& adverts, int upTo) {
    for (const Listing& advert : adverts) {
      if (reply.data_size() >= upTo) return;
      const int seller = OwnerOfPlace(advert.id);
      if (seller == player.id || !Knows(player, advert.item)) continue;  // they couldn't buy it
      if (!shown.insert(advert.id).second) continue;
      const std::optional<Person> person = FindPerson(player.realm, seller);
      if (!person) continue;  // the account was deleted
      ws::UserTradeData& offer = *reply.add_data()->mutable_usertradedata();
      ToMessage(advert, *offer.mutable_usertradedata());
      person->ToMessage(*offer.mutable_userinfo());
    }
  };
  // The neighbours have many, and mustn't hide what people offer.
  show(FriendsOffers(player, dice), kShownAdverts / 4);
  show(PeoplesAdverts(player.realm, dice), kShownAdverts / 2);
  show(NeighboursAdverts(player.realm, dice), kShownAdverts);
}

}  // namespace

// A new stall has as many places as there are slots without a cost. Their ids begin at 1 within
// the owner's range, so the owner can be worked out from the id alone.
Stall::Stall(Owner owner) {
  const std::vector<game::TradingSlot>& slots = Data().trade.unlockTradeSlotList;
  const auto free = std::ranges::count_if(slots, [](const auto& slot) { return slot.costList.empty(); });
  for (int i = 1; i <= free; ++i) places.push_back({.id = owner.id * game::kPlacesOfAnOwner + i});
}

// People from further off don't trade: theirs is as empty as a new player's.
const Stall& GetStall(Realm& realm, int owner) {
  const auto& neighbours = NeighbourStalls(realm);
  return neighbours.contains(owner) ? neighbours.at(owner) : realm.GetPlayer(owner).Get<Stall>();
}
// `place` matters for neighbours only. For a player the whole stall is opened for editing.
Stall& EditStall(Realm& realm, int owner, int place) {
  return NeighbourStalls(realm).contains(owner) ? EditNeighbourStall(realm, owner, place)
                                                : realm.GetPlayer(owner).Edit<Stall>();
}

// Null for an owner who doesn't exist or a place that they don't have. The person is looked up
// first, since the id comes from a request and may name nobody. The pointer leads into the stall
// itself, so changes through it are changes of the stall.
Listing* FindListing(Realm& realm, int id) {
  if (!FindPerson(realm, OwnerOfPlace(id))) return nullptr;
  std::vector<Listing>& places = EditStall(realm, OwnerOfPlace(id), id).places;
  const auto found = std::ranges::find(places, id, &Listing::id);
  return found == places.end() ? nullptr : &*found;
}

void PutAdvert(Realm& realm, Listing& listing, int64_t end) {
  // Set before the copy is made, because PeoplesAdverts judges by the copy whether the advert
  // still runs.
  listing.adEnds = end;
  Adverts(realm).Put(listing.id, listing);
}

// For one piece, and 0 for what can't be sold on the market, which CheckOffer then refuses.
int MarketValue(int item) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(item);
  if (!goods || goods->sellList.empty() || item == game::kRotItemKey) return 0;
  return game::StashOf(item, goods->type) == game::StashType::Other ? 0 : goods->sellList.front().num;
}

// Marks the goods as sold and tells the owner. The coins aren't paid here: a player's place stays
// sold, with its price, until they cash in.
void Sell(Realm& realm, Listing& listing, int buyer) {
  const int owner = OwnerOfPlace(listing.id);
  listing.state = ListingState::Sold;
  listing.buyer = buyer;
  // A neighbour has no row in the table of adverts and no game to push to, so resetting the time
  // is enough.
  if (FindNeighbour(owner)) {
    listing.adEnds = 0;
  } else {
    Player& seller = realm.GetPlayer(owner);
    EndAdvert(realm, listing);
    ForgetBuyer(seller, listing);
    Did(seller, {Verb::Sold, listing.item, listing.count, game::kTradingPost});
    ws::PushUserTradeChange push;
    ToMessage(realm, listing, *push.mutable_data());
    seller.Push("game.user.trade.change", push);
  }
  const ItemCounts goods{{listing.item, listing.count}};
  Notify(realm.GetPlayer(owner), buyer, game::SocialNotifyType::BuyItem, goods);
}

void CountPurchase(Player& player) { player.Edit<MarketDay>().purchases.Add(); }

// The full state of the stall, with what was bought today and the price of the next permit. Later
// changes are told by smaller pushes and replies.
void TellStall(Player& player) {
  ws::PushUserTradeInfo push;
  for (const Listing& place : player.Get<Stall>().places) ToMessage(player.realm, place, *push.add_data());
  push.set_buynum(player.Get<MarketDay>().purchases.Today());
  TellPermits(player, *push.mutable_permitbuyinfo());
  player.Push("game.user.trade.info", push);
  TellNextAd(player);
}

FEATURE(Market) {
  // PriceOfNext has no answer for an empty sheet, so the server stops here rather than at
  // somebody's purchase.
  if (Rows<MarketPrice>().empty()) throw std::runtime_error("market_prices.csv has no prices");
  // Adverts were kept by their ends before.
  game.realm.Do([&] {
    // Moves rows from the old table to the one keyed by listing. The old one is cleared, so the
    // next start finds nothing there and can't bring back adverts that have ended since.
    Table<Listing> before = game.realm.World().RowsOf<Listing>("adverts");
    for (const auto& [end, listing] : before.Read()) Adverts(game.realm).Put(listing.id, listing);
    before.Clear();
  });
  game.Answer("trade.shelve", OfferGoods);
  game.Answer("trade.open.ad", OpenAdvert);
  game.Answer("trade.unshelve", TakeBack);
  game.Answer("trade.sell.reward", CashIn);
  game.Answer("trade.slot.unlock", AddPlace);
  game.Answer("trade.ad.exchange", HurryAdvert);
  game.Answer("trade.buy", BuyListing);
  game.Answer("trade.buy.permit.cnt", BuyPermits);
  game.Answer("trade.world", ShowAdverts);
  OnVisit(game, ShowStall);
  on.StateOf("market", kDays, TellStall);
}

}  // namespace server
