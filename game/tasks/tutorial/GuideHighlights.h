// Makes things stand out: for the tutorial, and wherever else the player's eye should go.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct GuideHighlights {
  // --- In the scene. Fields and crops never blink: an arrow shows those ---
  static void SetGuideObjBlink(Object& object);
  static void ResumeGuideObjBlink(Object& object);
  static void Focus3DGuideObj(Object& object) { SetGuideObjBlink(object); }
  static void Resume3DGuideObj(Object& object) { ResumeGuideObjBlink(object); }

  // --- In the interface ---
  // The object swells and shrinks, beginning at that scale. Resume lets it rest at that scale.
  static void SetGuideObjScale(Object& object, float scale = 1);
  static void ResumeGuideObjScale(Object& object, float scale = 1);
  // A shine runs over its picture.
  static void SetGuideUiFlash(Object& object);
  static void ResumeGuideUiFlash(Object& object);
  // Both at once. Resume gives the object back the size that it had.
  static void FocusUIGuideObj(Object& object);
  static void ResumeFocusUIGuideObj(Object& object);
};

}  // namespace game
