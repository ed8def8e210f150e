// Short lessons that start when the game reaches a situation: a ripe field, a closed area that can be
// opened. They show the player what to do and cover nothing. Which ones are unfinished is the server's to
// keep; see GuideModule.
#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Object.h"
#include "game/shell/BaseModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {

class BubblePrefabBase;
class NewGuideConditions;
class NewGuideInfo;
struct EventModuleUnlock;

class NewGuideModule : public BaseModule {
 public:
  static constexpr Vec3 NewGuideBuildOffset{-2, 0, 2}, NewGuideLandOffset{-4, 0, 0};  // of the angel

  NewGuideModule();
  ~NewGuideModule() override;
  void Init() override;
  void ModuleUpdate() override;
  void Destroy() override;

  // --- What the game does with them. False where the tutorial isn't due ---
  bool TriggerGuide(int guideType);        // begins, in the scene
  bool TriggerUiGuide(int guideType);      // begins, in the interface
  bool TriggerNextUiGuide(int guideType);  // its next step there
  bool InterruptGuide(int guideType);      // closes what it shows in the interface
  // Shows it there as long as it is due: whoever calls this all the time needs neither of the two.
  void SayWhile(int guideType, bool isDue);
  // The player has done it, and needn't see it again. `triggerNext`: the next one may begin.
  bool EndGuide(int guideType, bool triggerNext = true);
  // The game leaves the home scene: what is shown goes, until the next AutoPlayGuide.
  void SwitchSceneGuide(int guideType);
  void SwitchSceneGuide() { SwitchSceneGuide(currentGuideType_); }
  void ResetGuide();
  // Starts the first that starts by itself and can. Returns which, or GuideTypeForDialogNew. Called whenever
  // one may have become due, as after each EventModuleUnlock.
  GuideType AutoPlayGuide();
  void StartTriggerGuide() { AutoPlayGuide(); }
  // The player has chosen another goal. What is shown goes, and nothing starts by itself for a while, or
  // until the player has done what that was about. One that is passed over for long gives way, too.
  void GiveWay();

  // --- Which one is running ---
  bool IsinNewGuide() const { return currentGuideType_ != GuideTypeForDialogNew; }
  bool IsinNewGuide(int guideType) const { return currentGuideType_ == guideType; }
  GuideType GetCurrentGuideType() const { return currentGuideType_; }
  // The player can read now what it says in the interface.
  bool IsRead() const;
  // The player's level admits it, and it is unfinished.
  static bool IsPlayNewGuide(int guideType);

  // --- For the conditions ---
  // Opens that template, or the first one of the tutorial of that name. Null when there is none.
  static NewGuideInfo* StartUiGuide(std::string_view guideTemplate);
  static void DestroyNewGuideInfo(NewGuideInfo* shown);
  // The angel beside what the tutorial is about, and the arrow over that. Both are null where there is no
  // such thing.
  struct Signs {
    Ref<Object> angel;
    Ref<BubblePrefabBase> arrow;
  };
  static Signs TriggerGuideCom(int guideType, int unitId, Vec3 offset, bool isArrow);
  static Signs TriggerAreaGuideCom(int guideType, int unitId, Vec3 offset, bool isArrow);
  static Ref<Object> PlaceAngel(int guideType, Vec3 position);

 private:
  void RegisterNewGuideConditions();
  void ClearNewGuideConditions();
  // Null when the configuration has none for it.
  NewGuideConditions* Find(int guideType) const;
  // Tries to begin it in one of the ways above.
  template <class Begin>
  bool Start(int guideType, Begin begin);

  struct Entry {
    GuideType type;
    std::unique_ptr<NewGuideConditions> conditions;
  };
  std::vector<Entry> newGuideConditions_;  // the first goes first
  GuideType currentGuideType_ = GuideTypeForDialogNew;
  GuideType seen_ = GuideTypeForDialogNew;     // the last that was running
  GuideType resting_ = GuideTypeForDialogNew;  // the one that gave way
  static constexpr double kRest = 90;          // seconds; twice as long each time
  double seenFor_ = 0, restsUntil_ = 0, rest_ = kRest;
};

}  // namespace game
