// The market: everybody has a stall, where goods wait for whoever comes by, and adverts lead others there.
// Goods leave the warehouse when they are offered, and the coins of what was sold wait at the stall.
#pragma once
#include <vector>

#include "game/rules/ListingId.h"
#include "server/Realm.h"

namespace server {

// As TradeData.status.
enum class ListingState { Empty, OnSale, Sold };

// One place of a stall.
struct Listing {
  int id = 0;  // unlike any other, whoever owns it
  ListingState state = ListingState::Empty;
  int item = 0, count = 0;
  int price = 0;  // in coins, of all of them together
  Moment adEnds = 0;
  int buyer = 0;
  FIELDS(id, state, item, count, price, adEnds, buyer)
};

struct Stall {
  explicit Stall(Owner owner = {});

  std::vector<Listing> places;
  Moment nextAd = 0;  // from when on the player may advertise again
  FIELDS(places, nextAd)
};

inline int OwnerOfPlace(int id) { return id / game::kPlacesOfAnOwner; }

// A neighbour's is stocked, and they needn't have moved in. Both are good until the end of the request.
const Stall& GetStall(Realm& realm, int owner);
Stall& EditStall(Realm& realm, int owner, int place = 0);
// Null when there is no such place any more.
Listing* FindListing(Realm& realm, int id);

// What one costs in the warehouse; 0 for what nobody may offer, such as currencies.
int MarketValue(int item);
// Shows a player's listing to the world until then.
void PutAdvert(Realm& realm, Listing& listing, int64_t end);
// Hands the goods over: the owner finds the coins at their stall, and learns who has paid them.
void Sell(Realm& realm, Listing& listing, int buyer);

// Counts one of the purchases that the player may make today.
void CountPurchase(Player& player);

void TellStall(Player& player);

}  // namespace server
