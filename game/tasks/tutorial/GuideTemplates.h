// What the tutorials show, step by step. There are two kinds. Those of GuideModule lead strictly: they take
// the screen until they are done or skipped, and so begin only in a window or a place that the player has
// opened. Those of NewGuideModule begin when their situation comes and leave the player free; they go while
// one of the others runs. A free one may call the player to the window of a strict one: see WindowConditions
// in NewGuideKinds.cpp. GuideModule keeps which of both are unfinished.
//
// A file for each tutorial in assets/guides, a line for each template:
//
//   HarborGuide
//     Harbor_1 dialogNext=guide_harbor_1 uiFindTarget=PlayerUI/harborBtn
//     Harbor_2 dialogNext=guide_harbor_2 dialogNext=guide_harbor_3 isVeiled
//
// The next line is the next template. The file is called as its first line is, and so does GuideData::path.
// Targets of the interface are called as in engine/ui/FindShown.h, those of the scene by the name of their
// object. A value that may be given more than once is a list.
//
// A new lesson is such a file, and a row of server/content/guides.csv with its number and level. Its feature
// starts it by GuideModule::PlayGuide while IsGuideUnDo says so. A step ends by a tap, by the feature's
// PlayNextGuide, or by a rule in GuideConditions.cpp. ScriptedGuidesTest has a pupil who does what each step
// says. For one that starts by itself see NewGuideConditions.h.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Math.h"

namespace game {

enum class GuideDialogPos {
  Manual,
  Up,
  Down,
  Middle,
  Middle2,
  Middle3,
  Middle4Pos,
  UpperLeft,
  Down2Pos,
  Down3Pos,
  Mushroom
};
enum class GuideArrowDirection { Up, Down, Left, Right };
// How the demonstrating hand flies: see FlyAnimation.
enum class GuideAnimation {
  None,
  Collect,
  Sow,
  Product,
  ProductSlide,
  Culture,
  CultureSlide,
  Mushroom1,
  Mushroom2,
  Mushroom3
};

struct GuideTemplate {
  std::string name;       // none is called like another
  std::string guideNext;  // the next one, or ""

  // --- What it says: text keys ---
  std::vector<std::string> dialogNext;  // one after another
  std::string chatDialog;               // once the camera has settled
  GuideDialogPos pos = GuideDialogPos::Up;
  engine::Vec2 manualPos{0};  // for GuideDialogPos::Manual

  // --- What it is about ---
  std::vector<std::string> uiFindTarget;        // to be tapped: they pulse above the veil, and are pointed at
  std::vector<std::string> uiFindTargetNoAnim;  // only above the veil
  std::vector<std::string> sceneFindTarget;     // they blink, the first one below an arrow
  engine::Vec2 offset{0};                       // of that arrow, in units of the interface
  std::string cameraFocusTarget;                // an object of the scene
  engine::Vec2 cameraFocusPos{0};               // else a cell

  // --- How ---
  bool isVeiled = false;        // what isn't lifted is dark and takes no taps
  bool triggerDelay = false;    // waits for a window that is opening
  bool is3DAnim = true;         // an arrow over what is in the scene
  bool isCanClickNext = true;   // a tap on the veil goes on
  bool isCanClickFocus = true;  // what is lifted takes taps
  bool isArrow = true;          // points at the first target
  GuideArrowDirection arrowDirection = GuideArrowDirection::Down;
  engine::Vec2 arrowOffset{0};  // of hand and arrow from the target's middle
  float handRotation = 0;       // degrees

  // --- The hand that shows what to drag, while the player is idle ---
  std::string guideFlyTarget;  // what it carries
  GuideAnimation guideFlyAnimType = GuideAnimation::None;
  engine::Vec2 animatedOffset{45, -68};  // of the hand from what it carries
  float flyTime = 4;                     // speed, in hundreds of units a second
  float guideNoClickMaxTime = 1;         // idle seconds

  std::string view;             // one of its own, by its class: see OtherGuide
  std::vector<int> guideTypes;  // that a tap on its button ends

  FIELDS(dialogNext, chatDialog, pos, manualPos, uiFindTarget, uiFindTargetNoAnim, sceneFindTarget, offset,
         cameraFocusTarget, cameraFocusPos, isVeiled, triggerDelay, is3DAnim, isCanClickNext, isCanClickFocus,
         isArrow, arrowDirection, arrowOffset, handRotation, guideFlyTarget, guideFlyAnimType, animatedOffset,
         flyTime, guideNoClickMaxTime, view, guideTypes)
};

class GuideTemplates {
 public:
  GuideTemplates();
  // Throws with file and line when it is wrong.
  static std::vector<GuideTemplate> Read(std::string_view text, std::string_view file);

  // By its own name, or the first one of the tutorial of that name. Null when there is none.
  const GuideTemplate* Find(std::string_view name) const;
  const std::map<std::string, GuideTemplate, std::less<>>& All() const { return templates_; }

 private:
  std::map<std::string, GuideTemplate, std::less<>> templates_;
  std::map<std::string, std::string, std::less<>> first_;  // by the tutorial's name
};

}  // namespace game
