// Small things that many views do. What one line does on an Image, a Text or an Object needs no help.
#pragma once
#include <span>

#include "engine/ui/ListView.h"

namespace game {

struct UIUtil {
  static void DestroyChild(Object& parent);
  // Of the backgrounds for one, two, … digits shows the one that fits; the last for all that is longer.
  static void UpdateTmpCountBg(std::span<const Part<Object>> countBgs, std::string_view count);
  // Makes a dialog as wide as it takes to show that many cells beside each other, but never narrower.
  static void WidenFor(View& dialog, ListView& cells, int count);
  // Where the words are in the window: many texts are centred in a wide box.
  static Rect WrittenPart(const Text& text);
  // For bubbles, which close when a press lands beside them.
  static bool IsUnderPointer(const Object* object);
  // A press has begun in this frame, of a finger or of the left button.
  static bool WasPressed();
  // What a touch there meets, and all that it lies in, from the inside out. Empty beside the interface.
  static std::vector<Object*> GetResultsByPos(Vec2 windowPoint);
  static std::vector<Object*> GetResults();  // at the mouse
  // Those of both fingers, in the frame in which exactly two come down together.
  static std::vector<Object*> GetTouchTwoResults();
  // Starts every particle effect on the object and below it anew.
  static void PlayParticleSystemEffect(Object& object);
};

struct TransformUtility {
  // Where a place of the 3D scene is seen: in pixels of the window, or in the coordinates of a UI object.
  static Vec2 WorldToScreenPoint(Vec3 world);
  static Vec2 WordPointToUIPoint(const Object& canvas, Vec3 world);
  // Round all that is drawn of the object and below it; its place alone when there is nothing.
  static Bounds CalculateBoundingBox(Object& object);
};

}  // namespace game
