// Lets the player put nets or dogs on one plot after the other. They cost at once; the server hears of all of
// them when the frame closes.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/state/StateRoot.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/UIFrame.h"

namespace game {

struct BuffList;
class Construction;
class Soil;

struct CropStealDefenseFrameData {
  Ref<game::Soil> Soil;                      // where the next one goes first
  const game::BuffList* BuffList = nullptr;  // the prop
};

class CropStealDefenseFrame : public UIFrameWith<CropStealDefenseFrameData> {
 public:
  // Nothing without a plot.
  static void ShowPopup(Soil* plot, const BuffList& prop);

  Part<StateRoot> look;  // Held, Priced
  Part<Text> marginText;
  List<NeedItem> costItems;
  Part<Button> confirmButton, cancelButton;
  FIELDS(look, marginText, costItems, confirmButton, cancelButton)

  void ShowStart() override;
  void Refresh() override { InitUi(); }
  void CloseStart() override;

 private:
  int PropId() const;
  void InitUi();
  void InitInstantiatePropItem();
  void OnDestroyPropItem();
  void OnConfirmBtnClick();
  // Below the prop that is being placed; null where there is none.
  Soil* PlotBelow() const;
  void PlacePropItem(Soil& plot);
  Soil* NextPlot(const Soil& last) const;

  Ref<Construction> preview_;
};

}  // namespace game
