// A canvas shows the UI objects below it in the window.
#pragma once
#include <optional>

#include "engine/core/Holds.h"
#include "engine/ui/Visual.h"

namespace engine {

class Canvas : public Component {
 public:
  // A root canvas as large as the window, with a scale that lets `reference` fit in: its units are pixels of
  // a window of that size. What is laid out for the reference size is never cut off.
  static Canvas* Create(std::string_view name, int order = 0, Object* parent = nullptr,
                        Vec2 reference = {1920, 1080});
  // The object, with all that is on it, belongs to a canvas of its own and not to the one above.
  static bool BeginsAt(const Object& object);

  // Higher ones are painted later and touched first; equal ones follow the order in which they were enabled.
  // A canvas below another one is painted on its own, by its own order.
  int order = 0;
  // Decides among those of one order in the same way.
  int rank = 0;
  // For a canvas that is touched at another order than it is painted at.
  std::optional<int> touchOrder;
  // It belongs to what the main camera shows: when that is blurred, so is the canvas.
  bool isOfScene = false;
  // Without it, touches go through the canvas.
  bool takesInput = true;
  // While it is held, touches on the canvas reach nobody: neither what they meet nor what lies behind that.
  Holds blocked;

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Canvases;
  void FitWindow(Vec2 window);

  Vec2 reference_{0};  // of a root canvas
};

// All canvases of the run.
class Canvases {
 public:
  // In pixels. Root canvases follow it.
  void SetWindow(Vec2 size);
  Vec2 Window() const { return window_; }

  // Brings the layout up to date and paints everything, the lowest order first.
  void Paint(Painter& painter);
  // Only those that belong to the scene, or only the others.
  void PaintPart(Painter& painter, bool isOfScene);
  // Only that object, with everything below it.
  void PaintAlone(Object& root, Painter& painter) const;
  // The topmost object that catches a touch there, or null.
  Object* Touched(Vec2 windowPoint) const;
  // What a touch there would meet below `root` alone.
  static Object* Touched(Object* root, Vec2 windowPoint);
  // The lowest first.
  std::vector<Canvas*> InOrder(bool forTouches) const;

 private:
  friend class Canvas;
  static void PaintTree(Object& object, Painter& painter, bool isRoot);

  std::vector<Canvas*> canvases_;
  Vec2 window_{1920, 1080};
};

}  // namespace engine
