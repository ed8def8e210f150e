// The rules of fishing: the bait, the chance of a bite, and the distances that decide a fight. The angler and
// the water are Bobber's. A part of CollectModule.
#pragma once
#include <map>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/StopScope.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct BaitInfoConfData;
struct FishInfo;
struct FishItem;

// One of those that touch the float in a cast, as the server has drawn them.
struct HookedFish {
  int fish = 0;      // 0 until the server has told it
  int length = 0;    // in millimetres
  int coins = 0;     // that it brings besides itself
  int baitLeft = 0;  // in pieces, after its touch; with the last one it is gone
  int passed = 0;    // how many came before it
  int longest = 0;   // in millimetres, that the player had caught of its kind; 0 for a new kind
  int kinds = 0;     // that the player had caught
  // Of the player's own, and thus worth a bait: the longest, or the first of its kind.
  bool IsRecord() const { return length > longest; }
};

class FishingValues {
 public:
  static constexpr int kBaitItemId = 100018;
  static constexpr std::string_view kBaitCountDown = "BaitCountDownKey";

  // --- As the server tells it ---
  std::vector<HookedFish> nibbles;  // of this cast, in turn
  HookedFish hooked, caught;        // the next cast may begin before the last catch is shown
  std::map<int, int> baitDic;       // counts by item
  std::map<int, int> longestFish;   // that was caught of each kind, in millimetres
  int allBaitValue = 0;             // the most that there can be
  bool isBaited = false;            // there is bait on the hook: a cast that was called off still has its own
  int countTime = 0;                // seconds until the next one

  void SetNibbles(const ws::StartGamePlayResp& cast);
  void SetGoFishData(const Repeated<ws::CommonItemInfo>& balance);
  void GetBaitInfo(const ws::BaitInfo& message);
  void BaitCountDown(int seconds);
  int GetBaitCnt(int id) const;
  int GetDefaultBaitCnt() const { return GetBaitCnt(kBaitItemId); }
  // What the player can cast with: with what is left on the hook, when no line is out.
  int GetBaitAtHand() const;

  // Whoever has caught no fish yet is told at each step what matters, and the fish waits until they do it.
  bool IsFirstFish() const { return longestFish.empty(); }

  // --- A cast ---
  // What the next cast costs.
  static int GetBuckleCount();
  static size_t KindsOfFish();  // that there are
  // The one that bites more often today. Null when no kind has this day.
  static const FishInfo* KindOfToday();
  // Whether there is so much bait; else the player is told. Item 0 is the usual bait.
  bool IsExpendBaitValue(int value, int id = 0) const;
  // Asks the server for a cast, which takes the bait, unless there is some on the hook. False without enough
  // of it.
  bool StartFishing();
  // Whoever comes after the fish at the float, if that leaves more than one piece of bait. Who comes for the
  // last piece is never hooked.
  const HookedFish* Next() const;
  // That one is at the float now.
  void NextNibble();

  // --- A fight ---
  static const FishInfo* KindOf(int fish);
  // Null until the server has told what bites.
  const FishInfo* HookedKind() const { return KindOf(hooked.fish); }
  // The first row of the configuration; one of zeros when it has none.
  static const FishItem& GetFishItem();
  static float GetTotalTime();
  static float FloatingDistance();
  static float GetDecouplingDistance();
  static float GetMedianDistance();
  // The float has been pulled in so far that nothing can bite any more.
  static bool IsBobberUnhook() { return WayToDraw() < 0; }
  static float WayToDraw();  // how much nearer the float may come
  // 0: the fish is far out, and the line strains; 1: it is here; 2: between.
  static int IsUnhook();
  static int PlaceOfFish(float distance);

  // The fight is won, or lost.
  void GoFishing();
  void Unhook();
  void GoFishingGetFish(bool isSuccess);
  static void GetFishReward(const std::vector<ItemConf>& rewards);

  // --- Curves ---
  // The resolution is 1 or more, and gives one more point than that.
  static std::vector<engine::Vec3> BezierPath(int resolution, engine::Vec3 start, engine::Vec3 end,
                                              engine::Vec3 arcCenter);
  static engine::Vec3 BezierPoint(engine::Vec3 start, engine::Vec3 mid, engine::Vec3 end, float t);
  // Round the middle between both points, by that angle in degrees.
  static std::vector<engine::Vec3> CalculateCurvePath(engine::Vec3 startPoint, engine::Vec3 endPoint,
                                                      float degrees, int points);

 private:
  engine::StopScope catch_;
};

}  // namespace game
