// How one of the tutorials that start by themselves begins, what it shows on the island, and when it is done.
// The kinds stand in NewGuideKinds.cpp; assets/guide_conditions_config.json names one for each tutorial.
//
// A new tutorial is a line there, and a lesson as in GuideTemplates.h whose row of guides.csv has isAuto. A
// part of a view with a GuideTrigger in its template begins or ends one when it appears. The players of tests
// have learned it all already; TutorialWalkTest does nothing but what the game points at.
#pragma once
#include <memory>
#include <optional>
#include <string_view>

#include "game/tasks/tutorial/LessonSigns.h"

namespace game {

class NewGuideConditions {
 public:
  NewGuideConditions() = default;
  NewGuideConditions(const NewGuideConditions&) = delete;
  virtual ~NewGuideConditions() = default;
  // Null when there is no such class.
  static std::unique_ptr<NewGuideConditions> Create(std::string_view className);

  // Begins it, and shows on the island what it is about. False when it can't begin now.
  virtual bool Trigger(GuideType type);
  // Opens its first template, whether or not there is one.
  virtual bool TriggerUiGuide(GuideType type);
  // Its next words, or its next template, until the player leaves what that points at. False when there are
  // none.
  bool TriggerNextUiGuide(GuideType type);
  // Closes what it shows in the interface.
  void Interrupt(GuideType type);
  // Tells the server that the player has done it. False when something is left to do.
  virtual bool EndGuide(GuideType type);
  // The fairy stands in a window for it.
  bool IsInWindow() const;
  // What she says in the interface is in sight, and so is what it is about.
  bool IsRead() const;
  // What follows it.
  virtual void TriggerNextGuide() {}
  virtual void DestroyAngel() { signs_.Clear(); }

 protected:
  // At most one angel and one arrow: those of before go.
  void Show(const NewGuideModule::Signs& signs);
  // In the interface, until Interrupt.
  void Speak(std::string_view guideTemplate);
  // Whether that tutorial is behind the player.
  static bool IsDone(GuideType earlier);
  static void AutoPlay();
  // Leads the view there if the lesson begins as the player closes a window, and they aren't where a hint has
  // led them. A lesson does so at its beginning only, though the fairy will be back again and again.
  void LookAt(Vec3 place) { LeadOnce(place); }
  // Only moves it as far as the hand needs.
  void MakeRoomForHand() { LeadOnce({}); }

 private:
  void LeadOnce(std::optional<Vec3> place);

  LessonSigns signs_;
  Ref<NewGuideInfo> newGuideInfo_;
  bool hasBegun_ = false;
};

}  // namespace game
