// How long things take for one player, and how much room and how many slots they have. Game and server each
// gather the player's boosts and reckon by this one rule, so that they agree without asking.
#pragma once
#include <cstdint>
#include <map>
#include <vector>

namespace game {

struct BuildingConfig;
struct ItemConfig;
struct ProductPace;

enum class BuffType {
  StashCapacityUp = 107,
  TradingpostRewardUp = 207,
  HarborSpeedUp = 307,
  CropSpeedUp = 407,
  FriendSendGiftCount = 507,
  ProductSlotCount = 607,
  OrderHelpCount = 707,
  CropFixedTime = 807,
  TrapPropItem = 907,
};

// All in percent, but for the slots.
struct Boosts {
  // Somebody whose target is a crop, or a kind of building with its construction and all its products; or
  // the construction of a whole type of buildings.
  struct Worker {
    int npcId = 0;      // 0: nobody
    float skill = 0;    // off the time of what is begun
    int rate = 0;       // added to each second of their work
    int64_t since = 0;  // when that work began, in Unix seconds; 0: they rest
  };
  struct Blessing {
    int percent = 0;
    std::vector<int> items;  // none: all
    bool IsFor(int itemId) const;
  };

  int everything = 0;  // off the time of each product and construction
  int crops = 0;
  std::vector<Blessing> blessings;
  std::map<int, Worker> workers;  // by target
  int room = 0;                   // more in each warehouse
  std::map<int, int> slots;       // more that can be bought, by the kind of building
};

// What takes so many seconds by itself is for the night: nobody waits for it.
constexpr int kForTheNight = 4 * 3600;

class Pace {
 public:
  // The tables outlive it.
  Pace(const ItemConfig& items, const BuildingConfig& buildings, Boosts boosts)
      : items_(items), buildings_(buildings), boosts_(std::move(boosts)) {}
  // As if nobody worked for that target.
  Pace Without(int target) const;

  // --- Seconds for what is begun now ---
  // Without a kind of building, in the one that makes it. 0 for an unknown item.
  int ProductTime(int itemId, int unitId = 0) const;
  int ConstructionTime(int unitId, int usualSeconds) const;
  // Percent off whatever that kind of building makes, and off its construction.
  float CommonPercent(int unitId) const;

  // --- What is under way ---
  struct Job {
    int itemId = 0;      // a product, or a building
    int takes = 0;       // seconds in all
    int64_t finish = 0;  // without help
    int credited = 0;    // seconds of earlier work at it
  };
  Boosts::Worker WorkerAt(int itemId) const;
  // Seconds that the worker has saved until then.
  float Help(const Job& job, int64_t now) const;
  // The first second in which it is done, if the worker goes on as now.
  int64_t Finish(const Job& job) const;
  // For the records of production. Holds a copy of this pace.
  ProductPace At(int64_t now) const;

  int Capacity(int usual) const;
  int ExtraSlots(int unitId) const;

 private:
  int MakerOf(int itemId) const;
  int BlessedPercent(int itemId) const;
  bool IsCrop(int itemId) const;
  Boosts::Worker WorkerFor(int target) const;
  Boosts::Worker BuilderOf(int unitId) const;

  const ItemConfig& items_;
  const BuildingConfig& buildings_;
  Boosts boosts_;
};

}  // namespace game
