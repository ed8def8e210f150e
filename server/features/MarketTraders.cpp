#include "server/features/MarketTraders.h"

#include <cmath>

#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/OrderMaker.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"

namespace server {
namespace {

constexpr const char* kBuyer = "market buyer";
constexpr Cycle kRestock{2 * kHour};
constexpr int kAdvertised = 2;  // places of each stall

struct Trader {
  static constexpr auto kSheet = "traders";
  int neighbour = 0;
  std::vector<ItemConf> goods;  // with the most that they have of each
  FIELDS(neighbour, goods)
};

struct TradersStalls {
  int round = 0;
  std::map<int, Stall> stalls;  // by neighbour
  FIELDS(round, stalls)
};

// Nobody pays more for the same goods, neither an order nor who buys at the player's stall: the traders help
// out with what is missing, and farming brings more than buying.
int PriceAsked(const ItemConf& goods) { return int(std::ceil(MostPaidFor(goods.id) * goods.num)); }

// Places get other ids each time: whoever still sees the old goods mustn't buy what lies there now.
Stall Stock(const Trader& trader, int round) {
  constexpr int kRounds = 50, kMostPlaces = game::kPlacesOfAnOwner / kRounds;
  engine::Random dice = Dice("stall", trader.neighbour, round);
  Stall stall({trader.neighbour});
  stall.places.clear();
  int id = trader.neighbour * game::kPlacesOfAnOwner + round % kRounds * kMostPlaces;
  std::vector<ItemConf> goods = trader.goods;
  std::ranges::shuffle(goods, dice);
  for (ItemConf& offer : goods) {
    if (std::ssize(stall.places) == kMostPlaces) break;
    offer.num = dice.Range((offer.num + 1) / 2, offer.num + 1);
    stall.places.push_back({.id = id++,
                            .state = ListingState::OnSale,
                            .item = offer.id,
                            .count = offer.num,
                            .price = PriceAsked(offer),
                            .adEnds = std::ssize(stall.places) < kAdvertised ? kRestock.End(round) : 0});
  }
  return stall;
}

// Seconds. What costs as much as in the warehouse takes a few minutes, and half as much again most of an
// hour.
int64_t Patience(const Listing& listing) {
  constexpr double kAtValue = 6 * kMinute;
  const double asked = double(listing.price) / std::max(1, listing.count * MarketValue(listing.item));
  engine::Random dice = Dice(kBuyer, listing.id, Now());
  return std::max<int64_t>(kMinute / 2,
                           std::llround(kAtValue * std::pow(asked, 5) * dice.Range(70, 130) / 100));
}

void NeighbourBuys(Player& seller, int64_t place) {
  Listing* listing = FindListing(seller.realm, int(place));
  if (!listing || listing->state != ListingState::OnSale) return;
  engine::Random dice = Dice(kBuyer, place, Now());
  Sell(seller.realm, *listing, AnyNeighbour(dice).id);
}

}  // namespace

const std::map<int, Stall>& NeighbourStalls(Realm& realm) {
  if (realm.World().Get<TradersStalls>().round != kRestock.Current()) {
    realm.World().Keep<TradersStalls>();
    auto& [round, stalls] = realm.World().Edit<TradersStalls>();
    round = kRestock.Current();
    for (const Neighbour& neighbour : AllNeighbours()) stalls[neighbour.id].places.clear();
    for (const Trader& trader : Rows<Trader>()) stalls[trader.neighbour] = Stock(trader, round);
  }
  return realm.World().Get<TradersStalls>().stalls;
}

Stall& EditNeighbourStall(Realm& realm, int neighbour, int place) {
  NeighbourStalls(realm);
  TradersStalls* seen = realm.World().EditSeen<TradersStalls>([&](const TradersStalls& all) {
    const Stall* stall = engine::FindValue(all.stalls, neighbour);
    return stall && std::ranges::count(stall->places, place, &Listing::id) > 0;
  });
  return (seen ? *seen : realm.World().Edit<TradersStalls>()).stalls.at(neighbour);
}

void AwaitBuyer(Player& seller, const Listing& listing) {
  SetDeadline(seller, kBuyer, listing.id, Now() + HeadStartOfFriends(seller) + Patience(listing));
}

void HurryBuyer(Player& seller, const Listing& listing) {
  constexpr int kFaster = 4;
  const int64_t left = std::max<int64_t>(0, DeadlineOf(seller, kBuyer, listing.id) - Now());
  SetDeadline(seller, kBuyer, listing.id,
              Now() + std::min(left, HeadStartOfFriends(seller) + left / kFaster));
}

void ForgetBuyer(Player& seller, const Listing& listing) { CancelDeadline(seller, kBuyer, listing.id); }

FEATURE(MarketTraders) {
  for (const Trader& trader : Rows<Trader>())
    for (const ItemConf& goods : trader.goods)
      if (!FindNeighbour(trader.neighbour) || MarketValue(goods.id) < 1)
        throw std::runtime_error(fmt::format("traders.csv: {} can't sell {}", trader.neighbour, goods.id));
  on.Deadline(kBuyer, NeighbourBuys);
}

}  // namespace server
