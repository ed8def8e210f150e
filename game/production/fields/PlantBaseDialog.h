// What the windows of sowing and harvesting have in common: the plot that was tapped glows, until a drag
// works each plot that it passes.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Box.h"
#include "engine/ui/View.h"
#include "game/production/fields/FieldDrag.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/ui/UIFrame.h"

namespace game {

class PlantBaseDialog : public UIFrameWith<Ref<Soil>> {
 public:
  Part<Object> maskBg;  // a tap beside it closes the window
  FIELDS(maskBg)

  // Opens "PlantPanel" or "HarvestDialog", unless one of them is open. Without a plot any may be the first.
  static void ShowFrame(std::string_view frame, Soil* soil);
  // A finger is on a seed or the basket.
  static bool IfButDown();
  // The plots that the open window can sow or harvest. Nothing may lie over them.
  static std::vector<const Object*> PlotsAtWork();

  void Awake() override;
  void Update() override;
  void ShowStart() override;
  void CloseComplete() override;

 protected:
  // Null without one.
  Soil* ClickedSoil() const { return dialogContext; }

  FieldDrag drag_;
  bool isPressed_ = false;

  virtual bool IsFor(const Soil& plot) const = 0;
  // The finger that was on a seed or the basket has been lifted.
  virtual void Release() = 0;

 private:
  Task<> ComeUp(std::stop_token stop);
  // What stands before the fields lets them shine through.
  void ShowFields();

  SeeThrough seeThrough_;
};

}  // namespace game
